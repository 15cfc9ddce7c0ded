/*
 * Finds the reinforced elements, asks the host for their units and sends each bar through the
 * exporter for ordinary bars. One bar object is built per item and reused: for each placement it
 * gets a new id and a new matrix and is exported again. The id counter and the exporter are shared
 * by all elements of the run.
 */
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

// A connection stands where the first of its elements does that is still there. Null when nothing says it.
const drawing::CLevel* findLevel(const IModelObject& element, const IObjectProvider& objects)
{
    // Each try overwrites shape: if parent 7 yields no level-based shape and parent 9 does, the
    // level is that of 9. If no parent yields one, shape ends as null.
    const auto* shape = shapeCast<CLevelBasedShape>(&element);
    if (const auto* connection = shapeCast<CConnection>(&element))
        for (const std::uint32_t id : connection->getParentIds())
            if ((shape = shapeCast<CLevelBasedShape>(objects.get(id))))
                break;
    return shape ? shapeCast<drawing::CLevel>(objects.get(shape->getLevelId())) : nullptr;
}

std::unique_ptr<drawing::CRebar> createRebar(const ElementExport& run)
{
    std::unique_ptr<IModelObject> object = run.context.getObjectFactory()->createObject(drawing::CRebar::c_typeCode);
    auto* rebar = shapeCast<drawing::CRebar>(object.get());
    if (!rebar)
        AEC_THROW(InternalErrorException, L"The host makes no bars");
    // Released only once the cast has succeeded; until then object owns the instance and frees it
    // when the exception leaves.
    object.release();
    return std::unique_ptr<drawing::CRebar>(rebar);
}

// The bars get the ids after the last one.
void exportBars(const ElementExport& run, CIfcRebarExporter& exporter, const IModelObject& element,
                std::uint32_t& lastId)
{
    MbMatrix3D matrix;
    const auto units = run.geometry.getReinforcement(element.getId(), matrix);
    if (units.empty())
        return;
    const drawing::CLevel* level = findLevel(element, run.objects);
    if (!level)
        return run.logSkipped("Reinforcement", element, "its element stands on no level");
    // Bars are placed relative to their level, so its elevation is taken off: a height of 3100
    // over a level at 3000 leaves 100.
    matrix.Move({0, 0, -level->getElevation()});

    for (const auto& unit : units) {
        for (const auto& item : unit->getItems(drawing::eReinforcementItemType::Bars)) {
            if (!item->getCurve())
                continue;
            const auto rebar = createRebar(run);
            rebar->setLevelId(level->getId());
            rebar->setElevationOffset(0);
            rebar->setMark(L"");
            rebar->setStyleId(eStyleType::eReinforcementUnitStyle, item->getStyleId());
            rebar->setFilletCurve(aecmath::curveToContour(item->getCurve()->Duplicate()));
            // Each unit placement is combined with each item placement: 2 of the first and 5 of
            // the second give 10 bars with 10 ids.
            for (const MbMatrix3D& unitPlacement : unit->getPlacements()) {
                for (const MbMatrix3D& placement : item->getPlacements()) {
                    rebar->setIdentity(++lastId, {}, {});
                    // Applied from left to right: the item into its unit, the unit into the
                    // element's frame, and that frame onto the level.
                    rebar->setMatrix(placement * unitPlacement * matrix);
                    exporter.exportRebar(*rebar);
                }
            }
        }
    }
}

} // namespace

// The bars of reinforced elements are no objects of the model: the host has them as units. Each goes out as a bar under
// an id that no object has.
void exportReinforcement(const ElementExport& run)
{
    CIfcRebarExporter exporter(run);
    const CItemIdSet ids = run.objects.getNonPhantomIds();
    // If the last id is 250, the first bar gets 251. An empty set has no last element to read,
    // hence the 0.
    std::uint32_t lastId = ids.empty() ? 0 : *std::prev(ids.end());
    for (const std::uint32_t id : ids) {
        const IModelObject& element = *run.objects.get(id);
        const auto* shape = findAspect<IReinforcedShape>(&element);
        // The query runs inside the callback, so whatever run.write puts around the export covers
        // it too.
        const auto exportIfReinforced = [&] {
            if (shape->isReinforced(run.objects))
                exportBars(run, exporter, element, lastId);
        };
        if (shape)
            run.write(element, exportIfReinforced, "Reinforcement");
    }
}

} // namespace aec
