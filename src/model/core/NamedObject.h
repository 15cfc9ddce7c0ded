#pragma once

#include <string>

namespace aec {

// An object that the user gives a name: a level, an axis, a section.
class INamedObject
{
public:
    virtual ~INamedObject() = default;
    virtual std::wstring getName() const = 0;
    virtual void setName(const std::wstring& name) = 0;
};

} // namespace aec
