#include "refhost/GeometrySource.h"

#include "kernel/Region.h"
#include "kernel/Solid.h"
#include "kernel/Sweep.h"
#include "model/activities/AltitudeGetter.h"
#include "model/activities/ClassRows.h"
#include "model/elements/Wall.h"
#include "model/storage/IObjectProvider.h"

namespace refhost {

namespace {

using aec::IModelObject;

// Bodies on their level, without cuts.

SPtr<MbSolid> makeBody(const aec::drawing::CWall& wall)
{
    const MbRect1D heights = wall.getVerticalExtent();
    const MbPlacement3D bottom(MbCartPoint3D(0, 0, heights.min));
    return ExtrusionSolid({bottom, *wall.getSides().getRegion()}, MbVector3D::zAxis, {heights.GetScale()});
}

struct Row
{
    aec::TypeCode type;
    SPtr<MbSolid> (*makeBody)(const IModelObject&);
};

template <class Shape>
constexpr Row row{Shape::c_typeCode,
                  [](const IModelObject& object) { return makeBody(static_cast<const Shape&>(object)); }};

constexpr Row c_rows[] = {
    row<aec::drawing::CWall>,
};

class Geometry final : public aec::IShapeGeometry
{
public:
    explicit Geometry(const SPtr<const MbSolid>& solid) : m_solid(solid) {}

    // No class of the project cuts others yet, so the finished body is the uncut one.
    SPtr<const MbSolid> getPrimarySolid() const override { return m_solid; }
    SPtr<const MbSolid> getSolid() const override { return m_solid; }
    SPtr<const MbItem> getItem() const override { return m_solid; }
    const GeometryInstance* getPart(const GeometryPartId&) const override { return nullptr; }

private:
    SPtr<const MbSolid> m_solid;
};

std::unique_ptr<const aec::IShapeGeometry> makeGeometry(const IModelObject* object, const aec::IObjectProvider& objects)
{
    const Row* row = object && !object->isDegenerate() ? aec::findClassRow(c_rows, *object) : nullptr;
    const SPtr<MbSolid> solid = row ? row->makeBody(*object) : nullptr;
    if (!solid)
        return nullptr;
    MbMatrix3D toModel;
    toModel.Move({0, 0, aec::CAltitudeGetter(objects).getAltitude(*object)});
    solid->Transform(toModel);
    return std::make_unique<Geometry>(solid);
}

} // namespace

const aec::IShapeGeometry* GeometrySource::findShapeGeometry(std::uint32_t id) const
{
    const auto [place, isNew] = m_geometry.try_emplace(id);
    if (isNew)
        place->second = makeGeometry(m_objects.get(id), m_objects);
    return place->second.get();
}

SPtr<MbSolid> GeometrySource::cutByRoofs(const MbSolid& solid, const CItemIdSet&) const
{
    return solid.Duplicate();
}

} // namespace refhost
