/*
 * Checks text bodies in small decks: editing by position, run and paragraph properties,
 * inheritance, undo, table cells and the fitting of shape and text. A test builds a deck, takes a
 * body through bodyOf, edits it and compares text, run lengths, properties or geometry. Where a
 * state is easier to set in the file than through the interface, the test writes the XML through
 * the deck's journal, and the body must pick that up. Positions count UTF-16 units, with one
 * closing mark for each paragraph, the last one included.
 */
#include "host/text/textbody.h"

#include "host/document/placeholder.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"

#include <gtest/gtest.h>

#include <random>
#include <sstream>

using text::PropertySet;
using text::TextBody;

namespace
{

// "/" stands for the end of a paragraph, "|" for a line break.
QString marks(QString text)
{
    // The parameter is a copy, so replacing in place leaves the caller's string alone. Both signs
    // are used up by this, so a sample can't hold a literal slash or bar.
    return text.replace('/', QChar(0x0D)).replace('|', QChar(0x0B));
}

std::string shown(QString text)
{
    // The reverse of marks(), so that expectations and failure messages stay readable.
    return text.replace(QChar(0x0D), '/').replace(QChar(0x0B), '|').toStdString();
}

TextBody& bodyOf(const Shape& shape)
{
    // The result is dereferenced unchecked, so the shape must have a text body.
    return *shape.drawing().textBody();
}

TextBody& bodyOf(const Deck& deck)
{
    // Follows the shape added last. Tests with several shapes pick theirs by slide and index
    // instead.
    return bodyOf(deck.lastShape());
}

PropertySet runSet(quint32 id, int value)
{
    // The set holds a single value, so applying it in the default mode leaves the other properties
    // of the text as they are.
    PropertySet set(PropertySet::Kind::Run);
    set.set(id, value);
    return set;
}

PropertySet paragraphSet(quint32 id, int value)
{
    PropertySet set(PropertySet::Kind::Paragraph);
    set.set(id, value);
    return set;
}

std::vector<int> runLengths(const TextBody& body)
{
    // Lengths include the closing mark of a paragraph: "abcdef/gh" gives 7 and 3.
    std::vector<int> lengths;
    for (int i = 0; i < body.runCount(); ++i)
        lengths.push_back(body.run(i).length);
    return lengths;
}

package::Journal::Position edits(const Deck& deck)
{
    // Equal positions before and after a call show that the call recorded no edit.
    return deck.presentation().journal().position();
}

// The text's element as it stands in the file.
std::string xmlOf(const TextBody& body)
{
    std::ostringstream xml;
    // Raw format adds no indentation or line breaks, so the strings can be compared exactly.
    body.node().print(xml, "", pugi::format_raw);
    return xml.str();
}

} // namespace

TEST(TextBody, countsItsMarks)
{
    struct Case {
        const char* text;
        int length;
        int paragraphs;
    };
    // "a|b" has length 4: two letters, the break and the closing mark. "a/" has 3, because the
    // mark after the letter opens a second, empty paragraph that has a mark of its own.
    for (const Case& one : {Case{"", 1, 1}, {"a", 2, 1}, {"a|b", 4, 1}, {"a/b", 4, 2}, {"a/", 3, 2}, {"//", 3, 3}}) {
        Deck deck = ::deck().slide().textBox(marks(one.text));
        const TextBody& body = bodyOf(deck);
        EXPECT_EQ(body.length(), one.length) << one.text;
        EXPECT_EQ(body.paragraphCount(), one.paragraphs) << one.text;
        EXPECT_EQ(shown(body.text()), std::string(one.text) + "/");
        // A lone closing mark is no text, but further empty paragraphs are: "//" has length 3 and
        // counts as text.
        EXPECT_EQ(body.hasText(), one.length > 1) << one.text;
    }
}

TEST(TextBody, insertsAndRemoves)
{
    struct Case {
        const char* before;
        int position;
        int removed;
        const char* inserted;
        const char* after;
    };
    // Each case removes first and then inserts at the same position. Removing 7 from position 2 of
    // "abc/def/ghi" takes "c/def/g" and joins the rest to "abhi". A length of -1 reaches to the
    // end, and even then one empty paragraph remains.
    const Case cases[] = {
        {"", 0, 0, "a", "a/"},
        {"abc", 1, 0, "x", "axbc/"},
        {"abc", 3, 0, "/", "abc//"},
        {"abc", 0, 0, "/", "/abc/"},
        {"abc", 1, 0, "x/y|z/", "ax/y|z/bc/"},
        {"ab|c/d", 2, 0, "x", "abx|c/d/"},
        {"ab|c/d", 3, 0, "x", "ab|xc/d/"},
        {"abc/def/ghi", 2, 1, "", "ab/def/ghi/"},
        {"abc/def/ghi", 2, 7, "", "abhi/"},
        {"abc/def/ghi", 3, 1, "", "abcdef/ghi/"},
        {"abc/def/ghi", 3, 5, "", "abcghi/"},
        {"abc", 0, 4, "", "/"},
        {"abc", 0, -1, "", "/"},
        // The last mark goes only together with its paragraph, and the one before takes its place.
        {"a/b/", 4, 1, "", "a/b/"},
        {"a/b", 2, 2, "", "a/"},
        {"ab", 1, 2, "", "a/"},
        {"a/b", 2, 1, "", "a//"},
    };
    for (const Case& one : cases) {
        Deck deck = ::deck().slide().textBox(marks(one.before));
        TextBody& body = bodyOf(deck);
        // The inserting cases pass a length of 0 here, which has to succeed without changing the
        // text.
        EXPECT_EQ(body.remove(one.position, one.removed), S_OK);
        if (*one.inserted) {
            EXPECT_EQ(body.insert(one.position, marks(one.inserted)), S_OK);
        }
        EXPECT_EQ(shown(body.text()), one.after) << one.before << " " << one.position;
        // The saved deck is read again, so a text that is right in memory but wrong in the XML
        // fails here.
        EXPECT_EQ(shown(bodyOf(deck.reopened().shape(1, 1)).text()), one.after) << "after saving";
    }
}

TEST(TextBody, refusesPlacesOutsideTheText)
{
    Deck deck = ::deck().slide().textBox("abc");
    TextBody& body = bodyOf(deck);
    // With its closing mark "abc" has length 4. Position 3, before that mark, is the last place
    // for an insertion, and a range may end at 4 at most: removing 3 from position 2 would reach
    // 5.
    const auto before = edits(deck);
    EXPECT_EQ(body.insert(4, "x"), E_INVALIDARG);
    EXPECT_EQ(body.insert(-1, "x"), E_INVALIDARG);
    EXPECT_EQ(body.remove(2, 3), E_INVALIDARG);
    EXPECT_EQ(body.apply(runSet(text::RunBold, 1), 1, 9), E_INVALIDARG);
    // A refused call must leave no trace in the journal, not even an edit without effect.
    EXPECT_EQ(edits(deck), before);
}

TEST(TextBody, runsSplitAndJoin)
{
    Deck deck = ::deck().slide().textBox(marks("abcdef/gh"));
    TextBody& body = bodyOf(deck);
    EXPECT_EQ(runLengths(body), (std::vector<int>{7, 3}));

    ASSERT_EQ(body.apply(runSet(text::RunBold, 1), 2, 2), S_OK);
    // Bold on "cd" splits the first paragraph into "ab", "cd" and "ef" with its mark, hence 2, 2,
    // 3. The second paragraph keeps its 3.
    EXPECT_EQ(runLengths(body), (std::vector<int>{2, 2, 3, 3}));
    EXPECT_EQ(body.runProperties(2).get(text::RunBold), 1);
    // Here -1 stands for a value that is not set, unlike 0, which switches bold off.
    EXPECT_EQ(body.runProperties(4).get(text::RunBold), -1);

    ASSERT_EQ(body.apply(runSet(text::RunBold, 1), 0, -1), S_OK);
    // With equal looks the neighbours join again, but not across a paragraph mark: both paragraphs
    // are bold and still make two runs.
    EXPECT_EQ(runLengths(body), (std::vector<int>{7, 3}));

    // Typed text takes the look of the character before it.
    ASSERT_EQ(body.apply(runSet(text::RunItalic, 1), 0, 2), S_OK);
    ASSERT_EQ(body.insert(2, "x"), S_OK);
    EXPECT_EQ(body.runProperties(2).get(text::RunItalic), 1);
    // The typed letter joins the two italic ones before it, so the first run grows from 2 to 3.
    EXPECT_EQ(body.run(0).length, 3);
}

TEST(TextBody, keepsWhatItDoesNotKnow)
{
    Deck deck = ::deck().slide().textBox("abcdef");
    TextBody& body = bodyOf(deck);
    package::Journal& journal = deck.presentation().journal();
    const pugi::xml_node run = body.node().child("a:p").child("a:r");
    const pugi::xml_node look = journal.ensure(run, "a:rPr");
    // Attributes and an extension that the property sets have no name for, put on the single run
    // before it gets split.
    journal.setAttribute(look, "smtClean", "0");
    journal.setAttribute(look, "future", "yes");
    journal.insertXml(look, R"(<a:extLst><a:ext uri="{1}"><a:unknown/></a:ext></a:extLst>)");

    // The size splits the run into "ab", "cd" and "ef". The insertion then lands between "c" and
    // "d" and divides the paragraph too, so the look has to be copied at both kinds of split.
    ASSERT_EQ(body.apply(runSet(text::RunSize, 480), 2, 2), S_OK);
    ASSERT_EQ(body.insert(3, marks("x/y")), S_OK);
    // Each run that came out of the splits must carry its own copy of the foreign attribute and of
    // the extension.
    for (const pugi::xml_node paragraph : body.node().children("a:p"))
        for (const pugi::xml_node one : paragraph.children("a:r")) {
            EXPECT_STREQ(one.child("a:rPr").attribute("future").value(), "yes");
            EXPECT_TRUE(one.child("a:rPr").child("a:extLst").child("a:ext").child("a:unknown"));
        }
}

TEST(TextBody, appliesOwnValuesAndLeavesClearedOnesAlone)
{
    Deck deck = ::deck().slide().textBox(marks("small/large"));
    TextBody& body = bodyOf(deck);
    // Six characters are "small" and its mark, so the second paragraph starts at 6. Sizes count
    // twentieths of a point: 200 is 10 points and 800 is 40.
    ASSERT_EQ(body.apply(runSet(text::RunSize, 200), 0, 6), S_OK);
    ASSERT_EQ(body.apply(runSet(text::RunSize, 800), 6, 5), S_OK);
    ASSERT_EQ(body.apply(runSet(text::RunItalic, 1), 6, 5), S_OK);

    PropertySet set = body.runProperties(0);
    set.set(text::RunBold, 1);
    // The set was read from the small text and holds its size. Clearing the size keeps 200 from
    // being spread over the large text by the next call.
    KTextPropBase::ClearProps(set, {text::RunSize});
    ASSERT_EQ(body.apply(set, 0, -1), S_OK);
    EXPECT_EQ(body.runProperties(0).size(), 200);
    EXPECT_EQ(body.runProperties(6).size(), 800);
    // The set brings no italic of its own, and the default mode leaves alone what a set lacks.
    EXPECT_EQ(body.runProperties(6).get(text::RunItalic), 1);

    // Mode 2 takes away what the set lacks, but not what was cleared from it.
    ASSERT_EQ(body.apply(set, 0, -1, 2), S_OK);
    EXPECT_EQ(body.runProperties(6).size(), 800);
    EXPECT_EQ(body.runProperties(6).get(text::RunItalic), -1);
    EXPECT_EQ(body.runProperties(6).get(text::RunBold), 1);
}

TEST(TextBody, writesEachValueBackAsItReadIt)
{
    Deck deck = ::deck().slide().textBox(marks("ab/cd"));
    TextBody& body = bodyOf(deck);
    const std::pair<quint32, int> runValues[] = {
        {text::RunSize, 250},   {text::RunBold, 1},       {text::RunItalic, 0},       {text::RunUnderline, 14},
        {text::RunStrike, 2},   {text::RunSpacing, -20},  {text::RunKerning, 240},    {text::RunBaseline, -25000},
        {text::RunCapitals, 2}, {text::RunNoProofing, 1}, {text::RunUprightDigits, 1}};
    // The values pile up on the same two characters, so each one is written next to those before
    // it and not into an empty element.
    for (const auto& [id, value] : runValues) {
        ASSERT_EQ(body.apply(runSet(id, value), 0, 2), S_OK);
        EXPECT_EQ(body.runProperties(0).get(id), value) << std::hex << id;
    }
    // The order matters for bullets: the character is tested while the kind is 1, the numbering
    // style and start number while it is 2.
    const std::pair<quint32, int> paragraphValues[] = {
        {text::OutlineLevel, 3},         {text::ParagraphAlignment, 4},
        {text::LeftIndent, 500},         {text::TextDistance, 270},
        {text::LineSpacing, 1201},       {text::SpaceBefore, 962},
        {text::SpaceAfter, 200 * 4},     {text::RightToLeft, 1},
        {text::BulletKindProperty, 1},   {text::BulletCharacterProperty, 0x25A0},
        {text::BulletSize, 80},          {text::BulletKindProperty, 2},
        {text::BulletNumberingStyle, 7}, {text::BulletStartNumber, 4}};
    for (const auto& [id, value] : paragraphValues) {
        // One character is enough to reach the paragraph, since paragraph properties hold for the
        // whole of it.
        ASSERT_EQ(body.apply(paragraphSet(id, value), 0, 1), S_OK);
        EXPECT_EQ(body.paragraphProperties(0).get(id), value) << std::hex << id;
    }
    // The text distance of 270 comes back as a hanging first line: with the left indent of 500 the
    // bullet stands at 230 and the words at 500.
    EXPECT_EQ(body.paragraphProperties(0).get(text::FirstLineIndent), -270);
    // Position 3 is the "c" of the second paragraph, which none of these calls may touch.
    EXPECT_EQ(body.paragraphProperties(3).get(text::OutlineLevel), 0);

    // The same sets again make no edit.
    const auto before = edits(deck);
    // Mode 2 would remove whatever the set lacks, so a set that was read incompletely would show
    // up here as an edit.
    EXPECT_EQ(body.apply(body.runProperties(0), 0, 2, 2), S_OK);
    EXPECT_EQ(body.apply(body.paragraphProperties(0), 0, 1, 2), S_OK);
    EXPECT_EQ(edits(deck), before);
}

TEST(TextBody, numberingListsAreNamedByIndex)
{
    Deck deck = ::deck().slide().textBox(marks("one/two"));
    TextBody& body = bodyOf(deck);
    EXPECT_EQ(body.numberingListCount(), 0);
    const int list = body.addNumberingList(-1, 7, 3);
    PropertySet set = body.paragraphProperties(0);
    // The list is named by the index that addNumberingList returned. Style 7 and start number 3
    // have to reach the paragraphs through it.
    set.setNumberingList(list);
    ASSERT_EQ(body.apply(set, 0, -1), S_OK);

    // Position 4 is the start of "two". Both paragraphs name the same list, so the count below is
    // 1 and not 2.
    const PropertySet now = body.paragraphProperties(4);
    EXPECT_EQ(now.bulletKind(), 2);
    EXPECT_EQ(now.get(text::BulletNumberingStyle), 7);
    EXPECT_EQ(now.get(text::BulletStartNumber), 3);
    EXPECT_EQ(now.get(text::BulletListIndex), list);
    EXPECT_EQ(body.numberingListCount(), 1);
}

TEST(TextBody, copiesWholeTextsBetweenPresentations)
{
    Deck source = ::deck().slide().textBox(marks("bold/numbered"));
    ASSERT_EQ(bodyOf(source).apply(runSet(text::RunBold, 1), 0, 4), S_OK);
    // Position 5 is the first letter of "numbered". The bold range before it stops short of the
    // mark at 4.
    ASSERT_EQ(bodyOf(source).apply(paragraphSet(text::BulletNumberingStyle, 2), 5, 1), S_OK);

    Deck target = ::deck().slide().textBox("old");
    ASSERT_EQ(bodyOf(target).copyFrom(bodyOf(source)), S_OK);
    EXPECT_EQ(shown(bodyOf(target).text()), "bold/numbered/");
    EXPECT_EQ(bodyOf(target).runProperties(0).get(text::RunBold), 1);
    // The target had no list, so the count shows that the numbering came along with the
    // paragraphs.
    EXPECT_EQ(bodyOf(target).numberingListCount(), 1);
    EXPECT_EQ(shown(bodyOf(target.reopened().shape(1, 1)).text()), "bold/numbered/");
}

TEST(TextBody, linksLeadToTheSameAddressInAnotherPresentation)
{
    Deck source = ::deck().slide().textBox("here");
    package::Journal& journal = source.presentation().journal();
    const QString type = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/hyperlink";
    // A relationship id holds only within its own part. The link stores just this id, so copying
    // the attribute alone would not carry the address to another presentation.
    const QString id = journal.addExternalRelationship(*source.lastShape().part(), type, "https://example.org/a");
    const pugi::xml_node look = journal.ensure(bodyOf(source).node().child("a:p").child("a:r"), "a:rPr");
    journal.setAttribute(journal.ensure(look, "a:hlinkClick"), "r:id", id.toStdString());

    // Two shapes on two slides, one for each way that a link can travel: as part of a property set
    // and with a whole text.
    Deck target = ::deck().slide().textBox("there").slide().textBox("copied");
    Shape& first = target.shape(1, 1);
    ASSERT_EQ(bodyOf(first).apply(bodyOf(source).runProperties(0), 0, -1), S_OK);
    ASSERT_EQ(bodyOf(target).copyFrom(bodyOf(source)), S_OK);
    for (const Shape* shape : {&first, &target.lastShape()}) {
        const pugi::xml_node link =
            bodyOf(*shape).node().child("a:p").child("a:r").child("a:rPr").child("a:hlinkClick");
        // The id is looked up in the part of the receiving shape, which proves that the
        // relationship was made there. The id itself may differ from the source's.
        const package::Relationship* leads = shape->part()->relationship(link.attribute("r:id").value());
        ASSERT_TRUE(leads);
        EXPECT_EQ(leads->target, "https://example.org/a");
    }
}

TEST(TextBody, unwrappedTextMakesItsShapeWider)
{
    Deck deck = ::deck().slide().textBox("word").at(100, 100, 80, 30);
    TextFrame frame(&bodyOf(deck));
    ASSERT_EQ(frame.setWordWrap(false), S_OK);
    ASSERT_EQ(frame.setAutoSize(FitGrowShape), S_OK);
    // Taken after the fit is switched on, so that the comparison shows what the longer text does
    // and not the first fitting.
    const QRectF before = deck.lastShape().frame();
    ASSERT_EQ(frame.textRange().setText("many more words on one line"), S_OK);
    const QRectF after = deck.lastShape().frame();
    EXPECT_EQ(frame.textRange().lineCount(), 1);
    EXPECT_GT(after.width(), before.width() * 2);
    EXPECT_NEAR(after.left(), before.left(), 0.1);
    // Without wrapping the text stays on one line, so the room it needs is found in the width and
    // the height must not change.
    EXPECT_NEAR(after.height(), before.height(), 0.1);
}

TEST(TextBody, undoBringsEveryEditBack)
{
    Deck deck = ::deck().slide().textBox(marks("abc/def/ghi"));
    TextBody& body = bodyOf(deck);
    const std::string before = xmlOf(body);
    TransactionTool& tool = deck.tool();
    // The transaction gathers the four edits into one step, so a single undo has to take back all
    // of them.
    tool.begin();
    EXPECT_EQ(body.remove(2, 6), S_OK);
    EXPECT_EQ(body.insert(1, marks("x/y|z")), S_OK);
    EXPECT_EQ(body.apply(runSet(text::RunBold, 1), 1, 3), S_OK);
    EXPECT_EQ(body.apply(paragraphSet(text::BulletKindProperty, 1), 0, -1), S_OK);
    const std::string after = xmlOf(body);
    const QString text = body.text();
    tool.commit("edits");
    tool.undo();
    // The XML is compared and not just the text, so leftovers such as empty elements or split runs
    // are noticed as well.
    EXPECT_EQ(xmlOf(body), before);
    EXPECT_EQ(shown(body.text()), "abc/def/ghi/");
    tool.redo();
    EXPECT_EQ(xmlOf(body), after);
    EXPECT_EQ(body.text(), text);
}

TEST(TextBody, editsInAnyOrderAgreeWithAPlainString)
{
    const QString pieces[] = {"x", "yz", marks("/"), marks("|"), marks("a/b|c/"), QString::fromUtf8("中文")};
    for (unsigned seed = 1; seed <= 30; ++seed) {
        // Fixed seeds make a failure repeatable. The remainder is used because the standard fixes
        // the numbers of mt19937 but not those of its distributions.
        std::mt19937 random(seed);
        const auto below = [&random](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
        Deck deck = ::deck().slide().textBox(marks("one/two|three//four"));
        TextBody& body = bodyOf(deck);
        const std::string before = xmlOf(body);
        QString expected = body.text();
        deck.tool().begin();
        for (int i = 0; i < 40; ++i) {
            const int start = below(expected.size());
            // The length stops one short of the end, so the closing mark is not touched; a plain
            // string would lose it where the body keeps it. With 10 characters and start 7 the
            // length is at most 2. The bound passed on is at least 1, so there is no division by
            // zero.
            const int length = below(std::min<int>(6, expected.size() - start));
            // The 6 is the number of pieces above and has to change with it.
            const QString& piece = pieces[below(6)];
            switch (below(4)) {
            case 0:
                ASSERT_EQ(body.insert(start, piece), S_OK);
                expected.insert(start, piece);
                break;
            case 1:
                ASSERT_EQ(body.remove(start, length), S_OK);
                expected.remove(start, length);
                break;
            case 2:
                ASSERT_EQ(body.replace(start, length, piece), S_OK);
                expected.replace(start, length, piece);
                break;
            // Formatting must leave the text as it is, so the expected string is not changed. The
            // length may be 0 here, which has to succeed too.
            default:
                ASSERT_EQ(body.apply(runSet(text::RunBold, below(2)), start, length), S_OK);
                ASSERT_EQ(body.apply(runSet(text::RunSize, 200 + 20 * below(3)), start, length), S_OK);
                break;
            }
            ASSERT_EQ(shown(body.text()), shown(expected)) << "seed " << seed << " edit " << i;
        }
        // After all the splitting and joining the runs together must still be as long as the text,
        // with no character lost or counted twice.
        int covered = 0;
        for (const int length : runLengths(body))
            covered += length;
        EXPECT_EQ(covered, body.length());
        // Cancelling has to undo up to forty mixed edits, down to the same XML.
        ASSERT_EQ(deck.tool().cancel(), S_OK);
        EXPECT_EQ(xmlOf(body), before) << "seed " << seed;
    }
}

TEST(TextBody, takesFormatsFromLayoutMasterAndTheme)
{
    Deck deck = ::deck().slide(LayoutObject);
    Shape& title = deck.shape(1, 1);
    Shape& content = deck.shape(1, 2);
    TextBody& body = bodyOf(content);
    ASSERT_EQ(body.setText(marks("one/two")), S_OK);
    // Position 4 starts "two". Levels count from 0, so this puts the paragraph on the second one.
    ASSERT_EQ(body.apply(paragraphSet(text::OutlineLevel, 1), 4, 1), S_OK);

    const int first = body.runProperties(0).size();
    EXPECT_GT(first, body.runProperties(4).size());
    EXPECT_GT(bodyOf(title).runProperties(0).size(), first);
    // The size is known but comes from elsewhere; the run itself doesn't state it.
    EXPECT_FALSE(body.runProperties(0).isOwn(text::RunSize));
    EXPECT_EQ(body.paragraphProperties(0).bulletKind(), 1);
    // A name with a leading plus refers to a font of the theme. The caller must get the face
    // behind it.
    EXPECT_FALSE(TextFrame(&body).textRange().font().name().startsWith('+'));

    // A change of the layout's list shows at once.
    Shape* source = content.placeholderSource();
    ASSERT_TRUE(source);
    package::Journal& journal = deck.presentation().journal();
    const pugi::xml_node list = journal.ensure(bodyOf(*source).node(), "a:lstStyle");
    const pugi::xml_node level = journal.ensure(list, "a:lvl1pPr");
    journal.setAttribute(journal.ensure(level, "a:defRPr"), "sz", "1000");
    // The file counts hundredths of a point, so 1000 is 10 points or 200 twentieths. Only the
    // first level was changed, so the paragraph on the second must not follow.
    EXPECT_EQ(body.runProperties(0).size(), 200);
    EXPECT_NE(body.runProperties(4).size(), 200);

    // Cut off from the layout, it takes the letters of the master's placeholder.
    source = source->placeholderSource();
    ASSERT_TRUE(source);
    const pugi::xml_node masterLevel =
        journal.ensure(journal.ensure(bodyOf(*source).node(), "a:lstStyle"), "a:lvl1pPr");
    journal.setAttribute(journal.ensure(masterLevel, "a:defRPr"), "sz", "1500");
    // Until now the layout's 10 points lie in front of the master's 15. Once the index no longer
    // leads to the layout, 1500 is found and reads as 300.
    journal.setAttribute(placeholder::elementOf(content.node()), "idx", "4294967295");
    EXPECT_EQ(body.runProperties(0).size(), 300);
}

TEST(TextBody, promptsAreNoText)
{
    Deck deck = ::deck().slide(LayoutObject);
    const TextBody& body = bodyOf(deck.shape(1, 1));
    EXPECT_FALSE(body.hasText());
    EXPECT_EQ(body.length(), 1);
    // The prompt has a layout of its own, so it can be measured although the body holds just its
    // closing mark.
    ASSERT_TRUE(body.promptLayout());
    EXPECT_GT(body.promptLayout()->textRectangle().width(), 100);

    const Shape* source = deck.shape(1, 1).placeholderSource();
    ASSERT_TRUE(source);
    // On the layout the same words are the placeholder's content, and they still count as a prompt
    // and not as text.
    EXPECT_TRUE(bodyOf(*source).isPrompt());
    EXPECT_FALSE(bodyOf(*source).hasText());
}

TEST(TextBody, rowsGrowWithTheirText)
{
    Deck deck = ::deck().slide();
    Shape* shape = deck.on(1).shapes().addTable(3, 2, 50, 50, 300, 90);
    ASSERT_TRUE(shape);
    Table& table = *shape->table();
    const float before = table.rowHeight(2);
    TextBody& body = bodyOf(*table.cell(2, 1));
    ASSERT_EQ(body.setText(marks("one/two/three/four")), S_OK);
    // Four lines need far more than the row had. The row above must keep its height, so the table
    // grows and doesn't share out what it has.
    EXPECT_GT(table.rowHeight(2), before + 30);
    EXPECT_FLOAT_EQ(table.rowHeight(1), before);
    EXPECT_LE(body.textRectangle().height(), body.outerRectangle().height() + 1);

    // The style's header stands out; the text itself says nothing about it.
    TextBody& header = bodyOf(*table.cell(1, 1));
    ASSERT_EQ(header.setText("head"), S_OK);
    EXPECT_EQ(header.runProperties(0).get(text::RunBold), 1);
    EXPECT_FALSE(header.runProperties(0).isOwn(text::RunBold));
    EXPECT_NE(body.runProperties(0).get(text::RunBold), 1);
    package::Journal& journal = deck.presentation().journal();
    // This edit touches the table and not the cell's text, so looks cached for the cell must also
    // notice changes of the table.
    journal.setAttribute(table.node().child("a:tblPr"), "firstRow", "0");
    EXPECT_NE(header.runProperties(0).get(text::RunBold), 1);
}

TEST(TextBody, linesOfTablesHaveTheGapThatTheirFontWants)
{
    constexpr double lineHeight = 1.22; // of the face, in sizes of its letters
    Deck deck = ::deck().slide();
    // The row starts lower than two lines of 20 points, so its height comes from the text in both
    // measurements.
    Table& table = *deck.on(1).shapes().addTable(1, 1, 50, 50, 300, 20)->table();
    const auto heightOf = [&](const char* words) {
        TextRange range = table.cell(1, 1)->textFrame().textRange();
        range.setText(marks(words));
        range.font().setName("Calibri");
        range.font().setSize(20);
        return table.rowHeight(1);
    };
    const float two = heightOf("one/two");
    // The difference of two heights drops the margins and leaves one line: 20 times 1.22 is 24.4
    // points.
    EXPECT_NEAR(heightOf("one/two/three") - two, 20 * lineHeight, 0.5);
}

TEST(TextBody, slideNumbersFollowTheirSlide)
{
    Deck deck = ::deck().slide().textBox("x").slide();
    Shape& shape = deck.shape(1, 1);
    TextBody& body = bodyOf(shape);
    package::Journal& journal = deck.presentation().journal();
    const pugi::xml_node paragraph = body.node().child("a:p");
    // The stored 77 is stale on purpose: the text must show the number of the slide and not what
    // the field holds.
    journal.insertXml(paragraph, R"(<a:fld id="{1}" type="slidenum"><a:rPr/><a:t>77</a:t></a:fld>)");
    EXPECT_EQ(shown(body.text()), "x1/");
    ASSERT_EQ(deck.on(1).moveTo(2), S_OK);
    // Moving the slide leaves the shape's XML alone, so a text cached by revision alone would
    // still show 1.
    EXPECT_EQ(shown(body.text()), "x2/");

    // Typing into the number leaves plain text.
    ASSERT_EQ(body.insert(2, "!"), S_OK);
    // The text is "x2!" by now, and position 1 is the digit, which must go like any other letter.
    ASSERT_EQ(body.remove(1, 1), S_OK);
    EXPECT_EQ(shown(body.text()), "x!/");
}

TEST(TextBody, shrinksTextThatIsTooLong)
{
    Deck deck = ::deck().slide().textBox("x").at(0, 0, 200, 100);
    TextFrame frame(&bodyOf(deck));
    // With fitting off, the frame set next stays at 200 by 100 and the long text can run over it.
    ASSERT_EQ(frame.setAutoSize(FitNone), S_OK);
    deck.lastShape().setFrame({0, 0, 200, 100});
    ASSERT_EQ(frame.textRange().setText(QString("many words ").repeated(40)), S_OK);
    EXPECT_EQ(frame.overflows(), TriTrue);
    EXPECT_EQ(frame.textRange().font().size(), 18);

    ASSERT_EQ(frame.setAutoSize(FitShrinkText), S_OK);
    const float shown = frame.textRange().font().size();
    EXPECT_LT(shown, 18);
    // The size is not reduced below a quarter, here 4.5 points.
    EXPECT_GE(shown, 18 * 0.25f);
    EXPECT_EQ(frame.overflows(), TriFalse);
    // The text keeps its 18 points, stored as 360. Shrinking is a factor on what is shown and does
    // not rewrite the runs.
    EXPECT_EQ(bodyOf(deck).runProperties(0).size(), 360);

    // Less text is shown larger again, more room too.
    ASSERT_EQ(frame.textRange().setText(QString("many words ").repeated(20)), S_OK);
    EXPECT_GT(frame.textRange().font().size(), shown);
    ASSERT_EQ(frame.setAutoSize(FitNone), S_OK);
    EXPECT_EQ(frame.textRange().font().size(), 18);
}

TEST(TextBody, storedFactorsHoldUntilTheTextChanges)
{
    Deck deck = ::deck().slide().textBox("short").at(0, 0, 300, 100);
    package::Journal& journal = deck.presentation().journal();
    const pugi::xml_node frame = bodyOf(deck).node().child("a:bodyPr");
    // The other kinds of fit go first, so that the element added next is the only one.
    journal.removeChildren(frame, {"a:noAutofit", "a:spAutoFit"});
    journal.setAttribute(journal.ensure(frame, "a:normAutofit"), "fontScale", "50000");

    Deck opened = deck.reopened();
    const TextFrame text = opened.shape(1, 1).textFrame();
    // The factor counts thousandths of a percent: 50000 is one half, so 18 points are shown as 9.
    // The short text would fit at full size, so the stored factor was taken over and not worked
    // out again.
    EXPECT_EQ(text.textRange().font().size(), 9);
    EXPECT_NEAR(text.textRange().boundHeight(), 9 * 1.2, 0.2);
    // Colours don't change the room that text needs, so neither this nor the bullet's colour may
    // cause a new fit.
    ASSERT_EQ(text.textRange().font().setColor(drawing::Color::fromQColor(Qt::red)), S_OK);
    text::PropertySet bullet(text::PropertySet::Kind::Paragraph);
    bullet.put(text::BulletColor, drawing::Color::fromQColor(Qt::red));
    ASSERT_EQ(opened.shape(1, 1).drawing().textBody()->apply(bullet, 0, -1), S_OK);
    EXPECT_EQ(text.textRange().font().size(), 9);
    ASSERT_EQ(text.textRange().setText("shorter"), S_OK);
    EXPECT_EQ(text.textRange().font().size(), 18);
}

TEST(TextBody, textThatOverflowsWithItsStoredFactorIsShownSmaller)
{
    Deck deck = ::deck().slide().textBox(QString("many words ").repeated(40));
    package::Journal& journal = deck.presentation().journal();
    const pugi::xml_node frame = bodyOf(deck).node().child("a:bodyPr");
    journal.removeChildren(frame, {"a:noAutofit", "a:spAutoFit"});
    deck.at(0, 0, 200, 100);
    // Ninety percent is too large for forty repetitions in this frame, so the file holds a factor
    // that can't be right.
    journal.setAttribute(journal.ensure(frame, "a:normAutofit"), "fontScale", "90000");

    Deck opened = deck.reopened();
    const TextFrame text = opened.shape(1, 1).textFrame();
    EXPECT_LT(text.textRange().font().size(), 18 * 0.9f);
    EXPECT_EQ(text.overflows(), TriFalse);
    // The smaller factor is used for showing alone. Opening and measuring must not mark the
    // presentation as changed.
    EXPECT_EQ(opened.presentation().saved(), TriTrue);
}

TEST(TextBody, staysInsideTheOutlineOfItsShape)
{
    struct Case {
        const char* outline;
        double side; // what the outline takes from each side, as a share of the whole
    };
    constexpr double left = 7.2 * 20; // the margins, in twips
    constexpr double top = 3.6 * 20;
    // The largest box of the same proportions inside an ellipse leaves (1 - 1/√2) / 2 = 0.1464 at
    // each side, and inside a diamond a quarter.
    for (const Case& one : {Case{"rect", 0}, {"ellipse", 0.1464}, {"diamond", 0.25}}) {
        const Deck deck = ::deck().slide().shape().at(50, 50, 400, 200).text(QString("many words ").repeated(20));
        package::Journal& journal = deck.presentation().journal();
        const pugi::xml_node properties = deck.lastShape().node().child("p:spPr");
        journal.setAttribute(properties.child("a:prstGeom"), "prst", one.outline);
        const QRectF room = bodyOf(deck).outerRectangle();
        // The width of 400 points is 8000 twips. For the ellipse the left edge is 8000 × 0.1464 +
        // 144, about 1315.
        EXPECT_NEAR(room.left(), 8000 * one.side + left, 2) << one.outline;
        EXPECT_NEAR(room.right(), 8000 * (1 - one.side) - left, 2) << one.outline;
        EXPECT_NEAR(room.top(), 4000 * one.side + top, 2) << one.outline;
        EXPECT_NEAR(room.bottom(), 4000 * (1 - one.side) - top, 2) << one.outline;
        EXPECT_LE(bodyOf(deck).textRectangle().width(), room.width()) << one.outline;

        // Text that stays upright in a shape on its side has the room across.
        journal.setAttribute(bodyOf(deck).node().child("a:bodyPr"), "upright", "1");
        ASSERT_EQ(deck.lastShape().setRotation(90), S_OK);
        const QRectF across = bodyOf(deck).outerRectangle();
        // Width and height change places, but the margins don't: the diamond leaves 4000 × 0.5 -
        // 288 = 1712 across and 8000 × 0.5 - 144 = 3856 down.
        EXPECT_NEAR(across.width(), 4000 * (1 - 2 * one.side) - 2 * left, 2) << one.outline;
        EXPECT_NEAR(across.height(), 8000 * (1 - 2 * one.side) - 2 * top, 2) << one.outline;
        // The centre stays at half of the shape's own width, since the room turns about the
        // middle.
        EXPECT_NEAR(across.center().x(), 4000, 2) << one.outline;
    }
}

// Some programs let all shapes grow with their words, also those that never get any.
TEST(TextBody, aDrawnShapeWithoutWordsKeepsItsSize)
{
    Deck deck = ::deck().slide().shape().at(100, 100, 300, 300);
    TextFrame frame(&bodyOf(deck));
    ASSERT_EQ(frame.setAutoSize(FitGrowShape), S_OK);
    // Even an edit of the empty text must not fit the shape to a single blank line.
    ASSERT_EQ(frame.textRange().font().setSize(12), S_OK);
    EXPECT_EQ(deck.lastShape().height(), 300);
    ASSERT_EQ(frame.textRange().setText("Plate"), S_OK);
    // With a word in it the shape is fitted, and growing then also means getting lower: 300 points
    // shrink to what one line needs.
    EXPECT_LT(deck.lastShape().height(), 100);
}

TEST(TextBody, shapeGrowsAwayFromItsAnchor)
{
    struct Case {
        int anchor;
        double fixed; // which part of the height stays in place
    };
    for (const Case& one : {Case{AnchorTop, 0}, {AnchorMiddle, 0.5}, {AnchorBottom, 1}}) {
        Deck deck = ::deck().slide().textBox("line").at(100, 200, 300, 30);
        TextFrame frame(&bodyOf(deck));
        ASSERT_EQ(frame.setAnchor(one.anchor), S_OK);
        ASSERT_EQ(frame.setAutoSize(FitGrowShape), S_OK);
        const QRectF before = deck.lastShape().frame();
        ASSERT_EQ(frame.textRange().setText(marks("line/line/line")), S_OK);
        const QRectF after = deck.lastShape().frame();
        // Two more lines of 18 × 1.2 points add 43.2 to the height.
        EXPECT_NEAR(after.height(), before.height() + 2 * 18 * 1.2, 1);
        // Anchored in the middle, the shape spreads by 21.6 points both up and down. At the top or
        // bottom that edge stays and the other one takes all 43.2.
        EXPECT_NEAR(after.top() + one.fixed * after.height(), before.top() + one.fixed * before.height(), 0.1);
        EXPECT_EQ(frame.overflows(), TriFalse);
        ASSERT_EQ(frame.setMargins(0, 0, 0, 200), S_OK); // higher than all of it
        // The margin counts in full on top of the three lines: 200 + 64.8 = 264.8 points.
        EXPECT_NEAR(deck.lastShape().height(), 200 + 3 * 18 * 1.2, 1);
    }
}

TEST(TextBody, ideographsGetSmallerRatherThanTouch)
{
    const Deck made =
        deck().slide().textBox(QString::fromUtf8("忆昔开元全盛日\r小邑犹藏万家室\r稻米流脂粟米白\r公私仓廪俱丰实"));
    Shape& shape = made.lastShape();
    TextRange words = shape.textFrame().textRange();
    words.font().setSize(38);
    // Four lines of 38 points at 0.95 need about 144 points, more than the frame's 104, so the
    // text can't stay at full size.
    words.paragraphFormat().setSpaceWithin(0.95F);
    shape.textFrame().setAutoSize(2);
    // The frame is set last, so the fit has to follow a change of the shape and not just one of
    // the text.
    shape.setFrame({60, 200, 420, 104});
    const text::TextLayout& layout = shape.drawing().textBody()->layout();
    // The size as shown, in twips: 760 times the factor. A factor of 0.6 would give 456, and line
    // tops at least 433.2 apart.
    const double size = 20 * 38 * shape.drawing().textBody()->frameStyle().fontScale;
    EXPECT_LE(layout.textRectangle().height(), layout.frameRectangle().height() + 1);
    // The room has to come from smaller letters. Pushing the lines closer than the spacing that
    // was asked for would make the full-height signs touch.
    EXPECT_GE(layout.lineRectangle(1).top() - layout.lineRectangle(0).top(), 0.95 * size);
}
