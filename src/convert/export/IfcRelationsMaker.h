#pragma once

#include "ifc2x3/Forward.h"

#include <memory>
#include <vector>

namespace aec {

class CProjectExportContext;

namespace ifc {

// Ties exported entities together. Every call makes a relation of its own and puts it into the model; a relation
// without members isn't made. Make one where you need it: it holds nothing but the context.
class CIfcRelationsMaker
{
public:
    explicit CIfcRelationsMaker(CProjectExportContext& context) : m_context(context) {}

    void createRelAggregates(const std::shared_ptr<IfcObjectDefinition>& whole,
                             const std::shared_ptr<IfcObjectDefinition>& part) const;
    void createRelAggregates(const std::shared_ptr<IfcObjectDefinition>& whole,
                             std::vector<std::shared_ptr<IfcObjectDefinition>> parts) const;

    // A null set, as the makers of empty sets return it, leaves no trace.
    void createRelDefinesByProperties(const std::shared_ptr<IfcObject>& object,
                                      const std::shared_ptr<IfcPropertySetDefinition>& set) const;
    // Add the objects of the type to the relation's RelatedObjects. It gets into the file when it has some.
    std::shared_ptr<IfcRelDefinesByType> createRelDefinesByType(const std::shared_ptr<IfcTypeObject>& type) const;
    void createRelAssociatesMaterial(const std::shared_ptr<IfcRoot>& object, const IfcMaterialSelect& material) const;

    void createRelContainedInSpatialStructure(const std::shared_ptr<IfcProduct>& element,
                                              const std::shared_ptr<IfcSpatialStructureElement>& structure) const;
    std::shared_ptr<IfcRelReferencedInSpatialStructure>
    createRelReferencedInSpatialStructure(const std::shared_ptr<IfcProduct>& element,
                                          const std::shared_ptr<IfcSpatialStructureElement>& structure) const;

    void createRelVoidsElement(const std::shared_ptr<IfcElement>& element,
                               const std::shared_ptr<IfcFeatureElementSubtraction>& opening) const;
    void createRelFillsElement(const std::shared_ptr<IfcElement>& filling,
                               const std::shared_ptr<IfcOpeningElement>& opening) const;
    void createRelConnectsPathElements(const std::shared_ptr<IfcElement>& relating,
                                       const IfcConnectionTypeEnum& relatingConnection,
                                       const std::shared_ptr<IfcElement>& related,
                                       const IfcConnectionTypeEnum& relatedConnection) const;
    void createRelConnectsPortToElement(const std::shared_ptr<IfcPort>& port,
                                        const std::shared_ptr<IfcElement>& element) const;
    void createRelConnectsPorts(const std::shared_ptr<IfcPort>& related,
                                const std::shared_ptr<IfcPort>& relating) const;

private:
    CProjectExportContext& m_context;
};

} // namespace ifc
} // namespace aec
