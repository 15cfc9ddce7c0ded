/*
 * Finds a hole in the model that takes out of the walls what an opening of the file does.
 * Candidates are made one after another: each gets a form, a position and its base data from the
 * walls, and is then compared with the plans of what was cut. The first that agrees is returned,
 * and no result means that none did. Walls come through a provider, so that this works for a
 * single wall as well as for several that share an opening.
 */
#include "convert/import/elements/IfcHoleImporter.h"

#include "aecmath/Contours.h"
#include "convert/import/IfcObjectRelations.h"
#include "convert/import/elements/OpeningForm.h"
#include "convert/import/elements/OpeningsRoundCorners.h"
#include "ifc2x3/IfcDoor.h"
#include "ifc2x3/IfcOpeningElement.h"
#include "model/elements/Level.h"
#include "model/elements/Wall.h"
#include "model/openings/Window.h"
#include "model/storage/ITransaction.h"
#include "model/storage/PlainObjectProvider.h"

// An opening is laid straight through its wall when that takes out what the file's opening does. One that turns corners
// is laid along the walls as they are joined, as far as its plan reaches.
namespace aec {

namespace {

using drawing::CWall;

drawing::HolePositionParam getPosition(const OpeningForm& opening, const CWall& wall)
{
    const MbCurve& centerline = *wall.getCenterline().curve();
    // The projection may lie beyond the ends of the wall. On a centerline 5000 long, a middle 300
    // past the end gives the end point and an offset of 300; one 300 before the start gives the
    // start point and -300.
    const double t = centerline.PointProjection(opening.middle, true);
    const double onWall = std::clamp(t, centerline.GetTMin(), centerline.GetTMax());
    const double beyond = centerline.CalculateLength(onWall, t);
    const MbCartPoint point = centerline.PointOn(onWall);
    return {.point = {point.x, point.y, opening.bottom},
            .direction = opening.along * centerline.Tangent(onWall) < 0 ? aecmath::e_Backward : aecmath::e_Forward,
            .offset = t < onWall ? -beyond : beyond,
            .supportWallId = wall.getId()};
}

// A wall that isn't in the model yet.
class SingleWall final : public CPlainObjectProvider
{
public:
    // Keeps a reference, so the wall has to outlive it. Any other id gives null, as if there were
    // no neighbours.
    explicit SingleWall(const CWall& wall) : m_wall(wall) {}
    const IModelObject* get(std::uint32_t id) const override { return id == m_wall.getId() ? &m_wall : nullptr; }

private:
    const CWall& m_wall;
};

const drawing::CLevel& getLevel(const ElementImport& run, const CWall& wall)
{
    return *shapeCast<drawing::CLevel>(run.target.get(wall.getLevelId()));
}

const CWall& getWall(const IObjectProvider& walls, const CutWall& wall)
{
    // The wall has to be known to the provider, as the result is read without a test.
    return *shapeCast<CWall>(walls.get(wall.id));
}

bool isRecess(const IfcOpeningElement& source)
{
    // A recess doesn't go through its wall, so both ways of laying a hole refuse it.
    return textOf(source.m_ObjectType) == L"Recess";
}

ImportedHole makeHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                      const std::shared_ptr<IfcElement>& filler, const drawing::CLevel& level,
                      const CHoleParametricRepresentation& representation, double bottom, const SPtr<MbRegion>& plan)
{
    // An opening that nothing fills becomes a window too.
    const bool isDoor = filler && filler->m_entity_enum == IFCDOOR;
    auto hole = run.createObject<drawing::CHole>(isDoor ? ShapeTypes::Door.code : ShapeTypes::Window.code);
    hole->setStyleId(c_emptyStyleId); // until what fills it is imported
    if (auto* window = shapeCast<drawing::CWindow>(hole.get())) {
        window->setFirstPlaceholderFlag(false);
        window->setSecondPlaceholderFlag(false);
    }
    hole->setRepresentation(representation);
    hole->setLevelId(level.getId());
    hole->setElevationOffset(0);
    hole->setPlacementZ(bottom);
    run.importMark(*source, *hole);
    // The position is still empty. It has to be set, and the base data updated from it, before the
    // hole can be compared with anything.
    return {source, std::move(hole), {}, plan};
}

// What fills an opening stands where that begins, or ends if it looks back.
bool startsAtOtherEnd(const ElementImport& run, const std::shared_ptr<IfcElement>& filler, const WayThrough& way,
                      const drawing::CLevel& level)
{
    const MbCartPoint3D origin = run.context.getPlacementImporter().getPlacementOnLevel(*filler, level).GetOrigin();
    const MbCartPoint place(origin.x, origin.y);
    // Looking back swaps the answer: a filler nearer to the end starts there, unless it looks
    // back. At equal distances the beginning counts as nearer.
    return (place.DistanceToPoint(way.end) < place.DistanceToPoint(way.begin)) != looksBack(run, filler);
}

// Where the middle of an opening lies on a corner of its wall, it may be laid the wrong way round.
bool looksAlong(const drawing::CHole& laid, const OpeningForm& opening)
{
    const SPtr<MbContour> way = laid.getCuttingBaseline();
    // Compares directions at the point of the laid way nearest to the middle; a product of zero or
    // less means across or against.
    return way->Tangent(way->PointProjection(opening.middle)) * opening.along > 0;
}

// One that doesn't turn.
std::optional<ImportedHole> importPlainHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                                            const CWall& wall, const SPtr<MbRegion>& plan)
{
    const drawing::CLevel& level = getLevel(run, wall);
    const std::shared_ptr<IfcElement> filler = ifc::getOpeningFiller(*source);
    const auto form = readOpeningForm(run, *source, filler, wall, level);
    if (!form || isRecess(*source))
        return std::nullopt;

    ImportedHole result = makeHole(run, source, filler, level, form->representation, form->bottom, form->plan);
    result.position = getPosition(*form, wall);
    drawing::CHole& hole = *result.hole;
    const SingleWall walls(wall);
    // Extents and cut depend on this, so it comes before the tests. Just the one wall is known
    // here, even if the opening goes through more.
    hole.updateBaseData(result.position, walls);
    if (!aecmath::areRectsOverlapped(hole.getVerticalExtent(), wall.getVerticalExtent()) ||
        !cutsTheSame(hole, walls, form->plan, plan) || !looksAlong(hole, *form))
        return std::nullopt;
    return result;
}

// What an opening takes out of all its walls.
std::optional<OpeningPlan> readWholePlan(const ElementImport& run, const IfcOpeningElement& source,
                                         const IObjectProvider& walls, std::span<const CutWall> cutWalls)
{
    const CWall& firstWall = getWall(walls, cutWalls[0]);
    const drawing::CLevel& level = getLevel(run, firstWall);
    // The first wall tells for all: either each has its own piece of the opening or none has,
    // since the pieces are read below without a test.
    if (!cutWalls[0].opening)
        return readOpeningPlan(run, source, level);
    // Each wall has a piece of it, all as high as the first.
    const auto form = readOpeningForm(run, source, nullptr, firstWall, level);
    // A rectangle is equally high along its width, so the heights of the first piece hold for the
    // others. With an arch they would change from piece to piece.
    if (!form || form->representation.form.kind != aecmath::ePrimitiveForm::Rectangle)
        return std::nullopt;
    std::vector<SPtr<MbContour>> outlines;
    // Copies, so that joining them leaves the regions of the walls alone.
    for (const CutWall& wall : cutWalls)
        outlines.push_back(wall.opening->GetOutContour()->Duplicate());
    const SPtr<MbContour> outline = aecmath::createUnionContour(outlines);
    // Pieces that can't be joined into one outline give no plan.
    return outline ? std::optional(OpeningPlan{outline, form->getHeights()}) : std::nullopt;
}

bool fits(const ElementImport& run, ImportedHole& opening, const IObjectProvider& walls,
          std::span<const CutWall> cutWalls)
{
    // Updates the hole in place, now with all the walls, so its position must be set.
    opening.hole->updateBaseData(opening.position, walls);
    return cutsTheSame(*opening.hole, walls, opening.plan, cutWalls, run.context.isFileFromTuvel());
}

std::optional<ImportedHole> layStraight(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                                        const IObjectProvider& walls, std::span<const CutWall> cutWalls)
{
    // Each wall is tried as the support. The hole has to agree with the piece of that wall first
    // and then with all of them; a wall that fails doesn't end the search.
    for (const CutWall& wall : cutWalls) { // of some it may take no more than a bit of their end
        auto opening = importPlainHole(run, source, getWall(walls, wall), wall.plan);
        if (opening && fits(run, *opening, walls, cutWalls))
            return opening;
    }
    return std::nullopt;
}

std::optional<ImportedHole> layRoundCorners(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                                            const IObjectProvider& walls, std::span<const CutWall> cutWalls)
{
    const auto plan = readWholePlan(run, *source, walls, cutWalls);
    if (!plan || isRecess(*source))
        return std::nullopt;
    const drawing::CLevel& level = getLevel(run, getWall(walls, cutWalls[0]));
    const std::shared_ptr<IfcElement> filler = ifc::getOpeningFiller(*source);
    const auto makeAlong = [&](double width) {
        return makeHole(run, source, filler, level,
                        {{.height = plan->heights.GetScale(), .width = width}, eCuttingMode::Along}, plan->heights.min,
                        new MbRegion(plan->outline));
    };
    // The whole outline's length is more than any way through it needs: one of 1000 by 200 gives
    // 2400. This hole just serves the search; the ways found bring their own widths.
    const ImportedHole longest = makeAlong(plan->outline->GetMetricLength());
    for (const CutWall& wall : cutWalls)
        for (const WayThrough& way : findWaysThrough(getWall(walls, wall), *plan->outline, *longest.hole, walls)) {
            // A new hole for each way, since the test changes it.
            ImportedHole opening = makeAlong(way.width);
            opening.position = way.position;
            if (filler && startsAtOtherEnd(run, filler, way, level))
                opening.position.direction = aecmath::e_Backward;
            if (fits(run, opening, walls, cutWalls))
                return opening;
        }
    return std::nullopt;
}

} // namespace

std::optional<ImportedHole> importHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                                       const CWall& wall, const SPtr<MbRegion>& plan)
{
    // A centerline that is a single curve has no corner to turn.
    if (!wall.getCenterline().asContour())
        return importPlainHole(run, source, wall, plan);
    // It may turn a corner of the wall itself.
    const CutWall cutWall{wall.getId(), plan};
    auto hole = importSharedHole(run, source, SingleWall(wall), {&cutWall, 1}, true);
    // Holes laid round corners haven't had this test yet; plain ones have.
    if (hole && !aecmath::areRectsOverlapped(hole->hole->getVerticalExtent(), wall.getVerticalExtent()))
        return std::nullopt;
    return hole;
}

std::optional<ImportedHole> importSharedHole(const ElementImport& run, const std::shared_ptr<IfcOpeningElement>& source,
                                             const IObjectProvider& walls, std::span<const CutWall> cutWalls,
                                             bool mayTurn)
{
    // Positions are found by projection onto the centerline, so one wall without it rules out the
    // opening.
    if (std::ranges::any_of(cutWalls,
                            [&](const CutWall& wall) { return getWall(walls, wall).getCenterline().isEmpty(); }))
        return std::nullopt;
    auto opening = layStraight(run, source, walls, cutWalls);
    // Going round corners is tried last, and not at all if the caller forbids it.
    return opening || !mayTurn ? std::move(opening) : layRoundCorners(run, source, walls, cutWalls);
}

bool passesBy(const ElementImport& run, const IfcOpeningElement& source, const CWall& wall, const SPtr<MbRegion>& plan)
{
    // Without a shape the opening takes nothing out of the wall.
    if (!source.m_Representation)
        return true;
    const auto form = readOpeningForm(run, source, nullptr, wall, getLevel(run, wall));
    // A form that can't be read can't be ruled out, so the opening doesn't count as passing by.
    if (!form)
        return false;
    const auto taken = BooleanRegions({&plan, 1}, {&form->plan, 1}, bo_Intersect);
    // Missing the wall in height is enough. Otherwise a sliver is allowed, as wide as the
    // tolerance along the whole outline: with a tolerance of 1, an opening of 1000 by 200 may
    // share an area of up to 2400.
    return !aecmath::areRectsOverlapped(form->getHeights(), wall.getVerticalExtent()) ||
           aecmath::regionsArea(taken) <= aecmath::meetingTolerance * form->plan->GetOutContour()->GetMetricLength();
}

} // namespace aec
