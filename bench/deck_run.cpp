// How the beautifying of a whole deck grows with its slides.
#include "bench/bench.h"

#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "zenpando/fulltext/window/steps/kxcontroller.h"
#include "zenpando/theme/oneclick/oneclick_test.h"

using fulltext_beautify::KxController;

namespace
{

class Application : ThemeFixture
{
public:
    // From the first look at the slides to the last design.
    double run(int slides)
    {
        const Deck talk = deckFrom(readFile(sampleTalk()));
        for (int i = 0; talk.slides().count() < slides; ++i)
            talk.on(4 + i % 5).duplicate()->moveTo(talk.slides().count() - 1);
        while (talk.slides().count() > slides)
            talk.on(talk.slides().count() - 1).remove();
        const QString path = m_folder.filePath(QStringLiteral("%1.pptx").arg(++m_opened));
        writeFile(path, talk.saved());
        openDocument(path, window());
        idle();

        const slide_theme::ThemeTemplateFetchData theme = fetched(PlainTheme);
        KxController controller;
        controller.setPresentation(&presentation());
        bool isOver = false;
        QObject::connect(&controller, &KxController::statusChanged, [&](KxController::Status status) {
            if (status == KxController::ThemeFinished)
                controller.startBeautifySlides();
            isOver |= status == KxController::Finished || status == KxController::Failed;
        });
        return bench::milliseconds([&] {
            controller.startFulltextbeautify({}, theme);
            waitUntil([&] { return isOver; }, 600000);
        });
    }

private:
    void TestBody() override {}

    QTemporaryDir m_folder;
    int m_opened = 0;
};

const bench::Topic topic("deckrun", [] {
    Application application;
    application.run(10);
    bench::print("a new look for 100 slides / for 10",
                 bench::compare(
                     3, [&] { return application.run(100); }, [&] { return application.run(10); }),
                 12);
});

} // namespace
