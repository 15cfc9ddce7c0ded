#pragma once

#include "ifc2x3/Forward.h"
#include "model/elements/IfcMeshShape.h"

#include <map>
#include <memory>

namespace aec {

class CProjectExportContext;

namespace ifc {

// What a mesh shape keeps of the type object of its product: the class, the kind and the name.
void keepElementType(const IfcObject& product, drawing::CIfcMeshShape::Values& values);

// Writes these types again, one for all products that had an equal one.
class CKeptElementTypeExporter
{
public:
    explicit CKeptElementTypeExporter(CProjectExportContext& context) : m_context(context) {}

    void addOccurrence(const drawing::CIfcMeshShape& shape, const std::shared_ptr<IfcObject>& occurrence);

private:
    using Texts = std::vector<std::wstring>;

    std::shared_ptr<IfcRelDefinesByType> exportType(const Texts& texts) const;

    CProjectExportContext& m_context;
    std::map<Texts, std::shared_ptr<IfcRelDefinesByType>> m_types;
};

} // namespace ifc
} // namespace aec
