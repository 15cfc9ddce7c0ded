#pragma once

#include <cstddef>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace aec {

class CUserDefinedSectionProfile;

// Evaluates the expressions of a section's dimensions, which may name other dimensions in any order. Dimensions are
// known by their places in the list of constraints. Of two with one name, the later one is meant.
class SectionProfileExpressionsCalculator
{
public:
    using Indices = std::set<std::size_t>;

    explicit SectionProfileExpressionsCalculator(const CUserDefinedSectionProfile& profile) : m_profile(profile) {}

    // False when an expression makes no sense or has no value, or when dimensions depend on each other in a ring. Only
    // a calculation that succeeds writes the values into the dimensions, and only when asked to. A dimension that never
    // got a value is invalid, and so is what names it, but doesn't keep others from theirs.
    bool calculate(bool updatesValues);

    const Indices& getIndependentDimensions() const { return m_independent; }
    // With the dimensions that its expression names. After a ring, all that name others.
    const std::map<std::size_t, Indices>& getDependentDimensions() const { return m_dependent; }
    const Indices& getInvalidDimensions() const { return m_invalid; }
    // The names of the dimensions that depend on themselves, when they were in the way.
    const std::vector<std::wstring>& getRing() const { return m_ring; }

private:
    const CUserDefinedSectionProfile& m_profile;
    Indices m_independent;
    std::map<std::size_t, Indices> m_dependent;
    Indices m_invalid;
    std::vector<std::wstring> m_ring;
};

} // namespace aec
