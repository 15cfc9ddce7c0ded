/*
 * Holds the default parameters for each kind of host element and of reinforcement unit, and keeps
 * style ids in parameter values valid. The tables tell which keys hold ids of unit styles,
 * reinforcement classes or sandwiches; a caller passes one of these key sets to the two functions
 * at the end, which change the values in place. One puts defaults back for a single id, the other
 * swaps ids by a map, and both report whether they wrote anything.
 */
#include "model/reinforcement/ReinforcementParameters.h"

#include "base/Assertion.h"

namespace aec {

namespace {

// The default values, and apart from them those that are ids of unit styles.
ReinforcementParameters make(std::map<int, CValue> values, const std::map<int, int>& unitStyles,
                             std::set<int> reinforcementClassKeys = {}, std::set<int> sandwichKeys = {})
{
    ReinforcementParameters parameters{
        std::move(values), std::move(reinforcementClassKeys), {}, std::move(sandwichKeys)};
    // Each style key goes into both places: {16, 1} of the column becomes the default value 1
    // under key 16, and 16 joins the style keys. As emplace doesn't overwrite, a key that is also
    // in the first list would keep the value from there.
    for (const auto& [key, id] : unitStyles) {
        parameters.defaultValues.emplace(key, id);
        parameters.unitStyleKeys.insert(key);
    }
    return parameters;
}

} // namespace

const ReinforcementParameters* getReinforcementParameters(ReinforcementHostKind kind)
{
    // The order must be that of the enum, as the entry is found by its number alone; a new kind
    // needs its entry at the same place. Even a kind without parameters, such as PointConnection,
    // has an entry and so gives a pointer to empty sets rather than null. The literals differ in
    // type on purpose of the table, int or double, so 50 and 50. shouldn't be exchanged.
    static const ReinforcementParameters parameters[] = {
        // Column
        make({{0, 25},
              {1, 0},
              {2, 0},
              {3, 50},
              {4, 2},
              {5, 2},
              {6, 700},
              {9, 300},
              {10, 500},
              {11, 100},
              {20, 50.},
              {21, 50.},
              {22, 200.},
              {23, -50.}},
             {{16, 1}, {17, 1}, {18, 1}, {19, 3}}),
        // Beam
        make({{0, 20},   {1, 0},    {2, 0},    {3, 50},   {4, 2},     {7, 2},     {10, 300}, {11, 500},
              {12, 100}, {17, 15},  {23, 50.}, {24, 50.}, {25, 200.}, {26, -50.}, {27, 3},   {28, 3},
              {29, 100}, {30, 100}, {31, 100}, {32, 100}, {33, 100},  {34, 100}},
             {{18, 1}, {19, 1}, {20, 1}, {21, 1}, {22, 3}}),
        // Floor
        make({{0, 25},   {1, 25},  {2, 0},   {3, 30},   {4, 200}, {7, 200},   {10, 30},   {11, 200},
              {14, 200}, {17, 5},  {20, 0},  {21, 100}, {22, 0},  {28, 500.}, {29, 500.}, {31, 0.},
              {32, 0.},  {34, 0.}, {35, 0.}, {36, 0},   {37, 3},  {38, 3}},
             {{23, 1}, {24, 1}, {25, 1}, {26, 1}, {27, 1}, {30, 2}, {33, 2}}),
        // SingleFooting
        make({{0, 25},  {1, 0},    {2, 0},   {3, 50},  {4, 500},   {5, 4},    {6, 4},    {9, 300},
              {12, 25}, {17, 15},  {18, 1},  {19, 50}, {20, 300},  {32, 0},   {34, 50.}, {35, 50.},
              {37, 1},  {38, 50.}, {39, 0.}, {40, 0.}, {41, 200.}, {42, -50.}},
             {{25, 1}, {26, 1}, {27, 1}, {28, 1}, {29, 1}, {30, 1}, {33, 3}, {36, 2}}),
        // Wall
        make({{0, 25},    {1, 25},    {2, 0},    {3, 2},    {4, 25},    {5, 200}, {8, 200}, {11, 500},
              {12, 2},    {15, 0},    {16, 100}, {17, 100}, {21, 0},    {23, 2},  {24, 0.}, {25, 0.},
              {27, 200.}, {29, 200.}, {30, 25.}, {33, 50.}, {34, -50.}, {35, 25}},
             {{18, 1}, {19, 1}, {20, 1}, {22, 2}, {26, 3}, {28, 1}}),
        // WallFooting
        make({{0, 25},   {1, 0},    {2, 0},   {3, 4},   {6, 4},     {9, 300},  {12, 50}, {13, 500},
              {14, 300}, {15, 25},  {20, 15}, {21, 1},  {22, 50},   {23, 300}, {36, 0},  {38, 50.},
              {42, 1},   {43, 50.}, {44, 0.}, {45, 0.}, {46, 200.}, {47, -50.}},
             {{28, 1}, {29, 1}, {30, 1}, {31, 1}, {32, 1}, {33, 1}, {34, 1}, {37, 3}, {41, 2}}),
        // WallAperture
        make({{0, 25},   {1, 0},     {2, 50},    {3, 160},   {4, 200},   {7, 200},  {10, 60},  {11, 200},
              {12, 200}, {15, 150},  {16, 200},  {23, 0},    {24, 0},    {26, 50.}, {27, 50.}, {29, 50.},
              {30, 50.}, {31, 200.}, {32, 200.}, {33, -50.}, {34, -50.}, {35, 0}},
             {{19, 1}, {20, 1}, {21, 1}, {22, 1}, {25, 3}, {28, 3}}),
        // Opening
        make({{0, 25},
              {1, 0},
              {2, 300},
              {3, 0},
              {4, 40},
              {5, 160},
              {8, 200},
              {14, -50.},
              {15, 50.},
              {17, 200.},
              {18, 25.}},
             {{11, 1}, {12, 1}, {13, 3}}),
        // PointConnection
        make({}, {}),
        // CurveConnection
        make({{0, 1}}, {}),
        // WallConnection
        make({{0, 0}, {1, 1}, {2, 100}, {4, 200}}, {{3, 1}, {5, 1}}),
    };
    const auto index = static_cast<size_t>(kind);
    AEC_ASSERT(index <= std::size(parameters));
    // None has no entry, so everything is shifted by one: Column = 1 is at index 0 and
    // WallConnection = 11 at index 10. The table is static, so the pointer stays valid after the
    // call.
    return index == 0 ? nullptr : &parameters[index - 1];
}

const ReinforcementParameters* getReinforcementParameters(ReinforcementUnitType type)
{
    // In the order of the enum here too. Only the rebar has a reinforcement class key, 1, and a
    // sandwich key, 2; they are listed apart from their defaults, which stand in the first list.
    static const ReinforcementParameters parameters[] = {
        // Rebar
        make({{0, 10.}, {1, 1}, {2, 1}}, {}, {1}, {2}),
        // Grid
        make({{0, L""}, {1, 1450.}, {2, 800.}, {3, false}, {5, 200.}, {6, 25.}, {8, 200.}, {9, 25.}}, {{4, 1}, {7, 1}}),
        // Cage
        make({{0, L""},
              {1, 0},
              {2, 0},
              {3, 2950.},
              {4, 150.},
              {5, 150.},
              {8, 2},
              {9, 2},
              {10, 25.},
              {11, 25.},
              {16, 300.},
              {17, 500.},
              {18, 100.},
              {19, 25.},
              {20, false}},
             {{6, 1}, {7, 1}, {12, 1}, {13, 1}, {14, 1}, {15, 1}}),
    };
    const auto index = static_cast<size_t>(type);
    // The number may come from a stored file, so it is checked before it is used as an index; 3,
    // the cage, is the highest that passes.
    if (index > std::size(parameters))
        AEC_FAIL("Wrong ReinforcementUnitType enum value");
    return index == 0 ? nullptr : &parameters[index - 1];
}

bool resetParametersReferencingStyle(const ReinforcementParameters* parameters, std::map<int, CValue>& values,
                                     const std::set<int>& keys, int styleId)
{
    bool isAny = false;
    for (const int key : keys) {
        const auto value = values.find(key);
        // Keys without a value are passed over here, unlike in remapStyleReferences. With the
        // column's style keys, values {16: 7, 17: 1} and the style id 7, key 16 gets its default
        // 1, key 17 stays, and the result is true.
        if (value == values.end() || value->second.asInt() != styleId)
            continue;
        AEC_ASSERT(parameters != nullptr);
        // Every key that matches needs a default, or at() throws std::out_of_range.
        value->second = parameters->defaultValues.at(key);
        isAny = true;
    }
    return isAny;
}

bool remapStyleReferences(std::map<int, CValue>& values, const std::set<int>& keys, const std::map<int, int>& newIds)
{
    // All keys are checked before the first value is changed.
    for (const int key : keys)
        AEC_ASSERT(values.contains(key));
    bool isAny = false;
    for (const int key : keys) {
        CValue& value = values.at(key);
        // Goes by key, not by id, so each value is replaced at most once and ids can trade places:
        // with {1: 2, 2: 1}, the values 1 and 2 become 2 and 1. Replacing one id after the other
        // would turn both into the same.
        const auto newId = newIds.find(value.asInt());
        // Ids that aren't in the map, or that map to themselves, stay and don't count as a change.
        if (newId == newIds.end() || newId->second == newId->first)
            continue;
        value = newId->second;
        isAny = true;
    }
    return isAny;
}

} // namespace aec
