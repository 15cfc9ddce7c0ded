/*
 * Assigns flow segments to types made from their styles. Each add method looks up the relation
 * held for a style; if there is none, it makes the type with its property sets and the relation,
 * and in either case it appends the occurrence. Pipes and ducts go through a common template that
 * also tracks whether the type is rigid. Cables have a type for each style and length, cores one
 * for each conductor style, and both draw their materials from one store.
 */
#include "convert/export/mep/MepSegmentTypeExporter.h"

#include "aecmath/Precise.h"
#include "convert/export/IfcPropertiesMaker.h"
#include "convert/export/IfcRelationsMaker.h"
#include "convert/export/IfcUserAttributesExporter.h"
#include "convert/export/ProjectExportContext.h"
#include "convert/export/materials/IfcMaterialExporter.h"
#include "hostapi/IAecStyleSource.h"
#include "ifc2x3/IfcCableSegmentType.h"
#include "ifc2x3/IfcDuctSegmentType.h"
#include "ifc2x3/IfcMaterial.h"
#include "ifc2x3/IfcPipeSegmentType.h"
#include "ifc2x3/IfcPropertyReferenceValue.h"
#include "ifc2x3/IfcPropertySet.h"
#include "ifc2x3/IfcPropertySingleValue.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "model/mep/AirDuctStyleDescription.h"
#include "model/mep/CircuitStyleDescriptions.h"
#include "model/mep/MepPipeStyleDescription.h"

namespace aec {

namespace {

// Null sets are passed over, so callers can hand in the results of their makers unchecked.
template <class Type>
std::shared_ptr<Type> makeType(CProjectExportContext& context, const std::wstring& name,
                               std::initializer_list<std::shared_ptr<IfcPropertySet>> sets)
{
    auto type = context.insertOwnRoot<Type>();
    type->m_Name = name;
    for (const auto& set : sets)
        if (set)
            type->m_HasPropertySets.push_back(set);
    return type;
}

// The flow segment's type of a style, which is rigid until a segment turns up that isn't.
template <class Type, class Kind, class MakeType>
void addSegment(CProjectExportContext& context, std::shared_ptr<IfcRelDefinesByType>& relation, bool isStraight,
                const std::shared_ptr<IfcObject>& occurrence, MakeType make)
{
    // The relation is a reference into the caller's map: assigning it here is what makes the next
    // segment of the style find the type.
    if (!relation) {
        const std::shared_ptr<Type> type = make();
        type->m_PredefinedType = Kind(Kind::RIGIDSEGMENT);
        relation = ifc::CIfcRelationsMaker(context).createRelDefinesByType(type);
    }
    // One segment that isn't straight makes the type flexible for good: straight, bent, straight
    // ends as FLEXIBLESEGMENT. The cast is unchecked and relies on each map being used with one
    // class of type, as pipes and ducts have maps of their own.
    if (!isStraight)
        static_cast<Type&>(*relation->m_RelatingType).m_PredefinedType = Kind(Kind::FLEXIBLESEGMENT);
    relation->m_RelatedObjects.push_back(occurrence);
}

// With the host's number for it.
std::shared_ptr<IfcMaterial> exportMaterial(CProjectExportContext& context, const std::wstring& name,
                                            std::uint32_t number)
{
    // Called by addMaterial when a pair of name and number first comes up, so the number is
    // attached once to each material.
    auto material = context.insertEntity<IfcMaterial>();
    material->m_Name = name;

    ifc::CIfcPropertiesMaker numbers(context);
    numbers.addInteger(L"MaterialId", int(number));
    exportExtendedProperties(context, material, numbers);
    return material;
}

} // namespace

void CMepSegmentTypeExporter::addMaterial(ifc::CIfcPropertiesMaker& properties, const std::wstring& name,
                                          const std::wstring& materialName, std::uint32_t number)
{
    // Name and number form the key together. Two numbers with the same text give two materials,
    // each with its own MaterialId, while cables and cores that agree in both share one.
    std::shared_ptr<IfcMaterial>& material = m_materials[{materialName, number}];
    if (!material)
        material = exportMaterial(m_context, materialName, number);
    // The property is new for each set and carries the name that the set needs; the material
    // behind it is the shared one.
    auto reference = std::make_shared<IfcPropertyReferenceValue>();
    reference->m_Name = name;
    reference->m_UsageName = materialName;
    reference->m_PropertyReference = material;
    properties.addProperty(reference);
}

// The subscript adds a null relation for a new style, which addSegment fills. The lambda runs just
// in that case, so later segments don't read the style again.
void CMepSegmentTypeExporter::addPipe(std::uint32_t pipeStyleId, bool isStraight, const Occurrence& occurrence)
{
    addSegment<IfcPipeSegmentType, IfcPipeSegmentTypeEnum>(
        m_context, m_pipes[pipeStyleId], isStraight, occurrence, [&] {
            const CMepPipeStyleDescription style = m_context.getProjectStyles().getMepPipeStyle(pipeStyleId);
            ifc::CIfcPropertiesMaker properties(m_context);
            properties.addPositiveLength(L"OuterDiameter", style.getParameters().outerDiameter);
            properties.addPositiveLength(L"InnerDiameter", style.getParameters().innerDiameter);
            return makeType<IfcPipeSegmentType>(
                m_context, style.getName(),
                {properties.makePropertySet(L"Pset_PipeSegmentTypeCommon"),
                 ifc::makeUserAttributesPropertySet(style.getUserAttributes(), m_context)});
        });
}

void CMepSegmentTypeExporter::addDuct(std::uint32_t ductStyleId, bool isStraight, const Occurrence& occurrence)
{
    addSegment<IfcDuctSegmentType, IfcDuctSegmentTypeEnum>(
        m_context, m_ducts[ductStyleId], isStraight, occurrence, [&] {
            const CAirDuctStyleDescription style = m_context.getProjectStyles().getAirDuctStyle(ductStyleId);
            const DuctSectionParameters& section = style.getSectionParameters();
            // Whatever isn't circular is written as rectangular. A round duct of 200 gets 200 as
            // NominalDiameterOrWidth and no height; one of 300 by 150 gets 300 there and 150 as
            // NominalHeight.
            const bool isRound = section.section == eDuctSection::Circular;
            ifc::CIfcPropertiesMaker properties(m_context);
            properties.addEnumeratedValue(L"Shape", isRound ? L"ROUND" : L"RECTANGULAR");
            properties.addPositiveLength(L"NominalDiameterOrWidth", isRound ? section.diameter : section.width);
            if (!isRound)
                properties.addPositiveLength(L"NominalHeight", section.height);
            return makeType<IfcDuctSegmentType>(
                m_context, style.getName(),
                {properties.makePropertySet(L"Pset_DuctSegmentTypeCommon"),
                 ifc::makeUserAttributesPropertySet(style.getUserAttributes(), m_context)});
        });
}

// The length is part of the type here, so cables of one circuit style share a type just when their
// lengths agree within the metric tolerance.
void CMepSegmentTypeExporter::addCable(std::uint32_t circuitStyleId, double length, const Occurrence& occurrence)
{
    std::map<double, Relation>& types = m_cables[circuitStyleId];
    // The keys are plain doubles, and an exact search would miss lengths that differ by rounding.
    // So the search starts one tolerance lower and takes the first key from there, unless that is
    // really longer. With 1000 and 2500 known, a cable of 2500 finds its type, while one of 1800
    // also lands on 2500, which is too long, and gets a new type.
    auto known = types.lower_bound(length - aecmath::MetricPrecise::epsilon());
    if (known == types.end() || aecmath::MetricPrecise(known->first) > length) {
        const IAecStyleSource& styles = m_context.getProjectStyles();
        const CLineElectricalCircuitStyleDescription circuit = styles.getLineElectricalCircuitStyle(circuitStyleId);
        const ConductorParameters conductor =
            styles.getConductorStyle(circuit.getParameters().conductorStyleId).getParameters();
        ifc::CIfcPropertiesMaker properties(m_context);
        // A cable without length still gets a type, but one without this property.
        if (aecmath::MetricPrecise(length) > 0)
            properties.addPositiveLength(L"NominalLength", length);
        properties.addPositiveLength(L"NominalWidthOrDiameter", conductor.outerDiameter);
        properties.addValue(L"MaxOperatingTemperature",
                            IfcThermodynamicTemperatureMeasure(conductor.maxOperatingTemperature));
        addMaterial(properties, L"CableInsulationMaterial",
                    CConductorStyleDescription::getInsulationMaterialText(m_context.getNameProvider(),
                                                                          conductor.insulationMaterial),
                    conductor.insulationMaterial);

        const auto type = makeType<IfcCableSegmentType>(
            m_context, circuit.getName(), {properties.makePropertySet(L"Pset_CableSegmentTypeCableSegment")});
        type->m_PredefinedType = IfcCableSegmentTypeEnum(IfcCableSegmentTypeEnum::CABLESEGMENT);
        // The new entry takes the place of the failed search, so the line after the block serves
        // both cases.
        known = types.emplace(length, ifc::CIfcRelationsMaker(m_context).createRelDefinesByType(type)).first;
    }
    known->second->m_RelatedObjects.push_back(occurrence);
}

// Unlike a cable's type, that of a core says nothing of length, so the conductor style alone is
// the key, and cores of any length share the type.
void CMepSegmentTypeExporter::addCore(std::uint32_t conductorStyleId, const Occurrence& occurrence)
{
    Relation& relation = m_cores[conductorStyleId];
    if (!relation) {
        const CConductorStyleDescription style = m_context.getProjectStyles().getConductorStyle(conductorStyleId);
        const ConductorParameters& conductor = style.getParameters();
        ifc::CIfcPropertiesMaker properties(m_context);
        properties.addValue(L"CrossSectionalArea", IfcAreaMeasure(conductor.crossSectionalArea));
        addMaterial(properties, L"ConductorMaterial",
                    CConductorStyleDescription::getConductorMaterialText(m_context.getNameProvider(),
                                                                         conductor.conductorMaterial),
                    conductor.conductorMaterial);
        const auto type =
            makeType<IfcCableSegmentType>(m_context, style.getName(),
                                          {properties.makePropertySet(L"Pset_CableSegmentTypeConductorSegment"),
                                           ifc::makeUserAttributesPropertySet(style.getUserAttributes(), m_context)});
        // Cables and cores have the same class of type; this value tells them apart.
        type->m_PredefinedType = IfcCableSegmentTypeEnum(IfcCableSegmentTypeEnum::CONDUCTORSEGMENT);
        relation = ifc::CIfcRelationsMaker(m_context).createRelDefinesByType(type);
    }
    // Stands outside the block, so that the core that caused the type to be made is listed as
    // well.
    relation->m_RelatedObjects.push_back(occurrence);
}

} // namespace aec
