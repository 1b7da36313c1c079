/*
 * Checks the font lists against a cache file that the test encrypts and writes itself, and the
 * order of names on a plain list. The first test needs Liberation Sans, Liberation Serif and Noto
 * Sans CJK SC among the installed families.
 */
#include "zenpando/theme/colorsfonts/schemes/kxcustomfontsmgr.h"

#include "host/runtime/codecs.h"
#include "host/runtime/folders.h"
#include "host/testing/hostfixture.h"
#include "host/text/fontlibrary.h"
#include "zenpando/web/utils/signing.h"

#include <algorithm>

using CustomFonts = HostFixture;

TEST_F(CustomFonts, areTheInstalledOnesWithTheirOnlineNumbers)
{
    QByteArray cache;
    // The null is skipped and the text id ends the reading, so Liberation Serif gets 57 while
    // Liberation Sans, behind that entry, stays at 0.
    ASSERT_TRUE(ovrt::ovcodec::Aes256EcbPkcs5paddingEncrypt(
        secretNamed("font.cache"),
        R"([null, {"fontname": "Liberation Serif", "fontId": 57}, {"fontname": "Gone", "fontId": "text"},
            {"fontname": "Liberation Sans", "fontId": 58}])",
        cache));
    writeFile(ovrt::dirs::zavuriHome() + "/pomraFonts/cache/jsonCache/fontsdata", cache);
    // "Gone" is not installed, so it must not come back among the recent ones.
    addRecentFontNames({"Liberation Serif", "Gone", "Liberation Sans"});

    KxCustomFontsMgr fonts;
    QVariantMap lists;
    QObject::connect(&fonts, &KxCustomFontsMgr::sigGetFontLst, [&](const QVariantMap& told) { lists = told; });
    fonts.loadRecommendFonts();
    const auto listed = [&](const char* script, const char* list) {
        QStringList entries;
        for (const QVariant& font : lists[script].toMap()[list].toList())
            entries.append(font.toMap()["fontName"].toString() + ':' + font.toMap()["fontId"].toString());
        return entries;
    };

    EXPECT_EQ(listed("latin", "recent"), (QStringList{"Liberation Sans:0", "Liberation Serif:57"}));
    EXPECT_EQ(listed("asian", "recent"), QStringList());
    EXPECT_TRUE(listed("asian", "local").contains("Noto Sans CJK SC:0"));
    EXPECT_TRUE(fonts.isFontExist("Liberation Sans"));
    EXPECT_FALSE(fonts.isFontExist("liberation sans"));
}

TEST(FontNames, chineseOnesComeFirst)
{
    QStringList names{"b", "Zed 黑", "宋体", "C", "A", "黑体", "b"};
    std::sort(names.begin(), names.end(), fontNameLess);
    EXPECT_EQ(names, (QStringList{"黑体", "宋体", "Zed 黑", "A", "b", "b", "C"}));
    // Case is ignored: neither of the two is less, as a sort needs it for equal names.
    EXPECT_FALSE(fontNameLess("b", "B"));
}
