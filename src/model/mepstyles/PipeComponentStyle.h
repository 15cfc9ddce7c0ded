/*
 * Declares the pipe fitting style, which ties a category to the parameters of its kind through the
 * route component template.
 */
#pragma once

#include "model/mepstyles/ComponentStyle.h"
#include "model/mepstyles/PipeComponentParametrics.h"

namespace aec {

// The numbers agree with the indices of PipeComponentParametrics, from Other at 0 to Cleanout at
// 8, so insert nothing in between.
enum class ePipeComponentCategory : std::uint32_t
{
    Other = 0,
    Bend = 1,
    Tee = 2,
    Reducer = 3,
    Coupling = 4,
    Crossing = 5,
    Cap = 6,
    Cross = 7,
    Cleanout = 8
};

extern template class CComponentStyle<ePipeComponentCategory, PipeComponentParametrics>;
extern template class CRouteComponentStyle<ePipeComponentCategory, PipeComponentParametrics>;

class CPipeComponentStyle : public CRouteComponentStyle<ePipeComponentCategory, PipeComponentParametrics>
{
public:
    explicit CPipeComponentStyle(Category category = Category::Other)
        : CRouteComponentStyle(eStyleType::ePipeComponentStyle, category)
    {}
};

} // namespace aec
