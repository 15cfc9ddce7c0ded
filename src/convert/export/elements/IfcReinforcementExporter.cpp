#include "aecmath/Curves3D.h"
#include "base/Exceptions.h"
#include "convert/export/elements/IfcRebarExporter.h"
#include "hostapi/IModelObjectFactory.h"
#include "hostapi/IShapeGeometrySource.h"
#include "model/elements/Level.h"
#include "model/reinforcement/Connection.h"
#include "model/reinforcement/Rebar.h"
#include "model/reinforcement/ReinforcementUnit.h"

namespace aec {

namespace {

// A connection stands where the first of its elements does. Null when that level is gone.
const drawing::CLevel* getLevel(const IModelObject& element, const IObjectProvider& objects)
{
    const auto* shape = shapeCast<CLevelBasedShape>(&element);
    if (const auto* connection = shapeCast<CConnection>(&element))
        shape = shapeCast<CLevelBasedShape>(objects.get(*connection->getParentIds().begin()));
    if (!shape)
        AEC_THROW(InvalidArgException, L"No level-based shape found.");
    return shapeCast<drawing::CLevel>(objects.get(shape->getLevelId()));
}

std::unique_ptr<drawing::CRebar> createRebar(const ElementExport& run)
{
    std::unique_ptr<IModelObject> object = run.context.getObjectFactory()->createObject(drawing::CRebar::c_typeCode);
    auto* rebar = shapeCast<drawing::CRebar>(object.get());
    if (!rebar)
        AEC_THROW(InternalErrorException, L"The host makes no bars");
    object.release();
    return std::unique_ptr<drawing::CRebar>(rebar);
}

} // namespace

// The bars of reinforced elements are no objects of the model: the host has them as units. Each goes out as a bar under
// an id that no object has.
void exportReinforcement(const ElementExport& run)
{
    CIfcRebarExporter exporter(run);
    const CItemIdSet ids = run.objects.getNonPhantomIds();
    std::uint32_t lastId = ids.empty() ? 0 : *std::prev(ids.end());
    for (const std::uint32_t id : ids) {
        const IModelObject& element = *run.objects.get(id);
        const auto* reinforced = dynamic_cast<const IReinforcedShape*>(&element);
        if (!reinforced || !reinforced->isReinforced(run.objects))
            continue;
        MbMatrix3D matrix;
        const auto units = run.geometry.getReinforcement(id, matrix);
        if (units.empty())
            continue;
        const drawing::CLevel* level = getLevel(element, run.objects);
        if (!level) {
            run.logSkipped("Reinforcement", element, "its element stands on no level");
            continue;
        }
        matrix.Move({0, 0, -level->getElevation()});

        for (const auto& unit : units) {
            for (const auto& item : unit->getItems(drawing::eReinforcementItemType::Bars)) {
                if (!item->getCurve())
                    continue;
                const auto rebar = createRebar(run);
                rebar->setLevelId(level->getId());
                rebar->setStyleId(eStyleType::eReinforcementUnitStyle, item->getStyleId());
                rebar->setFilletCurve(aecmath::curveToContour(item->getCurve()->Duplicate()));
                for (const MbMatrix3D& unitPlacement : unit->getPlacements()) {
                    for (const MbMatrix3D& placement : item->getPlacements()) {
                        rebar->setIdentity(++lastId, {}, {});
                        rebar->setMatrix(placement * unitPlacement * matrix);
                        exporter.exportRebar(*rebar);
                    }
                }
            }
        }
    }
}

} // namespace aec
