/*
 * Stores a bool, a number and a text for one feature and reads them back with matching and other
 * types.
 */
#include "zenpando/document/base/feature_parameters.h"

#include "host/runtime/hostconfig.h"
#include "host/testing/hostfixture.h"

using FeatureParameters = HostFixture;

TEST_F(FeatureParameters, otherTypesGiveTheDefault)
{
    HostConfig& config = HostConfig::instance();
    config.set(HostConfig::Section::Items, "48309", "yes", true);
    config.set(HostConfig::Section::Items, "48309", "size", 5);
    config.set(HostConfig::Section::Items, "48309", "name", "n");
    EXPECT_TRUE(jsonBool(48309, "yes", false));
    // The number 5 doesn't convert to true; the true is the default.
    EXPECT_TRUE(jsonBool(48309, "size", true));
    EXPECT_FALSE(jsonBool(1, "yes", false));
    EXPECT_EQ(jsonInt(48309, "size", 3), 5);
    EXPECT_EQ(jsonInt(48309, "name", 3), 3);
    EXPECT_EQ(jsonString(48309, "name", "d"), "n");
    EXPECT_EQ(jsonString(48309, "absent", "d"), "d");
    // The configuration is a shared instance, so the values would otherwise stay for later tests.
    config.reset();
}
