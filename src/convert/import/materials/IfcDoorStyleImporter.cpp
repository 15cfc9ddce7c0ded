/*
 * Fills a door style from the type object of a door. readStyle takes the lining, then the depth of
 * the leaf, then the leaves, and decides last whether the style is parametric, because isWhole
 * looks at all of them. The material comes after that, since its kind of sandwich depends on the
 * decision.
 */
#include "convert/import/materials/IfcDoorStyleImporter.h"

#include "convert/core/DoorOperation.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/materials/FillingProperties.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcDoor.h"
#include "ifc2x3/IfcDoorLiningProperties.h"
#include "ifc2x3/IfcDoorPanelProperties.h"
#include "ifc2x3/IfcDoorStyle.h"

namespace aec {

namespace {

using Leafs = std::vector<DoorLeafDesc>;
using Properties = FillingProperties<IfcDoorLiningProperties, IfcDoorPanelProperties>;

DoorLeafDesc readLeaf(const IfcDoorPanelProperties& panel, bool isOnly, const DoorOperation* operation)
{
    DoorLeafDesc leaf{.kind = eDoorLeafKind::UserDefined};
    if (panel.m_PanelOperation)
        leaf.kind = getLeafKind(*panel.m_PanelOperation);
    // A single panel keeps the default start and end, and its side comes from the operation, not
    // from its own position.
    if (isOnly) {
        leaf.side = operation ? operation->side.value_or(0) : 0;
        return leaf;
    }
    // Seen from the other face of the wall, left is right.
    const bool isLeft = panel.m_PanelPosition == IfcDoorPanelPositionEnum::LEFT;
    // The side is swapped for the kinds that hasLeafKind0or3 accepts: a LEFT panel of such a kind
    // comes first, of another kind last. Any position but LEFT gives the reverse, and a panel
    // without a position comes first.
    const bool isLast = panel.m_PanelPosition && isLeft != hasLeafKind0or3(leaf.kind);
    leaf.side = isLast ? 1 : 0;
    // Start and end are parts of the opening's width. A panel of 0.4 that comes last reaches from
    // 0.6 to 1; without a width it takes half.
    const double width = panel.m_PanelWidth ? panel.m_PanelWidth->m_value : 0.5;
    leaf.start = isLast ? 1 - width : 0;
    leaf.end = isLast ? 1 : width;
    return leaf;
}

Leafs makeLeafs(const DoorOperation& operation)
{
    // One leaf keeps the default start and end; any other number is made as two halves with
    // opposite sides.
    if (operation.leafs == 1)
        return {{.side = operation.side.value_or(0), .kind = operation.kind}};
    return {{.end = 0.5, .side = 0, .kind = operation.kind}, {.start = 0.5, .side = 1, .kind = operation.kind}};
}

// Of the panels as far as they say how the door opens, else of the operation.
Leafs readLeafs(const IfcDoorStyle& source, const Properties& properties, bool isParametric)
{
    const DoorOperation* operation = source.m_OperationType ? findDoorOperation(*source.m_OperationType) : nullptr;
    const std::size_t count = properties.panels.size();
    Leafs leafs;
    if (count <= 2)
        for (const auto& panel : properties.panels)
            leafs.push_back(readLeaf(*panel, count == 1, operation));
    // Two panels without a position both get side 0, for example. Cleared, they no longer match a
    // double operation, which then supplies both leaves.
    if (leafs.size() == 2 && leafs[0].side == leafs[1].side) // the panels have no place
        leafs.clear();
    if (!operation)
        return isParametric ? leafs : Leafs();
    const auto fits = [&](const DoorLeafDesc& leaf) { return leaf.kind == operation->kind; };
    // One panel of a different kind, or a different number of them, is enough to drop them all for
    // the leaves of the operation.
    return leafs.size() == operation->leafs && std::ranges::all_of(leafs, fits) ? leafs : makeLeafs(*operation);
}

void readLining(const IfcDoorLiningProperties& lining, const CIfcImportContext& context, ImportedDoorStyle& door)
{
    CDoorStyleDesc& style = door.style;
    if (lining.m_LiningDepth || lining.m_LiningThickness)
        style.lining = {true, readLength(lining.m_LiningThickness, context), readLength(lining.m_LiningDepth, context)};
    if (lining.m_ThresholdThickness)
        style.threshold = {true, readLength(lining.m_ThresholdThickness, context)};
    // The offset alone decides that there is a transom; a thickness without it is not read.
    if (lining.m_TransomOffset) {
        style.transom.kind = CDoorStyleDesc::Transom::Straight;
        style.transom.thickness = readLength(lining.m_TransomThickness, context);
    }
    if (lining.m_CasingThickness || lining.m_CasingDepth)
        style.casing = {CDoorStyleDesc::Casing::Described, readLength(lining.m_CasingDepth, context),
                        readLength(lining.m_CasingThickness, context)};
    door.transomOffset = readLength(lining.m_TransomOffset, context);
    // A missing offset counts as 0 here. Without lining properties this function isn't called and
    // the offset stays empty, so isWhole fails.
    door.liningOffset = readLength(lining.m_LiningOffset, context).value_or(0);
}

// A part that is absent does no harm, but one that is present needs all its measures. A threshold
// without a thickness, for example, keeps the style from being parametric.
bool isWhole(const ImportedDoorStyle& door)
{
    const CDoorStyleDesc& style = door.style;
    return (!style.lining.isPresent || (style.lining.thickness && style.lining.depth)) && door.liningOffset &&
           (!style.threshold.isPresent || style.threshold.thickness) &&
           (style.transom.kind == CDoorStyleDesc::Transom::None || (style.transom.thickness && door.transomOffset)) &&
           (style.casing.kind == CDoorStyleDesc::Casing::None || (style.casing.depth && style.casing.thickness)) &&
           style.leaf.depth && style.getCommonLeafKind();
}

// Besides the precedence of the parameters, the operation has to be given and must not be one of
// the three kinds excluded here.
bool isDescribed(const IfcDoorStyle& source)
{
    using Operation = IfcDoorStyleOperationEnum;
    return source.m_ParameterTakesPrecedence == true && source.m_OperationType &&
           source.m_OperationType != Operation::DOUBLE_DOOR_SINGLE_SWING_OPPOSITE_LEFT &&
           source.m_OperationType != Operation::DOUBLE_DOOR_SINGLE_SWING_OPPOSITE_RIGHT &&
           source.m_OperationType != Operation::USERDEFINED;
}

void readStyle(const IfcDoorStyle& source, const CIfcImportContext& context, bool isParametric, ImportedDoorStyle& door)
{
    const Properties properties(source);
    CDoorStyleDesc& style = door.style;
    style.name = textOf(source.m_Name);
    // Has to come before readLining, which writes only the parts that the file mentions. A
    // parametric style with a lining keeps the defaults of CDoorStyleDesc for the rest.
    if (!isParametric || !properties.lining) { // what a file doesn't say isn't known
        style.lining = {false, std::nullopt, std::nullopt};
        style.threshold = {false, std::nullopt};
        style.casing = {CDoorStyleDesc::Casing::None, std::nullopt, std::nullopt};
        style.transom = {CDoorStyleDesc::Transom::None, std::nullopt, std::nullopt};
    }
    if (properties.lining)
        readLining(*properties.lining, context, door);

    style.leaf = {std::nullopt, std::nullopt};
    if (!properties.panels.empty()) {
        const IfcDoorPanelProperties& first = *properties.panels.front();
        style.leaf.depth = readLength(first.m_PanelDepth, context);
        // The default depth stands in only for a sole panel whose operation is NOTDEFINED; in
        // other cases a missing depth makes isWhole fail.
        if (!style.leaf.depth && isParametric && properties.panels.size() == 1 &&
            first.m_PanelOperation == IfcDoorPanelOperationEnum::NOTDEFINED)
            style.leaf.depth = CDoorStyleDesc().leaf.depth;
        if (style.leaf.depth)
            style.leaf.depthAddition = 0;
    }
    // The leaves are set first because isWhole asks for their common kind.
    style.setLeafs(readLeafs(source, properties, isParametric));
    style.setParametric(isParametric && isWhole(door));
}

} // namespace

ImportedDoorStyle importDoorStyle(const ElementImport& run, const std::shared_ptr<IfcDoor>& door, bool mayBeParametric)
{
    ImportedDoorStyle result;
    // The cast gives null both for a door without a type and for a type of another class; both get
    // the general name and are not parametric.
    if (const auto source = std::dynamic_pointer_cast<IfcDoorStyle>(ifc::getRelatingType(*door))) {
        readStyle(*source, run.context, mayBeParametric && isDescribed(*source), result);
    } else {
        result.style.name = run.services.texts->getText(502);
        result.style.setParametric(false);
    }
    result.style.materialId =
        run.materials.getSandwichId(result.style.isParametric() ? SandwichUse::OneLayer : SandwichUse::Any, door);
    return result;
}

} // namespace aec
