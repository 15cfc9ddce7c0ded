#pragma once

#include <vector>

namespace aec {

class IModelObject;
struct Connector;

class IConnectorsProvider
{
public:
    virtual ~IConnectorsProvider() = default;
    // One for each port, in a fixed order by which callers number the ports, in the object's own coordinates. Answers
    // for every object with ports: a pipe or duct has exactly the two of its style.
    virtual std::vector<Connector> getConnectors(const IModelObject& object) const = 0;
};

} // namespace aec
