#pragma once

#include "kernel/Contour.h"
#include "model/profiles/ProfileItems.h"

#include <optional>
#include <set>
#include <utility>

namespace aec {

class CUserDefinedSectionProfile;

// Walks the segments of a drawn section, those of the outer contours first; or only those of the contours that are
// named by list and index.
class CUserDefinedSectionProfileIterator
{
public:
    using Contours = std::set<ProfileItemRef>;

    explicit CUserDefinedSectionProfileIterator(const CUserDefinedSectionProfile& profile);
    CUserDefinedSectionProfileIterator(const CUserDefinedSectionProfile& profile, const Contours& contours);
    static CUserDefinedSectionProfileIterator end(const CUserDefinedSectionProfile& profile);

    bool isAtEnd() const { return !m_oCurr; }
    // Null and a reference to nothing at the end.
    std::pair<const MbCurve*, ProfileItemRef> operator*() const;
    CUserDefinedSectionProfileIterator& operator++();
    bool operator==(const CUserDefinedSectionProfileIterator& other) const
    {
        return m_profile == other.m_profile && m_oCurr == other.m_oCurr;
    }

private:
    bool isWanted() const;
    void goToNextContour();

    const CUserDefinedSectionProfile* m_profile;
    std::optional<Contours> m_filter;
    std::optional<ProfileItemRef> m_oCurr;
};

bool isValid(const CUserDefinedSectionProfile& profile, const ProfileItemRef& item);

} // namespace aec
