#include "model/mep/StyledObjectMaterialGetter.h"

#include "model/mep/RouteBasedShape.h"
#include "model/mep/StyleReader.h"
#include "model/mep/StyledShapeTraits.h"
#include "model/openings/Door.h"
#include "model/openings/DoorStyleDesc.h"
#include "model/openings/Window.h"
#include "model/openings/WindowStyleDesc.h"

#include <span>

namespace aec {

namespace {

constexpr const ShapeType* c_components[] = {&ShapeTypes::PipeAccessory, &ShapeTypes::AirAccessory,
                                             &ShapeTypes::PipeComponent, &ShapeTypes::AirComponent};
constexpr const ShapeType* c_others[] = {&ShapeTypes::PlumbingFixture, &ShapeTypes::MepEquipment2,
                                         &ShapeTypes::AirEquipment, &ShapeTypes::MepPipe, &ShapeTypes::AirDuct};

bool isOneOf(const IModelObject& object, std::span<const ShapeType* const> types)
{
    return std::ranges::any_of(types, [&](const ShapeType* type) { return type->code == object.getTypeCode(); });
}

} // namespace

std::uint32_t CStyledObjectMaterialGetter::getMaterialId(const IModelObject* object) const
{
    if (const auto* window = shapeCast<drawing::CWindow>(object))
        return window->getStyleSource()->getWindowStyle(window->getStyleId()).materialId;
    if (const auto* door = shapeCast<drawing::CDoor>(object))
        return door->getStyleSource()->getDoorStyle(door->getStyleId()).materialId;
    if (shapeCast<CRouteBasedShape>(object))
        return getStyledShapeMaterialId(*object);
    if (!object || !isOneOf(*object, c_others))
        AEC_FAIL("Unsupported shape");
    const auto [type, id] = *dynamic_cast<const IStyledObject&>(*object).getStyles().begin();
    return readMepStyle(m_styles, type, id, [](const auto& style) -> std::uint32_t {
        if constexpr (requires { style.getMaterialId(); })
            return style.getMaterialId();
        else
            AEC_FAIL("Unsupported shape");
    });
}

bool CStyledObjectMaterialGetter::isSupported(const IModelObject& object)
{
    return shapeCast<drawing::CWindow>(&object) || shapeCast<drawing::CDoor>(&object) ||
           isOneOf(object, c_components) || isOneOf(object, c_others);
}

} // namespace aec
