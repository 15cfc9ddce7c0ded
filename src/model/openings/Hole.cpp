/*
 * Keeps the form, cutting mode, style and opening side as attributes of the shape, and works out
 * the opening's place from its base data, which says how it runs through its walls. Getters look
 * up the attribute code for a door or a window, then read the value; the numbers for form and
 * cutting mode are checked before they become enumerators. A change through setAttributes passes
 * canSetAttributes, then the base class, then fitFormToHeight, which cuts back an arc or trapeze
 * height that exceeds the opening. setRepresentation skips the check but ends with the same fit.
 */
#include "model/openings/Hole.h"

#include "aecmath/Curves.h"
#include "aecmath/Precise.h"
#include "base/Assertion.h"
#include "base/Exceptions.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/LinearShape.h"
#include "model/elements/Sandwich.h"
#include "values/Value.h"

namespace aec::drawing {

using aecmath::ePrimitiveForm;

// Doors and windows have codes of their own.
struct CHole::Attributes
{
    // Both tables in getHoleAttributes fill these fields by position, so a field that is added or
    // moved here has to be added or moved there too.
    eAttribute height, width, arcHeight, trapezeHeight, kind, cuttingMode;
    eAttribute placeholderOffset, openingSide;
};

const CHole::Attributes& CHole::getHoleAttributes() const
{
    // Static, because the method returns a reference that has to outlive the call.
    static constexpr Attributes c_door = {eAttribute::DoorFirstFormParameter,
                                          eAttribute::DoorSecondFormParameter,
                                          eAttribute::DoorThirdFormParameter,
                                          eAttribute::DoorFourthFormParameter,
                                          eAttribute::DoorForm,
                                          eAttribute::DoorCuttingMode,
                                          eAttribute::DoorPlaceholderOffset,
                                          eAttribute::DoorOpeningSide};
    static constexpr Attributes c_window = {eAttribute::WindowFirstFormParameter,
                                            eAttribute::WindowSecondFormParameter,
                                            eAttribute::WindowThirdFormParameter,
                                            eAttribute::WindowFourthFormParameter,
                                            eAttribute::WindowForm,
                                            eAttribute::WindowCuttingMode,
                                            eAttribute::WindowPlaceholderOffset,
                                            eAttribute::WindowOpeningSide};
    // Whatever isn't a door gets the codes of windows.
    return getTypeCode() == ShapeTypes::Door.code ? c_door : c_window;
}

namespace {

bool isForm(const CValue& kind)
{
    // This takes the forms as one unbroken run of numbers from Rectangle to RightTrapeze. A form
    // numbered outside the run would be refused by canSetAttributes and make getRepresentation
    // throw.
    return kind.asInt() >= int(ePrimitiveForm::Rectangle) && kind.asInt() <= int(ePrimitiveForm::RightTrapeze);
}

bool isCuttingMode(const CValue& mode)
{
    return mode.asUInt() == unsigned(eCuttingMode::Straight) || mode.asUInt() == unsigned(eCuttingMode::Along);
}

} // namespace

// --- Form

eCuttingMode CHole::getCuttingMode() const
{
    const CValue mode = getAttribute(getHoleAttributes().cuttingMode);
    // Checked before the cast, which would accept a number that stands for no mode.
    if (!isCuttingMode(mode))
        AEC_THROW(InvalidArgException, L"There is no cutting mode " + std::to_wstring(mode.asUInt()));
    return eCuttingMode(mode.asUInt());
}

CHoleParametricRepresentation CHole::getRepresentation() const
{
    const Attributes& codes = getHoleAttributes();
    const CValue kind = getAttribute(codes.kind);
    if (!isForm(kind))
        AEC_THROW(InvalidArgException, L"There is no form of openings " + std::to_wstring(kind.asInt()));
    return {.form = {.kind = ePrimitiveForm(kind.asInt()),
                     .height = getFormHeight(),
                     .width = getFormWidth(),
                     .arcHeight = getAttribute(codes.arcHeight).asDouble(),
                     .trapezeHeight = getAttribute(codes.trapezeHeight).asDouble()},
            .cuttingMode = getCuttingMode()};
}

void CHole::setRepresentation(const CHoleParametricRepresentation& representation)
{
    const Attributes& codes = getHoleAttributes();
    const CHoleParametricForm& form = representation.form;
    setAttributeAndNotify(codes.kind, int(form.kind));
    setAttributeAndNotify(codes.height, form.height);
    setAttributeAndNotify(codes.width, form.width);
    setAttributeAndNotify(codes.arcHeight, form.arcHeight);
    setAttributeAndNotify(codes.trapezeHeight, form.trapezeHeight);
    setAttributeAndNotify(codes.cuttingMode, unsigned(representation.cuttingMode));
    // Comes last, because the fit reads the kind and the height just written: an Arc with a height
    // of 2000 and an arcHeight of 2500 ends with an arcHeight of 2000.
    fitFormToHeight();
}

// An arch or a slope that is higher than the opening fills it. What the form doesn't use stays for another form.
void CHole::fitFormToHeight()
{
    const Attributes& codes = getHoleAttributes();
    // The current kind decides which sizes count. For a Rectangle both are unused and keep their
    // values, even if they exceed the height. The call throws for an unknown kind or cutting mode,
    // so both must be valid by now.
    const AttributeSet unused = getConditionalAttributesC();
    for (const eAttribute size : {codes.arcHeight, codes.trapezeHeight})
        if (!unused.contains(size) && getAttribute(size).asDouble() > getFormHeight())
            setAttributeAndNotify(size, getFormHeight());
}

void CHole::mirrorForm()
{
    // Just the kind is written back; the width, the height and the other sizes stay as they are in
    // the attributes.
    setAttributeAndNotify(getHoleAttributes().kind, int(getRepresentation().form.cloneMirrored().kind));
}

double CHole::getFormWidth() const
{
    return getAttribute(getHoleAttributes().width).asDouble();
}

double CHole::getFormHeight() const
{
    return getAttribute(getHoleAttributes().height).asDouble();
}

MbRect1D CHole::getVerticalExtent() const
{
    // With an elevation offset of 900, a placement at 0 and a form height of 1200, the extent runs
    // from 900 to 2100.
    const double bottom = getElevationOffset() + getPlacementZ();
    return {bottom, bottom + getFormHeight()};
}

SPtr<MbContour> CHole::getFormContour() const
{
    return getRepresentation().form.createContour(getVerticalExtent().min);
}

// --- What stands in it

std::uint32_t CHole::getStyleId() const
{
    // The code for the style comes with the shape type, not from getHoleAttributes.
    return getAttribute(getShapeType().attributes.style.attribute).asUInt();
}

void CHole::setStyleId(std::uint32_t id)
{
    setAttributeAndNotify(getShapeType().attributes.style.attribute, int(id));
}

bool CHole::hasPlaceholder() const
{
    return getStyleId() != c_emptyStyleId;
}

double CHole::getPlaceholderOffset() const
{
    return getAttribute(getHoleAttributes().placeholderOffset).asDouble();
}

void CHole::setPlaceholderOffset(double offset)
{
    setAttributeAndNotify(getHoleAttributes().placeholderOffset, offset);
}

int CHole::getOpeningSide() const
{
    return getAttribute(getHoleAttributes().openingSide).asInt();
}

void CHole::setOpeningSide(int side)
{
    setAttributeAndNotify(getHoleAttributes().openingSide, side);
}

std::uint32_t CHole::getReinforcementStyleId() const
{
    return getAttribute(getShapeType().attributes.reinforcement).asUInt();
}

void CHole::setReinforcementStyleId(std::uint32_t id)
{
    setAttributeAndNotify(getShapeType().attributes.reinforcement, int(id));
}

bool CHole::hasReinforcementStyle() const
{
    return getReinforcementStyleId() != c_emptyStyleId;
}

// --- Place

SPtr<MbContour> CHole::getCuttingBaseline() const
{
    SPtr<MbContour> baseline = getBaseData().createFullBaseline();
    // An empty baseline has no end points between which to draw a chord, so it goes back as it is
    // in either mode.
    if (getCuttingMode() == eCuttingMode::Along || getBaseData().empty())
        return baseline;
    return new MbContour(SPtr<MbCurve>(new MbLineSegment(baseline->GetStartPoint(), baseline->GetEndPoint())));
}

MbCartPoint CHole::getBaseMiddlePoint() const
{
    // Callers have to rule out empty base data themselves, as getMainWallIds does.
    AEC_ASSERT(!getBaseData().empty());
    return getBaseData().createFullBaseline()->GetMiddlePoint();
}

bool CHole::isDegenerate() const
{
    const CHoleSpreadingData& data = getBaseData();
    // The test for empty data has to stay in front, since the others need segments. The width is
    // compared with the length of the cutting baseline, so it depends on the mode: on a quarter
    // circle of radius 1000 the opening has to be about 1571 wide for Along, but about 1414 for
    // Straight.
    return data.empty() || (data.size() == 1 && data.getSegments()[0].isExtension) ||
           data.createFullBaseline()->IsSelfIntersect() ||
           !aecmath::isEqual(getCuttingBaseline()->GetMetricLength(), getFormWidth(), aecmath::meetingTolerance);
}

// --- What the bases ask for

void CHole::setAttributes(const AttributeMap& attributes)
{
    // One value that doesn't fit refuses the whole map, without an exception; a caller that needs
    // to know asks canSetAttributes first.
    if (!canSetAttributes(attributes))
        return;
    CLevelBasedShape::setAttributes(attributes);
    // Needed after a change of form, for which canSetAttributes lets sizes through that are higher
    // than the opening.
    fitFormToHeight();
}

bool CHole::canSetAttributes(const AttributeMap& attributes) const
{
    const Attributes& codes = getHoleAttributes();
    // The value that would hold after the change: the new one if the map has it, else the present
    // one. This way a new height is also checked against an arc height that isn't in the map.
    const auto valueOf = [&](eAttribute code) {
        const auto changed = findAttributeValue(attributes, code);
        return changed ? *changed : getAttribute(code);
    };
    const CValue kind = valueOf(codes.kind);
    if (!isForm(kind) || !isCuttingMode(valueOf(codes.cuttingMode)))
        return false;
    const auto fits = [&](eAttribute size) {
        return aecmath::MetricPrecise(valueOf(size).asDouble()) <= valueOf(codes.height).asDouble();
    };
    // Another form takes what it can of the sizes that the old one leaves.
    const AttributeSet unused = getConditionalAttributesC();
    // The unused sizes are those of the present kind, which is enough because they matter just
    // when the kind stays. Take an Arc with an arcHeight of 1800: lowering the height to 1500
    // alone is refused, but together with a change to LeftHalfArc it is accepted, and
    // setAttributes then cuts the arcHeight to 1500.
    return kind != getAttribute(codes.kind) || ((unused.contains(codes.arcHeight) || fits(codes.arcHeight)) &&
                                                (unused.contains(codes.trapezeHeight) || fits(codes.trapezeHeight)));
}

AttributeSet CHole::getConditionalAttributesC() const
{
    const Attributes& codes = getHoleAttributes();
    AttributeSet unused;
    // This assigns the whole set, so it has to come before the insertions below.
    if (!hasPlaceholder())
        unused = {codes.placeholderOffset, codes.openingSide};
    switch (getRepresentation().form.kind) {
    case ePrimitiveForm::Rectangle:
    case ePrimitiveForm::Ellipse:
        unused.insert({codes.arcHeight, codes.trapezeHeight});
        break;
    case ePrimitiveForm::Arc:
    case ePrimitiveForm::LeftHalfArc:
    case ePrimitiveForm::RightHalfArc:
        unused.insert(codes.trapezeHeight);
        break;
    // The remaining forms are taken to use the trapezeHeight. A form added to the enumeration
    // lands here unless it gets a case of its own.
    default:
        unused.insert(codes.arcHeight);
    }
    return unused;
}

bool CHole::isSameType(const IModelObject& other) const
{
    const auto* hole = shapeCast<CHole>(&other);
    return hole && CLevelBasedShape::isSameType(other) && getRepresentation() == hole->getRepresentation() &&
           getStyleId() == hole->getStyleId() && getReinforcementStyleId() == hole->getReinforcementStyleId();
}

bool CHole::isEqualData(const IModelObject& other) const
{
    const auto* hole = shapeCast<CHole>(&other);
    // Which style it is doesn't matter here, just whether there is one; isSameType compares the
    // style ids.
    if (!hole || !CLevelBasedShape::isEqualData(other) || getRepresentation() != hole->getRepresentation() ||
        hasPlaceholder() != hole->hasPlaceholder())
        return false;
    // Without a placeholder, offset and side may hold leftover values, which mustn't make two
    // openings differ.
    if (hasPlaceholder() && (!aecmath::MetricPrecise::equal(getPlaceholderOffset(), hole->getPlaceholderOffset()) ||
                             getOpeningSide() != hole->getOpeningSide()))
        return false;
    const CHoleSpreadingData &a = getBaseData(), &b = hole->getBaseData();
    // The numbers of walls are compared, not their ids, so two openings in different walls can
    // pass this test if their baselines match.
    return a.getWallIds().size() == b.getWallIds().size() &&
           a.getUpperShapeIds().size() == b.getUpperShapeIds().size() &&
           a.getButtWallIds().size() == b.getButtWallIds().size() &&
           aecmath::areEqualCurves(a.createFullBaseline().get(), b.createFullBaseline().get());
}

CItemIdSet CHole::getMainWallIds() const
{
    // The test for empty data guards getBaseMiddlePoint, which asserts that there are segments.
    const auto* segment = m_baseData->empty() ? nullptr : m_baseData->findSegmentAt(getBaseMiddlePoint());
    return segment ? CItemIdSet{segment->wallId} : m_baseData->getWallIds();
}

CItemIdSet CHole::getCarrierIds() const
{
    CItemIdSet walls = m_baseData->getWallIds();
    // The reserved id names no real wall and mustn't be reported as a carrier. It is erased from a
    // copy, so the base data keeps it.
    walls.erase(ReservedItemId::ItemNoName);
    return walls;
}

void CHole::remapIds(const IdMap& ids)
{
    // Worked out before the base data changes, because the map is searched for the old ids. If
    // wall 12 is the main wall and the map leads from 12 to 40, the base data follows; if the map
    // lacks 12, the base data keeps its old ids, even where other walls of the opening are in the
    // map.
    const bool isWithItsWall = !mapIds(getMainWallIds(), ids).empty();
    CLevelBasedShape::remapIds(ids);
    if (isWithItsWall)
        m_baseData.write().remapIds(ids);
}

void CHole::copyDataTo(CHole& target) const
{
    CLevelBasedShape::copyDataTo(target);
    // The base data is the one member that this class adds; form and style are attributes and are
    // left to the base class.
    target.m_baseData = m_baseData;
}

MbRect1D getAbsoluteVerticalExtent(const CLevelBasedShape& shape, const IObjectProvider& provider)
{
    const auto* hole = shapeCast<CHole>(&shape);
    const auto* linear = shapeCast<CLinearShape>(&shape);
    // Another kind of shape has no vertical extent to ask for, so callers must pass a hole or a
    // linear shape.
    AEC_ASSERT(hole || linear);
    MbRect1D range = hole ? hole->getVerticalExtent() : linear->getVerticalExtent();
    // Both ends move by the same amount: 900 to 2100 at an altitude of 3000 becomes 3900 to 5100.
    range.Move(CAltitudeGetter(provider).getAltitude(shape));
    return range;
}

} // namespace aec::drawing
