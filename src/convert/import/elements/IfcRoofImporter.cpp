#include "aecmath/Solids.h"
#include "convert/import/ElementImport.h"
#include "convert/import/elements/MeshShapeImport.h"
#include "ifc2x3/IfcRoof.h"
#include "ifc2x3/IfcSlab.h"
#include "kernel/Model.h"

namespace aec {

namespace {

using drawing::MeshValue;
using Values = drawing::CIfcMeshShape::Values;

// Of all faces that look up. None when no solid has one.
std::optional<double> measureArea(const MbModel& body)
{
    std::optional<double> area;
    for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(body))
        if (const auto part = CMeasurement::calculateFaceUpPlanarFacesArea(*solid))
            area = area.value_or(0) + *part;
    return area;
}

} // namespace

// Roofs keep the body that the file gives them: it doesn't tell the slopes that made it.
void importRoofs(ElementImport& run)
{
    run.forEach<IfcRoof>([&](const std::shared_ptr<IfcRoof>& roof) {
        ifc::MeshShapeRules rules;
        rules.readValues = [&](const MbModel& body) {
            Values values{{int(MeshValue::Volume), aecmath::calculateVolume(body)}};
            const ifc::CIfcQuantitiesReader quantities(*roof, run.context.getMeasureFactors());
            const auto area = quantities.getArea(L"TotalSurfaceArea");
            if (const auto known = area ? area : measureArea(body))
                values.emplace(int(MeshValue::Area), *known);
            return values;
        };
        ifc::importAsMeshShape(run, roof, rules);
    });
}

} // namespace aec
