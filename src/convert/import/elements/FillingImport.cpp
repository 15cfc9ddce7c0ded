/*
 * Brings the bodies of doors and windows from the file into their styles, and decides whether a
 * style's parameters show the same without a body. importFillingModel puts the model and its
 * placement into the style, and measureAcrossWalls relies on both to correct the box on curved
 * walls. showsItsParameters imports into a copy and compares box, surface and colours.
 * linkFillings works on the relations of the whole file and finds objects by their ids, so the
 * products must have been imported before it.
 */
#include "convert/import/elements/FillingImport.h"

#include "aecmath/Curves.h"
#include "aecmath/Solids.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/elements/IfcMeshShapeGeometryImporter.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/ItemColor.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "ifc2x3/IfcRelFillsElement.h"
#include "ifc2x3/IfcRelVoidsElement.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcRepresentationItem.h"
#include "kernel/Contour.h"
#include "kernel/Model.h"
#include "model/elements/Level.h"

namespace aec {

MbPlacement3D getFillingPlacement(const ElementImport& run, const IfcProduct& product, const drawing::CHole& hole)
{
    // The level of the hole must be in the target already, as the result is dereferenced at once.
    const auto& level = *shapeCast<drawing::CLevel>(run.target.get(hole.getLevelId()));
    return run.context.getPlacementImporter().getPlacementOnLevel(product, level);
}

FillingModel importFillingModel(ElementImport& run, const std::shared_ptr<IfcProduct>& product,
                                const drawing::CHole& hole, const MbPlacement3D& onLevel, CFillingStyle& style)
{
    const auto geometry = CIfcMeshShapeGeometryImporter(run.context, run.bodies).importGeometry(product);
    // Without a body the style stays untouched and the returned box is empty.
    if (geometry.modelId == NoModelId)
        return {};
    style.setModelId(geometry.modelId);
    style.modelWidth = hole.getFormWidth();
    style.modelHeight = hole.getFormHeight();
    // Told relative to onLevel, so that modelPlacement * onLevel leads back to the level, as
    // measureAcrossWalls needs.
    style.modelPlacement = ifc::calculateRelativePlacement(getFillingPlacement(run, *product, hole), onLevel);
    const SPtr<const MbModel> body = run.bodies.getModel(geometry.modelId);
    style.modelMaterial = BodyMaterial{style.materialId};
    // The material names a colour when the whole body shares it; otherwise the colour stays open.
    if (hasOneColor(*body))
        style.modelMaterial->color = run.materials.getColor(style.materialId);
    FillingModel model{{}, geometry.importedParts, geometry.failedParts};
    body->AddYourGabaritMtr(model.box, style.modelPlacement.GetMatrixFrom());
    return model;
}

void measureAcrossWalls(const ElementImport& run, const drawing::CHole& hole, const MbContour& rightFace,
                        const MbPlacement3D& onLevel, const CFillingStyle& style, FillingModel& model)
{
    // Along a straight baseline the y range of the box is the depth across the wall already. On a
    // curve it would include the bend as well.
    if (model.box.IsEmpty() || hole.getCuttingBaseline()->IsStraight())
        return;
    MbRect1D range;
    const MbMatrix3D matrix = (style.modelPlacement * onLevel).GetMatrixFrom();
    for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*run.bodies.getModel(style.getModelId())))
        for (const MbCartPoint3D& corner : CalculatePolygons(*solid->GetShell()).points) {
            const MbCartPoint3D p = corner * matrix;
            // Depth is taken from the right face at each corner: offsets from -20 to 120 give the
            // box y from -20 to 120, while x and z stay.
            const double offset = aecmath::getOffsetFromCurve(rightFace, {p.x, p.y});
            range.Include({offset, offset});
        }
    if (range.min <= range.max) {
        model.box.pmin.y = range.min;
        model.box.pmax.y = range.max;
    }
}

MbCube getBandBox(const drawing::CHolePlaceholder& place, double from, double to, double height,
                  const MbPlacement3D& onLevel)
{
    MbCube box;
    // The box spans both edges of the band, seen in the axes of onLevel. An edge that can't be
    // offset is left out, and without both the box stays empty.
    for (const double distance : {from, to})
        if (const SPtr<MbContour> side = drawing::offsetContour(*place.getFaces().right, distance)) {
            side->Transform(ifc::makePlacement2D(onLevel)->GetMatrixInto());
            const MbRect rect = side->GetGabarit();
            box |= MbCube({rect.left, rect.bottom, 0}, {rect.right, rect.top, height});
        }
    return box;
}

bool turnsCorner(const drawing::CHole& hole)
{
    return aecmath::getCombinedContour(*hole.getCuttingBaseline())->GetSegmentsCount() > 1;
}

namespace {

// Compares positions as well as sizes: a body of the right size that stands 15 too high doesn't
// fill the box.
bool fills(const MbCube& body, const MbCube& box)
{
    const auto isNear = [](const MbCartPoint3D& a, const MbCartPoint3D& b) {
        constexpr double tolerance = 10;
        return std::max({std::abs(a.x - b.x), std::abs(a.y - b.y), std::abs(a.z - b.z)}) <= tolerance;
    };
    return isNear(body.pmin, box.pmin) && isNear(body.pmax, box.pmax);
}

// Each colour once.
std::vector<MbColor> getColors(const ElementImport& run, const IfcProduct& product)
{
    std::vector<MbColor> colors;
    const CIfcRepresentationGetter shape(product, run.context);
    for (const SIfcRepresentationAndLocation& body : shape.getBodyRepresentations())
        for (const auto& item : body.representation->m_Items) {
            // The colour of an item goes before that of its representation. The order of finding
            // is kept, and showsItsParameters takes the first when there is one colour.
            const auto own = ifc::getItemColor(*item), color = own ? own : body.color;
            if (color && std::ranges::find(colors, *color) == colors.end())
                colors.push_back(*color);
        }
    return colors;
}

// Those of the largest parts, so that handles don't count. The lining reaches the sides of the body, leaves and sashes
// stand within it.
struct FrameColors
{
    std::optional<MbColor> lining, leaf;
};

FrameColors findFrameColors(const MbModel& body, const MbPlacement3D& place)
{
    MbCube box;
    body.AddYourGabaritMtr(box, place.GetMatrixFrom());
    FrameColors colors;
    double largest[2] = {};
    for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(body)) {
        // Panes and parts without a colour say nothing about the frame.
        if (!solid->GetColor() || solid->GetColor()->Transparency() > 0)
            continue;
        constexpr double rim = 10;
        MbCube part;
        solid->AddYourGabaritMtr(part, place.GetMatrixFrom());
        // A leaf keeps more than 10 from both sides: in a box from 0 to 900 a part from 12 to 888
        // is a leaf, one from 0 to 888 is lining.
        const bool isLeaf = part.pmin.x > box.pmin.x + rim && part.pmax.x < box.pmax.x - rim;
        // The flag serves as index, 0 for the lining and 1 for the leaf. Of parts with equal area
        // the first stays.
        if (const double area = solid->GetArea(); area > largest[isLeaf]) {
            largest[isLeaf] = area;
            (isLeaf ? colors.leaf : colors.lining) = solid->GetColor();
        }
    }
    return colors;
}

} // namespace

bool showsItsParameters(ElementImport& run, const std::shared_ptr<IfcProduct>& product, const drawing::CHole& hole,
                        const MbPlacement3D& onLevel, const MbCube& box, const std::vector<drawing::Board>& boards,
                        CFillingStyle& style)
{
    const bool isOwn = run.context.isFileFromTuvel();
    // The import writes a model into the style that it gets. A copy takes it, so that the caller's
    // style stays one of parameters.
    CFillingStyle shown = style;
    // Files for which isOwn holds are compared just where the hole turns a corner. A product
    // without a representation has nothing to compare.
    if ((!isOwn || turnsCorner(hole)) && product->m_Representation) {
        if (!fills(importFillingModel(run, product, hole, onLevel, shown).box, box))
            return false;
        double surface = 0;
        for (const SPtr<MbSolid>& solid : aecmath::getModelSolids(*run.bodies.getModel(shown.getModelId())))
            surface += solid->GetArea();
        // Equal boxes can hold different insides, so the areas must agree too. Boards of 4.0
        // against a body of 4.3 differ by 0.07 and pass; against 4.5 it is 0.11 and they don't.
        if (std::abs(drawing::measureSurface(boards) / surface - 1) > 0.1)
            return false;
    }
    std::vector<MbColor> frames = getColors(run, *product);
    // The test also has an effect: it hands the colour of a tinted pane to the style before the
    // pane is dropped. No false is returned from here on, so a refused style has not been changed.
    std::erase_if(frames, [&](const MbColor& color) {
        const bool isPane = color.Transparency() > 0;
        if (isPane && color != c_clearGlass)
            style.glassColor = color;
        return isPane;
    });
    FrameColors frame{frames.empty() ? std::nullopt : std::optional(frames[0]), {}};
    // One colour is the lining's without a look at the body. Several have to be told apart by
    // where their parts stand, so the body is imported now unless the comparison above did it.
    if (frames.size() > 1) {
        if (!shown.hasModel())
            importFillingModel(run, product, hole, onLevel, shown);
        frame = findFrameColors(*run.bodies.getModel(shown.getModelId()), shown.modelPlacement);
    }
    if (frame.lining && !isOwn)
        style.materialId = run.materials.getSandwichId(product, *frame.lining);
    // Must follow the choice of the material above, because modelMaterial takes over its id.
    if (frame.leaf && frame.leaf != frame.lining) {
        style.leafColor = frame.leaf;
        style.modelMaterial = BodyMaterial{style.materialId};
    }
    return true;
}

void linkFillings(ElementImport& run)
{
    const auto findObject = [&](const std::shared_ptr<IfcElement>& element) {
        return element ? run.context.getObjectId(element->m_entity_id) : ReservedItemId::ItemNoName;
    };
    for (const auto& relation : run.context.getEntitiesOfType<IfcRelFillsElement>()) {
        const std::uint32_t filling = findObject(relation->m_RelatedBuildingElement);
        const std::shared_ptr<IfcOpeningElement>& opening = relation->m_RelatingOpeningElement;
        // Fillings that didn't become mesh shapes, or weren't imported, get no link here.
        if (!opening || !shapeCast<drawing::CIfcMeshShape>(run.target.get(filling)))
            continue;
        std::uint32_t host = findObject(opening);
        // The opening itself is preferred as host; the element that it cuts steps in when no
        // object was made for the opening.
        if (const auto cut = opening->m_VoidsElements.first(); host == ReservedItemId::ItemNoName && cut)
            host = findObject(cut->m_RelatingBuildingElement); // the opening takes nothing out of it
        // An object must not be made to own itself.
        if (host != ReservedItemId::ItemNoName && host != filling)
            run.target.getForModify(filling)->addOwnedId(host);
    }
}

} // namespace aec
