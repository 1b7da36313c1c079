#include "zenpando/document/pictures/fill_area_rule.h"

#include <QJsonDocument>
#include <QJsonObject>

#include <gtest/gtest.h>

namespace
{

FillAreaRule parsed(const char* json)
{
    return parseFillAreaRule(QJsonDocument::fromJson(json).object());
}

} // namespace

TEST(FillAreaRule, readsWhatTemplatesWrite)
{
    const FillAreaRule full = parsed(R"({"fill_mode": "FULL", "sacle_strategy": "Stretch", "fill_align": "CenterTop",
        "fill_effect": ["1", "5", "x", 2, "4"], "width_max": 20.5, "width_min": 1, "height_max": 9, "height_min": "8"})");
    EXPECT_EQ(full.fillMode, FillAreaRule::Full);
    EXPECT_EQ(full.scaleStrategy, FillAreaRule::Stretch);
    EXPECT_EQ(full.fillEffects, (QVector<int>{1, 4}));
    EXPECT_EQ(full.widthMax, 20.5);
    EXPECT_EQ(full.widthMin, 1);
    EXPECT_EQ(full.heightMax, 9);
    EXPECT_EQ(full.heightMin, 0);
    EXPECT_EQ(fillAlignCode(full.fillAlign), AlignCenterTop);

    EXPECT_EQ(parsed("{}").fillMode, FillAreaRule::Adaptive);
    EXPECT_EQ(parsed("{}").scaleStrategy, FillAreaRule::Smart);
    EXPECT_EQ(parsed(R"({"fill_mode": "Fix"})").fillMode, FillAreaRule::Fixed);
    EXPECT_EQ(parsed(R"({"fill_mode": "other"})").fillMode, FillAreaRule::OtherMode);
}

TEST(FillAreaRule, namesPlacesInTwoWays)
{
    const std::pair<const char*, FillAlign> cases[] = {
        {"LeftTop", AlignLeftTop}, {"lt", AlignLeftTop}, {"rb", AlignRightBottom}, {"CENTERMIDDLE", AlignCenterMiddle},
        {"all", AlignAll},         {"", NoFillAlign},    {"middle", NoFillAlign}};
    for (const auto& [text, code] : cases)
        EXPECT_EQ(fillAlignCode(text), code) << text;
}
