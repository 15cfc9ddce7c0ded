/*
 * Splits a baseline into its simple segments, gives each a middle line and a square-ended band
 * around it, then joins neighbours at their corners. Lines are added to every segment in the same
 * order, so an index means the same position throughout the chain. Adding lines comes before
 * linking, which moves line ends and reshapes bands in place.
 */
#include "aecmath/SidesChain.h"

#include "aecmath/Curves.h"
#include "base/Assertion.h"
#include "kernel/Contour.h"

namespace aecmath {

CElement2D CSidesChainItem::getContour() const
{
    return CElement2D(m_sides.getContour());
}

const CElement2D& CSidesChainItem::getLine(double position) const
{
    for (const Line& line : m_lines)
        if (MetricPrecise(line.position) == position)
            return line.element;
    AEC_FAIL("no line was asked for at this position");
}

CSidesChain::CSidesChain(const CElement2D& baseline, const LinePositionInObject& position)
{
    if (baseline.isEmpty() || baseline.curve()->IsDegenerate())
        return;
    for (const SPtr<MbCurve>& segment : getSimpleCurves(*baseline.curve())) {
        CSidesChainItem item;
        // The baseline lies at this position, so the middle is found by going back: with position
        // 0.6 and width 1.2 the baseline is the left edge and the middle runs 0.6 to its right.
        const SPtr<MbCurve> middle = segment->Offset(-position.position);
        if (middle)
            item.m_sides.resetToSimpleContour(*middle, position.width / 2, position.width / 2);
        // Stored even when there is no middle, so that items still match the segments and
        // getLine(0) finds an entry.
        item.m_lines.push_back({0, CElement2D(middle)});
        m_items.push_back(std::move(item));
    }
    m_linked.assign(m_items.size(), false);
}

bool CSidesChain::areAllSegmentsInitialized() const
{
    // Without the first test an empty chain would pass, as all_of holds for no items.
    return initialized() && std::all_of(m_items.begin(), m_items.end(), [](const CSidesChainItem& item) {
               return item.m_sides.initialized() && !item.getLine(0).isEmpty();
           });
}

void CSidesChain::addLine(double position)
{
    for (CSidesChainItem& item : m_items) {
        const CElement2D& middle = item.getLine(0);
        // Position 0 is there from the constructor.
        if (MetricPrecise(position) != 0)
            item.m_lines.push_back(
                {position, CElement2D(middle.isEmpty() ? nullptr : middle.curve()->Offset(position))});
    }
}

void CSidesChain::link()
{
    for (size_t i = 1; i < m_items.size(); ++i) {
        CSidesChainItem &before = m_items[i - 1], &after = m_items[i];
        for (size_t k = 0; k < before.m_lines.size(); ++k) {
            CElement2D &a = before.m_lines[k].element, &b = after.m_lines[k].element;
            if (a.isEmpty() || b.isEmpty() || a.endPoint() == b.beginPoint())
                continue;
            // The inner side of a short flight is a point, as is that of one between two that lie side by side.
            SPtr<MbCurve> first = a.curve(), second = b.curve();
            if (Corner(first, second, a.endPoint(), b.beginPoint(), meetingTolerance)) {
                a = CElement2D(first);
                b = CElement2D(second);
            }
        }
        // The lines come first: this start point of the middle line may just have been moved to
        // the corner where the bands must meet.
        if (const CElement2D& middle = after.getLine(0); !middle.isEmpty())
            m_linked[i - 1] = CSidesLinker::linkSides(before.m_sides, eEndPoints::End, after.m_sides, eEndPoints::Begin,
                                                      middle.beginPoint());
    }
}

double CSidesChain::getLineLength(double position) const
{
    double length = 0;
    for (const CSidesChainItem& item : m_items)
        length += item.getLine(position).length();
    return length;
}

} // namespace aecmath
