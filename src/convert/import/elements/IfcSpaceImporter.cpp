/*
 * Brings spaces to one form, a plan with a bottom and a height, whatever representation they come
 * from, and fills the rooms from that. readSpace goes from the exact to the coarse: swept solid,
 * other body, facetation, footprint. importSpaces adds a room before it is checked, since the
 * validator works on ids in the target, and takes it back when it is invalid or when spaces inside
 * it are already rooms. The list of rooms kept so far is shared by both passes.
 */
#include "aecmath/Rotation.h"
#include "aecmath/Solids.h"
#include "convert/core/IfcImportError.h"
#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/ElementImport.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/geometry/IfcContourImporter.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "convert/import/geometry/UprightExtrusion.h"
#include "ifc2x3/IfcCurve.h"
#include "ifc2x3/IfcGeometricCurveSet.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcSpace.h"
#include "model/elements/Level.h"
#include "model/elements/Room.h"
#include "model/rooms/RoomPositionValidator.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ValidationResult.h"

// A space becomes a room. Most are extruded upwards from their outline. Of any other body, such as that of an attic,
// the room gets the ground that it covers and the mean height, so that area and volume are right. A space that has
// nothing but a footprint is a room without a height.
namespace aec {

namespace {

using drawing::CRoom;
using Factors = ifc::CIfcMeasureFactorsProvider;

// Lays all solids together on the ground and spreads their volume over it: a volume of 50 above an
// area of 20 gives a height of 2.5.
std::optional<UprightExtrusion> readBody(const std::vector<SIfcRepresentationAndLocation>& bodies,
                                         const MbPlacement3D& placement, const Factors& factors)
{
    const ifc::CIfcMbSolidImporter importer(factors);
    std::vector<SPtr<MbSolid>> solids;
    double volume = 0;
    MbCube box;
    for (const SIfcRepresentationAndLocation& body : bodies)
        for (const auto& item : body.representation->m_Items) {
            if (!item || !ifc::CIfcMbSolidImporter::isBody(*item))
                continue;
            const SPtr<MbSolid> solid = importer.convert(*item);
            // A body with a location goes through that and the placement; a facetation comes here
            // without one. This has to precede the box and the plan, which are taken from the
            // moved solid.
            solid->Transform((body.location ? *body.location * placement : placement).GetMatrixFrom());
            solid->AddYourGabaritMtr(box, MbMatrix3D());
            volume += solid->GetVolume();
            solids.push_back(solid);
        }
    const auto plans = aecmath::calculatePlan(solids);
    // Separate pieces give several plans, and a space without solids gives none. A room takes one
    // region, so both end as an error in importSpaces.
    if (plans.size() != 1)
        return std::nullopt;
    // Faces that enclose no volume leave the height of the box. The bottom is the lowest point of
    // all solids.
    return UprightExtrusion{plans[0], box.pmin.z, volume > 0 ? volume / plans[0]->GetArea() : box.GetLengthZ()};
}

// The largest of the curves.
std::optional<UprightExtrusion> readFootPrint(const IfcRepresentation& footPrint, const MbPlacement3D& placement,
                                              const Factors& factors)
{
    SPtr<MbContour> largest;
    // Takes items and the elements of a curve set alike; whatever is no curve is passed over.
    const auto add = [&](const auto& element) {
        if (const auto curve = std::dynamic_pointer_cast<IfcCurve>(element)) {
            const SPtr<MbContour> contour = CIfcContourImporter::convert(*curve, factors);
            // The sign of an area depends on the direction of the contour, so sizes are compared
            // without it. Starting from 0 keeps out curves that enclose nothing.
            if (std::abs(contour->GetArea()) > (largest ? std::abs(largest->GetArea()) : 0))
                largest = contour;
        }
    };
    for (const auto& item : footPrint.m_Items) {
        add(item);
        if (const auto set = std::dynamic_pointer_cast<IfcGeometricCurveSet>(item))
            for (const auto& element : set->m_Elements)
                add(element);
    }
    // The 2D placement is used only as a test: without one, the outline can't be moved within the
    // plan.
    if (!largest || !ifc::makePlacement2D(placement))
        return std::nullopt;
    largest->Transform(aecmath::toMatrix2D(placement.GetMatrixFrom()));
    return UprightExtrusion{new MbRegion(largest), placement.GetOrigin().z, 0};
}

// Nothing when the file gives no outline.
std::optional<UprightExtrusion> readSpace(const IfcSpace& space, const drawing::CLevel& level,
                                          const CIfcImportContext& context)
{
    const Factors& factors = context.getMeasureFactors();
    const CIfcRepresentationGetter representations(space, context);
    const MbPlacement3D placement = context.getPlacementImporter().getPlacementOnLevel(space, level);
    // A swept solid that gives no upright extrusion, or one without a plan, can still be read as a
    // body below.
    if (const auto solid = representations.getSweptSolidBody())
        if (const auto extrusion = readUprightExtrusion(space, *solid, placement, factors);
            extrusion && extrusion->plan)
            return extrusion;
    // From here the first representation found decides. A body without a single plan doesn't fall
    // back to the footprint.
    if (representations.hasBodyRepresentation())
        return readBody(representations.getBodyRepresentations(), placement, factors);
    if (representations.hasFacetationRepresentation())
        return readBody({{representations.getFacetationRepresentation(), std::nullopt}}, placement, factors);
    if (representations.hasFootPrintRepresentation())
        return readFootPrint(*representations.getFootPrintRepresentation(), placement, factors);
    return std::nullopt;
}

bool hasSpacesAsParts(const IfcSpace& space)
{
    const auto parts = ifc::getAggregatedParts(space);
    return std::any_of(parts.begin(), parts.end(), [](const auto& part) { return part->m_entity_enum == IFCSPACE; });
}

// Looks through all depths: if an apartment holds a group and the group holds an imported room,
// the apartment has rooms, even when the group itself is none.
bool hasRooms(const IfcSpace& space, const CIfcImportContext& context)
{
    const ifc::CIfcNestingGuard guard(space);
    const auto parts = ifc::getAggregatedParts(space);
    return std::any_of(parts.begin(), parts.end(), [&](const auto& object) {
        const auto part = std::dynamic_pointer_cast<IfcSpace>(object);
        return part && (context.isImported(part->m_entity_id) || hasRooms(*part, context));
    });
}

} // namespace

void importSpaces(ElementImport& run)
{
    // Holds kept rooms only, so one that was taken back stands in nobody's way. The boxes have no
    // height, so rooms above one another count as neighbours, too.
    std::vector<std::pair<std::uint32_t, MbRect>> rooms; // with their boxes on the plan
    const auto importSpace = [&](const std::shared_ptr<IfcSpace>& space) {
        const drawing::CLevel& level = ifc::getTuvelLevel(*space, run.context, run.target);
        const auto extrusion = readSpace(*space, level, run.context);
        if (!extrusion)
            IFC_IMPORT_THROW(*space, L"The space has no outline, or more than one.");
        auto room = run.createObject<CRoom>();
        room->setLevelId(level.getId());
        room->setElevationOffset(0);
        room->setPlacementZ(extrusion->bottom);
        room->setHeight(extrusion->height); // before the outline, from which the volume follows
        room->setRegion(*extrusion->plan);
        room->setNumber(textOf(space->m_Name));
        room->setName(textOf(space->m_LongName));
        const std::uint32_t id = run.addObject(*space, std::move(room));
        const MbRect box = extrusion->plan->GetGabarit();
        CItemIdSet neighbours; // others can't be in its way
        for (const auto& [known, place] : rooms)
            if (place.IsIntersect(box))
                neighbours.insert(known);
        // A space with rooms inside is taken back without being validated.
        if (!hasRooms(*space, run.context) &&
            validateImportedRooms({id}, neighbours, run.target)->getValidObjects().has(id))
            rooms.emplace_back(id, box);
        else
            run.takeBack(id);
    };
    // An apartment comes after its rooms: when one of them is there, it has no place.
    for (const bool isMadeOfSpaces : {false, true})
        run.forEach<IfcSpace>([&](const std::shared_ptr<IfcSpace>& space) {
            if (hasSpacesAsParts(*space) == isMadeOfSpaces)
                importSpace(space);
        });
}

} // namespace aec
