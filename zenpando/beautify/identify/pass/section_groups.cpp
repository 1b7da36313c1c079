/*
 * Sorts the free shapes of a pool into groups of like ones. The public functions differ in which
 * shapes they admit and in the pair test they hand to group, which compares each shape with those
 * after it. Shapes that are like no other end up in no group, so each group has two members at
 * least.
 */
#include "zenpando/beautify/identify/pass/section_groups.h"

#include "zenpando/beautify/identify/pass/shape_likeness.h"

namespace identify::diagram
{

namespace
{

// A shape joins the group of the first earlier one that it is like, and stays there.
Groups group(const ShapeList& shapes, PairTest areAlike)
{
    Groups groups;
    std::vector<std::optional<size_t>> groupOf(shapes.size());
    for (size_t i = 0; i < shapes.size(); ++i) {
        for (size_t j = i + 1; j < shapes.size(); ++j) {
            // Likeness passes along: if b is like a and c is like b, all three share a group even
            // when a and c differ. Finished groups do not merge: with 1 like 3, 2 like 4 and 3
            // like 4, the result is {1, 3} and {2, 4}.
            if (groupOf[j] || !areAlike(*shapes[i], *shapes[j]))
                continue;
            if (!groupOf[i]) {
                groupOf[i] = groups.size();
                groups.push_back(Section::of(shapes[i]));
            }
            groupOf[j] = groupOf[i];
            // Reached by index, since a later push_back may move the groups in memory.
            groups[*groupOf[i]].addShape(shapes[j]);
        }
    }
    for (Section& one : groups)
        one.updateBound();
    return groups;
}

} // namespace

Groups groupSectionsBy(const ShapeList& pool, const Diagram* excluded, PairTest areAlike)
{
    ShapeList texts = pool;
    std::erase_if(texts, [](const OriginalShape* shape) { return !shape->hasText(); });
    return group(freeShapes(texts, excluded), areAlike);
}

Groups groupSimilarTextShapes(const ShapeList& pool, const Diagram* excluded)
{
    return groupSectionsBy(pool, excluded, isSimilarItem);
}

Groups groupNumberedTexts(const ShapeList& pool, const Diagram* excluded)
{
    return groupSectionsBy(pool, excluded, [](const OriginalShape& a, const OriginalShape& b) {
        // Equal length keeps "9." and "10." apart. Digits count from three characters on, so "01"
        // and "02" do not reach the digit test, but "01." and "02." do.
        return a.text.size() == b.text.size() &&
               (isSameNumberingTemplate(a, b, parseChineseNumeral) ||
                (a.text.size() >= 3 && isSameNumberingTemplate(a, b, parseDigitNumber)));
    });
}

Groups groupEqualOrAlikeTexts(const ShapeList& pool, const Diagram* excluded)
{
    return groupSectionsBy(pool, excluded, [](const OriginalShape& a, const OriginalShape& b) {
        // Equal words are enough, whatever their style.
        return a.text == b.text || isSameStyleItem(a, b);
    });
}

Groups groupAlikeTexts(const ShapeList& pool, const Diagram* excluded)
{
    return groupSectionsBy(pool, excluded, isSameStyleItem);
}

Groups groupSimilarShapes(const ShapeList& pool, const Diagram* excluded)
{
    return group(freeShapes(pool, excluded), isSimilarItem);
}

Groups groupSmallDecorations(const ShapeList& pool, const Diagram* excluded)
{
    ShapeList small = pool;
    std::erase_if(small, [](const OriginalShape* shape) { return !isSmallDecoration(*shape); });
    // Among small decorations size alone decides, which is looser than isSimilarItem; so
    // BalanceRules::group calls this before groupSimilarShapes, which then gets what remains.
    return group(freeShapes(small, excluded),
                 [](const OriginalShape& a, const OriginalShape& b) { return isSimilarSize(a.rect, b.rect, 0.2); });
}

} // namespace identify::diagram
