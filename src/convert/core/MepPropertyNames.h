/*
 * Gives the export and the import of MEP properties one spelling to share. Plain constants name
 * property sets and properties, CodedProperty adds the texts that a value can have, and JointText
 * rows pair connector enumerators with texts. Only the joints have functions here, which search
 * their table for the text.
 */
#pragma once

#include "model/mepstyles/Connector.h"

#include <array>
#include <string_view>

// What files call the properties of MEP types and ports that an export writes and an import reads again.
namespace aec::mep {

// A property whose value is one of a list that readers know.
struct CodedProperty
{
    const wchar_t* name;
    // The position is the code, so putting a text in between changes the meaning of those behind
    // it. Unused places are null by initialization, but a full list has no null at its end, so a
    // loop has to stop at the size too.
    std::array<const wchar_t*, 4> texts; // by code, null behind the last
};

inline constexpr const wchar_t* c_toiletPanSet = L"Pset_SanitaryTerminalTypeToiletPan";
// Code 0 is LooseCoupled, 1 CloseCoupled and 2 Other; the fourth place is null.
inline constexpr CodedProperty c_toiletType{L"ToiletType", {L"LooseCoupled", L"CloseCoupled", L"Other"}};
inline constexpr CodedProperty c_panMounting{L"PanMounting", {L"WallHung", L"BackToWall"}};
inline constexpr const wchar_t* c_spilloverLevel = L"SpilloverLevel";

inline constexpr const wchar_t* c_washBasinSet = L"Pset_SanitaryTerminalTypeWashHandBasin";
inline constexpr const wchar_t* c_washBasinType = L"WashHandBasinType";
// Codes don't carry over between lists: WallHung is 1 here, but 0 for pans, sinks and bidets.
inline constexpr CodedProperty c_washBasinMounting{L"WashHandBasinMounting",
                                                   {L"BackToWall", L"WallHung", L"CounterTop"}};

inline constexpr const wchar_t* c_bathSet = L"Pset_SanitaryTerminalTypeBath";
inline constexpr const wchar_t* c_bathType = L"BathType";
inline constexpr const wchar_t* c_materialThickness = L"MaterialThickness";
inline constexpr const wchar_t* c_hasGrabHandles = L"HasGrabHandles";

inline constexpr const wchar_t* c_sinkSet = L"Pset_SanitaryTerminalTypeSink";
// Fills all four places, so no null follows. Other is code 2, in front of the double combination,
// not last.
inline constexpr CodedProperty c_sinkType{L"SinkType",
                                          {L"Combination_Left", L"Combination_Right", L"Other", L"Combination_Double"}};
inline constexpr CodedProperty c_sinkMounting{L"SinkMounting", {L"WallHung", L"CounterTop"}};

inline constexpr const wchar_t* c_bidetSet = L"Pset_SanitaryTerminalTypeBidet";
inline constexpr CodedProperty c_sanitaryMounting{L"SanitaryMounting", {L"WallHung", L"BackToWall"}};

inline constexpr const wchar_t* c_showerSet = L"Pset_SanitaryTerminalTypeShower";
inline constexpr const wchar_t* c_urinalSet = L"Pset_SanitaryTerminalTypeUrinal";
inline constexpr const wchar_t* c_drainSize = L"DrainSize"; // of basins and baths

inline constexpr const wchar_t* c_floorDrainSet = L"Pset_WasteTerminalTypeFloorTrap";
inline constexpr const wchar_t* c_roofDrainSet = L"Pset_WasteTerminalTypeRoofDrain";
// The texts are digits but not the codes: code 0 is written as "3" and code 1 as "4".
inline constexpr CodedProperty c_inletPattern{L"InletPatternType", {L"3", L"4"}};
inline constexpr const wchar_t* c_bodyLength = L"NominalBodyLength";
inline constexpr const wchar_t* c_bodyDepth = L"NominalBodyDepth";
inline constexpr const wchar_t* c_coverLength = L"CoverLength";
inline constexpr const wchar_t* c_coverWidth = L"CoverWidth";
inline constexpr const wchar_t* c_outletSize = L"OutletConnectionSize";

inline constexpr const wchar_t* c_faucetSet = L"Pset_ValveTypeFaucet";
inline constexpr CodedProperty c_faucetType{L"FaucetType", {L"DIVERTER", L"BIB", L"PILLAR"}};

inline constexpr const wchar_t* c_fanSet = L"Pset_FlowMovingDeviceFan";
inline constexpr const wchar_t* c_fanMounting = L"FanMountingType";
// A value for the mounting type, not the name of a property.
inline constexpr const wchar_t* c_ductMounted = L"DUCTMOUNTED";

inline constexpr const wchar_t* c_pipePortSet = L"Pset_DistributionPortPipe";
inline constexpr const wchar_t* c_ductPortSet = L"Pset_DistributionPortDuct";
inline constexpr const wchar_t* c_electricalPortSet = L"Pset_DistributionPortElectrical";
inline constexpr const wchar_t* c_portNumber = L"PortNumber";
inline constexpr const wchar_t* c_joint = L"ConnectionType";

// The joints that have a text of their own; the others are "OTHER".
template <class Joint>
struct JointText
{
    // Rows are found by the enumerator and not by position, so their order is free, unlike that of
    // the texts in CodedProperty.
    Joint joint;
    const wchar_t* text;
};

// A joint left out here is still written, as OTHER.
inline constexpr JointText<eConnectorType> c_pipeJoints[] = {
    {eConnectorType::Welded, L"WELDED"},           {eConnectorType::Flanged, L"FLANGED"},
    {eConnectorType::Compression, L"COMPRESSION"}, {eConnectorType::Threaded, L"THREADED"},
    {eConnectorType::Grooved, L"GROOVED"},
};
inline constexpr JointText<eAirConnectorType> c_ductJoints[] = {
    {eAirConnectorType::Drawband, L"DRAWBAND"},   {eAirConnectorType::SlipOn, L"SLIPON"},
    {eAirConnectorType::DriveSlip, L"DRIVESLIP"}, {eAirConnectorType::Welded, L"WELDED"},
    {eAirConnectorType::Flanged, L"FLANGED"},
};

// The enumeration's type picks the overload and with it the table, so Welded of a pipe and Welded
// of a duct are looked up apart. The result is never null.
inline const wchar_t* getJointText(eConnectorType joint)
{
    for (const auto& row : c_pipeJoints)
        if (row.joint == joint)
            return row.text;
    // Several joints can end here, so the text alone doesn't lead back to the one it came from.
    return L"OTHER";
}
// SlipOn, for example, passes the Drawband row and returns "SLIPON" from the second.
inline const wchar_t* getJointText(eAirConnectorType joint)
{
    for (const auto& row : c_ductJoints)
        if (row.joint == joint)
            return row.text;
    return L"OTHER";
}

} // namespace aec::mep
