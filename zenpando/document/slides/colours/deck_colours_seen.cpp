/*
 * Measures which fill colours a deck shows and how much of a slide each covers. Every slide up to
 * a limit yields a list of colours with shares, from its own shapes, those of its parent page and
 * its ground. The lists stay apart by slide until coloursOfDeck weighs them, and the JSON form
 * only rewrites that result.
 */
#include "zenpando/document/slides/colours/deck_colours_seen.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "likeness/deck_colours.h"

#include <QColor>

namespace BEAUTIFYDOCUMENT
{

static void addFill(SeenColours& seen, SlideBase& page, const drawing::Fill& fill, double share)
{
    const std::vector<drawing::Color> colours = colorsOf(fill);
    // Of three colours this takes the second, of two also the second. The mask drops alpha, which
    // leaves 0xrrggbb.
    if (!colours.empty()) // of a gradient the middle
        seen.push_back({colours[colours.size() / 2].toRgb(page.themeAgent().interpreter()) & 0xffffff, share});
}

static SeenColours coloursOn(_Slide& slide)
{
    SeenColours seen;
    const double whole = slide.size().width() * slide.size().height();
    // A shape of 480 by 270 on a slide of 960 by 540 has a share of 0.25. The parent's
    // placeholders are left out.
    for (SlideBase* page : {static_cast<SlideBase*>(&slide), slide.parentPage()})
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (const Shape& shape = leaf->api(); isShown(shape) && (page == &slide || !shape.isPlaceholder()))
                addFill(seen, *page, shape.fill(), double(shape.width()) * shape.height() / whole);
    SlideBase& ground = pageOfGround(slide);
    addFill(seen, ground, ground.background().item(1)->fill(), 1);
    return seen;
}

std::vector<unsigned> deckColours(_Presentation& deck)
{
    std::vector<SeenColours> slides;
    for (int i = 1; i <= std::min(mostColouredSlides, deck.slides().count()); ++i)
        slides.push_back(coloursOn(*deck.slides().item(i)));
    return coloursOfDeck(slides);
}

QJsonArray deckColoursJson(_Presentation& deck)
{
    QJsonArray colours;
    for (const unsigned colour : deckColours(deck))
        colours.append(QColor(colour).name());
    return colours;
}

} // namespace BEAUTIFYDOCUMENT
