/*
 * Walks segments by a position made of list, contour and segment, and drops that position once
 * both lists are used up. Construction and each step past a contour's last segment rely on the
 * same search, which skips contours that are empty or filtered out. The profile is held by pointer
 * and read at each step, so it must outlive the iterator.
 */
#include "model/profiles/UserDefinedSectionProfileIterator.h"

#include "model/profiles/UserDefinedSectionProfile.h"

#include <algorithm>

namespace aec {

bool isValid(const CUserDefinedSectionProfile& profile, const ProfileItemRef& item)
{
    // List 0 is the outer contours and list 1 the inner ones; there is no other.
    if (item.contourList > 1)
        return false;
    const auto& contours = profile.getContours(item.contourList == 1);
    return item.contourIndex < contours.size() && item.segmentIndex < contours[item.contourIndex]->GetSegmentsCount();
}

CUserDefinedSectionProfileIterator::CUserDefinedSectionProfileIterator(const CUserDefinedSectionProfile& profile)
    : m_profile(&profile), m_oCurr(ProfileItemRef{0, 0, 0, e_Curve})
{
    if (!isWanted())
        goToNextContour();
}

CUserDefinedSectionProfileIterator::CUserDefinedSectionProfileIterator(const CUserDefinedSectionProfile& profile,
                                                                       const Contours& contours)
    : m_profile(&profile), m_filter(contours), m_oCurr(ProfileItemRef{0, 0, 0, e_Curve})
{
    if (!isWanted())
        goToNextContour();
}

CUserDefinedSectionProfileIterator CUserDefinedSectionProfileIterator::end(const CUserDefinedSectionProfile& profile)
{
    CUserDefinedSectionProfileIterator iterator(profile);
    // Comparison looks only at profile and position, so a finished walk equals this one whether it
    // was filtered or not.
    iterator.m_oCurr.reset();
    return iterator;
}

std::pair<const MbCurve*, ProfileItemRef> CUserDefinedSectionProfileIterator::operator*() const
{
    if (!m_oCurr)
        return {};
    const auto& contours = m_profile->getContours(m_oCurr->contourList == 1);
    return {contours[m_oCurr->contourIndex]->GetSegment(m_oCurr->segmentIndex).get(), *m_oCurr};
}

CUserDefinedSectionProfileIterator& CUserDefinedSectionProfileIterator::operator++()
{
    if (!m_oCurr)
        return *this;
    ++m_oCurr->segmentIndex;
    if (!isValid(*m_profile, *m_oCurr))
        goToNextContour();
    return *this;
}

// A contour with segments that no filter leaves out.
bool CUserDefinedSectionProfileIterator::isWanted() const
{
    // Only list and contour index of a filter entry count, not its segment. An empty filter set
    // lets nothing through, unlike no filter.
    return isValid(*m_profile, *m_oCurr) &&
           (!m_filter || std::any_of(m_filter->begin(), m_filter->end(), [this](const ProfileItemRef& contour) {
               return contour.contourList == m_oCurr->contourList && contour.contourIndex == m_oCurr->contourIndex;
           }));
}

void CUserDefinedSectionProfileIterator::goToNextContour()
{
    m_oCurr->segmentIndex = 0;
    do {
        ++m_oCurr->contourIndex;
        // This is a loop because the inner list may be empty too. With one outer contour and no
        // inner ones, index 1 leads to list 1, index 0, which is again past the end, and the walk
        // is over.
        while (m_oCurr->contourIndex >= m_profile->getContours(m_oCurr->contourList == 1).size()) {
            if (m_oCurr->contourList == 1)
                return m_oCurr.reset();
            m_oCurr->contourList = 1;
            m_oCurr->contourIndex = 0;
        }
    } while (!isWanted());
}

} // namespace aec
