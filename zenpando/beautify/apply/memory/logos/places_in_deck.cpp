/*
 * Brings signs that recur through a deck back to one place. It collects the footers and tagged
 * logos of each slide, groups those that match across slides, adds slides that lost theirs, and
 * chooses one target for each group. Moves are only gathered at first, because every check relies
 * on places measured before anything is moved. Those that would run into another sign are then
 * dropped, and the rest are carried out. Slides, signs, groups and moves refer to each other by
 * pointer, so the deck must outlive them all and its slides must stay where they are in memory.
 */
#include "zenpando/beautify/apply/memory/logos/places_in_deck.h"

#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"
#include "zenpando/beautify/apply/memory/logos/pagebehind.h"
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/beautify/apply/memory/logos/taken_places.h"
#include "zenpando/beautify/apply/memory/titles_of_deck.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/painted_shapes.h"
#include "zenpando/document/shapes/shape_copies.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QLineF>
#include <QSet>

#include <algorithm>
#include <array>
#include <deque>
#include <map>
#include <optional>
#include <tuple>

using namespace BEAUTIFYDOCUMENT;
using namespace seen_pages;

namespace
{

constexpr double same = 2; // points

bool isFooter(const Shape& shape)
{
    return placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind()));
}

// Signs with equal names are taken for the same thing on different slides. A footer goes by its
// placeholder kind, since a page number reads differently on each slide. A picture without a tag
// goes by pictureOf in hex, which is why others turn the name back with fromHex. An empty name
// means that the shape can't be a sign.
QString nameOf(Shape& shape)
{
    const drawing::AbstractShape& leaf = shape.drawing();
    if (isFooter(shape))
        return leaf.hasText() ? QString::number(shape.placeholderKind()) : QString();
    if (leaf.hasText())
        return wordsOf(leaf);
    const QString kept = shape.tags().value(theme_color::keptLogoTag);
    return !leaf.isPicture() ? QString() : kept.isEmpty() ? QString::fromLatin1(pictureOf(leaf).toHex()) : kept;
}

// Words may fill only a corner of their box, so texts are compared by where the words are and not
// by the frame.
QRectF placeOf(const Shape& shape)
{
    return shape.drawing().hasText() ? shapeWordBounds(shape) : shape.frame();
}

// Numbers have more digits on later slides.
bool isOnePlace(const QRectF& one, const QRectF& other)
{
    // A 9 from 900 to 908 and a 10 from 892 to 908 share their right edge, so they stand at one
    // place although their left edges are 8 apart. One matching edge or centre is enough, but the
    // height on the page must match as well.
    return std::abs(one.center().y() - other.center().y()) < same &&
           std::min({std::abs(one.left() - other.left()), std::abs(one.right() - other.right()),
                     std::abs(one.center().x() - other.center().x())}) < same;
}

struct DeckSlide;
struct Target;

struct Sign {
    DeckSlide* slide;
    QString name;
    QRectF former;             // its frame, empty where it was a part of something else
    std::vector<Shape*> parts; // in the order of the logo, wherever each stands; none where the slide has lost it
    QRectF place;
    bool isAt(const Target& target) const;
};

struct DeckSlide {
    _Slide* former;
    _Slide* now;
    // A deque, because groups and moves hold pointers to signs while addLost still appends new
    // ones. A vector could move them all.
    std::deque<Sign> signs;
    std::vector<QRectF> taken; // by all else
    QSet<int> ids;             // of the signs
};

struct Target {
    const Sign* like;           // which may move itself
    std::vector<QRectF> frames; // of its parts
    QRectF place;
};

bool Sign::isAt(const Target& target) const
{
    // A lost sign is nowhere, so it never counts as being there already.
    return !parts.empty() && isOnePlace(place, target.place);
}

// Takes the first shown match on the pages that belong to the slide, so a logo that stood on the
// layout is found too. The frame stays null if nothing has that name.
QRectF formerFrame(_Slide& slide, const QString& name)
{
    QRectF frame;
    forEachPage(slide, [&](SlideBase& page) {
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves))
            if (frame.isNull() && isShown(leaf->api()) && nameOf(leaf->api()) == name)
                frame = leaf->api().frame();
    });
    return frame;
}

// Such as a name, its sign and the slogan below, which were drawn into the ground.
void joinParts(DeckSlide& slide, Shape& part)
{
    const QString name = nameOf(part);
    const auto sign = std::ranges::find(slide.signs, name, &Sign::name);
    if (sign == slide.signs.end()) {
        slide.signs.push_back({&slide, name, formerFrame(*slide.former, name), {&part}, placeOf(part)});
        return;
    }
    // Sorted by id, not by position, so that the same index means the same part on each slide even
    // where one slide arranges them differently. setAt relies on this when it hands out the
    // frames.
    sign->parts.insert(std::ranges::upper_bound(sign->parts, part.id(), {}, &Shape::id), &part);
    sign->place |= placeOf(part);
}

void findSigns(DeckSlide& slide)
{
    std::vector<Shape*> shapes = slide.now->shapes().range().shapes();
    std::erase_if(shapes, [](Shape* shape) {
        return !isShown(*shape) || !(isFooter(*shape) || shape->tags().contains(theme_color::keptLogoTag));
    });
    // Overlap counts both ways: where a kept name lies on a kept plate, neither becomes a sign,
    // and so the two are not torn apart.
    const auto isOnAnother = [&](const Shape& sign) { // a name on its plate
        return std::ranges::any_of(
            shapes, [&](const Shape* other) { return other != &sign && placeOf(*other).intersects(placeOf(sign)); });
    };
    // Of several shapes with one name only the first becomes a sign, unless they are parts of a
    // logo, which joinParts unites.
    for (Shape* shape : shapes)
        if (const QString name = nameOf(*shape);
            !name.isEmpty() && shape->rotation() == 0 && !isAcross(shape->frame(), slide.now->size()) &&
            (theme_color::isPartOfLogo(*shape) || !std::ranges::count(slide.signs, name, &Sign::name)) &&
            !isOnAnother(*shape)) {
            joinParts(slide, *shape);
            slide.ids.insert(shape->id());
        }
    // Needs the complete ids, so it comes after the loop. Otherwise signs would count as content
    // and block the places meant for them.
    slide.taken = takenPlaces(*slide.now, {}, slide.ids);
}

// Around its legend a chart has much room.
std::vector<QRectF> takenBeside(const std::vector<QRectF>& parts, const DeckSlide& slide)
{
    constexpr int longestSide = 100, seen = 12; // pixels, of 255
    QSet<int> ignored = slide.ids;
    // Paints only the piece of the chart that lies under the part. If nearly nothing is opaque
    // there, the frame of the chart is no obstacle.
    const auto showsNothingIn = [](drawing::AbstractShape* chart, const QRectF& part) {
        const QImage there = paintShapes({chart}, part, longestSide);
        const auto* pixels = reinterpret_cast<const QRgb*>(there.constBits());
        return std::all_of(pixels, pixels + there.width() * there.height(),
                           [](QRgb pixel) { return qAlpha(pixel) < seen; });
    };
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.now->shapes(), Collect::Leaves))
        if (leaf->hasChart() &&
            std::ranges::all_of(parts, [&](const QRectF& part) { return showsNothingIn(leaf, part); }))
            ignored.insert(leaf->id());
    // Without such a chart the list made by findSigns still holds and needs no second search.
    return ignored == slide.ids ? slide.taken : takenPlaces(*slide.now, {}, ignored);
}

// All that was drawn into a ground is hardly free anywhere else.
bool arePartsFreeOn(const DeckSlide& slide, const std::vector<QRectF>& parts)
{
    const std::vector<QRectF> taken = takenBeside(parts, slide);
    return std::ranges::none_of(parts, [&](const QRectF& part) {
        return std::ranges::any_of(
            taken, [&](const QRectF& one) { return one.intersects(part.adjusted(-same, -same, same, same)); });
    });
}

bool isFreeOn(const DeckSlide& slide, const Target& target)
{
    if (target.frames.size() > 1)
        return arePartsFreeOn(slide, target.frames);
    // An obstacle is forgiven only if the slide that serves as the model has exactly the same
    // rectangle. A picture that only this slide has still blocks the place.
    std::vector<QRectF> taken = takenBeside({target.place}, slide);
    std::erase_if(taken, [&](const QRectF& one) { // the band of the look on which it stands there, too
        return std::ranges::count(target.like->slide->taken, one);
    });
    return isFree(target.place, taken);
}

// Such as an arrow that a page has for its number.
bool leavesItsPlate(const Sign& sign, const Target& target)
{
    // Only a plate that holds the whole sign counts, and only if the target doesn't even touch it.
    // A move within the plate or partly over it is allowed.
    return !sign.parts.empty() && std::ranges::any_of(sign.slide->taken, [&](const QRectF& plate) {
        return plate.contains(sign.place) && !plate.intersects(target.place);
    });
}

std::vector<QRectF> framesOf(const Sign& sign)
{
    std::vector<QRectF> frames;
    std::ranges::transform(sign.parts, std::back_inserter(frames), &Shape::frame);
    return frames;
}

// Where most slides have it, or can have it, and then nearest to where it was.
Target usualPlace(const std::vector<Sign*>& signs)
{
    std::vector<Target> targets;
    std::vector<QRectF> taken;
    for (const Sign* sign : signs) {
        taken.insert(taken.end(), sign->slide->taken.begin(), sign->slide->taken.end());
        if (!sign->parts.empty() &&
            std::ranges::none_of(targets, [&](const Target& one) { return isOnePlace(one.place, sign->place); }))
            targets.push_back({sign, framesOf(*sign), sign->place});
    }
    const Sign& first = *targets.front().like;
    const QRectF frame = first.parts.front()->frame();
    const bool hasParts = first.parts.size() > 1;
    // For text, place is the bounds of the words and former is a frame, so the shift is measured
    // from frame to frame and then applied to the place.
    const QPointF back = first.former.isNull() ? QPointF() : first.former.topLeft() - frame.topLeft();
    const QRectF former = hasParts && targets.size() > 1
                              ? KeptLogos(*first.slide->former).placeOf(QByteArray::fromHex(first.name.toLatin1()))
                              : first.place.translated(back);
    // Where the slides disagree, a spot that is free on all of them may win. The frame moves by as
    // much as the words: with the frame at 40, its words at 47 and a free spot at 60, it goes to
    // 53.
    if (targets.size() > 1 && !hasParts && !isFooter(*first.parts.front()))
        if (const std::optional<QRectF> free = freePlace(former, first.slide->now->size(), taken, 1))
            targets.push_back({&first, {frame.translated(free->topLeft() - first.place.topLeft())}, *free});
    // Compared from left to right: a majority beats everything, then the number of slides that
    // have it there or could, then the shorter way to the former place. Of 5 signs 3 are a
    // majority, since 6 > 5, but 4 of 8 are not. Lost signs count in the total. The distance is
    // negated because the greatest rank wins.
    const auto rank = [&](const Target& target) {
        const auto isThere = [&](const Sign* sign) { return sign->isAt(target); };
        const auto canBe = [&](const Sign* sign) { return sign->isAt(target) || isFreeOn(*sign->slide, target); };
        const bool isUsual = 2 * std::ranges::count_if(signs, isThere) > std::ssize(signs);
        return std::tuple(isUsual, std::ranges::count_if(signs, canBe),
                          -QLineF(target.place.center(), former.center()).length());
    };
    return *std::ranges::max_element(targets, {}, rank);
}

HRESULT setAt(const Target& target, const Sign& sign)
{
    // Gives only its look. Its own frame may have changed by an earlier move, so the frames come
    // from the target, which copied them.
    const Shape& like = *target.like->parts.front();
    _Slide& slide = *sign.slide->now;
    std::vector<Shape*> parts = sign.parts;
    if (parts.empty())
        if (const drawing::AbstractShape* copy = copyShapeToSlide(&slide, &like.drawing()))
            parts.push_back(&copy->api());
    if (parts.empty())
        return E_FAIL;
    // The frames suffice for all parts, since a group holds signs with equally many parts and
    // addLost leaves logos of several parts alone.
    for (size_t at = 0; at < parts.size(); ++at)
        parts[at]->setFrame(target.frames[at]);
    Shape* shape = parts.front();
    if (!shape->drawing().hasText())
        return S_OK;
    // An equal frame puts the words at an equal place only if alignment, size and frame style
    // agree too.
    if (isFooter(*shape)) { // else it has been written as there
        const TextRange words = shape->textFrame().textRange(), wordsThere = like.textFrame().textRange();
        words.paragraphFormat().setAlignment(wordsThere.paragraphFormat().alignment());
        words.font().setSize(wordsThere.font().size());
        shape->drawing().textBody()->setFrameStyle(like.drawing().textBody()->frameStyle());
    }
    return keepNewTextsReadable(slide, ShapeRange({shape}));
}

using Group = std::vector<Sign*>;

// By their names, parts and former places.
std::vector<Group> groupsOf(std::vector<DeckSlide>& deck)
{
    constexpr size_t fewest = 3; // of which one can be seen to differ
    std::map<std::tuple<QString, size_t, std::array<int, 4>>, Group> groups;
    for (DeckSlide& slide : deck)
        for (Sign& sign : slide.signs) {
            // Rounded, so that tiny differences don't split a group. Signs without a former frame
            // all get zeros here and are then told apart by name and number of parts.
            const QRect frame = sign.former.toRect();
            groups[{sign.name, sign.parts.size(), {frame.x(), frame.y(), frame.width(), frame.height()}}].push_back(
                &sign);
        }
    std::vector<Group> found;
    for (const auto& [key, group] : groups)
        if (group.size() >= fewest)
            found.push_back(group);
    return found;
}

// Slides that found no room for it.
void addLost(std::vector<DeckSlide>& deck, Group& group)
{
    const Sign& first = *group.front();
    // Only a single shape that is no footer, had a place of its own and is still on at least half
    // of the slides is brought back. In a deck of 5, a group of 3 is enough, as 6 >= 5.
    if (first.former.isNull() || first.parts.size() > 1 || isFooter(*first.parts.front()) ||
        2 * group.size() < deck.size())
        return;
    // The slide must have shown it at the same rounded frame, must not show it now in any other
    // form, and must not have had it hidden beneath its own shapes, for then nothing was lost.
    const auto isMissing = [&](const DeckSlide& slide) {
        return std::ranges::none_of(group, [&](const Sign* sign) { return sign->slide == &slide; }) &&
               formerFrame(*slide.former, first.name).toRect() == first.former.toRect() &&
               !(first.parts.front()->drawing().hasText()
                     ? saysOn(*slide.now, first.name)
                     : isShownOn(*slide.now, QByteArray::fromHex(first.name.toLatin1()))) &&
               !PageBehind(*slide.former, PageBehind::WithWords).isCovered(first.former);
    };
    // The new sign has no parts and no place, so later only the room on its slide decides whether
    // it gets a copy.
    for (DeckSlide& slide : deck)
        if (isMissing(slide))
            group.push_back(&slide.signs.emplace_back(Sign{&slide, first.name, first.former, {}, {}}));
}

using Moves = std::vector<std::pair<Sign*, Target>>;

// Two can change places, but none goes where another stays.
void dropBlocked(Moves& moves)
{
    const auto placesOf = [](const std::vector<QRectF>& frames, const QRectF& place) {
        return frames.size() > 1 ? frames : std::vector{place};
    };
    // Where a sign will be once all remaining moves are done, which lets two signs swap. A lost
    // sign without a move has an empty place and blocks nothing.
    const auto present = [&](const Sign& sign) {
        const auto move = std::ranges::find(moves, &sign, &Moves::value_type::first);
        return move == moves.end() ? placesOf(framesOf(sign), sign.place)
                                   : placesOf(move->second.frames, move->second.place);
    };
    const auto isBlocked = [&](const auto& move) {
        const std::vector<QRectF> next = placesOf(move.second.frames, move.second.place);
        return std::ranges::any_of(move.first->slide->signs, [&](const Sign& other) {
            return &other != move.first && std::ranges::any_of(present(other), [&](const QRectF& place) {
                return std::ranges::any_of(next, [&](const QRectF& one) { return one.intersects(place); });
            });
        });
    };
    // Starts again after each removal, because a sign that now stays can block another. If A goes
    // to the place of B, and B to that of C, which stays, then B is dropped first and A after it.
    for (auto blocked = moves.begin(); (blocked = std::ranges::find_if(moves, isBlocked)) != moves.end();)
        moves.erase(blocked);
}

} // namespace

HRESULT keepPlacesInDeck(const std::vector<SlideBeforeAndNow>& slides)
{
    // Filled completely before findSigns, since each sign keeps the address of its slide and a
    // growing vector would move the slides.
    std::vector<DeckSlide> deck;
    for (const SlideBeforeAndNow& one : slides)
        deck.push_back({one.former, one.now, {}, {}});
    for (DeckSlide& slide : deck)
        findSigns(slide);
    Moves moves;
    for (Group& group : groupsOf(deck)) {
        // Before usualPlace, so that slides which lost the sign also have a say in where it can
        // go.
        addLost(deck, group);
        const Target target = usualPlace(group);
        for (Sign* sign : group)
            if (!sign->isAt(target) && !leavesItsPlate(*sign, target) && isFreeOn(*sign->slide, target))
                moves.emplace_back(sign, target);
    }
    dropBlocked(moves);
    // Stops at the first failure with the earlier moves already made, so undoing them is up to the
    // step of the caller. S_FALSE tells that nothing had to move.
    for (const auto& [sign, target] : moves)
        if (const HRESULT code = setAt(target, *sign); failed(code))
            return code;
    return moves.empty() ? S_FALSE : S_OK;
}
