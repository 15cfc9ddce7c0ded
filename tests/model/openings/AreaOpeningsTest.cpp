/*
 * Checks how openings are matched to the floors and roofs they cut. The fixture puts simple slabs
 * into a model; checkOpenings gives a verdict on them, validateOpenings gives the same verdict and
 * also links the valid ones, and unlinkOpenings dissolves links. A link is kept on both sides, as
 * owned ids of the host and of the opening, so the tests read it from both. The last test finds
 * openings and solitary areas from geometry, with no links made before.
 */
#include "model/openings/AreaOpenings.h"

#include "kernel/Contour.h"
#include "model/BuildingTest.h"
#include "model/activities/GabaritCalculator.h"
#include "model/elements/Roof.h"
#include "model/openings/AreaRelations.h"
#include "model/storage/ValidationResult.h"

using namespace aec;
using namespace aec::drawing;

namespace {

// The classes of a host. Their top lies at the placement, they are 300 thick.
template <const ShapeType& type>
class Area final : public CShapeClass<Area<type>, CAreaShape, type>
{
public:
    explicit Area(const ObjectHost& host) : CShapeClass<Area, CAreaShape, type>(host)
    {
        // Not every shape type has an elevation attribute; those without one are left alone.
        if (type.attributes.elevation != eAttribute::None)
            this->setAttributeWithoutNotification(type.attributes.elevation, 0.);
    }
    // The thickness is fixed, as the setter ignores its argument. The heights worked out in the
    // tests rely on it.
    double getAreaShapeValue() const override { return 300; }
    void setAreaShapeValue(double) override {}
};

using Floor = Area<ShapeTypes::Floor>;
using Opening = Area<ShapeTypes::Opening>;

// Builds areas from a rectangle in plan and the height of their top, and reads the links of an
// object.
struct AreaOpenings : test::BuildingTest
{
    template <class Shape>
    std::uint32_t add(const MbRect& plan, double top, std::uint32_t levelId = ReservedItemId::ItemNoName)
    {
        auto area = std::make_unique<Shape>(host);
        area->setLevelId(levelId);
        // The height counts from the level, if there is one: a top of 0 on a level at 3000 lies at
        // 3000.
        area->setPlacement(MbPlacement3D({0, 0, top}));
        const MbCartPoint corners[] = {plan.GetVertex(0), plan.GetVertex(1), plan.GetVertex(2), plan.GetVertex(3)};
        area->setGlobalBaseline(aecmath::CElement2D(MbContour::Polyline(corners, true)));
        return model.create(std::move(area));
    }
    const CItemIdSet& ownedBy(std::uint32_t id) const { return model.get(id)->getOwnedIds(); }
};

} // namespace

TEST_F(AreaOpenings, BelongToTheFloorsTheyCut)
{
    const std::uint32_t upper = addLevel(3000);
    // The floors reach from 2700 to 3000, side by side with a common edge at x = 5000. The roof's
    // top lies at 6000, above all the openings.
    const std::uint32_t left = add<Floor>({0, 0, 5000, 5000}, 0, upper),
                        right = add<Floor>({5000, 0, 9000, 5000}, 0, upper),
                        roof = add<CRoof>({0, 0, 9000, 5000}, 3000, upper);
    // The first two openings reach from 2800 to 3100 and so share 200 of height with the floors.
    // The third ends at 2700, where the floors begin, the fourth only shares the edge at x = 9000,
    // and the last has no area.
    const std::uint32_t inside = add<Opening>({1000, 1000, 2000, 2000}, 3100),
                        across = add<Opening>({4500, 1000, 5500, 2000}, 3100),
                        between = add<Opening>({1000, 1000, 2000, 2000}, 2700),
                        touching = add<Opening>({9000, 1000, 9500, 2000}, 3000),
                        flat = add<Opening>({1000, 1000, 1000, 1000}, 3000);
    // Taken before linking, because linking may change the level from which the opening's height
    // is counted.
    const double height = calculateGabarit(*model.get(inside), model).pmin.z;

    const CItemIdSet openings{inside, across, between, touching, flat}, hosts{left, right, roof};
    const auto check = checkOpenings(openings, hosts, model);
    EXPECT_TRUE(ownedBy(inside).empty()); // nothing is linked yet

    auto result = validateOpenings(openings, hosts, model);
    // The flat opening is in two sets: being degenerate also makes it invalid.
    for (const auto& verdict : {check, result}) {
        EXPECT_EQ(verdict->getValidObjects(), CItemIdSet({inside, across}));
        EXPECT_EQ(verdict->getInvalidObjects(), CItemIdSet({between, touching, flat}));
        EXPECT_EQ(verdict->getDegenerateObjects(), CItemIdSet({flat}));
    }
    EXPECT_EQ(ownedBy(across), CItemIdSet({left, right}));
    EXPECT_EQ(ownedBy(left), CItemIdSet({inside, across}));
    EXPECT_TRUE(ownedBy(roof).empty());

    // Only an opening with one owner follows its level. It stays where it is.
    EXPECT_EQ(shapeCast<CAreaShape>(model.get(inside))->getLevelId(), upper);
    EXPECT_EQ(shapeCast<CAreaShape>(model.get(across))->getLevelId(), ReservedItemId::ItemNoName);
    EXPECT_EQ(calculateGabarit(*model.get(inside), model).pmin.z, height);

    // The floor goes down, away from its openings.
    shapeCast<CAreaShape>(model.getForModify(left))->setPlacementZ(-1000);
    // The floor now reaches from 1700 to 2000, below the openings at 2800. Naming the floor alone
    // is enough to have its old links checked; the result is empty since no opening was passed.
    result = validateOpenings({left}, {}, model);
    EXPECT_TRUE(result->isEmpty());
    EXPECT_TRUE(ownedBy(left).empty());
    EXPECT_TRUE(ownedBy(inside).empty());
    // Losing one host leaves the link to the other intact.
    EXPECT_EQ(ownedBy(across), CItemIdSet({right}));
}

TEST_F(AreaOpenings, ForgetWhatGoes)
{
    const std::uint32_t upper = addLevel(3000);
    const std::uint32_t left = add<Floor>({0, 0, 5000, 5000}, 0, upper),
                        right = add<Floor>({5000, 0, 9000, 5000}, 0, upper);
    // The first opening lies in the right floor only, the second spans the common edge and gets
    // both floors as owners.
    const std::uint32_t inside = add<Opening>({6000, 1000, 7000, 2000}, 3000),
                        across = add<Opening>({4500, 1000, 5500, 2000}, 3000);
    validateOpenings({inside, across}, {left, right}, model);
    const double height = calculateGabarit(*model.get(across), model).pmin.z;

    // Floors and openings may be mixed in one call. Removing the left floor and the inner opening
    // leaves a single link, between the right floor and the opening across.
    unlinkOpenings({left, inside}, model);
    EXPECT_TRUE(ownedBy(left).empty());
    EXPECT_TRUE(ownedBy(inside).empty());
    EXPECT_EQ(ownedBy(right), CItemIdSet({across}));
    EXPECT_EQ(ownedBy(across), CItemIdSet({right}));

    // With one owner left, it follows its level.
    EXPECT_EQ(shapeCast<CAreaShape>(model.get(across))->getLevelId(), upper);
    EXPECT_EQ(calculateGabarit(*model.get(across), model).pmin.z, height);
}

TEST_F(AreaOpenings, AreToldFromThoseThatCutNothing)
{
    // None of these has a level, so the heights are absolute: floor and openings have their tops
    // at 0, the roof at 3000.
    const std::uint32_t floor = add<Floor>({0, 0, 5000, 5000}, 0), roof = add<CRoof>({0, 0, 5000, 5000}, 3000),
                        inFloor = add<Opening>({1000, 1000, 2000, 2000}, 0),
                        round = add<Opening>({-1000, -1000, 6000, 6000}, 0), // all of the floor
        outside = add<Opening>({6000, 1000, 7000, 2000}, 0);
    const CObjectSet openings = set({inFloor, round, outside}), floors = set({floor}), roofs = set({roof});
    EXPECT_EQ(findHostedOpenings(openings, floors, roofs).getIds(), CItemIdSet({inFloor, round}));
    // The roof covers the same plan as the floor but lies too high to host these openings.
    EXPECT_TRUE(findHostedOpenings(openings, set({}), roofs).isEmpty());

    // A roof reaches as far as its overhangs.
    const CObjectSet beside = set({add<Opening>({-400, 1000, -200, 1200}, 3000)});
    EXPECT_TRUE(findHostedOpenings(beside, set({}), roofs).isEmpty());
    shapeCast<CRoof>(model.getForModify(roof))->setSlopesInfo(std::vector<SlopeInfo>(4, {30, 600, 0}));
    EXPECT_EQ(findHostedOpenings(beside, set({}), roofs).getIds(), beside.getIds());

    // Areas are solitary unless one lies in the other at the same height, among the candidates.
    const std::uint32_t equal = add<Floor>({0, 0, 5000, 5000}, 0), across = add<Floor>({4000, 0, 9000, 5000}, 0),
                        below = add<Floor>({0, 0, 5000, 5000}, -3000);
    const CObjectSet areas = set({floor, equal, across, below});
    // The flag adds the areas themselves to the candidates. The two equal floors then lie in each
    // other, while the one across overlaps just from 4000 to 5000 and the one below is at another
    // height.
    EXPECT_EQ(findSolitaryAreaShapes(areas, set({}), true).getIds(), CItemIdSet({across, below}));
    EXPECT_EQ(findSolitaryAreaShapes(areas, set({}), false).getIds(), areas.getIds());
    // The second set counts without the flag: the opening lies in both equal floors, so neither is
    // solitary.
    EXPECT_EQ(findSolitaryAreaShapes(areas, set({inFloor}), false).getIds(), CItemIdSet({across, below}));
}
