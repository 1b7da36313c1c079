/*
 * Checks that entries wait for the load functions and that the later item of a key wins.
 */
#include "zenpando/core/keyeditems.h"

#include "host/testing/hostfixture.h"

class RegisteredItems : public HostFixture
{
};

TEST_F(RegisteredItems, theLastOneOfAKeyCounts)
{
    // A local type gets a table of its own.
    struct Item {
    };
    const Item first, second, other;
    KeyedItems<Item>::enter("cover", &first);
    KeyedItems<Item>::enter("cover", &second);
    KeyedItems<Item>::enter("endPage", &other);
    EXPECT_EQ(KeyedItems<Item>::find("cover"), nullptr);
    runLoadFunctions();
    EXPECT_EQ(KeyedItems<Item>::find("cover"), &second);
    EXPECT_EQ(KeyedItems<Item>::find("endPage"), &other);
    EXPECT_EQ(KeyedItems<Item>::find(""), nullptr);
}
