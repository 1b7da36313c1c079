// How soon the dialog for whole decks shows what a choice makes of them.
#include "bench/bench.h"

#include "host/document/presentation.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"
#include "zenpando/fulltext/engine/upload/kxfulltextuploadfile.h"
#include "zenpando/online/standin_test.h"

#include <QProcess>

namespace
{

constexpr int Rounds = 5;
constexpr int SlideCount = 50;

class Application : HostFixture
{
public:
    Application()
    {
        const Deck talk = deckFrom(readFile(sampleTalk()));
        for (int i = 0; talk.slides().count() < SlideCount; ++i)
            talk.on(4 + i % 10).duplicate()->moveTo(talk.slides().count() - 1);
        writeFile(m_folder.filePath("talk.pptx"), talk.saved());
        kxFullTextUploadFile upload;
        upload.setMappingData(std::make_shared<KSlideMappingData>());
        QObject::connect(&upload, &kxFullTextUploadFile::uploadFileFinished,
                         [this](const QString& key) { m_key = key; });
        upload.uploadPresentation(talk.presentation());
        waitUntil([this] { return !m_key.isEmpty(); });
    }

    double preview() const
    {
        const QJsonObject choice{{"objectKey", m_key}, {"layout", "mixed"}};
        return bench::milliseconds([&] {
            const QString path = "/proxy/orvik/api/easy/pandov3/multi/deck/apply";
            fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", path), &choice);
        });
    }

    double paintAlone() const
    {
        return bench::milliseconds([&] {
            QProcess::execute(QCoreApplication::applicationDirPath() + "/pando",
                              {m_folder.filePath("talk.pptx"), "--pictures", m_folder.filePath("pictures")});
        });
    }

private:
    void TestBody() override {}

    QTemporaryDir m_folder;
    QString m_key;
};

const bench::Topic topic("deckpreview", [] {
    const Application application;
    bench::print("a new layout for 50 slides / pando --pictures of them",
                 bench::compare(
                     Rounds, [&] { return application.preview(); }, [&] { return application.paintAlone(); }),
                 3);
});

} // namespace
