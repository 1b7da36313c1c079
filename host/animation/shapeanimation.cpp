/*
 * Keeps the timing tree of a slide in step with its shapes: it takes out what refers to removed
 * shapes and carries effects over to copied ones. Removal gathers the nodes first, then takes them
 * out, and after that mends triggers, start conditions and the list of builds. Copying works from
 * a snapshot of the source's timing: a Copier picks the effects, gives each copy its new targets
 * in a small document of its own and only then adds it to the target slide.
 */
#include "host/animation/shapeanimation.h"

#include "host/animation/timingtree.h"
#include "host/document/presentation.h"
#include "host/package/journal.h"

#include <algorithm>

namespace animation
{

namespace
{

// Effects that waited for a click on a shape that is gone wait for any click now.
void moveToMainSequence(SlideBase& page, pugi::xml_node sequence)
{
    TimingTree tree(page);
    const pugi::xml_node main = tree.ensureMainSequence();
    for (pugi::xml_node effect : effectsIn(sequence))
        tree.add(main, effect);
    page.journal().remove(sequence); // its effects are still in the list of builds
}

// The effect, film or sound around a target; null for what starts one.
pugi::xml_node movedBy(pugi::xml_node target)
{
    // A start condition only names the shape that sets something off, so it yields null here and
    // is dealt with apart. Other targets lead upwards to the nearest effect or media node, or to
    // null at the top.
    pugi::xml_node node = isStartCondition(target) ? pugi::xml_node() : target;
    while (node && !isEffect(node) && !isMedia(node))
        node = node.parent();
    return node;
}

} // namespace

void removeEffectsOf(SlideBase& page, const QSet<int>& shapeIds)
{
    package::Journal& journal = page.journal();
    const auto isGone = [&](pugi::xml_node target) { return shapeIds.contains(shapeOf(target)); };

    std::vector<pugi::xml_node> gone;
    for (pugi::xml_node target : targetsIn(timingOf(page)))
        if (isGone(target))
            if (pugi::xml_node node = movedBy(target); node && (gone.empty() || gone.back() != node))
                gone.push_back(node);
    for (pugi::xml_node node : gone)
        TimingTree(page).remove(node);

    // Effects on the removed shapes are out by now, so those that move to the main sequence belong
    // to other shapes.
    for (pugi::xml_node sequence : clickSequencesOf(page))
        if (shapeIds.contains(triggerShapeOf(sequence)))
            moveToMainSequence(page, sequence);
    for (pugi::xml_node target : targetsIn(timingOf(page)))
        if (isGone(target) && isStartCondition(target)) {
            const pugi::xml_node condition = target.parent().parent();
            const pugi::xml_node list = condition.parent();
            // With two conditions in the list only this one goes; when it is the only one, the
            // list goes with it and no empty list stays behind.
            journal.remove(list.first_child().next_sibling() ? condition : list);
        }

    const pugi::xml_node builds = timingOf(page).child("p:bldLst");
    for (pugi::xml_node build = builds.first_child(); build;) {
        // Taken before the removal, since a removed node no longer leads to its sibling.
        const pugi::xml_node next = build.next_sibling();
        if (isGone(build))
            journal.remove(build);
        build = next;
    }
    if (builds && !builds.first_child())
        journal.remove(builds);
}

void removePlayback(SlideBase& page, int shapeId)
{
    std::vector<pugi::xml_node> gone;
    for (pugi::xml_node target : targetsIn(timingOf(page)))
        if (shapeOf(target) == shapeId)
            if (pugi::xml_node node = movedBy(target); node && (isMedia(node) || isMediaCall(node)))
                gone.push_back(node);
    for (pugi::xml_node node : gone)
        TimingTree(page).remove(node);
}

// --- copying ---

namespace
{

// Copies are put together beside the document and enter it whole.
class Copier
{
public:
    // Keeps the pairs twice: the hash finds the copy of a source id, the list gives position() the
    // order. The list is only referred to and must outlive the Copier.
    Copier(pugi::xml_node source, package::Part* home, SlideBase& target, const QVector<QPair<int, int>>& ids)
        : m_source(source)
        , m_home(home)
        , m_target(target)
        , m_order(ids)
    {
        for (const QPair<int, int>& pair : ids)
            m_ids.insert(pair.first, pair.second);
    }

    void run()
    {
        std::vector<pugi::xml_node> free;
        std::vector<pugi::xml_node> whole;
        // Media nodes and sequences whose trigger shape was copied too are taken whole. From all
        // other sequences the effects are picked one by one and join the main sequence, which is
        // how an effect loses a trigger that wasn't copied.
        for (pugi::xml_node child : rootListOf(m_source).children()) {
            const int trigger = triggerShapeOf(child);
            if (isMedia(child) && concernsCopies(child))
                whole.push_back(child);
            else if (trigger > 0 && m_ids.contains(trigger) && hasCopiedEffect(child))
                whole.push_back(child);
            else if (!isMedia(child))
                for (pugi::xml_node effect : effectsIn(child))
                    if (concernsCopies(effect))
                        free.push_back(effect);
        }
        // Sorted by the order of the pairs: with 7 before 4 in the list, effects of shape 7 come
        // first even if they played later. A stable sort keeps the effects of one shape in their
        // old order.
        std::stable_sort(free.begin(), free.end(),
                         [&](pugi::xml_node a, pugi::xml_node b) { return position(a) < position(b); });

        TimingTree tree(m_target);
        if (!free.empty()) {
            const pugi::xml_node sequence = tree.ensureMainSequence();
            for (pugi::xml_node effect : free) {
                pugi::xml_document built;
                pugi::xml_node copy = built.append_copy(effect);
                // The ids change while the copy is still outside the slide, so the target's timing
                // doesn't hold ids of the source in between.
                adopt(copy);
                tree.add(sequence, copy, -1, m_home);
            }
        }
        for (pugi::xml_node node : whole) {
            pugi::xml_document built;
            pugi::xml_node copy = built.append_copy(node);
            adopt(copy);
            const pugi::xml_node all = tree.ensureRootList();
            tree.giveNumbers(built);
            m_target.journal().insertCopy(all, copy, {}, m_home);
        }
        copyBuilds();
    }

private:
    bool concernsCopies(pugi::xml_node node) const
    {
        // True only if each shape it acts on was copied: with only shape 4 copied, an effect on 4
        // and 5 stays out. Start conditions don't count, and a node without other targets gives
        // false.
        bool any = false;
        for (pugi::xml_node target : targetsIn(node)) {
            if (isStartCondition(target))
                continue;
            any = true;
            if (!m_ids.contains(shapeOf(target)))
                return false;
        }
        return any;
    }

    bool hasCopiedEffect(pugi::xml_node sequence) const
    {
        const std::vector<pugi::xml_node> effects = effectsIn(sequence);
        return std::any_of(effects.begin(), effects.end(), [&](pugi::xml_node one) { return concernsCopies(one); });
    }

    int position(pugi::xml_node effect) const
    {
        for (int at = 0; at < m_order.size(); ++at)
            if (m_order[at].first == targetShapeOf(effect))
                return at;
        return m_order.size();
    }

    // New targets; what names neither copies nor their triggers goes.
    void adopt(pugi::xml_node copy)
    {
        // A sequence taken whole can also hold effects on shapes that weren't copied. They go
        // first, so the loop below meets only targets that have a copy, or start conditions.
        if (!isEffect(copy))
            for (pugi::xml_node effect : effectsIn(copy))
                if (!concernsCopies(effect))
                    dropFromCopy(effect);
        for (pugi::xml_node target : targetsIn(copy)) {
            if (m_ids.contains(shapeOf(target)))
                target.attribute("spid").set_value(m_ids.value(shapeOf(target)));
            else if (pugi::xml_node condition = target.parent().parent(); isStartCondition(target))
                condition.parent().remove_child(condition);
        }
    }

    static void dropFromCopy(pugi::xml_node timeNode)
    {
        pugi::xml_node list = timeNode.parent();
        list.remove_child(timeNode);
        // A list left empty takes its p:par with it, and so on upwards. The climb ends at a list
        // that still has children or whose owner isn't a p:par, such as the sequence itself.
        if (!list.first_child() && std::string_view(list.parent().parent().name()) == "p:par")
            dropFromCopy(list.parent().parent());
    }

    void copyBuilds()
    {
        for (pugi::xml_node build : m_source.child("p:bldLst").children())
            if (m_ids.contains(shapeOf(build)))
                TimingTree(m_target).copyBuild(build, m_ids.value(shapeOf(build)));
    }

    pugi::xml_node m_source;
    package::Part* m_home; // has the sounds that effects play
    SlideBase& m_target;
    const QVector<QPair<int, int>>& m_order;
    QHash<int, int> m_ids;
};

} // namespace

void copyEffects(const SlideBase& source, SlideBase& target, const QVector<QPair<int, int>>& ids)
{
    // The source may be the target: what is copied is settled before anything is added.
    pugi::xml_document snapshot;
    const pugi::xml_node timing = timingOf(source);
    // The Copier holds nodes of the snapshot and a reference to the ids; both outlive it, as it
    // exists only for this statement.
    if (timing && !ids.isEmpty())
        Copier(snapshot.append_copy(timing), source.part(), target, ids).run();
}

} // namespace animation
