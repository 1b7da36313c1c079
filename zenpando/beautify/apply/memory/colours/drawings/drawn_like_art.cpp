/*
 * Remembers, by colour, the picked fills, edges and words of a slide's things, and later gives
 * them back where that colour has to stay. The constructor must run before the change, since
 * keep() can only restore what was noted then. keep() joins the parts of each thing again across
 * the staying colours, and brings them back in one go.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_like_art.h"

#include "zenpando/beautify/apply/memory/colours/drawings/line_strengths.h"
#include "zenpando/document/slides/readable_texts.h"

#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::KeptLook;
using colored::KeptLooks;
using colored::Thing;

// A thing may have its fill in one colour, and its edge or words in another.
static void addTo(KeptLook& whole, const KeptLook& part)
{
    if (part.fill)
        whole.fill = part.fill;
    if (part.line)
        whole.line = part.line;
    whole.words.insert(whole.words.end(), part.words.begin(), part.words.end());
    // Each part with words carries the length of all the words in its thing, so a sum would count
    // them once per colour.
    whole.length = std::max(whole.length, part.length);
}

DrawnLikeArt::DrawnLikeArt(const std::vector<Thing>& things)
{
    for (const Thing& thing : things) {
        if (thing.isOfTable())
            continue;
        // Keys are opaque, so the colours given to keep() must be as well. A fill and an edge in
        // one colour share a place, and count as one thing.
        const auto lookIn = [&](QRgb color) -> KeptLook& { return m_things[color | 0xFF000000][thing.place]; };
        if (thing.fill && thing.fill->isPicked)
            lookIn(thing.fill->color).fill = colored::fixed(*thing.fill);
        if (thing.line && thing.line->isPicked)
            lookIn(thing.line->color).line = colored::fixed(*thing.line);
        for (const TextRun& run : thing.words)
            if (const std::optional<QRgb> color = colored::pickedColorOf(run)) {
                KeptLook& look = lookIn(*color);
                look.words.push_back(run);
                look.length = colored::lengthOf(thing.words);
            }
    }
}

HRESULT DrawnLikeArt::keep(_Slide& slide, const std::vector<QRgb>& staying) const
{
    constexpr size_t fewest = 3; // with the strip: a single box is no drawing
    KeptLooks kept;
    for (const QRgb color : staying)
        if (const auto drawn = m_things.find(color); drawn != m_things.end() && drawn->second.size() >= fewest)
            for (const auto& [place, look] : drawn->second)
                addTo(kept[place], look);
    if (kept.empty())
        return S_FALSE;
    // Both have to read the slide before bringBack() changes it.
    const LineStrengths lines(slide);
    const TextContrasts texts(slide);
    colored::bringBack(kept, slide);
    const HRESULT code = lines.keep(slide);
    return failed(code) ? code : keepTextsReadable(slide, texts);
}
