/*
 * Finds the representations of a product that matter for the import and offers its body as a swept
 * solid where it is one. The constructor does all the searching, and the other methods work on
 * what it stored. getBodies follows mapped items to any depth, and on the way back adds each
 * mapping to the location and fills in a missing colour. getSweptBody wraps a single body in a
 * CIfcMappedSweptSolid, which combines the solid's own placement and colour with those of the
 * mapping.
 */
#include "convert/import/geometry/IfcRepresentationGetter.h"

#include "convert/core/IfcPlacementAlgo.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/IfcImportContext.h"
#include "convert/import/geometry/IfcMbSolidImporter.h"
#include "convert/import/geometry/IfcTransformationOperator.h"
#include "convert/import/geometry/ItemColor.h"
#include "convert/import/geometry/RequiredAttributes.h"
#include "ifc2x3/IfcAxis2Placement2D.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcCartesianTransformationOperator2D.h"
#include "ifc2x3/IfcCartesianTransformationOperator3D.h"
#include "ifc2x3/IfcDirection.h"
#include "ifc2x3/IfcExtrudedAreaSolid.h"
#include "ifc2x3/IfcMappedItem.h"
#include "ifc2x3/IfcProduct.h"
#include "ifc2x3/IfcProductRepresentation.h"
#include "ifc2x3/IfcProfileDef.h"
#include "ifc2x3/IfcRepresentation.h"
#include "ifc2x3/IfcRepresentationMap.h"
#include "ifc2x3/IfcRevolvedAreaSolid.h"

namespace aec {

// Null for a revolved solid. Callers use this to tell the two kinds apart.
std::shared_ptr<IfcExtrudedAreaSolid> CIfcMappedSweptSolid::getExtrudedAreaSolid() const
{
    return std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(m_solid);
}

std::shared_ptr<IfcRevolvedAreaSolid> CIfcMappedSweptSolid::getRevolvedAreaSolid() const
{
    return std::dynamic_pointer_cast<IfcRevolvedAreaSolid>(m_solid);
}

std::shared_ptr<IfcProfileDef> CIfcMappedSweptSolid::getSweptArea() const
{
    // Called for its check alone. The shared pointer is returned so that the caller shares
    // ownership of the profile.
    ifc::required(*m_solid, m_solid->m_SweptArea);
    return m_solid->m_SweptArea;
}

std::optional<MbColor> CIfcMappedSweptSolid::getColor() const
{
    // The solid's own colour goes before the one that came with a mapped item.
    const auto own = ifc::getItemColor(*m_solid);
    return own ? own : m_color;
}

MbPlacement3D CIfcMappedSweptSolid::getSolidPlacement(const ifc::CIfcMeasureFactorsProvider& factors) const
{
    const MbPlacement3D own = ifc::convertAxis2Placement3D(ifc::required(*m_solid, m_solid->m_Position), factors);
    // The left factor applies first: the solid is placed inside its representation, and the
    // mapping then moves the result. Without a mapping its own placement is all there is.
    return m_mapping ? own * *m_mapping : own;
}

MbVector CIfcMappedSweptSolid::getProfileScale(const ifc::CIfcMeasureFactorsProvider& factors,
                                               const MbPlacement3D& placement) const
{
    // The axes keep the length that a scaling mapping gives them, so their lengths are the scale.
    // A mapping that doubles everything gives {2, 2} if the given placement doesn't scale, and no
    // scaling gives {1, 1}.
    const MbPlacement3D global = getSolidPlacement(factors) * placement;
    return {global.GetAxisX().Length(), global.GetAxisY().Length()};
}

MbVector3D CIfcMappedSweptSolid::getExtrusionDirection(const MbPlacement3D& placement) const
{
    // For extruded solids only, since the pointer is null for a revolved one. Just the given
    // placement is applied, neither the solid's own nor the mapping.
    return placement.GetVectorFrom(ifc::makeVector3D(getExtrudedAreaSolid()->m_ExtrudedDirection));
}

std::optional<CIfcMappedSweptSolid> makeMappedSweptSolid(const std::shared_ptr<IfcSweptAreaSolid>& solid,
                                                         const std::optional<MbPlacement3D>& location,
                                                         const std::optional<MbColor>& color)
{
    // The methods of CIfcMappedSweptSolid use the solid without a check, so null is turned away
    // here, along with other kinds of swept solids.
    if (solid && (solid->m_entity_enum == IFCEXTRUDEDAREASOLID || solid->m_entity_enum == IFCREVOLVEDAREASOLID))
        return CIfcMappedSweptSolid(solid, location, color);
    return std::nullopt;
}

namespace {

bool isOneOf(const std::wstring& text, std::initializer_list<std::wstring_view> texts)
{
    return std::find(texts.begin(), texts.end(), text) != texts.end();
}

bool isBody(const IfcRepresentation& representation)
{
    // Some files give a mapped body the type of what it maps.
    const auto isMapped = [](const auto& item) { return item->m_entity_enum == IFCMAPPEDITEM; };
    // The type is believed as long as no item is mapped. In all other cases hasBody decides.
    return (isOneOf(textOf(representation.m_RepresentationType), {L"Brep", L"SweptSolid", L"AdvancedSweptSolid", L"CSG",
                                                                  L"Clipping", L"SurfaceModel", L"SolidModel"}) &&
            std::ranges::none_of(representation.m_Items, isMapped)) ||
           ifc::CIfcMbSolidImporter::hasBody(representation);
}

// Files place bodies in a plane, too, and leave out what nothing hangs on.
MbPlacement3D readOrigin(const IfcRepresentationMap& map, const ifc::CIfcMeasureFactorsProvider& factors)
{
    if (const auto origin = std::dynamic_pointer_cast<IfcAxis2Placement3D>(map.m_MappingOrigin))
        return ifc::convertAxis2Placement3D(*origin, factors);
    const auto flat = std::dynamic_pointer_cast<IfcAxis2Placement2D>(map.m_MappingOrigin);
    // Without any origin the default placement is used, so the mapping is given by the target
    // alone.
    return flat ? ifc::convertAxis2Placement2DTo3D(*flat, factors) : MbPlacement3D();
}

MbPlacement3D readTarget(const IfcCartesianTransformationOperator& target,
                         const ifc::CIfcMeasureFactorsProvider& factors)
{
    if (const auto* space = dynamic_cast<const IfcCartesianTransformationOperator3D*>(&target))
        return ifc::convertCartesianTransformationOperator3D(*space, factors);
    // A cast to a reference, so an operator that is neither 2D nor 3D throws std::bad_cast.
    const auto& plane = dynamic_cast<const IfcCartesianTransformationOperator2D&>(target);
    return ifc::makePlacement3DFrom2D(ifc::convertCartesianTransformationOperator2D(plane, factors), 0);
}

// The representation itself when it is a body, and those that its mapped items bring along.
std::vector<SIfcRepresentationAndLocation> getBodies(const std::shared_ptr<IfcRepresentation>& representation,
                                                     const ifc::CIfcMeasureFactorsProvider& factors)
{
    // Held during the recursion below, which goes down through one mapped representation after
    // another.
    const ifc::CIfcNestingGuard guard(*representation);
    std::vector<SIfcRepresentationAndLocation> bodies;
    // No location means that the body lies directly in the product's coordinates.
    if (isBody(*representation))
        bodies.push_back({representation, std::nullopt});
    for (const auto& item : representation->m_Items) {
        const auto mappedItem = std::dynamic_pointer_cast<IfcMappedItem>(item);
        if (!mappedItem)
            continue;
        const auto& mappingTarget = ifc::required(*mappedItem, mappedItem->m_MappingTarget);
        const auto& source = ifc::required(*mappedItem, mappedItem->m_MappingSource);
        // A map without a representation adds nothing and is skipped, while a missing target or
        // source is treated as an error.
        if (!source.m_MappedRepresentation)
            continue;

        // Carries the mapping's origin onto its target.
        const MbPlacement3D mapping(readOrigin(source, factors).GetMatrixInto() *
                                    readTarget(mappingTarget, factors).GetMatrixFrom());
        for (SIfcRepresentationAndLocation& body : getBodies(source.m_MappedRepresentation, factors)) {
            // The inner location comes first, then this mapping. If the inner one moves by 100
            // along X and this one turns by 90 degrees about Z, the body's origin lands at (0,
            // 100). The other order would leave it at (100, 0).
            body.location = body.location ? *body.location * mapping : mapping;
            // Filled in while the recursion returns, so the innermost mapped item with a colour
            // wins.
            if (!body.color)
                body.color = ifc::getItemColor(*mappedItem);
            bodies.push_back(std::move(body));
        }
    }
    return bodies;
}

} // namespace

CIfcRepresentationGetter::CIfcRepresentationGetter(const IfcProduct& product, const CIfcImportContext& context)
    : m_isFromTuvel(context.isFileFromTuvel())
{
    if (!product.m_Representation)
        return;
    for (const auto& representation : product.m_Representation->m_Representations) {
        const std::wstring& identifier = textOf(representation->m_RepresentationIdentifier);
        const std::wstring& type = textOf(representation->m_RepresentationType);
        // The first representation of each kind wins. For the body that means the first that
        // yields something: a "Body" without usable content leaves the list empty and the next one
        // is tried.
        if (identifier == L"Body" && m_body.empty())
            m_body = getBodies(representation, context.getMeasureFactors());
        else if (identifier == L"Facetation" && !m_facetation && type == L"SurfaceModel")
            m_facetation = representation;
        else if (identifier == L"Axis" && !m_axis && type == L"Curve2D")
            m_axis = representation;
        else if (identifier == L"FootPrint" && !m_footPrint && isOneOf(type, {L"Curve2D", L"GeometricCurveSet"}))
            m_footPrint = representation;
    }
    // Has no effect when a body was found, as both of its loops check for an empty list. With a
    // facetation the body may stay empty.
    if (!m_facetation)
        findUncommonBody(*product.m_Representation, context.getMeasureFactors());
}

// Some files call the body otherwise, and some have nothing but a box around it.
void CIfcRepresentationGetter::findUncommonBody(const IfcProductRepresentation& shape,
                                                const ifc::CIfcMeasureFactorsProvider& factors)
{
    for (const auto& representation : shape.m_Representations)
        if (m_body.empty())
            m_body = getBodies(representation, factors);
    // A second loop, so that a box is taken only after every representation has been searched for
    // a real body. It is stored directly, without asking getBodies.
    for (const auto& representation : shape.m_Representations)
        if (m_body.empty() && textOf(representation->m_RepresentationType) == L"BoundingBox")
            m_body = {{representation, std::nullopt}};
}

bool CIfcRepresentationGetter::hasSolidBody() const
{
    // A facetation counts without a closer look. The bodies are checked one by one, because the
    // list may hold nothing but a bounding box.
    return m_facetation || std::any_of(m_body.begin(), m_body.end(), [](const SIfcRepresentationAndLocation& body) {
               return ifc::CIfcMbSolidImporter::hasBody(*body.representation);
           });
}

bool hasOwnBody(const IfcProduct& product, const CIfcImportContext& context)
try {
    return CIfcRepresentationGetter(product, context).hasSolidBody();
} catch (const std::exception&) {
    // A product whose representation can't be read counts as having a body, so a failure isn't
    // mistaken for an empty product.
    return true;
}

std::optional<CIfcMappedSweptSolid> CIfcRepresentationGetter::getSweptBody() const
{
    // The size is checked first, since front() needs an element. A product of several bodies isn't
    // offered as one swept solid.
    if (m_body.size() != 1 || !ifc::isSweptSolidBody(*m_body.front().representation))
        return std::nullopt;
    const SIfcRepresentationAndLocation& body = m_body.front();
    // Files of this system map the bodies of mesh shapes, which stay such, and what is mirrored.
    if (m_isFromTuvel && body.location && !body.location->IsLeft())
        return std::nullopt;
    // An item that isn't a swept area solid makes the cast null, and makeMappedSweptSolid answers
    // that with nullopt.
    return makeMappedSweptSolid(std::dynamic_pointer_cast<IfcSweptAreaSolid>(body.representation->m_Items.front()),
                                body.location, body.color);
}

std::optional<CIfcMappedSweptSolid> CIfcRepresentationGetter::getSweptSolidBody() const
{
    const auto solid = getSweptBody();
    // Narrows getSweptBody to extrusions, so a revolved body gives nullopt here.
    return solid && solid->getExtrudedAreaSolid() ? solid : std::nullopt;
}

} // namespace aec
