#pragma once

#include "aecmath/Precise.h"
#include "model/core/ShapeClass.h"
#include "model/core/ShapeTypes.h"

#include <algorithm>
#include <tuple>

namespace aec {

// How members are compared: within the length tolerance where they are lengths.
template <class T>
bool areMembersEqual(const T& a, const T& b)
{
    if constexpr (requires { a->IsSame(*b); }) // shared geometry
        return a && b ? a->IsSame(*b) : !a && !b;
    else if constexpr (std::is_same_v<T, double> || std::is_same_v<T, MbRect>)
        return aecmath::isEqual(a, b);
    else
        return a == b;
}

// What drawings are made of: objects that are no more than some attributes and some values. Such a class names its
// values once, and copying and comparing follow from that:
//
//     class CTextShape final : public CAnnotationClass<CTextShape, CLevelBasedShape, ShapeTypes::TextShape>
//     {
//         static constexpr NewAttribute c_attributes[] = {...};
//         static auto members(auto& shape) { return std::tie(shape.m_width, shape.m_height, shape.m_text); }
//
// All its attributes count as its data, without those that hold its level and its styles. What a class can add:
//
//   c_idAttributes      attributes that refer to other objects, compared as ids
//   c_typeAttributes    attributes that objects of the same type have in common, styles among them
template <class Shape, class Base, const ShapeType& type>
class CAnnotationClass : public CShapeClass<Shape, Base, type>
{
public:
    bool isSameType(const IModelObject& other) const override
    {
        if constexpr (requires { Shape::c_typeAttributes; })
            return Base::isSameType(other) && hasSame(other, Shape::c_typeAttributes);
        else
            return Base::isSameType(other);
    }

    bool isEqualData(const IModelObject& other) const override
    {
        const auto* shape = shapeCast<Shape>(&other);
        if (!shape || !hasSameMembers(*shape))
            return false;
        if constexpr (requires { Shape::c_attributes; })
            for (const NewAttribute& attribute : Shape::c_attributes)
                if (isData(attribute.code) && !this->hasSameValues(other, {attribute.code}))
                    return false;
        return Base::isEqualData(other);
    }

    bool isEqualIds(const IModelObject& other) const override
    {
        if (!shapeCast<Shape>(&other))
            return false;
        if constexpr (requires { Shape::c_idAttributes; })
            if (!hasSame(other, Shape::c_idAttributes))
                return false;
        return Base::isEqualIds(other);
    }

    void copyDataTo(Shape& target) const
    {
        Base::copyDataTo(target);
        if constexpr (c_hasMembers)
            Shape::members(target) = Shape::members(self());
    }

protected:
    using CShapeClass<Shape, Base, type>::CShapeClass;

private:
    static constexpr bool c_hasMembers = requires(Shape & shape) { Shape::members(shape); };

    const Shape& self() const { return static_cast<const Shape&>(*this); }

    bool hasSameMembers(const Shape& other) const
    {
        if constexpr (c_hasMembers)
            return std::apply(
                [&](const auto&... mine) {
                    return std::apply([&](const auto&... its) { return (areMembersEqual(mine, its) && ...); },
                                      Shape::members(other));
                },
                Shape::members(self()));
        else
            return true;
    }

    template <std::size_t size>
    bool hasSame(const IModelObject& other, const eAttribute (&attributes)[size]) const
    {
        return std::all_of(std::begin(attributes), std::end(attributes),
                           [&](eAttribute attribute) { return this->hasSameValues(other, {attribute}); });
    }

    static constexpr bool isData(eAttribute attribute)
    {
        if constexpr (requires { Shape::c_idAttributes; })
            if (std::find(std::begin(Shape::c_idAttributes), std::end(Shape::c_idAttributes), attribute) !=
                std::end(Shape::c_idAttributes))
                return false;
        const auto styles = type.attributes.getStyles();
        return attribute != type.attributes.level &&
               std::none_of(styles.begin(), styles.end(),
                            [&](const StyleAttribute& style) { return style.attribute == attribute; });
    }
};

} // namespace aec
