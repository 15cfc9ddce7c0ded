/*
 * Writes what a pipe accessory style knows of its device as properties of one IFC property set.
 * exportParametrics visits the record that the style holds, and the type of the record picks the
 * overload. An overload adds its texts, codes and lengths to the shared CMepPropertySets and then
 * names the set with finishSet, so whatever belongs to a set has to be added before that call.
 * Valves go through addValve and then finishValve, which ends the set.
 */
#include "convert/export/mep/MepPropertySets.h"
#include "ifc2x3/Types.h"
#include "model/mepstyles/PipeAccessoryStyle.h"

namespace aec {

namespace {

// One function for each record that has properties.
class Exporter
{
public:
    explicit Exporter(CMepPropertySets& sets) : m_sets(sets) {}

    // std::visit needs an overload for these records too. They add nothing and finish no set.
    void operator()(const PipeAccessoryOtherParametrics&) const {}
    void operator()(const PipeAccessoryStrainerParametrics&) const {}

    void operator()(const PipeAccessoryValveParametrics& valve) const
    {
        addValve(eValveForm::Straight, L"WEDGEGATE");
        // Codes 0 and 1 both stand for WHEEL. OTHER is passed for the rest, where finishValve
        // would write UNSET.
        m_sets.addCode(L"ValveOperation", valve.controlType, {L"WHEEL", L"WHEEL", L"MOTORIZED", L"PNEUMATIC"},
                       L"OTHER");
        m_sets.finishSet(L"Pset_ValveTypeCommon");
    }
    void operator()(const PipeAccessoryBallValveParametrics& valve) const
    {
        // The ball valve type is itself taken as the valve form, so it decides the pattern.
        addValve(valve.ballValveType, L"BALL");
        finishValve(valve.controlType, {L"WHEEL", L"WHEEL", L"MOTORIZED", L"PNEUMATIC", L"OTHER"});
    }
    void operator()(const PipeAccessoryCheckValveParametrics&) const
    {
        addValve(eValveForm::Straight, L"UNSET");
        // A text instead of a code picks the second finishValve, which writes it unchanged.
        finishValve(L"UNSET");
    }
    void operator()(const PipeAccessoryControlValveParametrics& valve) const
    {
        addValve(valve.valveForm, L"GLAND");
        // The position in the list is the code: 4 gives THERMOSTATIC, 3 and 5 give OTHER, and 6
        // would give UNSET.
        finishValve(valve.controlType, {L"WHEEL", L"WHEEL", L"MOTORIZED", L"OTHER", L"THERMOSTATIC", L"OTHER"});
    }
    void operator()(const PipeAccessoryPressureReliefValveParametrics& valve) const
    {
        addValve(valve.reliefConfiguration, L"GLAND");
        finishValve(L"SPRING");
    }
    void operator()(const PipeAccessoryBalancingValveParametrics& valve) const
    {
        addValve(eValveForm::Straight, L"GLAND");
        // Codes 2 and 3 both become MOTORIZED here, while code 3 of a globe valve is PNEUMATIC.
        // The lists differ by record and can't be shared.
        finishValve(valve.controlType, {L"WHEEL", L"WHEEL", L"MOTORIZED", L"MOTORIZED"}, L"NominalDepth");
    }
    void operator()(const PipeAccessoryGlobeValveParametrics& valve) const
    {
        addValve(eValveForm::Straight, L"GLAND");
        finishValve(valve.controlType, {L"WHEEL", L"WHEEL", L"MOTORIZED", L"PNEUMATIC"}, L"NominalDepth");
    }
    void operator()(const PipeAccessoryPressureReducingValveParametrics&) const
    {
        addValve(eValveForm::Straight, L"GLAND");
        finishValve(L"SPRING");
    }
    void operator()(const PipeAccessoryAirReleaseValveParametrics&) const
    {
        // addValve has no text for a single port, so pattern and mechanism are added directly.
        m_sets.addText(L"ValvePattern", L"SINGLEPORT");
        m_sets.addText(L"ValveMechanism", L"UNSET");
        finishValve(L"SPRING", L"NominalDepth");
    }
    void operator()(const PipeAccessorySystemFillingValveParametrics&) const
    {
        addValve(eValveForm::Straight, L"GLAND");
        finishValve(L"SPRING");
    }
    void operator()(const PipeAccessoryBypassValveParametrics& valve) const
    {
        addValve(valve.valveForm, L"GLAND");
        finishValve(L"SPRING");
    }
    void operator()(const PipeAccessoryButterflyValveParametrics& valve) const
    {
        addValve(eValveForm::Straight, L"BUTTERFLY");
        // Code 0 is a LEVER for this valve, not a WHEEL as in the other lists.
        finishValve(valve.controlType, {L"LEVER", L"WHEEL", L"MOTORIZED", L"PNEUMATIC", L"OTHER"});
    }

    void operator()(const PipeAccessoryWaterMeterParametrics& meter) const
    {
        m_sets.addText(L"Type", L"UNSET");
        m_sets.addLength(L"ConnectionSize", meter.connectionDiameter);
        m_sets.addText(L"BackflowPreventerType", L"UNSET");
        m_sets.addNominalSizes(L"NominalDepth");
        m_sets.finishSet(L"Pset_FlowMeterTypeWaterMeter");
    }
    void operator()(const PipeAccessoryHeatMeterParametrics&) const
    {
        m_sets.addText(L"MeterReadOutType", L"UNSET");
        m_sets.addNominalSizes(L"NominalDepth");
        m_sets.finishSet(L"Pset_FlowMeterTypeCommon");
    }
    void operator()(const PipeAccessoryManometerParametrics&) const { addInstrument(); }
    void operator()(const PipeAccessoryThermometerParametrics&) const { addInstrument(); }

private:
    // Leaves the set open. The form is used as a code into the three patterns, so their order has
    // to follow the values of eValveForm.
    void addValve(eValveForm form, const wchar_t* mechanism) const
    {
        m_sets.addCode(L"ValvePattern", static_cast<std::uint32_t>(form),
                       {L"STRAIGHT_2_PORT", L"ANGLED_2_PORT", L"STRAIGHT_3_PORT"}, L"UNSET");
        m_sets.addText(L"ValveMechanism", mechanism);
    }
    void finishValve(std::uint32_t control, CMepPropertySets::Texts operations,
                     const wchar_t* heightName = L"NominalHeight") const
    {
        // The check comes before the access because a code past the end would read outside the
        // list. A negative one turns into a huge unsigned number and gives UNSET as well.
        finishValve(control < operations.size() ? operations.begin()[control] : L"UNSET", heightName);
    }
    void finishValve(const wchar_t* operation, const wchar_t* heightName = L"NominalHeight") const
    {
        m_sets.addText(L"ValveOperation", operation);
        m_sets.addNominalSizes(heightName);
        m_sets.finishSet(L"Pset_ValveTypeCommon");
    }
    void addInstrument() const
    {
        m_sets.addText(L"PressureGaugeType", L"UNSET");
        m_sets.addNominalSizes(L"NominalHeight");
        m_sets.finishSet(L"Pset_FlowInstrumentTypeCommon");
    }

    // A reference, which is why the const functions can add to the sets.
    CMepPropertySets& m_sets;
};

} // namespace

// A record type that is new in the style's variant stops this from compiling until Exporter has an
// overload for it.
void exportParametrics(const CPipeAccessoryStyle& style, CMepPropertySets& sets)
{
    std::visit(Exporter(sets), style.getParametrics());
}

} // namespace aec
