/*
 * Gives the shapes of each diagram a type and an index, first section by section and then across
 * the whole diagram. An empty unitType means that a shape is still unclaimed, so the order of the
 * steps is their order of precedence: number, title, icons, then the rest. The passes over the
 * whole diagram come afterwards because they need to know which sections found a title, and they
 * may turn a shape that was marked as plain text into a title.
 */
#include "zenpando/beautify/identify/pass/unittypeidentify.h"

#include "zenpando/beautify/identify/model/insertion_sort.h"
#include "zenpando/beautify/identify/model/text_measures.h"
#include "zenpando/beautify/identify/pass/shape_likeness.h"
#include "zenpando/document/base/unit_types.h"

#include <QStringList>

namespace identify::diagram
{

namespace
{

const QString titleUnitType = QStringLiteral("l_h_a");
const QString numberUnitType = QStringLiteral("l_h_i"); // and all other shapes of an item that are no icons
const QString textUnitType = QStringLiteral("l_h_f");
const QString iconUnitType = QStringLiteral("l_h_x");
const QString decorationUnitType = QStringLiteral("l_i");

// All count from 1.
struct SectionPlace {
    int diagram;
    int section;
};

void mark(OriginalShape& shape, const QString& type, SectionPlace place, int item)
{
    shape.unitType = type;
    // The first item of the third section in the second diagram gets "2_3_1".
    shape.unitIndex = QStringLiteral("%1_%2_%3").arg(place.diagram).arg(place.section).arg(item);
}

auto shapeLessByRow(double tolerance)
{
    // Tops within the tolerance count as one row, which is read from the left. Being near is not
    // transitive, so this is no strict weak ordering as std::sort demands; the callers use
    // insertionSort().
    return [tolerance](const OriginalShape* a, const OriginalShape* b) {
        return isNearlyEqual(a->rect.top(), b->rect.top(), tolerance) ? a->rect.left() < b->rect.left()
                                                                      : a->rect.top() < b->rect.top();
    };
}

template<class Test>
OriginalShape* firstWhere(const ShapeList& shapes, Test test)
{
    const auto found = std::ranges::find_if(shapes, [&](const OriginalShape* shape) { return test(*shape); });
    return found == shapes.end() ? nullptr : *found;
}

// The largest first; of equal ones the shortest.
ShapeList prominentTexts(ShapeList texts)
{
    // The limit is a little below 14 so that rounding can't drop a text of size 14.
    std::erase_if(texts, [](const OriginalShape* shape) { return shape->fontSize < 13.99; });
    insertionSort(texts, [](const OriginalShape* a, const OriginalShape* b) {
        return std::abs(a->fontSize - b->fontSize) <= 1e-5 ? a->text.size() < b->text.size()
                                                           : a->fontSize > b->fontSize;
    });
    return texts;
}

// Five ways to find the title among a section's texts. Each answers null when it finds none.

OriginalShape* largeFontSizeTitle(const ShapeList& texts)
{
    const ShapeList prominent = prominentTexts(texts);
    // A lone prominent text is a title from size 24 on; where several compete, it takes 28.
    const double large = prominent.size() == 1 ? 23.99 : 27.99;
    // The list starts with the largest, so this finds the largest text that has at least four
    // characters.
    return firstWhere(prominent,
                      [&](const OriginalShape& one) { return one.text.size() >= 4 && one.fontSize >= large; });
}

OriginalShape* loremIpsumTitle(const ShapeList& texts)
{
    static const QStringList samples{"LOREM IPSUM DOLOR", "LOREM IPSUM", "LOREM"};
    // The whole text must equal a sample; one that merely begins with it doesn't count.
    return firstWhere(prominentTexts(texts),
                      [](const OriginalShape& one) { return samples.contains(one.text, Qt::CaseInsensitive); });
}

// A text that asks for a title.
OriginalShape* contentTextTitle(const ShapeList& texts)
{
    static const QStringList words{QStringLiteral("标题"), QStringLiteral("输入标题"), QStringLiteral("添加标题")};
    // Goes from strict to loose, and each step searches all texts before the next one starts. An
    // exact match therefore wins over a near one that comes earlier in the section.
    if (OriginalShape* exact = firstWhere(texts, [](const OriginalShape& one) { return words.contains(one.text); }))
        return exact;
    const auto isShortWithWord = [](const OriginalShape& one) {
        return one.text.size() <= 6 && one.text.contains(words[0]);
    };
    if (OriginalShape* near = firstWhere(texts, isShortWithWord))
        return near;

    // Last, looks for the text that adds the fewest characters to one of the words.
    OriginalShape* best = nullptr;
    int fewestAdded = longestComparedText;
    for (OriginalShape* shape : texts) {
        for (const QString& word : words) {
            const int added = shape->text.size() - word.size();
            // An edit distance equal to the difference in length means that characters were only
            // added: the word's own still stand there in their order. In "请输入标题内容" the word "标题"
            // leaves five extra characters and "输入标题" three, so the text counts with three. On a
            // tie the later text wins.
            if (added >= 0 && added < 3 * word.size() && added <= fewestAdded &&
                editDistance(word, shape->text) == added) {
                best = shape;
                fewestAdded = added;
            }
        }
    }
    return best;
}

// A word of two to four characters.
OriginalShape* singleTextTitle(const ShapeList& texts)
{
    OriginalShape* best = nullptr;
    // A later text takes over only if it stands higher and its letters are at least as large. A
    // larger text further down doesn't replace the best so far.
    for (OriginalShape* shape : texts)
        if (shape->text.size() >= 2 && shape->text.size() <= 4 && !isPercentText(shape->text) &&
            (!best || (shape->fontSize >= best->fontSize && shape->rect.top() < best->rect.top())))
            best = shape;
    return best;
}

// A short text that is followed by a longer one.
OriginalShape* multipleTextTitle(const ShapeList& texts)
{
    // The comparison below reads the first two texts, so there must be two.
    if (texts.size() < 2)
        return nullptr;
    ShapeList read = texts;
    insertionSort(read, shapeLessByRow(0.05));
    const int length = read[0]->text.size();
    // A heading in larger letters than the text after it may be longer: nine characters pass at
    // size 18 before a longer text at size 14, but not when both have the same size.
    const int longest = read[0]->fontSize > read[1]->fontSize ? 10 : 8;
    return length <= longest && length < read[1]->text.size() ? read[0] : nullptr;
}

void identifySectionTitle(SectionPlace place, const Section& section)
{
    ShapeList texts = section.shapes;
    // Leaves out what is already marked, such as the section's number, so that it can't become the
    // title.
    std::erase_if(texts, [](const OriginalShape* shape) { return !shape->hasText() || !shape->unitType.isEmpty(); });
    // The first way that finds something decides, so the order runs from the strongest sign to the
    // weakest. If all fail, the section stays without a title for now.
    for (const auto find : {largeFontSizeTitle, loremIpsumTitle, contentTextTitle, singleTextTitle, multipleTextTitle})
        if (OriginalShape* title = find(texts))
            return mark(*title, titleUnitType, place, 1);
}

void identifySectionUnits(SectionPlace place, const Section& section)
{
    constexpr double iconSide = 75;
    int texts = 0;
    int icons = 0;
    int others = 0;
    // Comes before the title and icon steps, which skip marked shapes. It also takes the first
    // place in others, so the section's remaining textless shapes count from 2.
    if (section.numberShape) {
        mark(*section.numberShape, numberUnitType, place, ++others);
        section.numberShape->role = numberRole;
    }
    identifySectionTitle(place, section);
    // Small textless shapes are icons, counted in the section's own order and not in reading
    // order.
    for (OriginalShape* shape : section.shapes)
        if (shape->unitType.isEmpty() && !shape->hasText() && shape->rect.width() < iconSide &&
            shape->rect.height() < iconSide)
            mark(*shape, iconUnitType, place, ++icons);

    ShapeList read = section.shapes;
    // The first shape keeps its place and the others follow in reading order. The section must
    // have at least one shape, or begin() + 1 would be invalid.
    insertionSort(read.begin() + 1, read.end(), shapeLessByRow(0.1));
    for (OriginalShape* shape : read)
        if (shape->unitType.isEmpty())
            shape->hasText() ? mark(*shape, textUnitType, place, ++texts)
                             : mark(*shape, numberUnitType, place, ++others);
}

// Where no section has a title or a number and all are built alike, their topmost texts are the titles.
void identifyAlignedTitles(int number, const Diagram& diagram)
{
    const auto hasRole = [](const OriginalShape* shape) { return !shape->role.isEmpty(); };
    if (std::ranges::any_of(diagram.sections, hasTitle) || std::ranges::any_of(diagram.sectionShapes(), hasRole) ||
        !hasSameArrangements(diagram))
        return;
    const ShapeList& first = diagram.sections.front().shapes;
    // With no text after the first shape, nothing is marked.
    if (std::none_of(first.begin() + 1, first.end(), std::mem_fn(&OriginalShape::hasText)))
        return;

    size_t best = 0;
    for (size_t i = 1; i < first.size(); ++i) {
        const QPointF offset = first[i]->rect.topLeft() - first[best]->rect.topLeft();
        if (first[i]->hasText() && (std::abs(offset.y()) <= negligible ? offset.x() != 0 : offset.y() < 0))
            best = i;
    }
    SectionPlace place{number, 0};
    for (const Section& section : diagram.sections) {
        ++place.section;
        // The first section decides which position holds the title, and the same position is used
        // in the others. This relies on sections that are built alike listing their shapes in the
        // same order. A section too short to have that position is passed over.
        if (best < section.shapes.size())
            mark(*section.shapes[best], titleUnitType, place, 1);
    }
}

// Where some sections have a title, the others' is the text in letters of that size.
void identifyTitlesLikeOthers(int number, const Diagram& diagram)
{
    const auto isTitle = [](const OriginalShape* shape) { return shape->unitType == titleUnitType; };
    // Must outlive the loop, since known points into it.
    const ShapeList all = diagram.sectionShapes();
    const auto known = std::ranges::find_if(all, isTitle);
    if (known == all.end())
        return;
    SectionPlace place{number, 0};
    for (const Section& section : diagram.sections) {
        ++place.section;
        const auto isLarge = [&](const OriginalShape* shape) {
            return shape->unitType == textUnitType && shape->fontSize == (*known)->fontSize;
        };
        // Two or more texts of that size would leave the choice open, so such a section stays
        // without a title. The sizes must be exactly equal. The first title found is the model for
        // all sections.
        if (!hasTitle(section) && std::ranges::count_if(section.shapes, isLarge) == 1)
            mark(**std::ranges::find_if(section.shapes, isLarge), titleUnitType, place, 1);
    }
}

void markDiagramShapes(int number, const Diagram& diagram)
{
    for (OriginalShape* shape : diagram.shapes) {
        shape->unitType = decorationUnitType;
        // All these shapes share one index of two parts, such as "2_1", as they belong to no
        // section.
        shape->unitIndex = QStringLiteral("%1_1").arg(number);
    }
}

} // namespace

void UnitTypeIdentify::identify()
{
    int number = 0;
    for (const Diagram& diagram : m_diagrams) {
        SectionPlace place{++number, 0};
        for (const Section& section : diagram.sections) {
            ++place.section;
            identifySectionUnits(place, section);
        }
        // Runs once the sections are done, as it needs a known title to go by.
        // identifyAlignedTitles() gives up as soon as a section has one.
        identifyTitlesLikeOthers(number, diagram);
        identifyAlignedTitles(number, diagram);
        markDiagramShapes(number, diagram);
    }
}

bool hasTitle(const Section& section)
{
    // Goes by the last part of the type alone, so the parts before it don't matter.
    return std::ranges::any_of(section.shapes, [](const OriginalShape* shape) {
        return BEAUTIFYDOCUMENT::lastPathPart(shape->unitType) == u'a';
    });
}

} // namespace identify::diagram
