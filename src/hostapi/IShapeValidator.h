#pragma once

#include <cstdint>
#include <memory>

class CItemIdSet;

namespace aec {

class COperationEnvironment;
class ITransaction;
class IValidationResult;

// The host's rules for changed objects, asked kind by kind. A validator corrects what it can in the transaction.
// Results are never null: makeEmptyValidationResult finds everything valid.
class IShapeValidator
{
public:
    virtual ~IShapeValidator() = default;
    virtual std::shared_ptr<IValidationResult>
    validate(std::uint64_t typeCode, const COperationEnvironment& environment, ITransaction& transaction) const = 0;
    // The same for kinds that depend on others; `invalid` are the objects that the first pass found invalid.
    virtual std::shared_ptr<IValidationResult> validateDependents(std::uint64_t typeCode,
                                                                  const COperationEnvironment& environment,
                                                                  const CItemIdSet& invalid,
                                                                  ITransaction& transaction) const = 0;
};

// Rules for the changed objects as a whole.
class IObjectsValidator
{
public:
    virtual ~IObjectsValidator() = default;
    virtual std::shared_ptr<IValidationResult> validateObjects(const CItemIdSet& ids,
                                                               ITransaction& transaction) const = 0;
};

} // namespace aec
