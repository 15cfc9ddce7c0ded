#include "model/activities/Followers.h"

#include "aecmath/Precise.h"
#include "kernel/Contour.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/BaselineBasedShape.h"
#include "model/elements/Beam.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/LinearShape.h"
#include "model/mep/MepComponentAlgorithms.h"
#include "model/openings/Hole.h"
#include "model/openings/HolePlaceholder.h"
#include "model/openings/PlaceOnWall.h"
#include "model/reinforcement/Rebar.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/PlainObjectProvider.h"

namespace aec {

namespace {

const std::vector<TypeCode> c_types{drawing::CIfcMeshShape::c_typeCode, drawing::CRebar::c_typeCode};
constexpr double c_rounding = 2; // mm, between devices and the faces of walls that are drawn in whole ones

// The model without the changes of a transaction.
class BaseObjects final : public CPlainObjectProvider
{
public:
    explicit BaseObjects(const ITransaction& transaction) : m_transaction(transaction) {}
    const IModelObject* get(std::uint32_t id) const override { return m_transaction.getBaseObject(id); }

private:
    const ITransaction& m_transaction;
};

MbPlacement3D makePlace(const MbCurve& line, double t, double elevation)
{
    const MbCartPoint point = line.PointOn(t);
    const MbVector along = line.Tangent(t);
    return {MbCartPoint3D(point.x, point.y, elevation), MbVector3D::zAxis, MbVector3D(along.x, along.y, 0)};
}

// Where the object stands in the building: walls, beams and outlines at the ends of each of their pieces, openings
// where doors and windows count from, at the right face of the wall. Nothing for an opening that has lost its wall.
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
    if (const auto* shape = shapeCast<drawing::CBaselineBasedShape>(object))
        if (const SPtr<const MbContour> line = shape->getContour())
            for (const SPtr<MbCurve>& piece : line->GetSegments())
                for (const double t : {piece->GetTMin(), piece->GetTMax()})
                    places.push_back(makePlace(*piece, t, altitudes.getAbsoluteBaseElevation(*shape)));
    if (const auto* beam = shapeCast<drawing::CBeam>(object); beam && beam->getBaseline3D()) {
        const SPtr<MbCurve3D> axis = beam->getAbsoluteBaseline3D(objects);
        for (const int end : {1, 2})
            places.emplace_back(axis->GetLimitPoint(end), axis->GetLimitTangent(end));
    }
    if (places.empty())
        places.emplace_back(altitudes.getMatrix(*object));
    return places;
}

// What only became longer, lost a corner or has its ends exchanged has gone nowhere.
bool isElsewhere(const std::vector<MbPlacement3D>& from, const std::vector<MbPlacement3D>& to)
{
    const auto isSame = [](const MbPlacement3D& a, const MbPlacement3D& b) { return aecmath::isEqual(a, b); };
    for (std::size_t i = 0; i < std::min(from.size(), to.size()); ++i)
        if (isSame(from[i], to[i]))
            return false;
    return !from.empty() && !to.empty() && !std::ranges::is_permutation(from, to, isSame);
}

// False for what has a new place of its own already, or no reason to have one.
bool follow(std::uint32_t id, const CItemIdSet& changed, const IObjectProvider& base, ITransaction& transaction)
{
    const auto *before = shapeCast<CLevelBasedShape>(base.get(id)),
               *now = shapeCast<CLevelBasedShape>(transaction.get(id));
    if (!before || !aecmath::isEqual(now->getMatrix(), before->getMatrix()) ||
        now->getLevelId() != before->getLevelId() || now->getElevationOffset() != before->getElevationOffset())
        return false;
    const std::uint32_t carrier = *now->getOwnedIds().intersection(changed).begin();
    const auto from = findPlaces(carrier, base), to = findPlaces(carrier, transaction);
    if (!isElsewhere(from, to))
        return false;
    auto& shape = *shapeCast<CLevelBasedShape>(transaction.getForModify(id));
    const auto levelOf = [&](const IObjectProvider& objects) {
        return CAltitudeGetter(objects).findLevelId(objects.get(carrier));
    };
    if (levelOf(base) != levelOf(transaction))
        shape.setLevelId(levelOf(transaction));
    MbMatrix3D matrix =
        CAltitudeGetter(base).getMatrix(*before) * from.front().GetMatrixInto() * to.front().GetMatrixFrom();
    matrix.Move({0, 0, -CAltitudeGetter(transaction).getAltitude(shape) - shape.getElevationOffset()});
    if (auto* bar = shapeCast<drawing::CRebar>(&shape))
        bar->setMatrix(matrix);
    else
        shape.setPlacement(MbPlacement3D(matrix));
    return true;
}

// A device keeps its place along a wall, as openings do, and stays on the face of one that becomes thicker.
MbMatrix3D findMoveOnWall(const drawing::CLinearShape& before, const drawing::CLinearShape& now,
                          const MbCartPoint3D& point, const IObjectProvider& base, const IObjectProvider& objects)
{
    const MbCurve &from = *before.getGlobalBaseline().curve(), &to = *now.getGlobalBaseline().curve();
    const drawing::PlaceOnWall places(from, to);
    const double t = from.PointProjection({point.x, point.y}), along = drawing::getDistance(from, t);
    double s = to.GetTMin();
    to.DistanceAlong(s, places(along, along).first);
    const MbPlacement3D old = makePlace(from, t, CAltitudeGetter(base).getAbsoluteBaseElevation(before));
    MbPlacement3D place = makePlace(to, s, CAltitudeGetter(objects).getAbsoluteBaseElevation(now));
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

// False for a device that has a new place of its own already, or no reason to have one.
bool followMounting(std::uint32_t id, const CItemIdSet& changed, const IObjectProvider& base, ITransaction& transaction)
{
    const auto *before = shapeCast<CPlacementBasedShape>(base.get(id)),
               *now = shapeCast<CPlacementBasedShape>(transaction.get(id));
    if (!before || now->getPlacement() != before->getPlacement())
        return false;
    const std::uint32_t carrier = *now->getOwnedIds().intersection(changed).begin();
    const auto *wallBefore = shapeCast<drawing::CLinearShape>(base.get(carrier)),
               *wall = shapeCast<drawing::CLinearShape>(transaction.get(carrier));
    MbPlacement3D placement = now->getPlacement();
    if (wallBefore && !wallBefore->getGlobalBaseline().isEmpty() && !wall->getGlobalBaseline().isEmpty())
        placement.Transform(findMoveOnWall(*wallBefore, *wall, placement.GetOrigin(), base, transaction));
    else if (const auto from = findPlaces(carrier, base), to = findPlaces(carrier, transaction); isElsewhere(from, to))
        placement.Transform(from.front().GetMatrixInto() * to.front().GetMatrixFrom());
    if (aecmath::isEqual(placement, now->getPlacement()))
        return false;
    shapeCast<CPlacementBasedShape>(transaction.getForModify(id))->setPlacement(placement);
    return true;
}

} // namespace

CItemIdSet findFollowers(const CItemIdSet& ids, const IObjectProvider& objects)
{
    CItemIdSet all = ids;
    for (std::size_t count = 0; count != all.size();) {
        count = all.size();
        for (const IModelObject* object : filterByTypes(objects, objects.getCarriedIds(all), c_types))
            if (all.includes(object->getOwnedIds()))
                all.insert(object->getId());
    }
    return all - ids;
}

CItemIdSet moveFollowers(const CItemIdSet& liftedIds, ITransaction& transaction)
{
    const BaseObjects base(transaction);
    CItemIdSet changed = transaction.getModifiedIds() | transaction.getMovedIds(), all;
    while (!changed.empty()) {
        CItemIdSet moved;
        for (const std::uint32_t id : filterByTypes(transaction, transaction.getCarriedIds(changed), c_types).getIds())
            if (follow(id, changed, base, transaction))
                moved.insert(id);
        const CItemIdSet hosts = changed | liftedIds; // all else goes up with its level
        for (const std::uint32_t id : filterElectricalObjects(transaction.getCarriedIds(hosts), transaction))
            if (followMounting(id, hosts, base, transaction))
                moved.insert(id);
        all |= moved;
        changed = moved;
    }
    return all;
}

} // namespace aec
