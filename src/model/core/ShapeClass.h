#pragma once

#include "model/core/ModelObject.h"
#include "model/core/ShapeVisitor.h"

namespace aec {

// An attribute that every new object of a class has, with the host's default value or its initial one.
struct NewAttribute
{
    enum Value
    {
        Default,
        Initial
    };

    eAttribute code;
    Value value;

    constexpr NewAttribute(eAttribute attribute, Value from = Default) : code(attribute), value(from) {}
};

// What all concrete object classes have in common; `Shape` is the class itself, `Base` the class above it, `type` its
// row of ShapeTypes. The example stands at CModelObject. What a class can add:
//
//   c_attributes       the attributes of a new object, fetched from the host in this order
//   copyDataTo(Shape&) for cloneData, when the class has data beside its attributes
//   makeNew()          for cloneData, when the constructor takes more than the host
//
// An abstract class derives from its base directly and only names its code, so that shapeCast finds it:
// static constexpr TypeCode c_typeCode = BaseTypes::LinearShape.
template <class Shape, class Base, const ShapeType& type>
class CShapeClass : public Base
{
public:
    static constexpr TypeCode c_typeCode = type.code;

    template <class... Arguments>
    explicit CShapeClass(const ObjectHost& host, Arguments&&... arguments)
        : Base(host, std::forward<Arguments>(arguments)...)
    {
        if constexpr (requires { Shape::c_attributes; }) {
            for (const NewAttribute& attribute : Shape::c_attributes) {
                if (attribute.value == NewAttribute::Default)
                    Base::resetAttributeToDefault(attribute.code);
                else
                    Base::resetAttribute(attribute.code);
            }
        }
        if constexpr (c_hasStyles)
            Base::registerStyleUser(type);
    }

    CShapeClass(const CShapeClass& other) : Base(other)
    {
        if constexpr (c_hasStyles)
            Base::registerStyleUser(type);
    }

    CShapeClass& operator=(const CShapeClass&) = default;

    ~CShapeClass() override
    {
        if constexpr (c_hasStyles)
            Base::unregisterStyleUser(type);
    }

    const ShapeType& getShapeType() const override { return type; }

    std::unique_ptr<IModelObject> clone() const override { return std::make_unique<Shape>(self()); }

    std::unique_ptr<IModelObject> cloneData() const override
    {
        std::unique_ptr<Shape> copy = self().makeNew();
        self().copyDataTo(*copy);
        return copy;
    }

    void assign(const IModelObject& source) override
    {
        if (&source != this)
            static_cast<Shape&>(*this) = dynamic_cast<const Shape&>(source);
    }

    void accept(IConstShapeVisitor& visitor) const override { visit(visitor, self()); }
    void accept(IShapeVisitor& visitor) override { visit(visitor, static_cast<Shape&>(*this)); }

    std::unique_ptr<Shape> makeNew() const { return std::make_unique<Shape>(this->getHost()); }

private:
    static constexpr bool c_hasStyles = requires(Base & base) { base.registerStyleUser(type); };

    const Shape& self() const { return static_cast<const Shape&>(*this); }

    template <class Visitor, class Object>
    static void visit(Visitor& visitor, Object& object)
    {
        if constexpr (requires { visitor.visit(object); })
            visitor.visit(object);
    }
};

} // namespace aec
