#include "refhost/GeometrySource.h"

#include "base/Exceptions.h"
#include "kernel/Boolean.h"
#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "model/activities/AltitudeGetter.h"
#include "model/activities/ClassRows.h"
#include "model/elements/Wall.h"
#include "model/openings/HoleInfo.h"
#include "model/openings/Window.h"
#include "model/storage/IObjectProvider.h"

#include <glog/logging.h>

namespace refhost {

namespace {

using namespace aec;

// In model coordinates. The finished body is what the openings of a wall leave of it.
struct Bodies
{
    SPtr<const MbSolid> uncut;
    SPtr<const MbSolid> finished;
};

// What an opening takes out of its walls, and as much more as the offset in mm on both sides.
SPtr<MbSolid> makeHoleBody(const drawing::CHole& hole, const IObjectProvider& objects, double offset)
{
    try {
        return drawing::makeHoleSolid(drawing::createHullInfo(hole, objects, offset),
                                      CAltitudeGetter(objects).getAltitude(hole));
    } catch (const AecException& error) {
        LOG(WARNING) << "The opening " << hole.getId().getItemId() << " has no body: " << error.what();
        return nullptr;
    }
}

Bodies makeBodies(const drawing::CHole& hole, const IObjectProvider& objects)
{
    const SPtr<MbSolid> body = makeHoleBody(hole, objects, 0);
    return {body, body};
}

Bodies makeBodies(const drawing::CWall& wall, const IObjectProvider& objects)
{
    const MbRect1D heights = getAbsoluteVerticalExtent(wall, objects);
    const MbPlacement3D bottom(MbCartPoint3D(0, 0, heights.min));
    const SPtr<MbSolid> body =
        ExtrusionSolid({bottom, *wall.getSides().getRegion()}, MbVector3D::zAxis, {heights.GetScale()});
    std::vector<SPtr<MbSolid>> holes; // null for those without a body
    for (const std::uint32_t id : wall.getOwnedIds())
        if (const auto* hole = shapeCast<drawing::CHole>(objects.get(id)); hole && !hole->isDegenerate())
            holes.push_back(makeHoleBody(*hole, objects, 5));
    return {body, body && !holes.empty() ? UnionResult(*body, holes, bo_Difference) : body};
}

struct Row
{
    TypeCode type;
    Bodies (*makeBodies)(const IModelObject&, const IObjectProvider&);
};

template <class Shape>
constexpr Row row{Shape::c_typeCode, [](const IModelObject& object, const IObjectProvider& objects) {
                      return makeBodies(static_cast<const Shape&>(object), objects);
                  }};

constexpr Row c_rows[] = {
    row<drawing::CWall>,
    row<drawing::CWindow>,
};

class Geometry final : public IShapeGeometry
{
public:
    explicit Geometry(Bodies bodies) : m_bodies(std::move(bodies)) {}

    SPtr<const MbSolid> getPrimarySolid() const override { return m_bodies.finished; }
    SPtr<const MbSolid> getSolid() const override { return m_bodies.uncut; }
    SPtr<const MbItem> getItem() const override { return m_bodies.finished; }
    const GeometryInstance* getPart(const GeometryPartId&) const override { return nullptr; }

private:
    Bodies m_bodies;
};

std::unique_ptr<const IShapeGeometry> makeGeometry(const IModelObject* object, const IObjectProvider& objects)
{
    const Row* row = object && !object->isDegenerate() ? findClassRow(c_rows, *object) : nullptr;
    Bodies bodies = row ? row->makeBodies(*object, objects) : Bodies();
    return bodies.uncut ? std::make_unique<Geometry>(std::move(bodies)) : nullptr;
}

} // namespace

const aec::IShapeGeometry* GeometrySource::findShapeGeometry(std::uint32_t id) const
{
    const auto [place, isNew] = m_geometry.try_emplace(id);
    if (isNew)
        place->second = makeGeometry(m_objects.get(id), m_objects);
    return place->second.get();
}

CItemIdSet GeometrySource::getRelatedShapeIds(std::uint32_t id) const
{
    const auto* hole = aec::shapeCast<aec::drawing::CHole>(m_objects.get(id));
    return hole ? hole->getBaseData().getAllShapeIds() : CItemIdSet();
}

SPtr<MbSolid> GeometrySource::cutByRoofs(const MbSolid& solid, const CItemIdSet&) const
{
    return solid.Duplicate();
}

} // namespace refhost
