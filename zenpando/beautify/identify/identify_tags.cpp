// Diagrams as the tags of their shapes tell them. Tags come from any file: what makes no sense is left out.
#include "zenpando/beautify/identify/identify.h"

#include "zenpando/beautify/identify/model/decoration_numbers.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"

#include "host/document/shape.h"

#include <QSet>
#include <QStringList>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace identify::diagram
{

namespace
{

// Sections count from 1, so 0 is free to mark a shape that belongs to the diagram as a whole.
constexpr int noSection = 0;

struct Place {
    int diagram = 0;
    int section = noSection; // from 1
};

// Reads the place from the number of parts in both tags. "l_h_a" with "1_2_1" has one part more
// than a flat type and gives diagram 1, section 2; "l_i" with "1_1" is flat and gives diagram 1
// alone. Types that begin with "n" are one part longer in both forms. Splitting an empty tag still
// yields one empty part, so first() is valid.
std::optional<Place> placeOf(const QString& unitType, const QString& unitIndex)
{
    constexpr int mostDiagrams = 8;
    constexpr int mostSections = 16;
    const QStringList type = unitType.split(QLatin1Char('_'));
    const QStringList index = unitIndex.split(QLatin1Char('_'));
    const int flatLength = type.first() == QLatin1String("n") ? 3 : 2;
    bool isNumber = false;
    const int diagram = index.first().toInt(&isNumber);
    if (type.size() == flatLength && index.size() >= 2 && isNumber)
        return Place{diagram};
    if (type.size() != flatLength + 1 || index.size() < 3)
        return {};
    const int section = index[index.size() - 2].toInt();
    // A part that is no number was read as 0 and fails here. The upper limit matters because the
    // section list is resized to this number: "1_99999_1" would ask for 99999 sections.
    if (diagram < 1 || diagram > mostDiagrams || section < 1 || section > mostSections)
        return {};
    return Place{diagram, section};
}

void addTaggedSectionShape(Diagram& diagram, int number, OriginalShape* shape, const QString& subType)
{
    // Shapes come in any order, so the list grows to the highest section seen so far. Sections
    // skipped on the way stay empty until their shapes turn up.
    diagram.sections.resize(std::max(diagram.sections.size(), size_t(number)));
    Section& section = diagram.sections[size_t(number - 1)];
    section.addShape(shape);
    if (section.number == Section::baseNumber) // what the number's shape says holds, wherever that stands
        section.number = number;
    if (subType.isEmpty())
        return;
    shape->role = subType;
    // A shape with another role only stands in. Once one with the number role holds the place,
    // only another of that role replaces it.
    if (section.numberShape && section.numberShape->role == numberRole && subType != numberRole)
        return;
    section.numberShape = shape;
    for (NumberParser parse : {parseDigitNumber, parseChineseNumeral, parseLetterNumber}) {
        // "07" in section 1 changes its number to 7. An inexact reading such as "No.3" leaves the
        // number as it was.
        if (const std::optional<ParsedNumber> shown = parse(shape->text); shown && shown->exact) {
            section.number = int(shown->value);
            return;
        }
    }
}

// Title, number, texts, all else.
bool taggedShapeLess(const OriginalShape* a, const OriginalShape* b)
{
    const auto key = [](const OriginalShape* shape) {
        const QString letter = lastPathPart(shape->unitType);
        const int rank = letter == u'a' ? 0 : shape->role == numberRole ? 1 : letter == u'f' ? 2 : 3;
        bool isNumber = false;
        const int number = lastPathPart(shape->unitIndex).toInt(&isNumber);
        // A last part that is no number sorts behind the others of its rank, and the id settles
        // ties.
        return std::tuple(rank, isNumber ? number : std::numeric_limits<int>::max(), shape->id);
    };
    return key(a) < key(b);
}

// A diagram of flat shapes alone has no sections, and one with sections 1 and 3 has an empty
// second. Neither counts.
bool isComplete(const Diagram& diagram)
{
    return !diagram.sections.empty() &&
           std::ranges::none_of(diagram.sections, [](const Section& section) { return section.shapes.empty(); });
}

TagVersion tagVersionOf(const Section& section, const ShapeIdMap& shapeMap)
{
    for (const OriginalShape* shape : section.shapes) {
        // The lookup needs no check: identifySubset() only takes in shapes that it found in this
        // same map.
        const QString version = shapeOfId(shapeMap, shape->id)->tags().value(TagKey::tagVersion);
        if (version == QLatin1String("1.0"))
            return TagVersion::Template;
        if (!version.isEmpty())
            return version == QLatin1String("3.0") ? TagVersion::Service : TagVersion::LocalRules;
    }
    return TagVersion::LocalRules;
}

} // namespace

void Identify::identifySubset(Diagrams& out, const ShapeIdMap& shapeMap)
{
    Diagrams tagged;
    std::map<std::pair<int, int>, size_t> positions; // by the diagram's number and its template
    for (OriginalShape* record : shapes.list()) {
        Shape* shape = shapeOfId(shapeMap, record->id);
        if (!shape)
            continue;
        const Tags& tags = shape->tags();
        const std::optional<Place> place = placeOf(tags.value(TagKey::unitType), tags.value(TagKey::unitIndex));
        if (!place)
            continue;
        // Copied before it is known whether the diagram is complete, so the records of a diagram
        // that is dropped keep these values too.
        record->unitType = tags.value(TagKey::unitType);
        record->unitIndex = tags.value(TagKey::unitIndex);
        // A new key gets the index that emplace_back() is about to fill. Indices stay right when
        // the list grows, which pointers might not.
        const auto [position, isNew] =
            positions.try_emplace({place->diagram, tags.value(TagKey::templateIndex).toInt()}, tagged.size());
        Diagram& diagram = isNew ? tagged.emplace_back() : tagged[position->second];
        if (place->section == noSection)
            diagram.shapes.push_back(record);
        else
            addTaggedSectionShape(diagram, place->section, record, tags.value(TagKey::unitSubType));
    }

    for (Diagram& diagram : tagged) {
        if (!isComplete(diagram))
            continue;
        for (Section& section : diagram.sections) {
            section.updateBound();
            std::ranges::sort(section.shapes, taggedShapeLess);
        }
        std::ranges::sort(diagram.shapes, taggedShapeLess);
        // Must follow the sorting and precede the move: the first shape with a version decides,
        // and titles now come first.
        diagram.tagVersion = tagVersionOf(diagram.sections.front(), shapeMap);
        out.push_back(std::move(diagram));
    }
}

// Looks within one section at a time. The same unit in two sections, or among the diagram's own
// shapes, doesn't count.
bool hasUnitTwice(const Diagram& diagram)
{
    return std::ranges::any_of(diagram.sections, [](const Section& section) {
        QSet<QString> units;
        for (const OriginalShape* shape : section.shapes)
            units.insert(shape->unitType + QLatin1Char('%') + shape->unitIndex);
        return size_t(units.size()) < section.shapes.size();
    });
}

} // namespace identify::diagram
