#include "zenpando/online/matching/featureresult.h"

#include <QJsonDocument>

#include <gtest/gtest.h>

namespace
{

FeatureResult parsed(const char* json)
{
    const QJsonDocument document = QJsonDocument::fromJson(QByteArray(json).replace('\'', '"'));
    EXPECT_TRUE(document.isObject()) << json;
    return FeatureResult::parse(document.object().toVariantMap());
}

} // namespace

TEST(FeatureResult, readsEachFeature)
{
    const FeatureResult result = parsed(R"({
        'smartAjust': '{\'x\': 1}',
        'firstOneOfEveryThemeFlag': true,
        'applyStyleInfo': {'colorSchemes': {'colors': ['#FF8000', '0x10']}},
        'featureInfos': {
            'carousel': [{'path': 'p', 'type': 't', 'uidMap': [{'ssUid': '1'}, {'ssUid': '2'}]}],
            'beautitable': [{'skinIdx': 3, 'strategy': 2, 'rgbs': ['1'], 'uidMap': [{'ssUid': '7'}], 'adjustW': 1.5},
                            {'skinIdx': 9, 'adjustH': 2}],
            'beautichart': [{'ssUid': '4', 'csUid': '5', 'fileKey': 'k'}],
            'collage': [{'scheme': {'code': 'c', 'width': 30, 'height': 20,
                                    'rect': [{'left': 1, 'width': 9, 'index': 5}, {'width': 'wide', 'index': 'x'}]},
                         'type': 'crop', 'isVisual': 'no', 'uidMap': [{'csUid': 'x'}]}, {}],
            'creativecrop': [{'picId': 'first'}, {'picId': 'last'}],
            'texttodiagram': [{'cDiagUid': 'd', 'unitType': 'l', 'diagSUidMap': [
                                  {'csUid': 'c', 'ssUid': 's', 'fontInfo': {'fontSize': 12, 'fontType': 1}}]},
                              {'cDiagUid': 'empty', 'diagSUidMap': []}],
            'replacecontent': [{'unit_type': 'a', 'content': [1], 'sdUid': 'd1'},
                               {'unit_type': 'b', 'content': 'x', 'ssUid': 's1', 'sdUid': 'd1'},
                               {'unit_type': 'b', 'ssUid': 's1'}],
            'titlecontent': [{'sid': 'one', 'sUidMap': [{'csUid': 'c', 'ssUid': 's'}],
                              'featureInfos': {'carousel': [{'path': 'inside'}]}}]
        },
        'sUidMap': [{'ssUid': 's', 'picNoClip': 1, 'overlying': true, 'fontInfo': {'fontSize': 20, 'fontType': -1}},
                    {'ssUid': 't', 'overlying': false, 'fontInfo': {'fontSize': 20, 'fontType': 5}}],
        'ipUidMap': [{'sipUid': 'i', 'path': 'p'}, {'path': 'p'}]
    })");

    EXPECT_EQ(result.smartAdjust["x"], 1);
    EXPECT_EQ(result.themeColors, (QStringList{"0xFF8000", "0x10"}));
    ASSERT_EQ(result.carousels.size(), 1);
    EXPECT_EQ(result.carousels[0].ssUids, (QSet<QString>{"1", "2"}));

    ASSERT_TRUE(result.tableBeautify);
    EXPECT_EQ(result.tableBeautify->skinIdx, 3);
    EXPECT_EQ(result.tableBeautify->caller, 1);
    EXPECT_EQ(result.tableBeautify->strategy, 2);
    EXPECT_EQ(result.tableBeautify->colors[0], 0xFF8000);
    EXPECT_EQ(result.tableBeautify->colors[1], 0x10);
    EXPECT_EQ(result.tableBeautify->colors[2], 0);
    ASSERT_EQ(result.tableBeautify->adjustments.size(), 2);
    EXPECT_EQ(result.tableBeautify->adjustments[0].ssUid, "7");
    EXPECT_EQ(result.tableBeautify->adjustments[1].adjustH, 2);

    EXPECT_EQ(result.charts[0].fileKey, "k");
    ASSERT_EQ(result.collages.size(), 2);
    EXPECT_EQ(result.collages[0].mode, FeatureResult::CollageInfo::Crop);
    EXPECT_TRUE(result.collages[0].isVisual);
    EXPECT_EQ(result.collages[0].canvas, QSizeF(30, 20));
    EXPECT_EQ(result.collages[0].frames, (QVector<QRectF>{{1, 0, 9, 0}, {0, 0, 0, 0}}));
    EXPECT_EQ(result.collages[0].frameIndexes, (QVector<int>{5, 1}));
    EXPECT_EQ(result.creativeCrop->picId, "last");
    EXPECT_EQ(result.textToDiagrams.keys(), QStringList{"d"});

    EXPECT_EQ(result.replaceContents->count, 3);
    EXPECT_EQ(result.replaceContents->byUid.keys(), (QStringList{"d1", "s1"}));
    const FeatureResult::TitleContentInfo title = result.titleContents["one"];
    EXPECT_EQ(title.pairs.first().second, "s");
    EXPECT_EQ(title.nested->carousels[0].path, "inside");

    EXPECT_EQ(result.picNoClip["s"], 1);
    EXPECT_EQ(result.overlyingUids, QStringList{"s"});
    EXPECT_EQ(result.fonts.keys(), QStringList{"s"});
    EXPECT_EQ(result.fonts["s"].fontSize, 20);
    ASSERT_EQ(result.pictureReplacements.size(), 1);
    EXPECT_EQ(result.pictureReplacements[0].crop, 1);
}

TEST(FeatureResult, bearsWhatIsMissing)
{
    const FeatureResult nothing = parsed("{'smartAjust': 'no json', 'sUidMap': [{'ssUid': 's', 'picNoClip': 1}]}");
    EXPECT_TRUE(nothing.smartAdjust.isEmpty());
    EXPECT_FALSE(nothing.tableBeautify || nothing.creativeCrop || nothing.replaceContents);
    EXPECT_TRUE(nothing.picNoClip.isEmpty()); // without features nobody asks for it

    const FeatureResult wrong = parsed("{'featureInfos': {'beautitable': [{'rgbs': ['#FF']}], 'carousel': 7, "
                                       "'titlecontent': [], 'collage': [1]}, 'ipUidMap': 'x'}");
    EXPECT_EQ(wrong.tableBeautify->colors[0], 0);
    EXPECT_EQ(wrong.titleContents.keys(), QStringList{""});
}
