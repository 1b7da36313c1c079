#include "zenpando/theme/colour/engine/pictures/cards.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/picture_rows.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <iterator>

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

// Small signs need less.
double airAround(const QRectF& content)
{
    constexpr double share = 0.1; // of the lower side
    return std::min(mostAir, share * std::min(content.width(), content.height()));
}

// A line from a part of a picture to its name, which stands beside the card.
bool leadsAway(const Shape& shape, const std::vector<Shape*>& pictures)
{
    const QRectF line = thickened(shape.frame());
    return visible::isOpenLine(shape) && std::ranges::any_of(pictures, [&](const Shape* picture) {
               return picture->frame().intersects(line) && !picture->frame().contains(line);
           });
}

constexpr int soiled = 2; // pixels at the very edge

bool isWhiteAt(const QImage& alone, int y)
{
    constexpr double some = 0.1; // of an edge: the bar of a program's window has none
    return endsInWhite(alone.copy(0, y, alone.width(), 1), some);
}

// The white of a card seems to be the picture's own, but not above such a bar.
bool mayReach(const QRectF& content, const Shape& picture)
{
    constexpr double hardly = 4; // points
    const QRectF frame = picture.frame();
    const bool isHigher = frame.top() - content.top() > hardly, isLower = content.bottom() - frame.bottom() > hardly;
    if ((!isHigher && !isLower) || !isOpaquePicture(picture.drawing()))
        return true;
    const QImage alone = paintAlone(picture);
    return (!isHigher || isWhiteAt(alone, soiled)) && (!isLower || isWhiteAt(alone, alone.height() - 1 - soiled));
}

} // namespace

Cards::Cards(const std::vector<Shape*>& pictures)
    : m_page({}, pictures.front()->page().size())
{
    const DrawingShapes leaves = collectSlideShapes(pictures.front()->page().shapes(), Collect::Leaves);
    for (size_t depth = 0; depth < leaves.size(); ++depth)
        if (const Shape& shape = leaves[depth]->api();
            std::ranges::find(pictures, &shape) == pictures.end() && isShown(shape) && !leadsAway(shape, pictures))
            addThing(*leaves[depth], depth);
    for (Shape* picture : pictures) {
        const auto isFellow = [&](const Shape* other) {
            return other != picture && (areInOneRow(*other, *picture) || areInOneColumn(*other, *picture));
        };
        const auto depth = size_t(std::ranges::find(leaves, &picture->drawing()) - leaves.begin());
        m_cards.push_back({picture, contentOf(*picture, depth, std::ranges::any_of(pictures, isFellow)), depth});
        m_cards.back().bare = m_cards.back().content;
        takeCaptions(m_cards.back());
    }
    std::ranges::sort(m_cards, {}, &Card::depth); // what is joined lies on the lowest one
    leaveCaptionsAlike();
    joinNear();
    alignRows();
    joinLogos();
}

void Cards::addThing(drawing::AbstractShape& leaf, size_t depth)
{
    Thing thing{{}, {}, leaf.hasText() && !leaf.api().fill(), leaf.api().isPlaceholder(), depth};
    if (thing.isText)
        thing.parts = seenLines(leaf);
    else
        thing.parts = {seenRect(leaf.api())};
    for (const QRectF& part : thing.parts)
        thing.place |= part;
    if (!thing.place.isEmpty())
        m_things.push_back(std::move(thing));
}

// Without its margins, but with what stands on them. Several in a row or column stay alike, words below the picture
// would jut out where the card began further in, and a window that ends below its last button seems to be cut.
QRectF Cards::contentOf(Shape& picture, size_t depth, bool isOneOfSeveral) const
{
    const QRectF frame = picture.frame();
    if (isOneOfSeveral)
        return frame;
    const QImage alone = paintAlone(picture);
    if (isOpaquePicture(picture.drawing()) && !isWhiteAt(alone, soiled))
        return frame;
    QRectF content = paintedFrame(picture, paintedPart(withoutNearlyWhite(alone)));
    for (const Thing& thing : m_things)
        if (thing.depth > depth && frame.contains(thing.place.center()) && thing.place.width() <= frame.width() &&
            thing.place.height() <= frame.height())
            content |= thing.place;
    if (std::ranges::any_of(m_things,
                            [&](const Thing& thing) { return thing.isText && beginsBelow(frame, thing.place); }))
        return withMarginOf(frame, content, depth);
    return content;
}

// As much of its white on all sides as on the left, so that it stands in the middle.
QRectF Cards::withMarginOf(const QRectF& frame, QRectF content, size_t depth) const
{
    const double margin = std::max(0.0, content.left() - frame.left());
    const QRectF even = content | (content.adjusted(-margin, -margin, margin, margin) & frame);
    content.setLeft(frame.left());
    return canShare(even, depth) ? even : content;
}

void Cards::takeCaptions(Card& card) const
{
    constexpr size_t mostLines = 3;
    const std::vector<QRectF> art = artBeside(card.picture->page(), card.content);
    for (const Thing& thing : m_things) {
        const QRectF width = card.content.adjusted(-mostAir, 0, mostAir, 0), grown = card.content | thing.place;
        if (thing.isText && !thing.isPlaceholder && thing.depth > card.depth && thing.parts.size() <= mostLines &&
            thing.place.left() >= width.left() && thing.place.right() <= width.right() &&
            distanceBetween(thing.place, card.content) < airAround(card.content) && canShare(grown, card.depth) &&
            hasAirAround(grown) && std::ranges::none_of(art, [&](const QRectF& one) { return one.intersects(grown); }))
            card.content = grown;
    }
}

// The white of its picture, which the card leaves out, is no distance.
bool Cards::hasCaptionBelow(const Card& card) const
{
    constexpr double near = 30; // points
    const double end = std::max(card.content.bottom(), card.picture->frame().bottom());
    return std::ranges::any_of(m_things, [&](const Thing& thing) {
        return thing.isText && !thing.isPlaceholder && thing.place.top() >= card.content.bottom() - leastAir &&
               thing.place.top() < end + near && thing.place.center().x() > card.content.left() &&
               thing.place.center().x() < card.content.right();
    });
}

// One on its card and the next one below its own would be an uneven pair.
void Cards::leaveCaptionsAlike()
{
    if (std::ranges::any_of(m_cards, [&](const Card& card) { return hasCaptionBelow(card); }))
        for (Card& card : m_cards)
            card.content = card.bare;
}

// An arrow close by would push the edge of the card to its words.
bool Cards::hasAirAround(const QRectF& content) const
{
    return std::ranges::none_of(m_things, [&](const Thing& thing) {
        const double gap = distanceBetween(content, thing.place);
        return !thing.isText && gap >= 0 && gap < 2 * leastAir;
    });
}

// It hides nothing, and cuts nothing.
bool Cards::canShare(const QRectF& sheet, size_t depth) const
{
    return std::ranges::none_of(m_things, [&](const Thing& thing) {
        return std::ranges::any_of(thing.parts, [&](const QRectF& part) {
            return part.intersects(sheet) && !part.contains(sheet) && (thing.depth < depth || !sheet.contains(part));
        });
    });
}

void Cards::joinCloserThan(double gap)
{
    for (size_t one = 0; one < m_cards.size(); ++one)
        for (size_t other = one + 1; other < m_cards.size(); ++other) {
            QRectF sheet = m_cards[one].content | m_cards[other].content;
            if (isOpaquePicture(m_cards[other].picture->drawing()))
                sheet |= m_cards[other].picture->frame(); // its own white would jut out
            if (distanceBetween(m_cards[one].content, m_cards[other].content) < gap &&
                canShare(sheet, m_cards[one].depth)) {
                m_cards[one].content = sheet;
                m_cards[one].hasSeveral = true;
                m_cards.erase(m_cards.begin() + long(other));
                other = one; // what was too far from it may be near now
            }
        }
}

// One card for two pictures of a grid, and one for each of the two beside them.
bool Cards::isUneven() const
{
    return std::ranges::any_of(m_cards, [&](const Card& card) {
        return card.hasSeveral && std::ranges::any_of(m_cards, [&](const Card& other) {
                   return !other.hasSeveral && areInOneRow(*card.picture, *other.picture);
               });
    });
}

void Cards::joinNear()
{
    const std::vector<Card> apart = m_cards;
    joinCloserThan(nearCards);
    if (isUneven()) {
        m_cards = apart;
        joinCloserThan(gutter);
    }
}

// Pictures at slightly different heights on cards that are equally high.
void Cards::alignRows()
{
    for (Card& card : m_cards)
        for (Card& other : m_cards)
            if (areInOneRow(card.content, other.content)) {
                QRectF one = card.content, next = other.content;
                one.setTop(std::min(one.top(), next.top()));
                one.setBottom(std::max(one.bottom(), next.bottom()));
                next.setTop(one.top());
                next.setBottom(one.bottom());
                if (canShare(one, card.depth) && canShare(next, other.depth) && mayReach(one, *card.picture) &&
                    mayReach(next, *other.picture)) {
                    card.content = one;
                    other.content = next;
                }
            }
}

// Of all that stands beside the pictures.
bool Cards::isFree(const QRectF& sheet) const
{
    const auto cuts = [&](const QRectF& other) { return other.intersects(sheet) && !other.contains(sheet); };
    return std::ranges::none_of(m_things, [&](const Thing& thing) { return std::ranges::any_of(thing.parts, cuts); }) &&
           std::ranges::none_of(artBeside(m_cards.front().picture->page(), m_cards.front().content), cuts);
}

// Logos of sponsors come in all sizes, and so would their cards: one sheet holds all that stand by themselves.
void Cards::joinLogos()
{
    constexpr size_t fewest = 4;
    constexpr double largest = 0.1, alike = 0.2; // of the page, of their sides
    const auto differ = [](double one, double other) { return std::abs(one - other) > alike * std::max(one, other); };
    const auto isSmall = [&](const Card& card) {
        return card.content.width() * card.content.height() < largest * m_page.width() * m_page.height();
    };
    const auto isOdd = [&](const Card& card) {
        const QSizeF size = card.content.size(), first = m_cards.front().content.size();
        return differ(size.width(), first.width()) || differ(size.height(), first.height());
    };
    if (m_cards.size() >= fewest && std::ranges::all_of(m_cards, isSmall) && std::ranges::any_of(m_cards, isOdd))
        joinAll();
}

// It runs through where it would end close to an edge of the page.
void Cards::joinAll()
{
    constexpr double nearEdge = 24; // points
    Card all = *std::ranges::min_element(m_cards, {}, &Card::depth);
    for (const Card& card : m_cards) {
        all.content |= card.content;
        if (isOpaquePicture(card.picture->drawing()))
            all.content |= card.picture->frame(); // its own white would jut out
    }
    if (!isFree(all.content.adjusted(-leastAir, -leastAir, leastAir, leastAir)))
        return;
    QRectF through = all.content;
    through.setLeft(m_page.left());
    through.setRight(m_page.right());
    if (std::min(all.content.left(), m_page.right() - all.content.right()) < nearEdge && isFree(through))
        all.content = through;
    all.hasSeveral = true;
    m_cards = {all};
}

bool Cards::isAlone(const Shape& picture) const
{
    return std::ranges::any_of(m_cards, [&](const Card& card) { return card.picture == &picture && !card.hasSeveral; });
}

// As much air on all sides as there is for the narrowest, or the least where something stands too close for that. What
// stands beside a card has air, too.
QRectF Cards::frameOf(const Card& card) const
{
    const QRectF& content = card.content;
    double free = airAround(content);
    std::vector<QRectF> close;
    const auto keepOff = [&](const QRectF& other, double gap) {
        if (gap >= leastAir)
            free = std::min(free, gap);
        else if (gap >= 0)
            close.push_back(other);
    };
    for (const Card& other : m_cards)
        if (&other != &card) {
            const double apart = distanceBetween(content, other.content), between = std::clamp(apart, 0.0, gutter);
            keepOff(other.content.adjusted(-between, -between, between, between), (apart - between) / 2);
        }
    for (const Thing& thing : m_things)
        for (const QRectF& part : thing.parts) {
            keepOff(part, distanceBetween(content, part) / 2);
            if (!(thing.depth > card.depth && !thing.isText) && part.intersects(content) && !content.contains(part) &&
                !part.contains(content))
                free = 0; // it hides a part of that, and no more
        }
    for (const QRectF& art : artBeside(card.picture->page(), content))
        keepOff(art, distanceBetween(content, art) / 2);
    for (const double beside :
         {content.left(), content.top(), m_page.right() - content.right(), m_page.bottom() - content.bottom()})
        if (beside >= 2 * leastAir)
            free = std::min(free, beside / 2);
    if (!close.empty())
        free = std::min(free, leastAir);
    QRectF frame = content.adjusted(-free, -free, free, free) & m_page;
    for (const QRectF& other : close) {
        if (other.bottom() <= content.top())
            frame.setTop(std::max(frame.top(), (other.bottom() + content.top()) / 2));
        else if (other.top() >= content.bottom())
            frame.setBottom(std::min(frame.bottom(), (other.top() + content.bottom()) / 2));
        else if (other.right() <= content.left())
            frame.setLeft(std::max(frame.left(), (other.right() + content.left()) / 2));
        else
            frame.setRight(std::min(frame.right(), (other.left() + content.right()) / 2));
    }
    return frame;
}

// With nothing else on white beside it, it ends in its own edge.
bool Cards::isLoneSeal(const QImage& alone) const
{
    const Card& card = m_cards.front();
    const QRectF part = paintedPart(alone);
    return !part.isEmpty() && isRound(alone, part) && !isPhoto(alone) &&
           paintedFrame(*card.picture, part).adjusted(-1, -1, 1, 1).contains(card.content);
}

void Cards::lay() const
{
    std::vector<QRectF> frames;
    std::ranges::transform(m_cards, std::back_inserter(frames), [&](const Card& card) { return frameOf(card); });
    for (size_t one = 0; one < m_cards.size(); ++one) {
        const QRectF& content = m_cards[one].content;
        QRectF frame = frames[one];
        for (size_t other = 0; other < m_cards.size(); ++other)
            if (const QRectF& beside = m_cards[other].content;
                beside.top() == content.top() && beside.bottom() == content.bottom()) {
                frame.setTop(std::max(frame.top(), frames[other].top()));
                frame.setBottom(std::min(frame.bottom(), frames[other].bottom()));
            }
        Shape& picture = *m_cards[one].picture;
        if (content.isEmpty() || content.contains(m_page) || // all white, it can only be seen without one
            showsPictureBelow(picture))                      // such as a painting in its frame
            continue;
        const QImage alone = m_cards.size() == 1 ? withoutNearlyWhite(paintAlone(picture)) : QImage();
        if (!alone.isNull() && isLoneSeal(alone))
            layPaper(picture, whitePaper(), alone);
        else
            layCard(picture, frame);
    }
}

} // namespace theme_color
