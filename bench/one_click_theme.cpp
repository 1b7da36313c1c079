// What the bar, the requests and Stop add to the work of a theme change.
#include "bench/bench.h"

#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/oneclick/apply/kxcustomapplytheme.h"
#include "zenpando/theme/oneclick/ioneclickthemeservice.h"
#include "zenpando/theme/oneclick/oneclick_test.h"
#include "zenpando/theme/oneclick/toast/themetoastqwidget.h"

#include <QApplication>
#include <QEventLoop>
#include <QTimer>

#include <numeric>

namespace
{

using namespace slide_theme;

constexpr int Rounds = 5;

// The sample talk, with its slides of content again and again.
QByteArray talkOf(int slides)
{
    constexpr int FirstContent = 4, Contents = 10;
    const Deck talk = deckFrom(readFile(sampleTalk()));
    // copy % Contents runs from 0 to 9, so slides 4 to 13 are taken in turn and copy 10 starts
    // again with slide 4.
    for (int copy = 0; talk.slides().count() < slides; ++copy)
        talk.slides()
            .range(FirstContent + copy % Contents)
            .copyTo(talk.presentation(), talk.slides().count() - 1, nullptr);
    return talk.saved();
}

class Application : ThemeFixture
{
public:
    Application() { m_service->setEntrance("bench_oneclickapply"); }

    // Times the way from the call to the service until it reports finished, requests included. The
    // deck is opened before the clock starts, and the event loop has to run because the work ends
    // with a signal.
    double wholeRoad(const QByteArray& file)
    {
        open(file);
        QEventLoop loop;
        QObject::connect(m_service.get(), &IOneClickThemeService::finished, &loop, &QEventLoop::quit);
        return bench::milliseconds([&] {
            m_service->changeSpecifiedTheme({.templateId = PlainTheme}, 0, {});
            loop.exec();
        });
    }

    // The baseline: the template is fetched before the clock starts, so only the change of theme
    // itself is timed.
    double bareApply(const QByteArray& file)
    {
        open(file);
        const ThemeTemplateFetchData data = fetched(PlainTheme);
        const QByteArray bytes = fetchFromStandIn(data.storageUrl);
        std::vector<int> indexes(presentation().slides().count());
        // Zero-based indexes of all slides, so the bare change covers the whole deck: 0 to 29 for
        // 30 slides.
        std::iota(indexes.begin(), indexes.end(), 0);
        return bench::milliseconds([&] {
            // apply gets the address of this object, and both it and change live until the loop
            // has ended, so the work never outlasts them.
            TemplataData given;
            given.setFileData(bytes, data.fileKey);
            theme::KxCustomApplyTheme change(&presentation(), indexes,
                                             {.entryKind = theme::KxApplyTheme::oneClickEntry});
            QEventLoop loop;
            QObject::connect(&change, &theme::KxApplyTheme::applyThemeFinished, &loop, &QEventLoop::quit);
            change.apply(toTemplateInfoMap(data), {}, 0, &given);
            loop.exec();
        });
    }

    // Returns the time of Stop first and the work before it second. The change is caught under
    // way: a timer looks at the slide in the middle, slide 100 of 200, and leaves the loop once
    // the master of that slide carries the tag of the new theme.
    bench::Sides stopHalfWay(const QByteArray& file)
    {
        open(file);
        const _Slide& middle = *presentation().slides().item(presentation().slides().count() / 2);
        QEventLoop loop;
        QTimer turns;
        QObject::connect(&turns, &QTimer::timeout, [&] {
            if (middle.master()->tags().value(TagKey::templateIndex).toInt() == PlainTheme)
                loop.quit();
        });
        // Fires about every millisecond as long as the events of the change let it, so the loop
        // ends soon after the middle slide has turned.
        turns.start(1);
        const double work = bench::milliseconds([&] {
            m_service->changeSpecifiedTheme({.templateId = PlainTheme}, 0, {});
            loop.exec();
        });
        return {
            bench::milliseconds([&] { qobject_cast<ThemeToastQWidget*>(QApplication::activeModalWidget())->reject(); }),
            work};
    }

private:
    // googletest leaves this pure virtual; with an empty body the fixture can be built as a plain
    // object, outside of a test run.
    void TestBody() override {}

    void open(const QByteArray& file)
    {
        // A new name each time, so the file of the deck that is still open isn't written over.
        const QString path = m_folder.filePath(QStringLiteral("%1.pptx").arg(++m_round));
        writeFile(path, file);
        // Remembered before the next document opens, because the current window may be another one
        // afterwards. The old one is closed last, so there is a document all the time.
        KSubWindow* former = window().currentSubWindow();
        presentation().setStateFlags(1);
        openDocument(path, window());
        window().closeDocument(*former);
        idle();
    }

    const std::shared_ptr<IOneClickThemeService> m_service = createOneClickThemeService(true);
    QTemporaryDir m_folder;
    int m_round = 0;
};

const bench::Topic topic("one-click", [] {
    const QByteArray usual = talkOf(30);
    Application application;
    bench::print(
        "one click on 30 slides / the bare apply",
        bench::compare(
            Rounds, [&] { return application.wholeRoad(usual); }, [&] { return application.bareApply(usual); }),
        1.25);
    bench::print("Stop half way through 200 slides / the work until then", application.stopHalfWay(talkOf(200)), 0.2);
});

} // namespace
