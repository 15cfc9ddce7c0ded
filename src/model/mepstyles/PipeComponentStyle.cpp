/*
 * Supplies the default dimensions and ports for each pipe fitting category and generates the style
 * templates for them. The table is built once, at the first call, from a few shared ports.
 */
#include "model/mepstyles/PipeComponentStyle.h"

#include "model/mepstyles/ComponentStyleImpl.h"

namespace aec {

static std::span<const StyleCategory<PipeComponentParametrics>> getStyleCategories(ePipeComponentCategory)
{
    const auto port = [](eConnectorType type, std::uint32_t diameter) {
        return PipePortParameters(type, diameter, {}, eFlowDirection::SourceAndSink, eSystemType::None);
    };
    using Ports = std::vector<PortParameters>;
    // None of these ports has a thread, and water may flow either way. The diameters repeat the
    // defaults of the records.
    static const PipePortParameters welded20 = port(eConnectorType::Welded, 20),
                                    welded25 = port(eConnectorType::Welded, 25),
                                    socket110 = port(eConnectorType::Socket, 110);

    // Rows, category numbers and variant indices share one order here, and a new row must keep it.
    // Only the reducer needs two ports, the inlet of 25 before the outlet of 20.
    static const StyleCategory<PipeComponentParametrics> categories[] = {
        {853, PipeComponentOtherParametrics(), Ports()},
        {854, PipeComponentBendParametrics(), Ports{welded20}},
        {855, PipeComponentTeeParametrics(), Ports{welded20}},
        {856, PipeComponentReducerParametrics(), Ports{welded25, welded20}},
        {857, PipeComponentCouplingParametrics(), Ports{welded20}},
        {858, PipeComponentCrossingParametrics(), Ports{welded20}},
        {859, PipeComponentCapParametrics(), Ports{welded20}},
        {860, PipeComponentCrossParametrics(), Ports{welded20}},
        {861, PipeComponentCleanoutParametrics(), Ports{socket110}},
    };
    return categories;
}

// These two lines match the extern declarations in the header, without which other files would
// generate the members themselves.
template class CComponentStyle<ePipeComponentCategory, PipeComponentParametrics>;
template class CRouteComponentStyle<ePipeComponentCategory, PipeComponentParametrics>;

} // namespace aec
