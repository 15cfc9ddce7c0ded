#include "model/annotation/DashPattern.h"

#include <iterator>

namespace aec {

const DashPattern& getDashPattern(unsigned lineType)
{
    static constexpr DashPattern patterns[] = {
        {},                     // no line
        {1},                    // solid
        {8, 2},                 // dashed
        {10, 1.5, 1.5, 1.5, 5}, // dash and dot
        {1.4f, 1.5, 0.1f},      // dotted
        {5, 2},                 // short dashes
        {5, 2, 1, 4},           // short dash and dot
        {1, 4},                 // wide dots
    };
    return patterns[lineType < std::size(patterns) ? lineType : 0];
}

unsigned findLineType(const DashPattern& pattern)
{
    for (const unsigned type : {4, 2, 3})
        if (pattern == getDashPattern(type))
            return type;
    return 1;
}

} // namespace aec
