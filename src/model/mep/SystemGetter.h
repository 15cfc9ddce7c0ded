#pragma once

#include "model/core/ItemIdSet.h"
#include "model/mepstyles/Connector.h"
#include "model/mepstyles/SystemType.h"

#include <set>

namespace aec {

class IAecStyleSource;
class IConnectorsProvider;
class IModelObject;
class IObjectProvider;

// Which systems an MEP object belongs to: those of the routes on which it sits, or which end at it, and those that a
// file gave it.
class CSystemGetter
{
public:
    // The texts are only for the names of system types.
    CSystemGetter(const IObjectProvider& objects, const IAecStyleSource& styles, const IConnectorsProvider& connectors,
                  const IMui* texts = nullptr)
        : m_objects(objects), m_styles(styles), m_connectors(connectors), m_texts(texts)
    {}

    // One for each route, in the order of the routes' ids, then the object's own; or each system once. Empty for an
    // object of another kind, and for null.
    std::vector<std::uint32_t> getSystemStyleIds(const IModelObject* object) const;
    std::set<std::uint32_t> getSystemStyleIdSet(const IModelObject* object) const;
    // One for each port: that of the route which ends there, or else the object's own in its place, or else the last of
    // all. Empty for an object without systems.
    std::vector<std::uint32_t> getPortSystemStyleIds(const IModelObject& object, std::size_t portCount) const;

    // Of a terminal, one for each port; of a route or a route point, its own.
    std::vector<eSystemType> getSystemTypes(const IModelObject* object) const;
    std::set<eSystemType> getCommonSystemTypes(const CItemIdSet& ids) const; // that all the objects have
    static std::vector<eSystemType> getConnectorSystemTypes(const std::vector<Connector>& connectors,
                                                            eSystemType byDefault);

    // Of all systems of the object, in natural order.
    std::wstring getSystemNames(const IModelObject* object, const std::wstring& separator) const;
    std::wstring getSystemLabels(const IModelObject* object, const std::wstring& separator) const;
    std::wstring getSystemTypeNames(const IModelObject* object, const std::wstring& separator) const;

    // As materials have it. Nothing for an object that belongs to no system, or to several.
    std::optional<std::uint32_t> getSystemColor(const IModelObject& object) const;

private:
    const IObjectProvider& m_objects;
    const IAecStyleSource& m_styles;
    const IConnectorsProvider& m_connectors;
    const IMui* m_texts;
};

// The type that a route or a terminal has itself. Fails for other objects.
eSystemType getObjectSystemType(const IModelObject& object);

// Gives the type to the ports that leave it to their object.
void assignSystemTypeToConnectors(std::vector<Connector>& connectors, eSystemType type);

// The ids that stand in every list. One that stands in a list twice counts twice.
std::vector<std::uint32_t> getCommonIds(const std::vector<std::vector<std::uint32_t>>& lists);

CItemIdSet getTerminalRouteIds(const IModelObject& object); // fails for an object at which no routes end

} // namespace aec
