#pragma once

#include "ifc2x3/Forward.h"

#include <map>
#include <memory>

namespace aec {

class CIfcImportContext;

// A window cuts all walls that it reaches, and files give each of them an opening for it. These openings share their
// body and its place, and one of them stands for all: that which is filled, else the first.
class CSharedOpenings
{
public:
    explicit CSharedOpenings(const CIfcImportContext& context);

    // Null for an opening that stands for itself.
    std::shared_ptr<IfcOpeningElement> findMain(const IfcOpeningElement& opening) const;

private:
    std::map<int, std::shared_ptr<IfcOpeningElement>> m_mains;
};

} // namespace aec
