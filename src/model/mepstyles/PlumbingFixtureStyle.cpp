/*
 * Holds the table of plumbing fixture categories and answers two questions that depend on a
 * style's category. A row joins a number, default parametrics, ports and a list of system types.
 * Where the ports have fixed system types the list is empty; the sink and the floor drain have a
 * port of type None and list the choices instead.
 */
#include "model/mepstyles/PlumbingFixtureStyle.h"

#include "model/mepstyles/ComponentStyleImpl.h"

namespace aec {

// Only the type of the argument counts, not its value. The span points into a static array and so
// outlives the call.
static std::span<const StyleCategory<PlumbingFixtureParametrics>> getStyleCategories(ePlumbingFixtureCategory)
{
    using enum eSystemType;
    using Ports = std::vector<PortParameters>;
    const auto outlet = [](std::uint32_t diameter, eSystemType system) {
        return PipePortParameters(eConnectorType::Socket, diameter, eThreadSize{4}, eFlowDirection::Source, system);
    };
    static const PipePortParameters supply(eConnectorType::Threaded, 100, eThreadSize{3}, eFlowDirection::Sink,
                                           ColdWater);

    // The rows stand in the order of ePlumbingFixtureCategory, from Other = 0 to Urinal = 9.
    static const StyleCategory<PlumbingFixtureParametrics> categories[] = {
        {329, PlumbingFixtureOtherParametrics(), Ports(), {}},
        {330, PlumbingFixtureToiletPanParametrics(), Ports{outlet(100, Sewage), supply}, {}},
        {331, PlumbingFixtureWashBasinParametrics(), Ports{outlet(50, Sewage)}, {}},
        {332, PlumbingFixtureBathParametrics(), Ports{outlet(50, Sewage)}, {}},
        {333, PlumbingFixtureSinkParametrics(), Ports{outlet(50, None)}, {Sewage, IndustrialSewage}},
        {334, PlumbingFixtureShowerParametrics(), Ports{outlet(50, Sewage)}, {}},
        {335, PlumbingFixtureFloorDrainParametrics(), Ports{outlet(50, None)}, {Sewage, IndustrialSewage, StormWater}},
        {336, PlumbingFixtureRoofDrainParametrics(), Ports{outlet(100, StormWater)}, {}},
        {337, PlumbingFixtureBidetParametrics(), Ports{outlet(50, Sewage), supply}, {}},
        {338, PlumbingFixtureUrinalParametrics(), Ports{outlet(50, Sewage), supply}, {}},
    };
    return categories;
}

template class CComponentStyle<ePlumbingFixtureCategory, PlumbingFixtureParametrics>;

std::vector<eSystemType> CPlumbingFixtureStyle::getAllowedSystemTypes() const
{
    // A nonparametric style gets OtherPipes alone, whatever its category.
    return isParametric() ? getCategoryRow(getCategory()).systemTypes : std::vector{eSystemType::OtherPipes};
}

MbPlacement3D CPlumbingFixtureStyle::getBasePlacement() const
{
    using enum ePlumbingFixtureCategory;
    const Category category = getCategory();
    // 1 for a bidet or urinal, whose second port in the table is the supply, else 0. A toilet pan
    // has a supply too but goes by its outlet.
    const std::size_t connector = category == Bidet || category == Urinal;
    // Guards the subscript below: a bidet with a single connector gives 1 >= 1 and is placed
    // globally.
    if (category == Other || connector >= getConnectors().size())
        return MbPlacement3D::global;
    const bool alongX = category == Bath || category == Shower || category == RoofDrain;
    return {getConnectors()[connector].placement.GetOrigin(), alongX ? MbVector3D::xAxis : -MbVector3D::yAxis};
}

} // namespace aec
