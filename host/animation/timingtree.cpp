/*
 * Reads and edits the animation timeline of a slide directly in its XML, where time nodes nest as
 * sequence, group, step and effect. Each level is reached through the p:cTn and p:childTnLst of
 * the one above. Free functions find and measure nodes. TimingTree inserts, moves and removes them
 * through the page's journal, then regroup, settle, settleSteps and settleStart bring the nesting
 * and the delays back in line with the triggers. New nodes are built in a scratch document,
 * numbered by giveNumbers from the shared Numbers model, and only then copied in. The build list
 * has to follow the effects too, so leaveBuild must run while an effect still has its old target
 * and place.
 */
#include "host/animation/timingtree.h"

#include "host/document/presentation.h"
#include "host/document/slidebase.h"
#include "host/package/journal.h"
#include "host/package/namespaces.h"
#include "host/package/nodes.h"

#include <QHash>

#include <algorithm>
#include <string>
#include <string_view>

namespace animation
{

namespace
{

constexpr int day = 86400000; // no time in a file counts for more

// A null node has an empty name in pugixml, so it matches none of the names asked for here and
// callers need no null check first.
bool isNamed(pugi::xml_node node, std::string_view name)
{
    return name == node.name();
}

std::string_view nodeType(pugi::xml_node timeNode)
{
    return timeNode.child("p:cTn").attribute("nodeType").value();
}

pugi::xml_node childList(pugi::xml_node timeNode)
{
    return timeNode.child("p:cTn").child("p:childTnLst");
}

// What holds a node of the tree: the step of an effect, the group of a step, the sequence of a group.
pugi::xml_node holderOf(pugi::xml_node timeNode)
{
    // The three parents are the p:childTnLst, the p:cTn and the p:par or p:seq around them.
    // Climbing past the top gives a null node.
    return timeNode.parent().parent().parent();
}

// Takes the p:cTn itself, whereas nodeType and childList take the node around it.
pugi::xml_node firstCondition(pugi::xml_node timeNode)
{
    return timeNode.child("p:stCondLst").child("p:cond");
}

// False for a node that an edit has taken out.
bool stands(pugi::xml_node timeNode)
{
    return isNamed(timeNode.parent(), "p:childTnLst");
}

// The p:cTn of an effect, group or behaviour.
pugi::xml_node timesOf(pugi::xml_node node)
{
    // Behaviours and media nodes keep their p:cTn one level deeper, in a wrapper; groups, steps
    // and effects hold it directly.
    for (const char* around : {"p:cBhvr", "p:cMediaNode"})
        if (pugi::xml_node common = node.child(around))
            return common.child("p:cTn");
    return node.child("p:cTn");
}

int milliseconds(pugi::xml_attribute time)
{
    return std::clamp(time.as_int(), 0, day); // "indefinite" reads as 0
}

// Read both ways, by nameOf and by triggerOf. The first entry is also the fallback of nameOf, so
// its place matters. isEffect spells out the same three names and has to change along with this
// table.
constexpr struct {
    Trigger trigger;
    const char* name;
} triggers[] = {
    {Trigger::OnClick, "clickEffect"},
    {Trigger::WithPrevious, "withEffect"},
    {Trigger::AfterPrevious, "afterEffect"},
};

const char* nameOf(Trigger trigger)
{
    for (const auto& one : triggers)
        if (one.trigger == trigger)
            return one.name;
    return triggers[0].name;
}

// Remembers the highest numbers of a timing tree; new ones count on from there. Absurd ones in a file leave no room
// above them.
class Numbers : public AbstractModel
{
public:
    // The model belongs to the p:timing node, not to the page. Without such a node there is
    // nothing to count, so takeBuild and copyBuild return before they get here, and giveNumbers
    // checks the result for null.
    static Numbers* of(const SlideBase& page)
    {
        const pugi::xml_node timing = timingOf(page);
        return page.presentation().models().obtain<Numbers>(
            timing, [&] { return std::make_unique<Numbers>(page.presentation(), timing); });
    }

    Numbers(_Presentation& presentation, pugi::xml_node timing)
        : AbstractModel(presentation, timing)
    {
        for (pugi::xml_node build : timing.child("p:bldLst").children())
            noteBuild(build);
        // The predicate returns false for each node, so find_node walks the whole tree and serves
        // as a plain visitor.
        timing.find_node([&](pugi::xml_node node) {
            const int number = isNamed(node, "p:cTn") ? node.attribute("id").as_int() : 0;
            if (number < absurd)
                highest = std::max(highest, number);
            return false;
        });
    }

    // Keeps the next free number rather than the highest: builds 0 and 3 of a shape give 4. A
    // missing grpId reads as 0 and gives 1. It must be called for every build added, or the next
    // one for that shape could get the same number.
    void noteBuild(pugi::xml_node build)
    {
        const int number = build.attribute("grpId").as_int();
        int& next = nextBuild[shapeOf(build)];
        if (number < absurd)
            next = std::max(next, number + 1);
    }

    int highest = 0;
    QHash<int, int> nextBuild; // by shape

private:
    // Far enough below the limit of int that counting on from the highest accepted number has more
    // than a billion steps left.
    static constexpr int absurd = 1000000000;
};

} // namespace

// --- reading ---

pugi::xml_node timingOf(const SlideBase& page)
{
    // A p:timing directly under the root wins over one among alternatives. The result is null when
    // the page has neither.
    const pugi::xml_node root = page.node();
    if (pugi::xml_node plain = root.child("p:timing"))
        return plain;
    for (pugi::xml_node alternatives : root.children("mc:AlternateContent"))
        if (pugi::xml_node found = package::readBranch(alternatives).child("p:timing"))
            return found;
    return {};
}

// A missing level yields a null node, and the children of a null node are an empty range, so
// callers can loop over the result unchecked.
pugi::xml_node rootListOf(pugi::xml_node timing)
{
    return childList(timing.child("p:tnLst").child("p:par"));
}

pugi::xml_node mainSequenceOf(const SlideBase& page)
{
    for (pugi::xml_node sequence : rootListOf(timingOf(page)).children("p:seq"))
        if (nodeType(sequence) == "mainSeq")
            return sequence;
    return {};
}

// Whatever is not the main sequence counts, even a p:seq without a nodeType. The order is that of
// the document.
std::vector<pugi::xml_node> clickSequencesOf(const SlideBase& page)
{
    std::vector<pugi::xml_node> found;
    for (pugi::xml_node sequence : rootListOf(timingOf(page)).children("p:seq"))
        if (nodeType(sequence) != "mainSeq")
            found.push_back(sequence);
    return found;
}

// Gives 0 if the first start condition names no shape.
int triggerShapeOf(pugi::xml_node sequence)
{
    const pugi::xml_node condition = firstCondition(sequence.child("p:cTn"));
    return shapeOf(condition.child("p:tgtEl").child("p:spTgt"));
}

bool isEffect(pugi::xml_node node)
{
    const std::string_view type = isNamed(node, "p:par") ? nodeType(node) : std::string_view();
    return type == "clickEffect" || type == "withEffect" || type == "afterEffect";
}

bool isMedia(pugi::xml_node node)
{
    return isNamed(node, "p:video") || isNamed(node, "p:audio");
}

bool isMediaCall(pugi::xml_node effect)
{
    return std::string_view(effect.child("p:cTn").attribute("presetClass").value()) == "mediacall";
}

namespace
{

void collectEffects(pugi::xml_node top, std::vector<pugi::xml_node>& found)
{
    // Does not look inside an effect it has found, so an effect nested in another is not listed.
    // The result is in document order, which the edits below take as the order of play.
    for (pugi::xml_node child : top.children()) {
        if (isEffect(child))
            found.push_back(child);
        else if (!isNamed(child, "p:stCondLst"))
            collectEffects(child, found);
    }
}

} // namespace

std::vector<pugi::xml_node> effectsIn(pugi::xml_node top)
{
    std::vector<pugi::xml_node> found;
    collectEffects(top, found);
    return found;
}

// An unknown or missing nodeType counts as a click.
Trigger triggerOf(pugi::xml_node effect)
{
    for (const auto& one : triggers)
        if (nodeType(effect) == one.name)
            return one.trigger;
    return Trigger::OnClick;
}

// Includes shapes that are only named in conditions; callers that want what an effect animates
// filter with isStartCondition.
std::vector<pugi::xml_node> targetsIn(pugi::xml_node top)
{
    return package::findNamed(top, "p:spTgt");
}

// The target sits in a p:tgtEl, so its grandparent decides. This holds for a p:cond in any list,
// not just p:stCondLst.
bool isStartCondition(pugi::xml_node target)
{
    return isNamed(target.parent().parent(), "p:cond");
}

int shapeOf(pugi::xml_node target)
{
    return target.attribute("spid").as_int();
}

// The first shape that is not part of a condition, or 0 if there is none.
int targetShapeOf(pugi::xml_node effect)
{
    return shapeOf(
        effect.find_node([](pugi::xml_node node) { return isNamed(node, "p:spTgt") && !isStartCondition(node); }));
}

// The parameter names the attribute to read, "st" or "end" as aimAtParagraph writes them. The
// first target with a paragraph range decides; -1 means that the effect is not aimed at
// paragraphs.
int paragraphOf(pugi::xml_node effect, const char* end)
{
    for (pugi::xml_node target : targetsIn(effect))
        if (const pugi::xml_attribute number = target.child("p:txEl").child("p:pRg").attribute(end))
            return number.as_int();
    return -1;
}

// Expects the p:cTn, as firstCondition does. No condition, or an indefinite delay, gives 0.
int delayOf(pugi::xml_node timeNode)
{
    return milliseconds(firstCondition(timeNode).attribute("delay"));
}

// Counts from the start of the parent to the end of this node, its own delay included. For
// example, a delay of 250 and a dur of 500 with autoRev and a repeatCount of 3000 give 500,
// doubled to 1000, three times that is 3000, and 3250 in all.
int lengthOf(pugi::xml_node node)
{
    const pugi::xml_node times = timesOf(node);
    // 64 bits, because the product with repeatCount can exceed int before it is divided and
    // capped.
    qint64 length = milliseconds(times.attribute("dur"));
    // Without a definite duration of its own, a node lasts as long as the child that ends last.
    // Each child's length already includes its delay, so the maximum is enough and no sum is
    // needed.
    if (length == 0)
        for (pugi::xml_node child : times.child("p:childTnLst").children())
            length = std::max<qint64>(length, lengthOf(child));
    if (times.attribute("autoRev").as_bool())
        length *= 2;
    // In thousandths, so 1500 means one and a half runs. "indefinite" reads as 0 and counts as a
    // single run.
    if (const int thousandths = times.attribute("repeatCount").as_int(); thousandths > 0)
        length = length * thousandths / 1000;
    return int(std::min<qint64>(delayOf(times) + length, day));
}

// --- edits ---

TimingTree::TimingTree(SlideBase& page)
    : m_page(page)
    , m_journal(page.journal())
{
}

pugi::xml_node TimingTree::ensureRootList()
{
    const pugi::xml_node present = timingOf(m_page); // perhaps among alternatives
    const pugi::xml_node timing = present ? present : m_journal.ensure(m_page.node(), "p:timing");
    // Goes in front of what p:timing already holds, such as a p:bldLst, because the format fixes
    // the order of these children.
    if (!timing.child("p:tnLst"))
        m_journal.insertXml(timing,
                            "<p:tnLst><p:par><p:cTn id=\"1\" dur=\"indefinite\" restart=\"never\" nodeType=\"tmRoot\">"
                            "<p:childTnLst/></p:cTn></p:par></p:tnLst>",
                            timing.first_child());
    // Many slides have a root with nothing in it.
    if (const pugi::xml_node root = timing.child("p:tnLst").child("p:par").child("p:cTn"); !root.child("p:childTnLst"))
        m_journal.ensure(root, "p:childTnLst");
    return rootListOf(timing);
}

pugi::xml_node TimingTree::ensureMainSequence()
{
    if (pugi::xml_node present = mainSequenceOf(m_page))
        return present;
    // Has to come before giveNumbers, which reads the numbers from p:timing. On a page that had
    // none, the new root has id 1 and the sequence becomes 2.
    const pugi::xml_node all = ensureRootList();
    pugi::xml_document built;
    built.load_string(
        "<p:seq concurrent=\"1\" nextAc=\"seek\"><p:cTn id=\"0\" dur=\"indefinite\" nodeType=\"mainSeq\">"
        "<p:childTnLst/></p:cTn>"
        "<p:prevCondLst><p:cond evt=\"onPrev\" delay=\"0\"><p:tgtEl><p:sldTgt/></p:tgtEl></p:cond></p:prevCondLst>"
        "<p:nextCondLst><p:cond evt=\"onNext\" delay=\"0\"><p:tgtEl><p:sldTgt/></p:tgtEl></p:cond></p:nextCondLst>"
        "</p:seq>");
    giveNumbers(built);
    // The main sequence goes in front of any click sequences.
    return m_journal.insertCopy(all, built.first_child(), all.first_child());
}

// Adds a sequence on each call, without looking for one that the same shape already triggers.
pugi::xml_node TimingTree::addClickSequence(int triggerShape)
{
    const pugi::xml_node all = ensureRootList();
    // Used twice below: as the start condition of the sequence and as the condition for going on
    // to its next group.
    const std::string click = "<p:cond evt=\"onClick\" delay=\"0\"><p:tgtEl><p:spTgt spid=\"" +
                              std::to_string(triggerShape) + "\"/></p:tgtEl></p:cond>";
    pugi::xml_document built;
    built.load_string(
        ("<p:seq concurrent=\"1\" nextAc=\"seek\"><p:cTn id=\"0\" restart=\"whenNotActive\" fill=\"hold\" "
         "evtFilter=\"cancelBubble\" nodeType=\"interactiveSeq\"><p:stCondLst>" +
         click +
         "</p:stCondLst><p:endSync evt=\"end\" delay=\"0\"><p:rtn val=\"all\"/></p:endSync>"
         "<p:childTnLst/></p:cTn><p:nextCondLst>" +
         click + "</p:nextCondLst></p:seq>")
            .c_str());
    giveNumbers(built);
    return m_journal.insertCopy(all, built.first_child());
}

// Changes the nodes directly, not through the journal, so it is meant for a tree that is not yet
// in the page. With a highest number of 12, ids 5 and 6 become 13 and 14, and a p:tn that pointed
// to 6 then points to 14. References to numbers outside the tree stay as they are.
void TimingTree::giveNumbers(pugi::xml_node tree)
{
    Numbers* numbers = Numbers::of(m_page);
    if (!numbers)
        return;
    QHash<int, int> given;
    std::vector<pugi::xml_node> references;
    tree.find_node([&](pugi::xml_node node) {
        if (isNamed(node, "p:tn"))
            references.push_back(node);
        pugi::xml_attribute id = isNamed(node, "p:cTn") ? node.attribute("id") : pugi::xml_attribute();
        if (id) {
            given.insert(id.as_int(), ++numbers->highest);
            id.set_value(numbers->highest);
        }
        return false;
    });
    // A second pass, since a reference may come before the p:cTn it names.
    for (pugi::xml_node reference : references)
        if (pugi::xml_attribute to = reference.attribute("val"); given.contains(to.as_int()))
            to.set_value(given.value(to.as_int()));
}

// Writes to the nodes without the journal, unlike retarget, and leaves the build list alone.
// Shapes named in conditions are kept: they say what starts the effect, not what it animates.
void TimingTree::setTarget(pugi::xml_node tree, int from, int to)
{
    if (from == to)
        return;
    for (pugi::xml_node target : targetsIn(tree)) {
        if (shapeOf(target) != from || isStartCondition(target))
            continue;
        target.remove_children(); // another shape has other paragraphs
        target.attribute("spid").set_value(to);
    }
}

// Replaces any narrower target with a range of one paragraph, so st and end are equal. Also
// bypasses the journal.
void TimingTree::aimAtParagraph(pugi::xml_node effect, int paragraph)
{
    for (pugi::xml_node target : targetsIn(effect)) {
        if (isStartCondition(target))
            continue;
        target.remove_children();
        pugi::xml_node range = target.append_child("p:txEl").append_child("p:pRg");
        range.append_attribute("st").set_value(paragraph);
        range.append_attribute("end").set_value(paragraph);
    }
}

// Only writes the attribute, without the journal and without regrouping, and does nothing if
// nodeType is missing. setTrigger is the one for an effect that already stands in a sequence.
void TimingTree::setTriggerOf(pugi::xml_node effect, Trigger trigger)
{
    effect.child("p:cTn").attribute("nodeType").set_value(nameOf(trigger));
}

// The id of 0 is a placeholder that giveNumbers replaces before the copy goes in.
pugi::xml_node TimingTree::newStep(pugi::xml_node group, pugi::xml_node before, int delay)
{
    pugi::xml_document built;
    built.load_string(("<p:par><p:cTn id=\"0\" fill=\"hold\"><p:stCondLst><p:cond delay=\"" + std::to_string(delay) +
                       "\"/></p:stCondLst><p:childTnLst/></p:cTn></p:par>")
                          .c_str());
    giveNumbers(built);
    return m_journal.insertCopy(childList(group), built.first_child(), before);
}

// With its first step.
pugi::xml_node TimingTree::newGroup(pugi::xml_node list, pugi::xml_node before)
{
    // In the main sequence a group waits with an indefinite delay until the show moves on. In a
    // click sequence it starts at 0, as the p:seq has the click in its own conditions.
    const bool inMain = nodeType(list.parent().parent()) == "mainSeq";
    pugi::xml_document built;
    built.load_string((std::string("<p:par><p:cTn id=\"0\" fill=\"hold\"><p:stCondLst><p:cond delay=\"") +
                       (inMain ? "indefinite" : "0") +
                       "\"/></p:stCondLst><p:childTnLst><p:par><p:cTn id=\"0\" fill=\"hold\"><p:stCondLst>"
                       "<p:cond delay=\"0\"/></p:stCondLst><p:childTnLst/></p:cTn></p:par></p:childTnLst></p:cTn>"
                       "</p:par>")
                          .c_str());
    giveNumbers(built);
    return m_journal.insertCopy(list, built.first_child(), before);
}

// Works on a copy, so the effect passed in keeps its numbers. The node returned is the one in the
// page.
pugi::xml_node TimingTree::add(pugi::xml_node sequence, pugi::xml_node effect, int position, package::Part* home)
{
    pugi::xml_document built;
    const pugi::xml_node own = built.append_copy(effect);
    giveNumbers(built);

    const pugi::xml_node list = childList(sequence);
    pugi::xml_node before;
    // A negative position, or one past the last effect, appends. With three effects, 1 inserts
    // before the second, while 3 and -1 both append.
    if (position >= 0) {
        const std::vector<pugi::xml_node> present = effectsIn(list);
        if (position < int(present.size()))
            before = present[size_t(position)];
    }
    if (before) {
        // Lands in the step of its successor at first, whatever its trigger; regroup then moves
        // it, and the effects behind it, to where they belong.
        const pugi::xml_node added = m_journal.insertCopy(before.parent(), own, before, home);
        regroup(sequence, added);
        return added;
    }

    const Trigger trigger = triggerOf(own);
    pugi::xml_node group = list.last_child();
    pugi::xml_node step;
    // A click always opens a group, and so does the first effect of an empty sequence.
    if (!isNamed(group, "p:par") || trigger == Trigger::OnClick) {
        group = newGroup(list, {});
        step = childList(group).first_child();
    } else {
        step = childList(group).last_child();
        // An effect after the previous one needs a step of its own unless the last one is still
        // empty. The new step starts where the last one ends: a delay of 500 plus a longest effect
        // of 1000 gives 1500.
        if (!step || (trigger == Trigger::AfterPrevious && childList(step).first_child()))
            step = newStep(group, {}, step ? lengthOf(step) : 0);
    }
    const pugi::xml_node added = m_journal.insertCopy(childList(step), own, {}, home);
    // settleStart looks at the first group only, so later groups need no call.
    if (group == list.first_child())
        settleStart(sequence);
    return added;
}

// The effects from the first one on stand where their triggers want them. Those before it do already.
void TimingTree::regroup(pugi::xml_node sequence, pugi::xml_node first)
{
    const std::vector<pugi::xml_node> effects = effectsIn(sequence);
    const auto found = std::find(effects.begin(), effects.end(), first);
    if (found == effects.end() || holderOf(holderOf(holderOf(first))) != sequence)
        return; // a tree of another build plays as it stands

    std::vector<pugi::xml_node> left; // steps that an effect has left
    pugi::xml_node previous = found == effects.begin() ? pugi::xml_node() : *(found - 1);
    std::vector<pugi::xml_node> changed;
    // Effects come in order, so comparing with the last entry avoids most repeats. A repeat would
    // only settle a group twice.
    const auto noteGroupOf = [&](pugi::xml_node effect) {
        const pugi::xml_node group = holderOf(holderOf(effect));
        if (effect && (changed.empty() || changed.back() != group))
            changed.push_back(group);
    };
    noteGroupOf(previous);
    // Each effect is placed relative to the one before it, so a change can ripple on. If A, B and
    // C share a step and B now follows A, B gets a new step; C, which plays with the previous
    // effect, then no longer shares B's step and moves after it.
    for (auto effect = found; effect != effects.end(); ++effect) {
        // Read before settle, which may move the effect elsewhere.
        const pugi::xml_node step = holderOf(*effect);
        const bool moved = settle(*effect, previous);
        if (moved)
            left.push_back(step);
        else if (effect != found && triggerOf(*effect) == Trigger::OnClick)
            break; // nothing is new from here on
        noteGroupOf(*effect);
        previous = *effect;
    }
    // Emptied steps go before the delays are set, so that none of them is counted. Several effects
    // may have left the same step, hence the check that it still stands.
    for (pugi::xml_node step : left)
        if (stands(step) && !childList(step).first_child())
            removeEmptied(childList(step));
    // Removing its last step may have taken the group away as well.
    for (pugi::xml_node group : changed)
        if (stands(group))
            settleSteps(group);
    settleStart(sequence);
}

// Moves one effect to where its trigger wants it, given that the previous one is already in place,
// and tells whether it moved. The first effect of a sequence stays put whatever its trigger;
// settleStart deals with its start.
bool TimingTree::settle(pugi::xml_node effect, pugi::xml_node previous)
{
    const pugi::xml_node step = holderOf(effect);
    const pugi::xml_node group = holderOf(step);
    if (!previous)
        return false;
    const pugi::xml_node lastStep = holderOf(previous);
    const pugi::xml_node lastGroup = holderOf(lastStep);
    const bool isFirstOfStep = !effect.previous_sibling();
    pugi::xml_node target;
    switch (triggerOf(effect)) {
    case Trigger::WithPrevious:
        if (step == lastStep)
            return false;
        target = lastStep;
        break;
    // Right if it opens another step of the same group. The delay of 0 for a new step is
    // provisional: regroup has settleSteps set it afterwards.
    case Trigger::AfterPrevious:
        if (step != lastStep && group == lastGroup && isFirstOfStep)
            return false;
        target = newStep(lastGroup, lastStep.next_sibling(), 0);
        break;
    // Right if nothing stands before it in its group, and the previous effect is in another one.
    // Otherwise a new group is opened right behind the previous effect's group.
    case Trigger::OnClick:
        if (group != lastGroup && isFirstOfStep && !step.previous_sibling())
            return false;
        target = childList(newGroup(lastGroup.parent(), lastGroup.next_sibling())).first_child();
        break;
    }
    m_journal.move(effect, childList(target));
    return true;
}

// Each step begins when the longest effect of the one before it has ended.
void TimingTree::settleSteps(pugi::xml_node group)
{
    // The delay must be written before the length is read, as lengthOf includes it and so gives a
    // running total. Steps lasting 500, 1000 and 200 get delays of 0, 500 and 1500.
    int end = 0;
    for (pugi::xml_node step : childList(group).children("p:par")) {
        if (pugi::xml_node start = firstCondition(step.child("p:cTn")))
            m_journal.setAttribute(start, "delay", static_cast<long long>(end));
        end = lengthOf(step);
    }
}

// A first effect that waits for no click starts with the slide.
void TimingTree::settleStart(pugi::xml_node sequence)
{
    // Click sequences start by their own condition, so only the main one is adjusted.
    if (nodeType(sequence) != "mainSeq")
        return;
    const pugi::xml_node group = childList(sequence).first_child();
    const pugi::xml_node first = group.find_node(isEffect);
    const pugi::xml_node conditions = group.child("p:cTn").child("p:stCondLst");
    if (!first || !conditions)
        return;
    // The onBegin condition stands beside the group's usual delay and refers to the sequence by
    // the id of its p:cTn. It is added or removed only when it disagrees with the trigger, so
    // repeated calls change nothing.
    const pugi::xml_node withSlide = conditions.find_child_by_attribute("p:cond", "evt", "onBegin");
    const bool waits = triggerOf(first) == Trigger::OnClick;
    if (waits && withSlide)
        m_journal.remove(withSlide);
    if (!waits && !withSlide)
        m_journal.insertXml(conditions, std::string("<p:cond evt=\"onBegin\" delay=\"0\"><p:tn val=\"") +
                                            sequence.child("p:cTn").attribute("id").value() + "\"/></p:cond>");
}

void TimingTree::setTrigger(pugi::xml_node effect, Trigger trigger)
{
    if (triggerOf(effect) == trigger)
        return;
    // Written first, because regroup reads the triggers from the tree.
    m_journal.setAttribute(effect.child("p:cTn"), "nodeType", nameOf(trigger));
    // An effect outside any p:seq ends with a null node here, in which regroup finds no effects
    // and returns.
    pugi::xml_node sequence = effect;
    while (sequence && !isNamed(sequence, "p:seq"))
        sequence = sequence.parent();
    regroup(sequence, effect);
}

// Call after an edit to the duration or delay of an effect. Only later steps depend on its length,
// so nothing is done for the last step of a group.
void TimingTree::timesChanged(pugi::xml_node effect)
{
    const pugi::xml_node step = holderOf(effect);
    if (isNamed(step, "p:par") && step.next_sibling())
        settleSteps(holderOf(step));
}

// A null second argument moves the effect to the end of its sequence.
void TimingTree::move(pugi::xml_node effect, pugi::xml_node before)
{
    pugi::xml_node sequence = effect;
    while (sequence && !isNamed(sequence, "p:seq"))
        sequence = sequence.parent();
    const std::vector<pugi::xml_node> effects = effectsIn(sequence);
    const pugi::xml_node last = effects.empty() ? pugi::xml_node() : effects.back();
    if (effect == before || (!before && effect == last))
        return;
    // The old step and the follower have to be looked up before the move, which changes what the
    // effect's parents and neighbours are.
    const pugi::xml_node oldStep = holderOf(effect);
    const auto own = std::find(effects.begin(), effects.end(), effect);
    const pugi::xml_node follower = own == effects.end() || own + 1 == effects.end() ? pugi::xml_node() : *(own + 1);
    m_journal.move(effect, before ? before.parent() : last.parent(), before);
    if (!childList(oldStep).first_child())
        removeEmptied(childList(oldStep));
    // Two places have changed: the follower has lost its predecessor, and the effect has gained a
    // new one. Each is regrouped from its own position.
    if (follower)
        regroup(sequence, follower);
    regroup(sequence, effect);
}

void TimingTree::retarget(pugi::xml_node effect, int shape)
{
    const int old = targetShapeOf(effect);
    if (old == shape)
        return;
    // Has to come before the target changes, as the build is found by the old shape and the grpId.
    leaveBuild(effect);
    for (pugi::xml_node target : targetsIn(effect)) {
        if (shapeOf(target) != old || isStartCondition(target))
            continue;
        // Paragraph ranges and other parts refer to the old shape's content.
        while (pugi::xml_node part = target.first_child())
            m_journal.remove(part);
        m_journal.setAttribute(target, "spid", static_cast<long long>(shape));
    }
    // The effect now aims at the whole shape, hence -1 for the paragraph. A shape without text
    // gets no build, and then a leftover grpId would point to nothing.
    const int build = takeBuild(shape, -1);
    if (build >= 0)
        m_journal.setAttribute(effect.child("p:cTn"), "grpId", static_cast<long long>(build));
    else
        m_journal.removeAttribute(effect.child("p:cTn"), "grpId");
}

void TimingTree::remove(pugi::xml_node timeNode)
{
    // Needs the effect in place with its target, so it comes before the removal, as do the lookups
    // of the list, step and group.
    leaveBuild(timeNode);
    const pugi::xml_node list = timeNode.parent();
    const pugi::xml_node step = holderOf(timeNode);
    const pugi::xml_node group = holderOf(step);
    m_journal.remove(timeNode);
    if (!list.first_child())
        removeEmptied(list);
    // The group may have gone along with its last effect, and then nothing is left to adjust.
    if (!isNamed(group, "p:par") || !stands(group))
        return;

    // The first effect after a click is the one that waits for it.
    const pugi::xml_node first = group.find_node(isEffect);
    // A group with an onBegin condition starts with the slide, so its first effect keeps its
    // trigger.
    const pugi::xml_node conditions = group.child("p:cTn").child("p:stCondLst");
    const bool startsWithSlide = bool(conditions.find_child_by_attribute("p:cond", "evt", "onBegin"));
    if (first && !startsWithSlide && triggerOf(first) != Trigger::OnClick)
        m_journal.setAttribute(first.child("p:cTn"), "nodeType", nameOf(Trigger::OnClick));
    settleSteps(group);
}

void TimingTree::removeSequence(pugi::xml_node sequence)
{
    for (pugi::xml_node effect : effectsIn(sequence))
        leaveBuild(effect);
    const pugi::xml_node list = sequence.parent();
    m_journal.remove(sequence);
    if (!list.first_child())
        removeEmptied(list);
}

// Lists that an edit has emptied go, with what held them, up to the whole timeline.
void TimingTree::removeEmptied(pugi::xml_node list)
{
    // Climbs one level per round and stops at the first list that still holds something. Removing
    // the only effect of a slide takes its step, group and sequence in turn.
    while (isNamed(list, "p:childTnLst") && !list.first_child()) {
        const pugi::xml_node timeNode = list.parent().parent(); // par or seq around the p:cTn
        const pugi::xml_node around = timeNode.parent();
        // The root itself is empty now, so the whole p:timing goes, the build list included.
        if (isNamed(around, "p:tnLst")) {
            m_journal.remove(around.parent());
            return;
        }
        m_journal.remove(timeNode);
        list = around;
    }
}

// --- the list of builds: shapes with text whose effects form one animation of their own ---

int TimingTree::takeBuild(int shape, int paragraph)
{
    // Only a p:sp with a text body gets a build; -1 tells the caller to write no grpId.
    const pugi::xml_node element = m_page.shapeWithId(shape);
    const pugi::xml_node timing = timingOf(m_page);
    if (!isNamed(element, "p:sp") || !element.child("p:txBody") || !timing)
        return -1;
    const pugi::xml_node builds = m_journal.ensure(timing, "p:bldLst");
    // Effects on paragraphs 0 and 1 share build 0, for instance, while a second effect on
    // paragraph 0 finds itself taken there and opens build 1.
    if (paragraph >= 0) // joins the build of the other paragraphs, unless that has its effect already
        for (pugi::xml_node build : builds.children()) {
            const int number = build.attribute("grpId").as_int();
            if (shapeOf(build) == shape && std::string_view(build.attribute("build").value()) == "p" &&
                !isBuilt(shape, number, paragraph))
                return number;
        }
    // Numbers count per shape, and a shape without builds starts at 0.
    const int next = Numbers::of(m_page)->nextBuild.value(shape);
    const pugi::xml_node look = element.child("p:spPr");
    // Ground means a style, a line that is not switched off, or a fill of its own. It is only
    // marked when the whole shape is animated, not single paragraphs.
    const bool hasGround = element.child("p:style") || (look.child("a:ln") && !look.child("a:ln").child("a:noFill")) ||
                           look.find_child([](pugi::xml_node child) {
                               const std::string_view name = child.name();
                               return name == "a:solidFill" || name == "a:gradFill" || name == "a:blipFill" ||
                                      name == "a:pattFill" || name == "a:grpFill";
                           });
    // Each optional piece begins with the quote that closes the attribute before it and leaves its
    // own value open, so the final piece closes whichever came last.
    const pugi::xml_node build =
        m_journal.insertXml(builds, "<p:bldP spid=\"" + std::to_string(shape) + "\" grpId=\"" + std::to_string(next) +
                                        (paragraph >= 0 ? "\" build=\"p" : "") +
                                        (paragraph < 0 && hasGround ? "\" animBg=\"1" : "") + "\"/>");
    Numbers::of(m_page)->noteBuild(build);
    return next;
}

// The default of -1 keeps an effect without a grpId from passing for a member of build 0.
bool TimingTree::isBuilt(int shape, int build, int paragraph) const
{
    const std::vector<pugi::xml_node> effects = effectsIn(timingOf(m_page).child("p:tnLst"));
    return std::any_of(effects.begin(), effects.end(), [&](pugi::xml_node effect) {
        return effect.child("p:cTn").attribute("grpId").as_int(-1) == build && targetShapeOf(effect) == shape &&
               paragraphOf(effect) == paragraph;
    });
}

// The copy keeps its grpId, so copied effects that carry the same number still match it; only the
// shape changes.
void TimingTree::copyBuild(pugi::xml_node build, int shape)
{
    const pugi::xml_node timing = timingOf(m_page);
    if (!timing)
        return;
    const pugi::xml_node copy = m_journal.insertCopy(m_journal.ensure(timing, "p:bldLst"), build);
    m_journal.setAttribute(copy, "spid", static_cast<long long>(shape));
    Numbers::of(m_page)->noteBuild(copy);
}

// Writes the grpId directly, though the entry in the build list goes through the journal.
void TimingTree::enterBuild(pugi::xml_node effect)
{
    pugi::xml_node times = effect.child("p:cTn");
    // Dropped first, so that isBuilt cannot count this effect as a member already, and so that no
    // old number remains if takeBuild returns -1.
    times.remove_attribute("grpId");
    const int build = takeBuild(targetShapeOf(effect), paragraphOf(effect));
    if (build >= 0)
        times.append_attribute("grpId").set_value(build);
}

// Removes the build entry unless another effect on the same shape still uses its number. The
// effect itself is left unchanged and may still stand in the tree, which is why the search skips
// it.
void TimingTree::leaveBuild(pugi::xml_node effect)
{
    const pugi::xml_attribute number = effect.child("p:cTn").attribute("grpId");
    const pugi::xml_node timing = timingOf(m_page);
    const pugi::xml_node builds = timing.child("p:bldLst");
    if (!number || !builds)
        return;
    const int shape = targetShapeOf(effect);
    for (pugi::xml_node build : builds.children()) {
        if (shapeOf(build) != shape || build.attribute("grpId").as_int() != number.as_int())
            continue;
        const pugi::xml_node other = timing.child("p:tnLst").find_node([&](pugi::xml_node node) {
            return isEffect(node) && node != effect &&
                   node.child("p:cTn").attribute("grpId").as_int(-1) == number.as_int() && targetShapeOf(node) == shape;
        });
        if (!other)
            m_journal.remove(build);
        break;
    }
    // An empty p:bldLst is not kept; takeBuild and copyBuild create it again when needed.
    if (!builds.first_child())
        m_journal.remove(builds);
}

} // namespace animation
