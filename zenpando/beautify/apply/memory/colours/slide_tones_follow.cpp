/*
 * Lets things follow what they belonged to by colour: headings the title, words their area or
 * card, tables and charts the headlines, and boxes others of their size. The methods for words go
 * through m_kinds and use write(), so words without a readable shade stay as they are, while
 * followFellows() hands whole kinds to share(). Tables and charts are read from the slide itself,
 * and their changes don't reach m_kinds or m_grounds. A failed note ends a method at once, with
 * the changes made until then kept.
 */
#include "zenpando/beautify/apply/memory/colours/slide_tones.h"

#include "zenpando/beautify/apply/memory/colours/cell_grounds.h"
#include "zenpando/beautify/apply/memory/colours/chart_contrasts.h"
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/own_chart_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/colours/showing_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

// If red and green words of one size stood side by side and the green ones are blue now, the red
// ones mustn't become blue as well. Only words of exactly the same size count, and only those that
// once had another hue.
bool DeckTones::Present::isToldFromFellows(const Thing& words, QRgb former, const Color& color) const
{
    return std::ranges::any_of(m_kinds, [&](const auto& kind) {
        return !areOfOneHue(kind.first, former) && std::ranges::any_of(kind.second, [&](const Thing& other) {
            return other.place.part == Part::Words && isColored(other.now) && areOfOneHue(other.now, seen(color)) &&
                   sizeOf(other) == sizeOf(words);
        });
    });
}

HRESULT DeckTones::Present::followTitle(QRgb former)
{
    const std::optional<Color> title = colorOfTitle(m_slide);
    // Nothing to follow if the title is still in its former hue. A colour with a tone that says
    // something isn't given up for the title's, either.
    if (!title || areOfOneHue(seen(*title), former) || colored::toneOf(former) != colored::Tone::None)
        return S_FALSE;
    // Headings may have gone with what other slides show in their colour. Beside a plain title they stand out.
    const bool isInAccent = visible::isAccent(*title);
    // Grounds worked out earlier may be outdated, for instance by cells, which change without
    // dropping them. write() changes words only, so one set serves the whole loop.
    m_grounds.reset();
    for (auto& [color, things] : m_kinds) {
        // Colours that are almost the former one count as headings, too, but only where nothing is
        // drawn in them.
        const bool isNearlyIt = differenceBetween(color, former) <= colored::same && isOfWordsAlone(color);
        if (color != former && !isNearlyIt)
            continue;
        for (Thing& thing : things) {
            // Two ways lead to the title's colour: words that kept their own colour in the former
            // hue, and words that went to a theme colour of another hue than the title's. The
            // second needs a title in an accent and a kind of words alone, as headings may well
            // stand out beside a plain title.
            const bool hasStayed = !thing.color.isScheme() && areOfOneHue(thing.now, former);
            const bool hasLeftTitle = isInAccent && color == former && thing.color.isScheme() &&
                                      isOfWordsAlone(color) && !areOfOneHue(thing.now, seen(*title));
            // Words on a card are left to followCards(), which goes by the hue of the card.
            if (thing.place.part != Part::Words || thing.place.card || (!hasStayed && !hasLeftTitle) ||
                isToldFromFellows(thing, former, *title))
                continue;
            const OwnColors own(*thing.shape);
            write(thing, *title);
            if (const HRESULT code = own.note(); failed(code))
                return code;
        }
    }
    return S_OK;
}

HRESULT DeckTones::Present::followAreas()
{
    m_grounds.reset();
    for (auto& [former, things] : m_kinds)
        for (Thing& words : things) {
            // Only the shape's own fill counts. The words must once have shared the hue of that
            // area, and still have a colour of their own, while the area has gone to a coloured
            // one of the theme in another hue.
            const Fill area = words.shape->fill();
            if (!words.place.area || words.color.isScheme() || !areOfOneHue(*words.place.area, former) ||
                colored::toneOf(former) != colored::Tone::None || !isPlain(area) || !area.color().isScheme() ||
                !hasHue(seen(area.color())) || areOfOneHue(seen(area.color()), words.now))
                continue;
            // Words that were dark start halfway to black rather than at the area's base colour,
            // which would hardly show on the area. write() may darken them further.
            Color shade = area.color().base();
            if (isDarkColor(former))
                shade.setBrightness(-halfway);
            const OwnColors own(*words.shape);
            write(words, shade);
            if (const HRESULT code = own.note(); failed(code))
                return code;
        }
    return S_OK;
}

HRESULT DeckTones::Present::followCards()
{
    // Both limits are given here, so that even the faint tint of a pale card counts as a hue.
    const auto haveOneHue = [](QRgb card, QRgb words) {
        return areOfOneHue(card, words, colored::otherHue, leastTint);
    };
    m_grounds.reset();
    for (auto& [former, things] : m_kinds)
        for (Thing& words : things) {
            const Shape* card = words.place.card ? m_slide.shapes().findById(words.place.card) : nullptr;
            const Fill area = card ? card->fill() : Fill();
            if (!isPlain(area) || !hasHue(words.now) || !hasHue(seen(area.color()), leastTint) ||
                haveOneHue(seen(area.color()), words.now))
                continue;
            // If the card still has the hue that the words once had, they get exactly their former
            // colour back: a heading turned blue on a card that stayed green becomes green again.
            // Otherwise they take the card's base colour, but only if that is of the theme and
            // their former one said nothing by its tone.
            const bool hasStayed = haveOneHue(seen(area.color()), former);
            if (!hasStayed && (!area.color().isScheme() || colored::toneOf(former) != colored::Tone::None))
                continue;
            const OwnColors own(*words.shape);
            write(words, hasStayed ? Color::fromRgb(former) : area.color().base());
            if (const HRESULT code = own.note(); failed(code))
                return code;
        }
    return S_OK;
}

// One area of like size that doesn't fit is enough for no answer, and so is having none. Those in
// the same former colour are passed over, as they are what is to be changed.
std::optional<Color> DeckTones::Present::shadeOfFellows(QRgb former, const Thing& area, const DeckTones& deck) const
{
    constexpr float apart = 1.3f; // contrast, else a dark step among light ones would be one of them
    std::optional<Color> shade;
    for (const auto& [color, things] : m_kinds)
        for (const Thing& other : things) {
            if (color == former || other.place.part != Part::Fill || deck.m_places.comesBack(*other.shape) ||
                !areFellows(other.place.frame, area.place.frame))
                continue;
            // Each must have been a shade of the same hue, and have left it for a hue of the
            // theme, all for the same theme colour.
            if (!theme_color::areShadesOfOne(color, former) || !other.color.isScheme() || !hasHue(other.now) ||
                areOfOneHue(other.now, color) || (shade && shade->getScheme() != other.color.getScheme()))
                return {};
            shade = asLightAs(former, other.color);
            // The shades must stay as distinct as they were, up to 1.3: with a former contrast of
            // 1.5, 1.3 is enough, and with 1.1 it is 1.1.
            if (drawing::contrast(seen(*shade), other.now) < std::min(apart, drawing::contrast(former, color)))
                return {};
        }
    return shade;
}

HRESULT DeckTones::Present::followFellows(const Present& large, const DeckTones& deck)
{
    for (const auto& [former, things] : m_kinds) {
        std::optional<Color> shade;
        // Each area of this kind needs a shade, and the first without one leaves it empty and ends
        // the search. A kind without areas stays empty, too.
        for (const Thing& area : things)
            if (area.place.part == Part::Fill) {
                shade = area.color.isScheme() ? std::nullopt : shadeOfFellows(former, area, deck);
                if (!shade)
                    break;
            }
        // If large areas that had this colour still show some hue, that decides for it, and
        // nothing is done here.
        if (!shade || large.mainOf(former))
            continue;
        // This changes things within their lists but not the map, so the loop may go on. Kinds
        // that come later see the new colours. S_FALSE is no failure, and the next kind is tried.
        if (const HRESULT code = share(former, *shade, deck, Sharing::All, false); failed(code))
            return code;
    }
    return S_OK;
}

// Neither its row nor its column, below the head, is all in its colour.
static bool isAloneInLines(const theme_color::CellFillAgent& cell, const std::vector<theme_color::CellFillAgent>& cells)
{
    // Rows count from 1, and the head is left out, as its fill differs anyway. The cell may be
    // compared with itself, which never makes a difference.
    const auto hasOtherIn = [&](int (theme_color::CellFillAgent::*line)() const) {
        return std::ranges::any_of(cells, [&](const theme_color::CellFillAgent& other) {
            return other.row() > 1 && (other.*line)() == (cell.*line)() && other.getForeFill() != cell.getForeFill();
        });
    };
    return hasOtherIn(&theme_color::CellFillAgent::row) && hasOtherIn(&theme_color::CellFillAgent::column);
}

HRESULT DeckTones::Present::followInTablesAndCharts(QRgb headline, const Color& next)
{
    // A colour of the theme isn't counted, nor a reddish one. Pale tints are compared with wider
    // limits, since so little colour hardly shows its hue.
    const auto isOfHeadline = [&](const Color& color) {
        const QRgb now = seen(color);
        return !color.isScheme() && !colored::isReddish(now) &&
               (now == headline || theme_color::areShadesOfOne(headline, now) ||
                (theme_color::isAsLightAsTint(now) && areOfOneHue(headline, now, colored::otherHue, leastTint)));
    };
    for (const drawing::AbstractShape* leaf : collectSlideShapes(m_slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (Table* table = shape.table()) {
            int number = 0;
            std::vector<theme_color::CellFillAgent> cells = theme_color::CellFillAgent::cellsOf(*table);
            const std::vector<theme_color::CellFillAgent> former = cells;
            for (theme_color::CellFillAgent& cell : cells) {
                const Fill fill = cell.getForeFill().value_or(Fill());
                // Counted before any cell is skipped, so that the number noted below is the one by
                // which fillOfCell() finds the cell.
                ++number;
                // In the head any fill of the headline's hue follows. Below it only light tints
                // do, and only if their row or column is all alike: a band across row 3 follows, a
                // single tinted cell doesn't.
                if (!cell.hasOwnFill() || !isPlain(fill) || !isOfHeadline(fill.color()) ||
                    (cell.row() > 1 && (!theme_color::isAsLightAsTint(seen(fill.color())) ||
                                        isAloneInLines(cell, former)))) // a marked row or cell says something
                    continue;
                const Fill following = Fill::solid(asLightAs(seen(fill.color()), next));
                cell.setForeFill(following);
                if (const HRESULT code = CellGrounds::note(shape, number, following, fill); failed(code))
                    return code;
            }
        } else if (shape.hasChart()) {
            const std::vector<std::pair<int, Color>> series = seriesOf(shape);
            // All or none: beside an orange series, a blue one stays as well, since the two are
            // told apart by colour. Series without a plain fill aren't in this list and have no
            // say.
            if (!std::ranges::all_of(series, [&](const auto& one) { return isOfHeadline(one.second); }))
                continue;
            const OwnChartColors own(shape);
            std::vector<chart::Element> elements = chart::Chart(shape).elements();
            // Each series is made as light as it was, so a dark and a pale one can still be told
            // apart in the new hue.
            for (const auto& [number, color] : series)
                recolorSeries(elements[size_t(number)], asLightAs(seen(color), next));
            if (const HRESULT code = own.note(); failed(code))
                return code;
        }
    }
    return S_OK;
}
