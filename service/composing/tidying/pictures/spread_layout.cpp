/*
 * Computes layouts for the tree of cuts. `lay` sends a cut to `layText`, `layPictures` or
 * `laySides`, and the last calls `lay` again for both sides and puts them together with `joined`.
 * Places are relative to the layout's own top left corner and move as they are joined further up.
 * A layout with the merit `impossible` makes the whole above it impossible. Results depend on
 * `m_raised`, `m_turned` and the flags of the class, so these must be set before, and `m_known`
 * cleared when they change.
 */
#include "service/composing/tidying/pictures/spread.h"

#include "service/composing/tidying/letters/letter_text.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <QRegion>

#include <numeric>

namespace
{

constexpr double beside = 1.15; // of the gap, between columns

} // namespace

Spread::Laid Spread::lay(int cut, const QSizeF& room)
{
    // Rooms in the same step of 4 share one result: widths of 401 and 403 both give 100. A layout
    // may so be slightly larger than the room asked for.
    const std::tuple key(cut, int(room.width() / 4), int(room.height() / 4));
    if (const auto known = m_known.find(key); known != m_known.end())
        return known->second;
    const Cut& one = m_cuts[cut];
    const Laid laid = room.width() <= 0 || room.height() <= 0         ? Laid()
                      : one.first >= 0                                ? laySides(cut, room)
                      : m_parts[one.parts.first()].kind == Part::Text ? layText(one.parts.first(), room)
                                                                      : layPictures(one.parts, room);
    return m_known[key] = laid;
}

Spread::Laid Spread::layText(int part, const QSizeF& room)
{
    constexpr double comfortable = 14; // letters' sizes in a line
    constexpr double visiblyRaised = 1.15;
    const int text = m_parts[part].shapes.first();
    // The questions to `m_column` below are about this text, so it must be set first.
    m_column.texts = {text};
    const double height = m_column.heightIn(room.width(), m_raised);
    if (height > room.height() || !m_column.keepsWords(room.width(), m_raised))
        return {};
    // The line's length in letters' sizes: 280 points hold 14 letters' sizes of 20.
    const double inLine = room.width() / (m_raised * std::max(1.0, at(text).size()));
    const bool isClearlyLarger =
        m_raised > visiblyRaised && inLine > comfortable && !m_column.leavesLoneWords(room.width(), m_raised);
    if (!m_isWrong && !isClearlyLarger && m_column.needsMoreRows(room.width(), m_raised))
        return {}; // a larger picture is no gain for them
    // Narrower columns cost more where lines are short: from 200 to 160 wide with 7 letters' sizes
    // in a line, it is 0.3 * 0.25 * 0.5, about 0.04. Broken lines weigh far more.
    const double merit = -0.4 * m_column.brokenLines(room.width(), m_raised) -
                         0.3 * std::max(0.0, std::min(1.0, m_parts[part].box.width() / room.width() - 1)) *
                             std::max(0.0, 1 - inLine / comfortable);
    return {merit, {room.width(), height}, {{part, {0, 0, room.width(), height}}}};
}

Spread::Laid Spread::layPictures(const QVector<int>& parts, const QSizeF& room)
{
    constexpr double least = 0.97, ofUneven = 0.85, ofCovered = 0.85, ofHiding = 0.7, ofLast = 0.45;
    constexpr double ofAll = 0.75;                    // by width and height
    constexpr double telling = 0.2;                   // of the page; letters count more than small pictures
    constexpr double most = 1.8, beyondLargest = 1.1; // scales; small pictures beside a larger one gain little by more
    QVector<double> forms;
    double before = 0;
    for (const int part : parts) {
        forms += m_parts[part].box.width() / std::max(1.0, m_parts[part].box.height());
        before += m_parts[part].seen;
    }
    const bool areNamed = // words run on into words beside them
        parts.size() > 1 &&
        std::all_of(parts.begin(), parts.end(), [&](int part) { return m_parts[part].caption >= 0; });
    Laid best;
    // Every way to break the sequence into rows: three pictures have two places for a break, and
    // so four ways.
    for (uint breaks = 0; breaks < 1u << (parts.size() - 1); ++breaks) {
        Rows rows{{{}, room}, (areNamed ? 1.4 : 0.7) * m_gap};
        QVector<QRectF> boxes = inRows(forms, breaks, rows);
        // The tightest limit holds for all of them: a picture 100 high that may double but came
        // out 250 high gives 0.8. With smaller letters no picture may grow.
        for (int i = 0; i < parts.size(); ++i)
            rows.shrink = std::min(rows.shrink, (m_raised < 1 ? 1 : m_parts[parts[i]].largest) *
                                                    m_parts[parts[i]].box.height() / std::max(1.0, boxes[i].height()));
        // Room for captions makes pictures smaller, which can make captions higher again. What
        // hasn't settled after three rounds is dropped below.
        for (int times = 0; times < 3; ++times) { // narrower ones have higher captions
            boxes = inRows(forms, breaks, rows);
            const double below = heightOfCaptions(parts, boxes);
            if (below <= rows.below)
                break;
            rows.below = below;
        }
        if (heightOfCaptions(parts, boxes) > rows.below)
            continue;
        double now = 0, smallest = 100, ofLargest = 1, largest = 0;
        QRectF all;
        for (int i = 0; i < parts.size(); ++i) {
            const Part& part = m_parts[parts[i]];
            const double by = boxes[i].height() / part.box.height();
            now += areaOf(boxes[i]);
            smallest = std::min(smallest, by);
            // The scale of the picture that showed most before; it caps what the others can gain.
            ofLargest = part.seen > largest ? by : ofLargest;
            largest = std::max(largest, part.seen);
            all |= boxes[i].adjusted(0, 0, 0, rows.below);
        }
        // How small a picture may become depends on what is gained by it: 0.97 of its size where
        // nothing is wrong, down to 0.45 at the last attempt. The sum of areas has its own limit
        // for uneven pictures and at the last attempt, there 0.5625 of what was visible.
        if (smallest < (m_isLast       ? ofLast
                        : m_hidesWords ? ofHiding
                        : m_isWrong    ? ofCovered
                        : m_isUneven   ? ofUneven
                                       : least) ||
            (m_isUneven && now < least * before) || (m_isLast && now < ofAll * ofAll * visibleOf(parts)))
            continue;
        Laid laid;
        const double mostGained = m_hidesMuch ? most : std::min(most, beyondLargest * ofLargest);
        // The root turns areas into a scale by width and height, and its logarithm can be added to
        // other merits.
        const double by = std::log(std::min(std::sqrt(now / std::max(1.0, before)), mostGained));
        // A loss counts in full, a gain by the pictures' share. If they are all there is and cover
        // a tenth of the page, growth by 1.2 brings 0.18 * 0.1 / 0.2 = 0.09.
        laid.merit = by < 0 ? by : by * before / std::max(m_seen, telling * areaOf(m_drawing.page));
        if (m_isLast) // none pays for the others
            laid.merit += 0.5 * std::log(smallest);
        laid.size = all.size();
        // The block moves to the origin, and captions above need their height free over the
        // pictures.
        for (int i = 0; i < parts.size(); ++i)
            laid.places += std::pair(
                parts[i], boxes[i].translated(-all.topLeft() + QPointF(0, m_areCaptionsAbove ? rows.below : 0)));
        if (laid.merit > best.merit)
            best = laid;
    }
    return best;
}

// A region counts overlapping areas once: two pictures of 100 by 100, one half covered by the
// other, give 15000 and not 20000.
double Spread::visibleOf(const QVector<int>& parts) const
{
    QRegion all;
    for (const int part : parts)
        all += (m_parts[part].box & m_drawing.page).toRect();
    return std::accumulate(all.begin(), all.end(), 0.0, [](double sum, const QRect& one) { return sum + areaOf(one); });
}

// A caption in whole lines keeps them, in letters that are as large as the picture's width allows.
double Spread::growthOfCaption(int text, double width)
{
    constexpr double step = 0.02, spare = 0.98; // fonts differ
    const int lines = linesOfUsers(m_drawing, text);
    double by = m_raised;
    while (by > 1 && !m_column.keepsLines(text, spare * width, by))
        by -= step;
    // If the lines can't be kept by any growth above 1, the caption takes the common scale and may
    // wrap.
    const bool keepsLines = lines > 0 && lines <= at(text).lines.size() && by > 1;
    // Captions of the same rounded size share one limit, so that they look alike; before there is
    // one, the common scale holds.
    const auto largest = m_largestCaptions.find(int(std::lround(at(text).size())));
    return std::min(keepsLines ? by : m_raised, largest == m_largestCaptions.end() ? m_raised : largest->second);
}

QRectF Spread::placeOfCaption(int part, const QRectF& picture)
{
    const int text = m_parts[part].caption;
    const double by = growthOfCaption(text, picture.width());
    // One letter's size more than the measured width, so that the line doesn't break at its very
    // end.
    const double wide = by * (m_drawing.letters[text].width() + at(text).size());
    const double width =
        m_drawing.isCentredBelow(text, m_parts[part].box) ? std::min(picture.width(), wide) : picture.width();
    const double height = m_column.heightOf(text, width, by), away = 0.35 * m_gap;
    return {picture.center().x() - width / 2,
            m_areCaptionsAbove ? picture.top() - height - away : picture.bottom() + away, width, height};
}

// The highest caption decides for all rows, with the same distance of 0.35 gaps that
// `placeOfCaption` puts between; both must change together. Without captions it is 0.
double Spread::heightOfCaptions(const QVector<int>& parts, const QVector<QRectF>& pictures)
{
    double most = 0;
    for (int i = 0; i < parts.size(); ++i)
        if (m_parts[parts[i]].caption >= 0)
            most = std::max(most, placeOfCaption(parts[i], pictures[i]).height() + 0.35 * m_gap);
    return most;
}

// What stands at the head of both columns.
bool Spread::beginLevel(const QVector<int>& one, const QVector<int>& other) const
{
    // Compares the highest part of each side, so neither side may be empty.
    constexpr double nearly = 8; // points
    const auto first = [&](const QVector<int>& parts) -> const Part& {
        return m_parts[*std::min_element(parts.begin(), parts.end(),
                                         [&](int a, int b) { return m_parts[a].box.top() < m_parts[b].box.top(); })];
    };
    return std::abs(first(one).box.top() - first(other).box.top()) < nearly * m_drawing.scale;
}

// At the left, one above the other, but not in one middle.
bool Spread::beginAtOneEdge(const QVector<int>& one, const QVector<int>& other) const
{
    const auto boxOf = [&](const QVector<int>& parts) {
        return std::accumulate(parts.begin(), parts.end(), QRectF(),
                               [&](const QRectF& all, int part) { return all | m_parts[part].box; });
    };
    const QRectF upper = boxOf(one), lower = boxOf(other);
    const double nearly = inLine * m_drawing.scale;
    // Blocks of equal width at one edge also share their middle, and then count as centred.
    return std::abs(upper.left() - lower.left()) < nearly && std::abs(upper.center().x() - lower.center().x()) > nearly;
}

// Each has its share of the width, and stands in the middle of it.
Spread::Laid Spread::layColumns(const Cut& cut, const QSizeF& room)
{
    const double free = room.width() - beside * m_gap;
    const auto column = [&](int side, double width) {
        Laid laid = lay(side, {width, room.height()});
        for (auto& place : laid.places)
            place.second.translate((width - laid.size.width()) / 2, 0);
        // The column claims its full share even if its content is narrower; otherwise `joined`
        // would push the second one to the right edge.
        laid.size.setWidth(width);
        return laid;
    };
    return joined(column(cut.first, cut.share * free), column(cut.second, (1 - cut.share) * free), true, room, true);
}

Spread::Laid Spread::laySides(int cut, const QSizeF& room)
{
    const Cut one = m_cuts[cut];
    const bool isRow = one.isRow != (m_turned == cut);
    // Columns made alike make no sense one above the other, so turning them gives nothing.
    if (one.share > 0)
        return isRow ? layColumns(one, room) : Laid();
    const auto isText = [&](int side) { return are(m_cuts[side].parts, Part::Text); };
    const double length = isRow ? room.width() : room.height();
    const auto part = [&](double by) { return isRow ? QSizeF(by, room.height()) : QSizeF(room.width(), by); };
    const auto taken = [&](const Laid& laid) { return isRow ? laid.size.width() : laid.size.height(); };
    // What can be told at once comes first, and the other side has the rest.
    const bool isFirst = isRow ? !isText(one.first) : isText(one.first);
    const int begun = isFirst ? one.first : one.second, rest = isFirst ? one.second : one.first;
    const QVector<int>&upper = m_cuts[one.first].parts, &lower = m_cuts[one.second].parts;
    const bool isInLine = isRow ? beginLevel(upper, lower) : beginAtOneEdge(upper, lower);
    Laid best;
    const auto attempt = [&](double by) {
        const Laid begin = lay(begun, part(by));
        if (begin.merit <= impossible)
            return;
        // The rest gets what was really left, not the share: if pictures offered 300 take 240, the
        // other side has 60 more.
        const Laid end = lay(rest, part(length - taken(begin) - (isRow ? beside : 1) * m_gap));
        const Laid tried = joined(isFirst ? begin : end, isFirst ? end : begin, isRow, room, isInLine);
        if (tried.merit > best.merit)
            best = tried;
    };
    // A text's height doesn't depend on the height offered, so one attempt is enough. Otherwise
    // shares from 8 to 86 percent are tried, and the earliest of equal merit stays.
    if (!isRow && isText(begun))
        attempt(length);
    else
        for (double share = 0.08; share < 0.87; share += 0.03)
            attempt(share * length);
    return best;
}

// Side by side they take the whole width.
Spread::Laid Spread::joined(const Laid& first, const Laid& second, bool isRow, const QSizeF& room, bool isInLine) const
{
    if (first.merit <= impossible || second.merit <= impossible)
        return {};
    Laid both;
    // Adding logarithms multiplies scales, so a loss at one side can be paid for by the other.
    both.merit = first.merit + second.merit;
    QPointF one, other;
    if (isRow) {
        both.size = {room.width(), std::max(first.size.height(), second.size.height())};
        const double middle = m_isLast || isInLine ? 0 : 0.5; // words stay near the headline
        one.ry() = middle * (both.size.height() - first.size.height());
        // The second side ends at the room's right edge, and what neither side needs widens the
        // space between them.
        other = {room.width() - second.size.width(), middle * (both.size.height() - second.size.height())};
    } else {
        both.size = {std::max(first.size.width(), second.size.width()),
                     first.size.height() + m_gap + second.size.height()};
        // Sides that began at one left edge keep it; others are centred on each other.
        const double middle = isInLine ? 0 : 0.5;
        one.rx() = middle * (both.size.width() - first.size.width());
        other = {middle * (both.size.width() - second.size.width()), first.size.height() + m_gap};
    }
    for (const auto& [part, place] : first.places)
        both.places += std::pair(part, place.translated(one));
    for (const auto& [part, place] : second.places)
        both.places += std::pair(part, place.translated(other));
    return both;
}
