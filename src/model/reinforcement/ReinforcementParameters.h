#pragma once

#include "values/Value.h"

#include <cstdint>
#include <map>
#include <set>

namespace aec {

// What can hold reinforcement, and the kinds of reinforcement units. Stored in the host's files.
enum class ReinforcementHostKind : std::uint32_t
{
    None = 0,
    Column,
    Beam,
    Floor,
    SingleFooting,
    Wall,
    WallFooting,
    WallAperture,
    Opening,
    PointConnection,
    CurveConnection,
    WallConnection,
};

enum class ReinforcementUnitType : std::uint32_t
{
    None = 0,
    Rebar = 1,
    Grid = 2,
    Cage = 3,
};

// The numbered parameters by which the host lays bars into one kind of element, or which make up one kind of unit. The
// host knows what each of them means; the library only those that are ids of styles.
struct ReinforcementParameters
{
    std::map<int, CValue> defaultValues;
    std::set<int> reinforcementClassKeys;
    std::set<int> unitStyleKeys;
    std::set<int> sandwichKeys;
};

// Null for None.
const ReinforcementParameters* getReinforcementParameters(ReinforcementHostKind kind);
const ReinforcementParameters* getReinforcementParameters(ReinforcementUnitType type);

// When a style is deleted: the parameters among the keys that hold its id get their default values back. Whether there
// were any; only then the defaults are needed.
bool resetParametersReferencingStyle(const ReinforcementParameters* parameters, std::map<int, CValue>& values,
                                     const std::set<int>& keys, int styleId);

// When styles get new ids. All keys must be there. Whether anything changed.
bool remapStyleReferences(std::map<int, CValue>& values, const std::set<int>& keys, const std::map<int, int>& newIds);

} // namespace aec
