/*
 * Turns the axes and sections of the model into 2D elements for one view, by a calculation chosen
 * from the kind of object that the view shows. Both calculate overloads lead to one template,
 * which gets a table of functions for its kind of line, so the choice is written only once. The
 * calculateAll template walks the ids of one type and joins the results into a flat list. Nothing
 * is kept between calls: each reads the model and the content boxes again.
 */
#include "model/annotation/AxisAndSectionsCalculator.h"

#include "hostapi/IDisplayBufferManager.h"
#include "model/annotation/AxesAndSectionsOnViews.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/elements/Level.h"
#include "model/storage/IObjectProvider.h"

namespace aec {

namespace {

using drawing::CAxis;
using drawing::CSection;
using drawing::ViewLines;

// The calculations for one kind of line. The signatures have to match the declared functions
// exactly, pointers and references included, since function pointers don't convert.
template <class Line>
struct Projections
{
    ViewLines (*onSection)(const Line*, const CSection*, const MbCube&);
    ViewLines (*onFacade)(const Line*, const drawing::CFacade*, const MbCube&);
    ViewLines (*onProjection)(const Line&, const CEmbeddedView&);
};
// In the order of the fields. Swapped entries wouldn't compile, because each takes another type of
// view.
constexpr Projections<CAxis> c_axes{drawing::calculateAxisOnSectionView, drawing::calculateAxisOnFacadeView,
                                    drawing::calculateAxisOnProjectionView};
constexpr Projections<CSection> c_sections{drawing::calculateSectionOnSectionView,
                                           drawing::calculateSectionOnFacadeView,
                                           drawing::calculateSectionOnProjectionView};

// The projection is asked first, so the type of the viewed object doesn't matter there. A level
// needs no box and gives the line's own element. If no branch fits, the result is empty.
template <class Line>
CAxisAndSectionsCalculator::Lines calculateLines(const Projections<Line>& projections, const Line& line,
                                                 const CEmbeddedView& view, const IObjectProvider& model,
                                                 const IDisplayBufferManager& buffers)
{
    const std::uint32_t viewedId = view.getViewedObjectId();
    const IModelObject* viewed = model.get(viewedId);
    ViewLines curves;
    if (view.isProjection())
        curves = projections.onProjection(line, view);
    else if (shapeCast<drawing::CLevel>(viewed))
        return {line.getElement()};
    else if (const auto* section = shapeCast<CSection>(viewed))
        curves = projections.onSection(&line, section, buffers.getContentBox(viewedId));
    else if (const auto* facade = shapeCast<drawing::CFacade>(viewed))
        curves = projections.onFacade(&line, facade, buffers.getContentBox(viewedId));
    // Makes one element from each curve and keeps their order, so an element has the index of its
    // curve.
    return {curves.begin(), curves.end()};
}

} // namespace

CAxisAndSectionsCalculator::Lines CAxisAndSectionsCalculator::calculate(const CAxis& axis,
                                                                        const CEmbeddedView& view) const
{
    return calculateLines(c_axes, axis, view, m_model, m_buffers);
}

CAxisAndSectionsCalculator::Lines CAxisAndSectionsCalculator::calculate(const CSection& section,
                                                                        const CEmbeddedView& view) const
{
    return calculateLines(c_sections, section, view, m_model, m_buffers);
}

// Defined in this source file because only the two methods below instantiate it. Line supplies the
// type code for the ids and the target of the cast.
template <class Line>
std::vector<std::pair<const Line*, aecmath::CElement2D>>
CAxisAndSectionsCalculator::calculateAll(const CEmbeddedView& view) const
{
    std::vector<std::pair<const Line*, aecmath::CElement2D>> result;
    for (const std::uint32_t id : m_model.getIdsByType(Line::c_typeCode)) {
        const auto* line = shapeCast<Line>(m_model.get(id));
        // A line with several elements gives several pairs with the same pointer, and one without
        // elements gives none. The elements can be moved out, since the vector is a temporary that
        // lives until the loop ends.
        for (aecmath::CElement2D& element : calculate(*line, view))
            result.emplace_back(line, std::move(element));
    }
    return result;
}

std::vector<std::pair<const CAxis*, aecmath::CElement2D>>
CAxisAndSectionsCalculator::calculateAxes(const CEmbeddedView& view) const
{
    return calculateAll<CAxis>(view);
}

std::vector<std::pair<const CSection*, aecmath::CElement2D>>
CAxisAndSectionsCalculator::calculateSections(const CEmbeddedView& view) const
{
    return calculateAll<CSection>(view);
}

} // namespace aec
