/*
 * Reads and edits a slide's animations directly in its timing XML. An AnimationEffect stands for
 * the element whose p:cTn holds the effect's times, an AnimationBehaviour for one child of that
 * p:cTn's p:childTnLst. Getters look into the nodes at each call; setters check their arguments,
 * then hand an edit to change, which passes it to the transaction tool, and write through the
 * journal. Setters of durations and delays, and removeItem, end with TimingTree::timesChanged, so
 * that the tree can follow the new times.
 */
#include "host/animation/animationeffect.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/package/journal.h"

#include <algorithm>
#include <cmath>
#include <string_view>

using namespace animation;

namespace
{

constexpr float longest = 9999; // seconds

bool isNamed(pugi::xml_node node, std::string_view name)
{
    return name == node.name();
}

constexpr struct {
    BehaviourType type;
    const char* element;
} behaviours[] = {
    {BehaviourType::Motion, "p:animMotion"}, {BehaviourType::Color, "p:animClr"}, {BehaviourType::Scale, "p:animScale"},
    {BehaviourType::Rotation, "p:animRot"},  {BehaviourType::Property, "p:anim"}, {BehaviourType::Command, "p:cmd"},
    {BehaviourType::Filter, "p:animEffect"}, {BehaviourType::Set, "p:set"},
};

// The first name of a property is the one to write.
constexpr struct {
    Property property;
    const char* name;
} properties[] = {
    {Property::X, "ppt_x"},
    {Property::Y, "ppt_y"},
    {Property::Width, "ppt_w"},
    {Property::Height, "ppt_h"},
    {Property::Opacity, "style.opacity"},
    {Property::Rotation, "style.rotation"},
    {Property::Rotation, "r"},
    {Property::Rotation, "ppt_r"},
    {Property::Color, "ppt_c"},
    {Property::Visibility, "style.visibility"},
    {Property::TextColor, "style.color"},
    {Property::FillColor, "fillcolor"},
    {Property::FillColor, "fill.color"},
    {Property::FillShown, "fill.on"},
    {Property::LineColor, "stroke.color"},
    {Property::LineShown, "stroke.on"},
};

long long milliseconds(float seconds)
{
    // Rounding is needed, since floats often lie just below the value meant: 0.29f times 1000 is
    // 289.99999, which would be cut to 289 instead of 290.
    return std::llround(double(seconds) * 1000);
}

bool isTime(float seconds)
{
    // NaN fails the comparison and is refused too. The upper limit gives 9,999,000 ms, which still
    // fits the int that the getters read.
    return seconds >= 0 && seconds <= longest;
}

pugi::xml_node timesOfBehaviour(pugi::xml_node behaviour)
{
    // pugixml answers a query on a null node with a null node, so a missing step anywhere in such
    // a chain ends in a null node, not in a crash.
    return behaviour.child("p:cBhvr").child("p:cTn");
}

void writeDelay(package::Journal& journal, pugi::xml_node times, long long delay)
{
    // A delay that holds already leaves the XML alone, so no condition list is made just to repeat
    // it.
    if (delayOf(times) == delay)
        return;
    const pugi::xml_node conditions = journal.ensure(times, "p:stCondLst");
    journal.setAttribute(journal.ensure(conditions, "p:cond"), "delay", delay);
}

pugi::xml_node pointAt(pugi::xml_node behaviour, int index)
{
    // An index past the end gives a null node, but a negative one gives the first point;
    // setPointValue therefore refuses negative ones itself.
    pugi::xml_node point = behaviour.child("p:tavLst").child("p:tav");
    while (point && index-- > 0)
        point = point.next_sibling("p:tav");
    return point;
}

// The element whose child is the colour.
pugi::xml_node colorPlace(pugi::xml_node behaviour)
{
    if (isNamed(behaviour, "p:animClr"))
        return behaviour.child("p:to");
    if (isNamed(behaviour, "p:set"))
        return behaviour.child("p:to").child("p:clrVal");
    // A property that runs through points has its colour in the last one, the colour it arrives
    // at.
    return behaviour.child("p:tavLst").last_child().child("p:val").child("p:clrVal");
}

} // namespace

// --- behaviours ---

HRESULT AnimationBehaviour::change(const std::function<HRESULT()>& edit)
{
    // The edits use node() and the journal, so a freed object fails before they run.
    return isFree() ? E_FAIL : presentation().transactionTool().change(edit);
}

pugi::xml_node AnimationBehaviour::times() const
{
    return isFree() ? pugi::xml_node() : timesOfBehaviour(node());
}

BehaviourType AnimationBehaviour::type() const
{
    for (const auto& one : behaviours)
        if (isNamed(node(), one.element))
            return one.type;
    return BehaviourType::Other;
}

Property AnimationBehaviour::property() const
{
    // Only the first name counts. A missing one reads as an empty text, matches nothing and gives
    // None.
    const std::string_view name = node().child("p:cBhvr").child("p:attrNameLst").child("p:attrName").text().get();
    for (const auto& one : properties)
        if (name == one.name)
            return one.property;
    return Property::None;
}

HRESULT AnimationBehaviour::setProperty(Property property)
{
    // The search stops at the first match, so Rotation is written as "style.rotation" even where
    // "r" was read.
    const auto found = std::find_if(std::begin(properties), std::end(properties),
                                    [&](const auto& one) { return one.property == property; });
    if (found == std::end(properties))
        return E_INVALIDARG;
    return change([&] {
        const pugi::xml_node names = journal().ensure(node().child("p:cBhvr"), "p:attrNameLst");
        // Whatever follows the first name is removed one by one, so that exactly one property
        // remains.
        while (pugi::xml_node second = names.child("p:attrName").next_sibling())
            journal().remove(second);
        journal().setText(journal().ensure(names, "p:attrName"), found->name);
        return S_OK;
    });
}

float AnimationBehaviour::duration() const
{
    // A missing "dur" or one that is no number, such as "indefinite", reads as 0.
    return times().attribute("dur").as_int() / 1000.f;
}

float AnimationBehaviour::delay() const
{
    return delayOf(times()) / 1000.f;
}

// The common frame of setDuration and setDelay: write puts the milliseconds into the right place,
// and only then is the tree told, so that it works with the new time.
HRESULT AnimationBehaviour::setTime(float seconds, const std::function<void(long long)>& write)
{
    if (!isTime(seconds))
        return E_INVALIDARG;
    return change([&] {
        write(milliseconds(seconds));
        if (AnimationEffect* owner = effect())
            TimingTree(owner->page()).timesChanged(owner->node());
        return S_OK;
    });
}

HRESULT AnimationBehaviour::setDuration(float seconds)
{
    return setTime(seconds, [&](long long time) { journal().setAttribute(times(), "dur", time); });
}

HRESULT AnimationBehaviour::setDelay(float seconds)
{
    return setTime(seconds, [&](long long time) { writeDelay(journal(), times(), time); });
}

AnimationEffect* AnimationBehaviour::effect() const
{
    // The three steps up are p:childTnLst, p:cTn and the effect's own element.
    return presentation().models().find<AnimationEffect>(node().parent().parent().parent());
}

int AnimationBehaviour::pointCount() const
{
    const auto points = node().child("p:tavLst").children("p:tav");
    return int(std::distance(points.begin(), points.end()));
}

AnimationPoint AnimationBehaviour::point(int index) const
{
    const pugi::xml_node point = pointAt(node(), index);
    const pugi::xml_node value = point.child("p:val").first_child();
    // The file counts time in 1/1000 percent, so 50000 becomes 0.5. The value may be of another
    // kind than text; one whose element has no "val" gives an empty string, as does an index past
    // the end.
    return {point.attribute("tm").as_int() / 100000.0, QString::fromUtf8(value.attribute("val").value())};
}

HRESULT AnimationBehaviour::appendPoint(double time, const QString& value)
{
    // Written as a negation so that NaN is refused as well.
    if (!(time >= 0 && time <= 1))
        return E_INVALIDARG;
    if (type() != BehaviourType::Property)
        return E_NOTIMPL;
    return change([&] {
        pugi::xml_document built;
        pugi::xml_node point = built.append_child("p:tav");
        point.append_attribute("tm").set_value(std::llround(time * 100000));
        point.append_child("p:val")
            .append_child("p:strVal")
            .append_attribute("val")
            .set_value(value.toUtf8().constData());
        // Nothing sorts the points by time here; they stand in the order in which they were added.
        journal().insertCopy(journal().ensure(node(), "p:tavLst"), point);
        return S_OK;
    });
}

HRESULT AnimationBehaviour::setPointValue(int index, const QString& value)
{
    const pugi::xml_node point = pointAt(node(), index);
    if (index < 0 || !point)
        return E_INVALIDARG;
    return change([&] {
        const pugi::xml_node holder = journal().ensure(point, "p:val");
        // A text value is changed in place. A value of another kind, a number or a colour, has to
        // go first, since p:val holds just one.
        if (pugi::xml_node text = holder.child("p:strVal")) {
            journal().setAttribute(text, "val", value.toStdString());
            return S_OK;
        }
        while (pugi::xml_node old = holder.first_child())
            journal().remove(old);
        journal().setAttribute(journal().insert(holder, "p:strVal"), "val", value.toStdString());
        return S_OK;
    });
}

QString AnimationBehaviour::path() const
{
    return QString::fromUtf8(node().attribute("path").value());
}

HRESULT AnimationBehaviour::setPath(const QString& path)
{
    if (type() != BehaviourType::Motion)
        return E_NOTIMPL;
    return change([&] {
        journal().setAttribute(node(), "path", path.toStdString());
        journal().removeAttribute(node(), "ptsTypes"); // told the kinds of the old path's points
        return S_OK;
    });
}

bool AnimationBehaviour::hasColor() const
{
    return bool(drawing::Color::elementIn(colorPlace(node())));
}

drawing::Color AnimationBehaviour::color() const
{
    return drawing::Color::readFrom(colorPlace(node()));
}

HRESULT AnimationBehaviour::setColor(const drawing::Color& color)
{
    const BehaviourType type = this->type();
    if (type != BehaviourType::Color && type != BehaviourType::Set && type != BehaviourType::Property)
        return E_NOTIMPL;
    const pugi::xml_node last = node().child("p:tavLst").last_child();
    // The colour of such a behaviour lives in its last point; without points there is no place for
    // it, and the call fails before a change begins.
    if (type == BehaviourType::Property && !last)
        return E_FAIL;
    return change([&] {
        const pugi::xml_node holder =
            type == BehaviourType::Property ? journal().ensure(last, "p:val") : journal().ensure(node(), "p:to");
        while (pugi::xml_node old = holder.first_child())
            journal().remove(old);
        // In p:animClr the colour stands directly in p:to, elsewhere within a p:clrVal. It is
        // built in a document of its own and copied, so that the page's tree changes through the
        // journal alone.
        pugi::xml_document built;
        pugi::xml_node parent = type == BehaviourType::Color ? pugi::xml_node(built) : built.append_child("p:clrVal");
        color.appendTo(parent);
        journal().insertCopy(holder, built.first_child());
        // p:by tells a relative change, which would contradict the fixed colour just written.
        journal().removeChildren(node(), {"p:by"});
        return S_OK;
    });
}

bool AnimationBehaviour::isOn() const
{
    // Anything but "false" counts as on, even a missing value; setSwitch asks for the value
    // separately.
    return std::string_view(node().child("p:to").child("p:strVal").attribute("val").value()) != "false";
}

HRESULT AnimationBehaviour::setSwitch(bool on)
{
    // Other p:set behaviours hold texts such as "hidden", which "true" or "false" would spoil.
    const bool isSwitch = property() == Property::FillShown || property() == Property::LineShown;
    const pugi::xml_node value = node().child("p:to").child("p:strVal");
    if (type() != BehaviourType::Set || !isSwitch || !value)
        return E_NOTIMPL;
    if (on == isOn())
        return S_OK;
    return change([&] {
        journal().setAttribute(value, "val", on ? "true" : "false");
        return S_OK;
    });
}

// --- effects ---

AnimationEffect::AnimationEffect(SlideBase& page, pugi::xml_node node)
    : AbstractModel(page.presentation(), node)
    , m_page(page)
{
}

AnimationEffect* AnimationEffect::of(SlideBase& page, pugi::xml_node node)
{
    return page.presentation().models().obtain<AnimationEffect>(
        node, [&] { return std::make_unique<AnimationEffect>(page, node); });
}

HRESULT AnimationEffect::change(const std::function<HRESULT()>& edit)
{
    return isFree() ? E_FAIL : presentation().transactionTool().change(edit);
}

pugi::xml_node AnimationEffect::times() const
{
    return isFree() ? pugi::xml_node() : node().child("p:cTn");
}

pugi::xml_node AnimationEffect::list() const
{
    return times().child("p:childTnLst");
}

EffectType AnimationEffect::type() const
{
    return typeOf(node());
}

EffectClass AnimationEffect::effectClass() const
{
    return classOf(node());
}

bool AnimationEffect::isMediaCall() const
{
    return animation::isMediaCall(node());
}

int AnimationEffect::targetId() const
{
    // An effect names its shape only in its behaviours. Once removeItem has taken the last one,
    // the id it noted in m_formerTarget answers, and insertProperty aims the new behaviour with
    // it.
    const int named = targetShapeOf(node());
    return named ? named : m_formerTarget;
}

Shape* AnimationEffect::target() const
{
    return isFree() ? nullptr : m_page.shapes().findById(targetId());
}

HRESULT AnimationEffect::setTarget(Shape& target)
{
    // The effect stores just an id, which target() looks up among the shapes of m_page, so a shape
    // of another page could not be found again.
    if (target.isFree() || &target.page() != &m_page)
        return E_INVALIDARG;
    return change([&] {
        TimingTree(m_page).retarget(node(), target.id());
        return S_OK;
    });
}

int AnimationEffect::paragraph() const
{
    return isFree() ? -1 : paragraphOf(node());
}

Trigger AnimationEffect::triggerType() const
{
    return triggerOf(node());
}

HRESULT AnimationEffect::setTriggerType(Trigger trigger)
{
    if (trigger != Trigger::OnClick && trigger != Trigger::WithPrevious && trigger != Trigger::AfterPrevious)
        return E_INVALIDARG;
    return change([&] {
        TimingTree(m_page).setTrigger(node(), trigger);
        return S_OK;
    });
}

namespace
{

// Until the last behaviour has ended. What only switches something takes 1 ms, which is no time.
int endOfBehaviours(pugi::xml_node list)
{
    int end = 0;
    for (pugi::xml_node behaviour : list.children())
        end = std::max(end, lengthOf(behaviour));
    return end;
}

bool hides(pugi::xml_node behaviour)
{
    return std::string_view(behaviour.child("p:to").child("p:strVal").attribute("val").value()) == "hidden";
}

} // namespace

float AnimationEffect::duration() const
{
    const int end = endOfBehaviours(list());
    // The counterpart of setDuration, which stores 0 seconds as 1 ms.
    return end <= 1 ? 0 : end / 1000.f;
}

float AnimationEffect::delay() const
{
    return delayOf(times()) / 1000.f;
}

// Stretches or shrinks the whole effect in proportion. From 1000 to 2000 ms, a behaviour that
// lasts 500 after a delay of 500 gets 1000 and 1000, while a switch of 1 ms that hides the shape
// at 999 moves to 1999 and keeps its length.
HRESULT AnimationEffect::setDuration(float seconds)
{
    if (!isTime(seconds))
        return E_INVALIDARG;
    return change([&] {
        const long long before = endOfBehaviours(list());
        const long long after = std::max(milliseconds(seconds), 1LL);
        if (before == after)
            return S_OK;
        const bool onlySwitches = std::all_of(list().begin(), list().end(),
                                              [](pugi::xml_node behaviour) { return isNamed(behaviour, "p:set"); });
        const auto scaled = [&](long long time) {
            // An effect of at most 1 ms has no proportions to keep, so its behaviours get the full
            // new length.
            return before <= 1 ? after : std::llround(double(time) * after / before);
        };
        for (pugi::xml_node behaviour : list().children()) {
            const pugi::xml_node one = timesOfBehaviour(behaviour);
            const long long duration = one.attribute("dur").as_int();
            const long long delay = delayOf(one);
            // Real durations are scaled. If the effect had no length, those that aren't p:set take
            // the new one and switches stay switches; only where there is nothing but switches do
            // they carry the length themselves.
            if (duration > 1 || (before <= 1 && (onlySwitches || !isNamed(behaviour, "p:set")))) {
                // Strong shrinking must not round a duration down to 0: 2 ms in an effect cut from
                // 1000 to 100 would come to 0.2 and is kept at 1.
                journal().setAttribute(one, "dur", std::max(scaled(duration), 1LL));
                writeDelay(journal(), one, before <= 1 ? 0 : scaled(delay));
            } else if (hides(behaviour) || (delay > 0 && delay + duration == before)) {
                // One millisecond short of the end, since the switch itself takes the last: 1999 +
                // 1 = 2000. This covers switches that hide and those that ended exactly with the
                // old effect, as 999 + 1 = 1000.
                writeDelay(journal(), one, after - 1); // it ends the effect
            } else {
                // Other switches keep their relative moment: 500 of 1000 becomes 1000 of 2000, and
                // one at the start stays there.
                writeDelay(journal(), one, before <= 1 ? 0 : scaled(delay));
            }
        }
        TimingTree(m_page).timesChanged(node());
        return S_OK;
    });
}

HRESULT AnimationEffect::setDelay(float seconds)
{
    if (!isTime(seconds))
        return E_INVALIDARG;
    return change([&] {
        writeDelay(journal(), times(), milliseconds(seconds));
        TimingTree(m_page).timesChanged(node());
        return S_OK;
    });
}

bool AnimationEffect::firstSwitch() const
{
    return times().attribute("accel").as_int() > 0;
}

bool AnimationEffect::secondSwitch() const
{
    return times().attribute("decel").as_int() > 0;
}

namespace
{

void writeSwitch(package::Journal& journal, pugi::xml_node times, const char* name, bool on)
{
    constexpr long long half = 50000; // of the time, in 1/1000 percent
    // Only on and off are compared, so a share other than half that the file brought along
    // survives being switched on again.
    if (on == (times.attribute(name).as_int() > 0))
        return;
    // With both switches on, the two halves fill the time exactly; speeding up and slowing down
    // may not take more than the whole together.
    if (on)
        journal.setAttribute(times, name, half);
    else
        journal.removeAttribute(times, name);
}

} // namespace

HRESULT AnimationEffect::setFirstSwitch(bool on)
{
    return change([&] {
        writeSwitch(journal(), times(), "accel", on);
        return S_OK;
    });
}

HRESULT AnimationEffect::setSecondSwitch(bool on)
{
    return change([&] {
        writeSwitch(journal(), times(), "decel", on);
        return S_OK;
    });
}

HRESULT AnimationEffect::setDirection(Direction direction)
{
    const DirectionValues values = valuesFor(type(), direction);
    // A subtype of 0 marks a direction that this type of effect does not offer.
    if (values.subtype == 0)
        return E_NOTIMPL;
    const bool leaves = effectClass() == EffectClass::Exit;
    return change([&] {
        journal().setAttribute(times(), "presetSubtype", static_cast<long long>(values.subtype));
        std::vector<Property> written; // behaviours that were added to the preset's own keep their values
        for (int position = 0; position < count(); ++position) {
            AnimationBehaviour& behaviour = *item(position);
            // Every filter gets the new value, whereas of the animated properties just the first
            // behaviour for each is touched.
            if (behaviour.type() == BehaviourType::Filter)
                journal().setAttribute(behaviour.node(), "filter", values.filter);
            const Property property = behaviour.property();
            const std::string* value = property == Property::X        ? &values.x
                                       : property == Property::Y      ? &values.y
                                       : property == Property::Width  ? &values.width
                                       : property == Property::Height ? &values.height
                                                                      : nullptr;
            if (behaviour.type() != BehaviourType::Property || !value || behaviour.pointCount() == 0 ||
                std::find(written.begin(), written.end(), property) != written.end())
                continue;
            written.push_back(property);
            // What leaves ends there, seen from where it is.
            QString formula = QString::fromStdString(*value);
            // Turns a formula like "1+#ppt_w/2" into "1+ppt_w/2".
            if (leaves)
                formula.remove(QLatin1Char('#'));
            // What enters starts from the direction, so its first point changes; what leaves goes
            // there, so its last one does. setPointValue calls change itself, hence changes run
            // nested here.
            behaviour.setPointValue(leaves ? behaviour.pointCount() - 1 : 0, formula);
        }
        return S_OK;
    });
}

int AnimationEffect::count() const
{
    return int(std::distance(list().begin(), list().end()));
}

// Counts every child of the list, known behaviour or not, as count() does. A position that is
// negative or past the end leads to a null node, and the callers below check the result for null.
AnimationBehaviour* AnimationEffect::item(int position) const
{
    pugi::xml_node behaviour = position < 0 ? pugi::xml_node() : list().first_child();
    while (behaviour && position-- > 0)
        behaviour = behaviour.next_sibling();
    return presentation().models().obtain<AnimationBehaviour>(
        behaviour, [&] { return std::make_unique<AnimationBehaviour>(presentation(), behaviour); });
}

AnimationBehaviour* AnimationEffect::insertProperty(int position)
{
    // Without a behaviour at this position the new one goes to the end.
    AnimationBehaviour* before = item(position);
    pugi::xml_node added;
    change([&] {
        pugi::xml_document built;
        // Starts with 500 ms and no points, which appendPoint adds. The id 0 only holds the place
        // until giveNumbers has run, before the element enters the page's tree.
        built.load_string(("<p:anim calcmode=\"lin\" valueType=\"num\"><p:cBhvr><p:cTn id=\"0\" dur=\"500\" "
                           "fill=\"hold\"/><p:tgtEl><p:spTgt spid=\"" +
                           std::to_string(targetId()) + "\"/></p:tgtEl></p:cBhvr><p:tavLst/></p:anim>")
                              .c_str());
        TimingTree(m_page).giveNumbers(built);
        // The list may be missing, because removeItem takes it away together with its last child.
        added = journal().insertCopy(journal().ensure(times(), "p:childTnLst"), built.first_child(),
                                     before ? before->node() : pugi::xml_node());
        return S_OK;
    });
    return presentation().models().obtain<AnimationBehaviour>(
        added, [&] { return std::make_unique<AnimationBehaviour>(presentation(), added); });
}

HRESULT AnimationEffect::removeItem(int position)
{
    AnimationBehaviour* behaviour = item(position);
    if (!behaviour)
        return E_INVALIDARG;
    // Has to be noted before the removal, as afterwards there may be no behaviour left that names
    // the shape.
    m_formerTarget = targetId();
    return change([&] {
        const pugi::xml_node all = list();
        journal().remove(behaviour->node());
        // The file format does not allow an empty p:childTnLst.
        if (!all.first_child())
            journal().remove(all);
        TimingTree(m_page).timesChanged(node());
        return S_OK;
    });
}
