#include "model/activities/Followers.h"

#include "aecmath/Precise.h"
#include "kernel/Contour.h"
#include "model/activities/GabaritCalculator.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/BaselineBasedShape.h"
#include "model/elements/Beam.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/LinearShape.h"
#include "model/mep/RouteBasedShape.h"
#include "model/openings/Hole.h"
#include "model/openings/HolePlaceholder.h"
#include "model/openings/PlaceOnWall.h"
#include "model/reinforcement/Rebar.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ModelChanges.h"
#include "model/storage/ObjectSet.h"

namespace aec {

namespace {

// What has a place of its own. Openings are laid on their walls, pipes and fittings on their routes.
const std::vector<TypeCode> c_types{drawing::CIfcMeshShape::c_typeCode, drawing::CRebar::c_typeCode,
                                    ShapeTypes::LightFixture.code, ShapeTypes::WiringAccessory.code,
                                    ShapeTypes::DistributionBoard.code};
constexpr double c_rounding = 2; // mm, between devices and the faces of walls that are drawn in whole ones

MbPlacement3D makePlace(const MbCurve& line, double t, double elevation)
{
    const MbCartPoint point = line.PointOn(t);
    const MbVector along = line.Tangent(t);
    return {MbCartPoint3D(point.x, point.y, elevation), MbVector3D::zAxis, MbVector3D(along.x, along.y, 0)};
}

// Where the object stands in the building: outlines at each of their corners, counter-clockwise; other lines and beams
// at these and both ends, looking into them, whichever way they are drawn; openings where doors and windows count from,
// at the right face of the wall. Nothing for an opening that has lost its wall.
std::vector<MbPlacement3D> findPlaces(std::uint32_t id, const IObjectProvider& objects)
{
    const IModelObject* object = objects.get(id);
    if (!object)
        return {};
    const CAltitudeGetter altitudes(objects);
    if (const auto* hole = shapeCast<drawing::CHole>(object)) {
        const SPtr<MbContour> face = hole->isDegenerate() ? nullptr : drawing::findFaces(*hole, objects).right;
        if (!face)
            return {};
        return {makePlace(*face, face->PointProjection(face->GetMiddlePoint()),
                          hole->getVerticalExtent().min + altitudes.getAltitude(*hole))};
    }
    std::vector<MbPlacement3D> places;
    if (const auto* shape = shapeCast<drawing::CBaselineBasedShape>(object); shape && shape->getContour()) {
        const SPtr<MbContour> line = shape->getContour()->Duplicate();
        if (line->IsClosed() && line->GetSense() < 0)
            line->Inverse();
        const double elevation = altitudes.getAbsoluteBaseElevation(*shape);
        for (const SPtr<MbCurve>& piece : line->GetSegments())
            places.push_back(makePlace(*piece, piece->GetTMin(), elevation));
        if (!line->IsClosed())
            places.push_back(makePlace(*line->InverseDuplicate(), line->GetTMin(), elevation));
    }
    if (const auto* beam = shapeCast<drawing::CBeam>(object); beam && beam->getBaseline3D()) {
        const SPtr<MbCurve3D> axis = beam->getAbsoluteBaseline3D(objects);
        places.emplace_back(axis->GetLimitPoint(1), axis->GetLimitTangent(1));
        places.emplace_back(axis->GetLimitPoint(2), -axis->GetLimitTangent(2));
    }
    if (places.empty())
        places.emplace_back(altitudes.getMatrix(*object));
    return places;
}

// Along a wall things keep their place as openings do, and stay on the face of one that becomes thicker.
MbMatrix3D findMoveOnWall(const drawing::CLinearShape& before, const drawing::CLinearShape& now,
                          const MbCartPoint3D& point, const ITransaction& transaction)
{
    const MbCurve &from = *before.getGlobalBaseline().curve(), &to = *now.getGlobalBaseline().curve();
    const drawing::PlaceOnWall places(from, to);
    const double t = from.PointProjection({point.x, point.y}), along = drawing::getDistance(from, t);
    double s = to.GetTMin();
    to.DistanceAlong(s, places(along, along).first);
    const MbPlacement3D old =
        makePlace(from, t, CAltitudeGetter(transaction.getBase()).getAbsoluteBaseElevation(before));
    MbPlacement3D place = makePlace(to, s, CAltitudeGetter(transaction).getAbsoluteBaseElevation(now));
    if (places.getSense() < 0)
        place = MbPlacement3D(place.GetOrigin(), place.GetAxisZ(), -place.GetAxisX());
    for (const int side : {1, -1}) {
        const double face = before.getCenterlineOffset() + side * before.getThickness() / 2;
        if (std::abs(old.GetPointInto(point).y - face) < c_rounding)
            place.Move(place.GetAxisY() *
                       (places.getSense() * now.getCenterlineOffset() + side * now.getThickness() / 2 - face));
    }
    return old.GetMatrixInto() * place.GetMatrixFrom();
}

// Where a carrier takes what hangs on it at a point. All but walls take it along as a whole; those of which a corner or
// an end is where it was have gone nowhere.
MbMatrix3D findMove(std::uint32_t carrier, const MbCartPoint3D& point, const ITransaction& transaction)
{
    const auto *before = shapeCast<drawing::CLinearShape>(transaction.getBaseObject(carrier)),
               *now = shapeCast<drawing::CLinearShape>(transaction.get(carrier));
    if (before && now && !before->getGlobalBaseline().isEmpty() && !now->getGlobalBaseline().isEmpty())
        return findMoveOnWall(*before, *now, point, transaction);

    const auto from = findPlaces(carrier, transaction.getBase()), to = findPlaces(carrier, transaction);
    const auto isSame = [](const MbPlacement3D& a, const MbPlacement3D& b) { return aecmath::isEqual(a, b); };
    if (from.empty() || to.empty() || std::ranges::find_first_of(from, to, isSame) != from.end())
        return {};
    // One that stayed points a little elsewhere when the other was drawn in whole millimetres.
    const auto isNear = [](const MbPlacement3D& a, const MbPlacement3D& b) {
        constexpr double cosine = 1 - 1e-5;
        return a.GetOrigin().IsSame(b.GetOrigin(), aecmath::wallMeetingTolerance) &&
               a.GetAxisX() * b.GetAxisX() > cosine && a.GetAxisZ() * b.GetAxisZ() > cosine;
    };
    for (const MbPlacement3D& old : from)
        for (const MbPlacement3D& place : to)
            if (isNear(old, place))
                return old.GetMatrixInto() * place.GetMatrixFrom();
    return from.front().GetMatrixInto() * to.front().GetMatrixFrom();
}

double getElevationOffset(const CPlacementBasedShape& shape)
{
    const auto* onLevel = shapeCast<CLevelBasedShape>(&shape);
    return onLevel ? onLevel->getElevationOffset() : 0;
}

// False for what has a new place of its own already, or no reason to have one.
bool follow(std::uint32_t id, std::uint32_t carrier, ITransaction& transaction)
{
    const auto *before = shapeCast<CPlacementBasedShape>(transaction.getBaseObject(id)),
               *now = shapeCast<CPlacementBasedShape>(transaction.get(id));
    const CAltitudeGetter altitudesBefore(transaction.getBase()), altitudes(transaction);
    if (!before || !aecmath::isEqual(now->getMatrix(), before->getMatrix()) ||
        getElevationOffset(*now) != getElevationOffset(*before))
        return false;
    const std::uint32_t level = altitudes.findLevelId(transaction.get(carrier));
    const auto* onLevel = shapeCast<CLevelBasedShape>(before);
    if (onLevel && shapeCast<CLevelBasedShape>(now)->getLevelId() != onLevel->getLevelId())
        return false;
    // Devices sit with their origin on a face; the coordinates of other things may begin anywhere.
    const MbCartPoint3D point =
        onLevel ? calculateGabarit(*before, transaction.getBase()).Centre() : before->getPlacement().GetOrigin();
    MbMatrix3D matrix = altitudesBefore.getMatrix(*before) * findMove(carrier, point, transaction);
    if (aecmath::isEqual(matrix, altitudes.getMatrix(*now)))
        return false;
    auto& shape = *shapeCast<CPlacementBasedShape>(transaction.getForModify(id));
    if (onLevel && level != altitudesBefore.findLevelId(transaction.getBaseObject(carrier)))
        shapeCast<CLevelBasedShape>(&shape)->setLevelId(level);
    matrix.Move({0, 0, -altitudes.getAltitude(shape) - getElevationOffset(shape)});
    if (auto* bar = shapeCast<drawing::CRebar>(&shape))
        bar->setMatrix(matrix);
    else
        shape.setPlacement(MbPlacement3D(matrix));
    return true;
}

// All that hangs on these, and on what hangs on them, for which the condition holds.
template <class Condition>
CItemIdSet findCarried(const CItemIdSet& ids, const IObjectProvider& objects, Condition isFound)
{
    CItemIdSet all = ids;
    for (std::size_t count = 0; count != all.size();) {
        count = all.size();
        for (const IModelObject* object : CObjectSet(objects, objects.getCarriedIds(all) - all))
            if (isFound(*object, all))
                all.insert(object->getId());
    }
    return all - ids;
}

} // namespace

CItemIdSet findFollowers(const CItemIdSet& ids, const IObjectProvider& objects)
{
    return findCarried(ids, objects, [](const IModelObject& object, const CItemIdSet& all) {
        if (const auto* hole = shapeCast<drawing::CHole>(&object))
            return hole->getMainWallIds().intersects(all);
        return shapeCast<CRouteBasedShape>(&object) || all.includes(object.getCarrierIds());
    });
}

CItemIdSet findSupported(const CItemIdSet& ids, const IObjectProvider& objects)
{
    return findCarried(ids, objects, [](const IModelObject& object, const CItemIdSet& all) {
        return all.includes(object.getCarrierIds());
    });
}

void settleFollowers(const CModelChanges& changes)
{
    ITransaction& transaction = changes.now;
    CItemIdSet carriers = transaction.getModifiedIds() | transaction.getMovedIds() | changes.liftedIds;
    while (!carriers.empty()) {
        CItemIdSet moved;
        for (const IModelObject* object : filterByTypes(transaction, transaction.getCarriedIds(carriers), c_types)) {
            const std::uint32_t id = object->getId();
            if (follow(id, *object->getCarrierIds().intersection(carriers).begin(), transaction))
                moved.insert(id);
        }
        carriers = moved;
    }
}

} // namespace aec
