/*
 * Chooses letter sizes for the texts of a slide's units, so that texts of one type look alike and
 * fit their places. The entry points collect text bodies, mostly by unit type. smallestSizes reads
 * one common set of sizes from them, which is then changed, mostly by whole points, and written
 * back by applySizes, and the new layout is asked whether it fits. Some sizes are only tried
 * inside a transaction that is rolled back. Letter sizes and text rectangles are in twips, shape
 * frames in points, so the two must be converted before they meet.
 */
#include "zenpando/beautify/apply/layout/text_sizes.h"

#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/recognition/paragraph_levels.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int deepestLevel = 5;
constexpr float point = 20;    // twips
constexpr float nearly = 0.9f; // as large

using LevelSizes = QMap<int, float>;
using Bodies = std::vector<text::TextBody*>;

// As they are shown, for all levels. Empty when none of the bodies has text.
LevelSizes smallestSizes(const Bodies& bodies)
{
    // The whole set comes from one body, the one whose first level is smallest. It is not the
    // minimum of each level over all bodies.
    LevelSizes best;
    std::pair<float, int> bestRank;
    for (const text::TextBody* body : bodies) {
        LevelSizes sizes;
        if (collectLevelFontSizes(body, &sizes, deepestLevel) < 0)
            continue;
        // A text that is shrunk to fit counts with what is seen, rounded down to whole points: 18
        // points at a scale of 0.9 are 324 twips and become 320, which is 16 points.
        if (const double scale = body->shownFontScale(); scale < 1)
            for (float& size : sizes)
                size = std::floor(size * float(scale) / point) * point;
        // Of two that are equally large, the one that tells more levels.
        if (const std::pair rank(sizes.first(), -sizes.size()); best.isEmpty() || rank < bestRank) {
            best = sizes;
            bestRank = rank;
        }
    }
    // Levels that the body lacks take the size of the level above them, and a missing level 0
    // takes the first size there is. From 400 at level 0 and 320 at level 2, level 1 gets 400 and
    // levels 3 to 5 get 320.
    for (int level = 0; !best.isEmpty() && level <= deepestLevel; ++level)
        if (!best.contains(level))
            best.insert(level, level == 0 ? best.first() : best.value(level - 1));
    return best;
}

bool isShrunk(const text::TextBody* body)
{
    return body->shownFontScale() < 1;
}

// Less strict than isCramped: a line reduction of up to 0.1 passes here, but not there.
bool isTight(const text::TextBody* body)
{
    constexpr double hardlyTighter = 0.1;
    return isShrunk(body) || body->frameStyle().lineReduction > hardlyTighter;
}

// Stops at the first failure, and bodies before it keep their new sizes. Undoing that is up to the
// caller's step or transaction.
HRESULT applySizes(const Bodies& bodies, const LevelSizes& sizes, float smallest)
{
    for (text::TextBody* body : bodies)
        if (const HRESULT code = applyLevelFontSizes(body, sizes, deepestLevel, smallest); failed(code))
            return code;
    return S_OK;
}

// Gives all bodies the smallest common sizes, then takes a point off as long as one of them still
// shrinks and the first level is above the limit. The test is passed in because setItemTextsAlike
// also wants to be rid of lines that were pushed together.
HRESULT unifySizes(const Bodies& bodies, float smallest, bool (*stillShrinks)(const text::TextBody*) = isShrunk)
{
    LevelSizes sizes = smallestSizes(bodies);
    while (!sizes.isEmpty()) {
        if (const HRESULT code = applySizes(bodies, sizes, smallest); failed(code))
            return code;
        // The smallest may have had fewer levels than another one needs room for.
        if (sizes.first() <= smallest || std::none_of(bodies.begin(), bodies.end(), stillShrinks))
            break;
        // Every level loses the same, so that their distances stay: 20 and 16 points become 19 and
        // 15.
        for (float& size : sizes)
            size -= point;
    }
    return S_OK;
}

float usualSizeOf(const Bodies& bodies) // of most letters, as shown
{
    QMap<float, int> letters; // by their size
    // Counted by letters and not by runs, so a few large words don't outweigh a long text: 300
    // letters at 14 points and 40 at 20 give 14. Of two sizes with equally many letters the
    // smaller one wins, as the map is sorted by size. Unlike in smallestSizes, a shrunk size isn't
    // rounded.
    for (const text::TextBody* body : bodies)
        for (int i = 0; i < body->runCount(); ++i)
            letters[float(body->runProperties(body->run(i).start).size() * body->shownFontScale())] +=
                body->run(i).length;
    return letters.isEmpty() ? 0 : std::max_element(letters.begin(), letters.end()).key();
}

// Two limits hold together: the first level must be above the smallest size of layouts, and the
// usual size must still reach the least after the step. With 320 twips and a least of 288 one step
// is allowed, the next one isn't.
bool canShrink(const Bodies& bodies, float least) // by a point
{
    const LevelSizes sizes = smallestSizes(bodies);
    return !sizes.isEmpty() && sizes.first() > float(SmallestInLayout) && usualSizeOf(bodies) - point >= least;
}

bool isCramped(const text::TextBody* body)
{
    return isShrunk(body) || body->frameStyle().lineReduction > 0 ||
           body->textRectangle().height() > body->outerRectangle().height();
}

int shortLinesIn(const text::TextBody& body)
{
    constexpr double hardlyAny = 0.25; // of the paragraph's first line
    const text::TextLayout& layout = body.layout();
    int count = 0;
    for (int i = 0; i < body.paragraphCount(); ++i) {
        const text::TextSpan span = body.paragraph(i);
        // The last character, not the position behind it, tells the last line, since that position
        // already belongs to what follows. The lower bound of zero keeps an empty paragraph at its
        // own start.
        const int first = layout.lineAt(span.start), last = layout.lineAt(span.start + std::max(0, span.length - 1));
        count += last > first && layout.lineRectangle(last).width() < hardlyAny * layout.lineRectangle(first).width();
    }
    return count;
}

// As large as wanted, or down to the least where that leaves more lines whole. Where even that doesn't fit, as large as
// they can be without a word or two alone on a line.
HRESULT growTo(float wanted, float least, const Bodies& bodies)
{
    const auto sumOf = [&](auto count) {
        return std::accumulate(bodies.begin(), bodies.end(), 0,
                               [&](int sum, const text::TextBody* body) { return sum + count(*body); });
    };
    // Read once before the trials. Each trial adds to these sizes and not to those of the trial
    // before.
    const LevelSizes first = smallestSizes(bodies);
    const float own = usualSizeOf(bodies);
    // Has to stand before bodies.front() below, as callers may pass an empty list.
    if (first.isEmpty() || wanted <= 0)
        return S_OK;
    const auto apply = [&](float more) {
        LevelSizes sizes = first;
        for (float& size : sizes)
            size += more;
        return applySizes(bodies, sizes, SmallestInLayout);
    };
    TransactionTool& edits = bodies.front()->owner().api().presentation().transactionTool();
    const int shortLines = sumOf(shortLinesIn);
    float best = 0;
    int fewest = std::numeric_limits<int>::max();
    // Goes from large to small in whole points. From 280 twips to a wanted 350 it starts with 60
    // more, as 70 is rounded down, and then tries 40, 20 and 0. It goes below the own size only if
    // the least is lower than that.
    for (float more = std::floor((std::max(own, wanted) - own) / point) * point; own + more >= std::min(own, least);
         more -= point) {
        // Sizes below the least are a last resort, and the loop ends there as soon as something
        // larger has fitted.
        const bool isSmall = own + more < least;
        if (isSmall && fewest < std::numeric_limits<int>::max())
            break;
        edits.change([&] {
            const int shortNow = succeeded(apply(more)) ? sumOf(shortLinesIn) : 0;
            // Whole paragraphs make up for short lines: one short line and three whole paragraphs
            // give -2, none and three give -3. Only a lower number wins, so of equal results the
            // larger size stays. Below the least, a size may also not bring more short lines than
            // there were at the start.
            const int faults = shortNow - sumOf(wholeParagraphCount);
            if (std::ranges::none_of(bodies, isCramped) && faults < fewest && (!isSmall || shortNow <= shortLines)) {
                best = more;
                fewest = faults;
            }
            return E_FAIL; // this was a trial
        });
    }
    // Zero stands both for no size that fitted and for the own size as the best. Either way the
    // trials were rolled back and nothing needs writing.
    return best == 0 ? S_OK : apply(best);
}

// Places of headings are as high as a line of the design's letters. Somewhat larger ones reach into the air around
// them, but for those on labels.
HRESULT heightenLines(float wanted, const Bodies& headings)
{
    constexpr double most = 0.2;  // of the height of their letters, above and below together
    constexpr float hair = point; // lines don't grow quite as evenly as their letters
    const float size = usualSizeOf(headings);
    const auto missing = [&](const text::TextBody* body) {
        // Estimates the height of the text at the wanted size. A text 300 high at size 240 needs
        // 400 at 320, with the hair 420. In a box of 380 it lacks 40, which is within the 64 that
        // are allowed, so its frame gets one point above and one below.
        return body->textRectangle().height() * wanted / size + hair - body->outerRectangle().height();
    };
    // One heading that doesn't qualify keeps all of them as they are, so that they stay alike. No
    // headings give a size of 0 and end here too.
    if (size <= 0 || size + point > wanted || std::ranges::any_of(headings, [&](const text::TextBody* body) {
            return body->layout().lineCount() > 1 || body->owner().api().fillFormat().visible() == TriTrue ||
                   missing(body) > most * wanted;
        }))
        return S_OK;
    for (const text::TextBody* body : headings) {
        const double air = std::max(0.0, twipsToPoints(missing(body))) / 2;
        Shape& shape = body->owner().api();
        if (const HRESULT code = air > 0 ? shape.setFrame(shape.frame().adjusted(0, -air, 0, air)) : S_OK; failed(code))
            return code;
    }
    return S_OK;
}

// The text right below a heading, in its column.
Shape* textBelow(const Shape& heading, const Bodies& texts)
{
    constexpr double tolerance = 2; // points
    const QRectF head = heading.frame();
    Shape* nearest = nullptr;
    for (const text::TextBody* text : texts) {
        Shape& shape = text->owner().api();
        const QRectF frame = shape.frame();
        // The text may begin up to two points above the heading's lower edge. Sharing any part of
        // its width is enough, and of several the highest is taken. Without one the result is
        // null.
        if (frame.top() >= head.bottom() - tolerance && frame.left() < head.right() && frame.right() > head.left() &&
            (!nearest || frame.top() < nearest->frame().top()))
            nearest = &shape;
    }
    return nearest;
}

// Headings of more lines than their places were made for reach down into the air of the texts, all of them as far.
HRESULT lowerTexts(const Bodies& headings, const Bodies& texts)
{
    std::vector<std::pair<Shape*, Shape*>> pairs;
    for (const text::TextBody* heading : headings)
        pairs.emplace_back(&heading->owner().api(), textBelow(heading->owner().api(), texts));
    // If one heading has no text below it, none is moved, else the row would become uneven.
    if (std::ranges::any_of(pairs, [](const auto& pair) { return !pair.second; }))
        return S_OK;
    double most = 0; // points
    for (const auto& [heading, text] : pairs) {
        const QRectF frame = heading->frame();
        // For measuring only: the heading gets the room of its text as well, so that its lines can
        // spread, and has its own frame again before the next one is measured.
        if (const HRESULT code = heading->setFrame(frame | text->frame()); failed(code))
            return code;
        const text::TextBody& body = *heading->drawing().textBody();
        // The largest need counts for all. A text of 780 twips and the point beside it make 40
        // points, so a frame of 24 lacks 16, and each heading then reaches down 16 points further.
        most = std::max(most, twipsToPoints(body.textRectangle().height() + point) - frame.height());
        if (const HRESULT code = heading->setFrame(frame); failed(code))
            return code;
    }
    for (const auto& [heading, text] : pairs) {
        HRESULT code = heading->setFrame(heading->frame().adjusted(0, 0, 0, most));
        // A text that isn't higher than what it has to give up makes the whole attempt fail.
        // Frames may have changed by then, so this has to run inside a transaction that is rolled
        // back, as it does in raiseHeadings.
        if (succeeded(code))
            code = most < text->frame().height() ? text->setFrame(text->frame().adjusted(0, most, 0, 0)) : E_FAIL;
        if (failed(code))
            return code;
    }
    return S_OK;
}

// A text of several lines that grew in its card has some air there.
HRESULT keepOffEdges(float least, const Bodies& bodies)
{
    constexpr double air = 0.5; // of the height of its letters, above and below together, beside its margins
    LevelSizes sizes = smallestSizes(bodies);
    // Takes the sizes by reference, so the air that is asked for gets smaller with the letters. At
    // 320 twips it is 160, or 8 points.
    const auto reachesEdges = [&](const text::TextBody* body) {
        return body->layout().lineCount() > 1 &&
               body->outerRectangle().height() - body->textRectangle().height() < air * sizes.first();
    };
    while (canShrink(bodies, least) && std::ranges::any_of(bodies, reachesEdges)) {
        for (float& size : sizes)
            size -= point;
        if (const HRESULT code = applySizes(bodies, sizes, SmallestInLayout); failed(code))
            return code;
    }
    return S_OK;
}

// Down to the last line, where the page may have a band.
bool isFull(const text::TextBody& body)
{
    // Hides the constant of the same name at the top of the file, which is lower.
    constexpr double nearly = 0.95;
    const text::TextLayout& layout = body.layout();
    return isTight(&body) || layout.textRectangle().height() > nearly * layout.frameRectangle().height();
}

// What one of them needs less between its lines to fit.
HRESULT shareLineReduction(const Bodies& bodies)
{
    const auto reductionOf = [](const text::TextBody* body) { return body->frameStyle().lineReduction; };
    // Needs at least one body, as the result of the search is read at once. The lists of itemTexts
    // have that, since a type gets its entry only with its first text.
    const double reduction = reductionOf(*std::ranges::max_element(bodies, {}, reductionOf));
    for (text::TextBody* body : bodies)
        for (int i = 0; reduction > 0 && i < body->paragraphCount(); ++i) {
            const text::TextSpan span = body->paragraph(i);
            text::Spacing lines = body->paragraphProperties(span.start).spacing(text::LineSpacing);
            // Spacing that isn't given in lines stays, as the reduction is a share of a line: 1.0
            // less 0.2 gives 0.8.
            if (!lines.inLines)
                continue;
            lines.value -= reduction;
            text::PropertySet format(text::PropertySet::Kind::Paragraph);
            format.setSpacing(text::LineSpacing, lines);
            if (const HRESULT code = body->apply(format, span.start, span.length); failed(code))
                return code;
        }
    return S_OK;
}

QMap<QString, Bodies> itemTexts(_Slide& slide) // by their type
{
    QMap<QString, Bodies> byType;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const KBeautifyShapeUnit unit(&shape->api());
        // Units whose type is no more than the letter are left out. They are no items, and
        // growPlainTexts deals with such texts.
        if (unit.isBeautifyUnit() && isTextBearingUnitType(unit.unitTypeLetter()) &&
            !unit.unitTypeWithoutLetter().isEmpty() && shape->hasText())
            byType[unit.unitType()].push_back(shape->textBody());
    }
    return byType;
}

} // namespace

HRESULT unifyUnitFontSizes(const DrawingShapes& shapes, SmallestSize smallest)
{
    QMap<QString, Bodies> byType;
    for (drawing::AbstractShape* shape : shapes) {
        const KBeautifyShapeUnit unit(&shape->api());
        const QString& letter = unit.unitTypeLetter();
        // The length is checked because contains() is also true for an empty string and for
        // neighbours such as "ab".
        if (unit.isBeautifyUnit() && letter.size() == 1 && QStringLiteral("abcf").contains(letter) && shape->textBody())
            byType[unit.unitType()].push_back(shape->textBody());
    }
    for (const Bodies& bodies : qAsConst(byType))
        if (const HRESULT code = unifySizes(bodies, float(smallest)); failed(code))
            return code;
    return S_OK;
}

// In twips, and 0 when nothing but a title has text.
float usualTextSize(_Slide& slide)
{
    Bodies bodies;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (shape->hasText() && !shape->api().isTitle())
            bodies.push_back(shape->textBody());
    return usualSizeOf(bodies);
}

int shortLineCount(_Slide& slide)
{
    int count = 0;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (shape->hasText() && !shape->api().isTitle())
            count += shortLinesIn(*shape->textBody());
    return count;
}

// The order matters: first the sizes are made alike, then they may grow, then they give way where
// a text has come too close to its edges. The line reduction is shared last, because every change
// of size can change how much of it is needed.
HRESULT setItemTextsAlike(_Slide& slide, float formerSize)
{
    const QMap<QString, Bodies> byType = itemTexts(slide);
    for (const Bodies& bodies : byType) {
        HRESULT code = unifySizes(bodies, SmallestInLayout, isTight);
        if (succeeded(code) && byType.size() == 1) // else headings would be no larger than what they head
            code = growTo(formerSize, nearly * formerSize, bodies);
        // Without a former size the least would be 0, and the texts could shrink down to the
        // smallest size of layouts.
        if (succeeded(code) && formerSize > 0)
            code = keepOffEdges(nearly * formerSize, bodies);
        if (succeeded(code))
            code = shareLineReduction(bodies);
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT growHeadedTexts(_Slide& slide, float formerSize)
{
    const QMap<QString, Bodies> byType = itemTexts(slide);
    const Bodies texts = byType.value("l_h_f"), headings = byType.value("l_h_a");
    // The texts grow first, because what they reach is the least that the headings should have.
    HRESULT code = growTo(formerSize, nearly * formerSize, texts);
    LevelSizes sizes = smallestSizes(texts);
    const float wanted = sizes.isEmpty() ? formerSize : std::max(formerSize, sizes.first());
    // The room has to be there before the headings grow, as growTo accepts only sizes that fit.
    if (succeeded(code))
        code = heightenLines(wanted, headings);
    if (succeeded(code))
        code = growTo(wanted, sizes.isEmpty() ? wanted : sizes.first(), headings);
    const LevelSizes heads = smallestSizes(headings);
    // Where the headings couldn't keep up, the texts come down to them. With texts at 360 and
    // headings at 320, each level of the texts loses 40.
    const float larger = sizes.isEmpty() || heads.isEmpty() ? 0 : sizes.first() - heads.first();
    if (failed(code) || larger <= 0)
        return code;
    for (float& size : sizes)
        size -= larger;
    return applySizes(texts, sizes, SmallestInLayout);
}

HRESULT raiseHeadings(_Slide& slide, float formerSize)
{
    const QMap<QString, Bodies> byType = itemTexts(slide);
    const Bodies texts = byType.value("l_h_f"), headings = byType.value("l_h_a");
    const LevelSizes heads = smallestSizes(headings), first = smallestSizes(texts);
    if (heads.isEmpty() || first.isEmpty())
        return S_OK;
    TransactionTool& edits = slide.presentation().transactionTool();
    // With texts at 400, headings at 280 and a former size of 380, the least is 342, so 400, 380
    // and 360 are tried. It is never below what the headings have already.
    const float least = std::max(heads.first(), std::min(first.first(), nearly * formerSize));
    for (float size = first.first(); size >= least && size > heads.first(); size -= point) {
        // Moves all levels by the same amount, so that the first one gets the size that is tried.
        const auto sizesFrom = [&](LevelSizes sizes) {
            for (const float change = size - sizes.first(); float& one : sizes)
                one += change;
            return sizes;
        };
        // Unlike the trials in growTo, an attempt that fits is kept, and any other is undone with
        // its sizes and frames. As the sizes go down, the first to fit is the largest.
        const HRESULT code = edits.change([&] {
            HRESULT done = applySizes(texts, sizesFrom(first), SmallestInLayout);
            if (succeeded(done))
                done = applySizes(headings, sizesFrom(heads), SmallestInLayout);
            if (succeeded(done))
                done = lowerTexts(headings, texts);
            const bool fits = std::ranges::none_of(headings, isCramped) && std::ranges::none_of(texts, isCramped);
            return succeeded(done) && fits ? S_OK : E_FAIL;
        });
        if (succeeded(code))
            break;
    }
    // It counts as success too when no size fitted, and then texts and headings are as they were.
    return S_OK;
}

HRESULT growPlainTexts(_Slide& slide, float formerSize)
{
    constexpr float belowTitle = 0.85f; // of its letters
    Bodies bodies;
    float wanted = formerSize;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const KBeautifyShapeUnit unit(&shape->api());
        if (!unit.isBeautifyUnit() || !shape->hasText())
            continue;
        if (unit.unitType() == QLatin1String("f"))
            bodies.push_back(shape->textBody());
        else if (unit.unitType() == QLatin1String("a"))
            wanted = std::min(wanted, belowTitle * usualSizeOf({shape->textBody()}));
    }
    // The limit from the title only holds growth back. Texts that are larger already keep their
    // size as the aim.
    wanted = std::max(wanted, usualSizeOf(bodies));
    return growTo(wanted, std::min(formerSize, nearly * wanted), bodies);
}

// Takes one point off per call, from all types or from none, so that headings and texts keep their
// distance. The flag is false when a type has reached its limit or when there are no items. It is
// set before anything is written, so it tells something only together with a code of success.
HRESULT shrinkItemTexts(_Slide& slide, float least, bool* areSmaller)
{
    const QMap<QString, Bodies> byType = itemTexts(slide);
    *areSmaller = !byType.isEmpty() &&
                  std::ranges::all_of(byType, [&](const Bodies& bodies) { return canShrink(bodies, least); });
    HRESULT code = S_OK;
    for (const Bodies& bodies : byType) {
        LevelSizes sizes = smallestSizes(bodies);
        for (float& size : sizes)
            size -= point;
        if (*areSmaller && succeeded(code))
            code = applySizes(bodies, sizes, SmallestInLayout);
    }
    return code;
}

HRESULT loosenLoneText(_Slide& slide, float formerSize, int formerShortLines)
{
    Bodies bodies;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const KBeautifyShapeUnit unit(&shape->api());
        if (unit.isBeautifyUnit() && isTextUnitType(unit.unitTypeLetter()) && shape->hasText())
            bodies.push_back(shape->textBody());
    }
    const LevelSizes largest = smallestSizes(bodies);
    if (bodies.size() != 1 || largest.isEmpty() || formerSize <= 0)
        return S_OK;
    const auto countFaults = [&] {
        // Only short lines beyond the former number count, and a full text adds one more.
        return std::max(0, shortLineCount(slide) - formerShortLines) + isFull(*bodies.front());
    };
    int fewest = countFaults();
    if (fewest == 0)
        return S_OK;

    // Carries the former usual size over to the first level. With 320 before, 360 now and a first
    // level of 400, sizes down to about 356 are tried.
    const float least = formerSize / usualTextSize(slide) * largest.first();
    const auto applyHighest = [&](float highest) {
        LevelSizes sizes = largest;
        // Levels keep their proportions here instead of their distances, rounded to whole points:
        // from 400 and 320 with 360 as the highest, the second becomes 288 and then 280.
        for (float& size : sizes)
            size = std::round(size * highest / largest.first() / point) * point;
        return applySizes(bodies, sizes, SmallestInLayout);
    };
    float best = largest.first();
    for (float size = best - point; size >= least && fewest > 0; size -= point) {
        if (const HRESULT code = applyHighest(size); failed(code))
            return code;
        // Only a real gain takes a smaller size, and the loop ends early once no fault is left.
        if (const int count = countFaults(); count < fewest) {
            fewest = count;
            best = size;
        }
    }
    // The last size that was tried still stands in the text, so the best one has to be written
    // again, even if it is the first.
    return applyHighest(best);
}

HRESULT fitDiagramTextAutoSize(_Slide& slide)
{
    constexpr int manyLines = 3;
    if (KBeautifySlide(&slide).templateSubcategory() != QLatin1String("21"))
        return S_OK;
    for (Shape* shape : slide.shapes().range()) {
        TextFrame frame = shape->textFrame();
        // Only texts of three lines or more change from shrinking letters to a growing shape.
        // Shapes without a text frame or with another setting are passed over.
        if (frame.isNull() || frame.autoSize() != FitShrinkText ||
            !isTextUnitType(KBeautifyShapeUnit(shape).unitType()) || frame.textRange().lineCount() < manyLines)
            continue;
        if (const HRESULT code = frame.setAutoSize(FitGrowShape); failed(code))
            return code;
    }
    return S_OK;
}
