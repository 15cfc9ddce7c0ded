/*
 * Keeps a room's perimeter, area and volume in step with its outline and holes, and finds a place
 * for its label. The outline is the baseline of the base class, while the holes are stored here;
 * getRegion joins copies of both for the calculations. Setting a baseline recalculates the stored
 * quantities, and so does setting attributes once there is an outline. Setting or moving holes
 * alone does not, so holes must be in place before the baseline is set.
 */
#include "model/elements/Room.h"

#include "aecmath/Contours.h"
#include "aecmath/Precise.h"
#include "base/Assertion.h"

#include <cwchar>

namespace aec::drawing {

namespace {

bool crossesItself(const MbRegion& region)
{
    const auto& contours = region.GetContours();
    return std::any_of(contours.begin(), contours.end(), [](const SPtr<MbContour>& contour) {
        return contour->IsSelfIntersect(aecmath::MetricPrecise::epsilon());
    });
}

// Rounds to whole hundredths and then works on the digits: 18.5 becomes 1850 and then 18,50.
// Padding to three digits leaves one before the comma, so 0.05 goes from 5 through 005 to 0,05.
// The value must not be negative, as a minus sign would be counted as a digit.
std::wstring toText(double metres)
{
    std::wstring text = std::to_wstring(std::llround(metres * 100));
    if (text.size() < 3)
        text.insert(0, 3 - text.size(), L'0');
    return text.insert(text.size() - 2, 1, L',');
}

} // namespace

std::wstring CRoom::getPerimeterText() const
{
    return toText(getAttribute(eAttribute::RoomPerimeter).asDouble());
}

std::wstring CRoom::getAreaText() const
{
    // The sign is dropped because toText has no room for it.
    return toText(std::abs(getAttribute(eAttribute::RoomArea).asDouble()));
}

double CRoom::calculatePerimeter() const
{
    const SPtr<MbRegion> region = getRegion();
    if (!region || crossesItself(*region))
        return 0;
    double length = 0;
    // The edges of the holes count too, not just the outer outline.
    for (const SPtr<MbContour>& contour : region->GetContours())
        length += contour->GetMetricLength();
    return length;
}

double CRoom::calculateArea() const
{
    const SPtr<MbRegion> region = getRegion();
    return region && !crossesItself(*region) ? region->GetArea() : 0;
}

// Lengths are in mm and the attributes in metres. A room of 4000 by 5000 without holes, 2500 high,
// gets a perimeter of 18, an area of 20 and a volume of 50.
void CRoom::updateComputedAttributes()
{
    AEC_ASSERT(getLocalBaseline().type() == aecmath::Element2DType::Contour);
    const double area = calculateArea();
    setAttributeAndNotify(eAttribute::RoomPerimeter, calculatePerimeter() / 1e3);
    setAttributeAndNotify(eAttribute::RoomArea, area / 1e6);
    setAttributeAndNotify(eAttribute::RoomVolume, area * getHeight() / 1e9);
}

SPtr<MbRegion> CRoom::getRegion() const
{
    const SPtr<const MbContour> outline = getContour();
    if (!outline)
        return nullptr;
    // The outer outline goes first, the order on which setRegion relies when it takes the holes
    // from index 1 on. The region gets copies, so changing it leaves the room as it was.
    std::vector<SPtr<MbContour>> contours{outline->Duplicate()};
    for (const SPtr<const MbContour>& hole : getHoles())
        contours.push_back(hole->Duplicate());
    return new MbRegion(std::move(contours));
}

void CRoom::setRegion(const MbRegion& region)
{
    Holes holes;
    for (std::size_t i = 1; i < region.GetContoursCount(); ++i)
        holes.push_back(region.GetContour(i)->Duplicate());
    // The holes go first, because setGlobalBaseline calculates the area from the outline and the
    // holes stored at that moment.
    setHoles(std::move(holes));
    setGlobalBaseline(aecmath::Element2DFromCurve(region.GetOutContour()));
}

MbCartPoint CRoom::getLabelPoint() const
{
    if (m_labelPoint)
        return *m_labelPoint;
    const SPtr<MbRegion> region = getRegion();
    AEC_ASSERT(region && "a room without an outline has no place for a label");
    const MbCartPoint centre = region->GetOutContour()->GetWeightCentre();
    // The centre of an L-shaped room, or of one with a hole in the middle, can lie outside the
    // region. Then some point inside is taken, or the centre after all if none is found.
    return region->PointLocation(centre) == loc_OutOfItem ? aecmath::getAnyPointInsideRegion(*region).value_or(centre)
                                                          : centre;
}

void CRoom::movePoints(const MbVector& by)
{
    if (m_labelPoint)
        *m_labelPoint += by;
    if (m_seedPoint)
        *m_seedPoint += by;
    Holes holes;
    for (const SPtr<const MbContour>& hole : getHoles()) {
        // Stored holes are const, so each is copied, moved and put into a new list.
        const SPtr<MbContour> moved = hole->Duplicate();
        moved->Move(by);
        holes.push_back(moved);
    }
    setHoles(std::move(holes));
}

bool CRoom::isContourDegenerate() const
{
    const SPtr<const MbContour> outline = getContour();
    const MbRect box = outline ? outline->GetGabarit() : MbRect();
    // Both directions must have collapsed; an outline that is flat in just one of them does not
    // count.
    return box.IsDegenerateX() && box.IsDegenerateY();
}

MbRect1D CRoom::getVerticalExtent() const
{
    const double floor = getPlacementZ() + getElevationOffset();
    return {floor, floor + getHeight()};
}

void CRoom::setGlobalBaseline(const aecmath::CElement2D& baseline)
{
    CAreaShape::setGlobalBaseline(baseline);
    updateComputedAttributes();
}

void CRoom::setLocalBaseline(const aecmath::CElement2D& baseline)
{
    CAreaShape::setLocalBaseline(baseline);
    updateComputedAttributes();
}

// Those of another room hold the area of that one.
void CRoom::setAttributes(const AttributeMap& attributes)
{
    CShapeClass::setAttributes(attributes);
    // A room without an outline must skip this, because the calculation asserts that the baseline
    // is a contour.
    if (getContour())
        updateComputedAttributes();
}

AttributeSet CRoom::getConditionalAttributesA() const
{
    return {eAttribute::RoomPerimeter, eAttribute::RoomArea, eAttribute::RoomVolume};
}

bool CRoom::isEqualData(const IModelObject& other) const
{
    const auto* room = shapeCast<CRoom>(&other);
    return room && m_labelPoint == room->m_labelPoint && m_seedPoint == room->m_seedPoint &&
           hasSameValues(
               other, {eAttribute::RoomHeight, eAttribute::RoomName, eAttribute::RoomNumber, eAttribute::RoomArea}) &&
           CAreaShape::isEqualData(other);
}

void CRoom::copyDataTo(CRoom& target) const
{
    CAreaShape::copyDataTo(target);
    target.m_labelPoint = m_labelPoint;
    target.m_seedPoint = m_seedPoint;
    // The hole contours themselves can be shared between rooms, since they are const and are
    // replaced rather than changed.
    target.m_holes = m_holes;
    target.m_isOpen = m_isOpen;
}

} // namespace aec::drawing
