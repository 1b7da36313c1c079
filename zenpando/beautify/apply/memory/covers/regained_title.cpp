#include "zenpando/beautify/apply/memory/covers/regained_title.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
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

static Shape* titleOf(const std::vector<Shape*>& texts)
{
    const auto title = std::ranges::find_if(texts, &Shape::isTitle);
    return title == texts.end() ? nullptr : *title;
}

static int lineCount(const Shape& shape) // as it is seen: the former slide may be the user's own
{
    return shape.drawing().hasText() ? int(linesWithWords(*shape.drawing().textBody()).size()) : 0;
}

// Its words stay where they begin, or about their middle.
static QRectF widestFrame(const Shape& title)
{
    constexpr double rim = 0.06; // of the page
    const double width = title.page().size().width(), left = rim * width, right = width - left;
    const int alignment = title.textFrame().textRange().paragraphFormat().alignment();
    QRectF frame = title.frame();
    if (alignment == AlignCenter) {
        const double half = std::min(frame.center().x() - left, right - frame.center().x());
        return frame.adjusted(-std::max(0.0, half - frame.width() / 2), 0, std::max(0.0, half - frame.width() / 2), 0);
    }
    if (alignment == AlignRight)
        frame.setLeft(std::min(frame.left(), left));
    else
        frame.setRight(std::max(frame.right(), right));
    return frame;
}

static double sizeOf(const Shape& shape)
{
    return shape.textFrame().textRange().characters(0, 1).font().size();
}

// In the look's large letters it takes more, and needn't be larger than it was.
static HRESULT takeTwoLines(Shape& title, double formerSize)
{
    constexpr double step = 0.95;
    while (lineCount(title) > 2) {
        if (step * sizeOf(title) < formerSize)
            return E_FAIL;
        if (const HRESULT code = identify::layout::scaleShapeFonts(title, step); failed(code))
            return code;
        title.drawing().textBody()->layoutNow();
    }
    return S_OK;
}

void regainTitleLine(_Slide& former, _Slide& now)
{
    const Shape* before = titleOf(textsOfCover(former));
    const CoverWords cover(now);
    Shape* title = titleOf(cover.texts());
    if (title)
        title->drawing().textBody()->layoutNow();
    if (!before || !title || lineCount(*before) > 1 || lineCount(*title) < 2 ||
        before->textFrame().textRange().text().simplified() != title->textFrame().textRange().text().simplified())
        return;
    const HRESULT widened = now.presentation().transactionTool().change([&] {
        const std::vector<PlacedWords> places = cover.places();
        const HRESULT code = title->setFrame(widestFrame(*title));
        return !failed(code) && lineCount(*title) == 1 && cover.isClear(places) ? S_OK : E_FAIL;
    });
    if (failed(widened) && lineCount(*title) > 2)
        now.presentation().transactionTool().change([&] { return takeTwoLines(*title, sizeOf(*before)); });
}

static double leftOf(const Shape& shape)
{
    return shape.left() + (shape.drawing().hasText() ? shape.textFrame().marginLeft() : 0);
}

namespace
{

struct MovedTitle {
    Shape* title;
    const Shape* before;
    double former, by; // where its words began, and how far they have moved in; out, if less than 0
};

std::vector<const Shape*> wordsInLineBelow(const Shape& title)
{
    constexpr double nearly = 2; // points
    std::vector<const Shape*> words;
    for (const Shape* shape : title.page().shapes().range())
        if (!placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())) && shape->drawing().hasText() &&
            shape->top() > title.top() && std::abs(leftOf(*shape) - leftOf(title)) < nearly)
            words.push_back(shape);
    return words;
}

// Covers and the like have them from their design, with a rule between them.
bool isInLineWithNewWords(const Shape& title, _Slide& former)
{
    return std::ranges::any_of(wordsInLineBelow(title),
                               [&](const Shape* words) { return !former.shapes().findById(words->id()); });
}

// A rule of the look below it, or a bar above.
bool isInLineWithArt(const Shape& title)
{
    constexpr double nearly = 2, close = 30; // points
    const QRectF words = shapeWordBounds(title);
    return std::ranges::any_of(artBeside(title.page(), words), [&](const QRectF& art) {
        const bool isInMiddle = art.width() < words.width() && std::abs(art.center().x() - words.center().x()) < nearly;
        return (isInMiddle || std::abs(art.left() - words.left()) < nearly) && art.bottom() > words.top() - close &&
               art.top() < words.bottom() + close;
    });
}

std::optional<MovedTitle> movedTitle(const SlideBeforeAndNow& slide)
{
    constexpr double least = 0.0057, most = 0.047; // of the page's width; less is hardly seen
    const auto beginsAtLeft = [](const Shape& shape) {
        return shape.textFrame().textRange().paragraphFormat().alignment() == AlignLeft;
    };
    Shape* title = titleOf(slide.now->shapes().range().shapes());
    const Shape* before = title ? titleOf(slide.former->shapes().range().shapes()) : nullptr;
    const bool isAgenda = slide.now->tags().value(TagKey::slideType) == QLatin1String("contents"); // set anew
    if (!before || isAgenda || title->rotation() != 0 || !beginsAtLeft(*before) || !beginsAtLeft(*title) ||
        std::ranges::any_of(wordsInLineBelow(*title), &Shape::isPlaceholder) ||
        isInLineWithNewWords(*title, *slide.former) || isInLineWithArt(*title))
        return {};
    const double by = leftOf(*title) - leftOf(*before), width = slide.now->size().width();
    return std::abs(by) > least * width && std::abs(by) < most * width
               ? std::optional(MovedTitle{title, before, leftOf(*before), by})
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

// The place that a design has for titles, if all who stand there began where this one did; else that of the title
// alone.
Shape& placeToMove(const MovedTitle& moved, const std::vector<SlideBeforeAndNow>& slides)
{
    Shape* place = moved.title->placeholderSource();
    const auto beganElsewhere = [&](_Slide* slide) {
        if (slide->layout() != &place->page())
            return false;
        const auto one = std::ranges::find(slides, slide, &SlideBeforeAndNow::now);
        if (one == slides.end())
            return true;
        const Shape* before = titlePlaceholderOf(one->former->shapes());
        return before && std::abs(leftOf(*before) - moved.former) >= sameLine;
    };
    const bool isShared = place && place->frame() == moved.title->frame() &&
                          std::ranges::none_of(moved.title->presentation().slides().all(), beganElsewhere);
    return isShared ? *place : *moved.title;
}

// More room may put a broken title on one line, which would run into a logo.
void moveBack(const MovedTitle& moved, const std::vector<SlideBeforeAndNow>& slides)
{
    if (std::abs(leftOf(*moved.title) - moved.former) < sameLine)
        return; // with the place of all
    const QRectF frame = moved.title->frame();
    const QRectF whole = frame.translated(-moved.by, 0), atLeft = frame.adjusted(-moved.by, 0, 0, 0);
    const auto moveTo = [&](const QRectF& wanted) {
        placeToMove(moved, slides).setFrame(wanted);
        if (moved.title->frame() != wanted)
            moved.title->setFrame(wanted);
        moved.title->drawing().textBody()->layoutNow();
    };
    moveTo(moved.by > 0 ? whole : atLeft);
    if (lineCount(*moved.title) > lineCount(*moved.before)) {
        moved.title->setFrame(moved.by > 0 ? atLeft : whole);
        moved.title->drawing().textBody()->layoutNow();
    }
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
        Shape* title = titleOf(slide.now->shapes().range().shapes());
        const Shape* before = titleOf(slide.former->shapes().range().shapes());
        if (!title || !before || !title->drawing().hasText() || !before->drawing().hasText() ||
            title->rotation() != 0 || before->rotation() != 0 || lineCount(*title) != lineCount(*before) ||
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
    const std::vector<QRectF> art = artBeside(text.page(), shapeWordBounds(text));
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
    QRectF frame = one.title->frame().translated(one.way);
    if (one.hasGoneOut())
        frame = {one.before->left(), frame.top(), one.before->width(), frame.height()};
    if (const HRESULT code = moveBesideArt(*one.title, frame); failed(code))
        return code;
    if (!hasGapBelow(one)) // the text below has gone to a place of the design as well
        for (Shape* text : slide.shapes().range())
            if (const Shape* own = formerTextBelow(one, *text))
                if (const HRESULT code = moveBesideArt(*text, own->frame()); failed(code))
                    return code;
    return hasGapBelow(one) && countInLine(one) >= inLine && seen.wordsLostIn(SeenContent(slide)).isEmpty() ? S_OK
                                                                                                            : E_FAIL;
}

// One may have grown beside the large text of its slide. Where most others have their size still, it has it again.
void keepSizesTogether(const std::vector<SlideBeforeAndNow>& slides)
{
    constexpr double same = 0.5; // points
    const std::vector<TitleInDeck> titles = titlesOf(slides);
    for (const TitleInDeck& one : titles) {
        const double former = sizeOf(*one.before), size = sizeOf(*one.title);
        if (former <= 0 || size < former + same)
            continue;
        const auto wasAlike = [&](const TitleInDeck& other) {
            return one.wasLevelWith(other) && std::abs(sizeOf(*other.before) - former) < same;
        };
        const auto isAsBefore = [&](const TitleInDeck& other) {
            return wasAlike(other) && std::abs(sizeOf(*other.title) - former) < same;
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

} // namespace

// Where that stands beside the words, up to which they may run.
static double edgeOfPhotoBeside(const Shape& title, double least)
{
    const QRectF words = shapeWordBounds(title);
    double edge = words.right() + least;
    for (Shape* shape : title.page().shapes().range())
        if (const QRectF other = seenFrame(*shape); isShown(*shape) && !shape->drawing().hasText() &&
                                                    other.left() > words.right() && other.top() < words.bottom() &&
                                                    other.bottom() > words.top())
            edge = std::min(edge, other.left());
    return edge;
}

// To where it began, with the words and rules in line with it.
static HRESULT moveBackWithWords(const Shape& title, const Shape& before, _Slide& former)
{
    constexpr double nearly = 2; // points
    const double left = shapeWordBounds(title).left(), way = shapeWordBounds(before).left() - left;
    if (way > -nearly || isInLineWithArt(title))
        return S_FALSE;
    const CoverWords cover(static_cast<_Slide&>(title.page()));
    const std::vector<PlacedWords> places = cover.places();
    for (Shape* shape : title.page().shapes().range()) {
        const bool isText = std::ranges::find(cover.texts(), shape) != cover.texts().end();
        const bool isOfLook = !shape->isPlaceholder() && !former.shapes().findById(shape->id());
        if ((isText || isOfLook) &&
            std::abs((isText ? shapeWordBounds(*shape) : shape->frame()).left() - left) < nearly)
            shape->setLeft(shape->left() + float(way));
    }
    return cover.isClear(places) ? S_OK : E_FAIL;
}

// Users write them into plain text boxes, too.
static const Shape* formerTitle(const Shape& title, _Slide& former)
{
    const std::vector<Shape*> texts = textsOfCover(former);
    const auto wordsOf = [](const Shape* text) { return text->textFrame().textRange().text().simplified(); };
    const auto same = std::ranges::find(texts, wordsOf(&title), wordsOf);
    return same == texts.end() ? titleOf(texts) : *same;
}

void keepAirBesideTitle(_Slide& former, _Slide& now)
{
    constexpr double least = 24; // points
    const CoverWords cover(now);
    Shape* title = titleOf(cover.texts());
    const Shape* before = title ? formerTitle(*title, former) : nullptr;
    if (!before || title->textFrame().textRange().paragraphFormat().alignment() != AlignLeft)
        return;
    const double edge = edgeOfPhotoBeside(*title, least);
    if (edge >= shapeWordBounds(*title).right() + least)
        return;
    now.presentation().transactionTool().change([&] {
        if (lineCount(*title) >= lineCount(*before))
            return moveBackWithWords(*title, *before, former);
        const std::vector<PlacedWords> places = cover.places();
        QRectF frame = title->frame();
        frame.setRight(std::min(frame.right(), edge - least));
        const HRESULT code = title->setFrame(frame);
        return !failed(code) && lineCount(*title) <= lineCount(*before) && cover.isClear(places) ? S_OK : E_FAIL;
    });
}

void alignTitlesAgain(const std::vector<SlideBeforeAndNow>& slides)
{
    keepSizesTogether(slides);
    keepTitlesTogether(slides);
    keepTitlesLevel(slides);
    std::vector<MovedTitle> titles;
    std::set<int> lines; // that something else still begins at
    for (const SlideBeforeAndNow& slide : slides)
        if (const std::optional<MovedTitle> moved = movedTitle(slide)) {
            titles.push_back(*moved);
            if (isInLineBelow(*moved, slide))
                lines.insert(qRound(moved->former));
        }
    for (const MovedTitle& one : titles)
        if (lines.contains(qRound(one.former)))
            moveBack(one, slides);
        else
            bringSubtitleAlong(one);
}
