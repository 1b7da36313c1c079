/*
 * Runs slides through conversion and back: a slide is compressed into a small marked copy,
 * uploaded and recognized, and an answer made from the copy gets its original pictures again. The
 * first two tests call SlideCompressor directly; the others work through a Conversion, whose
 * control reports recognition and upload separately, with the codes gathered in the lists
 * recognized and uploaded. Tests therefore wait for these reports before they read the tree or the
 * file. Failures and delays come from bend, which changes the answer to one server path.
 */
#include "zenpando/convert/slide/convert_test.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/like_shapes.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/slides.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/shell/kxview.h"

#include <random>

using namespace BEAUTIFYDOCUMENT;
using namespace beautify_common_data;
using namespace slide_convert;

namespace
{

// Noise, so that its file is large.
drawing::PictureAtomPtr photo(int seed)
{
    QImage image(1200, 800, QImage::Format_RGB32);
    // The seed alone determines the pixels, so equal seeds give equal pictures, which the test of
    // like shapes needs, and the different seeds of the first test keep its pictures apart.
    std::minstd_rand random(seed);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixel(x, y, random() & 0xffffff);
    return drawing::PictureAtom::fromImage(image);
}

drawing::PictureAtomPtr pictureOf(const Shape& shape)
{
    return shape.drawing().picture().blip().blipAtom();
}

// The id stands in p:cNvPr under the shape's first child, for a picture p:nvPicPr. It is written
// straight into the XML within a step, and the deck is then reopened so that its shapes are read
// with the new id.
Deck withId(const Deck& made, const Shape& shape, int id)
{
    made.tool().change([&] {
        made.presentation().journal().setAttribute(shape.node().first_child().child("p:cNvPr"), "id", id);
        return S_OK;
    });
    return made.reopened();
}

// Counts the leaf shapes on slides and masters that bear a guid tag. An uploaded file must have
// some; after decompress none may be left.
int markCount(_Presentation& presentation)
{
    struct Marks : EnumLeafShapeOp {
        bool visitShape(Shape& shape) override
        {
            count += shape.tags().contains(TagKey::shapeGuid);
            return true;
        }
        int count = 0;
    } marks;
    for (_Slide* slide : presentation.slides().range())
        visitSlideLeafShapes(*slide, marks);
    visitPresentationMasterLeafShapes(presentation, marks);
    return marks.count;
}

} // namespace

using Converting = HostFixture;

// The pictures stand in different places, since each has to find its way back: as a fill inside a
// group, as the image of a film, on the slide's own background, on the master and plainly on the
// slide.
TEST_F(Converting, aSlideGoesAndComesBackWithItsOriginals)
{
    Deck made = deck().slide();
    ShapeRange pair({made.on(1).shapes().addTextBox(400, 20, 200, 100), made.on(1).shapes().addTextBox(700, 20, 9, 9)});
    pair.item(1)->setFill(drawing::Fill::picture(photo(3)));
    pair.group();
    Shape* film = made.on(1).shapes().addPicture(photo(4), {20, 300, 300, 200});
    film->drawing().setMedia("moving pictures", 0);
    made.on(1).setFollowMasterBackground(false);
    made.on(1).background().item(1)->drawing().setFill(drawing::Fill::picture(photo(5)));
    Shape* logo = made.on(1).master()->shapes().addPicture(photo(1), {850, 10, 90, 60});
    Shape* picture = made.on(1).shapes().addPicture(photo(2), {20, 20, 300, 200});
    const QList<int> own{pair.item(1)->id(), film->id(), logo->id()};
    // The slide's picture takes the id of the master's logo, so an id alone no longer tells the
    // two apart. From here on the last id in own finds the picture when a slide is searched.
    const Deck user = withId(made, *picture, logo->id()); // as in many files
    _Slide& slide = user.on(1);
    ASSERT_TRUE(slide.shapes().findById(logo->id()));
    // The bytes and the undo count are compared again after compressing, because making the copy
    // must leave the user's deck and its undo list as they were.
    const QByteArray before = user.saved();
    const int steps = user.tool().undoCount();

    SlideCompressor compressor;
    // Nothing has been compressed yet, so there are no originals to put back and the result is
    // false.
    EXPECT_FALSE(compressor.decompress(slide));
    compressor.collectShapeIds(slide);
    // The tree calls shapes by these guids, so compress and markShapes must keep those given at
    // the first collection instead of making new ones.
    const ShapeGuids guids = compressor.shapeGuidMap();
    const std::unique_ptr<_Presentation> copy = compressor.compress(slide, false);
    compressor.markShapes(slide, *copy);
    EXPECT_EQ(compressor.shapeGuidMap(), guids);
    EXPECT_EQ(copy->designs().item(1)->master().layoutCount(), 1);
    QByteArray file;
    ASSERT_EQ(copy->saveToBytes(file), S_OK);
    // The noise makes up nearly the whole file, so falling below a quarter shows that the large
    // pictures did not go along.
    EXPECT_LT(file.size(), before.size() / 4);
    // own[1] is the film: its media stay out of the upload and are back only after decompress, as
    // the last check shows.
    EXPECT_FALSE(copy->slides().item(1)->shapes().findById(own[1])->drawing().hasMedia());
    EXPECT_EQ(user.saved(), before);
    EXPECT_EQ(user.tool().undoCount(), steps);

    // Later recognitions don't make the answer to this upload poorer.
    compressor.collectShapeIds(slide);
    const Deck answer = deckFrom(file);
    EXPECT_TRUE(compressor.decompress(answer.on(1)));
    EXPECT_EQ(markCount(answer.presentation()), 0);
    SlideRange inserted;
    ASSERT_EQ(SlideRange({&answer.on(1)}).copyTo(user.presentation(), 1, &inserted), S_OK);
    // The inserted slide has to join the user's design; a count of 2 would mean that the copy had
    // brought its own along.
    EXPECT_EQ(user.designs().count(), 1);
    Shapes& shapes = inserted.item(1)->shapes();
    for (const int id : own)
        EXPECT_EQ(pictureOf(*shapes.findById(id)), pictureOf(*slide.shapes().findById(id))) << id;
    EXPECT_EQ(pictureOf(*inserted.item(1)->background().item(1)), pictureOf(*slide.background().item(1)));
    EXPECT_EQ(shapes.findById(own[1])->drawing().media(), "moving pictures");
}

// The same picture stands in the same place on three slides, but the copy holds only the middle
// one. What the slides have in common must therefore be written into a tag before the copy leaves.
TEST_F(Converting, theCopyTellsWhatStandsAlikeOnOtherSlides)
{
    const Deck user = deck().slide().slide().slide();
    for (int i = 1; i <= 3; ++i)
        user.on(i).shapes().addPicture(photo(1), {850, 10, 90, 60});
    SlideCompressor compressor;
    const std::unique_ptr<_Presentation> copy = compressor.compress(user.on(2), false);
    compressor.markShapes(user.on(2), *copy);
    Shapes& shapes = copy->slides().item(1)->shapes();
    // The picture was added last, so it is also the last shape in the copy; item counts from 1.
    EXPECT_EQ(shapes.item(shapes.count())->tags().value(likeShapesTag), "2,2");
}

TEST_F(Converting, theTreeHoldsWhatTheSlidesSayAndTheirFile)
{
    const Deck talk = untaggedTalk(englishTalk, true);
    QStringList trees;
    for (int number = 1; number <= talk.slides().count(); ++number) {
        // A new Conversion for each slide keeps the reports apart, so front() belongs to the slide
        // at hand.
        Conversion conversion;
        conversion.start(talk.presentation(), number);
        ASSERT_TRUE(conversion.hasEnded());
        EXPECT_EQ(conversion.recognized.front(), ErrorCode());
        EXPECT_EQ(conversion.uploaded.front(), ErrorCode());
        const RootPtr root = conversion.control->dataRoot();
        trees += beautify_ai_recognize::told(*root->rootNode);
        const Deck file = deckFrom(conversion.file());
        // The uploaded file holds just the converted slide, not the whole talk, and its shapes
        // carry the marks.
        ASSERT_EQ(file.slides().count(), 1);
        EXPECT_GT(markCount(file.presentation()), 0);
    }
    // One string for each slide, in their order, compared whole, so the order inside a string
    // counts too. The fourth and fifth slides are those that later tests pick by number and
    // recognize by "Dug twelve beds" and "Sow seed".
    EXPECT_EQ(trees, (QStringList{"title(The garden's year) subtitle(What grew and what did not) "
                                  "text(Speaker: Ada Rowan\r12 March 2024)",
                                  "diagram[diagram_item[title(The beds)] diagram_item[title(The harvest)] "
                                  "diagram_item[title(Next year)]] title(Contents)",
                                  "title(The beds)",
                                  "diagram[diagram_item[text(Dug twelve beds by hand in spring)] "
                                  "diagram_item[text(Laid a pipe from the old well)] diagram_item[text(Built a shed)]] "
                                  "title(What we did)",
                                  "diagram[diagram_item[title(Prepare) text(Dig the beds in early March)] "
                                  "diagram_item[title(Sow seed) text(Begin with the peas in April)] "
                                  "diagram_item[title(Watering) text(Twice a week when it is dry)]] title(What we did)",
                                  "title(What we did) table", "title(What we did) picture", "title(Thank you)"}));
}

// Delays let either half finish last, and refusals let either half fail. An answer that arrives
// but has the wrong content must count like a refused one.
TEST_F(Converting, bothHalvesEndOnceInEitherOrder)
{
    const Deck user = untaggedTalk(englishTalk, true);
    const QString recognition = "/proxy/orvik/api/recognition/api/recognition/upinfo";
    const QString permission = "/proxy/orvik/api/zr4/v3.php/api/nimbra/zr4/token";
    const struct {
        const char* what;
        QString path;
        QJsonObject how;
        // An empty code means success. The RecognizeFailed bit of uploaded is masked out on both
        // sides below, so a refused recognition passes with or without it, while UploadFailed has
        // to match.
        ErrorCode recognized, uploaded;
    } cases[] = {
        {"slow recognition", recognition, {{"delay", 1500}}, {}, {}},
        {"slow upload", permission, {{"delay", 1500}}, {}, {}},
        {"refused recognition", recognition, {{"status", 500}}, RecognizeFailed, RecognizeFailed},
        {"another answer", recognition, {{"body", "{\"code\": 2000, \"data\": []}"}}, RecognizeFailed, RecognizeFailed},
        {"refused upload", permission, {{"status", 500}}, {}, UploadFailed},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        bend(one.path, one.how);
        Conversion conversion;
        conversion.start(user.presentation(), 4);
        ASSERT_TRUE(conversion.hasEnded());
        EXPECT_EQ(conversion.recognized.front(), one.recognized);
        // A failed recognition may come after the upload.
        EXPECT_EQ(conversion.uploaded.front() & ~int(RecognizeFailed), one.uploaded & ~int(RecognizeFailed));
        // Only a failed upload leaves the address empty; a failed recognition doesn't take it from
        // the tree.
        EXPECT_EQ(attachmentUrl(conversion.control->dataRoot()).isEmpty(), bool(one.uploaded & UploadFailed));
        // A tree with a root node is there after a failure as well, so callers can go on with it.
        ASSERT_TRUE(conversion.control->dataRoot()->rootNode);
    }
}

TEST_F(Converting, aFailedUploadLeavesNoOlderFileInTheTree)
{
    const Deck user = untaggedTalk(englishTalk, true);
    Conversion conversion;
    conversion.start(user.presentation(), 4);
    ASSERT_TRUE(conversion.hasEnded());
    // Makes sure that there is an address which the failed upload can then be seen to remove.
    ASSERT_FALSE(attachmentUrl(conversion.control->dataRoot()).isEmpty());
    // Without this the wait below would be satisfied at once by the report of the first upload.
    conversion.uploaded.clear();
    bend("/proxy/orvik/api/zr4/v3.php/api/nimbra/zr4/token", {{"status", 500}});
    conversion.control->upload({.presentation = &user.presentation(), .slideIndex = 4}, true);
    ASSERT_TRUE(waitUntil([&] { return !conversion.uploaded.empty(); }, Long));
    EXPECT_EQ(conversion.uploaded, Codes{UploadFailed});
    EXPECT_EQ(attachmentUrl(conversion.control->dataRoot()), QString());

    // The bend isn't undone: the test counts on the failed upload having used it up, so this one
    // must succeed and report no trace of the earlier failure.
    conversion.uploaded.clear();
    conversion.control->upload({.presentation = &user.presentation(), .slideIndex = 4}, true);
    ASSERT_TRUE(waitUntil([&] { return !conversion.uploaded.empty(); }, Long));
    EXPECT_EQ(conversion.uploaded, Codes{ErrorCode()}) << "the next one still counts as failed";
}

TEST_F(Converting, theSlideIsTheOneThatWasAskedFor)
{
    Deck user = untaggedTalk(englishTalk, true);
    Conversion moved;
    moved.start(user.presentation(), 4);
    // The slide changes its place while the conversion is still pending. Tree and file must both
    // show the slide that was fourth at the start, not the one that is fourth now.
    user.on(4).moveTo(1);
    ASSERT_TRUE(moved.hasEnded());
    EXPECT_TRUE(beautify_ai_recognize::told(*moved.control->dataRoot()->rootNode).contains("Dug twelve beds"));
    EXPECT_EQ(deckFrom(moved.file()).shape(1, 1).textFrame().textRange().text(), englishTalk.heading);

    Conversion deleted;
    deleted.start(user.presentation(), 4);
    // Another slide moves up to fourth place, but it must not be taken instead; both halves have
    // to report a failure.
    user.on(4).remove();
    ASSERT_TRUE(deleted.hasEnded());
    EXPECT_EQ(deleted.recognized, Codes{RecognizeFailed});
    // Tested as a bit, because the code of an upload can also carry other failures, such as that
    // of the recognition.
    EXPECT_TRUE(deleted.uploaded.front() & CompressFailed);

    Conversion closed;
    closed.start(user.presentation(), 1);
    // Replacing the deck takes the presentation away from under the pending conversion, which must
    // still end with reports.
    user = deck();
    ASSERT_TRUE(closed.hasEnded());
    EXPECT_EQ(closed.recognized, Codes{RecognizeFailed});
    EXPECT_TRUE(closed.uploaded.front() & CompressFailed);

    Conversion none;
    // Empty parameters name no presentation; even then both halves have to report, or a listener
    // would wait forever.
    none.control->recognizer({});
    none.control->upload({}, true);
    ASSERT_TRUE(none.hasEnded());
    EXPECT_EQ(none.recognized, Codes{RecognizeFailed});
}

TEST_F(Converting, listenersMayBeginAnewOrDeleteTheControl)
{
    const Deck user = untaggedTalk(englishTalk, true);
    Conversion conversion;
    bool hasRepeated = false;
    QObject::connect(conversion.control.get(), &IConvertCtrl::recognizerFinish, [&] {
        // Only the first report starts again, from inside the signal; without the flag each
        // finished recognition would begin another.
        if (!std::exchange(hasRepeated, true))
            conversion.start(user.presentation(), 5);
    });
    conversion.start(user.presentation(), 4);
    // Two recognitions must report, but of the uploads one is enough here, so the test leaves open
    // what becomes of the first.
    ASSERT_TRUE(waitUntil([&] { return conversion.recognized.size() == 2 && !conversion.uploaded.empty(); }, Long));
    EXPECT_EQ(conversion.recognized, (Codes{{}, {}}));
    // These words are on the fifth slide, so the tree is that of the second start.
    EXPECT_TRUE(beautify_ai_recognize::told(*conversion.control->dataRoot()->rootNode).contains("Sow seed"));

    for (const bool onUpload : {false, true}) {
        Conversion one;
        // Deletes the control inside its own signal, so whatever emits recognizerFinish or
        // uploadFinish must not touch the object afterwards.
        const auto end = [&] { one.control.reset(); };
        if (onUpload)
            QObject::connect(one.control.get(), &IConvertCtrl::uploadFinish, end);
        else
            QObject::connect(one.control.get(), &IConvertCtrl::recognizerFinish, end);
        one.start(user.presentation(), 4);
        EXPECT_TRUE(waitUntil([&] { return !one.control; }, Long));
        // Gives late answers of the other half time to arrive, so that one reaching for the
        // deleted control shows up here and not in a later test.
        runEvents(100);
    }
}

TEST_F(Converting, nothingIsCopiedWhileTheUserDrags)
{
    Shape* shape = presentation().slides().item(1)->shapes().addTable(2, 2, 100, 100, 400, 200);
    turn(2);
    const QPointF middle = view().pageToView().map(shape->frame().center() * 20);
    const auto send = [&](QEvent::Type type, const QPointF& at, Qt::MouseButtons buttons) {
        QMouseEvent event(type, at, Qt::LeftButton, buttons, Qt::NoModifier);
        // sendEvent delivers at once, so the press and the move have taken effect and the drag is
        // under way before the upload is asked for.
        QCoreApplication::sendEvent(&view(), &event);
    };
    send(QEvent::MouseButtonPress, middle, Qt::LeftButton);
    send(QEvent::MouseMove, middle + QPointF(40, 0), Qt::LeftButton);
    Conversion conversion;
    conversion.control->upload({.presentation = &presentation(), .slideIndex = 1}, true);
    runEvents(300);
    // A begin of 0 tells that compressing hasn't started, although the upload was requested and
    // events have run since.
    EXPECT_EQ(conversion.control->compressTimeSpan().begin(), 0);
    // After the release the waiting upload must go on by itself; nobody asks for it a second time.
    send(QEvent::MouseButtonRelease, middle + QPointF(40, 0), Qt::NoButton);
    EXPECT_TRUE(waitUntil([&] { return !conversion.uploaded.empty(); }, Long));
    EXPECT_EQ(conversion.uploaded, Codes{ErrorCode()});
}

TEST_F(Converting, theAssistantFindsWhoTheCoverSpeaksOf)
{
    const Deck user = deck().slide(LayoutTitle).reopened();
    user.shape(1, 1).textFrame().textRange().setText("The garden's year 2031");
    // Each \r begins a paragraph, so company, telephone and mail stand on lines of their own in
    // the second placeholder, while the year is in the title.
    user.shape(1, 2).textFrame().textRange().setText("Green Beds Ltd\rTel: 030 123 456 78\rada@green.example.org");
    const auto treeOf = [&](ModelType type) {
        Conversion conversion(type);
        // Asks for recognition alone, without an upload, so only that report is awaited.
        conversion.control->recognizer({.presentation = &user.presentation(), .slideIndex = 1});
        EXPECT_TRUE(waitUntil([&] { return !conversion.recognized.empty(); }, Long));
        EXPECT_EQ(conversion.recognized, Codes{ErrorCode()});
        return beautify_ai_recognize::told(*conversion.control->dataRoot()->rootNode);
    };
    const QString found = "year(2031) contact(030 123 456 78) contact(ada@green.example.org) company(Green Beds Ltd)";
    EXPECT_EQ(treeOf(ModelType::Language), found);
    const QString small = treeOf(ModelType::Small);
    const QString mixed = treeOf(ModelType::SmallAndLanguage);
    // The mixed type must keep the whole tree of the small model at the front; what the language
    // model finds comes on top.
    EXPECT_TRUE(mixed.startsWith(small)) << mixed.toStdString();
    for (const char* fact :
         {"year(2031)", "contact(030 123 456 78)", "contact(ada@green.example.org)", "company(Green"})
        EXPECT_TRUE(mixed.contains(fact)) << fact << " in " << mixed.toStdString();
    // Two of the three runs so far use the language model, and each sends one request to open its
    // session and one to close it: 2 × 2 = 4.
    EXPECT_TRUE(waitUntil([&] { return seen("/zavuri/v5/ai/sessions").size() == 4; })); // each is closed
    bend("/zavuri/v5/ai/completions", {{"status", 500}});
    // When the language model refuses, the mixed type falls back to the small model's tree, and
    // treeOf still expects the recognition to report success.
    EXPECT_EQ(treeOf(ModelType::SmallAndLanguage), small);
}
