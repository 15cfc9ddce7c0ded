#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

// What flows through an MEP network.
namespace aec {

class IMui;

// Shared with the host and its files.
enum class eSystemType : std::uint32_t
{
    // Pipes
    ColdWater = 0,
    HotWater = 1,
    Sewage = 2,
    HotWaterReturn = 3,
    FireWater = 4,
    Heating = 5,
    Cooling = 6,
    StormWater = 7,
    Gas = 8,
    Steam = 9,
    IndustrialSewage = 10,
    OtherPipes = 11,

    // Ducts
    SupplyAir = 12,
    ExhaustAir = 13,
    PressurisationAir = 14, // keeps smoke out
    SmokeExtraction = 15,
    ProcessExhaust = 16,
    OtherAir = 17,

    // Cables
    Power = 18,
    Lighting = 19,
    OtherElectrical = 20,

    None = 21 // of a new route, and of a port that takes the type of its object
};

enum class eSystemTypeGroup : std::uint32_t
{
    Pipes = 0,
    Ducts = 1,
    Electrical = 2,
    None = 10000
};

eSystemTypeGroup getGroupOfSystemType(eSystemType type); // std::out_of_range for a number that is no type
std::vector<eSystemType> getSystemTypesOfGroup(eSystemTypeGroup group);
std::vector<eSystemTypeGroup> getAllSystemTypeGroups(); // without None

// Runs what belongs to a group.
class CSystemTypeGroupSwitch
{
public:
    using Callbacks = std::map<eSystemTypeGroup, std::function<void()>>;

    explicit CSystemTypeGroupSwitch(Callbacks callbacks) : m_callbacks(std::move(callbacks)) {}
    void invoke(eSystemTypeGroup group) const; // fails for a group without callback

private:
    Callbacks m_callbacks;
};

// The types that a user can choose, and what the host calls them.
class CSystemTypeFactory
{
public:
    explicit CSystemTypeFactory(const IMui& texts) : m_texts(texts) {}

    std::vector<eSystemType> getAllSystemTypes() const; // without None
    std::vector<eSystemType> getElectricalSystemTypes() const
    {
        return getSystemTypesOfGroup(eSystemTypeGroup::Electrical);
    }
    std::wstring getSystemTypeName(eSystemType type) const; // fails for None
    std::vector<std::wstring> getSystemTypeNames(const std::vector<eSystemType>& types) const;

private:
    const IMui& m_texts;
};

} // namespace aec
