// The module's requests, sent to the real local service.
#include "host/addons/kpluginmanager.h"
#include "host/runtime/folders.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kxlocalstorage.h"
#include "host/runtime/language.h"
#include "host/runtime/settings.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kskin.h"
#include "host/testing/hostfixture.h"
#include "host/testing/httpresponder.h"
#include "zenpando/core/moduleresources.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/file_dialogs.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/kuserprofessionhelper.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/local_folders.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"
#include "zenpando/web/utils/zenbeautifyinfocoll.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QNetworkReply>
#include <QRegularExpression>

#include <sys/stat.h>
#include <zip.h>

class ServiceAccess : public HostFixture
{
protected:
    static QString base() { return getDomainUrlWithPath("pomraapiquarx", ""); }

    static QJsonObject ask(const QString& url, const QVariant& body = {})
    {
        QNetworkRequest request{QUrl(url)};
        request.setRawHeader("Content-Type", "application/json");
        KxNetworkManager* network = KxNetworkManager::instance();
        const QPointer<QNetworkReply> reply =
            body.isNull() ? network->get(request) : network->post(request, KPomraUtils::variantToJson(body));
        QJsonObject answer;
        QObject::connect(reply, &QNetworkReply::finished,
                         [&, reply] { answer = QJsonDocument::fromJson(reply->readAll()).object(); });
        EXPECT_TRUE(waitUntil([&] { return !reply; })) << "the reply stays";
        return answer;
    }

    static int timesAsked(const QString& part)
    {
        int count = 0;
        for (const QJsonValue request : ask(base() + "/standin/seen")["requests"].toArray())
            count += request.toObject()["path"].toString().contains(part);
        return count;
    }

    static void signIn()
    {
        bool isDone = false;
        getPomraCoreLite()->account()->signIn({{"user", "Ada"}}, [&] { isDone = true; });
        ASSERT_TRUE(waitUntil([&] { return isDone; }));
        ASSERT_TRUE(getPomraCoreLite()->account()->isSignedIn());
    }
};

TEST_F(ServiceAccess, signedRequestsAreAcceptedAndChangedOnesRefused)
{
    const QString url = makeApiUrl(ApiPath::SignedFileUrls, ApiProxy::Easy);
    QVariantMap good{{"app_id", "mb_quarx_client"}, {"ids", QVariantList{1000, 1001}}};
    const QString signature = makeRequestSig(good, signingConstant(SigningConstant::Template));
    good.insert("sig", signature);
    QString wrongSignature = signature;
    wrongSignature[7] = wrongSignature[7] == '0' ? '1' : '0';

    const struct {
        const char* name;
        const char* key;
        QVariant value;
        const char* result;
    } cases[] = {
        {"good", "sig", signature, "ok"},
        {"other id", "ids", QVariantList{1000, 1002}, "fail"},
        {"other signature", "sig", wrongSignature, "fail"},
        {"other constant", "sig", makeRequestSig(good, signingConstant(SigningConstant::Storage)), "fail"},
        {"no signature", "sig", "", "fail"},
    };
    for (const auto& one : cases) {
        QVariantMap body = good;
        body.insert(one.key, one.value);
        EXPECT_EQ(ask(url, body)["result"].toString(), one.result) << one.name;
    }
}

TEST_F(ServiceAccess, theServiceReadsWhatWasEncrypted)
{
    const QString url = base() + "/proxy/ai-quibo/text2vec";
    const auto vector = [&](const QString& rawText) -> QJsonValue {
        return ask(url, QVariantMap{{"raw_text", rawText}})["data"].toObject()["vector"];
    };
    const QJsonValue spring = vector(aesEncryptWithBuiltInKey("Spring 标题"));
    EXPECT_EQ(spring.toArray().isEmpty(), false);
    EXPECT_EQ(vector(aesEncryptWithBuiltInKey("标题, SPRING!")), spring);
    EXPECT_NE(vector(aesEncryptWithBuiltInKey("Autumn")), spring);
    EXPECT_FALSE(vector("Spring 标题").isArray());
}

TEST_F(ServiceAccess, addressesFollowTheConfiguration)
{
    HostConfig& config = HostConfig::instance();
    config.set(HostConfig::Section::Domains, "pomraapiquarx", "https://api.example");
    config.set(HostConfig::Section::Domains, "pomraclientweb", "https://web.example");
    config.set(HostConfig::Section::Values, "PANDOBeautify", "ChangeThemeModalPath", "/theme#/modal");
    const struct {
        QString url;
        const char* expected;
    } cases[] = {
        {makeApiUrl(ApiPath::SignedFileUrls, ApiProxy::Easy),
         "https://api.example/proxy/easy/pandov3/fetch/fileurlssig"},
        {makeApiUrl(ApiPath::Match, ApiProxy::Ai), "https://api.example/proxy/orvik/api/easy/pandov3/match"},
        {makeApiUrl(ApiPath::TemplatesInfo, ApiProxy::Ai),
         "https://api.example/proxy/orvik/api/easy/pandov3/sm/fetch/tmplsInfo/bycattdxs"},
        {makeApiUrl(ApiPath::RecordUse, ApiProxy::Easy), "https://api.example/proxy/easy/pandov3/record/use"},
        {makeApiUrl(ApiPath::MultiFeedback, ApiProxy::Ai),
         "https://api.example/proxy/orvik/api/easy/pandov3/multi/feedback/add"},
        {getDomainUrlWithPath("", "/path"), ""},
        {getChangeThemeModalUrl(), "https://web.example/theme#/modal"},
        {KPomraUtils::getDomainUrl("client-mall"), "https://api.example/proxy/client-mall"},
        {KPomraUtils::getDomainUrl("pomraclientweb"), "https://web.example"},
    };
    for (const auto& one : cases)
        EXPECT_EQ(one.url, one.expected);
    config.reset();
}

TEST_F(ServiceAccess, theModuleKnowsItselfAndItsApplication)
{
    EXPECT_EQ(getModuleBaseName(), "zenpando");
    EXPECT_EQ(getModuleFileVersion(), getPluginVersion());
    EXPECT_TRUE(QRegularExpression("^\\d+\\.\\d+\\.\\d+\\.\\d+$").match(getPluginVersion()).hasMatch());
    EXPECT_EQ(getClientVersion(), KDcInfoCDetail::getVersion());
    EXPECT_TRUE(isModuleLoaded(getModuleFilePath()));
    EXPECT_FALSE(isModuleLoaded("absent.so"));
    EXPECT_EQ(getPluginFolder("absent"), "");

    const QString name = QCoreApplication::applicationName();
    for (const auto& [application, tag] :
         {std::pair("TABRO", "zentabro"), {"quarx", "zenquarx"}, {"pando", "zenpando"}}) {
        QCoreApplication::setApplicationName(application);
        EXPECT_STREQ(getModuleAppTag(), tag);
    }
    QCoreApplication::setApplicationName(name);
    EXPECT_EQ(KPomraUtils::makeRmspValue("zenpando"),
              "pc_zenpando_app_" + KDcInfoCDetail::getVersion() + "_local_" + KDcInfoCDetail::getHdid());
    EXPECT_TRUE(QRegularExpression("^[0-9a-f]{32}$").match(KPomraUtils::generateTraceId()).hasMatch());
    EXPECT_TRUE(QRegularExpression("^[A-Z][a-z]{2}, \\d\\d [A-Z][a-z]{2} \\d{4} \\d\\d:\\d\\d:\\d\\d GMT$")
                    .match(httpDateNow())
                    .hasMatch());
    EXPECT_EQ(KDrawHelper::getColorFromTheme("CommonThemePalette", "kd-color-text-white"),
              QColor(Qt::white)); // of our skin package
    EXPECT_FALSE(KPomraUtils::isDarkSkin());
    EXPECT_EQ(KPomraUtils::screenInfo(nullptr), QVariantMap());
}

TEST_F(ServiceAccess, requestsSayWhoAsks)
{
    const auto names = [](const QString& entrance) {
        QNetworkRequest request;
        setZqClientHeaders(request, entrance);
        return request.rawHeaderList();
    };
    const QList<QByteArray> three{"Zq-Client-Type", "Zq-Client-Version", "Zq-Client-Plugin-Version"};
    EXPECT_EQ(names(""), three);
    EXPECT_EQ(names("changelayout"), three + QList<QByteArray>{"Zq-Client-Entrance"});
}

TEST_F(ServiceAccess, loginGoesToServicesOnly)
{
    const QUrl service(base() + "/files/design");
    KDownloadParams signedOut;
    setPomraLoginHeaders(signedOut, "mine=1", service);
    EXPECT_TRUE(signedOut.headers().isEmpty());

    signIn();
    const struct {
        QUrl url;
        bool hasLogin;
    } cases[] = {
        {service, true},
        {QUrl("https://elsewhere.example/file"), false},
        {QUrl("http://elsewhere.example/file"), false},
        {QUrl("http://127.0.0.1:1/file"), false},
        {QUrl("https://127.0.0.1.example/file"), false},
        {QUrl("http://user@127.0.0.1:" + QString::number(service.port()) + "/file"), false},
        {QUrl("file:///etc/passwd"), false},
        {QUrl(), false},
    };
    for (const auto& one : cases) {
        const std::string name = one.url.toString().toStdString();
        QVariantMap headers{{"Accept", "*/*"}};
        applyPomraLoginState(headers, one.url);
        EXPECT_EQ(headers.contains("X-Pop-Token"), one.hasLogin) << name;
        EXPECT_EQ(headers.contains("Cookie"), one.hasLogin) << name;

        KDownloadParams download;
        setPomraLoginHeaders(download, "mine=1", one.url);
        EXPECT_EQ(download.headers().size(), one.hasLogin ? 2 : 0) << name;

        QNetworkAccessManager manager;
        QNetworkRequest request(one.url);
        applyPomraLoginCookies(request, &manager);
        EXPECT_EQ(request.rawHeaderList().size(), one.hasLogin ? 2 : 0) << name;
        EXPECT_EQ(manager.cookieJar()->cookiesForUrl(one.url).size(), one.hasLogin ? 1 : 0) << name;
    }
    EXPECT_EQ(KPomraUtils::getMemberIdentity(), "designs");
    getPomraCoreLite()->account()->signOut();
}

TEST_F(ServiceAccess, loginEndsWithSigningOut)
{
    signIn();
    HttpResponder service; // from here on in place of the services
    service.answers["/easy/a"] = {200, "", {{"Set-Cookie", "node=7"}}};
    const auto sentCookies = [&] {
        KxNetworkManager* network = KxNetworkManager::instance();
        QNetworkRequest request(QUrl(service.url("/easy/a")));
        applyPomraLoginCookies(request, network->networkAccessManager());
        const QPointer<QNetworkReply> reply = network->get(request);
        EXPECT_TRUE(waitUntil([&] { return !reply; }));
        return service.asked.last().headers.value("cookie");
    };
    const QByteArray login = getPomraCoreLite()->account()->cookieText().toUtf8();
    EXPECT_EQ(sentCookies(), login);
    EXPECT_TRUE(sentCookies().contains(login));
    getPomraCoreLite()->account()->signOut();
    EXPECT_EQ(sentCookies(), "node=7");
}

TEST_F(ServiceAccess, usageReportsStayHere)
{
    ZenBeautifyInfoColl reports(nullptr);
    const QString url = reports.address("zq_function", {"video_cover", "hide"});
    ASSERT_TRUE(url.contains("/quarxv6internet/infos.ads?v=D1S1E2&d="));
    const QString query = getPomraBase()->restore(url.section("&d=", 1));
    EXPECT_TRUE(query.startsWith("dm=/2019/quarx/client/app&userid=&action=zq_function&GUID=")) << query.toStdString();
    EXPECT_TRUE(query.endsWith("&workboard=" + QCoreApplication::applicationName() + "&p0=video_cover&p1=hide"))
        << query.toStdString();
    reports.postInfo("zq_function", {});
    idle();
    EXPECT_EQ(timesAsked("infos.ads"), 0);
}

TEST_F(ServiceAccess, picturesAreChosenInTheApplicationsDialog)
{
    KOpenSaveDlgParams params;
    params.setOpenParams({.fileName = "a.png", .options = KOpenSaveDlgParams::NoRecentTab, .canCustom = true});
    QStringList keys;
    QString key, text;
    for (int i = 0; i < params.count(); ++i) {
        params.at(i, &key, &text);
        keys.append(key + '=' + text);
    }
    EXPECT_EQ(keys.join('\n'),
              "Title=Open\nOptions=0x1000000\nFilterIndex=1\nFileName=a.png\nDefaultExt=\nCtl3D=False\n"
              "Filter=\nInitialDir=\nCanCustom=True\nIsShowRecentTab=false");

    queueDialogAnswer(QStringList{"/pictures/a b.png", "/pictures/c.png"});
    EXPECT_EQ(showOpenPictureDialog(true), "/pictures/a b.png|/pictures/c.png");
    EXPECT_EQ(showOpenPictureDialog(false), "");
}

TEST_F(ServiceAccess, textsAreInTheUsersLanguage)
{
    ovrt::i18n::setLanguage("zh_CN");
    const ModuleResources texts;
    EXPECT_EQ(QCoreApplication::translate("zenpando_translate", "Select Picture"), "选择图片");
    ovrt::i18n::setLanguage("en_US");
}

TEST_F(ServiceAccess, pagesShareOneStorage)
{
    ASSERT_TRUE(initWebLocalStorage());
    EXPECT_TRUE(initWebLocalStorage());
    EXPECT_TRUE(webLocalStorage()->webStorageAdd("key", "value", "1"));
    EXPECT_TRUE(QFileInfo::exists(ovrt::dirs::zavuriData() + "/dododivedod/localstorage.db"));
    EXPECT_EQ(QFileInfo(commonSettingsFile()).fileName(), "default.ini");
}

TEST_F(ServiceAccess, archivesStayInTheirFolder)
{
    const QTemporaryDir temporary;
    const auto pack = [&](const char* name, bool isLink) {
        const QString path = temporary.filePath("archive.zip");
        int error = 0;
        zip_t* archive = zip_open(path.toUtf8().constData(), ZIP_CREATE | ZIP_TRUNCATE, &error);
        zip_file_add(archive, "first.txt", zip_source_buffer(archive, "one", 3, 0), 0);
        const zip_int64_t entry = zip_file_add(archive, name, zip_source_buffer(archive, "/etc", 4, 0), 0);
        if (isLink)
            zip_file_set_external_attributes(archive, entry, 0, ZIP_OPSYS_UNIX, (S_IFLNK | 0777u) << 16);
        zip_close(archive);
        return path;
    };
    const struct {
        const char* name;
        bool isLink;
        bool isGood;
    } cases[] = {
        {"folder/second.txt", false, true}, {"../second.txt", false, false},      {"/second.txt", false, false},
        {"a/../../s.txt", false, false},    {"..\\..\\second.txt", false, false}, {"link", true, false},
    };
    int number = 0;
    for (const auto& one : cases) {
        const QString folder = temporary.filePath(QString::number(++number));
        QStringList files;
        EXPECT_EQ(pomraUnzip(pack(one.name, one.isLink), folder, &files), one.isGood) << one.name;
        EXPECT_EQ(files.size(), one.isGood ? 2 : 0) << one.name;
        EXPECT_EQ(QFileInfo::exists(folder + "/first.txt"), one.isGood) << one.name;
    }
    EXPECT_FALSE(QFileInfo::exists(temporary.filePath("second.txt")));
    EXPECT_FALSE(QFileInfo::exists(temporary.filePath("s.txt")));
}

// An installation without other add-ons, and the module not loaded.
TEST(WithoutNeighbours, answersAreNeutral)
{
    const TestRuntime runtime;
    const QUrl url("https://api.example/");
    HostConfig::instance().set(HostConfig::Section::Domains, "pomraapiquarx", "https://api.example");
    QVariantMap headers;
    applyPomraLoginState(headers, url);
    KDownloadParams download;
    setPomraLoginHeaders(download, "mine=1", url);
    EXPECT_TRUE(headers.isEmpty() && download.headers().isEmpty());
    EXPECT_EQ(KPomraUtils::getMemberIdentity(), "");
    EXPECT_EQ(KPomraUtils::generateTraceId().size(), 32);
    EXPECT_FALSE(pomraUnzip(runtime.user("a.zip"), runtime.user("a")));
    EXPECT_EQ(KxNetworkManager::instance(), nullptr);
    EXPECT_FALSE(initWebLocalStorage());
    EXPECT_EQ(getPluginVersion(), "");
    KPomraUtils::registerLocalUrlConfig("absent"); // nor is the root of the disk registered
    EXPECT_EQ(ovolite::GetLocalUrlConfigMgr()->folder("absent"), "");
    EXPECT_EQ(KUserProfessionHelper().professionText(), "_");
}

class Profession : public ServiceAccess
{
protected:
    static constexpr qint64 Week = 7 * 24 * 60 * 60 * 1000LL;

    static int queries() { return timesAsked("profession_v2"); }

    // Stored as after an answer of that time.
    static void store(const QStringList& groups, qint64 age)
    {
        const qint64 timestamp = QDateTime::currentMSecsSinceEpoch() - age;
        const QString tag = getPomraBase()->protect("painter");
        QStringList stored;
        for (const QString& group : groups)
            stored.append(getPomraBase()->protect(group));
        const QString text = (stored.size() == 1 ? stored.first() : QString()) + tag + QString::number(timestamp);
        ovrt::KPluginsSettings settings;
        settings.beginGroup("kuserprofession");
        settings.setValue("timestamp", timestamp);
        settings.setValue("groups", stored);
        settings.setValue("tag", tag);
        settings.setValue("md5", QString::fromLatin1(md5Hex(text.toUtf8())).toUpper());
    }
};

TEST_F(Profession, isAskedOnceAndKept)
{
    KUserProfessionHelper* helper = KUserProfessionHelper::instance();
    EXPECT_EQ(helper->professionText(), "_");
    EXPECT_EQ(helper->professionText(), "_");
    idle();
    const QString text = helper->professionText();
    EXPECT_TRUE(QRegularExpression("^[a-z]+_[a-z;]+$").match(text).hasMatch()) << text.toStdString();
    EXPECT_EQ(KUserProfessionHelper().professionText(), text); // from the settings
    idle();
    EXPECT_EQ(queries(), 1);
}

TEST_F(Profession, onlyAnUntouchedFreshStoreCounts)
{
    const auto change = [](const char* key, const QVariant& value) {
        ovrt::KPluginsSettings().setValue(QStringLiteral("kuserprofession/") + key, value);
    };
    const struct {
        const char* name;
        std::function<void()> prepare;
        bool counts;
    } cases[] = {
        {"fresh", [&] { store({"art;design"}, 0); }, true},
        {"nearly old", [&] { store({"art;design"}, Week - 60000); }, true},
        {"old", [&] { store({"art;design"}, Week + 1); }, false},
        {"two groups",
         [&] {
             store({"art", "design"}, 0);
             change("md5", "wrong");
         },
         false},
        {"other tag",
         [&] {
             store({"art;design"}, 0);
             change("tag", "x");
         },
         false},
        {"other time",
         [&] {
             store({"art;design"}, 0);
             change("timestamp", QDateTime::currentMSecsSinceEpoch() + 5);
         },
         false},
    };
    for (const auto& one : cases) {
        one.prepare();
        const int before = queries();
        KUserProfessionHelper helper;
        EXPECT_EQ(helper.professionText(), one.counts ? "painter_art;design" : "_") << one.name;
        idle();
        EXPECT_EQ(queries() - before, one.counts ? 0 : 1) << one.name;
    }
}

TEST_F(Profession, badAnswersAreNotKeptAndGiveTheServiceARest)
{
    const QString path = "/proxy/pomra/partner.php/api/startup/v2/pro_recommend/profession_v2";
    const QVariantMap bad[] = {
        {{"path", path}, {"body", QVariantMap{{"result", "fail"}, {"data", QVariantMap{{"tag", "x"}}}}}},
        {{"path", path}, {"body", "<html>log in first</html>"}},
        {{"path", path}, {"status", 500}},
    };
    for (const QVariantMap& answer : bad) {
        ask(base() + "/standin/next", answer);
        const int before = queries();
        KUserProfessionHelper helper;
        for (int i = 0; i < 3; ++i) {
            EXPECT_EQ(helper.professionText(), "_");
            idle();
        }
        EXPECT_EQ(queries() - before, 1);
        EXPECT_FALSE(ovrt::KPluginsSettings().contains("kuserprofession/timestamp"));
    }
}
