/*
 * Finds the material id of an object by trying kinds in turn. Windows, doors and shapes on routes
 * are read from their own style source, the other kinds from the source given to the constructor.
 * A style class without a material id ends in a failure.
 */
#include "model/mep/StyledObjectMaterialGetter.h"

#include "model/mep/RouteBasedShape.h"
#include "model/mep/StyleReader.h"
#include "model/mep/StyledShapeTraits.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/Window.h"
#include "model/openings/WindowStyleDesc.h"

namespace aec {

namespace {

// Windows and doors stand here for isSupported; getMaterialId has answered for them before it
// looks at this list.
constexpr TypeCode c_supportedTypes[] = {
    ShapeTypes::Window.code,          ShapeTypes::Door.code,          ShapeTypes::PipeAccessory.code,
    ShapeTypes::AirAccessory.code,    ShapeTypes::PipeComponent.code, ShapeTypes::AirComponent.code,
    ShapeTypes::PlumbingFixture.code, ShapeTypes::MepEquipment2.code, ShapeTypes::AirEquipment.code,
    ShapeTypes::MepPipe.code,         ShapeTypes::AirDuct.code};

} // namespace

std::uint32_t CStyledObjectMaterialGetter::getMaterialId(const IModelObject* object) const
{
    if (const auto* window = shapeCast<drawing::CWindow>(object))
        return window->getStyleSource()->getWindowStyle(window->getStyleId()).materialId;
    if (const auto* door = shapeCast<drawing::CDoor>(object))
        return door->getStyleSource()->getDoorStyle(door->getStyleId()).materialId;
    // This comes before the check of the list, so a shape on a route is not held to it.
    if (shapeCast<CRouteBasedShape>(object))
        return getStyledShapeMaterialId(*object);
    // Null falls through the casts above and is stopped here, before the object is dereferenced.
    if (!object || !isSupported(*object))
        AEC_FAIL("Unsupported shape");
    const auto [type, id] = getOnlyStyle(*object);
    return readMepStyle(m_styles, type, id, [](const auto& style) -> std::uint32_t {
        if constexpr (requires { style.getMaterialId(); })
            return style.getMaterialId();
        else
            AEC_FAIL("Unsupported shape");
    });
}

bool CStyledObjectMaterialGetter::isSupported(const IModelObject& object)
{
    return std::ranges::find(c_supportedTypes, object.getTypeCode()) != std::end(c_supportedTypes);
}

} // namespace aec
