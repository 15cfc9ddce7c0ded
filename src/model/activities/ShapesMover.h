#pragma once

#include <memory>

namespace activity {
class ITerminalMounter;
}

class CItemIdSet;
struct MbVector3D;

namespace aec {

class IModelObject;
class IObjectsValidator;
class IShapeValidator;
class ITransaction;
class IValidationResult;

// Moves an object, and nothing that depends on it. One without height moves in plan only.
void moveAlone(IModelObject& object, const MbVector3D& by);

// Moves objects of a transaction and keeps what depends on them true.
class CShapesMover
{
public:
    // All are the host's, and only the first one is needed. Without a mounter, electrical devices stay mounted on what
    // they were, wherever they go.
    explicit CShapesMover(const IShapeValidator& shapeValidator, const IObjectsValidator* objectsValidator = nullptr,
                          const ::activity::ITerminalMounter* terminalMounter = nullptr)
        : m_shapeValidator(shapeValidator), m_objectsValidator(objectsValidator), m_terminalMounter(terminalMounter)
    {}

    // Gives the host's verdict on the moved objects, the openings of moved walls and the devices on them included.
    // Kinds that have no height move in plan only, levels not at all. Equipment takes its routes along and goes as far
    // as they can follow, which may be nowhere; null, and nothing has moved, when they would break. Fails, and moves
    // nothing, when a linear shape would leave others behind that it is joined with.
    std::shared_ptr<IValidationResult> move(const CItemIdSet& ids, const MbVector3D& by,
                                            ITransaction& transaction) const;
    // The same for a building that is settled afterwards: linear shapes may leave those that they are joined with.
    std::shared_ptr<IValidationResult> moveApart(const CItemIdSet& ids, const MbVector3D& by,
                                                 ITransaction& transaction) const;

private:
    std::shared_ptr<IValidationResult> validate(const CItemIdSet& ids, ITransaction& transaction) const;

    const IShapeValidator& m_shapeValidator;
    const IObjectsValidator* m_objectsValidator;
    const ::activity::ITerminalMounter* m_terminalMounter;
};

} // namespace aec
