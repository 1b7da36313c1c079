#include "zenpando/beautify/newslide/neighbourlook.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/beautify/newslide/neighbourtitle.h"
#include "zenpando/beautify/newslide/newslidebands.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_comparison.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <algorithm>
#include <array>
#include <functional>
#include <iterator>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

DrawingShapes partsOf(Shape& shape)
{
    return collectRangeShapes(ShapeRange({&shape}), Collect::Leaves);
}

bool isDrawnPart(const drawing::AbstractShape* part)
{
    constexpr std::array kinds{ShapeType::AutoShape, ShapeType::Freeform, ShapeType::Line, ShapeType::Picture,
                               ShapeType::VectorPicture};
    return std::ranges::find(kinds, part->api().type()) != kinds.end() && !part->hasText();
}

// A band, a logo. Words, tables and charts are the slides' own, and so are the cards of an earlier new slide.
bool isArt(Shape& shape)
{
    return !KBeautifyShapeUnit(&shape).isBeautifyUnit() && std::ranges::all_of(partsOf(shape), isDrawnPart);
}

bool isAtEdge(const Shape& shape) // where headers and footers are
{
    constexpr double edgeZone = 0.12; // of the page's height
    const double middle = shape.frame().center().y() / shape.page().size().height();
    return middle > 1 - edgeZone || middle < edgeZone;
}

// Near the top, plain words may be a heading.
bool isLabelAtEdge(Shape& shape)
{
    return shape.drawing().hasText() && !shape.isPlaceholder() && isAtEdge(shape) &&
           (!isPlainTextShape(&shape) || shape.frame().center().y() > shape.page().size().height() / 2);
}

// A band at the top or foot with the school's name on it, or a logo with its words.
bool isLetteredArt(Shape& shape)
{
    const DrawingShapes parts = partsOf(shape);
    return shape.type() == ShapeType::Group && isAtEdge(shape) && std::ranges::any_of(parts, isDrawnPart) &&
           std::ranges::all_of(parts,
                               [](const drawing::AbstractShape* part) { return part->hasText() || isDrawnPart(part); });
}

// Added, but nothing typed yet: all that it shows is its layout and, where that counts, the look that it was given.
enum class Shows { LayoutAlone, LayoutAndArt };
bool isUnwritten(_Slide& slide, Shows most)
{
    std::vector<Shape*> shapes = slide.shapes().range().shapes();
    std::erase_if(shapes, [](const Shape* shape) { return isHeaderOrFooter(*shape); });
    const auto isEmptyPlace = [](const Shape* shape) {
        return shape->isPlaceholder() && !placeholder::hasContent(*shape);
    };
    const auto isLook = [](Shape* shape) {
        return !shape->isPlaceholder() && (isArt(*shape) || isLabelAtEdge(*shape));
    };
    return std::ranges::any_of(shapes, isEmptyPlace) && std::ranges::all_of(shapes, [&](Shape* shape) {
               return isEmptyPlace(shape) || (most == Shows::LayoutAndArt && isLook(shape));
           });
}

// From the gap behind so many slides on, those before it first. Earlier new slides don't count beside others.
std::vector<_Slide*> writtenAround(_Presentation& presentation, int position)
{
    constexpr size_t farthest = 6;
    const Slides& slides = presentation.slides();
    std::vector<_Slide*> around;
    for (const Shows unwritten : {Shows::LayoutAndArt, Shows::LayoutAlone}) {
        const auto walk = [&](int number, int step) {
            std::vector<_Slide*> written;
            for (; slides.item(number) && written.size() < farthest; number += step)
                if (!isUnwritten(*slides.item(number), unwritten))
                    written.push_back(slides.item(number));
            return written;
        };
        const std::array sides{walk(position, -1), walk(position + 1, 1)};
        for (size_t distance = 0; distance < farthest; ++distance)
            for (const std::vector<_Slide*>& side : sides)
                if (distance < side.size())
                    around.push_back(side[distance]);
        if (!around.empty())
            break;
    }
    return around;
}

bool saysMuch(_Slide& slide)
{
    constexpr int fewestLetters = 60;
    constexpr int fewestShapes = 12;
    const DrawingShapes shapes = collectSlideShapes(slide.shapes(), Collect::Leaves);
    int letters = 0;
    for (drawing::AbstractShape* shape : shapes)
        letters += getShapeTextRange(&shape->api()).text().size();
    return slide.index() > 1 && (hasHeading(slide) || letters >= fewestLetters || int(shapes.size()) >= fewestShapes);
}

// Some decks have the layout of titles everywhere, but on earlier new slides: then what stands on a slide tells.
std::vector<_Slide*> nearestWithContent(_Presentation& presentation, int position)
{
    constexpr size_t most = 3; // so that two can outvote one that is unlike them
    const std::vector<_Slide*> around = writtenAround(presentation, position);
    const auto nearest = [&](auto isMeant) {
        std::vector<_Slide*> found;
        std::ranges::copy_if(around, std::back_inserter(found), isMeant);
        const auto isHeaded = [](_Slide* slide) { return hasHeading(*slide); };
        const auto tells = [&](_Slide* slide) { return isHeaded(slide) || saysMuch(*slide); };
        if (2 * std::ranges::count_if(found, isHeaded) >= std::ranges::count_if(found, tells))
            std::ranges::stable_partition(found, isHeaded); // the others may be covers and dividers
        found.resize(std::min(most, found.size()));
        return found;
    };
    const std::vector<_Slide*> found =
        nearest([](_Slide* slide) { return !hasHeadingLayout(*slide) && slide->shapes().count() > 0; });
    const auto isNoModel = [](_Slide* slide) {
        const bool isBareCover = slide->index() == 1 && !hasHeading(*slide); // of plain texts on a blank layout
        return isTextSlide(slide) || isBareCover;
    };
    if (!std::ranges::all_of(found, isNoModel))
        return found;
    const std::vector<_Slide*> telling = nearest([](_Slide* slide) { return isTextSlide(slide) || saysMuch(*slide); });
    return telling.empty() ? found : telling;
}

bool isBetween(const _Slide& slide, const _Slide& one, const _Slide& other)
{
    return (one.index() - slide.index()) * (other.index() - slide.index()) < 0;
}

bool standsOn(_Slide& slide, Shape& shape)
{
    const DrawingShapes parts = partsOf(shape);
    const auto areAlike = [](drawing::AbstractShape* one, drawing::AbstractShape* other) {
        return shapesEquivalent(one, other) &&
               (!one->hasText() || (other->hasText() && one->textBody()->text() == other->textBody()->text()));
    };
    return std::ranges::any_of(slide.shapes().range().shapes(), [&](Shape* other) {
        return shapesEquivalent(&shape.drawing(), &other->drawing()) &&
               std::ranges::equal(parts, partsOf(*other), areAlike);
    });
}

// Some grounds lie under panels that fill most of the page.
bool showsItsGround(_Slide& slide)
{
    constexpr int samples = 400;
    const QPolygonF page(QRectF({}, slide.size()));
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    const std::vector<QRgb> ground = grounds.colorsBehind(page, samples);
    for (Shape* shape : slide.shapes().range())
        if (isArt(*shape) && shape->type() != ShapeType::Picture)
            grounds.add(*shape);
    const std::vector<QRgb> seen = grounds.colorsBehind(page, samples);
    size_t same = 0;
    for (size_t i = 0; i < ground.size(); ++i)
        same += ground[i] == seen[i];
    return same > ground.size() / 2;
}

// Each carries it by itself.
bool shareAGround(_Slide& one, _Slide& other)
{
    return !one.followMasterBackground() && !other.followMasterBackground() &&
           one.background().item(1)->fill() == other.background().item(1)->fill() && showsItsGround(one) &&
           showsItsGround(other);
}

// Where a slide has its words, or will have them.
std::vector<QRectF> contentPlaces(_Slide& slide)
{
    constexpr QRectF usual(0.1, 0.2, 0.8, 0.7), middle(0.1, 0.3, 0.8, 0.5); // of the page
    const auto onPage = [&](const QRectF& part) {
        return mapRectBetweenFrames(part, {{}, slide.size()}, {0, 0, 1, 1});
    };
    std::vector<QRectF> places;
    for (const Shape* shape : slide.shapes().range())
        if (!shape->isTitle() && !isHeaderOrFooter(*shape))
            places.push_back(shape->frame());
    places.push_back(onPage(places.empty() ? usual : middle)); // which narrow ones may leave free
    return places;
}

// Part of what two slides show, such as the disc behind a picture, a line between columns, or a drawing. Bands come
// from the edge of the page, and panels reach around a card.
bool isAmongContent(const Shape& art, _Slide& slide)
{
    const QRectF place = art.frame();
    const bool isInside = QRectF({}, slide.size()).adjusted(1, 1, -1, -1).contains(place);
    return std::ranges::any_of(contentPlaces(slide), [&](const QRectF& card) {
        if (place.contains(card))
            return false;
        return art.type() == ShapeType::Group || art.drawing().hasText()
                   ? card.intersects(place)
                   : card.contains(place.center()) &&
                         (isInside || (place.width() < 2 * card.width() && place.height() < card.height()));
    });
}

// On another one, too, or there is no other.
bool isUsual(const Neighbours& neighbours, const std::function<bool(_Slide&)>& isSo)
{
    return neighbours.others.empty() ||
           std::ranges::any_of(neighbours.others, [&](_Slide* other) { return isSo(*other); });
}

// The fill alone: pictures and panels are made for what else their layout has.
std::optional<drawing::Fill> plainGroundOf(_Slide& slide)
{
    const drawing::Fill ground = pageOfGround(slide).background().item(1)->fill();
    return ground.kind() != drawing::FillType::Picture && artBeside(slide, {}).empty() ? std::optional(ground)
                                                                                       : std::nullopt;
}

// That of their layout, which the slide's has not.
bool shareAGroundOfTheirLayout(const Neighbours& neighbours, _Slide& slide)
{
    const std::optional<drawing::Fill> ground = plainGroundOf(*neighbours.model);
    const std::optional<drawing::Fill> own = plainGroundOf(slide);
    return neighbours.model->followMasterBackground() && ground && own && ground != own &&
           isUsual(neighbours, [&](_Slide& other) { return plainGroundOf(other) == ground; });
}

// Each in its own colour, so that the layout's would be the only one of its kind.
bool haveColorsUnlike(const Neighbours& neighbours, _Slide& slide)
{
    constexpr int visibly = 20; // of 255
    std::vector<_Slide*> slides = neighbours.others;
    slides.push_back(neighbours.model);
    const auto hasPhoto = [](_Slide* slide) { return slide->background().item(1)->fill().hasBlip(); };
    if (std::ranges::any_of(slides, &_Slide::followMasterBackground) || std::ranges::any_of(slides, hasPhoto) ||
        !showsItsGround(*neighbours.model))
        return false;
    const auto colorOf = [](_Slide& one) {
        return SlideGrounds(one, SlideGrounds::PageAlone).behind({{}, one.size()}).value_or(Qt::white).rgb();
    };
    return std::ranges::all_of(
        slides, [&, own = colorOf(slide)](_Slide* other) { return differenceBetween(colorOf(*other), own) > visibly; });
}

Neighbours compared(_Slide& model, const std::vector<_Slide*>& others)
{
    Neighbours neighbours{&model, others};
    neighbours.shareGround = !model.followMasterBackground() &&
                             isUsual(neighbours, [&](_Slide& other) { return shareAGround(model, other); });
    return neighbours;
}

bool isLarge(const Shape* art)
{
    constexpr double least = 0.5; // of the page, along a side
    const QSizeF page = art->page().size();
    return art->width() > least * page.width() || art->height() > least * page.height();
}

std::vector<Shape*> sharedArt(const Neighbours& neighbours)
{
    std::vector<Shape*> shared = neighbours.model->shapes().range().shapes();
    std::erase_if(shared, [&](Shape* shape) {
        const auto hasIt = [&](_Slide* other) { return standsOn(*other, *shape); };
        const bool isShared = isArt(*shape) ? std::ranges::any_of(neighbours.others, hasIt)
                                            : isLetteredArt(*shape) && !neighbours.others.empty() &&
                                                  std::ranges::all_of(neighbours.others, hasIt);
        return !isShared;
    });
    return shared;
}

// Words that stand alike at the edge of many slides. A new slide without words of its own can't tell.
std::vector<Shape*> sharedLabels(const Neighbours& neighbours)
{
    std::vector<_Slide*> slides{neighbours.model};
    std::ranges::copy(neighbours.others, std::back_inserter(slides));
    const auto told = std::ranges::find_if_not(slides, isTextSlide);
    if (told == slides.end())
        return {};
    LikeShapes likes;
    std::vector<Shape*> labels = (*told)->shapes().range().shapes();
    std::erase_if(labels, [&](Shape* shape) { return !isLabelAtEdge(*shape) || likes.countFor(*shape).sameText < 2; });
    return labels;
}

// In another design it has to be all on the slide itself.
bool canTakeLookOf(const _Slide& model, const _Slide& slide)
{
    return model.design() == slide.design() || (artBeside(model, {}).empty() && artBeside(slide, {}).empty());
}

drawing::Fill groundFor(const _Slide& slide, _Slide& model)
{
    const drawing::Fill ground = pageOfGround(model).background().item(1)->fill();
    if (slide.design() == model.design())
        return ground;
    return withColors(ground, [theme = model.themeAgent().interpreter()](const drawing::Color& color) {
        return drawing::Color::fromRgb(color.toRgb(&theme));
    });
}

bool hideTheirMaster(const Neighbours& neighbours)
{
    const auto hidesMaster = [](const _Slide& one) { return !one.displayMasterShapes(); };
    return hidesMaster(*neighbours.model) && isUsual(neighbours, hidesMaster);
}

struct SharedLook {
    bool hasGround = false; // of its own
    std::vector<Shape*> art;
    std::vector<Shape*> labels;
};

// What the neighbours have alike, as far as it doesn't belong to what stands on the slide.
SharedLook sharedLook(const Neighbours& neighbours, _Slide& slide)
{
    const bool hasOwnArt = std::ranges::any_of(slide.shapes().range(), isArtOfTemplate);
    SharedLook look;
    look.hasGround =
        neighbours.shareGround || shareAGroundOfTheirLayout(neighbours, slide) || haveColorsUnlike(neighbours, slide);
    look.art = sharedArt(neighbours);
    if (!hasOwnArt)
        look.labels = sharedLabels(neighbours);
    std::erase_if(look.art, [&](const Shape* shape) { return isAmongContent(*shape, slide); });
    return look;
}

// Neighbours whose titles are plain texts have them beside a bar of their own, which would cross the words here.
HRESULT putBesideBars(Shape& title, const std::vector<Shape*>& art)
{
    constexpr double gap = 10;   // points
    constexpr double touch = 4;  // by which a frame may reach over one, as its words begin further on
    constexpr double most = 0.5; // of the title; lower ones are rules and ornaments
    const QRectF former = title.frame();
    QRectF place = former;
    for (const Shape* shape : art) {
        const QRectF bar = shape->frame();
        if ((bar & former).height() > most * former.height() && bar.right() > place.left() + touch &&
            bar.right() < former.center().x())
            place.setLeft(bar.right() + gap);
    }
    return place == former ? S_OK : title.setFrame(place);
}

HRESULT copyToBack(const std::vector<Shape*>& shapes, _Slide& slide) // all of one slide
{
    ShapeRange copies;
    HRESULT code = shapes.empty() ? S_OK : ShapeRange(shapes).copyTo(slide, ShapeRange::KeepLook, &copies);
    for (int number = copies.count(); succeeded(code) && number > 0; --number)
        code = copies.item(number)->zOrder(Shape::ToBack);
    return code;
}

} // namespace

bool isArtOfTemplate(Shape* shape)
{
    return shape->tags().value(TagKey::unitType) == QLatin1String("i");
}

Neighbours neighboursOf(_Presentation& presentation, int position)
{
    const std::vector<_Slide*> nearest = nearestWithContent(presentation, position);
    if (nearest.empty())
        return {};
    if (nearest.size() > 2) {
        const bool shareGround = shareAGround(*nearest[0], *nearest[1]);
        const bool standsAlone =
            !shareGround && isBetween(*nearest[0], *nearest[1], *nearest[2]) && shareAGround(*nearest[1], *nearest[2]);
        const bool lacksArt = shareGround && sharedArt({nearest[0], {nearest[1], nearest[2]}}).empty() &&
                              !sharedArt({nearest[1], {nearest[2]}}).empty();
        if (standsAlone || lacksArt)
            return compared(*nearest[1], {nearest[2]});
    }
    std::vector<_Slide*> others;
    std::ranges::copy_if(nearest, std::back_inserter(others), [&](const _Slide* other) {
        return other != nearest.front() && std::ranges::none_of(nearest, [&](const _Slide* slide) {
                   return isBetween(*slide, *nearest.front(), *other);
               });
    });
    return compared(*nearest.front(), others);
}

bool carryLargeArt(const Neighbours& neighbours)
{
    if (!neighbours.model)
        return false;
    _Slide& model = *neighbours.model;
    return (neighbours.shareGround && model.background().item(1)->fill().kind() == drawing::FillType::Picture) ||
           std::ranges::any_of(sharedArt(neighbours), isLarge);
}

HRESULT takeLookOf(const Neighbours& neighbours, _Slide& slide)
{
    if (!neighbours.model || !canTakeLookOf(*neighbours.model, slide))
        return S_OK;
    HRESULT code = hideTheirMaster(neighbours) ? slide.setDisplayMasterShapes(false) : S_OK;
    const bool hasOwnArt = std::ranges::any_of(slide.shapes().range(), isArtOfTemplate);
    if (failed(code) || (hasOwnArt && carryLargeArt(neighbours)))
        return code;
    code = standBelowBand(slide, sharedArt(neighbours));
    SharedLook look = sharedLook(neighbours, slide);
    if (succeeded(code) && look.hasGround) {
        code = slide.setFollowMasterBackground(false);
        if (succeeded(code))
            code = slide.background().item(1)->setFill(groundFor(slide, *neighbours.model));
    }
    if (failed(code))
        return code;

    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    for (Shape* shape : look.art)
        grounds.add(*shape);
    code = standBesideBands(slide, grounds, *neighbours.model);
    if (Shape* title = titlePlaceholderOf(slide.shapes()); title && succeeded(code)) {
        code = putBesideBars(*title, look.art);
        // Marks that part the others' titles, or belong to titles that stand elsewhere.
        std::erase_if(look.art, [&, place = title->frame()](const Shape* mark) {
            const QRectF frame = mark->frame();
            return hasOwnArt ? place.intersects(frame.adjusted(-1, -1, 1, 1))
                             : place.contains(frame.topLeft()) && place.contains(frame.bottomRight());
        });
    }
    std::erase_if(look.labels, [&](const Shape* label) { return isAmongContent(*label, slide); }); // which has moved
    if (succeeded(code))
        code = copyToBack(look.labels, slide);
    return failed(code) ? code : copyToBack(look.art, slide);
}
