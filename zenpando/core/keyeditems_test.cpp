#include "zenpando/core/keyeditems.h"

#include <gtest/gtest.h>

TEST(KeyedItems, theLastOneOfAKeyCounts)
{
    struct Item {
    };
    const Item first, second, other;
    KeyedItems<Item>::enter("cover", &first);
    KeyedItems<Item>::enter("cover", &second);
    KeyedItems<Item>::enter("endPage", &other);
    EXPECT_EQ(KeyedItems<Item>::find("cover"), nullptr); // the application isn't there yet
    runLoadFunctions();
    EXPECT_EQ(KeyedItems<Item>::find("cover"), &second);
    EXPECT_EQ(KeyedItems<Item>::find("endPage"), &other);
    EXPECT_EQ(KeyedItems<Item>::find(""), nullptr);
}
