/*
 * Asks a style source for the styles of one type, picks the description with the given id, and
 * returns the section profile it holds.
 */
#include "model/elements/SectionAspect.h"

#include "hostapi/IAecStyleSource.h"
#include "model/profiles/SectionStyleDescription.h"

namespace aec {

std::shared_ptr<const CAbstractSectionProfile> findSectionProfile(const IAecStyleSource* styles, eStyleType type,
                                                                  std::uint32_t styleId)
{
    AEC_ASSERT(styles != nullptr);
    return styles->getSectionStyles(type).getStyleDescription(styleId).getSectionProfile();
}

} // namespace aec
