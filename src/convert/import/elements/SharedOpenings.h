#pragma once

#include "ifc2x3/Forward.h"

#include <map>
#include <memory>
#include <vector>

namespace aec {

class CIfcImportContext;

// A window cuts all walls that it reaches, and files give each of them an opening for it. These openings share their
// body and its place.
class CSharedOpenings
{
public:
    using Openings = std::vector<std::shared_ptr<IfcOpeningElement>>;

    explicit CSharedOpenings(const CIfcImportContext& context);

    // All that are one with this, also itself; the one that is filled comes first. Null for an opening that stands
    // alone.
    const Openings* find(const IfcOpeningElement& opening) const;

private:
    std::map<int, std::shared_ptr<const Openings>> m_openings;
};

} // namespace aec
