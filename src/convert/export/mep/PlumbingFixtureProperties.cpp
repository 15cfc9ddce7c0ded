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
        addToiletPan(pan.tankType, pan.installationType, pan.spilloverLevel.value_or(0));
    }
    void operator()(const PlumbingFixtureWashBasinParametrics& basin) const
    {
        addWashBasin(L"HandRinse", basin.mountingType, 50);
    }
    void operator()(const PlumbingFixtureNonparametricWashBasinParametrics& basin) const
    {
        addWashBasin(basin.basinType, basin.mountingType, basin.drainSize.value_or(0));
    }
    void operator()(const PlumbingFixtureBathParametrics&) const { addBath(L"Domestic", 10, 50, false); }
    void operator()(const PlumbingFixtureNonparametricBathParametrics& bath) const
    {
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
        finishSanitary(L"Pset_SanitaryTerminalTypeShower");
    }
    void operator()(const PlumbingFixtureNonparametricShowerParametrics&) const
    {
        finishSanitary(L"Pset_SanitaryTerminalTypeShower");
    }
    void operator()(const PlumbingFixtureBidetParametrics& bidet) const { addBidet(bidet.mountingType); }
    void operator()(const PlumbingFixtureNonparametricBidetParametrics& bidet) const { addBidet(bidet.mountingType); }
    void operator()(const PlumbingFixtureUrinalParametrics&) const
    {
        m_sets.addText(L"UrinalType", L"Bowl");
        m_sets.finishSet(L"Pset_SanitaryTerminalTypeUrinal");
    }

    void operator()(const PlumbingFixtureFloorDrainParametrics& drain) const
    {
        addBody(drain.bodySize, drain.bodyDepth);
        m_sets.addText(L"TrapType", L"Unset");
        m_sets.addFlag(L"HasStrainer", true);
        addOutletSize();
        m_sets.addCode(L"InletPatternType", drain.floorDrainType, {L"3", L"4"});
        if (aecmath::MetricPrecise(drain.coverThickness) > 0)
            addCover(drain.coverLength, drain.coverWidth);
        m_sets.finishSet(L"Pset_WasteTerminalTypeFloorTrap");
    }
    void operator()(const PlumbingFixtureNonparametricFloorDrainParametrics&) const
    {
        m_sets.addBodySizes();
        m_sets.finishSet(L"Pset_WasteTerminalTypeFloorTrap");
    }
    void operator()(const PlumbingFixtureRoofDrainParametrics& drain) const
    {
        addBody(drain.bodyDiameter, drain.bodyDepth);
        addCover(drain.coverDiameter, drain.coverDiameter);
        addOutletSize();
        m_sets.finishSet(L"Pset_WasteTerminalTypeRoofDrain");
    }
    void operator()(const PlumbingFixtureNonparametricRoofDrainParametrics&) const
    {
        m_sets.addBodySizes();
        m_sets.finishSet(L"Pset_WasteTerminalTypeRoofDrain");
    }

    void operator()(const PlumbingFixtureOtherParametrics&) const {}
    void operator()(const PlumbingFixtureNonparametricUrinalParametrics&) const {}

private:
    void finishSanitary(const wchar_t* name) const
    {
        m_sets.addNominalSizes(L"NominalDepth");
        m_sets.finishSet(name);
    }
    void addToiletPan(Code tankType, Code installationType, double spilloverLevel) const
    {
        m_sets.addCode(L"ToiletType", tankType, {L"LooseCoupled", L"CloseCoupled", L"Other"});
        m_sets.addText(L"ToiletPanType", L"Siphonic");
        m_sets.addCode(L"PanMounting", installationType, {L"WallHung", L"BackToWall"});
        m_sets.addLength(L"SpilloverLevel", spilloverLevel);
        finishSanitary(L"Pset_SanitaryTerminalTypeToiletPan");
    }
    void addWashBasin(const std::optional<std::wstring>& type, Code mountingType, double drainSize) const
    {
        if (type)
            m_sets.addText(L"WashHandBasinType", *type);
        m_sets.addCode(L"WashHandBasinMounting", mountingType, {L"BackToWall", L"WallHung", L"CounterTop"});
        m_sets.addLength(L"DrainSize", drainSize);
        finishSanitary(L"Pset_SanitaryTerminalTypeWashHandBasin");
    }
    void addBath(const std::optional<std::wstring>& type, double thickness, double drainSize,
                 std::optional<bool> hasGrabHandles) const
    {
        if (type)
            m_sets.addText(L"BathType", *type);
        m_sets.addLength(L"DrainSize", drainSize);
        m_sets.addLength(L"MaterialThickness", thickness);
        if (hasGrabHandles)
            m_sets.addFlag(L"HasGrabHandles", *hasGrabHandles);
        finishSanitary(L"Pset_SanitaryTerminalTypeBath");
    }
    void addSink(Code sinkType, Code mountingType) const
    {
        m_sets.addCode(L"SinkType", sinkType,
                       {L"Combination_Left", L"Combination_Right", L"Other", L"Combination_Double"});
        m_sets.addCode(L"SinkMounting", mountingType, {L"WallHung", L"CounterTop"});
        finishSanitary(L"Pset_SanitaryTerminalTypeSink");
    }
    void addBidet(Code mountingType) const
    {
        m_sets.addCode(L"SanitaryMounting", mountingType, {L"WallHung", L"BackToWall"});
        m_sets.finishSet(L"Pset_SanitaryTerminalTypeBidet");
    }

    void addBody(double size, double depth) const
    {
        m_sets.addLength(L"NominalBodyLength", size);
        m_sets.addLength(L"NominalBodyWidth", size);
        m_sets.addLength(L"NominalBodyDepth", depth);
    }
    void addCover(double length, double width) const
    {
        m_sets.addLength(L"CoverLength", length);
        m_sets.addLength(L"CoverWidth", width);
    }
    void addOutletSize() const
    {
        for (const Connector& connector : m_style.getConnectors())
            if (const auto* port = std::get_if<PipePortParameters>(&connector.portParameters); port && port->oDiameter)
                return m_sets.addLength(L"OutletConnectionSize", *port->oDiameter);
    }

    const CPlumbingFixtureStyle& m_style;
    CMepPropertySets& m_sets;
};

} // namespace

void exportParametrics(const CPlumbingFixtureStyle& style, CMepPropertySets& sets)
{
    std::visit(Exporter(style, sets), style.getParametrics());
}

} // namespace aec
