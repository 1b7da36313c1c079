/*
 * Lets CloudFont fetch, reuse and remove fonts, and checks the signals, the files in the hidden
 * folder and the painted slides. Most tests go through the fixture's download(), which waits until
 * the object is idle and returns what was signalled. The last two turn to its neighbours:
 * KFontAssistant, which writes a group of fonts into slides, and the window that shows the
 * progress.
 */
#include "zenpando/theme/oneclick/cloudfont.h"

#include "host/shell/kmainwindow.h"
#include "host/testing/deck.h"
#include "host/text/textframe.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/theme/oneclick/ithemeschedule.h"
#include "zenpando/theme/oneclick/oneclick_test.h"
#include "zenpando/web/pagescripts_test.h"

using namespace slide_theme;

namespace
{

class Fonts : public ThemeFixture
{
protected:
    static QVariantMap font() { return toFontsMap(fetched(ThemeWithFont))["lists"].toList().value(0).toMap(); }

    // "success", "failure", or nothing where there was nothing to fetch.
    QString download(const QVariantList& fonts)
    {
        QString heard;
        // The connections end with this local object, so a later download in the same test can't
        // write into a string that is gone.
        QObject listener;
        QObject::connect(&cloud, &CloudFont::downloadFontSuccess, &listener, [&] { heard += "success"; });
        QObject::connect(&cloud, &CloudFont::downloadFontFailure, &listener, [&] { heard += "failure"; });
        cloud.download(fonts);
        // The signals belong to a later turn, so nothing may be heard yet. finish() makes the
        // object idle and the signal follows in the same call, so once the wait is over it has
        // been heard.
        EXPECT_EQ(heard, "");
        EXPECT_TRUE(waitUntil([&] { return cloud.isIdle(); }));
        return heard;
    }

    CloudFont cloud;
};

} // namespace

TEST_F(Fonts, slidesFollowAFontThatComesAndGoes)
{
    Deck talk = deck().slide().textBox("Quick growing gardens").at(20, 20, 600, 100);
    talk.lastShape().textFrame().textRange().font().setName(FetchedFace);
    const QImage without = talk.painted(1);

    EXPECT_EQ(download({font()}), "success");
    EXPECT_EQ(fontFiles(), QStringList{FetchedFace + ".ttf"});
    EXPECT_NE(talk.painted(1), without);

    removeFetchedFonts(cloud.fontNames());
    EXPECT_FALSE(hasFont());
    EXPECT_EQ(fontFiles(), QStringList());
    EXPECT_EQ(talk.painted(1), without);
}

TEST_F(Fonts, aFontIsFetchedOnceAndLaterComesFromItsFolder)
{
    const QVariantMap wanted = font();
    // Not waited for. The next call finds the same id in flight and starts no second group, yet
    // hears the end of the first.
    cloud.download({wanted});
    EXPECT_EQ(download({wanted, QVariantMap{{"name", "Carlito"}, {"id", 3}, {"file_url", wanted["file_url"]}}}),
              "success");
    // Takes away the registration but not the file, so the next download finds the font in the
    // folder and signals nothing.
    KFT_RemovePrivateFont(FetchedFace);

    EXPECT_EQ(download({wanted}), "");
    EXPECT_TRUE(hasFont());
    EXPECT_EQ(cloud.fontNames(), QStringList()) << "a stop would take the font of an earlier theme away";
    EXPECT_EQ(seen(fontPath()).size(), 1);
}

TEST_F(Fonts, badFontsLeaveNothingBehind)
{
    const QVariantMap good = font();
    // Each case spoils a good font. The first three are passed over before any fetch and give no
    // signal; the others are tried and fail.
    const struct {
        QVariantMap changes;
        const char* heard;
    } cases[] = {
        {{{"name", "../x"}}, ""},
        {{{"name", "a/b"}}, ""},
        {{{"file_url", ""}}, ""},
        {{{"md5", QString(32, '0')}}, "failure"},
        {{{"file_url", good["file_url"].toString() + "-gone.zip"}}, "failure"},
        {{{"file_url", fetched(PlainTheme).storageUrl}, {"md5", ""}}, "failure"}, // it comes, but is no font
    };
    for (const auto& one : cases) {
        QVariantMap bad = good;
        bad.insert(one.changes);
        EXPECT_EQ(download({bad}), one.heard);
        EXPECT_EQ(fontFiles(), QStringList());
        // The folder above is looked at too, as "../x" would end up there.
        EXPECT_EQ(QDir(KFontAssistant::hiddenFontsDir() + "..").entryList(QDir::Files), QStringList());
    }
}

TEST_F(Fonts, oneThatFailsDoesNotStopTheOthers)
{
    const QVariantMap gone{{"name", "Gone"}, {"id", 5}, {"file_url", font()["file_url"].toString() + "-gone.zip"}};
    // The good font is held up so that the other can fail first. The group then counts as failed,
    // but the font that came late is still loaded.
    bend(fontPath(), {{"delay", 200}});
    EXPECT_EQ(download({gone, font()}), "failure");
    EXPECT_TRUE(hasFont());
}

TEST_F(Fonts, aCutFileIsNoFont)
{
    download({font()});
    const QByteArray whole = readFile(KFT_GetPrivateFontFilePath(FetchedFace));
    const QString path = KFontAssistant::hiddenFontsDir() + "Cut.ttf";
    // From an empty file to half a font, written to the same path one after the other; none may
    // yield a face.
    for (const int size : {0, 11, 40, whole.size() / 2}) {
        writeFile(path, whole.left(size));
        EXPECT_EQ(KFT_AddPrivateFont(path), QStringList()) << size;
    }
}

TEST_F(Fonts, aGroupIsWrittenIntoTitlesAndTexts)
{
    const auto named = [](const char* name, int use) {
        return QVariantMap{{"name", name}, {"font_type", 2}, {"use_type", use}};
    };
    KFontAssistant assistant;
    QString result;
    // Carlito is given twice with the same use and counts once, which leaves two fonts in the
    // group. Use 1 ends up in the title and use 2 in the text box.
    assistant.downloadGroupFonts(7, {named("Caladea", 1), named("Carlito", 2), named("Carlito", 2)}, &result);
    EXPECT_EQ(result, R"({"is_ok":true,"need_download":false})");
    EXPECT_EQ(assistant.group(7)->fonts.size(), 2u);

    Deck talk = deck().slide(LayoutTitle).textBox("Text");
    talk.shape(1, 1).textFrame().textRange().setText("Title");
    // There is no group 8, so this fails. Group 7 works without a slide, as the presentation is
    // given.
    EXPECT_EQ(assistant.applyGroupFontsToSlide(8, &talk.on(1), &talk.presentation(), false), E_FAIL);
    EXPECT_EQ(assistant.applyGroupFontsToSlide(7, nullptr, &talk.presentation(), true), S_OK);
    EXPECT_EQ(talk.shape(1, 1).textFrame().textRange().font().name(), "Caladea");
    EXPECT_EQ(talk.lastShape().textFrame().textRange().font().eastAsianName(), "Carlito");
}

TEST_F(Fonts, theWindowShowsSlidesThenFontsAndCancels)
{
    for (const bool replaces : {false, true}) {
        const auto schedule = createThemeSchedule(0);
        int cancels = 0;
        QObject::connect(schedule.get(), &IThemeSchedule::canceled, [&] { ++cancels; });
        schedule->show(replaces);
        schedule->init(0, 4, 20);
        // The progress must be kept until the page can show it.
        schedule->addPercent(2); // before the page is there
        const KxWebViewContainer& page = *window().findChild<KDownloadWindow*>()->webWidget()->webViewContainer();
        const auto shows = [&](const QString& text) {
            return waitUntil([&] {
                return page.isScriptReady() &&
                       runInPage(page, "document.body.innerText").toString().simplified() == text;
            });
        };
        EXPECT_TRUE(shows(replaces ? "Downloading the theme… 40% Cancel" : "Applying the theme… 40% Cancel"));

        schedule->addPercent(9);
        schedule->switchFontProcess();
        schedule->updateExternPercent(99);
        // The page is expected to stay at 99% although 100 was reported.
        schedule->updateExternPercent(100);
        EXPECT_TRUE(shows("Downloading fonts… 99% Cancel"));

        // One round cancels with the Escape key, the other with the button; both must be heard
        // exactly once.
        runInPage(page, replaces ? "document.dispatchEvent(new KeyboardEvent('keydown', {key: 'Escape'}))"
                                 : "document.getElementById('cancel').click()");
        EXPECT_TRUE(waitUntil([&] { return cancels == 1; }));
        EXPECT_TRUE(schedule->close());
        turn();
    }
}
