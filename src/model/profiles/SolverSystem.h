#pragma once

#include "kernel/Contour.h"
#include "kernel/Gce.h"
#include "model/profiles/SectionProfileConstraints.h"
#include "model/profiles/SectionProfileSolver.h"

#include <map>

namespace aec {

class CUserDefinedSectionProfile;

// A drawn section and its constraints as the constraint engine sees them, for the length of one operation.
class CSolverSystem
{
public:
    using Constraints = std::vector<std::shared_ptr<constraint::CConstraint>>;
    using Indices = CSectionProfileSolver::Indices;

    explicit CSolverSystem(const CUserDefinedSectionProfile& profile);

    // Not when a constraint names what isn't there.
    explicit operator bool() const { return m_system != nullptr; }
    GCE_system get() const { return m_system.get(); }
    const CUserDefinedSectionProfile& getProfile() const { return m_profile; }

    geom_item findPointItem(const ProfileItemRef& item) const;
    geom_item findCurveItem(const ProfileItemRef& item) const;

    const Constraints& getConstraints() const { return m_constraints; }
    // GCE_NULL_G, and nothing added, when the engine can't hold it.
    constraint_item addConstraint(const std::shared_ptr<constraint::CConstraint>& constraint);
    void removeLastConstraint();
    Constraints removeAllConstraints();
    // Adds a constraint that holds already and doesn't follow from others.
    void tryAddInferredConstraint(const std::shared_ptr<constraint::CConstraint>& constraint);

    Indices collectLinearDependentConstraints() const;
    Indices collectUnsatisfiedConstraints() const;

    // The outlines as the engine has them now.
    std::vector<SPtr<MbContour>> buildSolvedContours(bool inner) const;

private:
    void buildGeometry(std::uint64_t list, std::uint64_t index, const MbContour& contour);
    geom_item addSegment(const ProfileItemRef& ref, const MbCurve& curve, const GCE_pair& ends);
    geom_item addPoint(const ProfileItemRef& ref, const MbCartPoint& point);
    constraint_item convertConstraint(std::size_t index);
    MbCartPoint getPoint(geom_item item) const;

    struct Remove
    {
        void operator()(GCE_system system) const { GCE_RemoveSystem(system); }
    };

    const CUserDefinedSectionProfile& m_profile;
    Constraints m_constraints;
    std::unique_ptr<GCE_SystemData, Remove> m_system;
    std::map<ProfileItemRef, geom_item> m_pointItems;
    std::map<ProfileItemRef, geom_item> m_curveItems;
    std::map<constraint_item, std::size_t> m_gceToProfileConstraintsMap;
};

// Adds to the system what ConstraintInferenceOptions asks for.
void inferConstraints(CSolverSystem& system, const ConstraintInferenceOptions& options);

} // namespace aec
