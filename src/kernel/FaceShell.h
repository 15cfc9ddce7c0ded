#pragma once

#include "kernel/Face.h"

#include <memory>

class TopoDS_Shape;

// How closely flat pieces follow a curved face or edge: the greatest distance, in mm, and the greatest turn from one
// piece to the next, in radians.
struct MbStepData
{
    double sag = 1.0;
    double angle = 0.2618; // 24 pieces to a full circle

    friend bool operator==(const MbStepData&, const MbStepData&) = default;
};

// The faces of a body. A body whose faces are all flat and bounded by straight edges is kept as polygons; any other as
// an exact shape of the modelling engine, which is never changed, so that copies share it.
class MbFaceShell : public MbRefItem
{
public:
    explicit MbFaceShell(MbPolygonShell polygons);

    // One tag for each face of the shape, in the order in which the engine lists them; without tags no face has a name.
    explicit MbFaceShell(const TopoDS_Shape& shape, std::vector<MbFaceTag> tags = {});
    ~MbFaceShell() override;

    SPtr<MbFaceShell> Duplicate() const;

    // The order of the faces is part of the shell and the same on every run.
    size_t GetFacesCount() const;
    SPtr<MbFace> GetFace(size_t index);
    SPtr<const MbFace> GetFace(size_t index) const;

    // The first face of that name, or null.
    SPtr<const MbFace> FindFaceByName(const MbName& name) const;

    bool IsClosed() const;

    // Joins neighbours that lie in one plane and have the same name and colour. False: there was nothing to join.
    bool UnifyOwnComplanarFaces();

    // Null when the body has a curved face or edge.
    const MbPolygonShell* GetPolygons() const { return m_exact ? nullptr : &m_polygons; }
    MbPolygonShell* SetPolygons() { return m_exact ? nullptr : &m_polygons; }

    // The engine's shape and its faces, null for polygons.
    const TopoDS_Shape* GetShape() const;
    const TopoDS_Shape* GetFaceShape(size_t face) const;

    // The engine's faces as polygons, and the first of them for each face and one past the end; null for polygons.
    // Names and colours aren't set.
    struct Facets
    {
        MbStepData step;
        MbPolygonShell polygons;
        std::vector<size_t> firstPolygons;
    };
    std::shared_ptr<const Facets> GetFacets(const MbStepData& step) const;

    const MbFaceTag& GetTag(size_t face) const;
    MbFaceTag& SetTag(size_t face);

    void Transform(const MbMatrix3D& matrix);

private:
    MbFaceShell(const MbFaceShell&) = default;
    struct Exact;

    MbPolygonShell m_polygons;
    std::shared_ptr<const Exact> m_exact;
    std::vector<MbFaceTag> m_tags;
};

// The shell as polygons: flat faces come out as they are, with points between the ends of curved edges, curved ones as
// flat pieces, in the order of the faces and with their names and colours. Neighbours share their corners, so a closed
// shell stays closed.
MbPolygonShell CalculatePolygons(const MbFaceShell& shell, const MbStepData& step = {});
