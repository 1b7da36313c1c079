/*
 * Finds the texts that lost their companion when a slide was laid out anew, by comparing positions
 * before and after. Two cases count: a label centred closely below a painted text box that is no
 * longer centred on it, and a text above a picture that now stands below it.
 */
#include "service/composing/below.h"

#include "service/reading/slidecontent.h"

#include <algorithm>

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double middle = 4, aside = 10, near = 30;

struct Place {
    QRectF was, now;
};

// One point of overlap is forgiven, but the two must share some width.
bool isAbove(const QRectF& one, const QRectF& other)
{
    return one.bottom() <= other.top() + 1 && one.left() < other.right() && other.left() < one.right();
}

// At scale 1, a label 12 below its box and 2 off its centre is left when the centres are now 15
// apart.
bool isLabelLeft(const Place& text, const Place& box, double scale)
{
    const auto shiftOf = [](const QRectF& words, const QRectF& frame) {
        return std::abs(words.center().x() - frame.center().x());
    };
    return isAbove(box.was, text.was) && text.was.top() - box.was.bottom() < near * scale &&
           shiftOf(text.was, box.was) < middle * scale && shiftOf(text.now, box.now) > aside * scale;
}

} // namespace

QSet<int> textsLeft(const LaidOutSlide& before, const LaidOutSlide& after)
{
    const double scale = before.content.scale();
    QHash<int, const SlideShape*> now;
    for (const SlideShape& shape : after.content.shapes)
        now.insert(shape.id, &shape);
    QSet<int> left;
    for (const SlideShape& text : before.content.shapes) {
        // A missing id gives an empty rectangle and is skipped below.
        const Place words{before.painted.bounds.value(text.id), after.painted.bounds.value(text.id)};
        if (!text.hasText() || text.isPainted || words.was.isEmpty() || words.now.isEmpty())
            continue;
        for (const SlideShape& other : before.content.shapes) {
            const SlideShape* same = now.value(other.id);
            if (!same || other.id == text.id || other.rotation != 0)
                continue;
            const Place place{other.box, same->box};
            const bool isBox = other.kind == Kind::Text && other.isPainted && other.hasText();
            if ((isBox && isLabelLeft(words, place, scale)) ||
                (other.kind == Kind::Picture && isAbove(words.was, place.was) && isAbove(place.now, words.now)))
                left.insert(text.id);
        }
    }
    return left;
}
