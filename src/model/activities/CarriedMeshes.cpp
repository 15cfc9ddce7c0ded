/*
 * Lets imported meshes go along with the objects that carry them. For each mesh carried by a
 * changed object, the carrier's place before the transaction is compared with its place now, and
 * the mesh is moved by the difference. BaseObjects shows the old model through the provider
 * interface, so that findPlace can work out both places in the same way. findCarriedMeshes only
 * collects meshes and changes nothing.
 */
#include "model/activities/CarriedMeshes.h"

#include "aecmath/Precise.h"
#include "kernel/Contour.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/BaselineBasedShape.h"
#include "model/elements/IfcMeshShape.h"
#include "model/openings/Hole.h"
#include "model/openings/HolePlaceholder.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ObjectSet.h"
#include "model/storage/PlainObjectProvider.h"

namespace aec {

using drawing::CIfcMeshShape;

namespace {

// The model without the changes of a transaction.
class BaseObjects final : public CPlainObjectProvider
{
public:
    explicit BaseObjects(const ITransaction& transaction) : m_transaction(transaction) {}
    const IModelObject* get(std::uint32_t id) const override { return m_transaction.getBaseObject(id); }

private:
    // Held by reference, so the transaction must outlive this view.
    const ITransaction& m_transaction;
};

// The place stands upright at the given height, with its x axis along the curve at t.
MbPlacement3D makePlace(const MbCurve& line, double t, double elevation)
{
    const MbCartPoint point = line.PointOn(t);
    const MbVector along = line.Tangent(t);
    return {MbCartPoint3D(point.x, point.y, elevation), MbVector3D::zAxis, MbVector3D(along.x, along.y, 0)};
}

// Where the object stands in the building; nothing for an opening that has lost its wall. Openings are where doors and
// windows count from: at the right face of the wall.
std::optional<MbPlacement3D> findPlace(std::uint32_t id, const IObjectProvider& objects)
{
    const IModelObject* object = objects.get(id);
    if (!object)
        return std::nullopt;
    const CAltitudeGetter altitudes(objects);
    if (const auto* hole = shapeCast<drawing::CHole>(object)) {
        const SPtr<MbContour> face = hole->isDegenerate() ? nullptr : drawing::findFaces(*hole, objects).right;
        if (!face)
            return std::nullopt;
        // The origin is at the middle of the face in plan and at the bottom of the opening: a
        // lower end of 900 at an altitude of 3000 gives 3900.
        return makePlace(*face, face->PointProjection(face->GetMiddlePoint()),
                         hole->getVerticalExtent().min + altitudes.getAltitude(*hole));
    }
    if (const auto* shape = shapeCast<drawing::CBaselineBasedShape>(object)) {
        const aecmath::CElement2D baseline = shape->getGlobalBaseline();
        // A shape with an empty baseline falls through to its own matrix below.
        if (!baseline.isEmpty())
            return makePlace(*baseline.curve(), baseline.tBegin(), altitudes.getAbsoluteBaseElevation(*shape));
    }
    return MbPlacement3D(altitudes.getMatrix(*object));
}

} // namespace

CItemIdSet findCarriedMeshes(const CItemIdSet& ids, const IObjectProvider& objects)
{
    CItemIdSet meshes;
    // Being carried by one of the ids isn't enough: a mesh that also names an object outside them
    // is left out.
    for (const IModelObject* mesh : filterByTypes(objects, objects.getCarriedIds(ids), {CIfcMeshShape::c_typeCode}))
        if (ids.includes(mesh->getOwnedIds()))
            meshes.insert(mesh->getId());
    return meshes;
}

void moveCarriedMeshes(ITransaction& transaction)
{
    const BaseObjects base(transaction);
    const CItemIdSet changed = transaction.getModifiedIds() | transaction.getMovedIds();
    for (const std::uint32_t id :
         filterByTypes(transaction, transaction.getCarriedIds(changed), {CIfcMeshShape::c_typeCode}).getIds()) {
        const auto *before = shapeCast<CIfcMeshShape>(base.get(id)),
                   *now = shapeCast<CIfcMeshShape>(transaction.get(id));
        // A mesh that is new or was itself placed anew in this transaction keeps its place.
        // Otherwise one moved together with its carrier would move twice, as would one that an
        // earlier call has already moved.
        if (!before || now->getPlacement() != before->getPlacement() || now->getLevelId() != before->getLevelId() ||
            now->getElevationOffset() != before->getElevationOffset())
            continue;
        // With several changed carriers the first in the set decides.
        const std::uint32_t carrier = *now->getOwnedIds().intersection(changed).begin();
        const auto from = findPlace(carrier, base), to = findPlace(carrier, transaction);
        // The tolerance keeps rounding from counting as a move; meshes that stay are never opened
        // for change.
        if (!from || !to || aecmath::isEqual(*from, *to, 1e-6))
            continue;
        auto& mesh = *shapeCast<CIfcMeshShape>(transaction.getForModify(id));
        const auto levelOf = [&](const IObjectProvider& objects) {
            return shapeCast<CLevelBasedShape>(objects.get(carrier))->getLevelId();
        };
        // The level is changed before the altitude is read below, which has to be that of the new
        // level.
        if (levelOf(base) != levelOf(transaction))
            mesh.setLevelId(levelOf(transaction));
        // Applied from left to right: from the mesh to the building, into the carrier's old place,
        // and out of its new one. A mesh 100 along from the old origin ends 100 along from the new
        // one.
        MbMatrix3D matrix = CAltitudeGetter(base).getMatrix(*before) * from->GetMatrixInto() * to->GetMatrixFrom();
        // The matrix holds the height in the building, while altitude and offset are added again
        // when it is read. A height of 3500 with altitude 3000 and offset 200 leaves 300.
        matrix.Move({0, 0, -CAltitudeGetter(transaction).getAltitude(mesh) - mesh.getElevationOffset()});
        mesh.setPlacement(MbPlacement3D(matrix));
    }
}

} // namespace aec
