/*
 * Places framed content on a sheet and builds the matrices that carry the content there. Frames
 * stay in local coordinates, and moving a shape changes only its position and the points tied to
 * it. A view of the model also keeps itself registered with a filter registry, through copying,
 * assignment and destruction.
 */
#include "model/annotation/EmbeddedShapes.h"

#include "aecmath/Views.h"
#include "model/annotation/TableGeometryWrapper.h"

#include <numbers>

namespace aec {

namespace {

constexpr double c_frameMargin = 4, c_minFrameSize = 4;

double toRadians(double degrees)
{
    return degrees * std::numbers::pi / 180;
}

// The steps apply in the order written, and mirroring must come before turning. With a factor of 1
// and 90 degrees, a mirrored (1, 0) becomes (-1, 0) and then (0, -1); turned first, it would end
// at (0, 1).
MbMatrix scaledAndTurned(int viewScale, bool isMirrored, double angle)
{
    MbMatrix matrix;
    matrix.Scale(aecmath::getViewScaleFactor(viewScale));
    if (isMirrored)
        matrix.ScaleX(-1);
    matrix.Rotate(toRadians(angle));
    return matrix;
}

} // namespace

namespace drawing {

MbMatrix CEmbeddedShape::getTransformation() const
{
    return scaledAndTurned(getViewScale(), isMirrored(), getAngle());
}

void CEmbeddedShape::move(const MbVector& by)
{
    moveFrame(by);
    if (m_referencePoint)
        *m_referencePoint += by;
}

MbRect CEmbeddedTabularShape::getSheetRect() const
{
    MbRect rect = m_frame;
    rect.Move(m_position - MbCartPoint());
    return rect;
}

void CEmbeddedTabularShape::setSheetRect(const MbRect& rect)
{
    // Uses the position of this moment: at x = 100 a left edge of 110 is stored as 10. A later
    // setPosition therefore shifts the rectangle on the sheet.
    m_frame = rect;
    m_frame.Move(MbCartPoint() - m_position);
}

MbMatrix CEmbeddedTabularShape::getTransformation() const
{
    MbMatrix matrix;
    // Turning comes first, about the table's own origin; after the move it would swing the table
    // round the origin of the sheet.
    matrix.Rotate(toRadians(m_angle));
    matrix.Move(m_position - MbCartPoint());
    return matrix;
}

bool CEmbeddedTabularShape::isDegenerate() const
{
    return isEmbeddedFrameTooSmall(getSheetRect());
}

} // namespace drawing

CEmbeddedView::CEmbeddedView(const ObjectHost& host) : CEmbeddedClass(host)
{
    for (const eAttribute attribute : {eAttribute::EmbeddedViewProjectionType, eAttribute::EmbeddedViewViewDirection,
                                       eAttribute::EmbeddedViewOrientation})
        setAttribute(attribute, 0);
}

CEmbeddedView::CEmbeddedView(const CEmbeddedView& other) : CEmbeddedClass(other), m_modelOffset(other.m_modelOffset)
{
    // Copying the pointer alone would leave the new view unregistered, yet its destructor would
    // still unregister it.
    setFilterRegistry(other.m_filterRegistry);
}

CEmbeddedView& CEmbeddedView::operator=(const CEmbeddedView& other)
{
    if (this == &other)
        return *this;
    CEmbeddedClass::operator=(other);
    m_modelOffset = other.m_modelOffset;
    setFilterRegistry(other.m_filterRegistry);
    return *this;
}

CEmbeddedView::~CEmbeddedView()
{
    // The registry was given a plain pointer to this view, so it must be told before the view
    // goes. The view doesn't own the registry, which has to live until then or be replaced with
    // null.
    if (m_filterRegistry)
        m_filterRegistry->unregisterObjectWithFilter(this);
}

MbMatrix CEmbeddedView::getTransformation() const
{
    // With offset (-10, 0), factor 0.5, no turn and position (100, 50), the model point (30, 0)
    // goes to (20, 0), (10, 0) and then (110, 50).
    MbMatrix matrix;
    matrix.SetOrigin(m_modelOffset);
    matrix = matrix * scaledAndTurned(getViewScale(), isMirrored(), getAngle());
    matrix.Move(getPosition() - MbCartPoint());
    return matrix;
}

void CEmbeddedView::setFilterRegistry(IFilterRegistry* registry)
{
    if (m_filterRegistry)
        m_filterRegistry->unregisterObjectWithFilter(this);
    m_filterRegistry = registry;
    if (m_filterRegistry)
        m_filterRegistry->registerObjectWithFilter(this);
}

void CEmbeddedView::setFilterId(const Guid& id)
{
    setAttributeAndNotify(eAttribute::EmbeddedViewFilterId, guidToWString(id));
}

Guid CEmbeddedView::getFilterId() const
{
    return guidFromWString(getAttribute(eAttribute::EmbeddedViewFilterId).asString());
}

bool CEmbeddedView::isSameType(const IModelObject& other) const
{
    const auto* view = shapeCast<CEmbeddedView>(&other);
    return view && isProjection() == view->isProjection();
}

AttributeSet CEmbeddedView::getConditionalAttributesC() const
{
    if (isProjection())
        return {eAttribute::EmbeddedViewObjectId};
    return {eAttribute::EmbeddedViewProjectionType, eAttribute::EmbeddedViewOrientation,
            eAttribute::EmbeddedViewViewDirection};
}

void CEmbeddedView::copyDataTo(CEmbeddedView& target) const
{
    CEmbeddedClass::copyDataTo(target);
    target.setFilterRegistry(m_filterRegistry);
}

MbRect makeEmbeddedFrame(double width, double height)
{
    // Content of 100 by 50 gives a frame from (-4, -54) to (104, 4). Empty content still gets 8 by
    // 8, which passes the minimum size.
    MbRect frame(0, -std::abs(height), std::abs(width), 0);
    frame.Enlarge(c_frameMargin);
    return frame;
}

MbRect makeTableFrame(const ITable& table)
{
    return makeEmbeddedFrame(TableGeometryWrapper(&table).getTableRect());
}

bool isEmbeddedFrameTooSmall(const MbRect& frame)
{
    return aecmath::MetricPrecise(frame.Width()) < c_minFrameSize ||
           aecmath::MetricPrecise(frame.Height()) < c_minFrameSize;
}

} // namespace aec
