#pragma once

#include "convert/core/IfcExporterCreator.h"

class IfcPPModel;

namespace aec {

class CIfcExporter final : public IIfcExporter
{
public:
    // Without a source of assemblies, or one for their geometry, the instances of assemblies are left out.
    CIfcExporter(const CIfcExportSettings* settings, const IShapeGeometrySourceFactory* geometrySourceFactory,
                 const IAssemblySource* assemblySource, const IModelObjectFactory* objectFactory,
                 IGuidGenerator* guidGenerator);

    void exportToIfc(const IProject* project, const boost::filesystem::path& target,
                     const CIfcExportSettings& settings) override;

private:
    void exportProject(const IProject& project, const std::shared_ptr<IfcPPModel>& model) const;

    const CIfcExportSettings* m_pSettings;
    const IShapeGeometrySourceFactory* m_geometrySourceFactory;
    const IAssemblySource* m_assemblySource;
    const IModelObjectFactory* m_objectFactory;
    IGuidGenerator* m_guidGenerator;
};

} // namespace aec
