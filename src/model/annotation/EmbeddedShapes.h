#pragma once

#include "hostapi/IFilterRegistry.h"
#include "model/annotation/AnnotationClass.h"
#include "model/elements/ElementAspects.h"

#include <optional>

// What stands in a frame on a sheet: pieces of drawings, views of the model, tables. A frame is kept in coordinates of
// its own; the offset carries it to its place, in mm on the sheet. Angles are in degrees, 0 to 360.
//
// Values and texts that are called by a number are those of the host: they are kept, and mean nothing here.
namespace aec {

class ITable;

bool isEmbeddedFrameTooSmall(const MbRect& frame);

// What pieces of drawings and views have in common.
template <class Shape, const ShapeType& type>
class CEmbeddedClass : public CAnnotationClass<Shape, CStylesAspect<CModelObject>, type>
{
    using Annotation = CAnnotationClass<Shape, CStylesAspect<CModelObject>, type>;

public:
    const MbCartPoint& getPosition() const { return m_position; }
    void setPosition(const MbCartPoint& point) // the offset with it
    {
        m_position = point;
        m_offset = point - MbCartPoint();
    }
    void setTopLeftPoint(const MbCartPoint& point) { setPosition(point - MbVector(m_frame.left, m_frame.top)); }
    const MbVector& getOffset() const { return m_offset; }
    void setOffset(const MbVector& offset) { m_offset = offset; }
    double getAngle() const { return m_angle; }
    void setAngle(double angle) { m_angle = aecmath::gradNormalize(angle); }
    bool isMirrored() const { return m_isMirrored; } // left and right change places before it is turned
    void setMirrored(bool isMirrored) { m_isMirrored = isMirrored; }

    MbRect getRect(bool isLocal) const { return isLocal ? m_frame : movedBy(m_frame, m_offset); }
    void setRect(const MbRect& rect, bool isLocal) { m_frame = isLocal ? rect : movedBy(rect, -m_offset); }
    MbRect getSheetRect() const { return getRect(false); }
    void setSheetRect(const MbRect& rect) { setRect(rect, false); }

    bool isDegenerate() const override { return isEmbeddedFrameTooSmall(getSheetRect()); }

    // The offset says nothing that the position doesn't, so it isn't compared.
    bool isEqualData(const IModelObject& other) const override
    {
        const auto* shape = shapeCast<Shape>(&other);
        return shape && m_position == shape->getPosition() && aecmath::isEqual(m_frame, shape->getRect(true)) &&
               m_isMirrored == shape->isMirrored() && aecmath::isEqualAngleDegrees(m_angle, shape->getAngle()) &&
               Annotation::isEqualData(other);
    }
    void copyDataTo(Shape& target) const
    {
        Annotation::copyDataTo(target);
        target.setPosition(m_position);
        target.setOffset(m_offset);
        target.setRect(m_frame, true);
        target.setAngle(m_angle);
        target.setMirrored(m_isMirrored);
    }

    MbRect getPlanExtents() const { return getSheetRect(); }

protected:
    using Annotation::Annotation;

    void moveFrame(const MbVector& by)
    {
        m_position += by;
        m_offset += by;
    }

private:
    static MbRect movedBy(MbRect rect, const MbVector& by)
    {
        rect.Move(by);
        return rect;
    }

    MbCartPoint m_position;
    MbVector m_offset;
    MbRect m_frame;
    double m_angle = 0;
    bool m_isMirrored = false;
};

namespace drawing {

// A piece of a drawing.
class CEmbeddedShape final : public CEmbeddedClass<CEmbeddedShape, ShapeTypes::EmbeddedShape>
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::EmbeddedShapeText261,  eAttribute::EmbeddedShapeValue262, eAttribute::EmbeddedShapeViewScale,
        eAttribute::EmbeddedShapeValue264, eAttribute::EmbeddedShapeStyleId,  eAttribute::EmbeddedShapeText266};
    static auto members(auto& shape) { return std::tie(shape.m_referencePoint); }

    explicit CEmbeddedShape(const ObjectHost& host) : CEmbeddedClass(host) {}

    // A point on the sheet that moves with the shape.
    const std::optional<MbCartPoint>& getReferencePoint() const { return m_referencePoint; }
    void setReferencePoint(const std::optional<MbCartPoint>& point) { m_referencePoint = point; }

    int getViewScale() const { return getAttribute(eAttribute::EmbeddedShapeViewScale).asInt(); }
    void setViewScale(int scale) { setAttributeAndNotify(eAttribute::EmbeddedShapeViewScale, scale); }
    std::wstring getText261() const { return getAttribute(eAttribute::EmbeddedShapeText261).asString(); }
    void setText261(const std::wstring& text) { setAttributeAndNotify(eAttribute::EmbeddedShapeText261, text); }
    int getValue262() const { return getAttribute(eAttribute::EmbeddedShapeValue262).asInt(); }
    void setValue262(int value) { setAttributeAndNotify(eAttribute::EmbeddedShapeValue262, value); }
    int getValue264() const { return getAttribute(eAttribute::EmbeddedShapeValue264).asInt(); }
    void setValue264(int value) { setAttributeAndNotify(eAttribute::EmbeddedShapeValue264, value); }
    std::wstring getText266() const { return getAttribute(eAttribute::EmbeddedShapeText266).asString(); }
    void setText266(const std::wstring& text) { setAttributeAndNotify(eAttribute::EmbeddedShapeText266, text); }

    // Scales, mirrors and turns the content; it doesn't move it.
    MbMatrix getTransformation() const;

    void move(const MbVector& by);

private:
    std::optional<MbCartPoint> m_referencePoint;
};

// A table of the host. Its position alone carries the frame to its place.
class CEmbeddedTabularShape final
    : public CAnnotationClass<CEmbeddedTabularShape, CModelObject, ShapeTypes::EmbeddedTabularShape>
{
public:
    static auto members(auto& table)
    {
        return std::tie(table.m_position, table.m_offset, table.m_frame, table.m_angle);
    }

    explicit CEmbeddedTabularShape(const ObjectHost& host) : CAnnotationClass(host) {}

    const MbCartPoint& getPosition() const { return m_position; }
    void setPosition(const MbCartPoint& point) { m_position = point; }
    void setTopLeftPoint(const MbCartPoint& point) { m_position = point - MbVector(m_frame.left, m_frame.top); }
    const MbVector& getOffset() const { return m_offset; } // from the position to a second point
    void setOffset(const MbVector& offset) { m_offset = offset; }
    MbCartPoint getOffsetPoint() const { return m_position + m_offset; }
    double getAngle() const { return m_angle; }
    void setAngle(double angle) { m_angle = aecmath::gradNormalize(angle); }
    const MbRect& getFrame() const { return m_frame; }
    MbRect getSheetRect() const;
    void setSheetRect(const MbRect& rect);
    MbMatrix getTransformation() const; // from the table to the sheet

    bool isDegenerate() const override;
    void move(const MbVector& by) { m_position += by; }
    MbRect getPlanExtents() const { return getSheetRect(); }

private:
    MbCartPoint m_position;
    MbVector m_offset;
    MbRect m_frame;
    double m_angle = 0;
};

} // namespace drawing

// A view of the building: either of one object, a level, a section or a facade, or a projection of the whole.
class CEmbeddedView final : public CEmbeddedClass<CEmbeddedView, ShapeTypes::EmbeddedView>, public IObjectWithFilter
{
public:
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::EmbeddedViewObjectId,       eAttribute::EmbeddedViewText,
        eAttribute::EmbeddedViewProjectionType, eAttribute::EmbeddedViewViewDirection,
        eAttribute::EmbeddedViewOrientation,    eAttribute::EmbeddedViewScale,
        eAttribute::EmbeddedViewValue130,       eAttribute::EmbeddedViewStyleId,
        eAttribute::EmbeddedViewFilterId};
    static constexpr eAttribute c_idAttributes[] = {eAttribute::EmbeddedViewObjectId, eAttribute::EmbeddedViewFilterId};
    static auto members(auto& view) { return std::tie(view.m_modelOffset); }

    static constexpr std::uint32_t c_noObject = 99999; // the id in a view of the whole building

    explicit CEmbeddedView(const ObjectHost& host);
    CEmbeddedView(const CEmbeddedView& other);
    CEmbeddedView& operator=(const CEmbeddedView& other);
    ~CEmbeddedView() override;

    std::uint32_t getViewedObjectId() const { return getAttribute(eAttribute::EmbeddedViewObjectId).asUInt(); }
    void setViewedObjectId(std::uint32_t id) { setAttributeAndNotify(eAttribute::EmbeddedViewObjectId, int(id)); }
    bool isProjection() const { return getViewedObjectId() == c_noObject; }

    // Numbers of aecmath/Views.h. A view of an object has no use for the last three.
    int getViewScale() const { return getAttribute(eAttribute::EmbeddedViewScale).asInt(); }
    void setViewScale(int scale) { setAttributeAndNotify(eAttribute::EmbeddedViewScale, scale); }
    int getProjectionType() const { return getAttribute(eAttribute::EmbeddedViewProjectionType).asInt(); }
    void setProjectionType(int type) { setAttributeAndNotify(eAttribute::EmbeddedViewProjectionType, type); }
    int getOrientation() const { return getAttribute(eAttribute::EmbeddedViewOrientation).asInt(); }
    void setOrientation(int orientation) { setAttributeAndNotify(eAttribute::EmbeddedViewOrientation, orientation); }
    int getViewDirection() const { return getAttribute(eAttribute::EmbeddedViewViewDirection).asInt(); }
    void setViewDirection(int direction) { setAttributeAndNotify(eAttribute::EmbeddedViewViewDirection, direction); }

    std::wstring getText() const { return getAttribute(eAttribute::EmbeddedViewText).asString(); }
    void setText(const std::wstring& text) { setAttributeAndNotify(eAttribute::EmbeddedViewText, text); }
    int getValue130() const { return getAttribute(eAttribute::EmbeddedViewValue130).asInt(); }
    void setValue130(int value) { setAttributeAndNotify(eAttribute::EmbeddedViewValue130, value); }

    // Added to the coordinates of the model before they are scaled.
    const MbCartPoint& getModelOffset() const { return m_modelOffset; }
    void setModelOffset(const MbCartPoint& offset) { m_modelOffset = offset; }
    MbMatrix getTransformation() const; // from the model to the sheet

    void setFilterRegistry(IFilterRegistry* registry) override;
    void setFilterId(const Guid& id) override;
    Guid getFilterId() const override; // nil for a text that is none

    bool isSameType(const IModelObject& other) const override;
    AttributeSet getConditionalAttributesC() const override;
    void copyDataTo(CEmbeddedView& target) const;

    void move(const MbVector& by) { moveFrame(by); }

private:
    MbCartPoint m_modelOffset;
    IFilterRegistry* m_filterRegistry = nullptr;
};

// Frames round content of a size, which hangs down from the origin.
MbRect makeEmbeddedFrame(double width, double height);
inline MbRect makeEmbeddedFrame(const MbRect& content)
{
    return makeEmbeddedFrame(content.Width(), content.Height());
}
MbRect makeTableFrame(const ITable& table);
inline MbRect makeEmptyEmbeddedFrame()
{
    return makeEmbeddedFrame(0, 0);
}

} // namespace aec
