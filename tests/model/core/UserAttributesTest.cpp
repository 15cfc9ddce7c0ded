/*
 * Tests the container of user attributes together with the parameter definitions that give unset
 * attributes their defaults. The container holds only ids and values; a registry passed to each
 * read supplies the definition, from which a default is made when no value is stored. A small
 * in-memory registry stands in for the host's. The definition tests then cover the factory
 * functions and the conditions that constructors enforce by throwing.
 */
#include "hostapi/IUserAttributeRegistry.h"
#include "model/core/UserAttributeContainer.h"

#include <cmath>
#include <functional>

using namespace aec;

namespace {

// Four distinct ids that differ in their first field; they serve as attribute ids and, in the copy
// test, as entity ids.
const Guid wide{{1}}, fireproof{{2}}, finish{{3}}, code{{4}};

struct Registry : IUserAttributeRegistry
{
    // One definition for each behaviour of an unset attribute: the integer has no readable
    // default, the other three do.
    std::map<Guid, ParamDefinition> definitions = {
        {wide, makeParamDefinition(ParamKind::Integer, L"wide")},
        {fireproof, makeParamDefinition(ParamKind::Boolean, L"fireproof")},
        {finish, makeEnumParamDefinition(L"finish", {L"matt", L"glossy"})},
        {code, makeParamDefinition(ParamKind::Code, L"code")},
    };

    void registerContainer(IUserAttributeContainer*) override {}
    void unregisterContainer(IUserAttributeContainer*) override {}
    // An id outside the map makes at() throw std::out_of_range, which expectFailure does not
    // catch, so a mistyped id ends the test with an error.
    const ParamDefinition& getParamDefinition(const Guid& id) const override { return definitions.at(id); }
    Flags getAttributeFlags(const Guid&, const Guid&) const override { return {}; }
    std::vector<Guid> getAttributeIds(const Guid&) const override { return {}; }
};

template <ParamKind kind>
using Bounded = CBoundedParamDefinition<CheckedParamValue<kind>>;

// Runs the call and demands a std::runtime_error whose message contains the given text. Checking
// the text proves that the intended condition failed and not some other one on the way.
void expectFailure(const std::function<void()>& make, const std::string& condition)
{
    try {
        make();
        ADD_FAILURE() << "no failure of " << condition;
    } catch (const std::runtime_error& error) {
        EXPECT_NE(std::string(error.what()).find(condition), std::string::npos) << error.what();
    }
}

} // namespace

TEST(UserAttributeContainer, UnsetAttributesReadAsDefaultsOnlyForChoices)
{
    const Registry registry;
    CUserAttributeContainer container;
    EXPECT_TRUE(container.getUserAttributes().empty());

    EXPECT_FALSE(container.hasUserAttribute(wide, registry));
    // Reading an unset integer throws, so callers ask hasUserAttribute first; that call answers
    // with the same registry.
    expectFailure([&] { container.getUserAttribute(wide, registry); }, "L\"Tried to get a nonexistent attribute!\"");

    // Booleans start as false, enumerations with their first item, and codes with 2.
    const std::pair<Guid, UserAttributeValue> defaults[] = {
        {fireproof, makeUserAttributeValue<ParamKind::Boolean>(false)},
        {finish, makeUserAttributeValue<ParamKind::Enumeration>(L"matt")},
        {code, makeUserAttributeValue<ParamKind::Code>(2)},
    };
    for (const auto& [id, value] : defaults) {
        EXPECT_TRUE(container.hasUserAttribute(id, registry));
        EXPECT_EQ(container.getUserAttribute(id, registry), value);
        // The setter has no registry and so accepts a text even for a boolean or a code. The
        // stored value then hides the default.
        container.setUserAttribute(id, makeUserAttributeValue<ParamKind::Text>(L"other"));
        EXPECT_NE(container.getUserAttribute(id, registry), value);
        EXPECT_TRUE(container.removeUserAttribute(id));
        // Removal reports whether something was stored, so the second call returns false although
        // the attribute still reads as its default.
        EXPECT_FALSE(container.removeUserAttribute(id));
        EXPECT_EQ(container.getUserAttribute(id, registry), value);
    }
}

TEST(UserAttributeContainer, CopiesAreIndependent)
{
    CUserAttributeContainer container(fireproof);
    container.setUserAttribute(wide, 3);
    CUserAttributeContainer copy = container;
    EXPECT_EQ(copy, container);

    copy.setUserAttribute(wide, 4);
    EXPECT_EQ(container.getUserAttributes().at(wide), UserAttributeValue(3));
    EXPECT_FALSE(copy == container);

    copy.setUserAttributes(container.getUserAttributes());
    EXPECT_EQ(copy, container);
    // The id of the attributed entity takes part in equality, not just the values.
    copy.setAttributedEntityId(finish);
    EXPECT_FALSE(copy == container);

    // NaN differs from itself, so even a fresh copy of a container holding one compares unequal.
    container.setUserAttribute(wide, makeUserAttributeValue<ParamKind::Real>(std::nan("")));
    EXPECT_FALSE(CUserAttributeContainer(container) == container);
}

TEST(ParamDefinition, EveryKindHasADefaultDefinition)
{
    EXPECT_EQ(getParamName(ParamDefinition()), L"");
    // The order of the alternatives in both variants must follow ParamKind, with Code as the last
    // kind, because the index is used as the kind.
    for (std::size_t kind = 0; kind <= std::size_t(ParamKind::Code); ++kind) {
        const ParamDefinition definition = makeParamDefinition(ParamKind(kind), L"name");
        EXPECT_EQ(definition.index(), kind);
        EXPECT_EQ(getParamName(definition), L"name");
        EXPECT_EQ(makeDefaultValue(definition).index(), kind);
    }
    // An enumeration is never without items: given none, it takes its default as the only one.
    // Given items but no default, it takes the first.
    EXPECT_EQ(std::get<3>(makeParamDefinition(ParamKind::Enumeration, L"")).items(), std::vector<std::wstring>{L""});
    EXPECT_EQ(std::get<3>(makeEnumParamDefinition(L"", {L"a", L"b"})).defaultValue().get(), L"a");
    EXPECT_EQ(std::get<3>(makeParamDefinition(ParamKind::Enumeration, L"", L"b", {L"a", L"b"})).defaultValue().get(),
              L"b");
}

TEST(ParamDefinition, RefusesWhatItsKindForbids)
{
    const double huge = std::numeric_limits<double>::max();
    const int lowest = std::numeric_limits<int>::lowest(), greatest = std::numeric_limits<int>::max();

    EXPECT_NO_THROW(Bounded<ParamKind::Real>(L"", 5., 0., 10., 0));
    // The limits are inclusive: 360 passes here, while 360.5 is refused below.
    EXPECT_NO_THROW(CheckedParamValue<ParamKind::Angle>(360.));
    EXPECT_EQ(CEnumParamDefinition(L"", L"b", {L"a", L"b"}, 0).items().size(), 2u);
    EXPECT_EQ(CEnumParamDefinition(L"", L"x", {}, 0).items(), std::vector<std::wstring>{L"x"});

    // Pairs a construction that must fail with part of the condition its message quotes. Integers
    // accept neither a default of their own nor narrower limits, whereas reals may have both as
    // long as the default lies between the limits.
    const std::pair<std::function<void()>, const char*> failures[] = {
        {[&] { Bounded<ParamKind::Integer>(L"", 5, lowest, greatest, 0); }, "ParamValueTraits<TValue>::defaultValue()"},
        {[&] { Bounded<ParamKind::Integer>(L"", 0, 0, 10, 0); }, "m_minValue == ParamValueTraits<TValue>::minValue()"},
        {[&] { Bounded<ParamKind::Real>(L"", 11., 0., 10., 0); }, "<= m_maxValue.get()"},
        {[&] { Bounded<ParamKind::Real>(L"", -1., 0., 10., 0); }, ">= m_minValue.get()"},
        {[&] { Bounded<ParamKind::Length>(L"", 0., 0., huge, 0); }, "c_defaultMeasureUnit"},
        {[&] { CheckedParamValue<ParamKind::Length>(-1.); }, "m_value >= ParamValueTraits<ValueType>::minValue()"},
        {[&] { CheckedParamValue<ParamKind::Angle>(360.5); }, "m_value <= ParamValueTraits<ValueType>::maxValue()"},
        {[&] { CheckedParamValue<ParamKind::Real>(std::nan("")); }, "m_value >= "},
        {[&] {
             CEnumParamDefinition(L"", L"c", {L"a", L"b"}, 0);
         },
         "hasItemWithValue"},
    };
    for (const auto& [make, condition] : failures)
        expectFailure(make, condition);
}
