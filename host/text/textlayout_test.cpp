/*
 * Checks layouts of text boxes in decks built for each test, by comparing positions and rectangles
 * with each other and with the pixels that painting leaves. Pictures are drawn at a tenth of the
 * layout's units, so the tests divide by 10 before they compare. The last two tests need no deck:
 * they check the choice of font families and the text of numbers in lists.
 */
#include "host/text/textlayout.h"

#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/text/fonts.h"
#include "host/text/numbering.h"

#include <QPainter>

#include <gtest/gtest.h>

using text::TextBody;
using text::TextLayout;

namespace
{

// The body belongs to the deck, which must outlive the reference. The last shape must have text.
TextBody& bodyOf(const Deck& deck)
{
    return *deck.lastShape().drawing().textBody();
}

// The picture covers 6000 by 4000 units, and what lies beyond is cut off. It starts transparent,
// so that any alpha means paint.
QImage painted(const TextLayout& layout, const drawing::IThemeAgent& agent)
{
    QImage image(600, 400, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.scale(0.1, 0.1);
    layout.paint(painter, agent);
    return image;
}

// The smallest rectangle around all painted pixels, faint edges of letters included; empty when
// nothing is painted.
QRect inked(const QImage& image)
{
    QRect area;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (qAlpha(image.pixel(x, y)) > 0)
                area |= QRect(x, y, 1, 1);
    return area;
}

// Four paragraphs, the second of them empty, with spaces to break at in the first and Chinese with
// quotes in the third.
constexpr const char* longText = "One text with enough words to fill a number of lines, some of them short.\r"
                                 "\r中文的句子也要换行，而且“引号”不应该留在行首。\rlast";

} // namespace

TEST(TextLayout, linesHoldEachCharacterOnce)
{
    const Deck deck = ::deck().slide().textBox(QString::fromUtf8(longText)).at(0, 0, 200, 300);
    const TextLayout& layout = bodyOf(deck).layout();
    int next = 0;
    double bottom = 0;
    for (int i = 0; i < layout.lineCount(); ++i) {
        // Each line must start where the one before ended, so no character is lost or held twice.
        // The sum must reach the body's length, with the mark at the end.
        EXPECT_EQ(layout.line(i).start, next);
        next += layout.line(i).length;
        const QRectF line = layout.lineRectangle(i);
        EXPECT_GE(line.top(), bottom - 0.01);
        EXPECT_LE(line.right(), layout.frameRectangle().right() + 0.01);
        bottom = line.bottom();
    }
    EXPECT_EQ(next, bodyOf(deck).length());
    // Four paragraphs alone give four lines, so more than six shows that text was really wrapped.
    EXPECT_GT(layout.lineCount(), 6);
}

TEST(TextLayout, letsCommasAndStopsHangBeyondTheLine)
{
    // The last number is how many characters the first line holds, with blanks, breaks and the end
    // mark. A comma that hangs makes five of four; one that may not hang cannot start a line
    // either and takes the fourth character down with it, which leaves three. A closing bracket
    // does not hang, and behind a stop it pulls both down.
    const struct {
        const char* text;
        bool hangs;
        int firstLine;
    } cases[] = {
        {"一二三四，五六", true, 5},  {"一二三四。", true, 6},       {"一二三四， 五", true, 6},
        {"一二三四，五六", false, 3}, {"一二三四）五六", true, 3},   {"一二三四五，六", true, 4},
        {"一二三四。）六", true, 3},  {"一二三四\v五，六", true, 5},
    };
    for (const auto& [words, hangs, firstLine] : cases) {
        SCOPED_TRACE(words);
        const Deck deck = ::deck().slide().textBox(QString::fromUtf8(words)).at(0, 0, 90, 300); // four and a bit
        TextBody& body = bodyOf(deck);
        text::PropertySet rules(text::PropertySet::Kind::Paragraph);
        rules.put(text::HangingPunctuation, int(hangs));
        rules.put(text::ParagraphAlignment, 3);
        ASSERT_EQ(body.apply(rules, 0, body.length()), S_OK);

        const TextLayout& layout = body.layout();
        EXPECT_EQ(layout.line(0).length, firstLine);
        // The words keep to the margin, and the mark is no overflow.
        EXPECT_NEAR(layout.rectangle(0, 1).left(), layout.lineRectangle(0).left(), 1);
        // The box is 1800 twips wide, and less 144 the right edge is at 1656. A mark that counted
        // would push it further out.
        EXPECT_NEAR(layout.lineRectangle(0).right(), 90 * 20 - 144, 1);
        // Four characters of 360 count at most: 1440 for a first line of five, 1080 for one of
        // three.
        EXPECT_NEAR(layout.lineRectangle(0).width(), std::min(firstLine, 4) * 360, 1);
    }
}

TEST(TextLayout, findsTheCaretWhereItStands)
{
    for (const int orientation : {1, 2, 3, 4}) {
        const Deck deck = ::deck().slide().textBox(QString::fromUtf8(longText)).at(0, 0, 250, 250);
        ASSERT_EQ(deck.lastShape().textFrame().setOrientation(orientation), S_OK);
        const TextLayout& layout = bodyOf(deck).layout();
        EXPECT_EQ(layout.isVertical(), orientation != 1);
        // The middle of each caret must lead back to its own position, also on the empty paragraph
        // and at line breaks.
        for (int position = 0; position < bodyOf(deck).length(); ++position)
            ASSERT_EQ(layout.positionAt(layout.caretRectangle(position).center()), position) << orientation;

        const QRectF start = layout.caretRectangle(3);
        // The coordinate that runs along a line: x in level text, y in turned text. Going down and
        // up again with the same value must come back to the start.
        const qreal along = orientation == 1 ? start.left() : start.top();
        const int below = layout.positionOnNextLine(3, 1, along);
        EXPECT_EQ(layout.lineAt(below), 1);
        EXPECT_EQ(layout.positionOnNextLine(below, -1, along), 3);
    }
}

TEST(TextLayout, paintsInsideItsRectangle)
{
    for (const int orientation : {1, 2, 3}) {
        Deck deck = ::deck().slide().textBox("Text in a frame").at(0, 0, 150, 150);
        ASSERT_EQ(deck.lastShape().textFrame().setOrientation(orientation), S_OK);
        const TextLayout& layout = bodyOf(deck).layout();
        const QRectF text = layout.textRectangle();
        const QRect ink = inked(painted(layout, deck.on(1).themeAgent()));
        // One pixel more on each side leaves room for the soft edges of letters.
        const QRect expected = QRectF(text.topLeft() / 10, text.size() / 10).toAlignedRect().adjusted(-1, -1, 1, 1);
        EXPECT_TRUE(expected.contains(ink)) << orientation;
        // Keeps an empty or much too small picture from passing: the ink must fill nine tenths of
        // the longer side.
        EXPECT_GT(std::max(ink.width(), ink.height()), std::max(expected.width(), expected.height()) * 0.9);
    }
}

// A second painting may use letters kept by the first and must not differ for it. The reopened
// deck has bodies of its own, so its picture has to come out the same from a new start.
TEST(TextLayout, paintsTheSamePixelsEachTime)
{
    const Deck deck = ::deck().slide().textBox(QString::fromUtf8(longText));
    const Deck copy = deck.reopened();
    const QImage first = painted(bodyOf(deck).layout(), deck.on(1).themeAgent());
    EXPECT_EQ(painted(bodyOf(deck).layout(), deck.on(1).themeAgent()), first);
    const TextBody& again = *copy.shape(1, 1).drawing().textBody();
    EXPECT_EQ(painted(again.layout(), copy.on(1).themeAgent()), first);
}

TEST(TextLayout, alignsByTheSidesOfTheFrame)
{
    struct Case {
        int alignment;
        bool rightToLeft;
        double place; // of the free room that stands before the text
    };
    // With 1000 of free room a place of 0.5 puts the text 500 from the frame's left. Left and
    // right mean the sides of the frame in both directions; only justified text starts at the side
    // its direction gives, since a single line is not stretched.
    for (const Case& one : {Case{AlignLeft, false, 0},
                            {AlignCenter, false, 0.5},
                            {AlignRight, false, 1},
                            {AlignJustify, false, 0},
                            {AlignJustify + 1, false, 0.5}, // distributed
                            {AlignLeft, true, 0},
                            {AlignCenter, true, 0.5},
                            {AlignRight, true, 1},
                            {AlignJustify, true, 1}}) {
        Deck deck = ::deck().slide().textBox(one.rightToLeft ? QString::fromUtf8("שלום") : "word").at(0, 0, 300, 50);
        text::PropertySet set(text::PropertySet::Kind::Paragraph);
        set.set(text::ParagraphAlignment, one.alignment);
        set.set(text::RightToLeft, one.rightToLeft);
        ASSERT_EQ(bodyOf(deck).apply(set, 0, -1), S_OK);
        const TextLayout& layout = bodyOf(deck).layout();
        const QRectF frame = layout.frameRectangle();
        const QRectF text = layout.textRectangle();
        EXPECT_NEAR(text.left(), frame.left() + one.place * (frame.width() - text.width()), 1)
            << one.alignment << one.rightToLeft;
        const QRect ink = inked(painted(layout, deck.on(1).themeAgent()));
        // Letters do not fill their advance evenly, hence the 4 pixels, or 40 units.
        EXPECT_NEAR(ink.center().x(), text.center().x() / 10, 4) << one.alignment << one.rightToLeft;
    }
}

TEST(TextLayout, wordsOfBothDirectionsStayInTheirFrame)
{
    for (const bool rightToLeft : {true, false}) {
        Deck deck = ::deck().slide().textBox(QString::fromUtf8("שלום עולם טקסט בעברית 123 abc")).at(0, 0, 150, 80);
        text::PropertySet set(text::PropertySet::Kind::Paragraph);
        set.set(text::ParagraphAlignment, AlignRight);
        set.set(text::RightToLeft, rightToLeft);
        ASSERT_EQ(bodyOf(deck).apply(set, 0, -1), S_OK);
        const TextLayout& layout = bodyOf(deck).layout();
        // With a single line the test would say nothing about the places where mixed text breaks.
        ASSERT_GT(layout.lineCount(), 1);
        const QRect ink = inked(painted(layout, deck.on(1).themeAgent()));
        // The text is aligned right, so its ink must reach the right side whichever direction the
        // paragraph has.
        EXPECT_NEAR(ink.right(), layout.frameRectangle().right() / 10, 4) << rightToLeft;
    }
}

TEST(TextLayout, wordsThatRunToTheLeftAreAsWideAsTheirLettersBeforeAStop)
{
    const Deck deck = ::deck().slide().textBox(QString::fromUtf8("שלום עולם.")).at(0, 0, 300, 80);
    const TextLayout& layout = bodyOf(deck).layout();
    // The measured width covers the whole body, and the mark at the end adds nothing to it.
    EXPECT_NEAR(layout.rectangle(0, bodyOf(deck).length()).width() / 10,
                inked(painted(layout, deck.on(1).themeAgent())).width(), 8);
}

TEST(TextLayout, lettersThatNoFaceHasSlantedStandUpright)
{
    const Deck deck = ::deck().slide().textBox(QString::fromUtf8("مخطط")).at(0, 0, 200, 40);
    // Asks for the layout on each call, so that the second picture shows the text after the
    // change.
    const auto picture = [&] { return painted(bodyOf(deck).layout(), deck.on(1).themeAgent()); };
    const QImage upright = picture();
    deck.lastShape().textFrame().textRange().font().setItalic(true);
    EXPECT_EQ(picture(), upright);
}

// Counts groups of painted rows with a blank row between them. Letters that touched would merge
// into one group and lower the number.
TEST(TextLayout, stackedLettersStandClearOfEachOther)
{
    Deck deck = ::deck().slide().textBox("Will").at(0, 0, 100, 300);
    const pugi::xml_node frame = bodyOf(deck).node().child("a:bodyPr");
    deck.presentation().journal().setAttribute(frame, "vert", "wordArtVert");
    deck.presentation().journal().setAttribute(frame, "wrap", "none");
    const QImage image = painted(bodyOf(deck).layout(), deck.on(1).themeAgent());
    int letters = 0;
    bool wasInked = false;
    const QRect ink = inked(image);
    for (int y = ink.top(); y <= ink.bottom(); ++y) {
        const bool isInked = !inked(image.copy(0, y, image.width(), 1)).isEmpty();
        // Adds one only where a painted row follows a blank one.
        letters += isInked && !wasInked;
        wasInked = isInked;
    }
    EXPECT_EQ(letters, 5); // the dot of the i stands alone
}

TEST(TextLayout, breaksNoLineBetweenAWordAndItsSigns)
{
    // Trying each width from 60 to 159 moves the break through the words, so that some widths
    // would split the signs off if that were allowed. The first line is left out, as it starts
    // with the text.
    for (const QString& words : {QString("fit fit in C++ again"), QString::fromUtf8("fit fit in C++、again")})
        for (int width = 60; width < 160; ++width) {
            const Deck deck = ::deck().slide().textBox(words).at(0, 0, width, 300);
            const TextLayout& layout = bodyOf(deck).layout();
            for (int i = 1; i < layout.lineCount(); ++i)
                EXPECT_NE(words[layout.line(i).start], '+') << width;
        }
}

TEST(TextLayout, aSoftHyphenWithinALineTakesNoRoomInAnyFace)
{
    const auto widthOf = [](const char* face, const QString& word) {
        const Deck deck = ::deck().slide().textBox(word).at(0, 0, 400, 60);
        text::PropertySet set(text::PropertySet::Kind::Run);
        set.setText(text::RunLatinFace, face);
        // Not an ASSERT, because that returns without a value and this lambda has to give one.
        EXPECT_EQ(bodyOf(deck).apply(set, 0, -1), S_OK);
        // Measures the ink, not the layout's rectangle, so a hyphen that was painted would show as
        // well.
        return inked(painted(bodyOf(deck).layout(), deck.on(1).themeAgent())).width();
    };
    for (const char* face : {"Calibri", "Cambria", "Arial"})
        EXPECT_NEAR(widthOf(face, QString::fromUtf8("vol\u00ADume")), widthOf(face, "volume"), 1) << face;
}

TEST(TextLayout, breaksBesideQuotesBetweenIdeographs)
{
    // Ten ideographs of 18 points fill a line of 184.
    Deck deck = ::deck().slide().textBox(QString::fromUtf8("一二三四五六“八”十一二")).at(0, 0, 199, 100);
    text::PropertySet set(text::PropertySet::Kind::Run);
    set.setText(text::RunLanguage, "zh-CN");
    ASSERT_EQ(bodyOf(deck).apply(set, 0, -1), S_OK);
    // Ten full widths make 180 of the 184 points, so the quotes must be as wide as ideographs. At
    // half that width eleven characters would fit.
    EXPECT_EQ(bodyOf(deck).layout().line(0).length, 10);
}

TEST(Fonts, missingFacesKeepTheirWidths)
{
    // The Chinese faces are asked for under both scripts, as one name can lead to two families.
    // Names that nobody has are told apart by their words, and a family that is itself a
    // substitute comes back unchanged.
    const std::tuple<const char*, text::Script, const char*> cases[] = {
        {"Calibri", text::Script::Latin, "Carlito"},
        {"Cambria", text::Script::Latin, "Caladea"},
        {"Arial", text::Script::Latin, "Liberation Sans"},
        {"Times New Roman", text::Script::Latin, "Liberation Serif"},
        {"Courier New", text::Script::Latin, "Liberation Mono"},
        {"微软雅黑", text::Script::EastAsian, "Noto Sans CJK SC"},
        {"微软雅黑", text::Script::Latin, "Liberation Sans"},
        {"宋体", text::Script::EastAsian, "Noto Serif CJK SC"},
        {"宋体", text::Script::Latin, "Noto Sans Mono CJK SC"},
        {"Lucida Sans Unicode", text::Script::Latin, "DejaVu Sans"},
        {"Segoe UI Semibold", text::Script::Latin, "Liberation Sans"},
        {"Gill Sans MT", text::Script::Latin, "Carlito"},
        {"Century Gothic", text::Script::Latin, "URW Gothic"},
        {"Palatino Linotype", text::Script::Latin, "P052"},
        {"Nobody's Unicode", text::Script::Latin, "Liberation Sans"},
        {"Nobody's Code", text::Script::Latin, "DejaVu Sans Mono"},
        {"Carlito", text::Script::Latin, "Carlito"},
    };
    for (const auto& [asked, script, family] : cases)
        EXPECT_EQ(text::familyFor(QString::fromUtf8(asked), script).toStdString(), family) << asked;
}

TEST(Numbering, writesAllStyles)
{
    // The numbers sit where a style changes its way of writing: 27 is past the end of the alphabet
    // and doubles the letter, and 15 in Hebrew is written as nine and six.
    const std::tuple<const char*, int, const char*> cases[] = {
        {"arabicPeriod", 12, "12."},      {"arabicParenBoth", 3, "(3)"},    {"alphaLcPeriod", 27, "aa."},
        {"alphaUcParenR", 3, "C)"},       {"romanUcPeriod", 14, "XIV."},    {"romanLcParenR", 9, "ix)"},
        {"ea1ChsPeriod", 12, "十二."},    {"ea1ChsPlain", 101, "一百零一"}, {"circleNumDbPlain", 11, "⑪"},
        {"arabicDbPeriod", 10, "１０．"}, {"hebrew2Minus", 15, "טו-"},      {"thaiNumPeriod", 12, "๑๒."},
    };
    for (const auto& [style, number, text] : cases)
        EXPECT_EQ(text::numberText(text::numberingStyleOfName(style), number).toStdString(), text) << style;
    // The way back, from a style's number to its name.
    EXPECT_STREQ(text::numberingStyleName(3), "arabicPeriod");
}
