#pragma once

#include <string>

struct MbCube;

namespace aec {

class IObjectProvider;
struct Guid;

// A group of objects that is defined once and shown wherever an instance refers to it. The assembly's own heights count
// from the lowest level on which some of its objects stand; when all are of kinds that know no level, such as pipes,
// from the lowest level that it holds.
class IAssemblyDefinition
{
public:
    virtual ~IAssemblyDefinition() = default;
    virtual std::wstring getName() const = 0;
    virtual std::wstring getMark() const = 0;
    virtual MbCube getBox() const = 0; // in the assembly's own coordinates
    virtual bool isEmpty() const = 0;
    virtual const IObjectProvider& getObjects() const = 0;
};

class IAssemblySource
{
public:
    virtual ~IAssemblySource() = default;
    virtual bool contains(const Guid& assembly) const = 0;
    // An empty definition for an assembly that the project doesn't hold.
    virtual const IAssemblyDefinition& get(const Guid& assembly) const = 0;
};

} // namespace aec
