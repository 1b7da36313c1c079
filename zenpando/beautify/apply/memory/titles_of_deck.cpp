#include "zenpando/beautify/apply/memory/titles_of_deck.h"

#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"
#include "zenpando/beautify/apply/memory/titleindeck.h"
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
    const Shape* before = title ? formerTitle(*title, *slide.former) : nullptr;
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

// Such as a large figure above its label, which stays.
bool leadsColumn(const Shape& text, _Slide& now)
{
    const QRectF words = shapeWordBounds(text);
    return std::ranges::any_of(text.page().shapes().range(), [&](const Shape* other) {
        const Shape* present =
            other == &text || !other->drawing().hasText() ? nullptr : now.shapes().findById(other->id());
        const double top = present ? shapeWordBounds(*other).top() : 0;
        return top > words.center().y() && top < words.bottom() + words.height() &&
               std::abs(leftOf(*other) - leftOf(text)) < sameLine &&
               std::abs(leftOf(*present) - leftOf(*other)) < sameLine;
    });
}

// A subtitle that began nearly where the title did, on its next line, goes as far as the title has gone.
void bringSubtitleAlong(const MovedTitle& moved)
{
    constexpr double nearly = 8; // points
    const QRectF title = shapeWordBounds(*moved.before);
    for (Shape* shape : moved.title->page().shapes().range()) {
        Shape* own = shape == moved.title ? nullptr : moved.before->page().shapes().findById(shape->id());
        const double way = own ? leftOf(*shape) - leftOf(*own) : 0; // off a mark of the look
        const bool isOnWay = std::min(0.0, moved.by) - sameLine < way && way < std::max(0.0, moved.by) + sameLine;
        if (!own || !isPlainTextShape(own) || !shape->drawing().hasText() || !isOnWay ||
            std::abs(leftOf(*own) - moved.former) > nearly)
            continue;
        const QRectF words = shapeWordBounds(*own);
        if (words.top() > title.center().y() && words.top() < title.bottom() + words.height() &&
            !leadsColumn(*own, static_cast<_Slide&>(moved.title->page())))
            shape->setLeft(shape->left() + float(moved.by - way));
    }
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
            moveWithText(one);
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
        moveWithText(joining);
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
            moveWithText(one);
    }
}

// To the edge of the page, or to what the look has drawn above.
double gapToArtAbove(const Shape& title)
{
    const QRectF words = shapeWordBounds(title);
    double foot = 0;
    for (const QRectF& art : allArtBeside(title.page(), words))
        if (art.bottom() <= words.top() && art.left() < words.right() && art.right() > words.left())
            foot = std::max(foot, art.bottom());
    return words.top() - foot;
}

bool hasSomethingBeside(const Shape& title) // on its line
{
    const QRectF words = shapeWordBounds(title);
    return std::ranges::any_of(title.page().shapes().range(), [&](Shape* shape) {
        const double middle = shape != &title && isShown(*shape) ? seenRect(*shape).center().y() : 0;
        return middle > words.top() && middle < words.bottom();
    });
}

bool isInLineWithOthers(const TitleInDeck& one) // but for texts that go along
{
    constexpr double nearly = 2; // points
    return std::ranges::any_of(one.slide.now->shapes().range(), [&](Shape* shape) {
        return shape != one.title && !shape->isPlaceholder() && isShown(*shape) &&
               std::abs(leftOf(*shape) - leftOf(*one.title)) < nearly;
    });
}

// To the place that the look has for titles, but no closer to what is below than to what is above.
QPointF wayToPlaceOfLook(const Shape& title)
{
    const Shape* place = title.placeholderSource();
    if (!place || title.textFrame().textRange().paragraphFormat().alignment() != AlignLeft)
        return {};
    const QRectF words = shapeWordBounds(title);
    const double room = (gapBelow(title) - gapToArtAbove(title)) / 2;
    return {place->left() + place->textFrame().marginLeft() - leftOf(title),
            std::min(place->frame().center().y() - words.center().y(), room)};
}

// Where a band or nothing was above them, the look may have a line: back in their place, titles would be squeezed up
// under it.
void keepOffLinesOfLook(const std::vector<SlideBeforeAndNow>& slides)
{
    constexpr double crowded = 0.5, seen = 5; // of the former gap, points
    std::vector<TitleInDeck> titles = titlesOf(slides);
    for (TitleInDeck& one : titles) {
        const bool isCrowded = gapToArtAbove(*one.title) <= crowded * gapToArtAbove(*one.before);
        one.way = isCrowded && !hasSomethingBeside(*one.title) ? wayToPlaceOfLook(*one.title) : QPointF();
    }
    std::vector<TitleInDeck> moving;
    for (TitleInDeck one : titles) {
        std::vector<TitleInDeck> level = titles;
        std::erase_if(level, [&](const TitleInDeck& other) { return !one.wasLevelWith(other); });
        const size_t all = level.size();
        std::erase_if(level, [&](const TitleInDeck& other) { return other.way.y() < seen; });
        if (one.way.y() < seen || 2 * level.size() <= all)
            continue;
        for (const TitleInDeck& other : level)
            one.way.setY(std::min(one.way.y(), other.way.y()));
        if (2 * std::ranges::count_if(level, isInLineWithOthers) > std::ssize(level))
            one.way.setX(0);
        moving.push_back(one);
    }
    for (const TitleInDeck& one : moving)
        moveWithText(one, false);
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

// With a bar behind it, or a mark or another text beside it, that has stayed: the letters of a look may lie higher or
// lower in their place.
void keepLevelWithNeighbours(const SlideBeforeAndNow& change)
{
    constexpr double level = 3, seen = 1.5, furthest = 0.03; // points; of the page's height
    constexpr double highestBar = 3;                         // of the title
    const auto middleOf = [](Shape& shape) {
        return (shape.drawing().hasText() ? shapeWordBounds(shape) : seenRect(shape)).center().y();
    };
    _Slide& slide = *change.now;
    Shape* title = titlePlaceholderOf(slide.shapes());
    const Shape* before = title ? formerTitle(*title, *change.former) : nullptr;
    if (title && !before && linesOf(*title) == 1) // of several boxes side by side: the first
        before = change.former->shapes().findById(title->id());
    if (!before || !before->drawing().hasText() || !title->drawing().hasText())
        return;
    const QRectF words = shapeWordBounds(*title);
    const double former = shapeWordBounds(*before).center().y();
    for (Shape* shape : slide.shapes().range()) {
        Shape* own = shape == title ? nullptr : change.former->shapes().findById(shape->id());
        if (!own || !isShown(*shape) || std::abs(middleOf(*own) - former) > level)
            continue;
        const QRectF place = seenRect(*shape);
        const bool isBar = !shape->drawing().hasText() && place.height() < highestBar * words.height();
        if (!isBar && place.right() > words.left() && place.left() < words.right())
            continue;
        const double way = middleOf(*shape) - middleOf(*own) + former - words.center().y();
        if (std::abs(way) > seen && std::abs(way) < furthest * slide.size().height())
            title->setFrame(title->frame().translated(0, way));
        return;
    }
}

} // namespace

void alignTitlesAgain(const std::vector<SlideBeforeAndNow>& slides)
{
    keepSizesTogether(slides);
    keepTitlesTogether(slides);
    keepAirAbove(slides);
    keepTitlesLevel(slides);
    keepOffLinesOfLook(slides);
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
    for (const SlideBeforeAndNow& slide : slides)
        keepLevelWithNeighbours(slide);
}
