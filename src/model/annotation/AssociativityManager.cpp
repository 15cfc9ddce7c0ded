/*
 * Ties axes and sections on sheets to the view and the model object that they follow, and unties
 * them when that no longer holds. Both kinds are read and written through two helpers, so the
 * methods that clear or remap associations needn't know which kind they handle. The update methods
 * look up view and source, have the lines calculated, transform the chosen one by the view and
 * store it if line or text differs. Where something is missing they return false and leave the old
 * line standing.
 */
#include "model/annotation/AssociativityManager.h"

#include "base/Assertion.h"
#include "model/annotation/AxisAndSectionsCalculator.h"
#include "model/annotation/EmbeddedShapes.h"
#include "model/annotation/SheetAxes.h"
#include "model/annotation/WorkplaneShapes.h"
#include "model/storage/ITransaction.h"
#include "model/storage/ShapesCopyResult.h"

namespace aec {

namespace {

using drawing::CSheetAxis;
using drawing::CSheetSection;
using Association = std::optional<ViewAssociation>;

// Nothing for an object that follows none, whatever it is.
Association getAssociation(const IModelObject* object)
{
    if (const auto* axis = shapeCast<CSheetAxis>(object))
        return axis->getAssociation();
    const auto* section = shapeCast<CSheetSection>(object);
    return section ? section->getAssociation() : std::nullopt;
}

void setAssociation(IModelObject* object, const Association& association)
{
    if (auto* axis = shapeCast<CSheetAxis>(object))
        return axis->setAssociation(association);
    auto* section = shapeCast<CSheetSection>(object);
    AEC_ASSERT(section);
    section->setAssociation(association);
}

// The view and the axis or section of the model that a line on a sheet follows. Null when one of them is gone.
template <class Source>
struct Followed
{
    const CEmbeddedView* view = nullptr;
    const Source* source = nullptr;

    // The source is looked up only once the view is found, so whoever has tested the source may
    // use the view too.
    Followed(const Association& association, const ITransaction& sheets, const IObjectProvider& model)
    {
        if (association) {
            view = shapeCast<CEmbeddedView>(sheets.getBaseObject(association->viewId));
            source = view ? shapeCast<Source>(model.get(association->objectId)) : nullptr;
        }
    }
};

} // namespace

void CAssociativityManager::breakAssociationsOfMovedShapes(const CItemIdSet& ids) const
{
    // A view that is in the same set moves along with its lines, so their association stays.
    for (const std::uint32_t id : ids)
        if (const auto association = getAssociation(m_sheets.get(id)); association && !ids.has(association->viewId))
            setAssociation(m_sheets.getForModify(id), std::nullopt);
}

void CAssociativityManager::removeInvalidAssociations(const IObjectProvider& model) const
{
    const auto isValid = [&](const ViewAssociation& association) {
        const auto* view = shapeCast<CEmbeddedView>(m_sheets.get(association.viewId));
        // For a projection no viewed object is asked for; the followed axis or section must exist
        // in either case.
        return view && (view->isProjection() || model.get(view->getViewedObjectId())) &&
               model.get(association.objectId);
    };
    for (const std::uint32_t id : m_sheets.getAllIds())
        if (const auto association = getAssociation(m_sheets.get(id)); association && !isValid(*association))
            setAssociation(m_sheets.getForModify(id), std::nullopt);
}

void CAssociativityManager::breakAssociationsOnTextChange(const CItemIdSet& ids, const AttributeMap& changes) const
{
    // Has to run before the changes are made, because the new text is compared with the one the
    // object still has. Giving an axis labelled A the label A again keeps its association.
    for (const eAttribute text : {eAttribute::SheetAxisLabel, eAttribute::SheetSectionName}) {
        const auto value = findAttributeValue(changes, text);
        if (!value)
            continue;
        for (const std::uint32_t id : ids) {
            const IModelObject* object = m_sheets.get(id);
            // The ids may mix axes, sections and other objects, so the attribute has to exist
            // before it is read.
            if (getAssociation(object) && object->attributeExists(text) && !(object->getAttribute(text) == *value))
                setAssociation(m_sheets.getForModify(id), std::nullopt);
        }
    }
}

void CAssociativityManager::remapAssociationsOfCopies(const CShapesCopyResult& copies,
                                                      const IObjectProvider& source) const
{
    for (const auto& [sourceId, copyId] : copies.getCopies()) {
        Association association = getAssociation(source.get(sourceId));
        if (!association)
            continue;
        // The view's id is replaced, while the model object stays the same. If view 5 was copied
        // as 9, the copy of a line that followed 5 follows 9. If view 5 wasn't copied, the copy of
        // the line follows nothing, even if the original view is on the same sheet.
        association->viewId = copies.getCopyId(association->viewId);
        if (association->viewId == ReservedItemId::ItemNoName)
            association.reset();
        setAssociation(m_sheets.getForModify(copyId), association);
    }
}

bool CAssociativityManager::updateSheetAxis(std::uint32_t id, const IObjectProvider& model,
                                            const IDisplayBufferManager& buffers) const
{
    const auto* axis = shapeCast<CSheetAxis>(m_sheets.get(id));
    const Association association = getAssociation(axis);
    const Followed<drawing::CAxis> followed(association, m_sheets, model);
    if (!followed.source)
        return false;
    auto lines = CAxisAndSectionsCalculator(model, buffers).calculate(*followed.source, *followed.view);
    // An axis can show as several lines on one view, and the index picks one. When the view now
    // yields fewer, say 2 lines for index 2, the sheet axis keeps its last place and its
    // association.
    if (association->index >= lines.size())
        return false;
    aecmath::CElement2D& line = lines[association->index];
    // Must come before the comparison below, since the stored line already has the view's
    // transformation in it.
    line.transform(followed.view->getTransformation());
    const std::wstring label = followed.source->getAttributeAsString();
    if (axis->getElement() == line && axis->getLabel() == label)
        return false;
    auto& changed = *shapeCast<CSheetAxis>(m_sheets.getForModify(id));
    changed.setElement(line);
    changed.setLabel(label);
    return true;
}

// Of several lines that a section makes, the last one counts.
bool CAssociativityManager::updateSheetSection(std::uint32_t id, const IObjectProvider& model,
                                               const IDisplayBufferManager& buffers) const
{
    const auto* section = shapeCast<CSheetSection>(m_sheets.get(id));
    const Followed<drawing::CSection> followed(getAssociation(section), m_sheets, model);
    if (!followed.source)
        return false;
    auto lines = CAxisAndSectionsCalculator(model, buffers).calculate(*followed.source, *followed.view);
    if (lines.empty())
        return false;
    aecmath::CElement2D& line = lines.back();
    line.transform(followed.view->getTransformation());
    // Mirroring swaps the left and right of a directed line, and turning it round restores them.
    // Done before the comparison, or a mirrored view would report a change on each update.
    if (followed.view->isMirrored())
        line.inverse();
    const std::wstring name = followed.source->getName();
    if (section->getElement() == line && section->getName() == name)
        return false;
    auto& changed = *shapeCast<CSheetSection>(m_sheets.getForModify(id));
    changed.setElement(line);
    changed.setName(name);
    return true;
}

} // namespace aec
