/*
 * Turns units into nested maps that describe them by kind. Siblings are grouped by type;
 * containers call build again for what lies below them, while leaves write their properties
 * straight away. Each group has its own Lists, filled in the order of its units. What concerns the
 * whole slide, such as the shape ids and the number of diagrams, gathers in members during the
 * walk. It is complete only after the outermost build, and a second build on the same tree would
 * add to it.
 */
#include "zenpando/beautify/info/unitinfotree.h"

#include "zenpando/core/services/itablefitting.h"
#include "zenpando/document/pictures/placing_tags.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/web/utils/signing.h"

#include "host/document/shape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// The lists of one group. Only those that got an entry are written.
class UnitInfoTree::Lists
{
public:
    // Makes the list on first use. The reference holds until another new key is added, since the
    // vector may then move its entries.
    QVariantList& operator[](const QString& key)
    {
        const auto found = std::find_if(m_lists.begin(), m_lists.end(), [&](auto& one) { return one.first == key; });
        return found == m_lists.end() ? m_lists.emplace_back(key, QVariantList()).second : found->second;
    }

    QVariantMap toMap() const
    {
        QVariantMap map;
        for (const auto& [key, list] : m_lists)
            if (!list.isEmpty())
                map.insert(key, list);
        return map;
    }

private:
    std::vector<std::pair<QString, QVariantList>> m_lists;
};

namespace
{

const QString countKey = QStringLiteral("cnt");
const QString levelKey = QStringLiteral("lvl");
const QString unitIdKey = QStringLiteral("uid");
const QString paragraphIndexKey = QStringLiteral("idx");
const QString outlineKey = QStringLiteral("outline");
const QString listTypeKey = QStringLiteral("listType");
const QString textCountKey = QStringLiteral("text_count");

// The texts of several shapes that are read as one paragraph.
QVariantMap mergedParagraph(const QVector<BeautifyTextRanges>& paragraphs, const QVector<int>& group)
{
    // Letters are added up over all positions, while outline and list type are those of the last
    // one that has text. Positions outside the list count as empty. Just one mark is taken off, as
    // the whole reads as one paragraph: ranges of 5 and 6 characters give 10.
    QVariantMap entry;
    int letters = 0;
    for (const int position : group) {
        const BeautifyTextRanges ranges = paragraphs.value(position);
        if (ranges.isEmpty())
            continue;
        entry = {
            {paragraphIndexKey, 0}, {outlineKey, ranges.front().outline}, {listTypeKey, ranges.front().bulletType}};
        for (const BeautifyTextRange& range : ranges)
            letters += range.length();
    }
    entry.insert(textCountKey, letters - 1);
    return entry;
}

QVariantList outlineParagraphs(const BeautifyUnitExtInfo& info)
{
    QVariantList entries;
    QVector<int> merged;
    // Merged paragraphs come first. Their positions are remembered so that the loop below does not
    // report the same texts again.
    for (const QVector<int>& group : info.mergeGroups) {
        entries.append(mergedParagraph(info.secondaryParagraphs, group));
        merged += group;
    }
    for (int position = 0; position < info.secondaryParagraphs.size(); ++position) {
        if (merged.contains(position))
            continue;
        // Starts at 0 for each shape, so the index tells the place within the shape and not within
        // the list.
        int index = 0;
        for (const BeautifyTextRange& range : info.secondaryParagraphs[position])
            entries.append(QVariantMap{{paragraphIndexKey, index++},
                                       {outlineKey, range.outline},
                                       {listTypeKey, range.bulletType},
                                       {textCountKey, range.length() - (range.split ? 2 : 1)}});
    }
    return entries;
}

QString textWithoutLastMark(const KPandoBeautifyUnit& unit)
{
    QString text = unit.unitText();
    // With the mark left on, splitting "Plan" into lines would give a second, empty one. Only one
    // mark goes, so empty paragraphs before it still count.
    if (text.endsWith(QChar::CarriageReturn))
        text.chop(1);
    return text;
}

// "ab" and "cde" give "2*3". An empty line adds a 0, so the number of entries equals the number of
// lines.
QString lineLengths(const QVector<QStringRef>& lines)
{
    QStringList lengths;
    for (const QStringRef& line : lines)
        lengths.append(QString::number(line.size()));
    return lengths.join(QLatin1Char('*'));
}

QVariantMap shapeSize(const KPandoBeautifyUnit& unit)
{
    return {{QStringLiteral("w"), unit.shapeWidth()}, {QStringLiteral("h"), unit.shapeHeight()}};
}

QVariantMap shapeAndPictureSize(const KPandoBeautifyUnit& unit)
{
    QVariantMap size = shapeSize(unit);
    const QSize picture = unit.pictureSize();
    size.insert(QStringLiteral("originW"), picture.width());
    size.insert(QStringLiteral("originH"), picture.height());
    return size;
}

// Also as large as the user had made it before a collage gave it a frame.
QVariantMap pictureSizes(const KPandoBeautifyUnit& unit)
{
    QVariantMap size = shapeAndPictureSize(unit);
    const QSize visible = placingUserViewportIntSize(unit.shape(), false);
    size.insert(QStringLiteral("visualW"), visible.width());
    size.insert(QStringLiteral("visualH"), visible.height());
    return size;
}

// Also as small as it can be with letters that one can still read.
QVariantMap tableSizes(const KPandoBeautifyUnit& unit)
{
    QVariantMap size = shapeSize(unit);
    ITableFitting* fitting = tableFitting();
    // Without the fitting service both adjusted sizes are 0, but the entries are still there.
    const QSizeF adjusted = fitting ? fitting->smallestSize(*unit.shape()) : QSizeF(0, 0);
    size.insert(QStringLiteral("adjustW"), int(adjusted.width()));
    size.insert(QStringLiteral("adjustH"), int(adjusted.height()));
    return size;
}

// The type names the letters above the unit as well, as in "l_h_f", so the parents need not be
// visited.
bool liesInNumberDiagram(const KPandoBeautifyUnit& unit)
{
    const QStringList above = unit.unitTypeWithoutLetter().split(QLatin1Char('_'));
    return std::any_of(above.begin(), above.end(), isUnitTypeEpsilon);
}

// Containers are taken out after everything below was collected, so their leaves stay and stand
// side by side.
UnitInfoTree::Units leavesOf(const KPandoBeautifyUnit& unit)
{
    UnitInfoTree::Units leaves = unit.childUnits(true);
    std::erase_if(leaves, [](const KPandoBeautifyUnit* one) { return one->isTypeHOrGraphic(); });
    return leaves;
}

// The key depends on the letter of the container, so readers must choose it in the same way.
QString itemListKey(const QString& letter)
{
    if (isUnitTypeH(letter))
        return QStringLiteral("cpls");
    return isUnitTypeR(letter) ? QStringLiteral("csts") : QStringLiteral("itms");
}

} // namespace

UnitInfoTree::UnitInfoTree(MatchInfoOptions options)
    : m_options(std::move(options))
{
}

QString UnitInfoTree::diagramCountName() const
{
    return countKindName(m_diagramCount);
}

// No group is empty, since it is made along with its first unit. All its units share one type, so
// the first can decide for all whether they are containers or leaves.
void UnitInfoTree::build(const Units& siblings, QVariantMap& out)
{
    const UnitGroups groups = groupUnitsByType(siblings);
    for (const UnitGroup& group : groups) {
        const KPandoBeautifyUnit& first = *group.first();
        out.insert(unitTypeShortName(first.unitTypeLetter()),
                   first.isTypeHOrGraphic() ? containerGroup(group) : leafGroup(group));
    }
}

QVariantMap UnitInfoTree::containerGroup(const UnitGroup& group)
{
    Lists lists;
    QVariantList items;
    for (const KPandoBeautifyUnit* unit : group) {
        const QVariantMap item = containerItem(*unit, lists);
        // Counted before empty items are skipped, so a diagram without content still counts.
        // Nested diagrams are counted too, by the calls below.
        if (unit->isGraphicUnit())
            ++m_diagramCount;
        // Level and id are added only for items that are kept, so these two lists stay parallel to
        // the items.
        if (item.isEmpty())
            continue;
        items.append(item);
        lists[levelKey].append(unit->layerLevelLeaf().toInt());
        lists[unitIdKey].append(unit->fullUnitId());
    }
    QVariantMap map = lists.toMap();
    if (!items.isEmpty()) {
        // The number of items written, which can be smaller than that of the units in the group.
        map.insert(countKey, items.size());
        map.insert(itemListKey(group.first()->unitTypeLetter()), items);
    }
    return map;
}

// The returned map holds what belongs to this one container and its children. What is listed side
// by side for the whole group goes into the lists of the caller.
QVariantMap UnitInfoTree::containerItem(const KPandoBeautifyUnit& unit, Lists& lists)
{
    const QString& letter = unit.unitTypeLetter();
    QVariantMap item;
    bool showsNumber = false;
    if (isUnitTypeR(letter)) {
        for (const QString& counter : {QStringLiteral("iCnt"), QStringLiteral("dCnt")})
            item.insert(counter, unit.counter(counter));
    } else if (isUnitTypeEpsilon(letter)) {
        lists[QStringLiteral("dSubTp")].append(unit.diagramSubType());
    } else if (isUnitTypeZeta(letter)) {
        lists[QStringLiteral("dMdTp")].append(unit.diagramModelType());
    } else if (isUnitTypeH(letter) && liesInNumberDiagram(unit)) {
        // Told for each such container, also when it is false. A true value makes the tree skip
        // the levels between and describe the leaves directly.
        showsNumber = hasNumberVisualItem(unit);
        lists[QStringLiteral("hnv")].append(showsNumber);
    }
    // How the shapes of a number are grouped is the design's affair: such an item tells only its texts and pictures.
    build(showsNumber ? leavesOf(unit) : unit.children(), item);
    return item;
}

QVariantMap UnitInfoTree::leafGroup(const UnitGroup& group)
{
    Lists lists;
    QStringList texts;
    // Compared after the loop, to find out whether any unit of the group brought a shape.
    const int shapesBefore = m_shapeIds.size();
    for (const KPandoBeautifyUnit* unit : group) {
        describeLeaf(*unit, lists);
        if (!isTextBearingUnitType(unit->unitTypeLetter()))
            continue;
        // Units without paragraphs get no entry, so this list can be shorter than the others. That
        // is why each entry carries its unit id.
        if (const QVariantList paragraphs = outlineParagraphs(unit->extInfo()); !paragraphs.isEmpty())
            lists[QStringLiteral("txtOutline")].append(
                QVariantMap{{unitIdKey, unit->fullUnitId()},
                            {QStringLiteral("outline_type"), unit->extInfo().outlineType},
                            {QStringLiteral("paragraphs"), paragraphs}});
        texts.append(textWithoutLastMark(*unit));
        // Lines are counted without the last mark. An empty text still has one line, of length 0.
        const QVector<QStringRef> lines = texts.last().splitRef(QChar::CarriageReturn);
        lists[QStringLiteral("pCnt")].append(lines.size());
        lists[QStringLiteral("ppcCnt")].append(lineLengths(lines));
    }
    // Texts go along on request, and only for types that lie in a diagram. They are sealed as one
    // list, in the order of the units.
    if (m_options.includesTexts && group.first()->isTypePrefixGraphic()) {
        const QVariantList sealed = aesEncryptListWithBuiltInKey(texts);
        // Without a key all of them are empty.
        if (std::any_of(sealed.begin(), sealed.end(), [](const QVariant& one) { return !one.toString().isEmpty(); }))
            lists[QStringLiteral("ppText")] = sealed;
    }
    // One shape is enough for the ids of the whole group to be taken. A group without any shape
    // adds nothing.
    if (m_shapeIds.size() > shapesBefore)
        m_unitIds += lists[unitIdKey];

    QVariantMap map = lists.toMap();
    // Here the units themselves are counted, unlike in containerGroup, because no leaf is skipped.
    map.insert(countKey, group.size());
    return map;
}

void UnitInfoTree::describeLeaf(const KPandoBeautifyUnit& unit, Lists& lists)
{
    const QString& letter = unit.unitTypeLetter();
    // A unit without a shape has the id 0. It stays out of the list of shape ids, but is still
    // entered among the types under that number.
    const int shapeId = unit.shape() ? unit.shape()->id() : 0;
    if (unit.shape())
        m_shapeIds.append(shapeId);
    if (m_options.shapeTypes)
        m_options.shapeTypes->insert(shapeId, unit.unitType());

    lists[levelKey].append(unit.layerLevelLeaf().toInt());
    lists[unitIdKey].append(unit.fullUnitId());
    lists[QStringLiteral("ign")].append(unit.isCompatibleUnit());
    lists[QStringLiteral("overlying")].append(unit.extInfo().overlying);
    // Objects get sizes instead of the entries for text and leave here. Since a group has one
    // type, all its units take the same way.
    if (unit.isTextLikeUnit()) {
        describeObject(unit, lists);
        return;
    }

    lists[QStringLiteral("hgl")].append(unit.isHighlightUnit());
    if (unit.isUnitTypeTheta())
        lists[QStringLiteral("vidSize")] = {shapeAndPictureSize(unit)};
    else
        lists[QStringLiteral("cCnt")].append(unit.textLength());

    // A unit gets at most one of these entries. The question for titles comes first and looks at
    // the whole type, the others just at the letter.
    if (isTitleOrSubTitleUnitType(unit.unitType()))
        lists[QStringLiteral("cat")].append(unit.isContentsTitleUnit());
    else if (isTextUnitType(letter))
        lists[QStringLiteral("subTypes")].append(unit.textSubtype());
    else if (letter == QLatin1String("g"))
        lists[QStringLiteral("rUID")].append(unit.relateUnitId());
    else if (letter == QLatin1String("w"))
        lists[QStringLiteral("pbUID")].append(QVariantMap{{QStringLiteral("pre"), unit.deductionPreorderId()},
                                                          {QStringLiteral("back"), unit.deductionPostorderId()}});
}

void UnitInfoTree::describeObject(const KPandoBeautifyUnit& unit, Lists& lists)
{
    // Measuring is done on request. A picture is asked for first, so a shape counts as a table
    // only when it has no picture fill.
    const bool isMeasured = m_options.measuresObjects && unit.isPictureFillShape();
    const bool isTable = m_options.measuresObjects && !isMeasured && unit.shape() && unit.shape()->table();
    // Each object gets an entry, at least with width and height, so the list stays parallel to the
    // unit ids.
    lists[QStringLiteral("picSize")].append(isMeasured ? pictureSizes(unit)
                                            : isTable  ? tableSizes(unit)
                                                       : shapeSize(unit));
    if (isMeasured)
        m_pictureUnitIds.append(unit.fullUnitId());
    // The known information is looked up by the id of the shape, so a unit without one can't have
    // any.
    if (!unit.shape())
        return;
    const QVariant known = m_options.pictureInfo.value(QString::number(unit.shape()->id()));
    // Entries are added only for known pictures, so this list can be shorter than the list of
    // sizes.
    if (known.isValid())
        lists[QStringLiteral("picInfo")].push_back(known);
}
