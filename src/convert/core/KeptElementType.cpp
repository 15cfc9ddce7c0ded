#include "convert/core/KeptElementType.h"

#include "base/Text.h"
#include "convert/core/IfcObjectRelations.h"
#include "convert/core/IfcRelationsMaker.h"
#include "convert/core/ProjectExportContext.h"
#include "ifc2x3/EntityFactory.h"
#include "ifc2x3/IfcElementType.h"
#include "ifc2x3/IfcRelDefinesByType.h"
#include "ifc2x3/step/Input.h"
#include "ifc2x3/step/Output.h"
#include "ifc2x3/step/Schema.h"

namespace aec::ifc {

namespace {

using drawing::MeshValue;

constexpr MeshValue c_values[] = {MeshValue::TypeClass, MeshValue::TypeName, MeshValue::TypeKind, MeshValue::TypeLabel};

// The types of elements have no attributes of their own, or one: an enumeration behind the inherited attributes.
const step::Attribute* findKind(const IfcElementType& type)
{
    static const std::size_t inherited = step::entityClasses[IfcElementType::s_class]->attributes.size();
    const auto attributes = step::classOf(type).attributes;
    return attributes.size() > inherited ? &attributes.back() : nullptr;
}

void setKind(IfcElementType& type, const std::wstring& text)
{
    const step::Attribute* kind = findKind(type);
    if (!kind)
        return;
    const std::string value = common::toUtf8(text.empty() ? L".NOTDEFINED." : text);
    std::string line = "(";
    for (const step::Attribute& attribute : step::classOf(type).attributes)
        line += &attribute == kind ? value + ")" : "$,";
    const std::vector<step::Instance> noInstances;
    const step::InstanceIndex index(noInstances);
    const step::OnError ignore = [](const char*, const std::string&) {};
    step::Input(line.data() + line.size(), index, {}, ignore).readEntity(line.data(), type);
}

} // namespace

void keepElementType(const IfcObject& product, drawing::CIfcMeshShape::Values& values)
{
    const auto type = std::dynamic_pointer_cast<IfcElementType>(getRelatingType(product));
    if (!type)
        return;
    step::Output kind;
    if (const step::Attribute* attribute = findKind(*type))
        attribute->type->write(step::memberAt(*type, attribute->offset), kind);
    const std::wstring texts[] = {common::toWide(type->className()), textOf(type->m_Name), common::toWide(kind.text()),
                                  textOf(type->m_ElementType)};
    for (std::size_t i = 0; i < std::size(texts); ++i)
        if (!texts[i].empty())
            values.try_emplace(int(c_values[i]), texts[i]);
}

void CKeptElementTypeExporter::addOccurrence(const drawing::CIfcMeshShape& shape,
                                             const std::shared_ptr<IfcObject>& occurrence)
{
    Texts texts;
    for (const MeshValue value : c_values)
        texts.push_back(shape.getStringValue(value).value_or(L""));
    const auto [place, isNew] = m_types.try_emplace(texts);
    if (isNew)
        place->second = exportType(texts);
    if (place->second)
        place->second->m_RelatedObjects.push_back(occurrence);
}

std::shared_ptr<IfcRelDefinesByType> CKeptElementTypeExporter::exportType(const Texts& texts) const
{
    const auto type = std::dynamic_pointer_cast<IfcElementType>(makeIfcEntity(common::toUtf8(texts[0])));
    if (!type)
        return nullptr;
    setKind(*type, texts[2]);
    type->m_Name = texts[1].empty() ? texts[0] : texts[1]; // it must have one
    if (!texts[3].empty())
        type->m_ElementType = texts[3];
    else if (texts[2] == L".USERDEFINED.")
        type->m_ElementType = type->m_Name;
    m_context.insertRoot(type);
    return CIfcRelationsMaker(m_context).createRelDefinesByType(type);
}

} // namespace aec::ifc
