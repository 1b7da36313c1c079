// What the tests of the change with one click share.
#pragma once

#include "host/testing/hostfixture.h"
#include "host/text/privatefonts.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/theme/colorsfonts/kfontassistant.h"
#include "zenpando/theme/oneclick/fetch/ithemefetch.h"

#include <QDir>

// Gives the tests the ids of two themes, the paths of the requests and a fixture that looks up
// what a theme's record holds. The lookups go through the real fetch and wait for its answer, so
// that a test can name the path of a theme's file or font without writing it down.
inline constexpr int PlainTheme = 20270001;
inline constexpr int ThemeWithFont = 20270016;
inline const QString FetchedFace = "Pando Rounded";
inline const QString RecommendPath = "/proxy/newpando/api/theme_mb/v1/rec";
inline const QString InfoPath = "/download/v1/theme_mb";
inline const QString ContentsPath = "/download/pre/v2/token/theme_mb_zt";
inline const QString FontSchemePath = "/download/pre/v2/token/font_scheme";

class ThemeFixture : public HostFixture
{
protected:
    ~ThemeFixture() override { KFT_RemovePrivateFont(FetchedFace); } // fonts outlive the application of a test

    // If the record doesn't come in time, the test is marked as failed but runs on with a default
    // record, whose empty URL gives an empty path.
    static slide_theme::ThemeTemplateFetchData fetched(int theme)
    {
        // Declared before the fetch and so destroyed after it, as the callback writes to it by
        // reference.
        std::optional<slide_theme::ThemeTemplateFetchData> record;
        const auto fetch = slide_theme::createThemeFetch();
        fetch->getThemeAsync({.templateId = theme}, {}, [&](const auto& data) { record = data; }, {});
        EXPECT_TRUE(waitUntil([&] { return record.has_value(); }));
        return record.value_or(slide_theme::ThemeTemplateFetchData());
    }

    static QString filePathOf(int theme) { return QUrl(fetched(theme).storageUrl).path(); }
    // For a record without fonts, value(0) gives a default entry and so an empty path, where an
    // index would be out of range.
    static QString fontPath() { return QUrl(fetched(ThemeWithFont).fonts.value(0).storage_url).path(); }
    static bool hasFont() { return KxOnlineFontController::indexOfFont(FetchedFace) != -1; }
    static QStringList fontFiles()
    {
        return QDir(KFontAssistant::hiddenFontsDir()).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    }
};
