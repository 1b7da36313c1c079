/*
 * Makes a drawing's letters larger and sets justified words left where a narrow box would stretch
 * them; measuring and raising are left to a Raiser built afresh for each call.
 */
#include "service/composing/tidying/letters/raiser.h"

#include "service/package/inheritance.h"
#include "service/package/markup.h"

bool Drawing::raiseLetters(Heights& heights)
{
    // Has to come before run(), which stands left of the || below so that it isn't skipped when
    // this already changed something.
    const bool changes = !order.drawing.isCover() && !order.staysPut && growPart(heights, gainOfLetters(heights));
    return Raiser(*this, heights).run() || changes;
}

double Drawing::gainOfLetters(Heights& heights)
{
    return Raiser(*this, heights).gain();
}

bool Drawing::isClearlyLarger() const
{
    constexpr double clearly = 1.15;
    return growth >= clearly ||
           std::any_of(body.begin(), body.end(), [&](int shape) { return growth * raised[shape] >= clearly; });
}

void Drawing::closeGaps()
{
    constexpr double narrow = 20; // letters' sizes: some forty letters in a line
    for (const int shape : qAsConst(body)) {
        // Letters of 18 points that haven't grown make a box narrow up to a width of 20 * 18 =
        // 360.
        if (!at(shape).hasText() || boxes[shape].width() > narrow * at(shape).size() * raised[shape] * growth)
            continue;
        const Inheritance inherited(slide, at(shape).node);
        for (const SlideLine& line : at(shape).lines) {
            const bool hasGaps = !line.text.isRightToLeft() && widthOf(line.text) < 1.5 * line.text.size();
            if (!hasGaps || qstrcmp(inherited.ofParagraph(line.paragraph, "algn").value(), "just") != 0)
                continue;
            pugi::xml_node paragraph = line.paragraph;
            set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn", "l");
        }
    }
}
