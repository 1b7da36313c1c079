// Prints how the document engine's cost compares with what is unavoidable. Both sides of each ratio are measured
// in turns in one run, on decks made here, so that the machine's speed drops out.
#include "bench/bench.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/deck.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_comparison.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/document/units/unit_key.h"

#include <QApplication>
#include <QFile>
#include <QPainter>
#include <QProcess>
#include <QTemporaryDir>

#include <unistd.h>
#include <zip.h>

#include <cstdio>
#include <random>

using namespace bench;

namespace
{

// Each text names its shape and its slide, so deckOf(200, 8) writes 1600 texts of which no two are
// alike.
QByteArray deckOf(int slides, int shapes)
{
    Deck built = deck();
    for (int slide = 0; slide < slides; ++slide) {
        built.slide(LayoutObject);
        for (int shape = 0; shape < shapes; ++shape)
            built.shape(QString("Shape %1").arg(shape)).text(QString("Text %1 of slide %2").arg(shape).arg(slide));
    }
    return built.saved();
}

// Slides as templates leave them: a title and a list of items, each with its tags.
QByteArray taggedDeckOf(int slides, int items)
{
    Deck built = deck();
    for (int slide = 0; slide < slides; ++slide) {
        built.slide(LayoutObject).tagged(TagKey::slideType, "text").tagged(TagKey::beautifyFlag, "#vq#");
        // Item 0 is the title, hence <=: taggedDeckOf(200, 8) puts nine tagged shapes on each
        // slide.
        for (int item = 0; item <= items; ++item) {
            const QString type = item == 0 ? "a" : item % 2 ? "l_h_a" : "l_h_f";
            // An odd item and the even one after it share an index and differ in type. Items 1 and
            // 2 are l_h_a and l_h_f of 1_1_1; item 3 gives (3 + 1) / 2 = 2 and so starts 1_2_1.
            const QString index = item == 0 ? "1" : QString("1_%1_1").arg((item + 1) / 2);
            built.shape(QString("Shape %1").arg(item)).text(QString("Text %1 of slide %2").arg(item).arg(slide));
            built.tagged(TagKey::beautifyFlag, "#vq#").tagged(TagKey::unitType, type).tagged(TagKey::unitIndex, index);
            // The id repeats type and index, so item 3 gets diagram7_1*l_h_a*1_2_1. The 7 here and
            // the l1-1 below also occur in the key that readAllUnits and findAllDiagrams look for;
            // change them together.
            built.tagged(TagKey::unitId, "diagram7_1*" + type + '*' + index).tagged(TagKey::templateIndex, "7");
            built.tagged(TagKey::tagVersion, "3.0").tagged(TagKey::diagramGroupCode, item == 0 ? "" : "l1-1");
        }
    }
    return built.saved();
}

// The values are dropped, as only the lookups count. taggedDeckOf sets the first two tags on its
// shapes but not placingPicture, so lookups that find nothing are measured too.
void readAllTags(_Presentation& presentation)
{
    for (_Slide* slide : presentation.slides().all())
        for (Shape* shape : slide->shapes().range())
            for (const QString& tag : {TagKey::unitType, TagKey::unitIndex, TagKey::placingPicture})
                shape->tags().value(tag);
}

void readAllUnits(_Presentation& presentation)
{
    for (_Slide* slide : presentation.slides().all()) {
        // Built anew for each slide and each round, so the units are read again every time and not
        // taken from an earlier object.
        KBeautifySlide units(slide);
        units.buildUnits();
        // Says so when the tags of the deck and the key no longer fit together; otherwise a search
        // that finds nothing would pass for a fast one.
        if (!units.findUnitByKey("diagram*7*l1-1*l*1", true))
            std::puts("no unit was found");
    }
}

void findAllDiagrams(_Presentation& presentation)
{
    for (_Slide* slide : presentation.slides().all()) {
        BEAUTIFYDOCUMENT::DrawingShapes shapes;
        BEAUTIFYDOCUMENT::collectSlideUnits(slide, "diagram*7*l1-1*l*1", &shapes);
        // Takes the first shape that was collected, or null when there is none, so that front()
        // isn't called on an empty list.
        BEAUTIFYDOCUMENT::unitKey(shapes.empty() ? nullptr : shapes.front());
    }
}

// Neighbours made by taggedDeckOf have the same shape names and tags and differ in the slide
// number within their texts: alike in build, but not equal in content.
void compareAllSlides(_Presentation& presentation)
{
    for (_Slide* slide : presentation.slides().all())
        BEAUTIFYDOCUMENT::contentTreesEqual(slide, presentation.slides().item(slide->index() + 1));
}

// Noise, so that packing doesn't make the pictures small.
QImage photograph(unsigned seed)
{
    QImage image(1200, 800, QImage::Format_RGB32);
    std::mt19937 random(seed);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixel(x, y, random() | 0xFF000000);
    return image;
}

// The archive reads straight from the bytes of the file: the 0 tells libzip not to free them, and
// it makes no copy. The QByteArray must therefore stay alive and unchanged until the archive is
// closed or discarded.
zip_t* openArchive(const QByteArray& file)
{
    return zip_open_from_source(zip_source_buffer_create(file.constData(), file.size(), 0, nullptr), ZIP_RDONLY,
                                nullptr);
}

// The floor for opening a deck: every entry is unpacked and given to the parser, and each tree is
// thrown away before the next entry.
void inflateAndParse(const QByteArray& file)
{
    zip_t* archive = openArchive(file);
    for (zip_int64_t index = 0; index < zip_get_num_entries(archive, 0); ++index) {
        zip_stat_t entry;
        zip_stat_index(archive, index, 0, &entry);
        // Left uninitialized because zip_fread fills it at once; zeroing it would add work to the
        // baseline. entry.size is the unpacked size, so one read takes the whole entry.
        QByteArray bytes(int(entry.size), Qt::Uninitialized);
        zip_file_t* part = zip_fopen_index(archive, index, 0);
        zip_fread(part, bytes.data(), entry.size);
        zip_fclose(part);
        pugi::xml_document tree;
        // parse_ws_pcdata_single keeps a text of blanks where it is the only child of its element,
        // so a run that holds just a space isn't lost.
        tree.load_buffer(bytes.constData(), bytes.size(), pugi::parse_full | pugi::parse_ws_pcdata_single);
    }
    zip_discard(archive);
}

// Closing counts as well, since the presentation is destroyed before the function returns. The sum
// gives the reads a use, and a sum of 0 shows that the deck came out empty.
void openAndRead(const QByteArray& file)
{
    const std::unique_ptr<_Presentation> presentation = _Presentation::open(file);
    qint64 read = 0;
    for (_Slide* slide : presentation->slides().range())
        for (const Shape* shape : slide->shapes().range())
            read +=
                shape->name().size() + qint64(shape->frame().width()) + shape->textFrame().textRange().text().size();
    if (read == 0)
        std::puts("nothing was read");
}

// Entry by entry, packed as they are.
void copyArchive(const QByteArray& file, const QString& path)
{
    zip_t* from = openArchive(file);
    zip_t* to = zip_open(path.toLocal8Bit().constData(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    // ZIP_FL_COMPRESSED hands over the packed bytes, and 0 with -1 means the entry from its start
    // to its end, so nothing is inflated or deflated again.
    for (zip_int64_t index = 0; index < zip_get_num_entries(from, 0); ++index)
        zip_file_add(to, zip_get_name(from, index, 0), zip_source_zip(to, from, index, ZIP_FL_COMPRESSED, 0, -1), 0);
    // The entries are read from the source only now, while the target is written, so from has to
    // stay open until this call is done.
    zip_close(to);
    zip_discard(from);
}

// Times 50 edits, each in a step of its own, on the first shape of slide 3; the deck needs at
// least three slides. The caller keeps number, so the count runs on from call to call.
double editIn(Deck& deck, int& number)
{
    Shape& shape = deck.shape(3, 1);
    return milliseconds([&] {
        for (int turn = 0; turn < 50; ++turn) {
            deck.tool().begin();
            // x goes through 50 to 149 and starts again: number 99 gives 149 and 100 gives 50. Two
            // edits in a row never set the same frame, so each one changes something.
            shape.setFrame(QRectF(50 + ++number % 100, 50, 200, 100));
            deck.tool().commit("move");
        }
    });
}

// The second field of statm is the number of resident pages. With pages of 4096 bytes, 25600 of
// them give 100.
double residentMegabytes()
{
    QFile file("/proc/self/statm");
    file.open(QIODevice::ReadOnly);
    return file.readAll().split(' ')[1].toDouble() * sysconf(_SC_PAGESIZE) / 1048576;
}

// Runs in a process of its own: memory that was used once is not given back.
void measureMemory(const QString& path, int copies)
{
    const double before = residentMegabytes();
    // Keeps all copies open until the last reading; if they closed in the loop, three copies would
    // look like one.
    std::vector<std::unique_ptr<_Presentation>> open;
    for (int copy = 0; copy < copies; ++copy) {
        open.push_back(_Presentation::open(path));
        for (_Slide* slide : open.back()->slides().range())
            drawing::paintSlide(*slide, QSize(96, 54));
    }
    // The bare number must be all that this process prints, because memoryOf turns its whole
    // output into a double.
    std::printf("%f", residentMegabytes() - before);
}

double memoryOf(const QString& path, int copies)
{
    QProcess process;
    // Starts this same program. main passes the words on in the property "arguments", where
    // measureDocuments finds --memory at 1, the path at 2 and the number of copies at 3.
    process.start(QCoreApplication::applicationFilePath(), {"documents", "--memory", path, QString::number(copies)});
    process.waitForFinished(-1);
    return process.readAllStandardOutput().toDouble();
}

void measureDocuments()
{
    // The child started by memoryOf leaves here. Without further words value(1) is empty and the
    // topic is measured as usual.
    if (const QStringList words = qApp->property("arguments").toStringList(); words.value(1) == "--memory")
        return measureMemory(words.value(2), words.value(3).toInt());

    const QTemporaryDir folder;
    const QByteArray large = deckOf(200, 8);
    print("open 200 slides, read all names, frames, texts / unpack, parse",
          compare(
              9, [&] { return milliseconds([&] { openAndRead(large); }); },
              [&] { return milliseconds([&] { inflateAndParse(large); }); }),
          2);

    const QByteArray tagged = taggedDeckOf(200, 8);
    const std::unique_ptr<_Presentation> units = _Presentation::open(tagged);
    // The presentation is a temporary that dies at the end of the statement, so the time covers
    // opening and closing.
    const auto open = [&] { return milliseconds([&] { _Presentation::open(tagged); }); };
    const std::pair<const char*, void (*)(_Presentation&)> questions[] = {
        {"read tags of all shapes on 200 slides / open them", readAllTags},
        {"read the units of 200 slides / open them", readAllUnits},
        {"find the diagrams of 200 slides by key / open them", findAllDiagrams},
        {"compare each of 200 slides with the next / open them", compareAllSlides}};
    // ask is captured by a copy of its own because C++17 doesn't let a lambda capture a structured
    // binding by reference.
    for (const auto& [what, ask] : questions)
        print(what,
              compare(
                  9, [&, ask = ask] { return milliseconds([&] { ask(*units); }); }, open),
              0.1);

    Deck edited = deckFrom(large);
    int number = 0;
    const QString saved = folder.filePath("saved.pptx");
    print("save after one edit / copy the archive",
          compare(
              9,
              [&] {
                  // Renaming happens before the clock starts, so only the save is timed. The
                  // growing number gives a new name each round, and the deck is never saved
                  // unchanged.
                  edited.shape(100, 1).setName(QString::number(++number));
                  return milliseconds([&] { edited.presentation().saveCopyAs(saved, {}); });
              },
              [&] { return milliseconds([&] { copyArchive(large, folder.filePath("copied.pptx")); }); }),
          1.5);

    // Both decks have four shapes on a slide and differ only in length, so a ratio near 1 means
    // that an edit doesn't pay for the slides it leaves alone.
    Deck many = deckFrom(deckOf(500, 4));
    Deck few = deckFrom(deckOf(5, 4));
    // One untimed run for each deck keeps the costs of the very first edits out of the comparison.
    editIn(many, number);
    editIn(few, number);
    print("50 edits in steps at 500 slides / at 5",
          compare(
              21, [&] { return editIn(many, number); }, [&] { return editIn(few, number); }),
          1.2);

    int slide = 0;
    // Reads slide by reference, so each turn of the loop below paints the next slide twice in a
    // row: once new, once unchanged.
    const auto paint = [&] { drawing::paintSlide(many.on(slide), QSize(960, 540)); };
    std::vector<double> first, second;
    while (++slide <= 15) {
        first.push_back(milliseconds(paint));
        second.push_back(milliseconds(paint));
    }
    std::sort(first.begin(), first.end());
    std::sort(second.begin(), second.end());
    // Of 15 sorted times, index 7 is the median, with seven on either side; a single slow slide
    // doesn't move it.
    print("second picture of an unchanged slide / first", {second[7], first[7]}, 0.5);

    Deck pictures = deck();
    for (unsigned seed = 1; seed <= 12; ++seed)
        pictures.slide().picture(photograph(seed));
    const QString heavy = folder.filePath("pictures.pptx");
    pictures.presentation().saveCopyAs(heavy, {});
    // Each figure comes from a process of its own. If every copy held its own pictures, the ratio
    // would be near 3.
    print("memory of three open copies of a picture-heavy deck / of one", {memoryOf(heavy, 3), memoryOf(heavy, 1)}, 1.2,
          "MB");
}

// memoryOf passes this name to the new process, and main picks the topic by it; rename both
// together.
const Topic topic("documents", measureDocuments);

} // namespace
