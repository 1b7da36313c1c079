#include "host/document/design.h"
#include "host/document/tags.h"
#include "host/document/transactiontool.h"
#include "host/runtime/recentfiles.h"
#include "host/runtime/sixbit.h"
#include "host/shell/widgets/dialogs.h"
#include "host/testing/belongings.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/pageapi/pageapi_test.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/kscenenotifyfilter.h"
#include "zenpando/document/base/tag_keys.h"

#include <QMetaMethod>
#include <QTextCodec>

using BEAUTIFYDOCUMENT::currentRecognition;

namespace
{

const QString RecognitionPath = "/proxy/orvik/api/recognition/api/recognition/upinfo";

std::string compact(const QJsonValue& value)
{
    const QByteArray list = QJsonDocument(QJsonArray{value}).toJson(QJsonDocument::Compact);
    return value.isUndefined() ? "none" : list.mid(1).chopped(1).toStdString();
}

QList<QByteArray> pageSlots()
{
    QList<QByteArray> names;
    const QMetaObject& api = KxSmartBeautifyJsApiBase::staticMetaObject;
    for (int index = KxBeautifyDocumentJsApi::staticMetaObject.methodOffset(); index < api.methodCount(); ++index)
        if (api.method(index).parameterTypes() == QList<QByteArray>{"KxWebViewJSContext&"})
            names.append(api.method(index).name());
    return names;
}

using DocumentPageApi = WithPageApi;

} // namespace

TEST_F(DocumentPageApi, answersWithAndWithoutADocument)
{
    const struct {
        const char* slot;
        const char* with;
        const char* without;
    } cases[] = {
        {"getSlideCount", "3", "-1"},
        {"getSlideIndex", "1", "-1"},
        {"getHasActiveSlide", R"({"hasActiveSlide":true})", R"({"hasActiveSlide":false})"},
        {"getCurDocumentInfo", R"({"masterCnt":1,"slideCnt":3})", "{}"},
        {"getTemplateInfo", R"({"templateCate":"diagram","templateIndex":"20205081"})", "none"},
        {"getAllUsedTemplateCatIdx", R"([{"cat":"custom","tdx":"20205081"}])", "[]"},
        {"getPreferTemplateScreenType", "2", "2"},
        {"getDiagramInfo", "{}", "{}"},
        {"isUseSourceFormatApplyDiagram", "false", "false"},
        {"hasOnlineDiagramInfo", "false", "false"},
        {"getRecentDiagram", "none", "none"},
        {"getCommonProperty", "none", "none"},
        {"getSystemColorScheme", "none", "none"},
        {"canShowCustomColorDlg", "none", "none"},
        {"modifyOrdeleteCustomScheme", "none", "none"},
        {"c64Encode", "none", "none"},
        {"getSystemfontScheme", R"({"fontDatas":[]})", R"({"fontDatas":[]})"},
        {"isFontExist", R"({"isExist":false})", R"({"isExist":false})"},
        {"openPicSelect", R"({"filename":"","is_ok":false})", R"({"filename":"","is_ok":false})"},
        {"startTypesetting", R"({"result":-1})", R"({"result":-1})"},
        {"beginPreview", R"({"result":false})", R"({"result":false})"},
        {"insertOnlineSlideByUrl", "none", "none"},
    };
    for (const auto& one : cases)
        EXPECT_EQ(compact(page->ask(one.slot)), one.with) << one.slot;
    closeActiveDocument();
    for (const auto& one : cases)
        EXPECT_EQ(compact(page->ask(one.slot)), one.without) << one.slot;
    EXPECT_EQ(page->ask("getCurrentThemeColor"), QJsonArray());
    EXPECT_EQ(page->askLater("startTypesetting")["result"], 0);
    EXPECT_EQ(page->askLater("getStructureRecognise", {{"recognise", true}})["result"], "0");
}

TEST_F(DocumentPageApi, noSlotIsHarmedByWrongArguments)
{
    const auto callAll = [&] {
        for (const QVariant& wrong : {QVariant(), QVariant(-7), QVariant("../x"), QVariant(QVariantList{1, "a"})}) {
            QVariantMap arguments;
            for (const char* key : {"url",    "cat",          "callback",      "key",          "value",
                                    "data",   "action",       "cmdType",       "themeName",    "themeId",
                                    "colors", "fonts",        "fontName",      "maxCount",     "colorSchemeType",
                                    "origin", "imgAreaWidth", "imgAreaHeight", "isFontScheme", "scheme"})
                if (wrong.isValid())
                    arguments.insert(key, wrong);
            for (const QByteArray& slot : pageSlots())
                // A window that waits for its user, and a slide that needs no arguments.
                if (!QByteArrayList{"openFullTextBeautifyDlg", "insertBlankSlide"}.contains(slot) ||
                    !getActivePresentation())
                    page->ask(slot, arguments);
        }
        idle();
    };
    ASSERT_GT(pageSlots().size(), 50);
    const Deck user = open(deck().slide().textBox("Words").saved());
    const QByteArray before = user.saved();
    callAll();
    EXPECT_EQ(user.saved(), before);
    closeActiveDocument();
    closeActiveDocument();
    callAll();
}

TEST_F(DocumentPageApi, namesTheTemplateOfItsOwnSlideFirst)
{
    Deck built = deck();
    for (const auto& [category, index] : {std::pair{"custom", "12"}, {"diagram", "3"}, {"basetag", "5"}})
        built.slide()
            .tagged(TagKey::beautifyFlag, "#vq#")
            .tagged(TagKey::templateCategory, category)
            .tagged(TagKey::templateIndex, index);
    built.on(1).master()->tags().remove(TagKey::beautifyFlag); // or its template would count
    open(built.saved());
    QObject command;
    command.setProperty("relatedSlideIndex", 3);
    page->setCommand(&command);

    EXPECT_EQ(page->ask("getSlideIndex"), 3);
    EXPECT_EQ(compact(page->ask("getSelectedSlideTemplateCatIdx")), R"({"cat":"basetag","tdx":"5"})");
    EXPECT_EQ(compact(page->ask("getAllUsedTemplateCatIdx")),
              R"([{"cat":"basetag","tdx":"5"},{"cat":"custom","tdx":"12"}])");
}

TEST_F(DocumentPageApi, commonPropertiesBelongToOneOpenDocument)
{
    const auto value = [&] { return HeardPageApi(&container).ask("getCommonProperty", {{"key", "k"}}); };
    page->ask("setCommonProperty", {{"key", "k"}, {"value", 3}});
    for (int round = 0; round < 2; ++round) {
        open(deck().slide().saved());
        EXPECT_TRUE(value().isNull());
        page->ask("setCommonProperty", {{"key", "k"}, {"value", 4}});
        closeActiveDocument();
    }
    EXPECT_EQ(value(), 3);
}

TEST_F(DocumentPageApi, aRecognitionIsStoredForItsOwnSlideOrNone)
{
    const Deck user = open(readFile(sampleTalk()));
    const auto nothing = [] {};
    const struct {
        QJsonObject answer;
        std::function<void()> meanwhile;
        const char* code;
    } cases[] = {
        {{}, nothing, "2000"},
        {{{"body", QJsonObject{{"code", "4001"}}}}, nothing, "4001"},
        {{{"body", "no JSON"}}, nothing, "0"},
        {{{"status", 500}}, nothing, "1002"},
        {{}, [&] { user.on(4).moveTo(1); }, "2000"},
        {{}, [&] { user.shape(4, 1).setLeft(1); }, "0"},
        {{}, [&] { user.on(4).remove(); }, "0"},
    };
    for (const auto& one : cases) {
        _Slide& slide = user.on(4);
        slide.select();
        bend(RecognitionPath, one.answer);
        page->ask("getStructureRecognise", {{"callback", "read"}});
        one.meanwhile();
        EXPECT_EQ(page->await("read"), QStringList(QString(R"({"result":"%1"})").arg(one.code)));
        EXPECT_EQ(currentRecognition().slide(), one.code == QString("2000") ? &slide : nullptr) << one.code;
    }

    const int asked = seen(RecognitionPath).size();
    open(deck().slide().saved());
    EXPECT_EQ(page->askLater("getStructureRecognise")["result"], "0");
    EXPECT_EQ(seen(RecognitionPath).size(), asked);
}

TEST_F(DocumentPageApi, sealsWhatPagesSendOn)
{
    open(deck().slide().textBox("A b.c").saved());
    addRecentFile("/talks/older.pptx");
    addRecentFile("/talks/newer.pptx");
    const QString sealed = page->ask("getRecommendedFiles", {{"maxCount", 0}})["data"].toString();
    const QJsonDocument payload = QJsonDocument::fromJson(decodeSixBit(sealed.toLatin1()));
    EXPECT_EQ(compact(payload["curContent"]),
              R"({"curContentAfter":[],"curContentBefore":["Abc"],"curTitle":["deck1.pptx"]})");
    EXPECT_EQ(payload["docNames"].toArray().size(), 1);
    EXPECT_EQ(payload["docNames"][0]["name"], "newer.pptx");

    EXPECT_EQ(decodeSixBit(page->ask("c64Encode", {{"data", "图"}}).toString().toLatin1()), "图");
    const QString encrypted = page->ask("encryptData", {{"a", 1}})["encrypt_data"].toString();
    EXPECT_EQ(QByteArray::fromBase64(encrypted.toLatin1()).size(), 256);
}

TEST_F(DocumentPageApi, aChosenPictureKeepsEveryLetterOfItsName)
{
    const QString path = "/pictures/图 한ß.png";
    queueDialogAnswer(path);
    const QJsonValue answer = page->ask("openPicSelect");
    EXPECT_EQ(answer["is_ok"], true);
    const QByteArray encoded = answer["filename"].toString().toLatin1();
    EXPECT_TRUE(encoded.startsWith("%2Fpictures%2F%CD%BC%20"));
    EXPECT_EQ(QTextCodec::codecForName("GB18030")->toUnicode(QByteArray::fromPercentEncoding(encoded)), path);
}

TEST_F(DocumentPageApi, stepsOfOpenDocumentsAreRelayedUnlessBlocked)
{
    ASSERT_TRUE(waitUntil([] { return ZenPandoManager::instance()->sceneNotifyFilter(); }, PatientMs));
    KSceneNotifyFilter* documents = ZenPandoManager::instance()->sceneNotifyFilter();
    QString heard;
    const QObject listener;
    QObject::connect(documents->sceneEvent(), &KSceneEvent::transactionStart, &listener, [&] { heard += 's'; });
    QObject::connect(documents->sceneEvent(), &KSceneEvent::transactionCommit, &listener, [&] { heard += 'c'; });
    QObject::connect(documents->sceneEvent(), &KSceneEvent::transactionUndo, &listener, [&] { heard += 'u'; });
    QObject::connect(documents, &KSceneNotifyFilter::onDocBeforeClose, &listener, [&] { heard += 'x'; });
    const Deck user = open(deck().slide().shape().saved());
    const auto stepAndUndo = [&] {
        heard.clear();
        user.tool().begin();
        user.shape(1, 1).setLeft(77);
        user.tool().commit("Move");
        user.tool().undo();
        return heard;
    };
    {
        const KSceneEventBlocker outer(KSceneEvent::BlockCommit);
        {
            const KSceneEventBlocker inner(KSceneEvent::BlockCommit | KSceneEvent::BlockUndo | KSceneEvent::BlockStart);
            EXPECT_EQ(stepAndUndo(), "");
        }
        EXPECT_EQ(stepAndUndo(), "su");
    }
    EXPECT_EQ(stepAndUndo(), "scu");
    closeActiveDocument();
    EXPECT_EQ(heard, "scux");
}
