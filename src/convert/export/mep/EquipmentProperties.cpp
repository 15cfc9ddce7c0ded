/*
 * Writes the property sets of equipment and air accessories from the parametric record that their
 * style holds. Each overload of exportParametrics visits the record with its own exporter, whose
 * call operators choose the values by record type. A set is built in two steps: values are added
 * first, and finishSet then closes them under a name, so the order of these calls decides which
 * set a value lands in.
 */
#include "convert/core/MepPropertyNames.h"
#include "convert/export/mep/MepPropertySets.h"
#include "ifc2x3/Types.h"
#include "model/mepstyles/AirAccessoryStyle.h"
#include "model/mepstyles/AirEquipmentStyle.h"
#include "model/mepstyles/MepEquipment2Style.h"

namespace aec {

namespace {

// The property sets take plain numbers as codes, and a scoped enumeration doesn't turn into one by
// itself.
template <class Enumeration>
std::uint32_t codeOf(Enumeration value)
{
    return static_cast<std::uint32_t>(value);
}

// Each has one function for every record that has properties.

class MepEquipmentExporter
{
public:
    MepEquipmentExporter(const CMepEquipment2Style& style, CMepPropertySets& sets) : m_style(style), m_sets(sets) {}

    void operator()(const MepEquipment2FaucetParametrics& faucet) const
    {
        // The diverter types win over the mounting. Type 0 or 2 gives code 0 whatever the mounting
        // is; type 1 gives code 1 with mounting 0 and code 2 with any other mounting.
        const bool isDiverter = faucet.faucetType == 0 || faucet.faucetType == 2;
        m_sets.addCode(mep::c_faucetType, isDiverter ? 0 : faucet.mounting == 0 ? 1 : 2);
        m_sets.addText(L"FaucetOperation", L"CERAMICDISC");
        m_sets.addText(L"FaucetFunction", L"MIXED");
        m_sets.finishSet(mep::c_faucetSet);
    }
    void operator()(const MepEquipment2ManifoldParametrics& manifold) const
    {
        std::vector<double> diameters;
        std::vector<std::wstring> ends;
        // Connectors of the style take precedence over those of the record. Ports that aren't pipe
        // ports are passed over.
        for (const Connector& connector : m_style.hasConnectors() ? m_style.getConnectors() : manifold.getConnectors())
            if (const auto* port = std::get_if<PipePortParameters>(&connector.portParameters)) {
                // Diameter and end are added independently, so the two lists can differ in length
                // and an index doesn't pair them: three ports of which one lacks a diameter give
                // two diameters and three ends.
                if (port->oDiameter)
                    diameters.push_back(*port->oDiameter);
                // A grooved end is NONE on a manifold, while getPipeEndText alone would call it
                // GROOVED, as it does for pipe fittings.
                if (port->oConnectorType)
                    ends.push_back(*port->oConnectorType == eConnectorType::Grooved
                                       ? L"NONE"
                                       : getPipeEndText(*port->oConnectorType));
            }
        // Equal values are not merged here as they are for fittings: four ports of diameter 20
        // give four entries.
        m_sets.addLengths(L"OuterDiameter", diameters);
        m_sets.addTexts(L"EndStyleTreatmnent", ends); // sic
        m_sets.finishSet(L"Pset_PipeFittingTypeCommon");
    }
    void operator()(const MepEquipment2PumpParametrics& pump) const
    {
        // The orientation decides which field counts. A horizontal pump is judged by withoutFrame
        // alone and any other by hasBase alone, so a horizontal pump with hasBase 1 and
        // withoutFrame 1 gives NONE.
        const bool lies = pump.orientation == MepEquipment2PumpParametrics::ePumpOrientation::Horizontal;
        const wchar_t* base = lies                ? (pump.withoutFrame == 0 ? L"FRAME" : L"NONE")
                              : pump.hasBase == 1 ? L"BASE"
                                                  : L"NONE";
        m_sets.addText(L"BaseType", base);
        m_sets.addText(L"DriveConnectionType", pump.driveConnection == 1 ? L"DIRECTDRIVE" : L"COUPLING");
        m_sets.finishSet(L"Pset_FlowMovingDevicePump");
    }
    void operator()(const MepEquipment2ExpansionVesselParametrics&) const
    {
        m_sets.addText(L"Pset_TankType", L"PRESSUREVESSEL");
        m_sets.addText(L"Pset_TankAccessType", L"Unset");
        m_sets.finishSet(L"Pset_TankTypeCommon");
    }
    // Takes every record without an overload of its own, since an exact non-template match is
    // preferred to it. A new kind of record therefore compiles without a word and gets no
    // properties.
    void operator()(const auto&) const {}

private:
    const CMepEquipment2Style& m_style;
    CMepPropertySets& m_sets;
};

class AirEquipmentExporter
{
public:
    explicit AirEquipmentExporter(CMepPropertySets& sets) : m_sets(sets) {}

    void operator()(const AirEquipmentAirTerminalParametrics& terminal) const
    {
        // The code picks a text by its position, code 0 the first and code 3 the fourth, so the
        // order of the texts has to follow the values of the enumeration.
        m_sets.addCode(L"FaceType", codeOf(terminal.flowDirection),
                       {L"SINGLEDEFLECTION", L"DOUBLEDEFLECTION", L"OTHER", L"FOURWAYPATTERN"});
        // Every form other than Round goes into the rectangular set.
        m_sets.finishSet(terminal.form == AirEquipmentAirTerminalParametrics::eDiffuserForm::Round
                             ? L"Pset_AirTerminalTypeRound"
                             : L"Pset_AirTerminalTypeRectangular");
    }
    void operator()(const AirEquipmentRangehoodParametrics& hood) const
    {
        m_sets.addCode(L"FaceType", codeOf(hood.mountType), {L"SINGLEDEFLECTION", L"DOUBLEDEFLECTION"});
        m_sets.finishSet(L"Pset_AirTerminalTypeRectangular");
    }
    void operator()(const AirEquipmentVentCowlCapParametrics&) const { addCowl(); }
    void operator()(const AirEquipmentAntiDowndraftCowlParametrics&) const { addCowl(); }
    void operator()(const AirEquipmentAirHandlingUnitParametrics&) const
    {
        m_sets.addText(L"AirHandlerConstruction", L"MANUFACTUREDITEM");
        m_sets.finishSet(L"Pset_UnitaryEquipmentTypeAirHandler");
    }
    void operator()(const AirEquipmentFanParametrics& fan) const
    {
        // Only a roof fan is known to be driven directly. In-line fans are air accessories and are
        // handled by the exporter below, under the same set name.
        m_sets.addText(L"MotorDriveType",
                       std::holds_alternative<RoofFanParametrics>(fan.kind) ? L"DIRECTDRIVE" : L"NOTKNOWN");
        m_sets.finishSet(L"Pset_FanTypeCommon");
    }
    void operator()(const auto&) const {}

private:
    void addCowl() const
    {
        m_sets.addText(L"FaceType", L"FOURWAYPATTERN");
        m_sets.finishSet(L"Pset_AirTerminalTypeRectangular");
    }

    CMepPropertySets& m_sets;
};

// Unlike the two exporters above, this one has no catch-all operator. std::visit needs a match for
// each alternative, so a new kind of accessory fails to compile until it is given an operator,
// even an empty one.
class AirAccessoryExporter
{
public:
    AirAccessoryExporter(const CAirAccessoryStyle& style, CMepPropertySets& sets) : m_style(style), m_sets(sets) {}

    void operator()(const AirAccessoryControlDamperParametrics& damper) const
    {
        addDamper(damper.controlType, L"Pset_DamperTypeControlDamper");
    }
    void operator()(const AirAccessoryFireDamperParametrics& damper) const
    {
        addDamper(damper.controlType, L"Pset_DamperTypeFireDamper");
    }
    void operator()(const AirAccessorySmokeDamperParametrics& damper) const
    {
        addDamper(damper.controlType, L"Pset_DamperTypeSmokeDamper");
    }
    void operator()(const AirAccessoryNonReturnDamperParametrics&) const
    {
        // This record is asked for no control type. The cast gives 4294967295, which lies beyond
        // both texts, so that addDamper falls back to NOTKNOWN.
        addDamper(std::uint32_t(-1), L"Pset_DamperTypeNonReturnDamper");
    }
    void operator()(const AirAccessorySilencerParametrics&) const
    {
        const auto& connectors = m_style.getConnectors();
        // The first connector alone decides the shape. The pointer is null if there are no
        // connectors or the first isn't an air port, and Shape is then left out.
        const auto* port = connectors.empty() ? nullptr : std::get_if<AirPortParameters>(&connectors[0].portParameters);
        if (port && isDiameter(port->channelGeometry))
            m_sets.addText(L"Shape", L"ROUND");
        else if (port && isRectSides(port->channelGeometry))
            m_sets.addText(L"Shape", L"RECTANGULAR");
        m_sets.finishSet(L"Pset_DuctSilencerTypeCommon");
    }
    void operator()(const AirAccessoryInLineFanParametrics&) const
    {
        m_sets.addText(L"MotorDriveType", L"DIRECTDRIVE");
        m_sets.finishSet(L"Pset_FanTypeCommon");
    }
    void operator()(const AirAccessoryOtherParametrics&) const {}
    void operator()(const AirAccessoryFilterParametrics&) const {}
    void operator()(const AirAccessoryDuctHeaterParametrics&) const {}
    void operator()(const AirAccessoryDuctCoolerParametrics&) const {}

private:
    // The second set tells readers of what kind the damper is. It says the same, since a set can't be empty.
    void addDamper(std::uint32_t controlType, const wchar_t* ownSet) const
    {
        // finishSet closes what was added before it, so the value has to be added again for the
        // second set. Control type 1 gives AUTOMATIC in both.
        for (const wchar_t* set : {L"Pset_DamperTypeCommon", ownSet}) {
            m_sets.addCode(L"DamperOperation", controlType, {L"MANUAL", L"AUTOMATIC"}, L"NOTKNOWN");
            m_sets.finishSet(set);
        }
    }

    const CAirAccessoryStyle& m_style;
    CMepPropertySets& m_sets;
};

} // namespace

// The exporter is a temporary that holds references to the style and the sets, and lives only as
// long as the visit.
void exportParametrics(const CMepEquipment2Style& style, CMepPropertySets& sets)
{
    std::visit(MepEquipmentExporter(style, sets), style.getParametrics());
}

void exportParametrics(const CAirEquipmentStyle& style, CMepPropertySets& sets)
{
    std::visit(AirEquipmentExporter(sets), style.getParametrics());
}

void exportParametrics(const CAirAccessoryStyle& style, CMepPropertySets& sets)
{
    std::visit(AirAccessoryExporter(style, sets), style.getParametrics());
}

} // namespace aec
