/*
 * Keeps an arrow and the box it starts from in one colour when a slide is recoloured. The
 * constructor looks at the things before the change and notes pairs of shape ids with the arrow's
 * colour. After the change keep() walks the slide's leaves, gathering as grounds what it has
 * passed, and hands a pair it meets to join(), which recolours the arrow, the box or neither.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/arrows_from_boxes.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

static bool areOfOneColor(QRgb one, QRgb other)
{
    constexpr int hardlyApart = 40; // of 255
    // A difference of exactly 40 still counts as one colour.
    return differenceBetween(one, other) <= hardlyApart;
}

ArrowsFromBoxes::ArrowsFromBoxes(const std::vector<Thing>& things)
{
    constexpr double reach = 3; // points
    const auto isBox = [](const Thing& thing) {
        // The test for a fill comes before any call of colorOf, which reads the fill unchecked.
        return !thing.isOfTable() && thing.fill && !thing.isLarge && !thing.text.trimmed().isEmpty();
    };
    // A pale note says it by its edge.
    const auto colorOf = [](const Thing& box) {
        return box.line && colored::isPale(box.fill->color) ? box.line->color : box.fill->color;
    };
    const auto beginsAt = [&](const Thing& arrow, const Thing& box) {
        // A box from 742 on is still touched by an arrow ending at 740, as its frame grows by 3 to
        // 739. The arrow's frame is thickened since a level line has no height, and QRectF finds
        // no intersection with an empty rectangle.
        return differenceBetween(colorOf(box), arrow.line->color) <= colored::same &&
               box.frame.adjusted(-reach, -reach, reach, reach).intersects(thickened(arrow.frame));
    };
    for (const Thing& arrow : things) {
        if (arrow.isOfTable() || arrow.ground || !arrow.line || !arrow.text.trimmed().isEmpty())
            continue;
        // With several boxes in reach, the first in the order of things wins. An arrow can't find
        // itself, as it has no text and a box needs some.
        const auto box =
            std::ranges::find_if(things, [&](const Thing& one) { return isBox(one) && beginsAt(arrow, one); });
        if (box == things.end())
            continue;
        // Filled things without words count here too, and the box is left out by its address, not
        // by its colour.
        const bool isAlone = std::ranges::none_of(things, [&](const Thing& other) {
            return &other != &*box && other.fill && areOfOneColor(colorOf(other), colorOf(*box));
        });
        m_pairs.push_back(
            {arrow.place.first, box->place.first, arrow.line->color, colorOf(*box) != box->fill->color, isAlone});
    }
}

HRESULT ArrowsFromBoxes::keep(_Slide& slide) const
{
    if (m_pairs.empty())
        return S_OK;
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        // A box that is no longer on the slide gives null and its arrow is passed over. S_FALSE
        // from join() is no failure, so the walk goes on.
        const auto pair = std::ranges::find(m_pairs, leaf->api().id(), &Pair::arrow);
        if (Shape* box = pair == m_pairs.end() ? nullptr : slide.shapes().findById(pair->box))
            if (const HRESULT code = join(leaf->api(), *box, *pair, grounds); failed(code))
                return code;
        // Added after join(), so that an arrow is measured against what came before it and not
        // against itself.
        if (isShown(leaf->api()))
            grounds.add(leaf->api());
    }
    return S_OK;
}

HRESULT ArrowsFromBoxes::join(Shape& arrow, Shape& box, const Pair& pair, const SlideGrounds& grounds)
{
    const drawing::SchemeColorInterpreter theme = arrow.page().themeAgent().interpreter();
    drawing::Outline line = arrow.line();
    const drawing::Fill paint = pair.isOfEdge ? box.line().fill().value_or(drawing::Fill()) : box.fill();
    const std::optional<QRgb> own = line.isVisible() && line.fill() ? opaqueColor(*line.fill(), theme) : std::nullopt;
    const std::optional<QRgb> ofBox = opaqueColor(paint, theme);
    // An arrow that no longer has its noted colour is left as it is, and so is one still close to
    // its box. A missing colour ends here too, which makes the dereferences below valid.
    if (own != pair.color || !ofBox || areOfOneColor(*own, *ofBox))
        return S_FALSE;
    const QRgb behind = grounds.behind(thickened(arrow.frame())).value_or(Qt::white).rgb();
    // An arrow that was faint needn't get clearer: at 1.3 before, with visibleContrast above that,
    // 1.3 is enough for the new colour.
    const float wanted = std::min(drawing::contrast(*own, behind), drawing::visibleContrast);
    const bool follows = drawing::contrast(*ofBox, behind) >= wanted;
    // The box can take its colour back if that was its fill and no other filled thing shared it.
    if (!follows && (pair.isOfEdge || !pair.isBoxAlone))
        return S_FALSE;
    // Made before the setters below, while the shape about to change still has its present
    // colours.
    const OwnColors former(follows ? arrow : box);
    if (follows) {
        line.setFill(paint);
        arrow.setLine(line);
    } else {
        box.setFill(*line.fill());
    }
    return former.note();
}
