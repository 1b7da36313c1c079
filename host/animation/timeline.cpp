/*
 * Reads and edits a slide's effects directly in its timing XML. A sequence keeps no list: it looks
 * up its node again on each call, so it stays usable while effects come and go. Edits check their
 * arguments first and then change the tree inside one call of the transaction tool, so that undo
 * can take them back. New and copied effects are both built in a document of their own and meet in
 * add, which creates the sequence when it isn't there yet.
 */
#include "host/animation/timeline.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>

using namespace animation;

namespace
{

// Stands for a sequence as long as it is in the file.
class SequenceObject : public AbstractModel
{
public:
    SequenceObject(_Presentation& presentation, pugi::xml_node node)
        : AbstractModel(presentation, node)
    {
    }
};

} // namespace

// --- sequences ---

bool AnimationSequence::operator==(const AnimationSequence& other) const
{
    // Main sequences of one slide are equal even while neither has a node. Others are compared by
    // node too, because one shape can start several.
    return m_slide == other.m_slide && m_trigger == other.m_trigger && (isMain() || node() == other.node());
}

pugi::xml_node AnimationSequence::node() const
{
    if (!m_slide || m_slide->isFree())
        return {};
    if (isMain())
        return mainSequenceOf(*m_slide);
    // The exact sequence comes first. Once it has left the file, the first one that the same shape
    // starts takes its place.
    if (m_known && !m_known->isFree())
        return m_known->node();
    for (pugi::xml_node sequence : clickSequencesOf(*m_slide))
        if (triggerShapeOf(sequence) == m_trigger)
            return sequence;
    return {};
}

// Writes to the tree when the sequence is missing, so it belongs inside a change, as in add.
pugi::xml_node AnimationSequence::ensureNode()
{
    if (pugi::xml_node present = node())
        return present;
    TimingTree tree(*m_slide);
    return isMain() ? tree.ensureMainSequence() : tree.addClickSequence(m_trigger);
}

Shape* AnimationSequence::triggerShape() const
{
    // The trigger is tested first: it is 0 in a sequence of nothing, whose slide is null.
    return m_trigger > 0 && !m_slide->isFree() ? m_slide->shapes().findById(m_trigger) : nullptr;
}

int AnimationSequence::count() const
{
    return int(effectsIn(node()).size());
}

AnimationEffect* AnimationSequence::item(int index) const
{
    // Collects the effects anew on each call, so effects() is the cheaper way through all of them.
    // Without a node the list is empty and the slide isn't touched.
    const std::vector<pugi::xml_node> all = effectsIn(node());
    return index >= 0 && index < int(all.size()) ? AnimationEffect::of(*m_slide, all[size_t(index)]) : nullptr;
}

std::vector<AnimationEffect*> AnimationSequence::effects() const
{
    std::vector<AnimationEffect*> found;
    for (pugi::xml_node effect : effectsIn(node()))
        found.push_back(AnimationEffect::of(*m_slide, effect));
    return found;
}

HRESULT AnimationSequence::remove(AnimationEffect& effect)
{
    if (!m_slide || m_slide->isFree() || effect.isFree())
        return E_FAIL;
    const std::vector<pugi::xml_node> all = effectsIn(node());
    // An effect of another sequence is refused, even when it is on the same slide.
    if (std::find(all.begin(), all.end(), effect.node()) == all.end())
        return E_INVALIDARG;
    return m_slide->presentation().transactionTool().change([&] {
        TimingTree(*m_slide).remove(effect.node());
        return S_OK;
    });
}

HRESULT AnimationSequence::move(int from, int to)
{
    if (!m_slide || m_slide->isFree())
        return E_FAIL;
    const std::vector<pugi::xml_node> all = effectsIn(node());
    const int count = int(all.size());
    if (from < 0 || from >= count || to < 0 || to >= count)
        return E_INVALIDARG;
    // Nothing is written and no undo step is asked for.
    if (from == to)
        return S_FALSE;
    return m_slide->presentation().transactionTool().change([&] {
        // The target index counts with the effect already taken out, but the tree wants the one to
        // insert before. Of four effects, moving 0 to 2 inserts before 3, moving 0 to 3 gives 4
        // and so a null node for the end, and moving 3 to 0 inserts before 0.
        const int before = to > from ? to + 1 : to;
        TimingTree(*m_slide).move(all[size_t(from)], before < count ? all[size_t(before)] : pugi::xml_node());
        return S_OK;
    });
}

AnimationEffect* AnimationSequence::add(pugi::xml_node effect, int position, package::Part* home)
{
    pugi::xml_node added;
    const HRESULT code = m_slide->presentation().transactionTool().change([&] {
        // Creating the sequence and filling it are one change, so undo doesn't leave an empty
        // sequence behind.
        const pugi::xml_node sequence = ensureNode();
        TimingTree tree(*m_slide);
        tree.enterBuild(effect);
        added = tree.add(sequence, effect, position, home);
        // A null node becomes a failure of the whole change, and the caller gets null.
        return added ? S_OK : E_FAIL;
    });
    return succeeded(code) ? AnimationEffect::of(*m_slide, added) : nullptr;
}

AnimationEffect* AnimationSequence::addEffect(Shape& target, EffectType type, EffectClass effectClass, int position)
{
    const std::string xml = presetXml(type, effectClass, target.id());
    if (!m_slide || m_slide->isFree() || target.isFree() || &target.page() != m_slide || xml.empty())
        return nullptr;
    // Owns the node that goes to add, so it has to live until that returns.
    pugi::xml_document built;
    built.load_string(xml.c_str());
    return add(built.first_child(), position, nullptr);
}

AnimationEffect* AnimationSequence::copyEffect(const AnimationEffect& source, Shape& target,
                                               std::optional<Trigger> trigger, int position, int paragraph)
{
    if (!m_slide || m_slide->isFree() || target.isFree() || &target.page() != m_slide || source.isFree())
        return nullptr;
    pugi::xml_document built;
    // Target, paragraph and trigger are set on this copy; the source stays as it is, also when it
    // belongs to another presentation.
    pugi::xml_node copy = built.append_copy(source.node());
    const bool staysOnShape = source.target() == &target;
    // On the same shape the targets stay untouched, with any paragraph they name. A paragraph
    // asked for is aimed at afterwards, on the new target.
    if (!staysOnShape)
        TimingTree::setTarget(copy, targetShapeOf(copy), target.id());
    if (paragraph >= 0)
        TimingTree::aimAtParagraph(copy, paragraph);
    if (trigger)
        TimingTree::setTriggerOf(copy, *trigger);
    return add(copy, position, source.page().part());
}

// --- the timeline ---

int Timeline::mainSequenceCount() const
{
    return m_slide.isFree() ? 0 : int(effectsIn(mainSequenceOf(m_slide)).size());
}

int Timeline::interactiveSequenceCount() const
{
    return m_slide.isFree() ? 0 : int(clickSequencesOf(m_slide).size());
}

bool Timeline::animates(int shapeId) const
{
    if (m_slide.isFree())
        return false;
    // Searches the timing of the whole slide, not just the main sequence.
    const std::vector<pugi::xml_node> targets = targetsIn(timingOf(m_slide));
    return std::any_of(targets.begin(), targets.end(),
                       [&](pugi::xml_node target) { return shapeOf(target) == shapeId; });
}

AnimationSequence Timeline::mainSequence() const
{
    return {m_slide, 0};
}

AnimationSequence Timeline::sequenceAt(int index) const
{
    if (m_slide.isFree())
        return {};
    const std::vector<pugi::xml_node> all = clickSequencesOf(m_slide);
    if (index < 0 || index >= int(all.size()))
        return {};
    const pugi::xml_node node = all[size_t(index)];
    const int trigger = triggerShapeOf(node);
    // A trigger that names no shape becomes −1, since 0 would turn this into the main sequence.
    // The object for the node lets the value find exactly this sequence again.
    return {m_slide, trigger > 0 ? trigger : -1, m_slide.presentation().models().obtain<SequenceObject>(node, [&] {
                return std::make_unique<SequenceObject>(m_slide.presentation(), node);
            })};
}

AnimationSequence Timeline::sequenceOf(const Shape& trigger) const
{
    // The sequence needn't exist yet: it may have no effects, and the first one added creates it.
    return m_slide.isFree() || &trigger.page() != &m_slide ? AnimationSequence()
                                                           : AnimationSequence(m_slide, trigger.id());
}

HRESULT Timeline::removeSequence(const AnimationSequence& sequence)
{
    if (m_slide.isFree() || sequence.slide() != &m_slide)
        return E_FAIL;
    const pugi::xml_node node = sequence.node();
    // A sequence without effects has no node, so there is nothing to remove.
    if (!node)
        return S_FALSE;
    return m_slide.presentation().transactionTool().change([&] {
        TimingTree(m_slide).removeSequence(node);
        return S_OK;
    });
}

void Timeline::beginUpdate()
{
    // Holds back the whole presentation, not just this slide; each call needs its endUpdate.
    m_slide.presentation().beginBulk();
}

void Timeline::endUpdate()
{
    m_slide.presentation().endBulk();
}
