/*
 * Finds the rectangle of a slide in which new content may stand, and moves a template's places
 * into it. The room starts as the union of placeholders and visible content, then is cut step by
 * step by notes, title, header lines, wide bands, art and marks. A room noted earlier in the
 * slide's tags replaces that search as long as the layout's name is the same. Shape places and
 * rooms are twips, while word bounds and the ground sampling use points, so values are converted
 * at these borders.
 */
#include "zenpando/beautify/apply/layout/content_room.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/layout/arrangement.h"
#include "zenpando/beautify/apply/rearranging/free_room.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString roomTag = QStringLiteral("OVO_VQ_LAYOUT_ROOM");

bool isTitle(Shape& shape)
{
    return shape.isTitle() || shape.tags().value(TagKey::unitType) == QLatin1String("a");
}

// Asks the recognition in force and not the shape's own tags, so a reading that was never written
// to the slide counts here too.
QString recognizedTag(const _Slide& slide, const Shape& shape, const QString& tag)
{
    return currentRecognition().tagValueForShape(slide.id(), shape.id(), tag, true);
}

bool isTextUsedAsTitle(const _Slide& slide, const Shape& shape)
{
    return recognizedTag(slide, shape, TagKey::unitType) == QLatin1String("a");
}

bool isLogo(const _Slide& slide, const Shape& shape)
{
    return recognizedTag(slide, shape, TagKey::unitType) == QLatin1String("j");
}

// A source or remark at the foot, which stays there.
bool isNote(const _Slide& slide, const Shape& shape)
{
    return recognizedTag(slide, shape, TagKey::unitType) == QLatin1String("f") &&
           recognizedTag(slide, shape, TagKey::unitIndex) == QLatin1String("3");
}

// Some decks have their headlines in places for texts.
QRectF contentPlaces(SlideBase* page, const Shape* title = nullptr)
{
    // Stays null for a slide without a layout, as a null page has no shapes to join.
    QRectF places;
    for (Shape* shape : page ? page->shapes().range() : ShapeRange())
        if (const int type = shape->placeholderType();
            shape != title && (type == int(PlaceholderType::Body) || type == int(PlaceholderType::Object)))
            places |= shownPlace(*shape);
    return places;
}

bool isTitleOf(const _Slide& slide, Shape& shape)
{
    return isTitle(shape) || isTextUsedAsTitle(slide, shape);
}

Shape* titleAmong(const _Slide& slide, const ShapeRange& shapes)
{
    const auto title = std::ranges::find_if(shapes, [&](Shape* shape) { return isTitleOf(slide, *shape); });
    return title == shapes.end() ? nullptr : *title;
}

// Some titles are grouped with the band behind them, or with more. Signs may stand beside them.
QRectF shownContent(_Slide& slide, const ShapeRange& shapes)
{
    // A sign has its middle within the title's height, is less than 1.6 times as high as the title
    // and less than twice as wide as high. Beside a title 1000 high, a picture of 1500 by 1200
    // passes on a page of 19200 by 10800: 1.8 million square twips against a limit of about 8.3
    // million. Without a title the head is null and nothing passes.
    constexpr double largestSign = 0.04; // of the page; some titles are as high as the photo beside them
    const QSizeF page = getOwnerSlideSize(&slide, SizeUnit::Twips);
    Shape* title = titleAmong(slide, shapes);
    const QRectF head = title ? shownPlace(*title) : QRectF();
    QRectF shown;
    for (Shape* shape : shapes) {
        // A fresh TakenContent has nothing marked as taken, so this asks whether the shape holds
        // content at all.
        if (isTitleOf(slide, *shape) || isHeaderOrFooter(*shape) || !TakenContent().holdsContent(*shape) ||
            isLogo(slide, *shape) || isNote(slide, *shape))
            continue;
        const DrawingShapes members = collectRangeShapes(ShapeRange({shape}), Collect::Leaves);
        const bool holdsTitle = shape->drawing().isGroup() && std::ranges::any_of(members, [&](const auto* member) {
                                    return isTitleOf(slide, member->api());
                                });
        const QRectF place = shownPlace(*shape);
        const bool isSign = head.top() < place.center().y() && place.center().y() < head.bottom() &&
                            place.height() < head.height() * 1.6 && place.width() < place.height() * 2 &&
                            place.width() * place.height() < largestSign * page.width() * page.height();
        // A group with the title in it counts by its items, so that the title's band doesn't pull
        // the content up to the head of the page. Signs add a null rectangle, which leaves the
        // union as it is.
        shown |= holdsTitle ? shownContent(slide, shape->groupItems()) : isSign ? QRectF() : place;
    }
    return shown;
}

// Words may begin far below the top of their place, where a headline reaches into that.
double seenTop(const _Slide& slide, const std::vector<Shape*>& shapes)
{
    // The largest number stands for "no content". Callers that take the smaller of two tops can
    // use it without a special case.
    double top = std::numeric_limits<double>::max();
    for (Shape* shape : shapes)
        if (!isTitleOf(slide, *shape) && !isHeaderOrFooter(*shape) && TakenContent().holdsContent(*shape))
            top = std::min(top, shape->isPlaceholder() && shapeHasText(shape)
                                    ? pointsToTwips(shapeWordBounds(*shape).top())
                                    : shownPlace(*shape).top());
    return top;
}

// Where a line ends that stands between the title and the content, and that no layout takes; else 0.
double endOfHead(const _Slide& slide, const std::vector<Shape*>& shapes)
{
    // Texts with a recognized unit type are taken by a layout, the others stay. A staying line
    // counts just when it ends above the first taken content, and the lowest of these decides. If
    // nothing is taken, the limit is the largest number and each staying line counts, so the
    // caller has to compare the result with the room's middle.
    std::vector<Shape*> taken, staying;
    for (Shape* shape : shapes)
        if (shapeHasText(shape) && !isHeaderOrFooter(*shape))
            (recognizedTag(slide, *shape, TagKey::unitType).isEmpty() ? staying : taken).push_back(shape);
    const double top = seenTop(slide, taken);
    double end = 0;
    for (const Shape* shape : staying)
        if (const double bottom = pointsToTwips(shapeWordBounds(*shape).bottom()); bottom < top)
            end = std::max(end, bottom);
    return end;
}

QString layoutName(const _Slide& slide)
{
    return slide.layout() ? slide.layout()->name() : QString();
}

// In parts of the page, with the layout that it holds for.
std::optional<QRectF> notedRoom(_Slide& slide, const QSizeF& page)
{
    // Four parts of the page and then the layout's name, such as "0.0500 0.2000 0.9000 0.7000
    // Title Only". The name may hold spaces, so the rest is joined again. An empty tag splits into
    // one piece and is refused, while an empty name still gives five.
    const QStringList sides = slide.tags().value(roomTag).split(' ');
    if (sides.size() < 5 || sides.mid(4).join(' ') != layoutName(slide))
        return {};
    return QRectF(sides[0].toDouble() * page.width(), sides[1].toDouble() * page.height(),
                  sides[2].toDouble() * page.width(), sides[3].toDouble() * page.height());
}

// Moves a side into the room, and makes it shorter only when that is.
void fitSide(double& start, double& length, double roomStart, double roomLength)
{
    // The length goes first: only when it fits is the upper bound of the clamp not below the lower
    // one. A side from 900 with length 500 in a room from 0 to 1000 keeps its length and starts at
    // 500.
    length = std::min(length, roomLength);
    start = std::clamp(start, roomStart, roomStart + roomLength - length);
}

// Words may begin right below the band of a headline, but a card would press on it.
void leaveAirAtArt(QRectF& room, _Slide& slide)
{
    constexpr double strip = 80, air = 280; // twips
    constexpr int visibly = 40;             // of 255
    // Looks at the page without the slide's own shapes, so that a card of the user's isn't taken
    // for the edge of a band.
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    const auto edgeAt = [&](double side) -> std::optional<double> {
        std::optional<int> above;
        // Eight strips, from 360 twips before the side to 280 after it. Neighbours are compared,
        // so a soft gradient passes and a sharp step counts: grey 250 beside 200 differs by 50,
        // more than the 40 allowed. A strip without a readable colour breaks the chain, and the
        // next one has nothing to be compared with.
        for (double top = side - air - strip; top < side + air; top += strip) {
            const std::optional<QColor> color = page.behind(rectTwipsToPoints({room.left(), top, room.width(), strip}));
            const std::optional<int> light = color ? std::optional(qGray(color->rgb())) : std::nullopt;
            if (above && light && std::abs(*light - *above) > visibly)
                return top;
            above = light;
        }
        return {};
    };
    const std::optional<double> above = edgeAt(room.top()), below = edgeAt(room.bottom());
    // The side moves inwards alone. An edge at 2000 puts the top at 2280, unless the room begins
    // lower already.
    if (above)
        room.setTop(std::max(room.top(), *above + air));
    if (below)
        room.setBottom(std::min(room.bottom(), *below - air));
}

// The places of many layouts reach into the band below a headline, or into art at the foot of the page, where their
// slides have nothing.
void leaveOutArt(QRectF& room, _Slide& slide, const QRectF& content)
{
    constexpr double strip = 80; // twips
    constexpr double air = 160;
    constexpr int visibly = 40; // of 255
    const SlideGrounds grounds(slide);
    const auto lightAt = [&](double top) -> std::optional<int> {
        const std::optional<QColor> color =
            grounds.behind(rectTwipsToPoints({content.left(), top, content.width(), strip}));
        return color ? std::optional(qGray(color->rgb())) : std::nullopt;
    };
    // Compares with the ground right beside the content, not with the neighbouring strip, so slow
    // changes add up here. If that ground can't be read, nothing counts as art.
    const auto isArt = [&](double top, const std::optional<int>& ground) {
        const std::optional<int> light = lightAt(top);
        return light && ground && std::abs(*light - *ground) > visibly;
    };
    // Walks outwards from the content, one strip at a time, until art or a little beyond the room.
    // Starting at the content makes sure that the first art met is the one next to it.
    double top = content.top() - strip, bottom = content.bottom();
    const std::optional<int> above = lightAt(top), below = lightAt(bottom);
    while (top > room.top() - air && !isArt(top, above))
        top -= strip;
    while (bottom < room.bottom() + air && !isArt(bottom, below))
        bottom += strip;
    // Leaves air below the art strip but never cuts into the content. With content from 3000 and
    // art in the strip at 2440, the room may begin at 2440 + 80 + 160 = 2680. If no art was met,
    // the top moves down by less than two strips.
    room.setTop(std::max(room.top(), std::min(top + strip + air, content.top())));
    room.setBottom(std::min(room.bottom(), std::max(bottom - air, content.bottom())));
}

} // namespace

Shape* titleOf(_Slide& slide)
{
    return titleAmong(slide, slide.shapes().range());
}

QRectF contentRoom(_Slide& slide)
{
    // A room below a fifth of the page, or lower than 0.4 of its height, is stretched down to 0.9
    // of the height: on a page 10800 high, one of 3000 reaches at least 9720. The same fifth
    // decides at the end whether the result is of use.
    constexpr double leastOfPage = 0.2, leastHeight = 0.4;
    constexpr double lowestOfPage = 0.9;
    constexpr double acrossPage = 0.9;
    constexpr double airAboveNote = 0.04, airBelowHead = 0.03;
    const QSizeF page = getOwnerSlideSize(&slide, SizeUnit::Twips);
    const auto isTooLittle = [&](const QRectF& room) {
        return room.width() * room.height() < leastOfPage * page.width() * page.height();
    };
    // Must come first: after a layout was applied, the slide's shapes may show less than the room
    // that they were given.
    if (const std::optional<QRectF> noted = notedRoom(slide, page))
        return *noted;
    // Users move and widen the places on their slides, beside art that their layouts don't know.
    const ShapeRange shapes = slide.shapes().range();
    Shape* title = titleAmong(slide, shapes);
    // The layout's places count only if the slide has none of its own. The title is left out, as
    // it may sit in a body placeholder.
    QRectF places = contentPlaces(&slide, title);
    if (places.isEmpty())
        places = contentPlaces(slide.layout());
    // Fixtures don't count as content, but a title among them stays in the list: the search for
    // signs beside the title needs it.
    const std::vector<Shape*> fixtures = fixturesOf(slide);
    std::vector<Shape*> moving = shapes.shapes();
    std::erase_if(moving, [&](Shape* shape) {
        return std::ranges::find(fixtures, shape) != fixtures.end() && !isTitleOf(slide, *shape);
    });
    const QRectF content = shownContent(slide, ShapeRange(moving)) & QRectF({}, page);
    QRectF room = places | content;
    // Some are as high as their text, and grow with it.
    if (!room.isEmpty() && (isTooLittle(room) || room.height() < leastHeight * page.height()))
        room.setBottom(std::max(room.bottom(), lowestOfPage * page.height()));
    // Notes count only in the lower half of the room; each may raise the bottom further, and none
    // can lower it.
    for (Shape* shape : slide.shapes().range())
        if (const double top = shownPlace(*shape).top(); isNote(slide, *shape) && top > room.center().y())
            room.setBottom(std::min(room.bottom(), top - airAboveNote * page.height()));
    // The room begins a sixtieth of the page below the title, but not below the first content.
    // With a title ending at 2000 on a page 10800 high that is 2180; content that starts at 2050
    // makes it 2050. A title whose end lies below the middle of the content is no head and changes
    // nothing.
    if (title && !content.isEmpty())
        if (const double bottom = shownPlace(*title).bottom() + page.height() / 60; bottom < content.center().y())
            room.setTop(std::max(room.top(), std::min(bottom, std::max(content.top(), seenTop(slide, moving)))));
    if (const double end = endOfHead(slide, moving); end > 0 && end < room.center().y())
        room.setTop(std::max(room.top(), end + airBelowHead * page.height()));
    for (Shape* shape : fixtures) // bands above and below the content
        if (const QRectF band = shownPlace(*shape); band.width() > acrossPage * page.width()) {
            // A band that crosses the middle of the room is neither above nor below it, and takes
            // nothing away.
            if (band.top() > room.center().y())
                room.setBottom(std::min(room.bottom(), band.top()));
            else if (band.bottom() < room.center().y())
                room.setTop(std::max(room.top(), band.bottom()));
        }
    // Needs content, as the walk starts at its edges and samples its width.
    if (!content.isEmpty())
        leaveOutArt(room, slide, content);
    // The marks are looked up in points and come back in points. One that meets the room starts
    // above its bottom, so setting the bottom directly can only shorten the room.
    for (const QRectF& mark : marksBeside(slide, rectTwipsToPoints(content)))
        if (const QRectF place = rectPointsToTwips(mark); place.intersects(room) && place.top() > room.center().y())
            room.setBottom(place.top() - page.height() / 60);
    // Comes last, because it looks for edges of art around the final top and bottom; an earlier
    // cut would move them away from where it looked.
    leaveAirAtArt(room, slide);
    return isTooLittle(room) ? QRectF() : room;
}

double topOfContent(_Slide& slide)
{
    return seenTop(slide, slide.shapes().range().shapes());
}

HRESULT noteContentRoom(_Slide& slide, const QRectF& room)
{
    // Parts of the page instead of twips keep the note true when the page size changes. Four
    // decimals are steps of about 2 twips on a width of 19200. The order and the name at the end
    // are what notedRoom reads.
    const QSizeF page = getOwnerSlideSize(&slide, SizeUnit::Twips);
    QStringList sides;
    for (const double side : {room.left() / page.width(), room.top() / page.height(), room.width() / page.width(),
                              room.height() / page.height()})
        sides.append(QString::number(side, 'f', 4));
    return slide.tags().add(roomTag, (sides << layoutName(slide)).join(' '));
}

bool tablesStandInRoom(_Slide& slide, const QRectF& room)
{
    constexpr double tolerance = 100; // twips
    const ShapeRange shapes = slide.shapes().range();
    return std::none_of(shapes.begin(), shapes.end(), [&](Shape* shape) {
        return shape->table() && shownPlace(*shape).bottom() > room.bottom() + tolerance;
    });
}

static std::vector<Shape*> placesOf(_Slide& templateSlide)
{
    // What a template can move: its title, headers and footers keep their places.
    std::vector<Shape*> places = templateSlide.shapes().range().shapes();
    std::erase_if(places, [](Shape* shape) { return isTitle(*shape) || isHeaderOrFooter(*shape); });
    return places;
}

bool standsBesideTitle(_Slide& slide, const QRectF& room)
{
    return std::ranges::any_of(slide.shapes().range(), [&](Shape* shape) {
        return isTitleOf(slide, *shape) && areSideBySide(shownPlace(*shape), room);
    });
}

HRESULT fitPlacesIntoRoom(_Slide& copy, const QRectF& room, PlacesInRoom* fitted, bool fromTop)
{
    const ShapeRange shapes(placesOf(copy));
    const QRectF own = shapes.outerRectangle();
    // Past this line the result is written; before it, the caller's rectangles stay as they came.
    // From the top, even places that fit are laid out anew.
    if (shapes.count() == 0 || (room.contains(own) && !fromTop))
        return S_OK;
    // With fromTop the places start at the room's top whatever their own was. Places 5000 high in
    // a room from 2500 to 7000 become 4500 high and start at 2500.
    double left = own.left(), top = fromTop ? room.top() : own.top(), width = own.width(), height = own.height();
    fitSide(left, width, room.left(), room.width());
    fitSide(top, height, room.top(), room.height());
    *fitted = {own, {left, top, width, height}};
    return layoutShapesInRect(fitted->to, shapes);
}

HRESULT mirrorPlaces(_Slide& templateSlide)
{
    return mirrorOnPage(ShapeRange(placesOf(templateSlide)));
}
