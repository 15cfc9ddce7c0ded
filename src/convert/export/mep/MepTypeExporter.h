#pragma once

#include "hostapi/StyleType.h"
#include "ifc2x3/Forward.h"

#include <map>
#include <memory>

struct MbCube;

namespace aec {

class CProjectExportContext;
class IAecStyleSource;
class IStyleTemplateSource;

// Round the body of a style, in its own axes. Empty for a style without one.
MbCube getStyleBox(const IAecStyleSource& styles, eStyleType type, std::uint32_t styleId);

// The types of MEP components and equipment: one for each style, for all objects of that style. Pipes, ducts and cables
// have theirs in MepSegmentTypeExporter.h.
//
//     CMepTypeExporter types(run.context, run.styleTemplates);
//     if (const auto product = types.makeOccurrence(eStyleType::ePipeAccessoryStyle, valve.getStyleId())) {
//         run.context.insertRoot(product);
//         run.addElement(product, valve, levelId);
//         types.addOccurrence(eStyleType::ePipeAccessoryStyle, valve.getStyleId(), product);
//     }
class CMepTypeExporter
{
public:
    CMepTypeExporter(CProjectExportContext& context, const IStyleTemplateSource* templates)
        : m_context(context), m_templates(templates)
    {}

    // A product of the class that goes with the type: IfcFlowMovingDevice for a pump. It has no attributes yet, but for
    // the function of a distribution board. Null for a style that has no place in a file.
    std::shared_ptr<IfcDistributionElement> makeOccurrence(eStyleType type, std::uint32_t styleId);

    // Boards have no type; for them nothing happens.
    void addOccurrence(eStyleType type, std::uint32_t styleId, const std::shared_ptr<IfcObject>& occurrence);

private:
    std::shared_ptr<IfcRelDefinesByType> exportType(eStyleType type, std::uint32_t styleId);

    CProjectExportContext& m_context;
    const IStyleTemplateSource* m_templates;
    std::map<std::pair<eStyleType, std::uint32_t>, std::shared_ptr<IfcRelDefinesByType>> m_types;
};

} // namespace aec
