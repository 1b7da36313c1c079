// What it costs to have the slides of a deck recognised and tagged.
#include "bench/bench.h"

#include "host/drawing/slidepainter.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/beautify/recognition/asking/krecognizerunner.h"
#include "zenpando/beautify/recognition/irecognizemarkingtag.h"

#include <QEventLoop>

using namespace beautify_ai_recognize;

namespace
{

// The twelve inner slides of the sample talk, again and again.
QByteArray talkOf(int slides)
{
    const Deck talk = deckFrom(readFile(sampleTalk()));
    const Deck made = deck();
    // i % 12 gives 0 to 11, so slides 2 to 13 are copied in turn and i = 12 starts again with
    // slide 2. KeepLook lets them bring their own look into the new deck.
    for (int i = 0; i < slides; ++i)
        talk.slides().range(2 + i % 12).copyTo(made.presentation(), i, nullptr, SlideRange::KeepLook);
    return made.saved();
}

double tagging(const QByteArray& file, RecognizerKind kind)
{
    // Opened afresh for each call and outside the time, so no round finds tags that an earlier one
    // has set.
    const Deck talk = deckFrom(file);
    QEventLoop loop;
    IRecognizeMarkingTag* tagger = createRecognizeMarkingTag(&loop, kind, nullptr, SplitTexts::ExceptOnTextPages);
    QObject::connect(tagger, &IRecognizeMarkingTag::addSlideFinish, &loop, &QEventLoop::quit);
    return bench::milliseconds([&] {
        // The loop is entered only if start says that there is work; without it no finish would
        // come to end the loop.
        if (tagger->start(&talk.presentation(), {}))
            loop.exec();
    });
}

// What recognition by pictures can't avoid: painting each slide at the size that is recognised and
// encoding it. The pictures are thrown away.
double painting(const QByteArray& file)
{
    const Deck talk = deckFrom(file);
    return bench::milliseconds([&] {
        for (_Slide* slide : talk.slides().all())
            pngOf(drawing::paintSlide(*slide, recognizeImageSize));
    });
}

struct Application : HostFixture {
    void TestBody() override {}
};

void measureRecognition()
{
    constexpr int rounds = 3;
    // Not used by name, but kept for the whole measurement, so that the host it sets up is there
    // for every round.
    const Application application;
    const QByteArray few = talkOf(24), many = talkOf(96);
    tagging(few, RecognizerKind::ByPicture); // the service starts
    // Four times the slides, so a steady cost for each slide gives about 4, and the excess is what
    // a long deck adds.
    for (const RecognizerKind kind : {RecognizerKind::ByDescription, RecognizerKind::ByPicture})
        bench::print(kind == RecognizerKind::ByPicture ? "tagging 96 slides by pictures / 24"
                                                       : "tagging 96 slides by descriptions / 24",
                     bench::compare(
                         rounds, [&] { return tagging(many, kind); }, [&] { return tagging(few, kind); }),
                     4.5);
    // The few slides serve both sides, so the ratio shows what asking and tagging cost on top of
    // the pictures.
    bench::print("tagging 24 slides by pictures / painting and encoding them",
                 bench::compare(
                     rounds, [&] { return tagging(few, RecognizerKind::ByPicture); }, [&] { return painting(few); }),
                 3);
}

const bench::Topic topic("recognition", measureRecognition);

} // namespace
