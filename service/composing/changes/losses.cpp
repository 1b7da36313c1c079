/*
 * Compares a slide's content before and after a change and reports four kinds of loss. Shapes are
 * matched by their id alone, so one that comes back under another id counts as gone or as new. The
 * two checks on pictures share picturesOn, while the others go through the shapes themselves. No
 * check keeps state or depends on another.
 */
#include "service/composing/changes/losses.h"

#include "service/package/geometry.h"

#include <QSet>

using Kind = SlideShape::Kind;

// By id, without hidden pictures and those wholly off the page, so that dropping one that nobody
// saw is no loss.
static QHash<int, QRectF> picturesOn(const SlideContent& content)
{
    QHash<int, QRectF> pictures;
    for (const SlideShape& shape : content.shapes)
        if (shape.kind == Kind::Picture && !shape.isHidden && shape.bounds().intersects({{}, content.size}))
            pictures.insert(shape.id, shape.bounds());
    return pictures;
}

bool losesPictures(const SlideContent& before, const SlideContent& after)
{
    const QHash<int, QRectF> former = picturesOn(before), now = picturesOn(after);
    return std::any_of(former.keyBegin(), former.keyEnd(), [&](int picture) { return !now.contains(picture); });
}

bool losesDrawing(const SlideContent& before, const SlideContent& after)
{
    constexpr int fewest = 3;
    constexpr double near = 24; // points
    QSet<int> present;
    for (const SlideShape& shape : after.shapes)
        present.insert(shape.id);
    // Looks among the texts of the slide as it was, because a form belongs to the words it had
    // then.
    const auto isOfWords = [&](const SlideShape& form) {
        const QRectF around = grown(form.bounds(), near * before.scale());
        return std::any_of(before.shapes.begin(), before.shapes.end(),
                           [&](const SlideShape& text) { return text.hasText() && text.seen().intersects(around); });
    };
    return std::count_if(before.shapes.begin(), before.shapes.end(), [&](const SlideShape& shape) {
               const bool isForm =
                   (shape.kind == Kind::Text && shape.isPainted && !shape.hasText()) || shape.kind == Kind::Line;
               const bool isOfDesign = !shape.unitType.isEmpty(); // that the slide has had until now
               return isForm && !isOfDesign && !shape.isHidden && !shape.isAnimationCopy &&
                      !present.contains(shape.id) && !isOfWords(shape);
           }) >= fewest;
}

bool crossesPanels(const SlideContent& before, const SlideContent& after)
{
    constexpr double least = 0.05; // at either side of the edge
    QHash<int, QRectF> former;
    for (const SlideShape& shape : before.shapes)
        if (!shape.isHidden && (shape.hasText() || shape.isPainted || shape.kind == Kind::Picture))
            former.insert(shape.id, shape.seen());
    return std::any_of(after.shapes.begin(), after.shapes.end(), [&](const SlideShape& panel) {
        return panel.isPainted && !panel.hasText() && panel.kind == Kind::Text && !former.contains(panel.id) &&
               std::any_of(after.shapes.begin(), after.shapes.end(), [&](const SlideShape& shape) {
                   const double share = shareIn(shape.seen(), panel.box);
                   // An id that is new gives an empty box here, which matches no shape of any
                   // size. A share of 0.5 crosses the edge, while 0.03 or 0.97 is let pass.
                   return former.value(shape.id) == shape.seen() && share > least && share < 1 - least;
               });
    });
}

bool leavesEdge(const SlideContent& before, const SlideContent& after)
{
    constexpr double near = 1; // points
    // On a page 960 wide a picture must lie between 1 and 959 not to hang. One that is gone gives
    // an empty box, which no rectangle contains, so it counts as still hanging and is left to
    // losesPictures.
    const auto hangs = [&](const QRectF& picture) {
        return !QRectF({}, before.size).adjusted(near, near, -near, -near).contains(picture);
    };
    const QHash<int, QRectF> former = picturesOn(before), now = picturesOn(after);
    return std::any_of(former.keyBegin(), former.keyEnd(),
                       [&](int picture) { return hangs(former[picture]) && !hangs(now.value(picture)); });
}
