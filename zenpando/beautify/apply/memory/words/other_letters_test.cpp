/*
 * Checks what remains of a text when changeLook gives it another face, size, weight or place:
 * where its ink lies, how large its letters are, how many lines it takes, how far in its points
 * stand. A test builds a slide, measures it, makes the change in the callback of changeLook, with
 * flags for what is touched, and measures again. Sizes and places are often compared with some
 * tolerance, since no two faces have the same measures. Where titles or figures were alike, they
 * are also compared with one another.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/package/package.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

TEST(SlideMemory, numbersThatStandAloneKeepTheirPlaceInOtherFonts)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("01");
    const TextRange number = made.lastShape().textFrame().textRange();
    made.lastShape().setFrame({200, 150, 300, 160});
    number.font().setSize(120);
    number.font().setName("Noto Sans CJK SC");
    // Paints the slide and returns the first and the last row that has a dark pixel. The ink
    // itself is measured because frames and lines of two faces may agree while their digits stand
    // at different heights. Without any dark pixel it would return 540 and 0.
    const auto placeOfInk = [&] {
        const QImage seen = drawing::paintSlideOnce(made.on(1), {960, 540});
        int top = seen.height(), bottom = 0;
        for (int y = 0; y < seen.height(); ++y)
            for (int x = 0; x < seen.width(); ++x)
                if (qGray(seen.pixel(x, y)) < 100) {
                    top = std::min(top, y);
                    bottom = y;
                }
        return std::pair(top, bottom);
    };
    const auto [top, bottom] = placeOfInk();
    // The second face starts from what the first one has left, but both are held against the first
    // picture, so small errors can't add up unseen.
    for (const char* face : {"Carlito", "Liberation Serif"}) {
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Fonts,
                              [&]() -> HRESULT { return number.font().setName(face); });
        }),
                  S_OK);
        const auto [newTop, newBottom] = placeOfInk();
        EXPECT_NEAR(newTop, top, 2) << face;
        EXPECT_NEAR(newBottom, bottom, 2) << face;
        // Stricter than the two lines above: top and bottom both 2 too low would pass there, but
        // here the middle would be off by 2.
        EXPECT_NEAR((newTop + newBottom) / 2.0, (top + bottom) / 2.0, 1.5) << face;
    }
}

TEST(SlideMemory, textsWithEmptyLinesBelowTheirFramesStayAsLargeInOtherFonts)
{
    const TestRuntime runtime;
    testApplication();
    // Twelve breaks make thirteen paragraphs: ten with words and three empty ones at the end,
    // which need height but show nothing.
    Deck made = deck().slide().textBox(QString("Beans by the river\r").repeated(10) + "\r\r");
    Shape& text = made.lastShape();
    TextFrame frame = text.textFrame();
    frame.setAutoSize(FitShrinkText);
    text.setFrame({60, 80, 400, 220});
    // The frame ends at 300 and the picture begins at 304, so the text can't simply grow
    // downwards.
    made.picture(plainImage(Qt::yellow)).at(60, 304, 400, 100);
    package::Journal& journal = made.on(1).journal();
    // The node is there because the frame shrinks its text. It has to be looked up after
    // setAutoSize.
    const pugi::xml_node shrink = text.node().child("p:txBody").child("a:bodyPr").child("a:normAutofit");
    ASSERT_EQ(made.tool().change([&] { // as its author's application had measured it
        journal.removeAttribute(shrink, "fontScale");
        // In thousandths of a percent: the lines are 10 percent closer, while the letters, without
        // a fontScale, have their full size.
        journal.setAttribute(shrink, "lnSpcReduction", 10000);
        return S_OK;
    }),
              S_OK);
    // Read after the journal was changed, so it is the size that goes with these stored values.
    const float size = frame.textRange().characters(0, 1).font().size();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts,
                          [&]() -> HRESULT { return frame.textRange().font().setName("Liberation Sans"); });
    }),
              S_OK);
    EXPECT_NEAR(frame.textRange().characters(0, 1).font().size(), size, 0.5);
}

TEST(SlideMemory, aLongTextKeepsItsLettersAsLongAsTheyFitAndTheTitleIsLarger)
{
    const TestRuntime runtime;
    testApplication();
    // The text had 28 and the look gives it 20. Below a title of 40 and with 300 of height it gets
    // its 28 back. A title of 24 holds it down to 24. In a frame 60 high the larger letters don't
    // fit, and the 20 of the look remains.
    for (const auto& [title, height, expected] : {std::tuple(40, 300, 28), {24, 300, 24}, {40, 60, 20}}) {
        Deck made = deck().slide(LayoutObject);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        made.shape(1, 1).textFrame().textRange().font().setSize(float(title));
        Shape& body = made.shape(1, 2);
        body.textFrame().textRange().setText("Apples are picked by hand, and all of them before noon. Then all rest.");
        body.textFrame().textRange().font().setSize(28);
        body.textFrame().setAutoSize(FitNone);
        body.setFrame({60, 120, 700, 300});
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Places, [&]() -> HRESULT {
                body.textFrame().textRange().font().setSize(20);
                return body.setFrame({60, 110, 700, double(height)});
            });
        }),
                  S_OK);
        EXPECT_NEAR(body.textFrame().textRange().font().size(), expected, 2) << title << ' ' << height;
    }
}

TEST(SlideMemory, aTitleThatWasSomewhatLargerThanTheTextIsClearlySoWithoutItsBand)
{
    const TestRuntime runtime;
    testApplication();
    // The look gives the title 25, hardly more than the 24 of the text. A title that had 27 was
    // the larger one and must now be clearly so, above 28. One that had 20 was smaller than the
    // text and must not be raised that far.
    for (const float former : {27, 20}) {
        Deck made = deck().slide(LayoutObject);
        Shape &title = made.shape(1, 1), &body = made.shape(1, 2);
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().font().setSize(former);
        body.textFrame().textRange().setText("Apples and pears");
        body.textFrame().textRange().font().setSize(24);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Places, [&]() -> HRESULT {
                title.textFrame().textRange().font().setSize(25);
                return title.setFrame({60, 30, 700, 60});
            });
        }),
                  S_OK);
        EXPECT_EQ(title.textFrame().textRange().font().size() > 28, former > 24);
    }
}

TEST(SlideMemory, aTitleKeepsItsLinesAndAListStaysBelowIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutObject);
    Shape& title = made.shape(1, 1);
    Shape& list = made.shape(1, 2);
    title.textFrame().textRange().setText("What we have picked before noon, and who has helped us");
    title.textFrame().textRange().font().setSize(16);
    title.setFrame({60, 20, 600, 60});
    list.textFrame().textRange().setText("Apples");
    list.textFrame().setAnchor(AnchorMiddle);
    // In the middle of this frame the word stands around 140. In the new frame, 400 high, the
    // middle is at 290, far below the title, so the anchor has to change to the top.
    list.setFrame({60, 90, 600, 100});
    ASSERT_EQ(title.textFrame().textRange().lineCount(), 1);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Places, [&]() -> HRESULT {
            // At this size the title would need more than its one line. The result may lie below
            // 30 to save the line, but must stay above the former 16.
            title.textFrame().textRange().font().setSize(30);
            return list.setFrame({60, 90, 600, 400});
        });
    }),
              S_OK);
    EXPECT_EQ(title.textFrame().textRange().lineCount(), 1);
    EXPECT_GT(title.textFrame().textRange().font().size(), 16);
    EXPECT_EQ(list.textFrame().anchor(), AnchorTop);
}

TEST(SlideMemory, aTextInNarrowerLettersKeepsItsColumnAndSizeBesideAnother)
{
    Deck made = deck().slide();
    made.textBox("The analysis indicates that all of the remaining habitat in these areas is a top priority");
    Shape& text = made.at(40, 100, 420, 100).lastShape();
    text.textFrame().textRange().font().setName("DejaVu Sans");
    text.textFrame().textRange().font().setSize(18);
    // Measured in the wide letters, before the change. The right side of the words is what the new
    // ones may not pass.
    const double right = BEAUTIFYDOCUMENT::shapeWordBounds(text).right();
    // The neighbour begins 2 points before the words end. Carlito is narrower, and letters
    // enlarged to fill the former width in fewer lines or a wider column would run into it.
    made.textBox("Methods\rof the\rwhole\rproject").at(right - 2, 100, 200, 100);

    ASSERT_EQ(changeLook({&made.on(1)}, SlideMemory::Colors | SlideMemory::Fonts,
                         [&] { return text.textFrame().textRange().font().setName("Carlito"); }),
              S_OK);

    EXPECT_FLOAT_EQ(text.textFrame().textRange().font().size(), 18);
    EXPECT_LE(BEAUTIFYDOCUMENT::shapeWordBounds(text).right(), right + 3);
}

TEST(SlideMemory, aTitleInWiderLettersTakesNoMoreRoomAndNumbersAreWrittenLikeTheirList)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutObject);
    TextRange title = made.shape(1, 1).textFrame().textRange();
    title.setText("What we have picked");
    title.font().setName("Carlito");
    made.shape(1, 2).textFrame().textRange().setText("Apples");
    text::TextBody& body = *made.shape(1, 2).drawing().textBody();
    text::PropertySet::Values numbered;
    // The numbers have the heading face of the theme and don't follow their words. After the
    // change the flag must be 1, so that they are written like the list.
    numbered[text::BulletKindProperty] = int(BulletNumbered);
    numbered[text::BulletFont] = QStringLiteral("+mj-lt");
    numbered[text::BulletFontFollows] = 0;
    body.apply({text::PropertySet::Kind::Paragraph, numbered, nullptr}, 0, 6);
    const double width = title.boundWidth();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] { return title.font().setName("DejaVu Sans"); });
    }),
              S_OK);
    // DejaVu Sans is much wider than Carlito. The width can stay within 4 percent only if the
    // letters become smaller.
    EXPECT_NEAR(title.boundWidth(), width, 0.04 * width);
    EXPECT_EQ(body.paragraphProperties(0).get(text::BulletFontFollows), 1);
}

TEST(SlideMemory, aTitleStaysOnOneLineInItsOwnFrameInWiderLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    // The frame is 403.5 wide, and the words nearly fill it in bold letters of 80 points. In
    // Liberation Sans they would break into two lines if nothing were done.
    title.setFrame({278.3, 205.8, 403.5, 104.4});
    title.textFrame().setAutoSize(FitShrinkText);
    TextRange words = title.textFrame().textRange();
    words.setText("THANK YOU");
    words.font().setName("Carlito");
    words.font().setSize(80);
    words.font().setBold(TriTrue);
    ASSERT_EQ(words.lineCount(), 1);
    // Taken before the loop. Both rounds are held against this one middle.
    const QPointF middle = BEAUTIFYDOCUMENT::shapeWordBounds(title).center();

    for (const int touched : {int(SlideMemory::Fonts), SlideMemory::Colors | SlideMemory::Fonts}) {
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, touched, [&] { return words.font().setName("Liberation Sans"); });
        }),
                  S_OK);
        EXPECT_EQ(words.lineCount(), 1);
        // Smaller letters are a fair way to keep the line, but no smaller than this.
        EXPECT_GT(words.font().size(), 60);
        EXPECT_NEAR(BEAUTIFYDOCUMENT::shapeWordBounds(title).center().x(), middle.x(), 4);
        // Brings Carlito and its size back, so that the second round starts from the same title as
        // the first.
        made.tool().undo();
    }
}

TEST(SlideMemory, aWordInTheMiddleOfADiscStaysThereInWiderLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    made.shape().at(50, 50, 300, 300);
    Shape& word = made.textBox("THANKS").at(140, 180, 120, 60).lastShape();
    word.textFrame().setWordWrap(false);
    word.textFrame().textRange().font().setName("Carlito");
    word.textFrame().textRange().font().setSize(40);
    const auto middle = [&] { return BEAUTIFYDOCUMENT::shapeWordBounds(word).center().x(); };
    // The disc reaches from 50 to 350, so its middle is 200. The words are moved there by their
    // own measured middle, as that of the frame may differ from it.
    word.setLeft(word.left() + float(200 - middle()));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts,
                          [&] { return word.textFrame().textRange().font().setName("DejaVu Sans"); });
    }),
              S_OK);
    EXPECT_NEAR(middle(), 200, 1.5);
}

TEST(SlideMemory, figuresThatWereAlikeKeepOneSizeAndLineInOtherLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    std::vector<Shape*> figures;
    for (const char* words : {"1,842", "71%", "534"}) {
        // Boxes 220 wide begin at 40, 280 and 520, with 20 between them. The figures differ in
        // length, so each fitted for itself could get another size.
        figures.push_back(&made.textBox(words).at(40 + 240 * double(figures.size()), 150, 220, 80).lastShape());
        figures.back()->textFrame().textRange().font().setName("Liberation Sans");
        figures.back()->textFrame().textRange().font().setSize(54);
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] {
            for (Shape* figure : figures)
                figure->textFrame().textRange().font().setName("Carlito");
            return S_OK;
        });
    }),
              S_OK);
    for (const Shape* figure : figures) {
        // The first figure is the measure for the others. What size they get is left open, as long
        // as it is one.
        EXPECT_NEAR(figure->textFrame().textRange().font().size(), figures[0]->textFrame().textRange().font().size(),
                    0.11);
        EXPECT_NEAR(figure->top(), figures[0]->top(), 0.3);
    }
}

TEST(SlideMemory, headingsInOtherWritingsKeepTheirSizeInAnotherLatinFace)
{
    const TestRuntime runtime;
    testApplication();
    // Arabic, and Chinese on two lines with spaces before the second. Neither has Latin letters
    // whose width the new face could change, so the size must stay exactly 60.
    for (const char* words : {"خطة الموسم", "谢\r   谢"}) {
        Deck made = deck().slide(LayoutBlank).textBox(QString::fromUtf8(words)).at(60, 60, 400, 200);
        TextRange heading = made.lastShape().textFrame().textRange();
        heading.font().setSize(60);
        heading.font().setName("DejaVu Sans");
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] { return heading.font().setName("Carlito"); });
        }),
                  S_OK);
        EXPECT_EQ(heading.font().size(), 60) << words;
    }
}

TEST(SlideMemory, titlesStayEqualAndGetTheirSizeBackWithTheirLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    std::vector<Font> titles;
    for (const int number : {1, 2}) {
        TextRange words = made.shape(number, 1).textFrame().textRange();
        // One title is full of thin letters and the other of wide ones. From face to face their
        // widths change by different amounts, and yet both must get the same size.
        words.setText(number == 1 ? "Illicit little lilies" : "Warm wombats wow");
        titles.push_back(words.font());
        titles.back().setName("Carlito");
    }
    std::vector<float> sizes{titles[0].size()};
    // The list starts with the size in Carlito, so entries 0, 2 and 4 belong to Carlito and 1 and
    // 3 to DejaVu Sans.
    for (const char* face : {"DejaVu Sans", "Carlito", "DejaVu Sans", "Carlito"}) {
        const auto change = [&] {
            for (Font& title : titles)
                title.setName(face);
            return S_OK;
        };
        // Both slides go into one call, as titles on different slides can only be kept equal if
        // they are seen together.
        ASSERT_EQ(made.tool().change([&] { return changeLook(made.slides().all(), SlideMemory::Fonts, change); }),
                  S_OK);
        sizes.push_back(titles[0].size());
        EXPECT_NEAR(sizes.back(), titles[1].size(), 0.11) << face;
    }
    // The wider face must have made the letters smaller by more than 5 percent. Without this the
    // comparisons below would also pass if sizes didn't change at all.
    EXPECT_LT(sizes[1], 0.95 * sizes[0]);
    // Entries two apart have the same face: 2 is held against 0, 3 against 1, 4 against 2. A size
    // that shrank a little with each round would show here.
    for (size_t i = 2; i < sizes.size(); ++i)
        EXPECT_NEAR(sizes[i], sizes[i - 2], 0.11) << i;
}

TEST(SlideMemory, pointsKeepTheWeightThatTheirLayoutGaveThem)
{
    Deck made = deck().slide().textBox("Our points\rand what they mean");
    const TextRange text = made.lastShape().textFrame().textRange();
    text.paragraph(1).font().setBold(true);
    ASSERT_EQ(changeLook({&made.on(1)}, SlideMemory::Fonts | SlideMemory::Design,
                         [&] {
                             // The change turns both weights round, so that neither line can pass
                             // by having been left alone.
                             text.paragraph(1).font().setBold(false);
                             return text.paragraph(2).font().setBold(true);
                         }),
              S_OK);
    EXPECT_EQ(text.paragraph(1).font().bold(), TriTrue);
    EXPECT_EQ(text.paragraph(2).font().bold(), TriFalse);
}

TEST(SlideMemory, textInATitleStaysLighterThanTheTitle)
{
    Deck made = deck().slide(LayoutTitleOnly);
    TextRange text = made.shape(1, 1).textFrame().textRange();
    text.setText("Our points\rand what they mean");
    text.paragraph(1).font().setBold(true);
    text.paragraph(2).font().setBold(false);
    // The look makes the whole title bold. The first line was so before, the second must become
    // light again.
    ASSERT_EQ(
        changeLook({&made.on(1)}, SlideMemory::Fonts | SlideMemory::Design, [&] { return text.font().setBold(true); }),
        S_OK);
    EXPECT_EQ(text.paragraph(1).font().bold(), TriTrue);
    EXPECT_EQ(text.paragraph(2).font().bold(), TriFalse);
}

TEST(SlideMemory, aWholeTextInATitleDoesntTurnBoldAsAHeadlineMay)
{
    constexpr int many = 12;
    // One sentence is a headline of 15 characters and takes the bold of the look. Twelve make 191,
    // a whole text, and keep their own weight.
    for (const int sentences : {1, many}) {
        Deck made = deck().slide(LayoutTitleOnly);
        TextRange text = made.shape(1, 1).textFrame().textRange();
        text.setText(QStringLiteral("What they mean. ").repeated(sentences).trimmed());
        text.font().setBold(false);
        ASSERT_EQ(changeLook({&made.on(1)}, SlideMemory::Fonts | SlideMemory::Design,
                             [&] { return text.font().setBold(true); }),
                  S_OK);
        EXPECT_EQ(text.font().bold(), sentences == many ? TriFalse : TriTrue);
    }
}

TEST(SlideMemory, pointsStayFurtherInThanThoseAboveThem)
{
    Deck made = deck().slide(LayoutObject);
    TextRange text = made.shape(1, 2).textFrame().textRange();
    text.setText("Our points\rand what they mean");
    text.paragraph(2).paragraphFormat().setLevel(2);
    const auto inset = [&](int number) { return text.paragraph(number).paragraphFormat().leftIndent(); };
    // The distance between the two levels is what has to last, not the indents themselves.
    const float before = inset(2) - inset(1);
    ASSERT_EQ(changeLook({&made.on(1)}, SlideMemory::Fonts | SlideMemory::Places,
                         [&] { // a design with less room for its first marks
                             text.paragraph(1).paragraphFormat().setLeftIndent(6);
                             text.paragraph(1).paragraphFormat().setFirstLineIndent(-6);
                             // The second level is put where the first one was before, while the
                             // first has gone to 6. The distance between them is then another one
                             // and has to be restored.
                             return text.paragraph(2).paragraphFormat().setLeftIndent(inset(2) - before);
                         }),
              S_OK);
    EXPECT_NEAR(inset(2) - inset(1), before, 0.5);
}

TEST(SlideMemory, wordsOnAButtonKeepAirBesideThemInWiderLetters)
{
    const TestRuntime runtime;
    testApplication();
    // The button is 452 wide, and the words fill much of it in Carlito. In Liberation Sans, which
    // is wider, they would come close to its sides.
    Deck made = deck().slide(LayoutBlank).shape().at(250, 370, 452, 51).fill(accent(1));
    Shape& button = made.lastShape();
    TextRange words = button.textFrame().textRange();
    words.setText("CHECK THEM ONCE A MONTH");
    words.font().setSize(30);
    words.font().setName("Carlito");
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts,
                          [&]() -> HRESULT { return words.font().setName("Liberation Sans"); });
    }),
              S_OK);
    // Measured from the words, not from the frame, whose left side is that of the button itself.
    EXPECT_GT(BEAUTIFYDOCUMENT::shapeWordBounds(button).left(), button.left() + 11);
}
