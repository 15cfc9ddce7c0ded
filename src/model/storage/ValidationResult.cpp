/*
 * Builds the verdict of a single check from its id sets and combines several verdicts by asking
 * the parts at query time, without merging their sets beforehand.
 */
#include "model/storage/ValidationResult.h"

#include "base/Assertion.h"

namespace aec {

CValidationSingleResult::CValidationSingleResult(CItemIdSet valid) : m_validObjects(std::move(valid)) {}

CValidationSingleResult::CValidationSingleResult(CItemIdSet valid, CItemIdSet invalid)
    : CValidationSingleResult(std::move(valid), std::move(invalid), {})
{}

CValidationSingleResult::CValidationSingleResult(CItemIdSet valid, CItemIdSet invalid, CItemIdSet degenerate)
    : m_validObjects(std::move(valid)), m_invalidObjects(std::move(invalid)), m_degenerateObjects(std::move(degenerate))
{
    // No id may be both valid and invalid, and degenerate ids must be among the invalid ones:
    // invalid {4, 7} with degenerate {7} passes, with degenerate {9} it doesn't.
    AEC_ASSERT(m_validObjects.intersection(m_invalidObjects).empty());
    AEC_ASSERT(m_invalidObjects.intersection(m_degenerateObjects) == m_degenerateObjects);
}

std::shared_ptr<IValidationResult> makeEmptyValidationResult()
{
    return std::make_shared<CValidationSingleResult>();
}

void CValidationComplexResult::addResult(std::shared_ptr<IValidationResult> pResult)
{
    AEC_ASSERT(pResult);
    // Dropping empty results here lets isEmpty() look at nothing but the list.
    if (!pResult->isEmpty())
        m_results.push_back(std::move(pResult));
}

bool CValidationComplexResult::hasValidObjects() const
{
    return std::any_of(m_results.begin(), m_results.end(), [](const auto& r) { return r->hasValidObjects(); });
}

bool CValidationComplexResult::hasInvalidObjects() const
{
    return std::any_of(m_results.begin(), m_results.end(), [](const auto& r) { return r->hasInvalidObjects(); });
}

CItemIdSet CValidationComplexResult::unite(CItemIdSet (IValidationResult::*objects)() const) const
{
    CItemIdSet ids;
    // The getter is called virtually, so a complex result among the parts unites its own parts
    // first.
    for (const auto& result : m_results)
        ids |= ((*result).*objects)();
    return ids;
}

} // namespace aec
