/*
 * Runs the template services from the request to the finished shapes, against a test server.
 * Feature turns the signals of a service into a list of words, can act when one of them is heard,
 * and applies a template by adding a shape named after its file. Tests use bend() to change how
 * the server answers a path, start a request and wait for its end. They then compare the words,
 * the shapes, the cached files, the undo steps and the requests that the server has seen. A wish
 * given to bend() is used up by one request, so its place among the other calls matters.
 */
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/transactiontool.h"
#include "host/runtime/folders.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/kxlocalstorage.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/settings.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/hostfixture.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/online/templates/kpandobeautifymultionlinedataservicebase.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/kxwebviewjsapibase.h"
#include "zenpando/web/pagescripts_test.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/local_folders.h"

#include <QDir>
#include <QFileInfo>

namespace
{
const QString infoPath = QStringLiteral("/proxy/easy/pandov3/fetch/fileurls");
const QString usePath = QStringLiteral("/proxy/easy/pandov3/record/use");

// A feature that adds a shape to the first slide for each file it got, and keeps what its pages would hear.
template<class Base>
class Feature : public Base
{
public:
    Feature()
    {
        QObject::connect(this, &Base::beginDownloadTemplate, [this] { hear("begin"); });
        QObject::connect(this, &Base::updateTemplateDownloadProgress, [this](qlonglong received, qlonglong total) {
            EXPECT_LE(received, total);
            // A total of 1 marks the report that everything is there. Other totals are byte
            // counts, whose number of reports varies, so they are noted as a single "progress".
            if (total == 1)
                hear("all there");
            else if (!heard.contains("progress"))
                hear("progress");
        });
        QObject::connect(this, &Base::downloadTemplateFailed, [this] { hear("failed"); });
        QObject::connect(this, &Base::downloadTemplateSuccessed, [this] { hear("downloaded"); });
        QObject::connect(this, &Base::beginApplyTemplate, [this] { hear("apply"); });
        QObject::connect(this, &Base::applyTemplteFinish, [this](bool ok) { hear(ok ? "applied" : "not applied"); });
        QObject::connect(this, &Base::downloadFailedWithMessage,
                         [this](const QString& result, const QString& message, int state, int wait) {
                             // Both parts are needed: a rate limit may come with the result "ok"
                             // and a state of 2, and is then noted as "refused /2/90".
                             const bool isGood = result == "ok" && state == 0;
                             hear(isGood ? "found"
                                         : QStringLiteral("refused %1/%2/%3").arg(message).arg(state).arg(wait));
                         });
    }

    void request(const QStringList& ids, QObject* asker = nullptr, bool showsWindow = false)
    {
        this->beginRequest(showsWindow, asker);
        start(ids);
    }

    // Waits for the one end of the request, and that nothing follows it.
    bool ends()
    {
        const bool hasEnded = waitUntil([this] { return m_ends > 0; });
        // Gives a second end the time to arrive; the count would then be 2 and the answer false.
        // The exchange sets the count back for the next request.
        runEvents(30);
        return hasEnded && std::exchange(m_ends, 0) == 1;
    }

    using Base::m_deleteCacheKey;
    using Base::m_previewData;

    QStringList heard;
    QMap<QString, std::function<void()>> on; // what to do, once, when that is heard

protected:
    void start(const QStringList& ids);

    void hear(const QString& what)
    {
        heard.append(what);
        // The comparison adds 0 or 1. "applied" and "not applied" both end with the same word,
        // while "apply" doesn't match and is no end.
        m_ends += what == "failed" || what.endsWith("applied") || what.startsWith("refused");
        // The action is taken out of the map before it runs, so it runs once and may itself start
        // a request or set a new action. It comes last, when the word is already noted and
        // counted.
        if (const auto act = on.take(what))
            act();
    }

    bool applyTemplate() override
    {
        _Presentation& presentation = *getActivePresentation();
        // One guard spans the loop, so the shapes of all files belong to one transaction, and
        // setSuccess() is reached only if each file was there.
        KUndoTransactionGuard step(&presentation.transactionTool(), "Feature");
        for (const KMatchTemplateInfo* info : this->templateInfos()) {
            // Looks at the sum as well as the path, so a damaged file isn't applied.
            if (!isTemplateCached(info->localPath, info->md5))
                return false;
            Shape* shape = presentation.slides().item(1)->shapes().addTextBox(0, 0, 99, 20);
            // The name lets shapeNames() tell which templates have arrived, and in what order.
            shape->setName(QFileInfo(info->localPath).fileName());
        }
        step.setSuccess();
        return step.finish() == S_OK;
    }

private:
    int m_ends = 0;
};

template<>
void Feature<KPandoBeautifyOnlineDataServiceBase>::start(const QStringList& ids)
{
    // The first test finds these values again in the record of use, where the text "7" has become
    // the number 7.
    parseTemplateInfo({{"sid", ids.first()}, {"cat", "custom"}, {"tdx", "7"}, {"sdx", 3}});
    // The empty first argument means that no file is known yet, so the service has to ask for it
    // by id.
    downloadOrFetchFileInfo({}, ids.first());
}

template<>
void Feature<KPandoBeautifyMultiOnlineDataServiceBase>::start(const QStringList& ids)
{
    // applyTemplate() goes through all infos, so those of an earlier request must not remain.
    clearTemplateInfos();
    for (const QString& id : ids)
        addTemplateInfo().sid = id;
    downloadOrBulkFetch({}, ids);
}

using OneTemplate = Feature<KPandoBeautifyOnlineDataServiceBase>;
using SeveralTemplates = Feature<KPandoBeautifyMultiOnlineDataServiceBase>;

template<class Base>
struct Signed : Base {
    // Requests for file addresses then go to the path that ends in "sig" and carry a signature.
    bool useSignedRequest() override { return true; }
};
} // namespace

class TemplateServices : public HostFixture
{
protected:
    static QString nameOf(int id) { return QFileInfo(fileOf(id)).fileName(); }

    static QStringList keptFiles()
    {
        // Hidden files are listed too, so that leftovers of a broken download would be noticed.
        return QDir(getOnlineTemplateCacheDir() + "online").entryList(QDir::Files | QDir::Hidden);
    }

    QStringList shapeNames() const
    {
        QStringList names;
        for (const Shape* shape : presentation().slides().item(1)->shapes().range())
            names.append(shape->name());
        return names;
    }
};

TEST_F(TemplateServices, aTemplateComesFromTheServiceIntoTheDocument)
{
    const QStringList before = shapeNames();
    OneTemplate feature;
    feature.request({"1000"});
    // request() returns before anything is reported; the signals come from the event loop.
    EXPECT_TRUE(feature.heard.isEmpty());
    ASSERT_TRUE(feature.ends());
    // The addresses are found before the download begins, and "downloaded" comes before the report
    // that all files are there.
    EXPECT_EQ(feature.heard,
              (QStringList{"found", "begin", "progress", "downloaded", "all there", "apply", "applied"}));
    EXPECT_EQ(shapeNames(), before + QStringList{nameOf(1000)});
    EXPECT_EQ(presentation().transactionTool().undoCount(), 1);
    EXPECT_EQ(lastBody(usePath)["recordInfo"], (QJsonObject{{"category", "custom"}, {"tdx", 7}, {"sdx", 3}}));

    feature.heard.clear();
    // The addresses are asked for again, but the file comes from the cache: "begin", "progress"
    // and "downloaded" are missing, and the server has still seen one file request.
    feature.request({"1000"}); // kept from before
    ASSERT_TRUE(feature.ends());
    EXPECT_EQ(feature.heard, (QStringList{"found", "all there", "apply", "applied"}));
    EXPECT_EQ(seen("/files/").size(), 1);
}

TEST_F(TemplateServices, requestsMayBeSignedOrNotNeeded)
{
    QString log;
    KxLoggerLite::setSink([&log](KxLoggerLite::Level, const QString&, const QString& text) { log += text; });
    Signed<OneTemplate> careful;
    careful.request({"1000"});
    ASSERT_TRUE(careful.ends());
    // The sink writes to a local variable by reference, so it has to go before the test ends.
    KxLoggerLite::setSink({});
    EXPECT_EQ(careful.heard.last(), "applied");
    EXPECT_EQ(seen(infoPath + "sig").size(), 1);
    const QString signature = lastBody(infoPath + "sig")["sig"].toString();
    EXPECT_FALSE(signature.isEmpty());
    // Shows that the request was logged at all; an empty log would pass the checks below without
    // proving anything.
    EXPECT_TRUE(log.contains(infoPath + "sig"));
    // The log blanks signatures by itself, but not the rest of a body or the server's name.
    for (const QString& secret : {signature, QString("mb_quarx_client"), QString("\"ids\""), QString("://")})
        EXPECT_FALSE(log.contains(secret)) << secret.toStdString();

    // The page has the files already.
    const QString url = getDomainUrlWithPath("pomraapiquarx", fileOf(1001));
    // Counted after fileOf(), so that the comparison at the end covers just the two requests that
    // bring their own addresses.
    const int asked = seen(infoPath).size();
    struct Knowing : SeveralTemplates {
        void use(const QString& url)
        {
            beginRequest(false);
            clearTemplateInfos();
            addTemplateInfo().sid = "5";
            // The id inside "extra" matches the sid of the info above, which is how the address
            // finds its template.
            const QVariantMap file{{"storage_url", url}, {"extra", QVariantMap{{"id", "5"}, {"file_key", "key"}}}};
            EXPECT_TRUE(downloadOrBulkFetch({{"lists", QVariantList{file}}}, {}));
        }
    } several;
    several.use(url);
    ASSERT_TRUE(several.ends());
    EXPECT_EQ(several.heard.last(), "applied");
    struct KnowingOne : OneTemplate {
        void use(const QString& url, const QString& md5)
        {
            beginRequest(false);
            EXPECT_TRUE(downloadOrFetchFileInfo({QVariantMap{{"mb_url", url}, {"md_5", md5}}}, {}));
        }
    } one;
    // The file arrives but doesn't have the sum that the page gave, so the request must fail.
    one.use(url, QString(32, '0'));
    ASSERT_TRUE(one.ends());
    EXPECT_EQ(one.heard.last(), "failed");
    EXPECT_EQ(seen(infoPath).size(), asked);
}

TEST_F(TemplateServices, withoutAKeyNothingIsSigned)
{
    const QString path = ovrt::dirs::zavuriData() + "/secrets.json";
    QJsonObject secrets = QJsonDocument::fromJson(readFile(path)).object();
    // Has to happen before the services below are made and asked.
    secrets.remove("sign.template");
    writeFile(path, QJsonDocument(secrets).toJson());
    const auto check = [](auto feature) {
        feature->request({"1000"});
        // Even a failure that is known at once is reported later, not inside request(), so callers
        // see one order of events.
        EXPECT_TRUE(feature->heard.isEmpty());
        EXPECT_TRUE(feature->ends());
        EXPECT_EQ(feature->heard, QStringList("failed"));
    };
    check(std::make_unique<Signed<OneTemplate>>());
    check(std::make_unique<Signed<SeveralTemplates>>());
    // The service must not fall back to a request without a signature.
    EXPECT_EQ(seen(infoPath).size(), 0);
}

TEST_F(TemplateServices, aDeletedServiceLeavesNothingRunning)
{
    for (const char* stage : {"", "begin"}) {
        auto feature = std::make_unique<SeveralTemplates>();
        feature->request({"1000", "1001"});
        // With the empty stage the condition holds at once, and the service is deleted before an
        // answer; with "begin" it is deleted during the download.
        waitUntil([&] { return !*stage || feature->heard.contains(stage); });
        feature.reset();
        idle();
        EXPECT_EQ(keptFiles(), QStringList()) << stage;
    }
}

TEST_F(TemplateServices, faultsEndOnceAndLeaveNothing)
{
    // Looked up before the first bend(), because fileOf() can use up a wish for the addresses.
    const QString file = fileOf(1000);
    // A well-formed answer, but for the id 5 instead of the 1000 that was asked for.
    const QJsonObject other{{"result", "ok"},
                            {"data", QJsonObject{{"fetchResults", QJsonArray{QJsonObject{{"id", 5}}}}}}};
    const QJsonObject limited{{"result", "ok"}, {"data", QJsonObject{{"downState", 2}, {"waitTime", 90}}}};
    const struct {
        const char* name;
        QString path;
        QJsonObject wish;
        QString end;
        // Empty where both services end alike. Only the answer that is cut off differs: one
        // template ends with "failed", several with "refused".
        QString endOfSeveral;
    } cases[] = {
        {"refused",
         infoPath,
         {{"body", QJsonObject{{"result", "fail"}, {"msg", "no record"}}}},
         "refused no record/0/0"},
        {"rate limit", infoPath, {{"body", limited}}, "refused /2/90"},
        {"no JSON", infoPath, {{"body", "<html>"}}, "refused /0/0"},
        {"another template", infoPath, {{"body", other}}, "failed"},
        {"broken server", infoPath, {{"status", 500}}, "failed"},
        {"answer cut off", infoPath, {{"cutAfter", 30}}, "failed", "refused"},
        {"wrong sum", infoPath, {{"wrongMd5", true}}, "failed"},
        {"file gone", file, {{"status", 404}}, "failed"},
        {"file cut off", file, {{"cutAfter", 3000}}, "failed"},
        {"file damaged", file, {{"wrongMd5", true}}, "failed"},
    };
    const QString eventPath = "/events";
    // Sends the event reports to the test server, so that they can be counted below.
    HostConfig::instance().set(HostConfig::Section::Values, "InfoCollect", "server",
                               getDomainUrlWithPath("icquarx", eventPath));
    const QStringList before = shapeNames();
    // The same two services go through all cases, so anything that one fault leaves behind would
    // disturb the next.
    OneTemplate one;
    SeveralTemplates several;
    const auto check = [&](auto& feature, const auto& each, const QString& end) {
        feature.heard.clear();
        bend(each.path, each.wish);
        feature.request({"1000"});
        ASSERT_TRUE(feature.ends()) << each.name << feature.heard.join(", ").toStdString();
        // Compares the beginning only, since "refused" is followed by message, state and waiting
        // time.
        EXPECT_TRUE(feature.heard.last().startsWith(end)) << each.name << feature.heard.join(", ").toStdString();
        // A file that is cut off or has the wrong sum must not stay in the cache, where a later
        // request would find it.
        EXPECT_EQ(keptFiles(), QStringList()) << each.name;
    };
    for (const auto& each : cases) {
        check(one, each, each.end);
        check(several, each, each.endOfSeveral.isEmpty() ? each.end : each.endOfSeveral);
    }
    EXPECT_EQ(shapeNames(), before);
    EXPECT_EQ(presentation().transactionTool().undoCount(), 0);
    idle();
    // Ten cases with two services make 20 failed requests, of which 8 lead to a report.
    EXPECT_EQ(seen(eventPath).size(), 8); // where no file was named, and where the only one didn't come

    // The last case has failed for both services and its wishes are used up, so each retry gets a
    // good answer and adds one shape.
    one.onRetryDownloadTemplate();
    several.onRetryDownloadTemplate();
    EXPECT_TRUE(one.ends());
    EXPECT_TRUE(several.ends());
    EXPECT_EQ(shapeNames(), before + QStringList({nameOf(1000), nameOf(1000)}));

    one.onRetryDownloadTemplate(); // nothing has failed
    runEvents(100);
    // The two shapes are those of the retries above; a retry after a success adds none.
    EXPECT_EQ(shapeNames().size(), before.size() + 2);
}

TEST_F(TemplateServices, lateAnswersCountAndMissingOnesAreGivenUp)
{
    OneTemplate late, silent;
    SeveralTemplates silentToo;
    bend(infoPath, {{"delay", 300}});
    bend(fileOf(1000), {{"delay", 300}}); // uses up the first wish, so that one is made again
    bend(infoPath, {{"delay", 300}});
    late.request({"1000"});
    ASSERT_TRUE(late.ends());
    EXPECT_EQ(late.heard.last(), "applied");

    // One wish for each of the two requests, which then wait at the same time.
    bend(infoPath, Silent);
    bend(infoPath, Silent);
    silent.request({"1001"});
    silentToo.request({"1002"});
    EXPECT_TRUE(silent.ends());
    EXPECT_TRUE(silentToo.ends());
    // No answer at all ends in one plain failure, without "found" or "begin" before it.
    EXPECT_EQ(silent.heard, QStringList("failed"));
    EXPECT_EQ(silentToo.heard, QStringList("failed"));
}

// Whoever cancels, or closes the page that asked, hears no more of it.
TEST_F(TemplateServices, aCancelledRequestIsSilent)
{
    const QStringList before = shapeNames();
    const QString file = fileOf(1000);
    const auto check = [&](auto& feature, const QString& stage, bool closesPage) {
        const std::string name = stage.toStdString() + (closesPage ? ", page closed" : ", cancelled");
        auto page = std::make_unique<KxWebViewJsApiBase>(nullptr);
        // Connects the page with the service, so that its cancel signal arrives there.
        page->connectDataService(&feature);
        feature.heard.clear();
        const auto end = [&] {
            if (closesPage)
                page.reset();
            else
                emit page->cancelDownloadTemplate();
        };
        // The action runs inside the signal of that stage, so the service has to cope with being
        // cancelled while it is still reporting.
        if (!stage.isEmpty())
            feature.on[stage] = end;
        // A file kept from the round before would skip "begin", "progress" and "downloaded", and
        // those stages would never come.
        QFile::remove(getOnlineTemplateCacheDir() + "online/" + QFileInfo(file).fileName());
        feature.request({"1000"}, page.get());
        if (stage.isEmpty())
            end();
        waitUntil([&] { return stage.isEmpty() || feature.heard.contains(stage); });
        idle();
        // Whatever was on its way has settled by now; a further request in the next moments would
        // raise this number.
        const int asked = seen("").size();
        runEvents(100);
        // The stage at which the request was ended must be the last word; with an empty stage
        // nothing is heard.
        EXPECT_EQ(feature.heard.isEmpty() ? QString() : feature.heard.last(), stage) << name;
        EXPECT_EQ(seen("").size(), asked) << name;
        EXPECT_EQ(shapeNames(), before) << name;
        // A complete file may stay in the cache, but under its final name and not as a partial
        // one.
        for (const QString& kept : keptFiles())
            EXPECT_EQ(kept, QFileInfo(file).fileName()) << name;
    };
    OneTemplate one;
    SeveralTemplates several;
    for (const bool closesPage : {false, true}) {
        for (const char* stage : {"", "found", "begin", "progress", "downloaded", "all there"})
            check(one, stage, closesPage);
        for (const char* stage : {"", "begin", "progress", "downloaded", "all there"})
            check(several, stage, closesPage);
    }
}

TEST_F(TemplateServices, anAnnouncedApplyHasItsEnd)
{
    OneTemplate feature;
    // Cancels inside the announcement. Whoever heard "apply" still waits for an end, so here the
    // silence of other cancelled requests doesn't hold.
    feature.on["apply"] = [&] { feature.onCancelTemplateDownload(); };
    feature.request({"1000"});
    ASSERT_TRUE(feature.ends());
    EXPECT_EQ(feature.heard.last(), "not applied");
    EXPECT_EQ(presentation().transactionTool().undoCount(), 0);

    auto page = std::make_unique<QObject>();
    // Closing the page at the same point doesn't stop the work: the template is applied.
    feature.on["apply"] = [&] { page.reset(); };
    feature.request({"1000"}, page.get());
    ASSERT_TRUE(feature.ends());
    EXPECT_EQ(feature.heard.last(), "applied");
}

TEST_F(TemplateServices, everybodyGetsTheOwnAnswer)
{
    const QStringList before = shapeNames();
    OneTemplate first, second, third;
    first.request({"1000"});
    second.request({"1000"}); // the same file
    third.request({"1001"});
    // Replaces the request for 1001, so ends() must count one end for this service and no shape of
    // 1001 may appear.
    third.request({"1002"}); // instead of the one before
    for (OneTemplate* feature : {&first, &second, &third})
        EXPECT_TRUE(feature->ends());
    QStringList names = shapeNames().mid(before.size());
    // The order in which separate services finish isn't fixed, so both lists are sorted.
    names.sort();
    QStringList wanted{nameOf(1000), nameOf(1000), nameOf(1002)};
    wanted.sort();
    EXPECT_EQ(names, wanted);
    // Two services wanted this file at the same time and shared one download.
    EXPECT_EQ(seen(fileOf(1000)).size(), 1);

    // The next request begins inside the answer to the one before.
    bend(infoPath, {{"status", 500}});
    // The chain is 1005, which fails, then 1003, then 1004. Each action runs once, so the second
    // "applied" starts nothing more.
    first.on["failed"] = [&] { first.request({"1003"}); };
    first.on["applied"] = [&] { first.request({"1004"}); };
    first.heard.clear();
    first.request({"1005"});
    // ends() would not do here, as it accepts a single end and this chain has three.
    ASSERT_TRUE(waitUntil([&] { return first.heard.count("applied") == 2; }));
    EXPECT_EQ(first.heard.count("failed"), 1);
    // Skips the three shapes from the first half of the test.
    EXPECT_EQ(shapeNames().mid(before.size() + 3), (QStringList{nameOf(1003), nameOf(1004)}));
}

TEST_F(TemplateServices, manyTemplatesAreAskedForInBatches)
{
    QStringList ids;
    for (int id = 1000; id < 1060; ++id)
        ids.append(QString::number(id));
    SeveralTemplates feature;
    feature.request(ids);
    ASSERT_TRUE(feature.ends());
    EXPECT_EQ(feature.heard.last(), "applied");
    EXPECT_EQ(keptFiles().size(), 60);
    QList<int> sizes;
    for (const QJsonObject& request : seen(infoPath))
        sizes.append(QJsonDocument::fromJson(request["body"].toString().toUtf8())["ids"].toArray().size());
    // The batches may arrive in either order. 60 ids make one full batch of 50 and a rest of 10.
    std::sort(sizes.begin(), sizes.end());
    EXPECT_EQ(sizes, (QList<int>{10, 50}));
    // One event for each template, not for each batch.
    EXPECT_EQ(events.count("pomra_common_res_download"), 60);

    // One template that the service doesn't have, or one refused batch, and nothing is applied.
    const int steps = presentation().transactionTool().undoCount();
    // The file of 1000 is already cached, yet it must not be applied without the other.
    feature.request({"1000", "77"});
    ASSERT_TRUE(feature.ends());
    EXPECT_EQ(feature.heard.last(), "failed");
    // A single wish, so one of the two batches is refused and the other gets its normal answer;
    // the request still has one end.
    bend(infoPath, {{"body", QJsonObject{{"result", "fail"}, {"msg", "belimited"}}}});
    feature.request(ids);
    ASSERT_TRUE(feature.ends());
    EXPECT_EQ(feature.heard.last(), "refused belimited/0/0");
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
}

TEST_F(TemplateServices, lateAppliedTemplatesAreRemembered)
{
    struct Recent : KPandoBeautifyMultiOnlineDataServiceBase {
        QString recentGroupName(int) override { return "recent"; }
        int recentListMaxCount() override { return limit; }
        QStringList load()
        {
            // Reads the list back from the settings, so the checks see what was stored and not
            // what is left in memory.
            loadRecentTemplates(0);
            QStringList found;
            for (const auto& info : m_recentTemplates)
                found.append(info->sid + '/' + QString::number(info->screenType));
            return found;
        }
        void use(const QStringList& ids)
        {
            clearTemplateInfos();
            for (const QString& id : ids) {
                KMatchTemplateInfo& info = addTemplateInfo();
                info.sid = id;
                // Odd ids get 2 and even ids 1, so the pairs show that the type stays with its id:
                // "1/2", "2/1".
                info.screenType = static_cast<char>(1 + id.toInt() % 2);
            }
            recordRecentTemplates();
        }
        using KBeautifyMultiOnlineDataServiceBase::saveRecentTemplates;
        int limit = 12;
    } recent;
    recent.use({"1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11"});
    // A template used again moves to the end and isn't listed twice.
    recent.use({"2"});
    EXPECT_EQ(recent.load().join(' '), "1/2 3/2 4/1 5/2 6/1 7/2 8/1 9/2 10/1 11/2 2/1");
    // Eleven entries and two new ones are 13, one over the limit of 12, so the oldest, 1, drops
    // out.
    recent.use({"12", "13"});
    EXPECT_EQ(recent.load().join(' '), "3/2 4/1 5/2 6/1 7/2 8/1 9/2 10/1 11/2 2/1 12/1 13/2");
    recent.limit = 3;
    // A smaller limit takes effect on saving and keeps the three newest.
    recent.saveRecentTemplates();
    EXPECT_EQ(recent.load().join(' '), "2/1 12/1 13/2");

    ovrt::KPluginsSettings settings;
    // Index 0 holds the oldest entry that is kept.
    EXPECT_EQ(settings.value("zenpando/recent/0/sid"), "2");
}

TEST_F(TemplateServices, theWindowTellsHowItGoes)
{
    const auto page = [this] {
        const auto* shown = window().findChild<KDownloadWindow*>();
        // Null covers a missing window, a hidden one and one whose page can't run scripts yet, so
        // !page() below serves as the sign that the window has closed.
        KxWebViewContainer* view = shown && shown->isVisible() ? shown->webWidget()->webViewContainer() : nullptr;
        return view && view->isScriptReady() ? view : nullptr;
    };
    const auto shows = [&](const QString& text) {
        return waitUntil(
            [&] { return page() && runInPage(*page(), "document.body.innerText").toString().contains(text); }, 20000);
    };
    // Clicks the real button, so the way from the page through the API object to the service is
    // tested as well. Needs a page, so it follows a shows().
    const auto press = [&](const QString& button) {
        page()->executeJavaScript("document.getElementById('" + button + "').click()");
    };
    const QStringList before = shapeNames();
    const QString file = fileOf(1000);
    OneTemplate feature;
    bend(infoPath, {{"status", 500}});
    feature.request({"1000"}, nullptr, true);
    EXPECT_TRUE(shows("The download failed"));
    EXPECT_TRUE(waitUntil([&] { return page()->window()->windowTitle() == "Download"; }));
    // The retry gets its addresses but no file, which keeps the window at 0% until it is
    // cancelled.
    bend(file, Silent);
    press("again");
    EXPECT_TRUE(shows("0%"));
    EXPECT_TRUE(waitUntil([&] { return !seen(file).isEmpty(); })); // else the next request would get that answer
    press("cancel");
    EXPECT_TRUE(waitUntil([&] { return !page(); }));
    idle();
    // The retry adds "found" and the cancel adds nothing. "begin" isn't heard in this request,
    // which shows the window, though the file was asked for.
    EXPECT_EQ(feature.heard, (QStringList{"failed", "found"}));
    EXPECT_EQ(shapeNames(), before);

    const QJsonObject limited{{"downState", 2}, {"waitTime", 90}};
    bend(infoPath, {{"body", QJsonObject{{"result", "fail"}, {"msg", "belimited"}, {"data", limited}}}});
    feature.request({"1000"}, nullptr, true);
    // The 90 seconds are rounded up to whole minutes.
    EXPECT_TRUE(shows("Try again in 2 min."));
    press("again");
    EXPECT_TRUE(waitUntil([&] { return shapeNames().size() == before.size() + 1; }));
    // After a success the window goes away by itself.
    EXPECT_TRUE(waitUntil([&] { return !page(); }));

    // Quotes and a line break would spoil the script if they weren't escaped on the way; the page
    // then shows the break as a space.
    KDownloadWindow::showPage(feature, KDownloadWindow::Page::Busy, "It's \"nearly\"\ndone");
    EXPECT_TRUE(shows("It's \"nearly\" done"));
    KDownloadWindow::showPage(feature, KDownloadWindow::Page::FailedWithMessage,
                              QJsonObject{{"result", "fail"}, {"msg", "daily times exceeded"}});
    EXPECT_TRUE(shows("You have used all downloads for today."));
}

TEST_F(TemplateServices, aUsedUpLimitShowsThePageOfTheCaller)
{
    ASSERT_TRUE(initWebLocalStorage());
    // The service is to delete this entry when the daily limit is used up, but not for a mere rate
    // limit.
    webLocalStorage()->webStorageAdd("kept", "value", "1");
    const auto isKept = [] {
        QString value, time;
        return webLocalStorage()->webStorageGet("kept", value, time);
    };
    const auto dialogs = [this] { return window().findChildren<ovolite::KxCommonWebDialog*>().size(); };
    const QVariantMap info{{"kind", "diagrams"}};
    // The dialog needs both the daily limit and a local page. With a foreign address nothing
    // opens, but the entry is deleted all the same.
    const struct {
        const char* message;
        QString url;
        bool isShown;
        bool isKept;
    } cases[] = {{"belimited", localWebPageUrl(PageLoading), false, true},
                 {"daily times exceeded", "http://elsewhere.example/", false, false},
                 {"daily times exceeded", localWebPageUrl(PageLoading), true, false}};
    for (const auto& each : cases) {
        OneTemplate feature;
        feature.m_deleteCacheKey = "kept";
        feature.m_previewData = {{"url", each.url}, {"info", info}, {"width", 300}, {"height", 200}};
        bend(infoPath, {{"body", QJsonObject{{"result", "fail"}, {"msg", each.message}}}});
        feature.request({"1000"});
        ASSERT_TRUE(feature.ends());
        EXPECT_EQ(feature.heard.last(), QStringLiteral("refused %1/0/0").arg(each.message));
        // Dialogs of earlier rounds would still be counted, but only the last case opens one, so
        // the numbers are 0, 0 and 1.
        EXPECT_EQ(dialogs(), int(each.isShown)) << each.url.toStdString();
        EXPECT_EQ(isKept(), each.isKept) << each.message;
    }
    // The dialog is found after its service is gone, because it belongs to the main window.
    const auto* dialog = window().findChild<ovolite::KxCommonWebDialog*>();
    EXPECT_EQ(dialog->webWidget()->webViewContainer()->property("errorMsg"), "daily times exceeded");
}

// Of some services pages don't hear refusals; the user learns of them all the same.
TEST_F(TemplateServices, aRefusalReachesTheUser)
{
    struct Quiet : OneTemplate {
        bool pageHandlesDownloadFailure() const override { return false; }
    } feature;
    QStringList missing;
    QObject::connect(&feature, &OneTemplate::downloadErrorWithMessage,
                     [&](const QString&, const QString& message) { missing.append(message); });
    // The order matters: "no record" goes out as a signal without a window, then "belimited" opens
    // the window and leaves the list of messages as it was.
    for (const char* message : {"no record", "belimited"}) {
        bend(infoPath, {{"body", QJsonObject{{"result", "fail"}, {"msg", message}}}});
        feature.request({"1000"});
        ASSERT_TRUE(feature.ends());
        EXPECT_EQ(missing, QStringList("no record"));
        EXPECT_EQ(KDownloadWindow::isShownFor(feature), message != QLatin1String("no record")) << message;
    }
    // Runs through the page's cancel signal to cancel(), which hides the window; it still knows
    // its service, but isShownFor() also asks whether it is visible.
    window().findChild<KDownloadWindow*>()->reject(); // as by Escape
    EXPECT_FALSE(KDownloadWindow::isShownFor(feature));
}
