// What adjusting a collage costs beside painting its slide, and several filters in one pass beside a single one.
#include "bench/bench.h"
#include "host/shell/kxview.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/beautify/info/thumbnails.h"
#include "zenpando/document/pictures/filters/kfilter_colors.h"
#include "zenpando/picture/collage/kplacingpicturescontext.h"
#include "zenpando/picture/placingtool/kxplacingpicturesscreenshottool.h"

#include <QMouseEvent>
#include <QPainter>

using namespace bench;

namespace
{

// The number picks the two hues: photo(3) runs from 111 to 213, and photo(6) starts at 222 and
// ends at 426 % 360 = 66. At 4000 by 3000 each has twelve million pixels.
QImage photo(int number)
{
    QImage image(4000, 3000, QImage::Format_RGB32);
    QPainter painter(&image);
    QLinearGradient light(0, 0, 4000, 3000);
    light.setColorAt(0, QColor::fromHsl(number * 37 % 360, 200, 90));
    light.setColorAt(1, QColor::fromHsl(number * 71 % 360, 120, 200));
    painter.fillRect(image.rect(), light);
    return image;
}

// The using lines make these members of the fixture public, so that plain functions can reach
// them.
struct Application : HostFixture {
    using HostFixture::presentation;
    using HostFixture::view;
    void TestBody() override {}
};

// Drags the first border as a hand would: press, move, release. The distance goes into both x and
// y, so it works for an upright border as well as for a level one. The tool needs at least one
// border.
void moveBorder(KxPlacingPicturesScreenShotTool& tool, int distance)
{
    const auto send = [&](QEvent::Type type, const QPoint& point) {
        QMouseEvent event(type, point, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        tool.takeMouse(event);
    };
    // Read once before the first event, since the move shifts the handle and all three points have
    // to refer to where it began.
    const QPoint border = tool.splitRoot().borders()[0]->handle.center();
    send(QEvent::MouseButtonPress, border);
    send(QEvent::MouseMove, border + QPoint(distance, distance));
    send(QEvent::MouseButtonRelease, border + QPoint(distance, distance));
}

void measureBorders()
{
    Application application;
    _Slide& slide = *application.presentation().slides().item(1);
    slide.select();
    // Leaves the slide empty, so that the list taken below holds just the nine photos, in the
    // order they were added.
    slide.shapes().range().remove();
    for (int i = 0; i < 9; ++i)
        slide.shapes().addPicture(pngOf(photo(i)), float(i * 20), 20);
    const std::vector<Shape*> pictures = slide.shapes().range().shapes();
    KPlacingPicturesContext context(slide);
    context.initFromPictures({}, pictures);
    const KPlacingPicturesScheme scheme = context.buildSchemes(9, true).front();
    application.presentation().transactionTool().change([&] { return applyPlacingScheme(scheme, slide, true); });
    KxPlacingPicturesScreenShotTool* tool =
        KxPlacingPicturesScreenShotTool::open(application.view(), readPlacingInfo(*pictures[0]));
    // The sign flips before each step, so the moves go -8, 8, -8 and the border swings between two
    // places instead of running to the edge.
    int way = 8;
    const auto step = [&] {
        way = -way;
        return milliseconds([&] { moveBorder(*tool, way); });
    };
    // With the same pictures in another size as after a step.
    const auto painting = [&] {
        // The step moves the border but its time is dropped; only the rendering counts. A picture
        // whose frame changed is also made one unit wider and higher, so it can't be drawn from
        // what was kept for the old size. Frames and pictures have to be in the same order.
        const QVector<QRect> before = tool->frames();
        step();
        for (int i = 0; i < before.size(); ++i)
            if (tool->frames()[i] != before[i])
                pictures[size_t(i)]->setFrame(pictures[size_t(i)]->frame().adjusted(0, 0, 1, 1));
        return milliseconds([&] { renderSlideThumbnail(&slide, tool->size()); });
    };
    // An untimed step first, so that preparing the large photos once doesn't weigh on the
    // comparison.
    step();
    print("a border between nine large photos moves / painting", compare(9, step, painting), 2);
    tool->onCancelClicked();
}

void measureFilters()
{
    // Converted once, outside the time, so both sides start from the same picture in the same
    // format.
    const QImage image = photo(1).convertToFormat(QImage::Format_ARGB32);
    KFilter_HueModifier hue(40, 10, 5);
    KFilter_Contrast contrast(20);
    KFilter_ColorMask mask(QColor(200, 120, 40, 80));
    const auto run = [&](const QList<KFilter_Base*>& filters) {
        return milliseconds([&] { applyImageFilters(image, filters); });
    };
    // The hue filter is also the first of the three, so the ratio shows what contrast and mask add
    // to it.
    print("three colour filters / the hue filter",
          compare(
              9,
              [&] {
                  return run({&hue, &contrast, &mask});
              },
              [&] { return run({&hue}); }),
          1.4);
}

// Two topics, so that main gives each a process of its own and the collage's photos don't burden
// the filters.
const Topic borders("collage-borders", measureBorders);
const Topic filters("picture-filters", measureFilters);

} // namespace
