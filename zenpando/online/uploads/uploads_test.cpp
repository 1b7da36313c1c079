/*
 * Runs the upload assistants against local services and checks both what they tell and what was
 * sent. Ends and Batches collect the signals of one assistant, and their wait counts from the
 * beginning of the collection, not from the last wait. Documents and KCoverZr4Assistant ask for a
 * permission at tokenPath, while the layout and recognition assistants send signed requests to
 * directPath. Where a test needs an unusual answer, it bends the path before it starts the upload
 * that is to meet it.
 */
#include "zenpando/online/standin_test.h"
#include "zenpando/online/uploads/kxtokenservice.h"
#include "zenpando/online/uploads/zenlayoutzr4assistant.h"

#include "host/runtime/hostconfig.h"
#include "host/runtime/kxloggerlite.h"
#include "host/testing/hostfixture.h"
#include "host/testing/httpresponder.h"

#include <QTemporaryDir>

namespace
{

const QString tokenPath = "/proxy/orvik/api/zr4/v3.php/api/nimbra/zr4/token";
const QString directPath = "/proxy/orvik/api/zr4/api/nimbra/zr4/object/upload";

struct End {
    QString file;
    QString key;
    QString url;
    int code = 0;
};

// What an assistant tells of single files.
struct Ends : std::vector<End> {
    // The connections keep the address of this object, so it must not be copied or moved while the
    // assistant can still emit.
    explicit Ends(const Kzr4AssistantBase& assistant)
    {
        QObject::connect(&assistant, &Kzr4AssistantBase::uploadFileSucceeded,
                         [this](const QString& file, const QString& key, const QString& url) {
                             push_back({file, key, url, 0});
                         });
        QObject::connect(&assistant, &Kzr4AssistantBase::uploadFileFailed, [this](const QString& file, int code) {
            push_back({file, {}, {}, code});
        });
    }
    bool wait(std::size_t count) const
    {
        // Events run on after the last expected end, so that a surplus one is caught too: with
        // three ends, wait(2) is false.
        const bool hasCome = waitUntil([&] { return size() >= count; });
        runEvents(30);
        return hasCome && size() == count;
    }
};

struct Documents : Kzr4AssistantBase {
    KxTokenService* createTokenService(const QString& path, const QByteArray& data, const QString& key) override
    {
        return new ZenLayoutZr4TokenService(this, path, data, key, clientName(), "styleclone", hasPrivateUrl);
    }
    // Read when an upload is started, so a change applies to the next one.
    bool hasPrivateUrl = false;
};

struct Batches : std::vector<std::tuple<bool, QStringList, int>> {
    explicit Batches(const ZenLayoutZr4Assistant& assistant)
    {
        QObject::connect(&assistant, &ZenLayoutZr4Assistant::uploadFileFinished,
                         [this](bool failed, const QStringList& keys, int code) { emplace_back(failed, keys, code); });
    }
    bool wait(std::size_t count) const
    {
        const bool hasCome = waitUntil([&] { return size() >= count; });
        runEvents(30);
        return hasCome && size() == count;
    }
};

// A batch tells keys without addresses, so the address for reading an object back is built here.
QString storedAt(const QString& key)
{
    return getDomainUrlWithPath("lumeoservice", '/' + key);
}

} // namespace

using Uploading = HostFixture;

TEST(ObjectUrl, isMadeOfItsParts)
{
    EXPECT_EQ(makeObjectUrl("b", "k", "s://d"), "s://b.d/k");
    EXPECT_EQ(makeObjectUrl("b", "k", "d"), "d/b/k");
    EXPECT_EQ(makeObjectUrl("", "k", "s://d"), "s://d/k");
    EXPECT_EQ(makeObjectUrl("b", "", "s://d"), "s://b.d");
}

TEST_F(Uploading, filesAndDataAreStoredWithPermission)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("Übersicht 1.pptx");
    writeFile(path, "from the disk");

    Documents documents;
    KCoverZr4Assistant pictures("aicutout", "smartmenu");
    Ends ends(documents);
    Ends shown(pictures);
    // The first block is empty, so the file is read; for the second name no file was written, and
    // it just labels the data.
    documents.buildUploadRequests({path, "second.pptx"}, {}, {"", "from memory"});
    pictures.buildUploadRequests({}, {}, {"one", "two", "three"});
    ASSERT_TRUE(ends.wait(2));
    ASSERT_TRUE(shown.wait(3));

    // Uploads may end in any order, so the contents are looked up by file name; the pictures have
    // no names and are compared as a set.
    QMap<QString, QByteArray> content;
    for (const End& end : ends)
        content[end.file] = fetchFromStandIn(end.url);
    EXPECT_EQ(content[path], "from the disk");
    EXPECT_EQ(content["second.pptx"], "from memory");
    QSet<QByteArray> all;
    for (const End& end : shown)
        all.insert(fetchFromStandIn(end.url));
    EXPECT_EQ(all, (QSet<QByteArray>{"one", "two", "three"}));
}

TEST_F(Uploading, aPermissionIsAskedForAsTheStorageKnowsIt)
{
    KCoverZr4Assistant pictures("aicutout", "smartmenu");
    Ends shown(pictures);
    pictures.startUpload("/some.where/pic.png", "x", "");
    ASSERT_TRUE(shown.wait(1));
    const QJsonObject picture = lastBody(tokenPath);
    // The folder's name has a dot too, yet the suffix must come from the file name: forty
    // hexadecimal digits, then .png.
    EXPECT_TRUE(QRegExp("[0-9a-f]{40}\\.png").exactMatch(picture["key"].toString()));
    EXPECT_EQ(picture["func_name"], "aicutout");
    EXPECT_EQ(seen(tokenPath).last()["headers"].toObject()["zq-client-entrance"], "smartmenu");

    Documents documents;
    Ends ends(documents);
    for (const bool hasPrivateUrl : {false, true}) {
        documents.hasPrivateUrl = hasPrivateUrl;
        documents.startUpload("", "x", hasPrivateUrl ? "temp/a.pptx" : "");
        // ends still holds the failure of the first round, so the second round waits for two.
        ASSERT_TRUE(ends.wait(hasPrivateUrl ? 2 : 1));
        const QJsonObject body = lastBody(tokenPath);
        EXPECT_EQ(body.contains("with_private_url"), hasPrivateUrl);
        EXPECT_EQ(body.contains("with_private_expire"), hasPrivateUrl);
        EXPECT_EQ(body.contains("resource"), hasPrivateUrl);
    }
    EXPECT_EQ(ends[0].code, -1); // neither name nor key
    EXPECT_EQ(fetchFromStandIn(ends[1].url), "x");
}

TEST_F(Uploading, eachFailureEndsOnceAndTellsNoSecret)
{
    QStringList log;
    KxLoggerLite::setSink([&](auto, const QString&, const QString& text) { log.append(text); });
    // Complete in form. With the result "belimited" it must be refused although these fields are
    // there, while with "ok" the upload goes on to the storage, whose 403 shows that it got that
    // far.
    const QJsonObject stranger{{"authorization", "guessed"},
                               {"date", "today"},
                               {"object_key", "objects/a"},
                               {"domain", getDomainUrlWithPath("pomraapiquarx", "").replace("127.0.0.1", "localhost")}};
    const struct {
        const char* name;
        QJsonObject answer;
        int code;
    } cases[] = {
        {"refused", {{"status", 503}}, -1},
        {"cut off", {{"cutAfter", 5}}, -1},
        {"empty", {{"body", ""}}, -1},
        {"limited", {{"body", QJsonObject{{"result", "belimited"}, {"data", stranger}}}}, -1},
        {"no permission", {{"body", QJsonObject{{"result", "ok"}, {"data", QJsonObject()}}}}, -1},
        {"wrong permission", {{"body", QJsonObject{{"result", "ok"}, {"data", stranger}}}}, 403},
    };
    for (const auto& one : cases) {
        Documents documents;
        Ends ends(documents);
        bend(tokenPath, one.answer);
        documents.startUpload("a.pptx", "content", "");
        EXPECT_TRUE(ends.empty()) << one.name;
        ASSERT_TRUE(ends.wait(1)) << one.name;
        EXPECT_EQ(ends[0].code, one.code) << one.name;
        EXPECT_EQ(ends[0].file, "a.pptx") << one.name;
    }
    // The sink writes to a local list, so it must be gone before the test ends.
    KxLoggerLite::setSink({});
    EXPECT_EQ(log.filter("ZenLayoutZr4TokenService").size(), 3);
    EXPECT_TRUE(log.filter(QRegExp("guessed|sig")).isEmpty());
}

TEST_F(Uploading, nothingFollowsACancel)
{
    // At 0 the cancel follows at once. At 30 the permission is held back for 100, so about 70 are
    // left when it is cancelled, and the 200 that follow are long enough for a late answer to show
    // up.
    for (const int ms : {0, 30}) {
        Documents documents;
        Ends ends(documents);
        if (ms > 0)
            bend(tokenPath, {{"delay", 100}});
        documents.startUpload("a.pptx", "content", "");
        runEvents(ms);
        documents.cancelUpload();
        runEvents(200);
        EXPECT_TRUE(ends.empty());
        EXPECT_TRUE(seen("/objects/").isEmpty());
    }
    ZenLayoutZr4Assistant assistant("smartmenu");
    Batches batches(assistant);
    assistant.startUpload("a.pptx", "content", "");
    assistant.cancelUpload();
    runEvents(100);
    EXPECT_TRUE(batches.empty());

    // An owner may end the assistant in its own signal.
    auto* owned = new Documents;
    bool hasEnded = false;
    // Deleting inside the signal works as long as the assistant touches neither itself nor the
    // upload after emitting.
    QObject::connect(owned, &Kzr4AssistantBase::uploadFileSucceeded, [&] {
        delete owned;
        hasEnded = true;
    });
    owned->startUpload("a.pptx", "content", "");
    EXPECT_TRUE(waitUntil([&] { return hasEnded; }));
}

TEST_F(Uploading, aBatchOfSignedUploadsEndsTogether)
{
    ZenLayoutZr4Assistant assistant("smartmenu");
    Batches batches(assistant);
    // The second file has no data and can't be read, so it marks the whole batch as failed, while
    // the key of the first is still told.
    assistant.buildUploadRequests({"a b.pptx", "/missing/b.pptx"}, {"request-1"}, {"first"});
    ASSERT_TRUE(batches.wait(1));
    const auto [failed, keys, code] = batches[0];
    EXPECT_TRUE(failed);
    ASSERT_EQ(keys.size(), 1);
    EXPECT_EQ(fetchFromStandIn(storedAt(keys[0])), "first");
    const QJsonObject headers = seen(directPath).last()["headers"].toObject();
    EXPECT_EQ(headers["x-request-id"], "request-1");
    EXPECT_EQ(headers["zq-client-entrance"], "smartmenu");

    // The next batch knows nothing of the last one.
    assistant.startUpload("c.pptx", "third", "");
    ASSERT_TRUE(batches.wait(2));
    EXPECT_FALSE(std::get<0>(batches[1]));
    ASSERT_EQ(std::get<1>(batches[1]).size(), 1);
    EXPECT_FALSE(seen(directPath).last()["headers"].toObject().contains("x-request-id"));

    // An answer without an object key is a failure even though the request itself went through,
    // and is told as -1.
    bend(directPath, {{"body", "{}"}});
    assistant.startUpload("c.pptx", "third", "");
    ASSERT_TRUE(batches.wait(3));
    EXPECT_EQ(batches[2], std::make_tuple(true, QStringList(), -1));

    // A name can't bring headers of its own.
    const int before = seen(directPath).size();
    assistant.startUpload("c\r\nX-Admin: 1", "third", "");
    ASSERT_TRUE(batches.wait(4));
    EXPECT_TRUE(std::get<0>(batches[3]));
    // The count of requests must not have grown: the upload fails without reaching the service.
    EXPECT_EQ(seen(directPath).size(), before);
}

TEST_F(Uploading, theNextUploadMayBeginInsideAnAnswer)
{
    ZenLayoutZr4Assistant assistant("smartmenu");
    Batches batches(assistant);
    int left = 3;
    // The first call leaves 2. The first success starts another upload and leaves 1 before the
    // batch is closed, so both belong to it. The second success starts nothing; the end of the
    // batch starts the last upload, which makes a batch of one. The call after that finds 0 and
    // stops.
    const auto next = [&] {
        if (left-- > 0)
            assistant.startUpload("a.pptx", QByteArray::number(left), "");
    };
    QObject::connect(&assistant, &Kzr4AssistantBase::uploadFileSucceeded, [&] {
        if (left > 1)
            next();
    });
    QObject::connect(&assistant, &ZenLayoutZr4Assistant::uploadFileFinished, next);
    next();
    ASSERT_TRUE(batches.wait(2));
    EXPECT_EQ(std::get<1>(batches[0]).size(), 2);
    EXPECT_EQ(std::get<1>(batches[1]).size(), 1);
}

TEST_F(Uploading, theSpecialEditionHasAStorageOfItsOwn)
{
    HttpResponder server;
    // This setting selects the special edition, and the domain below leads its uploads to the
    // local server.
    HostConfig::instance().set(HostConfig::Section::Values, "PandoBeautify", "version", "vy");
    HostConfig::instance().set(HostConfig::Section::Domains, "ppt_beautify", server.url("/"));
    server.answers[directPath.toLatin1()] = {200, R"({"data": {"objectKey": "k", "objectUrl": "https://there/k"}})"};

    ZenLayoutZr4Assistant assistant("smartmenu");
    Ends ends(assistant);
    assistant.startUpload("a.pptx", "content", "request-1");
    ASSERT_TRUE(ends.wait(1));
    EXPECT_EQ(ends[0].key, "k");
    EXPECT_EQ(ends[0].url, "https://there/k");
    // The entrance given to the assistant is replaced by the edition's own, while the third
    // argument of startUpload travels as the request id.
    EXPECT_EQ(server.asked[0].headers["zq-client-entrance"], "single beautify");
    EXPECT_EQ(server.asked[0].headers["x-request-id"], "request-1");
}

TEST_F(Uploading, keysOfPicturesStandInTheOrderOfTheirUploads)
{
    ZenRecognizeZr4Assistant assistant("recognize");
    Batches batches(assistant);
    bend(directPath, {{"delay", 200}});
    const QList<QByteArray> pictures{"0", "1", "2", "3"};
    assistant.buildUploadRequests({"0.png", "1.png", "/missing/2.png", "3.png"}, {}, {"0", "1", "", "3"});
    ASSERT_TRUE(batches.wait(1));
    const QStringList keys = std::get<1>(batches[0]);
    ASSERT_EQ(keys.size(), 4);
    for (const int i : {0, 1, 3})
        EXPECT_EQ(fetchFromStandIn(storedAt(keys[i])), pictures[i]);
    // Index 2 belongs to the file that can't be read; its empty key keeps the key of the last
    // picture at index 3.
    EXPECT_EQ(keys[2], "");
}
