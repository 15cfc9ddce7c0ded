/*
 * Makes columns of upright extrusions and keeps the others as meshes. The origin of the section's
 * placement becomes the foot, and the offsets, height and angle are worked out from it and from
 * the frame of the section.
 */
#include "aecmath/Precise.h"
#include "convert/import/elements/SectionImporter.h"
#include "ifc2x3/IfcColumn.h"
#include "model/elements/Column.h"

#include <numbers>

namespace aec {

namespace {

using drawing::CColumn;
using drawing::MeshValue;

// Null for a column that isn't one section, extruded upwards and seen from above.
std::unique_ptr<CColumn> makeColumn(ElementImport& run, CSectionImporter& sections,
                                    const std::shared_ptr<IfcColumn>& source)
{
    const auto section = sections.readSection(*source);
    if (!section || !section->solid.getExtrudedAreaSolid())
        return nullptr;
    const MbVector3D way = section->getWay(run.context.getMeasureFactors()), up = MbVector3D::zAxis;
    const MbPlacement3D& frame = section->frame;
    // Colinear lets both directions pass, so the signs are tested as well: a way of (0, 0, -3000)
    // is parallel to z but leads down.
    if (!way.Colinear(up) || way.z <= 0 || !frame.GetAxisZ().Colinear(up) || frame.GetAxisZ().z < 0)
        return nullptr;

    const MbCartPoint3D& foot = section->placement.GetOrigin();
    const MbCartPoint3D footInSection = frame.GetPointInto(foot);
    const double angle = std::atan2(frame.GetAxisX().y, frame.GetAxisX().x) * 180 / std::numbers::pi;
    auto column = run.createObject<CColumn>();
    sections.describe(*column, source, *section);
    // The placement has no turn of its own; that goes into the angle attribute, 90 for a section
    // whose x axis is (0, 1).
    column->setPlacement(MbPlacement3D(foot));
    column->setInsertPointPlacement(1);
    // A foot at (200, 0) within the section needs an offset of -200.
    column->setOffsetX(-footInSection.x);
    column->setOffsetY(-footInSection.y);
    column->setAttributes(
        {{eAttribute::ColumnHeight, way.z}, {eAttribute::ColumnAngle, aecmath::gradNormalize(angle)}});
    return column;
}

} // namespace

void importColumns(ElementImport& run)
{
    CSectionImporter sections(run, eStyleType::eColumnStyle);
    run.forEach<IfcColumn>([&](const std::shared_ptr<IfcColumn>& source) {
        if (auto column = run.tryToMake(*source, [&] { return makeColumn(run, sections, source); }))
            run.addObject(*source, std::move(column));
        else
            sections.keepAsMesh(source, {MeshValue::Height, MeshValue::Width, MeshValue::Length});
    });
}

} // namespace aec
