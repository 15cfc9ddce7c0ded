#pragma once

#include "hostapi/StyleType.h"
#include "model/core/Attribute.h"

#include <cstdint>
#include <map>
#include <string>

class CItemIdSet;

namespace aec {

// An object that refers to styles of the host.
class IStyledObject
{
public:
    virtual ~IStyledObject() = default;
    // Only for the types that the object uses.
    virtual void setStyleId(eStyleType type, std::uint32_t id) = 0;
    virtual std::uint32_t getStyleId(eStyleType type) const = 0;
    virtual std::map<eStyleType, std::uint32_t> getStyles() const = 0;
    // Objects whose styles change with this one's.
    virtual CItemIdSet getRelatedObjectIds() const = 0;
};

namespace drawing {

// An object that the user labels: W-12.
class IShapeForMarking
{
public:
    virtual ~IShapeForMarking() = default;
    virtual CEnumAttribute getAttrTypeMark() const = 0;
    virtual std::wstring getMark() const = 0; // empty when there is none
    virtual void setMark(const std::wstring& mark) = 0;
};

} // namespace drawing
} // namespace aec
