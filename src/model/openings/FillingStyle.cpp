/*
 * Compares filling styles and fits a style's stored model to a particular hole. The model is
 * fetched by its id, stretched to the size of the hole and, if the material is no longer the one
 * the model was made with, painted in the placeholder color of the new one. The leaf color depends
 * on the same material test.
 */
#include "model/openings/FillingStyle.h"

#include "aecmath/Precise.h"
#include "hostapi/IAecStyleSource.h"
#include "hostapi/IGeometryModelStorage.h"
#include "kernel/Model.h"
#include "model/openings/Hole.h"

namespace aec {

void CFillingStyle::setParametric(bool isParametric)
{
    m_isParametric = isParametric;
    // A parametric style keeps no model id. Switching back to false doesn't restore it.
    if (isParametric)
        m_modelId = NoModelId;
}

bool CFillingStyle::isSame(const CFillingStyle& other) const
{
    return name == other.name && materialId == other.materialId && glassColor == other.glassColor &&
           leafColor == other.leafColor && userAttributes == other.userAttributes &&
           m_isParametric == other.m_isParametric && m_modelId == other.m_modelId &&
           modelMaterial == other.modelMaterial && aecmath::isEqual(modelPlacement, other.modelPlacement, 1e-6) &&
           aecmath::isEqual(modelWidth, other.modelWidth, aecmath::meetingTolerance) &&
           aecmath::isEqual(modelHeight, other.modelHeight, aecmath::meetingTolerance);
}

Stretch getStretch(const CFillingStyle& style, const drawing::CHole& hole)
{
    const auto compare = [](double now, const std::optional<double>& before) {
        // An unknown size, or one within the tolerance, gives exactly 1, which stretchModel needs
        // to recognise an unstretched model. A width of 1000 against 800 gives 1.25.
        return !before || aecmath::isEqual(now, *before, aecmath::meetingTolerance) ? 1 : now / *before;
    };
    return {compare(hole.getFormWidth(), style.modelWidth), compare(hole.getFormHeight(), style.modelHeight)};
}

namespace {

SPtr<const MbModel> stretchModel(const SPtr<const MbModel>& model, const MbPlacement3D& placement,
                                 const Stretch& stretch)
{
    if (!model || stretch == Stretch(1, 1))
        return model;
    MbMatrix3D matrix = placement.GetMatrixFrom();
    // Width scales X and height scales Z, while the factor 1 leaves the depth along Y alone.
    matrix.Scale(stretch.first, 1, stretch.second);
    // The stored model is shared and const, so the transformation is applied to a duplicate.
    const SPtr<MbModel> copy = model->Duplicate();
    copy->Transform(matrix * placement.GetMatrixInto());
    return copy;
}

} // namespace

SPtr<const MbModel> findModel(const CFillingStyle& style, const drawing::CHole& hole, const IAecStyleSource& styles)
{
    const SPtr<const MbModel> model = stretchModel(styles.getModelStorage().getModel(style.getModelId()),
                                                   style.modelPlacement, getStretch(style, hole));
    if (!model || !style.modelMaterial || style.modelMaterial->isStill(style.materialId, styles))
        return model;
    const std::uint32_t color = getPlaceholderColor(style.materialId, styles, 0xFFFFFFFF);
    // The color is split from the third byte down: 0x336699 becomes 0x33, 0x66 and 0x99, and the
    // top byte is ignored.
    return paint(*model, MbColor(std::uint8_t(color >> 16), std::uint8_t(color >> 8), std::uint8_t(color)));
}

std::optional<MbColor> findLeafColor(const CFillingStyle& style, const IAecStyleSource& styles)
{
    // Once the material has changed, the stored leaf color no longer applies, just as findModel
    // then repaints the model.
    const bool isStill = !style.modelMaterial || style.modelMaterial->isStill(style.materialId, styles);
    return isStill ? style.leafColor : std::nullopt;
}

} // namespace aec
