#include "service/composing/tidying/drawing.h"

#include "service/composing/tidying/forms.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <QRegularExpression>

#include <array>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double nearlyInLine = 6;
constexpr double besideRow = 60;
constexpr double reachOfLine = 8;
constexpr double leastMoved = 2;
constexpr double straight = 2; // lines that stand or lie

constexpr double unevenGaps = 0.4;

class Aligner
{
public:
    explicit Aligner(Drawing& drawing)
        : m_drawing(drawing)
    {
    }

    // What stands in no row keeps its place beside it, lines their ends.
    bool run()
    {
        findCarriers();
        if (hasBentLines())
            return false;
        findTied();
        findBends(true);
        findBends(false);
        const QVector<QRectF> former = m_drawing.boxes, formerLetters = m_drawing.letters;
        for (const bool isLevel : {true, false})
            alignRows(m_free, isLevel);

        const auto moved = [&](int shape) { return m_drawing.boxes[shape].center() - former[shape].center(); };
        const QList<int> carried = m_carriers.values();
        for (auto rider = m_carriers.begin(); rider != m_carriers.end(); ++rider) {
            int carrier = rider.value();
            while (m_carriers.contains(carrier))
                carrier = m_carriers[carrier];
            const bool isAlone = carried.count(carrier) == 1; // others stay together at its head
            m_drawing.place(rider.key(), m_drawing.boxes[rider.key()].translated(
                                             isAlone ? moved(carrier)
                                                     : m_drawing.boxes[carrier].topLeft() - former[carrier].topLeft()));
        }
        for (const int shape : qAsConst(m_drawing.body))
            if (m_drawing.isLine(shape) && m_drawing.at(shape).group < 0)
                followEnds(shape, former);
        if (bringsTogether(m_free, former, formerLetters)) {
            m_drawing.boxes = former;
            m_drawing.letters = formerLetters;
        }
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(),
                           [&](int shape) { return moved(shape).manhattanLength() >= leastMoved; });
    }

private:
    // The smallest larger shape below each.
    void findCarriers()
    {
        const auto carries = [&](int one, int shape) {
            return one != shape && m_drawing.at(one).group < 0 && !m_drawing.isLine(one) &&
                   areaOf(m_drawing.shownBox(one)) > 1.3 * areaOf(m_drawing.shownBox(shape)) &&
                   shareIn(m_drawing.shownBox(shape), m_drawing.shownBox(one)) > 0.8;
        };
        for (const int shape : qAsConst(m_drawing.body)) {
            if (m_drawing.at(shape).group >= 0 || m_drawing.isLine(shape) || m_drawing.at(shape).isHidden)
                continue;
            int carrier = -1;
            for (const int other : qAsConst(m_drawing.body))
                if (carries(other, shape) &&
                    (carrier < 0 || areaOf(m_drawing.shownBox(other)) < areaOf(m_drawing.shownBox(carrier))))
                    carrier = other;
            if (carrier < 0)
                m_free += shape;
            else
                m_carriers[shape] = carrier;
        }
    }

    // Only straight lines can follow.
    bool hasBentLines() const
    {
        static const QRegularExpression bent("^(bent|curved)Connector");
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int shape) {
            const SlideShape& one = m_drawing.at(shape);
            const pugi::xml_node form = one.node.child("p:spPr").child("a:prstGeom");
            return m_drawing.isLine(shape) && one.group < 0 &&
                   (one.rotation != 0 || QString(form.attribute("prst").value()).contains(bent));
        });
    }

    // Such as the rooms of a plan.
    bool sharesEdges(int shape) const
    {
        return std::any_of(m_free.begin(), m_free.end(), [&](int other) {
            return other != shape && m_drawing.at(other).isPainted &&
                   gapBetween(m_drawing.boxes[shape], m_drawing.boxes[other]) < 1;
        });
    }

    // As the bars of a funnel do: others are as thick, but clearly longer or shorter, and begin or stand in one line.
    bool sayHowMuch(int shape) const
    {
        constexpr double same = 1, clearly = 1.2; // points; times as long
        const QRectF& bar = m_drawing.boxes[shape];
        const auto isLonger = [&](double one, double there) {
            return std::max(one, there) > clearly * std::min(one, there);
        };
        return std::any_of(m_free.begin(), m_free.end(), [&](int other) {
            const QRectF& there = m_drawing.boxes[other];
            const QPointF apart = there.center() - bar.center();
            return m_drawing.at(other).isPainted && !m_drawing.isLine(other) &&
                   ((std::abs(bar.height() - there.height()) < same && isLonger(bar.width(), there.width()) &&
                     std::min(std::abs(apart.x()), std::abs(bar.left() - there.left())) < same) ||
                    (std::abs(bar.width() - there.width()) < same && isLonger(bar.height(), there.height()) &&
                     std::abs(bar.bottom() - there.bottom()) < same));
        });
    }

    // Shapes that lie over each other or nearly touch, but didn't before.
    bool bringsTogether(const QVector<int>& shapes, const QVector<QRectF>& boxes, const QVector<QRectF>& letters) const
    {
        const auto overlap = [](const QRectF& one, const QRectF& other) {
            return areaOf(one & other) / std::max(1.0, std::min(areaOf(one), areaOf(other)));
        };
        const auto formerBox = [&](int shape) {
            return m_drawing.at(shape).hasText() && !m_drawing.at(shape).isPainted ? letters[shape] : boxes[shape];
        };
        constexpr double closer = 0.4; // to the next shape
        for (const int one : shapes) {
            double formerGap = 1e9, gap = 1e9;
            for (const int other : shapes) {
                if (one == other)
                    continue;
                const QRectF now = m_drawing.shownBox(one), there = m_drawing.shownBox(other);
                if (overlap(now, there) > overlap(formerBox(one), formerBox(other)) + 0.03)
                    return true;
                formerGap = std::min(formerGap, gapBetween(formerBox(one), formerBox(other)));
                gap = std::min(gap, gapBetween(now, there));
            }
            if (gap < closer * formerGap)
                return true;
        }
        return false;
    }

    static double along(const QPointF& point, bool isLevel) { return isLevel ? point.x() : point.y(); }

    // Across a row: where the box begins, ends, or a share between.
    static double across(const QRectF& box, double share, bool isLevel)
    {
        return isLevel ? box.top() + share * box.height() : box.left() + share * box.width();
    }

    QVector<double> linesAt(double share, const QVector<int>& row, bool isLevel) const // the least first
    {
        QVector<double> lines;
        for (const int one : row)
            lines += across(m_drawing.boxes[one], share, isLevel);
        std::sort(lines.begin(), lines.end());
        return lines;
    }

    void alignRows(const QVector<int>& free, bool isLevel)
    {
        QVector<int> open = free;
        std::sort(open.begin(), open.end(),
                  [&](int a, int b) { return areaOf(m_drawing.boxes[a]) > areaOf(m_drawing.boxes[b]); });
        QVector<int> settled;
        while (!open.isEmpty()) {
            const QVector<int> row = takeRow(open, isLevel);
            if (row.size() < 2)
                continue;
            QVector<double> centres, shifts;
            for (const int one : row)
                centres += along(m_drawing.boxes[one].center(), isLevel);
            const QVector<double> places = stepsOf(row, centres, settled, isLevel);
            for (int i = 0; i < row.size(); ++i)
                shifts += places[i] - centres[i];
            setRow(row, places, isLevel);
            settled += row;
            takeAlong(free, settled, row, centres, shifts, isLevel);
        }
    }

    // The largest one with all that stand in line with it, in their order.
    QVector<int> takeRow(QVector<int>& open, bool isLevel) const
    {
        const int first = open.takeFirst();
        if (m_drawing.at(first).rotation != 0 || isTied(first, !isLevel))
            return {};
        QVector<int> row = withOneAside(first, open, isLevel);
        for (const int other : qAsConst(open))
            if (!row.contains(other) && areInLine(first, other, isLevel) && !isTied(other, !isLevel))
                row += other;
        if (row.size() < 2)
            return {};
        for (const int one : qAsConst(row))
            open.removeOne(one);
        std::sort(row.begin(), row.end(), [&](int a, int b) {
            return along(m_drawing.boxes[a].center(), isLevel) < along(m_drawing.boxes[b].center(), isLevel);
        });
        return row;
    }

    // Boxes or pictures of one size, of which all but one stand exactly in line: it was meant to do so, too, though it
    // is further off than others may be.
    QVector<int> withOneAside(int first, const QVector<int>& open, bool isLevel) const
    {
        constexpr double farthest = 15, exactly = 0.5; // points
        constexpr double ofSize = 0.15;                // small labels stand beside what they name
        const auto placeOf = [&](int shape) { return across(m_drawing.boxes[shape], 0, isLevel); };
        const QSizeF size = m_drawing.boxes[first].size();
        const double near = std::min(farthest * m_drawing.scale, ofSize * (isLevel ? size.height() : size.width()));
        QVector<int> row{first};
        for (const int other : open) {
            const QSizeF there = m_drawing.boxes[other].size();
            if (std::abs(there.width() - size.width()) < exactly &&
                std::abs(there.height() - size.height()) < exactly &&
                std::abs(placeOf(other) - placeOf(first)) < near && areAlike(first, other) && !isTied(other, !isLevel))
                row += other;
        }
        const bool isOneAside = std::any_of(row.begin(), row.end(), [&](int line) {
            return std::count_if(row.begin(), row.end(), [&](int one) {
                       return std::abs(placeOf(one) - placeOf(line)) < exactly;
                   }) == row.size() - 1;
        });
        const bool areSeen = isFrame(first) || m_drawing.at(first).kind == Kind::Picture;
        return row.size() > 2 && isOneAside && areSeen ? row : QVector<int>{first};
    }

    // Where their middles come to stand along the row: in even steps where that was meant.
    QVector<double> stepsOf(const QVector<int>& row, const QVector<double>& centres, const QVector<int>& settled,
                            bool isLevel) const
    {
        QVector<double> gaps;
        for (int i = 1; i < row.size(); ++i) {
            const QRectF& box = m_drawing.boxes[row[i]];
            gaps += centres[i] - centres[i - 1] - (isLevel ? box.width() : box.height());
        }
        const auto [least, most] = std::minmax_element(gaps.begin(), gaps.end());
        const double step = (centres.last() - centres.first()) / (row.size() - 1);
        const bool isEven = row.size() > 2 && !leadsElsewhere(row) && !isScale(row, isLevel) && *least > 0 &&
                            *most - *least < unevenGaps * (step - *least / 2) &&
                            std::none_of(row.begin(), row.end(), [&](int one) {
                                return isTied(one, isLevel) || standsBy(one, settled, isLevel);
                            });
        QVector<double> places = centres;
        for (int i = 0; isEven && i < row.size(); ++i)
            places[i] = centres.first() + i * step;
        return places;
    }

    // On the line that they are nearest to with their beginnings, middles or ends. Boxes get one size.
    void setRow(const QVector<int>& row, const QVector<double>& places, bool isLevel)
    {
        constexpr double clearly = 0.1; // points
        double share = 0.5, line = 0, least = 1e9;
        for (const double tried : {0.5, 0.0, 1.0}) {
            const QVector<double> lines = linesAt(tried, row, isLevel);
            if (const double apart = lines.last() - lines.first(); apart < least - clearly)
                std::tie(share, line, least) = std::tuple(tried, lines[(lines.size() - 1) / 2], apart);
        }
        const auto boxesWith = [&](const QSizeF& common) {
            QVector<QRectF> boxes;
            for (int i = 0; i < row.size(); ++i) {
                const QSizeF size = common.isEmpty() ? m_drawing.boxes[row[i]].size() : common;
                const double wide = size.width(), high = size.height();
                boxes += isLevel ? QRectF(places[i] - wide / 2, line - share * high, wide, high)
                                 : QRectF(line - share * wide, places[i] - high / 2, wide, high);
            }
            return boxes;
        };
        QSizeF largest;
        for (const int one : row)
            largest = largest.expandedTo(m_drawing.boxes[one].size());
        const bool areFrames = isFrame(row.first()) && !sayHowMuch(row.first()) &&
                               std::none_of(row.begin(), row.end(), [&](int one) { return sharesEdges(one); });
        QVector<QRectF> boxes = boxesWith(areFrames ? largest : QSizeF());
        if (areFrames && !haveRoom(row, boxes))
            boxes = boxesWith({});
        for (int i = 0; i < row.size(); ++i)
            setBox(row[i], boxes[i]);
    }

    // Its letters keep their size, and their place at the side where its frame holds them.
    void setBox(int shape, const QRectF& box)
    {
        const QRectF former = m_drawing.boxes[shape], words = m_drawing.letters[shape];
        m_drawing.place(shape, box);
        if (!m_drawing.at(shape).hasText() || m_drawing.at(shape).kind != Kind::Text)
            return;
        const QString anchor = Inheritance(m_drawing.slide, m_drawing.at(shape).node).ofFrame("anchor").as_string("t");
        const double held = anchor == "t" ? 0 : anchor == "b" ? 1 : 0.5;
        m_drawing.letters[shape] = words.translated(box.center().x() - former.center().x(),
                                                    across(box, held, true) - across(former, held, true));
    }

    bool isFrame(int shape) const { return m_drawing.at(shape).kind == Kind::Text && m_drawing.at(shape).isPainted; }

    // They don't come close to anything else.
    bool haveRoom(const QVector<int>& row, const QVector<QRectF>& boxes) const
    {
        constexpr double closer = 0.5, near = 12; // of the gap; points
        for (int other = 0; other < m_drawing.content.shapes.size(); ++other) {
            if (!m_drawing.isSeen(other) || row.contains(other))
                continue;
            const QRectF there = m_drawing.shownBox(other);
            for (int i = 0; i < row.size(); ++i)
                if (const double gap = gapBetween(boxes[i], there);
                    gap < near * m_drawing.scale && gap < closer * gapBetween(m_drawing.boxes[row[i]], there))
                    return false;
        }
        return true;
    }

    // Captions, icons and arrows beside a row.
    void takeAlong(const QVector<int>& free, const QVector<int>& settled, const QVector<int>& row,
                   const QVector<double>& centres, const QVector<double>& shifts, bool isLevel)
    {
        QRectF band;
        for (const int one : row)
            band |= m_drawing.boxes[one];
        for (const int other : free) {
            if (settled.contains(other) || gapBetween(band, m_drawing.shownBox(other)) > besideRow * m_drawing.scale)
                continue;
            const double centre = along(m_drawing.shownBox(other).center(), isLevel);
            int after = 0;
            while (after < row.size() && centres[after] < centre)
                ++after;
            const int before = std::max(0, after - 1);
            after = std::min(after, row.size() - 1);
            const double share =
                after == before ? 0 : (centre - centres[before]) / std::max(1.0, centres[after] - centres[before]);
            const double by = shifts[before] + share * (shifts[after] - shifts[before]);
            m_drawing.place(other, m_drawing.boxes[other].translated(isLevel ? by : 0, isLevel ? 0 : by));
        }
    }

    // Such as the hours of a plan: bars reach from one of them to another, and say so by their ends.
    bool isScale(const QVector<int>& row, bool isLevel) const
    {
        constexpr double same = 1; // points
        const auto markAt = [&](double end) {
            const auto found = std::find_if(row.begin(), row.end(), [&](int mark) {
                const QRectF& box = m_drawing.boxes[mark];
                const double from = isLevel ? box.left() : box.top(), to = isLevel ? box.right() : box.bottom();
                return std::min({std::abs(from - end), std::abs(to - end), std::abs((from + to) / 2 - end)}) <
                       same * m_drawing.scale;
            });
            return int(found - row.begin());
        };
        return std::any_of(m_free.begin(), m_free.end(), [&](int bar) {
            const QRectF& box = m_drawing.boxes[bar];
            const int from = markAt(isLevel ? box.left() : box.top());
            const int to = markAt(isLevel ? box.right() : box.bottom());
            return m_drawing.at(bar).isPainted && !row.contains(bar) && from < to && to < row.size() &&
                   to - from < row.size() - 1; // the outermost stay where they are
        });
    }

    // Above or below one of them, if it stands in a level row: it belongs there, such as a caption.
    bool standsBy(int shape, const QVector<int>& others, bool isLevel) const
    {
        const QRectF box = m_drawing.shownBox(shape);
        return std::any_of(others.begin(), others.end(), [&](int other) {
            const QRectF there = m_drawing.shownBox(other);
            const double shared = isLevel ? std::min(box.right(), there.right()) - std::max(box.left(), there.left())
                                          : sharedHeight(box, there);
            return shared > 0 && gapBetween(box, there) < besideRow * m_drawing.scale;
        });
    }

    bool areAlike(int one, int other) const
    {
        const auto formOf = [this](int shape) -> QString {
            return m_drawing.at(shape).node.child("p:spPr").child("a:prstGeom").attribute("prst").value();
        };
        return formOf(one) == formOf(other) && m_drawing.at(one).kind == m_drawing.at(other).kind &&
               m_drawing.at(one).hasText() == m_drawing.at(other).hasText() &&
               m_drawing.at(one).isPainted == m_drawing.at(other).isPainted && m_drawing.at(other).rotation == 0;
    }

    // Of one form and nearly one size. Cards that begin on one level may be of uneven height.
    bool areInLine(int one, int other, bool isLevel) const
    {
        constexpr double alike = 0.08, uneven = 0.34; // of the larger one
        const QRectF &box = m_drawing.boxes[one], &there = m_drawing.boxes[other];
        const auto isNear = [&](double share) {
            return std::abs(across(box, share, isLevel) - across(there, share, isLevel)) <
                   nearlyInLine * m_drawing.scale;
        };
        const auto areNear = [](double length, double next, double by) {
            return std::abs(length - next) < by * std::max(length, next);
        };
        const bool areCards = isLevel && isNear(0) && holdsWords(one) && holdsWords(other);
        return areAlike(one, other) && areNear(box.width(), there.width(), alike) &&
               areNear(box.height(), there.height(), areCards ? uneven : alike) &&
               (isNear(0) || isNear(0.5) || isNear(1));
    }

    bool holdsWords(int shape) const
    {
        return isFrame(shape) && isPanel(m_drawing.at(shape)) &&
               (m_drawing.at(shape).hasText() ||
                std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
                    return m_carriers.value(other, -1) == shape && m_drawing.at(other).hasText();
                }));
    }

    static bool isUpright(const QRectF& line) { return line.width() < straight; }
    static bool isLevel(const QRectF& line) { return line.height() < straight; }

    std::array<QPointF, 2> endsOf(int line, const QRectF& box) const
    {
        const pugi::xml_node frame = frameOf(m_drawing.at(line).node);
        const bool isFlipped = frame.attribute("flipH").as_bool() != frame.attribute("flipV").as_bool();
        return {isFlipped ? box.bottomLeft() : box.topLeft(), isFlipped ? box.topRight() : box.bottomRight()};
    }

    // It ends on another line, such as the axis of a timeline or a mark on that.
    bool isOnLine(const QPointF& end, int line, const QVector<QRectF>& boxes) const
    {
        constexpr double near = 2; // points
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int other) {
            return other != line && m_drawing.isLine(other) && m_drawing.at(other).group < 0 &&
                   m_drawing.at(other).rotation == 0 && (isUpright(boxes[other]) || isLevel(boxes[other])) &&
                   gapBetween({end, QSizeF(0, 0)}, boxes[other]) < near * m_drawing.scale;
        });
    }

    // From these a line leads straight to its place on another line, which it would miss.
    void findTied()
    {
        for (const int line : qAsConst(m_drawing.body)) {
            const QRectF& box = m_drawing.boxes[line];
            if (!m_drawing.isLine(line) || m_drawing.at(line).group >= 0 || m_drawing.at(line).rotation != 0 ||
                isUpright(box) == isLevel(box))
                continue;
            const std::array<QPointF, 2> ends = endsOf(line, box);
            const auto touches = [&](const QPointF& end, int shape) {
                return gapBetween({end, QSizeF(0, 0)}, m_drawing.boxes[shape]) < reachOfLine * m_drawing.scale;
            };
            for (const int end : {0, 1})
                for (const int shape : qAsConst(m_free))
                    if (touches(ends[end], shape) && !touches(ends[1 - end], shape) &&
                        isOnLine(ends[1 - end], line, m_drawing.boxes))
                        (isUpright(box) ? m_tiedSideways : m_tiedInHeight) += shape;
        }
    }

    // Blocks that touch, each the next one, draw one figure. Where it bends, such as a spine does, rows of a few of
    // them would break it into steps.
    void findBends(bool isLevel)
    {
        QVector<int> open = m_free;
        while (!open.isEmpty()) {
            QVector<int> chain{open.takeFirst()};
            for (int i = 0; i < chain.size(); ++i) {
                const auto next = std::stable_partition(
                    open.begin(), open.end(), [&](int other) { return !isNextBlock(chain[i], other, isLevel); });
                std::copy(next, open.end(), std::back_inserter(chain));
                open.erase(next, open.end());
            }
            const auto isBentAt = [&](double share) {
                const QVector<double> lines = linesAt(share, chain, isLevel);
                return lines.last() - lines.first() >= nearlyInLine * m_drawing.scale;
            };
            if (isBentAt(0) && isBentAt(0.5) && isBentAt(1))
                for (const int block : qAsConst(chain))
                    (isLevel ? m_tiedInHeight : m_tiedSideways) += block;
        }
    }

    // Without words, and mostly beside the other one in a level row, else above or below it.
    bool isNextBlock(int one, int other, bool isLevel) const
    {
        constexpr double touching = 4, mostly = 0.5; // points; of the smaller one
        const QRectF &box = m_drawing.boxes[one], &there = m_drawing.boxes[other];
        const double shared = std::min(across(box, 1, isLevel), across(there, 1, isLevel)) -
                              std::max(across(box, 0, isLevel), across(there, 0, isLevel));
        const double smaller = isLevel ? std::min(box.height(), there.height()) : std::min(box.width(), there.width());
        return isFrame(one) && !m_drawing.at(one).hasText() && areAlike(one, other) && shared > mostly * smaller &&
               gapBetween(box, there) < touching * m_drawing.scale;
    }

    // From some of them lines lead to something else, for which somebody has chosen their places.
    bool leadsElsewhere(const QVector<int>& row) const
    {
        return std::any_of(m_drawing.body.begin(), m_drawing.body.end(), [&](int line) {
            if (!m_drawing.isLine(line) || m_drawing.at(line).group >= 0)
                return false;
            const std::array<QPointF, 2> ends = endsOf(line, m_drawing.boxes[line]);
            const auto isHeld = [&](const QPointF& end) {
                return std::any_of(row.begin(), row.end(), [&](int one) {
                    return gapBetween({end, QSizeF(0, 0)}, m_drawing.boxes[one]) < reachOfLine * m_drawing.scale;
                });
            };
            return isHeld(ends[0]) != isHeld(ends[1]);
        });
    }

    bool isTied(int shape, bool isSideways) const
    {
        return (isSideways ? m_tiedSideways : m_tiedInHeight).contains(shape);
    }

    void followEnds(int line, const QVector<QRectF>& former)
    {
        const std::array<QPointF, 2> ends = endsOf(line, former[line]);
        QPointF moved[2];
        bool isHeld[2] = {false, false}, stays[2] = {false, false};
        for (int end = 0; end < 2; ++end) {
            double nearest = reachOfLine * m_drawing.scale;
            for (const int shape : qAsConst(m_drawing.body)) {
                if (m_drawing.at(shape).group >= 0 || m_drawing.isLine(shape))
                    continue;
                const double gap = gapBetween({ends[end], QSizeF(0, 0)}, former[shape]);
                if (gap >= nearest)
                    continue;
                nearest = gap;
                isHeld[end] = true;
                moved[end] = transformBetween(former[shape], m_drawing.boxes[shape]).map(ends[end]) - ends[end];
            }
            stays[end] = !isHeld[end] && isOnLine(ends[end], line, former);
        }
        for (int end = 0; end < 2; ++end)
            if (stays[end] && isHeld[1 - end]) { // the line becomes longer or shorter, and keeps its direction
                if (isUpright(former[line]))
                    moved[1 - end].setX(0);
                if (isLevel(former[line]))
                    moved[1 - end].setY(0);
            }
        const bool isBetween = (isHeld[0] || stays[0]) && (isHeld[1] || stays[1]);
        if (!isBetween || m_drawing.at(line).rotation != 0)
            moved[0] = moved[1] = isHeld[0] ? moved[0] : moved[1];
        const QPointF from = ends[0] + moved[0], to = ends[1] + moved[1];
        m_drawing.place(line, QRectF(QPointF(std::min(from.x(), to.x()), std::min(from.y(), to.y())),
                                     QPointF(std::max(from.x(), to.x()), std::max(from.y(), to.y()))));
    }

    Drawing& m_drawing;
    QVector<int> m_free;        // of any shape below them
    QHash<int, int> m_carriers; // of all others
    QSet<int> m_tiedSideways, m_tiedInHeight;
};

} // namespace

bool Drawing::alignRows()
{
    return Aligner(*this).run();
}
