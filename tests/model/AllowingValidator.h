/*
 * Answers both validation calls with a fresh result from makeEmptyValidationResult and reads
 * neither the ids nor the environment nor the transaction, so model code under test can go through
 * its validation step without any host rules set up.
 */
#pragma once

#include "hostapi/IShapeValidator.h"
#include "model/storage/ValidationResult.h"

namespace aec::test {

// A host that has no objection to anything.
struct AllowingValidator : IShapeValidator
{
    std::shared_ptr<IValidationResult> validate(std::uint64_t, const COperationEnvironment&,
                                                ITransaction&) const override
    {
        return makeEmptyValidationResult();
    }
    std::shared_ptr<IValidationResult> validateDependents(std::uint64_t, const COperationEnvironment&,
                                                          const CItemIdSet&, ITransaction&) const override
    {
        return makeEmptyValidationResult();
    }
};

} // namespace aec::test
