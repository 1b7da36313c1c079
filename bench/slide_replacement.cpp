// One slide's way to the service and back costs the same in a deck of any length.
#include "zenpando/beautify/pageapi/slide_replacement.h"

#include "bench/bench.h"
#include "host/document/transactiontool.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "zenpando/beautify/pageapi/upload/kxsmartbeautifyadapter.h"

using namespace bench;

namespace
{

// Measures the two halves of a slide's round trip, writing an upload file from it and replacing it
// with a design from a file, in a deck of 500 slides and in one of 5. Both halves work on slide 3,
// so the sides differ in the length of the deck alone. The decks are built once and used again in
// later rounds, so a round has to leave them as it found them.
constexpr int Rounds = 21;

Deck deckOf(int slides)
{
    Deck built = deck();
    for (int slide = 0; slide < slides; ++slide) {
        // The slide's number is its colour, black for 0 and pure blue for 255, so the pictures
        // differ and can't be stored as one.
        built.slide(LayoutObject).picture(plainImage(QColor::fromRgb(slide)));
        for (int shape = 0; shape < 8; ++shape)
            built.shape().text(QString("Text %1 of slide %2").arg(shape).arg(slide));
    }
    return built.reopened();
}

QByteArray uploadFileOf(_Slide& slide)
{
    QByteArray file;
    KSlideMappingData().makeSmallCopy(SlideRange({&slide}))->saveToBytes(file);
    return file;
}

double timeOfUploadFile(const Deck& user)
{
    return milliseconds([&] { uploadFileOf(user.on(3)); });
}

double timeOfReplacing(const Deck& user, const QString& path)
{
    KxSmartBeautifyAdapter uploads;
    HRESULT code = S_OK;
    const double time = milliseconds(
        [&] { code = replaceSlideFromFile(user.on(3), {.filePath = path, .stepName = "Replace"}, uploads); });
    if (failed(code))
        qFatal("the slide was not replaced");
    // Outside the clock. Without it the next round would replace the design left by this one
    // instead of the slide first built.
    user.tool().undo();
    return time;
}

const Topic topic("slide-replacement", [] {
    const Deck large = deckOf(500);
    const Deck small = deckOf(5);
    print("upload file, 500 slides against 5",
          compare(
              Rounds, [&] { return timeOfUploadFile(large); }, [&] { return timeOfUploadFile(small); }),
          1.5);

    const QTemporaryDir folder;
    const QString path = folder.filePath("design.pptx");
    writeFile(path, deck().theme("dark").slide(LayoutObject).textBox("Design").saved());
    print("replacing a slide, 500 slides against 5",
          compare(
              Rounds, [&] { return timeOfReplacing(large, path); }, [&] { return timeOfReplacing(small, path); }),
          2);
});

} // namespace
