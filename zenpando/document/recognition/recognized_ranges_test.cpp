// A typed list becomes a real one, and takes the look of a template.
#include "zenpando/document/recognition/recognized_ranges.h"

#include "zenpando/document/edits_test.h"
#include "zenpando/document/recognition/slide_rec_data.h"
#include "zenpando/document/recognition/slidereccontext.h"
#include "zenpando/document/recognition/templatetextformatter.h"

#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <QJsonArray>
#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The offsets index the text that the first test types. There "1. Plan" fills 0 to 6, the colon
// and space are 7 and 8, "draw beds" fills 9 to 17 and the paragraph mark is 18. The second line
// starts at 19, and its point fills 28 to 36.
BeautifyTextRanges rangesOfTypedList()
{
    const auto heading = [](int start, int number) {
        return BeautifyTextRange{.start = start,
                                 .end = start + 6,
                                 .outline = 1,
                                 .spaceCount = 1,
                                 .bulletType = BulletNumbered,
                                 .bulletStyle = 3,
                                 .bulletNumber = number,
                                 .split = true,
                                 .customBullet = QString("%1.").arg(number)};
    };
    return {heading(0, 1),
            {.start = 9, .end = 18, .outline = 2, .bulletType = BulletCharacter},
            heading(19, 2),
            {.start = 28, .end = 37, .outline = 2, .bulletType = BulletCharacter}};
}

} // namespace

TEST(TypedLists, getLevelsAndNumbersAndBorrowWhatTheTemplateLacks)
{
    testApplication();
    // Both levels of each entry sit in one paragraph, so the rebuild has to split two paragraphs
    // into four and drop the typed "1. " and ": ".
    Deck made = deck().slide().textBox("1. Plan: draw beds\r2. Work: turn soil");
    const TextFrame frame = made.lastShape().textFrame();
    text::TextBody& body = *frame.body();
    frame.textRange().characters(14, 4).font().setItalic(true);
    expectWholeEdit(made.presentation(), "list", [&] { return rebuildTextByRanges(&body, rangesOfTypedList()); });
    // The ranges hold offsets into the typed text, so this call relies on expectWholeEdit having
    // left that text in place.
    ASSERT_EQ(rebuildTextByRanges(&body, rangesOfTypedList()), S_OK);
    EXPECT_EQ(frame.textRange().text(), "Plan\rdraw beds\rWork\rturn soil");
    // These are the four characters made italic at 14 above. Before them, "1. " and ": " are gone
    // and one paragraph mark is new, 3 + 2 - 1 = 4 characters less, so they now begin at 10.
    EXPECT_EQ(frame.textRange().characters(10, 4).font().italic(), TriTrue);

    const Deck samples =
        deckFrom(readFile(QCoreApplication::applicationDirPath() + "/service-data/text_uint_calculation.pptx"));
    const std::string samplesBefore = contentOf(samples.presentation());
    const TextLook plain = readTextLook(*made.textBox("A template without bullets").lastShape().textFrame().body());
    // The template text has no bullets, so the formatter must turn to the sample file. The empty
    // second member gives no text part id.
    TemplateTextFormatter formatter(plain, outlineTypeOfText(body), {[&] { return &samples.presentation(); }, {}});
    // The formatter carries list numbers and used bullets from one paragraph to the next, so the
    // paragraphs go through it in text order.
    for (int number = 0; number < 4; ++number) {
        const text::PropertySet user = body.paragraphProperties(body.paragraph(number).start);
        const bool isHeading = number % 2 == 0;
        const text::PropertySet dressed = formatter.formatParagraphFromTemplate(user);
        // The numbered sample is expected from slide 8 and the character bullet from slide 7,
        // because a sample text whose first paragraph has another bullet kind lends nothing.
        const Shape& lender = samples.shape(isHeading ? 8 : 7, 1);
        const text::PropertySet sample = readTextLook(*lender.textFrame().body()).at(isHeading ? 0 : 1).paragraph;
        EXPECT_EQ(bulletName(dressed), bulletName(sample)) << number;
        EXPECT_EQ(dressed.get(text::LeftIndent), sample.get(text::LeftIndent)) << number;
        for (const text::PropertySet& format : {user, dressed}) {
            EXPECT_EQ(paragraphLevel(format), isHeading ? 0 : 1) << number;
            EXPECT_EQ(format.bulletKind(), isHeading ? BulletNumbered : BulletCharacter) << number;
            EXPECT_LE(format.get(text::BulletStartNumber), 1) << number; // one list that runs on
        }
    }
    // Lending must leave the sample file as it was.
    EXPECT_TRUE(contentOf(samples.presentation()) == samplesBefore);
}

TEST(TypedLists, comeBackFromTheJsonOfTheirReading)
{
    SlideRecContext store, again;
    store.setReadings({{0,
                        1,
                        2,
                        {{.tags = {{"k", "v"}},
                          .shapeIds = {4, 5},
                          .paragraphs = {rangesOfTypedList()},
                          .mergeGroups = {{0, 1}},
                          .withGroup = 12}},
                        "group"}});
    QJsonObject written, rewritten;
    writeSlideRecData(store, written);
    readSlideRecData(again, written);
    QVector<SlideRecUnit> readings = again.readings();
    // The reader puts "with_group" into groupMap under the first shape id of the unit, here 4, and
    // leaves withGroup alone.
    ASSERT_EQ(readings.value(0).units.value(0).groupMap, (QMap<int, int>{{4, 12}}));
    // The writer takes the number from withGroup, so it has to be put back before both JSON
    // objects can be equal.
    readings[0].units[0].withGroup = 12;
    again.setReadings(readings);
    writeSlideRecData(again, rewritten);
    EXPECT_EQ(rewritten, written);
}
