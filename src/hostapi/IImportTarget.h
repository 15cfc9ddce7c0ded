#pragma once

#include <memory>

namespace aec {

class ITransaction;

// Makes the transactions that imports fill. A host that keeps its model in a CScene asks that for one here, and commits
// it there when the import is accepted. One with a storage of its own makes a CTransaction over that, commits it into
// an IShapesChangesContainer, and flushes this.
class IImportTargetSource
{
public:
    virtual ~IImportTargetSource() = default;
    virtual std::shared_ptr<ITransaction> createTarget() = 0;
    // Ends the use of a target, however the import ended. Called from a destructor: doesn't throw.
    virtual void releaseTarget(const std::shared_ptr<ITransaction>& target) = 0;
};

// Receives what an import made, once and only when it succeeded.
class IImportResultSink
{
public:
    virtual ~IImportResultSink() = default;
    virtual void accept(ITransaction& target) = 0;
};

} // namespace aec
