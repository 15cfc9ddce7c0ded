#pragma once

#include "hostapi/IConnectorsProvider.h"

namespace refhost {

// The ports as the styles of the objects have them.
class Connectors final : public aec::IConnectorsProvider
{
public:
    std::vector<aec::Connector> getConnectors(const aec::IModelObject& object) const override;
};

} // namespace refhost
