/*
 * Notes which dark cards and table cells hardly stood out from a dark page before a change, and
 * quiets them where the change makes them loud. The constructor measures and must run first; keep
 * compares and repaints. Both walk the leaves of the slide and number cells from 1, with 0 for a
 * shape itself, so that the pairs of id and number match. Each builds its own Page, which gives
 * the colours behind a place and takes in sheets as they are passed. Cells and borders that could
 * not be seen are kept apart and hidden again.
 */
#include "zenpando/beautify/apply/memory/colours/cards/quiet_cards.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/scheme.h"

#include <algorithm>
#include <array>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;
using theme_color::CellFillAgent;
using theme_color::IShapeFillAgent;
using theme_color::ShapeFillAgent;

namespace
{

// Below unseen a fill passes for the page. From there up to quiet it is remembered, and it is
// changed later only at loud or more, so what ends between 1.6 and 2 is left.
constexpr float unseen = 1.07f, quiet = 1.6f, loud = 2; // contrasts to the page
constexpr int sameHue = 30, dullPage = 16;              // degrees, and between the channels of a dark one
constexpr std::array borders{CellBorder::Top, CellBorder::Left, CellBorder::Bottom, CellBorder::Right};

class Page
{
public:
    explicit Page(_Slide& slide)
        : m_theme(slide.themeAgent().interpreter())
        , m_grounds(slide, SlideGrounds::PageAlone)
    {
    }

    std::vector<QRgb> groundOf(const QRectF& place) const
    {
        constexpr int samples = 40;
        return m_grounds.colorsBehind(QPolygonF(place), samples);
    }

    std::optional<QRgb> colorOf(const std::optional<Fill>& fill) const
    {
        return fill ? opaqueColor(*fill, m_theme) : std::nullopt;
    }

    // In front of a sheet that hides all of it, cards lie on that.
    void addSheet(Shape& shape)
    {
        // Only the part on the page counts, so a sheet gains nothing by hanging over the edges. On
        // a page of 960 by 540, 508032 of 518400 square points are enough.
        const QSizeF size = shape.page().size();
        const QRectF seen = shape.frame() & QRectF({}, size);
        if (colorOf(shape.fill()) && seen.width() * seen.height() >= nearlyAll * size.width() * size.height())
            m_grounds.add(shape);
    }

    Color colorThatHides(const std::vector<QRgb>& ground) const
    {
        // The theme's background is preferred, as it goes on following the theme. It serves where
        // no ground is known or where it cannot be told from the ground; otherwise the middle one
        // of the colours found is taken as it is.
        const Color ofTheme(Color::Background1);
        return ground.empty() || contrastOnGround(ground, colorOf(ofTheme)) < unseen
                   ? ofTheme
                   : Color::fromRgb(ground[ground.size() / 2]);
    }

    QRgb colorOf(const Color& color) const { return color.toRgb(m_theme) | 0xFF000000; }

private:
    static constexpr double nearlyAll = 0.98; // of the page

    drawing::SchemeColorInterpreter m_theme;
    SlideGrounds m_grounds;
};

bool isDark(QRgb color)
{
    constexpr float lightest = 0.1f; // of luminance
    return drawing::relativeLuminance(color) < lightest;
}

bool isDarkGround(const std::vector<QRgb>& ground)
{
    // An empty ground is not dark, so callers may take an entry from it once this is true.
    return !ground.empty() && std::ranges::all_of(ground, isDark);
}

bool isCard(const Shape& shape)
{
    const drawing::AbstractShape& drawn = shape.drawing();
    return !drawn.isPicture() && !drawn.isEmbeddedObject() && shape.hasChart() != TriTrue &&
           shape.hasSmartArt() != TriTrue;
}

Fill shadeOf(const Color& color, double brightness)
{
    // Starts from the base, so that brightness the colour had before does not count.
    Color shade = color.base();
    shade.setBrightness(brightness);
    return Fill::solid(shade);
}

bool areAlike(const Shape& one, const Shape& other)
{
    constexpr float tolerance = 0.05f;
    return std::abs(one.width() - other.width()) <= tolerance * one.width() &&
           std::abs(one.height() - other.height()) <= tolerance * one.height();
}

// In place of the loud one.
Fill quietFill(const Color& loudOne, const std::vector<QRgb>& ground, float wanted, bool isShadeOfPage,
               const Page& page)
{
    constexpr double step = 0.03, darkest = -0.9, lightest = 0.3, palest = 0.8;
    if (!isDarkGround(ground))
        return shadeOf(loudOne, palest);
    const auto contrast = [&](const Fill& fill) { return contrastOnGround(ground, page.colorOf(fill.color())); };
    const Color ofPage(Color::Background1);
    // A card that was a lighter shade of its page becomes one again, if the ground is the theme's
    // background. The first step that reaches wanted is taken: for 1.3, the darkest shade tried
    // that has 1.3 or more.
    if (isShadeOfPage && contrast(Fill::solid(ofPage)) < unseen)
        for (double brightness = step; brightness <= lightest; brightness += step)
            if (const Fill shade = shadeOf(ofPage, brightness); contrast(shade) >= wanted)
                return shade;
    // Here the loud colour is darkened until it is quiet enough, so the first match keeps the most
    // of it. If no step is, the darkest shade is taken.
    for (double brightness = -step; brightness > darkest; brightness -= step)
        if (const Fill shade = shadeOf(loudOne, brightness); contrast(shade) <= wanted)
            return shade;
    return shadeOf(loudOne, darkest);
}

} // namespace

QuietCards::QuietCards(_Slide& slide)
{
    std::vector<Shape*> filled;
    Page page(slide);
    const auto read = [&](const std::pair<int, int>& place, const QRectF& area, const IShapeFillAgent& agent) {
        const std::optional<QRgb> color = page.colorOf(agent.getForeFill());
        // The ground is sampled for dark fills only. An empty one gives contrast 0 below, which
        // remembers nothing, and so color is there wherever it is read.
        const std::vector<QRgb> ground = color && isDark(*color) ? page.groundOf(area) : std::vector<QRgb>();
        if (const float contrast = isDarkGround(ground) ? contrastOnGround(ground, *color) : 0;
            contrast >= unseen && contrast < quiet) {
            const QRgb behind = ground[ground.size() / 2];
            const bool isLighter = drawing::relativeLuminance(*color) > drawing::relativeLuminance(behind);
            m_cards[place] = {contrast, isLighter, isLighter && areOfOneHue(*color, behind, sameHue, dullPage)};
        }
    };
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!shape.table()) {
            if (!isCard(shape))
                continue;
            const ShapeFillAgent agent(shape);
            read({shape.id(), 0}, shape.frame(), agent);
            if (page.colorOf(agent.getForeFill()))
                filled.push_back(&shape);
            // Comes after the card is read, or a sheet would be measured against itself. Cards
            // after it are measured against the sheet.
            page.addSheet(shape);
            continue;
        }
        int number = 0;
        std::map<QRgb, std::vector<int>> equal;
        std::set<QRgb> seen; // a texture is lighter here than there
        for (CellFillAgent& cell : CellFillAgent::cellsOf(*shape.table())) {
            read({shape.id(), ++number}, cell.rectangle(), cell);
            if (const std::optional<QRgb> color = page.colorOf(cell.getForeFill())) {
                equal[*color].push_back(number);
                // A colour is hidden only if none of its cells can be seen. Greys count as seen
                // and are thus never hidden.
                if (!isColored(*color) || contrastOnGround(page.groundOf(cell.rectangle()), *color) >= unseen)
                    seen.insert(*color);
            }
            for (const CellBorder border : borders) {
                cell.addressBorder(border);
                const std::optional<QRgb> line = cell.hasOwnBorder() ? page.colorOf(cell.getLineFill()) : std::nullopt;
                if (line && isDark(*line) && contrastOnGround(page.groundOf(cell.rectangle()), *line) < unseen)
                    m_gaps.emplace(shape.id(), number, int(border));
            }
        }
        for (const auto& [color, cells] : equal) {
            keepEqual(shape.id(), cells);
            for (const int cell : cells)
                if (!seen.contains(color))
                    m_hidden.emplace(shape.id(), cell);
        }
    }
    leaveSetsOfColors(filled);
}

// A picture behind a table is lighter here than there.
void QuietCards::keepEqual(int table, const std::vector<int>& cells)
{
    // Cells of one colour take the values of the first that was remembered: if only 5 of the cells
    // 3, 5 and 8 was, all three get its contrast. Without one, nothing is added.
    const auto first = std::ranges::find_if(cells, [&](int cell) { return m_cards.contains({table, cell}); });
    if (first == cells.end())
        return;
    const Card card = m_cards[{table, *first}];
    for (const int cell : cells)
        m_cards[{table, cell}] = card;
}

// One dark card among others in bright colours is told apart by its own.
void QuietCards::leaveSetsOfColors(const std::vector<Shape*>& filled)
{
    std::vector<int> ofSets;
    for (const Shape* card : filled) {
        if (!m_cards.contains({card->id(), 0}))
            continue;
        int quietOnes = 0, loudOnes = 0;
        // The card is like itself and counts as quiet, so with no other quiet one a single loud
        // neighbour leaves it in and two take it out.
        for (const Shape* other : filled)
            if (areAlike(*card, *other))
                ++(m_cards.contains({other->id(), 0}) ? quietOnes : loudOnes);
        if (loudOnes > quietOnes)
            ofSets.push_back(card->id());
    }
    // Erased only now: if done at once, a quiet card would count as loud for those after it.
    for (const int id : ofSets)
        m_cards.erase({id, 0});
}

HRESULT QuietCards::keep(_Slide& slide) const
{
    if (m_cards.empty() && m_hidden.empty() && m_gaps.empty())
        return S_OK;
    Page page(slide);
    const auto quietFor = [&](const std::pair<int, int>& place, const QRectF& area,
                              const std::optional<Fill>& fill) -> std::optional<Fill> {
        const auto former = m_cards.find(place);
        const std::optional<QRgb> color = page.colorOf(fill);
        if (former == m_cards.end() || !color || !isColored(*color))
            return {};
        const std::vector<QRgb> ground = page.groundOf(area);
        const bool wasHead = !former->second.isLighter && !isDarkGround(ground); // it leads a pale table
        if (ground.empty() || wasHead || contrastOnGround(ground, *color) < loud)
            return {};
        return quietFill(fill->color(), ground, former->second.contrast, former->second.isShadeOfPage, page);
    };
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!shape.table()) {
            const OwnColors own(shape);
            ShapeFillAgent agent(shape);
            if (const std::optional<Fill> quietOne = quietFor({shape.id(), 0}, shape.frame(), agent.getForeFill()))
                agent.setForeFill(*quietOne);
            // A note that fails ends the walk, when shapes before this one may have been repainted
            // already.
            if (const HRESULT code = own.note(); failed(code))
                return code;
            // Added with its new colour, so that later cards are measured against what they now
            // lie on.
            if (isCard(shape))
                page.addSheet(shape);
            continue;
        }
        std::vector<CellFillAgent> cells = CellFillAgent::cellsOf(*shape.table());
        std::map<std::pair<QRgb, float>, Fill> quietOnes; // for equal cells, whatever lies behind each
        // The former contrast is part of the key, since cells that are of one colour now may have
        // differed before.
        const auto keyOf = [&](int number, const CellFillAgent& cell) {
            const auto former = m_cards.find({shape.id(), number});
            return std::pair(page.colorOf(cell.getForeFill()).value_or(0),
                             former == m_cards.end() ? 0 : former->second.contrast);
        };
        int number = 0;
        // Finished before any cell is painted. A cell that gets no answer by its own ground takes
        // the one found for an equal cell, even a later one.
        for (const CellFillAgent& cell : cells)
            if (const auto key = keyOf(++number, cell); !quietOnes.contains(key))
                if (const auto quietOne = quietFor({shape.id(), number}, cell.rectangle(), cell.getForeFill()))
                    quietOnes.emplace(key, *quietOne);
        number = 0;
        for (CellFillAgent& cell : cells) {
            if (const auto quietOne = quietOnes.find(keyOf(++number, cell)); quietOne != quietOnes.end())
                cell.setForeFill(quietOne->second);
            // Reads the fill again, as a quiet one may just have been set. A hidden cell that is
            // still coloured takes the colour of what lies behind it.
            if (const std::optional<QRgb> color = page.colorOf(cell.getForeFill());
                color && isColored(*color) && m_hidden.contains({shape.id(), number}))
                cell.setForeFill(Fill::solid(page.colorThatHides(page.groundOf(cell.rectangle()))));
            for (const CellBorder border : borders) {
                cell.addressBorder(border);
                // A border that could not be seen is painted like the ground, not removed.
                const std::optional<QRgb> line = page.colorOf(cell.getLineFill());
                if (line && isColored(*line) && m_gaps.contains({shape.id(), number, int(border)}))
                    cell.setOutline(Fill::solid(page.colorThatHides(page.groundOf(cell.rectangle()))));
            }
        }
    }
    return S_OK;
}
