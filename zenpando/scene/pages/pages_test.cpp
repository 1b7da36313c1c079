/*
 * Tests what scene pages rely on: the list of colours, the page that "EditDesign" opens for a
 * slide, the single answer to an insertion, and the source remembered for a presentation. Tests
 * that need slides build their decks in code and tag them as the program would. The insertion test
 * sends the service's signals itself, so nothing has to be downloaded for it.
 */
#include "host/shell/kxview.h"
#include "zenpando/beautify/newslide/konlinenewslidedataservice.h"
#include "zenpando/beautify/pageapi/pageapi_test.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/scene/pages/kscenebeautifypomraassistant.h"
#include "zenpando/scene/pages/kscenecolorschemetool.h"
#include "zenpando/scene/pages/kxdefaultpagejsapi.h"
#include "zenpando/scene/pages/scenedialog_test.h"

namespace
{

// Catches what would go to JavaScript. It keeps only the texts for "inserted", the callback that
// the test names, so that other messages to the page don't disturb the count.
class HeardDefaultPage : public KxDefaultPageJsApi
{
public:
    using KxDefaultPageJsApi::KxDefaultPageJsApi;
    void callbackToJS(const QString& function, const QString& text, bool) override
    {
        if (function == "inserted")
            told.append(text);
    }
    QStringList told;
};

} // namespace

class ScenePages : public WithPageApi
{
};

TEST_F(ScenePages, offerTheColoursOfTheThemeFirst)
{
    KSceneColorSchemeTool tool;
    EXPECT_EQ(tool.colorSchemeListJson().size(), 541);
    // The tool has no colours under "0" until colorSchemesForPage has run; after that call the
    // same id gives the six checked below.
    EXPECT_EQ(tool.colorsById("0"), QStringList());
    EXPECT_EQ(tool.colorsById("3").first(), "#a100ff");
    // An id without a scheme gives an empty list, which KTimelineDataService::recolor takes as a
    // sign to leave the slide alone.
    EXPECT_EQ(tool.colorsById("7"), QStringList());
    const QJsonArray groups = QJsonDocument::fromJson(tool.colorSchemesForPage().toUtf8()).array();
    ASSERT_EQ(groups.size(), 3);
    EXPECT_EQ(groups[0]["list"][0]["colors"].toVariant().toStringList(), tool.colorsById("0"));
    EXPECT_EQ(tool.colorsById("0").size(), 6);
}

TEST_F(ScenePages, openForWhatTheSlideShows)
{
    // Slide 1 is tagged as a title, 2 stays empty, 3 gets two diagrams of one item each, with
    // template indexes 5 and 6, and 4 gets a text tagged as part of a timeline.
    Deck made = deck().slide().tagged("OVO_VQ_SLIDE_TYPE", "title").textBox("The garden's year").slide().slide();
    for (const char* diagram : {"5", "6"})
        made.textBox("Dig")
            .tagged("OVO_VQ_BEAUTIFY_FLAG", "#vq#")
            .tagged("OVO_VQ_UNIT_TYPE", "l_h_a")
            .tagged("OVO_VQ_UNIT_INDEX", "1_1_1")
            .tagged("OVO_VQ_TEMPLATE_INDEX", diagram);
    made.slide(); // with a timeline from elsewhere
    made.textBox("1999")
        .tagged("OVO_VQ_BEAUTIFY_FLAG", "#vq#")
        .tagged("OVO_VQ_UNIT_TYPE", "m_h_a")
        .tagged("OVO_VQ_UNIT_INDEX", "1_1_1")
        .tagged("OVO_VQ_UNIT_TIMELINE_IDINGROUP", "a1");
    open(made.saved());
    KCommand* command = BEAUTIFYDOCUMENT::findHostCommand("EditDesign");
    ASSERT_TRUE(command);
    // Slide 3 has to come last, since the check after the loop reads the "diagramID" that the last
    // trigger left on the command.
    for (const auto& [slide, page] :
         {std::pair(1, "sectionTitle"), {2, "null"}, {4, "normal"}, {3, "stripeEnum"}}) {
        presentation().slides().item(slide)->select();
        if (slide == 3)
            presentation().slides().item(slide)->shapes().item(1)->select();
        command->trigger();
        KxSceneBeautifyWebDialog* dialog = openSceneDialog();
        ASSERT_TRUE(dialog);
        // The page API isn't there at once when the dialog opens, so its model can only be read
        // after this wait.
        waitUntil([&] { return dialog->webWidget()->jsApi() != nullptr; }, PatientMs);
        EXPECT_EQ(dialog->webWidget()->jsApi()->property("modelType").toString().toStdString(), page);
        EXPECT_EQ(command->property("relatedSlideIndex"), slide);
        dialog->close();
        turn(2);
    }
    EXPECT_EQ(command->property("diagramID"), "diagram*5**l*1"); // the selected one, and not the last
}

TEST_F(ScenePages, hearOfTheirOwnInsertionOnce)
{
    open(deck().slide().saved());
    HeardDefaultPage page(&container);
    KOnlineNewSlideDataService* service = ZenPandoManager::instance()->getOnlineNewSlideDataService();
    const auto insert = [&](const QVariantMap& arguments) {
        KxWebViewJSContext context(arguments, [](const QJsonValue&) {});
        page.insertMultiOnlineSlideByUrl(context);
    };
    // Empty arguments return before a request begins, so the signal that follows finds no guard
    // and the page hears nothing.
    insert({});
    emit service->applyTemplteFinish(true);
    EXPECT_EQ(page.told, QStringList());

    const QVariantMap wish{{"callback", "inserted"}, {"templateInfos", QVariantList{QVariantMap{{"id", "1"}}}}};
    insert(wish);
    // The first signal ends the insertion and deletes the guard; the second must not add another
    // "1".
    emit service->applyTemplteFinish(true);
    emit service->applyTemplteFinish(true);
    EXPECT_EQ(page.told, QStringList{"1"});
    page.told.clear();
    insert(wish);
    // Cancelling gives the "0". The guard is gone by then, so the success that follows isn't taken
    // for this page's own.
    service->onCancelTemplateDownload();
    emit service->applyTemplteFinish(true); // somebody else's
    EXPECT_EQ(page.told, QStringList{"0"});
}

TEST_F(ScenePages, knowWhereANewPresentationComesFrom)
{
    KSceneBeautifyPomraAssistant sources;
    Deck made = deck().slide().tagged("OVO_VQ_BEAUTIFY_FLAG", "#vq#").slide();
    EXPECT_EQ(sources.documentSource(&made.presentation()), "");
    sources.markSpecialSource(&made.presentation());
    EXPECT_EQ(sources.documentSource(&made.presentation()), "bdnull");
    sources.forgetDocument(&made.presentation());
    EXPECT_EQ(sources.documentSource(&made.presentation()), "");
    // No slide carries the flag here, so marking the presentation must leave its tags as they are.
    Deck plain = deck().slide();
    sources.markSpecialSource(&plain.presentation());
    EXPECT_EQ(plain.on(1).tags().value("OVO_VQ_SPECIAL_SOURCE"), "");
}
