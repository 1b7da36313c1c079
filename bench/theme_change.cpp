// What a change of theme costs on long decks, and how long it keeps the window waiting.
#include "bench/bench.h"

#include "zenpando/theme/oneclick/apply/applytheme_test.h"

#include <QElapsedTimer>

namespace
{

// Times a change of theme in decks of 200 and 20 slides, without and with 17 added pictures on
// each slide, and takes the longest turn of the event loop during the change. talkOf stretches the
// sample talk to the wished length; Application opens the file, changes the theme and closes the
// document again.
constexpr int Rounds = 3;

// The sample talk, with its text slides over and over.
QByteArray talkOf(int slides, int repeatedPictures)
{
    const Deck made = deckFrom(readFile(sampleTalk()));
    // Slides 4 to 13 are doubled in turn, so i = 12 takes slide 6 again. The copies are moved
    // towards the end, out of the way of these ten.
    for (int i = 0; made.slides().count() < slides; ++i)
        made.on(4 + i % 10).duplicate()->moveTo(made.slides().count() - 1);
    // The same row of pictures on each slide, in hues 20 apart. 17 of them reach hue 320; a
    // nineteenth would ask for 360, beyond what fromHsv takes.
    for (_Slide* slide : made.slides().all())
        for (int i = 0; i < repeatedPictures; ++i)
            slide->shapes().addPicture(pngOf(plainImage(QColor::fromHsv(i * 20, 200, 200))), i * 50.0f, 520, 20, 15);
    return made.saved();
}

class Application : WithThemes
{
public:
    struct Times {
        double whole;
        double longestTurn; // once the slides stand on the standard layouts
    };

    Times changeTheme(const QByteArray& file)
    {
        const Deck deck = open(file);
        idle();
        QElapsedTimer sinceTurn;
        double longest = 0;
        QTimer eachTurn;
        // A timer of 0 ms fires whenever the loop comes round, so the time between two firings is
        // how long the window had to wait. restart reads that time and starts the next in one
        // step.
        QObject::connect(&eachTurn, &QTimer::timeout,
                         [&] { longest = std::max<double>(longest, sinceTurn.restart()); });
        const auto watch = [&](Change& apply) {
            QObject::connect(&apply, &Change::standardLayoutFinished, [&] {
                sinceTurn.start();
                eachTurn.start(0);
            });
        };
        const double whole = bench::milliseconds([&] { change(deck, FirstTheme, {}, watch); });
        // Stopped before the document closes, or the closing would count among the turns.
        eachTurn.stop();
        closeActiveDocument();
        idle();
        return {whole, longest};
    }

private:
    void TestBody() override {}
};

const bench::Topic topic("theme", [] {
    Application application;
    for (const int pictures : {0, 17}) {
        const QByteArray few = talkOf(20, pictures);
        const QByteArray many = talkOf(200, pictures);
        Application::Times last{};
        bench::print(pictures ? "the same with 17 repeated pictures" : "a theme for 200 slides / for 20",
                     bench::compare(
                         Rounds, [&] { return (last = application.changeTheme(many)).whole; },
                         [&] { return application.changeTheme(few).whole; }),
                     12);
        bench::print("longest turn of the event loop / the whole change", {last.longestTurn, last.whole}, 0.1);
    }
});

} // namespace
