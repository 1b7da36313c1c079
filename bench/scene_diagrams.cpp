// What it costs to tune a diagram while the slide follows.
#include "bench/bench.h"

#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/belongings.h"
#include "host/testing/hostfixture.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/scene/numbers/knumdiagramdataservice.h"
#include "zenpando/scene/timeline/ktimelinedataservice.h"

#include <QFile>

using namespace bench;

namespace
{

constexpr const char* service = "pomraapiquarx";

struct Application : HostFixture {
    void TestBody() override {}
    using HostFixture::presentation;
};

QJsonValue ask(const QString& path, const QJsonObject& question)
{
    return QJsonDocument::fromJson(fetchFromStandIn(getDomainUrlWithPath(service, path), &question)).object()["data"];
}

// The template's files as a page tells them, so that only the first request goes out.
QVariantMap filesOf(const QVariantMap& templateInfo)
{
    // One request asks for the files of all slides of the template, by their sid.
    QJsonArray ids;
    for (const QVariant& slide : templateInfo["slides"].toList())
        ids.append(slide.toMap()["sid"].toInt());
    QVariantList lists;
    for (const QJsonValue file : ask("/proxy/easy/pandov3/fetch/fileurls", {{"ids", ids}})["fetchResults"].toArray())
        lists.append(QVariantMap{{"storage_url", file["mb_url"].toString()},
                                 {"file_size", file["filesize"].toString()},
                                 {"md5", file["md5"].toString()},
                                 {"extra", QVariantMap{{"id", file["id"].toInt()}}}});
    return {{"lists", lists}};
}

// Runs begin and waits until the service signals its end. The connection is made first, so an end
// that comes while begin still runs is noticed too. Returns false if the waiting stops without
// that signal.
template<class Service>
bool waitForEnd(Service& timelines, const std::function<void()>& begin)
{
    bool hasEnded = false;
    const auto connection = QObject::connect(&timelines, &Service::applyTemplteFinish, [&] { hasEnded = true; });
    begin();
    waitUntil([&] { return hasEnded; });
    // The lambda refers to hasEnded, which dies on return, so a later signal must not reach it.
    QObject::disconnect(connection);
    return hasEnded;
}

double memory() // megabytes that are in use
{
    // The second field counts resident pages, taken as 4096 bytes each: 25000 pages give 102.4.
    // Gives 0 where the file can't be opened.
    QFile file("/proc/self/statm");
    return file.open(QIODevice::ReadOnly) ? file.readAll().split(' ')[1].toDouble() * 4096 / 1e6 : 0;
}

void measure()
{
    const Application application;
    _Presentation& user = application.presentation();
    QObject page;

    KNumDiagramDataService& numbers = *ZenPandoManager::instance()->getNumDiagramDataService();
    const QVariantMap bars =
        ask("/beautify/scene/v1/numbers", {{"count", 3}})["styles"][0]["templateInfo"].toObject().toVariantMap();
    // Inserted after slide 1, so the diagram stands on slide 2, which is fetched next and has to
    // exist by then.
    waitForEnd(numbers, [&] { numbers.insertNumDiagram(1, {bars, {}}, {}, &page); });
    _Slide& slide = *user.slides().item(2);
    float value = 0;
    const auto paint = [&] { drawing::paintSlide(slide, QSize(1280, 720)); };
    print("a slider's step with its repaint / painting the slide",
          compare(
              15,
              [&] {
                  return milliseconds([&] {
                      // The step is cancelled within the time, so each round starts from the same
                      // document and no undo steps pile up.
                      user.transactionTool().begin();
                      // The value climbs by 7 from 0 to 91 and then goes back to 3, so each step
                      // differs from the last and the slide really has to be painted again.
                      numbers.setNumValue(2, numbers.diagramID(), "1", value = value < 90 ? value + 7 : 3);
                      paint();
                      user.transactionTool().cancel();
                  });
              },
              [&] {
                  // Without this the baseline would get the picture kept from the round before. It
                  // stays outside the time.
                  drawing::forgetPaintedSlides();
                  return milliseconds(paint);
              }),
          2);

    KTimelineDataService& timelines = *ZenPandoManager::instance()->getTimelineDataService();
    TimelineChoice choice;
    choice.templateInfo =
        ask("/beautify/scene/v1/timelines", {{"count", 9}})["styles"][0]["templateInfo"].toObject().toVariantMap();
    choice.files = filesOf(choice.templateInfo);
    choice.emphasis = QStringList{"7"}; // so that all files are needed
    const QSize size(640, 360);
    QStringList files;
    for (const QVariant& file : choice.files["lists"].toList())
        files.append(onlineTemplateLocalPath(file.toMap()["storage_url"].toString()));
    const auto preview = [&] { waitForEnd(timelines, [&] { timelines.requestTimeLinePreview(1, choice, size, &page); }); };
    // The first preview runs before the comparison, so what is needed only once doesn't count.
    preview();
    print("a preview / opening and painting its files",
          compare(
              9, [&] { return milliseconds(preview); },
              [&] {
                  return milliseconds([&] {
                      for (const QString& path : files) {
                          // Each file is opened, its first slide painted at the size of the
                          // preview, and closed again before the next, all within the time.
                          const OpenFreePresentationFileHelper file(path);
                          drawing::paintSlideOnce(*file.GetPresentation()->slides().item(1), size);
                      }
                  });
              }),
          2);

    double early = 0;
    for (int hover = 1; hover <= 200; ++hover) {
        preview();
        // The first reading waits for 20 previews, so that caches which fill at the start don't
        // look like a leak; what the other 180 add shows steady growth.
        if (hover == 20)
            early = memory();
    }
    print("memory after 200 previews / after 20", {memory(), early}, 1.1, "MB");
}

const Topic topic("scene-diagrams", measure);

} // namespace
