/*
 * Carries out a layout scheme on a slide by removing and copying whole items, then animating the
 * copies and moving everything into place. Diagram records, host shapes and the map from ids to
 * shapes have to stay in step, so each removal or copy updates all three. Copies find their
 * records by the tags they share with the originals, and only then get tags and numbers of their
 * own. The first failure ends the work, and what was done before it stays on the slide.
 */
#include "zenpando/beautify/identify/schemes/item_operations.h"

#include "zenpando/beautify/identify/kcorrectprevtext.h"
#include "zenpando/beautify/identify/model/text_measures.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/diagrams/item_effects.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/shape_lookup.h"

#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"

using namespace BEAUTIFYDOCUMENT;

namespace identify::exten
{

using namespace diagram;

namespace
{

// Numerals count from 1, so 0 is free to mean that each of them matches.
constexpr int anyNumber = 0;

std::optional<QString> replaceNumberChar(QString text, const QString& alphabet, int from, int to)
{
    // Searches from the end and changes one character: "12" with from 2 and to 3 becomes "13". A
    // character outside the alphabet has index -1, hence number 0, and is skipped.
    for (int at = text.size(); at-- > 0;)
        if (const int number = alphabet.indexOf(text.at(at)) + 1; number > 0 && (from == anyNumber || number == from))
            return text.replace(at, 1, alphabet[to - 1]);
    return {};
}

HRESULT renumber(Shape& shape, OriginalShape& record, int from, int to)
{
    const std::optional<QString> text = renumberText(record.text, from, to);
    // A text without a matching numeral is no failure; it stays as it is.
    if (!text)
        return S_OK;
    record.text = *text;
    return setShapeText(&shape, *text);
}

// Labels such as "Step 2"; sentences keep their words.
HRESULT renumberItemText(Shape& shape, OriginalShape& record, int from, int to)
{
    constexpr int longestLabel = 12;
    if (record.text.size() <= longestLabel)
        if (const HRESULT code = renumber(shape, record, from, to); failed(code))
            return code;
    // If the record has text but the shape shows none, the text goes through correctText()
    // instead.
    return shape.textFrame().hasText() ? S_OK : KCorrectPrevText().correctText(shape, record.text, &record.text);
}

// Empty on failure.
ShapeRange copyOnSlide(_Slide& slide, const Section& section, const ShapeIdMap& shapeMap)
{
    std::vector<Shape*> shapes;
    for (const OriginalShape* record : section.shapes) {
        Shape* shape = shapeOfId(shapeMap, record->id);
        if (!shape || failed(ungroupWithEffects(slide, *shape)))
            return {};
        shapes.push_back(shape);
    }
    ShapeRange copies;
    ShapeRange(std::move(shapes)).copyTo(slide, ShapeRange::KeepLook, &copies);
    return copies;
}

void animateCopies(_Slide& slide, const Diagram& diagram, size_t known, const ShapeIdMap& shapeMap)
{
    std::vector<ItemShapes> items;
    for (const Section& section : diagram.sections) {
        items.emplace_back();
        // A section gets its list even if no shape is found for it. Otherwise the positions would
        // shift and known would no longer mark where the copies begin.
        for (const OriginalShape* record : section.shapes)
            if (Shape* shape = shapeOfId(shapeMap, record->id))
                items.back().push_back(shape);
    }
    animateNewItems(slide, items, known);
}

// Takes the record that has the shape's tags out of the list; null without one.
OriginalShape* claimRecord(ShapeList& records, Shape& shape)
{
    const auto found = std::ranges::find_if(records, [&](const OriginalShape* record) {
        return record->unitIndex == shape.tags().value(TagKey::unitIndex) &&
               record->unitType == shape.tags().value(TagKey::unitType);
    });
    if (found == records.end())
        return nullptr;
    OriginalShape* record = *found;
    // Taking the record out lets two copies with equal tags claim different records.
    records.erase(found);
    record->id = shape.id();
    return record;
}

HRESULT moveToSection(Shape& shape, OriginalShape& record, size_t number)
{
    QStringList index = record.unitIndex.split(QLatin1Char('_'));
    if (index.size() != 3)
        return E_FAIL;
    // The middle part is the section: for number 4, "1_2_1" becomes "1_4_1".
    index[1] = QString::number(number);
    record.unitIndex = index.join(QLatin1Char('_'));
    const HRESULT code = shape.tags().add(TagKey::unitIndex, record.unitIndex);
    QStringList id = shape.tags().value(TagKey::unitId).split(QLatin1Char('*'));
    // An id of another form is left alone, and the index tag alone tells the new place.
    if (failed(code) || id.size() != 3)
        return code;
    id[2] = record.unitIndex;
    return shape.tags().add(TagKey::unitId, id.join(QLatin1Char('*')));
}

} // namespace

std::optional<QString> renumberText(const QString& text, int from, int to)
{
    // A numeral is one character here, so there is none for a tenth item and its text stays
    // unchanged.
    if (from < 0 || to < 1 || to > 9)
        return {};
    QStringList alphabets{commonNumerals, financialNumerals, QStringLiteral("123456789")};
    // Letters count as numerals only when they stand alone; in longer texts they would match
    // inside ordinary words.
    if (text.size() == 1)
        alphabets << QStringLiteral("ABCDEFGHI") << QStringLiteral("abcdefghi");
    // The first alphabet with a match wins, wherever in the text its numeral stands.
    for (const QString& alphabet : alphabets)
        if (std::optional<QString> changed = replaceNumberChar(text, alphabet, from, to))
            return changed;
    return {};
}

HRESULT removeItem(Diagram& diagram, size_t index, ShapeIdMap& shapeMap)
{
    if (index >= diagram.sections.size())
        return E_INVALIDARG;
    for (const OriginalShape* record : diagram.sections[index].shapes) {
        Shape* shape = shapeOfId(shapeMap, record->id);
        // A record whose shape is no longer on the slide counts as removed.
        if (const HRESULT code = shape ? shape->remove() : S_OK; failed(code))
            return code;
        shapeMap.erase(record->id);
    }
    // Later items move down by one, so an index passed next refers to the shortened list: from
    // four items, removing 1 and then 2 takes the second and the fourth.
    diagram.sections.erase(diagram.sections.begin() + std::ptrdiff_t(index));
    return S_OK;
}

HRESULT duplicateItem(_Slide& slide, Diagram& diagram, size_t index, ShapeIdMap& shapeMap)
{
    const size_t count = diagram.sections.size();
    if (index >= count)
        return E_INVALIDARG;
    const ShapeRange copies = copyOnSlide(slide, diagram.sections[index], shapeMap);
    // Checked before the diagram gets its new section, so a failed copy leaves the diagram
    // unchanged.
    if (copies.count() == 0)
        return E_FAIL;

    Section& section = diagram.appendCopyOf(index);
    const int formerNumber = section.number;
    // Goes on from the item's own numbering: of four items, the one at index 1 with number 2 gives
    // 2 + 3 = 5. Series that start elsewhere work too: three items from 3 on give 6.
    section.number = section.numberShape ? formerNumber + int(count - index) : int(count) + 1;
    ShapeList unclaimed = section.shapes;
    for (Shape* shape : copies) {
        // Has to come before moveToSection(), which changes the tags that the search compares.
        OriginalShape* record = claimRecord(unclaimed, *shape);
        if (!record)
            return E_FAIL;
        shapeMap[record->id] = shape;
        HRESULT code = moveToSection(*shape, *record, count + 1);
        if (succeeded(code) && record->hasText())
            code = record == section.numberShape ? renumber(*shape, *record, anyNumber, section.number)
                                                 : renumberItemText(*shape, *record, formerNumber, section.number);
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT applySchemeToSlide(_Slide& slide, const Diagram& diagram, const layout::Scheme& scheme)
{
    // The steps below change sections and records, so they work on a detached diagram and not on
    // the caller's.
    Diagram changed = diagram.detached();
    ShapeIdMap shapeMap = collectSlideShapeIdMap(slide);
    for (const size_t index : scheme.removeIndexes)
        if (const HRESULT code = removeItem(changed, index, shapeMap); failed(code))
            return code;
    // Counted after the removals and before the copies: sections from this position on are the new
    // ones. Copies are added at the end, so the indexes still to be duplicated stay valid.
    const size_t known = changed.sections.size();
    for (const size_t index : scheme.duplicateIndexes)
        if (const HRESULT code = duplicateItem(slide, changed, index, shapeMap); failed(code))
            return code;
    animateCopies(slide, changed, known, shapeMap);
    if (!scheme.reposition)
        return S_OK;
    // Placing comes last, with the rectangles refreshed for the items that are there now.
    layout::refreshSectionRects(changed, shapeMap);
    return layout::placeSchemeItems(changed, scheme, shapeMap);
}

} // namespace identify::exten
