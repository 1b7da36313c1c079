// Slides as the matching of designs is told of them.
#include "zenpando/beautify/info/diagrams_test.h"
#include "zenpando/document/designs/template_summaries.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/online/matching/kxrecognizerunner.h"
#include "zenpando/online/runners_test.h"

#include "host/runtime/sixbit.h"
#include "host/testing/belongings.h"
#include "host/text/textbody.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

class MatchInfo : public HostFixture
{
};

// What the load returns goes straight into the swap, and what the swap gives back is the store
// under test. Tests then bring it into force through a scope.
RecognitionStore storeOf(_Slide& slide, const QJsonArray& readings)
{
    return swapRecognitionStore(loadSlideRecData(&slide, readings));
}

// Asks the recognizer over the test network and waits for it. The answer is an array of readings,
// in the same form that the tests write by hand.
RecognitionStore recognized(_Slide& slide)
{
    Asked<KxRecognizeRunner> runner;
    runner.request("smartmenu", network(), &slide.presentation(), &slide, "1");
    EXPECT_TRUE(runner.wait());
    return storeOf(slide, runner.data().toArray());
}

// The scope keeps the store in force just for this call. A null store makes the slide go by its
// tags.
QVariantList infosOf(_Slide& slide, const RecognitionStore& store, const MatchInfoOptions& options = {})
{
    const KRecognitionStoreScope scope(store);
    QVariantList infos;
    operations().buildSlideMatchInfo(slide, infos, options);
    return infos;
}

// A recognized unit that consists of one shape. Further properties come in "more"; a label or
// shape id in there would be overwritten.
QJsonObject unit(const QString& type, const QString& index, const Shape& shape, QJsonObject more = {})
{
    more["label"] = QJsonObject{{TagKey::unitType, type}, {TagKey::unitIndex, index}};
    more["shape_id"] = QJsonArray{shape.id()};
    return more;
}

// Each reading made here calls its slide a text slide; the tests vary the type of the reading and
// its units.
QJsonObject reading(const QString& type, const QJsonArray& units)
{
    return {{"recType", type}, {"label", QJsonObject{{TagKey::slideType, "text"}}}, {"shapes", units}};
}

// The lengths of the lines of every text, by the id of its unit.
void collectLineLengths(const QVariant& value, QMap<QString, QString>& lengths)
{
    const QVariantMap map = value.toMap();
    // The lists of a group run in parallel, since all its units have one type and so get the same
    // entries. Position i therefore means the same unit in "uid", "pCnt" and "ppcCnt".
    for (int i = 0; i < map["ppcCnt"].toList().size(); ++i) {
        const QString lines = map["ppcCnt"].toList()[i].toString();
        // The lengths are joined by stars: "5*26" has one star and stands for two lines.
        EXPECT_EQ(map["pCnt"].toList()[i].toInt(), lines.count('*') + 1);
        lengths[map["uid"].toList()[i].toString()] = lines;
    }
    // A map gives its values and a list its entries. A plain value gives neither, which ends the
    // descent.
    for (const QVariant& below : map.values() + value.toList())
        collectLineLengths(below, lengths);
}

// Counted in the shapes themselves: a line for each range, without the mark of its paragraph.
QString countedLines(const KPandoBeautifyUnit& unit)
{
    QStringList lengths;
    for (int i = 0; i < unit.extInfo().paragraphs.size(); ++i) {
        // The closing mark is added because the range of a last paragraph counts it, and mid could
        // not cut it out otherwise.
        const QString all = unit.extInfoShape(i)->textFrame().textRange().text() + '\r';
        for (const BeautifyTextRange& range : unit.extInfo().paragraphs[i]) {
            const QString line = all.mid(range.start, range.length());
            // A range that was split off inside a paragraph must end without the mark, and a whole
            // paragraph must end with it. This also catches ranges that are off by one.
            EXPECT_NE(line.endsWith('\r'), range.split) << qPrintable(line);
            // "Plan" with its mark has five characters and counts as 4.
            lengths += QString::number(line.size() - (range.split ? 0 : 1));
        }
    }
    return lengths.join('*');
}

// Compares the description of a slide with a count made from its shapes, so that both ways have to
// agree on the units and on their lines.
void expectDescribed(_Slide& slide)
{
    const RecognitionStore store = recognized(slide);
    ASSERT_TRUE(store);
    // The maps come from the last reading to the first, so the last map belongs to reading 0. The
    // call also leaves the store at that index, and the units refreshed below are those of the
    // same reading.
    const QVariant info = infosOf(slide, store, {.measuresObjects = true}).last();
    QMap<QString, QString> told;
    collectLineLengths(info, told);

    const KRecognitionStoreScope scope(store);
    KBeautifySlide units(&slide);
    units.refreshUnits();
    for (const KPandoBeautifyUnit* one : units.units()) {
        SCOPED_TRACE(qPrintable(one->fullUnitId() + ' ' + one->unitText()));
        // Texts are compared by their line lengths. Objects must be listed exactly once: by unit
        // id when they have no shape of their own, else by shape id.
        if (isTextBearingUnitType(one->unitTypeLetter()))
            EXPECT_EQ(told[one->fullUnitId()].toStdString(), countedLines(*one).toStdString());
        else if (one->isUnitTypeEta() && !one->shape()) // a figure of several shapes
            EXPECT_EQ(at(info, "smt/uid").toList().count(one->fullUnitId()), 1);
        else if (one->isTextLikeUnit())
            EXPECT_EQ(at(info, "shapeid").toList().count(one->shape()->id()), 1);
    }
}

} // namespace

// Runs over whole sample talks, one of them with Chinese text and the narrower format. The trace
// names the talk and the slide that failed.
TEST_F(MatchInfo, countsTheLinesAndLettersOfTalksAndReportsEachObjectOnce)
{
    for (const char* name : {"en-16x9", "zh-4x3-branded"}) {
        const Deck talk = deckFrom(readFile(sampleTalk(name)));
        for (_Slide* slide : talk.slides().all()) {
            SCOPED_TRACE(qPrintable(QString("%1, slide %2").arg(name).arg(slide->index())));
            expectDescribed(*slide);
        }
    }
}

// "North: open a shop in the harbour" has 33 letters. The heading counts 5 and the detail 26, so
// the colon and the space between them belong to neither. The Chinese paragraph is split in the
// same way, into 2 and 17.
TEST_F(MatchInfo, headingsAndDetailsOfOneLineAreCountedApart)
{
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).textFrame().textRange().setText("Plan");
    made.textBox(
            "North: open a shop in the harbour\r南方: 明年春天关闭旧工厂并且搬到新的园区\rWest: wait for the summer")
        .at(60, 150, 700, 300);
    const QVariant info = infosOf(made.on(1), recognized(made.on(1))).last();
    EXPECT_EQ(textAt(info, "tit/ppcCnt"), "4");
    EXPECT_EQ(textAt(info, "seq/itms/0/cpl/cpls/0/tit/ppcCnt"), "5");
    EXPECT_EQ(textAt(info, "seq/itms/0/cpl/cpls/0/txt/ppcCnt"), "26");
    EXPECT_EQ(textAt(info, "seq/itms/0/cpl/cpls/1/tit/ppcCnt"), "2");
    EXPECT_EQ(textAt(info, "seq/itms/0/cpl/cpls/1/txt/ppcCnt"), "17");
    EXPECT_EQ(textAt(info, "seq/itms/0/cpl/cpls/2/txt/ppcCnt"), "19");
}

TEST_F(MatchInfo, hasAMapForEachReadingAndLeavesNoTrace)
{
    Deck made = deck().slide().picture(plainImage(Qt::red)).at(0, 0, 960, 540).textBox("Secret words");
    _Slide& slide = made.on(1);
    const QJsonObject picture = unit("d", "1", made.shape(1, 1));
    // The readings differ in type and units, so each map can be told from the others. The picture
    // fills the slide, which the check of dropped pictures needs later.
    const RecognitionStore store = storeOf(
        slide, {reading("group", {picture}), reading("normal", {picture, unit("l_h_f", "1_1_1", made.lastShape())}),
                reading("old", {unit("a", "1", made.lastShape())})});
    // The middle reading is made current, so that neither the first nor the last map of the result
    // is the special one.
    store->setCurrentUnit(1);
    // The saved state and the content are taken before the call, to prove afterwards that
    // describing a slide does not change it.
    made.tool().setSaved(true);
    const std::string before = contentOf(made.presentation());

    QMap<int, QString> types;
    const QVariantList infos = infosOf(slide, store,
                                       {.measuresObjects = true,
                                        .includesTexts = true,
                                        .pictureInfo = {{QString::number(made.shape(1, 1).id()), "a beach"}},
                                        .shapeTypes = &types});
    ASSERT_EQ(infos.size(), 3);
    // Reading 2 comes first and reading 0 last. The middle one is named "normal" because it is
    // current.
    EXPECT_EQ(textAt(infos, "0/regType") + textAt(infos, "1/regType") + textAt(infos, "2/regType"), "oldnormalgroup");
    // The loop over the readings ends at 0 and does not go back to 1.
    EXPECT_EQ(store->currentIndex(), 0);
    // Just the types of the current reading are handed out. Had the others written too, the text
    // box could appear as "a", the type it has in the last reading.
    EXPECT_EQ(types.values(), (QStringList{"d", "l_h_f"}));
    const QVariant normal = infos[1];
    EXPECT_EQ(textAt(normal, "regIndex"), "1");
    // 960 points at 20 twips each.
    EXPECT_EQ(textAt(normal, "size/w"), "19200");
    EXPECT_EQ(textAt(normal, "diagCnt"), "single");
    EXPECT_EQ(textAt(normal, "pic/picInfo"), "a beach");
    // Calculated with the same float factor and cut to a whole number, so that rounding can't make
    // the two sides differ.
    EXPECT_EQ(at(normal, "pic/picSize/0/w").toInt(), int(960 * 3.525F));
    EXPECT_EQ(textAt(normal, "featureSupportUids/commonPicture"), textAt(normal, "pic/uid"));
    EXPECT_NE(textAt(normal, "seq/itms/0/cpl/cpls/0/txt/ppText"), "");
    // The texts that were asked for go out sealed, so the plain words must not appear in any of
    // the maps.
    EXPECT_FALSE(QJsonDocument::fromVariant(infos).toJson().contains("Secret"));
    // The last reading knows one shape. A larger list would mean that ids were carried over from
    // the maps made earlier.
    EXPECT_EQ(at(infos, "2/shapeid").toList().size(), 1); // none of the maps before

    // Reading 1 has the picture as a unit, but it is left out when covering pictures are dropped.
    EXPECT_FALSE(at(infosOf(slide, store, {.dropsCoveringPictures = true}), "1/pic").isValid());
    EXPECT_TRUE(made.tool().isSaved());
    EXPECT_TRUE(contentOf(made.presentation()) == before);
}

TEST_F(MatchInfo, goesByTagsWithoutARecognitionOfTheSlide)
{
    // The first slide has a text box tagged as part of a diagram, the second an untagged one.
    const auto twoSlides = [] {
        Deck made = deck().slide().textBox("Tagged");
        asUnit(made, "l_h_f", "1_1_1").slide().textBox("Other");
        return made;
    };
    // The reading calls the text box "a", against its tags. If such a store were used for the
    // wrong slide, the result would differ from the one by tags.
    const auto storeFor = [](const Deck& made, int slide) {
        return storeOf(made.on(slide), {reading("normal", {unit("a", "1", made.shape(slide, 1))})});
    };
    const Deck made = twoSlides();
    const Deck twin = twoSlides();
    const QVariantList byTags = infosOf(made.on(1), nullptr);
    EXPECT_EQ(textAt(byTags, "0/regIndex"), "-1");
    // The tags make up one diagram, which gives the layout type 2.
    EXPECT_EQ(textAt(byTags, "0/layoutType"), "2");
    EXPECT_EQ(textAt(byTags, "0/seq/cnt"), "1");
    EXPECT_EQ(textAt(collectSlidesTemplateInfo(&made.presentation()), "0/seq/cnt"), "1");

    const RecognitionStore ofDeleted = storeFor(made, 2);
    // Here the other slide still exists in the same presentation; below it is gone.
    EXPECT_EQ(infosOf(made.on(1), ofDeleted), byTags);
    made.on(2).remove();
    // Stores that must not be taken for this slide's: one of a deleted slide, one of an equal
    // slide in another deck, and one of a deck that was only temporary.
    for (const RecognitionStore& store : {ofDeleted, storeFor(twin, 1), storeFor(twoSlides(), 1)})
        EXPECT_EQ(infosOf(made.on(1), store), byTags);
}

TEST_F(MatchInfo, leavesTextsOfTheUsersToTheirOwnArrangementInAnotherDesign)
{
    // The origin decides only for the text slides: "7" is told, while the empty one and "19882022"
    // are not. The title slide is told even with an empty origin.
    const struct {
        const char *slide, *origin;
        bool isTold;
    } cases[] = {{"text", "7", true}, {"text", "", false}, {"text", "19882022", false}, {"title", "", true}};
    for (const auto& [kind, origin, isTold] : cases) {
        Deck made = deck().slide().tagged(TagKey::slideType, kind).textBox("Tagged");
        asUnit(made, "f", "1", {{TagKey::templateIndex, origin}});
        // Each slide keeps its entry in the list; one that is not told has an empty map there.
        EXPECT_EQ(collectSlidesTemplateInfo(&made.presentation()).first().toMap().isEmpty(), !isTold) << kind << origin;
    }
}

TEST_F(MatchInfo, bearsBrokenReadings)
{
    const Deck made = deck().slide().textBox("Short");
    // Holds shape ids that don't exist, a range far past the text, a reversed one, indexes that
    // are no numbers, a merge group of missing positions, and a second reading that is no object.
    const QString readings = QString(R"([{"shapes": [
        {"label": {"OVO_VQ_UNIT_TYPE": "d"}, "shape_id": [999]},
        {"label": {"OVO_VQ_UNIT_TYPE": "b"}, "shape_id": [998, 997], "text_range": [[[0, 4, 1]]]},
        {"label": {"OVO_VQ_UNIT_TYPE": "l_h_a", "OVO_VQ_UNIT_INDEX": "x"}, "shape_id": [%1],
         "text_range": [[[40, 900, 1], [-7, -9, 1]]]},
        {"label": {"OVO_VQ_UNIT_TYPE": "f", "OVO_VQ_UNIT_INDEX": "y"}, "shape_id": [%1],
         "text_range": [[[0, 2, 1, {"split": true}], [3, 5, 2]]], "merge_textrange_idxs": [[5, -1]]}]}, 7])")
                                 .arg(made.lastShape().id());
    const QVariant info =
        infosOf(made.on(1), storeOf(made.on(1), QJsonDocument::fromJson(readings.toUtf8()).array())).last();
    EXPECT_FALSE(at(info, "pic").isValid());
    // Neither position 5 nor -1 exists, so no letters are added up. Taking off one for the mark
    // leaves -1, and the outline entries are missing.
    EXPECT_EQ(at(info, "txt/txtOutline/0/paragraphs/0"), (QVariantMap{{"text_count", -1}}));
    // The merged entry comes first, then the two ranges. Both ends of a range count, so 3 to 5 is
    // three characters, of which the last is the mark.
    EXPECT_EQ(textAt(info, "txt/txtOutline/0/paragraphs/2/text_count"), "2");
}

TEST_F(MatchInfo, aMarkChangesOnlyTheTypeOfItsUnit)
{
    const Deck made = deck().slide().picture(plainImage(Qt::red)).picture(plainImage(Qt::blue));
    const QString logo = QString::number(made.shape(1, 1).id());
    const QString photo = QString::number(made.shape(1, 2).id());
    // Marks are keyed by the id of a shape as text. Only the first picture gets one.
    QVariantMap marks{{logo, QVariantMap{{"type", "logo"}}}};
    // Nothing has been recognized yet, so there is no unit to mark.
    EXPECT_FALSE(operations().applyShapeTypeMarks(marks));

    // Begins without a store; the recognition stored below is the one that the marks are applied
    // to.
    const KRecognitionStoreScope scope(nullptr);
    // Properties of the second picture, which has no mark and must keep them.
    const QJsonObject known{{"picture_type", "scenery"}, {"bHighLight", true}, {"layerLevel", "2"}};
    ASSERT_EQ(operations().storeStructureRecognition(
                  &made.on(1),
                  {reading("normal", {unit("d", "1", made.shape(1, 1)), unit("d", "2", made.shape(1, 2), known)})}),
              S_OK);
    EXPECT_TRUE(operations().applyShapeTypeMarks(marks));
    // The call also fills the map it was given: the unmarked picture is now in it, with its known
    // type.
    EXPECT_EQ(textAt(marks, photo + "/type"), "scenery");
    const BeautifyUnitExtInfo other = currentRecognition().currentUnit().units[1];
    EXPECT_TRUE(other.pictureType == "scenery" && other.highlight && other.layerLevel == "2");

    const QVariant info = infosOf(made.on(1), recognitionStore()).last();
    // Each count is 1, and the two are joined as text. The logo has left the pictures for a group
    // of its own.
    EXPECT_EQ(textAt(info, "pLg/cnt") + textAt(info, "pic/cnt"), "11");
    QJsonObject request;
    operations().exportSlideRecData(request);
    const QVariantList tags = at(request.toVariantMap(), "slideRecData/0/units/0/tags").toList();
    // The changed type also reaches the exported data, as the tag of the first unit.
    EXPECT_TRUE(tags.contains(QVariantMap{{"key", TagKey::unitType}, {"value", "j"}}));
}

TEST_F(MatchInfo, theLastRecognitionGoesAlongWithRequests)
{
    operations().setRecognitionJson(QJsonDocument(QJsonObject{{"id", 256}}));
    const QByteArray lines = decodeSixBit(buildEncryptedRequestParams("{}", {}));
    // Cleared before the check, so that the recognition does not go along with requests of later
    // tests.
    operations().setRecognitionJson({});
    EXPECT_TRUE(lines.contains("recognizejson={\"id\":256}\r\n"));
}
