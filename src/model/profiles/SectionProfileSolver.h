#pragma once

#include "kernel/Point.h"
#include "model/profiles/ProfileItems.h"

#include <cstddef>
#include <optional>
#include <set>

namespace aec {

class CUserDefinedSectionProfile;

// Which constraints to look for, and where.
struct ConstraintInferenceOptions
{
    std::set<ProfileItemRef> contours; // by list and index; none when empty
    std::set<std::int32_t> kinds{3, 4, 5, 6, 7, 8, 9, 11, 15};
    bool ignoreExistingConstraints = false;
};

// Makes a drawn section follow its constraints. An operation that fails leaves the section as it was, but for the
// values that expressions gave to its dimensions: getUnsatisfiedConstraints then tells what is in the way.
class CSectionProfileSolver
{
public:
    using Indices = std::set<std::size_t>; // of constraints

    explicit CSectionProfileSolver(CUserDefinedSectionProfile& profile) : m_profile(profile) {}

    bool solve();
    bool solveWithFixedItem(const ProfileItemRef& item);
    // Takes a point as near to the target as the constraints allow. A segment held at its middle keeps its direction
    // and its length.
    bool dragItem(const ProfileItemRef& item, const MbCartPoint& target);

    // Finds the constraints that follow from others, without moving anything.
    bool updateLinearDependentConstraints();
    // Those that the section doesn't follow as it is; nothing when they can't be told, such as for a constraint on a
    // piece that doesn't exist.
    std::optional<Indices> getUnsatisfiedConstraints();

    // Adds the constraints that the section follows already, but for those that follow from others.
    Indices inferConstraints(const ConstraintInferenceOptions& options);

private:
    CUserDefinedSectionProfile& m_profile;
};

} // namespace aec
