/*
 * Completes series of shapes by testing whether the rectangles stay balanced with a newcomer.
 * extendSections adds sections to a diagram, while group collects like shapes outside a candidate
 * and lets text groups grow through growSection. Both first look for a single shape that keeps the
 * balance, and fall back on largestBalancedCombination for shapes that keep it only together. That
 * search draws on the shared TryBudget, so its result can depend on how many tries are granted.
 */
#include "zenpando/beautify/identify/pass/balancerules.h"

#include "zenpando/beautify/identify/model/insertion_sort.h"
#include "zenpando/beautify/identify/model/text_measures.h"
#include "zenpando/beautify/identify/pass/shape_likeness.h"

namespace identify::diagram
{

namespace
{

// Tested before a round, not within it: 255 sections can still gain 31 combined texts and a single
// one, which makes 287.
constexpr size_t mostGrownShapes = 256;

ShapeList firstShapes(const Diagram& diagram)
{
    ShapeList shapes;
    for (const Section& section : diagram.sections)
        shapes.push_back(section.shapes.front());
    return shapes;
}

bool keepsBalance(Rects rects, const OriginalShape& added)
{
    rects.push_back(added.rect);
    return isBalanced(rects);
}

bool continuesSeries(const OriginalShape& shape, const ShapeList& series)
{
    constexpr float smallPrint = 8;
    const OriginalShape& first = *series.front();
    if (!shape.hasText() || shape.fontSize <= smallPrint || shape.fontFlag != first.fontFlag ||
        isMostlyAscii(shape.text) != isMostlyAscii(first.text) ||
        std::ranges::none_of(series, [&](const OriginalShape* one) { return one->fontSize == shape.fontSize; }))
        return false;

    // The mean length is a whole number: texts of 4, 4 and 6 characters give 14 / 3 = 4. A text of
    // about the same height may differ more in width, as its words may simply be longer or
    // shorter.
    int length = 0;
    for (const OriginalShape* one : series)
        length += one->text.size();
    const bool isAsHigh = isNearlyEqual(shape.rect.height(), first.rect.height(), 0.1);
    return isNearlyEqual(shape.text.size(), length / int(series.size()), 0.65) &&
           isNearlyEqual(shape.rect.width(), first.rect.width(), isAsHigh ? 0.5 : 0.1);
}

bool hasStyleTwinInSection(const Section& section, const OriginalShape& shape)
{
    return shape.hasText() && !section.holds(&shape) &&
           std::ranges::any_of(section.shapes, [&](const OriginalShape* one) {
               return one->hasText() && one->fontName == shape.fontName && one->fontSize == shape.fontSize;
           });
}

// A close match in width loosens the test of the height, since the same column can hold texts with
// more or fewer lines.
bool isAboutAsLarge(const QRectF& a, const QRectF& b)
{
    return isNearlyEqual(a.height(), b.height(), isNearlyEqual(a.width(), b.width(), 0.3) ? 0.5 : 0.1);
}

bool hasSameShapes(const Section& a, const Section& b)
{
    return std::ranges::is_permutation(a.shapes, b.shapes);
}

bool sectionBefore(const Section& a, const Section& b)
{
    const OriginalShape& first = *a.shapes.front();
    const OriginalShape& second = *b.shapes.front();
    return first.hasText() != second.hasText() ? first.hasText() : area(first.rect) > area(second.rect);
}

void append(Groups& groups, const Groups& more)
{
    groups.insert(groups.end(), more.begin(), more.end());
}

} // namespace

bool BalanceRules::sectionsBalanced(const Diagram& diagram)
{
    return diagram.sections.size() <= mostBalancedShapes && isBalanced(rectsOf(firstShapes(diagram)));
}

// Takes candidates in rising index order, so no set is tried in two orders. On success chosen and
// rects keep the set; on failure both are as they were before the call, which the caller's next
// attempt relies on.
bool BalanceRules::chooseBalancedCombination(Rects& rects, size_t count, const ShapeList& candidates, size_t from,
                                             ShapeList& chosen)
{
    if (chosen.size() == count)
        return isBalanced(rects);
    // Stops when too few candidates are left: for 3 out of 5 the first pick ends at index 2. The
    // count is tested first, so that no try is spent on a hopeless pick.
    for (size_t i = from; candidates.size() - i >= count - chosen.size() && m_budget.takeTry(); ++i) {
        chosen.push_back(candidates[i]);
        rects.push_back(candidates[i]->rect);
        if (chooseBalancedCombination(rects, count, candidates, i + 1, chosen))
            return true;
        chosen.pop_back();
        rects.pop_back();
    }
    return false;
}

// Of two shapes at least; else empty.
ShapeList BalanceRules::largestBalancedCombination(Rects base, const ShapeList& candidates)
{
    m_budget.beginSearch();
    ShapeList chosen;
    // Larger sets come first, so the first hit is the largest one found. All sizes share one
    // search budget. Single shapes are left out because both callers have already tested them.
    for (size_t count = candidates.size(); count >= 2; --count)
        if (chooseBalancedCombination(base, count, candidates, 0, chosen))
            break;
    return chosen;
}

// The first text that keeps the balance by itself, and those before it that keep it together.
ShapeList BalanceRules::findContinuation(const Diagram& diagram)
{
    constexpr size_t mostCandidates = 31;
    const ShapeList series = firstShapes(diagram);
    const Rects anchors = rectsOf(series);
    ShapeList found;
    ShapeList candidates;
    for (OriginalShape* shape : m_pool) {
        if (!continuesSeries(*shape, series) || !isFreeShape(shape, &diagram))
            continue;
        if (keepsBalance(anchors, *shape)) {
            found.push_back(shape);
            break;
        }
        // Fails the balance alone, but may keep it together with others, for example when the
        // place between it and the series is still empty.
        candidates.push_back(shape);
    }
    if (candidates.size() <= mostCandidates)
        std::ranges::copy(largestBalancedCombination(anchors, candidates), std::back_inserter(found));
    return found;
}

void BalanceRules::extendSections(Diagram& diagram)
{
    if (diagram.sections.empty() || diagram.sections.size() > mostBalancedShapes)
        return;
    // New sections become anchors for the next round, so a text that was refused before may fit
    // now. Texts already taken are no longer free, which lets the loop end.
    while (diagram.sections.size() < mostGrownShapes) {
        const ShapeList more = findContinuation(diagram);
        if (more.empty())
            return;
        std::ranges::transform(more, std::back_inserter(diagram.sections), Section::of);
    }
}

// Needs a section with at least one shape, since the first one sets the expected size. After each
// single find the candidates are collected anew against the longer series; a combination is tried
// just once, as the last step.
void BalanceRules::growSection(Section& section, const Diagram& excluded)
{
    constexpr size_t mostCandidates = 7;
    if (section.shapes.size() > mostBalancedShapes)
        return;
    while (section.shapes.size() < mostGrownShapes) {
        const Rects base = rectsOf(section.shapes);
        ShapeList candidates;
        std::ranges::copy_if(m_pool, std::back_inserter(candidates), [&](const OriginalShape* shape) {
            return hasStyleTwinInSection(section, *shape) && isFreeShape(shape, &excluded) &&
                   isAboutAsLarge(shape->rect, base.front());
        });
        const auto next =
            std::ranges::find_if(candidates, [&](OriginalShape* one) { return keepsBalance(base, *one); });
        if (next != candidates.end()) {
            section.addShape(*next);
            continue;
        }
        if (candidates.size() <= mostCandidates)
            std::ranges::copy(largestBalancedCombination(base, candidates), std::back_inserter(section.shapes));
        break;
    }
    section.updateBound();
}

Groups BalanceRules::group(const Diagram& candidate)
{
    // A copy that also collects the groups found so far, so that each later step sees only what is
    // left and the candidate itself stays unchanged.
    Diagram taken = candidate;
    Groups groups;
    const auto take = [&](const Groups& more) {
        append(groups, more);
        append(taken.sections, more);
    };
    take(groupSectionsBy(m_pool, &taken, isNumberTwin));

    // Groups that are too small for the candidate may first grow into each other: they can be halves of one.
    Groups texts = groupSimilarTextShapes(m_pool, &taken);
    // These groups are not in taken yet, so they can take each other's shapes: for four sections,
    // two pairs in the same font may both become the same four texts.
    for (Section& one : texts)
        if (one.shapes.size() < candidate.sections.size())
            growSection(one, taken);
    // Drops a group that equals its neighbour, whatever the order of the shapes in it.
    texts.erase(std::unique(texts.begin(), texts.end(), hasSameShapes), texts.end());
    // From here on the groups block each other: the second growth reaches only texts that belong
    // to none of them.
    append(taken.sections, texts);
    for (Section& one : texts)
        growSection(one, taken);
    // taken holds these groups as they were before the second growth. Adding them again also
    // covers the shapes gained since, which the next two steps must not group once more.
    take(texts);

    take(groupSmallDecorations(m_pool, &taken));
    take(groupSimilarShapes(m_pool, &taken));
    insertionSort(groups, sectionBefore);
    return groups;
}

} // namespace identify::diagram
