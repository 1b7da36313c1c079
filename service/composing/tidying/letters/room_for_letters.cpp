#include "service/composing/tidying/letters/room_for_letters.h"

#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/forms.h"
#include "service/composing/tidying/letters/letter_text.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <numeric>

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
static constexpr double clearance = 6;
static constexpr double aboveOthers = 0.02;
static constexpr double besidePanel = 0.06;  // of the panel's, if that is small
static constexpr double betweenTexts = 0.65; // of the gap above or below
static constexpr double onCover = 0.8;       // too: it tells a title from the names below it
static constexpr double besideOthers = 0.03; // of the page's width
static constexpr double betweenColumns = 2;  // of the letters' size
static constexpr double betweenLabels = 0.9; // too, where there is no other room
static constexpr double usualLine = 1.2;     // of the letters' size

// How much larger the letters could be there.
static double growthIn(const QRectF& area, const QRectF& letters)
{
    constexpr double most = 1.7;
    return std::min({area.width() / letters.width(), area.height() / letters.height(), most});
}

static bool isBetter(const QRectF& one, const QRectF& other, const QRectF& letters)
{
    const double by = growthIn(one, letters) - growthIn(other, letters);
    return std::abs(by) < 0.02 ? areaOf(one) > areaOf(other) : by > 0;
}

// The side of the obstacle on which the letters stand; if there are two, the larger one.
static QRectF without(const QRectF& area, const QRectF& obstacle, const QRectF& letters)
{
    if (!area.intersects(obstacle))
        return area;
    QRectF best;
    for (const QRectF& part : {QRectF(area.topLeft(), QPointF(obstacle.left(), area.bottom())),
                               QRectF(area.topLeft(), QPointF(area.right(), obstacle.top())),
                               QRectF(QPointF(obstacle.right(), area.top()), area.bottomRight()),
                               QRectF(QPointF(area.left(), obstacle.bottom()), area.bottomRight())})
        if (part.width() > 0 && part.height() > 0 && grown(part, 0.5).contains(letters) && areaOf(part) > areaOf(best))
            best = part;
    return best.isNull() ? letters : best;
}

// Where they can become the largest, between obstacles above and below them, and what stands beside them there.
static QRectF bestBetween(const QVector<QRectF>& obstacles, const QRectF& area, const QRectF& letters)
{
    constexpr double nearly = 0.5;
    QVector<double> tops{area.top()}, bottoms{area.bottom()};
    for (const QRectF& one : obstacles) {
        if (one.bottom() > area.top() && one.bottom() < letters.top() + nearly)
            tops += one.bottom();
        if (one.top() < area.bottom() && one.top() > letters.bottom() - nearly)
            bottoms += one.top();
    }
    QRectF best = letters;
    for (const double top : qAsConst(tops))
        for (const double bottom : qAsConst(bottoms)) {
            QRectF free(QPointF(area.left(), top), QPointF(area.right(), bottom));
            for (const QRectF& one : obstacles)
                if (one.bottom() > top && one.top() < bottom) {
                    if (one.center().x() < letters.center().x())
                        free.setLeft(std::max(free.left(), one.right()));
                    else
                        free.setRight(std::min(free.right(), one.left()));
                }
            if (grown(free, nearly).contains(letters) && isBetter(free, best, letters))
                best = free;
        }
    return best;
}

RoomForLetters::RoomForLetters(const Drawing& drawing, double distance, double ofMargin)
    : m_drawing(drawing)
    , m_distance(distance)
    , m_ofMargin(ofMargin)
{
}

QString RoomForLetters::alignmentOf(int shape) const
{
    QString& known = m_alignments[shape];
    if (known.isEmpty())
        known = Inheritance(m_drawing.slide, m_drawing.at(shape).node)
                    .ofParagraph(m_drawing.at(shape).lines.first().paragraph, "algn")
                    .as_string("l");
    return known;
}

QRectF RoomForLetters::around(const QVector<int>& shapes, const QRectF& letters) const
{
    const double margin = clearance * m_drawing.scale;
    const double beyond = m_ofMargin * m_drawing.scale;
    QRectF reach = m_drawing.area.adjusted(-beyond, 0, beyond, 0);
    const QRectF within = m_drawing.withinMargins().adjusted(-beyond, 0, beyond, 0);
    reach.setCoords(std::max(reach.left(), within.left()), reach.top(), std::min(reach.right(), within.right()),
                    std::min(reach.bottom(), within.bottom()));
    reach |= letters;
    const QRectF own =
        shapes.size() == 1 ? m_drawing.withoutInsets(shapes.first(), m_drawing.boxes[shapes.first()]) : letters;
    QVector<int> others;
    QRectF panel; // the smallest on which they stand
    bool isOnPicture = false;
    for (int other = 0; other < m_drawing.content.shapes.size(); ++other) {
        const SlideShape& one = m_drawing.at(other);
        const QRectF box = m_drawing.shownBox(other);
        if (shapes.contains(m_drawing.topOf(other)) || shapes.contains(other) || !m_drawing.isSeen(other))
            continue;
        if (one.kind == Kind::Line && std::min(box.width(), box.height()) > margin)
            continue; // it crosses its box somewhere
        if (one.kind == Kind::Chart && box.intersects(letters))
            return letters; // it has letters and lines of its own
        if (shareIn(letters, box) <= 0.8) {
            others += other;
            continue;
        }
        const QRectF form = m_drawing.withinForm(other);
        const double beside = std::min(besideOthers * m_drawing.page.width(), besidePanel * box.width());
        const double above = std::min(aboveOthers * m_drawing.page.width(), besidePanel * box.height());
        const auto marginWith = [&](double left) { return std::min(beside, std::max(margin, left)); }; // by its frame
        reach = (reach & form.adjusted(marginWith(own.left() - form.left()), above,
                                       -marginWith(form.right() - own.right()), -above)) |
                letters;
        if (panel.isNull() || areaOf(box) < areaOf(panel)) {
            panel = box;
            isOnPicture = one.kind == Kind::Picture;
        }
    }
    const QRectF around = grown(letters, besideOthers * m_drawing.page.width());
    if (isOnPicture && shapes.size() == 1 && // which may show a panel that is as large as the frame
        !shownAround(around, m_drawing.order.users.picture, m_drawing.content.size).isValid())
        reach = (reach & own) | letters;
    const double line = usualLine * m_drawing.content.usualSize(shapes) * m_drawing.growth;
    QVector<QRectF> clear; // around the others
    for (const int other : qAsConst(others)) {
        const QRectF box = m_drawing.shownBox(other);
        if (!panel.isNull() && !grown(box, 0.1).intersects(grown(panel, -margin)))
            continue;
        if (gapBetween(letters, box) > 0) {
            clear += withMargin(other, letters, line);
            continue;
        }
        const QPointF towards = box.center() - letters.center(); // it reaches no further into that
        if (std::abs(towards.x()) * letters.height() > std::abs(towards.y()) * letters.width())
            towards.x() > 0 ? reach.setRight(std::min(reach.right(), letters.right()))
                            : reach.setLeft(std::max(reach.left(), letters.left()));
        else
            towards.y() > 0 ? reach.setBottom(std::min(reach.bottom(), letters.bottom()))
                            : reach.setTop(std::max(reach.top(), letters.top()));
    }
    const QRectF wide =
        std::accumulate(clear.begin(), clear.end(), reach,
                        [&](const QRectF& area, const QRectF& obstacle) { return without(area, obstacle, letters); });
    const QRectF tall = bestBetween(clear, reach, letters);
    const bool mayFlow = shapes.size() == 1 && isNote(m_drawing, shapes.first()); // its lines can break anew
    reach = !mayFlow && isBetter(tall, wide, letters) ? tall : wide;
    return onSameGround(reach, letters) | letters | (shapes.size() == 1 ? reach & onPaper(shapes.first()) : QRectF());
}

QRectF RoomForLetters::inFrame(int text, const QRectF& letters, double size) const
{
    constexpr double air = 0.3; // of the letters' size
    const QRectF& frame = m_drawing.boxes[text];
    QRectF reach = m_drawing.withoutInsets(text, m_drawing.withinForm(text));
    double above = 0, below = 0; // taken by badges
    for (int other = text + 1; other < m_drawing.content.shapes.size(); ++other) {
        const QRectF badge = m_drawing.shownBox(other);
        if (!m_drawing.isSeen(other) || m_drawing.isLine(other) || !badge.intersects(frame) || holds(badge, frame))
            continue;
        if (badge.right() < letters.left() || badge.left() > letters.right()) {
            if (sharedHeight(badge, letters) <= 0)
                continue;
            if (badge.left() > letters.right())
                reach.setRight(std::min(reach.right(), std::max(letters.right(), badge.left() - air * size)));
            else
                reach.setLeft(std::max(reach.left(), std::min(letters.left(), badge.right() + air * size)));
            continue;
        }
        if (badge.center().y() < letters.top())
            above = std::max(above, std::min(badge.bottom() + air * size, letters.top()) - reach.top());
        else if (badge.center().y() > letters.bottom())
            below = std::max(below, reach.bottom() - std::max(badge.top() - air * size, letters.bottom()));
    }
    if (Inheritance(m_drawing.slide, m_drawing.at(text).node).ofFrame("anchor").as_string("t") == QString("ctr"))
        above = below = std::max(above, below);
    return reach.adjusted(0, above, 0, -below);
}

QRectF RoomForLetters::onPaper(int shape) const
{
    return m_drawing.isPlacedOnPaper(shape) ? m_drawing.withoutInsets(shape, m_drawing.boxes[shape]) : QRectF();
}

// `line`: the height of one of the letters'.
QRectF RoomForLetters::withMargin(int shape, const QRectF& letters, double line) const
{
    constexpr double larger = 0.3; // of their height, above and below: they may become so
    const double higher = larger * letters.height();
    const QString form = m_drawing.at(shape).node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
    const QRectF other = besideWords(form, m_drawing.shownBox(shape), letters.adjusted(0, -higher, 0, higher));
    const bool isText = m_drawing.at(shape).hasText() && !m_drawing.at(shape).isPainted;
    const double left = letters.left() - other.right(), right = other.left() - letters.right();
    const double beside = std::max(left, right);
    const double above = std::max(other.top() - letters.bottom(), letters.top() - other.bottom());
    const auto least = [](double gap, double margin) { return gap > 0 ? std::min(gap, margin) : margin; };

    double wide = least(beside, (isText ? 1 : m_distance) * besideOthers * m_drawing.page.width());
    const double size = m_drawing.at(shape).size() * m_drawing.growth;
    const bool areLabels = m_distance < 1 && std::max(letters.height(), other.height()) < 2 * size;
    if (isText && beside > 0) // small ones can stand nearer
        wide = std::min(wide, (areLabels ? betweenLabels : betweenColumns) * size);
    if (isText && beside > 0 && alignmentOf(shape) != (right > 0 ? "l" : "r"))
        wide = (beside + wide) / 2; // it may come nearer, too
    const double clear = clearance * m_drawing.scale;
    const bool isFooter = m_drawing.order.drawing.footers.contains(shape); // which belongs to the page
    double high = isText && !isFooter
                      ? std::max(0.0, above) * (m_drawing.order.drawing.isCover() ? onCover : betweenTexts)
                      : least(above, other.height() < 2 * clear
                                         ? clear // letters stand on lines
                                         : std::max(0.5 * line, m_distance * aboveOthers * m_drawing.page.width()));
    if (isText && beside > 0 && above > 0) { // they pass each other where there is more room for larger letters
        const bool passesAbove = beside * letters.height() < above * letters.width();
        (passesAbove ? wide : high) = (passesAbove ? beside : above) + 1;
    } else if (beside > above && above > 0) { // they come to stand above each other only with air between them
        high = std::max(high, 0.5 * line);
        wide = std::min(wide, 0.5 * line);
    }
    const QRectF clearOfWords = other.adjusted(-wide, -high, wide, high);
    if (!isText)
        return clearOfWords;
    const QRectF marked = m_drawing.withMarks(shape, other);
    const double besideMark =
        least(marked.left() - letters.right(), 0.8 * m_drawing.at(shape).size() * m_drawing.growth);
    return marked.adjusted(-besideMark, 0, 0, 0) | clearOfWords;
}

// The ground below them is no calmer than what lies around, and not just where they touch some art.
bool RoomForLetters::isOnPattern(const QRectF& letters) const
{
    const QPointF middle = letters.center();
    const QColor ground = m_drawing.order.inks.groundOf(letters);
    const std::array halves{QRectF(letters.topLeft(), QPointF(middle.x(), letters.bottom())),
                            QRectF(letters.topLeft(), QPointF(letters.right(), middle.y())),
                            QRectF(QPointF(middle.x(), letters.top()), letters.bottomRight()),
                            QRectF(QPointF(letters.left(), middle.y()), letters.bottomRight())};
    return m_drawing.isPatterned || std::none_of(halves.begin(), halves.end(),
                                                 [&](const QRectF& half) { return m_drawing.isEvenIn(half, ground); });
}

QRectF RoomForLetters::onSameGround(QRectF reach, const QRectF& letters) const
{
    constexpr double other = 1.15; // contrast
    constexpr double edge = 1.08;  // of a faint panel
    const Inks& inks = m_drawing.order.inks;
    const QColor ground = inks.groundOf(letters);
    if (isOnPattern(letters))
        return reach;
    const double step = clearance * m_drawing.scale, wide = besideOthers * m_drawing.page.width(),
                 high = aboveOthers * m_drawing.page.width();
    const auto isEdge = [&](const QRectF& one, const QRectF& next) { // and no soft shading
        return contrast(inks.groundOf(one), inks.groundOf(next)) > edge;
    };
    const auto goesOn = [&](const QRectF& strip, const QRectF& next) {
        return contrast(inks.groundOf(strip), ground) < other && !isEdge(strip, next);
    };
    const auto limit = [&](double from, double to, double margin, auto stripAt) {
        const double by = to > from ? step : -step;
        for (double at = from; (to - at) * by > 0; at += by)
            if (!goesOn(stripAt(std::min(at, at + by)), stripAt(std::min(at, at + by) + by))) {
                const double kept = isEdge(stripAt(at - step), stripAt(at + step)) ? margin : step;
                return std::abs(at - from) > kept ? at - std::copysign(kept, by) : from;
            }
        return to;
    };
    const auto column = [&](double left) { return QRectF(left, letters.top(), step, letters.height()); };
    const auto row = [&](double top) { return QRectF(letters.left(), top, letters.width(), step); };
    reach.setLeft(limit(letters.left(), reach.left(), wide, column));
    reach.setRight(limit(letters.right(), reach.right(), wide, column));
    reach.setTop(limit(letters.top(), reach.top(), high, row));
    reach.setBottom(limit(letters.bottom(), reach.bottom(), high, row));
    return reach;
}

bool RoomForLetters::isCut(const QRectF& place, const QRectF& letters) const
{
    const double beside = clearance * m_drawing.scale;
    const QColor ground = m_drawing.order.inks.groundOf(letters);
    if (isOnPattern(letters))
        return false;
    const auto runs = [&](double by, const QRectF& added) { return by > 1 && !m_drawing.isEvenIn(added, ground); };
    return runs(letters.left() - place.left(),
                {QPointF(place.left() - beside, place.top()), QPointF(letters.left(), place.bottom())}) ||
           runs(place.right() - letters.right(),
                {QPointF(letters.right(), place.top()), QPointF(place.right() + beside, place.bottom())}) ||
           runs(letters.top() - place.top(),
                {QPointF(place.left(), place.top()), QPointF(place.right(), letters.top())}) ||
           runs(place.bottom() - letters.bottom(),
                {QPointF(place.left(), letters.bottom()), QPointF(place.right(), place.bottom())});
}
