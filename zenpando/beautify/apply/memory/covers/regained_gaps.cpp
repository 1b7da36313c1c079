/*
 * Brings back the vertical distances between the words of a cover. Gaps notes the paragraphs of a
 * slide by their words, and distances are counted in heights of the lower one's letters, so they
 * carry over to a look with other sizes. regainGaps first shifts the words as a whole, then
 * restores air inside the texts and last the gaps from one text to the next. Changes are tried
 * inside a transaction that ends in E_FAIL when CoverWords finds the result not clear, so a wish
 * without room leaves things as they were.
 */
#include "zenpando/beautify/apply/memory/covers/regained_gaps.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/beautify/apply/memory/words/texts_in_room.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QHash>

#include <algorithm>
#include <optional>
#include <span>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Line {
    QRectF place;
    double size = 0; // of its letters
};

Line lineOf(const ShownParagraph& paragraph)
{
    // The first letter stands for the whole paragraph, even if later ones have another size.
    return {paragraph.place(), paragraph.range.characters(0, 1).font().size()};
}

// Holds copies of places and sizes but no shapes, so it still tells the former state after the
// slide has changed. Of paragraphs with the same words the last one counts, as insert replaces.
class Gaps
{
public:
    explicit Gaps(_Slide& slide)
    {
        for (const ShownParagraph& paragraph : shownParagraphs(slide))
            m_lines.insert(paragraph.words, lineOf(paragraph));
    }

    static constexpr double widest = 2.5; // more is another place on the page

    // Between two paragraphs, in heights of the second one's letters. None for what didn't stand below the first one.
    std::optional<double> between(const QString& upper, const QString& lower) const
    {
        constexpr double closest = 0.05, touching = -0.3;
        const auto above = m_lines.find(upper), below = m_lines.find(lower);
        if (above == m_lines.end() || below == m_lines.end() || below->size <= 0)
            return {};
        // With letters of 20 points, words that end at 100 and others that begin at 130 are 1.5
        // apart. A beginning at 95 gives -0.25, a slight overlap that is raised to 0.05; at 90 it
        // is -0.5, which means beside or above, and there is no gap.
        const double gap = (below->place.top() - above->place.bottom()) / below->size;
        return gap > touching ? std::optional(std::max(gap, closest)) : std::nullopt;
    }

private:
    QHash<QString, Line> m_lines; // by their words
};

} // namespace

// Of the gap between two paragraphs of one text, what empty lines take up, in heights of the lower one's letters.
static double heightOfEmptyLines(const ShownParagraph& upper, const ShownParagraph& lower, double gap)
{
    // Without anything between the two ranges there are no empty lines.
    if (lower.range.start() <= upper.range.start() + upper.range.length())
        return 0;
    const ParagraphFormat format = lower.range.paragraphFormat();
    // The space before a paragraph is in lines or in points, depending on its rule. Of a gap of 2,
    // with 12 points before letters of 24, empty lines take up 1.5.
    return gap - format.spaceBefore() / (format.ruleBefore() ? 1 : lineOf(lower).size);
}

static HRESULT setGapAbove(const ShownParagraph& paragraph, double gap)
{
    ParagraphFormat format = paragraph.range.paragraphFormat();
    // The rule comes first, as it decides whether the number set next means lines or points.
    // Afterwards the frame grows at its foot by whatever height the text now lacks.
    HRESULT code = format.setRuleBefore(true);
    if (succeeded(code))
        code = format.setSpaceBefore(float(gap));
    if (const double missing = missingHeight(paragraph.shape->drawing()); succeeded(code) && missing > 0)
        code = paragraph.shape->setFrame(paragraph.shape->frame().adjusted(0, 0, 0, missing));
    return code;
}

// Its first line stays, and what stands below it makes room.
static HRESULT growDown(Shape& text, const CoverWords& cover, const std::vector<PlacedWords>& before)
{
    const std::vector<Shape*>& texts = cover.texts();
    const auto own = std::ranges::find(texts, &text);
    if (own == texts.end())
        return E_FAIL;
    // The places in before stand in the order of cover.texts(), so one index serves both. Words
    // from 200 to 260 that now need 90 points keep their top at 200, and texts that began at 260
    // or lower go down by 30.
    const QRectF was = before[size_t(own - texts.begin())];
    HRESULT code = text.setTop(text.top() + float(was.top() - shapeWordBounds(text).top()));
    const double way = shapeWordBounds(text).bottom() - was.bottom();
    for (size_t i = 0; i < texts.size() && !failed(code); ++i)
        if (texts[i] != &text && before[i].top() >= was.bottom())
            code = texts[i]->setTop(texts[i]->top() + float(way));
    return code;
}

// Points into the list of paragraphs it was made from, which has to outlive it.
struct MissingAir {
    const ShownParagraph* paragraph; // above which it is missing
    double former, present, ofEmpty; // in heights of letters; what empty lines still take up
};

// Smaller differences are neither missed nor worth a change.
constexpr double hardlySeen = 0.12; // in heights of letters

static std::optional<MissingAir> missingAir(const Gaps& gaps, const ShownParagraph& upper, const ShownParagraph& lower)
{
    // Paragraphs of different shapes have no former gap here; regainGaps moves their shapes
    // instead.
    const std::optional<double> former =
        upper.shape == lower.shape ? gaps.between(upper.words, lower.words) : std::nullopt;
    const Line below = lineOf(lower);
    const double present = (below.place.top() - lineOf(upper).place.bottom()) / below.size;
    const double gap = std::min(former.value_or(0), Gaps::widest);
    return present > gap - hardlySeen
               ? std::nullopt
               : std::optional(MissingAir{&lower, gap, present, heightOfEmptyLines(upper, lower, present)});
}

// All of it or nothing.
static bool regainAir(const std::vector<MissingAir>& missing, double wanted, bool growsDown, const CoverWords& cover)
{
    Shape& text = *missing.front().paragraph->shape;
    return succeeded(text.presentation().transactionTool().change([&] {
        // Read before the first change, as growDown and isClear both compare with it.
        const std::vector<PlacedWords> before = cover.places();
        HRESULT code = S_OK;
        // Empty lines that are still there do part of the work: for a wanted 1.5 with 1 taken up
        // by them, 0.5 is set.
        for (const MissingAir& one : missing)
            if (!failed(code))
                code = setGapAbove(*one.paragraph, wanted - one.ofEmpty);
        if (!failed(code) && growsDown)
            code = growDown(text, cover, before);
        return !failed(code) && !failed(cover.leaveArtBelow()) && cover.isClear(before) ? S_OK : E_FAIL;
    }));
}

// Lines in letters of one size that stood evenly.
static bool areOfOneList(const MissingAir& one, const MissingAir& other)
{
    constexpr double same = 0.5; // points
    return one.paragraph->shape == other.paragraph->shape && std::abs(one.former - other.former) <= hardlySeen &&
           std::abs(lineOf(*one.paragraph).size - lineOf(*other.paragraph).size) < same;
}

// The air between two paragraphs, an empty line which has gone, or the distance of a note that stood by itself. All
// lines of a list get as much of it.
static void regainAir(const Gaps& gaps, const CoverWords& cover, const std::vector<ShownParagraph>& paragraphs)
{
    for (size_t i = 1; i < paragraphs.size(); ++i) {
        std::vector<MissingAir> missing;
        // Gathers neighbouring gaps as long as they belong to one list. If the gaps above the
        // second and third paragraph are missing but not the one above the fourth, the loop stops
        // at the fourth, and the step back below lets it be looked at as the start of another run.
        while (i < paragraphs.size()) {
            const std::optional<MissingAir> next = missingAir(gaps, paragraphs[i - 1], paragraphs[i]);
            if (!next || (!missing.empty() && !areOfOneList(missing.front(), *next)))
                break;
            missing.push_back(*next);
            ++i;
        }
        if (missing.empty())
            continue;
        --i; // the next one may miss another gap
        const double gap = missing.front().former;
        const double present = std::ranges::max(missing, {}, &MissingAir::present).present;
        const double least = missing.size() > 1 ? gap / 2 : gap;
        // A single gap of 1.5 is tried at 1.5, 1 and 0.5; a list may also go down to half its gap.
        // Values above the former gap are skipped, and so are those that gain too little over the
        // widest present one. A text is first changed in place and then, if that has no room, with
        // the texts below it moving down.
        for (const double wanted : {gap, 1.0, 0.5, least})
            if (wanted <= gap && wanted >= present + hardlySeen &&
                (regainAir(missing, wanted, false, cover) || regainAir(missing, wanted, true, cover)))
                break;
    }
}

// Where a design begins close to the top of the page, the user may have a logo. Words that stood further down make
// room for it.
static void lowerFromLogo(_Slide& former, _Slide& now, const CoverWords& cover)
{
    constexpr double close = 30, least = 5; // points
    const QRectF words = cover.place();
    const bool isClose =
        std::ranges::any_of(collectSlideShapes(now.shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            // A logo counts from 5 points of overlap up to 30 points of distance above the words.
            const double gap = words.top() - seenFrame(leaf->api()).bottom();
            return isShown(leaf->api()) && isLogo(leaf->api()) && gap > -least && gap < close;
        });
    if (!isClose)
        return;
    const auto lower = [&](double way) {
        return succeeded(now.presentation().transactionTool().change([&] {
            const std::vector<PlacedWords> before = cover.places();
            for (Shape* text : cover.texts())
                text->setTop(text->top() + float(way));
            return cover.isClear(before) ? S_OK : E_FAIL;
        }));
    };
    // From the middle of the words now to where it was. A way of 100 without room is followed by
    // 75 and 56.25, down to 5 points; words that stood higher before give a negative way and stay.
    double way = CoverWords(former).place().center().y() - words.center().y();
    while (way > least && !lower(way))
        way *= 0.75;
}

// Designs have the title in the middle, for a line or two below it.
static void liftFromFoot(_Slide& slide, const CoverWords& cover)
{
    constexpr double highest = 0.4, lowest = 0.9; // of the page's height
    const double height = slide.size().height();
    const std::vector<PlacedWords> before = cover.places();
    const QRectF all = cover.place();
    // On a page 540 high the words must begin at 216 or lower and end at 486 or lower. Words from
    // 300 to 500 then go up by 130, which puts their middle at 270.
    if (all.top() < highest * height || all.bottom() < lowest * height)
        return;
    slide.presentation().transactionTool().change([&] {
        for (Shape* text : cover.texts())
            text->setTop(text->top() - float(all.center().y() - height / 2));
        return cover.isClear(before) ? S_OK : E_FAIL;
    });
}

static std::vector<Shape*> fromTopToFoot(std::vector<Shape*> texts)
{
    // By the words and not the frames, which may begin well above them.
    std::ranges::stable_sort(texts, {}, [](const Shape* text) { return shapeWordBounds(*text).top(); });
    return texts;
}

// All together, unless one of them would come onto something.
static void lift(std::span<Shape* const> texts, double way, const CoverWords& cover)
{
    // Needs at least one text. A negative way lowers them.
    texts.front()->presentation().transactionTool().change([&] {
        const std::vector<PlacedWords> before = cover.places();
        for (Shape* text : texts)
            text->setTop(text->top() - float(way));
        return cover.isClear(before) ? S_OK : E_FAIL;
    });
}

void closeUpToTitle(_Slide& slide)
{
    constexpr double leastWay = 10; // points
    const CoverWords cover(slide);
    const std::vector<Shape*> texts = fromTopToFoot(cover.texts());
    const auto title = std::ranges::find_if(texts, [](const Shape* text) { return text->isTitle(); });
    if (title == texts.end() || std::next(title) == texts.end() || !slide.layout())
        return;
    const double foot = shapeWordBounds(**title).bottom();
    const Shape& first = **std::next(title);
    // The layout's subtitle place is a goal if it lies below the title's words and the text comes
    // from a placeholder. The minimum keeps the way from being negative: a text at 330 goes up to
    // a place at 300, but stays if that is at 350.
    double top = first.top();
    for (const Shape* place : slide.layout()->shapes().range())
        if (PlaceholderKind(place->placeholderKind()) == PlaceholderKind::Subtitle && place->top() > foot &&
            first.placeholderSource())
            top = std::min(top, double(place->top()));
    const double way = first.top() - top;
    if (way < leastWay)
        return;
    lift({std::next(title), texts.end()}, way, cover);
}

// Above a text, in heights of its letters.
static double regainedGap(std::optional<double> former, double present, bool isTitle)
{
    constexpr double closestToTitle = 0.3; // which may have stood beside the text above it
    constexpr double apart = 1.5;          // for a note that stood in another place on the page
    // A former gap of 0.1 above a title becomes 0.3. One of 2.5 or more was another place on the
    // page: a note then keeps at least 1.5, while a title stays at its present gap, as does a text
    // without a former one.
    if (former && *former < Gaps::widest)
        return std::max(*former, isTitle ? closestToTitle : 0);
    return former && !isTitle ? std::max(present, apart) : present;
}

// A look has its own gap between its places. Words that it has none for may be torn off the title they stood close to.
static double gapBelowTitle(const Shape& words, std::optional<double> former, double present)
{
    constexpr double close = 1, widest = 1.5;
    // Can narrow the gap but not widen it: words that stood 0.5 below the title and now stand 2.4
    // below it come up to 1.5.
    return former && *former < close && !words.placeholderSource() ? std::min(present, widest) : present;
}

void regainGaps(_Slide& former, _Slide& now)
{
    constexpr double seen = 1; // points
    const Gaps gaps(former);
    const CoverWords cover(now);
    // From the whole to the parts: the cover is shifted first, then the texts get their inner air,
    // which changes their heights, and the distances between texts are measured after that.
    liftFromFoot(now, cover);
    lowerFromLogo(former, now, cover);
    regainAir(gaps, cover, shownParagraphs(now));
    const std::vector<Shape*> texts = fromTopToFoot(cover.texts());
    const std::vector<ShownParagraph> paragraphs = shownParagraphs(now);
    for (size_t i = 1; i < texts.size(); ++i) {
        const auto isOf = [&](const Shape* text) {
            return [text](const ShownParagraph& paragraph) { return paragraph.shape == text; };
        };
        // The last paragraph of the upper text and the first of the lower one face each other
        // across the gap.
        const auto upper = std::find_if(paragraphs.rbegin(), paragraphs.rend(), isOf(texts[i - 1]));
        const auto lower = std::ranges::find_if(paragraphs, isOf(texts[i]));
        if (upper == paragraphs.rend() || lower == paragraphs.end())
            continue;
        const std::optional<double> gap = gaps.between(upper->words, lower->words);
        const Line below = lineOf(*lower);
        const double present = (below.place.top() - lineOf(*upper).place.bottom()) / below.size;
        const double wanted = texts[i - 1]->isTitle() ? gapBelowTitle(*texts[i], gap, present)
                                                      : regainedGap(gap, present, texts[i]->isTitle());
        // In points, positive for more room: from 1 to 1.5 with letters of 20 it is 10.
        const double way = (wanted - present) * below.size;
        const QRectF above = lineOf(*upper).place;
        const QRectF between(below.place.left(), above.bottom(), below.place.width(),
                             below.place.top() - above.bottom());
        if (std::abs(way) < seen ||
            (texts[i - 1]->isTitle() && !isFreeOnCover(between, *texts[i], {texts[i - 1], texts[i]})))
            continue;
        const auto move = [&](bool areUpper) {
            return succeeded(now.presentation().transactionTool().change([&] {
                const std::vector<PlacedWords> before = cover.places();
                // Either the texts above go up or those from the lower one on go down. Both widen
                // the gap by the same way and leave the other gaps alone.
                for (size_t other = areUpper ? 0 : i; other < (areUpper ? i : texts.size()); ++other)
                    texts[other]->setTop(texts[other]->top() + float(areUpper ? -way : way));
                return !failed(cover.leaveArtBelow()) && cover.isClear(before) ? S_OK : E_FAIL;
            }));
        };
        // The title stands by the rule of its look, or has no room further down.
        const bool isTitle = texts[i]->isTitle();
        // A title is not pulled up to the text above it; that text comes down instead. The texts
        // above also give way if the title should go down and can't.
        const bool hasMoved = !(isTitle && way < 0) && move(false);
        if (isTitle && !hasMoved)
            move(true);
    }
}

void closeGapOfShortTitle(_Slide& slide)
{
    constexpr double much = 0.5; // of the title's letters
    constexpr double line = 1.2; // of those below it, which may be far smaller than a large number
    const CoverWords cover(slide);
    const std::vector<Shape*> texts = fromTopToFoot(cover.texts());
    const auto title = std::ranges::find_if(texts, [](const Shape* text) { return text->isTitle(); });
    // The room that a short title leaves is below its words just when they are anchored at the
    // top.
    if (title == texts.end() || std::next(title) == texts.end() || (*title)->textFrame().anchor() != AnchorTop ||
        !(*std::next(title))->placeholderSource())
        return;
    const QRectF words = shapeWordBounds(**title), frame = (*title)->frame();
    // With a frame that ends at 300, a margin of 4 and words down to 240, 56 points are empty.
    const double way = frame.bottom() - (*title)->textFrame().marginBottom() - words.bottom();
    const QRectF left(words.left(), words.bottom(), words.width(),
                      shapeWordBounds(**std::next(title)).top() - words.bottom());
    const auto sizeOf = [](const Shape* text) { return text->textFrame().textRange().characters(0, 1).font().size(); };
    // For a title of 96 points above words of 20 the limit is min(48, 24) = 24. A distance smaller
    // than the way means that the text below has already come closer. Art that partly crosses the
    // stretch forbids the move, but art that holds all of it is ground behind the words.
    if (way < std::min(much * sizeOf(*title), line * sizeOf(*std::next(title))) || left.height() < way ||
        std::ranges::any_of(artBeside(slide, {}),
                            [&](const QRectF& art) { return art.intersects(left) && !art.contains(left); }))
        return;
    lift({std::next(title), texts.end()}, way, cover);
}

void lowerToWordsBelow(_Slide& former, _Slide& now, double way)
{
    const CoverWords cover(now);
    const std::vector<Shape*> texts = fromTopToFoot(cover.texts());
    const auto title = std::ranges::find_if(texts, [](const Shape* text) { return text->isTitle(); });
    if (title == texts.end() || std::next(title) == texts.end())
        return;
    const std::vector<ShownParagraph> paragraphs = shownParagraphs(now);
    const auto above = std::find_if(paragraphs.rbegin(), paragraphs.rend(),
                                    [&](const ShownParagraph& one) { return one.shape == *title; });
    const auto below = std::ranges::find(paragraphs, *std::next(title), &ShownParagraph::shape);
    const std::optional<double> gap = Gaps(former).between(above->words, below->words);
    if (!gap)
        return;
    const Line next = lineOf(*below);
    // What the present distance has beyond the former gap. At 80 points, with a gap of 1.5 and
    // letters of 20, 50 are to spare, so a way of 70 is cut to 50.
    const double spare =
        next.place.top() - shapeWordBounds(**title).bottom() - regainedGap(gap, *gap, true) * next.size;
    // The texts above the title go down with it, which keeps their gaps.
    if (const double down = std::min(way, spare); down > 0)
        lift({texts.begin(), std::next(title)}, -down, cover);
}

bool areGroupsJoined(_Slide& former, _Slide& now)
{
    constexpr double apart = 0.8; // in heights of letters
    const Gaps before(former), present(now);
    std::vector<ShownParagraph> paragraphs = shownParagraphs(now);
    std::ranges::stable_sort(paragraphs, {}, [](const auto& one) { return one.place().top(); });
    for (size_t i = 1; i < paragraphs.size(); ++i) {
        const QString &upper = paragraphs[i - 1].words, &lower = paragraphs[i].words;
        const double gap = std::min(before.between(upper, lower).value_or(0), Gaps::widest);
        // A gap of 1.5 that is now 0.7 has shrunk to less than half and joins two groups; at 0.8
        // it would not. A pair without a present gap counts as unchanged.
        if (!paragraphs[i - 1].shape->isTitle() && gap > apart && 2 * present.between(upper, lower).value_or(gap) < gap)
            return true;
    }
    return false;
}

std::function<void(_Slide& now)> airOfCover(_Slide& former)
{
    // The gaps are measured now and kept by value, so the function can be called after the former
    // slide has changed.
    return [gaps = Gaps(former)](_Slide& now) { regainAir(gaps, CoverWords(now), shownParagraphs(now)); };
}
