/*
 * Decides which candidate diagrams survive. Each check runs over the whole list through
 * rejectUnless(), which takes out the failures and notes why; the first check that fails gives the
 * reason. filterResults() leaves one diagram at most, while checkSections() removes nothing and
 * only grades a diagram. Many checks read the first section alone, so every diagram needs at least
 * one section, and the checks for equal structure come before those that let the first section
 * speak for the rest.
 */
#include "zenpando/beautify/identify/pass/acceptance.h"

#include "zenpando/beautify/identify/model/insertion_sort.h"
#include "zenpando/beautify/identify/model/text_measures.h"
#include "zenpando/beautify/identify/pass/section_groups.h"
#include "zenpando/beautify/identify/pass/shape_likeness.h"
#include "zenpando/beautify/identify/pass/unittypeidentify.h"
#include "zenpando/document/base/unit_types.h"

#include <set>

namespace identify::diagram
{

namespace
{

template<class Passes>
void rejectUnless(Diagrams& results, Diagrams* rejected, const char* reason, Passes passes)
{
    // Runs from the back, so erasing moves only diagrams that have been checked already. The
    // rejected ones therefore arrive in reverse order.
    for (size_t i = results.size(); i-- > 0;) {
        if (passes(results[i]))
            continue;
        results[i].reason = QLatin1String(reason);
        if (rejected)
            rejected->push_back(std::move(results[i]));
        results.erase(results.begin() + std::ptrdiff_t(i));
    }
}

// Also fails when no section has text, since the first count must be above zero.
bool hasSameTextCounts(const Diagram& diagram)
{
    const int count = diagram.sections.front().textCount();
    return count > 0 &&
           std::ranges::all_of(diagram.sections, [&](const Section& one) { return one.textCount() == count; });
}

// Like texts inside an item are fine when there are three items or more, and they are as many as in the first.
bool hasConsistentDuplicates(const Diagram& diagram)
{
    const auto duplicatesIn = [](const Section& section) {
        // Only the first group of like texts is counted.
        const Groups groups = groupEqualOrAlikeTexts(section.shapes, nullptr);
        return groups.empty() ? 0 : groups.front().shapes.size();
    };
    // With two items no duplicates are allowed. With three, counts of 2, 0 and 2 pass; 2, 3 and 2
    // don't, nor do 0, 2 and 2, because the first item sets the number.
    const size_t allowed = diagram.sections.size() < 3 ? 0 : duplicatesIn(diagram.sections.front());
    return std::ranges::all_of(diagram.sections, [&](const Section& section) {
        const size_t count = duplicatesIn(section);
        return count == 0 || count == allowed;
    });
}

ShapeList textsOf(ShapeList shapes)
{
    std::erase_if(shapes, [](const OriginalShape* shape) { return !shape->hasText(); });
    return shapes;
}

// Is there a text outside of the diagram that pairs with one of the same size in its sections?
template<class AreTwins>
bool hasOutsideTwin(const ShapeList& all, const Diagram& diagram, AreTwins areTwins)
{
    const ShapeList inside = textsOf(diagram.sectionShapes());
    return std::ranges::any_of(freeShapes(textsOf(all), &diagram), [&](const OriginalShape* outside) {
        return std::ranges::any_of(inside, [&](const OriginalShape* one) {
            return one->fontSize == outside->fontSize && areTwins(*outside, *one);
        });
    });
}

// Whatever fails here would fail noOutsideTextTwin() too, which asks for less; this one runs
// earlier in filterResults() and so gives long texts a reason of their own.
bool noDuplicateOutsideText(const ShapeList& all, const Diagram& diagram)
{
    constexpr int sentenceLength = 17;
    return !hasOutsideTwin(all, diagram, [](const OriginalShape& a, const OriginalShape& b) {
        return a.text.size() >= sentenceLength && a.text == b.text && a.fontName == b.fontName &&
               isSimilarSize(a.rect, b.rect, 0.2);
    });
}

bool noOutsideTextTwin(const ShapeList& all, const Diagram& diagram)
{
    return !hasOutsideTwin(all, diagram,
                           [](const OriginalShape& a, const OriginalShape& b) { return a.text == b.text; });
}

// With a 3 inside, an 8 of the same font size outside fails the diagram and a 9 doesn't. The
// widening to qint64 keeps 2 - 7 negative, where unsigned numbers would wrap.
bool noNearbyOutsideNumber(const ShapeList& all, const Diagram& diagram)
{
    constexpr int farApart = 6;
    return !hasOutsideTwin(all, diagram, [](const OriginalShape& a, const OriginalShape& b) {
        return isAllDigits(a.text) && isAllDigits(b.text) &&
               std::abs(qint64(parseDigitNumber(a.text)->value) - parseDigitNumber(b.text)->value) < farApart;
    });
}

// Larger texts outside are headings, and don't count.
bool outweighsOutsideTexts(const ShapeList& all, const Diagram& diagram)
{
    const ShapeList inside = textsOf(diagram.sectionShapes());
    // Also keeps the search for the largest font below from an empty list, which it must not get.
    if (inside.empty())
        return false;
    const float largest = std::ranges::max(inside, {}, &OriginalShape::fontSize)->fontSize;
    // There must be strictly fewer outside: against six texts inside, five pass and six fail.
    return std::ranges::count_if(freeShapes(textsOf(all), &diagram), [&](const OriginalShape* shape) {
               return shape->fontSize <= largest;
           }) < std::ssize(inside);
}

// Of number, title and text.
bool hasTwoRoles(const Section& section)
{
    // A set, so two titles count once. The number counts once too, whether it comes from
    // longNumberText or from a shape's role, and a shape with the number's role isn't counted for
    // its letter as well.
    std::set<QString> roles;
    if (section.longNumberText)
        roles.insert(numberRole);
    for (const OriginalShape* shape : textsOf(section.shapes)) {
        const QString letter = BEAUTIFYDOCUMENT::lastPathPart(shape->unitType);
        if (shape->role == numberRole)
            roles.insert(numberRole);
        else if (letter == u'a' || letter == u'f')
            roles.insert(letter);
    }
    return roles.size() >= 2;
}

} // namespace

// More sections win only when the first text of the longer diagram is a short label. Five items
// against three win if that text is "01"; if it has 20 characters, the larger section decides. An
// empty text counts as short. The first section of the longer diagram must hold a shape.
bool isBetterCandidate(const Diagram& a, const Diagram& b)
{
    constexpr int longestLabel = 4;
    if (a.sections.size() != b.sections.size()) {
        const Diagram& longer = a.sections.size() > b.sections.size() ? a : b;
        if (longer.sections.front().shapes.front()->text.size() <= longestLabel)
            return &longer == &a;
    }
    return largestSectionArea(a) > largestSectionArea(b);
}

void rejectWeakStructures(Diagrams& results, Diagrams* rejected)
{
    rejectUnless(results, rejected, "too few shapes.",
                 [](const Diagram& diagram) { return diagram.sections.front().shapes.size() >= 2; });
    rejectUnless(results, rejected, "different text structure.", hasSameTextCounts);
    rejectUnless(results, rejected, "duplicate text content.", hasConsistentDuplicates);
}

// The list of all shapes must hold the very records the diagrams point to: a detached diagram
// would find the originals of its own shapes outside.
void filterResults(Diagrams& results, Diagrams* rejected, const ShapeList& all)
{
    constexpr size_t mostSections = 8;
    // A section of 70 by 70 points; the largest one has to reach it.
    constexpr double smallestArea = 4900;
    constexpr int mostTextsInSection = 4;
    rejectWeakStructures(results, rejected);
    rejectUnless(results, rejected, "the diagram has too many items.",
                 [](const Diagram& diagram) { return diagram.sections.size() <= mostSections; });
    rejectUnless(results, rejected, "the diagram area is too small.",
                 [](const Diagram& diagram) { return largestSectionArea(diagram) >= smallestArea; });
    rejectUnless(results, rejected, "has duplicate unrecognized text.", std::bind_front(noDuplicateOutsideText, all));
    for (const auto check : {noOutsideTextTwin, outweighsOutsideTexts, noNearbyOutsideNumber})
        rejectUnless(results, rejected, "more unrecognized text.", std::bind_front(check, all));
    // The first section can stand for all, because rejectWeakStructures() has left only diagrams
    // with equal text counts.
    rejectUnless(results, rejected, "more recognized text.",
                 [](const Diagram& diagram) { return diagram.sections.front().textCount() <= mostTextsInSection; });
    // Puts the best result in front; equal ones keep their order.
    insertionSort(results, isBetterResult);
    // Comparing addresses works because rejectUnless() erases from the back, so the front one
    // neither moves nor goes. On an empty list the test isn't called.
    rejectUnless(results, rejected, "is too much result.",
                 [&](const Diagram& diagram) { return &diagram == &results.front(); });
}

// There are two ways to pass. The one by roles needs unitType to be filled in, because the number
// alone makes just one role and the others are read from there.
void rejectUntitled(Diagrams& results, Diagrams* rejected)
{
    rejectUnless(results, rejected, "structure has no title or decorate num.", [](const Diagram& diagram) {
        return (diagram.sections.front().shapes.size() >= 2 && hasSameArrangements(diagram)) ||
               std::ranges::all_of(diagram.sections, hasTwoRoles);
    });
}

// Text in the diagram's own shapes must be preset text: one text of the user's rejects the
// diagram. Shapes without text don't matter.
void rejectDecorationText(Diagrams& results, Diagrams* rejected)
{
    rejectUnless(results, rejected, "decoration contains non-placeholder characters.", [](const Diagram& diagram) {
        return std::ranges::all_of(textsOf(diagram.shapes), &OriginalShape::fromPresetText);
    });
}

// A free shape counts when over 0.8 of its area lies in the bound: of 100 by 50 points, 4500
// inside reject the diagram, 3900 don't. Shapes larger than the bound, such as a backdrop, are
// passed over, and so are contents titles.
void rejectForeignShapesInBounds(Diagrams& results, Diagrams* rejected, const ShapeList& all)
{
    rejectUnless(results, rejected, "has unrecognized shapes in the diagram bound.", [&](const Diagram& diagram) {
        const QRectF bound = diagramBound(diagram);
        return std::ranges::none_of(freeShapes(all, &diagram), [&](const OriginalShape* shape) {
            const double size = area(shape->rect);
            return !isContentsTitle(*shape) && size <= area(bound) && area(shape->rect & bound) > 0.8 * size;
        });
    });
}

void checkSections(Diagram& diagram)
{
    const size_t parts = diagram.sections.front().shapes.size();
    // Set ahead of the checks, so that each early return leaves the diagram Irregular.
    diagram.status = DiagramStatus::Irregular;
    if (std::ranges::any_of(diagram.sections, [&](const Section& one) { return one.shapes.size() != parts; })) {
        diagram.reason = QStringLiteral("sections have different number of parts.");
        return;
    }
    if (!std::ranges::all_of(diagram.sections, hasTitle)) {
        diagram.reason = QStringLiteral("section is not recognized as having a title.");
        return;
    }
    // Poor balance doesn't change the grade; it only leaves a remark in reason. The balance is
    // taken from the stored section bounds, which must be up to date.
    diagram.status = DiagramStatus::Regular;
    if (!isBalanced(sectionRects(diagram)))
        diagram.reason = QStringLiteral("unbalanced position of sections.");
}

} // namespace identify::diagram
