#pragma once

#include "aecmath/Element2D.h"

#include <utility>
#include <vector>

namespace aec {

class CEmbeddedView;
class IDisplayBufferManager;
class IObjectProvider;

namespace drawing {
class CAxis;
class CSection;
} // namespace drawing

// The lines that axes and sections of the model make in a view on a sheet, in the coordinates of the view. On a level
// each shows as it is drawn; a view of anything but a level, a section, a facade or the whole building has none.
class CAxisAndSectionsCalculator
{
public:
    using Lines = std::vector<aecmath::CElement2D>;

    CAxisAndSectionsCalculator(const IObjectProvider& model, const IDisplayBufferManager& buffers)
        : m_model(model), m_buffers(buffers)
    {}

    // In the order by which associations number them.
    Lines calculate(const drawing::CAxis& axis, const CEmbeddedView& view) const;
    Lines calculate(const drawing::CSection& section, const CEmbeddedView& view) const;

    // Those of all axes, or all sections, in the order of their ids.
    std::vector<std::pair<const drawing::CAxis*, aecmath::CElement2D>> calculateAxes(const CEmbeddedView& view) const;
    std::vector<std::pair<const drawing::CSection*, aecmath::CElement2D>>
    calculateSections(const CEmbeddedView& view) const;

private:
    template <class Line>
    std::vector<std::pair<const Line*, aecmath::CElement2D>> calculateAll(const CEmbeddedView& view) const;

    const IObjectProvider& m_model;
    const IDisplayBufferManager& m_buffers;
};

} // namespace aec
