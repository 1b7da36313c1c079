// New slides as pages ask for them: in the deck's look or in their own, behind the slide that was meant, and gone with
// one undo.
#include "zenpando/beautify/newslide/batch/kxnewslideapplyctrl.h"
#include "zenpando/beautify/newslide/designs/kdesigntemplatedataservice.h"
#include "zenpando/beautify/newslide/konlinenewslidedataservice.h"
#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/beautify/pageapi/pageapi_test.h"
#include "zenpando/beautify/progress/kxbeautifyprogresswidget.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/theme/template/slide/ornaments.h"

#include "host/base/openwork.h"
#include "host/document/design.h"
#include "host/document/ownprompt.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/text/textframe.h"

#include <QApplication>
#include <QPainter>
#include <QTranslator>

namespace
{

const QString fileUrls = QStringLiteral("/proxy/smart-mb/api/smart_mb/v1/file_urls");
const QString batchPath = QStringLiteral("/beautify/mb/sse/newslide/batch_download");

// The first one, whose slides have no look of their own, has no covers.
QVariantMap catalogueSet(int screenType = 2, int number = 1)
{
    const QJsonObject body{{"screenType", screenType}};
    const QString url = getDomainUrlWithPath("pomraapiquarx", "/proxy/orvik/api/easy/pandov3/feature/stylembs");
    const QJsonObject answer = QJsonDocument::fromJson(fetchFromStandIn(url, &body)).object();
    return answer["data"]["slides"][number].toObject().toVariantMap();
}

QVariantMap slideOf(QVariantMap set, const QString& kind, int items = 0)
{
    for (const QVariant& entry : set["sids"].toList()) {
        QVariantMap slide = entry.toMap();
        if (slide["stp"] != kind || slide["items"] != items)
            continue;
        for (const char* key : {"cat", "tdx", "tid", "mid"})
            slide[key] = set[key];
        slide["id"] = slide["sid"];
        return slide;
    }
    return {};
}

} // namespace

class NewSlides : public WithPageApi
{
protected:
    KOnlineNewSlideDataService& service = *ZenPandoManager::instance()->getOnlineNewSlideDataService();

    // The applies that have ended, and how.
    QVector<bool> ends;

    NewSlides()
    {
        QObject::connect(&service, &KOnlineNewSlideDataService::applyTemplteFinish, &window(),
                         [this](bool ok) { ends.append(ok); });
        QObject::connect(&service, &KOnlineNewSlideDataService::downloadTemplateFailed, &window(),
                         [this] { ends.append(false); });
    }

    bool awaitEnd(int count = 1)
    {
        EXPECT_TRUE(waitUntil([&] { return ends.size() >= count; }, PatientMs));
        return !ends.isEmpty() && ends.last();
    }

    QVariantMap fetch(int id, const QString& name)
    {
        const QJsonObject ask{{"ids", QJsonArray{id}}};
        const QByteArray answer = fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", fileUrls), &ask);
        const QJsonValue record = QJsonDocument::fromJson(answer).object()["data"].toArray()[0];
        writeFile(files.filePath(name), fetchFromStandIn(record["mb_url"].toString()));
        return {{"file_name", files.filePath(name)}, {"sid", id}};
    }

    Slides& slides() const { return presentation().slides(); }
};

TEST_F(NewSlides, takeTheDecksLookBehindTheSlideThatWasMeant)
{
    _Slide* second = slides().item(2);
    ASSERT_EQ(second->AddHeadersFooters(second->layout()->GetHeadersFooters(), false), S_OK);
    const int footers = second->GetHeadersFooters().count();
    const std::string before = contentOf(presentation());
    const int designs = presentation().designs().count();
    second->select();
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "text", 3)}, {"showDownloadWindow", false}});
    {
        KUndoTransactionGuard step(presentation().transactionTool(), "Move"); // the user goes on meanwhile
        slides().item(3)->moveTo(1);
        step.setSuccess();
    }
    slides().item(1)->select();
    ASSERT_TRUE(awaitEnd());

    EXPECT_EQ(slides().count(), 4);
    EXPECT_EQ(presentation().designs().count(), designs);
    _Slide* added = slides().item(second->index() + 1);
    EXPECT_EQ(added->tags().value("OVO_VQ_SLIDE_TYPE"), "text");
    EXPECT_EQ(added->design(), second->design());
    EXPECT_EQ(added->GetHeadersFooters().count(), footers); // its neighbour's page number, too
    int prompts = 0;
    for (const Shape* shape : added->shapes().range()) {
        prompts += !ownPrompt(*shape).isEmpty();
        EXPECT_FALSE(shape->textFrame().textRange().text().contains(' ')); // an audience would see it
    }
    EXPECT_GE(prompts, 3);
    presentation().transactionTool().undo();
    presentation().transactionTool().undo(); // the move
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST(SampleTexts, becomePromptsAlsoInGroups)
{
    Deck made = deck().slide();
    const auto add = [&] {
        made.textBox("Date").textBox("Heading");
        return made.on(1).shapes().range().group() ? S_OK : E_FAIL;
    };
    ASSERT_EQ(changeWithPrompts(made.on(1), add), S_OK);
    EXPECT_EQ(ownPrompt(*made.shape(1, 1).groupItems().item(1)), "Date");
}

TEST(SampleTexts, ofAnyLengthBecomePromptsOnAllSlidesOfADeck)
{
    Deck made = deck().slide().textBox("Click here").slide().textBox("Water it");
    const auto add = [&] {
        for (const char* words : {"Click here", "Water it"})
            made.textBox(words).tagged(TagKey::unitType, "l_h_f").tagged(TagKey::unitPresetText, words);
        return S_OK;
    };
    ASSERT_EQ(changeWithPrompts(made.slides().all(), add), S_OK);
    EXPECT_EQ(made.shape(1, 1).textFrame().textRange().text(), "Click here") << "his own words";
    EXPECT_EQ(ownPrompt(made.shape(2, 2)), "Click here");
    EXPECT_EQ(ownPrompt(made.shape(2, 3)), "") << "he has said so on this slide";
}

TEST(SampleTexts, ofSeveralLinesStayWhereTheyStoodBefore)
{
    const QString words = "Click here\rWater it";
    Deck made = deck().slide().textBox(words);
    made.tagged(TagKey::unitType, "l_h_f").tagged(TagKey::unitPresetText, words);
    ASSERT_EQ(changeWithPrompts(made.on(1), [] { return S_OK; }), S_OK);
    EXPECT_EQ(made.shape(1, 1).textFrame().textRange().text(), words);
}

TEST(SampleTexts, areTranslatedInPicturesUnlikeTheUsersOwn)
{
    struct Translator : QTranslator {
        bool isEmpty() const override { return false; }
        QString translate(const char*, const char* text, const char*, int) const override
        {
            return QStringList{"Date", "Heading"}.contains(text) ? QStringLiteral("其他") : QString();
        }
    } translator;
    QCoreApplication::installTranslator(&translator);
    Deck made = deck().slide().textBox("Date");
    ASSERT_EQ(changeForPicture(made.on(1), [&] { return made.textBox("Heading"), S_OK; }), S_OK);
    EXPECT_EQ(made.shape(1, 1).textFrame().textRange().text(), "Date");
    EXPECT_EQ(made.shape(1, 2).textFrame().textRange().text(), "其他");
}

TEST_F(NewSlides, haveNoPageNumberWhenTheOtherSlidesHaveNone)
{
    while (slides().count() > 1)
        slides().item(2)->remove();
    slides().item(1)->setLayoutCode(LayoutTitle);
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "text", 3)}, {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    EXPECT_EQ(slides().item(2)->GetHeadersFooters().count(), 0);
}

TEST_F(NewSlides, haveWordsThatStay)
{
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "endPage")}, {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    const ShapeRange shapes = slides().item(2)->shapes().range();
    const auto thanks = std::ranges::find_if(
        shapes, [](Shape* shape) { return shape->textFrame().textRange().text() == QLatin1String("Thank you"); });
    ASSERT_NE(thanks, shapes.end());
    EXPECT_FALSE(KBeautifyShapeUnit(*thanks).isPresetTextUnchanged()); // nobody may take them for a sample
}

TEST_F(NewSlides, keepTheirOwnLookWhenTheUserWantsIt)
{
    const int designs = presentation().designs().count();
    page->ask("insertOnlineSlide", {{"templateInfo", slideOf(catalogueSet(), "text", 4)},
                                    {"useSourceFormat", true},
                                    {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    EXPECT_EQ(presentation().designs().count(), designs + 1);
}

TEST_F(NewSlides, haveQuietCardsWhereTheDecksSecondBackgroundIsStrong)
{
    _Slide* first = slides().item(1);
    QStringList colors = BEAUTIFYDOCUMENT::themeColorNames(first->master());
    colors[3] = "#a60033";
    ASSERT_EQ(BEAUTIFYDOCUMENT::setThemeSchemeColors(first->master(), QJsonArray::fromStringList(colors)), S_OK);
    first->select();
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "text", 3)}, {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    _Slide* added = slides().item(2);
    const drawing::SchemeColorInterpreter theme = added->themeAgent().interpreter();
    BEAUTIFYDOCUMENT::visitSlideShapeTree(*added, [&](Shape& shape) {
        EXPECT_FALSE(shape.fill() && shape.fill().color().toQColor(&theme).name() == colors[3])
            << shape.name().toStdString();
        return true;
    });
}

TEST_F(NewSlides, standOnTheGroundOfTheDecksContents)
{
    const Deck own = open(deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly).saved());
    const auto ground = [](SlideBase& page) { return page.background().item(1)->fill().color(); };
    const drawing::Color dark = drawing::Color::fromRgb(0xFF001040);
    const drawing::Color light = drawing::Color::fromRgb(0xFFFAFAFA);
    CustomLayout& contents = *own.on(1).layout();
    contents.master()->background().item(1)->setFill(drawing::Fill::solid(dark));
    contents.setFollowMasterBackground(false);
    contents.background().item(1)->setFill(drawing::Fill::solid(light));
    own.on(1).select();
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "text", 3)}, {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    ASSERT_EQ(own.slides().count(), 3);
    EXPECT_EQ(own.on(2).master(), contents.master());
    EXPECT_EQ(ground(own.on(2)), light);
}

TEST_F(NewSlides, takeTheGroundAndTheBandThatTheirNeighboursCarryThemselves)
{
    Deck made = deck();
    for (int number = 1; number <= 2; ++number) {
        made.slide(LayoutTitleOnly).shape("band").at(0, 0, 120, 540).fill(drawing::Color::fromRgb(0xFFA00020));
        made.on(number).setFollowMasterBackground(false);
        made.on(number).background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF101020)));
    }
    const Deck own = open(made.saved());
    own.on(2).select();
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "text", 3)}, {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    _Slide& added = own.on(3);
    EXPECT_EQ(added.background().item(1)->fill(), own.on(2).background().item(1)->fill());
    ASSERT_TRUE(added.shapes().item("band"));
    const drawing::SchemeColorInterpreter theme = added.themeAgent().interpreter();
    for (Shape* shape : added.shapes().range())
        if (!ownPrompt(*shape).isEmpty()) {
            const QColor words = shape->textFrame().textRange().font().color().toQColor(&theme);
            const std::optional<QColor> ground = SlideGrounds(added).behind(shape->frame());
            EXPECT_FALSE(BEAUTIFYDOCUMENT::isTextColorTooClose(words, *ground)) << words.name().toStdString();
        }
}

TEST_F(NewSlides, lookLikeTheContentsBehindAHeadingInAnotherDesign)
{
    constexpr int band = 200;
    Deck made = deck().slide(LayoutSectionHeader).slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    made.on(1).setDesign(*made.presentation().designs().insertCopy(*made.on(1).master()));
    QImage ground = plainImage(Qt::white, 960, 540);
    QPainter(&ground).fillRect(0, 0, band, 540, Qt::darkRed);
    const drawing::PictureAtomPtr picture = drawing::PictureAtom::fromImage(ground);
    for (const int number : {2, 3}) {
        made.on(number).setFollowMasterBackground(false);
        made.on(number).background().item(1)->setFill(drawing::Fill::picture(picture));
        made.on(number).shapes().addTable(3, 3, 240, 140, 680, 300);
    }
    const Deck own = open(made.saved());
    ASSERT_NE(own.on(1).design(), own.on(2).design());
    own.on(1).select();
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "text", 3)}, {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    _Slide& added = own.on(2);
    EXPECT_EQ(added.design(), own.on(3).design());
    EXPECT_EQ(added.background().item(1)->fill(), own.on(3).background().item(1)->fill());
    for (const Shape* shape : added.shapes().range()) {
        EXPECT_FALSE(shape->table());
        EXPECT_TRUE(shape->left() > band && shape->frame().right() < 960) << shape->name().toStdString();
    }
}

TEST_F(NewSlides, haveTheirTitleBesideTheBarOfTheirNeighboursAndNothingBehindTheirWords)
{
    Deck made = deck();
    for (int number = 1; number <= 2; ++number) {
        made.slide(LayoutTitleOnly).shape("bar").fill(drawing::Color::fromRgb(0xFF003090));
        const QRectF title = made.shape(number, 1).frame();
        made.lastShape().setFrame({title.left() + 20, title.top(), 20, title.height()});
        made.shape("disc").at(300, 260, 120, 120).fill(drawing::Color::fromRgb(0xFF003090));
    }
    const Deck own = open(made.saved());
    own.on(2).select();
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(2, 0), "text", 3)}, {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    const Shapes& shapes = own.on(3).shapes();
    ASSERT_TRUE(shapes.item("bar"));
    EXPECT_FALSE(shapes.item("disc"));
    for (const Shape* shape : shapes.range())
        EXPECT_FALSE(shape->isTitle() && shape->frame().intersects(shapes.item("bar")->frame()));
}

TEST_F(NewSlides, haveTheirTitleWhereTheirNeighboursTypedTheirsAndTheirLabel)
{
    constexpr float size = 22;
    const drawing::Color white = drawing::Color::fromQColor(Qt::white);
    Deck made = deck();
    for (int number = 1; number <= 3; ++number) {
        made.slide(LayoutTitleOnly).shape(number, 1).remove();
        made.shape("band").at(0, 0, 960, 60).fill(drawing::Color::fromQColor(Qt::darkBlue));
        made.shape("label").at(20, 512, 300, 24).text("Harwick School");
        made.textBox(QString("Need %1").arg(number)).at(480 - 60 * number, 10, 120 * number, 40);
        Font letters = made.lastShape().textFrame().textRange().font();
        letters.setSize(size);
        letters.setColor(white);
    }
    const Deck own = open(made.saved());
    own.on(3).select();
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(2, 0), "text", 3)}, {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    const ShapeRange shapes = own.on(4).shapes().range();
    const auto title = std::ranges::find_if(shapes, &Shape::isTitle);
    ASSERT_NE(title, shapes.end());
    EXPECT_EQ((*title)->frame().center().x(), 480);
    EXPECT_LT((*title)->frame().bottom(), 60);
    (*title)->textFrame().textRange().setText("Results");
    const TextRange words = (*title)->textFrame().textRange();
    EXPECT_EQ(words.font().size(), size);
    EXPECT_EQ(words.font().color(), white);
    EXPECT_EQ(words.paragraphFormat().alignment(), AlignCenter);
    EXPECT_TRUE(own.on(4).shapes().item("label"));
}

TEST_F(NewSlides, showTheColourOfADeckThatNeverShowsItsThemes)
{
    const QRgb green = 0xFF108040;
    Deck made = deck();
    for (int number = 1; number <= 2; ++number)
        made.slide(LayoutTitleOnly).shape("card").at(100 * number, 200, 300, 200).fill(drawing::Color::fromRgb(green));
    const Deck own = open(made.saved());
    own.on(2).select();
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(2, 0), "text", 3)}, {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    int greens = 0;
    BEAUTIFYDOCUMENT::visitSlideShapeTree(own.on(3), [&](Shape& shape) {
        const drawing::Color color = shape.fill().color();
        EXPECT_FALSE(shape.fill() && color.getScheme() == drawing::Color::Accent1) << shape.name().toStdString();
        greens += shape.fill() && color.base().getRgb() == green;
        return true;
    });
    EXPECT_GT(greens, 0);
}

TEST_F(NewSlides, goNowhereWithoutTheirPlace)
{
    const QVariantMap slide = slideOf(catalogueSet(), "text", 3);
    slides().item(2)->select();
    page->ask("insertOnlineSlide", {{"templateInfo", slide}, {"showDownloadWindow", false}});
    slides().item(2)->remove();
    EXPECT_FALSE(awaitEnd());
    EXPECT_EQ(slides().count(), 2);

    // A slide that the service doesn't know.
    QVariantMap unknown = slide;
    unknown["id"] = unknown["sid"] = 99999999;
    page->ask("insertOnlineSlide", {{"templateInfo", unknown}, {"showDownloadWindow", false}});
    QString reason;
    QObject::connect(&service, &KOnlineNewSlideDataService::downloadFailedWithMessage, &window(),
                     [&](const QString&, const QString& message) { reason = message; });
    EXPECT_TRUE(waitUntil([&] { return !reason.isEmpty(); }, PatientMs));
    EXPECT_EQ(reason, "no record");
    EXPECT_EQ(slides().count(), 2);
}

TEST_F(NewSlides, ofOneSetComeInOneStepAndStandUnderRecent)
{
    const QVariantMap set = catalogueSet();
    const int steps = presentation().transactionTool().undoCount();
    slides().item(3)->select();
    page->ask("insertMultiOnlineSlideByType", {{"templateId", set["tid"]},
                                               {"selectSlideType", QStringList{"sectionTitle", "endPage"}},
                                               {"showDownloadWindow", false}});
    ASSERT_TRUE(awaitEnd());
    ASSERT_EQ(slides().count(), 5);
    EXPECT_EQ(slides().item(4)->tags().value("OVO_VQ_SLIDE_TYPE"), "sectionTitle");
    EXPECT_EQ(slides().item(5)->tags().value("OVO_VQ_SLIDE_TYPE"), "endPage");
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);

    const auto recent = [&](int screenType) {
        QStringList ids;
        for (const QVariant& entry : service.getRecentThumbnails(screenType))
            ids += entry.toMap()["sid"].toString();
        return ids;
    };
    const QStringList expected{slideOf(set, "endPage")["sid"].toString(),
                               slideOf(set, "sectionTitle")["sid"].toString()};
    EXPECT_EQ(recent(2), expected);
    EXPECT_EQ(recent(1), QStringList()); // each form has a list of its own
    EXPECT_EQ(recent(2), expected);
}

TEST_F(NewSlides, onALayoutOfTheDeckNeedNoService)
{
    const CustomLayout* layout = slides().item(1)->master()->layout(2);
    slides().item(1)->select();
    page->ask("insertLocalSlide", {{"templateInfo", QVariantMap{{"layoutId", layout->id()}}}});
    ASSERT_EQ(slides().count(), 4);
    EXPECT_EQ(slides().item(2)->layout(), layout);
    page->ask("insertLocalSlide", {{"templateInfo", QVariantMap{{"layoutId", 12345}}}});
    EXPECT_EQ(slides().count(), 4);
}

TEST_F(NewSlides, givesTheWholeDeckADesignOrNothing)
{
    const std::string before = contentOf(presentation());
    KDesignTemplateDataService& designs = *ZenPandoManager::instance()->getDesignTemplateDataService();
    QVector<bool> applied;
    QObject::connect(&designs, &KDesignTemplateDataService::applyTemplteFinish, &window(),
                     [&](bool ok) { applied.append(ok); });
    const QVariantMap set = catalogueSet(2, 2);
    QVariantMap design = set;
    design["sid"] = set["mid"];
    QVariantList slidesWithout;
    for (int i = 0; i < 3; ++i)
        slidesWithout.append(QVariantMap{{"sid", "0"}});
    page->ask("beautifyDocumentWithMatchTemplate",
              {{"templateInfo", QVariantMap{{"design", set}, {"slides", slidesWithout}}}});
    ASSERT_TRUE(waitUntil([&] { return !applied.isEmpty(); }, PatientMs));
    ASSERT_TRUE(applied.last());
    for (const _Slide* slide : slides().all())
        EXPECT_EQ(slide->master()->tags().value("OVO_VQ_TEMPLATE_INDEX"), set["tdx"].toString());
    presentation().transactionTool().undo();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(NewSlides, canBeReadOnGroundsOfTheirOwnInADarkDesign)
{
    const Deck own =
        open(deck().slide().picture(plainImage(Qt::white)).at(0, 0, 960, 540).textBox("Words on it").saved());
    QVariantMap dark;
    for (int i = 1; dark["name"] != "Midnight" && i < 12; ++i)
        dark = catalogueSet(2, i);
    ASSERT_EQ(dark["name"], "Midnight");
    dark["file_name"] = fetch(dark["mid"].toInt(), "dark.pptx")["file_name"];
    ASSERT_TRUE(ZenPandoManager::instance()->getDesignTemplateDataService()->applyDesignTemplateFromMap(dark));
    const drawing::SchemeColorInterpreter theme = own.on(1).themeAgent().interpreter();
    const QColor words = own.shape(1, 2).textFrame().textRange().font().color().toQColor(&theme);
    const QColor ground = own.painted(1).pixelColor(5, 5); // a plain paper may turn dark with the deck
    EXPECT_FALSE(BEAUTIFYDOCUMENT::isTextColorTooClose(words, ground)) << words.name().toStdString();
}

TEST_F(NewSlides, ofADesignGiveItsFontsToTextsInAFaceOfTheirOwn)
{
    Deck made = deck().slide().textBox("Words in another face");
    made.lastShape().textFrame().textRange().font().setName("Liberation Serif");
    const Deck own = open(made.saved());
    QVariantMap set = catalogueSet(2, 2);
    set["file_name"] = fetch(set["mid"].toInt(), "design.pptx")["file_name"];
    ASSERT_TRUE(ZenPandoManager::instance()->getDesignTemplateDataService()->applyDesignTemplateFromMap(set));
    EXPECT_NE(own.shape(1, 1).textFrame().textRange().font().themeReference(Font::Latin), Font::OwnFace);
}

TEST_F(NewSlides, showTheOrnamentsOfADesignThoughFormerOnesWereHidden)
{
    Deck made = deck().slide();
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 14, 540);
    made.picture(plainImage(Qt::darkGreen)).at(5, 100, 300, 200);
    ASSERT_EQ(theme_template::hideOrnamentsInTheWay(made.on(1)), S_OK);
    const Deck own = open(made.saved());
    ASSERT_EQ(own.on(1).displayMasterShapes(), TriFalse);
    QVariantMap set = catalogueSet(2, 2);
    set["file_name"] = fetch(set["mid"].toInt(), "design.pptx")["file_name"];
    ASSERT_TRUE(ZenPandoManager::instance()->getDesignTemplateDataService()->applyDesignTemplateFromMap(set));
    EXPECT_EQ(own.on(1).displayMasterShapes(), TriTrue);
}

TEST_F(NewSlides, takeAPlainDesignOfTheUsersOwn)
{
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutObject).slide(LayoutTitleOnly);
    Shape& band = *made.on(2).layout()->shapes().addShape("rect", 0, 0, made.on(2).size().width(), 90);
    band.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
    const Deck own = open(made.saved());
    ASSERT_EQ(own.painted(2).pixelColor(5, 5), QColor(Qt::darkBlue));
    QFile plain(files.filePath("plain.pptx"));
    ASSERT_TRUE(plain.open(QIODevice::WriteOnly));
    plain.write(deck().slide().saved());
    plain.close();
    KDesignTemplateDataService& designs = *ZenPandoManager::instance()->getDesignTemplateDataService();
    ASSERT_GE(designs.applyLocalDesignFile(plain.fileName()), S_OK);
    EXPECT_EQ(own.painted(2).pixelColor(5, 5), QColor(Qt::white));
}

TEST_F(NewSlides, keepTheLettersOfACoverLargeInAnotherDesign)
{
    constexpr float large = 60;
    Deck made = deck().slide(LayoutTitle).slide(LayoutObject);
    for (Shape* place : made.on(1).layout()->shapes().range())
        if (place->isTitle())
            place->textFrame().textRange().font().setSize(large);
    made.shape(1, 1).textFrame().textRange().setText("Volcanoes");
    made.shape(1, 2).textFrame().textRange().setText("Ann Lee, 9B");
    const Deck own = open(made.saved());
    ASSERT_EQ(own.shape(1, 1).textFrame().textRange().font().size(), large);
    QVariantMap set = catalogueSet(2, 2);
    set["file_name"] = fetch(set["mid"].toInt(), "design.pptx")["file_name"];
    ASSERT_TRUE(ZenPandoManager::instance()->getDesignTemplateDataService()->applyDesignTemplateFromMap(set));
    EXPECT_NEAR(own.shape(1, 1).textFrame().textRange().font().size(), large, 1);
}

TEST_F(NewSlides, giveACoverOfNothingButWordsTheArtOfTheirDesign)
{
    for (const auto& [hasPhoto, hadBand] : {std::pair(false, false), {true, false}, {false, true}}) {
        Deck made = deck().slide(LayoutTitle);
        if (hadBand)
            made.on(1)
                .layout()
                ->shapes()
                .addShape("rect", 0, 150, 960, 240)
                ->setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
        made.shape(1, 1).textFrame().textRange().setText("Volcanoes");
        made.shape(1, 2).textFrame().textRange().setText("Ann Lee, 9B");
        if (hasPhoto)
            made.picture(plainImage(Qt::darkGreen)).at(600, 60, 320, 420);
        made.slide(LayoutObject);
        for (const int number : {1, 2}) {
            Shape& label = *made.on(number).layout()->shapes().addShape("rect", 30, 505, 300, 24);
            label.setFill(drawing::Fill());
            label.textFrame().textRange().setText("Harwick School");
        }
        const Deck own = open(made.saved());
        QVariantMap set = catalogueSet(2, 2);
        set["file_name"] = fetch(set["mid"].toInt(), "design.pptx")["file_name"];
        ASSERT_TRUE(ZenPandoManager::instance()->getDesignTemplateDataService()->applyDesignTemplateFromMap(set));
        EXPECT_EQ(own.on(1).layout()->name() == "cover with art", !hasPhoto);
        EXPECT_TRUE(own.shape(1, 2).placeholderSource());
        EXPECT_EQ(own.shape(1, 2).textFrame().textRange().text(), "Ann Lee, 9B");
    }
}

TEST_F(NewSlides, giveTheArtAlsoToACoverWhoseTitleIsAnOrdinaryText)
{
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).remove();
    made.textBox("Volcanoes").at(60, 220, 600, 80).lastShape().textFrame().textRange().font().setSize(40);
    made.slide(LayoutObject);
    const Deck own = open(made.saved());
    QVariantMap set = catalogueSet(2, 2);
    set["file_name"] = fetch(set["mid"].toInt(), "design.pptx")["file_name"];
    ASSERT_TRUE(ZenPandoManager::instance()->getDesignTemplateDataService()->applyDesignTemplateFromMap(set));
    EXPECT_EQ(own.on(1).layout()->name(), "cover with art");
    EXPECT_TRUE(own.shape(1, 1).isTitle());
}

TEST_F(NewSlides, leaveALineAboveTheTitleOfACoverThere)
{
    Deck made = deck().slide(LayoutTitle);
    made.shape(1, 1).textFrame().textRange().setText("Volcanoes");
    made.shape(1, 2).textFrame().textRange().setText("Ann Lee, 9B");
    made.textBox("Harwick School").at(60, 60, 300, 30);
    made.slide(LayoutObject);
    const Deck own = open(made.saved());
    QVariantMap set = catalogueSet(2, 2);
    set["file_name"] = fetch(set["mid"].toInt(), "design.pptx")["file_name"];
    ASSERT_TRUE(ZenPandoManager::instance()->getDesignTemplateDataService()->applyDesignTemplateFromMap(set));
    ASSERT_EQ(own.on(1).layout()->name(), "cover with art");
    EXPECT_EQ(own.shape(1, 2).textFrame().textRange().text(), "Ann Lee, 9B");
    ASSERT_EQ(own.on(1).shapes().count(), 3);
    EXPECT_LT(own.shape(1, 3).frame().bottom(), own.shape(1, 2).top());
}

TEST_F(NewSlides, takeTheDesignBackWhenTheLastOfThemCantBeInserted)
{
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    const QVariantMap set = catalogueSet();
    const QVariantMap slide = fetch(slideOf(set, "text", 3)["sid"].toInt(), "slide.pptx");
    QVariantMap design = set;
    design["file_name"] = fetch(set["mid"].toInt(), "design.pptx")["file_name"];
    design["slides"] = QVariantList{slide, QVariantMap{{"file_name", files.filePath("none.pptx")}}};

    KDesignTemplateDataService& designs = *ZenPandoManager::instance()->getDesignTemplateDataService();
    EXPECT_FALSE(designs.applyDesignTemplateFromMap(design));
    EXPECT_TRUE(contentOf(presentation()) == before);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
    design["slides"] = QVariantList{slide, slide};
    EXPECT_TRUE(designs.applyDesignTemplateFromMap(design));
    EXPECT_EQ(slides().count(), 5);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
}

TEST_F(NewSlides, endWithTheirPresentation)
{
    const Deck other = open(deck().slide().slide().saved());
    page->ask("insertOnlineSlide",
              {{"templateInfo", slideOf(catalogueSet(), "text", 3)}, {"showDownloadWindow", false}});
    closeActiveDocument();
    EXPECT_FALSE(awaitEnd());
    EXPECT_EQ(slides().count(), 3);
}

// --- Several at once ---

class SlideBatches : public NewSlides
{
protected:
    KxNewSlideApplyCtrl control;
    QVariantList wishes;
    QStringList kinds;

    SlideBatches()
    {
        const QVariantMap set = catalogueSet();
        for (const auto& [kind, items] : {std::pair("title", 0), {"text", 2}, {"sectionTitle", 0}, {"endPage", 0}}) {
            kinds += kind;
            wishes.append(QVariantMap{{"id", slideOf(set, kind, items)["sid"]},
                                      {"isUserLayout", true},
                                      {"isUserFont", true},
                                      {"isUserColor", true}});
        }
    }

    static KxBeautifyProgressWidget* progress()
    {
        for (QWidget* widget : QApplication::topLevelWidgets())
            if (auto* found = qobject_cast<KxBeautifyProgressWidget*>(widget); found && found->isVisible())
                return found;
        return nullptr;
    }

    QStringList kindsBehind(int number) const
    {
        QStringList found;
        for (int i = number + 1; i <= slides().count(); ++i)
            found += slides().item(i)->tags().value("OVO_VQ_SLIDE_TYPE");
        return found;
    }
};

TEST_F(SlideBatches, standInTheirOrderHoweverTheirFilesArrive)
{
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    slides().item(3)->select();
    const QVariantMap set = catalogueSet();
    // The first file comes last.
    const QJsonObject ask{{"ids", QJsonArray{slideOf(set, "title")["sid"].toInt()}}};
    const QJsonObject file =
        QJsonDocument::fromJson(fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", fileUrls), &ask)).object();
    bend(QUrl(file["data"][0]["mb_url"].toString()).path(), {{"delay", 1500}});
    control.startApply({{"download_mbs", wishes}});
    ASSERT_TRUE(waitUntil([&] { return slides().count() == 7 && !progress(); }, PatientMs));
    EXPECT_EQ(kindsBehind(3), kinds);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    presentation().transactionTool().undo();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(SlideBatches, fillExactlyTheirGapsWithAnotherTry)
{
    slides().item(3)->select();
    bend(batchPath, {{"cutAfter", 700}}); // inside a later line
    control.startApply({{"download_mbs", wishes}});
    ASSERT_TRUE(waitUntil(
        [&] {
            return progress() && progress()->failedCount() > 0 && progress()->currentPage() == progress()->totalPages();
        },
        PatientMs));
    const int first = slides().count();
    EXPECT_LT(first, 7);
    EXPECT_GT(first, 3);
    emit progress()->sigRetryClicked();
    ASSERT_TRUE(waitUntil([&] { return slides().count() == 7; }, PatientMs));
    EXPECT_EQ(kindsBehind(3), kinds);
    EXPECT_EQ(lastBody(batchPath)["download_mbs"].toArray().size(), 7 - first);
}

TEST_F(SlideBatches, canBeStoppedWhileTheServiceIsSilent)
{
    slides().item(3)->select();
    bend(batchPath, {{"delay", 2000}});
    control.startApply({{"download_mbs", wishes}});
    ASSERT_TRUE(waitUntil([&] { return lastBody(batchPath).contains("download_mbs"); }, PatientMs));
    progress()->close();
    runEvents(100);
    EXPECT_FALSE(OpenWork::all().contains("new slides"));
    control.startApply({{"download_mbs", wishes}});
    ASSERT_TRUE(waitUntil([&] { return slides().count() == 7 && !progress(); }, PatientMs));
    EXPECT_EQ(kindsBehind(3), kinds);
}

TEST_F(SlideBatches, takeOnlyTheColoursWhenTheUserWantsThat)
{
    slides().item(3)->select();
    control.startApply(
        {{"download_mbs", QVariantList{QVariantMap{{"id", wishes[1].toMap()["id"]}, {"isUserColor", true}}}}});
    ASSERT_TRUE(waitUntil([&] { return slides().count() == 4 && !progress(); }, PatientMs));
    const QJsonObject wish = lastBody(batchPath)["download_mbs"].toArray()[0].toObject();
    EXPECT_TRUE(wish.contains("theme_color_info"));
    EXPECT_FALSE(wish.contains("theme_font_info"));
    EXPECT_NE(slides().item(4)->design(), slides().item(1)->design());
    EXPECT_EQ(BEAUTIFYDOCUMENT::themeColorNames(slides().item(4)).mid(4, 6),
              BEAUTIFYDOCUMENT::themeColorNames(slides().item(1)).mid(4, 6));
}
