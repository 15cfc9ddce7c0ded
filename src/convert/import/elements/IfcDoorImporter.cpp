/*
 * Gives the doors laid with the walls their style and their offset from the right face. A style
 * with parameters is tried first and kept if it shows what the file does; otherwise the style is
 * read again without them and takes the body of the product. Both ways measure from a door whose
 * offset is zero, so that is set before the construction is built. The styles are gathered in one
 * registry and committed at the end.
 */
#include "convert/import/ImportedStyleRegistry.h"
#include "convert/import/elements/FillingImport.h"
#include "convert/import/materials/IfcDoorStyleImporter.h"
#include "ifc2x3/IfcDoor.h"
#include "model/openings/Door.h"
#include "model/openings/DoorPlaceholderConstruction.h"

namespace aec {

namespace {

using drawing::CDoor;
using drawing::CDoorPlaceholderConstruction;

// How far the body stands behind the right face of its wall, by the parameters of the style. The door has no offset
// yet.
double measureOffset(const ElementImport& run, const std::shared_ptr<IfcDoor>& source, const CDoor& door,
                     const ImportedDoorStyle& imported, const CDoorPlaceholderConstruction& construction)
{
    const CDoorStyleDesc& style = imported.style;
    const auto kind = style.getCommonLeafKind();
    const MbMatrix intoDoor =
        CDoorPlaceholderConstruction::makeCurveEndPlacement(*construction.getSideContour(kind), kind).GetMatrixInto();
    const MbCartPoint3D origin = getFillingPlacement(run, *source, door).GetOrigin();
    const double y = (MbCartPoint(origin.x, origin.y) * intoDoor).y, liningOffset = imported.liningOffset.value_or(0);
    if (hasLeafKind0or3(kind))
        return y + liningOffset;

    // The other leaf kinds are measured back from the far end. With that at 300, the door at 0, a
    // depth of 50 and a lining offset of 20, the result is 300 - 0 - 50 - 20 = 230.
    const double far = (construction.getOffsetContour()->GetStartPoint() * intoDoor).y;
    const double depth = style.lining.isPresent && style.lining.depth
                             ? *style.lining.depth
                             : style.leaf.depth.value_or(0) + style.leaf.depthAddition.value_or(0);
    const double offset = far - y - depth - liningOffset;
    // Other files aren't known to mean a place before the wall.
    return run.context.isFileFromTuvel() ? offset : std::max(offset, 0.0);
}

// The same by its body, unless the parameters give a place within that.
double measureOffset(const MbCube& body, const CDoorStyleDesc& style, const std::optional<double>& byParameters)
{
    const auto kind = style.getCommonLeafKind();
    const bool isReversed = kind == eDoorLeafKind::Sliding || kind == eDoorLeafKind::RollingUp;
    const double byBody = body.IsEmpty() ? 0 : isReversed ? body.pmax.y : body.pmin.y;
    // An empty body, or one that reaches the face or stands before it, gives no distance of its
    // own, so the parameters decide, but not below zero.
    if (!(byBody > 0) || !byParameters)
        return std::max(byParameters.value_or(byBody), 0.0);
    const double half = style.leaf.depth.value_or(0) / 2, middle = *byParameters + (isReversed ? -half : half);
    // The middle of the leaf decides. For a body from 100 to 160 and a leaf of 40, parameters that
    // say 110 put it at 130, inside, and 110 stays; with 200 it lies at 220 and the body's 100 is
    // taken.
    return body.pmin.y < middle && middle < body.pmax.y ? *byParameters : byBody;
}

// That of the lining or the leaf, or of the casing, which covers both faces of the wall round the opening.
MbCube getParametricBox(const CDoor& door, const CDoorStyleDesc& style,
                        const CDoorPlaceholderConstruction& construction, double offset, const MbPlacement3D& place)
{
    const double height = door.getFormHeight();
    if (style.casing.kind == CDoorStyleDesc::Casing::None) {
        // Expects a style with parameters, as the depths are read without a test.
        const double depth = std::max(style.lining.isPresent ? *style.lining.depth : 0, *style.leaf.depth);
        return getBandBox(construction, offset, offset + depth, height, place);
    }
    const auto& faces = construction.getFaces();
    const double width = *style.casing.thickness, depth = *style.casing.depth;
    // For walls of 250 in all and a casing 20 deep and 80 wide, the band goes from -20 to 270, is
    // 80 higher than the door and then grows by 80 at both sides.
    MbCube box = getBandBox(construction, -depth, faces.minLeftThickness + faces.minRightThickness + depth,
                            height + width, place);
    box.pmin.x -= width;
    box.pmax.x += width;
    return box;
}

} // namespace

void importDoors(ElementImport& run)
{
    // Shared with the commit at the end, which runs when this function has returned.
    const auto styles = std::make_shared<CImportedStyleRegistry<CDoorStyleDesc>>(*run.services.styleSource);
    importFillings<CDoor, IfcDoor>(run, [&](const std::shared_ptr<IfcDoor>& source, CDoor& door) {
        ImportedDoorStyle imported;
        CDoorStyleDesc& style = imported.style;
        const auto readStyle = [&](bool mayBeParametric) {
            imported = importDoorStyle(run, source, mayBeParametric);
            // The model counts from the top: a door 2500 high with 2100 in the file gets 400. As
            // this is set on the style just read, it has to be done again after a second reading.
            if (style.transom.kind != CDoorStyleDesc::Transom::None && imported.transomOffset)
                style.transom.offset = door.getFormHeight() - *imported.transomOffset;
        };
        readStyle(true);
        door.setPlaceholderOffset(0);
        const CDoorPlaceholderConstruction construction(door, run.target);
        FillingModel model;
        const auto findOffset = [&]() -> std::optional<double> {
            // A style with parameters has an offset here in any case, which the box below relies
            // on. Without one of these values the body has to tell.
            if (style.isParametric() || (style.getCommonLeafKind() && imported.liningOffset && style.leaf.depth))
                return measureOffset(run, source, door, imported, construction);
            return std::nullopt;
        };
        std::optional<double> offset = findOffset();
        const MbPlacement3D place = construction.makePlaceholderPlacement(door.getVerticalExtent().min);
        if (style.isParametric()) {
            const MbCube box = getParametricBox(door, style, construction, *offset, place);
            const auto& faces = construction.getFaces();
            const auto boards = drawing::makeBoards(style, door.getRepresentation().form,
                                                    faces.minLeftThickness + faces.minRightThickness);
            if (!showsItsParameters(run, source, door, place, box, boards, style)) {
                readStyle(false);
                offset = findOffset();
            }
        }
        // Not an else: the style may have lost its parameters just above. From here on the offset
        // has a value.
        if (!style.isParametric()) {
            // A body that begins behind the face is moved onto it, so that equal doors share a style.
            model = importFillingModel(run, source, door, place, style);
            measureAcrossWalls(run, door, *construction.getFaces().right, place, style, model);
            offset = measureOffset(model.box, style, offset);
            const MbVector& across = construction.getFaces().normal; // not quite that of the place in a round wall
            // The body goes back by what the door is moved forward: with an offset of 120 it
            // shifts by -120, and the two cancel out.
            style.modelPlacement.Move(place.GetVectorInto({across.x, across.y, 0}) * -*offset);
        }
        door.setPlaceholderOffset(*offset);
        door.setOpeningSide(1);
        door.setStyleId(styles->add(std::move(style)));
        run.addEntity(*source, door.getId(), model.importedParts, model.failedParts);
    });
    run.commitAtEnd([styles] { styles->commit(); });
}

} // namespace aec
