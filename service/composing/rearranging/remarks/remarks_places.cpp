/*
 * Looks for the best new boxes for a figure and its remarks, weighed by the size of letters and
 * figure and by how well lines break. The search goes through rooms, growths of the figure and
 * sizes of letters, and tries each combination. In a try, remarks above and below take their
 * strips first; then the columns at the sides are measured, evened out and placed in what is left.
 * A try that doesn't fit, or would hide the page's art, yields nothing.
 */
#include "service/composing/rearranging/remarks/remarks_places.h"

#include "service/composing/rearranging/rearranger.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

using Places = RemarksPlaces::Places;
using Remark = Remarks::Remark;

RemarksPlaces::RemarksPlaces(Drawing& drawing, const Remarks& remarks)
    : m_drawing(drawing)
    , m_remarks(remarks)
    , m_column(drawing)
    , m_scale(drawing.scale)
    , m_headline(remarks.headline)
{
    if (const Passages& title = drawing.order.drawing.title; !title.isEmpty()) {
        m_headline |= drawing.letters[title.first().parts.first().shape];
        m_title = drawing.boxes[title.first().parts.first().shape];
    }
}

// What is free below the headline; beside the page's art the user may have had more, further down.
QVector<QRectF> RemarksPlaces::rooms() const
{
    constexpr double inLine = 8; // points
    QRectF all = m_remarks.shown;
    for (const Remark& one : m_remarks.all)
        all |= one.was;
    const QRectF free = roomInLine(m_drawing, all, m_headline, 1.3 * between * m_scale);
    const double top = std::max(free.top(), all.top());
    QRectF kept(QPointF(std::min(free.left(), all.left()), top),
                QPointF(std::max(free.right(), all.right()), free.bottom()));
    QVector<QRectF> rooms{free, kept};
    // A centred headline's words begin well inside their frame, whose left edge then tells where
    // the content may start.
    const bool isCentred = !m_title.isNull() && m_headline.left() > m_title.left() + 2 * inLine * m_scale;
    const double start = isCentred ? m_title.left() : m_headline.left();
    for (QRectF& room : rooms) {
        if (start < all.left() + inLine * m_scale)
            room.setLeft(std::max(room.left(), start));
        const double middle = m_headline.center().x();
        if (std::abs(m_remarks.shown.center().x() - middle) < inLine * m_scale) {
            // As much room at both sides of the middle: 40 to 900 around 480 leaves 420 each way,
            // so 60 to 900.
            const double half = std::min(middle - room.left(), room.right() - middle);
            room = {middle - half, room.top(), 2 * half, room.height()};
        }
    }
    return rooms;
}

std::optional<Places> RemarksPlaces::best()
{
    constexpr double good = 20, step = 1; // points, on a slide of the usual size
    constexpr double mostRaised = 1.7;
    constexpr double leastFigure = 0.98, stepOfFigure = 0.03; // nobody sees that
    constexpr double ofFigure = 0.5;                          // against letters
    double largest = 0, least = 1e9;
    for (int i = 0; i < m_remarks.all.size(); ++i)
        if (m_remarks.all[i].isAside()) {
            largest = std::max(largest, at(i).size());
            least = std::min(least, at(i).size());
        }
    // Remarks of 10 and 12 points at scale 1 are tried at 17, as 1.7 times the smallest is less
    // than 20, then down to 12. So none ends up smaller than the largest is now.
    const double most = std::max(largest, std::min(good * m_scale, mostRaised * least));
    std::optional<Places> best;
    for (const QRectF& room : rooms())
        for (double figure = mostGrown(room); figure > leastFigure - stepOfFigure; figure -= stepOfFigure)
            for (double letters = most; letters > largest - 0.001; letters -= step * m_scale) {
                // The last step is lifted to the least size: from a growth of 1 the figure is
                // tried at 1 and 0.98, as 0.97 is lifted and 0.94 ends the loop.
                const double scale = std::max(leastFigure, figure);
                std::optional<Places> tried = placesFor({room, scale, letters, letters / least});
                if (!tried)
                    continue;
                // Comes on top of what measure took off for poorly broken lines. A figure grown by
                // 1.21 counts as much as letters grown by 1.1. Of equals the first one tried
                // stays.
                tried->merit += std::log(letters / largest) + ofFigure * std::log(scale);
                if (!best || tried->merit > best->merit)
                    best = tried;
            }
    return best;
}

// Until it looks blurred, or fills the room.
double RemarksPlaces::mostGrown(const QRectF& room) const
{
    constexpr double most = 1.29;
    const SlideShape& figure = m_drawing.at(m_remarks.figure.first());
    double by = std::min(
        {most, m_drawing.largestGrowthOf(m_remarks.figure), scaleBetween(m_remarks.shown.size(), room.size())});
    if (is(figure.node, "p:pic"))
        by = std::min(by, sharpGrowthOf(m_drawing.order.subjectOf(figure), figure.box.width(), m_drawing.page.width()));
    // At least 1, even when the room is smaller; placesFor then refuses what doesn't fit.
    return std::max(1.0, by);
}

// Lines need some length to be seen, also those that end in front of the figure.
double RemarksPlaces::besideFigure(Remarks::Side side, double scale) const
{
    constexpr double gap = 20, ofLine = 30; // points
    const QVector<int> remarks = m_remarks.at(side);
    double widest = remarks.isEmpty() ? 0 : gap * m_scale;
    for (const int one : remarks)
        if (const Remarks::Leader* leader = m_remarks.leaderOf(one)) {
            // Positive where the line ends before it reaches the figure, a stretch that grows with
            // the figure. With a spot 8 points before it, both scales being 1, 38 points stay
            // free.
            const double before = side == Remarks::Left ? m_remarks.shown.left() - leader->spot.x()
                                                        : leader->spot.x() - m_remarks.shown.right();
            widest = std::max(widest, ofLine * m_scale + scale * std::max(0.0, before));
        }
    return widest;
}

// With each of their lines whole they need no more room.
double RemarksPlaces::widestAside(double letters) const
{
    constexpr double most = 0.34; // of the page
    constexpr double spare = 1.05;
    double widest = 0;
    for (int i = 0; i < m_remarks.all.size(); ++i)
        if (const int text = m_remarks.all[i].shape; m_remarks.all[i].isAside())
            widest = std::max(widest, m_drawing.withMarks(text, m_drawing.letters[text]).width() / at(i).size());
    // The widths are for letters of one point: words 120 wide at 12 points give 10, so letters of
    // 16 ask for 168 plus padding, unless the page's share is less.
    return std::min(most * m_drawing.page.width(), spare * letters * widest + 2 * padding * m_scale);
}

// The sizes come as a copy, since placeLines cuts their room and the caller still needs its own
// whole.
std::optional<Places> RemarksPlaces::placesFor(Sizes sizes)
{
    Places places;
    places.remarks.resize(m_remarks.all.size());
    places.raised.fill(1, m_remarks.all.size());
    Column left{Remarks::Left, m_remarks.at(Remarks::Left)}, right{Remarks::Right, m_remarks.at(Remarks::Right)};
    const QRectF& room = sizes.room;
    const double besideLeft = besideFigure(Remarks::Left, sizes.figure);
    const double besideRight = besideFigure(Remarks::Right, sizes.figure);
    const QSizeF figure = m_remarks.shown.size() * sizes.figure;
    const int columns = !left.remarks.isEmpty() + !right.remarks.isEmpty();
    const double free = (room.width() - figure.width() - besideLeft - besideRight) / columns;
    const double width = std::min(free, widestAside(sizes.letters));
    if (width <= 0)
        return {};
    left.width = left.remarks.isEmpty() ? 0 : width;
    right.width = right.remarks.isEmpty() ? 0 : width;
    left.left = room.left();
    const double start = room.left() + left.width + besideLeft;
    // What two columns don't need goes in halves to both sides of the figure. In a room 900 wide,
    // with a figure of 400 and gaps of 20, each has 230 free; if 180 will do, the spare is 100 and
    // the figure stands from 250 to 650.
    const double spare = right.remarks.isEmpty() || left.remarks.isEmpty() ? 0 : columns * (free - width);
    places.figure = {QPointF(start + spare / 2, m_remarks.shown.top()), figure};
    right.left = places.figure.right() + spare / 2 + besideRight;
    // Has to come before the checks of height: it cuts the room, which they see through the
    // reference.
    placeLines(places, sizes);
    if (figure.height() > room.height() + 0.1)
        return {};
    // The inner max keeps the clamp's limits in order where the figure is up to 0.1 higher than
    // the room.
    places.figure.moveTop(
        std::clamp(places.figure.top(), room.top(), std::max(room.top(), room.bottom() - figure.height())));
    // The order matters: measure finds the heights, level evens them out, and place turns them
    // into boxes.
    if (!measure(left, sizes, places) || !measure(right, sizes, places))
        return {};
    places.beginLevel = level(left, right);
    if (!place(left, sizes, places) || !place(right, sizes, places))
        return {};
    bringLinesNear(places);
    return hidesArt(places) ? std::nullopt : std::optional(places);
}

// Of the page.
bool RemarksPlaces::hidesArt(const Places& places) const
{
    constexpr double air = 10; // points
    return m_drawing.art.isHiddenBy(places.figure, m_remarks.shown) ||
           std::any_of(places.remarks.begin(), places.remarks.end(),
                       [&](const QRectF& box) { return m_drawing.art.isHiddenBy(grown(box, air * m_scale)); });
}

// What has begun in line with the figure, or had its middle, still does.
QRectF RemarksPlaces::spanOfLine(int remark, const Places& places, const QRectF& room) const
{
    constexpr double inLine = 10; // points
    const Remark& one = m_remarks.all[remark];
    const QRectF& figure = places.figure;
    QRectF span(room.left(), 0, room.width(), 0);
    if (m_drawing.isCentredBelow(one.shape, m_remarks.shown)) {
        const double half = std::min(figure.center().x() - room.left(), room.right() - figure.center().x());
        span = {figure.center().x() - half, 0, 2 * half, 0};
    } else if (std::abs(one.was.left() - m_remarks.shown.left()) < inLine * m_scale) {
        span.setLeft(figure.left());
    }
    return span;
}

// Above and below the figure; they take their room from it.
void RemarksPlaces::placeLines(Places& places, Sizes& sizes)
{
    constexpr double nearly = 0.97, mostRaised = 1.5;
    constexpr double larger = 1.15; // than those beside the figure
    for (int i = 0; i < m_remarks.all.size(); ++i) {
        const Remark& one = m_remarks.all[i];
        if (one.isAside())
            continue;
        QRectF place = spanOfLine(i, places, sizes.room);
        const double pad = one.isBoxed ? 2 * padding * m_scale : 0, width = place.width() - pad;
        // How far the letters may grow before the words, at their former width, outgrow the place.
        // The clamp still keeps them from shrinking.
        const double keepsLines = nearly * width / m_drawing.letters[one.shape].width();
        const double by =
            std::clamp(std::min({sizes.raised, larger * sizes.letters / at(i).size(), keepsLines}), 1.0, mostRaised);
        place.setHeight(m_column.heightOf(one.shape, width, by) + pad / 2);
        if (one.side == Remarks::Above) {
            place.moveTop(sizes.room.top());
            // The strip and a gap leave the room, so the figure and columns placed later stay
            // clear of it.
            sizes.room.setTop(place.bottom() + between * m_scale);
        } else {
            place.moveBottom(sizes.room.bottom());
            sizes.room.setBottom(place.top() - between * m_scale);
        }
        places.raised[i] = by;
        places.remarks[i] = place;
    }
}

void RemarksPlaces::bringLinesNear(Places& places) const
{
    constexpr double gap = 18; // points
    // Starts from the lowest of the figure and the columns, so this must follow their placing. The
    // min below lets a remark rise but not sink.
    double bottom = places.figure.bottom();
    for (int i = 0; i < m_remarks.all.size(); ++i)
        if (m_remarks.all[i].isAside())
            bottom = std::max(bottom, places.remarks[i].bottom());
    for (int i = 0; i < m_remarks.all.size(); ++i)
        if (m_remarks.all[i].side == Remarks::Below) {
            places.remarks[i].moveTop(std::min(places.remarks[i].top(), bottom + gap * m_scale));
            bottom = places.remarks[i].bottom();
        }
}

double RemarksPlaces::gainOf(const Places& places) const
{
    double sum = 0, count = 0;
    for (int i = 0; i < m_remarks.all.size(); ++i) {
        const double letters = widthOf(at(i).text());
        sum += letters * std::log(places.raised[i]);
        count += letters;
    }
    return std::exp(sum / std::max(1.0, count));
}
