#pragma once

#include "model/core/Attribute.h"

#include <cstdint>

class CItemIdSet;

namespace aec {

class CShapesCopyResult;
class IDisplayBufferManager;
class IObjectProvider;
class ITransaction;

// Axes and sections on sheets follow those of the model as a view on the same sheet shows them. Keeps these
// associations true while the sheets change. Objects are only taken for modification when something changes.
class CAssociativityManager
{
public:
    explicit CAssociativityManager(ITransaction& sheets) : m_sheets(sheets) {}

    // What was moved without its view no longer follows it.
    void breakAssociationsOfMovedShapes(const CItemIdSet& ids) const;
    // Nor what lost its view, or what the view shows, or the axis or section of the model.
    void removeInvalidAssociations(const IObjectProvider& model) const;
    // Nor what the changes, which aren't made yet, give another text.
    void breakAssociationsOnTextChange(const CItemIdSet& ids, const AttributeMap& changes) const;
    // Copies follow the copies of their views. The source provider holds the copied objects.
    void remapAssociationsOfCopies(const CShapesCopyResult& copies, const IObjectProvider& source) const;

    // Put a sheet axis or a sheet section where its model shows it now, with its text. Whether that changed anything.
    bool updateSheetAxis(std::uint32_t id, const IObjectProvider& model, const IDisplayBufferManager& buffers) const;
    bool updateSheetSection(std::uint32_t id, const IObjectProvider& model, const IDisplayBufferManager& buffers) const;

private:
    ITransaction& m_sheets;
};

} // namespace aec
