// Shapes of a presentation without a window: lists, measures, texts and colours.
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/prompt_texts.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/color.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

namespace
{

// Gives each test a new presentation with one emptied page, and helpers that put shapes on it. The
// shapes belong to the page, so tests keep plain pointers to them.
class DocumentShapes : public testing::Test
{
protected:
    DocumentShapes()
    {
        testApplication();
        document = _Presentation::create();
        page = document->slides().item(1);
        // A new page may bring shapes of its own, which would disturb the lists and counts below.
        page->shapes().range().remove();
    }

    // Without a text nothing is written at all, which makes a box whose text can't be read, not
    // one with an empty text.
    Shape* box(const QString& text = {}, float left = 100, float top = 100, float width = 200, float height = 50)
    {
        Shape* shape = page->shapes().addTextBox(left, top, width, height);
        if (!text.isEmpty())
            EXPECT_GE(setShapeText(shape, text), 0);
        return shape;
    }

    // The colour is opaque and the same unless another is given, so two plain calls make shapes
    // that count as one colour.
    Shape* rectangle(const Color& color = Color::fromRgb(0xFF3366CC), float left = 0)
    {
        Shape* shape = page->shapes().addShape("rect", left, 0, 40, 40);
        EXPECT_EQ(shape->fillFormat().setForeColor(color), S_OK);
        return shape;
    }

    // The members' pointers stay in use after grouping; several tests ask them for their ids or
    // texts later.
    Shape* group(std::vector<Shape*> shapes) { return ShapeRange(std::move(shapes)).group(); }

    std::unique_ptr<_Presentation> document;
    // Owned by the document.
    _Slide* page = nullptr;
};

QString textOf(Shape* shape, bool keepPreset = false)
{
    // The start value shows in the result whether a failed read left the caller's string alone.
    QString text("untouched");
    return succeeded(getShapeText(shape, &text, keepPreset)) ? text : QString("failed, ") + text;
}

} // namespace

TEST_F(DocumentShapes, groupsInsideGroupsStandOnlyForTheirMembers)
{
    Shape* first = rectangle();
    Shape* second = rectangle();
    Shape* inner = group({first, second});
    Shape* third = rectangle();
    // The outer group now holds the inner one, with a and b, and the single shape c.
    Shape* outer = group({inner, third});
    const auto ids = [](const DrawingShapes& shapes) {
        std::vector<int> ids;
        for (const drawing::AbstractShape* shape : shapes)
            ids.push_back(shape->id());
        return ids;
    };
    const int o = outer->id(), i = inner->id(), a = first->id(), b = second->id(), c = third->id();

    // The three ways to collect differ in what they give for a group: itself, its leaves, or both.
    // The inner group is missing from the slide's lists, but it does appear when the children of
    // the outer one are asked for, as it is a direct child there.
    EXPECT_EQ(ids(collectSlideShapes(page->shapes(), Collect::TopLevel)), std::vector({o}));
    EXPECT_EQ(ids(collectSlideShapes(page->shapes(), Collect::Leaves)), std::vector({a, b, c}));
    EXPECT_EQ(ids(collectSlideShapes(page->shapes(), Collect::GroupsAndLeaves)), std::vector({o, a, b, c}));
    EXPECT_EQ(ids(collectGroupChildren(*outer->drawing().asGroup(), Collect::GroupsAndLeaves)),
              std::vector({i, a, b, c}));

    // Goes up through both groups, not just to the nearest one.
    EXPECT_EQ(getTopLevelShape(getDrawingShape(first)), getDrawingShape(outer));
    // The null is skipped, and two members of the same group give it once.
    EXPECT_EQ(ids(toTopLevelShapes({getDrawingShape(first), nullptr, getDrawingShape(third)})), std::vector({o}));
    EXPECT_TRUE(isGroupApiShape(outer));
    EXPECT_FALSE(isGroupApiShape(first));
    EXPECT_EQ(getDrawingShape(nullptr), nullptr);
    EXPECT_EQ(individualShapeOf(nullptr), nullptr);
    Shape* deleted = rectangle();
    EXPECT_EQ(individualShapeOf(deleted), getDrawingShape(deleted));
    // The pointer may still be asked about after the removal, and the answer changes from the
    // shape to null.
    deleted->remove();
    EXPECT_EQ(individualShapeOf(deleted), nullptr);
    // The value for a shape that states no kind.
    EXPECT_EQ(getDrawingShapeKindProp(getDrawingShape(first)), -1);
    EXPECT_FALSE(isMediaShape(getDrawingShape(first)));
    EXPECT_FALSE(isVideoShape(first));
}

TEST_F(DocumentShapes, textIsReadWithLineBreaksAndWithoutExamples)
{
    // Only the break inside the paragraph changes to "\n"; the end of a paragraph stays "\r".
    EXPECT_EQ(textOf(box("one\vtwo\rthree")), "one\ntwo\rthree");
    EXPECT_EQ(textOf(box()), "failed, untouched");
    EXPECT_EQ(textOf(nullptr), "failed, untouched");

    Shape* example = box("Write here");
    // The tag holds the example itself, so the text counts as one for as long as it equals the
    // tag.
    example->tags().add(TagKey::unitPresetText, "Write here");
    EXPECT_EQ(textOf(example), "");
    EXPECT_EQ(textOf(example, true), "Write here");
    EXPECT_FALSE(isTextChangedFromPreset(example));
    Shape* both = group({example, box("A"), box("B")});
    // The request to keep examples does not reach the members, so "Write here" is missing although
    // it was asked for.
    EXPECT_EQ(textOf(both, true), "AB");

    // A template may say which prompt it wrote, and how long it was.
    Shape* prompt = box(placeholderPromptText(LatinParagraphsPrompt, 300));
    // Here the tags give the number and the length of a prompt instead of its words, and the
    // example is made again from them for the comparison.
    prompt->tags().add(TagKey::unitPresetTextIndex, "5");
    prompt->tags().add(TagKey::unitPresetTextLength, "300");
    EXPECT_EQ(textOf(prompt), "");
    // The tags are still there, but the text no longer equals the prompt and counts as the
    // writer's own.
    setShapeText(prompt, "mine");
    EXPECT_EQ(textOf(prompt), "mine");
    EXPECT_TRUE(isTextChangedFromPreset(prompt));
}

TEST(PromptTexts, haveTheLengthAskedFor)
{
    // The words and the blank after them take 18 letters, so 40 letters are two full rounds and
    // the first four of a third.
    EXPECT_EQ(placeholderPromptText(LatinTitlePrompt, 40), "LOREM IPSUM DOLOR LOREM IPSUM DOLOR LORE");
    EXPECT_EQ(placeholderPromptText(TitlePrompt, 5).size(), 5);
    // An unknown prompt and a negative length both give an empty text.
    EXPECT_EQ(placeholderPromptText(7, 10), "");
    EXPECT_EQ(placeholderPromptText(TextPrompt, -1), "");
    // Lengths come from files.
    EXPECT_EQ(placeholderPromptText(TextPrompt, std::numeric_limits<int>::max()).size(), 10000);
}

TEST_F(DocumentShapes, linesOfTextAreCountedInTwoWays)
{
    // Lines count where there are words, segments also where there are none. "one\v" has one line
    // but two segments, and " \r \r" has three segments without a single line. Only texts with at
    // least one line become a diagram.
    const struct {
        const char* text;
        int lines;
        int segments;
        bool becomesDiagram;
    } cases[] = {{"one\vtwo", 2, 2, true},        {"one\v", 1, 2, true},           {"   ", 0, 1, false},
                 {"one\rtwo\rthree", 3, 3, true}, {"one\rtwo\v\rsix", 3, 4, true}, {" \r \r", 0, 3, false}};
    for (const auto& one : cases) {
        Shape* shape = box(one.text);
        EXPECT_EQ(countShapeTextLines(getDrawingShape(shape)), one.lines) << one.text;
        EXPECT_EQ(countTextSegments(shape), one.segments) << one.text;
        EXPECT_EQ(canChangeTextToDiagram(shape), one.becomesDiagram) << one.text;
    }
    // No text means no segment, although a text without any mark has one.
    EXPECT_EQ(countTextSegments(box()), 0);
    EXPECT_FALSE(canChangeTextToDiagram(nullptr));
    EXPECT_TRUE(hasMultipleParagraphs(getDrawingShape(box("a\rb"))));
    // A line break stays within its paragraph.
    EXPECT_FALSE(hasMultipleParagraphs(getDrawingShape(box("a\vb"))));
}

TEST_F(DocumentShapes, textlessShapesAreLinesAndEmptyPlainShapes)
{
    EXPECT_TRUE(isTextlessShape(page->shapes().addLine(0, 0, 100, 0)));
    EXPECT_TRUE(isTextlessShape(rectangle()));
    EXPECT_FALSE(isTextlessShape(box("text")));
    // Tables and groups are not plain shapes, so they aren't textless even when no word stands in
    // them.
    EXPECT_FALSE(isTextlessShape(page->shapes().addTable(1, 1, 0, 0, 100, 50)));
    EXPECT_FALSE(isTextlessShape(group({rectangle(), rectangle()})));
    EXPECT_TRUE(shapeHasText(box("text")));
    EXPECT_FALSE(shapeHasText(box("\r\r")));
    // A group has no text of its own here, although getShapeText() would give that of its members.
    EXPECT_FALSE(shapeHasText(group({box("text"), rectangle()})));
}

TEST_F(DocumentShapes, aTextWithoutLookIsMeasuredByItsText)
{
    // The box is 400 wide and has neither line nor fill, so the short text measures far less than
    // its frame.
    Shape* shape = box("Hi", 100, 100, 400, 100);
    QRectF text;
    QRectF turned;
    ASSERT_EQ(shapeTextRect(shape, TextRectMode::TextOrTurned, &text), S_OK);
    EXPECT_LT(text.width(), 60);
    EXPECT_TRUE(shapeRectF(shape).contains(text));

    const QRectF whole = drawingShapeRect(getDrawingShape(shape));
    const QRectF words = adjustedShapeRect(getDrawingShape(shape), "Hi", int(ShapeType::TextBox), false);
    EXPECT_LT(words.width(), 60);
    EXPECT_TRUE(whole.contains(words));
    // The same text is passed, yet the whole shape counts: first because it was asked for, then
    // because of the freeform type.
    EXPECT_EQ(adjustedShapeRect(getDrawingShape(shape), "Hi", int(ShapeType::TextBox), true), whole);
    EXPECT_EQ(adjustedShapeRect(getDrawingShape(shape), "Hi", int(ShapeType::Freeform), false), whole);

    // Turned by 90 degrees, the shape takes as much width as its frame has height, around the same
    // middle. shapeRectF() still gives the frame from before the turn.
    shape->setRotation(90);
    ASSERT_EQ(shapeTextRect(shape, TextRectMode::Turned, &turned), S_OK);
    const QRectF frame = shapeRectF(shape);
    EXPECT_NEAR(turned.width(), frame.height(), 0.01);
    EXPECT_NEAR(turned.center().x(), frame.center().x(), 0.01);

    // With a visible line the shape shows more than text, so the same mode now measures the turned
    // shape and no longer the words.
    shape->lineFormat().setVisible(true);
    EXPECT_FALSE(isPlainTextShape(shape));
    ASSERT_EQ(shapeTextRect(shape, TextRectMode::TextOrTurned, &text), S_OK);
    EXPECT_EQ(text, turned);
    ASSERT_EQ(shapeTextRect(shape, TextRectMode::Plain, &text), S_OK);
    EXPECT_EQ(text, frame);
    EXPECT_EQ(shapeTextRect(nullptr, TextRectMode::Plain, &text), E_FAIL);
}

TEST_F(DocumentShapes, shapesOnTheirSideSwapWidthAndHeight)
{
    Shape* shape = page->shapes().addShape("rect", 100, 100, 200, 50);
    // Sides are swapped from 45 degrees on and up to, but not including, 135. At 270 the shape
    // lies on its side again.
    const std::pair<float, QSizeF> cases[] = {{0, {200, 50}},   {44, {200, 50}},  {45, {50, 200}}, {134.9f, {50, 200}},
                                              {135, {200, 50}}, {180, {200, 50}}, {270, {50, 200}}};
    for (const auto& [degrees, size] : cases) {
        shape->setRotation(degrees);
        EXPECT_EQ(drawingShapeRect(getDrawingShape(shape)).size(), size) << degrees;
        // The frame goes from 100 to 300, so its middle stays at 200 at any angle; the way through
        // the transform must agree.
        EXPECT_NEAR(drawingShapeRect(getDrawingShape(shape), true).center().x(), 200, 1) << degrees;
    }
    EXPECT_TRUE(drawingShapeRect(nullptr).isNull());
    Shape* line = page->shapes().addLine(10, 10, 110, 10);
    // A level line would have no height; it is measured as 1 point.
    EXPECT_EQ(adjustedShapeRect(getDrawingShape(line), {}, 9, false).height(), 1);
    // As wide as the page and 0.6 of its height, so the share it covers lies between the two
    // ratios asked for.
    Shape* cover =
        page->shapes().addShape("rect", 0, 0, document->pageSetup().width(), document->pageSetup().height() * 0.6f);
    EXPECT_TRUE(shapeCoversSlide(getDrawingShape(cover), 0.5));
    EXPECT_FALSE(shapeCoversSlide(getDrawingShape(cover), 0.7));
}

TEST_F(DocumentShapes, textThatNeedsMoreRoomOverflows)
{
    Shape* shape = page->shapes().addShape("rect", 0, 0, 100, 40);
    setShapeText(shape, "short");
    EXPECT_FALSE(textOverflowsFrame(getDrawingShape(shape)));
    // Even a frame too small for a line does not overflow while it has no text.
    EXPECT_FALSE(textOverflowsFrame(getDrawingShape(page->shapes().addShape("rect", 0, 0, 10, 4))));
    // 400 letters against a frame of 100 × 40 points.
    setShapeText(shape, QString("long text ").repeated(40));
    EXPECT_TRUE(textOverflowsFrame(getDrawingShape(shape)));
    EXPECT_FALSE(textOverflowsFrame(nullptr));
}

TEST_F(DocumentShapes, rectanglesAreCutAtTheMargins)
{
    const double width = document->pageSetup().width();
    QRectF target(-10, 100, 5000, 50);
    // 2.54 centimetres are an inch or 72 points, taken from both sides: the left goes from -10 to
    // 72 and the width to the page's less 144. The top at 100 lies well below the margin of 1
    // centimetre, about 28 points, so the height stays.
    ASSERT_EQ(clampRectToSlideMargins(page, &target, 2.54, 2.54, 1, 1), S_OK);
    EXPECT_EQ(target, QRectF(72, 100, width - 144, 50));
    EXPECT_EQ(clampRectToSlideMargins(nullptr, &target, 1, 1, 1, 1), E_FAIL);
}

TEST_F(DocumentShapes, fillColorsAreCountedThroughGroups)
{
    group({rectangle(), rectangle(), rectangle(Color::fromRgb(0xFF00AA00))});
    // Black and white are left out of the counts, and so is the line, which has no area to fill.
    rectangle(Color::fromRgb(0xFF000000));
    rectangle(Color::fromRgb(0xFFFFFFFF));
    page->shapes().addLine(0, 0, 9, 9);
    QMap<QRgb, int> counts;
    countCollectionFillColors(page->shapes(), counts);
    EXPECT_EQ(counts, (QMap<QRgb, int>{{0xFF3366CC, 2}, {0xFF00AA00, 1}}));
}

TEST_F(DocumentShapes, tablesTellTheirSize)
{
    Shape* table = page->shapes().addTable(2, 3, 0, 0, 300, 80);
    // Unlikely values, so that an output which was written to would be noticed.
    int rows = -7;
    int columns = -7;
    // S_FALSE is a success code: a caller that only checks for failure would go on with rows and
    // columns that were not set.
    EXPECT_EQ(getTableSize(rectangle(), &rows, &columns), S_FALSE);
    EXPECT_EQ(rows, -7);
    EXPECT_EQ(getTableSize(table, &rows, &columns), S_OK);
    EXPECT_EQ(rows, 2);
    EXPECT_EQ(columns, 3);
    EXPECT_TRUE(isTableModel(getDrawingShape(table)));
    // The block that was set comes back with the same four numbers in the same order.
    table->table()->setSelectedCells({0, 1, 1, 3});
    CellBlock cells;
    EXPECT_EQ(getTableCellSelection(table, &cells), S_OK);
    EXPECT_EQ(cells, (CellBlock{0, 1, 1, 3}));
}

TEST_F(DocumentShapes, sizesAreMatchedWhollyOrNotAtAll)
{
    const std::unique_ptr<_Presentation> other = _Presentation::create();
    const struct {
        float width;
        float height;
        const char* ratio;
        ScreenType screen;
    } sizes[] = {{960, 540, "16:9", WideScreen}, {720, 540, "4:3", StandardScreen}, {540, 960, "9:16", PhoneScreen}};
    for (const auto& size : sizes) {
        other->pageSetup().setSize(size.width, size.height);
        EXPECT_EQ(aspectRatioText(other.get()), size.ratio);
        EXPECT_EQ(screenTypeOf(other.get()), size.screen);
    }
    document->pageSetup().setSize(960, 540);
    // The tighter side decides. 480 wide allows 270 high, while 100 high allows 177.8 wide,
    // rounded to 178.
    EXPECT_EQ(scaledSlideSize(document.get(), {480, 480}), QSize(480, 270));
    EXPECT_EQ(scaledSlideSize(document.get(), {400, 100}), QSize(178, 100));
    // Without a presentation the size asked for comes back as it is.
    EXPECT_EQ(scaledSlideSize(nullptr, {400, 100}), QSize(400, 100));
    // 1280 pixels at 96 an inch are 960 points, the width of the slide, so nothing is scaled.
    EXPECT_EQ(slideFitScale(document.get(), {1280, 720}), 1);
    // 960 × 540 points at 20 twips each.
    EXPECT_EQ(getOwnerSlideSize(rectangle(), SizeUnit::Twips), QSizeF(19200, 10800));

    // The loop above left the other presentation at 540 × 960, so the two start out different.
    EXPECT_FALSE(slideSizesEqual(document.get(), other.get()));
    EXPECT_GE(matchPresentationSlideSize(document.get(), other.get(), true), 0);
    EXPECT_EQ(getSlideSize(other.get()), QSizeF(960, 540));
    EXPECT_TRUE(slideSizesEqual(document.get(), other.get()));

    // A presentation that can't be read leaves the other one as it is.
    other->close();
    // The document keeps its size, which is checked below, because both calls fail before they
    // change it.
    EXPECT_EQ(matchPresentationSlideSize(other.get(), document.get(), true), E_FAIL);
    EXPECT_EQ(matchPresentationSlideSize(nullptr, document.get(), true), E_FAIL);
    EXPECT_EQ(getSlideSize(document.get()), QSizeF(960, 540));
    EXPECT_TRUE(slideSizesEqual(document.get(), other.get()));
}

// Every function that changes shapes: its effect, one undo, one redo, and a failure in the middle.
TEST_F(DocumentShapes, editsAreTakenBackWholly)
{
    Shape* shape = box("Text", 0, 0, 300, 40);
    // The box needs a plain fill and line first: the functions that set theme colours leave a
    // shape without them as it is, and such an edit would have no effect to check.
    shape->fillFormat().setForeColor(Color::fromRgb(0xFF112233));
    shape->lineFormat().setForeColor(Color::fromRgb(0xFF445566));
    drawing::AbstractShape* drawn = getDrawingShape(shape);
    const std::unique_ptr<_Presentation> other = _Presentation::create();
    other->pageSetup().setSize(720, 540);
    const Color color = Color::fromRgb(0xFF778899);

    // The edits share one shape. Their texts differ from the first one and from each other, as
    // setShapeTextIfDifferent() writes nothing where the text already stands.
    const std::pair<const char*, std::function<HRESULT()>> edits[] = {
        {"setShapeText", [&] { return setShapeText(shape, "New"); }},
        {"setShapeTextIfDifferent", [&] { return setShapeTextIfDifferent(drawn, "Other"); }},
        {"writeTextParagraph", [&] { return writeTextParagraph(shape, "Paragraph\r"); }},
        {"setShapeTextColor", [&] { return setShapeTextColor(shape, color, 0.5); }},
        {"setTextFrameModes", [&] { return setTextFrameModes(shape); }},
        {"setTextFitMode", [&] { return setTextFitMode(drawn, FitShrinkText); }},
        {"setShapeSolidFill", [&] { return setShapeSolidFill(shape, color, 0.25); }},
        {"setLineThemeColor", [&] { return setLineThemeColor(shape, 6); }},
        {"setFillThemeColor", [&] { return setFillThemeColor(shape, 6); }},
        {"matchPresentationSlideSize", [&] { return matchPresentationSlideSize(document.get(), other.get(), false); }},
    };
    for (const auto& [name, edit] : edits)
        expectWholeEdit(*document, name, edit);
}

TEST_F(DocumentShapes, writtenColorsAreThoseThatAreRead)
{
    Shape* shape = box("Text");
    QColor seen;
    ASSERT_EQ(setShapeTextColor(shape, Color::fromRgb(0xFF778899)), S_OK);
    // Succeeds without writing, so the colour read next is still the one set before it.
    EXPECT_EQ(setShapeTextColor(shape, Color(Color::LeaveUnchanged)), S_OK);
    EXPECT_EQ(getShapeTextColor(shape, &seen), S_OK);
    // Written with the alpha in the top byte, compared without it: QColor ignores that byte in a
    // plain number and is opaque.
    EXPECT_EQ(seen, QColor(0x778899));

    // A new text box has neither line nor fill, and the answer is an invalid colour, not black.
    EXPECT_FALSE(shapeLineColor(shape).isValid());
    EXPECT_FALSE(shapeFillColor(shape).isValid());
    setShapeSolidFill(shape, Color::fromRgb(0xFF0000FF));
    EXPECT_EQ(shapeLineColor(shape), QColor(0x0000FF));
    EXPECT_FALSE(shapeFillColor(shape).isValid());

    // Theme colours follow the theme; what has no plain colour keeps what it has.
    Shape* plain = rectangle();
    setFillThemeColor(plain, 6);
    // The scheme is stored and not the colour it stands for at the moment, which is why the shape
    // follows a change of theme.
    EXPECT_EQ(plain->fillFormat().foreColor().getScheme(), Color::Accent2);
    Shape* empty = box("x");
    setFillThemeColor(empty, 6);
    setLineThemeColor(empty, 6);
    // Setting a theme colour must not make a hidden fill or line visible.
    EXPECT_EQ(empty->fillFormat().visible(), TriFalse);
    EXPECT_EQ(empty->lineFormat().visible(), TriFalse);
}

// Questions leave the document and its list of steps alone.
TEST_F(DocumentShapes, askingChangesNothing)
{
    page->shapes().addTable(2, 2, 0, 0, 200, 80);
    page->shapes().addLine(0, 0, 50, 50);
    group({box("A"), rectangle()});
    box("Some text\rin paragraphs")->setRotation(30);
    // Takes back the last step so that there is something to redo. A question that recorded a step
    // of its own would show in the counts even if the content came out the same.
    document->transactionTool().undo();
    const std::string before = contentOf(*document);
    const int redo = document->transactionTool().redoCount();
    const int undo = document->transactionTool().undoCount();

    QRectF rect;
    QString text;
    QColor color;
    bool flag;
    int rows, columns;
    QMap<QRgb, int> counts;
    // Both groups and their members are asked, next to a table and a line, so the questions also
    // meet shapes they have no answer for.
    for (drawing::AbstractShape* drawn : collectSlideShapes(page->shapes(), Collect::GroupsAndLeaves)) {
        Shape* shape = getApiShape(drawn);
        // The results are dropped: what counts is that the calls leave no trace. The commas just
        // run them one after the other.
        countShapeTextLines(drawn), isVideoShape(shape), getShapeOutRect(shape);
        shapeTextRect(shape, TextRectMode::TextOrTurned, &rect), adjustedShapeRect(drawn, "x", 1, false);
        textOverflowsFrame(drawn), shapeCoversSlide(drawn, 0.5), shapeTextBounds(shape);
        getShapeText(shape, &text), shapeHasText(shape), isTextlessShape(shape), isTextChangedFromPreset(shape);
        countTextSegments(shape), canChangeTextToDiagram(shape), getShapeTextColor(shape, &color);
        getTableSize(shape, &rows, &columns), shapeFillColor(shape), shapeLineColor(shape),
            isFillKindZero(shape, &flag);
        countFillColors(drawn, counts), getShapeTextFont(shape);
    }
    EXPECT_EQ(contentOf(*document), before);
    EXPECT_EQ(document->transactionTool().redoCount(), redo);
    EXPECT_EQ(document->transactionTool().undoCount(), undo);
}
