// Transitions: how the file names them, and how the object model numbers them.
#include "host/document/presentation.h"
#include "host/package/journal.h"
#include "host/package/media.h"
#include "host/package/namespaces.h"

#include <cmath>
#include <iterator>
#include <string_view>

namespace
{

// Stands outside the numbers of the list below: effectOf returns it when a transition has no
// effect element, and writeEffect takes it as the order to write none.
constexpr int noEffect = 3849;

// Without an attribute the row stands for the bare element and value is null, so effectOf tests
// attribute before it compares.
struct Effect {
    const char* element;
    const char* attribute = nullptr; // where the direction stands
    const char* value = nullptr;
};

// An effect's number is its place in this list, from 1: new ones go to the end. A variant without a direction, or the
// first one, is what the file means when it names none.
constexpr Effect effects[] = {
    {"p:fade"},
    {"p:fade", "thruBlk", "1"},
    {"p:cut"},
    {"p:cut", "thruBlk", "1"},
    {"p:push", "dir", "l"},
    {"p:push", "dir", "r"},
    {"p:push", "dir", "u"},
    {"p:push", "dir", "d"},
    {"p:wipe", "dir", "l"},
    {"p:wipe", "dir", "r"},
    {"p:wipe", "dir", "u"},
    {"p:wipe", "dir", "d"},
    {"p:cover", "dir", "l"},
    {"p:cover", "dir", "r"},
    {"p:cover", "dir", "u"},
    {"p:cover", "dir", "d"},
    {"p:cover", "dir", "lu"},
    {"p:cover", "dir", "ru"},
    {"p:cover", "dir", "ld"},
    {"p:cover", "dir", "rd"},
    {"p:pull", "dir", "l"},
    {"p:pull", "dir", "r"},
    {"p:pull", "dir", "u"},
    {"p:pull", "dir", "d"},
    {"p:pull", "dir", "lu"},
    {"p:pull", "dir", "ru"},
    {"p:pull", "dir", "ld"},
    {"p:pull", "dir", "rd"},
    {"p:strips", "dir", "lu"},
    {"p:strips", "dir", "ru"},
    {"p:strips", "dir", "ld"},
    {"p:strips", "dir", "rd"},
    {"p:blinds", "dir", "horz"},
    {"p:blinds", "dir", "vert"},
    {"p:checker", "dir", "horz"},
    {"p:checker", "dir", "vert"},
    {"p:comb", "dir", "horz"},
    {"p:comb", "dir", "vert"},
    {"p:randomBar", "dir", "horz"},
    {"p:randomBar", "dir", "vert"},
    {"p:zoom", "dir", "out"},
    {"p:zoom", "dir", "in"},
    {"p:wheel", "spokes", "4"},
    {"p:wheel", "spokes", "1"},
    {"p:wheel", "spokes", "2"},
    {"p:wheel", "spokes", "3"},
    {"p:wheel", "spokes", "8"},
    {"p:circle"},
    {"p:diamond"},
    {"p:plus"},
    {"p:wedge"},
    {"p:dissolve"},
    {"p:newsflash"},
    {"p:random"},
};

struct Speed {
    const char* name;
    int code;
    float duration; // seconds, when the file tells none
};

// The order matters: speeds[2] is the fallback of both lookups, and the code of speeds[0], the
// lowest, is the limit from which setTransition writes a speed.
constexpr Speed speeds[] = {{"slow", 1, 1.0f}, {"med", 2, 0.75f}, {"fast", 3, 0.5f}};

const Speed& speedNamed(std::string_view name)
{
    for (const Speed& speed : speeds)
        if (name == speed.name)
            return speed;
    return speeds[2];
}

const Speed& speedWithCode(int code)
{
    for (const Speed& speed : speeds)
        if (code == speed.code)
            return speed;
    return speeds[2];
}

// The slide's own child wins over one among alternatives. A transition from the alternatives does
// not have the slide as its parent, which is how setTransition tells the two cases apart.
pugi::xml_node transitionOf(pugi::xml_node slide)
{
    if (pugi::xml_node plain = slide.child("p:transition"))
        return plain;
    for (pugi::xml_node alternatives : slide.children("mc:AlternateContent"))
        if (pugi::xml_node found = package::readBranch(alternatives).child("p:transition"))
            return found;
    return {};
}

// The effect is known only by what it is not, so an element that the list above lacks is returned
// too; effectOf then answers TriMixed for it.
pugi::xml_node effectElement(pugi::xml_node transition)
{
    for (pugi::xml_node child : transition.children())
        if (std::string_view(child.name()) != "p:sndAc" && std::string_view(child.name()) != "p:extLst")
            return child;
    return {};
}

// Remembers the first row of the element while it looks for an exact match. A p:push with dir "u"
// matches row 7. Without dir it ends as 5, the first push. With an unknown dir it becomes
// TriMixed, because the attribute is there but no row has its value. A p:fade with thruBlk "0" is
// still 1, as row 1 asks for no attribute.
int effectOf(pugi::xml_node element)
{
    if (!element)
        return noEffect;
    int first = 0;
    for (size_t place = 0; place < std::size(effects); ++place) {
        const Effect& effect = effects[place];
        if (std::string_view(element.name()) != effect.element)
            continue;
        if (!first)
            first = int(place) + 1;
        if (effect.attribute && std::string_view(element.attribute(effect.attribute).value()) == effect.value)
            return int(place) + 1;
    }
    // Stays null when no row has the element's name, and the result is then TriMixed.
    const Effect* usual = first ? &effects[first - 1] : nullptr;
    const bool isUsual = usual && (!usual->attribute || !element.attribute(usual->attribute));
    return isUsual ? first : int(TriMixed);
}

// Empty unless the whole chain is there, so a p:sndAc that only ends the last sound counts as no
// sound.
pugi::xml_node soundOf(pugi::xml_node transition)
{
    return package::descend(transition, {"p:sndAc", "p:stSnd", "p:snd"});
}

// Expects noEffect or a number from 1 to the length of the list. TriMixed must be held back by the
// caller, as setTransition does with changesEffect.
void writeEffect(package::Journal& journal, pugi::xml_node transition, int code)
{
    if (pugi::xml_node old = effectElement(transition))
        journal.remove(old);
    if (code == noEffect)
        return;
    // Numbers start at 1: 7 picks effects[6], the push with dir "u".
    const Effect& effect = effects[code - 1];
    const pugi::xml_node element = journal.insert(transition, effect.element, transition.first_child());
    if (effect.attribute)
        journal.setAttribute(element, effect.attribute, effect.value);
}

// The bytes are embedded first, because p:snd refers to them by the relationship id that
// embedMedia returns.
void writeSound(package::Journal& journal, package::Part& part, pugi::xml_node transition, const SlideTransition& given)
{
    const QString id = package::embedMedia(
        journal, part, QStringLiteral("http://schemas.openxmlformats.org/officeDocument/2006/relationships/audio"),
        QStringLiteral("/ppt/media/audio%1.wav"), QStringLiteral("audio/wav"), given.soundData);
    journal.removeChildren(transition, {"p:sndAc"}); // it may also say that the last sound ends
    const pugi::xml_node sound =
        journal.insert(journal.insert(journal.ensure(transition, "p:sndAc"), "p:stSnd"), "p:snd");
    journal.setAttribute(sound, "r:embed", id.toStdString());
    journal.setAttribute(sound, "name", given.sound.toStdString());
}

} // namespace

SlideTransition _Slide::transition() const
{
    SlideTransition result;
    if (isFree())
        return result;
    // The slide element itself carries this flag, so it is read before the return for slides
    // without a transition. No attribute means shown.
    result.hidden = triState(!node().attribute("show").as_bool(true));
    const pugi::xml_node transition = transitionOf(node());
    if (!transition)
        return result;
    const Speed& speed = speedNamed(transition.attribute("spd").value());
    result.entryEffect = effectOf(effectElement(transition));
    result.speed = speed.code;
    const pugi::xml_attribute duration = transition.attribute("p14:dur");
    // The attribute counts in milliseconds: 1500 becomes 1.5 seconds. Without it the named speed
    // decides, 0.75 for "med".
    result.duration = duration ? duration.as_float() / 1000 : speed.duration;
    result.advanceOnClick = triState(transition.attribute("advClick").as_bool(true));
    const pugi::xml_attribute time = transition.attribute("advTm");
    // Presence alone counts, so an advTm of 0 still means that the slide advances by time.
    result.advanceOnTime = triState(time);
    result.advanceTime = time.as_float() / 1000;
    if (const pugi::xml_node sound = soundOf(transition)) {
        result.sound = QString::fromUtf8(sound.attribute("name").value());
        // A relationship id that leads to no part leaves the data empty, while the name is still
        // reported.
        if (const package::Part* data = part()->target(QString::fromUtf8(sound.attribute("r:embed").value())))
            result.soundData = data->bytes();
    }
    return result;
}

// TriMixed leaves an effect or a flag as it is. The effect comes before speed, times and sound,
// since that step can drop the whole element and start a new one, which the later steps must then
// write to.
HRESULT _Slide::setTransition(const SlideTransition& given)
{
    if (isFree())
        return E_FAIL;
    const int effectCount = int(std::size(effects));
    if (given.entryEffect != TriMixed && given.entryEffect != noEffect &&
        (given.entryEffect < 1 || given.entryEffect > effectCount))
        return E_INVALIDARG;

    return presentation().transactionTool().change([&] {
        const SlideTransition old = transition();
        // Showing the slide removes the attribute instead of writing "1", as its absence already
        // means shown.
        if (given.hidden != TriMixed && bool(given.hidden) != bool(old.hidden)) {
            if (given.hidden)
                journal().setAttribute(node(), "show", "0");
            else
                journal().removeAttribute(node(), "show");
        }

        const bool changesEffect = given.entryEffect != TriMixed && given.entryEffect != old.entryEffect;
        // Switching off the click or setting a time needs a p:transition element even when there
        // is no effect.
        const bool hasTimes =
            given.advanceOnClick == 0 || (given.advanceOnTime != 0 && given.advanceOnTime != TriMixed);
        pugi::xml_node transition = transitionOf(node());
        if (changesEffect && transition && transition.parent() != node()) {
            // The alternatives show one effect in several forms: all go.
            journal().remove(transition.parent().parent());
            // The handle still points to the removed node; emptied, it makes the step below
            // provide a plain p:transition.
            transition = {};
        }
        // With neither effect nor times the element goes as a whole, with its speed and sound, and
        // the later settings are not looked at.
        if (given.entryEffect == noEffect && !hasTimes) {
            if (transition)
                journal().remove(transition);
            return S_OK;
        }
        if (!transition)
            transition = journal().ensure(node(), "p:transition");
        if (changesEffect)
            writeEffect(journal(), transition, given.entryEffect);

        if (given.speed >= speeds[0].code)
            journal().setAttribute(transition, "spd", speedWithCode(given.speed).name);
        // Read after spd is written, so this is the default of the new speed.
        const float usual = speedNamed(transition.attribute("spd").value()).duration;
        // Compares with what the file says now, not with old. From "med" without p14:dur to fast
        // with 0.75 seconds, the file would now say 0.5, so 750 is written. If p14:dur merely
        // repeats the default of the speed, the other branch removes it. A duration of 0 or less
        // changes nothing.
        if (given.duration > 0 && std::abs(given.duration - this->transition().duration) > 0.001f)
            journal().setAttribute(transition, "p14:dur", std::llround(given.duration * 1000));
        else if (given.duration == usual)
            journal().removeAttribute(transition, "p14:dur");
        // Read afresh too: in an element just created, the missing advClick means that a click
        // advances.
        if (given.advanceOnClick != TriMixed && bool(given.advanceOnClick) != bool(this->transition().advanceOnClick))
            journal().setAttribute(transition, "advClick", given.advanceOnClick ? "1" : "0");
        // Off is told by absence, since transition() takes the mere presence of advTm as on. A
        // negative time leaves the attribute alone.
        if (given.advanceOnTime == 0)
            journal().removeAttribute(transition, "advTm");
        else if (given.advanceOnTime != TriMixed && given.advanceTime >= 0)
            journal().setAttribute(transition, "advTm", std::llround(given.advanceTime * 1000));
        // An empty name takes away a sound that is there. A name without bytes changes nothing,
        // and equal name and bytes are not embedded a second time.
        if (given.sound.isEmpty() && soundOf(transition))
            journal().removeChildren(transition, {"p:sndAc"});
        else if (!given.soundData.isEmpty() && (given.sound != old.sound || given.soundData != old.soundData))
            writeSound(journal(), *part(), transition, given);
        return S_OK;
    });
}
