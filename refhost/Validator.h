/*
 * Answers both validation calls with a result from makeEmptyValidationResult, without reading the
 * object id, the environment, the id set or the transaction, so the answer can't depend on the
 * state of the model.
 */
#pragma once

#include "hostapi/IShapeValidator.h"
#include "model/storage/ValidationResult.h"

namespace refhost {

// Finds every object valid.
class Validator final : public aec::IShapeValidator
{
    std::shared_ptr<aec::IValidationResult> validate(std::uint64_t, const aec::COperationEnvironment&,
                                                     aec::ITransaction&) const override
    {
        return aec::makeEmptyValidationResult();
    }
    std::shared_ptr<aec::IValidationResult> validateDependents(std::uint64_t, const aec::COperationEnvironment&,
                                                               const CItemIdSet&, aec::ITransaction&) const override
    {
        return aec::makeEmptyValidationResult();
    }
};

} // namespace refhost
