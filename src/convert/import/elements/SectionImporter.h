#pragma once

#include "convert/import/ElementImport.h"
#include "convert/import/IfcCommonAlgo.h"
#include "convert/import/elements/IfcSectionStyleMaker.h"
#include "convert/import/geometry/IfcRepresentationGetter.h"
#include "convert/import/geometry/SectionProfileImporter.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcSweptAreaSolid.h"
#include "model/elements/IfcMeshShape.h"
#include "model/elements/Level.h"

#include <map>
#include <unordered_map>

namespace aec {

// The body of a column, beam or plate that is one section, swept. The placements are those on the level.
struct ImportedSection
{
    CIfcMappedSweptSolid solid;
    const drawing::CLevel& level;
    MbPlacement3D placement; // of the solid
    MbPlacement3D frame;     // of the section's own coordinates

    // Extruded bodies: how far and where to.
    MbVector3D getWay(const ifc::CIfcMeasureFactorsProvider& factors) const;
};

// What the importers of columns, beams and plates have in common. One serves all elements of a kind; it reads every
// profile of the file once.
class CSectionImporter
{
public:
    // The keys under which a mesh shape of this kind keeps its sizes.
    struct ValueKeys
    {
        drawing::MeshValue length, width, height;
    };

    CSectionImporter(ElementImport& run, eStyleType styleType)
        : m_run(run), m_styleType(styleType), m_styleMaker(*run.services.texts)
    {}

    // Nothing for a body of another kind, and for one that is mirrored, has openings or is scaled other than in length.
    std::optional<ImportedSection> readSection(const IfcElement& element);

    // Whether a beam of this length is extruded by its width.
    bool isDrawnFromItsSide(const ImportedSection& section, double length);

    // Gives a new object its level, style, material, colour and mark.
    template <class Shape>
    void describe(Shape& shape, const std::shared_ptr<IfcElement>& element, const ImportedSection& section)
    {
        shape.setLevelId(section.level.getId());
        shape.setElevationOffset(0);
        shape.setStyleId(getStyleId(*section.solid.getSweptArea()));
        shape.setMaterialId(m_run.materials.getSandwichId(SandwichUse::OneLayer, element));
        shape.setBodyColor(section.solid.getColor(), m_run.materials.getColor(shape.getMaterialId()));
        m_run.importMark(*element, shape);
    }

    // Keeps the element as a mesh, with the sizes of the section from which its body is made or cut.
    void keepAsMesh(const std::shared_ptr<IfcElement>& element, const ValueKeys& keys);

private:
    struct Profile
    {
        std::optional<ParametrizedProfileDescription> description;
        std::optional<ParametrizedProfileDescription> common; // the same with the section of its style
        std::uint32_t styleId = 0;                            // 0 until there is one
    };

    Profile& getProfile(const IfcProfileDef& profile);
    const ParametrizedProfileDescription& getCommonSection(const IfcProfileDef& profile);
    std::uint32_t getStyleId(const IfcProfileDef& profile);
    void readSizes(const IfcElement& element, const ValueKeys& keys, drawing::CIfcMeshShape::Values& values);

    ElementImport& m_run;
    eStyleType m_styleType;
    CIfcSectionStyleMaker m_styleMaker;
    std::unordered_map<int, Profile> m_profiles; // by the id of the entity
    std::multimap<std::pair<std::wstring, double>, std::shared_ptr<CAbstractSectionProfile>> m_sections; // name, spread
};

} // namespace aec
