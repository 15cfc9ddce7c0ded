/*
 * Writes the IFC style of a door with its lining and panels, or returns the relation of a style
 * written before for a like door. exportDoorStyle mirrors the leaves first if the context is
 * mirrored, because the lookups and the panels work with the result. Then isPlain chooses between
 * two stores: doors that parameters describe completely are compared by description, the others by
 * their placeholder descriptor. If nothing is found, createStyle collects the property sets and
 * passes them to exportFillingStyle.
 */
#include "convert/export/materials/IfcDoorStyleExporter.h"

#include "aecmath/Curves.h"
#include "convert/core/DoorOperation.h"
#include "convert/export/materials/FillingStyleExport.h"
#include "hostapi/IMui.h"
#include "ifc2x3/IfcDoorLiningProperties.h"
#include "ifc2x3/IfcDoorPanelProperties.h"
#include "ifc2x3/IfcDoorStyle.h"
#include "kernel/Contour.h"
#include "model/openings/Door.h"

namespace aec {

namespace {

using drawing::CDoor;
using Leafs = std::vector<DoorLeafDesc>;
using Position = IfcDoorPanelPositionEnum;

// The opening side 1 leaves a style as it is.
bool isAsDrawn(const CDoor& door)
{
    return door.getOpeningSide() == 1;
}

Leafs mirror(const Leafs& leafs)
{
    // Start and end are fractions of the width, counted from the other edge after the mirror: a
    // leaf from 0 to 0.3 on side 0 becomes one from 0.7 to 1 on side 1.
    Leafs mirrored;
    for (const DoorLeafDesc& leaf : leafs)
        mirrored.push_back({1 - leaf.end, 1 - leaf.start, leaf.side == 0 ? 1u : 0u, leaf.flag, leaf.kind});
    return mirrored;
}

// Whether it looks the same from both sides of the opening.
bool isSymmetric(const CDoorStyleDesc& style)
{
    // Needs at least one leaf. exportDoorStyle tests this itself before the first call, and
    // isPlain ensures it before the second.
    const DoorLeafDesc& first = style.getLeafs().front();
    // Two leaves match if they meet in the middle, whichever half the first one takes. With
    // another number of leaves the kind of the first decides.
    if (style.getLeafs().size() == 2)
        return aecmath::isEqual(first.start, 0.5) || aecmath::isEqual(first.end, 0.5);
    return !hasLeafKind0or3(first.kind) && first.kind != eDoorLeafKind::Swinging &&
           first.kind != eDoorLeafKind::DoubleActing;
}

// Files place the near side of the lining, or of the leaves where there is none.
double calculateLiningOffset(const CDoorStyleDesc& style, double faceOffset)
{
    // With a face offset of 200, a lining 60 deep gives 140. Where the lining is absent or has no
    // depth, a leaf of 40 with an addition of 10 gives 150. For the kinds tested here, and for a
    // style without leaves, it stays 200.
    if (hasLeafKind0or3(style.getCommonLeafKind()))
        return faceOffset;
    if (style.lining.isPresent && style.lining.depth)
        return faceOffset - *style.lining.depth;
    if (style.getLeafs().empty())
        return faceOffset;
    return faceOffset - style.leaf.depth.value_or(0) - style.leaf.depthAddition.value_or(0);
}

// Whether parameters describe the door completely.
bool isPlain(const CDoor& door, const CDoorStyleDesc& style)
{
    const Leafs& leafs = style.getLeafs();
    const SPtr<MbContour> way = aecmath::getCombinedContour(*door.getCuttingBaseline());
    // A transom needs a thickness above 0 because setSize leaves out other values, and keepPair
    // would then drop its offset too. The test for empty leaves has to stay ahead of the access to
    // the first leaf below.
    if (!style.isParametric() || door.getRepresentation().form.kind != aecmath::ePrimitiveForm::Rectangle ||
        way->GetSegmentsCount() != 1 || (door.getCuttingMode() == eCuttingMode::Along && !way->IsStraight()) ||
        leafs.empty() || leafs.size() > 2 || style.transom.kind == CDoorStyleDesc::Transom::Special ||
        (style.transom.kind != CDoorStyleDesc::Transom::None && !(style.transom.thickness > 0)) ||
        (style.casing.kind != CDoorStyleDesc::Casing::None && style.casing.kind != CDoorStyleDesc::Casing::Described) ||
        !style.leaf.depthAddition || !aecmath::isEqual(*style.leaf.depthAddition, 0))
        return false;
    // Of leaves about which nothing is known a file has only the first.
    if (style.lining.isPresent && leafs.size() == 1 && leafs[0].kind == eDoorLeafKind::UserDefined)
        return true;
    // A pair must also share one kind, since createPanels looks up the operation of two leaves
    // only then.
    const auto isDescribed = [](const DoorLeafDesc& leaf) {
        return leaf.flag != 0 && leaf.kind != eDoorLeafKind::Undefined && leaf.kind != eDoorLeafKind::UserDefined;
    };
    return std::all_of(leafs.begin(), leafs.end(), isDescribed) && style.getCommonLeafKind();
}

// Files have both sizes or none.
template <class First, class Second>
void keepPair(IfcPPOptional<First>& first, IfcPPOptional<Second>& second)
{
    // A transom with a thickness of 50 but no offset loses its thickness as well.
    if (!first || !second) {
        first = nullptr;
        second = nullptr;
    }
}

std::shared_ptr<IfcDoorLiningProperties> createLiningProperties(CProjectExportContext& context, const CDoor& door,
                                                                const CDoorStyleDesc& style, double liningOffset)
{
    const auto lining = context.insertOwnRoot<IfcDoorLiningProperties>();
    lining->m_Name = L"Door Lining Properties";
    lining->m_LiningOffset = liningOffset;
    if (style.lining.isPresent) {
        // The thickness depends on the depth that was really written: a depth of 0 with a
        // thickness of 40 leaves both absent.
        setSize(lining->m_LiningDepth, style.lining.depth);
        if (lining->m_LiningDepth)
            setSize(lining->m_LiningThickness, style.lining.thickness);
    }
    if (style.threshold.isPresent) {
        // The threshold is as deep as the lining, or as the leaf where no lining depth was
        // written, so the lining has to be set first.
        setSize(lining->m_ThresholdDepth, lining->m_LiningDepth ? style.lining.depth : style.leaf.depth);
        if (lining->m_ThresholdDepth)
            setSize(lining->m_ThresholdThickness, style.threshold.thickness);
        lining->m_ThresholdOffset = liningOffset;
    }
    if (style.transom.kind != CDoorStyleDesc::Transom::None) {
        setSize(lining->m_TransomThickness, style.transom.thickness);
        // The offset is turned round within the height of the form: 2500 less 400 gives 2100. This
        // makes the result depend on the height of the door, which exportDoorStyle therefore
        // compares for styles with a transom.
        if (style.transom.offset)
            lining->m_TransomOffset = door.getFormHeight() - *style.transom.offset;
        keepPair(lining->m_TransomThickness, lining->m_TransomOffset);
    }
    if (style.casing.kind == CDoorStyleDesc::Casing::Described) {
        setSize(lining->m_CasingThickness, style.casing.thickness);
        setSize(lining->m_CasingDepth, style.casing.depth);
        keepPair(lining->m_CasingThickness, lining->m_CasingDepth);
    }
    return lining;
}

struct Panels
{
    // Stays so where no known operation fits, as with three leaves or two of different kinds.
    IfcDoorStyleOperationEnum operation = IfcDoorStyleOperationEnum::USERDEFINED;
    PropertySets sets{};
};

// How the leaves open, seen from the side at which the door is placed.
Panels createPanels(CProjectExportContext& context, const CDoor& door, const CDoorStyleDesc& style)
{
    Panels panels;
    // Without a placeholder the leaves of the style are not looked at: a single panel without a
    // defined operation stands for the door, and createStyle adds no lining.
    if (!door.hasPlaceholder()) {
        panels.operation = IfcDoorStyleOperationEnum::NOTDEFINED;
        const auto panel = context.insertOwnRoot<IfcDoorPanelProperties>();
        panel->m_Name = context.getNameProvider().getText(965);
        panel->m_PanelOperation = IfcDoorPanelOperationEnum::NOTDEFINED;
        panel->m_PanelPosition = Position::MIDDLE;
        panels.sets.push_back(panel);
        return panels;
    }
    const auto add = [&](const DoorLeafDesc& leaf, const IfcDoorPanelOperationEnum& operation, const Position& position,
                         bool hasDepth = true) {
        const auto panel = context.insertOwnRoot<IfcDoorPanelProperties>();
        panel->m_Name = getLeafKindName(context.getNameProvider(), leaf.kind);
        if (hasDepth)
            setSize(panel->m_PanelDepth, style.leaf.depth);
        panel->m_PanelOperation = operation;
        // A share of the whole width, not a length: a leaf from 0.4 to 1 gives 0.6.
        panel->m_PanelWidth = leaf.end - leaf.start;
        panel->m_PanelPosition = position;
        panels.sets.push_back(panel);
    };
    Leafs leafs = style.getLeafs();
    if (leafs.empty())
        return panels;

    const auto isNothingKnown = [](const DoorLeafDesc& leaf) { return leaf.kind == eDoorLeafKind::UserDefined; };
    // One panel stands for all the leaves here, without a depth. Whether there is a lining decides
    // between not defined and user defined, for the style and the panel alike.
    if (std::all_of(leafs.begin(), leafs.end(), isNothingKnown)) {
        if (style.lining.isPresent)
            panels.operation = IfcDoorStyleOperationEnum::NOTDEFINED;
        add(leafs[0],
            style.lining.isPresent ? IfcDoorPanelOperationEnum::NOTDEFINED : IfcDoorPanelOperationEnum::USERDEFINED,
            Position::NOTDEFINED, false);
        return panels;
    }

    // A door that is drawn as its style is seen from behind: its last leaf lies on the left.
    if (isAsDrawn(door))
        std::reverse(leafs.begin(), leafs.end());
    const bool isPair = leafs.size() == 2 && style.getCommonLeafKind();
    // A door that is as drawn keeps the side of its leaf, another one swaps it: side 1 gives 1 as
    // drawn and 0 otherwise, side 0 gives 0 and 1. The leaf is the first one after the reversal
    // above.
    const std::uint32_t side = (leafs[0].side == 1) == isAsDrawn(door) ? 1 : 0;
    // Three or more leaves, or two of different kinds, are not looked up; the null result then
    // leaves the operation of the style user defined.
    const DoorOperation* known =
        leafs.size() == 1 || isPair ? findDoorOperation(leafs[0].kind, leafs.size(), side) : nullptr;
    if (known)
        panels.operation = known->operation;
    if (leafs.size() == 1) {
        // Without a known operation the panel is written as user defined too, so that it agrees
        // with the style.
        add(leafs[0], getPanelOperation(known ? leafs[0].kind : eDoorLeafKind::UserDefined),
            known ? known->position : Position::MIDDLE);
        return panels;
    }
    if (known && hasLeafKind0or3(known->kind)) // these are placed at the other face
        std::reverse(leafs.begin(), leafs.end());
    // Two leaves take the indices 0 and 2, left and right; three take all the places in order.
    // With more than three the array isn't read, so the index can't run past its end.
    constexpr Position::Value positions[] = {Position::LEFT, Position::MIDDLE, Position::RIGHT};
    for (std::size_t i = 0; i < leafs.size(); ++i)
        add(leafs[i], getPanelOperation(leafs[i].kind),
            leafs.size() > 3 ? Position::NOTDEFINED : positions[leafs.size() == 2 ? 2 * i : i]);
    return panels;
}

std::shared_ptr<IfcRelDefinesByType> createStyle(CProjectExportContext& context, const CDoor& door,
                                                 const CDoorStyleDesc& style, double liningOffset,
                                                 bool doParametersTakePrecedence)
{
    // The lining goes in front of the panels; exportFillingStyle appends the user attributes after
    // both.
    Panels panels = createPanels(context, door, style);
    if (door.hasPlaceholder())
        panels.sets.insert(panels.sets.begin(), createLiningProperties(context, door, style, liningOffset));
    return exportFillingStyle<IfcDoorStyle>(context, style, panels.operation, doParametersTakePrecedence,
                                            std::move(panels.sets));
}

} // namespace

CIfcDoorStyleExporter::Relation CIfcDoorStyleExporter::exportDoorStyle(const CDoor& door,
                                                                       drawing::CDoorPlaceholderDescriptor descriptor,
                                                                       double faceOffset)
{
    // The descriptor was passed by value, so mirroring changes only this copy, and the lookup by
    // placeholder below sees the mirrored leaves.
    CDoorStyleDesc& style = descriptor.style;
    if (m_context.isMirrored() && !style.getLeafs().empty() && !isSymmetric(style))
        style.setLeafs(mirror(style.getLeafs()));
    const double liningOffset = calculateLiningOffset(style, faceOffset);
    if (isPlain(door, style)) {
        // The key holds the leaves as they appear in the door. A door that isn't as drawn can thus
        // share the style of one that is, if the leaves of their styles mirror each other.
        CDoorStyleDesc key = style;
        if (!isAsDrawn(door) && !isSymmetric(style))
            key.setLeafs(mirror(style.getLeafs()));
        // Only the offset of a transom depends on the height. With 0 for the rest, doors of 2000
        // and 2100 without a transom share a style.
        const double height = style.transom.kind == CDoorStyleDesc::Transom::None ? 0 : door.getFormHeight();
        // Offsets and heights are compared with a tolerance, hence a search through the list
        // instead of an exact key.
        for (const Description& known : m_byDescription)
            if (known.style == key && aecmath::MetricPrecise::equal(known.liningOffset, liningOffset) &&
                aecmath::MetricPrecise::equal(known.height, height))
                return known.relation;
        // The style is passed and not the key, because createPanels allows for the opening side
        // itself and would otherwise do so twice. If writing throws, nothing is added to the list.
        return m_byDescription
            .emplace_back(key, liningOffset, height, createStyle(m_context, door, style, liningOffset, true))
            .relation;
    }
    // Parameters can't describe these doors completely, so their styles are written without
    // precedence for the parameters.
    if (const Relation* known = m_byPlaceholder.find(descriptor))
        return *known;
    return m_byPlaceholder.add(descriptor, createStyle(m_context, door, style, liningOffset, false));
}

} // namespace aec
