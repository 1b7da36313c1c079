/*
 * Keeps a slide's timeline, the p:timing element, in step with its shapes. One half takes out what
 * animates or plays shapes that go; the other half brings the effects of copied shapes onto their
 * new page. A sequence holds click groups, a group holds steps and a step holds effects, and the
 * helpers climb and build this nesting. Edits of the page go through its journal, while copies are
 * first put together in separate documents with new numbers and shape ids. After an edit, emptied
 * levels are removed, so a timeline without content doesn't stay behind.
 */
#include "host/document/shapeanimation.h"

#include "host/document/presentation.h"

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace animation
{

namespace
{

bool isNamed(pugi::xml_node node, std::string_view name)
{
    return name == node.name();
}

// Missing children and attributes read as empty in pugixml, so a node without a p:cTn has an empty
// type and needs no check here.
std::string_view nodeType(pugi::xml_node timeNode)
{
    return timeNode.child("p:cTn").attribute("nodeType").value();
}

// Click groups and steps are p:par elements too. Only the node type tells an effect from them.
bool isEffect(pugi::xml_node node)
{
    const std::string_view type = isNamed(node, "p:par") ? nodeType(node) : std::string_view();
    return type == "clickEffect" || type == "withEffect" || type == "afterEffect";
}

bool isMedia(pugi::xml_node node)
{
    return isNamed(node, "p:video") || isNamed(node, "p:audio");
}

// The search never accepts a node, and so it walks everything below the top in document order. The
// top itself isn't tested. Callers get a finished list and may change the tree while they go
// through it.
std::vector<pugi::xml_node> findAll(pugi::xml_node top, const std::function<bool(pugi::xml_node)>& accepts)
{
    std::vector<pugi::xml_node> found;
    top.find_node([&](pugi::xml_node node) {
        if (accepts(node))
            found.push_back(node);
        return false;
    });
    return found;
}

std::vector<pugi::xml_node> targetsIn(pugi::xml_node top)
{
    return findAll(top, [](pugi::xml_node node) { return isNamed(node, "p:spTgt"); });
}

// Gives 0 when the target names no shape.
int shapeOf(pugi::xml_node target)
{
    return target.attribute("spid").as_int();
}

// What the effect moves. Its start may hang on another shape; that is none of its targets.
bool isTrigger(pugi::xml_node target)
{
    // The path is p:cond, p:tgtEl, p:spTgt, so a start condition stands two levels above its
    // target.
    return isNamed(target.parent().parent(), "p:cond");
}

// The shape whose click starts the sequence: the first target among its start conditions, or 0 if
// it doesn't start on a shape.
int triggerOf(pugi::xml_node sequence)
{
    for (pugi::xml_node target : targetsIn(sequence.child("p:cTn").child("p:stCondLst")))
        return shapeOf(target);
    return 0;
}

// Main sequence, interactive sequences and media nodes stand side by side in this list. A missing
// level gives a null node, which callers can search without a check.
pugi::xml_node rootChildren(pugi::xml_node timing)
{
    return timing.child("p:tnLst").child("p:par").child("p:cTn").child("p:childTnLst");
}

pugi::xml_node sequenceChildren(pugi::xml_node sequence)
{
    return sequence.child("p:cTn").child("p:childTnLst");
}

pugi::xml_node mainSequence(pugi::xml_node timing)
{
    for (pugi::xml_node sequence : rootChildren(timing).children("p:seq"))
        if (nodeType(sequence) == "mainSeq")
            return sequence;
    return {};
}

// New numbers count on from here. Absurd ones in a file leave no room above them.
int highestNumber(pugi::xml_node timing)
{
    // With the numbers 5, 8 and 2000000000 the result is 8, and the next new number is 9.
    constexpr int absurd = 1000000000;
    int highest = 0;
    timing.find_node([&](pugi::xml_node node) {
        const int number = isNamed(node, "p:cTn") ? node.attribute("id").as_int() : 0;
        if (number < absurd)
            highest = std::max(highest, number);
        return false;
    });
    return highest;
}

// Lists that an edit has emptied go, with what held them, up to the whole timeline.
void removeEmptied(package::Journal& journal, pugi::xml_node list)
{
    // Removing the last effect of a slide empties its step, then the click group, then the
    // sequence. Each turn removes one of them and looks at the list that held it.
    while (isNamed(list, "p:childTnLst") && !list.first_child()) {
        const pugi::xml_node timeNode = list.parent().parent(); // par or seq around the p:cTn
        const pugi::xml_node around = timeNode.parent();
        // The root node is held by p:tnLst. When its list is empty there is nothing left to play,
        // and p:timing goes as a whole.
        if (isNamed(around, "p:tnLst")) {
            journal.remove(around.parent());
            return;
        }
        journal.remove(timeNode);
        list = around;
    }
}

// The first effect after a click is the one that waits for it.
void letFirstEffectWait(package::Journal& journal, pugi::xml_node list)
{
    // A click group is a child of the sequence's list, so p:seq is three levels above it. Where
    // the climb finds no such group, nothing is changed.
    pugi::xml_node clickGroup = list;
    while (clickGroup && !isNamed(clickGroup.parent().parent().parent(), "p:seq"))
        clickGroup = clickGroup.parent();
    if (!isNamed(clickGroup, "p:par"))
        return;
    const pugi::xml_node first = clickGroup.find_node(isEffect);
    // Only a group with a single condition of indefinite delay waits for a click. A second
    // condition lets it start in another way, and its first effect keeps its type.
    const bool waits =
        std::string_view(clickGroup.child("p:cTn").child("p:stCondLst").child("p:cond").attribute("delay").value()) ==
            "indefinite" &&
        !clickGroup.child("p:cTn").child("p:stCondLst").child("p:cond").next_sibling("p:cond");
    if (first && waits && nodeType(first) != "clickEffect")
        journal.setAttribute(first.child("p:cTn"), "nodeType", "clickEffect");
}

// The list is read before the removal, as a removed node has no parent. What is left is then
// either put right or cleared away.
void removeTimeNode(package::Journal& journal, pugi::xml_node timeNode)
{
    const pugi::xml_node list = timeNode.parent();
    journal.remove(timeNode);
    if (list.first_child())
        letFirstEffectWait(journal, list);
    else
        removeEmptied(journal, list);
}

pugi::xml_node ensureMainSequence(package::Journal& journal, pugi::xml_node page)
{
    const pugi::xml_node timing = journal.ensure(page, "p:timing");
    // The list goes in front of anything else in p:timing, because the schema wants p:tnLst before
    // p:bldLst.
    if (!timing.child("p:tnLst"))
        journal.insertXml(timing,
                          "<p:tnLst><p:par><p:cTn id=\"1\" dur=\"indefinite\" restart=\"never\" nodeType=\"tmRoot\">"
                          "<p:childTnLst/></p:cTn></p:par></p:tnLst>",
                          timing.first_child());
    if (pugi::xml_node present = mainSequence(timing))
        return present;
    // Counted after the root has been inserted, so on a new timeline the root has number 1 and the
    // sequence gets 2.
    const std::string number = std::to_string(highestNumber(timing) + 1);
    const pugi::xml_node all = rootChildren(timing);
    return journal.insertXml(
        all,
        "<p:seq concurrent=\"1\" nextAc=\"seek\"><p:cTn id=\"" + number +
            "\" dur=\"indefinite\" nodeType=\"mainSeq\"><p:childTnLst/></p:cTn>"
            "<p:prevCondLst><p:cond evt=\"onPrev\" delay=\"0\"><p:tgtEl><p:sldTgt/></p:tgtEl></p:cond></p:prevCondLst>"
            "<p:nextCondLst><p:cond evt=\"onNext\" delay=\"0\"><p:tgtEl><p:sldTgt/></p:tgtEl></p:cond></p:nextCondLst>"
            "</p:seq>",
        all.first_child());
}

// Effects that waited for a click on a shape that is gone wait for any click now.
void moveToMainSequence(package::Journal& journal, pugi::xml_node page, pugi::xml_node sequence)
{
    // The page may have had only interactive sequences, so the main one is created if needed.
    const pugi::xml_node main = sequenceChildren(ensureMainSequence(journal, page));
    for (pugi::xml_node group = sequenceChildren(sequence).first_child(); group;) {
        // Read before the move, since the group's next sibling is another one afterwards.
        const pugi::xml_node next = group.next_sibling();
        if (pugi::xml_node start = group.child("p:cTn").child("p:stCondLst").child("p:cond"))
            journal.setAttribute(start, "delay", "indefinite");
        journal.move(group, main);
        group = next;
    }
    journal.remove(sequence);
}

} // namespace

// The order of the four passes matters. Effects on the shapes go first; interactive sequences that
// remain then move only effects on other shapes; after that, start conditions that still name a
// gone shape are dropped, and the build list comes last.
void removeEffectsOf(SlideBase& page, const QSet<int>& shapeIds)
{
    package::Journal& journal = page.journal();
    const auto isGone = [&](pugi::xml_node target) { return shapeIds.contains(shapeOf(target)); };
    // Asked anew each time, because a removal may have taken the whole p:timing element along.
    const auto timing = [&] { return page.node().child("p:timing"); };

    // Each removal may take other targets along, so the tree is asked again.
    for (bool again = true; again;) {
        again = false;
        for (pugi::xml_node target : targetsIn(timing())) {
            // A trigger alone doesn't condemn an effect: it may animate a shape that stays.
            if (!isGone(target) || isTrigger(target))
                continue;
            pugi::xml_node timeNode = target;
            // The climb ends at the nearest effect or media node. A target outside of both is left
            // alone.
            while (timeNode && !isEffect(timeNode) && !isMedia(timeNode))
                timeNode = timeNode.parent();
            if (!timeNode)
                continue;
            removeTimeNode(journal, timeNode);
            again = true;
            // Other nodes in the list may have gone with this one, so the list mustn't be used any
            // further.
            break;
        }
    }
    for (bool again = true; again;) {
        again = false;
        for (pugi::xml_node sequence : rootChildren(timing()).children("p:seq"))
            if (nodeType(sequence) == "interactiveSeq" && shapeIds.contains(triggerOf(sequence))) {
                moveToMainSequence(journal, page.node(), sequence);
                again = true;
                break;
            }
    }
    // A condition that is alone takes its list with it, as the schema allows no empty condition
    // list.
    for (pugi::xml_node target : targetsIn(timing()))
        if (isGone(target) && isTrigger(target)) {
            const pugi::xml_node condition = target.parent().parent();
            const pugi::xml_node list = condition.parent();
            journal.remove(list.first_child().next_sibling() ? condition : list);
        }

    const pugi::xml_node builds = timing().child("p:bldLst");
    for (pugi::xml_node build = builds.first_child(); build;) {
        const pugi::xml_node next = build.next_sibling();
        if (isGone(build))
            journal.remove(build);
        build = next;
    }
    if (builds && !builds.first_child())
        journal.remove(builds);
}

// Removes media nodes and the effects that start, pause or stop the media. Other effects on the
// same shape, such as an entrance, stay.
void removePlayback(SlideBase& page, int shapeId)
{
    const auto plays = [&](pugi::xml_node node) {
        const bool isCall =
            isEffect(node) && std::string_view(node.child("p:cTn").attribute("presetClass").value()) == "mediacall";
        if (!isCall && !isMedia(node))
            return false;
        const std::vector<pugi::xml_node> targets = targetsIn(node);
        return std::any_of(targets.begin(), targets.end(),
                           [&](pugi::xml_node target) { return shapeOf(target) == shapeId; });
    };
    // Searches from the page again after each removal. When the last one takes p:timing along, the
    // search on a null node finds nothing and the loop ends.
    while (pugi::xml_node node = page.node().child("p:timing").find_node(plays))
        removeTimeNode(page.journal(), node);
}

// --- copying ---

namespace
{

// Copies are put together beside the document and enter it whole.
class Copier
{
public:
    // Each pair has a shape's id in the source and the id of its copy. The pairs are kept by
    // reference for their order, so they must outlive the copier; the hash serves the lookups.
    Copier(pugi::xml_node source, package::Part* home, SlideBase& target, const QVector<QPair<int, int>>& ids)
        : m_source(source)
        , m_home(home)
        , m_target(target)
        , m_order(ids)
    {
        for (const QPair<int, int>& pair : ids)
            m_ids.insert(pair.first, pair.second);
    }

    // Media nodes and sequences started by a copied shape are taken whole. From other sequences,
    // effects are picked one by one and join the main sequence of the target.
    void run()
    {
        std::vector<pugi::xml_node> free;
        std::vector<pugi::xml_node> whole;
        for (pugi::xml_node child : rootChildren(m_source).children()) {
            if (isMedia(child) && concernsCopies(child))
                whole.push_back(child);
            else if (nodeType(child) == "interactiveSeq" && m_ids.contains(triggerOf(child)) && hasCopiedEffect(child))
                whole.push_back(child);
            else if (isNamed(child, "p:seq"))
                for (pugi::xml_node effect : findAll(child, isEffect))
                    if (concernsCopies(effect))
                        free.push_back(effect);
        }
        // Effects follow the order of the copied shapes. The sort is stable, so effects of the
        // same shape keep their order in time.
        std::stable_sort(free.begin(), free.end(),
                         [&](pugi::xml_node a, pugi::xml_node b) { return position(a) < position(b); });

        // Entering creates a main sequence, which a page shouldn't get when there is nothing to
        // copy.
        if (!free.empty() || !whole.empty())
            enter(free, whole);
        copyBuilds();
    }

private:
    // True if the node has targets besides triggers and each of them is copied. An effect on one
    // copied and one other shape is left out.
    bool concernsCopies(pugi::xml_node node) const
    {
        bool any = false;
        for (pugi::xml_node target : targetsIn(node)) {
            if (isTrigger(target))
                continue;
            any = true;
            if (!m_ids.contains(shapeOf(target)))
                return false;
        }
        return any;
    }

    bool hasCopiedEffect(pugi::xml_node sequence) const
    {
        const std::vector<pugi::xml_node> effects = findAll(sequence, isEffect);
        return std::any_of(effects.begin(), effects.end(), [&](pugi::xml_node one) { return concernsCopies(one); });
    }

    // The place in the list of pairs of the first known shape that the effect moves. Without one,
    // the effect sorts to the end.
    int position(pugi::xml_node effect) const
    {
        for (pugi::xml_node target : targetsIn(effect))
            if (!isTrigger(target))
                for (int at = 0; at < m_order.size(); ++at)
                    if (m_order[at].first == shapeOf(target))
                        return at;
        return m_order.size();
    }

    // Each effect gets its own place after a click; one that ran with or after another does so again.
    void append(pugi::xml_document& groups, pugi::xml_node effect)
    {
        const std::string_view type = nodeType(effect);
        // A click effect opens a new group; others join the last one. The first effect of all has
        // no group to join and opens one whatever its type.
        pugi::xml_node group = type == "clickEffect" ? pugi::xml_node() : groups.last_child();
        const bool isFirst = !group;
        if (isFirst)
            group = newPar(groups, "indefinite");
        const pugi::xml_node steps = group.child("p:cTn").child("p:childTnLst");
        pugi::xml_node step = steps.last_child();
        // An effect that runs after another opens a step of its own. If the first step starts at 0
        // and its longest node has delay 500 and duration 1000, the new one gets the delay 1500.
        if (!step || type == "afterEffect")
            step = newPar(steps, std::to_string(step ? endOf(step) : 0));
        const pugi::xml_node copy = step.child("p:cTn").child("p:childTnLst").append_copy(effect);
        // An effect that ran with or after another may now stand first in its group, and there it
        // is the one that waits for the click.
        if (isFirst)
            copy.child("p:cTn").attribute("nodeType").set_value("clickEffect");
        adopt(copy);
    }

    pugi::xml_node newPar(pugi::xml_node parent, const std::string& delay)
    {
        pugi::xml_node par = parent.append_child("p:par");
        pugi::xml_node node = par.append_child("p:cTn");
        node.append_attribute("id").set_value(++m_number);
        node.append_attribute("fill").set_value("hold");
        node.append_child("p:stCondLst").append_child("p:cond").append_attribute("delay").set_value(delay.c_str());
        node.append_child("p:childTnLst");
        return par;
    }

    // Milliseconds from the start of the click group to the end of the longest effect in the step.
    static int endOf(pugi::xml_node step)
    {
        static constexpr int day = 86400000;
        // "indefinite" reads as 0. The limit of one day keeps the sums small: three days are
        // 259200000, which fits an int.
        const auto milliseconds = [](pugi::xml_attribute time) { return std::clamp(time.as_int(), 0, day); };
        const auto delayOf = [&](pugi::xml_node node) {
            return milliseconds(node.child("p:stCondLst").child("p:cond").attribute("delay"));
        };
        int longest = 0;
        for (pugi::xml_node node : findAll(step, [](pugi::xml_node one) { return isNamed(one, "p:cTn"); }))
            longest = std::max(longest, delayOf(node) + milliseconds(node.attribute("dur")));
        return delayOf(step.child("p:cTn")) + longest;
    }

    // New numbers, new targets; what names neither copies nor their triggers goes.
    void adopt(pugi::xml_node copy)
    {
        // A sequence copied whole may hold effects on shapes that weren't copied. They go before
        // the targets are looked at.
        if (isNamed(copy, "p:seq"))
            for (pugi::xml_node effect : findAll(copy, isEffect))
                if (!concernsCopies(effect))
                    dropFromCopy(effect);
        QHash<int, int> numbers;
        copy.find_node([&](pugi::xml_node node) {
            if (isNamed(node, "p:cTn"))
                renumber(node, numbers);
            return false;
        });
        // Each target is rewritten once. With the pairs 3 to 4 and 4 to 3, none is translated
        // twice. A trigger outside the copies loses its condition.
        for (pugi::xml_node target : targetsIn(copy)) {
            if (m_ids.contains(shapeOf(target)))
                target.attribute("spid").set_value(m_ids.value(shapeOf(target)));
            else if (pugi::xml_node condition = target.parent().parent(); isTrigger(target))
                condition.parent().remove_child(condition);
        }
        // References to other time nodes are translated last, when the table of old and new
        // numbers is complete.
        for (pugi::xml_node other : findAll(copy, [](pugi::xml_node node) { return isNamed(node, "p:tn"); }))
            if (numbers.contains(other.attribute("val").as_int()))
                other.attribute("val").set_value(numbers.value(other.attribute("val").as_int()));
    }

    static void dropFromCopy(pugi::xml_node timeNode)
    {
        pugi::xml_node list = timeNode.parent();
        list.remove_child(timeNode);
        // Emptied steps and groups go as well, but the climb stops below the sequence itself.
        if (!list.first_child() && isNamed(list.parent().parent(), "p:par"))
            dropFromCopy(list.parent().parent());
    }

    void renumber(pugi::xml_node node, QHash<int, int>& numbers)
    {
        pugi::xml_attribute id = node.attribute("id");
        if (!id)
            return;
        numbers.insert(id.as_int(), ++m_number);
        id.set_value(m_number);
    }

    void enter(const std::vector<pugi::xml_node>& free, const std::vector<pugi::xml_node>& whole)
    {
        package::Journal& journal = m_target.journal();
        // The sequence has to exist before the highest number is read, so that its own number is
        // counted.
        const pugi::xml_node sequence = ensureMainSequence(journal, m_target.node());
        const pugi::xml_node timing = m_target.node().child("p:timing");
        m_number = highestNumber(timing);

        pugi::xml_document groups;
        for (pugi::xml_node effect : free)
            append(groups, effect);
        for (pugi::xml_node group : groups.children())
            journal.insertCopy(sequenceChildren(sequence), group, {}, m_home);
        pugi::xml_document others;
        for (pugi::xml_node node : whole)
            adopt(others.append_copy(node));
        for (pugi::xml_node other : others.children())
            journal.insertCopy(rootChildren(timing), other, {}, m_home);
        // If only whole nodes were copied, a main sequence made just for this call is empty and
        // goes again. By now the root has those nodes, so the timeline itself stays.
        removeEmptied(journal, sequenceChildren(sequence));
    }

    void copyBuilds()
    {
        for (pugi::xml_node build : m_source.child("p:bldLst").children()) {
            if (!m_ids.contains(shapeOf(build)))
                continue;
            package::Journal& journal = m_target.journal();
            const pugi::xml_node timing = m_target.node().child("p:timing");
            // A target without a timeline gets no build list.
            if (!timing)
                return;
            const pugi::xml_node copy = journal.insertCopy(journal.ensure(timing, "p:bldLst"), build);
            // The copy still names the source shape until this line.
            journal.setAttribute(copy, "spid", static_cast<long long>(m_ids.value(shapeOf(build))));
        }
    }

    pugi::xml_node m_source;
    package::Part* m_home; // has the sounds that effects play
    SlideBase& m_target;
    const QVector<QPair<int, int>>& m_order;
    QHash<int, int> m_ids;
    // The last number given out; enter() sets it to the highest one on the target page.
    int m_number = 0;
};

} // namespace

void copyEffects(const SlideBase& source, SlideBase& target, const QVector<QPair<int, int>>& ids)
{
    // The source may be the target: what is copied is settled before anything is added.
    pugi::xml_document snapshot;
    const pugi::xml_node timing = source.node().child("p:timing");
    if (timing && !ids.isEmpty())
        Copier(snapshot.append_copy(timing), source.part(), target, ids).run();
}

} // namespace animation
