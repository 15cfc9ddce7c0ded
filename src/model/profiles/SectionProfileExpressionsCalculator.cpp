/*
 * Computes the values of dimensions from expressions that may refer to one another. calculate
 * first collects all dimensions with their names, then parses the expressions and links each
 * dimension to those that it names. sortByNeed puts them in an order in which values can be
 * computed; whatever can't be placed is in a ring or waits for one, and findRing picks out a ring
 * to report. Evaluation then follows the sorted order, and values go back into the dimensions only
 * at the end.
 */
#include "model/profiles/SectionProfileExpressionsCalculator.h"

#include "kernel/ExpressionTree.h"
#include "model/profiles/SectionProfileConstraints.h"
#include "model/profiles/UserDefinedSectionProfile.h"

#include <algorithm>
#include <deque>

namespace aec {

namespace {

// Lives for one call of calculate. The name table keeps the address of the variable and other
// entries point to the whole struct, so an entry must stay in place once it is stored.
struct Dimension
{
    std::size_t index; // among the constraints
    std::shared_ptr<constraint::CDimension> source;
    MbTreeVariable variable;
    std::unique_ptr<BTreeNode> expression; // null for a plain value
    std::vector<Dimension*> named;         // by the expression
    bool isUnset = false;                  // never got a value, or names one that didn't
};

class DimensionNames final : public ItEquVarCreator
{
public:
    // Keeps only the address, so the variable has to outlive the table. insert wouldn't do here,
    // as it keeps the earlier of two variables with one name.
    void add(const MbTreeVariable& variable) { m_variables.insert_or_assign(variable.GetName(), &variable); }
    const MbTreeVariable* FindVariable(const std::wstring& name) const override
    {
        const auto found = m_variables.find(name);
        return found == m_variables.end() ? nullptr : found->second;
    }

private:
    std::map<std::wstring, const MbTreeVariable*> m_variables;
};

// Puts every dimension behind those that it names, as far as rings allow.
std::vector<Dimension*> sortByNeed(std::deque<Dimension>& dimensions)
{
    std::vector<Dimension*> sorted;
    std::map<const Dimension*, std::size_t> waitsFor;
    std::map<const Dimension*, std::vector<Dimension*>> namedBy;
    for (Dimension& dimension : dimensions) {
        // Counts down to the moment when all named dimensions are placed. With a = b + c, b = c *
        // 2 and c = 5 the counts are 2, 1 and 0: c is placed first, which brings b to 0 and a to
        // 1, then b releases a. One that names itself never gets to 0.
        waitsFor[&dimension] = dimension.named.size();
        for (const Dimension* named : dimension.named)
            namedBy[named].push_back(&dimension);
        if (dimension.named.empty())
            sorted.push_back(&dimension);
    }
    // Walks by index because the loop appends to the vector it walks, which would invalidate
    // iterators.
    for (std::size_t i = 0; i < sorted.size(); ++i)
        for (Dimension* next : namedBy[sorted[i]])
            if (--waitsFor[next] == 0)
                sorted.push_back(next);
    return sorted;
}

// Follows the names from a dimension that waits for others until one comes again.
std::vector<std::wstring> findRing(const std::deque<Dimension>& dimensions, const std::vector<Dimension*>& sorted)
{
    // True for members of a ring and for those that wait behind one.
    const auto isInTheWay = [&](const Dimension* dimension) {
        return std::find(sorted.begin(), sorted.end(), dimension) == sorted.end();
    };
    std::vector<const Dimension*> way;
    for (const Dimension& dimension : dimensions)
        if (way.empty() && isInTheWay(&dimension))
            way.push_back(&dimension);
    // Needs at least one dimension that wasn't sorted. Such a dimension always names another of
    // its sort, or its count would have reached 0, so the search below finds one, and as their
    // number is finite, one must come again.
    for (;;) {
        const auto& named = way.back()->named;
        const Dimension* next = *std::find_if(named.begin(), named.end(), isInTheWay);
        const auto again = std::find(way.begin(), way.end(), next);
        if (again == way.end()) {
            way.push_back(next);
            continue;
        }
        std::vector<std::wstring> names;
        // Drops the way that led into the ring: after a, b, c and then b again, the names are b
        // and c.
        std::transform(again, way.end(), std::back_inserter(names),
                       [](const Dimension* dimension) { return dimension->variable.GetName(); });
        return names;
    }
}

} // namespace

bool SectionProfileExpressionsCalculator::calculate(bool updatesValues)
{
    m_independent.clear();
    m_dependent.clear();
    m_invalid.clear();
    m_ring.clear();

    std::deque<Dimension> dimensions; // which stay where they are
    DimensionNames names;
    const auto& constraints = m_profile.getConstraints();
    for (std::size_t i = 0; i < constraints.size(); ++i) {
        const auto source = std::dynamic_pointer_cast<constraint::CDimension>(constraints[i]);
        if (!source)
            continue;
        // For an expression the old value is only a placeholder. It is replaced before anything
        // that names this dimension is evaluated.
        dimensions.push_back({i, source, MbTreeVariable(source->getName(), source->getValue()), nullptr, {}});
        dimensions.back().isUnset = source->getExpression().empty() && !std::isfinite(source->getValue());
        names.add(dimensions.back().variable);
    }

    bool isSound = true;
    for (Dimension& dimension : dimensions) {
        if (dimension.source->getExpression().empty())
            continue;
        // Waits until all names are known, since an expression may name a dimension further down
        // the list. A failure doesn't end the loop, so all unreadable expressions are reported
        // together.
        dimension.expression = CreateBTreeForExpression(dimension.source->getExpression(), names);
        if (!dimension.expression) {
            m_invalid.insert(dimension.index);
            isSound = false;
            continue;
        }
        std::vector<const MbTreeVariable*> variables;
        dimension.expression->GetVariables(variables);
        // Compares addresses rather than names, and adds an entry once however often the
        // expression uses it. For a + a the dimension thus waits for one, which is what sortByNeed
        // counts down.
        for (Dimension& other : dimensions)
            if (std::find(variables.begin(), variables.end(), &other.variable) != variables.end())
                dimension.named.push_back(&other);
    }
    if (!isSound)
        return false;

    const std::vector<Dimension*> sorted = sortByNeed(dimensions);
    const bool hasRing = sorted.size() < dimensions.size();
    for (const Dimension& dimension : dimensions) {
        for (const Dimension* named : dimension.named)
            m_dependent[dimension.index].insert(named->index);
        // An expression without names, such as 2 * 60, counts as independent too.
        if (dimension.named.empty() && !dimension.isUnset && !hasRing)
            m_independent.insert(dimension.index);
    }
    if (hasRing) {
        m_ring = findRing(dimensions, sorted);
        return false;
    }

    bool hasAllValues = true;
    // What a dimension names is finished before it, so an absent value spreads in one pass: with a
    // unset, b = a * 2 and c = b + 1 become unset as well.
    for (Dimension* dimension : sorted) {
        for (const Dimension* named : dimension->named)
            dimension->isUnset |= named->isUnset;
        if (dimension->expression && !dimension->isUnset)
            dimension->variable.SetValue(dimension->expression->GetValue());
        // Both cases are reported as invalid, but only a value that was computable and isn't
        // finite makes the calculation fail.
        if (dimension->isUnset || !std::isfinite(dimension->variable.GetValue())) {
            m_invalid.insert(dimension->index);
            hasAllValues &= dimension->isUnset;
        }
    }
    // Waits for the whole pass, so a failure leaves the old values in place. The dimensions are
    // shared with the profile, which is why they can be changed although the profile is const
    // here.
    if (hasAllValues && updatesValues)
        for (const Dimension& dimension : dimensions)
            if (!dimension.isUnset)
                dimension.source->setValue(dimension.variable.GetValue());
    return hasAllValues;
}

} // namespace aec
