/*
 * Ties a shape to its level, which is held twice: as m_levelId and, where the shape type names a
 * code for it, as an attribute. setLevelId writes both, and setAttributes and remapIds go through
 * it to keep them in step. The elevation offset has no member of its own and lives in the
 * attribute alone.
 */
#include "model/core/LevelBasedShape.h"

#include "aecmath/Precise.h"
#include "values/Value.h"

namespace aec {

void CLevelBasedShape::setLevelId(std::uint32_t id)
{
    // Set before the attribute, so that code called by the notification already reads the new
    // level.
    m_levelId = id;
    if (const eAttribute attribute = getShapeType().attributes.level; attribute != eAttribute::None)
        setAttributeAndNotify(attribute, id);
}

double CLevelBasedShape::getElevationOffset() const
{
    const eAttribute attribute = getShapeType().attributes.elevation;
    return attribute == eAttribute::None ? 0 : getAttribute(attribute).asDouble();
}

void CLevelBasedShape::setElevationOffset(double offset)
{
    // Without an elevation attribute the offset is dropped and getElevationOffset goes on giving
    // 0.
    if (const eAttribute attribute = getShapeType().attributes.elevation; attribute != eAttribute::None)
        setAttributeAndNotify(attribute, offset);
}

void CLevelBasedShape::setAttributes(const AttributeMap& attributes)
{
    // The base class can't reach m_levelId, so the level goes through setLevelId before the whole
    // map is passed on.
    if (const auto level = attributes.find(getShapeType().attributes.level); level != attributes.end())
        setLevelId(level->second.asUInt());
    CPlacementBasedShape::setAttributes(attributes);
}

bool CLevelBasedShape::isEqualData(const IModelObject& other) const
{
    const auto* shape = shapeCast<CLevelBasedShape>(&other);
    return shape && aecmath::MetricPrecise::equal(getElevationOffset(), shape->getElevationOffset()) &&
           CPlacementBasedShape::isEqualData(other);
}

bool CLevelBasedShape::isEqualIds(const IModelObject& other) const
{
    const auto* shape = shapeCast<CLevelBasedShape>(&other);
    return shape && m_levelId == shape->m_levelId && CPlacementBasedShape::isEqualIds(other);
}

void CLevelBasedShape::remapIds(const IdMap& ids)
{
    CPlacementBasedShape::remapIds(ids);
    const std::uint32_t level = ids(m_levelId);
    if (level != m_levelId && level != ReservedItemId::ItemNoName) // or else it stays on the one that it has
        setLevelId(level);
}

void CLevelBasedShape::copyDataTo(CLevelBasedShape& target) const
{
    CPlacementBasedShape::copyDataTo(target);
    // Written directly and not by setLevelId, so this step sends no notification.
    target.m_levelId = m_levelId;
}

} // namespace aec
