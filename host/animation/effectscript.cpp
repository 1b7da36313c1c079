/*
 * Turns a slide's timing tree into an EffectScript: flat lists of actions, with times in
 * milliseconds and places in parts of the slide. EffectScript::of runs a Reader once over the main
 * sequence and then over those started by clicking a shape. The Reader goes from click group to
 * step to effect to behaviour, and a behaviour that shows something becomes an action for each
 * target it aims at. The group being read, the playing speed and what waits for the next click are
 * members, so the order of reading matters. Timing::total and Timing::at also serve later, while
 * the script is played.
 */
#include "host/animation/effectscript.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/elements.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QRegularExpression>

#include <algorithm>
#include <cmath>
#include <limits>

namespace animation
{

namespace
{

constexpr double twipsPerPoint = 20;
constexpr double infinite = std::numeric_limits<double>::infinity();
// The longest duration taken over, in milliseconds: 24 × 60 × 60 × 1000.
constexpr double day = 86400000;

// A string_view, so that == compares the letters and not the addresses.
std::string_view nameOf(pugi::xml_node node)
{
    return node.name();
}

// SMIL's easing: faster and faster, even, slower and slower.
double eased(double part, double accel, double decel)
{
    // Shares that add up to more than the whole would overlap, so they are ignored like missing
    // ones; the 0.0001 leaves room for rounding.
    if (accel + decel <= 0 || accel + decel > 1.0001)
        return part;
    // The speed of the even stretch, chosen so that part 1 still gives 1. With accel and decel of
    // 0.5 it is 2: part 0.25 gives 2 × 0.0625 / 1 = 0.125, part 0.5 gives 0.5 and part 0.75 gives
    // 0.875.
    const double speed = 1 / (1 - accel / 2 - decel / 2);
    // With an accel of 0 no part from 0 up gets in here, so nothing is divided by 0.
    if (part < accel)
        return speed * part * part / (2 * accel);
    if (part <= 1 - decel)
        return speed * (part - accel / 2);
    const double late = part - (1 - decel);
    return speed * (part - accel / 2 - late * late / (2 * decel));
}

Timing timingOfNode(pugi::xml_node times)
{
    Timing timing;
    timing.delay = delayOf(times);
    // A missing duration, or a word such as "indefinite", becomes 0. For effects, readEffect then
    // takes the length from the behaviours.
    timing.length = std::clamp(times.attribute("dur").as_double(), 0.0, day);
    // Counts are in thousandths: "2500" is two and a half passes. The lower bound keeps the count
    // above 0.
    const pugi::xml_attribute repeat = times.attribute("repeatCount");
    if (repeat)
        timing.repeat =
            std::string_view(repeat.value()) == "indefinite" ? infinite : std::max(repeat.as_double() / 1000, 0.001);
    timing.reverses = times.attribute("autoRev").as_bool();
    timing.accel = drawing::fraction(times.attribute("accel"), 0);
    timing.decel = drawing::fraction(times.attribute("decel"), 0);
    // Even a missing attribute holds. That is meant for effects; readBehaviour puts a stricter
    // rule in its place for behaviours.
    timing.holds = std::string_view(times.attribute("fill").value()) != "remove";
    return timing;
}

// Collects numbers until the current command has enough of them, draws, and starts collecting
// again, so one letter can serve several points: "M 0 0 L 0.25 0 0.25 0.5" moves to the origin and
// draws two lines. Letters outside the pattern are skipped.
QPainterPath pathFrom(const QString& text)
{
    static const QRegularExpression tokens(QStringLiteral(R"([-+]?(?:\d+\.?\d*|\.\d+)(?:[eE][-+]?\d+)?|[MmLlCcZz])"));
    // Bounds the work for very long texts. A curve adds three elements at once, so the count can
    // end slightly above this.
    constexpr int mostPoints = 10000;
    QPainterPath path;
    QChar command;
    QVector<double> numbers;
    const auto follow = [&] {
        const bool isRelative = command.isLower();
        const int needed = command.toLower() == QLatin1Char('c') ? 6 : 2;
        if (numbers.size() < needed)
            return;
        // Small letters count from where the path stands, capitals from the origin. The three
        // points of a curve share one starting place.
        const QPointF from = isRelative ? path.currentPosition() : QPointF();
        const auto point = [&](int at) { return from + QPointF(numbers[at], numbers[at + 1]); };
        if (needed == 6)
            path.cubicTo(point(0), point(2), point(4));
        else if (command.toLower() == QLatin1Char('m'))
            path.moveTo(point(0));
        else
            path.lineTo(point(0));
        numbers.clear();
    };
    auto found = tokens.globalMatch(text);
    while (found.hasNext() && path.elementCount() < mostPoints) {
        const QString token = found.next().captured();
        if (token.size() == 1 && token[0].isLetter()) {
            command = token[0];
            // Numbers that did not fill the command before are dropped.
            numbers.clear();
            if (command.toLower() == QLatin1Char('z'))
                path.closeSubpath();
            continue;
        }
        numbers.append(token.toDouble());
        follow();
    }
    return path;
}

// Nothing when the element is missing, which is not the same as a size of 1: describe() and Looks
// tell by it whether a value was given.
std::optional<QPointF> sizeIn(pugi::xml_node behaviour, const char* name)
{
    const pugi::xml_node size = behaviour.child(name);
    if (!size)
        return {};
    return QPointF(drawing::fraction(size.attribute("x"), 1), drawing::fraction(size.attribute("y"), 1));
}

std::optional<QPointF> angleIn(pugi::xml_node behaviour, const char* name)
{
    // 5400000 is 90 degrees.
    constexpr double partsOfDegree = 60000;
    const pugi::xml_attribute angle = behaviour.attribute(name);
    return angle ? std::optional(QPointF(angle.as_double() / partsOfDegree, 0)) : std::nullopt;
}

// Good for one reading only, as read() moves the script out.
class Reader
{
public:
    Reader(_Slide& slide, double longest)
        : m_slide(slide)
        , m_page(slide.size() * twipsPerPoint)
        , m_longest(longest)
    {
    }

    EffectScript read()
    {
        // Places are divided by the page's size later on, so a page without area gives an empty
        // script.
        if (m_page.isEmpty())
            return {};
        const pugi::xml_node main = mainSequenceOf(m_slide);
        // Empty pugixml nodes answer with empty nodes, so a missing main sequence needs no check:
        // it gives false here and no groups below.
        const pugi::xml_node first = childrenOf(main).first_child();
        m_script.startsWithSlide =
            bool(first.child("p:cTn").child("p:stCondLst").find_child_by_attribute("p:cond", "evt", "onBegin"));
        // The main sequence comes first: where it shows or hides a target, that decides how the
        // target starts, and m_seen keeps later sequences from changing it.
        m_script.main = readGroups(main);
        for (pugi::xml_node sequence : clickSequencesOf(m_slide)) {
            EffectScript::ClickSequence clicked{triggerShapeOf(sequence), readGroups(sequence)};
            // Groups without actions stay in their sequence, as they still take up a click. A
            // sequence with nothing else in it is dropped.
            const bool plays = std::any_of(clicked.groups.begin(), clicked.groups.end(),
                                           [](const ClickGroup& group) { return !group.actions.empty(); });
            if (plays)
                m_script.clicked.push_back(std::move(clicked));
        }
        return std::move(m_script);
    }

private:
    static pugi::xml_node childrenOf(pugi::xml_node node) { return node.child("p:cTn").child("p:childTnLst"); }

    std::vector<ClickGroup> readGroups(pugi::xml_node sequence)
    {
        std::vector<ClickGroup> groups;
        // What waited behind the last group of one sequence must not begin in another.
        m_atNextClick.clear();
        for (pugi::xml_node group : childrenOf(sequence).children()) {
            m_group = ClickGroup();
            // The list is emptied before the loop, so that effects of this group can put in what
            // waits for the following one. What has waited begins right at the click.
            for (const auto& [node, effect] : std::exchange(m_atNextClick, {}))
                readBehaviour(node, Timing{0, timingOfNode(behaviourTimes(node)).length}, effect);
            double start = 0; // of the step
            for (pugi::xml_node step : childrenOf(group).children()) {
                // What is played faster makes room for what follows.
                const double begin = m_longest > 0 ? start : delayOf(step.child("p:cTn"));
                // readTree adds the step's own delay, so it is taken off beforehand. With a limit,
                // a start of 500 and a stored delay of 2000 give −1500 here and 500 there.
                readTree(step, begin - delayOf(step.child("p:cTn")));
                start = m_group.length;
            }
            // Looks applies actions in this order, later ones over earlier ones. The sort is
            // stable, so that those beginning together keep the order of the document.
            std::stable_sort(m_group.actions.begin(), m_group.actions.end(), [](const Action& a, const Action& b) {
                return a.effect.delay + a.own.delay < b.effect.delay + b.own.delay;
            });
            groups.push_back(std::move(m_group));
        }
        return groups;
    }

    // What holds effects only moves their beginning.
    void readTree(pugi::xml_node node, double begin)
    {
        begin += delayOf(node.child("p:cTn"));
        if (isEffect(node)) {
            readEffect(node, begin);
            return;
        }
        for (pugi::xml_node child : childrenOf(node).children())
            readTree(child, begin);
    }

    // The length has to be final before the behaviours are read, because their actions take copies
    // of the timing.
    void readEffect(pugi::xml_node effect, double begin)
    {
        const pugi::xml_node times = effect.child("p:cTn");
        Timing timing = timingOfNode(times);
        // readTree has already added the effect's own delay to begin.
        timing.delay = begin;
        for (pugi::xml_node behaviour : childrenOf(effect).children())
            timing.length = std::max<double>(timing.length, lengthOf(behaviour));
        const double full = std::isinf(timing.repeat) ? timing.length : timing.total();
        // With a limit of 500, a length of 1000 played twice takes 2000: the speed is 4, the
        // length becomes 250, and both passes together take 500. Endless effects are measured by a
        // single pass.
        m_speed = m_longest > 0 && full > m_longest ? full / m_longest : 1;
        timing.length /= m_speed;
        for (pugi::xml_node behaviour : childrenOf(effect).children())
            readBehaviour(behaviour, timing, effect);
        // Back to 1 before the behaviours that follow the effect, here or at the next click; they
        // keep their own length.
        m_speed = 1;
        m_group.goesOn = m_group.goesOn || std::isinf(timing.repeat);
        // An endless effect counts with one pass, which keeps the group's length finite; goesOn
        // tells the rest. With a limit, the next step begins at this length.
        m_group.length = std::max(m_group.length, begin + (std::isinf(timing.repeat) ? timing.length : timing.total()));

        // What follows the effect: most often it is toned down at the next click.
        for (pugi::xml_node after : times.child("p:subTnLst").children()) {
            const pugi::xml_node afterTimes = behaviourTimes(after);
            if (!afterTimes.attribute("afterEffect").as_bool())
                continue;
            // Put aside together with the effect, which readBehaviour needs again. The others
            // start once the effect has run through its passes.
            if (std::string_view(afterTimes.attribute("masterRel").value()) == "nextClick")
                m_atNextClick.emplace_back(after, effect);
            else
                readBehaviour(after, Timing{begin + timing.total(), timingOfNode(afterTimes).length}, effect);
        }
    }

    static pugi::xml_node behaviourTimes(pugi::xml_node behaviour) { return behaviour.child("p:cBhvr").child("p:cTn"); }

    // describe() settles what is the same for all targets; then each target gets its own copy of
    // the action.
    void readBehaviour(pugi::xml_node node, const Timing& effect, pugi::xml_node effectNode)
    {
        const AnimationBehaviour& behaviour = *m_slide.presentation().models().obtain<AnimationBehaviour>(
            node, [&] { return std::make_unique<AnimationBehaviour>(m_slide.presentation(), node); });
        Action action;
        action.effect = effect;
        action.own = timingOfNode(behaviourTimes(node));
        // Delay and length shrink by the same factor as the effect, so the behaviour keeps its
        // place inside it.
        action.own.delay /= m_speed;
        action.own.length /= m_speed;
        action.property = behaviour.property();
        if (!describe(action, behaviour))
            return;
        const std::string_view fill = behaviourTimes(node).attribute("fill").value();
        // Replaces what timingOfNode found: a behaviour leaves its result only when told to,
        // except for set, which does so regardless.
        action.own.holds = nameOf(node) == "p:set" || fill == "hold" || fill == "freeze" || fill == "transition";
        const pugi::xml_node aim = node.child("p:cBhvr").child("p:tgtEl").child("p:spTgt");
        for (const int target : targetsOf(aim)) {
            action.target = target;
            // The first change that is read tells the state before it: what is shown first starts
            // hidden, what is hidden first starts visible.
            if (action.kind == Action::Visibility && !m_seen.value(target)) {
                m_script.targets[size_t(target)].isHidden = action.on;
                m_seen.insert(target, true);
            }
            m_group.actions.push_back(action);
            // The extra action has the same target and times, so appearing and counting run
            // together. Changes of a millisecond or less get none.
            if (typeOf(effectNode) == EffectType::Count && action.kind == Action::Visibility && action.own.length > 1) {
                Action count = action;
                count.kind = Action::Count;
                count.on = effectNode.child("p:cTn").attribute("presetSubtype").as_int() != 1;
                m_group.actions.push_back(count);
            }
        }
    }

    // False for what changes nothing that can be seen.
    static bool describe(Action& action, const AnimationBehaviour& behaviour)
    {
        const pugi::xml_node node = behaviour.node();
        switch (behaviour.type()) {
        case BehaviourType::Set:
            if (action.property == Property::Visibility) {
                action.kind = Action::Visibility;
                action.on = std::string_view(node.child("p:to").first_child().attribute("val").value()) != "hidden";
                return true;
            }
            if (behaviour.hasColor())
                return describeColour(action, behaviour);
            // Switching a fill or line off is played as a colour that goes transparent. Switching
            // it on gives no action.
            if (action.property == Property::FillShown || action.property == Property::LineShown) {
                action.kind = Action::Colour;
                action.on = false; // a colour brings it back
                action.property = action.property == Property::FillShown ? Property::FillColor : Property::LineColor;
                return !behaviour.isOn();
            }
            // A single key at time 0 gives the same value for the whole length.
            action.keys = {{0, QString::fromUtf8(node.child("p:to").first_child().attribute("val").value()), {}}};
            return action.property != Property::None;
        case BehaviourType::Property:
            if (action.property == Property::Visibility) { // blinks; what it ends with counts
                action.kind = Action::Visibility;
                action.on = behaviour.pointCount() == 0 ||
                            behaviour.point(behaviour.pointCount() - 1).value != QLatin1String("hidden");
                return true;
            }
            if (behaviour.hasColor())
                return describeColour(action, behaviour);
            describeValues(action, node);
            return action.property != Property::None && !action.keys.empty();
        case BehaviourType::Color:
            return describeColour(action, behaviour);
        case BehaviourType::Motion:
            action.kind = Action::Motion;
            action.path = pathFrom(behaviour.path());
            // Looks asks the path for points, so one without any is dropped. To QPainterPath a
            // lone move is empty too.
            return !action.path.isEmpty();
        case BehaviourType::Scale:
            action.kind = Action::Scale;
            action.from = sizeIn(node, "p:from");
            action.to = sizeIn(node, "p:to");
            action.by = sizeIn(node, "p:by");
            // Looks uses `by` unasked when `to` is missing, so one of them must be there. The same
            // goes for turns below.
            return action.to || action.by;
        case BehaviourType::Rotation:
            action.kind = Action::Turn;
            action.from = angleIn(node, "from");
            action.to = angleIn(node, "to");
            action.by = angleIn(node, "by");
            return action.to || action.by;
        case BehaviourType::Filter:
            action.kind = Action::Filter;
            // What is not "out" comes in; "none" drops the action altogether.
            action.on = std::string_view(node.attribute("transition").value()) != "out";
            action.filter = QString::fromUtf8(node.attribute("filter").value());
            return std::string_view(node.attribute("transition").value()) != "none";
        default:
            return false;
        }
    }

    static bool describeColour(Action& action, const AnimationBehaviour& behaviour)
    {
        action.kind = Action::Colour;
        action.colour = behaviour.color();
        // A shift starts from the colour found while playing. Its hue is in 60000ths of a degree:
        // 7200000 is 120.
        const pugi::xml_node shift = behaviour.node().child("p:by").child("p:hsl");
        if (shift)
            action.colourShift = {shift.attribute("h").as_double() / 60000, drawing::fraction(shift.attribute("s"), 0),
                                  drawing::fraction(shift.attribute("l"), 0)};
        return shift || behaviour.hasColor();
    }

    static void describeValues(Action& action, pugi::xml_node node)
    {
        // Keys come from the list of points or, without one, from the attributes as two keys at 0
        // and 1. With only by="0.1" on X these are "ppt_x" and "ppt_x+0.1".
        action.jumps = std::string_view(node.attribute("calcmode").value()) == "discrete";
        for (pugi::xml_node point : node.child("p:tavLst").children("p:tav"))
            action.keys.push_back({drawing::fraction(point.attribute("tm"), 0),
                                   QString::fromUtf8(point.child("p:val").first_child().attribute("val").value()),
                                   QString::fromUtf8(point.attribute("fmla").value())});
        if (!action.keys.empty())
            return;
        const auto text = [&](const char* name) { return QString::fromUtf8(node.attribute(name).value()); };
        // A missing start means the state found, hence the names without "#". Properties not
        // listed start at "1".
        static const QHash<int, QString> now = {{int(Property::X), QStringLiteral("ppt_x")},
                                                {int(Property::Y), QStringLiteral("ppt_y")},
                                                {int(Property::Width), QStringLiteral("ppt_w")},
                                                {int(Property::Height), QStringLiteral("ppt_h")},
                                                {int(Property::Rotation), QStringLiteral("ppt_r")}};
        const QString from =
            text("from").isEmpty() ? now.value(int(action.property), QStringLiteral("1")) : text("from");
        const QString to = text("to").isEmpty() ? from + QLatin1Char('+') + text("by") : text("to");
        // With neither an end nor a step there are no keys, and describe() drops the action.
        if (!text("to").isEmpty() || !text("by").isEmpty())
            action.keys = {{0, from, {}}, {1, to, {}}};
    }

    // Gives indices into m_script.targets; none for a shape that is not found or stands inside a
    // group.
    std::vector<int> targetsOf(pugi::xml_node aim)
    {
        Shape* shape = m_slide.shapes().findById(shapeOf(aim));
        if (!shape || shape->parentGroup())
            return {};
        if (aim.child("p:bg"))
            return {targetFor(*shape, Target::Ground)};
        const pugi::xml_node range = aim.child("p:txEl").child("p:pRg");
        const text::TextBody* body = range ? shape->drawing().textBody() : nullptr;
        if (!body)
            return {targetFor(*shape, Target::Whole)};
        std::vector<int> found;
        // In a text of three paragraphs, a range from 1 to 5 gives 1 and 2.
        const int last = std::min(range.attribute("end").as_int(), body->paragraphCount() - 1);
        for (int paragraph = std::max(range.attribute("st").as_int(), 0); paragraph <= last; ++paragraph)
            found.push_back(targetFor(*shape, paragraph));
        return found;
    }

    // Targets are only ever appended, so an index stays right, while a reference into the vector
    // may not survive the next call.
    int targetFor(Shape& shape, int part)
    {
        std::vector<Target>& all = m_script.targets;
        const auto found = std::find_if(all.begin(), all.end(), [&](const Target& target) {
            return target.shape == &shape && target.part == part;
        });
        if (found != all.end())
            return int(found - all.begin());
        QTransform toPage;
        // The centre goes through the transform to the page. The size is taken before it, so a
        // turn does not widen it.
        const QRectF own = shape.drawing().frame().boundingRectangle(&toPage);
        QPointF centre = toPage.map(own.center());
        QSizeF size = own.size();
        if (part >= 0) {
            // Paragraphs come from targetsOf, which has made sure that there is a text body.
            const text::TextBody& body = *shape.drawing().textBody();
            const text::TextSpan span = body.paragraph(part);
            const QRectF text = body.layout().rectangle(span.start, span.length);
            centre = toPage.map(own.topLeft() + text.center());
            size = text.size();
        }
        // On a page 14400 twips wide, a centre at 3600 becomes 0.25.
        all.push_back({&shape, part, QPointF(centre.x() / m_page.width(), centre.y() / m_page.height()),
                       QSizeF(size.width() / m_page.width(), size.height() / m_page.height())});
        return int(all.size()) - 1;
    }

    _Slide& m_slide;
    QSizeF m_page; // twips
    double m_longest;
    // How many times faster the current effect is played; 1 outside readEffect.
    double m_speed = 1;
    EffectScript m_script;
    ClickGroup m_group;
    QHash<int, bool> m_seen; // targets that have been shown or hidden
    // Behaviours for the next click, each with its effect.
    std::vector<std::pair<pugi::xml_node, pugi::xml_node>> m_atNextClick;
};

} // namespace

double Timing::total() const
{
    // 500 played three times, with the way back, takes 3000.
    return length * repeat * (reverses ? 2 : 1);
}

Timing::Moment Timing::at(double elapsed) const
{
    const double cycle = length * (reverses ? 2 : 1);
    // Leaves before anything is divided by a length of 0. An infinite elapsed time ends even
    // endless repeats, which Looks::finish relies on.
    if (cycle <= 0 || elapsed >= total())
        return {reverses ? 0 : length, true};
    // There and back is one cycle: with a length of 1000, 1300 lies on the way back and becomes
    // 700. Easing comes afterwards, so the way back mirrors the way there.
    double time = std::fmod(elapsed, cycle);
    if (time > length)
        time = 2 * length - time;
    return {length * eased(time / length, accel, decel), false};
}

EffectScript EffectScript::of(_Slide& slide, double longest)
{
    return slide.isFree() ? EffectScript() : Reader(slide, longest).read();
}

} // namespace animation
