/*
 * Gives constraints their copying, comparing and creating by number. Comparing a dimension takes
 * two steps: its texts and vector are compared here, its value through areValuesEqual with the
 * tolerance of the concrete kind. A constraint created from its number starts with a fresh id and
 * blank items, which the caller sets afterwards.
 */
#include "model/profiles/SectionProfileConstraints.h"

#include "aecmath/Precise.h"
#include "base/Assertion.h"

namespace aec::constraint {

std::shared_ptr<CConstraint> CConstraint::copyWithNewId() const
{
    // The clone carries the old id along, so the id has to be replaced before the copy leaves.
    auto copy = clone();
    copy->setId(createGuid());
    return copy;
}

void CConstraint::accept(CSectionProfileConstraintVisitor& visitor)
{
    visitor.visit(*this);
}

void CConstraint::setItems(const Items& items)
{
    AEC_ASSERT(items.size() == getRequiredItemsCount());
    m_items = items;
}

bool CDimension::isEqual(const CConstraint& other) const
{
    const auto* dimension = dynamic_cast<const CDimension*>(&other);
    return dimension && m_name == dimension->m_name && m_text == dimension->m_text &&
           m_expression == dimension->m_expression && m_vector.has_value() == dimension->m_vector.has_value() &&
           (!m_vector || aecmath::isEqual(*m_vector, *dimension->m_vector));
}

void CDimension::setTexts(const std::wstring& name, const std::wstring& text, const std::wstring& expression)
{
    m_name = name;
    m_text = text;
    m_expression = expression;
}

bool areValuesEqual(const CDimension& a, const CDimension& b, double tolerance)
{
    // NaN is unequal even to itself, so two dimensions without a value need their own test to
    // count as the same.
    const bool areUnset = std::isnan(a.getValue()) && std::isnan(b.getValue());
    return areUnset || aecmath::isEqual(a.getValue(), b.getValue(), tolerance);
}

namespace {

template <class... Kinds>
std::shared_ptr<CConstraint> make(std::uint32_t type)
{
    // The fold tries the kinds one after another, and as their numbers differ, at most one is
    // built. 5 makes a CParallelity; 16 matches none and leaves the result null.
    std::shared_ptr<CConstraint> result;
    ((Kinds::c_type == type && (result = std::make_shared<Kinds>())), ...);
    return result;
}

} // namespace

std::shared_ptr<CConstraint> createConstraint(std::uint32_t type)
{
    const auto constraint =
        make<CDistance, CHorizontalDistance, CVerticalDistance, CHorizontalAlignment, CVerticalAlignment, CParallelity,
             CPerpendicularity, CHorizontality, CVerticality, CLengthEquality, CAngularDimension, CRadiusEquality,
             CRadiusDimension, CDiameterDimension, CFixation, CTangency>(type);
    if (constraint)
        constraint->setId(createGuid());
    return constraint;
}

} // namespace aec::constraint
