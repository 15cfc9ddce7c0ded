#pragma once

#include "base/Guid.h"
#include "hostapi/StyleType.h"
#include "model/reinforcement/ReinforcementParameters.h"

#include <memory>
#include <string>

namespace aec {

// A style made of numbered parameters, some of which are ids of other styles. By this the host keeps and edits styles
// without knowing their kind.
class IParametricStyle
{
public:
    virtual const std::wstring& getName() const = 0;
    virtual void setName(std::wstring name) = 0;
    virtual std::uint32_t getId() const = 0;
    virtual void setId(std::uint32_t id) = 0;
    virtual const Guid& getGuid() const = 0;
    virtual void setGuid(const Guid& guid) = 0;

    // For a style that is deleted: parameters that name it get their default values. And for styles that get new ids.
    // Whether anything changed.
    virtual bool resetReferencesToStyle(eStyleType type, int id) = 0;
    virtual bool remapStyleReferences(eStyleType type, const std::map<int, int>& newIds) = 0;

protected:
    ~IParametricStyle() = default; // a style is held as what it is, or by a shared pointer from its creator
};

class IParametricStyleCreator
{
public:
    virtual ~IParametricStyleCreator() = default;
    // With default values, and without an id.
    virtual std::shared_ptr<IParametricStyle> create(const std::wstring& name, ReinforcementUnitType type) const = 0;
    virtual std::wstring getStyleKindName() const = 0; // what users call such styles
};

} // namespace aec
