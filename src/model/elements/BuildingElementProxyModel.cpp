/*
 * Turns a building element style into a model with a matrix and sizes, and works out its volume
 * and mass. The constructor reads the style and the model once; the volume and mass are calculated
 * at each call from the stored model and matrix, and the mass also asks the source for the current
 * materials.
 */
#include "model/elements/BuildingElementProxyModel.h"

#include "aecmath/Solids.h"
#include "hostapi/GeometryModelRef.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IGeometryModelStorage.h"
#include "kernel/Model.h"
#include "model/elements/BuildingElementStyle.h"

namespace aec {

CBuildingElementProxyModel::CBuildingElementProxyModel(const IAecStyleSource* styles, std::uint32_t styleId)
    : m_styles(styles), m_styleId(styleId)
{
    if (!m_styles)
        return;
    const CBuildingElementStyle style = m_styles->getBuildingElementStyle(m_styleId);
    m_model = m_styles->getModelStorage().getModel(style.getModelId());
    const MbVector3D& scale = style.getScale();
    m_matrix = style.getOrientationMatrix();
    m_matrix.Scale(scale.x, scale.y, scale.z);
    if (m_model)
        m_gabarit = m_model->GetGabarit();
    // Without a box there is nothing to stand on the ground: the matrix stays turned and scaled
    // but unmoved, and m_sizes keeps its initial value.
    if (m_gabarit.IsEmpty())
        return;
    // A copy, so that m_gabarit stays in the coordinates of the model.
    MbCube box = m_gabarit;
    box.Transform(m_matrix);
    // Comes after turning and scaling, as the box is measured with both: a lowest point at -50
    // lifts the model by 50.
    m_matrix.Move({0, 0, -box.pmin.z});
    m_sizes = {box.GetLengthX(), box.GetLengthY(), box.GetLengthZ()};
}

CBuildingElementProxyModel::~CBuildingElementProxyModel() = default;

std::optional<double> CBuildingElementProxyModel::getVolume() const
{
    if (computeModelKind(m_model.get()) != eModelKind::Solids)
        return std::nullopt;
    // The determinant is the factor by which the matrix changes volumes: scales of 2, 2 and 2 give
    // 8. A mirroring matrix has a negative one, hence the absolute value.
    return aecmath::calculateVolume(*m_model) * std::abs(m_matrix.Determinant());
}

std::optional<double> CBuildingElementProxyModel::getMass() const
{
    if (computeModelKind(m_model.get()) != eModelKind::Solids)
        return std::nullopt;
    const CBuildingElementStyle style = m_styles->getBuildingElementStyle(m_styleId);
    const CBuildingElementMaterialsTable& table = style.getMaterialsTable();
    std::vector<double> densities; // kg/mm3
    for (std::size_t solid = 0; solid < aecmath::getModelSolids(*m_model).size(); ++solid) {
        // The test for a slot must come first, because getSolidMaterial throws without one.
        if (!table.getSolidMaterials().contains(solid) || table.getSolidMaterial(solid) == c_emptyStyleId)
            return std::nullopt;
        const Sandwich sandwich = m_styles->getSandwich(table.getSolidMaterial(solid));
        if (sandwich._layers.empty())
            return std::nullopt;
        const Material material = m_styles->getMaterial(sandwich._layers.front().materialId);
        if (material.id != sandwich._layers.front().materialId)
            return std::nullopt; // the project doesn't have it any more
        // From kg/m3, as 1 m3 is 1e9 mm3: 2500 becomes 2.5e-6. The list gets one density per
        // solid, in the order of the model.
        densities.push_back(material.massDensity * 1e-9);
    }
    return aecmath::calculateMass(*m_model, densities) * std::abs(m_matrix.Determinant());
}

} // namespace aec
