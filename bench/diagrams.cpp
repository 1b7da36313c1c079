// What the search for diagrams and the pictures of their arrangements cost, beside painting the slide.
#include "bench/bench.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/beautify/identify/arrange/kxpandosmartdiagramrecognizelayout.h"
#include "zenpando/beautify/identify/automatic/kxpandosmartdiagramrecognizemgr.h"

#include <QEventLoop>

using namespace bench;

namespace
{

constexpr int cardsSlide = 13;

struct Application : HostFixture {
    void TestBody() override {}
};

double painting(_Slide& slide)
{
    drawing::forgetPaintedSlides();
    return milliseconds([&] { drawing::paintSlide(slide); });
}

// Answers how many there were.
size_t paintArrangements(_Slide& slide)
{
    QEventLoop loop;
    auto* layout = KxPandoSmartDiagramRecognizeLayout::createRecognizeLayout(slide, &loop);
    layout->addListener(std::make_unique<ImageBase64LayoutFinished>(nullptr, QString()));
    QObject::connect(layout, &KxPandoSmartDiagramRecognizeLayout::finished, &loop, &QEventLoop::quit);
    layout->markTags();
    loop.exec();
    return layout->schemes().size();
}

void measure()
{
    const Application application;
    const QByteArray file = readFile(sampleTalk("en-16x9-branded"));
    const auto onFreshSlide = [&](const std::function<double(_Slide&)>& work) {
        return [&file, work] { return work(deckFrom(file).on(cardsSlide)); };
    };
    const auto arriving = [](_Slide& slide) {
        return milliseconds([&] {
            if (!isSlideTagged(slide))
                KxSmartDiagramRecognizeData loaded(slide);
        });
    };
    print("arriving at a slide / painting it", compare(9, onFreshSlide(arriving), onFreshSlide(painting)), 1);

    const Deck talk = deckFrom(file);
    _Slide& slide = talk.on(cardsSlide);
    KxPandoSmartDiagramRecognizeMgr::instance()->recognizeSlideNow(slide, false);
    const size_t pictures = paintArrangements(slide);
    print("all arrangements / painting the slide that often",
          compare(
              5, [&] { return milliseconds([&] { paintArrangements(slide); }); },
              [&] {
                  double sum = 0;
                  for (size_t i = 0; i < pictures; ++i)
                      sum += painting(slide);
                  return sum;
              }),
          4);
}

const Topic topic("diagrams", measure);

} // namespace
