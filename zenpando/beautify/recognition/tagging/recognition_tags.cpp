/*
 * Two ways lead to the tags: markSlideTagsFromRecords takes readings already loaded into a store,
 * markSlideTags the answer to a picture. Both write the slide's kind and put plain units on shapes
 * through writeUnits, and both look for diagrams on contents slides before that. Only the first
 * also cuts a text box that holds several contents entries into shapes. Work stops at the first
 * failed write, and what was written before it stays.
 */
#include "zenpando/beautify/recognition/tagging/recognition_tags.h"

#include "zenpando/beautify/identify/identify.h"
#include "zenpando/beautify/identify/pass/unittypeidentify.h"
#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/beautify/recognition/asking/krecognizerunner.h"
#include "zenpando/beautify/recognition/tagging/slidetagplan.h"
#include "zenpando/beautify/recognition/tagging/text_splitting.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/recognition/slidereccontext.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/recognized_units.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

using namespace BEAUTIFYDOCUMENT;
using namespace identify::diagram;

namespace beautify_ai_recognize
{

namespace
{

using TagList = QVector<QPair<QString, QString>>;

// Slides of this kind of template know better than a recognition what they and their shapes are.
bool keepsOwnTags(_Slide& slide)
{
    return slide.tags().value(TagKey::templateSubcategory) == QLatin1String("29");
}

HRESULT writeSlideTypeTags(_Slide& slide, const QString& type)
{
    const HRESULT code = slide.tags().add(TagKey::slideType, type);
    // The flag follows only when the kind could be written.
    return failed(code) ? code : slide.tags().add(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
}

HRESULT writeUnitTags(Shape& shape, const TagList& tags)
{
    // An empty value leaves a tag of that name as it was. With an empty list just the flag is
    // added.
    for (const auto& [name, value] : tags)
        if (const HRESULT code = value.isEmpty() ? S_OK : shape.tags().add(name, value); failed(code))
            return code;
    return shape.tags().add(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
}

// No two plain units of a slide have the same index.
HRESULT makeIndexUnique(QSet<QString>& used, Shape& shape)
{
    const QString type = shape.tags().value(TagKey::unitType);
    // Shapes without a type, and those whose type has several parts, neither get a new index nor
    // reserve one.
    if (type.isEmpty() || type.contains(QLatin1Char('_')))
        return S_OK;
    QString index = shape.tags().value(TagKey::unitIndex);
    bool isNumber = false;
    // Counts up to the next free number: with "1" and "2" in use, a second "1" becomes "3". An
    // index that is no number ends the loop at once and isn't rewritten.
    for (qint64 number = index.toInt(&isNumber); isNumber && used.contains(index);)
        index = QString::number(++number);
    used.insert(index);
    return isNumber ? shape.tags().add(TagKey::unitIndex, index) : S_OK;
}

HRESULT writeUnits(_Slide& slide, const ShapeIdMap& shapes, const QVector<UnitTagRecord>& units)
{
    // Only shapes in the map lose their unit id, so diagram shapes that were taken out of it
    // before keep theirs.
    for (const auto& [id, shape] : shapes)
        if (const HRESULT code = shape->tags().remove(TagKey::unitId); failed(code))
            return code;
    const bool keepsTypes = keepsOwnTags(slide);
    QSet<QString> usedIndexes;
    for (const UnitTagRecord& unit : units) {
        for (const int id : unit.shapeIds) {
            Shape* shape = shapeOfId(shapes, id);
            if (!shape)
                continue;
            // On a slide that keeps its own tags, a shape that has a type gets only the flag, but
            // its index is still made unique. Shapes without a type are tagged as recognised.
            const bool isKept = keepsTypes && !shape->tags().value(TagKey::unitType).isEmpty();
            if (failed(writeUnitTags(*shape, isKept ? TagList() : unit.tags)) ||
                failed(makeIndexUnique(usedIndexes, *shape)))
                return E_FAIL;
        }
    }
    return S_OK;
}

// The last part alone turns a diagram's unit into a plain one. Split contents need the whole path,
// since their diagram is then found by these tags.
enum class Paths { Whole, LastParts };

TagList tagsOf(const BeautifyUnitExtInfo& unit, Paths paths)
{
    TagList tags;
    for (auto tag = unit.tags.begin(); tag != unit.tags.end(); ++tag) {
        tags += {tag.key(), paths == Paths::Whole ? tag.value() : lastPathPart(tag.value())};
        // The text's subtype is written under a second name too, there with its full value in
        // either mode.
        if (tag.key() == TagKey::unitTextSubType)
            tags += {TagKey::unitSubType, tag.value()};
    }
    return tags;
}

// As plain units, whatever diagrams the reading knows.
HRESULT writeRecordUnits(_Slide& slide, const ShapeIdMap& shapes, const SlideRecUnit& reading)
{
    QVector<UnitTagRecord> units;
    for (const BeautifyUnitExtInfo& unit : reading.units)
        units += {unit.shapeIds, tagsOf(unit, Paths::LastParts)};
    return writeUnits(slide, shapes, units);
}

// -- diagrams that are found here ------------------------------------------------------------------------------------

HRESULT tagDiagrams(_Slide& slide, const Diagrams& diagrams)
{
    for (const Diagram& diagram : diagrams)
        if (const HRESULT code = tagRecognizedDiagram(slide, recognizedUnitsOf(diagram), RecognizedBy::Service);
            failed(code))
            return code;
    return S_OK;
}

enum class Search { ByTags, AlsoByRules };

// Takes the shapes of the slide's diagrams out of the map.
HRESULT identifyAndTagDiagrams(_Slide& slide, Search search, ShapeIdMap& shapes)
{
    Identify identification(&slide, nullptr, {.dropShapesUnderGroups = false});
    identification.loadShapes();
    Diagrams diagrams;
    // Tags come first, and only within the map. The rules are tried when these give nothing, over
    // all loaded shapes, and only diagrams found that way are tagged here.
    identification.identifySubset(diagrams, shapes);
    if (diagrams.empty() && search == Search::AlsoByRules) {
        identification.identifyDiagrams(diagrams);
        if (const HRESULT code = tagDiagrams(slide, diagrams); failed(code))
            return code;
    }
    // If they stayed in, the plain units would be written over the diagrams' tags. The caller also
    // tells from the smaller map that there are diagrams.
    for (const Diagram& diagram : diagrams)
        for (const OriginalShape* shape : diagram.allShapes())
            shapes.erase(shape->id);
    return S_OK;
}

// -- contents in one box ---------------------------------------------------------------------------------------------

struct ContentsEntry {
    // Both pointers are borrowed: the unit lies in the reading, which must outlive the entries.
    Shape* shape;
    const BeautifyUnitExtInfo* unit;

    QString tag(const QString& name) const { return unit->tags.value(name); }
    QString letter() const { return lastPathPart(tag(TagKey::unitType)); }
};
using ContentsEntries = std::vector<ContentsEntry>;

ContentsEntries scanContentsUnits(const SlideRecUnit& reading, const ShapeIdMap& shapes)
{
    ContentsEntries entries;
    for (const BeautifyUnitExtInfo& unit : reading.units) {
        // Only units with known paragraphs and a type of several parts matter. A unit with two
        // shapes gives two entries.
        if (unit.paragraphs.isEmpty() || !unit.tags.value(TagKey::unitType).contains(QLatin1Char('_')))
            continue;
        for (const int id : unit.shapeIds)
            if (Shape* shape = shapeOfId(shapes, id))
                entries.push_back({shape, &unit});
    }
    return entries;
}

bool hasLetter(const ContentsEntries& entries, QChar letter)
{
    return std::ranges::count(entries, QString(letter), &ContentsEntry::letter) > 0;
}

bool canSplitContents(const ContentsEntries& entries)
{
    constexpr int mostEntries = 6;
    QHash<QString, Shape*> owners;
    QSet<Shape*> shapes;
    for (const ContentsEntry& entry : entries) {
        const QString index = entry.tag(TagKey::unitIndex);
        const QString key = entry.tag(TagKey::unitType) + QLatin1Char('%') + index;
        // A type and index may stand in one shape only; a key not seen before falls back to the
        // entry's own shape and passes. An index such as "1_7_2" is refused because its 7 is above
        // the limit. With several entries, each shape needs at least two characters.
        if (owners.value(key, entry.shape) != entry.shape ||
            (index.count(QLatin1Char('_')) >= 2 && lastPathPart(parentPath(index)).toInt() > mostEntries) ||
            (entries.size() > 1 && getShapeTextRange(entry.shape).length() < 2))
            return false;
        owners.insert(key, entry.shape);
        shapes.insert(entry.shape);
    }
    // Several entries in one box need either "a" or "f" among their letters, but not both.
    // Otherwise each entry must have a box to itself: three entries in two boxes are refused.
    if (entries.size() > 1 && shapes.size() == 1)
        return hasLetter(entries, u'a') != hasLetter(entries, u'f');
    return !entries.empty() && size_t(shapes.size()) == entries.size();
}

// The user may have typed since the text was read: a range that ends within a line without saying so is outdated.
bool fitsText(const BeautifyTextRange& range, const QString& whole)
{
    static const QString lineEnds = QStringLiteral("\r\v");
    if (range.start < 0 || range.end < range.start || range.end > whole.size())
        return false;
    // In "One\rTwo" a range from 0 may end at 2, before the break, or at 3, on it, but not at 1.
    // The test against the size comes first and keeps the access to the next character within the
    // text.
    return range.split || range.end >= whole.size() - 1 || lineEnds.contains(whole[range.end]) ||
           lineEnds.contains(whole[range.end + 1]);
}

// A shape for each range of the entries, which are all of this shape. Only when nothing else stands in it.
HRESULT splitUnitShapes(Shape& shape, const ContentsEntries& entries)
{
    const QString whole = getShapeTextRange(&shape).text();
    std::vector<text::TextSpan> pieces;
    std::vector<const BeautifyUnitExtInfo*> units;
    for (const ContentsEntry& entry : entries) {
        // Paragraphs are listed by the shape's place among the unit's ids. Pieces and units grow
        // together, so that each piece keeps the unit it came from.
        for (const BeautifyTextRange& range : entry.unit->paragraphs.value(entry.unit->shapeIds.indexOf(shape.id()))) {
            if (!fitsText(range, whole))
                return S_FALSE;
            pieces.push_back({range.start, range.length()});
            units.push_back(entry.unit);
        }
    }
    // All checks come before the cut, so S_FALSE means that the shape is untouched.
    if (restOfText(whole, pieces).length > 0)
        return S_FALSE;
    // A single piece needs no cut and keeps its shape. The loop below relies on the parts coming
    // in the order of the pieces.
    const std::vector<Shape*> parts = pieces.size() == 1 ? std::vector{&shape} : splitTextShape(shape, pieces);
    for (size_t i = 0; i < parts.size(); ++i)
        if (const HRESULT code = writeUnitTags(*parts[i], tagsOf(*units[i], Paths::Whole)); failed(code))
            return code;
    return S_OK;
}

HRESULT splitContentsShapes(_Slide& slide, const ShapeIdMap& shapes, const SlideRecUnit& reading)
{
    const ContentsEntries entries = scanContentsUnits(reading, shapes);
    if (!canSplitContents(entries))
        return S_OK;
    const bool hasHeadings = hasLetter(entries, u'a');
    // Gathered by shape, so that each box is cut once with all its ranges; after a first cut the
    // offsets of the others would no longer fit. If there are "a" entries, only these are cut and
    // the rest are tagged as they stand.
    std::map<int, ContentsEntries> byShape;
    for (const ContentsEntry& entry : entries) {
        if (!hasHeadings || entry.letter() == u'a')
            byShape[entry.shape->id()].push_back(entry);
        else if (const HRESULT code = writeUnitTags(*entry.shape, tagsOf(*entry.unit, Paths::Whole)); failed(code))
            return code;
    }
    // S_FALSE isn't a failure, so a box that can't be cut doesn't keep the others from being cut
    // and tagged.
    for (const auto& [id, ofShape] : byShape)
        if (const HRESULT code = splitUnitShapes(*ofShape.front().shape, ofShape); failed(code))
            return code;

    // Loaded afresh with a new map, since the one passed in doesn't know the shapes that the cut
    // has made.
    Identify identification(&slide);
    identification.loadShapes();
    Diagrams diagrams;
    identification.identifySubset(diagrams, collectSlideShapeIdMap(slide));
    UnitTypeIdentify(diagrams).identify();
    return tagDiagrams(slide, diagrams);
}

} // namespace

HRESULT markSlideTagsFromRecords(_Slide& slide, const SlideRecContext& store)
{
    QString type = keepsOwnTags(slide) ? slide.tags().value(TagKey::slideType) : QString();
    // A slide that keeps its own tags but has no kind yet gets the recognised one after all.
    if (type.isEmpty()) {
        type = store.slideType(slide.id());
        if (const HRESULT code = writeSlideTypeTags(slide, type); failed(code))
            return code;
    }
    const SlideRecUnit& reading = store.currentUnit();
    const bool isContents = type == QLatin1String("contents");
    const ShapeIdMap all = collectSlideShapeIdMap(slide);
    ShapeIdMap plain = all;
    HRESULT code = S_OK;
    // Text slides are searched by tags only, contents slides also by rules. On other kinds all
    // shapes stay in the map and become plain units.
    if (isContents || type == QLatin1String("text"))
        code = identifyAndTagDiagrams(slide, isContents ? Search::AlsoByRules : Search::ByTags, plain);
    if (succeeded(code))
        code = writeRecordUnits(slide, plain, reading);
    const bool hasDiagrams = plain.size() < all.size();
    // The cut is tried only where no diagram was found. It starts from the full map and writes
    // whole paths over the last parts just written.
    return failed(code) || !isContents || hasDiagrams ? code : splitContentsShapes(slide, all, reading);
}

HRESULT markSlideTags(_Slide& slide, const QJsonObject& answer, SplitTexts split, DurationMap* durations)
{
    if (pageTypeOfAnswer(answer) == beautify_common_data::PageType::Contents) {
        ShapeIdMap shapes = collectSlideShapeIdMap(slide);
        if (const HRESULT code = identifyAndTagDiagrams(slide, Search::AlsoByRules, shapes); failed(code))
            return code;
    }
    ClassifierAnswerContext context(&slide.presentation());
    beautify_common_data::Root root;
    SlideTagPlan plan;
    // An answer that can't be read or planned leaves the slide's kind and units unwritten, though
    // diagrams tagged above stay.
    if (!parsePageShapesForTags(context, slide, answer, root, recognizeImageSize, {}, true) ||
        !buildSlideTagPlan(slide, root, &plan, split))
        return S_FALSE;

    const ScopedDurationTimer timer(durations, markTagTime);
    const HRESULT code = writeSlideTypeTags(slide, plan.pageKind);
    return failed(code) ? code : writeUnits(slide, collectSlideShapeIdMap(slide), plan.units);
}

} // namespace beautify_ai_recognize
