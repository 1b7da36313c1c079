/*
 * Finds the pale areas that lines of text cross or leave, and darkens them together at the end.
 * The leaves are walked once in their order, with bars and cards gathered on the way, so that a
 * text is measured only against shapes that came before it. The helpers then take out the areas
 * that must stay pale: those on other pale bars, those on pale table cells and, for texts that
 * merely run out, those that bear drawings.
 */
#include "zenpando/beautify/apply/memory/colours/cards/crossed_bars.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <QPainterPath>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A line from 190 to 230 and a bar from 180 to 210 share 20 of 40, which is half and so crosses. A
// bar 80 high does not count here, being twice as high as the line.
bool crosses(const QRectF& line, const QRectF& bar)
{
    constexpr double least = 0.2, most = 0.75; // of its height: less is a rule below the letters
    const QRectF common = line & bar;
    return bar.height() < 2 * line.height() && 2 * common.width() > line.width() &&
           common.height() > least * line.height() && common.height() < most * line.height();
}

// Where that stays pale, so does what lies on it.
bool isOnCard(const QRectF& frame, const std::vector<const Shape*>& cards)
{
    // The test for unequal frames keeps a card from lying on itself.
    return std::ranges::any_of(
        cards, [&](const Shape* card) { return card->frame() != frame && card->frame().contains(frame); });
}

// A field that marks some of them. They have their own colours, whatever their page has.
bool isOnPaleCells(const Shape& area, const DrawingShapes& leaves, _Slide& slide)
{
    // What comes before the area in the leaves lies below it; the table has to be among these.
    const auto own = std::ranges::find(leaves, &area.drawing());
    const bool isOnTable = std::any_of(leaves.begin(), own, [&](const drawing::AbstractShape* leaf) {
        return leaf->api().table() && leaf->api().frame().contains(area.frame().center());
    });
    if (!isOnTable)
        return false;
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    // The ground is built up from the leaves below alone, or the area's own fill would be found in
    // place of the cells.
    std::for_each(leaves.begin(), own, [&](const drawing::AbstractShape* leaf) { grounds.add(leaf->api()); });
    const std::optional<QColor> below = grounds.behind(area.frame());
    return below && colored::isPale(below->rgb());
}

// Pictures and black drawings were made for its light ground.
bool bearsDrawings(const Shape& area, const DrawingShapes& leaves, const drawing::SchemeColorInterpreter& theme)
{
    constexpr float black = 0.05f; // of luminance
    const auto isBlack = [&](const drawing::Fill& fill) {
        return fill.kind() == drawing::FillType::Solid && drawing::relativeLuminance(fill.color().toRgb(theme)) < black;
    };
    return std::ranges::any_of(leaves, [&](const drawing::AbstractShape* leaf) {
        const Shape& other = leaf->api();
        const drawing::Outline line = other.line();
        // The fill of a line is read only once the line is known to be visible.
        return &other != &area && area.frame().contains(other.frame().center()) &&
               (leaf->isPicture() || isBlack(other.fill()) || (line.isVisible() && isBlack(*line.fill())));
    });
}

} // namespace

bool runsOutOf(const Shape& area, const QRectF& line)
{
    constexpr int places = 50;
    constexpr double letter = 0.5, top = 0.35, foot = 0.7; // of the height of a line
    const QPainterPath form = shapeForm(area.drawing());
    // Without a form of its own the area is taken by its frame.
    const bool isCard = form.isEmpty() || area.drawing().geometry()->presetName() == "roundRect";
    int within = 0, cut = 0;
    for (int i = 0; i < places; ++i) {
        const auto isWithin = [&](double height) {
            const QPointF place(line.left() + (i + 0.5) / places * line.width(), line.top() + height * line.height());
            return form.isEmpty() ? area.frame().contains(place) : form.contains(place);
        };
        within += isWithin(0.5);
        // Counts the places where the edge passes between the top and the foot of the letters. It
        // takes 26 of the 50 to make a shore.
        cut += isWithin(top) != isWithin(foot);
    }
    const double covered = line.width() * within / places;
    return (!isCard && 2 * cut > places) ||
           (covered >= letter * line.height() && line.width() - covered >= 2 * letter * line.height());
}

void darkenCrossedBars(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    std::vector<std::pair<int, int>> crossed;
    std::vector<const Shape*> bars, cards; // below the texts that follow
    for (const drawing::AbstractShape* leaf : leaves) {
        const Shape& shape = leaf->api();
        const drawing::Fill fill = shape.fill();
        if (!isShown(shape))
            continue;
        if (leaf->hasText() && !leaf->textBody()->text().trimmed().isEmpty()) {
            // A text with a fill brings its own ground, so its lines are not measured.
            const std::vector<QRectF> lines = fill || bars.empty() ? std::vector<QRectF>() : seenLines(*leaf);
            for (const Shape* bar : bars) {
                const auto isCrossed = [&](const QRectF& line) {
                    return crosses(line, bar->frame()) ||
                           (!isOnCard(line, cards) && runsOutOf(*bar, line) && !bearsDrawings(*bar, leaves, theme));
                };
                if (std::ranges::any_of(lines, isCrossed) && !isOnCard(bar->frame(), bars) &&
                    !isOnPaleCells(*bar, leaves, slide))
                    crossed.emplace_back(bar->id(), 0);
            }
        } else if (fill.kind() == drawing::FillType::Solid && colored::isPale(fill.color().toRgb(theme))) {
            // Only shapes without words come here, so a filled text box is a card but no bar.
            bars.push_back(&shape);
        }
        if (fill)
            cards.push_back(&shape);
    }
    // Darkened after the walk, so that no bar is judged by a fill that this has already changed.
    colored::darkenPaleThings(crossed, slide);
}
