// Both taggers against the service, on talks without tags.
#include "zenpando/beautify/recognition/irecognizemarkingtag.h"

#include "zenpando/beautify/recognition/tagging/text_splitting.h"
#include "zenpando/beautify/recognition/talks_test.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"

#include "host/runtime/folders.h"
#include "host/runtime/kxloggerlite.h"
#include "host/testing/belongings.h"

using namespace beautify_ai_recognize;

namespace
{

const QString uploadPath = "/proxy/orvik/api/zr4/api/nimbra/zr4/object/upload";

// "a f/b": the units of a slide, from the back.
QString unitsOf(_Slide& slide)
{
    QStringList units;
    for (Shape* shape : slide.shapes().range()) {
        const QString subType = shape->tags().value(TagKey::unitSubType);
        if (const QString type = shape->tags().value(TagKey::unitType); !type.isEmpty())
            units += subType.isEmpty() ? type : type + '/' + subType;
    }
    return units.join(' ');
}

// Letters that have moved by a fraction of a dot don't count.
int differingDots(const QImage& one, const QImage& other)
{
    int count = 0;
    for (int y = 0; y < one.height(); ++y)
        for (int x = 0; x < one.width(); ++x)
            count += std::abs(qGray(one.pixel(x, y)) - qGray(other.pixel(x, y))) > 100;
    return count;
}

Deck numberedSlides(int count)
{
    Deck made = deck();
    for (int number = 1; number <= count; ++number) {
        made.slide(LayoutObject).shape(number, 1).textFrame().textRange().setText(QString("Harbour %1").arg(number));
        made.shape(number, 2).textFrame().textRange().setText("Boats in the harbour\rNets\rRopes\rSails");
    }
    return made;
}

} // namespace

class Taggers : public HostFixture, public testing::WithParamInterface<RecognizerKind>
{
protected:
    Taggers()
    {
        KxLoggerLite::setSink([this](KxLoggerLite::Level, const QString&, const QString& line) { log += line; });
        QObject::connect(tagger.get(), &IRecognizeMarkingTag::addSlideFinish, [this](bool ok) { ends += ok; });
    }
    ~Taggers() override { KxLoggerLite::setSink({}); }

    bool isByPicture() const { return GetParam() == RecognizerKind::ByPicture; }
    QString path() const
    {
        return isByPicture() ? "/beautify/recogz/merge_classifier" : "/proxy/orvik/api/recognition/api/recognition/v3";
    }
    // Has the run ended once, and so?
    bool endsWith(bool ok)
    {
        const bool hasEndedInStart = !ends.isEmpty();
        waitUntil([&] { return !ends.isEmpty(); }, 60000);
        runEvents(50);
        return std::exchange(ends, {}) == QList{ok} && !hasEndedInStart && !log.contains("arbour");
    }

    DurationMap durations;
    std::unique_ptr<IRecognizeMarkingTag> tagger{
        createRecognizeMarkingTag(nullptr, GetParam(), &durations, SplitTexts::ExceptOnTextPages, 2)};
    QList<bool> ends;
    QString log;
};
INSTANTIATE_TEST_SUITE_P(Both, Taggers, testing::Values(RecognizerKind::ByDescription, RecognizerKind::ByPicture));

TEST_P(Taggers, giveEachSlideItsKindAndTitleAndChangeNoLook)
{
    for (const TalkWords* words : {&englishTalk, &chineseTalk}) {
        for (const bool withPlaceholders : {true, false}) {
            SCOPED_TRACE(words->title.toStdString() + (withPlaceholders ? ", placeholders" : ", boxes"));
            const Deck talk = untaggedTalk(*words, withPlaceholders);
            const Deck before = talk.reopened();
            const std::string content = contentOf(talk.presentation());
            KUndoTransactionGuard step(talk.tool(), "theme");
            ASSERT_TRUE(tagger->start(&talk.presentation(), {}));
            ASSERT_TRUE(endsWith(true));
            step.setSuccess();
            step.finish();

            for (int number = 1; number <= kindsOfTalk.size(); ++number) {
                EXPECT_EQ(talk.on(number).tags().value(TagKey::slideType), kindsOfTalk[number - 1]) << number;
                EXPECT_EQ(unitsOf(talk.on(number)).split(' ').count("a"), 1) << number;
                EXPECT_EQ(talk.shape(number, 1).tags().value(TagKey::unitType), "a") << number;
                EXPECT_LT(differingDots(talk.painted(number), before.painted(number)), 20) << number;
            }
            QStringList cover = unitsOf(talk.on(1)).split(' ');
            cover.sort();
            EXPECT_EQ(cover.join(' '), "a b");
            EXPECT_EQ(unitsOf(talk.on(2)), isByPicture() ? "a f/a" : "a l_h_f l_h_f l_h_f");
            EXPECT_EQ(unitsOf(talk.on(4)), "a f/a");
            EXPECT_EQ(unitsOf(talk.on(6)), "a β");
            EXPECT_EQ(lostBetween(before.saved(), talk.saved()), QStringList());
            EXPECT_EQ(talk.tool().undo(), S_OK);
            EXPECT_TRUE(contentOf(talk.presentation()) == content);
        }
    }
    EXPECT_TRUE(durations.contains("mark_tag_time"));
}

TEST_P(Taggers, sendThirtySlidesInTwoBatches)
{
    const Deck talk = numberedSlides(31);
    talk.on(31).setTransition({.hidden = -1});
    EXPECT_FALSE(tagger->start(&talk.presentation(), {0, 31, 32}));
    EXPECT_FALSE(tagger->start(nullptr, {}));
    ASSERT_TRUE(tagger->start(&talk.presentation(), {}));
    ASSERT_TRUE(endsWith(true));
    const QList<QJsonObject> requests = seen(path());
    ASSERT_EQ(requests.size(), 2);
    const auto [less, more] = std::minmax({requests[0]["size"].toDouble(), requests[1]["size"].toDouble()});
    EXPECT_NEAR(more / less, 24.0 / 6, 0.5);
    for (int number = 2; number <= 31; ++number)
        EXPECT_EQ(unitsOf(talk.on(number)), number < 31 ? "a f/a" : "");
    EXPECT_EQ(tagger->slideResult(&talk.presentation(), 30).isObject(), isByPicture());
    EXPECT_EQ(tagger->slideResult(&talk.presentation(), 0).toArray().size(), isByPicture() ? 31 : 0);
    EXPECT_TRUE(tagger->slideResult(&presentation(), 1).isNull());
}

TEST_P(Taggers, endOnceWhateverGoesWrong)
{
    const Deck talk = numberedSlides(3);
    const std::string before = contentOf(talk.presentation());
    const QJsonObject tooFew{{"code", 2000},
                             {"msg", "success"},
                             {"data", isByPicture() ? QJsonValue(QJsonArray{QJsonObject{{"position_text", "harbour"}}})
                                                    : QJsonObject{{"slides", QJsonArray{QJsonArray(), QJsonArray()}}}}};
    QList<std::pair<QString, QJsonObject>> troubles = {
        {path(), {{"cutAfter", 5}}},
        {path(), {{"body", QJsonObject{{"code", "4000"}, {"msg", "no"}}}}},
        {path(), {{"body", tooFew}}}};
    if (isByPicture())
        troubles.append({uploadPath, {{"status", 403}}});
    for (const auto& [where, how] : troubles) {
        bend(where, how);
        ASSERT_TRUE(tagger->start(&talk.presentation(), {}));
        EXPECT_TRUE(endsWith(false)) << QJsonDocument(how).toJson().data();
    }
    if (isByPicture()) { // one slide that can't be read is no trouble for the others
        bend(path(), {{"body", R"({"code": "2000", "msg": "success", "data": [{"page_type": "?"}, {}, {}]})"}});
        ASSERT_TRUE(tagger->start(&talk.presentation(), {}));
        EXPECT_TRUE(endsWith(true));
    }
    idle();
    const int asked = seen("/").size();
    writeFile(ovrt::dirs::zavuriData() + "/secrets.json", "{}");
    ASSERT_TRUE(tagger->start(&talk.presentation(), {}));
    EXPECT_TRUE(endsWith(false));
    EXPECT_EQ(seen("/").size(), asked);
    EXPECT_TRUE(contentOf(talk.presentation()) == before);
}

TEST_P(Taggers, findSlidesThatWereMovedAndPassOverDeletedOnes)
{
    const Deck talk = untaggedTalk(englishTalk, true);
    const std::vector<_Slide*> slides = talk.slides().all();
    bend(path(), {{"delay", 300}});
    ASSERT_TRUE(tagger->start(&talk.presentation(), {}));
    while (seen(path()).isEmpty() && ends.isEmpty()) {
    }
    slides[0]->moveTo(5);
    slides[3]->remove();
    ASSERT_TRUE(waitUntil([&] { return !ends.isEmpty(); }, 60000));
    EXPECT_EQ(ends, QList{true});
    for (const int i : {0, 1, 2, 4, 7})
        EXPECT_EQ(slides[size_t(i)]->tags().value(TagKey::slideType), kindsOfTalk[i]);
}

TEST_P(Taggers, failWhenTheDocumentClosesAndMayBeDeletedAtTheirEnd)
{
    ASSERT_TRUE(tagger->start(&numberedSlides(3).presentation(), {}));
    QObject::connect(tagger.get(), &IRecognizeMarkingTag::addSlideFinish, [&] { tagger.reset(); });
    EXPECT_TRUE(endsWith(false));
}

TEST_P(Taggers, loseNothingToWrongRangesAndPositions)
{
    const Deck talk = untaggedTalk(englishTalk, true);
    const QByteArray before = talk.saved();
    const auto entry = [&](int number, const char* range) {
        return QString(R"({"label": {"OVO_VQ_UNIT_TYPE": "l_h_f", "OVO_VQ_UNIT_INDEX": "1_%1_1"}, "shape_id": [%2],
                           "text_range": [[%3]]})")
            .arg(number)
            .arg(talk.shape(2, 2).id())
            .arg(range);
    };
    // Short of the text, beyond it, overlapping, within a word.
    for (const char* second : {"[9, 20, 1]", "[9, 2147483647, 1]", "[0, 30, 1]", "[9, 14, 1], [15, 30, 1]"}) {
        const QString byRanges = QString(R"({"slides": [[{"id": %1, "label": {"OVO_VQ_SLIDE_TYPE": "contents"},
                                             "shapes": [%2, %3]}]]})")
                                     .arg(talk.on(2).id())
                                     .arg(entry(1, "[0, 8, 1]"), entry(2, second));
        const QString byPositions = R"([{"page_type": 1, "page_shapes": [{"class_id": 0, "position": [1, 2, 3, 4]},
                                        {"class_id": 12, "position": [1, 2]}, {"class_id": 99}, {"class_id": 17}, 5]}])";
        bend(path(), {{"body", R"({"code": "2000", "msg": "success", "data": )" +
                                   (isByPicture() ? byPositions : byRanges) + '}'}});
        ASSERT_TRUE(tagger->start(&talk.presentation(), {2}));
        EXPECT_TRUE(endsWith(true));
        EXPECT_EQ(talk.on(2).shapes().count(), 2) << second;
        EXPECT_EQ(lostBetween(before, talk.saved()), QStringList());
    }
}

class Splitting : public HostFixture
{
};

TEST_F(Splitting, keepsLinksLevelsAndPlaces)
{
    const Deck talk = deckFrom(readFile(sampleTalk()));
    const Deck before = talk.reopened();
    Shape& list = talk.shape(6, 2);
    list.textFrame().setAnchor(AnchorMiddle);
    const QImage look = talk.painted(6);
    const text::TextBody& body = *list.textFrame().body();
    std::vector<text::TextSpan> pieces;
    for (int number = 1; number < body.paragraphCount(); ++number)
        pieces.push_back(body.paragraph(number));

    EXPECT_TRUE(splitTextShape(list, {pieces[1]}).empty()); // the rest would close up
    expectWholeEdit(talk.presentation(), "split", [&] { return splitTextShape(list, pieces).empty() ? E_FAIL : S_OK; });
    EXPECT_EQ(splitTextShape(list, pieces).size(), pieces.size());
    EXPECT_EQ(list.textFrame().textRange().paragraphCount(), 1);
    EXPECT_LT(differingDots(talk.painted(6), look), 20);
    EXPECT_EQ(lostBetween(before.saved(), talk.saved()), QStringList());
}

TEST_F(Splitting, keepsTheSizeOfShrunkLettersAndLeavesPanelsWhole)
{
    Deck made = deck().slide();
    Shape& tight = *drawn::label(made.on(1), {80, 80, 400, 60}, "One\rTwo\rThree", 32);
    tight.textFrame().setAutoSize(FitShrinkText);
    tight.setFrame({80, 80, 400, 60});
    ASSERT_LT(tight.textFrame().body()->shownFontScale(), 1);
    const float shown = tight.textFrame().textRange().font().size();
    const std::vector<Shape*> copies = splitTextShape(tight, {{0, 4}, {4, 4}, {8, 5}});
    ASSERT_EQ(copies.size(), 3U);
    EXPECT_TRUE(tight.isFree());
    EXPECT_NEAR(copies[1]->textFrame().textRange().font().size(), shown, 0.1);

    EXPECT_TRUE(splitTextShape(made.shape().text("One\rTwo").fill(accent(1)).lastShape(), {{0, 3}}).empty());
}
