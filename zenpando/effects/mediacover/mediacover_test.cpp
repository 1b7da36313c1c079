/*
 * Tests video covers on a sample presentation, from styles, previews and posters to commands,
 * painting and the drop-down page. The fixture opens a copy of the sample in a temporary folder
 * and selects the last shape on slide 2, which the tests use as the video. Results are read from
 * tags, painted pixels, saved packages and the undo count. Where a call opens a file dialog, its
 * answer has to be queued beforehand.
 */
#include "zenpando/document/base/active_document.h"
#include "zenpando/effects/mediacover/cover_tags.h"
#include "zenpando/effects/mediacover/kxbeautifymediacover.h"
#include "zenpando/effects/mediacover/kxpandomediacovertoast.h"
#include "zenpando/effects/mediacover/play_buttons.h"
#include "zenpando/web/pagescripts_test.h"
#include "zenpando/web/utils/local_folders.h"

#include "host/document/pictureformat.h"
#include "host/drawing/filmframe.h"
#include "host/drawing/slidepainter.h"
#include "host/package/package.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/dialogs.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <QApplication>
#include <QPainter>
#include <QPointer>

namespace
{

// The file name in the url has two dots; styleIsOneStepAndShows expects just "ring" of it as the
// button's name.
const CoverStyle big{"big",
                     {{"rel_video_pos", "cb"}, {"size", "24"}},
                     {{"btn_pos", "c"}, {"url", "/a/b/ring.x.png"}},
                     {{"color", "102030"}, {"transparency", "0.5"}}};
// An id without settings is enough to tell by the style's tag which preview is on.
const CoverStyle bare{"bare", {}, {}, {}};

QByteArray filmOf(Shape& video)
{
    return video.drawing().media();
}

class Covers : public HostFixture
{
protected:
    Covers()
    {
        // A copy is opened, so the sample itself stays as it is.
        writeFile(file(), readFile(sampleTalk("film")));
        openDocument(file(), window());
        idle();
        // The slide comes first, since the video is then selected on it.
        BEAUTIFYDOCUMENT::getActivePresentationSlide(2)->select();
        video().select();
        idle();
    }

    QString file(const QString& name = "talk.pptx") const { return m_folder.filePath(name); }
    // Looked up anew at each call. Items count from 1, so count() is the last one. A test that
    // groups the video must keep its own reference, as the last shape may then be the group.
    Shape& video() const
    {
        ShapeRange shapes = BEAUTIFYDOCUMENT::getActivePresentationSlide(2)->shapes().range();
        return *shapes.item(shapes.count());
    }
    _Presentation& talk() const { return video().presentation(); }
    QString tag(const QString& name) const { return video().tags().value(name); }
    QByteArray saved() const
    {
        QByteArray bytes;
        talk().package().save(bytes, {}, nullptr, package::SaveKind::Presentation);
        return bytes;
    }
    // The tests use coordinates of a shape's frame directly as pixels of this image, so its size
    // can't change alone.
    QImage painted() const { return drawing::paintSlide(video().page(), QSize(960, 540)); }

    KxBeautifyMediaCover covers;

private:
    QTemporaryDir m_folder;
};

} // namespace

TEST(FilmFrames, comeFromFilmsOnly)
{
    const Deck talk = deckFrom(readFile(sampleTalk("film")));
    const ShapeRange shapes = talk.on(2).shapes().range();
    const QByteArray film = filmOf(*shapes.item(shapes.count()));
    EXPECT_EQ(drawing::firstFrameOf(film).size(), QSize(480, 270));

    const QTemporaryDir folder;
    writeFile(folder.filePath("film.mp4"), film);
    const QByteArray path = folder.filePath("film.mp4").toUtf8();
    // Empty data, text, the first third of a film and a still picture give no frame. The two
    // playlists name a film that does exist on disk, so a frame from them would show that the
    // reader had followed the path.
    for (const QByteArray& other :
         {QByteArray(), QByteArray("no film"), film.left(film.size() / 3), pngOf(plainImage(Qt::red)),
          "#EXTM3U\n#EXTINF:2,\n" + path + "\n", "ffconcat version 1.0\nfile '" + path + "'\n"})
        EXPECT_TRUE(drawing::firstFrameOf(other).isNull()) << other.left(20).toStdString();
}

TEST_F(Covers, styleIsOneStepAndShows)
{
    const QImage before = painted();
    ASSERT_EQ(covers.setMediaCoverStyle(big), S_OK);
    EXPECT_EQ(tag(CoverTag::buttonName), "ring");
    EXPECT_EQ(covers.fontSize(), "24");
    EXPECT_NE(painted(), before);
    EXPECT_EQ(covers.setFontSize("30"), S_OK);
    EXPECT_EQ(covers.setMediaCoverStyle(big), S_OK); // changes nothing: the user's size outlasts styles
    EXPECT_EQ(covers.fontSize(), "30");
    // Two steps are the first style and the font size. Had setting the style again made a third,
    // the first one would survive this undo and the picture would differ.
    talk().transactionTool().undo(2);
    EXPECT_EQ(painted(), before);
    EXPECT_TRUE(tag(mediaCoverFlagTag).isEmpty());
}

// A preview is ended in three ways, and after each the style's tag, the saved parts and the undo
// count must be as before.
TEST_F(Covers, previewsLeaveNothing)
{
    const QByteArray before = saved();
    const int steps = talk().transactionTool().undoCount();
    const std::function<void()> ends[] = {
        [&] { covers.exitPreviewStyle(); },
        [&] { talk().transactionTool().readyForUser(); }, // as before any edit of the user's
        [&] {
            // With no video selected, previewStyle has nothing to show but must still take back
            // the preview on the former slide.
            BEAUTIFYDOCUMENT::getActivePresentationSlide(3)->select();
            covers.previewStyle(big); // nothing is selected there
        },
    };
    for (const auto& end : ends) {
        video().select();
        covers.previewStyle(big);
        covers.previewStyle(bare);
        // Covers record in tags where their parts were painted, as partsHaveTheirPlaces reads
        // them. Such traces mustn't outlast the preview either.
        painted();
        EXPECT_EQ(tag(CoverTag::styleId), "bare");
        end();
        EXPECT_EQ(tag(CoverTag::styleId), "");
        EXPECT_TRUE(partsOf(saved()) == partsOf(before));
        EXPECT_EQ(talk().transactionTool().undoCount(), steps);
    }
    video().select();
    // A style that is set during a preview makes one step, and its undo leads back to the video
    // without the preview.
    covers.previewStyle(bare);
    EXPECT_EQ(covers.setMediaCoverStyle(big), S_OK);
    EXPECT_EQ(talk().transactionTool().undoCount(), steps + 1);
    talk().transactionTool().undo();
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));
}

TEST_F(Covers, posterChangesAndTheFilmDoesNot)
{
    const QByteArray film = filmOf(video());
    const QRectF frame = video().frame();
    const auto middle = [&] { return painted().pixelColor(int(frame.center().x()), int(frame.center().y())); };
    const QColor first = middle();

    // Crops away the right half, and the crop has to survive a new poster.
    video().picture().setSourceRectangle({0, 0, 0.5, 0});
    writeFile(file("tall.png"), pngOf(plainImage(Qt::green, 300, 900)));
    queueDialogAnswer(file("tall.png"));
    ASSERT_EQ(covers.setCoverFrame(KxBeautifyMediaCover::PictureFile), S_OK);
    EXPECT_GT(middle().green(), 200);
    EXPECT_EQ(video().picture().sourceRectangle().right, 0.5);
    const QSizeF poster = video().picture().naturalSize();
    // With half of it cropped, the poster must be twice as wide as the frame's proportions for the
    // visible half to look undistorted. For a frame of 160 by 90 that is 320 to 90, or about 3.56,
    // although the chosen file is 300 by 900.
    EXPECT_NEAR(poster.width() / poster.height(), 2 * frame.width() / frame.height(), 0.05);

    writeFile(file("text.png"), "no picture");
    queueDialogAnswer(file("text.png"));
    EXPECT_EQ(covers.setCoverFrame(KxBeautifyMediaCover::PictureFile), E_FAIL);
    // An empty answer stands for a dialog without a choice. That gives S_FALSE, which is no
    // failure, unlike the unreadable file above.
    queueDialogAnswer(QStringList());
    EXPECT_EQ(covers.setCoverFrame(KxBeautifyMediaCover::PictureFile), S_FALSE);

    window().commands()->command("ResetVideoCover")->trigger();
    EXPECT_NEAR(middle().red(), first.red(), 40);
    EXPECT_TRUE(video().picture().sourceRectangle().isNull());
    EXPECT_NEAR(video().frame().center().x(), frame.center().x(), 1);
    // The refitted frame may be smaller than the former one but not reach beyond it, apart from
    // one pixel for rounding.
    EXPECT_TRUE(frame.adjusted(-1, -1, 1, 1).contains(video().frame()));
    EXPECT_EQ(filmOf(video()), film);
}

TEST_F(Covers, commandsAreForVideosOnly)
{
    const char* const names[] = {"VideoCover", "VideoPlayButton", "ResetVideoCover"};
    const auto areEnabled = [&] {
        int count = 0;
        for (const char* name : names) {
            KCommand* command = window().commands()->command(name);
            // The state is worked out in update, so it has to run before isEnabled is asked.
            command->update();
            count += command->isEnabled();
        }
        return count;
    };
    EXPECT_EQ(areEnabled(), 3);
    KCommand* button = window().commands()->command("VideoPlayButton");
    button->trigger();
    button->update();
    EXPECT_TRUE(button->isChecked());
    // The click writes "1" as the place, which partsHaveTheirPlaces expects to be painted in the
    // middle.
    EXPECT_EQ(tag(CoverTag::buttonPlace), "1");
    button->trigger();
    EXPECT_TRUE(tag(mediaCoverFlagTag).isEmpty());
    EXPECT_TRUE(tag(CoverTag::buttonPlace).isEmpty());
    video().page().shapes().item(1)->select();
    EXPECT_EQ(areEnabled(), 0);
    EXPECT_EQ(covers.setCoverText("x"), E_FAIL);
}

// In the units of the painter, of which a pixel has one here.
TEST_F(Covers, partsHaveTheirPlaces)
{
    // With a square of 40 in an area of 400 by 300, the middle is (400 - 40) / 2 = 180 and (300 -
    // 40) / 2 = 130. In the corner "rb" a margin of 10 remains: 400 - 40 - 10 = 350 and 300 - 40 -
    // 10 = 250.
    plainImage(Qt::white, 40, 40).save(getMediaCoverButtonDir() + "square.png");
    const struct {
        QMap<QString, QString> tags;
        QString button;
        // Just the beginning, as the rest depends on the font's measures. Long text at "lt" starts
        // at 10, 10 and is 400 - 2 * 10 = 380 wide; text to the right of the button starts at 180
        // + 40 + 10 = 230.
        QString textStart;
    } cases[] = {
        {{{CoverTag::buttonPlace, "rb"}}, "350*250*40*40", ""},
        {{{CoverTag::buttonPlace, "c"}}, "180*130*40*40", ""},
        {{{CoverTag::buttonPlace, "1"}}, "180*130*40*40", ""},
        {{{CoverTag::hasText, "1"}, {CoverTag::text, QString(200, 'w')}, {CoverTag::placeInVideo, "lt"}},
         "180*130*40*40",
         "10*10*380*"},
        {{{CoverTag::hasText, "1"},
          {CoverTag::text, "w"},
          {CoverTag::textAnchor, "btn"},
          {CoverTag::sideOfButton, "r"}},
         "180*130*40*40",
         "230*"},
        {{{CoverTag::hasText, "1"}}, "180*130*40*40", ""}, // a prompt is for those who edit
    };
    for (const auto& one : cases) {
        // Also removes what the case before has recorded about painted parts.
        video().tags().clear();
        video().tags().add(CoverTag::buttonName, "square");
        for (auto tag = one.tags.begin(); tag != one.tags.end(); ++tag)
            video().tags().add(tag.key(), tag.value());
        QImage image(400, 300, QImage::Format_ARGB32_Premultiplied);
        QPainter painter(&image);
        EXPECT_EQ(covers.paintCover(&video(), &painter, {0, 0, 400, 300}, {}), S_OK);
        EXPECT_EQ(tag(CoverTag::paintedButton), one.button);
        EXPECT_EQ(tag(CoverTag::paintedText).left(one.textStart.size()), one.textStart);
        // An empty start matches whatever was painted in the check above, so this one makes sure
        // that there was no text.
        EXPECT_EQ(tag(CoverTag::paintedText).isEmpty(), one.textStart.isEmpty());
    }
    QImage image(8, 8, QImage::Format_ARGB32_Premultiplied);
    QPainter painter(&image);
    // A missing painter and a negative width are refused with an error.
    EXPECT_EQ(covers.paintCover(&video(), nullptr, {0, 0, 4, 3}, {}), E_FAIL);
    EXPECT_EQ(covers.paintCover(&video(), &painter, {0, 0, -1, 3}, {}), E_FAIL);
}

TEST_F(Covers, nothingOfThemIsMirrored)
{
    // An even grey looks the same when flipped, so differences can come from the button and the
    // text alone.
    writeFile(file("plain.png"), pngOf(plainImage(Qt::gray, 160, 90)));
    queueDialogAnswer(file("plain.png"));
    ASSERT_EQ(covers.setCoverFrame(KxBeautifyMediaCover::PictureFile), S_OK);
    // Both parts sit in corners, so a mirrored one would turn up in another corner.
    ASSERT_EQ(
        covers.setMediaCoverStyle({"corner", {{"rel_video_pos", "rt"}}, {{"btn_pos", "lb"}, {"url", "tile"}}, {}}),
        S_OK);
    ASSERT_EQ(covers.setCoverText("Garden"), S_OK);
    const QImage straight = painted();
    for (const Shape::Flip direction : {Shape::Horizontal, Shape::Vertical}) {
        EXPECT_EQ(video().flip(direction), S_OK);
        const QImage flipped = painted();
        int different = 0;
        // Every third pixel each way gives 320 by 180 samples. Fewer than 20 may differ by more
        // than 40 levels of grey, which leaves room for smoothed edges.
        for (int y = 0; y < straight.height(); y += 3)
            for (int x = 0; x < straight.width(); x += 3)
                different += qAbs(qGray(straight.pixel(x, y)) - qGray(flipped.pixel(x, y))) > 40;
        EXPECT_LT(different, 20);
    }
}

TEST_F(Covers, stayInPlaceInsideGroups)
{
    Shape& film = video();
    Shape* group = ShapeRange({&film, film.page().shapes().addShape("ellipse", 20, 20, 30, 30)}).group();
    ASSERT_TRUE(group);
    ASSERT_EQ(group->flip(Shape::Horizontal), S_OK);
    film.select();
    const QRectF frame = film.frame();
    const QByteArray before = saved();
    const QImage bare = painted();
    ASSERT_EQ(covers.setMediaCoverStyle(big), S_OK);
    const QImage covered = painted();
    EXPECT_NE(covered, bare);
    // The strip above the video, less two pixels for smoothed edges, must stay as it was; a cover
    // painted too high would show there.
    EXPECT_EQ(covered.copy(0, 0, 960, int(frame.top()) - 2), bare.copy(0, 0, 960, int(frame.top()) - 2));

    film.picture().setSourceRectangle({0, 0, 0.5, 0});
    window().commands()->command("ResetVideoCover")->trigger();
    EXPECT_TRUE(film.picture().sourceRectangle().isNull());
    EXPECT_NEAR(film.frame().center().x(), frame.center().x(), 1);
    EXPECT_TRUE(frame.adjusted(-1, -1, 1, 1).contains(film.frame()));
    // The three steps are the style, the crop and the reset.
    talk().transactionTool().undo(3);
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));
}

TEST_F(Covers, buttonsComeFromTheirFolderOnly)
{
    // The picture really exists beside the folder, so getting the plain button shows that the path
    // was refused and not merely missing.
    plainImage(Qt::red, 7, 7).save(getMediaCoverButtonDir() + "../secret.png");
    const QImage plain = playButton({});
    ASSERT_FALSE(plain.isNull());
    EXPECT_EQ(playButton("../secret"), plain);
    EXPECT_EQ(playButton("unknown"), plain);
    EXPECT_NE(playButton("ring"), plain);
    // Filling the folder comes first, then its ring is overwritten. A size of 7 by 7 shows that
    // the user's file wins over the module's own.
    plainImage(Qt::red, 7, 7).save(folderOfPlayButtons() + "ring.png");
    EXPECT_EQ(playButton("ring").size(), QSize(7, 7));
}

TEST_F(Covers, whatWasTypedStaysWithItsVideo)
{
    auto* command = qobject_cast<KxGalleryCommand*>(window().commands()->command("VideoCover"));
    QPointer<KPopupWidget> popup = KPopupWidget::showCommand(*command, window());
    const auto* page = popup->findChild<KxWebViewContainer*>();
    // The text field is used only after the script has run and the eight tiles are there.
    ASSERT_TRUE(page && waitUntil([&] {
                    return page->isScriptReady() &&
                           runInPage(*page, "document.querySelectorAll('#styles .tile').length").toInt() == 8;
                }));
    // Setting the value from a script fires no input event, so the text has to be collected when
    // the popup closes.
    runInPage(*page, "document.getElementById('caption').value = 'Spring'");
    // The text arrives after another slide has been selected, so it is checked on this shape and
    // not on a new lookup of the selection.
    Shape& typedFor = video();
    popup->close();
    BEAUTIFYDOCUMENT::getActivePresentationSlide(3)->select();
    EXPECT_TRUE(waitUntil([&] { return typedFor.tags().value(CoverTag::text) == "Spring"; }));
    EXPECT_EQ(typedFor.tags().value(CoverTag::hasText), "1");
}

TEST_F(Covers, toastGoesWithTheNextClick)
{
    // The pointer turns null if the toast gets deleted, so hidden and deleted can both count as
    // gone.
    QPointer<KxPandoMediaCoverToast> toast = new KxPandoMediaCoverToast("Done", {50, 50}, &window());
    toast->show();
    // A resized window must leave the toast alone; the deactivated view below must not.
    QEvent resize(QEvent::Resize);
    QApplication::sendEvent(&window(), &resize);
    EXPECT_TRUE(toast && toast->isVisible());
    QEvent leaving(QEvent::WindowDeactivate);
    QApplication::sendEvent(&view(), &leaving);
    EXPECT_TRUE(waitUntil([&] { return !toast || !toast->isVisible(); }));
}
