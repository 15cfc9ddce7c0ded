/*
 * Checks filterByTypes and CObjectSet against a small provider that keeps its objects in maps. The
 * fixture fills it with a wall, a railing and a level, and the tests compare the sets they get
 * with ids written out by hand. Ids that the provider doesn't hold are mixed in, to show where
 * they are dropped and where they are kept.
 */
#include "model/storage/ObjectSet.h"
#include "model/core/ShapeClass.h"
#include "model/storage/IObjectProvider.h"

#include <map>

using namespace aec;

namespace {

template <const ShapeType& type>
class Object final : public CShapeClass<Object<type>, CModelObject, type>
{
public:
    using Object::CShapeClass::CShapeClass;
};

// Objects by id, filed under the codes of their type lists.
class Provider : public IObjectProvider
{
public:
    template <const ShapeType& type>
    void add(std::uint32_t id, const common::COrdinalId& ordinalId)
    {
        auto object = std::make_unique<Object<type>>(ObjectHost());
        object->setIdentity(id, ordinalId, {});
        // The type list names the bases as well as the class, so one object lands in several sets
        // and a query by a base code is a plain lookup.
        for (const TypeCode code : object->getTypeList())
            m_types[code].insert(id);
        m_objects[id] = std::move(object);
    }

    const IModelObject* get(std::uint32_t id) const override
    {
        const auto object = m_objects.find(id);
        return object == m_objects.end() ? nullptr : object->second.get();
    }
    // An unknown code gets an empty set made on the spot, so there is a set to refer to in any
    // case. Map nodes don't move, so references given out earlier stay good.
    const CItemIdSet& getIdsByType(std::uint64_t code) const override { return m_types[code]; }
    std::vector<std::uint64_t> getTypeCodes() const override { return {}; }
    CItemIdSet getAllIds() const override { return m_types[BaseTypes::AnyObject]; }
    CItemIdSet getCarriedIds(const CItemIdSet&) const override { return {}; }
    CItemIdSet getNonPhantomIds() const override { return getAllIds(); }
    bool hasPhantoms() const override { return false; }
    bool isPhantom(std::uint32_t) const override { return false; }
    bool isValid(std::uint32_t) const override { return true; }

private:
    std::map<std::uint32_t, std::unique_ptr<IModelObject>> m_objects;
    mutable std::map<TypeCode, CItemIdSet> m_types;
};

class ObjectSet : public testing::Test
{
protected:
    ObjectSet()
    {
        // The ordinals run against the ids: {1, 3} < {1, 9} < {2, 0} gives the order 3, 2, 1.
        provider.add<ShapeTypes::Wall>(1, {2, 0});
        provider.add<ShapeTypes::Railing>(2, {1, 9});
        provider.add<ShapeTypes::Level>(3, {1, 3});
    }

    Provider provider;
};

} // namespace

TEST_F(ObjectSet, FiltersByTheCodesOfClassesAndBases)
{
    // No object has the id 4, so no result may hold it.
    const CItemIdSet candidates{1, 2, 3, 4};
    EXPECT_EQ(filterByTypes(provider, candidates, {ShapeTypes::Wall.code}).getIds(), CItemIdSet{1});
    EXPECT_EQ(filterByTypes(provider, candidates, {BaseTypes::LinearShape}).getIds(), (CItemIdSet{1, 2}));
    EXPECT_EQ(filterByTypes(provider, candidates, {ShapeTypes::Level.code, ShapeTypes::Wall.code}).getIds(),
              (CItemIdSet{1, 3}));
    EXPECT_EQ(filterByTypes(provider, {2, 9}, {BaseTypes::AnyObject}).getIds(), CItemIdSet{2});
    // No types means no objects, not all of them.
    EXPECT_TRUE(filterByTypes(provider, candidates, {}).isEmpty());
}

TEST_F(ObjectSet, HoldsWhatTheProviderHolds)
{
    using Content = CObjectSet::Content;
    EXPECT_EQ(CObjectSet(provider, Content::All).getIds(), (CItemIdSet{1, 2, 3}));
    EXPECT_EQ(CObjectSet(provider, Content::All, {ShapeTypes::Level.code}).getIds(), CItemIdSet{3});
    EXPECT_TRUE(CObjectSet(provider, Content::Empty).isEmpty());

    // The constructor drops 7 and operator| drops 8, as the provider has no such objects.
    const CObjectSet set(provider, {2, 3, 7});
    EXPECT_EQ(set.getIds(), (CItemIdSet{2, 3}));
    EXPECT_EQ((set | CItemIdSet{1, 8}).getIds(), (CItemIdSet{1, 2, 3}));
    EXPECT_EQ((set - CItemIdSet{2}).getIds(), CItemIdSet{3});
}

TEST_F(ObjectSet, ListsObjectsInTheOrderOfTheirCreation)
{
    CObjectSet set(provider, CObjectSet::Content::All);
    // Unlike these two, insert keeps an id that the provider doesn't know. The ordered list leaves
    // it out, but the walk, which goes by ascending id, yields null for it.
    set.insert(8);
    EXPECT_EQ(set.getIdsOrderedByOrdinal(), (std::vector<std::uint32_t>{3, 2, 1}));

    std::vector<const IModelObject*> objects;
    for (const IModelObject* object : set)
        objects.push_back(object);
    EXPECT_EQ(objects, (std::vector{provider.get(1), provider.get(2), provider.get(3), provider.get(8)}));
    EXPECT_EQ(objects.back(), nullptr);
}
