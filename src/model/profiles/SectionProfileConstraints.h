/*
 * Models the constraints of a section as a class tree with one class for each type number,
 * together with the visitor that tells them apart. ConstraintKind sits between a concrete class
 * and its base and supplies number, item count, cloning, comparison and dispatch. A further kind
 * therefore needs its own class, a visit overload and a place in the list of createConstraint.
 * accept hands the concrete type to the visitor, whose defaults climb base by base, for example
 * from CHorizontalDistance over CDistance and CDimension to CConstraint.
 */
#pragma once

#include "base/Guid.h"
#include "kernel/Point.h"
#include "model/profiles/ProfileItems.h"

#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

namespace aec {

// Declared ahead because accept needs the name here, while the visitor's own defaults need the
// complete constraint classes.
class CSectionProfileConstraintVisitor;

namespace constraint {

// What ties pieces of a drawn section together: two of them are parallel, one is 120 long.
class CConstraint
{
public:
    using Items = std::vector<ProfileItemRef>;

    virtual ~CConstraint() = default;

    const Guid& getId() const { return m_id; }
    void setId(const Guid& id) { m_id = id; }

    // Copies the id as well; copyWithNewId gives the copy one of its own.
    virtual std::shared_ptr<CConstraint> clone() const = 0;
    std::shared_ptr<CConstraint> copyWithNewId() const;

    // The same constraint on the same items in the same order, whatever the ids are.
    virtual bool isEqual(const CConstraint& other) const = 0;
    // Stricter than isEqual: the result of copyWithNewId is equal to its source by isEqual, but
    // not by this operator.
    bool operator==(const CConstraint& other) const { return m_id == other.m_id && isEqual(other); }

    // Passes on only the type known at this level. ConstraintKind overrides it so that the
    // concrete type arrives at the visitor.
    virtual void accept(CSectionProfileConstraintVisitor& visitor);

    virtual std::uint32_t getType() const = 0;
    virtual std::size_t getRequiredItemsCount() const = 0;
    const Items& getItems() const { return m_items; }
    void setItems(const Items& items); // as many as the constraint takes
    void setItems(const ProfileItemRef& first, const ProfileItemRef& second) { setItems({first, second}); }
    void setItem(const ProfileItemRef& item) { setItems({item}); }
    // Reads without a check. That works before setItems too, because ConstraintKind fills the list
    // with one or two blank items at construction.
    const ProfileItemRef& getItem() const { return m_items[0]; }
    const ProfileItemRef& getFirstItem() const { return m_items[0]; }
    // Throws std::out_of_range for a kind that takes one item, such as CFixation.
    const ProfileItemRef& getSecondItem() const { return m_items.at(1); }

protected:
    CConstraint() = default;
    CConstraint(const CConstraint&) = default;
    CConstraint& operator=(const CConstraint&) = default;

    // Open to derived classes so that ConstraintKind can size it. setItems expects the same length
    // from then on.
    Items m_items;

private:
    Guid m_id;
};

// A constraint with a value, in mm or degrees, that the user sees and can name. An expression of other dimensions'
// names may give the value.
class CDimension : public CConstraint
{
public:
    // Leaves the value out, since its tolerance belongs to the concrete kind.
    // ConstraintKind::isEqual adds the value and the items.
    bool isEqual(const CConstraint& other) const override; // by texts and vector
    void accept(CSectionProfileConstraintVisitor& visitor) override { CConstraint::accept(visitor); }

    double getValue() const { return m_value; } // not a number until it is set
    void setValue(double value) { m_value = value; }
    const std::wstring& getName() const { return m_name; }
    const std::wstring& getText() const { return m_text; }
    const std::wstring& getExpression() const { return m_expression; } // empty: the value stands for itself
    // Only stores the strings. A new expression changes the value when
    // SectionProfileExpressionsCalculator next succeeds and is asked to update.
    void setTexts(const std::wstring& name, const std::wstring& text, const std::wstring& expression);
    const std::optional<MbVector>& getVector() const { return m_vector; }
    void setVector(const std::optional<MbVector>& vector) { m_vector = vector; }

    void setItemsAndValue(const ProfileItemRef& first, const ProfileItemRef& second, double value)
    {
        setItems(first, second);
        m_value = value;
    }
    void setItemsAndValue(const ProfileItemRef& item, double value)
    {
        setItem(item);
        m_value = value;
    }

private:
    // NaN marks a dimension without a value, which leaves 0 free as a real one. The expressions
    // calculator reports such a dimension as invalid, and the solver system builds no constraint
    // for it.
    double m_value = std::numeric_limits<double>::quiet_NaN();
    std::wstring m_name, m_text, m_expression;
    std::optional<MbVector> m_vector; // kept for the editor that drew the dimension
};

bool areValuesEqual(const CDimension& a, const CDimension& b, double tolerance);

// What the classes below have in common. `Self` is the class, `type` its number, `count` how many items it takes:
//
//     CParallelity()                       without id and items
//     CParallelity(first, second)          with a new id
//     CDistance(first, second, 120)        a dimension takes its value as well
template <class Self, class Base, std::uint32_t type, std::size_t count>
class ConstraintKind : public Base
{
public:
    // Hides the number of the base where kinds are stacked: CHorizontalDistance::c_type is 1,
    // although CDistance above it has 0.
    static constexpr std::uint32_t c_type = type;

    // The list gets its final length at once, so items can be read by position before they are
    // set. `this->` is needed because the member belongs to a base that depends on a template
    // parameter.
    ConstraintKind() { this->m_items.resize(count); }

    template <class... Values>
    explicit ConstraintKind(const ProfileItemRef& first, const Values&... values) : ConstraintKind()
    {
        // Overloads of add sort the remaining arguments: an item joins the list, a number becomes
        // the value. CDistance(a, b, 120) starts with {a}, adds b, then sets 120, and ends with
        // the items {a, b}.
        typename Base::Items items{first};
        (add(values, items), ...);
        // Comes after all arguments are sorted, because setItems asserts the count.
        // CParallelity(a) compiles but fails that assertion with one item instead of two.
        this->setItems(items);
        this->setId(createGuid());
    }

    // Goes through the copy constructor of Self, so fields that only Self has, such as the shift
    // of a distance, are copied too.
    std::shared_ptr<CConstraint> clone() const override { return std::make_shared<Self>(self()); }
    // Defined at the end of the file, where the visitor is a complete type.
    void accept(CSectionProfileConstraintVisitor& visitor) override;
    std::uint32_t getType() const override { return type; }
    std::size_t getRequiredItemsCount() const override { return count; }

    bool isEqual(const CConstraint& other) const override
    {
        const auto* same = dynamic_cast<const Self*>(&other);
        if (!same || this->getItems() != same->getItems())
            return false;
        // Has to be decided at compile time, as plain constraints have neither a value nor a
        // c_tolerance. CHorizontalDistance takes this branch as well, since its base CDistance
        // derives from CDimension, and it inherits the tolerance from there.
        if constexpr (std::is_base_of_v<CDimension, Base>)
            return CDimension::isEqual(other) && areValuesEqual(*this, *same, Self::c_tolerance);
        return true;
    }

private:
    // Valid only because each class below names itself as Self. A class that named another one
    // here would make the cast undefined behaviour.
    const Self& self() const { return static_cast<const Self&>(*this); }
    void add(const ProfileItemRef& item, typename Base::Items& items) { items.push_back(item); }
    // Compiled only when a number is really passed. Kinds without setValue can therefore share
    // this template as long as they are constructed from items alone.
    void add(double value, typename Base::Items&) { this->setValue(value); }
};

// How an editor draws a dimension is kept with it, and means nothing to the section.
// clang-format off
class CDistance : public ConstraintKind<CDistance, CDimension, 0, 2>
{
public:
    // Read by ConstraintKind::isEqual, also for the horizontal and vertical distances that derive
    // from this class.
    static constexpr double c_tolerance = 1e-6;
    using ConstraintKind::ConstraintKind;

    const MbVector& getDirection() const { return m_direction; }
    void setDirection(const MbVector& direction) { m_direction = direction; }
    double getShift() const { return m_shift; }
    void setShift(double shift) { m_shift = shift; }

private:
    MbVector m_direction;
    double m_shift = 0;
};
// Deriving from CDistance gives it the direction and shift, and lets a visitor that handles only
// CDistance receive it too.
class CHorizontalDistance final : public ConstraintKind<CHorizontalDistance, CDistance, 1, 2> { public: using ConstraintKind::ConstraintKind; };
class CVerticalDistance final : public ConstraintKind<CVerticalDistance, CDistance, 2, 2> { public: using ConstraintKind::ConstraintKind; };
// The plain kinds hold nothing beyond their items. Their numbers are what getType returns and
// createConstraint looks for, so two kinds must not share one.
class CHorizontalAlignment final : public ConstraintKind<CHorizontalAlignment, CConstraint, 3, 2> { public: using ConstraintKind::ConstraintKind; };
class CVerticalAlignment final : public ConstraintKind<CVerticalAlignment, CConstraint, 4, 2> { public: using ConstraintKind::ConstraintKind; };
class CParallelity final : public ConstraintKind<CParallelity, CConstraint, 5, 2> { public: using ConstraintKind::ConstraintKind; };
class CPerpendicularity final : public ConstraintKind<CPerpendicularity, CConstraint, 6, 2> { public: using ConstraintKind::ConstraintKind; };
class CHorizontality final : public ConstraintKind<CHorizontality, CConstraint, 7, 1> { public: using ConstraintKind::ConstraintKind; };
class CVerticality final : public ConstraintKind<CVerticality, CConstraint, 8, 1> { public: using ConstraintKind::ConstraintKind; };
class CLengthEquality final : public ConstraintKind<CLengthEquality, CConstraint, 9, 2> { public: using ConstraintKind::ConstraintKind; };
class CRadiusEquality final : public ConstraintKind<CRadiusEquality, CConstraint, 11, 2> { public: using ConstraintKind::ConstraintKind; };
// Its single item is looked up as a point by the solver, not as a curve.
class CFixation final : public ConstraintKind<CFixation, CConstraint, 14, 1> { public: using ConstraintKind::ConstraintKind; };
class CTangency final : public ConstraintKind<CTangency, CConstraint, 15, 2> { public: using ConstraintKind::ConstraintKind; };
// clang-format on

// The corner between two segments.
class CAngularDimension final : public ConstraintKind<CAngularDimension, CDimension, 10, 2>
{
public:
    // In degrees, like the value that it is applied to.
    static constexpr double c_tolerance = 1e-5;
    using ConstraintKind::ConstraintKind;

    double getMagnitude() const { return m_magnitude; }
    // Drops the sign, so -30 is kept as 30, and lowers the flag. A caller that wants both has to
    // call setMagnitudeFlag afterwards.
    void setMagnitude(double magnitude)
    {
        m_magnitude = std::abs(magnitude);
        m_magnitudeFlag = false;
    }
    bool getMagnitudeFlag() const { return m_magnitudeFlag; }
    // Can only raise the flag; a new magnitude lowers it again.
    void setMagnitudeFlag() { m_magnitudeFlag = true; }

private:
    double m_magnitude = 0;
    bool m_magnitudeFlag = false;
};

class CRadiusDimension final : public ConstraintKind<CRadiusDimension, CDimension, 12, 1>
{
public:
    static constexpr double c_tolerance = 1e-6;
    using ConstraintKind::ConstraintKind;

    const std::pair<double, double>& getParameters() const { return m_parameters; }
    void setParameters(double first, double second) { m_parameters = {first, second}; }

private:
    std::pair<double, double> m_parameters{0.5, 0};
};

class CDiameterDimension final : public ConstraintKind<CDiameterDimension, CDimension, 13, 1>
{
public:
    static constexpr double c_tolerance = 1e-6;
    using ConstraintKind::ConstraintKind;

    double getParameter() const { return m_parameter; }
    void setParameter(double parameter) { m_parameter = parameter; }

private:
    double m_parameter = 0.5;
};

// A new constraint by its number, with a new id and without items. Null for an unknown number.
std::shared_ptr<CConstraint> createConstraint(std::uint32_t type);

} // namespace constraint

// Work that depends on the kind of constraint. A kind that isn't handled goes to the class above it; the root does
// nothing.
class CSectionProfileConstraintVisitor
{
public:
    virtual ~CSectionProfileConstraintVisitor() = default;

    // A subclass that overrides some of these overloads hides the others by name. It needs a using
    // declaration for visit if they are to be called on the subclass itself.
    virtual void visit(constraint::CConstraint&) {}
    // The cast selects the overload of the base. Without it the call would choose this same
    // function again and never end.
    virtual void visit(constraint::CDimension& dimension) { visit(static_cast<constraint::CConstraint&>(dimension)); }
    virtual void visit(constraint::CDistance& distance) { visit(static_cast<constraint::CDimension&>(distance)); }
    // Goes through CDistance before CDimension, so one override for CDistance sees all three kinds
    // of distance, unless a narrower one is overridden as well.
    virtual void visit(constraint::CHorizontalDistance& distance)
    {
        visit(static_cast<constraint::CDistance&>(distance));
    }
    virtual void visit(constraint::CVerticalDistance& distance)
    {
        visit(static_cast<constraint::CDistance&>(distance));
    }
    virtual void visit(constraint::CHorizontalAlignment& other) { visit(static_cast<constraint::CConstraint&>(other)); }
    virtual void visit(constraint::CVerticalAlignment& other) { visit(static_cast<constraint::CConstraint&>(other)); }
    virtual void visit(constraint::CParallelity& other) { visit(static_cast<constraint::CConstraint&>(other)); }
    virtual void visit(constraint::CPerpendicularity& other) { visit(static_cast<constraint::CConstraint&>(other)); }
    virtual void visit(constraint::CHorizontality& other) { visit(static_cast<constraint::CConstraint&>(other)); }
    virtual void visit(constraint::CVerticality& other) { visit(static_cast<constraint::CConstraint&>(other)); }
    virtual void visit(constraint::CLengthEquality& other) { visit(static_cast<constraint::CConstraint&>(other)); }
    // The dimensions meet at CDimension, where a single override can treat angles, radii,
    // diameters and distances alike.
    virtual void visit(constraint::CAngularDimension& angle) { visit(static_cast<constraint::CDimension&>(angle)); }
    virtual void visit(constraint::CRadiusEquality& other) { visit(static_cast<constraint::CConstraint&>(other)); }
    virtual void visit(constraint::CRadiusDimension& radius) { visit(static_cast<constraint::CDimension&>(radius)); }
    virtual void visit(constraint::CDiameterDimension& other) { visit(static_cast<constraint::CDimension&>(other)); }
    virtual void visit(constraint::CFixation& other) { visit(static_cast<constraint::CConstraint&>(other)); }
    virtual void visit(constraint::CTangency& other) { visit(static_cast<constraint::CConstraint&>(other)); }
};

template <class Self, class Base, std::uint32_t type, std::size_t count>
void constraint::ConstraintKind<Self, Base, type, count>::accept(CSectionProfileConstraintVisitor& visitor)
{
    // Two choices are made here: the type Self selects the overload at compile time, and the
    // virtual call selects the visitor's override at run time. A kind without an overload of its
    // own would silently go to the one of its nearest base.
    visitor.visit(static_cast<Self&>(*this));
}

} // namespace aec
