/*
 * Answers questions about a slide's animations straight from its timing tree, with nothing kept
 * between calls. A deleted slide or one without timing gives a null node, in which the loops and
 * the search find nothing, hence 0 or false.
 */
#include "host/document/timeline.h"

#include "host/document/slide.h"

#include <string_view>

namespace
{

// Sequences below the root of the timing tree; each effect of one lies in the third nested p:par.
pugi::xml_node sequences(const _Slide& slide)
{
    return slide.isFree() ? pugi::xml_node()
                          : package::descend(slide.node(), {"p:timing", "p:tnLst", "p:par", "p:cTn", "p:childTnLst"});
}

int effectsBelow(pugi::xml_node node)
{
    int count = 0;
    for (pugi::xml_node child : node.children()) {
        // The search doesn't go below an effect, so time nodes nested in it don't count again. Two
        // effects side by side give 2, whatever they hold.
        const bool isEffect = std::string_view(child.name()) == "p:cTn" && child.attribute("presetClass");
        count += isEffect ? 1 : effectsBelow(child);
    }
    return count;
}

bool isMain(pugi::xml_node sequence)
{
    return std::string_view(sequence.child("p:cTn").attribute("nodeType").value()) == "mainSeq";
}

} // namespace

int Timeline::mainSequenceCount() const
{
    for (pugi::xml_node sequence : sequences(m_slide).children("p:seq"))
        if (isMain(sequence))
            return effectsBelow(sequence);
    return 0;
}

int Timeline::interactiveSequenceCount() const
{
    int count = 0;
    for (pugi::xml_node sequence : sequences(m_slide).children("p:seq"))
        count += !isMain(sequence);
    return count;
}

bool Timeline::animates(int shapeId) const
{
    // The search goes through all sequences at any depth and stops at the first match, so a shape
    // that an effect acts on and one that a start condition names both count.
    return !sequences(m_slide)
                .find_node([&](pugi::xml_node node) {
                    return std::string_view(node.name()) == "p:spTgt" && node.attribute("spid").as_int() == shapeId;
                })
                .empty();
}
