/*
 * Supplies the English texts of the program by number. A constant table maps each id to a text,
 * which may contain placeholders for arguments, and formatText gets its pattern through getText
 * before it fills them in. Neither function fails on an unknown id; both then give a text that
 * shows the number. The map sorts by id, so entries may stand in any order and are grouped by
 * subject here. An id may occur only once, as the map would keep just the first of two entries.
 */
#include "refhost/Texts.h"

#include <map>

namespace refhost {

namespace {

// %1 to %6 stand for the arguments.
const std::map<std::uint32_t, const wchar_t*> c_texts = {
    // Names of objects and styles
    {2, L"Level %1"},
    {38, L"Window"},
    {41, L"Black"},
    {42, L"Grey"},
    {43, L"Red"},
    {44, L"Green"},
    {45, L"Blue"},
    {75, L"Wall %1"},
    {76, L"Footing %1"},
    {77, L"Strip footing %1"},
    {78, L"Beam %1"},
    {79, L"Default material"},
    {80, L"Without layers"},
    {85, L"Slab %1"},
    {86, L"Stairway, %1 steps of %5 x %3 %4"},
    {87, L"Ramp %1°"},
    {88, L"Roof %1"},
    {89, L"Window %1 %2 %3 x %4 %5"},
    {90, L"Door %1 %2 %3 x %4 %5"},
    {91, L"Railing %1"},
    {92, L"Column %1"},
    {93, L"Opening %1"},
    {94, L"Opening %1 %2 x %3 %4"},
    {95, L"Rebar %1"},
    {96, L"Element %1"},
    {97, L"Plate %1"},
    {98, L"User attributes"},
    {122, L"Layered material"},
    {123, L"Material"},
    {149, L"Reinforcement"},
    {194, L"Connection"},
    {229, L"Sheet elevation mark"},
    {231, L"Sheet mark"},
    {235, L"Sheet callout"},
    {236, L"Embedded shape"},
    {237, L"Embedded view"},
    {238, L"Sheet axis"},
    {239, L"Sheet text"},
    {240, L"Sheet hatch"},
    {241, L"Sheet line"},
    {243, L"System"},
    {251, L"Pipe"},
    {280, L"Cable core"},
    {291, L"Electrical circuit"},
    {299, L"Duct"},
    {319, L"Plumbing fixture"},
    {354, L"mm"},
    {355, L"pcs"},
    {446, L"Assembly"},
    {502, L"Door"},
    {736, L"Route"},
    {738, L"Route point"},
    {750, L"Equipment"},
    {751, L"Equipment"},
    {772, L"Air equipment"},
    {879, L"Axis"},
    {884, L"Facade"},
    {887, L"Section"},
    {985, L"Light fixture"},
    {1003, L"Wiring accessory"},
    {1021, L"Distribution board"},
    {1041, L"3D line"},
    {1042, L"Text"},
    {1043, L"Hatch"},
    {1044, L"Linear dimension"},
    {1045, L"Radial dimension"},
    {1046, L"Angular dimension"},
    {1047, L"Diametral dimension"},

    // Profiles
    {202, L"Rectangle"},
    {203, L"Circle"},
    {204, L"T-profile"},
    {205, L"I-profile"},
    {206, L"L-profile"},
    {207, L"U-profile"},
    {208, L"Triangle"},
    {210, L"Gusset plate, 1 bevel"},
    {211, L"Gusset plate, 2 bevels"},
    {212, L"Gusset plate, 4 bevels"},
    {213, L"User-defined profile"},
    {214, L"Asymmetric I-profile"},
    {215, L"C-profile"},
    {216, L"Z-profile"},
    {217, L"Crane rail F"},
    {218, L"Crane rail A"},
    {219, L"Pipe profile"},
    {220, L"Rounded rectangle"},
    {221, L"Rectangular tube"},
    {222, L"Trapezium"},
    {223, L"Closed profile"},
    {224, L"Composite profile"},

    // Conductors
    {281, L"Aluminium"},
    {282, L"Copper"},
    {283, L"PVC"},
    {284, L"XLPE"},
    {285, L"Rubber"},
    {286, L"Paper"},

    // Plumbing fixtures
    {329, L"Other"},
    {330, L"Toilet pan"},
    {331, L"Wash basin"},
    {332, L"Bath"},
    {333, L"Sink"},
    {334, L"Shower"},
    {335, L"Floor drain"},
    {336, L"Roof drain"},
    {337, L"Bidet"},
    {338, L"Urinal"},

    // Sashes
    {717, L"Other"},
    {718, L"Fixed"},
    {719, L"Side hung"},
    {720, L"Tilt and turn"},
    {721, L"Special"},
    {722, L"Top hung"},
    {723, L"Bottom hung"},
    {724, L"Pivot, horizontal"},
    {725, L"Pivot, vertical"},
    {726, L"Sliding, horizontal"},
    {727, L"Sliding, vertical"},

    // MEP equipment
    {752, L"Faucet"},
    {753, L"Manifold"},
    {754, L"Pump"},
    {755, L"Washing machine"},
    {756, L"Radiator"},
    {757, L"Towel radiator"},
    {758, L"Expansion vessel"},
    {759, L"Plate heat exchanger"},
    {760, L"Boiler"},
    {761, L"Other"},

    // Air equipment
    {773, L"Other"},
    {774, L"Air terminal"},
    {775, L"Vent cowl cap"},
    {776, L"Range hood"},
    {777, L"Air handling unit"},
    {778, L"Fan"},
    {779, L"Anti-downdraught cowl"},

    // Pipe and air accessories
    {817, L"Other"},
    {818, L"Valve"},
    {819, L"Ball valve"},
    {820, L"Check valve"},
    {821, L"Strainer"},
    {822, L"Water meter"},
    {823, L"Control valve"},
    {824, L"Pressure relief valve"},
    {825, L"Balancing valve"},
    {826, L"Globe valve"},
    {827, L"Pressure reducing valve"},
    {828, L"Air release valve"},
    {829, L"System filling valve"},
    {830, L"Bypass valve"},
    {831, L"Manometer"},
    {832, L"Heat meter"},
    {833, L"Butterfly valve"},
    {834, L"Thermometer"},
    {835, L"Filter"},
    {836, L"Control damper"},
    {837, L"Smoke damper"},
    {838, L"Fire damper"},
    {839, L"Silencer"},
    {840, L"Non-return damper"},
    {841, L"Inline fan"},
    {842, L"Duct heater"},
    {843, L"Duct cooler"},

    // Fittings of pipes and ducts
    {853, L"Other"},
    {854, L"Bend"},
    {855, L"Tee"},
    {856, L"Reducer"},
    {857, L"Coupling"},
    {858, L"Crossing"},
    {859, L"Cap"},
    {860, L"Cross"},
    {861, L"Cleanout"},
    {871, L"Other"},
    {872, L"Cap"},
    {873, L"Transition"},
    {874, L"Bend"},
    {875, L"Tee"},
    {876, L"Adapter"},
    {877, L"Cross"},
    {878, L"Coupling"},

    // System types
    {891, L"Cold water"},
    {892, L"Hot water"},
    {893, L"Sewage"},
    {894, L"Hot water return"},
    {895, L"Fire water"},
    {896, L"Heating"},
    {897, L"Cooling"},
    {898, L"Storm water"},
    {899, L"Gas"},
    {900, L"Steam"},
    {901, L"Industrial sewage"},
    {902, L"Other pipes"},
    {945, L"Supply air"},
    {946, L"Exhaust air"},
    {947, L"Pressurisation air"},
    {948, L"Smoke extraction"},
    {949, L"Process exhaust"},
    {950, L"Other air"},
    {951, L"Power"},
    {952, L"Lighting"},
    {953, L"Other electrical"},

    // Door panels
    {957, L"Folding"},
    {958, L"Revolving"},
    {959, L"Swinging"},
    {960, L"Sliding"},
    {961, L"Rolling up"},
    {962, L"Double acting"},
    {963, L"Panel"},
    {965, L"Other"},
};

} // namespace

// Returns the text as it stands in the table, with its placeholders: id 2 gives "Level %1". Texts
// with placeholders are meant for formatText.
std::wstring Texts::getText(std::uint32_t id) const
{
    const auto found = c_texts.find(id);
    // An id without an entry gives a visible substitute, such as "Text 7" for id 7, so a gap in
    // the table can be noticed and traced to its number.
    return found == c_texts.end() ? L"Text " + std::to_wstring(id) : found->second;
}

// Replaces each placeholder by the argument with its number, counted from 1: id 2 with the
// argument "3" gives "Level 3". The number decides, not the order in the text. The pattern for
// stairways has %5 before %3 and no %2, so its caller still has to pass something in second place
// to keep the later arguments in position. Arguments that no placeholder names are ignored.
std::wstring Texts::formatText(std::uint32_t id, const std::vector<std::wstring>& arguments) const
{
    const std::wstring text = getText(id);
    // The result is built apart from the pattern, so inserted arguments aren't searched for
    // placeholders: an argument that itself contains "%2" comes out unchanged.
    std::wstring result;
    for (size_t i = 0; i < text.size(); ++i) {
        // A placeholder is a percent sign and one digit from 1 to 9. A percent sign at the end of
        // the text, or before anything else, is ordinary text; the length is tested first so that
        // the next character exists. Just one digit is read, so "%10" would be argument 1 followed
        // by a 0.
        if (text[i] == L'%' && i + 1 < text.size() && text[i + 1] >= L'1' && text[i + 1] <= L'9') {
            // Steps onto the digit, which the loop then passes over, and turns it into an index
            // from 0: '1' gives 0 and '5' gives 4.
            const size_t argument = text[++i] - L'1';
            // A missing argument leaves its place empty, while the text around it stays. The
            // pattern for windows with only three arguments, A, B and C, gives "Window A B C x"
            // followed by two spaces.
            result += argument < arguments.size() ? arguments[argument] : std::wstring();
        } else {
            result += text[i];
        }
    }
    return result;
}

} // namespace refhost
