/*
 * Finds places for a panel of text and the pictures next to it, and judges whether the change is
 * worth making. arrange() leads: bestIn() tries many widths and rows for the pictures, and if that
 * yields nothing, the pictures stay about where they are or the text becomes a strip above or
 * below them. In bestIn() judgePictures() has to run before addPanel(), because it sets the merit
 * that addPanel() then raises or lowers. An Arrangement without pictures means that nothing
 * fitted. These methods only return proposals; they move nothing on the page.
 */
#include "service/composing/rearranging/besider.h"

#include "service/package/geometry.h"
#include "service/reading/texts/listings.h"

namespace
{

constexpr double goodLetters = 24;
constexpr double mostRaised = 1.6;
constexpr double keeps = 0.98;           // nobody sees the difference
constexpr double leastOfOne = 0.85;      // of several pictures that take one width
constexpr double mostGrownPicture = 2.2; // else it is blurred
constexpr double mostGrownOrnament = 1.3;
constexpr double leastFull = 0.5; // of a panel; else it looks forgotten

} // namespace

// One picture that shares some height with the panel is enough. Edges that merely touch don't
// count, so a strip with all pictures above or below it gives false.
bool Besider::becomesColumn(const Arrangement& tried) const
{
    return std::any_of(tried.pictures.begin(), tried.pictures.end(), [&](const QRectF& picture) {
        return picture.top() < tried.panel.bottom() && tried.panel.top() < picture.bottom();
    });
}

bool Besider::isFree(const QRectF& panel) const
{
    const double clear = gap * m_scale; // of the page's lines and footers
    // The panel is lengthened upwards and downwards only, so art close to its left or right edge
    // doesn't rule it out. An empty look means that no quiet ground was found for these texts
    // there.
    return !isHeadlineBeside(panel) && !m_drawing.art.isHiddenBy(panel.adjusted(0, -clear, 0, clear)) &&
           m_drawing.mayTakePanel(panel) && !m_drawing.quietLook(m_column.texts, panel).isEmpty();
}

bool Besider::breaksLines(const Arrangement& tried)
{
    constexpr double most = 0.5; // of all that were whole
    return tried.broken > most;
}

bool Besider::gainsMuch(const Arrangement& tried) const
{
    constexpr double visibly = 1.1;              // pictures and letters together
    constexpr double few = 0.15, clearly = 1.05; // larger pictures alone don't make up for lines that break
    // With scale 1.15 and 0.3 of the lines broken, the product passes but the second test fails,
    // unless the letters grow by 1.05 too. For a short text the letters don't count in the
    // product, so the pictures alone must reach 1.1.
    return m_hidesMuch || m_hidesWords || isCut() ||
           (tried.scale * (m_isShort ? 1 : tried.raised) >= visibly &&
            (tried.broken <= few || tried.raised >= clearly));
}

// Words above or below pictures stand well there. It takes larger pictures to make up for shorter lines or a band.
bool Besider::isWorthIt(const Arrangement& tried) const
{
    constexpr double clearly = 1.2;
    return standBeside() || m_hidesMuch || m_hidesWords || isCut() || tried.scale >= clearly;
}

double Besider::leastPadding(double raised) const
{
    // Half the size of the letters once they are raised: size 24 raised by 1.25 needs 15.
    constexpr double ofLetters = 0.5;
    return ofLetters * raised * m_drawing.content.usualSize(m_column.texts);
}

// Of code, each line stays whole.
bool Besider::keepsLines(double width, double by)
{
    // From visiblyLarger on, lone words are accepted as the price of larger letters. Widths are
    // measured now, so they are multiplied by the raise before they are compared; texts without a
    // listing may wrap.
    return m_column.keepsWords(width, by) && (by >= visiblyLarger || !m_column.leavesLoneWords(width, by)) &&
           std::none_of(m_column.texts.begin(), m_column.texts.end(),
                        [&](int text) { return by * lettersOf(text).width() > width && hasListing(at(text)); });
}

double Besider::lettersWanted() const
{
    const double size = m_drawing.content.usualSize(m_column.texts);
    // The factor that brings the usual size up to goodLetters: at scale 1, size 16 gives 1.5, and
    // size 30 gives 1, as letters are never made smaller here. The inner max keeps a size of 0
    // from dividing by zero.
    return m_drawing.order.caution >= keepsLetters
               ? 1
               : std::clamp(goodLetters * m_scale / std::max(1.0, size), 1.0, mostRaised);
}

QRectF Besider::freeRoom() const
{
    constexpr double leastMargin = 0.05; // of the page's height
    QRectF room = m_drawing.room & grown(m_drawing.page, -leastMargin * m_drawing.page.height());
    // The last rectangle starts at the room's top, so the present places can widen the room or
    // lengthen it downwards, but never lift its upper edge.
    if (m_keepsPlaces) // what he has put on an ornament may stay there
        room |= (m_column.letters() | picturesNow()) & grown(m_drawing.page, -leastMargin * m_drawing.page.height()) &
                QRectF(0, room.top(), m_drawing.page.width(), m_drawing.page.height());
    if (!m_headline.isNull())
        room.setTop(std::max(room.top(), m_headline.bottom() + gap * m_scale));
    return room;
}

// Below the headline's first letter.
QRectF Besider::alignedRoom() const
{
    const QRectF room = freeRoom(), headline = headlineNow();
    QRectF aligned = room;
    // Only a small step to the right, under 7% of the page's width, is taken over. Otherwise this
    // equals freeRoom(), since a headline far to the right would cost too much width.
    if (const double by = headline.left() - room.left();
        !headline.isNull() && by > 0 && by < 0.07 * m_drawing.page.width())
        aligned.setLeft(headline.left());
    return aligned;
}

Besider::Arrangement Besider::arrange()
{
    constexpr double leastHigh = 0.6; // of the room
    const QRectF room = freeRoom(), aligned = alignedRoom();
    // The first cut that yields anything wins, even if a deeper one had more merit, so the room
    // loses no more of its top than it must. At each cut the aligned room goes before the whole
    // one.
    for (double cut = 0; !m_isShort && cut <= 1 - leastHigh; cut += 0.08) // below a line or other ornament
        for (const QRectF& one : {aligned, room})
            if (const Arrangement best = bestIn(one.adjusted(0, cut * one.height(), 0, 0)); !best.pictures.isEmpty()) {
                // A division that breaks lines without raising the letters gives way to the
                // pictures' present places, provided that no line breaks there.
                const Arrangement kept =
                    best.broken > 0 && best.raised == 1 ? withPicturesKept(aligned) : Arrangement();
                return kept.pictures.isEmpty() || kept.broken > 0 ? best : kept;
            }
    if (const Arrangement kept = m_isShort ? Arrangement() : withPicturesKept(aligned); !kept.pictures.isEmpty())
        return kept;
    if (const Arrangement strip = withStrip(aligned); !strip.pictures.isEmpty())
        return strip;
    return withStrip(room);
}

// A few lines stand above or below wide pictures, across the room.
Besider::Arrangement Besider::withStrip(const QRectF& room)
{
    const double highest = m_hidesWords ? 0.45 : 0.35; // of the room
    const double pad = 0.75 * padding * m_scale, between = 0.7 * gap * m_scale;
    const bool isAbove = m_column.letters().center().y() < picturesNow().center().y();
    Arrangement best;
    // At least one pass is made, as lettersWanted() is never below 1. Larger letters make a higher
    // strip, so a size that is too high is skipped and the next smaller one tried.
    for (double by = std::min(lettersWanted(), 1.3); by >= 1; by -= 0.04) {
        const double height = m_column.heightIn(room.width() - 2 * pad, by) + 2 * pad;
        if (height > highest * room.height())
            continue;
        const QRectF left =
            isAbove ? room.adjusted(0, height + between, 0, 0) : room.adjusted(0, 0, 0, -height - between);
        QVector<double> forms;
        for (const int picture : qAsConst(m_pictures))
            forms += shownBox(picture).width() / std::max(1.0, shownBox(picture).height());
        // Each value of breaks is one way to split the pictures into rows, with a bit for each gap
        // between neighbours: three pictures give four ways. There must be at least one picture,
        // or the shift would be negative.
        for (uint breaks = 0; breaks < 1u << (forms.size() - 1); ++breaks) {
            Arrangement tried;
            tried.pictures = inRows(forms, breaks, {left, between});
            tried.padding = pad;
            tried.raised = by;
            if (!judgePictures(tried, left))
                continue;
            QRectF all;
            for (const QRectF& box : qAsConst(tried.pictures))
                all |= box;
            const double spare = (left.height() - all.height()) / 2;
            // Spare is half the height that the pictures leave over, and the panel moves in from
            // the room's edge by half of that, so it doesn't cling to the edge while the pictures
            // float.
            tried.panel = {room.left(), isAbove ? room.top() + spare / 2 : room.bottom() - height - spare / 2,
                           room.width(), height};
            tried.merit += std::log(by);
            // isFree() is asked last, and only for a trial that would win.
            if (tried.merit > best.merit && isFree(tried.panel))
                best = tried;
        }
    }
    return best;
}

Besider::Arrangement Besider::bestIn(const QRectF& room)
{
    Arrangement best;
    QVector<double> forms;
    for (const int picture : qAsConst(m_pictures)) {
        const QRectF box = shownBox(picture);
        forms += box.width() / std::max(1.0, box.height());
    }
    for (double share = 0.14; share < 0.74; share += 0.02)
        for (uint variant = 0; variant < 3u << (forms.size() - 1); ++variant) {
            // One counter carries both choices: variant 7 means breaks 2 and closeness 1.
            // Closeness 0, 1 and 2 stand for paddings of 24, 16 and 10.4 points.
            const uint breaks = variant / 3, closeness = variant % 3;
            const QRectF place(room.topLeft(), QSizeF(room.width() * share, room.height()));
            Arrangement tried;
            tried.padding = padded(closeness == 0 ? 1.5 : closeness == 1 ? 1 : 0.65);
            tried.pictures = inRows(forms, breaks, {place, 0.7 * gap * m_scale});
            const double cost = 0.05 * closeness;
            // The order matters: judgePictures() assigns the merit and may shrink the boxes, and
            // addPanel() needs their final width to know what is left for the words.
            if (judgePictures(tried, place) && addPanel(tried, room) && tried.merit - cost > best.merit &&
                isFree(tried.panel)) {
                best = tried;
                // Stored with its cost taken off, so that later trials, whose cost is taken off
                // too, are compared on equal terms.
                best.merit -= cost;
            }
        }
    return best;
}

bool Besider::judgePictures(Arrangement& tried, const QRectF& place) const
{
    constexpr double small = 0.06; // of the page: logos, which take one size
    constexpr double leastOfSmall = 0.7, smallKeep = 0.85, leastOfLargest = 0.85;
    // They lie on words, or on each other: the more they hide, the smaller they may get.
    const double leastOfHiding = m_hidesWords ? std::clamp(1 - m_hiddenWords, 0.6, 0.85) : 0.9;
    double sum = 0, area = 0, least = 100, most = 0, ofLargest = 1, largestOwn = 0;
    bool areSmall = m_pictures.size() > 1;
    QVector<QRectF> former;
    for (int i = 0; i < tried.pictures.size(); ++i) {
        // Only what shows on the page counts as the former size, so a picture that hangs over the
        // edge isn't held to its hidden part. At least 1, since it is divided by.
        const double own = std::max(1.0, areaOf(shownBox(m_pictures[i]) & m_drawing.page));
        former += shownBox(m_pictures[i]);
        const double by = std::sqrt(areaOf(tried.pictures[i]) / own);
        least = std::min(least, by);
        most = std::max(most, by);
        // Must be read before largestOwn is updated in the next line, or no picture would ever
        // count as the largest.
        ofLargest = own > largestOwn ? by : ofLargest;
        largestOwn = std::max(largestOwn, own);
        area += own;
        areSmall &= own < small * areaOf(m_drawing.page);
    }
    const auto [smallest, largest] = std::minmax_element(tried.pictures.begin(), tried.pictures.end(),
                                                         [](auto& a, auto& b) { return areaOf(a) < areaOf(b); });
    const double uneven = std::log(areaOf(*largest) / areaOf(*smallest));
    // If the most enlarged picture grew by 2.75, back is 0.8 and all boxes shrink together around
    // the middle of the place, which leaves their proportions as they were.
    const double back = std::min(1.0, (m_areOrnaments ? mostGrownOrnament : mostGrownPicture) / most);
    for (QRectF& box : tried.pictures) {
        box = transformBetween(place, centredIn(place, place.size() * back)).mapRect(box);
        sum += areaOf(box);
    }
    tried.scale = std::sqrt(sum / area);
    // Growth beyond 1.8 earns nothing more, and pictures of very different areas cost merit.
    tried.merit = std::log(std::min(tried.scale, 1.8)) - 0.15 * uneven;
    if (ofLargest < leastOfLargest && most > 1) // for the sake of small ones
        return false;
    if (!stayEqual(former, tried.pictures))
        return false;
    // Where much is hidden the demand is eased: with 0.3 of the words hidden the divisor is 0.7,
    // so pictures at 0.7 of their size count as 1.
    const double scale = tried.scale / (m_hidesMuch ? leastOfHiding : 1);
    return scale >= (areSmall ? smallKeep : keeps) && least * back >= (m_hidesWords              ? 0.5
                                                                       : areSmall || m_hidesMuch ? leastOfSmall
                                                                       : m_pictures.size() > 1   ? leastOfOne
                                                                                                 : keeps);
}

// In the width that the pictures leave.
bool Besider::addPanel(Arrangement& tried, const QRectF& room)
{
    constexpr double forEqualHeights = 0.25;
    constexpr double low = 0.55;
    const double ofBroken = m_areOrnaments ? 0.1 : 0.5;
    QRectF all;
    for (const QRectF& box : qAsConst(tried.pictures))
        all |= box;
    // May come out small or negative for wide pictures; the height and line tests below have to
    // turn such widths down.
    const double pad = tried.padding, width = room.width() - all.width() - gap * m_scale;
    double height = m_areOrnaments ? room.height() : all.height(), needed = 0; // beside these, words come first
    // Takes the largest letters that fit the height with enough padding and whole lines. If none
    // do, the loop ends with raised below 1, which the next test relies on.
    for (tried.raised = lettersWanted(); tried.raised >= 1; tried.raised -= 0.04)
        if (needed = m_column.heightIn(width - 2 * pad, tried.raised) + 2 * pad;
            needed <= height && pad >= leastPadding(tried.raised) && keepsLines(width - 2 * pad, tried.raised))
            break;
    if (tried.raised < 1) {
        tried.raised = 1;
        height = m_column.heightIn(width - 2 * pad, 1) + 2 * pad;
        if (height > room.height() || pad < leastPadding(1) || !keepsLines(width - 2 * pad, 1))
            return false;
        // The panel may now be higher than the pictures, up to the room's height, at a price: 300
        // beside pictures of 200 costs 0.5.
        tried.merit -= height / all.height() - 1;
        needed = height;
    } else {
        tried.merit += forEqualHeights;
    }
    if (m_areOrnaments)
        height = needed;
    if (needed < leastFull * height)
        return false;
    tried.broken = m_column.brokenLines(width - 2 * pad, tried.raised);
    // A panel filled to 0.5 loses 0.05 here; from 0.55 on nothing is lost.
    tried.merit += std::log(tried.raised) - std::max(0.0, low - needed / height) - ofBroken * tried.broken;

    const bool isLeft = isTextLeft();
    // Centred, then lifted by 4% of the room's height. The upper bound is never below the room's
    // top, as std::clamp requires.
    const double top = std::clamp(room.center().y() - height / 2 - 0.04 * room.height(), room.top(),
                                  std::max(room.top(), room.bottom() - height));
    tried.panel = {isLeft ? room.left() : room.right() - width, top, width, height};
    QRectF place(isLeft ? room.right() - all.width() : room.left(), 0, all.width(), all.height());
    // Pictures lower than the panel start level with its top; higher ones are centred on it.
    place.moveTop(std::min(tried.panel.top(), tried.panel.center().y() - all.height() / 2));
    const QTransform move = transformBetween(all, place);
    for (QRectF& box : tried.pictures)
        box = move.mapRect(box);
    return true;
}

// Where they stand well already only the panel is missing.
Besider::Arrangement Besider::withPicturesKept(const QRectF& room)
{
    constexpr double nearest = 6, usualPadding = 10; // points
    constexpr double leastMargin = 0.025;            // of the page's width
    constexpr double nearlyLevel = 40;               // points: such edges should be in line
    const QRectF words = m_column.letters(), pictures = picturesNow();
    const bool isLeft = words.center().x() < pictures.center().x();
    const double between = isLeft ? pictures.left() - words.right() : words.left() - pictures.right();
    Arrangement kept;
    if (between < nearest * m_scale)
        return kept;
    const double pad = std::max(usualPadding * m_scale, leastPadding(1)), margin = leastMargin * m_drawing.page.width();
    // A third of the present distance stays clear: 30 points leave 10. It never exceeds the gap,
    // so the upper bound of the clamp for away can't fall below 0.
    const double clear = std::clamp(between / 3, nearest * m_scale, gap * m_scale);
    // They move away a little where there is room.
    const double free = isLeft ? m_drawing.page.right() - 2 * margin - pictures.right() : pictures.left() - 2 * margin;
    const double away = std::clamp(free, 0.0, gap * m_scale - clear) * (isLeft ? 1 : -1);
    const double above = std::max(room.top(), pictures.top()), below = std::min(room.bottom(), pictures.bottom());
    // The room would cut the panel's top slightly below the pictures' top, and two edges so nearly
    // level look like a mistake.
    if (above > pictures.top() + 1 && above < pictures.top() + nearlyLevel * m_scale)
        return kept;
    const double start = pictures.right() + clear, headline = headlineNow().left();
    // The panel's edge towards the pictures. With the words on the right it moves to the
    // headline's left edge, if that lies only a little further in.
    const double inner = isLeft                                                                ? pictures.left() - clear
                         : headline > start && headline < words.left() + nearlyLevel * m_scale ? headline
                                                                                               : start;
    QVector<QRectF> panels; // in line with the headline, if the words have room there
    for (const double beyond : {0.0, pad}) {
        const double outer =
            isLeft ? std::max(margin, std::min(room.left(), words.left() - beyond))
                   : std::min(m_drawing.page.right() - margin, std::max(room.right(), words.right() + pad));
        const double left = std::min(outer, inner), right = std::max(outer, inner);
        panels += {QPointF(left, above), QPointF(right, below)};
        panels +=
            {QPointF(left, std::min(above, words.top() - pad)), QPointF(right, std::max(below, words.bottom() + pad))};
    }
    // The order is the preference: level with the pictures first, then stretched to enclose the
    // words. The first panel that fits is returned, and no merit is compared.
    for (const QRectF& panel : qAsConst(panels)) {
        if (panel.bottom() > m_drawing.page.bottom() - margin || panel.top() < room.top() - pad || !isFree(panel))
            continue;
        for (const double padded : {padding * m_scale, pad})
            for (double by = lettersWanted(); by >= 1; by -= 0.04)
                if (const double needed = m_column.heightIn(panel.width() - 2 * padded, by) + 2 * padded;
                    needed <= panel.height() && needed > leastFull * panel.height() && padded >= leastPadding(by) &&
                    keepsLines(panel.width() - 2 * padded, by)) {
                    kept.panel = panel;
                    kept.raised = by;
                    kept.broken = m_column.brokenLines(panel.width() - 2 * padded, by);
                    kept.padding = padded;
                    // Moved sideways only and never resized, so scale keeps its default of 1.
                    for (const int picture : m_pictures)
                        kept.pictures += shownBox(picture).translated(away, 0);
                    return kept;
                }
    }
    return kept;
}
