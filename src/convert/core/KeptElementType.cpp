/*
 * Carries the type object of a product through a mesh shape. On import its texts become values of
 * the shape; on export CKeptElementTypeExporter collects them again and makes one type entity and
 * relation for each distinct set of texts, to which the occurrences are added.
 */
#include "convert/core/KeptElementType.h"

#include "base/Text.h"
#include "convert/core/IfcObjectRelations.h"
#include "convert/core/IfcPredefinedType.h"
#include "convert/core/IfcRelationsMaker.h"
#include "convert/core/ProjectExportContext.h"
#include "ifc2x3/EntityFactory.h"
#include "ifc2x3/IfcElementType.h"
#include "ifc2x3/IfcRelDefinesByType.h"

namespace aec::ifc {

namespace {

using drawing::MeshValue;

// The order is a contract: keepElementType lists its texts in it, and exportType takes them by
// index, 0 for the class, 1 the name, 2 the kind and 3 the label.
constexpr MeshValue c_values[] = {MeshValue::TypeClass, MeshValue::TypeName, MeshValue::TypeKind, MeshValue::TypeLabel};

} // namespace

void keepElementType(const IfcObject& product, drawing::CIfcMeshShape::Values& values)
{
    const auto type = std::dynamic_pointer_cast<IfcTypeProduct>(getRelatingType(product));
    if (!type)
        return;
    const auto* elementType = dynamic_cast<const IfcElementType*>(type.get());
    const std::wstring texts[] = {common::toWide(type->className()), textOf(type->m_Name), getTypeKindText(*type),
                                  elementType ? textOf(elementType->m_ElementType) : std::wstring()};
    // A value that is already there stays, as try_emplace doesn't overwrite.
    for (std::size_t i = 0; i < std::size(texts); ++i)
        if (!texts[i].empty())
            values.try_emplace(int(c_values[i]), texts[i]);
}

void CKeptElementTypeExporter::addOccurrence(const drawing::CIfcMeshShape& shape,
                                             const std::shared_ptr<IfcObject>& occurrence)
{
    Texts texts;
    // A missing value becomes an empty text, so that the indices hold.
    for (const MeshValue value : c_values)
        texts.push_back(shape.getStringValue(value).value_or(L""));
    // Null when the first text names no type product; the occurrence then gets no relation.
    if (const auto& type = getOrMake(m_types, texts, [&] { return exportType(texts); }))
        type->m_RelatedObjects.push_back(occurrence);
}

std::shared_ptr<IfcRelDefinesByType> CKeptElementTypeExporter::exportType(const Texts& texts) const
{
    const auto type = std::dynamic_pointer_cast<IfcTypeProduct>(makeIfcEntity(common::toUtf8(texts[0])));
    if (!type)
        return nullptr;
    type->m_Name = texts[1].empty() ? texts[0] : texts[1]; // it must have one
    if (const auto elementType = std::dynamic_pointer_cast<IfcElementType>(type); elementType && !texts[3].empty())
        elementType->m_ElementType = texts[3];
    // Needs the name and label set before: a user-defined kind without a label takes the name.
    setTypeKind(*type, texts[2]);
    m_context.insertRoot(type);
    return CIfcRelationsMaker(m_context).createRelDefinesByType(type);
}

} // namespace aec::ifc
