#include "ifc2x3/step/Schema.h"

#include <unordered_map>

namespace step {

IfcPPEntityEnum findClass(std::string_view upperName)
{
    static const auto numbers = [] {
        std::unordered_map<std::string_view, IfcPPEntityEnum> result;
        for (int i = 1; i < classCount; ++i)
            result.emplace(upperNames[i], IfcPPEntityEnum(i));
        return result;
    }();
    const auto found = numbers.find(upperName);
    return found == numbers.end() ? IfcPPEntityEnum(0) : found->second;
}

} // namespace step
