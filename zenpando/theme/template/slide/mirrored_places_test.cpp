/*
 * Checks which slides get their places turned round, and that the user's own things stay. Each
 * test records the former slide in a FormerContent, then sets places and alignments as a fresh
 * template would, and calls mirrorPlaces inside a step of the deck's tool. The art stands partly
 * on the layout and partly on the slide, since both have to turn. The expected places follow from
 * a shape's left edge and width: it lands at the page's width less the two.
 */
#include "zenpando/theme/template/slide/mirrored_places.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/template/slide/leftovers.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace theme_template;

TEST(MirroredPlaces, aCoverThatReadsFromTheRightHasItsTitleThere)
{
    for (const bool isFromRight : {true, false}) {
        // Both slides have the same layout, so the second shows whether a change for the first
        // reaches it.
        Deck made = deck().slide(LayoutTitle).slide(LayoutTitle);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText(QString::fromUtf8(isFromRight ? "נופי הארץ" : "Landscapes"));
        text::PropertySet look(text::PropertySet::Kind::Paragraph);
        look.set(text::RightToLeft, isFromRight);
        // Aligned to the right in both cases, so that the direction alone decides and not the
        // alignment.
        look.set(text::ParagraphAlignment, AlignRight);
        title.drawing().textBody()->apply(look, 0, title.drawing().textBody()->length());
        made.picture(plainImage(Qt::darkGreen)).at(20, 20, 100, 60);
        const FormerContent former(slide);
        title.setFrame({40, 200, 400, 80});
        // What the design would do: the former alignment is gone and has to come back from the
        // record.
        title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        slide.layout()->shapes().addShape("ellipse", 600, 100, 300, 300)->setName("sun");
        // Added after the record, the table counts as part of the new look and is mirrored with
        // it.
        const Shape* table = slide.shapes().addTable(2, 2, 600, 400, 200, 80);

        ASSERT_EQ(made.tool().change([&] {
            mirrorPlaces(slide, former);
            return S_OK;
        }),
                  S_OK);

        const float width = float(slide.size().width());
        // The title is 400 wide and began at 40, which makes 440 to take off; the ellipse has 600
        // + 300, the table 600 + 200.
        EXPECT_EQ(title.left(), isFromRight ? width - 440 : 40);
        EXPECT_EQ(title.textFrame().textRange().paragraphFormat().alignment(), isFromRight ? AlignRight : AlignLeft);
        EXPECT_EQ(slide.layout()->shapes().item("sun")->left(), isFromRight ? width - 900 : 600);
        EXPECT_EQ(table->left(), isFromRight ? width - 800 : 600);
        EXPECT_EQ(made.on(2).layout()->shapes().item("sun")->left(), 600) << "it may read from the left";
        EXPECT_EQ(made.lastShape().left(), 20) << "the user's picture stays";
    }
}

TEST(MirroredPlaces, allWordsOfACoverThatReadsFromTheRightBeginThere)
{
    Deck made = deck().slide(LayoutTitle);
    _Slide& slide = made.on(1);
    Shape &title = made.shape(1, 1), &names = made.shape(1, 2);
    const auto write = [](Shape& text, const QString& words, int alignment) {
        text.textFrame().textRange().setText(words);
        text::PropertySet look(text::PropertySet::Kind::Paragraph);
        look.set(text::RightToLeft, 1);
        look.set(text::ParagraphAlignment, alignment);
        text.drawing().textBody()->apply(look, 0, text.drawing().textBody()->length());
    };
    const QString land = QString::fromUtf8("נופי הארץ"), year = QString::fromUtf8("בשנה הזאת");
    // One paragraph with a line break in it; below, the same words come back as two paragraphs,
    // and must still be known as the title that read from the right.
    write(title, land + '\v' + year, AlignCenter);
    // Left is how a box that is filled from edge to edge may be set; the direction still puts its
    // words at the right.
    write(names, QString::fromUtf8("דניאל"), AlignLeft); // in a box that they filled
    const FormerContent former(slide);
    write(title, land + '\r' + year, AlignLeft);

    ASSERT_EQ(made.tool().change([&] {
        mirrorPlaces(slide, former);
        return S_OK;
    }),
              S_OK);

    for (const Shape* text : {&title, &names})
        EXPECT_EQ(text->textFrame().textRange().paragraphFormat().alignment(), AlignRight);
}

TEST(MirroredPlaces, aHeadingStaysBehindTheNumberThatStandsOnAPicture)
{
    // The picture begins at 40, so it ends at 340 or at 740. The title would go to 510, which is
    // free beside the first and covered by the second.
    for (const double width : {300.0, 700.0}) { // of the user's picture
        Deck made = deck().slide(LayoutTitle);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Results");
        title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        title.setFrame({720, 200, 200, 80});
        slide.tags().add(TagKey::templateIndex, "7");
        // Stands where the last mirroring put it: 960 - 600 - 300 = 60. The tag is the same as the
        // slide's, so it is known as art of that look.
        made.shape().at(60, 100, 300, 300).lastShape().setName("sun"); // of the same look
        made.lastShape().tags().add(TagKey::templateIndex, "7");
        made.picture(plainImage(Qt::darkGreen)).at(40, 100, width, 300).textBox("04").at(100, 200, 100, 60);
        const FormerContent former(slide);
        title.setFrame({50, 200, 400, 80});
        // Four points high and within the title's column, so it moves along with the title.
        // Mirrored by itself it would land at 850, far from the words.
        const Shape* rule = slide.shapes().addShape("rect", 50, 290, 60, 4);
        Shape* sun = slide.shapes().addShape("ellipse", 600, 100, 300, 300);
        sun->setName("sun");

        ASSERT_EQ(made.tool().change([&] {
            mirrorPlaces(slide, former);
            return S_OK;
        }),
                  S_OK);

        const bool hasRoom = width < 400;
        EXPECT_EQ(title.left(), hasRoom ? 510 : 50);
        EXPECT_EQ(rule->left(), title.left());
        // Without room the new art goes back to 600 together with the title.
        EXPECT_EQ(sun->left(), hasRoom ? 60 : 600);
        // The former one is removed in both cases, since that happens before the step that may
        // fail.
        EXPECT_EQ(slide.shapes().item("sun"), sun) << "there is one";
        EXPECT_EQ(title.textFrame().textRange().paragraphFormat().alignment(), AlignLeft);
    }
}
