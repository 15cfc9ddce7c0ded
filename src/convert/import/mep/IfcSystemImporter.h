#pragma once

#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/Forward.h"
#include "model/mep/MepSystemStyleDescription.h"

#include <vector>

namespace aec {

class IMui;

// The systems of a file that imported equipment belongs to. Systems of the same name are one.
class CIfcSystemImporter
{
public:
    explicit CIfcSystemImporter(const IMui& texts) : m_texts(texts) {}

    // Of several systems that the element is in, the last one counts. The type is that of the first element.
    void registerElementSystem(const IfcObject& element, eSystemType type);

    // Gives the project those that it doesn't have yet.
    void commit(IStyles<CMepSystemStyleDescription>& project) const;

private:
    const IMui& m_texts;
    std::vector<CMepSystemStyleDescription> m_systems;
};

} // namespace aec
