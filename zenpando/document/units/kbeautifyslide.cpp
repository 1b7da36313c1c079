/*
 * Sorts the shapes of one slide into units, and reads or writes what tags on the slide and its
 * master say about the template. A build empties the old state, lists the shapes and passes each
 * one that qualifies through addSlideUnit. textBodyShape and splitTextSlide start with such a
 * build, so they replace the units that were there. Questions about type, template or flags need
 * no build.
 */
#include "zenpando/document/units/kbeautifyslide.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/ktablegridmodel.h"
#include "zenpando/document/units/paragraph_units.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <QStringList>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Without a slide a separate container takes the place of the slide's tags, so m_tags is never
// null and tagValue needs no check.
std::unique_ptr<KBeautifyTags> tagsOf(_Slide* slide)
{
    if (slide)
        return std::make_unique<KPandoBeautifyTags>(slide->tags());
    return std::make_unique<KBeautifyTagsContainer>();
}

bool hasBeautifyFlag(const Tags& tags)
{
    return tags.value(TagKey::beautifyFlag) == TagKey::beautifyFlagValue;
}

// A table with a highlighted part that has nothing but content is laid out like a picture of its own.
bool isEmphasizedWithoutHead(Shape& shape)
{
    if (shape.tags().value(TagKey::tableEmphasis).isEmpty())
        return false;
    // A grid that cannot be built answers no, and the table keeps its type. Otherwise a single
    // column or a missing header row (-1) is enough.
    KTableGridModel grid;
    return succeeded(grid.build(&shape)) && (grid.columnCount() == 1 || grid.headerRowIndex() == -1);
}

} // namespace

KBeautifySlide::KBeautifySlide(_Slide* slide)
    : m_slide(slide)
    , m_tags(tagsOf(slide))
{
}

KBeautifySlide::~KBeautifySlide() = default;

void KBeautifySlide::clear()
{
    m_shapes.clear();
    KBeautifyUnitRoot::clear();
}

void KBeautifySlide::collectSlideShapes()
{
    m_shapes.clear();
    if (!m_slide)
        return;
    const DrawingShapes shapes = BEAUTIFYDOCUMENT::collectSlideShapes(m_slide->shapes(), Collect::GroupsAndLeaves);
    m_shapes.reserve(shapes.size());
    for (drawing::AbstractShape* shape : shapes)
        m_shapes.push_back(getApiShape(shape));
}

void KBeautifySlide::buildUnits()
{
    buildRecognizedUnits({});
}

// find may be empty or return null for a shape. A record that it returns is changed here: it
// receives the index of the finished unit.
void KBeautifySlide::buildRecognizedUnits(const FindRecognized& find)
{
    clear();
    collectSlideShapes();
    for (Shape* shape : m_shapes) {
        RecognizedUnit* recognized = find ? find(*shape) : nullptr;
        const bool hasType = recognized && !recognized->unitType.isEmpty();
        auto unit =
            std::make_unique<KPandoBeautifyUnit>(shape, hasType ? recognizedIdentity(*recognized) : UnitIdentity());
        // A type is needed in either case; a shape without a record must also pass isBeautifyUnit.
        if (unit->unitType().isEmpty() || (!recognized && !unit->isBeautifyUnit()))
            continue;
        // This has to come before addSlideUnit, which derives the alternative index from the
        // unit's index.
        if (recognized && !recognized->unitIndex.isEmpty())
            unit->setUnitIndex(recognized->unitIndex);
        const QString& index = addSlideUnit(std::move(unit)).unitIndex();
        if (recognized)
            recognized->unitIndex = index;
    }
}

KPandoBeautifyUnit& KBeautifySlide::createUnitForShape(Shape* shape, const UnitIdentity& identity)
{
    return addSlideUnit(std::make_unique<KPandoBeautifyUnit>(shape, identity));
}

// Type, alternative index and page are settled before addUnit takes over the unit. An emphasized
// table without a head enters as "i", whatever table type it came with.
KPandoBeautifyUnit& KBeautifySlide::addSlideUnit(std::unique_ptr<KPandoBeautifyUnit> unit)
{
    if (unit->shape() && isTableUnitType(unit->unitType()) && isEmphasizedWithoutHead(*unit->shape()))
        unit->setUnitType(QStringLiteral("i"));
    unit->setAltUnitIndex(unit->unitIndex(true));
    unit->setPage(m_slide);
    return addUnit(std::move(unit));
}

// Adds to the existing units without clearing them, and walks the slide's own shapes, so no build
// has to come first.
void KBeautifySlide::addUnitsForUnitId(const QString& fullUnitId, const QString& unitType, const QString& unitIndex)
{
    if (!m_slide)
        return;
    for (Shape* shape : m_slide->shapes().range())
        if (KPandoBeautifyUnit(shape).fullUnitId() == fullUnitId)
            createUnitForShape(shape, {unitType, unitIndex}).setExtInfo({}, ExtInfoState::OneShape);
}

// An empty value counts as missing, so the fallback replaces it too.
QString KBeautifySlide::tagValue(const QString& name, const QString& fallback) const
{
    const QString value = m_tags->value(name);
    return value.isEmpty() ? fallback : value;
}

QString KBeautifySlide::templateCategory() const
{
    return tagValue(TagKey::templateCategory, QStringLiteral("diagram"));
}

HRESULT KBeautifySlide::setTemplateCategory(const QString& category)
{
    return setTag(TagKey::templateCategory, category);
}

QString KBeautifySlide::templateIndex() const
{
    return tagValue(TagKey::templateIndex);
}

HRESULT KBeautifySlide::setTemplateIndex(const QString& index)
{
    return setTag(TagKey::templateIndex, index);
}

QString KBeautifySlide::templateSubcategory() const
{
    return tagValue(TagKey::templateSubcategory);
}

QString KBeautifySlide::slideSubtype() const
{
    return tagValue(TagKey::slideSubtype);
}

QString KBeautifySlide::constraint() const
{
    return tagValue(TagKey::slideConstraint);
}

QString KBeautifySlide::diagramGroupCode() const
{
    return tagValue(TagKey::diagramGroupCode);
}

int KBeautifySlide::slideIndex() const
{
    return tagValue(TagKey::slideIndex).toInt();
}

int KBeautifySlide::itemCount() const
{
    // A missing tag gives -1, which stays distinct from a stored 0.
    return tagValue(TagKey::slideItemCount, QStringLiteral("-1")).toInt();
}

bool KBeautifySlide::isBeautifySlide() const
{
    return isValidTemplateCategory(templateCategory()) && tagValue(TagKey::beautifyFlag) == TagKey::beautifyFlagValue;
}

HRESULT KBeautifySlide::setBeautifyFlag()
{
    return isBeautifySlide() ? S_OK : setTag(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
}

// A marker shape on the master comes first, and its tags are returned even without the flag; the
// master's own tags count only with it. On null the getters give an empty string and setMasterTag
// gives E_FAIL.
Tags* KBeautifySlide::masterTemplateTags() const
{
    _Master* master = m_slide ? m_slide->master() : nullptr;
    if (!master)
        return nullptr;
    if (Shape* marker = master->shapes().item(TagKey::templateMarker))
        return &marker->tags();
    return hasBeautifyFlag(master->tags()) ? &master->tags() : nullptr;
}

QString KBeautifySlide::masterTemplateCategory() const
{
    const Tags* tags = masterTemplateTags();
    return tags ? tags->value(TagKey::templateCategory) : QString();
}

QString KBeautifySlide::masterTemplateIndex() const
{
    const Tags* tags = masterTemplateTags();
    return tags ? tags->value(TagKey::templateIndex) : QString();
}

HRESULT KBeautifySlide::setMasterTag(const QString& name, const QString& value)
{
    Tags* tags = masterTemplateTags();
    return tags ? tags->add(name, value) : E_FAIL;
}

HRESULT KBeautifySlide::setMasterTemplateCategory(const QString& category)
{
    return setMasterTag(TagKey::templateCategory, category);
}

HRESULT KBeautifySlide::setMasterTemplateIndex(const QString& index)
{
    return setMasterTag(TagKey::templateIndex, index);
}

bool KBeautifySlide::isBeautifyMaster() const
{
    const Tags* tags = masterTemplateTags();
    // The flag is checked here because the tags of a marker shape come back unchecked.
    return tags && hasBeautifyFlag(*tags);
}

// The first answer that is not empty wins: the slide's tag, then the recognition, then the
// computed type. Nothing is stored, so a later call can differ.
QString KBeautifySlide::slideType() const
{
    const QString known = tagValue(TagKey::slideType, recognizedSlideType());
    return known.isEmpty() ? computeSlideType() : known;
}

QString KBeautifySlide::recognizedSlideType() const
{
    const SlideRecContext& recognition = currentRecognition();
    return m_slide && recognition.speaksOf(*m_slide) ? recognition.slideType(m_slide->id()) : QString();
}

QString KBeautifySlide::computeSlideType() const
{
    const CustomLayout* layout = m_slide ? m_slide->layout() : nullptr;
    if (!layout)
        return QStringLiteral("text");
    if (layout->code() == LayoutSectionHeader)
        return QStringLiteral("sectionTitle");
    if (layout->code() == LayoutTitle)
        return QStringLiteral("title");
    // Other layouts are judged by their units: only a title and a subtitle together, in any order,
    // make a "title". A title with body text alone stays "text".
    bool hasTitle = false;
    bool hasSubTitle = false;
    for (Shape* shape : m_slide->shapes().range()) {
        const KPandoBeautifyUnit unit(shape);
        if (!unit.isBeautifyUnit())
            continue;
        hasTitle = hasTitle || isTitleUnitType(unit.unitType());
        hasSubTitle = hasSubTitle || isSubTitleUnitType(unit.unitType());
    }
    return hasTitle && hasSubTitle ? QStringLiteral("title") : QStringLiteral("text");
}

// The first graphic or text unit in the order of units() decides: a graphic one gives null, a text
// one is returned without a look at the rest.
Shape* KBeautifySlide::textBodyShape()
{
    if (slideType() != QLatin1String("text"))
        return nullptr;
    buildUnits();
    for (const KPandoBeautifyUnit* unit : units()) {
        if (unit->isGraphicUnit())
            return nullptr;
        if (isTextUnitType(unit->unitType()))
            return unit->shape();
    }
    return nullptr;
}

bool KBeautifySlide::splitTextSlide()
{
    if (slideType() != QLatin1String("text"))
        return false;
    buildUnits();
    const std::vector<KPandoBeautifyUnit*> all = units();
    const auto isBody = [](const KPandoBeautifyUnit* unit) { return isTextUnitType(unit->unitType()); };
    // With no text unit, or with two, nothing is split, but the units have been rebuilt by then.
    if (hasGraphicUnit() || std::count_if(all.begin(), all.end(), isBody) != 1)
        return false;
    const KPandoBeautifyUnit& body = **std::find_if(all.begin(), all.end(), isBody);
    std::vector<std::unique_ptr<KPandoBeautifyUnit>> items = makeParagraphUnits(body);
    if (items.empty())
        return false;
    for (std::unique_ptr<KPandoBeautifyUnit>& item : items)
        addSlideUnit(std::move(item));
    // body refers to a unit in the list, so it is removed only after its paragraphs have been made
    // from it and added.
    removeTopUnit(body);
    return true;
}

// Searches m_shapes, so the shapes must have been collected, by a build or by collectSlideShapes;
// otherwise the result is empty.
std::vector<Shape*> KBeautifySlide::diagramItemShapes(int n) const
{
    std::vector<Shape*> found;
    const QString groupCode = diagramGroupCode();
    if (groupCode.isEmpty())
        return found;
    for (Shape* shape : m_shapes) {
        const QString type = shape->tags().value(TagKey::unitType);
        const QStringList index = shape->tags().value(TagKey::unitIndex).split(QLatin1Char('_'));
        // For n = 3 the index "1_3_2" matches by its middle part, while "1_3" is too short and
        // "1_2_3" has 2 there. Of the group code only the first letter counts, which is why an
        // empty code returns early.
        if (type.startsWith(groupCode.front()) && index.size() >= 3 && index[1] == QString::number(n))
            found.push_back(shape);
    }
    return found;
}
