/*
 * Holds the questions and steps that rearrangements share: whether texts form a column or
 * captions, which room is free, where a card may lie, and how a card or a text's frame is set. The
 * free functions only look at the drawing and measure on its current letters and boxes, so their
 * answers hold until something is moved. The methods of Rearranger change the slide itself.
 * Lengths given in points are multiplied by the drawing's scale where they have to suit slides of
 * other sizes.
 */
#include "service/composing/rearranging/rearranger.h"

#include "service/composing/creativecrop.h"
#include "service/composing/setting/effects.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

bool Rearranger::entersLater(int shape) const
{
    return m_drawing.entering.contains(idOf(at(shape).node));
}

// Expects the texts in their order from top to bottom and compares neighbours only. A single text
// is a column, and so is none.
bool areColumn(const Drawing& drawing, const QVector<int>& texts, const QVector<QRectF>& others)
{
    for (int i = 1; i < texts.size(); ++i) {
        const QRectF above = drawing.letters[texts[i - 1]], below = drawing.letters[texts[i]];
        const double left = std::max(above.left(), below.left()), right = std::min(above.right(), below.right());
        // Letters may overlap a little, hence the larger of both edges: the space between them
        // never gets a negative height.
        const QRectF between(QPointF(left, above.bottom()), QPointF(right, std::max(above.bottom(), below.top())));
        // Neighbours have to share at least half the width of the narrower one, and the lower may
        // reach up into the other by half its letter size. The space between is shrunk by a point,
        // so that a figure which merely touches it does not part them.
        if (right - left < 0.5 * std::min(above.width(), below.width()) ||
            below.top() < above.bottom() - 0.5 * drawing.at(texts[i]).size() ||
            std::any_of(others.begin(), others.end(),
                        [&](const QRectF& other) { return other.intersects(grown(between, -1)); }))
            return false;
    }
    return true;
}

bool areCaptions(const Drawing& drawing, const QVector<int>& texts, const QVector<int>& figures)
{
    QSet<int> named;
    for (const int text : texts) {
        const QRectF& words = drawing.letters[text];
        int nearest = -1;
        for (const int figure : figures) {
            const QRectF box = drawing.shownBox(figure);
            const bool isLevel = box.top() < words.center().y() && words.center().y() < box.bottom();
            // Only figures at the height of the words' middle are asked, and the nearest wins. If
            // two texts choose the same figure, they are not captions.
            if (isLevel && (nearest < 0 || gapBetween(box, words) < gapBetween(drawing.shownBox(nearest), words)))
                nearest = figure;
        }
        if (nearest < 0 || named.contains(nearest))
            return false;
        named += nearest;
    }
    return named.size() > 1;
}

QRectF shownPartOf(const Drawing& drawing, int picture, const QRectF& shown)
{
    const QRectF& box = drawing.boxes[picture];
    // The box may show only a part of the picture, but `shown` counts in shares of the whole. If
    // the whole spans 0 to 400, the box 100 to 400 and `shown` 0.1 to 0.5, the part is 40 to 200,
    // of which 100 to 200 lies in the box.
    const QRectF whole = transformBetween(drawing.at(picture).box, box).mapRect(wholeBoxOf(drawing.at(picture)));
    const QRectF part = transformBetween({0, 0, 1, 1}, whole).mapRect(shown) & box;
    return part.isEmpty() ? box : part;
}

QRectF roomInLine(const Drawing& drawing, const QRectF& parts, const QRectF& headline, double gap)
{
    constexpr double leastMargin = 0.05;           // of the page's height
    constexpr double near = 0.07;                  // of its width
    constexpr double step = 2, belowHeadline = 26; // points
    const QRectF inner = grown(drawing.page, -leastMargin * drawing.page.height());
    QRectF room = drawing.isPatterned ? inner : drawing.freeRoom(gap) & inner;
    if ((drawing.isPatterned || drawing.order.drawing.title.isEmpty()) && !headline.isNull())
        room.setTop(std::max(room.top(), headline.bottom() + gap));
    // A headline that begins only slightly further right than the room sets its left edge. One
    // further in than 7 % of the page's width is taken to stand there for itself.
    if (const double by = headline.left() - room.left();
        !headline.isNull() && by > 0 && by < near * drawing.page.width())
        room.setLeft(headline.left());
    const QRectF inLine = drawing.inLineWithHeadline(room, parts);
    room.setLeft(std::max(room.left(), inLine.left()));
    room.setRight(std::min(room.right(), inLine.right()));
    const QColor ground = drawing.order.inks.groundOf(room);
    // The room grows upwards in small steps as long as the strip above it has the same even
    // ground, and stops a gap below the headline.
    while (!headline.isNull() && room.top() - step > headline.bottom() + gap &&
           drawing.isEvenIn({room.left(), room.top() - gap, room.width(), gap}, ground))
        room.setTop(room.top() - step);
    // This takes back what would come too close. With a headline that ends at 90 and parts that
    // began at 150, the room starts no higher than 116 at scale 1; parts that already began at 110
    // may stay there.
    room.setTop(std::max(room.top(), std::min(parts.top(), headline.bottom() + belowHeadline * drawing.scale)));
    return room;
}

// A pattern is as light in each of its rows and columns. Where one differs, a bar or a band begins.
static bool meetsBand(const Drawing& drawing, const QRectF& box)
{
    constexpr double strong = 2; // contrast
    const QImage& bare = drawing.bare;
    const QRect pixels = transformBetween(drawing.page, bare.rect()).mapRect(box).toAlignedRect() & bare.rect();
    if (pixels.isEmpty())
        return false;
    const auto isUneven = [&](const QSize& strips) {
        // Scaling to a width or height of one pixel leaves the mean of each row or column, in
        // which a fine pattern evens out and a band does not.
        const QImage means = bare.copy(pixels).scaled(strips, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        double least = contrast(Qt::white, Qt::black), most = 1;
        for (int y = 0; y < means.height(); ++y)
            for (int x = 0; x < means.width(); ++x) {
                const double light = contrast(means.pixelColor(x, y), Qt::black);
                // Contrast to black serves as a measure of light. Rows of 12 and 5 differ by more
                // than twice and mean a band; 12 and 7 do not.
                least = std::min(least, light);
                most = std::max(most, light);
            }
        return most > strong * least;
    };
    return isUneven({1, pixels.height()}) || isUneven({pixels.width(), 1});
}

bool mayTakeCard(const Drawing& drawing, const QRectF& box)
{
    constexpr double clear = 8; // points, of bands
    if (!drawing.isPatterned)
        return drawing.mayTakePanel(box);
    const QVector<int> others = drawing.order.drawing.fixed + drawing.order.drawing.head;
    return !meetsBand(drawing, grown(box, clear * drawing.scale)) &&
           std::none_of(others.begin(), others.end(),
                        [&](int other) { return drawing.isSeen(other) && drawing.shownBox(other).intersects(box); });
}

bool stayEqual(const QVector<QRectF>& former, const QVector<QRectF>& now)
{
    constexpr double same = 0.03, visibly = 0.08;
    const auto differ = [](const QRectF& one, const QRectF& other, double by) {
        return std::abs(one.width() - other.width()) > by * one.width() ||
               std::abs(one.height() - other.height()) > by * one.height();
    };
    // Both lists name the same pictures in the same order. Widths of 200 and 204 count as equal
    // before, as 4 is within 3 %; if they are 200 and 220 afterwards, 20 is more than 8 % and the
    // answer is no.
    for (int i = 0; i < former.size(); ++i)
        for (int other = 0; other < i; ++other)
            if (!differ(former[i], former[other], same) && differ(now[i], now[other], visibly))
                return false;
    return true;
}

pugi::xml_node Rearranger::addCardBelow(const QVector<int>& shapes, const QRectF& box, const QString& look,
                                        const Drawing::Ground& ground)
{
    QSet<int> ids;
    bool isEntering = true;
    for (const int shape : shapes) {
        const QSet<int> own{idOf(at(shape).node), idOf(at(m_drawing.topOf(shape)).node)};
        // One shape that is there from the start is enough to keep the card there from the start.
        // A shape counts as entering by its own id or by that of its topOf().
        isEntering &= own.intersects(m_drawing.entering);
        ids |= own;
    }
    const pugi::xml_node card = m_drawing.addCard(box, look, ground);
    if (isEntering)
        letEnterWith(m_drawing.slide.root(m_drawing.slide.slide()), idOf(card), ids);
    return card;
}

pugi::xml_node Rearranger::centreWordsOf(int text)
{
    pugi::xml_node frame = textBodyOf(at(text).node).child("a:bodyPr");
    for (const char* fitting : {"a:spAutoFit", "a:normAutofit", "a:noAutofit"})
        frame.remove_child(fitting);
    set(frame, "wrap", "square");
    set(frame, "anchor", "ctr");
    return frame;
}

void Rearranger::dropUnseenMarks(int text, const QRectF& area)
{
    constexpr double alike = 1.1; // contrast
    const Inks& inks = m_drawing.order.inks;
    // Equal colours have a contrast of 1, so 1.1 means hardly any difference. The ground is that
    // of the given area, so this has to run before a panel is laid there.
    for (pugi::xml_node marked : descendants(textBodyOf(at(text).node), "a:highlight"))
        if (contrast(inks.theme().colorIn(marked), inks.groundOf(area)) < alike)
            marked.parent().remove_child(marked);
}
