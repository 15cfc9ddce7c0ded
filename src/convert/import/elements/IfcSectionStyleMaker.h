#pragma once

#include "ifc2x3/Forward.h"
#include "model/profiles/SectionStyleDescription.h"

namespace aec {

class IMui;

// Makes the section styles of imported columns, beams and plates.
class CIfcSectionStyleMaker
{
public:
    explicit CIfcSectionStyleMaker(const IMui& texts) : m_texts(texts) {}

    // Called as the file calls the profile, else by its kind and size: "Rectangle 200x300".
    SectionStyleDescription makeSectionStyleDescription(const Guid& styleType, const CAbstractSectionProfile& section,
                                                        const IfcProfileDef& profile) const;

private:
    const IMui& m_texts;
};

} // namespace aec
