/*
 * Makes signs white again that were white on a coloured disc and have taken a colour in the
 * change. The constructor pairs each such sign with the nearest thing below that contains it, and
 * stores both ids, the sign's colour and their contrast. keep() compares the present colours of
 * both and chooses the former white or a dark colour, so it needs the disc's final fill.
 */
#include "zenpando/beautify/apply/memory/colours/cards/white_signs.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/own_colors.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;
using drawing::Color;

static bool isWhite(const Thing& thing)
{
    return !thing.isOfTable() && thing.ground && thing.text.trimmed().isEmpty() &&
           differenceBetween(thing.ground->color, 0xFFFFFFFF) <= colored::same;
}

WhiteSigns::WhiteSigns(const std::vector<Thing>& things)
{
    for (auto sign = things.begin(); sign != things.end(); ++sign) {
        // A white shape with something else later in the order centred on it is a plate, not a
        // sign.
        const auto bears = [&](const Thing& other) {
            return !other.isOfTable() && sign->frame.contains(other.frame.center()) && !isWhite(other);
        };
        if (!isWhite(*sign) || std::any_of(sign + 1, things.end(), bears))
            continue;
        // The reverse iterator starts at the thing just before the sign, so the nearest one below
        // is found first. If that one is large or colourless the sign is dropped; nothing further
        // down is tried.
        const auto below = std::find_if(std::reverse_iterator(sign), things.rend(), [&](const Thing& other) {
            return !other.isOfTable() && other.ground && !isWhite(other) && other.frame.contains(sign->frame);
        });
        if (below != things.rend() && !below->isLarge && isColored(below->ground->color))
            m_signs.push_back({sign->place.first, below->place.first, sign->ground->color,
                               drawing::contrast(sign->ground->color, below->ground->color)});
    }
}

// As the plate below a logo.
static bool bearsPicture(const Shape& sign)
{
    return std::ranges::any_of(collectSlideShapes(sign.page().shapes(), Collect::Leaves), [&](const auto* leaf) {
        return leaf->isPicture() && sign.frame().contains(leaf->api().frame().center());
    });
}

HRESULT WhiteSigns::keep(_Slide& slide) const
{
    constexpr float seen = 1.5f;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto colorOf = [&](int id) -> std::optional<QRgb> {
        const Shape* shape = slide.shapes().findById(id);
        const auto paint = shape ? colored::paintOf(shape->fill(), theme, 0) : std::nullopt;
        return paint ? std::optional(paint->color) : std::nullopt;
    };
    // A scheme colour, so it follows the theme: the background's on a dark page, the text's on any
    // other.
    const Color dark(isDarkColor(Color(Color::Background1).toRgb(theme)) ? Color::Background1 : Color::Text1);
    for (const Sign& sign : m_signs) {
        const std::optional<QRgb> present = colorOf(sign.shape), disc = colorOf(sign.disc);
        // A sign without a hue has taken no accent and needs no help; on a disc that has lost its
        // colour the sign may keep its accent. Missing shapes end here as well, so the lookup
        // below finds the sign.
        if (!present || !disc || !isColored(*present) || !isColored(*disc))
            continue;
        // White has to stand out as much as it did, but 1.5 is enough: a sign that began at 1.3
        // needs 1.3 again, one that began at 8 needs 1.5.
        const bool isSeen = drawing::contrast(sign.color, *disc) >= std::min(sign.contrast, seen);
        Shape& shape = *slide.shapes().findById(sign.shape);
        if (bearsPicture(shape))
            continue;
        const OwnColors own(shape);
        Color next = isSeen ? Color::fromRgb(sign.color) : dark;
        next.setTransparency(shape.fill().transparency());
        shape.setFill(drawing::Fill::solid(next));
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}
