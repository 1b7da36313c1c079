// Fonts that were fetched for a design.
#include "host/addons/kpomraresapplysdk.h"
#include "host/testing/testruntime.h"
#include "host/text/fontlibrary.h"
#include "host/text/privatefonts.h"

#include <QApplication>
#include <QDirIterator>

#include <gtest/gtest.h>

TEST(OnlineFonts, serveAtOnceAndAfterTheNextStart)
{
    testApplication();
    TestRuntime runtime;
    QDirIterator fonts(testApplication().applicationDirPath() + "/service-data", {"*.ttf"}, QDir::Files,
                       QDirIterator::Subdirectories);
    ASSERT_TRUE(fonts.hasNext());
    const QString file = fonts.next();
    // Registered only to learn the name of its face, and removed again so that the first requests
    // meet a font that is not there.
    const QString face = KFT_AddPrivateFont(file).value(0);
    ASSERT_FALSE(face.isEmpty());
    KFT_RemovePrivateFont(face);

    KPomraResApplySDK& fetched = *KPomraResApplySDK::getInstance();
    QVariantMap result;
    const auto apply = [&](int action, QVariantMap font) {
        font.insert({{"applyAction", action}, {"copyFile", true}, {"addRecentFont", true}});
        return fetched.pomraResApply({{"type", "online_font"}}, font, result) && result["is_ok"].toBool();
    };
    using Fonts = KPomraResApplySDK;
    // Asking by name fails as long as neither a registered font nor a kept file has it.
    EXPECT_FALSE(apply(Fonts::FontOfName, {{"fontName", face}}));
    // A name that climbs out of the folder is refused as well.
    EXPECT_FALSE(apply(Fonts::FontOfName, {{"fontName", "../" + face}}));
    // With "copyFile" set, this also leaves the copy that registerKeptFonts needs further down.
    EXPECT_TRUE(apply(Fonts::FontOfFile, {{"fontFamily", face}, {"fontFilePath", file}}));
    EXPECT_TRUE(apply(Fonts::FontList, {{"installedFonts", QStringList{face}}}));
    // The font entered last stands first.
    EXPECT_EQ(recentFontNames().value(0), face);

    KFT_RemovePrivateFont(face); // as when the program ends
    EXPECT_EQ(KxOnlineFontController::indexOfFont(face), -1);
    // The registration is gone by now, so only the copy in the folder can bring the face back.
    fetched.registerKeptFonts();
    EXPECT_NE(KxOnlineFontController::indexOfFont(face), -1);
    // Later tests in the same process should not find the font.
    KFT_RemovePrivateFont(face);
}
