/*
 * Holds the rules of a catalogue style: which slot a material goes to, how an orientation code
 * turns the model, and when scales must agree. Solids and faces refer to materials by slot number,
 * so slots are appended or overwritten in place and don't move. Scales are compared with a
 * tolerance throughout.
 */
#include "model/elements/BuildingElementStyle.h"

#include "aecmath/Precise.h"
#include "kernel/Placement3D.h"

#include <algorithm>

namespace aec {

using aecmath::ParametricPrecise;

std::uint64_t CBuildingElementMaterialsTable::addMaterial(std::uint32_t id)
{
    m_materials.push_back(id);
    return m_materials.size() - 1;
}

std::uint64_t CBuildingElementMaterialsTable::findSlot(std::uint32_t id)
{
    const auto slot = std::find(m_materials.begin(), m_materials.end(), id);
    // A slot that already holds the id is shared; the list grows when there is none.
    return slot == m_materials.end() ? addMaterial(id) : std::uint64_t(slot - m_materials.begin());
}

bool CBuildingElementMaterialsTable::hasMaterial(std::uint32_t id) const
{
    return std::find(m_materials.begin(), m_materials.end(), id) != m_materials.end();
}

void CBuildingElementMaterialsTable::replaceMaterial(std::uint32_t oldId, std::uint32_t newId)
{
    // Slots that become equal aren't merged: replacing 5 by 7 in the list 5, 7 leaves 7, 7, and
    // the slot numbers kept for solids and faces stay valid.
    std::replace(m_materials.begin(), m_materials.end(), oldId, newId);
}

MbMatrix3D CBuildingElementStyle::getOrientationMatrix() const
{
    // The directions in the model that become the x and y axes of the turned one. Code 4 has x and
    // z: the point (1, 2, 3) gets x = 1 and y = 3.
    static constexpr MbVector3D axes[][2] = {
        {{1, 0, 0}, {0, 1, 0}}, {{1, 0, 0}, {0, -1, 0}}, {{-1, 0, 0}, {0, 0, 1}},
        {{1, 0, 0}, {0, 0, 1}}, {{0, 1, 0}, {0, 0, 1}},  {{0, -1, 0}, {0, 0, 1}},
    };
    // setOrientation takes any number, so the range is checked here, before 1 is subtracted: 0
    // would wrap round. Other codes give a default matrix.
    if (m_orientation < 1 || m_orientation > std::size(axes))
        return {};
    const auto& [x, y] = axes[m_orientation - 1];
    return MbPlacement3D(x, y, MbCartPoint3D()).GetMatrixInto();
}

bool CBuildingElementStyle::setScale(double x, double y, double z)
{
    // A refusal leaves the old scale as it was: with kept proportions, 1, 1, 2 changes nothing.
    if (m_keepProportions && !(ParametricPrecise::equal(x, y) && ParametricPrecise::equal(x, z)))
        return false;
    m_scale = {x, y, z};
    return true;
}

void CBuildingElementStyle::setScaleOf(double& axis, double scale)
{
    if (m_keepProportions)
        setUniformScale(scale);
    else
        axis = scale;
}

void CBuildingElementStyle::setKeepProportions(bool keep)
{
    m_keepProportions = keep;
    // Tested whatever the flag becomes. Locking a style scaled by 1, 2, 1 resets it to 1, 1, 1,
    // while equal scales such as 2, 2, 2 survive.
    if (!ParametricPrecise::equal(m_scale.x, m_scale.y) || !ParametricPrecise::equal(m_scale.x, m_scale.z))
        setUniformScale(1);
}

bool CBuildingElementStyle::isSameView(const CBuildingElementStyle& other) const
{
    // Tables are compared by content, slot numbers included: the same materials listed in another
    // order make a difference.
    return m_orientation == other.m_orientation && ParametricPrecise::equal(m_scale.x, other.m_scale.x) &&
           ParametricPrecise::equal(m_scale.y, other.m_scale.y) &&
           ParametricPrecise::equal(m_scale.z, other.m_scale.z) && m_keepProportions == other.m_keepProportions &&
           *m_materialsTable == *other.m_materialsTable;
}

bool CBuildingElementStyle::isSameGeometry(const CBuildingElementStyle& other) const
{
    return m_modelId == other.m_modelId && isSameView(other);
}

bool operator==(const CBuildingElementStyle& a, const CBuildingElementStyle& b)
{
    return a.getName() == b.getName() && a.m_userAttributes == b.m_userAttributes && a.isSameView(b);
}

} // namespace aec
