/*
 * Places a layer set in an element by inserting one usage entity that refers to the shared set.
 * With an offset of -100 and a sense of 1, layers of 50 and 150 reach from -100 to -50 and from
 * there to 100.
 */
#include "convert/export/materials/LayerSetUsage.h"

#include "convert/export/ProjectExportContext.h"
#include "ifc2x3/IfcMaterialLayerSet.h"
#include "ifc2x3/IfcMaterialLayerSetUsage.h"

namespace aec {

std::shared_ptr<IfcMaterialLayerSetUsage> createLayerSetUsage(CProjectExportContext& context,
                                                              const std::shared_ptr<IfcMaterialLayerSet>& layerSet,
                                                              const IfcLayerSetDirectionEnum& axis, int sense,
                                                              double offset)
{
    auto usage = context.insertEntity<IfcMaterialLayerSetUsage>();
    usage->m_ForLayerSet = layerSet;
    usage->m_LayerSetDirection = axis;
    // Only the sign counts, and 0 falls to the negative side.
    usage->m_DirectionSense = sense > 0 ? IfcDirectionSenseEnum::POSITIVE : IfcDirectionSenseEnum::NEGATIVE;
    usage->m_OffsetFromReferenceLine = offset;
    return usage;
}

} // namespace aec
