#include "zenpando/beautify/apply/memory/titles_of_deck.h"

#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"
#include "zenpando/beautify/apply/memory/words/formertext.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <optional>
#include <set>

using namespace BEAUTIFYDOCUMENT;

static size_t linesOf(const Shape& shape) // as it is seen: the former slide may be the user's own
{
    return shape.drawing().hasText() ? seenLines(shape.drawing()).size() : 0;
}

static double leftOf(const Shape& shape)
{
    return shape.left() + (shape.drawing().hasText() ? shape.textFrame().marginLeft() : 0);
}

// A rule of the look below it, or a bar above.
bool isInLineWithArt(const Shape& title)
{
    constexpr double nearly = 2, close = 30; // points
    const QRectF words = shapeWordBounds(title);
    return std::ranges::any_of(allArtBeside(title.page(), words), [&](const QRectF& art) {
        const bool isInMiddle = art.width() < words.width() && std::abs(art.center().x() - words.center().x()) < nearly;
        return (isInMiddle || std::abs(art.left() - words.left()) < nearly) && art.bottom() > words.top() - close &&
               art.top() < words.bottom() + close;
    });
}

namespace
{

struct MovedTitle {
    Shape* title;
    const Shape* before;
    double former, by;         // where its words began, and how far they have moved in; out, if less than 0
    std::vector<Shape*> texts; // in their places in line below it
};

std::vector<Shape*> wordsInLineBelow(const Shape& title)
{
    constexpr double nearly = 2; // points
    std::vector<Shape*> words;
    for (Shape* shape : title.page().shapes().range())
        if (!placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())) && shape->drawing().hasText() &&
            shape->top() > title.top() && std::abs(leftOf(*shape) - leftOf(title)) < nearly)
            words.push_back(shape);
    return words;
}

std::vector<Shape*> textsInLineBelow(const Shape& title) // in places of the layout
{
    std::vector<Shape*> texts = wordsInLineBelow(title);
    std::erase_if(texts, [](const Shape* text) { return !text->isPlaceholder(); });
    return texts;
}

// Covers and the like have them from their design, with a rule between them.
bool isInLineWithNewWords(const Shape& title, _Slide& former)
{
    return std::ranges::any_of(wordsInLineBelow(title),
                               [&](const Shape* words) { return !former.shapes().findById(words->id()); });
}

bool isSubtitle(const Shape* text)
{
    return PlaceholderKind(text->placeholderKind()) == PlaceholderKind::Subtitle;
}

std::optional<MovedTitle> movedTitle(const SlideBeforeAndNow& slide)
{
    constexpr double least = 0.0057, most = 0.047; // of the page's width; less is hardly seen
    const auto beginsAtLeft = [](const Shape& shape) {
        return shape.textFrame().textRange().paragraphFormat().alignment() == AlignLeft;
    };
    Shape* title = titlePlaceholderOf(slide.now->shapes());
    const Shape* before = title ? titlePlaceholderOf(slide.former->shapes()) : nullptr;
    const bool isAgenda = slide.now->tags().value(TagKey::slideType) == QLatin1String("contents"); // set anew
    if (!before || isAgenda || title->rotation() != 0 || !beginsAtLeft(*before) || !beginsAtLeft(*title) ||
        isInLineWithNewWords(*title, *slide.former) || isInLineWithArt(*title))
        return {};
    std::vector<Shape*> texts = textsInLineBelow(*title);
    if (std::ranges::any_of(texts, isSubtitle))
        return {}; // the words of a cover stand apart from those of other slides
    const double by = leftOf(*title) - leftOf(*before), width = slide.now->size().width();
    return std::abs(by) > least * width && std::abs(by) < most * width
               ? std::optional(MovedTitle{title, before, leftOf(*before), by, std::move(texts)})
               : std::nullopt;
}

bool isInLineBelow(const MovedTitle& moved, const SlideBeforeAndNow& slide)
{
    constexpr double nearly = 2; // points
    return std::ranges::any_of(slide.now->shapes().range(), [&](const Shape* shape) {
        const Shape* own = shape == moved.title ? nullptr : slide.former->shapes().findById(shape->id());
        return own && shape->visible() != TriFalse && shape->top() > moved.title->top() &&
               std::abs(leftOf(*own) - moved.former) < nearly && std::abs(leftOf(*shape) - leftOf(*own)) < nearly;
    });
}

constexpr double sameLine = 0.5; // points

// The place that a design has for such texts, if the titles of all who stand there began where this one did; else that
// of the text alone.
Shape& placeToMove(Shape& text, double former, const std::vector<SlideBeforeAndNow>& slides)
{
    Shape* place = text.placeholderSource();
    const auto beganElsewhere = [&](_Slide* slide) {
        if (slide->layout() != &place->page())
            return false;
        const auto one = std::ranges::find(slides, slide, &SlideBeforeAndNow::now);
        if (one == slides.end())
            return true;
        const Shape* before = titlePlaceholderOf(one->former->shapes());
        return before && std::abs(leftOf(*before) - former) >= sameLine;
    };
    const bool isShared = place && place->frame() == text.frame() &&
                          std::ranges::none_of(text.presentation().slides().all(), beganElsewhere);
    return isShared ? *place : text;
}

void beginAt(double former, Shape& text, size_t lines, const std::vector<SlideBeforeAndNow>& slides)
{
    const double by = leftOf(text) - former;
    if (std::abs(by) < sameLine)
        return; // with the place of all
    const QRectF frame = text.frame();
    const QRectF whole = frame.translated(-by, 0), atLeft = frame.adjusted(-by, 0, 0, 0);
    const QRectF& wanted = by > 0 ? whole : atLeft;
    placeToMove(text, former, slides).setFrame(wanted);
    if (text.frame() != wanted)
        text.setFrame(wanted);
    text.drawing().textBody()->layoutNow();
    if (linesOf(text) > lines) {
        text.setFrame(by > 0 ? atLeft : whole);
        text.drawing().textBody()->layoutNow();
    }
}

// More room may put a broken title on one line, which would run into a logo.
void moveBack(const MovedTitle& moved, const std::vector<SlideBeforeAndNow>& slides)
{
    beginAt(moved.former, *moved.title, linesOf(*moved.before), slides);
    for (Shape* text : moved.texts)
        beginAt(moved.former, *text, linesOf(*text), slides);
    for (const Shape* shape : moved.title->page().shapes().range())
        if (isLogo(*shape) && isShown(*shape))
            keepTitleOff(shape->frame(), static_cast<_Slide&>(moved.title->page()));
}

// A subtitle that began nearly where the title did, on its next line, goes as far as the title has gone.
void bringSubtitleAlong(const MovedTitle& moved)
{
    constexpr double nearly = 8, hardly = 0.5; // points
    const QRectF title = shapeWordBounds(*moved.before);
    for (Shape* shape : moved.title->page().shapes().range()) {
        const Shape* own = shape == moved.title ? nullptr : moved.before->page().shapes().findById(shape->id());
        if (!own || !own->drawing().hasText() || !shape->drawing().hasText() || own->fill() ||
            std::abs(leftOf(*shape) - leftOf(*own)) > hardly || std::abs(leftOf(*own) - moved.former) > nearly)
            continue;
        const QRectF words = shapeWordBounds(*own);
        if (words.top() > title.center().y() && words.top() < title.bottom() + words.height())
            shape->setLeft(shape->left() + float(moved.by));
    }
}

// Where its words stand: their height, and the side or the middle that they are aligned by.
QPointF placeOf(const Shape& title)
{
    const QRectF words = shapeWordBounds(title);
    const int alignment = title.textFrame().textRange().paragraphFormat().alignment();
    return {alignment == AlignCenter  ? words.center().x()
            : alignment == AlignRight ? words.right()
                                      : words.left(),
            words.center().y()};
}

double gapBelow(const Shape& title)
{
    const QRectF words = shapeWordBounds(title);
    double gap = title.page().size().height() - words.bottom();
    for (const drawing::AbstractShape* leaf : collectSlideShapes(title.page().shapes(), Collect::Leaves)) {
        const QRectF place = leaf->hasText() ? shapeWordBounds(leaf->api()) : seenFrame(leaf->api());
        const bool isBlank = leaf->isPlaceholder() && leaf->textBody() && !leaf->hasText();
        if (&leaf->api() != &title && !isBlank && isShown(leaf->api()) && place.center().y() > words.center().y() &&
            place.left() < words.right() && place.right() > words.left())
            gap = std::min(gap, place.top() - words.bottom());
    }
    return gap;
}

struct TitleInDeck {
    const SlideBeforeAndNow& slide;
    Shape* title;
    const Shape* before;
    QPointF former, way; // back there

    bool wasLevelWith(const TitleInDeck& other) const
    {
        constexpr double same = 2; // points
        const QPointF apart = other.former - former;
        return std::max(std::abs(apart.x()), std::abs(apart.y())) < same;
    }

    bool isAway() const
    {
        constexpr double seen = 5; // points
        return std::max(std::abs(way.x()), std::abs(way.y())) > seen;
    }

    bool hasGoneOut() const // to wider margins
    {
        constexpr double seen = 5; // points
        return way.x() > seen && title->width() > before->width() + seen;
    }
};

std::vector<TitleInDeck> titlesOf(const std::vector<SlideBeforeAndNow>& slides)
{
    std::vector<TitleInDeck> titles;
    for (const SlideBeforeAndNow& slide : slides) {
        Shape* title = titlePlaceholderOf(slide.now->shapes());
        const Shape* before = titlePlaceholderOf(slide.former->shapes());
        if (!title || !before || !title->drawing().hasText() || !before->drawing().hasText() ||
            title->rotation() != 0 || before->rotation() != 0 || linesOf(*title) != linesOf(*before) ||
            title->textFrame().textRange().paragraphFormat().alignment() !=
                before->textFrame().textRange().paragraphFormat().alignment())
            continue;
        const QPointF former = placeOf(*before);
        titles.push_back({slide, title, before, former, former - placeOf(*title)});
    }
    return titles;
}

bool hasGapBelow(const TitleInDeck& one)
{
    constexpr double least = 0.5; // of the former one
    return gapBelow(*one.title) >= least * gapBelow(*one.before);
}

// Not onto the art of the new look.
HRESULT moveBesideArt(Shape& text, const QRectF& frame)
{
    constexpr double air = 6; // points
    const std::vector<QRectF> art = allArtBeside(text.page(), shapeWordBounds(text));
    if (const HRESULT code = text.setFrame(frame); failed(code))
        return code;
    const QRectF words = shapeWordBounds(text).adjusted(-air, -air, air, air);
    const bool isFree = std::ranges::none_of(art, [&](const QRectF& place) { return place.intersects(words); });
    return isFree ? S_OK : E_FAIL;
}

// What a text was that stood below the title; null for others.
const Shape* formerTextBelow(const TitleInDeck& one, const Shape& text)
{
    if (&text == one.title || !text.isPlaceholder() || !text.drawing().hasText() ||
        placeholder::isHeaderOrFooter(PlaceholderKind(text.placeholderKind())))
        return nullptr;
    const Shape* own = one.slide.former->shapes().findById(text.id());
    return own && own->top() > one.before->top() ? own : nullptr;
}

// How much begins where the title begins, and did so before.
ptrdiff_t countInLine(const TitleInDeck& one)
{
    constexpr double nearly = 12; // points: a text begins a little right of its frame
    return std::ranges::count_if(one.slide.now->shapes().range(), [&](const Shape* shape) {
        const Shape* own = shape == one.title ? nullptr : one.slide.former->shapes().findById(shape->id());
        return own && isShown(*shape) && std::abs(leftOf(*own) - leftOf(*one.before)) < nearly &&
               std::abs(leftOf(*shape) - leftOf(*one.title)) < nearly;
    });
}

HRESULT moveBackWithText(const TitleInDeck& one)
{
    _Slide& slide = *one.slide.now;
    const SeenContent seen(slide);
    const ptrdiff_t inLine = countInLine(one);
    const std::vector<Shape*> inLineBelow = textsInLineBelow(*one.title);
    QRectF frame = one.title->frame().translated(one.way);
    if (one.hasGoneOut())
        frame = {one.before->left(), frame.top(), one.before->width(), frame.height()};
    if (const HRESULT code = moveBesideArt(*one.title, frame); failed(code))
        return code;
    if (!hasGapBelow(one)) { // the text below has gone to a place of the design as well
        for (Shape* text : slide.shapes().range())
            if (const Shape* own = formerTextBelow(one, *text))
                if (const HRESULT code = moveBesideArt(*text, own->frame()); failed(code))
                    return code;
    } else if (std::abs(one.way.x()) > sameLine) {
        for (Shape* text : inLineBelow)
            if (const HRESULT code = moveBesideArt(*text, text->frame().translated(one.way.x(), 0)); failed(code))
                return code;
    }
    return hasGapBelow(one) && countInLine(one) >= inLine && seen.wordsLostIn(SeenContent(slide)).isEmpty() ? S_OK
                                                                                                            : E_FAIL;
}

// One may have grown beside the large text of its slide. Where most others have their size still, it has it again.
void keepSizesTogether(const std::vector<SlideBeforeAndNow>& slides)
{
    constexpr double same = 0.5; // points
    const std::vector<TitleInDeck> titles = titlesOf(slides);
    for (const TitleInDeck& one : titles) {
        const double former = FormerText::sizeOf(one.before->drawing()),
                     size = FormerText::sizeOf(one.title->drawing());
        if (former <= 0 || size < former + same)
            continue;
        const auto wasAlike = [&](const TitleInDeck& other) {
            return one.wasLevelWith(other) && std::abs(FormerText::sizeOf(other.before->drawing()) - former) < same;
        };
        const auto isAsBefore = [&](const TitleInDeck& other) {
            return wasAlike(other) && std::abs(FormerText::sizeOf(other.title->drawing()) - former) < same;
        };
        if (2 * std::ranges::count_if(titles, isAsBefore) > std::ranges::count_if(titles, wasAlike))
            identify::layout::scaleShapeFonts(*one.title, former / size);
    }
}

// Most slides may have room for them where the design wants them. Where one hasn't, they would jump from slide to
// slide. Only wider margins serve a deck whose texts have gone there, too, although a logo may hold back one of them.
void keepTitlesTogether(const std::vector<SlideBeforeAndNow>& slides)
{
    const std::vector<TitleInDeck> titles = titlesOf(slides);
    for (const TitleInDeck& one : titles) {
        const auto isLevel = [&](const TitleInDeck& other) { return one.wasLevelWith(other); };
        const auto isOut = [&](const TitleInDeck& other) { return isLevel(other) && other.hasGoneOut(); };
        const auto hasStayed = [&](const TitleInDeck& other) { return isLevel(other) && !other.isAway(); };
        const bool isOutWithMost =
            one.hasGoneOut() && 2 * std::ranges::count_if(titles, isOut) > std::ranges::count_if(titles, isLevel);
        if (one.isAway() && !isOutWithMost && std::ranges::any_of(titles, hasStayed) &&
            !isInLineWithNewWords(*one.title, *one.slide.former) && !isInLineWithArt(*one.title))
            one.slide.now->presentation().transactionTool().change([&] { return moveBackWithText(one); });
    }
}

// Where most stand a little higher or lower than before, the others join them.
void keepTitlesLevel(const std::vector<SlideBeforeAndNow>& slides)
{
    constexpr double same = 2, seen = 5; // points
    constexpr double furthest = 0.1;     // of the page
    const std::vector<TitleInDeck> titles = titlesOf(slides);
    for (const TitleInDeck& one : titles) {
        std::vector<double> ways;
        for (const TitleInDeck& other : titles)
            if (one.wasLevelWith(other) && std::abs(one.way.x() - other.way.x()) < same)
                ways.push_back(other.way.y());
        const auto middle = ways.begin() + long(ways.size() / 2);
        std::ranges::nth_element(ways, middle);
        const double usual = *middle, by = one.way.y() - usual;
        const auto alike = std::ranges::count_if(ways, [&](double way) { return std::abs(way - usual) < same; });
        if (std::abs(by) < seen || std::abs(by) > furthest * one.slide.now->size().height() ||
            2 * alike <= std::ssize(ways) || isInLineWithNewWords(*one.title, *one.slide.former) ||
            isInLineWithArt(*one.title))
            continue;
        TitleInDeck joining = one;
        joining.way = {0, by};
        one.slide.now->presentation().transactionTool().change([&] { return moveBackWithText(joining); });
    }
}

struct GapAbove {
    double former, now;
};

// To the things that stand above a title, and did so before.
std::vector<GapAbove> gapsAbove(const TitleInDeck& one)
{
    std::vector<GapAbove> gaps;
    const QRectF words = shapeWordBounds(*one.title);
    for (Shape* shape : one.slide.now->shapes().range()) {
        Shape* own =
            shape == one.title || !isShown(*shape) ? nullptr : one.slide.former->shapes().findById(shape->id());
        const QRectF place = own ? seenRect(*shape) : QRectF();
        const double former = own ? shapeWordBounds(*one.before).top() - seenRect(*own).bottom() : -1;
        if (former >= 0 && place.left() < words.right() && place.right() > words.left() &&
            place.center().y() < words.top())
            gaps.push_back({former, words.top() - place.bottom()});
    }
    return gaps;
}

// By things that it has come clearly closer to.
bool isCrowdedFromAbove(const TitleInDeck& one)
{
    constexpr double least = 0.6, furthest = 2; // of the former gap, heights of the title
    const double height = shapeWordBounds(*one.before).height();
    return std::ranges::any_of(gapsAbove(one), [&](const GapAbove& gap) {
        return gap.former < furthest * height && gap.now < least * gap.former;
    });
}

// The place of a design may be close below a line that heads the pages. Titles go down from there towards their former
// place, if most of them have room below.
void keepAirAbove(const std::vector<SlideBeforeAndNow>& slides)
{
    constexpr double enough = 0.8, seen = 2; // of the former gap, points
    std::vector<TitleInDeck> titles = titlesOf(slides);
    for (TitleInDeck& one : titles)
        one.way = {0, std::min(one.way.y(), gapBelow(*one.title) - enough * gapBelow(*one.before))};
    for (const TitleInDeck& one : titles) {
        const auto isLevel = [&](const TitleInDeck& other) { return one.wasLevelWith(other); };
        const auto hasRoom = [&](const TitleInDeck& other) { return isLevel(other) && other.way.y() > seen; };
        if (hasRoom(one) && 2 * std::ranges::count_if(titles, hasRoom) > std::ranges::count_if(titles, isLevel) &&
            isCrowdedFromAbove(one) && !isInLineWithArt(*one.title))
            one.slide.now->presentation().transactionTool().change([&] { return moveBackWithText(one); });
    }
}

// Such as a logo above its beginning, which a look may have it come up to.
void keepBelowDrawings(const TitleInDeck& one)
{
    constexpr double nearest = 4.5, furthest = 0.03; // points; of the page's height
    _Slide& slide = *one.slide.now;
    double way = 0;
    for (const GapAbove& gap : gapsAbove(one))
        way = std::max(way, std::min(gap.former, nearest) - gap.now);
    if (way > 0 && way < furthest * slide.size().height())
        slide.presentation().transactionTool().change([&] {
            const HRESULT code = one.title->setFrame(one.title->frame().translated(0, way));
            return failed(code) || hasGapBelow(one) ? code : E_FAIL;
        });
}

} // namespace

void alignTitlesAgain(const std::vector<SlideBeforeAndNow>& slides)
{
    keepSizesTogether(slides);
    keepTitlesTogether(slides);
    keepAirAbove(slides);
    keepTitlesLevel(slides);
    std::vector<MovedTitle> titles;
    std::set<int> lines; // that something else still begins at
    for (const SlideBeforeAndNow& slide : slides)
        if (const std::optional<MovedTitle> moved = movedTitle(slide)) {
            titles.push_back(*moved);
            if (moved->texts.empty() && isInLineBelow(*moved, slide))
                lines.insert(qRound(moved->former));
        }
    for (const MovedTitle& one : titles)
        if (lines.contains(qRound(one.former)))
            moveBack(one, slides);
        else
            bringSubtitleAlong(one);
    for (const TitleInDeck& one : titlesOf(slides))
        keepBelowDrawings(one);
}
