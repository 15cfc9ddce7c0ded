/*
 * Tests what model objects have in common: attributes and their notifications, copying, owned ids,
 * casts by type code, level and placement, and the binding of angles to a placement. Post records
 * every change it is told of, and Registry records which objects are registered, so the tests can
 * see side effects as well as values. The fixture supplies both through an ObjectHost, whose
 * pointers lead to the fixture's own members. When a test ends, its objects must all have left the
 * registry.
 */
#include "base/Exceptions.h"
#include "hostapi/IUserAttributeRegistry.h"
#include "model/TestAttributes.h"
#include "model/core/LevelBasedShape.h"
#include "model/core/PlacementBinding.h"
#include "model/core/ShapeClass.h"
#include "model/elements/Level.h"

#include <gmock/gmock.h>

#include <set>

using namespace aec;

namespace {

// A column that tells of the attributes that changed.
class Post final : public CShapeClass<Post, CLevelBasedShape, ShapeTypes::Column>
{
public:
    // The level is marked Initial and the other two are not, which decides whether a new object
    // takes the host's initial or its default value.
    static constexpr NewAttribute c_attributes[] = {
        eAttribute::ColumnHeight, eAttribute::ColumnElevation, {eAttribute::ColumnLevelId, NewAttribute::Initial}};

    explicit Post(const ObjectHost& host) : CShapeClass(host) {}
    // Keeps the order of the notifications, so the tests can check both what was reported and
    // when.
    void onAttributeChanged(CEnumAttribute attribute) override { changes.push_back(attribute); }

    std::vector<CEnumAttribute> changes;
};

// A shape that shares only CModelObject with Post, used where a cast, an assignment or a
// comparison must fail.
class OtherShape final : public CShapeClass<OtherShape, CModelObject, ShapeTypes::Axis>
{
public:
    using CShapeClass::CShapeClass;
};

constexpr CEnumAttribute height = eAttribute::ColumnHeight;
constexpr CEnumAttribute elevation = eAttribute::ColumnElevation;
constexpr CEnumAttribute level = eAttribute::ColumnLevelId;

struct Registry : IUserAttributeRegistry
{
    // A multiset would show an object that registers twice as two entries.
    std::multiset<IUserAttributeContainer*> containers;

    void registerContainer(IUserAttributeContainer* container) override { containers.insert(container); }
    void unregisterContainer(IUserAttributeContainer* container) override { containers.erase(container); }
    const ParamDefinition& getParamDefinition(const Guid&) const override { throw std::out_of_range("no definition"); }
    Flags getAttributeFlags(const Guid&, const Guid&) const override { return {}; }
    std::vector<Guid> getAttributeIds(const Guid&) const override { return {}; }
};

MbPlacement3D frame(const MbVector3D& axisX, const MbVector3D& axisY, const MbCartPoint3D& origin)
{
    return {axisX, axisY, origin};
}

class ModelObject : public testing::Test
{
protected:
    // The objects are locals of the test body and are gone by now, while registry still exists, so
    // anything left in it failed to unregister.
    ~ModelObject() override { EXPECT_TRUE(registry.containers.empty()); }

    test::TestAttributes attributes{
        {{height, 3000.}, {elevation, 0.}, {level, ReservedItemId::ItemNoName}, {eAttribute::LevelName, L""}}};
    Registry registry;
    // Declared after attributes and registry because it stores their addresses.
    ObjectHost host{nullptr, &attributes, &registry};
};

} // namespace

TEST_F(ModelObject, StartsWithTheHostsValues)
{
    attributes.setDefaultValue(height, 2500.);
    attributes.setDefaultValue(level, 7u);
    Post column(host);
    // Height takes the new default of 2500, whereas the level ignores its default of 7 and gets
    // the initial value, 100000.
    EXPECT_EQ(column.getAttributes(), (AttributeMap{{height, 2500.}, {elevation, 0.}, {level, 100000u}}));
    EXPECT_TRUE(column.getId().isNoName());
    // Filling in the starting values must not count as a change.
    EXPECT_TRUE(column.changes.empty());
    EXPECT_EQ(registry.containers, std::multiset<IUserAttributeContainer*>{&column});

    column.setAttributeWithoutNotification(eAttribute::ColumnAngle, 30.); // which the host doesn't describe
    // Only height is reset, and to the initial 3000, not the default 2500. The angle isn't
    // described by the host and keeps its 30, and the mark, which the column doesn't have, is
    // passed over without an error.
    column.resetAttributes({height, eAttribute::ColumnAngle, eAttribute::ColumnMark});
    EXPECT_EQ(column.getAttribute(height), 3000.);
    EXPECT_EQ(column.getAttribute(eAttribute::ColumnAngle), 30.);
    EXPECT_EQ(column.changes, std::vector{height});
}

TEST_F(ModelObject, CopiesKeepTheirValues)
{
    Post column(host);
    column.setIdentity(100001, {1, 2}, createGuid());
    column.addOwnedId(5);
    column.setUserAttribute(Guid{{1}}, 3);

    const auto clone = column.clone(), data = column.cloneData();
    // The column and its two copies: a copy has to register itself too, or the fixture's final
    // check couldn't be trusted to balance.
    EXPECT_EQ(registry.containers.size(), 3u);
    EXPECT_TRUE(clone->isEqual(column));
    EXPECT_EQ(clone->getId(), column.getId());
    // cloneData leaves out the identity and the owned ids but keeps the user attributes, while
    // clone keeps the identity.
    EXPECT_EQ(data->getId(), ObjectIdentity());
    EXPECT_TRUE(data->getOwnedIds().empty());
    EXPECT_EQ(data->getUserAttributes(), column.getUserAttributes());

    // Original and copies are changed separately to show that they share no values: the heights
    // end as 1, 2 and the untouched 3000.
    column.setAttributeAndNotify(height, 1.);
    clone->setAttributeAndNotify(height, 2.);
    column.setUserAttribute(Guid{{1}}, 4);
    EXPECT_EQ(column.getAttribute(height), 1.);
    EXPECT_EQ(clone->getAttribute(height), 2.);
    EXPECT_EQ(data->getAttribute(height), 3000.);
    EXPECT_EQ(data->getUserAttributes().at(Guid{{1}}), UserAttributeValue(3));

    data->assign(column);
    EXPECT_TRUE(data->isEqual(column));
    EXPECT_EQ(data->getAttribute(height), 1.);
    // Assignment needs an object of the same class; another one throws instead of copying the
    // common part.
    EXPECT_THROW(data->assign(OtherShape(host)), std::bad_cast);
}

TEST_F(ModelObject, SetsOnlyAttributesThatItKnows)
{
    Post column(host);
    // The message must contain the failed condition and the number of the attribute, so that an
    // unknown attribute can be identified from the error.
    EXPECT_THAT([&] { column.setAttribute(eAttribute::WallHeight, 1.); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("has(attr): 36")));
    EXPECT_THROW(column.resetAttribute(eAttribute::WallHeight), std::runtime_error);
    EXPECT_THROW(column.getAttribute(eAttribute::WallHeight), AecException);

    // In contrast to setAttribute, the bulk call skips an unknown attribute and goes on with the
    // others.
    column.setAttributes({{eAttribute::WallHeight, 1.}, {height, 2.}, {elevation, 3.}});
    EXPECT_EQ(column.changes, (std::vector{height, elevation}));
    // An unchanged value sends no notification, which the count of 2 at the end confirms.
    column.setAttributes({{height, 2.}}); // nothing new
    EXPECT_FALSE(column.attributeExists(eAttribute::WallHeight));

    // This call bypasses the check for known attributes and adds the new one silently.
    column.setAttributeWithoutNotification(eAttribute::WallHeight, 1.);
    EXPECT_TRUE(column.attributeExists(eAttribute::WallHeight));
    EXPECT_EQ(column.changes.size(), 2u);
}

TEST_F(ModelObject, NeverOwnsItself)
{
    Post column(host);
    column.setIdentity(100001, {}, {});
    column.addOwnedId(8);
    column.addOwnedId(8);
    // The object's own id and the id that means no object are both refused.
    EXPECT_THROW(column.addOwnedId(100001), std::runtime_error);
    EXPECT_THROW(column.addOwnedId(ReservedItemId::ItemNoName), std::runtime_error);
    // One forbidden id makes the whole set fail: 1 isn't taken over, and the owned ids remain {8}.
    EXPECT_THROW(column.setOwnedIds({1, 100001}), std::runtime_error);
    EXPECT_EQ(column.getOwnedIds(), CItemIdSet{8});
    // Removing an id that isn't owned does nothing.
    column.removeOwnedId(9);
    column.removeOwnedId(8);
    EXPECT_TRUE(column.getOwnedIds().empty());
}

TEST_F(ModelObject, IsFoundUnderTheCodesOfItsBases)
{
    Post column(host);
    // Through the interface pointer, shapeCast can't rely on the static type and has to find the
    // class, or one of its bases, at run time. A null pointer gives null.
    IModelObject* object = &column;
    EXPECT_EQ(shapeCast<Post>(object), &column);
    EXPECT_EQ(shapeCast<CLevelBasedShape>(object), &column);
    EXPECT_EQ(shapeCast<OtherShape>(object), nullptr);
    EXPECT_EQ(shapeCast<OtherShape>(static_cast<IModelObject*>(nullptr)), nullptr);
    EXPECT_EQ(object->castTo(BaseTypes::AnyObject), object);
    EXPECT_EQ(std::as_const(*object).castTo(ShapeTypes::Wall.code), nullptr);
    EXPECT_EQ(object->getAttributedEntityId(), ShapeTypes::Column);

    // Overrides the visit for levels only, so visiting a column must end in a default that does
    // nothing and leaves the pointer null.
    struct : IConstShapeVisitor
    {
        void visit(const drawing::CLevel& visited) override { level = &visited; }
        const drawing::CLevel* level = nullptr;
    } visitor;
    object->accept(visitor);
    EXPECT_EQ(visitor.level, nullptr);
    const drawing::CLevel storey(host);
    storey.accept(visitor);
    EXPECT_EQ(visitor.level, &storey);
}

TEST_F(ModelObject, LevelAndElevationAreAttributesToo)
{
    Post column(host);
    // Setters and attributes are two ways to the same values, so each direction is checked: set by
    // method and read as attribute, then the reverse.
    column.setLevelId(100005);
    column.setElevationOffset(50);
    EXPECT_EQ(column.getAttribute(level), 100005u);
    EXPECT_EQ(column.getAttribute(elevation), 50.);
    column.setAttributes({{level, 100006u}, {elevation, 60.}});
    EXPECT_EQ(column.getLevelId(), 100006u);
    EXPECT_EQ(column.getElevationOffset(), 60);

    // The level is an id of the shape, the placement is part of its data.
    Post other = column;
    other.setLevelId(100007);
    EXPECT_TRUE(other.isEqualIgnoringIds(column));
    EXPECT_FALSE(other.isEqual(column));
    other.setPlacementZ(1);
    EXPECT_FALSE(other.isEqualIgnoringIds(column));
    // A different class is never equal, even when ids are ignored; the check must not throw as
    // assign does.
    EXPECT_FALSE(other.isEqualIgnoringIds(OtherShape(host)));
}

TEST_F(ModelObject, PlacementKeepsWhatItShould)
{
    Post column(host);
    column.setPlacement(frame({0, 1, 0}, {0, 0, 1}, {5, 6, 7}));
    // Replaces only the Z of the origin; the axes and the 5 and 6 stay.
    column.setPlacementZ(8);
    EXPECT_EQ(column.getPlacement(), frame({0, 1, 0}, {0, 0, 1}, {5, 6, 8}));
    column.resetPlacementKeepingZ();
    // The axes return to standard and X and Y to 0, but the height 8 survives.
    EXPECT_EQ(column.getPlacement(), MbPlacement3D(MbCartPoint3D(0, 0, 8)));
}

TEST_F(ModelObject, AnglesFollowThePlacementAndTurnIt)
{
    const CEnumAttribute first(501), second(502), third(503);
    constexpr CPlacementBinding binding{CEnumAttribute(501), CEnumAttribute(502), CEnumAttribute(503)};
    // Assigned to the existing member rather than made anew, because host keeps its address. This
    // must happen before the column is made.
    attributes =
        test::TestAttributes({{height, 0.}, {elevation, 0.}, {level, 0u}, {first, 10.}, {second, 180.}, {third, 20.}});
    Post column(host);
    const auto angles = [&] {
        return std::vector{column.getAttribute(first), column.getAttribute(second), column.getAttribute(third)};
    };

    binding.updatePlacementFromAttributes(column);
    // At a second angle of 180 the first and third angles turn about the same line, so the third
    // carries no information of its own: its 20 becomes 0, and it is reported as disabled.
    EXPECT_EQ(angles(), (std::vector<CValue>{10., 180., 0.}));
    AttributeSet disabled;
    binding.collectDisabledAngleAttributes(column, disabled);
    EXPECT_EQ(disabled, AttributeSet{third});

    // The third angle turns about the first one's axis, seen from below.
    column.setPlacement(frame(column.getPlacement().GetAxisX(), column.getPlacement().GetAxisY(), {1, 2, 3}));
    // 10 - 30 is -20, which is written as 340. The call turns the placement itself but only
    // returns the attribute values; storing them is up to the caller, as the next step does with
    // setAttributes.
    EXPECT_EQ(binding.applyAngleAttributes(column, {{third, 30.}}),
              (AttributeMap{{first, 340.}, {second, 180.}, {third, 0.}}));
    EXPECT_EQ(column.getPlacement().GetOrigin(), MbCartPoint3D(1, 2, 3));

    // An upright turn by 90 degrees: X becomes Y.
    column.setAttributes(binding.applyAngleAttributes(column, {{first, 90.}, {second, 0.}, {height, 4.}}));
    EXPECT_EQ(angles(), (std::vector<CValue>{90., 0., 0.}));
    EXPECT_EQ(column.getPlacement(), frame({0, 1, 0}, {-1, 0, 0}, {1, 2, 3}));
    EXPECT_EQ(column.getAttribute(height), 4.);

    const MbPlacement3D before = column.getPlacement();
    // Without an angle among the values the placement isn't touched, and the map comes back as it
    // was.
    EXPECT_EQ(binding.applyAngleAttributes(column, {{height, 5.}}), (AttributeMap{{height, 5.}}));
    EXPECT_EQ(column.getPlacement(), before);

    // The placement reads as other angles; those that were asked for stay.
    EXPECT_EQ(binding.applyAngleAttributes(column, {{second, -30.}}),
              (AttributeMap{{first, 90.}, {second, -30.}, {third, 0.}}));

    // The returned values are dropped here, so the angles have to be read back from the placement
    // by the next call.
    binding.applyAngleAttributes(column, {{first, 20.}, {second, 30.}, {third, 40.}});
    binding.updateAttributesFromPlacement(column);
    EXPECT_EQ(angles(), (std::vector<CValue>{20., 30., 40.}));
    disabled.clear();
    binding.collectDisabledAngleAttributes(column, disabled);
    // At a second angle of 30 the first and third axes differ, so all three angles can be set
    // again.
    EXPECT_TRUE(disabled.empty());
}
