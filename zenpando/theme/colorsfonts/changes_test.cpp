// New colours and fonts for the open presentation, against the local service.
#include "host/base/openwork.h"
#include "host/document/fillformat.h"
#include "host/document/selection.h"
#include "host/document/table.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/slideshow.h"
#include "host/shell/widgets/dialogs.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/info/widgets/kxpandoshorttoast.h"
#include "zenpando/beautify/progress/kxbeautifytoastwidget.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/theme/colorsfonts/colors/kxcolorselector.h"
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifycontroller.h"
#include "zenpando/theme/colorsfonts/fonts/kxthemefontsbeautifycontroller.h"
#include "zenpando/theme/colorsfonts/united/kxunitedfontassistant.h"
#include "zenpando/theme/oneclick/oneclick_test.h"
#include "zenpando/theme/oneclick/toast/themetoastqwidget.h"

#include <QScopedValueRollback>
#include <QThread>
#include <QTimer>

namespace
{

// Limit for one wait on an apply or a preview. The palette test leaves waitUntil at its default.
constexpr int Patience = 120000; // ms
const QString RecognitionPath = "/proxy/orvik/api/recognition/api/recognition/v3";
// Twelve entries, and position 4, counted from zero, is #c03060. The tests look for that value as
// accent 1, so moving or changing it breaks their checks on masters and pixels.
const QVariantList Scheme{"#101820", "#ffffff", "#203040", "#eef2f6", "#c03060", "#30a060",
                          "#3060c0", "#c09030", "#8050b0", "#208090", "#3060c0", "#8050b0"};

// Read by slowSlides at the time of the call, so a test can change the pace after the item has
// been built. It has to be back at 0 when a test ends, or later ones slow down too.
int delayOfSlides = 0; // ms
const SlideColorsItem slowSlides([](_Slide&) -> HRESULT {
    QThread::msleep(ulong(delayOfSlides));
    return S_OK;
});

// Tests share one pattern: open() brings a deck into the application, colors() or fonts() builds
// the parameters, a controller applies or previews them, and saved bytes are compared with those
// taken before. Equal bytes after an undo, a cancel or a failure show that nothing was left
// behind.
class Changes : public ThemeFixture
{
protected:
    Deck open(const QByteArray& file)
    {
        // The counter gives each opened deck its own path, even when a test opens the same bytes
        // repeatedly.
        const QString path = m_files.filePath(QStringLiteral("deck%1.pptx").arg(++m_opened));
        writeFile(path, file);
        _Presentation* opened = BEAUTIFYDOCUMENT::openPresentationFile(path);
        turn(2);
        // The empty deleter leaves the presentation to the application: dropping the Deck doesn't
        // close the document, and a Deck mustn't be used after its document has been closed.
        return Deck(std::shared_ptr<_Presentation>(opened, [](_Presentation*) {}));
    }

    // The end of an apply that has begun.
    static QString endOf(SchemeController& controller)
    {
        QString heard;
        // Ties the connections to this call. When it goes out of scope they end, so a later signal
        // can't write to the dead string.
        QObject listener;
        QObject::connect(&controller, &SchemeController::applySucceeded, &listener, [&] { heard = "success"; });
        QObject::connect(&controller, &SchemeController::applyFailed, &listener, [&] { heard = "failure"; });
        QObject::connect(&controller, &SchemeController::applyCancelled, &listener, [&] { heard = "cancel"; });
        // The signals are heard from here on, so call this straight after apply has returned and
        // before events run. After a timeout the expectation fails and the result is empty.
        EXPECT_TRUE(waitUntil([&] { return !heard.isEmpty(); }, Patience));
        return heard;
    }

    static QVariantMap colors(const QVariantMap& more = {}, const QVariantList& scheme = Scheme)
    {
        QVariantMap parameters{
            {"method", "ChangeColor"}, {"color", QVariantMap{{"color_scheme", scheme}}}, {"hideApplyWindow", true}};
        // Entries of the caller come last and replace defaults of the same key.
        parameters.insert(more);
        return parameters;
    }
    static QVariantMap fonts(const QString& latin, const QVariantMap& more = {})
    {
        QVariantList list;
        // Uses 1 and 2 get the fixed CJK face, 3 and 4 the given Latin one. That is why the tests
        // compare latinFont with the argument.
        for (int use = 1; use <= 4; ++use)
            list.append(QVariantMap{{"id", 0},
                                    {"name", use <= 2 ? "Noto Sans CJK SC" : latin},
                                    {"font_type", 2},
                                    {"use_type", use},
                                    {"file_url", ""}});
        QVariantMap parameters{{"method", "ChangeFont"}, {"font", QVariantMap{{"font_group_id", 0}, {"fonts", list}}}};
        parameters.insert(more);
        return parameters;
    }
    static QString faceOf(const Shape& shape) { return shape.textFrame().textRange().font().name(); }

private:
    // Removed together with the fixture, decks included.
    QTemporaryDir m_files;
    int m_opened = 0;
};

} // namespace

TEST_F(Changes, coloursGoToTheMastersOrToChosenSlides)
{
    Deck made = deck();
    // The same accent 1 rectangle on three slides, so a change of scheme shows in the picture and
    // slides can be told apart by whether they changed.
    for (int number = 1; number <= 3; ++number)
        made.slide().shape().at(50, 50, 200, 100).fill(accent(1));
    Deck talk = open(made.saved());
    const QByteArray before = talk.saved();
    const QImage first = talk.painted(1);
    KxThemeColorsBeautifyController controller;

    // Eleven colours instead of twelve, then a style above and one below those used elsewhere
    // here, 1 to 3. The refusal comes as the return value, before anything is written.
    const struct {
        QVariantMap parameters;
    } refused[] = {{colors({}, Scheme.mid(1))}, {colors({{"style", 5}})}, {colors({{"style", 0}})}};
    for (const auto& one : refused) {
        controller.init();
        EXPECT_EQ(controller.apply(one.parameters), E_FAIL);
    }
    EXPECT_EQ(talk.saved(), before);

    controller.init();
    ASSERT_EQ(controller.apply(colors({{"style", 1}})), S_OK);
    // Read with no wait in between: without chosen slides, this apply is finished when it returns.
    // With applySelectSlide the end comes later, through a signal.
    EXPECT_EQ(talk.on(2).master()->colorScheme().getColor(4).toQColor(), QColor("#c03060"));
    talk.tool().undo(1);
    EXPECT_EQ(talk.saved(), before);

    // Indexes count from zero while Deck counts from one, so {1} is slide 2. Hence slide 1 must
    // look as before and slide 2 must change.
    ASSERT_EQ(BEAUTIFYDOCUMENT::selectSlidesByIndexes({1}), S_OK);
    controller.resetIfIdle();
    controller.init();
    ASSERT_EQ(controller.apply(colors({{"style", 1}, {"applySelectSlide", true}})), S_OK);
    // Has to stand before endOf, while the first apply is still running. The refused call mustn't
    // disturb it, as the success below shows.
    EXPECT_EQ(controller.apply(colors()), E_FAIL) << "one at a time";
    ASSERT_EQ(endOf(controller), "success");
    EXPECT_EQ(talk.painted(1), first);
    // On a 960 by 540 slide this is about (137, 108), inside the rectangle that spans 50 to 250
    // across and 50 to 150 down.
    EXPECT_EQ(talk.painted(2).pixelColor(talk.painted(2).width() / 7, talk.painted(2).height() / 5), QColor("#c03060"));
    talk.tool().undo(1);
    EXPECT_EQ(talk.saved(), before);
}

TEST_F(Changes, theUserHearsWhenNoSlideShowsTheNewColours)
{
    // A fixed RGB fill ignores the scheme, so the user has to be told; an accent fill follows it,
    // so no toast may appear.
    for (const auto& [color, isTold] : {std::pair(drawing::Color::fromRgb(0x202020), true), {accent(1), false}}) {
        // The shape covers the whole slide, so a changed background can't count as a visible
        // difference.
        Deck made = deck().slide(LayoutBlank).shape().at(0, 0, 960, 540).fill(color);
        // An outline could take a theme colour of its own and spoil the fixed RGB case.
        made.lastShape().lineFormat().setVisible(false);
        const Deck talk = open(made.saved());
        KxThemeColorsBeautifyController controller;
        controller.init();
        ASSERT_EQ(controller.apply(colors({{"style", 1}})), S_OK);
        const QPointer toast = window().findChild<KxPandoShortToast*>();
        EXPECT_EQ(!toast.isNull(), isTold);
        // Without this the search after the second apply would find the old toast. In the accent
        // case the pointer is null and delete does nothing.
        delete toast;
        ASSERT_EQ(controller.apply(colors({{"style", 1}})), S_OK); // the same once more
        EXPECT_EQ(window().findChild<KxPandoShortToast*>(), nullptr);
    }
}

TEST_F(Changes, whoWaitsForNewColoursHearsThatTheyWereStopped)
{
    Deck talk = open(deck().slide().slide().slide().saved());
    const QByteArray before = talk.saved();
    KxThemeColorsBeautifyController controller;
    int cancelled = 0;
    QObject::connect(&controller, &SchemeController::applyCancelled, [&] { ++cancelled; });
    // Queued before apply, because apply doesn't return until it's done: the click has to arrive
    // from the events handled inside it.
    QTimer::singleShot(0, &controller, [this] { // once the bar lets events pass
        window().findChild<slide_theme::ThemeToastQWidget*>()->findChild<QAbstractButton*>("Stop")->click();
    });
    controller.init();
    {
        // Keeps the work going long enough for the click to land; leaving the block puts the delay
        // back to 0.
        const QScopedValueRollback slow(delayOfSlides, 400);
        // S_FALSE tells a stop by the user from a refusal, which is E_FAIL. It still passes
        // SUCCEEDED, so callers must compare the value itself.
        EXPECT_EQ(controller.apply(colors({{"style", 1}})), S_FALSE);
    }
    // No wait is needed: the signal was sent before apply returned, and exactly once.
    EXPECT_EQ(cancelled, 1);
    EXPECT_EQ(talk.saved(), before);
}

TEST_F(Changes, aPreviewLeavesNoTrace)
{
    Deck talk = open(readFile(sampleTalk()));
    const QByteArray before = talk.saved();
    KxThemeColorsBeautifyController controller;
    QObject listener;
    for (int round = 0; round < 3; ++round) {
        controller.resetIfIdle();
        controller.init();
        controller.setPictureSize({480, 270});
        QImage shown;
        QObject::connect(&controller, &SchemeController::previewFinished, &listener,
                         [&](const QImage& picture) { shown = picture; });
        // Styles 1, 2 and 3 in turn, on one controller.
        ASSERT_EQ(controller.preview(colors({{"style", 1 + round}})), S_OK);
        ASSERT_TRUE(waitUntil([&] { return !shown.isNull(); }, Patience));
        EXPECT_EQ(shown.size(), QSize(480, 270));
    }
    // Equal bytes alone would also fit a change that was made and taken back; an empty undo list
    // rules that out.
    EXPECT_FALSE(talk.tool().undoCount() > 0);
    EXPECT_EQ(talk.saved(), before);
}

TEST_F(Changes, aSlideShowEndsAPreviewWithoutAPicture)
{
    Deck talk = open(readFile(sampleTalk()));
    KxThemeColorsBeautifyController controller;
    QList<QImage> shown;
    QObject::connect(&controller, &SchemeController::previewFinished,
                     [&](const QImage& slide) { shown.append(slide); });
    controller.init();
    controller.setPictureSize({480, 270});
    ASSERT_EQ(controller.preview(colors()), S_OK);
    // Started right after preview has returned, before events run, so the preview is still under
    // way.
    window().commands()->command("SlideShowFromCurrent")->trigger();
    EXPECT_TRUE(waitUntil([&] { return !shown.isEmpty(); }, Patience));
    SlideShow::running(talk.presentation())->end();
    // One signal with a null image: whoever waits for a preview gets an answer even when there's
    // no picture. A finished picture or a second signal would fail here.
    EXPECT_EQ(shown, QList<QImage>{QImage()});
}

TEST_F(Changes, aPairOfFontsReachesTypedFacesAndNewSlides)
{
    Deck made = deck().slide(LayoutTitle).textBox("plain");
    // This face is set on the text itself, so a change of the theme's fonts alone wouldn't reach
    // it.
    made.textBox("typed").lastShape().textFrame().textRange().font().setName("DejaVu Serif");
    Deck talk = open(made.saved());
    const QByteArray before = talk.saved();
    KxThemeFontsBeautifyController controller;

    // Recognition answers with an error, and the applies below must succeed regardless.
    bend(RecognitionPath, {{"status", 500}, {"body", "{}"}});
    // The second round replaces faces the first one wrote, and the third returns to a face used
    // before. Each apply is one undo step, hence undo(3) below.
    for (const char* face : {"Caladea", "Carlito", "Caladea"}) {
        controller.init();
        ASSERT_EQ(controller.apply(fonts(face)), S_OK);
        ASSERT_EQ(endOf(controller), "success");
        for (Shape* shape : talk.on(1).shapes().range())
            EXPECT_EQ(faceOf(*shape), face);
        // Text that takes its face from the theme, as on new slides, depends on the master rather
        // than on the shapes checked above.
        EXPECT_EQ(talk.on(1).master()->fontScheme().majorFont().latinFont(), face);
    }
    talk.tool().undo(3);
    EXPECT_EQ(talk.saved(), before);

    // Needs the undo above: otherwise the typed box would already be in Caladea. Shape 3 is the
    // plain box, shape 4 the typed one, after the two placeholders of the title layout.
    controller.setReplaceAllText(false);
    controller.init();
    ASSERT_EQ(controller.apply(fonts("Caladea")), S_OK);
    ASSERT_EQ(endOf(controller), "success");
    EXPECT_EQ(faceOf(talk.shape(1, 3)), "Caladea");
    EXPECT_EQ(faceOf(talk.shape(1, 4)), "DejaVu Serif");
}

TEST_F(Changes, newFontsCanBeSeenOnOtherSlidesFirst)
{
    Deck talk = open(readFile(sampleTalk()));
    KxThemeFontsBeautifyController controller;
    int pictures = 0;
    // Null pictures aren't counted, so a preview that ended without a result can't pass for one.
    QObject::connect(&controller, &SchemeController::previewFinished,
                     [&](const QImage& slide) { pictures += !slide.isNull(); });
    ASSERT_EQ(BEAUTIFYDOCUMENT::selectSlidesByIndexes({1, 2}), S_OK);
    controller.init();
    controller.setPictureSize({480, 270});
    ASSERT_EQ(controller.preview(fonts("Caladea", {{"applySelectSlide", true}})), S_OK);
    const QPointer toast = window().findChild<KxBeautifyToastWidget*>();
    ASSERT_TRUE(toast);
    for (int number = 1; number <= 2; ++number) {
        // Waits for the picture and for the toast to settle before clicking. The second round
        // waits without a click, so exactly two pictures are expected.
        ASSERT_TRUE(waitUntil([&] { return pictures == number && !toast->isInTransition(); }, Patience));
        if (number == 1)
            toast->findChild<QAbstractButton*>("NextSlide")->click();
    }
    // The preview has moved beyond the chosen slides. Ending it must still leave the choice as it
    // was, since the later apply goes by it.
    EXPECT_EQ(presentation().selection().currentSlide()->index(), 4);
    controller.endPreview();
    EXPECT_EQ(BEAUTIFYDOCUMENT::getSelectedSlideIndexes(), (QVector<int>{1, 2})) << "they are to change";
}

TEST_F(Changes, aFontThatDoesntComeChangesNothing)
{
    Deck talk = open(deck().slide().textBox("Words").saved());
    const QByteArray before = talk.saved();
    KxThemeFontsBeautifyController controller;
    // Just the group's id, without the list of faces that fonts() supplies, so the apply depends
    // on what the service delivers.
    const QVariantMap scheme{{"font_group_id", 20282014}};
    const QVariantMap parameters{{"method", "ChangeFont"}, {"font", scheme}};

    // Queued ahead of the apply, so that a dialog about the failure finds its answer.
    queueDialogAnswer(0);
    bend("/download/v2/adapter/font_scheme/0", {{"status", 500}, {"body", "{}"}});
    controller.init();
    // S_OK means that the apply has begun. A failed download is reported later, by signal.
    ASSERT_EQ(controller.apply(parameters), S_OK);
    EXPECT_EQ(endOf(controller), "failure");
    idle();
    EXPECT_EQ(talk.saved(), before);
    EXPECT_TRUE(talk.presentation().isAutoSaveOn());

    controller.init();
    ASSERT_EQ(controller.apply(parameters), S_OK);
    controller.cancelApply();
    // Checked without a wait: cancelling frees the controller at once, and the next apply can
    // start on it.
    EXPECT_FALSE(controller.isBusy());

    controller.init();
    ASSERT_EQ(controller.apply(parameters), S_OK);
    // Neither the failure nor the cancel before it may keep the same controller from fetching and
    // applying the font.
    EXPECT_EQ(endOf(controller), "success");
    EXPECT_TRUE(hasFont());
    EXPECT_EQ(talk.on(1).master()->fontScheme().majorFont().latinFont(), FetchedFace);
}

TEST_F(Changes, unitedFontsComeInOneStepThatCanBeCancelled)
{
    Deck talk = open(readFile(sampleTalk()));
    const QByteArray before = talk.saved();
    KxUnitedFontAssistant assistant(nullptr, &talk.presentation());
    QStringList heard;
    QObject::connect(&assistant, &KxUnitedFontAssistant::applyFinished,
                     [&](int, const QString& error) { heard.append(error.isEmpty() ? "done" : error); });
    const QVariantList pair = fonts("Caladea")["font"].toMap()["fonts"].toList();

    const auto cancelling =
        QObject::connect(&assistant, &KxUnitedFontAssistant::slideFontProcessing, [&](int number, int) {
            // Cancels midway, when earlier slides have been processed, so the unchanged bytes
            // below show that their changes were taken back.
            if (number == 3)
                assistant.cancelApply();
        });
    assistant.downloadGroupFonts(0, pair);
    assistant.startApply(0);
    ASSERT_TRUE(waitUntil([&] { return heard.size() == 1; }, Patience));
    EXPECT_EQ(heard[0], "cancel");
    EXPECT_EQ(talk.saved(), before);

    // Otherwise the second run would be cancelled at 3 as well. It starts without another
    // download, so the group's fonts must outlast a cancelled apply.
    QObject::disconnect(cancelling);
    assistant.startApply(0);
    ASSERT_TRUE(waitUntil([&] { return heard.size() == 2; }, Patience));
    EXPECT_EQ(heard[1], "done");
    // Looks into tables, whose text sits in cells rather than in the shape's own frame.
    for (_Slide* slide : talk.slides().range())
        for (Shape* shape : slide->shapes().range())
            if (shape->table())
                EXPECT_EQ(faceOf(*shape->table()->cell(1, 1)), "Caladea");
    // One step takes back the fonts of the whole presentation.
    talk.tool().undo(1);
    EXPECT_EQ(talk.saved(), before);
}

TEST_F(Changes, thePaletteTellsWhichThemeColourWasChosen)
{
    QVariantMap chosen;
    KxColorSelector::open(&window(), {}, [&](const QVariantMap& answer) { chosen = answer; });
    const auto* palette = window().findChild<KxColorSelector*>();
    ASSERT_TRUE(palette);
    auto* model = palette->findChild<KGalleryAbstractModel*>();
    // The title is element 0, the first row 1 to 10, and the second starts at 11. Adding 4 gives
    // 15, the fifth column, which is Accent 1.
    constexpr int lighterAccent = 1 + 10 + 4; // after the title and the first row
    EXPECT_TRUE(model->element(lighterAccent)->tip().contains("Accent 1, Lighter"));

    // Stands in for a mouse click. The answer arrives through the callback given to open, which
    // has already returned.
    emit model->indexClicked(lighterAccent);

    EXPECT_TRUE(waitUntil([&] { return !chosen.isEmpty(); }));
    EXPECT_TRUE(chosen["select"].toBool());
    EXPECT_EQ(chosen["themeIndex"].toInt(), int(drawing::Color::Accent1));
    // Rows count from zero, so this is the second one.
    EXPECT_EQ(chosen["themeRow"].toInt(), 1);
    EXPECT_EQ(chosen["colorPos"].toInt(), 25);
}

TEST_F(Changes, closingThePresentationEndsTheWork)
{
    const QByteArray file = readFile(sampleTalk());
    // Both controllers outlive the presentations they work on, which is the point: they must let
    // go of a closed one and serve the next.
    KxThemeColorsBeautifyController colorChange;
    KxThemeFontsBeautifyController fontChange;
    const std::pair<SchemeController*, QVariantMap> works[] = {{&colorChange, colors({{"smartChangeColor", true}})},
                                                               {&fontChange, fonts("Caladea")}};
    for (const auto& [controller, parameters] : works) {
        open(file);
        controller->init();
        ASSERT_EQ(controller->apply(parameters), S_OK);
        // Marks the document as saved before closing it, so that no question about unsaved changes
        // holds up the close.
        presentation().setSaved(true);
        window().closeDocument(*window().currentSubWindow());
        // Asks just that the work ends; which signal reports it is left open.
        EXPECT_TRUE(waitUntil([&] { return !controller->isBusy(); }, Patience));

        const Deck next = open(file);
        controller->init();
        ASSERT_EQ(controller->apply(parameters), S_OK);
        EXPECT_EQ(endOf(*controller), "success");
        // Auto-save may come back after the success signal, so it's waited for rather than checked
        // at once.
        EXPECT_TRUE(waitUntil([&] { return next.presentation().isAutoSaveOn(); }, Patience));
    }
}
