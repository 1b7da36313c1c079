/*
 * Adapts what goes with the letters to a page's present colours: shadows that blur them,
 * highlights, and coloured signs that work as samples. The three functions that take a page read
 * its present runs through a TextReader and look up the former state of the same text in the
 * TextContrasts, which they don't change. They gather what has to change first and write to the
 * page after that, so the choice of runs rests on the page as it was read. For shadows and
 * highlights, a cheap look at the shapes comes first and spares pages without any the reader.
 */
#include "zenpando/document/slides/readable/letter_effects.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/readable/text_grounds.h"
#include "zenpando/document/slides/readable/textreader.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using drawing::Color;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::readable
{

bool isBlurred(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const Font font = fontOf(seen);
    if (seen.run.fill.kind() != FillType::Solid || font.shadow() != TriTrue)
        return false;
    // A shadow without an outer part is judged as if it were black.
    const auto outer = font.effects().outerShadow;
    const QRgb letters = seen.run.fill.color().toRgb(theme), ground = meanOf(seen.ground),
               shadow = outer ? outer->color.toRgb(theme) : qRgb(0, 0, 0);
    const auto beyondGround = [&](QRgb color) {
        return drawing::relativeLuminance(color) - drawing::relativeLuminance(ground);
    };
    // The product is positive where letters and shadow are both darker or both lighter than the
    // ground. With luminances of 0.5 for the ground and 0.1 for the letters, a shadow of 0.2 gives
    // -0.4 * -0.3 > 0, one of 0.9 gives less than 0 and sets the letters off. The second condition
    // spares a faint shadow, which is closer to the ground than to the letters.
    return beyondGround(letters) * beyondGround(shadow) > 0 &&
           drawing::contrast(shadow, letters) < drawing::contrast(shadow, ground);
}

void dropBlurringShadows(SlideBase& page, const TextContrasts& before)
{
    const DrawingShapes leaves = collectSlideShapes(page.shapes(), Collect::Leaves);
    // Anything but a plain no goes on, since a text may have shadows in some of its runs.
    if (std::ranges::none_of(leaves, [](const drawing::AbstractShape* leaf) {
            return leaf->hasText() && getShapeTextRange(&leaf->api()).font().shadow() != TriFalse;
        }))
        return;
    const TextReader reader(page);
    std::vector<Font> blurred;
    // Paragraphs that were blurred before keep their shadows.
    for (const SeenRun& seen : reader.runs())
        if (isBlurred(seen, reader.theme()) && !before.wasBlurred(seen.paragraph))
            blurred.push_back(fontOf(seen));
    for (Font& font : blurred) {
        // The effects are read, changed and set as a whole, so those that are no shadows stay.
        drawing::Effects effects = font.effects();
        effects.outerShadow.reset();
        effects.innerShadow.reset();
        effects.presetShadow.reset();
        font.setEffects(effects);
    }
}

void keepHighlights(SlideBase& page, const TextContrasts& before)
{
    const DrawingShapes leaves = collectSlideShapes(page.shapes(), Collect::Leaves);
    const auto isMarked = [](const Shape& text) {
        return std::ranges::any_of(textRunsOf(text), [](const TextRun& run) { return run.highlight.has_value(); });
    };
    const auto hasHighlight = [&](const drawing::AbstractShape* leaf) {
        const Table* table = leaf->api().table();
        // Rows and columns count from 1. Without a table the loop ends at once, and the leaf's own
        // text decides.
        for (int row = 1; table && row <= table->rowCount(); ++row)
            for (int column = 1; column <= table->columnCount(); ++column)
                if (const Shape* cell = table->cell(row, column); cell && isMarked(*cell))
                    return true;
        return isMarked(leaf->api());
    };
    if (std::ranges::none_of(leaves, hasHighlight))
        return;
    const TextReader reader(page);
    // The gap between the two keeps small changes from counting: a mark that falls from 3 to 1.2
    // gets a new colour, one that falls from 3 to 1.7 or from 1.9 to 1.2 doesn't.
    constexpr float clear = 2, lost = 1.5;
    Color none;
    none.setTransparency(1);
    std::vector<std::pair<Font, Color>> changed;
    for (const SeenRun& seen : reader.runs()) {
        const TextContrasts::Stretch* former = formerOf(seen, before);
        if (seen.mark == 0 || !former || former->mark == 0)
            continue;
        if (former->mark < unseen && seen.mark >= unseen)
            changed.emplace_back(fontOf(seen), none);
        else if (former->mark >= clear && seen.mark < lost)
            changed.emplace_back(
                fontOf(seen), std::ranges::max({Color(Color::Text1), Color(Color::Background1)}, {}, [&](auto color) {
                    return drawing::contrast(color.toRgb(reader.theme()), seen.run.highlight->toRgb(reader.theme()));
                }));
    }
    for (auto& [font, highlight] : changed)
        font.setHighlight(highlight);
}

static bool isSign(const Shape& shape, const TextRun& run)
{
    const QString text = shape.drawing().textBody()->text(run.start, run.length).trimmed();
    // "● ■" is a sign, "● a" isn't, nor is a blank run. Characters are tested as single UTF-16
    // units, so one that takes a surrogate pair doesn't count.
    return !text.isEmpty() && std::ranges::all_of(text, [](QChar one) {
        return one.category() == QChar::Symbol_Other || one.category() == QChar::Symbol_Math || one.isSpace();
    });
}

void keepSamples(SlideBase& page, const TextContrasts& before)
{
    constexpr size_t fewest = 3;    // colours
    constexpr int edgeWidth = 9525; // a pixel
    const TextReader reader(page);
    std::vector<SeenRun> signs;
    std::vector<QRgb> colors;
    // A copy, as its length may be cut below.
    for (SeenRun seen : reader.runs()) {
        const TextContrasts::Stretch* former = formerOf(seen, before);
        if (!former || !former->color || former->contrast < unseen)
            continue;
        // It may have the colour of the next word now.
        const int length = before.endOfColorAt(seen.paragraph, seen.number, seen.position) - seen.position;
        // If the former colour ended one character after the start of a run of ten, just that one
        // is tested and coloured.
        if (length > 0)
            seen.run.length = std::min(seen.run.length, length);
        if (!isSign(*seen.shape, seen.run))
            continue;
        // Colours that are nearly alike count once: two reds and a green are two colours, too few
        // for a key.
        if (std::ranges::none_of(colors, [&](QRgb one) { return !isAnotherColor(one, *former->color); }))
            colors.push_back(*former->color);
        signs.push_back(std::move(seen));
    }
    // The count is for the whole page, so nothing can be written before all runs have been seen.
    if (colors.size() < fewest)
        return;
    for (const SeenRun& sign : signs) {
        // Found for certain: runs without a former stretch and colour were passed over above.
        const TextContrasts::Stretch& former = *formerOf(sign, before);
        TextRun run = sign.run;
        run.fill = drawing::Fill::solid(Color::fromRgb(*former.color));
        setTextFills(*sign.shape, {run});
        Font font = fontOf(sign);
        drawing::Outline edge = font.line();
        // One with an edge was seen by that alone.
        const bool hasEdge = edge.isVisible() && edge.width() == edgeWidth;
        // A sample that was faint before needs about its former contrast and no more. One that has
        // an edge must reach the full visible contrast to lose it.
        const float needed =
            hasEdge ? drawing::visibleContrast : std::min(drawing::visibleContrast, tolerance * former.contrast);
        const bool isSeen = contrastOn(sign.ground, *former.color) >= needed;
        // Seen without an edge, or unseen with one, is right already. What is left either loses
        // its edge or gets one.
        if (isSeen != hasEdge)
            continue;
        edge.setFill(isSeen ? drawing::Fill(FillType::None) : drawing::Fill::solid(Color(Color::Text1)));
        edge.setWidth(edgeWidth);
        font.setLine(edge);
    }
}

} // namespace BEAUTIFYDOCUMENT::readable
