/*
 * Shows numbers through shapes: by fill, transparency, size, arc or text, as the tags of a visual
 * ask. The public operations open an edit of the diagram, pick the visuals bound to a number and
 * pass them on in groups, so that a row of them can share one value. Per visual the value is
 * clamped for drawing, the changes run one after another, and the value is then kept in a tag.
 * Shapes that follow a resized visual are moved along with it.
 */
#include "zenpando/beautify/apply/visuals/number_visuals.h"

#include "zenpando/beautify/apply/visuals/diagram_edit.h"
#include "zenpando/beautify/apply/visuals/followers.h"
#include "zenpando/beautify/apply/visuals/number_fills.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>

namespace
{

using Unit = KPandoBeautifyUnit;
using UnitList = std::vector<Unit*>;

constexpr float full = 100;

// As the tags of templates number them.
enum Growth { Upward = 1, Downward = 2, Leftward = 4, Rightward = 8, UpAndDown = 16, LeftAndRight = 32 };

// The part of a change of length that goes before the shape's start; nothing when it doesn't grow along this axis.
std::optional<double> shareBefore(int growth, Growth backward, Growth forward, Growth bothWays)
{
    // The flags can be combined: 9 is upward and rightward, so the shape grows along both axes.
    // Within one axis the backward direction wins over the forward one, and either wins over
    // growth to both sides.
    if (growth & backward)
        return 1;
    if (growth & forward)
        return 0;
    return growth & bothWays ? std::optional(0.5) : std::nullopt;
}

HRESULT applyNumVisualSize(const Unit* anchor, Shape& shape, float percent)
{
    const int growth = shape.tags().value(TagKey::numVisualDirections).toInt();
    if (growth == 0)
        return S_FALSE;
    const auto partOf = [&](const QString& maximum) {
        // A maximum of 200 at 25 percent gives 50. An unreadable maximum gives 0, and negative or
        // infinite lengths become 0 too.
        const double length = shape.tags().value(maximum).toFloat() * percent / full;
        return std::isfinite(length) ? std::max(length, 0.0) : 0;
    };
    QRectF frame = shape.frame();
    if (const std::optional<double> before = shareBefore(growth, Upward, Downward, UpAndDown)) {
        const double height = partOf(TagKey::numVisualMaxHeight);
        // The start moves before the length is set, since the difference needs the old height.
        // With a top of 100 and a height growing from 50 to 80, growing upward gives a top of 70
        // and leaves the bottom at 150; growing both ways gives 85.
        frame.moveTop(frame.top() - *before * (height - frame.height()));
        frame.setHeight(height);
    }
    if (const std::optional<double> before = shareBefore(growth, Leftward, Rightward, LeftAndRight)) {
        const double width = partOf(TagKey::numVisualMaxWidth);
        frame.moveLeft(frame.left() - *before * (width - frame.width()));
        frame.setWidth(width);
    }
    HRESULT code = shape.setFrame(frame);
    // Followers are placed from the shape's frame, so this has to come after the frame is set.
    if (succeeded(code))
        code = followLeader(anchor, shape);
    // S_FALSE from followLeader only means that there are no followers. Passed on, it would keep
    // applyNumVisual from recording the value.
    return failed(code) ? code : S_OK;
}

// Clockwise from the top. It starts a trace before: an arc that ends where it starts would be a whole ring.
HRESULT applyNumVisualArc(Shape& shape, float percent)
{
    // DrawingML counts angles in 60000ths of a degree, clockwise from the right, so the top is at
    // 270 degrees, or 16200000.
    constexpr double turn = 21600000;
    constexpr double top = turn * 3 / 4;
    constexpr double start = top - 3;
    std::optional<drawing::Geometry2D> geometry = shape.drawing().geometry();
    if (!geometry)
        return S_FALSE;
    // 25 percent gives 21600000, which wraps to 0, the right side; 50 percent gives 5400000, the
    // bottom. At 0 percent the end is the exact top, 3 units after the start, which leaves a
    // sliver and not a ring.
    const double end = qFuzzyCompare(percent, full) ? start : std::fmod(std::round(top + turn * percent / full), turn);
    geometry->setAdjust("adj1", start);
    geometry->setAdjust("adj2", end);
    return shape.drawing().setGeometry(*geometry);
}

HRESULT applyNumVisualText(Shape& shape, float value)
{
    // The property has three states, so it is compared with true and not just tested.
    if (shape.hasTextFrame() != TriTrue)
        return S_FALSE;
    HRESULT code = shape.textFrame().textRange().setText(formatNumValue(value) + QLatin1Char('%'));
    if (succeeded(code))
        code = shape.textFrame().setAutoSize(FitShrinkText);
    return failed(code) ? code : S_OK;
}

HRESULT applyNumVisual(const Unit* anchor, Unit& visual, float value, const ColorLists& colorLists)
{
    Shape& shape = *visual.shape();
    // Drawing uses the clamped percentage, while the text and the tag get the value as it came:
    // 120 fills the shape but reads 120%.
    const float percent = std::clamp(value, 0.F, full);
    HRESULT code = S_OK;
    if (valueChanges(visual, NumChange::Fill))
        code = applyNumVisualFill(shape, percent, colorLists);
    // A step that answers S_FALSE doesn't stop the later ones; only a failure does.
    if (succeeded(code) && valueChanges(visual, NumChange::Transparency))
        code = applyNumVisualTransparency(shape, percent);
    if (succeeded(code) && valueChanges(visual, NumChange::Size))
        code = applyNumVisualSize(anchor, shape, percent);
    if (succeeded(code) && valueChanges(visual, NumChange::Arc))
        code = applyNumVisualArc(shape, percent);
    if (succeeded(code) && valueChanges(visual, NumChange::Text))
        code = applyNumVisualText(shape, value);
    // The code is that of the last step that ran. Just S_OK lets the value be recorded; S_FALSE
    // goes back to the caller as it is.
    return code == S_OK ? visual.setTag(TagKey::numValue, formatNumValue(value)) : code;
}

// Visuals that fill up and stand in one container are a row: one after the other gets full.
HRESULT applyNumVisualGroup(const Unit* anchor, const UnitList& group, float value, const ColorLists& colorLists)
{
    const int count = int(group.size());
    for (int i = 0; i < count; ++i) {
        Unit& visual = *group[size_t(i)];
        // A visual that is passed over still counts in the row, so the shares of the others don't
        // shift.
        if (!visual.shape() || visual.tagValue(TagKey::numVisualChangeModes).isEmpty())
            continue;
        const bool isInRow = count > 1 && valueChanges(visual, NumChange::Fill);
        // With four visuals and a value of 60 there are 240 to deal out: the shares are 100, 100,
        // 40 and 0. Alone, or without a change of fill, a visual shows the value itself.
        const float share = isInRow ? std::clamp(value * float(count) - full * float(i), 0.F, full) : value;
        if (const HRESULT code = applyNumVisual(anchor, visual, share, colorLists); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT applyToVisuals(const Unit* anchor, const UnitList& visuals, float value, const ColorLists& colorLists)
{
    // Clamping wouldn't catch NaN, so it is refused before any shape is touched.
    if (!std::isfinite(value))
        return E_FAIL;
    QMap<QString, UnitList> groups;
    // Type and parent index make the key. Within a group the order of the given list is kept, and
    // it decides which visual fills first.
    for (Unit* visual : visuals)
        groups[visual->unitTypeWithoutLetter() + QLatin1Char('_') + visual->parentIndex()].push_back(visual);
    for (const UnitList& group : qAsConst(groups))
        if (const HRESULT code = applyNumVisualGroup(anchor, group, value, colorLists); failed(code))
            return code;
    return S_OK;
}

HRESULT applyBoundNumVisuals(const Unit& diagram, const QString& numberId, float value, const ColorLists& colorLists)
{
    UnitList visuals = numVisualsBelow(diagram);
    // Done before grouping, so a row is made up just of the visuals bound to this number.
    std::erase_if(visuals, [&](const Unit* visual) { return visual->tagValue(TagKey::numVisualBindId) != numberId; });
    return applyToVisuals(&diagram, visuals, value, colorLists);
}

} // namespace

QString formatNumValue(float value)
{
    // Rounds to two decimals and then drops idle zeros: 12.00 becomes 12, 12.50 becomes 12.5,
    // 12.25 stays, and 99.999 becomes 100.
    QString text = QString::number(value, 'f', 2);
    if (text.endsWith(QLatin1String(".00")))
        text.chop(3);
    else if (text.endsWith(QLatin1Char('0')))
        text.chop(1);
    return text;
}

HRESULT applyNumVisuals(const Unit* anchor, const Unit& unit, float value, const ColorLists& colorLists)
{
    return applyToVisuals(anchor, numVisualsBelow(unit), value, colorLists);
}

HRESULT KBeautifyOperations::setNumValue(_Slide& slide, const QString& diagramKey, const QString& numberId, float value,
                                         const ColorLists& colorLists)
{
    // NaN passes both comparisons and is turned down later by applyToVisuals.
    if (value < 0 || value > full)
        return E_FAIL;
    return editDiagram(slide, diagramKey, [&](const KBeautifySlide&, Unit& diagram) {
        return applyBoundNumVisuals(diagram, numberId, value, colorLists);
    });
}

HRESULT KBeautifyOperations::applyNumValues(_Slide& slide, const QString& diagramKey, const QVariantList& items,
                                            const ColorLists& colorLists)
{
    // The values of all items go into one list first, so a single edit of the diagram covers them.
    QVariantList entries;
    for (const QVariant& item : items)
        entries += item.toMap().value(QStringLiteral("numValues")).toList();
    return editDiagram(slide, diagramKey, [&](const KBeautifySlide&, Unit& diagram) {
        for (const QVariant& entry : qAsConst(entries)) {
            const QString numberId = entry.toMap().value(QStringLiteral("numid")).toString();
            bool isNumber = false;
            const float value = entry.toMap().value(QStringLiteral("value")).toString().toFloat(&isNumber);
            // Entries without a finite number are passed over instead of ending the run. Unlike in
            // setNumValue, numbers outside 0 to 100 are let through and clamped for drawing.
            if (!isNumber || !std::isfinite(value))
                continue;
            if (const HRESULT code = applyBoundNumVisuals(diagram, numberId, value, colorLists); failed(code))
                return code;
        }
        return S_OK;
    });
}

HRESULT KBeautifyOperations::setIconFillStyle(_Slide& slide, const QString& diagramKey, IconFillStyle style,
                                              const ColorLists& colorLists)
{
    if (style != IconFillStyle::Filled && style != IconFillStyle::Outlined)
        return E_FAIL;
    return editDiagram(slide, diagramKey, [&](const KBeautifySlide&, Unit& diagram) {
        // Goes through every shape of the diagram, as those that aren't suitable icons answer
        // S_FALSE and are left alone.
        for (Shape* shape : diagram.shapes())
            if (const HRESULT code = applyIconFillStyle(*shape, style, colorLists); failed(code))
                return code;
        return S_OK;
    });
}
