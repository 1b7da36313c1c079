#include "zenpando/theme/colour/engine/pictures/light_cards.h"

#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/painted_shapes.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/melted_drawings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_halos.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/picture_rows.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <iterator>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

constexpr double mostAir = 10, leastAir = 4, gutter = 6; // points
constexpr double nearCards = 2 * leastAir + gutter;      // become one

struct Thing {                 // beside the pictures
    std::vector<QRectF> parts; // its lines of words, or all of it
    QRectF place;
    bool isText;
    bool isPlaceholder;
    size_t depth; // in the order of painting
};

struct Card {
    Shape* picture; // the lowest on it
    QRectF content;
    size_t depth;
    bool hasSeveral = false;
    QRectF bare = {}; // without captions
};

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

class Cards
{
public:
    explicit Cards(const std::vector<Shape*>& pictures);
    bool isAlone(const Shape& picture) const; // on its card
    void lay() const;

private:
    void addThing(drawing::AbstractShape& leaf, size_t depth);
    QRectF contentOf(Shape& picture, size_t depth, bool isOneOfSeveral) const;
    QRectF withMarginOf(const QRectF& frame, QRectF content, size_t depth) const;
    void takeCaptions(Card& card) const;
    bool hasCaptionBelow(const Card& card) const; // that it hasn't taken
    void leaveCaptionsAlike();
    bool canShare(const QRectF& sheet, size_t depth) const;
    bool hasAirAround(const QRectF& content) const;
    void joinCloserThan(double gap);
    void joinNear();
    bool isUneven() const;
    void alignRows();
    bool isLoneSeal(const QImage& alone) const;
    QRectF frameOf(const Card& card) const;

    QRectF m_page;
    std::vector<Thing> m_things;
    std::vector<Card> m_cards;
};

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
    leaveCaptionsAlike();
    joinNear();
    alignRows();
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

// It would jut out below a card that begins further in.
bool beginsBelow(const QRectF& picture, const QRectF& words)
{
    constexpr double inLine = 12, close = 24; // points
    const double gap = words.top() - picture.bottom();
    return gap >= 0 && gap < close && std::abs(words.left() - picture.left()) < inLine;
}

// Without its margins, but with what stands on them. Several in a row or column stay alike.
QRectF Cards::contentOf(Shape& picture, size_t depth, bool isOneOfSeveral) const
{
    const QRectF frame = picture.frame();
    if (isOneOfSeveral)
        return frame;
    QRectF content = paintedFrame(picture, paintedPart(withoutNearlyWhite(paintAlone(picture))));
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

bool Cards::hasCaptionBelow(const Card& card) const
{
    constexpr double near = 30; // points
    return std::ranges::any_of(m_things, [&](const Thing& thing) {
        const double gap = thing.place.top() - card.content.bottom();
        return thing.isText && !thing.isPlaceholder && gap >= -leastAir && gap < near &&
               thing.place.center().x() > card.content.left() && thing.place.center().x() < card.content.right();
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
                if (canShare(one, card.depth) && canShare(next, other.depth)) {
                    card.content = one;
                    other.content = next;
                }
            }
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
            if (part.intersects(content) && !content.contains(part) && !part.contains(content))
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
    return m_cards.size() == 1 && !part.isEmpty() && isRound(alone, part) && !isPhoto(alone) &&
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
        if (const QImage alone = withoutNearlyWhite(paintAlone(picture)); isLoneSeal(alone))
            layPaper(picture, whitePaper(), alone);
        else
            layCard(picture, frame);
    }
}

// In a row with another one, or so near that its card would touch them and one card suits both.
bool areNeighbours(const Shape& one, Shape& other)
{
    constexpr double mostly = 0.75; // of a common card
    const auto areaOf = [](const QRectF& frame) { return frame.width() * frame.height(); };
    const QRectF first = one.frame(), second = other.frame();
    if (areInOneRow(one, other))
        return !hasOwnGround(other.drawing());
    return std::abs(distanceBetween(first, second)) < mostAir &&
           areaOf(first) + areaOf(second) > mostly * areaOf(first | second);
}

// Else a card would end closer to what is seen of it than its own white does.
bool fillsFrame(const Shape& picture)
{
    constexpr double mostly = 0.8; // of its sides
    const QRectF painted = paintedPart(withoutNearlyWhite(paintAlone(picture)));
    return std::min(painted.width(), painted.height()) >= mostly;
}

// Its own card would be the odd one out among photos that need none, unless one holds them all.
bool isCloseToPhotos(Shape& picture)
{
    return isOpaquePicture(picture.drawing()) && isNearPhotos(picture) && fillsFrame(picture) &&
           !isSquareCode(paintAlone(picture)) &&
           std::ranges::none_of(opaquePicturesBut({&picture}), [&](const drawing::AbstractShape* leaf) {
               return areNeighbours(picture, leaf->api());
           });
}

// Others beside them would look forgotten.
std::vector<Shape*> withNeighbours(std::vector<Shape*> pictures)
{
    const std::vector<Shape*> own = pictures;
    DrawingShapes others = opaquePicturesBut(pictures);
    for (size_t known = 0; known < pictures.size(); ++known)
        std::erase_if(others, [&](const drawing::AbstractShape* leaf) {
            const bool isBeside = areNeighbours(*pictures[known], leaf->api());
            if (isBeside)
                pictures.push_back(&leaf->api());
            return isBeside;
        });
    const bool isLeftOut = std::ranges::any_of(others, [&](const drawing::AbstractShape* leaf) {
        return std::ranges::any_of(pictures, [&](const Shape* one) { return isNearlyInRow(*one, leaf->api()); });
    });
    return isLeftOut ? own : pictures;
}

struct OnGround {
    Shape* picture;
    QRgb ground;
};

// Some lie on a light panel.
std::vector<OnGround> darkGroundsBehind(const std::vector<Shape*>& pictures)
{
    std::vector<OnGround> found;
    SlideBase& page = pictures.front()->page();
    SlideGrounds grounds(page, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!isShown(shape))
            continue;
        if (std::ranges::find(pictures, &shape) != pictures.end())
            if (const std::optional<QColor> ground = grounds.behind(shape.frame());
                ground && drawing::contrast(ground->rgb(), 0xFFFFFFFF) >= drawing::visibleContrast)
                found.push_back({&shape, ground->rgb()});
        grounds.add(shape);
    }
    return found;
}

std::vector<Shape*> picturesOf(const std::vector<OnGround>& onDark)
{
    std::vector<Shape*> pictures;
    std::ranges::transform(onDark, std::back_inserter(pictures), &OnGround::picture);
    return pictures;
}

std::vector<Shape*> thoseOnDark(const std::vector<Shape*>& pictures)
{
    return picturesOf(darkGroundsBehind(pictures));
}

// As it is, or cut out of its white: null for what would look worse with a halo than on a card.
std::optional<QImage> pixelsForHalo(Shape& picture)
{
    if (suitsHalo(picture, paintAlone(picture)))
        return QImage();
    const QImage thing = cutOutOfWhite(picture);
    return !thing.isNull() && suitsHalo(picture, thing) ? std::optional(thing) : std::nullopt;
}

// Seen as one of a kind with it, or so near that they share a card.
bool areSeenTogether(const Shape& one, const Shape& other)
{
    return isNearlyInRow(one, other) || isNearlyInColumn(one, other) ||
           distanceBetween(one.frame(), other.frame()) < nearCards;
}

// Their own white is no glaring block for them alone, but a box beside what is cut out.
std::vector<OnGround> othersOnWhite(const std::vector<Shape*>& pictures)
{
    constexpr double half = 0.5; // of the rim
    constexpr int soiled = 2;    // pixels at the very edge, in files that lose details
    const auto hasWhiteRim = [](const Shape& picture) {
        const QImage alone = paintAlone(picture);
        return endsInWhite(alone.copy(alone.rect().adjusted(soiled, soiled, -soiled, -soiled)), half);
    };
    std::vector<Shape*> others;
    for (const drawing::AbstractShape* leaf : opaquePicturesBut(pictures))
        if (Shape& other = leaf->api(); canHaveRim(other) && !other.line().isVisible() && hasWhiteRim(other))
            others.push_back(&other);
    return others.empty() ? std::vector<OnGround>() : darkGroundsBehind(others);
}

// Those that still need cards. Pictures that are seen together have halos all, or none.
std::vector<Shape*> withoutHaloed(std::vector<OnGround> onDark)
{
    std::vector<Shape*> pictures = picturesOf(onDark);
    std::vector<std::pair<Shape*, QImage>> solid;
    std::vector<Shape*> others;
    const auto sort = [&](Shape* picture) {
        if (const std::optional<QImage> pixels = pixelsForHalo(*picture))
            solid.emplace_back(picture, *pixels);
        else
            others.push_back(picture);
    };
    std::ranges::for_each(pictures, sort);
    if (solid.empty())
        return pictures;
    const std::vector<OnGround> beside = othersOnWhite(pictures);
    std::ranges::for_each(picturesOf(beside), sort);
    onDark.insert(onDark.end(), beside.begin(), beside.end());
    for (size_t known = 0; known < others.size(); ++known)
        std::erase_if(solid, [&](const auto& one) {
            const bool isFellow = areSeenTogether(*one.first, *others[known]);
            if (isFellow)
                others.push_back(one.first);
            return isFellow;
        });
    // What was cut out of white ends less cleanly than what its user has cut out.
    const auto isSeenWithoutHalo = [&](const Shape* picture) {
        const auto known = std::ranges::find(onDark, picture, &OnGround::picture);
        return known != onDark.end() && isOutlineSeen(paintAlone(*picture), known->ground);
    };
    for (const auto& [picture, pixels] : solid)
        if (pixels.isNull() || showPixels(*picture, pixels)) {
            if (!pixels.isNull() || !isSeenWithoutHalo(picture))
                layHalo(*picture);
            std::erase(pictures, picture);
        }
    return pictures;
}

} // namespace

void layCardsBehind(std::vector<Shape*> pictures)
{
    std::erase_if(pictures, [](const Shape* picture) { return !canHaveRim(*picture); });
    if (!pictures.empty())
        pictures = withoutHaloed(darkGroundsBehind(pictures));
    std::erase_if(pictures, [](Shape* picture) { return isOneOfPhotos(*picture); });
    if (std::ranges::all_of(pictures, [](Shape* picture) { return isCloseToPhotos(*picture); }))
        return;
    std::vector<Shape*> onDark = thoseOnDark(withNeighbours(pictures));
    if (onDark.empty())
        return;
    // A neighbour that is seen without one, where no common card holds it.
    const auto isNeedless = [&, first = Cards(onDark), all = onDark](const Shape* picture) {
        return std::ranges::find(pictures, picture) == pictures.end() && first.isAlone(*picture) &&
               std::ranges::none_of(
                   all, [&](const Shape* other) { return other != picture && areInOneRow(*other, *picture); });
    };
    std::erase_if(onDark, isNeedless);
    if (!onDark.empty())
        Cards(onDark).lay();
}

} // namespace theme_color
