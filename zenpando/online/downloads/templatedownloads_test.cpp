#include "host/runtime/hostconfig.h"
#include "host/testing/hostfixture.h"
#include "zenpando/online/downloads/kbeautifymultionlinedataservicebaseex.h"
#include "zenpando/online/downloads/kxtemplatedownloadrunner.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/online/downloads/templatedownloadrunners.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/web/utils/local_folders.h"

#include <QCryptographicHash>
#include <QFileInfo>
#include <QTcpServer>
#include <QTcpSocket>

class TemplateDownloads : public HostFixture
{
protected:
    struct File {
        QString url;
        QString path; // on the server
        QString md5;
    };
    static File fileOf(int id)
    {
        const QJsonObject question{{"ids", QJsonArray{id}}};
        const QByteArray answer =
            fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", "/proxy/easy/pandov3/fetch/fileurls"), &question);
        const QJsonValue record = QJsonDocument::fromJson(answer)["data"]["fetchResults"][0];
        const QString url = record["mb_url"].toString();
        return {url, QUrl(url).path(), record["md5"].toString()};
    }
    static QString md5Of(const QString& path)
    {
        // toHex writes lower-case digits, so a comparison with the service's checksum holds only
        // if that is lower case too.
        return QCryptographicHash::hash(readFile(path), QCryptographicHash::Md5).toHex();
    }

    // What a pool says, as "name id who".
    struct Heard {
        // The connections keep a pointer to this object, so it must stay where it is and the pool
        // must send nothing after it is gone.
        explicit Heard(TemplateDownloadRunners& pool)
        {
            const auto hear = [this](const char* what, int id, const QObject* who) {
                texts.append(QStringLiteral("%1 %2 %3").arg(what).arg(id).arg(who ? who->objectName() : "nobody"));
            };
            QObject::connect(&pool, &TemplateDownloadRunners::success, [=](int id, const QString& path, QObject* who) {
                // The file must be in place by the time success is sent, since a listener may open
                // it at once.
                EXPECT_TRUE(QFileInfo::exists(path));
                hear("got", id, who);
            });
            QObject::connect(&pool, &TemplateDownloadRunners::failure,
                             [=](int id, QObject* who) { hear("missed", id, who); });
        }
        // The count is of all texts since the start, not of new ones. After the last expected
        // text, events run a little longer, so that a surplus answer makes the wait fail instead
        // of going unnoticed.
        bool wait(int count)
        {
            const bool hasCome = waitUntil([&] { return texts.size() >= count; });
            runEvents(30);
            return hasCome && texts.size() == count;
        }
        QStringList texts;
    };
};

// The first address to ask for t123.dpt gets the plain name, so the order of these calls matters:
// the address under /y/ must come second to be given another.
TEST_F(TemplateDownloads, filesOfOneNameStandSideBySide)
{
    const QString folder = getOnlineTemplateCacheDir() + "online/";
    EXPECT_EQ(onlineTemplateLocalPath("https://a.example/x/t123.dpt"), folder + "t123.dpt");
    // The slash and the dot in the query must not be taken for a folder and an ending.
    EXPECT_EQ(onlineTemplateLocalPath("https://a.example/x/t123.dpt?sign=a/b.c"), folder + "t123.dpt");
    const QString other = onlineTemplateLocalPath("https://a.example/y/t123.dpt");
    EXPECT_NE(other, folder + "t123.dpt");
    EXPECT_TRUE(other.endsWith(".dpt"));
    // The same address must lead to the same path again, or its cached file would not be found.
    EXPECT_EQ(onlineTemplateLocalPath("https://a.example/y/t123.dpt"), other);

    // Names that climb out of the folder, also with backslashes or percent signs, one that is
    // empty, one longer than common file systems take, and one that is only an ending.
    const QString names[] = {"..", "a\\..\\..\\b", "%2e%2e%2fpasswd", "", QString(500, 'x') + ".dpt", ".dpt"};
    QStringList paths;
    for (const QString& name : names) {
        const QString path = onlineTemplateLocalPath("https://a.example/z/" + name);
        EXPECT_EQ(QFileInfo(path).absoluteDir(), QDir(folder)) << name.toStdString();
        EXPECT_FALSE(paths.contains(path));
        // Writing shows that the file system accepts the name.
        writeFile(path, "x");
        EXPECT_TRUE(isTemplateCached(path, {})) << path.toStdString();
        paths.append(path);
    }
}

TEST_F(TemplateDownloads, askersOfOneFileShareItsDownload)
{
    const File file = fileOf(1000);
    TemplateDownloadRunners pool;
    Heard heard(pool);
    QObject ann, ben;
    auto gone = std::make_unique<QObject>();
    ann.setObjectName("Ann");
    ben.setObjectName("Ben");
    // The checksum in capitals must still count as the same file; otherwise the server would see
    // two requests.
    pool.download(3, file.url, file.md5.toUpper(), &ann, true);
    pool.download(7, file.url, file.md5, &ben, true);
    pool.download(8, file.url, file.md5, gone.get(), true);
    pool.download(9, file.url, file.md5, nullptr, true);
    // This asker goes before events run, so 8 is never answered. That differs from 9, which named
    // nobody from the start and does get its answer.
    gone.reset();
    ASSERT_TRUE(heard.wait(3));
    EXPECT_EQ(heard.texts, (QStringList{"got 3 Ann", "got 7 Ben", "got 9 nobody"}));
    EXPECT_EQ(seen(file.path).size(), 1);

    // From the cache, where a damaged file doesn't count.
    pool.download(10, file.url, {}, &ann, true);
    // Even a cached file is not answered inside download(), so the count is still 3 here.
    EXPECT_EQ(heard.texts.size(), 3);
    ASSERT_TRUE(heard.wait(4));
    writeFile(onlineTemplateLocalPath(file.url), "damaged");
    pool.download(11, file.url, file.md5, &ann, true);
    ASSERT_TRUE(heard.wait(5));
    EXPECT_EQ(md5Of(onlineTemplateLocalPath(file.url)), file.md5);
    // One fetch for the four askers and one to replace the damaged file; 10 was served without
    // any.
    EXPECT_EQ(seen(file.path).size(), 2);
}

TEST_F(TemplateDownloads, aSlowFileArrivesAsLongAsSomethingComes)
{
    // 30 pieces at 100 ms each take about 3 s, twice the pool's limit of 1500 ms. The file can
    // only arrive if the limit starts anew with each piece, and the single connection shows that
    // no retry helped.
    constexpr int pieces = 30;
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    const QString address = QString("http://127.0.0.1:%1").arg(server.serverPort());
    HostConfig::instance().setStandInAddress(address); // no other server is spoken to in the clear
    int connections = 0;
    QObject::connect(&server, &QTcpServer::newConnection, [&] {
        ++connections;
        QTcpSocket* socket = server.nextPendingConnection();
        socket->write("HTTP/1.1 200 OK\r\nContent-Length: " + QByteArray::number(pieces * 1000) + "\r\n\r\n");
        // The timer belongs to the socket and ends with it.
        auto* drip = new QTimer(socket);
        QObject::connect(drip, &QTimer::timeout, socket, [socket] { socket->write(QByteArray(1000, 'x')); });
        drip->start(100);
    });
    TemplateDownloadRunners pool(nullptr, 1500);
    Heard heard(pool);
    pool.download(1, address + "/slow.pptx", {}, nullptr, true);
    ASSERT_TRUE(waitUntil([&] { return !heard.texts.isEmpty(); }, 30000));
    EXPECT_EQ(heard.texts, QStringList{"got 1 nobody"});
    EXPECT_EQ(connections, 1);
}

TEST_F(TemplateDownloads, aPoolTriesFourTimes)
{
    const File file = fileOf(1000);
    const struct {
        const char* name;
        QJsonObject wish;
        int limit = 30000; // ms
    } faults[] = {{"refused", {{"status", 503}}},
                  {"silent", Silent, 1000}, // must arrive before
                  {"cut off", {{"cutAfter", 1000}}},
                  {"damaged", {{"wrongMd5", true}}}};
    for (const auto& fault : faults) {
        TemplateDownloadRunners pool(nullptr, fault.limit);
        Heard heard(pool);
        // Requests add up over the rounds, so each round counts from here.
        const int before = seen(file.path).size();
        // One fault is used up by one request: four cover the first attempt and its three retries.
        for (int i = 0; i < 4; ++i)
            bend(file.path, fault.wish);
        pool.download(1, file.url, file.md5, nullptr, true);
        ASSERT_TRUE(heard.wait(1)) << fault.name;
        EXPECT_EQ(heard.texts, QStringList("missed 1 nobody")) << fault.name;
        EXPECT_EQ(seen(file.path).size(), before + 4) << fault.name;
        // A file left behind would also spoil the next round, which would be answered from the
        // cache without a request.
        EXPECT_FALSE(QFileInfo::exists(onlineTemplateLocalPath(file.url))) << fault.name;
    }

    // Who asks again inside the answer gets a new download.
    TemplateDownloadRunners pool;
    Heard heard(pool);
    for (int i = 0; i < 4; ++i)
        bend(file.path, {{"status", 503}});
    // Heard was connected first, so "missed 2" is noted before this asks again. The new request
    // must not join the failed download, whose asker 3 is still to be told. The four faults are
    // spent by then, so 4 succeeds.
    QObject::connect(&pool, &TemplateDownloadRunners::failure, &pool, [&](int id) {
        if (id == 2)
            pool.download(4, file.url, file.md5, nullptr, true);
    });
    pool.download(2, file.url, file.md5, nullptr, true);
    pool.download(3, file.url, file.md5, nullptr, true);
    ASSERT_TRUE(heard.wait(3));
    EXPECT_EQ(heard.texts, (QStringList{"missed 2 nobody", "missed 3 nobody", "got 4 nobody"}));
}

TEST_F(TemplateDownloads, filesGoWhereTheirIndexSays)
{
    const File first = fileOf(1000), second = fileOf(1001);
    const QString folder = getOnlineTemplateCacheDir();
    KBeautifyMultiOnlineDataServiceBaseEx downloader;
    QMap<int, bool> ends;
    QList<int> percents;
    QObject::connect(&downloader, &KBeautifyMultiOnlineDataServiceBaseEx::dataSuccess, [&](int i) { ends[i] = true; });
    QObject::connect(&downloader, &KBeautifyMultiOnlineDataServiceBaseEx::dataError, [&](int i) { ends[i] = false; });
    QObject::connect(&downloader, &KBeautifyMultiOnlineDataServiceBaseEx::dataProgress,
                     [&](int percent) { percents.append(percent); });
    downloader.downloadFile(5, first.url, folder + "a", "test");
    // The middle file doesn't exist; its failure must not stop the other two or leave a file
    // behind.
    downloader.downloadFile(6, getDomainUrlWithPath("pomraapiquarx", "/files/absent"), folder + "b", "test");
    downloader.downloadFile(7, second.url, folder + "c", "test");
    ASSERT_TRUE(waitUntil([&] { return ends.size() == 3; }));
    EXPECT_EQ(ends, (QMap<int, bool>{{5, true}, {6, false}, {7, true}}));
    EXPECT_EQ(md5Of(folder + "a"), first.md5);
    EXPECT_EQ(md5Of(folder + "c"), second.md5);
    EXPECT_FALSE(QFileInfo::exists(folder + "b"));
    // The signal carries no index: it is one percentage for the downloader, and it must not fall
    // when another file starts or ends.
    EXPECT_TRUE(std::is_sorted(percents.begin(), percents.end()));
    EXPECT_FALSE(percents.isEmpty());

    ends.clear();
    downloader.downloadFile(8, first.url, folder + "d", "test");
    // Resetting before events run must silence 8 altogether, neither success nor error, and leave
    // the downloader fit to fetch to the same path again.
    downloader.resetDownloads();
    idle();
    EXPECT_TRUE(ends.isEmpty());
    downloader.downloadFile(9, first.url, folder + "d", "test");
    ASSERT_TRUE(waitUntil([&] { return !ends.isEmpty(); }));
    EXPECT_EQ(ends, (QMap<int, bool>{{9, true}}));
}
