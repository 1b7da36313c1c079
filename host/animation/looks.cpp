/*
 * Works out how the targets of an EffectScript look at a given moment. begin() adds a click
 * group's actions to lists kept by target, finish() takes them to their end, and at() builds the
 * looks anew from the original ones, applying in order the actions that have begun. Before that,
 * reach() stores in newly begun actions the look they found, from which formulas, sizes and turns
 * can start. An action's time passes through the timing of its effect first and then through its
 * own.
 */
#include "host/animation/looks.h"

#include "host/animation/formula.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textframe.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace animation
{

namespace
{

constexpr double infinite = std::numeric_limits<double>::infinity();

double between(double from, double to, double part)
{
    return from + (to - from) * part;
}

QColor between(const QColor& from, const QColor& to, double part)
{
    return QColor::fromRgbF(between(from.redF(), to.redF(), part), between(from.greenF(), to.greenF(), part),
                            between(from.blueF(), to.blueF(), part), between(from.alphaF(), to.alphaF(), part));
}

// Properties other than line and text colour end up at the fill. The result is a reference, so
// that apply() can write through it.
std::optional<QColor>& colourOf(Look& look, Property property)
{
    return property == Property::LineColor ? look.line : property == Property::TextColor ? look.text : look.fill;
}

QColor ownColour(const Target& target, Property property)
{
    const Shape& shape = *target.shape;
    const drawing::SchemeColorInterpreter interpreter = shape.page().themeAgent().interpreter();
    if (property == Property::TextColor) { // painted as transparent as it is
        const QColor colour = shape.textFrame().textRange().font().color().toQColor(&interpreter);
        // Built from the plain RGB value, so the colour is opaque.
        return QColor(colour.rgb());
    }
    const drawing::Outline line = shape.line();
    const drawing::Fill fill = property == Property::LineColor ? line.fill().value_or(drawing::Fill()) : shape.fill();
    // White stands in where there is no fill, so that a change of colour has something to start
    // from.
    return fill ? fill.color().toQColor(&interpreter) : QColor(Qt::white);
}

QColor shifted(const QColor& colour, const std::array<double, 3>& by)
{
    // Grey has a hue of −1 in Qt and is taken as 0. The added 1 keeps the sum from going negative
    // for shifts down to −360: a hue of 0.1 moved by −72 degrees gives 0.1 − 0.2 + 1 = 0.9.
    const double hue = std::fmod(std::max(colour.hslHueF(), 0.0) + by[0] / 360 + 1, 1);
    return QColor::fromHslF(hue, std::clamp(colour.hslSaturationF() + by[1], 0.0, 1.0),
                            std::clamp(colour.lightnessF() + by[2], 0.0, 1.0));
}

// Names without "#" stand for what earlier effects have left.
QHash<QString, double> valuesFor(const Target& target, const Look& before)
{
    return {{"#ppt_x", target.centre.x()},
            {"#ppt_y", target.centre.y()},
            {"#ppt_w", target.size.width()},
            {"#ppt_h", target.size.height()},
            {"#ppt_r", 0},
            {"ppt_x", before.centre.x()},
            {"ppt_y", before.centre.y()},
            {"ppt_w", before.size.width()},
            {"ppt_h", before.size.height()},
            {"ppt_r", before.rotation}};
}

// Keeps sizes from going below 0 and the opacity between 0 and 1, since formulas can give any
// number. Properties not listed change nothing.
void setValue(Look& look, Property property, double value)
{
    switch (property) {
    case Property::X:
        look.centre.setX(value);
        break;
    case Property::Y:
        look.centre.setY(value);
        break;
    case Property::Width:
        look.size.setWidth(std::max(value, 0.0));
        break;
    case Property::Height:
        look.size.setHeight(std::max(value, 0.0));
        break;
    case Property::Rotation:
        look.rotation = value;
        break;
    case Property::Opacity:
        look.opacity = std::clamp(value, 0.0, 1.0);
        break;
    default:
        break;
    }
}

double valueOf(const Look& look, Property property)
{
    switch (property) {
    case Property::X:
        return look.centre.x();
    case Property::Y:
        return look.centre.y();
    case Property::Width:
        return look.size.width();
    case Property::Height:
        return look.size.height();
    case Property::Rotation:
        return look.rotation;
    // Properties that setValue ignores get the opacity too, which then has no effect.
    default:
        return look.opacity;
    }
}

// A text that is no formula leaves the value as it was.
double valueAt(const Action& action, double part, const Target& target, const Look& before, double otherwise)
{
    QHash<QString, double> values = valuesFor(target, before);
    const auto read = [&](const Action::Key& key) { return evaluate(key.value, values).value_or(otherwise); };
    // The first key later than part; the search counts on keys in rising order of time. There must
    // be at least one key, which the reading of the script sees to.
    const auto next =
        std::find_if(action.keys.begin(), action.keys.end(), [&](const Action::Key& key) { return key.time > part; });
    if (next == action.keys.begin())
        return read(*next);
    const Action::Key& last = *(next - 1);
    double value = read(last);
    // Keys of 0.2 at time 0 and 0.6 at time 1 give 0.3 at part 0.25. The next key is later than
    // part and the last one is not, so the divisor is above 0. Behind the last key its value
    // stays.
    if (next != action.keys.end() && !action.jumps)
        value = between(value, read(*next), (part - last.time) / (next->time - last.time));
    if (last.formula.isEmpty())
        return value;
    // The formula of the key that opens the stretch works on the value just found, under the name
    // "$".
    values.insert(QStringLiteral("$"), value);
    return evaluate(last.formula, values).value_or(otherwise);
}

} // namespace

bool Look::isInPlace(const Target& target) const
{
    constexpr double nothing = 1e-6;
    const auto same = [](double a, double b) { return std::abs(a - b) < nothing; };
    // The remainder makes full turns count as none, so 360 or −720 degrees are in place.
    return same(centre.x(), target.centre.x()) && same(centre.y(), target.centre.y()) &&
           same(size.width(), target.size.width()) && same(size.height(), target.size.height()) &&
           same(std::remainder(rotation, 360), 0);
}

// Keeps pointers to the script and, from begin() on, to its actions, so the script must stay alive
// and unchanged. There is one list for each target.
Looks::Looks(const EffectScript& script)
    : m_script(&script)
    , m_played(script.targets.size())
{
}

Look Looks::original(int target) const
{
    const Target& own = m_script->targets[size_t(target)];
    Look look;
    look.isVisible = !own.isHidden;
    look.centre = own.centre;
    look.size = own.size;
    return look;
}

// The group must belong to the script given to the constructor, because its actions' targets are
// indices into these lists. Actions are added at the end, so they work on top of those from
// earlier clicks.
void Looks::begin(const ClickGroup& group, double now)
{
    reach(now);
    for (const Action& action : group.actions)
        m_played[size_t(action.target)].push_back({&action, now, false, false, {}});
    m_end = std::max(m_end, now + group.length);
    // A group that does not repeat leaves an earlier endless one running; finish() ends it.
    m_endOfRepeats = group.goesOn ? infinite : m_endOfRepeats;
}

void Looks::finish(double now)
{
    // Lets even waiting actions begin, since lookOf passes over those that have not. This comes
    // before isFinished is set, so that they find earlier actions as they stand at their own
    // beginning, not at their end.
    reach(infinite);
    for (std::vector<Played>& actions : m_played)
        for (Played& played : actions)
            played.isFinished = true;
    m_end = std::min(m_end, now);
    m_endOfRepeats = 0;
}

bool Looks::isMoving(double now) const
{
    // An endless repeat keeps this true until finish() sets its end to 0.
    return now < std::max(m_end, m_endOfRepeats);
}

// Actions remember what they found when they began.
void Looks::reach(double now)
{
    for (size_t target = 0; target < m_played.size(); ++target) {
        for (Played& played : m_played[target]) {
            const double begin = played.start + played.action->effect.delay + played.action->own.delay;
            if (played.hasBegun || begin > now)
                continue;
            // Taken at the action's own beginning and not at now, so the result does not depend on
            // how often looks are asked for. Only actions ahead in the list count, and the loop
            // has dealt with those already.
            played.before = lookOf(int(target), begin, &played);
            played.hasBegun = true;
        }
    }
}

// Starts from the original, so nothing adds up from one call to the next. With until, it stops
// before that action.
Look Looks::lookOf(int target, double now, const Played* until) const
{
    Look look = original(target);
    for (const Played& played : m_played[size_t(target)]) {
        if (&played == until)
            break;
        if (played.hasBegun)
            apply(look, played, now, played.isFinished);
    }
    return look;
}

std::vector<Look> Looks::at(double now)
{
    reach(now);
    std::vector<Look> looks;
    for (size_t target = 0; target < m_played.size(); ++target)
        looks.push_back(lookOf(int(target), now, nullptr));
    return looks;
}

void Looks::apply(Look& look, const Played& played, double now, bool asFinished) const
{
    const Action& action = *played.action;
    // Infinite time takes both timings to their end, whatever the clock says.
    const double elapsed = asFinished ? infinite : now - played.start - action.effect.delay;
    if (elapsed < 0)
        return;
    // With a start of 1000, an effect delay of 200, an own delay of 100 and an own length of 400,
    // now = 1500 is 300 into the effect and 200 into the action, so part is 0.5, provided nothing
    // is eased. When the effect repeats, its time starts over, and so do its actions.
    const Timing::Moment inEffect = action.effect.at(elapsed);
    if (inEffect.hasEnded && !action.effect.holds)
        return;
    const double inOwn = inEffect.time - action.own.delay;
    if (inOwn < 0)
        return;
    const Timing::Moment moment = action.own.at(inOwn);
    // An action without length is at its end at once.
    const double part = action.own.length > 0 ? moment.time / action.own.length : 1;
    if (action.kind == Action::Filter) {
        // A filter counts only while it runs; afterwards visibility alone decides. An effect that
        // runs back ends at its beginning, so there its end does not drop the filter. Going out,
        // the part falls from 1 to 0.
        const bool isOver = moment.hasEnded || (inEffect.hasEnded && !action.effect.reverses);
        if (!isOver)
            look.filters.push_back({action.filter, action.on ? part : 1 - part, action.on});
        return;
    }
    // Leaves the look as earlier actions made it.
    if (moment.hasEnded && !action.own.holds)
        return;

    const Target& target = m_script->targets[size_t(action.target)];
    const Look& before = played.before;
    switch (action.kind) {
    case Action::Visibility:
        look.isVisible = action.on;
        break;
    case Action::Values:
        // If the formula cannot be read, the value already in the look is set again.
        setValue(look, action.property, valueAt(action, part, target, before, valueOf(look, action.property)));
        break;
    case Action::Colour: {
        std::optional<QColor>& colour = colourOf(look, action.property);
        // Starts from what earlier actions have made of the colour in this very look, not from the
        // stored one.
        const QColor from = colour ? *colour : ownColour(target, action.property);
        const drawing::SchemeColorInterpreter interpreter = target.shape->page().themeAgent().interpreter();
        QColor to = !action.on           ? from
                    : action.colourShift ? shifted(from, *action.colourShift)
                                         : action.colour.toQColor(&interpreter);
        // Fills and lines stay as transparent as they are.
        to.setAlphaF(action.on ? ownColour(target, action.property).alphaF() : 0);
        // A length of a millisecond or less is a switch and goes straight to the final colour.
        colour = between(from, to, action.own.length > 1 ? part : 1);
        break;
    }
    case Action::Motion:
        // Paths count from the shape's original place, not from where an earlier motion has left
        // it.
        look.centre = target.centre + action.path.pointAtPercent(part);
        break;
    case Action::Scale: {
        const QPointF now(before.size.width(), before.size.height());
        const QPointF own(target.size.width(), target.size.height());
        const auto times = [](const QPointF& a, const QPointF& b) { return QPointF(a.x() * b.x(), a.y() * b.y()); };
        const QPointF from = action.from ? times(own, *action.from) : now;
        // from and to are multiples of the original size, by is one of the starting size: with a
        // width of 0.3 found and by 1.5, it ends at 0.45.
        const QPointF to = action.to ? times(own, *action.to) : times(from, *action.by);
        look.size = QSizeF(between(from.x(), to.x(), part), between(from.y(), to.y(), part));
        break;
    }
    case Action::Turn: {
        const double from = action.from ? action.from->x() : before.rotation;
        // by is added to the start: from 30 degrees, by 90 ends at 120, and part 0.5 gives 75.
        look.rotation = between(from, action.to ? action.to->x() : from + action.by->x(), part);
        break;
    }
    case Action::Count:
        // After counting up the shape's own text is back; after counting down the count stays at
        // what it reached.
        if (moment.hasEnded && action.on)
            look.counted.reset();
        else
            look.counted = action.on ? part : 1 - part;
        break;
    // Dealt with before the switch.
    case Action::Filter:
        break;
    }
}

} // namespace animation
