#pragma once

#include "convert/export/ElementExport.h"
#include "convert/export/mep/DistributionPortsAssigner.h"
#include "convert/export/mep/IfcSystemExporter.h"
#include "model/elements/LevelIndex.h"
#include "model/mep/SystemGetter.h"

namespace aec {

// What the exporters of MEP objects share in one run.
struct MepExport
{
    explicit MepExport(const ElementExport& elementRun);

    // Gives the element what the object itself says of it, a place in the storey and in its systems. It has its
    // placement already.
    void addElement(const std::shared_ptr<IfcElement>& element, const IModelObject& object, std::uint32_t levelId);

    const ElementExport& run;
    CLevelIndex levels;
    CSystemGetter systemGetter;
    CIfcSystemExporter& systems; // of the whole export
    CDistributionPortsAssigner ports;
};

// Each has a file of its own.
void exportMepComponents(MepExport& mep); // all but pipes, ducts and circuits
void exportFlowSegments(MepExport& mep);

} // namespace aec
