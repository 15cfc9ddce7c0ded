#pragma once

#include "convert/export/ElementExport.h"
#include "convert/export/geometry/RebarBodies.h"

namespace aec {

namespace drawing {
class CRebar;
}

// Writes bars, those of the model and those that lie in reinforced elements.
class CIfcRebarExporter
{
public:
    explicit CIfcRebarExporter(const ElementExport& run)
        : m_run(run), m_bodies(run.context.keep<CRebarBodies>(run.context))
    {}

    void exportRebar(const drawing::CRebar& rebar);

private:
    const ElementExport& m_run;
    CRebarBodies& m_bodies; // of the whole export
};

} // namespace aec
