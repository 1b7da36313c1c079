/*
 * Picks the pale cards without words that have a picture on them ending in their own colour. Cards
 * are sought first, so no picture is read on a slide without any. One match is enough for a set:
 * cards like the matched one and of its colour stay in the result, with or without a picture. The
 * pointers returned lead into things, which must outlive them.
 */
#include "zenpando/beautify/apply/memory/colours/cards/picture_cards.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace colored
{

namespace
{

constexpr double reach = 1; // point

// What is seen of the picture ends in this colour.
bool hasPaperIn(QRgb color, const drawing::AbstractShape& shape)
{
    constexpr double much = 0.35; // things reach the rim, too
    constexpr QSize size(64, 64); // in fewer pixels a thing near the edge would colour it
    const drawing::PictureAtomPtr atom = page_shares::pictureOf(shape);
    // Without picture data the image is empty, and so is the part seen, which ends in false below.
    const QImage whole = atom ? atom->image().toImage(size).convertToFormat(QImage::Format_ARGB32) : QImage();
    const drawing::RelativeRectangle crop = shape.picture().sourceRectangle();
    // The crop is in shares of the picture: 0.25 at the left leaves out 16 of 64 pixels. A
    // negative crop reaches past the image, and whole.rect() cuts that off.
    const QRect seen =
        QRectF(crop.left * whole.width(), crop.top * whole.height(), (1 - crop.left - crop.right) * whole.width(),
               (1 - crop.top - crop.bottom) * whole.height())
            .toRect() &
        whole.rect();
    if (seen.isEmpty() || isSeeThrough(whole))
        return false;
    int count = 0, alike = 0;
    const auto look = [&](int x, int y) {
        ++count;
        alike += differenceBetween(whole.pixel(x, y), color) <= same;
    };
    // Runs along the four edges, where corners count twice. A whole image of 64 by 64 gives 256
    // looks, of which at least 90 must be alike.
    for (int x = seen.left(); x <= seen.right(); ++x)
        for (const int y : {seen.top(), seen.bottom()})
            look(x, y);
    for (int y = seen.top(); y <= seen.bottom(); ++y)
        for (const int x : {seen.left(), seen.right()})
            look(x, y);
    return alike > much * count;
}

// The words may be another thing's: one with its centre on the card rules the card out.
bool isCard(const Thing& thing, const std::vector<Thing>& things)
{
    return !thing.isOfTable() && thing.ground && isPale(thing.ground->color) && thing.text.trimmed().isEmpty() &&
           std::ranges::none_of(things, [&](const Thing& other) {
               return !other.text.trimmed().isEmpty() && thing.frame.contains(other.frame.center());
           });
}

bool isOn(const Thing& card, const QRectF& picture)
{
    constexpr double least = 0.25; // of the card
    // A picture of 120 by 180 on a card of 200 by 200 has a share of 0.54.
    return card.frame.adjusted(-reach, -reach, reach, reach).contains(picture) &&
           picture.width() * picture.height() > least * card.frame.width() * card.frame.height();
}

} // namespace

Things cardsOfPictures(const std::vector<Thing>& things, _Slide& slide)
{
    Things cards;
    for (const Thing& thing : things)
        if (isCard(thing, things))
            cards.push_back(&thing);
    if (cards.empty())
        return {};
    // A card with two such pictures is in here twice; the list is only searched, not returned.
    Things found;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->isPicture() && isShown(leaf->api()))
            for (const Thing* card : cards)
                if (isOn(*card, leaf->api().frame()) && hasPaperIn(card->ground->color, *leaf))
                    found.push_back(card);
    std::erase_if(cards, [&](const Thing* card) {
        return std::ranges::none_of(found, [&](const Thing* one) {
            return one->isLike(*card) && differenceBetween(one->ground->color, card->ground->color) <= same;
        });
    });
    return cards;
}

} // namespace colored
