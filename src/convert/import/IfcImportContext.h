#pragma once

#include "convert/core/IfcMeasureFactorsProvider.h"
#include "convert/import/IfcImportResult.h"
#include "convert/import/IfcPlacementImporter.h"
#include "ifc2x3/IfcPPModel.h"
#include "model/core/ObjectIdentity.h"

class CItemIdSet;

namespace aec {

class IModelObjectFactory;

// The state of one import: the file, its units, what became of its entities. Frames the import in the log: the banner
// when it begins, the counts of imported, skipped and unsupported entities when it ends.
class CIfcImportContext
{
public:
    CIfcImportContext(std::shared_ptr<IfcPPModel> model, const IModelObjectFactory& objectFactory);
    ~CIfcImportContext();
    CIfcImportContext(const CIfcImportContext&) = delete;
    CIfcImportContext& operator=(const CIfcImportContext&) = delete;

    const IfcPPModel& getModel() const { return *m_model; }
    // All entities of exactly this class, in ascending id.
    template <class Entity>
    std::vector<std::shared_ptr<Entity>> getEntitiesOfType() const
    {
        return m_model->getEntities<Entity>();
    }

    const ifc::CIfcMeasureFactorsProvider& getMeasureFactors() const { return m_measureFactors; }
    const ifc::CIfcPlacementImporter& getPlacementImporter() const { return m_placementImporter; }
    ifc::CIfcPlacementImporter& placementImporter() { return m_placementImporter; }
    const IModelObjectFactory& getObjectFactory() const { return m_objectFactory; }

    // Whether this system wrote the file. What that tells is said where it is asked: such a file has marks, means what
    // its doors and windows say, names the classes of its proxies, and has habits of its own with openings and mapped
    // bodies.
    bool isFileFromTuvel() const { return m_isFromTuvel; }

    const CIfcImportResult& getResult() const { return m_result; }
    void mergeResult(const CIfcImportResult& result) { m_result.merge(result); }
    void refuseObject(std::uint32_t objectId) { m_result.refuseObject(objectId); }
    std::uint32_t getObjectId(int ifcId) const { return m_result.getObjectId(ifcId); }
    bool isImported(int ifcId) const { return m_result.isImported(ifcId); }
    CItemIdSet getImportedObjectIds() const;
    // Of the levels that this import made; no object until then.
    std::uint32_t getLowestLevelId() const { return m_lowestLevelId; }
    void setLowestLevelId(std::uint32_t id) { m_lowestLevelId = id; }
    // Elements that nobody imported or tried to.
    std::set<int> getUnsupportedElementIds() const;

private:
    std::shared_ptr<IfcPPModel> m_model;
    const IModelObjectFactory& m_objectFactory;
    CIfcImportResult m_result;
    ifc::CIfcMeasureFactorsProvider m_measureFactors;
    ifc::CIfcPlacementImporter m_placementImporter{m_measureFactors};
    std::uint32_t m_lowestLevelId = ReservedItemId::ItemNoName;
    bool m_isFromTuvel = false;
};

} // namespace aec
