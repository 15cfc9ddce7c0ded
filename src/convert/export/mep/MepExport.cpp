/*
 * Sets up what the MEP exporters share and runs them on it, components before flow segments.
 * Members are initialized in the order of their declaration and later ones use earlier ones, as
 * ports uses run, systemGetter and systems, so reordering the struct would break the constructor.
 */
#include "convert/export/mep/MepExport.h"

#include "convert/export/IfcUserAttributesExporter.h"
#include "ifc2x3/IfcElement.h"
#include "ifc2x3/IfcPropertySet.h"
#include "model/core/ModelObject.h"

namespace aec {

MepExport::MepExport(const ElementExport& elementRun)
    : run(elementRun),
      levels(run.objects),
      systemGetter(run.objects, run.context.getProjectStyles(), *run.connectors),
      systems(run.context.keep<CIfcSystemExporter>(run.context)),
      ports(run, systemGetter, systems)
{}

void MepExport::addElement(const std::shared_ptr<IfcElement>& element, const IModelObject& object,
                           std::uint32_t levelId)
{
    run.addElement(element, object, levelId);
    ifc::exportUserAttributes(element, object, run.context);
    // An object in several systems joins each of them.
    for (const std::uint32_t id : systemGetter.getSystemStyleIdSet(&object))
        systems.addElementToSystem(element, id);
}

// Runs after all building elements.
void exportMepElements(const ElementExport& run)
{
    MepExport mep(run);
    exportMepComponents(mep);
    exportFlowSegments(mep);
}

} // namespace aec
