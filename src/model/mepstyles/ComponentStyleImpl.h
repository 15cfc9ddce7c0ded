/*
 * Builds and edits a style from its category's row in the table: the row's default record becomes
 * m_parametrics, and makeConnectors turns that record into connectors. The record is a variant, so
 * std::visit finds the alternative in use, and a requires test settles at compile time whether it
 * has a given member. A record that lacks the member gets a fallback instead of an error. When the
 * dimensions of a record have changed, updateConnectorPlacements moves the existing connectors to
 * match.
 */
#pragma once

#include "model/mepstyles/ComponentStyle.h"

#include <span>

// The code of CComponentStyle, for the source files of the kinds of styles only. They give it the table of categories,
//
//     static std::span<const StyleCategory<Parametrics>> getStyleCategories(Category);
//
// found by the type of its argument, and instantiate the class.
namespace aec {

// What a record says of its connectors, in one of three ways: their placements, their placements by the ports, or all.
template <class Record>
std::vector<Connector> makeConnectors(const Record& record, const std::vector<PortParameters>& ports)
{
    // A record that makes whole connectors itself comes first, and the ports passed in are then
    // ignored.
    if constexpr (requires { record.getConnectors(); })
        return record.getConnectors();
    else {
        Placements placements;
        // A record with none of the three methods leaves the list empty and so gets no connectors.
        if constexpr (requires { record.getConnectorPlacements(ports); })
            placements = record.getConnectorPlacements(ports);
        else if constexpr (requires { record.getConnectorPlacements(); })
            placements = record.getConnectorPlacements();

        std::vector<Connector> connectors;
        // The size of the list so far is the index of the next connector. Once the ports run out,
        // the last one serves again: three placements with two ports take ports 0, 1 and 1. The
        // test for no ports must come first, because ports.size() - 1 would wrap round at zero;
        // the connector then gets a default pipe port.
        for (const MbPlacement3D& placement : placements)
            connectors.push_back(
                {placement, ports.empty() ? PortParameters() : ports[std::min(connectors.size(), ports.size() - 1)]});
        return connectors;
    }
}

template <class Category, class Parametrics>
CComponentStyle<Category, Parametrics>::CComponentStyle(eStyleType type, Category category)
    : m_category(category), m_userAttributes(getStyleTypeGuid(type))
{
    resetParametricsAndConnectors();
}

template <class Category, class Parametrics>
const StyleCategory<Parametrics>& CComponentStyle<Category, Parametrics>::getCategoryRow(Category category)
{
    // The span only views the table and the caller gets a reference into it, so the table must
    // outlive the call.
    const std::span<const StyleCategory<Parametrics>> categories = getStyleCategories(category);
    // The category's number is the index of its row, so the rows must stand in the order of the
    // enumerators.
    if (static_cast<std::size_t>(category) >= categories.size())
        AEC_FAIL("Invalid category");
    return categories[static_cast<std::size_t>(category)];
}

template <class Category, class Parametrics>
std::wstring CComponentStyle<Category, Parametrics>::getCategoryName(Category category, const IMui& texts)
{
    return texts.getText(getCategoryRow(category).nameText);
}

template <class Category, class Parametrics>
void CComponentStyle<Category, Parametrics>::resetParametricsAndConnectors()
{
    const StyleCategory<Parametrics>& row = getCategoryRow(m_category);
    m_parametrics = row.parametrics;
    // The new record must be in place by now, since the connectors are made from it. A row without
    // ports leaves the connectors as they were.
    if (row.ports)
        m_connectors =
            std::visit([&](const auto& record) { return makeConnectors(record, *row.ports); }, m_parametrics);
}

template <class Category, class Parametrics>
void CComponentStyle<Category, Parametrics>::updateConnectorPlacements()
{
    // The connectors' own ports go back in, for records that place by them. Only the placements
    // are taken from the result, so port parameters and hasPlace stay.
    std::vector<PortParameters> ports;
    for (const Connector& connector : getConnectors())
        ports.push_back(connector.portParameters);
    const auto moved = std::visit([&](const auto& record) { return makeConnectors(record, ports); }, m_parametrics);
    // Old and new are matched by index, so this can't serve a change that adds or removes a
    // connector.
    AEC_ASSERT(moved.size() == m_connectors->size());
    for (std::size_t i = 0; i < moved.size(); ++i)
        (*m_connectors)[i].placement = moved[i].placement;
}

template <class Category, class Parametrics>
Guid CComponentStyle<Category, Parametrics>::getGeometryId() const
{
    return std::visit(
        [](const auto& record) {
            if constexpr (requires { record.geometryId; })
                return record.geometryId;
            else
                return NoGeometryId;
        },
        m_parametrics);
}

template <class Category, class Parametrics>
void CComponentStyle<Category, Parametrics>::setGeometryId(const Guid& id)
{
    // A record without a geometryId ignores the call.
    std::visit(
        [&](auto& record) {
            if constexpr (requires { record.geometryId; })
                record.geometryId = id;
        },
        m_parametrics);
}

template <class Category, class Parametrics>
bool CComponentStyle<Category, Parametrics>::isParametric() const
{
    // Id 1 counts as parametric even if its record has a geometryId. Otherwise having that member
    // decides, whatever its value.
    return getId() == 1 || std::visit(
                               [](const auto& record) {
                                   return !requires
                                   {
                                       record.geometryId;
                                   };
                               },
                               m_parametrics);
}

template <class Category, class Parametrics>
bool CRouteComponentStyle<Category, Parametrics>::isRotatable() const
{
    // A record that says nothing about turning can turn. The base class depends on the template
    // parameters, hence the this->.
    return std::visit(
        [](const auto& record) {
            if constexpr (requires { record.isRotatable(); })
                return record.isRotatable();
            else
                return true;
        },
        this->getParametrics());
}

template <class Category, class Parametrics>
MbPlacement3D CRouteComponentStyle<Category, Parametrics>::getRotationPlacement() const
{
    return std::visit(
        [](const auto& record) {
            if constexpr (requires { record.getRotationPlacement(); })
                return record.getRotationPlacement();
            else
                return MbPlacement3D::global;
        },
        this->getParametrics());
}

} // namespace aec
