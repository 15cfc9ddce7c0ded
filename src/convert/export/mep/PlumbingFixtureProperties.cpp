/*
 * Writes the properties of a plumbing fixture style into an IFC property set. exportParametrics
 * visits the style's record, and the record's type picks the overload. For most kinds, the
 * parametric record and the one of a stored body end in the same helper: the first fills gaps with
 * fixed values, the second passes on what may be unknown. The helpers add properties to the shared
 * CMepPropertySets and then finish the set, so additions have to come first. Drains also need the
 * style itself, for the outlet size in its connectors.
 */
#include "convert/core/MepPropertyNames.h"
#include "convert/export/mep/MepPropertySets.h"
#include "ifc2x3/Types.h"
#include "model/mepstyles/PlumbingFixtureStyle.h"

namespace aec {

namespace {

// One function for each record that has properties. Those of a stored body write what is known of it.
class Exporter
{
public:
    using Code = std::optional<std::uint32_t>;

    Exporter(const CPlumbingFixtureStyle& style, CMepPropertySets& sets) : m_style(style), m_sets(sets) {}

    void operator()(const PlumbingFixtureToiletPanParametrics& pan) const
    {
        addToiletPan(pan.tankType, pan.installationType, pan.spilloverLevel);
    }
    void operator()(const PlumbingFixtureNonparametricToiletPanParametrics& pan) const
    {
        // An unknown level isn't left out here but goes to addLength as 0.
        addToiletPan(pan.tankType, pan.installationType, pan.spilloverLevel.value_or(0));
    }
    void operator()(const PlumbingFixtureWashBasinParametrics& basin) const
    {
        // The record gives the mounting alone. Basin type and a drain size of 50 are fixed.
        addWashBasin(L"HandRinse", basin.mountingType, 50);
    }
    void operator()(const PlumbingFixtureNonparametricWashBasinParametrics& basin) const
    {
        addWashBasin(basin.basinType, basin.mountingType, basin.drainSize.value_or(0));
    }
    // The thickness of 10 comes before the drain size of 50. Both are doubles, so swapping them
    // would still compile.
    void operator()(const PlumbingFixtureBathParametrics&) const { addBath(L"Domestic", 10, 50, false); }
    void operator()(const PlumbingFixtureNonparametricBathParametrics& bath) const
    {
        // Unknown lengths become 0, but unknown type and grab handles stay empty so that addBath
        // can leave them out.
        addBath(bath.bathType, bath.materialThickness.value_or(0), bath.drainSize.value_or(0), bath.hasGrabHandles);
    }
    void operator()(const PlumbingFixtureSinkParametrics& sink) const { addSink(sink.sinkType, sink.mountingType); }
    void operator()(const PlumbingFixtureNonparametricSinkParametrics& sink) const
    {
        addSink(sink.sinkType, sink.mountingType);
    }
    void operator()(const PlumbingFixtureShowerParametrics&) const
    {
        m_sets.addText(L"ShowerType", L"Individual");
        finishSanitary(mep::c_showerSet);
    }
    // Writes no ShowerType, unlike the parametric shower, which is put down as Individual.
    void operator()(const PlumbingFixtureNonparametricShowerParametrics&) const { finishSanitary(mep::c_showerSet); }
    void operator()(const PlumbingFixtureBidetParametrics& bidet) const { addBidet(bidet.mountingType); }
    void operator()(const PlumbingFixtureNonparametricBidetParametrics& bidet) const { addBidet(bidet.mountingType); }
    void operator()(const PlumbingFixtureUrinalParametrics&) const
    {
        m_sets.addText(L"UrinalType", L"Bowl");
        m_sets.finishSet(mep::c_urinalSet);
    }

    void operator()(const PlumbingFixtureFloorDrainParametrics& drain) const
    {
        addBody(drain.bodySize, drain.bodyDepth);
        m_sets.addText(L"TrapType", L"Unset");
        m_sets.addFlag(L"HasStrainer", true);
        addOutletSize();
        m_sets.addCode(mep::c_inletPattern, drain.floorDrainType);
        // A cover without thickness counts as no cover: at 0 neither its length nor its width is
        // written, whatever the record says of them.
        if (aecmath::MetricPrecise(drain.coverThickness) > 0)
            addCover(drain.coverLength, drain.coverWidth);
        m_sets.finishSet(mep::c_floorDrainSet);
    }
    void operator()(const PlumbingFixtureNonparametricFloorDrainParametrics& drain) const
    {
        m_sets.addBodySizes();
        m_sets.addCode(mep::c_inletPattern, drain.floorDrainType);
        // Adds the outlet size too, so there is no call of addOutletSize here. A second one would
        // add the property twice.
        addKnownCover(drain.coverLength, drain.coverWidth);
        m_sets.finishSet(mep::c_floorDrainSet);
    }
    void operator()(const PlumbingFixtureRoofDrainParametrics& drain) const
    {
        addBody(drain.bodyDiameter, drain.bodyDepth);
        // The cover is round, so its diameter serves as both length and width.
        addCover(drain.coverDiameter, drain.coverDiameter);
        addOutletSize();
        m_sets.finishSet(mep::c_roofDrainSet);
    }
    void operator()(const PlumbingFixtureNonparametricRoofDrainParametrics& drain) const
    {
        m_sets.addBodySizes();
        addKnownCover(drain.coverLength, drain.coverWidth);
        m_sets.finishSet(mep::c_roofDrainSet);
    }

    // These two get no set at all. The overloads are there because std::visit needs one for each
    // record type.
    void operator()(const PlumbingFixtureOtherParametrics&) const {}
    void operator()(const PlumbingFixtureNonparametricUrinalParametrics&) const {}

private:
    // The common end of the sanitary sets that have nominal sizes. Urinals and bidets call
    // finishSet themselves and go without them.
    void finishSanitary(const wchar_t* name) const
    {
        m_sets.addNominalSizes(L"NominalDepth");
        m_sets.finishSet(name);
    }
    // Takes the codes as optionals, so that both kinds of pan record can be passed. The pan type
    // is the same text for both.
    void addToiletPan(Code tankType, Code installationType, double spilloverLevel) const
    {
        m_sets.addCode(mep::c_toiletType, tankType);
        m_sets.addText(L"ToiletPanType", L"Siphonic");
        m_sets.addCode(mep::c_panMounting, installationType);
        m_sets.addLength(mep::c_spilloverLevel, spilloverLevel);
        finishSanitary(mep::c_toiletPanSet);
    }
    void addWashBasin(const std::optional<std::wstring>& type, Code mountingType, double drainSize) const
    {
        // Without a type the property is missing from the set, rather than present with an empty
        // text.
        if (type)
            m_sets.addText(mep::c_washBasinType, *type);
        m_sets.addCode(mep::c_washBasinMounting, mountingType);
        m_sets.addLength(mep::c_drainSize, drainSize);
        finishSanitary(mep::c_washBasinSet);
    }
    void addBath(const std::optional<std::wstring>& type, double thickness, double drainSize,
                 std::optional<bool> hasGrabHandles) const
    {
        if (type)
            m_sets.addText(mep::c_bathType, *type);
        m_sets.addLength(mep::c_drainSize, drainSize);
        m_sets.addLength(mep::c_materialThickness, thickness);
        // Three cases: true and false are both written as a flag, and unknown writes nothing.
        // Testing the value instead of the optional would lose the false.
        if (hasGrabHandles)
            m_sets.addFlag(mep::c_hasGrabHandles, *hasGrabHandles);
        finishSanitary(mep::c_bathSet);
    }
    void addSink(Code sinkType, Code mountingType) const
    {
        m_sets.addCode(mep::c_sinkType, sinkType);
        m_sets.addCode(mep::c_sinkMounting, mountingType);
        finishSanitary(mep::c_sinkSet);
    }
    void addBidet(Code mountingType) const
    {
        m_sets.addCode(mep::c_sanitaryMounting, mountingType);
        m_sets.finishSet(mep::c_bidetSet);
    }

    // One size stands for length and width, since the parametric drains have a square or round
    // body.
    void addBody(double size, double depth) const
    {
        m_sets.addLength(mep::c_bodyLength, size);
        m_sets.addLength(L"NominalBodyWidth", size);
        m_sets.addLength(mep::c_bodyDepth, depth);
    }
    void addCover(double length, double width) const
    {
        m_sets.addLength(mep::c_coverLength, length);
        m_sets.addLength(mep::c_coverWidth, width);
    }
    // Length and width are checked apart, so a cover of which one is known still gets that one.
    // The outlet size is added in any case, even when both are unknown.
    void addKnownCover(const std::optional<Length>& length, const std::optional<Length>& width) const
    {
        if (length)
            m_sets.addLength(mep::c_coverLength, *length);
        if (width)
            m_sets.addLength(mep::c_coverWidth, *width);
        addOutletSize();
    }
    void addOutletSize() const
    {
        // The first pipe port with a diameter wins and ends the search. With an air port, a pipe
        // port without diameter and pipe ports of 100 and 50, in this order, 100 is written. When
        // no port fits, the property is left out. The order of the connectors therefore matters.
        for (const Connector& connector : m_style.getConnectors())
            if (const auto* port = std::get_if<PipePortParameters>(&connector.portParameters); port && port->oDiameter)
                return m_sets.addLength(mep::c_outletSize, *port->oDiameter);
    }

    // Read for its connectors alone. The record comes in through the visit.
    const CPlumbingFixtureStyle& m_style;
    CMepPropertySets& m_sets;
};

} // namespace

void exportParametrics(const CPlumbingFixtureStyle& style, CMepPropertySets& sets)
{
    // The exporter lives just for this call, so its two references can't outlast the arguments.
    std::visit(Exporter(style, sets), style.getParametrics());
}

} // namespace aec
