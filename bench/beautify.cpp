// How soon the pane shows its offers.
#include "bench/bench.h"

#include "host/document/presentation.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/web/pagescripts_test.h"

#include <QProcess>

namespace
{

constexpr int Rounds = 5;
constexpr int PointsSlide = 4;

// So many times the talk's slide of three points.
QByteArray talkOf(int slides)
{
    const Deck talk = deckFrom(readFile(sampleTalk()));
    const Deck made = deck();
    for (int i = 0; i < slides; ++i)
        talk.slides().range(PointsSlide).copyTo(made.presentation(), i, nullptr, SlideRange::KeepLook);
    return made.saved();
}

class Application : HostFixture
{
public:
    // From the click until the pane has so many pictures, and from its first offer on. Each time the title is another,
    // so that the service has nothing ready.
    struct Times {
        double sinceClick;
        double sinceOffers;
    };
    Times showTiles(const QByteArray& file, int tiles)
    {
        const QString path = m_folder.filePath(QStringLiteral("%1.pptx").arg(++m_round));
        const Deck changed = deckFrom(file);
        changed.shape(1, 1).textFrame().textRange().setText(QStringLiteral("Goals of year %1").arg(m_round));
        writeFile(path, changed.saved());
        openDocument(path, window());
        idle();
        const double offers = bench::milliseconds([&] {
            window().commands()->command("SmartBeautify")->trigger();
            waitFor("document.querySelector('.offer') !== null");
        });
        const double pictures = bench::milliseconds([&] {
            waitFor(QStringLiteral("[...document.images].filter(one => one.naturalWidth > 0).length >= %1").arg(tiles));
        });
        waitFor("[...document.images].every(one => one.complete)");
        window().closeDocument(*window().currentSubWindow());
        idle();
        return {offers + pictures, pictures};
    }

    double paintAlone(const QByteArray& file)
    {
        writeFile(m_folder.filePath("alone.pptx"), file);
        return bench::milliseconds([&] {
            QProcess::execute(QCoreApplication::applicationDirPath() + "/pando",
                              {m_folder.filePath("alone.pptx"), "--pictures", m_folder.filePath("pictures")});
        });
    }

private:
    void TestBody() override {}

    void waitFor(const QString& condition) const
    {
        waitUntil(
            [&] {
                const auto* page = window().currentSubWindow()->findChild<KxWebViewContainer*>();
                return page && page->isScriptReady() && runInPage(*page, condition).toBool();
            },
            60000);
    }

    QTemporaryDir m_folder;
    int m_round = 0;
};

const bench::Topic topic("beautify", [] {
    const QByteArray one = talkOf(1);
    const QByteArray few = talkOf(5);
    const QByteArray many = talkOf(500);
    Application application;
    bench::print("six tiles / pando --pictures of that slide",
                 bench::compare(
                     Rounds, [&] { return application.showTiles(one, 6).sinceOffers; },
                     [&] { return application.paintAlone(one); }),
                 3);
    bench::print("click to first tile, 500 slides / 5",
                 bench::compare(
                     Rounds, [&] { return application.showTiles(many, 1).sinceClick; },
                     [&] { return application.showTiles(few, 1).sinceClick; }),
                 2);
});

} // namespace
