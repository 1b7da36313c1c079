// Bringing one slide to the services costs the same in a deck of any length.
#include "bench/bench.h"
#include "host/testing/deck.h"
#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"
#include "zenpando/convert/slide/slidecompressor.h"

#include <numeric>

using namespace bench;

namespace
{

constexpr int Rounds = 21;

Deck deckOf(int slides)
{
    Deck built = deck();
    for (int slide = 0; slide < slides; ++slide) {
        built.slide(LayoutObject).picture(plainImage(QColor::fromRgb(slide), 800, 600));
        for (int shape = 0; shape < 8; ++shape)
            built.shape().text(QString("Text %1 of slide %2").arg(shape).arg(slide));
    }
    return built.reopened();
}

double timeOfConverting(const Deck& user)
{
    return milliseconds([&] {
        slide_convert::SlideCompressor compressor;
        const std::unique_ptr<_Presentation> copy = compressor.compress(user.on(3), true);
        compressor.markShapes(user.on(3), *copy);
        QByteArray file;
        copy->saveToBytes(file);
    });
}

// What goes to the service when a theme is made of a presentation: some slides of it.
double timeOfSource(const Deck& source)
{
    QVector<int> first(45);
    std::iota(first.begin(), first.end(), 0);
    return milliseconds([&] { KSlideMappingData().makeSmallCopy(source.slides().range(first)); });
}

const Topic topic("conversion", [] {
    const Deck large = deckOf(500);
    const Deck small = deckOf(5);
    print("converting a slide, 500 slides against 5",
          compare(
              Rounds, [&] { return timeOfConverting(large); }, [&] { return timeOfConverting(small); }),
          1.5);
    const Deck usual = deckOf(50);
    print("the copy for a theme, 500 slides against 50",
          compare(
              5, [&] { return timeOfSource(large); }, [&] { return timeOfSource(usual); }),
          2);
});

} // namespace
