#pragma once

#include "kernel/Matrix3D.h"
#include "model/core/NamedStyle.h"
#include "model/core/StyleTypes.h"
#include "model/core/UserAttributeContainer.h"
#include "model/elements/Sandwich.h"

#include <map>

namespace aec {

// What the solids and faces of a model are made of. Each of them points to a slot of the list, which holds the id of a
// sandwich. Solids are numbered in the order of the model; faces run on from solid to solid, and then over the grids of
// the meshes.
class CBuildingElementMaterialsTable
{
public:
    using Slots = std::map<std::uint64_t, std::uint64_t>; // by the number of the solid or face

    std::uint64_t addMaterial(std::uint32_t id); // into a slot of its own
    // In the first slot that holds the material.
    void setSolidMaterial(std::uint64_t solid, std::uint32_t id) { m_solidMaterials[solid] = findSlot(id); }
    void setFaceMaterial(std::uint64_t face, std::uint32_t id) { m_faceMaterials[face] = findSlot(id); }
    // Throw std::out_of_range for a solid or face without a material.
    std::uint32_t getSolidMaterial(std::uint64_t solid) const { return m_materials[m_solidMaterials.at(solid)]; }
    std::uint32_t getFaceMaterial(std::uint64_t face) const { return m_materials[m_faceMaterials.at(face)]; }

    bool hasMaterial(std::uint32_t id) const;
    void replaceMaterial(std::uint32_t oldId, std::uint32_t newId); // in every slot
    void setMaterialAt(std::uint64_t slot, std::uint32_t id) { m_materials.at(slot) = id; }
    void clear() { *this = {}; }

    const std::vector<std::uint32_t>& getMaterials() const { return m_materials; }
    const Slots& getSolidMaterials() const { return m_solidMaterials; }
    const Slots& getFaceMaterials() const { return m_faceMaterials; }
    void setSolidMaterials(const Slots& slots) { m_solidMaterials = slots; }
    void setFaceMaterials(const Slots& slots) { m_faceMaterials = slots; }

    friend bool operator==(const CBuildingElementMaterialsTable&, const CBuildingElementMaterialsTable&) = default;

private:
    std::uint64_t findSlot(std::uint32_t id);

    Slots m_solidMaterials;
    Slots m_faceMaterials;
    std::vector<std::uint32_t> m_materials;
};

// A piece of furniture or equipment from a catalogue: a model, how it is turned and scaled, and what it is made of. The
// host hands out copies.
class CBuildingElementStyle : public CNamedStyle
{
public:
    CBuildingElementStyle() : m_userAttributes(getStyleTypeGuid(eStyleType::eBuildingElementStyle)) {}

    const Guid& getModelId() const { return m_modelId; } // in the host's model storage
    void setModelId(const Guid& id) { m_modelId = id; }

    // 1 to 6: which side of the model is its front.
    std::uint32_t getOrientation() const { return m_orientation; }
    void setOrientation(std::uint32_t code) { m_orientation = code; }
    MbMatrix3D getOrientationMatrix() const;

    // Along the axes of the turned model. While the proportions are kept, all three are equal: setting one sets all,
    // and different ones are refused.
    const MbVector3D& getScale() const { return m_scale; }
    bool setScale(double x, double y, double z);
    void setUniformScale(double scale) { m_scale = {scale, scale, scale}; }
    void setScaleX(double scale) { setScaleOf(m_scale.x, scale); }
    void setScaleY(double scale) { setScaleOf(m_scale.y, scale); }
    void setScaleZ(double scale) { setScaleOf(m_scale.z, scale); }
    bool getKeepProportions() const { return m_keepProportions; }
    void setKeepProportions(bool keep); // different scales become 1

    const CBuildingElementMaterialsTable& getMaterialsTable() const { return *m_materialsTable; }
    void setMaterialsTable(const CBuildingElementMaterialsTable& table) { m_materialsTable.write() = table; }

    const CUserAttributeContainer& getUserAttributes() const { return m_userAttributes; }
    CUserAttributeContainer& getUserAttributes() { return m_userAttributes; }

    // Whatever the name and the user attributes are.
    bool isSameGeometry(const CBuildingElementStyle& other) const;
    // Whatever the ids and the model are.
    friend bool operator==(const CBuildingElementStyle& a, const CBuildingElementStyle& b);

private:
    void setScaleOf(double& axis, double scale);
    bool isSameView(const CBuildingElementStyle& other) const;

    Guid m_modelId = NoModelId;
    std::uint32_t m_orientation = 1;
    MbVector3D m_scale{1, 1, 1};
    bool m_keepProportions = true;
    CopyOnWrite<CBuildingElementMaterialsTable> m_materialsTable;
    CUserAttributeContainer m_userAttributes;
};

} // namespace aec
