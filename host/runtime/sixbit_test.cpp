/*
 * Checks both directions of the six-bit code with the same pairs, from no bytes to three, and that
 * a foreign character is refused.
 */
#include "host/runtime/sixbit.h"

#include <gtest/gtest.h>

TEST(SixBit, knownTextsAndBack)
{
    const struct {
        QByteArray bytes;
        QByteArray text;
    } cases[] = {{"", ""}, {"a", "X1"}, {"ab", "X96"}, {"abc", "X9sO"}, {"\xff", "_3"}, {QByteArray(1, '\0'), "00"}};
    for (const auto& one : cases) {
        EXPECT_EQ(encodeSixBit(one.bytes), one.text);
        EXPECT_EQ(decodeSixBit(one.text), one.bytes);
    }
    EXPECT_FALSE(decodeSixBit("a+b"));
}
