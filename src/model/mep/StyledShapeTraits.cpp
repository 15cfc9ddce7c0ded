/*
 * Answers questions about an object by way of its MEP style. Most answers come from a generic
 * lambda that is compiled for each style class and fails at run time where the class lacks the
 * method asked for. The solid needs just the type and id of the style, and the stored body is
 * found without an object.
 */
#include "model/mep/StyledShapeTraits.h"

#include "hostapi/IGeometryModelStorage.h"
#include "kernel/Model.h"
#include "kernel/Solid.h"
#include "model/elements/BodyMaterial.h"
#include "model/mep/StyleReader.h"

namespace aec {

std::uint32_t getStyledShapeMaterialId(const IModelObject& object)
{
    return readMepStyle(object, [](const auto& style) -> std::uint32_t {
        if constexpr (requires { style.getMaterialId(); })
            return style.getMaterialId();
        else
            AEC_FAIL("Unexpected shapeType");
    });
}

SPtr<const MbSolid> getStyledShapeGeometry(const IModelObject& object)
{
    const auto [type, id] = getOnlyStyle(object);
    return object.getStyleSource()->getStyleGeometrySource().getStyleSolid(type, id);
}

bool isStyledShapeRotatable(const IModelObject& object)
{
    return readMepStyle(object, [](const auto& style) -> bool {
        if constexpr (requires { style.isRotatable(); })
            return style.isRotatable();
        else
            AEC_FAIL("Unexpected shapeType");
    });
}

MbPlacement3D getStyledShapeRotationPlacement(const IModelObject& object)
{
    return readMepStyle(object, [](const auto& style) -> MbPlacement3D {
        if constexpr (requires { style.getRotationPlacement(); })
            return style.getRotationPlacement();
        else
            AEC_FAIL("Unexpected shapeType");
    });
}

SPtr<const MbModel> findStoredBody(const IAecStyleSource& styles, eStyleType type, std::uint32_t id)
{
    return readMepStyle(styles, type, id, [&](const auto& style) -> SPtr<const MbModel> {
        // Style classes that know no file material give null here instead of failing, unlike the
        // readers above.
        if constexpr (requires { style.getFileMaterial(); }) {
            const SPtr<const MbModel> body = styles.getModelStorage().getModel(style.getGeometryId());
            const auto& material = style.getFileMaterial();
            // The order matters: a missing body is returned as null and a missing material leaves
            // the body as stored, so both can be dereferenced later. Only when the file's material
            // no longer matches the style's is the body painted anew.
            if (!body || !material ||
                BodyMaterial{material->first, material->second}.isStill(style.getMaterialId(), styles))
                return body;
            return paint(*body, std::nullopt);
        } else {
            return nullptr;
        }
    });
}

} // namespace aec
