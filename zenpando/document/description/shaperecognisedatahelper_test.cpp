#include "zenpando/document/description/shaperecognisedatahelper.h"

#include <QJsonDocument>

#include <gtest/gtest.h>

namespace
{

QJsonObject json(const char* text)
{
    return QJsonDocument::fromJson(QByteArray(text).replace('\'', '"')).object();
}

} // namespace

TEST(ShapeRecognition, gathersTheParagraphsOfAShape)
{
    ShapeRecogniseDataHelper helper;
    helper.parse(json("{'shape_id': [3], 'text_range': [[[0, 5, 1]]]}")); // without label
    EXPECT_EQ(helper.shapeId, -1);

    helper.parse(json(R"({'label': {'OVO_VQ_UNIT_TYPE': 'f'}, 'shape_id': [12], 'text_range': [
                          [[0, 5, 1], [6, 12, 2, {'bulletType': 2, 'split': true, 'delEnter': true}], 7],
                          [[20, 30, 1]]]})"));
    EXPECT_EQ(helper.shapeId, 12);
    EXPECT_EQ(helper.unitTags, (QMap<QString, QString>{{"OVO_VQ_UNIT_INDEX", ""}, {"OVO_VQ_UNIT_TYPE", "f"}}));
    ASSERT_EQ(helper.textRanges.size(), 3);
    EXPECT_EQ(helper.textRanges[0].end, 5);
    EXPECT_EQ(helper.textRanges[0].bulletType, -1);
    EXPECT_EQ(helper.textRanges[1].bulletType, 2);
    EXPECT_TRUE(helper.textRanges[1].split);
    EXPECT_FALSE(helper.textRanges[1].deleteEnter);
    EXPECT_EQ(helper.textRanges[2].start, -1);

    helper.parse(json("{'label': {}, 'shape_id': 12, 'text_range': [[[1, 2, 1]]]}"));
    EXPECT_EQ(helper.shapeId, 0);
    EXPECT_EQ(helper.textRanges.size(), 4);
    helper.clear();
    EXPECT_EQ(helper.shapeId, -1);
    EXPECT_TRUE(helper.textRanges.isEmpty() && helper.unitTags.isEmpty());
}
