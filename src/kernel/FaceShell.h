#pragma once

#include "kernel/Face.h"

#include <memory>

class TopoDS_Shape;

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
    const MbPolygonShell* GetPolygons() const { return m_shape ? nullptr : &m_polygons; }
    MbPolygonShell* SetPolygons() { return m_shape ? nullptr : &m_polygons; }

    // The engine's shape, null for polygons.
    const TopoDS_Shape* GetShape() const { return m_shape.get(); }

    const MbFaceTag& GetTag(size_t face) const;
    MbFaceTag& SetTag(size_t face);

    void Transform(const MbMatrix3D& matrix);

private:
    MbFaceShell(const MbFaceShell&) = default;

    MbPolygonShell m_polygons;
    std::shared_ptr<const TopoDS_Shape> m_shape;
    std::vector<MbFaceTag> m_tags;
};
