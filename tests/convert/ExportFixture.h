/*
 * Sets up an in-memory model and an export context with the project entities that exporters refer
 * to, so that a test can call one exporter on context and inspect the result in model. Ids come
 * from a counter instead of a random source, which makes them the same on each run.
 */
#pragma once

#include "base/RandomDevice.h"
#include "convert/export/PlacementExport.h"
#include "convert/export/ProjectExportContext.h"
#include "hostapi/IGuidGenerator.h"
#include "ifc2x3/IfcAxis2Placement3D.h"
#include "ifc2x3/IfcBuilding.h"
#include "ifc2x3/IfcGeometricRepresentationSubContext.h"
#include "ifc2x3/IfcLocalPlacement.h"
#include "ifc2x3/IfcOwnerHistory.h"
#include "ifc2x3/IfcPresentationLayerAssignment.h"

namespace aec::test {

// An export context with a building and nothing else, for tests of single exporters:
//
//     struct Walls : testing::Test, test::ExportFixture {};
class ExportFixture
{
public:
    // With what the exporter asks of the host.
    explicit ExportFixture(const ProjectServices& services = {}) : context(model, services, nullptr, m_guids)
    {
        CProjectExportContext::ProjectEntities entities;
        entities.ownerHistory = context.insertEntity<IfcOwnerHistory>();
        entities.geometricContext = context.insertEntity<IfcGeometricRepresentationContext>();
        entities.axisContext = context.insertEntity<IfcGeometricRepresentationSubContext>();
        entities.footPrintContext = context.insertEntity<IfcGeometricRepresentationSubContext>();
        entities.building = context.insertEntity<IfcBuilding>();
        entities.building->m_ObjectPlacement = ifc::createIfcLocalPlacement(context, nullptr);
        // Not inserted into the model here: it is to show up there once a shape is put on the
        // layer and finish has run.
        entities.presentationLayer = std::make_shared<IfcPresentationLayerAssignment>();
        context.setProjectEntities(entities);
    }

    template <class Entity>
    std::size_t count() const
    {
        return model->getEntities<Entity>().size();
    }

private:
    struct : IGuidGenerator
    {
        Guid generate() override { return offsetGuid({}, m_count++); }
        std::uint32_t m_count = 1;
    } m_guids;

public:
    // Stands after m_guids and before context, because members are initialised in the order of
    // declaration and context takes both.
    std::shared_ptr<IfcPPModel> model = std::make_shared<IfcPPModel>();
    CProjectExportContext context;
};

} // namespace aec::test
