/*
 * Works out where effects take shapes: a pen's path along the lines of a text, and goals for
 * shapes that come in or make room. Places are turned into fractions of the slide's size, so
 * callers must give shape positions and slide size in one unit. An effect that already moves gets
 * a new end; one that does not gets behaviours of its own.
 */
#include "zenpando/effects/animation/engine/moves.h"

#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace animation;

namespace
{

constexpr float longestEffect = 9999; // seconds

QVector<QRectF> lineRectangles(const Shape& shape)
{
    QVector<QRectF> lines;
    const TextRange text = shape.textFrame().textRange();
    // Lines of a text range are counted from 1, not 0.
    for (int number = 1; number <= text.lineCount(); ++number)
        lines.append(BEAUTIFYDOCUMENT::boundsOf(text.line(number)));
    return lines;
}

// A "V" through each line, drawn from the pen's tip, which stands at the start of the first one, below the slide.
QString penPath(const QVector<QRectF>& lines, const QSizeF& slide)
{
    // Path values are distances from the pen's start as parts of the slide: with a height of 540,
    // a line at 54 gives (54 - 540) / 540 = -0.9, which is upwards.
    const auto down = [&](double y) { return formulaNumber((y - slide.height()) / slide.height()); };
    const auto across = [&](double x) { return formulaNumber((x - lines[0].left()) / slide.width()); };
    QString path = QStringLiteral("M 0 ") + down(lines[0].top());
    for (int i = 0; i < lines.size(); ++i) {
        const QRectF& line = lines[i];
        // Pieces of one row can come as separate lines. After one at 100 with a height of 20, a
        // new row begins at 116 or lower; there the path jumps ("M") instead of drawing on ("L").
        const bool isNewRow = i > 0 && line.top() >= lines[i - 1].top() + 0.8 * lines[i - 1].height();
        path += QStringLiteral(" %1 %2 %3  L %4 %5  L %6 %7")
                    .arg(QLatin1String(isNewRow ? "M" : "L"), across(line.left() + line.width() / 6),
                         down(line.top() + 0.25 * line.height()), across(line.left() + line.width() / 2),
                         down(line.top() + 0.75 * line.height()), across(line.left() + line.width() * 5 / 6),
                         down(line.top() + 0.25 * line.height()));
    }
    return path;
}

} // namespace

HRESULT buildTextLinePenPath(_Slide* slide, drawing::AbstractShape* text, drawing::AbstractShape* decoration)
{
    if (!slide || !text || !decoration)
        return E_FAIL;
    const AnimationEffects strokes = listShapeEffects(slide, decoration);
    // Only the first effect of the decoration is used, and its first behaviour has to be the
    // motion; otherwise nothing is changed.
    AnimationBehaviour* motion = strokes.empty() ? nullptr : strokes.front()->item(0);
    const QSizeF size = BEAUTIFYDOCUMENT::getOwnerSlideSize(slide);
    if (!motion || motion->type() != BehaviourType::Motion || size.isEmpty())
        return E_FAIL;

    const QVector<QRectF> lines = lineRectangles(text->api());
    QString path = QStringLiteral("M 0 0");
    if (!lines.isEmpty()) {
        // The path is measured from this very spot, so the pen's position and the path must change
        // together.
        decoration->api().setLeft(float(lines[0].left()));
        decoration->api().setTop(float(size.height()));
        path = penPath(lines, size);
    }
    if (const HRESULT code = motion->setPath(path); failed(code))
        return code;

    // Without an effect on the text each line takes 0.2 seconds, so five lines take one second;
    // otherwise the text's first effect sets the time for each line.
    float timeForLine = 0.2f;
    if (const AnimationEffects effects = listShapeEffects(slide, text); !effects.empty())
        timeForLine = effects.front()->duration();
    setEffectTimingSwitches(strokes.front(), false);
    setEffectDuration(strokes.front(), std::min(float(lines.size()) * timeForLine, longestEffect));
    return S_OK;
}

// The end is the centre plus the offset, as a part of the slide: 300 + 150 on a width of 960 gives
// 0.46875.
void setEffectTargetPosition(AnimationEffect* effect, const QPointF& delta, const QPointF& centre, const QSizeF& slide)
{
    if (!effect || slide.isEmpty())
        return;
    const struct {
        Property property;
        const char* now;
        QString goal;
    } axes[] = {
        {Property::X, "ppt_x", formulaNumber((centre.x() + delta.x()) / slide.width())},
        {Property::Y, "ppt_y", formulaNumber((centre.y() + delta.y()) / slide.height())},
    };
    const float duration = effect->duration();
    for (const auto& axis : axes) {
        bool isMoved = false;
        for (int position = effect->count() - 1; position >= 0; --position) {
            AnimationBehaviour* behaviour = effect->item(position);
            if (behaviour->type() != BehaviourType::Property || behaviour->property() != axis.property)
                continue;
            if (behaviour->pointCount() > 0) {
                // Only the last point changes, so the effect keeps its own start and the way it
                // takes.
                behaviour->setPointValue(behaviour->pointCount() - 1, axis.goal);
            } else {
                addPropertyPoint(behaviour, 0, axis.now);
                addPropertyPoint(behaviour, 1, axis.goal);
            }
            isMoved = true;
        }
        // An effect such as a fade has no behaviour for this axis; it gets one that starts from
        // the present place and lasts as long as the effect.
        if (!isMoved)
            addPropertyBehaviour(effect, axis.property, axis.now, axis.goal, duration, 0);
    }
}

void addMoveTo(AnimationEffect* effect, const QPointF& centre, const QSizeF& slide, float duration, float delay)
{
    const auto add = [&](Property property, const char* from, const QString& to) {
        addPropertyBehaviour(effect, property, from, to, duration, delay);
    };
    add(Property::X, "ppt_x", formulaNumber(centre.x() / slide.width()));
    add(Property::Y, "ppt_y", formulaNumber(centre.y() / slide.height()));
    // Runs the size to the shape's own width and height, so that the move ends at its normal size.
    add(Property::Width, "ppt_w", "#ppt_w");
    add(Property::Height, "ppt_h", "#ppt_h");
}

AnimationEffect* addFollowMoveEffect(AnimationSequence sequence, const QPointF& centre, const QPointF& anchor,
                                     const QSizeF& slide, float duration, float delay, drawing::AbstractShape* shape)
{
    // Stops before the divisions by the slide's size, and before an effect is added that would
    // have no goal.
    AnimationEffect* effect = slide.isEmpty() ? nullptr : addMoveEffect(sequence, shape);
    if (!effect)
        return nullptr;
    effect->setTriggerType(Trigger::WithPrevious);
    // The shape keeps its distance from the anchor: at 450 with the anchor at 400 and the centre
    // at 300, it goes to 350.
    addMoveTo(effect, centre + drawingShapeBounds(shape).center() - anchor, slide, duration, 0);
    // The delay is set on the whole effect while its behaviours get 0; given to both, it would be
    // waited for twice.
    effect->setDelay(delay);
    return effect;
}
