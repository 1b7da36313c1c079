// What it costs to change whole decks: working copies, in time and in memory, and a pass over all slides.
#include "bench/bench.h"

#include "host/drawing/slidepainter.h"
#include "zenpando/fulltext/engine/engine_test.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

#include <QProcess>
#include <QRandomGenerator>

#include <unistd.h>

using namespace bench;

namespace
{

// The sample talk, with its text slides over and over.
QByteArray talkOf(int slides)
{
    const Deck made = deckFrom(readFile(sampleTalk()));
    // i % 10 runs through slides 4 to 13: i = 9 copies slide 13 and i = 10 slide 4 again. Each
    // copy goes to the end at once, so it doesn't shift the slides that later turns copy from.
    for (int i = 0; made.slides().count() < slides; ++i)
        made.on(4 + i % 10).duplicate()->moveTo(made.slides().count() - 1);
    return made.saved();
}

void copyAll(KxDirtyDocument& copy, const Deck& deck)
{
    for (int index = 0; index < deck.slides().count(); ++index)
        copy.dirtySlide(index);
}

// Opening the file stays outside the timing. The working copy is made, filled, applied and
// destroyed inside it, since it lives in the lambda.
double oneByOne(const QByteArray& file)
{
    const Deck deck = deckFrom(file);
    return milliseconds([&] {
        KxDirtyDocument copy(&deck.presentation());
        copyAll(copy, deck);
        copy.applyAllSlides();
    });
}

// Each run opens a deck of its own, because the second copy adds slides to it. Both presentations
// exist before the clock starts.
double asRanges(const QByteArray& file)
{
    const Deck deck = deckFrom(file);
    const std::unique_ptr<_Presentation> other = _Presentation::createLike(deck.presentation());
    return milliseconds([&] {
        deck.slides().range().copyTo(*other, 0, nullptr);
        other->slides().range().copyTo(deck.presentation(), -1, nullptr);
    });
}

// --- memory ---

QByteArray largePictures()
{
    Deck deck = ::deck();
    for (int i = 0; i < 12; ++i) {
        QImage noise(1600, 1200, QImage::Format_RGB32);
        // The loop's number is the seed, so the twelve pictures differ from each other but are the
        // same in each run. Each has 1600 * 1200 pixels of 4 bytes, 7.68 million bytes, and noise
        // hardly compresses in the file.
        QRandomGenerator(i).fillRange(reinterpret_cast<quint32*>(noise.bits()), noise.sizeInBytes() / 4);
        deck.slide().picture(noise);
    }
    return deck.saved();
}

double residentMegabytes()
{
    QFile file("/proc/self/statm");
    file.open(QIODevice::ReadOnly);
    // The second field counts resident pages: 25600 pages of 4096 bytes give 100 MB.
    return file.readAll().split(' ')[1].toDouble() * sysconf(_SC_PAGESIZE) / 1048576;
}

// Runs in a process of its own: memory that was used once is not given back.
void measureMemory(const QString& path, int copies)
{
    const double before = residentMegabytes();
    const std::shared_ptr<_Presentation> opened = _Presentation::open(path);
    const Deck deck(opened);
    for (_Slide* slide : deck.slides().all()) // as the list of slides shows them
        drawing::paintSlide(*slide, QSize(96, 54));
    // Holds the copies until the last reading; freed earlier, they would be missing from the
    // number.
    std::vector<std::unique_ptr<KxDirtyDocument>> all;
    for (int i = 0; i < copies; ++i) {
        all.push_back(std::make_unique<KxDirtyDocument>(opened.get()));
        copyAll(*all.back(), deck);
    }
    // Nothing else may go to standard output: memoryOf turns the whole of it into a double, and
    // other text would make that 0.
    std::printf("%f", residentMegabytes() - before);
}

double memoryOf(const QString& path, int copies)
{
    QProcess process;
    process.start(QCoreApplication::applicationFilePath(), {"deck", "--memory", path, QString::number(copies)});
    process.waitForFinished(-1);
    return process.readAllStandardOutput().toDouble();
}

// --- passes ---

class Application : WithEngine
{
public:
    double recolour(const QByteArray& file)
    {
        const Deck deck = open(file);
        // Work left over from opening runs before the clock starts. Closing and another idle
        // afterwards keep this deck's work out of the next run.
        idle();
        const double time = milliseconds([&] { pass(deck, colorPass()); });
        closeActiveDocument();
        idle();
        return time;
    }

private:
    void TestBody() override {}
};

void measure()
{
    // The child that memoryOf starts has to leave here, before the benchmarks, or it would start
    // children itself.
    if (const QStringList words = qApp->property("arguments").toStringList(); words.value(1) == "--memory")
        return measureMemory(words.value(2), words.value(3).toInt());

    const QByteArray many = talkOf(200);
    print("200 slides out one by one and back / one copy each way",
          compare(
              5, [&] { return oneByOne(many); }, [&] { return asRanges(many); }),
          3);
    const QTemporaryDir folder;
    const QString path = folder.filePath("pictures.pptx");
    writeFile(path, largePictures());
    print("large pictures with two working copies / alone", {memoryOf(path, 2), memoryOf(path, 0)}, 1.25, "MB");

    const QByteArray few = talkOf(20);
    Application application;
    print("new colours for 200 slides / for 20",
          compare(
              5, [&] { return application.recolour(many); }, [&] { return application.recolour(few); }),
          12);
}

const Topic topic("deck", measure);

} // namespace
