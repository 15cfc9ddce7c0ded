#include "model/mepstyles/TemplatedStyle.h"

// The ids of the kinds of devices, each with the type that it has in a file. Those without one are general flow
// terminals there.
namespace aec {

namespace {

constexpr std::array lightFixtureKindIds{
    guidFromString("B2CEB85F-E362-4AA7-B896-E4BB98D4FDC7"), // NOTDEFINED
    guidFromString("9C971549-C47A-444E-9F0A-546A4843A9E7"), // POINTSOURCE
    guidFromString("1C1CBF26-75BD-4255-A637-1CCAC934D11E"), // DIRECTIONSOURCE
    guidFromString("38148560-2956-4ADE-BD0C-87D5B632090F"), // USERDEFINED
    guidFromString("C14B4D2A-26E6-4087-900F-83178E3B4C95"), // none
};

constexpr std::array wiringAccessoryKindIds{
    guidFromString("36714B9E-8A27-475D-A7F4-DF73126D8450"), // outlet, NOTDEFINED
    guidFromString("D5577EE7-0530-496A-B357-95D85B0FCE6B"), // outlet, POWEROUTLET
    guidFromString("96F2BE9F-4D4D-45A9-93DF-4DDC95C94278"), // outlet, AUDIOVISUALOUTLET
    guidFromString("22E25C0D-2781-44B0-914C-1E9CD61607A5"), // outlet, COMMUNICATIONSOUTLET
    guidFromString("00CF1D75-57C0-4DE8-852E-09BF5DF84F1A"), // outlet, USERDEFINED
    guidFromString("4FF47E26-0D93-4F28-8EA7-BB2E4534690B"), // none
    guidFromString("175EA316-4E04-4CDD-9B2B-E89E715A647A"), // none
    guidFromString("6061E5C9-926A-4855-AE43-E17D1DC4BB4D"), // switching device, NOTDEFINED
    guidFromString("FE22BF5B-AA0A-42FE-8D98-6D44E1954DD3"), // switching device, CONTACTOR
    guidFromString("3C46B619-DF22-4AD6-A7A0-AC563562B110"), // switching device, EMERGENCYSTOP
    guidFromString("EF8890B5-4FDA-4520-887F-2C02EE2F2A08"), // switching device, STARTER
    guidFromString("2DB94362-E06F-49D8-99C0-E91CD99F6ACD"), // switching device, SWITCHDISCONNECTOR
    guidFromString("0604AFB2-03AF-4ABE-BC28-A32FF1D23EAB"), // switching device, TOGGLESWITCH
    guidFromString("7CEF5411-14F3-4253-87A3-E19E9161909F"), // switching device, USERDEFINED
    guidFromString("7DEB244F-E90A-4F9F-A5AC-63092C70793F"), // none
    guidFromString("0577F849-F951-4A70-8E49-49F7BE709B18"), // none
    guidFromString("4582088C-A53B-4485-B4AC-CC83436A894D"), // none
    guidFromString("F950F974-E707-4E51-B772-3DB1D4BB9C22"), // none
    guidFromString("4E44D579-AD30-4F67-A0C1-DCC28F2C4A65"), // junction box, NOTDEFINED
    guidFromString("8DE608EA-67D3-43F5-997D-128B05AE09A4"), // junction box, USERDEFINED
    guidFromString("3DC0DD29-2F09-4526-93AE-05B9B95500A7"), // none
    guidFromString("780F1350-16E7-41F5-ACCA-2B29A87C00E9"), // none
};

constexpr std::array distributionBoardKindIds{
    guidFromString("24AF1124-22BA-4366-9D70-5AF44E782C96"), // NOTDEFINED
    guidFromString("C15C1630-BD68-4019-9883-3EE260D1FFA2"), // ALARMPANEL
    guidFromString("B99E78A9-D183-4886-9081-F68675EFA9F7"), // CONSUMERUNIT
    guidFromString("7D5FCCCE-3C91-40DC-B3D7-4A92251F4CAA"), // CONTROLPANEL
    guidFromString("1A3DB232-3B8C-4979-B6BA-442709866103"), // DISTRIBUTIONBOARD
    guidFromString("552E0FC8-A2A6-471A-ADEF-A67443D4B540"), // GASDETECTORPANEL
    guidFromString("87DFF0FE-FE10-4ECD-84F2-B44D902BA868"), // INDICATORPANEL
    guidFromString("FE5DC885-FE6C-435C-BA53-178100746BD5"), // MIMICPANEL
    guidFromString("B1382EC6-E8B1-4229-A889-6ED529A69318"), // MOTORCONTROLCENTRE
    guidFromString("85D69213-827C-4F4F-B589-BF47E983A15D"), // SWITCHBOARD
    guidFromString("5BEC0F10-D3F4-4A37-95CC-7ECFF4015950"), // USERDEFINED
};

} // namespace

const Guid& getLightFixtureKindId(std::size_t index)
{
    return lightFixtureKindIds.at(index);
}

const Guid& getWiringAccessoryKindId(std::size_t index)
{
    return wiringAccessoryKindIds.at(index);
}

const Guid& getDistributionBoardKindId(std::size_t index)
{
    return distributionBoardKindIds.at(index);
}

Guid getDefaultTemplateKindId(eStyleType type)
{
    switch (type) {
    case eStyleType::eLightFixtureStyle:
        return lightFixtureKindIds[LightFixtureKind::PointSource];
    case eStyleType::eWiringAccessoryStyle:
        return wiringAccessoryKindIds[WiringAccessoryKind::JunctionBox];
    case eStyleType::eDistributionBoardStyle:
        return distributionBoardKindIds[DistributionBoardKind::DistributionBoard];
    default:
        return {};
    }
}

std::set<Guid> getPermittedTemplateKindIds(eStyleType type)
{
    switch (type) {
    case eStyleType::eLightFixtureStyle:
        return {lightFixtureKindIds.begin(), lightFixtureKindIds.end()};
    case eStyleType::eWiringAccessoryStyle:
        return {wiringAccessoryKindIds.begin(), wiringAccessoryKindIds.end()};
    case eStyleType::eDistributionBoardStyle:
        return {distributionBoardKindIds.begin(), distributionBoardKindIds.end()};
    default:
        return {};
    }
}

} // namespace aec
