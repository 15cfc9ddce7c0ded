/*
 * Supplies the default dimensions and ports for each pipe accessory category, and generates the
 * style templates for this category type. The static function hands out one table, built at its
 * first call. Small helpers describe the ports, so that the table keeps to one row per category.
 */
#include "model/mepstyles/PipeAccessoryStyle.h"

#include "model/mepstyles/ComponentStyleImpl.h"

namespace aec {

namespace {

using Ports = std::vector<PortParameters>;

constexpr eThreadSize HalfInch{2}, QuarterInch{0};

PipePortParameters port(eConnectorType type, std::uint32_t diameter, std::optional<eThreadSize> thread,
                        eFlowDirection direction = eFlowDirection::SourceAndSink)
{
    return {type, diameter, thread, direction, eSystemType::None};
}

// The same joint at both ends, through which water flows one way.
Ports oneWay(eConnectorType type, std::optional<eThreadSize> thread)
{
    // The sink comes first because the first placement in a run is the inlet, where water enters;
    // the source is the outlet.
    return {port(type, 20, thread, eFlowDirection::Sink), port(type, 20, thread, eFlowDirection::Source)};
}

} // namespace

// The argument's value is unused: its type alone picks this overload.
static std::span<const StyleCategory<PipeAccessoryParametrics>> getStyleCategories(ePipeAccessoryCategory)
{
    using enum eConnectorType;
    // One entry stands for a valve whose ends are alike; two are needed where the flow differs.
    // The table below copies these lists, so they are initialised before it.
    static const Ports welded{port(Welded, 20, {})}, weldedOneWay = oneWay(Welded, {}),
                                                     threadedOneWay = oneWay(Threaded, HalfInch);

    // The rows keep the order of ePipeAccessoryCategory, where the globe valve is last. The
    // numbers follow the variant instead: 817 plus the index there, so the globe valve at index 9
    // has 826.
    static const StyleCategory<PipeAccessoryParametrics> categories[] = {
        {817, PipeAccessoryOtherParametrics(), Ports()},
        {818, PipeAccessoryValveParametrics(), welded},
        {819, PipeAccessoryBallValveParametrics(), welded},
        {820, PipeAccessoryCheckValveParametrics(), weldedOneWay},
        {821, PipeAccessoryStrainerParametrics(), weldedOneWay},
        {822, PipeAccessoryWaterMeterParametrics(), weldedOneWay},
        {825, PipeAccessoryBalancingValveParametrics(), threadedOneWay},
        {823, PipeAccessoryControlValveParametrics(), threadedOneWay},
        {824, PipeAccessoryPressureReliefValveParametrics(), threadedOneWay},
        {827, PipeAccessoryPressureReducingValveParametrics(), threadedOneWay},
        {832, PipeAccessoryHeatMeterParametrics(), threadedOneWay},
        {828, PipeAccessoryAirReleaseValveParametrics(), threadedOneWay},
        {829, PipeAccessorySystemFillingValveParametrics(), threadedOneWay},
        {831, PipeAccessoryManometerParametrics(), Ports{port(Threaded, 20, QuarterInch)}},
        {830, PipeAccessoryBypassValveParametrics(), threadedOneWay},
        {833, PipeAccessoryButterflyValveParametrics(), Ports{port(Flanged, 50, HalfInch)}},
        {834, PipeAccessoryThermometerParametrics(), Ports{port(Threaded, 50, QuarterInch)}},
        {826, PipeAccessoryGlobeValveParametrics(), threadedOneWay},
    };
    // The span only refers to the array, which must therefore stay static.
    return categories;
}

// An explicit instantiation covers the members of the class it names but not those of a base, so
// each template has its own line.
template class CComponentStyle<ePipeAccessoryCategory, PipeAccessoryParametrics>;
template class CRouteComponentStyle<ePipeAccessoryCategory, PipeAccessoryParametrics>;

} // namespace aec
