/*
 * Describes the fittings of pipes and ducts by their kind, sizes and ends. For pipes the record
 * gives the type and the outer diameters, while nominal diameters and ends come from the
 * connectors of the style; for ducts everything comes from the connectors. Lists whose values are
 * all equal are cut to one value before they are written. Styles with an Other record leave early
 * and get no set.
 */
#include "convert/core/MepPropertyNames.h"
#include "convert/export/mep/MepPropertySets.h"
#include "ifc2x3/Types.h"
#include "model/mepstyles/AirComponentStyle.h"
#include "model/mepstyles/PipeComponentStyle.h"

namespace aec {

namespace {

const wchar_t* getBendType(double angle)
{
    // Angles are in degrees and have to match within the tolerance; the nearest entry is not
    // sought. So 45 gives BEND_45DEGREE, but 60 gives OTHER.
    static constexpr std::pair<double, const wchar_t*> types[] = {
        {15, L"BEND_15DEGREE"}, {22.5, L"BEND_22_5DEGREE"}, {25, L"BEND_25DEGREE"},   {30, L"BEND_30DEGREE"},
        {45, L"BEND_45DEGREE"}, {67, L"BEND_67DEGREE"},     {76, L"BEND_76DEGREE"},   {87.5, L"BEND_87_5DEGREE"},
        {90, L"BEND_90DEGREE"}, {135, L"BEND_135DEGREE"},   {180, L"BEND_180DEGREE"},
    };
    for (const auto& [typeAngle, text] : types)
        if (aecmath::AnglePrecise::equal(typeAngle, angle))
            return text;
    return L"OTHER";
}

// Only a right angle is square. A tee at 45 becomes JUNCTION_TEE_Y, and a cross at 45 becomes
// OTHER, since the caller passes the second text.
const wchar_t* getJunctionType(double angle, const wchar_t* square, const wchar_t* other)
{
    return aecmath::AnglePrecise::equal(angle, 90) ? square : other;
}

// One value stands for many equal ones.
template <class Value, class Equal = std::equal_to<Value>>
std::vector<Value> shrink(std::vector<Value> values, Equal equal = {})
{
    // all_of is true for an empty list, and the resize would then invent a value, hence the first
    // test. 50, 50, 50 becomes 50, while 50, 32, 50 stays whole and in order.
    if (!values.empty() &&
        std::all_of(values.begin(), values.end(), [&](const Value& v) { return equal(v, values[0]); }))
        values.resize(1);
    return values;
}

// Lengths are compared with a tolerance, so that tiny differences from calculation don't keep
// equal sizes apart.
std::vector<double> shrinkLengths(const std::vector<double>& lengths)
{
    return shrink(lengths, aecmath::MetricPrecise::equal);
}

struct PipeFitting
{
    const wchar_t* type = L"OTHER";
    std::vector<double> diameters;
};

struct GetPipeFitting
{
    PipeFitting operator()(const PipeComponentBendParametrics& bend) const
    {
        return {getBendType(bend.angle), {bend.diameter}};
    }
    PipeFitting operator()(const PipeComponentTeeParametrics& tee) const
    {
        // The run of the tee counts twice, once for each of its ends, with the branch between
        // them: 50, 32, 50. If the branch is 50 too, one value is left after shrinking.
        return {getJunctionType(tee.secondPortAngle, L"JUNCTION_TEE_SQUARE", L"JUNCTION_TEE_Y"),
                {tee.mainDiameter, tee.branchDiameter, tee.mainDiameter}};
    }
    PipeFitting operator()(const PipeComponentReducerParametrics& reducer) const
    {
        return {L"OTHER", {reducer.inletDiameter, reducer.outletDiameter}};
    }
    PipeFitting operator()(const PipeComponentCrossParametrics& cross) const
    {
        return {getJunctionType(cross.angle, L"JUNCTION_CROSS_SQUARE", L"OTHER"),
                {cross.mainDiameter, cross.mainDiameter, cross.firstBranchDiameter, cross.secondBranchDiameter}};
    }
    // Serves the remaining records, each of which must have a diameter member, or the visit
    // doesn't compile.
    PipeFitting operator()(const auto& fitting) const { return {L"OTHER", {fitting.diameter}}; }
    // Preferred to the template above, which would ask this record for a diameter.
    // exportParametrics returns before the visit for such a record, but std::visit has to be able
    // to call it all the same.
    PipeFitting operator()(const PipeComponentOtherParametrics&) const { return {}; }
};

} // namespace

// Also used for the ends of manifolds. Types without a text of their own give NONE.
const wchar_t* getPipeEndText(eConnectorType type)
{
    switch (type) {
    case eConnectorType::Flanged:
        return L"FLANGED";
    case eConnectorType::Threaded:
        return L"THREADED";
    case eConnectorType::Grooved:
        return L"GROOVED";
    default:
        return L"NONE";
    }
}

void exportParametrics(const CPipeComponentStyle& style, CMepPropertySets& sets)
{
    if (std::holds_alternative<PipeComponentOtherParametrics>(style.getParametrics()))
        return;

    const PipeFitting fitting = std::visit(GetPipeFitting(), style.getParametrics());
    std::vector<double> nominalDiameters;
    std::vector<std::wstring> ends;
    for (const Connector& connector : style.getConnectors()) {
        const auto* port = std::get_if<PipePortParameters>(&connector.portParameters);
        // A port without a connector type adds nothing, so the ends and the nominal diameters
        // needn't match by index.
        if (port && port->oConnectorType)
            ends.push_back(getPipeEndText(*port->oConnectorType));
        if (port && port->getNominalDiameter())
            nominalDiameters.push_back(*port->getNominalDiameter());
    }

    sets.addText(L"SubType", fitting.type);
    sets.addLengths(L"OuterDiameter", shrinkLengths(fitting.diameters));
    sets.addLengths(L"NominalDiameter", shrinkLengths(nominalDiameters));
    sets.addTexts(L"EndStyleTreatmnent", shrink(ends)); // sic
    sets.finishSet(L"Pset_PipeFittingTypeCommon");
}

void exportParametrics(const CAirComponentStyle& style, CMepPropertySets& sets)
{
    if (std::holds_alternative<AirComponentOtherParametrics>(style.getParametrics()))
        return;

    std::vector<double> widths, heights;
    std::vector<std::wstring> ends;
    for (const Connector& connector : style.getConnectors())
        if (const auto* port = std::get_if<AirPortParameters>(&connector.portParameters)) {
            const auto joint = port->oConnectorType;
            // Unlike a pipe port, an air port without a joint still adds an entry, so there is one
            // end for each air port.
            ends.push_back(!joint                               ? L"NONE"
                           : *joint == eAirConnectorType::Other ? L"NOTDEFINED"
                                                                : mep::getJointText(*joint));
            // A round port adds a width but no height. A transition from round 200 to 300 by 150
            // gives widths 200, 300 and the single height 150.
            if (const auto* round = std::get_if<Diameter>(&port->channelGeometry))
                widths.push_back(round->diameter);
            if (const auto* sides = std::get_if<RectSides>(&port->channelGeometry)) {
                widths.push_back(sides->width);
                heights.push_back(sides->height);
            }
        }

    sets.addLengths(L"NominalDiameterOrWidth", shrinkLengths(widths));
    sets.addLengths(L"NominalHeight", shrinkLengths(heights));
    sets.addTexts(L"EndStyleTreatment", shrink(ends));
    sets.finishSet(L"Pset_DuctFittingTypeCommon");
}

} // namespace aec
