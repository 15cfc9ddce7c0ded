/*
 * Makes the geometry of objects when it is first asked for and keeps it by id, by style or by
 * descriptor. Classes with a row in c_rows get their bodies from makeBodies; styled objects use
 * the solid of their style, either as a moved copy or shared together with a matrix. An entry once
 * made is returned as it is, so it shows the model as it was at the first request.
 */
#include "refhost/GeometrySource.h"

#include "hostapi/IAecStyleSource.h"
#include "kernel/Boolean.h"
#include "kernel/Solid.h"
#include "model/activities/ClassRows.h"
#include "model/elements/AltitudeGetter.h"
#include "model/elements/Beam.h"
#include "model/elements/BuildingElementShape.h"
#include "model/elements/Column.h"
#include "model/elements/Plate.h"
#include "model/elements/Railing.h"
#include "model/elements/RailingByObject.h"
#include "model/elements/Ramp.h"
#include "model/elements/Roof.h"
#include "model/elements/Room.h"
#include "model/elements/SingleFooting.h"
#include "model/elements/Stairway.h"
#include "model/elements/Wall.h"
#include "model/elements/WallFooting.h"
#include "model/mep/ElectricalObjects.h"
#include "model/mep/Equipment.h"
#include "model/mep/FlowSegment.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/StyledShapeTraits.h"
#include "model/openings/Door.h"
#include "model/openings/PlaceholderDescriptor.h"
#include "model/openings/Window.h"
#include "model/reinforcement/Rebar.h"
#include "model/storage/IObjectProvider.h"
#include "refhost/Floors.h"
#include "refhost/bodies/Bodies.h"
#include "refhost/bodies/Reinforcement.h"

namespace refhost {

namespace {

using namespace aec;

struct Row
{
    TypeCode type;
    Bodies (*make)(const IModelObject&, const IObjectProvider&);
};

template <class Shape>
constexpr Row row{Shape::c_typeCode, [](const IModelObject& object, const IObjectProvider& objects) {
                      // The cast is unchecked and relies on findClassRow choosing the row that
                      // fits the object. Having no capture, the lambda converts to the plain
                      // function pointer of Row.
                      return makeBodies(static_cast<const Shape&>(object), objects);
                  }};

// For each class that has a body; how it is made stands in refhost/bodies.
constexpr Row c_rows[] = {
    row<CFloor>,
    row<COpening>,
    row<drawing::CRoof>,
    row<drawing::CWall>,
    row<drawing::CBeam>,
    row<drawing::CColumn>,
    row<drawing::CPlate>,
    row<drawing::CSingleFooting>,
    row<drawing::CWallFooting>,
    row<drawing::CStairway>,
    row<drawing::CRamp>,
    row<drawing::CRailing>,
    row<drawing::CRailingByObject>,
    row<drawing::CRebar>,
    row<drawing::CRoom>,
    row<drawing::CBuildingElementShape>,
    row<drawing::CHole>,
    row<CFlowSegment>,
};

// Gives out one set of bodies: the primary solid and the item are the finished body, getSolid the
// one before cutting.
class Geometry final : public IShapeGeometry
{
public:
    explicit Geometry(Bodies bodies) : m_bodies(std::move(bodies)) {}

    SPtr<const MbSolid> getPrimarySolid() const override { return m_bodies.finished; }
    SPtr<const MbSolid> getSolid() const override { return m_bodies.uncut; }
    SPtr<const MbItem> getItem() const override { return m_bodies.finished; }
    const CompositeInstance* getPart(const GeometryPartId& id) const override
    {
        // The pointer leads into this object's own list and lives no longer than it; an unknown id
        // gives null.
        const auto part = std::ranges::find(m_bodies.parts, id, &BodyPart::id);
        return part == m_bodies.parts.end() ? nullptr : &part->root;
    }
    const CItemIdSet& getCuttingRoofs() const { return m_bodies.roofs; }

private:
    Bodies m_bodies;
};

std::unique_ptr<const IShapeGeometry> makeGeometry(Bodies bodies)
{
    // Without an uncut body there is no geometry at all, and callers get null instead of an empty
    // object.
    return bodies.uncut ? std::make_unique<Geometry>(std::move(bodies)) : nullptr;
}

// Fittings, accessories and equipment have the bodies of their styles.
bool isStyled(const IModelObject* object)
{
    return shapeCast<CRouteBasedShape>(object) || dynamic_cast<const CEquipment*>(object) ||
           dynamic_cast<const CElectricalObject*>(object);
}

Bodies makeStyledBodies(const IModelObject& object, const IObjectProvider& objects)
{
    const SPtr<const MbSolid> shared = getStyledShapeGeometry(object);
    if (!shared)
        return {};
    // The solid belongs to the style and is shared by all its objects. Moving it without a copy
    // would move them all.
    const SPtr<MbSolid> body = shared->Duplicate();
    body->Transform(CAltitudeGetter(objects).getMatrix(object));
    // Nothing cuts these bodies, so finished and uncut are the same solid.
    return {body, body};
}

Bodies makeBodiesOf(const IModelObject& object, const IObjectProvider& objects)
{
    if (const Row* row = findClassRow(c_rows, object))
        return row->make(object, objects);
    return isStyled(&object) ? makeStyledBodies(object, objects) : Bodies();
}

} // namespace

const aec::IShapeGeometry* GeometrySource::findShapeGeometry(std::uint32_t id) const
{
    // Enters null first and fills it only for an object that exists and is not degenerate. A null
    // result is kept too, so a second request does not try again.
    const auto [place, isNew] = m_geometry.try_emplace(id);
    const IModelObject* object = isNew ? m_objects.get(id) : nullptr;
    if (object && !object->isDegenerate())
        place->second = makeGeometry(makeBodiesOf(*object, m_objects));
    return place->second.get();
}

const aec::IShapeGeometry* GeometrySource::getShapeGeometry(std::uint32_t id, MbMatrix3D& matrix) const
{
    const IModelObject* object = m_objects.get(id);
    // Bodies of other classes already stand at their place in the model, so the matrix stays as
    // the caller passed it.
    if (!isStyled(object))
        return findShapeGeometry(id);
    const auto styles = dynamic_cast<const IStyledObject&>(*object).getStyles();
    // Keyed by the first style, of which there must be one: a hundred equal fixtures share one
    // solid and differ only in the matrix.
    const auto [place, isNew] = m_styleGeometry.try_emplace(*styles.begin());
    if (isNew) {
        const SPtr<const MbSolid> body = getStyledShapeGeometry(*object);
        place->second = makeGeometry({body, body});
    }
    // Computed at each call, since it belongs to the object and not to the style; without a body
    // it is left untouched.
    if (place->second)
        matrix = CAltitudeGetter(m_objects).getMatrix(*object);
    return place->second.get();
}

std::vector<std::shared_ptr<const aec::drawing::CReinforcementUnit>>
GeometrySource::getReinforcement(std::uint32_t id, MbMatrix3D& matrix) const
{
    const aec::IModelObject* element = m_objects.get(id);
    return element ? layBars(*element, getRelatedShapeIds(id), m_objects, matrix) : ReinforcementUnits();
}

const aec::IBeamSymbolicGeometry* GeometrySource::getBeamSymbolicGeometry(std::uint32_t id) const
{
    const auto* beam = shapeCast<drawing::CBeam>(m_objects.get(id));
    // Tested before the table is touched, so a missing or degenerate beam leaves no entry behind,
    // unlike in findShapeGeometry.
    if (!beam || beam->isDegenerate())
        return nullptr;
    const auto [place, isNew] = m_beamSymbols.try_emplace(id);
    if (isNew)
        place->second = makeBeamSymbol(*beam, m_objects);
    return place->second.get();
}

// Equal doors and equal windows share what stands in them.
struct GeometrySource::Placeholders
{
    template <class Descriptor>
    using Table = drawing::PlaceholderTable<Descriptor, std::unique_ptr<const PlaceholderGeometry>>;
    Table<drawing::CDoorPlaceholderDescriptor> doors;
    Table<drawing::CWindowPlaceholderDescriptor> windows;
};

GeometrySource::GeometrySource(const IObjectProvider& objects, const IAecStyleSource& styles)
    : m_objects(objects),
      m_styles(styles),
      m_placeholders(std::make_unique<Placeholders>()),
      m_segmentOffsets(std::make_unique<SegmentOffsets>(objects))
{}

// Defaulted here, where Placeholders is complete; the unique_ptr to it could not be destroyed
// otherwise.
GeometrySource::~GeometrySource() = default;

const ISegmentOffsetSource* GeometrySource::getSegmentOffsetSource() const
{
    return m_segmentOffsets.get();
}

std::unique_ptr<PlaceholderGeometry> GeometrySource::getPlaceholderGeometry(std::uint32_t id, MbMatrix3D& matrix) const
{
    const auto* hole = shapeCast<drawing::CHole>(m_objects.get(id));
    if (!hole || !hole->hasPlaceholder() || hole->isDegenerate())
        return nullptr;
    const auto find = [&](const auto& shape, const auto& style, auto& table) {
        // The descriptor is the key: doors that yield equal descriptors find the same entry, and
        // only the first of them has its placeholder made.
        const auto descriptor = createDescriptor(shape, style, m_objects, m_styles);
        const auto* known = table.find(descriptor);
        if (!known)
            known = &table.add(descriptor, makePlaceholder(shape, style, m_objects, m_styles));
        matrix = getPlaceholderPlacement(shape, style, m_objects).GetMatrixFrom();
        // The placement comes first, then the lift to the altitude of this very door or window;
        // both are its own even when the geometry is shared.
        matrix.Move({0, 0, CAltitudeGetter(m_objects).getAltitude(shape)});
        // A copy for the caller to own; the original stays in the table for the next equal one.
        return std::make_unique<PlaceholderGeometry>(**known);
    };
    if (const auto* door = shapeCast<drawing::CDoor>(hole))
        return find(*door, m_styles.getDoorStyle(door->getStyleId()), m_placeholders->doors);
    // A hole that is not a door is taken for a window without a test, so a third kind of hole
    // would need a branch before this line.
    const auto& window = *shapeCast<drawing::CWindow>(hole);
    return find(window, m_styles.getWindowStyle(window.getStyleId()), m_placeholders->windows);
}

CItemIdSet GeometrySource::getRelatedShapeIds(std::uint32_t id) const
{
    const IModelObject* object = m_objects.get(id);
    // For doors and windows, the shapes recorded in their base data.
    if (const auto* hole = shapeCast<drawing::CHole>(object))
        return hole->getBaseData().getAllShapeIds();
    // An opening owns the ids of what it cuts, so no geometry is needed for the answer.
    if (shapeCast<COpening>(object))
        return object->getOwnedIds();
    // For the rest these are the roofs that cut the body. They are known only once the bodies are
    // made, so this may build the geometry. The cast holds because makeGeometry creates no other
    // class.
    const IShapeGeometry* geometry = findShapeGeometry(id);
    return geometry ? static_cast<const Geometry*>(geometry)->getCuttingRoofs() : CItemIdSet();
}

SPtr<MbSolid> GeometrySource::cutByRoofs(const MbSolid& solid, const CItemIdSet& roofs) const
{
    // Takes away from the solid the space above the given roofs, so what lies below them remains.
    return UnionResult(solid, makeSpacesAbove(roofs, m_objects, solid), bo_Difference);
}

} // namespace refhost
