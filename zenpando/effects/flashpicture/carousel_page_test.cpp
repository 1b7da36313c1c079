/*
 * Drives the carousel's web page by script and compares the outcome with the slide, and edits the
 * slide to see the page follow. The page's own controls are triggered with synthetic events, after
 * which the tests wait, because page and slide answer each other asynchronously. The later tests
 * work on the slide alone: cropped pictures keep their whole image, and deleting a picture by hand
 * takes along what belongs to it.
 */
#include "zenpando/effects/flashpicture/carousels_test.h"

// With the pictures called a, b, c, the list goes through b a c (arrow key), c b a (drag), c a
// (delete) and c a d (add).
TEST_F(Carousels, areOrderedOnTheirPage)
{
    addPhotos(3);
    ASSERT_TRUE(apply(templateFor("fade")));
    const KxWebViewContainer* page = editDesign(".shot");
    ASSERT_TRUE(page);
    QVector<QRgb> wanted = listed();
    // Takes wanted by reference, so each call compares with its latest state. Waiting for
    // aria-busy to end as well makes sure that the next step meets a page that has settled.
    const auto follows = [&] {
        const QString state = "document.getElementById('content').getAttribute('aria-busy') !== 'true'";
        return waitUntil([&] { return listed() == wanted && runInPage(*page, state).toBool(); }, Long);
    };
    runInPage(*page, "document.querySelector('.shot').dispatchEvent("
                     "new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }))");
    wanted.move(0, 1);
    EXPECT_TRUE(follows());
    runInPage(*page,
              "const shots = document.querySelectorAll('.shot'); shots[2].dispatchEvent(new DragEvent('dragstart'));"
              "shots[0].dispatchEvent(new DragEvent('drop', { cancelable: true }))");
    wanted.move(2, 0);
    EXPECT_TRUE(follows());
    runInPage(*page, "document.querySelectorAll('.shot')[1].querySelectorAll('button')[1].click()");
    wanted.remove(1);
    EXPECT_TRUE(follows());
    // The answer must be queued before the click, which opens the file dialog.
    queueDialogAnswer(newFiles(1).first());
    runInPage(*page, "document.getElementById('add').click()");
    wanted.append(colourOf(photos).rgb());
    EXPECT_TRUE(follows());

    // The page is about this slide still, when the user goes on to the next one.
    _Slide* next = slide.duplicate();
    ASSERT_TRUE(next);
    next->select();
    turn(3);
    // Counted after the slide was duplicated, so that only what the page does from here on could
    // change it.
    const int steps = presentation().transactionTool().undoCount();
    runInPage(*page, "document.querySelector('details').open = true");
    runInPage(*page, "document.querySelectorAll('.shot')[1].querySelectorAll('button')[1].click()");
    EXPECT_TRUE(follows());
    // A delete on the page must touch neither slide while another one is selected: the old list
    // stays and no undo step is added.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
    EXPECT_FALSE(service().configStatus());
}

TEST_F(Carousels, haveAPageThatFollowsTheSlide)
{
    addPhotos(3);
    ASSERT_TRUE(apply(templateFor("fade")));
    _Slide* narrow = slide.duplicate();
    ASSERT_TRUE(narrow);
    // The narrow strip at the left edge takes away the room that a row needs, so that template has
    // to be disabled on this copy only.
    narrow->shapes().addShape("rect", 0, 100, 30, 430); // beside the pictures
    slide.select();
    const KxWebViewContainer* page = editDesign("#play");
    ASSERT_TRUE(page);
    const QString hasPlay = "document.getElementById('play') !== null && ";
    const QString row = "document.querySelector('.carousel[data-motion=row]')";
    // Each slide is paired with a script condition that the page must meet once the slide is
    // selected: first the notice for a slide without a carousel, then the row enabled, then the
    // row disabled.
    const std::pair<_Slide*, QString> visits[] = {
        {presentation().slides().item(1), "!document.getElementById('empty').hidden"},
        {&slide, hasPlay + "!" + row + ".disabled"},
        {narrow, hasPlay + row + ".disabled"}};
    for (const auto& visit : visits) {
        visit.first->select();
        turn(3);
        runInPage(*page, "document.documentElement.dispatchEvent(new Event('pointerenter'))");
        EXPECT_TRUE(waitUntil([&] { return runInPage(*page, visit.second).toBool(); }, Long))
            << visit.second.toStdString();
    }
    // And the slide itself may change.
    presentation().transactionTool().begin();
    narrow->shapes().item(narrow->shapes().count())->remove();
    presentation().transactionTool().commit("Delete Object");
    // No pointer event is sent this time. The page has to notice the committed edit by itself and
    // enable the row again.
    EXPECT_TRUE(waitUntil([&] { return !runInPage(*page, row + ".disabled").toBool(); }, Long));
}

TEST_F(Carousels, keepWhatTheUserHasCutOffOutOfSightOnly)
{
    // The left half is blue and the right half green; each crop below takes off at least the left
    // half.
    QImage halves = plainImage(Qt::blue, 120, 40);
    for (int y = 0; y < 40; ++y)
        for (int x = 60; x < 120; ++x)
            halves.setPixelColor(x, y, Qt::green);
    const struct {
        const char* file;
        drawing::RelativeRectangle crop;
    } cases[] = {{"fills.jpg", {0.5, 0, 0, 0}},
                 {"whole.png", {0.5, 0, 0, 0.6}}, // with air around it
                 {"blurred.jpg", {0.5, 0, 0.4, 0}}};
    for (const auto& [file, crop] : cases) {
        SCOPED_TRACE(file);
        while (slide.shapes().count() > 1)
            slide.shapes().item(2)->remove();
        addPhotos(2);
        const QString photo = folder.filePath(file);
        ASSERT_TRUE(halves.save(photo));
        Shape& cropped = *slide.shapes().addPicture(photo, 400, 300, 120, 80);
        ASSERT_EQ(cropped.picture().setSourceRectangle(crop), S_OK);
        const drawing::PictureAtomPtr atom = cropped.picture().atom();
        ASSERT_TRUE(apply(templateFor("fade")));
        // Finds the frame by its picture atom, which is the same only if the uncropped image was
        // kept. It searches afresh on each call, as a change of order may put the picture into
        // another frame.
        const auto frameOf = [&]() -> drawing::AbstractShape* {
            for (drawing::AbstractShape* frame : service().loadFlashPictures().pictures())
                if (frame->api().picture().atom() == atom)
                    return frame;
            return nullptr;
        };
        // The first pass checks the state after applying, the second the state after pictures have
        // changed places.
        for (int turn = 0; turn < 2; ++turn) {
            ASSERT_TRUE(frameOf()) << "the whole picture has left the file";
            EXPECT_GE(frameOf()->picture().sourceRectangle().left, 0.499);
            ASSERT_TRUE(service().changePictures(3, 1));
        }
    }
}

TEST_F(Carousels, leaveNothingOfAPictureThatIsDeletedOnTheSlide)
{
    addPhotos(3);
    ASSERT_TRUE(apply(templateFor("small")));
    const int before = slide.shapes().count();
    const FlashPictureFrame frame = service().loadFlashPictures().frames[1];
    ASSERT_EQ(frame.relatedShapes.size(), 1U);
    frame.pictureShape->api().select();
    ASSERT_TRUE(view().editor().removeSelected("Delete"));
    // The picture and its one related shape both go, and a single undo brings back both.
    EXPECT_EQ(slide.shapes().count(), before - 2);
    presentation().transactionTool().undo();
    EXPECT_EQ(slide.shapes().count(), before);
}

TEST_F(Carousels, openOnTheNextPictureWhenTheFirstIsDeletedOnTheSlide)
{
    addPhotos(3);
    for (const QVariantMap& record : templates()) {
        if (record["type"] != "stack")
            continue;
        const std::string name = record["motion"].toString().toStdString();
        ASSERT_TRUE(apply(record)) << name;
        const QVector<QRgb> all = listed();
        service().loadFlashPictures().frames[0].pictureShape->api().select();
        ASSERT_TRUE(view().editor().removeSelected("Delete"));
        EXPECT_EQ(shown(), all.mid(1)) << name;
        // Takes back two steps, the deletion and the template, so that the next template starts
        // from the plain photos.
        presentation().transactionTool().undo(2);
    }
}
