/*
 * Describes the outcome of checks as sets of valid, invalid and degenerate ids behind one
 * interface. A single result stores its sets, while a complex one keeps shared results and unites
 * their answers on demand, so callers needn't know which of the two they hold.
 */
#pragma once

#include "model/core/ItemIdSet.h"

#include <memory>
#include <vector>

namespace aec {

// The verdict of a check on a set of objects. Degenerate objects are among the invalid ones.
class IValidationResult
{
public:
    virtual ~IValidationResult() = default;

    virtual bool hasValidObjects() const = 0;
    virtual bool hasInvalidObjects() const = 0;
    // True if there are neither valid nor invalid objects, so a verdict in which everything passed
    // isn't empty.
    virtual bool isEmpty() const = 0;
    virtual CItemIdSet getInvalidObjects() const = 0;
    virtual CItemIdSet getDegenerateObjects() const = 0;
    virtual CItemIdSet getValidObjects() const = 0;
};

// The verdict of one check.
class CValidationSingleResult : public IValidationResult
{
public:
    CValidationSingleResult() = default;
    explicit CValidationSingleResult(CItemIdSet valid);
    CValidationSingleResult(CItemIdSet valid, CItemIdSet invalid);
    CValidationSingleResult(CItemIdSet valid, CItemIdSet invalid, CItemIdSet degenerate);

    bool hasValidObjects() const override { return !m_validObjects.empty(); }
    bool hasInvalidObjects() const override { return !m_invalidObjects.empty(); }
    // Degenerate ids needn't be looked at: the constructor asserts that they are among the invalid
    // ones.
    bool isEmpty() const override { return m_validObjects.empty() && m_invalidObjects.empty(); }
    CItemIdSet getInvalidObjects() const override { return m_invalidObjects; }
    CItemIdSet getDegenerateObjects() const override { return m_degenerateObjects; }
    CItemIdSet getValidObjects() const override { return m_validObjects; }

private:
    CItemIdSet m_validObjects;
    CItemIdSet m_invalidObjects;
    CItemIdSet m_degenerateObjects;
};

// Gives a result that addResult() drops, so it can stand for a check that had nothing to examine.
std::shared_ptr<IValidationResult> makeEmptyValidationResult();

// The verdicts of several checks together. One check may find valid what another refuses.
class CValidationComplexResult : public IValidationResult
{
public:
    // The pointer must not be null. The result is shared, not copied.
    void addResult(std::shared_ptr<IValidationResult> pResult);

    bool hasValidObjects() const override;
    bool hasInvalidObjects() const override;
    bool isEmpty() const override { return m_results.empty(); }
    CItemIdSet getInvalidObjects() const override { return unite(&IValidationResult::getInvalidObjects); }
    CItemIdSet getDegenerateObjects() const override { return unite(&IValidationResult::getDegenerateObjects); }
    // Unlike in a single result, an id may be both here and in getInvalidObjects(), if one check
    // accepts it and another refuses it.
    CItemIdSet getValidObjects() const override { return unite(&IValidationResult::getValidObjects); }

private:
    // Takes the getter to ask the parts with, so that the three set queries share one loop.
    CItemIdSet unite(CItemIdSet (IValidationResult::*objects)() const) const;

    // Never an empty one.
    std::vector<std::shared_ptr<IValidationResult>> m_results;
};

} // namespace aec
