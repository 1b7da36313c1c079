/*
 * Builds small decks in memory and pins two judgements on them: when an empty slide has something
 * worth showing on its layout, and when a slide recognized as a section or an end is laid out as
 * text after all. Most cases ask about nearly the same slide again after one change, such as a
 * fill, a position or a letter size, that turns the answer. A rule that becomes looser or stricter
 * therefore fails on one side of such a pair.
 */
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "zenpando/document/base/tag_keys.h"

#include <gtest/gtest.h>

// The blank slide has no shapes, so the ground decides. The answer is true while no other layout
// has an equal picture, and false again at the end, although the slide itself was never touched.
TEST(SlideKinds, aPictureThatOnlyOneLayoutHasIsContent)
{
    const Deck made = deck().slide(LayoutBlank);
    _Slide& slide = made.on(1);
    const drawing::Fill photo = drawing::Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)));
    slide.master()->tags().remove(TagKey::templateIndex); // the deck is nobody's template
    EXPECT_FALSE(BEAUTIFYDOCUMENT::showsOnlyItsLayout(slide));
    ASSERT_EQ(slide.layout()->background().item(1)->setFill(photo), S_OK);
    EXPECT_TRUE(BEAUTIFYDOCUMENT::showsOnlyItsLayout(slide));
    // One other layout with the same picture would be enough to turn the answer. The slide's own
    // layout is in the list, too, and just gets the fill that it has.
    for (CustomLayout* layout : slide.master()->layouts())
        layout->background().item(1)->setFill(photo);
    EXPECT_FALSE(BEAUTIFYDOCUMENT::showsOnlyItsLayout(slide)) << "it is the paper of the whole deck";
}

TEST(SlideKinds, anEmptySlideOnThePaperOfOthersWaitsForItsWords)
{
    const Deck made = deck().slide(LayoutObject).slide(LayoutObject);
    _Slide& slide = made.on(1);
    // A slide of our design is answered with false before its layout is looked at, so the tag has
    // to go first.
    slide.master()->tags().remove(TagKey::templateIndex);
    // 600 × 200 makes 120,000 square points. On a slide that has placeholders, a picture of the
    // layout must cover a tenth of the page to count, which would be 51,840 on 960 × 540 points.
    ASSERT_TRUE(slide.layout()->shapes().addPicture(pngOf(plainImage(Qt::darkGreen)), 0, 0, 600, 200));
    EXPECT_TRUE(BEAUTIFYDOCUMENT::showsOnlyItsLayout(slide));
    // With words in it the second slide has content of its own over the same picture. For the
    // first slide the picture is then paper, no longer a message.
    made.shape(2, 1).textFrame().textRange().setText("Our garden");
    EXPECT_FALSE(BEAUTIFYDOCUMENT::showsOnlyItsLayout(slide));
}

TEST(SlideKinds, aTitleOverAFileToOpenIsNoSection)
{
    const QString section = QStringLiteral("sectionTitle");
    const Deck made = deck().slide();
    _Slide& slide = made.on(1);
    addObject(slide, "Report", 60);
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(slide, section), section);
    const pugi::xml_node object =
        slide.shapeTree().find_node([](const pugi::xml_node& node) { return std::string(node.name()) == "p:oleObj"; });
    // The lambda has to give back an HRESULT, hence the comma: the attribute is written first,
    // then S_OK is returned.
    made.tool().change([&] { return slide.presentation().journal().setAttribute(object, "showAsIcon", "1"), S_OK; });
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(slide, section), "text");
}

TEST(SlideKinds, aPhotoInItsPlaceBesideTheTextIsNoSection)
{
    const QString section = QStringLiteral("sectionTitle");
    const Deck made = deck().slide(LayoutPictureCaption);
    for (Shape* shape : made.on(1).shapes().range())
        if (shape->acceptsPicture() == TriTrue) {
            // Asked while the place is still empty: a place for a picture doesn't spoil the
            // section, the picture put in next does.
            EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(1), section), section);
            ASSERT_EQ(shape->insertPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen))), S_OK);
        }
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(1), section), "text");
}

// Both headings have twelve words, so their number can't tell them apart. The first is made of two
// full sentences, the second is one phrase without a full stop.
TEST(SlideKinds, aQuotationIsNoSection)
{
    const QString section = QStringLiteral("sectionTitle");
    const Deck made = deck().slide(LayoutSectionHeader);
    TextRange heading = made.on(1).shapes().range().item(1)->textFrame().textRange();
    heading.setText("I stopped listening at the third acronym. I bought the broken pump.");
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(1), section), "text");
    heading.setText("What the engineers of the former waterworks had learned from broken pumps");
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(1), section), section);
}

TEST(SlideKinds, aLargeFigureIsNotTheNumberOfASection)
{
    const QString section = QStringLiteral("sectionTitle");
    const Deck made = deck().slide(LayoutSectionHeader);
    const ShapeRange places = made.on(1).shapes().range();
    places.item(1)->textFrame().textRange().setText("Words by the second birthday");
    // The list takes its type from the first entry, so that one is a spelled-out pair and the
    // others can be bare braces. They are written to one slide in turn: "03" also shows that "8 %"
    // leaves nothing behind.
    for (const auto& [number, kind] :
         {std::pair("50", QStringLiteral("text")), {"8 %", "text"}, {"03", section}, {"2.", section}}) {
        places.item(2)->textFrame().textRange().setText(number);
        EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(1), section), kind) << number;
    }
}

TEST(SlideKinds, aFewWordsOnAPageLikeOthersOpenNoChapter)
{
    const QString section = QStringLiteral("sectionTitle");
    const Deck made = deck().slide(LayoutObject).slide(LayoutObject).slide(LayoutObject).slide(LayoutSectionHeader);
    const auto write = [&](int slide, int place, const QString& words) {
        made.on(slide).shapes().range().item(place)->textFrame().textRange().setText(words);
    };
    write(1, 1, "How it works");
    // 192 characters of running text, on the layout that slides 2 and 3 use as well. Slide 4 has
    // another layout and stays a section with as few words.
    write(1, 2, QString("It reads the file, tells which parts it needs and fetches them. ").repeated(3));
    write(2, 2, "run -d requests script.py");
    write(3, 1, "What does it need?");
    write(4, 1, "What comes next");
    for (const int slide : {2, 3})
        EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(slide), section), "text") << slide;
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(4), section), section);
    made.on(3).shapes().range().item(1)->setTop(200);
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(3), section), section) << "it has a look of its own";
}

TEST(SlideKinds, aTextBelowAHeadlineIsNoEnd)
{
    const QString end = QStringLiteral("endPage");
    const Deck made = deck().slide(LayoutObject);
    const ShapeRange places = made.on(1).shapes().range();
    places.item(1)->textFrame().textRange().setText("Any questions?");
    TextRange text = places.item(2)->textFrame().textRange();
    text.setText("Ann Lee\rann@orchard.example");
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(1), end), end);
    // Eight paragraphs, five of them with words, where two were still an end.
    text.setText("Ann Lee\r\rTelephone 555 0142\rin the morning\r\rann@orchard.example\r\rSee you!");
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(1), end), "text");
    places.item(1)->setTop(200);
    EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(1), end), end) << "its title stands free";
}

TEST(SlideKinds, aPhotoWithItsCaptionIsNeitherSectionNorEnd)
{
    struct Case {
        const char* name;
        QRectF photo;
        float letters;
        bool isCaption;
    };
    const QRectF large(40, 60, 880, 360);
    // The large photo ends at 420 and the words begin at 430, right below it. Letters of 18 points
    // make them a caption, letters of 40 don't.
    for (const Case& one : {Case{"a caption", large, 18, true}, Case{"a farewell", large, 40, false},
                            Case{"below a logo", {400, 300, 160, 80}, 18, false}}) {
        const Deck made = deck().slide().picture(plainImage(Qt::darkGreen)).textBox("All of us in May, thank you!");
        made.shape(1, 1).setFrame(one.photo);
        made.shape(1, 2).setFrame({40, 430, 880, 60});
        made.shape(1, 2).textFrame().textRange().font().setSize(one.letters);
        for (const char* kind : {"sectionTitle", "endPage"})
            EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(1), kind), one.isCaption ? "text" : kind) << one.name;
    }
}

TEST(SlideKinds, aBoxBesideTheTextIsNoSubtitle)
{
    struct Case {
        const char* name;
        bool hasFill;
        QRectF place;
        bool isBeside;
    };
    const QString end = QStringLiteral("endPage");
    // The text covers 100 to 450 across and 200 to 240 down. A filled box at 180 to 300 down
    // shares its height and makes the slide text; one that begins at 300 is below it and doesn't.
    // The badge ends at 160, above the text, yet counts as beside it. The last case repeats the
    // first place without a fill.
    for (const Case& one :
         {Case{"beside it", true, {500, 180, 300, 120}, true}, Case{"below it", true, {100, 300, 300, 120}, false},
          Case{"a badge", true, {660, 30, 250, 130}, true}, Case{"no box", false, {500, 180, 300, 120}, false}}) {
        Deck made = deck().slide().textBox("Three things to take home").at(100, 200, 350, 40);
        made.textBox("Next practice\rSaturday")
            .at(float(one.place.x()), float(one.place.y()), float(one.place.width()), float(one.place.height()));
        if (one.hasFill)
            made.fill(drawing::Color::fromRgb(0xFFA63D2A));
        EXPECT_EQ(BEAUTIFYDOCUMENT::slideTypeToLayOut(made.on(1), end), one.isBeside ? "text" : end) << one.name;
    }
}
