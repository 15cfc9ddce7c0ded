#pragma once

#include "kernel/Matrix.h"
#include "kernel/Placement3D.h"
#include "kernel/SpaceItem.h"
#include "kernel/Types.h"

#include <memory>
#include <utility>

// A surface with the parameters u and v, given as a plane point.
class MbSurface : public MbSpaceItem
{
public:
    SPtr<MbSurface> Duplicate() const { return Clone(); }

    virtual MbeSpaceType IsA() const = 0;

    // The same kind and the same geometry.
    virtual bool IsSame(const MbSurface& other, double accuracy = Math::LengthEps) const = 0;

    virtual MbCartPoint3D PointOn(const MbCartPoint& uv) const = 0;
    virtual std::pair<MbVector3D, MbVector3D> FirstDer(const MbCartPoint& uv) const = 0; // along u and along v
    MbVector3D Normal(const MbCartPoint& uv) const; // of length 1, by the right-hand rule from u to v

    // The parameters of the nearest point; for a curved surface that was scaled unequally, of a near one.
    virtual MbCartPoint PointProjection(const MbCartPoint3D& point) const = 0;

    // Any affine map. What lies on the side of the normal lies there afterwards, mirrored or not.
    void Transform(const MbMatrix3D& matrix) override { TransformParameters(matrix); }

    // Does the same and tells how the parameters of the surface's points change by that.
    virtual MbMatrix TransformParameters(const MbMatrix3D& matrix) = 0;

    // The plane of a flat surface: Z is the normal, u and v are X and Y.
    virtual std::optional<MbPlacement3D> GetPlanePlacement() const { return std::nullopt; }

protected:
    MbSurface* Clone() const override = 0;
};

// The XY plane of an orthonormal, right-handed placement; u and v are the coordinates there.
class MbPlane final : public MbSurface
{
public:
    MbPlane() = default;
    explicit MbPlane(const MbPlacement3D& placement)
        : m_placement(placement.GetAxisX(), placement.GetAxisY(), placement.GetOrigin())
    {}

    SPtr<MbPlane> Duplicate() const { return Clone(); }

    const MbPlacement3D& GetPlacement() const { return m_placement; }

    MbeSpaceType IsA() const override { return st_Plane; }
    MbMatrix TransformParameters(const MbMatrix3D& matrix) override;
    bool IsSame(const MbSurface& other, double accuracy = Math::LengthEps) const override; // position and normal
    void AddYourGabaritMtr(MbCube&, const MbMatrix3D&) const override {}
    MbCartPoint3D PointOn(const MbCartPoint& uv) const override { return m_placement.PointOn(uv); }
    std::pair<MbVector3D, MbVector3D> FirstDer(const MbCartPoint&) const override
    {
        return {m_placement.GetAxisX(), m_placement.GetAxisY()};
    }
    MbCartPoint PointProjection(const MbCartPoint3D& point) const override;
    std::optional<MbPlacement3D> GetPlanePlacement() const override { return m_placement; }

protected:
    MbPlane* Clone() const override { return new MbPlane(*this); }

private:
    MbPlacement3D m_placement;
};

// The curved surfaces that a body can have, as the modelling engine describes them: cylinders, cones, spheres, tori and
// splines. u runs round a surface of revolution, v along it; a cylinder's v is the height.
class MbCurvedSurface final : public MbSurface
{
public:
    // About the Z axis, the normal outwards. Null for a radius that isn't above 0.
    static SPtr<MbCurvedSurface> Cylinder(const MbPlacement3D& placement, double radius);

    // Takes over a surface of the engine. Only for the engine side of the kernel.
    struct Engine;
    explicit MbCurvedSurface(std::shared_ptr<const Engine> engine) : m_engine(std::move(engine)) {}
    const Engine& GetEngine() const { return *m_engine; }

    MbeSpaceType IsA() const override;
    MbMatrix TransformParameters(const MbMatrix3D& matrix) override;
    bool IsSame(const MbSurface& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const override;
    MbCartPoint3D PointOn(const MbCartPoint& uv) const override;
    std::pair<MbVector3D, MbVector3D> FirstDer(const MbCartPoint& uv) const override;
    MbCartPoint PointProjection(const MbCartPoint3D& point) const override;

protected:
    MbCurvedSurface* Clone() const override { return new MbCurvedSurface(*this); }

private:
    std::shared_ptr<const Engine> m_engine;
};
