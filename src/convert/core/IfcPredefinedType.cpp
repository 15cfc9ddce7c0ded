/*
 * Reads and writes the attributes that tell the kind of a product or of a type object, as STEP
 * text. For products, visitType picks the member by entity class, and the getter and the setter
 * both pass it a lambda. Type objects go by the schema instead: what their class lists behind the
 * common attributes is the kind, written by step::Output and read back by parsing an entity line
 * made up for it.
 */
#include "convert/core/IfcPredefinedType.h"

#include "base/Text.h"
#include "ifc2x3/IfcCovering.h"
#include "ifc2x3/IfcElectricDistributionPoint.h"
#include "ifc2x3/IfcElementAssembly.h"
#include "ifc2x3/IfcElementType.h"
#include "ifc2x3/IfcFooting.h"
#include "ifc2x3/IfcPile.h"
#include "ifc2x3/IfcProxy.h"
#include "ifc2x3/IfcRailing.h"
#include "ifc2x3/IfcRamp.h"
#include "ifc2x3/IfcRoof.h"
#include "ifc2x3/IfcSlab.h"
#include "ifc2x3/IfcStair.h"
#include "ifc2x3/IfcTransportElement.h"
#include "ifc2x3/step/Input.h"
#include "ifc2x3/step/Output.h"
#include "ifc2x3/step/Schema.h"

namespace aec::ifc {

namespace {

// Calls the function with the attribute, if the class has one.
template <class Function>
void visitType(IfcProduct& product, const Function& function)
{
    // The casts are unchecked and rest on m_entity_enum naming the object's class. The function
    // gets a different attribute type from each case, so it has to be generic.
    switch (product.m_entity_enum) {
    case IFCCOVERING:
        return function(static_cast<IfcCovering&>(product).m_PredefinedType);
    case IFCELECTRICDISTRIBUTIONPOINT:
        return function(static_cast<IfcElectricDistributionPoint&>(product).m_DistributionPointFunction);
    case IFCELEMENTASSEMBLY:
        return function(static_cast<IfcElementAssembly&>(product).m_PredefinedType);
    case IFCFOOTING:
        return function(static_cast<IfcFooting&>(product).m_PredefinedType);
    case IFCPILE:
        return function(static_cast<IfcPile&>(product).m_PredefinedType);
    case IFCPROXY:
        return function(static_cast<IfcProxy&>(product).m_ProxyType);
    case IFCRAILING:
        return function(static_cast<IfcRailing&>(product).m_PredefinedType);
    case IFCRAMP:
        return function(static_cast<IfcRamp&>(product).m_ShapeType);
    case IFCROOF:
        return function(static_cast<IfcRoof&>(product).m_ShapeType);
    case IFCSLAB:
        return function(static_cast<IfcSlab&>(product).m_PredefinedType);
    case IFCSTAIR:
        return function(static_cast<IfcStair&>(product).m_ShapeType);
    case IFCTRANSPORTELEMENT:
        return function(static_cast<IfcTransportElement&>(product).m_OperationType);
    default:
        return;
    }
}

// How many attributes a type has before those that say its kind.
std::size_t countCommonAttributes(const IfcTypeProduct& type)
{
    // The count serves as an offset into the attributes of the derived class, which works because
    // inherited ones come first. In IFC2x3 it is 8 for a type product and 9 for an element type,
    // which adds ElementType.
    const bool isElementType = dynamic_cast<const IfcElementType*>(&type) != nullptr;
    return step::entityClasses[isElementType ? IfcElementType::s_class : IfcTypeProduct::s_class]->attributes.size();
}

} // namespace

std::wstring getPredefinedTypeText(const IfcProduct& product)
{
    std::wstring text;
    // visitType takes a mutable product for the setter's sake; this lambda only reads, so the
    // const_cast changes nothing.
    visitType(const_cast<IfcProduct&>(product), [&](const auto& attribute) {
        if (attribute != nullptr)
            text = common::toWide(attribute->getStepText());
    });
    return text;
}

void setPredefinedType(IfcProduct& product, const std::wstring& text)
{
    // The enumeration is deduced from the attribute, so each class parses the text by its own
    // list: ".FLOOR." is a slab type, but a covering gets NOTDEFINED for it.
    visitType(product, [&]<class Enumeration>(IfcPPOptional<Enumeration>& attribute) {
        const auto type = Enumeration::createObjectFromSTEP(text);
        attribute = type ? *type : Enumeration(Enumeration::NOTDEFINED);
    });
    // Read back instead of testing the text, because the class may have no such attribute or its
    // enumeration may not know the text.
    if (getPredefinedTypeText(product) != L".USERDEFINED.")
        return;
    if (textOf(product.m_ObjectType).empty())
        product.m_ObjectType = textOf(product.m_Name);
    // Comes last, as it copies the ObjectType that may just have been filled from the name.
    if (product.m_entity_enum == IFCELECTRICDISTRIBUTIONPOINT)
        static_cast<IfcElectricDistributionPoint&>(product).m_UserDefinedFunction = textOf(product.m_ObjectType);
}

bool hasTypeKind(const IfcTypeProduct& type)
{
    return std::ranges::any_of(step::classOf(type).attributes.subspan(countCommonAttributes(type)),
                               [&](const step::Attribute& attribute) {
                                   // The written text is thrown away; only the result counts,
                                   // which tells whether the attribute is set.
                                   step::Output value;
                                   return attribute.type->write(step::memberAt(type, attribute.offset), value);
                               });
}

std::wstring getTypeKindText(const IfcTypeProduct& type)
{
    std::string texts;
    for (const step::Attribute& attribute : step::classOf(type).attributes.subspan(countCommonAttributes(type))) {
        step::Output value;
        const bool isSet = attribute.type->write(step::memberAt(type, attribute.offset), value);
        // An unset attribute still takes its place, so the texts keep the order and number that
        // setTypeKind needs to put them back.
        texts += (texts.empty() ? "" : ",") + (isSet ? value.text() : ".NOTDEFINED.");
    }
    return common::toWide(texts);
}

void setTypeKind(IfcTypeProduct& type, const std::wstring& text)
{
    if (text.empty())
        return;
    // Stands for the entity's argument list, with a $ for each common attribute. A covering type
    // with ".CEILING." gets nine of them and then the text.
    std::string line = "(";
    for (std::size_t i = 0; i < countCommonAttributes(type); ++i)
        line += "$,";
    line += common::toUtf8(text) + ")";
    const std::vector<step::Instance> noInstances;
    // The line refers to no other entity, so the index may be empty.
    const step::InstanceIndex index(noInstances);
    const step::OnError ignore = [](const char*, const std::string&) {};
    step::Input(line.data() + line.size(), index, {}, ignore).readEntity(line.data(), type);
    if (auto* elementType = dynamic_cast<IfcElementType*>(&type))
        if (text == L".USERDEFINED." && textOf(elementType->m_ElementType).empty())
            elementType->m_ElementType = textOf(type.m_Name);
}

} // namespace aec::ifc
