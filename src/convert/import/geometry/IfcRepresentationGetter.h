#pragma once

#include "ifc2x3/Forward.h"
#include "kernel/Color.h"
#include "kernel/Placement3D.h"

#include <memory>
#include <optional>
#include <vector>

namespace aec {

class CIfcImportContext;

namespace ifc {
class CIfcMeasureFactorsProvider;
}

struct SIfcRepresentationAndLocation
{
    std::shared_ptr<IfcRepresentation> representation;
    // Where mapped items put it, in the product's coordinates; nothing for one of the product's own. The axes may be
    // scaled.
    std::optional<MbPlacement3D> location;
    // Of the mapped items, for what has no colour of its own.
    std::optional<MbColor> color = std::nullopt;
};

// An extruded or revolved solid, with the placement and colour of the mapped items that led to it.
class CIfcMappedSweptSolid
{
public:
    CIfcMappedSweptSolid(std::shared_ptr<IfcSweptAreaSolid> solid, std::optional<MbPlacement3D> mapping,
                         std::optional<MbColor> color = std::nullopt)
        : m_solid(std::move(solid)), m_mapping(mapping), m_color(color)
    {}

    std::shared_ptr<IfcExtrudedAreaSolid> getExtrudedAreaSolid() const; // null for a revolved one
    std::shared_ptr<IfcRevolvedAreaSolid> getRevolvedAreaSolid() const; // null for an extruded one
    std::shared_ptr<IfcProfileDef> getSweptArea() const;                // throws when the file gives none

    std::optional<MbColor> getColor() const;

    // In the product's coordinates.
    MbPlacement3D getSolidPlacement(const ifc::CIfcMeasureFactorsProvider& factors) const;
    // How much longer the profile's X and Y become under the solid's placement and this one.
    MbVector getProfileScale(const ifc::CIfcMeasureFactorsProvider& factors, const MbPlacement3D& placement) const;
    // Seen through the placement alone; the solid has to be extruded.
    MbVector3D getExtrusionDirection(const MbPlacement3D& placement) const;

private:
    std::shared_ptr<IfcSweptAreaSolid> m_solid;
    std::optional<MbPlacement3D> m_mapping;
    std::optional<MbColor> m_color;
};

// Nothing for solids that are swept in other ways.
std::optional<CIfcMappedSweptSolid> makeMappedSweptSolid(const std::shared_ptr<IfcSweptAreaSolid>& solid,
                                                         const std::optional<MbPlacement3D>& location,
                                                         const std::optional<MbColor>& color = std::nullopt);

// Chooses the representations of a product that an import can read. A product may have none of them.
class CIfcRepresentationGetter
{
public:
    // Throws IfcImportException when mapped items are incomplete or run in a ring.
    CIfcRepresentationGetter(const IfcProduct& product, const CIfcImportContext& context);

    bool hasBodyRepresentation() const { return !m_body.empty(); }
    bool hasFacetationRepresentation() const { return m_facetation != nullptr; }
    bool hasAxisRepresentation() const { return m_axis != nullptr; }
    bool hasFootPrintRepresentation() const { return m_footPrint != nullptr; }

    const std::vector<SIfcRepresentationAndLocation>& getBodyRepresentations() const { return m_body; }
    const std::shared_ptr<IfcRepresentation>& getFacetationRepresentation() const { return m_facetation; }
    const std::shared_ptr<IfcRepresentation>& getAxisRepresentation() const { return m_axis; }
    const std::shared_ptr<IfcRepresentation>& getFootPrintRepresentation() const { return m_footPrint; }

    // The body when it is one extruded or revolved solid and nothing else.
    std::optional<CIfcMappedSweptSolid> getSweptBody() const;
    // The same of an extruded one alone.
    std::optional<CIfcMappedSweptSolid> getSweptSolidBody() const;

    // Whether there is more to the product than lines, or a box around it.
    bool hasSolidBody() const;

private:
    void findUncommonBody(const IfcProductRepresentation& shape, const ifc::CIfcMeasureFactorsProvider& factors);

    bool m_isFromTuvel;
    std::vector<SIfcRepresentationAndLocation> m_body;
    std::shared_ptr<IfcRepresentation> m_facetation;
    std::shared_ptr<IfcRepresentation> m_axis;
    std::shared_ptr<IfcRepresentation> m_footPrint;
};

// Whether the product has such a body of its own, be it one that can't be read.
bool hasOwnBody(const IfcProduct& product, const CIfcImportContext& context);

} // namespace aec
