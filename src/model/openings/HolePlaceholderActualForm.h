#pragma once

#include "kernel/Contour.h"

namespace aec {

class IObjectProvider;

namespace drawing {

class CHole;

// The outline that an opening really has when it is unrolled along a contour in plan, such as a face of its walls. Each
// wall has a piece of the form; it becomes as long as the wall's part of the contour is. x counts along the contour, y
// from the level up.
class CHolePlaceholderActualForm
{
public:
    CHolePlaceholderActualForm(const CHole& hole, const IObjectProvider& provider) : m_hole(hole), m_provider(provider)
    {}

    // Null for a form without area.
    SPtr<MbContour> getActualForm(const MbContour& reference) const;

private:
    const CHole& m_hole;
    const IObjectProvider& m_provider;
};

} // namespace drawing
} // namespace aec
