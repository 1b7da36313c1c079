/*
 * Compares a slide before and after a change and finds texts that lost what they stood with.
 * textsLeft takes each text that has painted words on both slides and holds it against the other
 * shapes, matched by id: a box above it, a picture below it, or a picture that it marks.
 * tearsHeadline works on painted lines alone and matches them by what they say. Both look only for
 * bonds that were there before, so that a text which stood by itself is never named.
 */
#include "service/composing/changes/below.h"

#include "service/package/geometry.h"
#include "service/reading/slidecontent.h"

#include <algorithm>
#include <numeric>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double middle = 4, aside = 10, near = 30;

struct Place {
    QRectF was, now;
};

// One may reach 1 into the other and still be above it, but they have to share some of their
// width; what stands side by side is never above. Words from 130 to 230 that begin at 214 are
// below a box from 100 to 260 that ends at 200.
bool isAbove(const QRectF& one, const QRectF& other)
{
    return one.bottom() <= other.top() + 1 && one.left() < other.right() && other.left() < one.right();
}

// The words must have begun less than 30 below the box with their middle within 4 of its own, and
// now be more than 10 off. Between 4 and 10 nothing is reported, so small shifts don't count.
bool isLabelLeft(const Place& text, const Place& box, double scale)
{
    const auto shiftOf = [](const QRectF& words, const QRectF& frame) {
        return std::abs(words.center().x() - frame.center().x());
    };
    const double left = text.was.left() - box.was.left(), leftNow = text.now.left() - box.now.left();
    return isAbove(box.was, text.was) && text.was.top() - box.was.bottom() < near * scale &&
           shiftOf(text.was, box.was) < middle * scale && shiftOf(text.now, box.now) > aside * scale &&
           std::abs(leftNow - left) > aside * scale; // longer lines of a list still begin where they did
}

// A mark on a picture points at what is there.
bool isMarkLeft(const QRectF& was, const QRectF& now, const Place& picture)
{
    constexpr double most = 0.03; // of the picture
    if (!picture.was.contains(was.center()))
        return false;
    // The old place is carried along with the picture, so a mark that moves or grows with it
    // stays. On a picture 400 wide the mark may be 12 off; beyond that, in either direction, it
    // has left.
    const QPointF place = transformBetween(picture.was, picture.now).map(was.center()) - now.center();
    return std::abs(place.x()) > most * picture.now.width() || std::abs(place.y()) > most * picture.now.height();
}

} // namespace

QSet<int> textsLeft(const LaidOutSlide& before, const LaidOutSlide& after)
{
    constexpr double ground = 0.5; // of the page
    const double scale = before.content.scale();
    QHash<int, const SlideShape*> now;
    for (const SlideShape& shape : after.content.shapes)
        now.insert(shape.id, &shape);
    QSet<int> left;
    for (const SlideShape& text : before.content.shapes) {
        // An id without painted words gives an empty rectangle, so a text that is missing from
        // either slide is passed over below.
        const Place words{before.painted.bounds.value(text.id), after.painted.bounds.value(text.id)};
        if (!text.hasText() || words.was.isEmpty() || words.now.isEmpty())
            continue;
        for (const SlideShape& other : before.content.shapes) {
            const SlideShape* same = now.value(other.id);
            if (!same || other.id == text.id || other.rotation != 0)
                continue;
            // Other shapes are measured by their frames, while the text is measured by its painted
            // words, which may fill only a part of its own frame.
            const Place place{other.box, same->box};
            const bool isBox = other.kind == Kind::Text && other.isPainted && other.hasText();
            const bool isPicture = other.kind == Kind::Picture;
            // Only a text without a painted form can be a box's label, but any text can lose a
            // picture. Comparing addresses works because both are elements of one list: the text
            // must come later, and so lie on the picture. A picture of half the page or more is a
            // background and has no marks.
            if ((isBox && !text.isPainted && isLabelLeft(words, place, scale)) ||
                (isPicture && isAbove(words.was, place.was) && isAbove(place.now, words.now)) ||
                (isPicture && &text > &other && areaOf(other.box) < ground * areaOf({{}, before.content.size}) &&
                 isMarkLeft(words.was, words.now, place)))
                left.insert(text.id);
        }
    }
    return left;
}

bool tearsHeadline(const PaintedLines& before, const PaintedLines& after, int headline)
{
    constexpr double near = 0.8, away = 1.3;                                   // of a line's height
    const auto distance = [&](const PaintedLines& slide, const QRectF& line) { // in lines
        QRectF words;
        for (const PaintedLine& one : slide.value(headline))
            words |= one.box;
        return words.isEmpty() ? 0 : (line.top() - words.bottom()) / std::max(1.0, line.height());
    };
    // Looked up by its words, not by its id, and with all its lines joined, since it may be broken
    // into several lines now. An empty text can't equal the words, so first() is only reached
    // where there is a line.
    const auto isTorn = [&](const QString& words) {
        return std::any_of(after.begin(), after.end(), [&](const QVector<PaintedLine>& text) {
            const QString now =
                std::accumulate(text.begin(), text.end(), QString(),
                                [](const QString& all, const PaintedLine& line) { return all + line.text; });
            return !words.isEmpty() && now.trimmed() == words && distance(after, text.first().box) > away;
        });
    };
    return std::any_of(before.keyBegin(), before.keyEnd(), [&](int text) {
        // Only a text of a single line can go on with the headline. The distance may also be a
        // little negative, where the two overlap.
        const QVector<PaintedLine> lines = before[text];
        return text != headline && lines.size() == 1 && std::abs(distance(before, lines.first().box)) < near &&
               isTorn(lines.first().text.trimmed());
    });
}
