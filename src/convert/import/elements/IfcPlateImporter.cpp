/*
 * Turns each plate of the file into a plate of the model if its body allows it, and into a mesh
 * shape if not. One section importer serves the whole run: it reads the outline and later
 * describes the new plate from it.
 */
#include "convert/import/elements/MeshShapeImport.h"
#include "convert/import/elements/SectionImporter.h"
#include "ifc2x3/IfcPlate.h"
#include "model/elements/Plate.h"

namespace aec {

namespace {

using drawing::CPlate;

// Null for a plate that isn't one outline, extruded at a right angle.
std::unique_ptr<CPlate> makePlate(ElementImport& run, CSectionImporter& sections,
                                  const std::shared_ptr<IfcPlate>& source)
{
    const auto section = sections.readSection(*source);
    if (!section || !section->solid.getExtrudedAreaSolid())
        return nullptr;
    const MbVector3D way = section->getWay(run.context.getMeasureFactors());
    MbPlacement3D frame = section->frame;
    // The thickness is measured along the normal, so a slanted or zero extrusion can't be
    // expressed by it.
    if (!way.Colinear(frame.GetAxisZ()) || way.IsZero())
        return nullptr;
    // With the normal (0, 0, 1) and a way of (0, 0, -20), the frame moves down by 20 and the
    // thickness of 20 fills the same space upwards.
    if (way * frame.GetAxisZ() < 0)
        frame.Move(way); // plates grow along the normal of their outline

    auto plate = run.createObject<CPlate>();
    sections.describe(*plate, source, *section);
    plate->setThickness(way.Length());
    plate->setPlacement(frame);
    plate->setBaselinePlacement(1);
    plate->setOffsetX(0);
    plate->setOffsetY(0);
    return plate;
}

} // namespace

void importPlates(ElementImport& run)
{
    CSectionImporter sections(run, eStyleType::ePlateStyle);
    run.forEach<IfcPlate>([&](const std::shared_ptr<IfcPlate>& source) {
        if (auto plate = run.tryToMake(*source, [&] { return makePlate(run, sections, source); }))
            run.addObject(*source, std::move(plate));
        else
            ifc::importAsMeshShape(run, source);
    });
}

} // namespace aec
