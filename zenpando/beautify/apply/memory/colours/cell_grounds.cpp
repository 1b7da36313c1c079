/*
 * Keeps the words of strongly coloured table cells legible when a slide's colours change, by
 * giving such a cell another shade of its new colour. The constructor reads the cells before the
 * change and stores, for each strong ground, the words that stand out most on it. Afterwards
 * keep() finds the same cells by table id and place, moves the new ground's brightness until it
 * bears those words, and notes the replaced fill in the table's tags. giveBack() uses these notes
 * to restore the replaced fills before a further change, and note() writes one under the same
 * names.
 */
#include "zenpando/beautify/apply/memory/colours/cell_grounds.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/readable/text_grounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"
#include "host/drawing/scheme.h"

#include <algorithm>
#include <cmath>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;
using readable::isLighter;
using theme_color::CellFillAgent;
using theme_color::isAsLightAsTint;

namespace
{

using Theme = drawing::SchemeColorInterpreter;

const QString notePrefix = QStringLiteral("ownCellGround");

// Cells count from 0 in the order of CellFillAgent::cellsOf. keep(), giveBack() and note() must
// agree on this, or a cell would get back the fill of another.
QString noteOf(size_t cell)
{
    return notePrefix + QString::number(cell);
}

std::vector<Shape*> tablesOn(_Slide& slide)
{
    std::vector<Shape*> tables;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->api().table())
            tables.push_back(&leaf->api());
    return tables;
}

// An opaque colour has full alpha, so 0 can't be mistaken for black, which is 0xFF000000.
QRgb plainColorOf(const std::optional<Fill>& fill, const Theme& theme) // 0 for none
{
    return fill ? opaqueColor(*fill, theme).value_or(0) : 0;
}

// White and pale cells turn dark and light with the page, and their words with them.
bool isStrongOrDark(QRgb color)
{
    return color != 0 && !isAsLightAsTint(color);
}

// The first visible run in a shade of the ground decides; later ones in other shades aren't looked
// at.
QRgb wordsOfHueOf(QRgb ground, const CellFillAgent& cell, const Theme& theme) // 0 for none
{
    const TextRuns runs = cell.textRuns();
    const auto found = std::ranges::find_if(
        runs, [&](const TextRun& run) { return run.isVisible && theme_color::areInShadeOf(ground, run); });
    return found == runs.end() ? 0 : plainColorOf(found->fill, theme);
}

// Darker, a pale violet would glare.
Color shadeOf(const Color& color, double brightness, const Theme& theme)
{
    Color shade = color;
    shade.setBrightness(brightness);
    const int former = chromaOf(color.toRgb(theme)), chroma = chromaOf(shade.toRgb(theme));
    // If chroma grew from 60 to 120, saturation is cut to about half. The divisor can't be zero,
    // since it is greater than the former chroma here.
    if (chroma > former)
        shade.setTransform(drawing::ColorTransform::SaturationModulate, drawing::whole / chroma * former);
    return shade;
}

// The nearest shade that is as far from the words as the former ground was, or far enough. Dark words look dull on a
// colour sooner than their contrast says, and a dark grey is to be no loud colour.
Color shadeBearing(QRgb words, const Color& color, QRgb former, const Theme& theme)
{
    constexpr float withEase = 7, asOnPale = 9;
    constexpr double step = 0.05, furthest = 0.8;
    const bool areLight = isLighter(words, former);
    const float enough = areLight && isColored(former) ? drawing::readableContrast
                         : isAsLightAsTint(former)     ? asOnPale
                                                       : withEase;
    // No more is asked than there was: on a mid blue, dark words that had a contrast of 12 need 7
    // now, and those that had 5 need 5.
    const float needed = std::min(drawing::contrast(former, words), enough);
    const double away = areLight ? -step : step;
    // Each step shades the given colour anew instead of the last shade. A colour that is far
    // enough already comes back unchanged, which keep() takes as nothing to do; if the furthest
    // step still falls short, the last shade tried is returned.
    Color shade = color;
    for (double brightness = color.brightness();
         drawing::contrast(shade.toRgb(theme), words) < needed && std::abs(brightness + away) <= furthest;)
        shade = shadeOf(color, brightness += away, theme);
    return shade;
}

} // namespace

CellGrounds::CellGrounds(_Slide& slide)
{
    constexpr QRgb white = 0xFFFFFFFF;
    const Theme theme = slide.themeAgent().interpreter();
    for (Shape* shape : tablesOn(slide)) {
        Cells& cells = m_tables[shape->id()];
        std::set<QRgb> withBoth;
        for (const CellFillAgent& agent : CellFillAgent::cellsOf(*shape->table())) {
            const QRgb ground = plainColorOf(agent.getForeFill(), theme);
            TextRuns picked = agent.textRuns();
            std::erase_if(picked, [&](const TextRun& run) {
                return !run.isOwn || run.fill.color().isScheme() || theme_color::areInShadeOf(ground, run);
            });
            // Stored for the cells passed over below as well, so that a place in this list stays
            // the place in cellsOf, by which keep() finds the cell again.
            cells.all.push_back({ground, std::move(picked), wordsOfHueOf(ground, agent, theme)});
            if (!isStrongOrDark(ground) && !isColored(ground))
                continue;
            // What bears no words stays free; but a dark grey could bear white ones.
            QRgb& words = cells.words.try_emplace(ground, isColored(ground) ? ground : white).first->second;
            // Cells of one ground share this entry and are judged by the same words. A coloured
            // ground starts as its own words, with a contrast of 1 that the first other colour
            // beats.
            for (const TextRun& run : agent.textRuns()) {
                const QRgb color = plainColorOf(run.fill, theme);
                if (!run.isVisible || color == 0 || theme_color::areInShadeOf(ground, run))
                    continue;
                // As long as the ground stands for its own words there is no side to compare with.
                // A dark grey starts with white, so words darker than it count as the other side
                // at once.
                if (words != ground && isLighter(color, ground) != isLighter(words, ground))
                    withBoth.insert(ground);
                if (drawing::contrast(ground, color) <= drawing::contrast(ground, words))
                    continue;
                words = color;
                // The theme colour of the weaker words has to go, or keep() would measure by it
                // instead of by the colour just stored.
                cells.ofTheme.erase(ground);
                if (run.fill.color().isScheme())
                    cells.ofTheme.emplace(ground, run.fill.color());
            }
        }
        for (const QRgb ground : withBoth) // another shade would be bad for light words or for dark ones
            cells.words.erase(ground);
    }
}

HRESULT CellGrounds::keep(_Slide& slide) const
{
    const Theme theme = slide.themeAgent().interpreter();
    const bool isOnDark = isPageDark(slide);
    for (Shape* shape : tablesOn(slide)) {
        const auto table = m_tables.find(shape->id());
        if (table == m_tables.end() || table->second.words.empty())
            continue;
        const Cells& former = table->second;
        std::vector<CellFillAgent> agents = CellFillAgent::cellsOf(*shape->table());
        for (size_t number = 0; number < std::min(agents.size(), former.all.size()); ++number) {
            const Cell& cell = former.all[number];
            CellFillAgent& agent = agents[number];
            const std::optional<Fill> fill = agent.getForeFill();
            const QRgb now = plainColorOf(fill, theme);
            const auto words = former.words.find(cell.ground);
            // Past this test the present colour isn't 0, so fill holds a value and its colour can
            // be read below.
            if (words == former.words.end() || !agent.hasOwnFill() || !isStrongOrDark(now) || now == cell.ground ||
                (isOnDark && isAsLightAsTint(cell.ground)))
                continue;
            // Words in the ground's hue are borne only if the ground had no others and they still
            // show their former colour; otherwise they are taken to follow the new one.
            const bool haveStayed = cell.ofItsHue != 0 && words->second == cell.ground &&
                                    wordsOfHueOf(cell.ground, agent, theme) == cell.ofItsHue;
            const auto ofTheme = former.ofTheme.find(cell.ground);
            // Theme colours are resolved again, as they may have turned with the page. A ground
            // without other words stands in for them: its contrast with itself is 1, which any
            // colour reaches, so the fill stays.
            const QRgb borne = haveStayed                        ? cell.ofItsHue
                               : ofTheme != former.ofTheme.end() ? ofTheme->second.toRgb(theme) | 0xFF000000
                                                                 : words->second;
            const Fill shade = Fill::solid(shadeBearing(borne, fill->color(), cell.ground, theme));
            if (shade == *fill)
                continue;
            agent.setForeFill(shade);
            // Both fills are noted, the shade as the corrected one and the plain fill as the
            // cell's own. Only cells that took a shade get their picked words set again, after
            // this.
            if (const HRESULT code = noteOwnColors(shape->tags(), noteOf(number), shade, *fill); failed(code))
                return code;
            agent.setTextFills(cell.pickedWords);
        }
    }
    return S_OK;
}

HRESULT CellGrounds::giveBack(_Slide& slide)
{
    for (Shape* shape : tablesOn(slide)) {
        Tags& tags = shape->tags();
        bool hasNotes = false;
        for (int position = 0; position < tags.count() && !hasNotes; ++position)
            hasNotes = tags.name(position).startsWith(notePrefix);
        if (!hasNotes)
            continue;
        std::vector<CellFillAgent> agents = CellFillAgent::cellsOf(*shape->table());
        for (size_t number = 0; number < agents.size(); ++number) {
            // The cell's present fill goes along, and the remembered one comes back through the
            // callback, which sets it.
            const HRESULT code = takeOwnColors(tags, noteOf(number), agents[number].getForeFill().value_or(Fill()),
                                               [&](const Fill& own) {
                                                   agents[number].setForeFill(own);
                                                   return S_OK;
                                               });
            if (failed(code))
                return code;
        }
    }
    return S_OK;
}

HRESULT CellGrounds::note(Shape& table, int cell, const Fill& corrected, const Fill& own)
{
    // Callers count from 1 and the tag names from 0, so cell 1 is noted as 0 and the number must
    // be at least 1.
    return noteOwnColors(table.tags(), noteOf(size_t(cell) - 1), corrected, own);
}
