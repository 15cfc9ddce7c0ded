/*
 * Checks the rules of the attribute value and of the typed values it can be made from. Numbers may
 * be read as another number type when they fit, other mismatches throw, and equality needs the
 * same type as well as the same content. The typed values add reading from and writing to text,
 * where the displayed form is rounded and the invariant form is not.
 */
#include "values/Value.h"

#include "base/Exceptions.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace aec;

static_assert(sizeof(CValue) == 16, "every attribute of every object is one");
// Without this, a narrow string could slip in as a truth value, since pointers convert to bool.
static_assert(!std::is_convertible_v<long, CValue> && !std::is_convertible_v<const char*, CValue>);

TEST(Value, ReadsAsWhatItHoldsAndAmongNumbers)
{
    EXPECT_EQ(CValue(-5).asInt(), -5);
    EXPECT_EQ(CValue(0xFF0000FFu).asInt(), static_cast<int>(0xFF0000FFu)); // colours keep their bits
    EXPECT_EQ(CValue(static_cast<int>(0xFF0000FFu)).asUInt(), 0xFF0000FFu);
    EXPECT_EQ(CValue(-5).asDouble(), -5.0);
    EXPECT_EQ(CValue(4294967295u).asDouble(), 4294967295.0);
    EXPECT_EQ(CValue(4294967295.0).asUInt(), 4294967295u);
    // A real reads as an integer only when it is whole but for a tiny error. This one is 1e-10
    // away from 250, while the 2.5 in the next test throws.
    EXPECT_EQ(CValue(249.9999999999).asInt(), 250);
    EXPECT_EQ(CValue(-2147483648.0).asInt(), -2147483647 - 1);
    EXPECT_TRUE(CValue(true).asBool());
    EXPECT_EQ(CValue(L"Wall").asString(), L"Wall");
}

TEST(Value, RefusesToReadAnotherType)
{
    const CValue text(L"12"), half(2.5), truth(true), nothing;
    for (const CValue* value : {&text, &half, &truth, &nothing}) {
        EXPECT_THROW(value->asInt(), InvalidArgException);
        EXPECT_THROW(value->asUInt(), InvalidArgException);
    }
    for (const CValue* value : {&text, &truth, &nothing})
        EXPECT_THROW(value->asDouble(), InvalidArgException);
    for (const CValue* value : {&text, &half, &nothing})
        EXPECT_THROW(value->asBool(), InvalidArgException);
    for (const CValue* value : {&half, &truth, &nothing})
        EXPECT_THROW(value->asString(), InvalidArgException);
    // Negative, above 4294967295, not a number, and infinite.
    for (const double value : {-1.0, 5e9, std::nan(""), HUGE_VAL})
        EXPECT_THROW(CValue(value).asUInt(), InvalidArgException) << value;
    // The loop over text above already requires the exception, so this block only looks at the
    // message.
    try {
        text.asDouble();
    } catch (const InvalidArgException& error) {
        EXPECT_EQ(messageOf(error), L"An attribute should hold a real number, but holds \"12\"");
    }
}

TEST(Value, ComparesTypeAndContent)
{
    EXPECT_EQ(CValue(), CValue());
    // A difference of 0.0000005 counts as equal, one of 0.00001 doesn't.
    EXPECT_EQ(CValue(1.0), CValue(1.0000005));
    EXPECT_NE(CValue(1.0), CValue(1.00001));
    // Infinity minus infinity isn't a number, so a comparison by difference alone would fail here.
    EXPECT_EQ(CValue(HUGE_VAL), CValue(HUGE_VAL));
    EXPECT_NE(CValue(1.0), CValue(1));
    EXPECT_NE(CValue(1u), CValue(1));
    EXPECT_NE(CValue(true), CValue(1));
    EXPECT_NE(CValue(0), CValue());
    EXPECT_NE(CValue(1), CValue(2));

    const CValue text(L"Wall");
    CValue copy = text;
    EXPECT_EQ(text, copy);
    EXPECT_EQ(text, CValue(L"Wall"));
    EXPECT_NE(text, CValue(L"wall"));
    // Giving the copy another value must not reach the text it was copied from.
    copy = CValue(7);
    EXPECT_EQ(text.asString(), L"Wall");
}

TEST(Value, IsMadeFromEveryTypedValue)
{
    EXPECT_EQ(CValue(CRealValue<int>(-3)), CValue(-3));
    EXPECT_EQ(CValue(CRealValue<unsigned>(3)), CValue(3u));
    EXPECT_EQ(CValue(CRealValue<double>(3)), CValue(3.0));
    EXPECT_EQ(CValue(CRealValue<bool>(true)), CValue(true));
    EXPECT_EQ(CValue(CRealValue<std::wstring>(L"3")), CValue(L"3"));
}

TEST(RealValue, ReadsWritesAndCompares)
{
    CRealValue<double> length(12.5);
    EXPECT_EQ(length.getTypeId(), eValueType::Real);
    // A failed read keeps the earlier 12.5.
    EXPECT_FALSE(length.parse(L"wide"));
    EXPECT_EQ(length.format(), L"12.5");
    EXPECT_TRUE(length.parse(L"0.1000000001"));
    EXPECT_EQ(length.format(), L"0.1");
    EXPECT_TRUE(CRealValue<double>(0.1).isEqual(length));
    EXPECT_FALSE(CRealValue<double>(1).isEqual(CRealValue<int>(1)));

    CRealValue<double> stored(0);
    EXPECT_TRUE(stored.parseInvariant(length.formatInvariant()));
    // An exact comparison: the invariant text has to carry 0.1000000001 in full, although the
    // display shows 0.1.
    EXPECT_EQ(stored.get(), length.get());

    CRealValue<std::wstring> name(L"");
    EXPECT_TRUE(name.parse(L" any text "));
    const std::unique_ptr<IRealValue> copy = name.clone();
    name.parseInvariant(L"other");
    EXPECT_EQ(copy->format(), L" any text ");
    // Pins the number itself, so reordering the value types fails here.
    EXPECT_EQ(static_cast<int>(copy->getTypeId()), 5);
}
