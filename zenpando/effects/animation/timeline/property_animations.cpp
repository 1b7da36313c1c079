/*
 * Builds effects out of single properties that change over time, and from them a round in which
 * shapes move through each other's places. addMoveEffect makes an effect without a path,
 * addPropertyAnimation gives it a behaviour, and addPropertyPoint fills that with values. Places
 * come in points, but the formulas count in parts of the slide, so distances are divided by its
 * width or height. How the places are aligned decides on which side the last shape leaves the
 * slide.
 */
#include "zenpando/effects/animation/timeline/property_animations.h"

#include "zenpando/document/base/slide_size.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <cmath>

using namespace animation;

namespace
{

// The application keeps them with a behaviour that was made so; the format has no place for them.
constexpr std::pair<int, int> keptAttributes[] = {{27, 1}, {28, 1}, {29, 56}, {1, 0},   {2, 3},
                                                  {25, 5}, {26, 0}, {11, -1}, {10, -1}, {51, 0}};

} // namespace

QString formulaNumber(double value)
{
    // Six significant digits, and a point as the decimal sign whatever the system's language: a
    // third becomes 0.333333. A comma would spoil the formula.
    return QString::number(value, 'g', 6);
}

AnimationBehaviour* addPropertyAnimation(AnimationEffect* effect, Property property, float duration, float delay)
{
    // Goes behind the behaviours that are already there. Without an effect the result is null,
    // which addPropertyPoint ignores, so animate needs no check of its own.
    AnimationBehaviour* behaviour = effect ? effect->insertProperty(effect->count()) : nullptr;
    if (!behaviour)
        return nullptr;
    behaviour->setProperty(property);
    behaviour->setDuration(duration);
    behaviour->setDelay(delay);
    for (const auto& [id, value] : keptAttributes)
        behaviour->setAttribute(id, value);
    return behaviour;
}

void addPropertyPoint(AnimationBehaviour* behaviour, double time, const QString& value)
{
    if (behaviour)
        behaviour->appendPoint(time, value);
}

AnimationEffect* addMoveEffect(AnimationSequence sequence, drawing::AbstractShape* shape, EffectType type)
{
    if (!sequence || !shape)
        return nullptr;
    Timeline& timeline = sequence.slide()->timeline();
    const bool edits = timeline.editMode();
    timeline.setEditMode(false); // it is no effect that a person has chosen
    AnimationEffect* effect = sequence.addEffect(shape->api(), type, EffectClass::Path);
    // Put back before the result is looked at, so the mode is restored even when no effect was
    // made.
    timeline.setEditMode(edits);
    if (effect)
        effect->removeItem(0); // the type's own path would add to the move
    return effect;
}

GeometryAlignment geometryAlignmentClass(const ShapeGeometries& places)
{
    constexpr float tolerance = 5; // points, summed over all places
    if (places.isEmpty())
        return GeometryAlignment::None;
    // Adds up the distances from the first place. Centres at 100, 200 and 300 give 0 + 100 + 200 =
    // 300; tops at 100, 102 and 101 give 3, which is within the tolerance.
    const auto spread = [&](float ShapeGeometry::*value) {
        float sum = 0;
        for (const ShapeGeometry& place : places)
            sum += place.*value - places[0].*value;
        return std::abs(sum);
    };
    const float acrossCentres = spread(&ShapeGeometry::centreX);
    const float downCentres = spread(&ShapeGeometry::centreY);
    // Centres that lie further apart downwards than across make a column, anything else a row.
    // Centres are tried before edges, so places that share both count as aligned by centres. A
    // single place has no spread either way and ends as RowCentres.
    if (downCentres > acrossCentres) {
        if (acrossCentres < tolerance)
            return GeometryAlignment::ColumnCentres;
        if (spread(&ShapeGeometry::left) < tolerance)
            return GeometryAlignment::LeftEdges;
        return spread(&ShapeGeometry::right) < tolerance ? GeometryAlignment::RightEdges : GeometryAlignment::None;
    }
    if (downCentres < tolerance)
        return GeometryAlignment::RowCentres;
    if (spread(&ShapeGeometry::top) < tolerance)
        return GeometryAlignment::TopEdges;
    return spread(&ShapeGeometry::bottom) < tolerance ? GeometryAlignment::BottomEdges : GeometryAlignment::None;
}

namespace
{

constexpr float moveTime = 0.5f; // seconds

struct Point {
    double time;
    QString value;
};

// Times are parts of moveTime: 0.4 comes 0.2 seconds after the start.
void animate(AnimationEffect* effect, Property property, std::initializer_list<Point> points)
{
    AnimationBehaviour* behaviour = addPropertyAnimation(effect, property, moveTime, 0);
    for (const Point& point : points)
        addPropertyPoint(behaviour, point.time, point.value);
}

// From the place where the shape is to the next one. Own = where it stands without animation.
void moveOn(AnimationEffect* effect, const ShapeGeometry& next, const ShapeGeometry& own, const QSizeF& slide)
{
    // Starts where the shape is now, but the goal counts from its own place, because earlier
    // passes have already moved it. With centres at 100, 300 and 500 on a slide 1000 wide, the
    // first shape's second move ends at #ppt_x+0.4, not at +0.2.
    animate(effect, Property::X,
            {{0, "ppt_x"}, {1, "#ppt_x+" + formulaNumber((next.centreX - own.centreX) / slide.width())}});
    animate(effect, Property::Y,
            {{0, "ppt_y"}, {1, "#ppt_y+" + formulaNumber((next.centreY - own.centreY) / slide.height())}});
}

// From the last place to the first one: out on one side, past the slide, in on the other.
void goAround(AnimationEffect* effect, const ShapeGeometry& last, const ShapeGeometry& first, bool column,
              const QSizeF& slide)
{
    // Holds one direction, so that rows and columns can share the points below. For a shape 200
    // wide on a slide 1000 wide, out is 1.2, far 1.4 and in -0.2.
    struct Axis {
        Property property;
        const char* now;
        double out;  // beyond the far edge
        double far;  // further out, where the way past the slide lies
        double in;   // before the near edge
        double goal; // all centres, in parts of the slide
    };
    const Axis x{Property::X,
                 "ppt_x",
                 1 + last.width / slide.width(),
                 1 + 2 * last.width / slide.width(),
                 -first.width / slide.width(),
                 first.centreX / slide.width()};
    const Axis y{Property::Y,
                 "ppt_y",
                 1 + last.height / slide.height(),
                 1 + 2 * last.height / slide.height(),
                 -first.height / slide.height(),
                 first.centreY / slide.height()};
    const Axis& along = column ? y : x;
    const Axis& across = column ? x : y;
    // Leaves until 0.4, jumps from the far to the near side between 0.5 and 0.55, and comes in
    // from 0.6 on. runAcross has the shape beside the slide during that jump and makes its own
    // moves only while this one waits outside. That is why the shape is never seen crossing back;
    // times changed in one need the same change in the other.
    const auto runAlong = [&] {
        animate(effect, along.property,
                {{0, along.now},
                 {0.4, formulaNumber(along.out)},
                 {0.5, formulaNumber(along.out)},
                 {0.55, formulaNumber(along.in)},
                 {0.6, formulaNumber(along.in)},
                 {1, formulaNumber(along.goal)}});
    };
    const auto runAcross = [&] {
        animate(effect, across.property,
                {{0, across.now},
                 {0.4, across.now},
                 {0.5, formulaNumber(across.far)},
                 {0.55, formulaNumber(across.far)},
                 {0.6, formulaNumber(across.goal)},
                 {1, formulaNumber(across.goal)}});
    };
    // Either way the behaviour for X is added before that for Y, as in moveOn.
    if (column) {
        runAcross();
        runAlong();
    } else {
        runAlong();
        runAcross();
    }
}

} // namespace

HRESULT addCyclicMoveAnimation(_Slide* slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes,
                               const ShapeGeometries& places, bool fullCycle)
{
    const int count = int(shapes.size());
    const AnimationSequence sequence = getOrCreateSlideAnimationRoot(slide);
    if (!sequence || places.size() != count)
        return E_FAIL;
    const QSizeF size = BEAUTIFYDOCUMENT::getOwnerSlideSize(slide);
    // The width and height are divisors below, so an empty size has to end here, before anything
    // is added.
    if (!size.isValid() || size.isEmpty())
        return E_FAIL;

    const bool column = isColumn(geometryAlignmentClass(places));
    Timeline& timeline = *getSlideAnimationSequence(slide);
    timeline.beginUpdate();
    // After as many passes as there are shapes, each is back at its own place. One pass fewer
    // stops just before that: of three shapes, the first ends at the third place.
    const int passes = fullCycle ? count : count - 1;
    for (int pass = 0; pass < passes; ++pass) {
        bool isFirst = true;
        for (int number = 0; number < count; ++number) {
            // The place where this shape stands when the pass begins. In pass 1 of three shapes,
            // shape 0 is at place 1 and shape 2 at (2 + 1) % 3 = 0.
            const int at = (number + pass) % count;
            const ShapeGeometry& own = places[number];
            const ShapeGeometry& next = places[(at + 1) % count];
            AnimationEffect* effect = addMoveEffect(sequence, shapes[size_t(number)]);
            // Goes on instead of returning, so that endUpdate is reached in any case. The shape is
            // merely left out of this pass.
            if (!effect)
                continue;
            if (at < count - 1)
                moveOn(effect, next, own, size);
            else
                goAround(effect, places[at], next, column, size);
            // Like the place, the size is given as the difference from the shape's own, so
            // differences don't add up over the passes.
            animate(effect, Property::Width,
                    {{0, "ppt_w"}, {1, "#ppt_w+" + formulaNumber((next.width - own.width) / size.width())}});
            animate(effect, Property::Height,
                    {{0, "ppt_h"}, {1, "#ppt_h+" + formulaNumber((next.height - own.height) / size.height())}});
            // The first effect made in a pass keeps the trigger it came with and the others start
            // with it, so all shapes move at once. If the first shape is left out, the next one
            // takes its part.
            if (!isFirst)
                setEffectTriggerType(effect, Trigger::WithPrevious);
            isFirst = false;
        }
    }
    timeline.endUpdate();
    return S_OK;
}
