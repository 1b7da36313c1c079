#include "zenpando/fulltext/engine/upload/kxfulltextuploadfile.h"
#include "zenpando/fulltext/engine/upload/kxfulltextuploadfileassistant.h"

#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "host/text/textframe.h"
#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/web/utils/local_folders.h"

#include <QDir>

#include <random>

namespace
{

const QString tokenPath = "/proxy/orvik/api/zr4/v3.php/api/nimbra/zr4/token";

QByteArray stored(const QString& key)
{
    return fetchFromStandIn(getDomainUrlWithPath("lumeoservice", '/' + key));
}

QStringList filesLeft()
{
    return QDir(getOnlineTemplateCacheDir()).entryList({"*.pptx"}, QDir::Files);
}

struct Upload : kxFullTextUploadFile {
    Upload()
    {
        setMappingData(std::make_shared<KSlideMappingData>());
        connect(this, &kxFullTextUploadFile::uploadFileFinished, [this](const QString& key) { keys.append(key); });
        connect(this, &kxFullTextUploadFile::uploadFileProgress, [this](qlonglong total, qlonglong done) {
            progress.append({total, done});
        });
    }
    bool wait()
    {
        const bool hasEnded = waitUntil([this] { return !keys.isEmpty(); });
        runEvents(30);
        return hasEnded && keys.size() == 1;
    }

    QStringList keys;
    QList<QPair<qlonglong, qlonglong>> progress;
};

} // namespace

class FullTextUpload : public HostFixture
{
};

TEST_F(FullTextUpload, aWholePresentationGoesOutAsASmallCopy)
{
    QString why;
    const std::unique_ptr<_Presentation> talk = _Presentation::open(sampleTalk(), {}, &why);
    ASSERT_TRUE(talk) << why.toStdString();
    QImage photo(3000, 2000, QImage::Format_RGB32);
    std::minstd_rand grain; // much larger than the talk
    for (int y = 0; y < photo.height(); ++y)
        for (int x = 0; x < photo.width(); ++x)
            photo.setPixel(x, y, qRgb(x * y % 251, x % 241, y % 239 + int(grain() >> 8 & 7)));
    talk->slides().item(2)->shapes().addPicture(pngOf(photo), 50, 50)->setWidth(200);
    const int slides = talk->slides().count();
    const int steps = talk->transactionTool().undoCount();
    QByteArray before;
    talk->saveToBytes(before);

    DurationMap durations;
    Upload upload;
    upload.setObjectKey("/lumeo-service/temp/mine.pptx");
    upload.setDurationMap(&durations);
    ASSERT_EQ(upload.uploadPresentation(*talk), S_OK);
    EXPECT_EQ(upload.progress.last(), qMakePair(qlonglong(slides), qlonglong(slides / 5)));
    ASSERT_TRUE(upload.wait());

    const QByteArray file = stored(upload.keys[0]);
    EXPECT_LT(file.size(), before.size() / 2);
    const Deck sent = deckFrom(file);
    ASSERT_EQ(sent.slides().count(), slides);
    EXPECT_EQ(sent.designs().masters().size(), talk->designs().masters().size());
    EXPECT_EQ(durations["original_file_page_size"].total, slides);
    EXPECT_EQ(durations["upload_file_size"].total, file.size());
    EXPECT_TRUE(filesLeft().isEmpty());

    QByteArray after;
    talk->saveToBytes(after);
    EXPECT_EQ(partsOf(after), partsOf(before));
    EXPECT_EQ(talk->transactionTool().undoCount(), steps);
}

TEST_F(FullTextUpload, aStoppedPreparationLeavesNothing)
{
    Deck talk = deck().slide().slide().slide();
    Upload stopped;
    QObject::connect(&stopped, &kxFullTextUploadFile::uploadFileProgress, [&] {
        if (stopped.progress.size() == 2)
            stopped.setStopped(true);
    });
    EXPECT_EQ(stopped.uploadPresentation(talk.presentation()), E_FAIL);
    EXPECT_EQ(stopped.progress.size(), 2);

    // The owner may even end it in the middle.
    auto* ended = new Upload;
    QObject::connect(ended, &kxFullTextUploadFile::uploadFileProgress, [&] { delete std::exchange(ended, nullptr); });
    EXPECT_EQ(ended->uploadPresentation(talk.presentation()), E_FAIL);
    EXPECT_TRUE(filesLeft().isEmpty());
    EXPECT_TRUE(seen(tokenPath).isEmpty());
}

TEST_F(FullTextUpload, oneSlideGoesOutWithItsPicturesAsTheyAre)
{
    const QByteArray picture = pngOf(plainImage(Qt::red, 1500, 1000));
    Deck talk = deck().slide().textBox("One").slide().textBox("Two");
    talk.on(2).shapes().addPicture(picture, 0, 0);
    for (const int outside : {-1, 2})
        EXPECT_EQ(Upload().uploadSingleSlide(talk.presentation(), outside), E_FAIL);

    Upload upload;
    ASSERT_EQ(upload.uploadSingleSlide(talk.presentation(), 1), S_OK);
    ASSERT_TRUE(upload.wait());
    const QByteArray file = stored(upload.keys[0]);
    const Deck sent = deckFrom(file);
    ASSERT_EQ(sent.slides().count(), 1);
    EXPECT_EQ(sent.shape(1, 1).textFrame().textRange().text(), "Two");
    EXPECT_TRUE(partsOf(file).values().contains(picture));
}

TEST_F(FullTextUpload, aFailureIsToldOnceWithoutAKey)
{
    Upload upload;
    bend(tokenPath, {{"status", 503}});
    ASSERT_EQ(upload.uploadSingleSlide(deck().slide().presentation(), 0), S_OK);
    ASSERT_TRUE(upload.wait());
    EXPECT_EQ(upload.keys, QStringList(""));
    EXPECT_TRUE(filesLeft().isEmpty());
}

TEST_F(FullTextUpload, allFilesEndTogetherAndAPermissionWaitsForItsFile)
{
    const QTemporaryDir folder;
    writeFile(folder.filePath("first.pptx"), "first");
    writeFile(folder.filePath("second.pptx"), "second");
    kxFullTextUploadFileAssistant assistant(folder.path());
    std::vector<std::pair<bool, QStringList>> ends;
    QObject::connect(&assistant, &kxFullTextUploadFileAssistant::uploadFileFinished,
                     [&](bool failed, const QStringList& keys) { ends.emplace_back(failed, keys); });

    bend(tokenPath, {{"status", 503}, {"delay", 300}});
    assistant.buildUploadRequests({folder.filePath("first.pptx"), folder.filePath("second.pptx")}, {"a", "b"}, {});
    ASSERT_TRUE(waitUntil([&] { return !ends.empty(); }));
    EXPECT_TRUE(ends[0].first);
    EXPECT_EQ(ends[0].second.size(), 1);
    EXPECT_TRUE(QDir(folder.path()).isEmpty());

    const QString later = folder.filePath("later.pptx");
    const int asked = seen(tokenPath).size();
    assistant.startUpload(later, {}, "c");
    ASSERT_TRUE(waitUntil([&] { return seen(tokenPath).size() > asked; }));
    runEvents(100);
    EXPECT_EQ(ends.size(), 1u);
    writeFile(later, "third");
    assistant.startUpload(later, {}, "c");
    ASSERT_TRUE(waitUntil([&] { return ends.size() == 2; }));
    EXPECT_FALSE(ends[1].first);
    ASSERT_EQ(ends[1].second.size(), 1);
    EXPECT_EQ(stored(ends[1].second[0]), "third");
    EXPECT_EQ(seen(tokenPath).size(), asked + 1);
}
