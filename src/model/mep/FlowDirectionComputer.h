#pragma once

#include "model/mepstyles/Connector.h"

#include <vector>

namespace aec {

class IAecStyleSource;
class IConnectorsProvider;
class IModelObject;

class CFlowDirectionComputer
{
public:
    CFlowDirectionComputer(const IAecStyleSource& styles, const IConnectorsProvider& connectors)
        : m_styles(styles), m_connectors(connectors)
    {}

    // Whether air, water or current enters or leaves an object: one for each port, nothing where the port doesn't say.
    // That of an air terminal, a cowl or a roof fan follows from the system that the object serves; fails for a system
    // in which it has no place.
    std::vector<std::optional<eFlowDirection>> computeFlowDirections(const IModelObject& object) const;

private:
    const IAecStyleSource& m_styles;
    const IConnectorsProvider& m_connectors;
};

} // namespace aec
