// What new colours and fonts cost in long presentations.
#include "bench/bench.h"

#include "host/document/slide.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifycontroller.h"
#include "zenpando/theme/colorsfonts/fonts/kxthemefontsbeautifycontroller.h"
#include "zenpando/theme/oneclick/oneclick_test.h"

#include <QEventLoop>

namespace
{

constexpr int Rounds = 9;
constexpr int FontRounds = 3;

QByteArray talkOf(int slides)
{
    constexpr int FirstContent = 4, Contents = 10;
    const Deck talk = deckFrom(readFile(sampleTalk()));
    while (talk.slides().count() > slides)
        talk.slides().item(talk.slides().count())->remove();
    for (int copy = 0; talk.slides().count() < slides; ++copy)
        talk.slides()
            .range(FirstContent + copy % Contents)
            .copyTo(talk.presentation(), talk.slides().count() - 1, nullptr);
    return talk.saved();
}

class Application : ThemeFixture
{
public:
    void open(int slides)
    {
        const QString path = m_folder.filePath(QStringLiteral("%1.pptx").arg(++m_round));
        writeFile(path, talkOf(slides));
        BEAUTIFYDOCUMENT::openPresentationFile(path);
        idle();
    }

    double preview()
    {
        KxThemeColorsBeautifyController controller;
        QEventLoop loop;
        QObject::connect(&controller, &SchemeController::previewFinished, &loop, &QEventLoop::quit);
        return bench::milliseconds([&] {
            controller.init();
            controller.setPictureSize({960, 540});
            if (!failed(controller.preview(colors())))
                loop.exec();
        });
    }

    double newMasterColors()
    {
        KxThemeColorsBeautifyController controller;
        return bench::milliseconds([&] {
            controller.init();
            controller.apply(colors());
        });
    }

    double newFonts()
    {
        QVariantList pair;
        for (int use = 1; use <= 4; ++use)
            pair.append(QVariantMap{{"name", "Caladea"}, {"font_type", 2}, {"use_type", use}});
        KxThemeFontsBeautifyController controller;
        QEventLoop loop;
        QObject::connect(&controller, &SchemeController::applySucceeded, &loop, &QEventLoop::quit);
        QObject::connect(&controller, &SchemeController::applyFailed, &loop, &QEventLoop::quit);
        return bench::milliseconds([&] {
            controller.init();
            if (!failed(controller.apply({{"method", "ChangeFont"}, {"font", QVariantMap{{"fonts", pair}}}})))
                loop.exec();
        });
    }

private:
    void TestBody() override {}

    static QVariantMap colors()
    {
        const QStringList scheme{"#101820", "#ffffff", "#203040", "#eef2f6", "#c03060", "#30a060",
                                 "#3060c0", "#c09030", "#8050b0", "#208090", "#3060c0", "#8050b0"};
        return {{"method", "ChangeColor"}, {"color", QVariantMap{{"color_scheme", scheme}}}, {"style", 1}};
    }

    QTemporaryDir m_folder;
    int m_round = 0;
};

// The longer deck comes last: a measure is of the deck in front.
bench::Sides inDecks(Application& application, int rounds, int slides, int fewer, double (Application::*measure)())
{
    const auto median = [&](int count) {
        application.open(count);
        const auto once = [&] { return (application.*measure)(); };
        once();
        return bench::compare(rounds, once, [] { return 0.0; }).ours;
    };
    const double few = median(fewer);
    return {median(slides), few};
}

const bench::Topic topic("colors-fonts", [] {
    Application application;
    bench::print("preview of colours in 500 slides / in 5", inDecks(application, Rounds, 500, 5, &Application::preview),
                 2);
    // The words of each slide are read before and after.
    bench::print("new colours on the masters of 500 slides / of 5",
                 inDecks(application, Rounds, 500, 5, &Application::newMasterColors), 200);
    bench::print("new fonts on 200 slides / on 20", inDecks(application, FontRounds, 200, 20, &Application::newFonts),
                 12);
});

} // namespace
