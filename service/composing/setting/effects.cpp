/*
 * Hands animations on from shapes that are gone to the shapes that took over their paragraphs, and
 * drops those without an heir. `passEffects` builds an `EffectPasser` per timing tree; its `run`
 * first passes whole effects, then settles leftover targets, clears emptied containers and last
 * brings the build list in line. `letEnterWith` uses the same class just to copy an entrance for
 * one more shape. The ids on the slide are read once, on construction, so new shapes must be in
 * the slide before either function is called.
 */
#include "service/composing/setting/effects.h"

#include "service/package/markup.h"

#include <QSet>

namespace
{

// Paragraphs count from 0 and the range includes both ends: {7} is shape 7 as a whole, {7, 1, 2}
// its second and third paragraph.
struct Target {
    int shape = 0;
    int first = -1; // paragraph; -1 for the whole shape
    int last = -1;
};

// Copies the hits in document order, so that callers can insert and remove nodes while they loop.
std::vector<pugi::xml_node> select(const pugi::xml_node& node, const char* path)
{
    std::vector<pugi::xml_node> nodes;
    pugi::xpath_node_set found = node.select_nodes(path);
    found.sort();
    for (const pugi::xpath_node& one : found)
        nodes.push_back(one.node());
    return nodes;
}

class EffectPasser
{
public:
    EffectPasser(const pugi::xml_node& slide, const pugi::xml_node& timing, const Heirs& heirs)
        : m_timing(timing)
        , m_heirs(heirs)
    {
        for (const pugi::xml_node identity : descendants(slide.child("p:cSld"), "p:cNvPr"))
            m_present.insert(identity.attribute("id").as_int());
        // Copied effects are numbered on from here, since the ids of time nodes must not repeat
        // within a timing.
        for (const pugi::xml_node node : descendants(timing, "p:cTn"))
            m_lastId = std::max(m_lastId, node.attribute("id").as_int());
    }

    // False when nothing is left.
    bool run()
    {
        // Asked before anything changes: a timing without lost targets keeps even its empty
        // containers.
        const std::vector<pugi::xml_node> targets = descendants(m_timing, "p:spTgt");
        const bool isTouched = std::any_of(targets.begin(), targets.end(), [&](auto& one) { return isLost(one); });
        for (const pugi::xml_node& effect : select(m_timing, ".//p:par[p:cTn/@presetClass]"))
            pass(effect);
        // Left over are triggers and further targets within an effect, as `pass` looks at the
        // first one only. Each round searches anew because a removal may take other targets along.
        while (const pugi::xml_node trigger =
                   m_timing.find_node([&](auto& one) { return is(one, "p:spTgt") && isLost(one); }))
            passOrRemove(trigger);
        if (isTouched)
            removeWhatIsEmpty();
        tidyBuildList();
        return m_timing.child("p:tnLst").first_child();
    }

    void addTo(const QSet<int>& others, int shape)
    {
        for (const pugi::xml_node& effect : select(m_timing, ".//p:par[p:cTn/@presetClass='entr']")) {
            const std::vector<pugi::xml_node> targets = descendants(effect, "p:spTgt");
            if (targets.empty() || !others.contains(targets.front().attribute("spid").as_int()))
                continue;
            const pugi::xml_node copy = copyOf(effect);
            copy.child("p:cTn").remove_child("p:iterate"); // letter by letter
            set(copy.child("p:cTn"), "grpId", 0);
            // Must follow the change of `grpId`, which `aim` reads to note a build of the whole
            // shape in group 0.
            aim(copy, {shape});
            return tidyBuildList();
        }
    }

private:
    bool isLost(const pugi::xml_node& node) const { return !m_present.contains(node.attribute("spid").as_int()); }

    // Compares the former shape, and the paragraph range if there is one, with the heirs' texts
    // and joins neighbours in the same shape. Where the text went to paragraphs 0 to 2 of shape 7
    // and then to paragraph 0 of shape 8, this gives {7, 0, 2} and {8, 0, 0}. A target that means
    // only the background has no heirs.
    QVector<Target> heirsOf(const pugi::xml_node& target) const
    {
        const pugi::xml_node range = target.child("p:txEl").child("p:pRg");
        const auto isMeant = [&](const Heirs::Text& text) {
            return text.formerShape == target.attribute("spid").as_int() &&
                   (!range || (range.attribute("st").as_int() <= text.formerParagraph &&
                               text.formerParagraph <= range.attribute("end").as_int()));
        };
        QVector<Target> heirs;
        for (const Heirs::Text& text : m_heirs.texts) {
            if (!isMeant(text) || target.child("p:bg"))
                continue;
            if (heirs.isEmpty() || heirs.last().shape != text.shape)
                heirs.append({text.shape, text.paragraph});
            heirs.last().last = text.paragraph;
        }
        // The count is taken beforehand because companions are appended to the same list and have
        // no heirs of their own to look up.
        for (int i = 0, count = heirs.size(); i < count; ++i) {
            const Target heir = heirs[i];
            // A range that covers all paragraphs known for its shape becomes the whole shape.
            if (std::all_of(m_heirs.texts.begin(), m_heirs.texts.end(), [&](const Heirs::Text& text) {
                    return text.shape != heir.shape || (heir.first <= text.paragraph && text.paragraph <= heir.last);
                }))
                heirs[i] = {heir.shape};
            // Companions come along with paragraph 0, so that ranges further down don't bring them
            // in again.
            for (const int companion : heir.first == 0 ? m_heirs.companions.value(heir.shape) : QVector<int>())
                heirs.append({companion});
        }
        return heirs;
    }

    void aim(const pugi::xml_node& effect, const Target& heir)
    {
        for (pugi::xml_node target : descendants(effect, "p:spTgt")) {
            target.remove_children();
            set(target, "spid", heir.shape);
            if (heir.first >= 0)
                appendMarkup(target,
                             QString("<p:txEl><p:pRg st=\"%1\" end=\"%2\"/></p:txEl>").arg(heir.first).arg(heir.last));
        }
        // One range of paragraphs is enough to have the shape built by paragraphs, even if another
        // effect of the group means all of it.
        if (const pugi::xml_attribute group = effect.child("p:cTn").attribute("grpId"))
            m_builds[{heir.shape, group.as_int()}] |= heir.first >= 0;
    }

    // It plays with the other.
    pugi::xml_node copyOf(const pugi::xml_node& effect)
    {
        const pugi::xml_node copy = effect.parent().insert_copy_after(effect, effect);
        set(copy.child("p:cTn"), "nodeType", "withEffect");
        // References inside the copy follow the new ids; those to nodes outside stay. With 20 as
        // the highest id, nodes 5 and 6 become 21 and 22, a reference to 6 becomes 22, and one to
        // 3 remains 3.
        QHash<int, int> ids;
        for (const pugi::xml_node node : descendants(copy, "p:cTn"))
            set(node, "id", ids[node.attribute("id").as_int()] = ++m_lastId);
        for (const pugi::xml_node reference : descendants(copy, "p:tn"))
            set(reference, "val", ids.value(reference.attribute("val").as_int(), reference.attribute("val").as_int()));
        return copy;
    }

    // One effect becomes several that play together.
    void pass(pugi::xml_node effect)
    {
        const std::vector<pugi::xml_node> targets = descendants(effect, "p:spTgt");
        if (targets.empty() || !isLost(targets.front()))
            return;
        const QVector<Target> heirs = heirsOf(targets.front());
        // Backwards, because each copy lands directly behind the effect: for heirs A, B and C, C
        // is inserted first, then B before it, and the effect itself goes to A.
        for (int i = heirs.size() - 1; i > 0; --i) {
            aim(copyOf(effect), heirs[i]);
        }
        if (!heirs.isEmpty())
            return aim(effect, heirs.first());
        // What played with it now begins its click.
        const pugi::xml_node next = effect.next_sibling().child("p:cTn");
        if (next && !effect.previous_sibling())
            set(next, "nodeType", effect.child("p:cTn").attribute("nodeType").as_string("withEffect"));
        effect.parent().remove_child(effect);
    }

    // Without an heir it climbs to the node that stands directly in a list of time nodes and
    // removes that as a whole, so that no behaviour stays behind without its target.
    void passOrRemove(pugi::xml_node target)
    {
        if (const QVector<Target> heirs = heirsOf(target); !heirs.isEmpty()) {
            target.remove_children();
            return set(target, "spid", heirs.first().shape);
        }
        while (target.parent() != m_timing && !is(target.parent(), "p:childTnLst") && !is(target.parent(), "p:tnLst"))
            target = target.parent();
        target.parent().remove_child(target);
    }

    // One at a time, since a removal can empty the list above. If this reaches the root time node,
    // `run` returns false and the timing goes.
    void removeWhatIsEmpty()
    {
        while (const pugi::xml_node empty = m_timing.select_node(".//*[p:cTn/p:childTnLst[not(*)]]").node())
            empty.parent().remove_child(empty);
    }

    void tidyBuildList()
    {
        pugi::xml_node list = m_timing.child("p:bldLst");
        for (const pugi::xml_node& entry : select(list, "*"))
            if (isLost(entry))
                list.remove_child(entry);
        for (const auto& [key, byParagraph] : m_builds) {
            // The format wants the build list right behind the time nodes.
            if (!list)
                list = m_timing.insert_child_after("p:bldLst", m_timing.child("p:tnLst"));
            appendMarkup(list, QString("<p:bldP spid=\"%1\" grpId=\"%2\" %3/>")
                                   .arg(key.first)
                                   .arg(key.second)
                                   .arg(byParagraph ? "uiExpand=\"1\" build=\"p\"" : "animBg=\"1\""));
        }
        if (!list.first_child())
            m_timing.remove_child(list);
    }

    pugi::xml_node m_timing;
    // A reference only, so the heirs must outlive the passer. The temporary in `letEnterWith`
    // lasts until its statement ends.
    const Heirs& m_heirs;
    QSet<int> m_present;
    int m_lastId = 0;
    std::map<std::pair<int, int>, bool> m_builds; // by shape and group: whether by paragraphs
};

} // namespace

void passEffects(pugi::xml_node slide, const Heirs& heirs)
{
    for (const pugi::xml_node timing : descendants(slide, "p:timing"))
        if (timing.child("p:tnLst") && !EffectPasser(slide, timing, heirs).run())
            timing.parent().remove_child(timing);
}

void letEnterWith(const pugi::xml_node& slide, int shape, const QSet<int>& others)
{
    for (const pugi::xml_node timing : descendants(slide, "p:timing"))
        EffectPasser(slide, timing, {}).addTo(others, shape);
}
