#pragma once

#include "kernel/Curve3D.h"

#include <memory>

// Any other curve that an edge of a body can have, as the modelling engine describes it.
class MbSpline3D final : public MbCurve3D
{
public:
    // Takes over a curve of the engine. Only for the engine side of the kernel.
    struct Engine;
    MbSpline3D(std::shared_ptr<const Engine> engine, double tMin, double tMax)
        : m_engine(std::move(engine)), m_tMin(tMin), m_tMax(tMax)
    {}
    const Engine& GetEngine() const { return *m_engine; }

    MbeSpaceType IsA() const override { return st_Spline3D; }
    void Transform(const MbMatrix3D& matrix) override;
    bool IsSame(const MbCurve3D& other, double accuracy = Math::LengthEps) const override;
    void AddYourGabaritMtr(MbCube& cube, const MbMatrix3D& matrix) const override;
    double GetTMin() const override { return m_tMin; }
    double GetTMax() const override { return m_tMax; }
    bool IsClosed() const override;
    MbCartPoint3D PointOn(double t) const override;
    MbVector3D FirstDer(double t) const override;
    MbVector3D SecondDer(double t) const override;
    std::optional<MbPlaneCurve> GetPlaneCurve() const override { return std::nullopt; }
    SPtr<MbCurve> GetProjection(const MbPlacement3D& placement) const override;
    void Inverse() override;
    SPtr<MbCurve3D> Trimmed(double t1, double t2, int sense = 1) const override;

protected:
    MbSpline3D* Clone() const override { return new MbSpline3D(*this); }

private:
    std::shared_ptr<const Engine> m_engine;
    double m_tMin;
    double m_tMax;
};
