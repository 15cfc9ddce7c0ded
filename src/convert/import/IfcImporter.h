/*
 * Declares the importer that reads an IFC stream into a project: import reads and parses, then
 * importModel converts.
 */
#pragma once

#include "convert/core/IfcImporterCreator.h"
#include "model/activities/ShapesMover.h"

class IfcPPModel;

namespace aec {

class CIfcImporter final : public IIfcImporter
{
public:
    CIfcImporter(const IModelObjectFactory* objectFactory, const CShapesMover& mover, IImportResultSink* resultSink);

    void import(const std::shared_ptr<std::istream>& source, const IProject* project) override;

private:
    void importModel(const std::shared_ptr<IfcPPModel>& model, const IProject& project) const;

    // The factory and the sink are borrowed and must outlive the importer.
    const IModelObjectFactory* m_objectFactory;
    CShapesMover m_mover;
    IImportResultSink* m_resultSink;
};

} // namespace aec
