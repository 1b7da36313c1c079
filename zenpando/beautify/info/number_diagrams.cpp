/*
 * Describes the items of a diagram on a slide, with their numbers, icons and fill style, and
 * offers the helpers that find number visuals, their icons and their values. The
 * KBeautifyOperations methods at the end build a fresh tree of units for each call, which must
 * happen before the diagram is looked up by its key. From there numDiagramItemInfo hands number
 * diagrams to NumberItems and "creativeNum" diagrams to creativeIcons, and puts the results into
 * one map. The lists of units hold plain pointers and own nothing. Reading leaves the shapes alone
 * except in creativeIcons, which writes identity tags.
 */
#include "zenpando/beautify/info/number_diagrams.h"

#include "zenpando/beautify/info/diagram_info.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/document/shape.h"

#include <QUuid>

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

using Unit = KPandoBeautifyUnit;
using UnitList = std::vector<Unit*>;

UnitList containersIn(const Unit& unit)
{
    // A copy, so that erasing doesn't take children from the unit itself.
    UnitList containers = unit.children();
    std::erase_if(containers, [](const Unit* child) { return !child->isTypeHOrGraphic(); });
    return containers;
}

float writtenValue(const Unit& visual)
{
    // Text that is no number gives 0 by toFloat, but "nan" and "inf" are parsed as such and would
    // spoil sums, hence the check.
    const float value = visual.tagValue(TagKey::numValue).toFloat();
    return std::isfinite(value) ? value : 0;
}

// The figures of a row have each their own share written down; together they show the value.
float shownValue(const Unit& visual, const UnitList& visuals)
{
    // A visual that doesn't change by Fill carries the full value itself, so there is nothing to
    // average.
    if (!valueChanges(visual, NumChange::Fill))
        return writtenValue(visual);
    float sum = 0;
    int count = 0;
    for (const Unit* other : visuals) {
        // Figures belong to one row when type, parent index and bound number agree. Shares of 100,
        // 100, 0, 0 and 0 make 200 / 5 = 40. The visual must itself be in the list: it then passes
        // this test, and count can't be 0 in the division.
        if (other->unitTypeWithoutLetter() != visual.unitTypeWithoutLetter() ||
            other->parentIndex() != visual.parentIndex() || !valueChanges(*other, NumChange::Fill) ||
            other->tagValue(TagKey::numVisualBindId) != visual.tagValue(TagKey::numVisualBindId))
            continue;
        sum += writtenValue(*other);
        ++count;
    }
    return sum / float(count);
}

// Accepts null, so the result of iconOfVisual can be passed straight in.
bool isNamedIcon(const Unit* unit)
{
    return unit && unit->isUnitTypeX() && !unit->tagValue(TagKey::iconFileId).isEmpty();
}

// The items of a number diagram as its page shows them.
class NumberItems
{
public:
    NumberItems(const KBeautifySlide& slide, const Unit& diagram)
        : m_slide(slide)
    {
        for (const Unit* item : containersIn(diagram)) {
            // Items without number visuals are left out, so a position in the list needn't be the
            // position of the item in the diagram.
            if (numVisualsBelow(*item).empty())
                continue;
            // Asked before values(), so that the item's own icon sets the fill style first; icons
            // of numbers set it just while it is still None.
            const QVariantMap icon = itemIcon(*item);
            items.append(QVariantMap{{QStringLiteral("itemIcon"), icon}, {QStringLiteral("numValues"), values(*item)}});
        }
    }

    QVariantList items;
    int fillStyle = int(IconFillStyle::None);
    int valueCount = 0;

private:
    // Where the visuals stand right in the item's containers, its icon is that of their number.
    QVariantMap itemIcon(const Unit& item)
    {
        const auto icon = std::find_if(item.children().begin(), item.children().end(), isNamedIcon);
        if (icon == item.children().end() || hasNumberVisualItem(item))
            return {};
        takeFillStyle(**icon);
        return {{QStringLiteral("id"), (*icon)->tagValue(TagKey::iconFileId)},
                {QStringLiteral("bindID"), (*icon)->fullUnitId()},
                {QStringLiteral("type"), (*icon)->tagValue(TagKey::iconStyle).toInt()}};
    }

    QVariantList values(const Unit& item)
    {
        UnitList visuals;
        for (const Unit* container : containersIn(item))
            std::ranges::copy(numVisualsBelow(*container), std::back_inserter(visuals));

        // The ids keep the order in which the visuals are met. The map alone would sort them as
        // text, with "10" before "9".
        QStringList ids;
        QMap<QString, QVariantMap> entries;
        for (Unit* visual : visuals) {
            const QString id = visual->tagValue(TagKey::numVisualBindId);
            // Visuals bound to the same number share one entry: a bar and its label with id "1"
            // give one value, taken from whichever comes first. The later one can still add an
            // icon below.
            if (!ids.contains(id)) {
                ids.append(id);
                entries[id] = {{QStringLiteral("numid"), id}, {QStringLiteral("value"), shownValue(*visual, visuals)}};
            }
            if (const Unit* icon = iconOfVisual(m_slide, *visual); isNamedIcon(icon))
                addIcon(*icon, entries[id]);
        }
        // Counts numbers, not visuals: a row of five figures bound to one id adds 1. It becomes
        // "cur" of the diagram.
        valueCount += ids.size();

        QVariantList list;
        for (const QString& id : qAsConst(ids))
            list.append(entries[id]);
        return list;
    }

    void addIcon(const Unit& icon, QVariantMap& entry)
    {
        // The first named icon of a number stays; a row of figures would otherwise overwrite it
        // with each further figure.
        if (const QString key = QStringLiteral("iconid"); !entry.contains(key)) {
            entry.insert(key, icon.tagValue(TagKey::iconFileId));
            entry.insert(QStringLiteral("icontype"), icon.tagValue(TagKey::iconStyle).toInt());
        }
        if (fillStyle == int(IconFillStyle::None))
            takeFillStyle(icon);
    }

    void takeFillStyle(const Unit& icon)
    {
        bool isNumber = false;
        // Without the tag the style is read as 1. Text that is no number, or an icon that
        // isNumVisualIcon refuses, leaves fillStyle as it was.
        const int style = icon.tagValue(TagKey::iconFillStyle, QStringLiteral("1")).toInt(&isNumber);
        if (isNumber && isNumVisualIcon(icon.shape()))
            fillStyle = style;
    }

    const KBeautifySlide& m_slide;
};

// Icons that show the same file get one identity, which stays with their shapes.
QVariantMap creativeIcons(const Unit& diagram)
{
    const UnitList containers = containersIn(diagram);
    // The first container that begins with an icon is the one read; the emptiness test must come
    // before front().
    const auto holder = std::find_if(containers.begin(), containers.end(), [](const Unit* container) {
        return !container->children().empty() && container->children().front()->isUnitTypeX();
    });
    if (holder == containers.end())
        return {};
    QVariantMap icons;
    QMap<QString, QString> identityOfFile;
    for (Unit* icon : (*holder)->children()) {
        const QString file = icon->tagValue(TagKey::iconFileId);
        const QString style = icon->tagValue(TagKey::iconStyle);
        if (!isNamedIcon(icon) || style.isEmpty())
            continue;
        QString identity = icon->tagValue(TagKey::iconIdentity);
        if (identity.isEmpty()) {
            // An icon without identity takes that of an earlier icon with the same file, else a
            // new one. Untagged icons "star", "moon", "star" get A, B, A, which makes two entries.
            // The tag keeps the identities the same at the next call.
            identity = identityOfFile.value(file, QUuid::createUuid().toString());
            icon->setTag(TagKey::iconIdentity, identity);
        }
        // Also done for an identity that was already on the shape, so that later untagged icons of
        // this file join it.
        identityOfFile.insert(file, identity);
        if (!icons.contains(identity))
            icons.insert(identity, QVariantMap{{QStringLiteral("iconId"), file}, {QStringLiteral("iconType"), style}});
    }
    return icons;
}

QVariantMap numDiagramItemInfo(const KBeautifySlide& slide, const QString& diagramKey)
{
    Unit* diagram = slide.findUnitByKey(diagramKey, true);
    if (!diagram)
        return {};
    QVariantMap info = {
        {QStringLiteral("cat"), diagram->templateCategory()},
        {QStringLiteral("tdx"), diagram->templateIndex()},
        {QStringLiteral("diagramType"), diagram->unitTypeLetter()},
        {QStringLiteral("diagramSubType"), diagram->diagramSubType()},
        {QStringLiteral("currentColorIndex"), diagram->firstLeafUnit()->tagValue(TagKey::diagramSchemeColorId)}};
    // What "cur" counts depends on the diagram: numbers for epsilon types, distinct icon
    // identities for "creativeNum", and containers for the rest.
    int count = int(containersIn(*diagram).size());
    if (isUnitTypeEpsilon(diagram->unitTypeLetter())) {
        const NumberItems numbers(slide, *diagram);
        info.insert(QStringLiteral("num"), numbers.items);
        info.insert(QStringLiteral("iconStyle"), numbers.fillStyle);
        count = numbers.valueCount;
    } else if (diagram->diagramModelType() == QLatin1String("creativeNum")) {
        const QVariantMap icons = creativeIcons(*diagram);
        info.insert(QStringLiteral("icons"), icons);
        count = icons.size();
    }
    info.insert(QStringLiteral("itemInfo"), QVariantMap{{QStringLiteral("cur"), count},
                                                        {QStringLiteral("normalItemCnt"), maxItemNumber(*diagram)}});
    return info;
}

} // namespace

bool valueChanges(const KBeautifyUnitBase& visual, NumChange what)
{
    // The tag is a set of bits: 9 holds 8 and 1 and so answers to a change of either value. A
    // missing or unreadable tag is 0 and answers to none.
    return visual.tagValue(TagKey::numVisualChangeModes).toInt() & int(what);
}

bool isNumVisualIcon(Shape* shape)
{
    const KBeautifyShapeUnit unit(shape);
    return unit.isUnitTypeX() && unit.tagValue(TagKey::iconStyle) == QLatin1String("1") &&
           !unit.tagValue(TagKey::numVisualMainColor).isEmpty() &&
           !unit.tagValue(TagKey::numVisualSecondColor).isEmpty();
}

// Looks exactly two levels below the item and passes over h and graphic units there. itemIcon
// relies on it to tell an icon of the item from one that belongs to a number.
bool hasNumberVisualItem(const Unit& item)
{
    for (const Unit* child : item.children())
        for (const Unit* below : child->children())
            if (!below->isTypeHOrGraphic() && below->isNumVisual())
                return true;
    return false;
}

// Keeps the order of childUnits, on which numberValueOf and NumberItems depend when they let the
// first visual speak for a number.
UnitList numVisualsBelow(const Unit& unit)
{
    UnitList visuals = unit.childUnits(true);
    std::erase_if(visuals, [](const Unit* one) { return !one->isNumVisual(); });
    return visuals;
}

float numberValueOf(const Unit& item)
{
    const UnitList visuals = numVisualsBelow(item);
    // 0 stands for an item without visuals as well as for a written 0; callers that must tell them
    // apart need numVisualsBelow.
    return visuals.empty() ? 0 : shownValue(*visuals.front(), visuals);
}

// A visual that is an icon is its own; otherwise the icon is sought among the children of a unit
// further up. The icon found may lack a file id, which is why values() still asks isNamedIcon.
Unit* iconOfVisual(const KBeautifyUnitRoot& slide, Unit& visual)
{
    if (visual.isUnitTypeX())
        return &visual;
    const QChar separator = QLatin1Char('_');
    // Type and index are shortened in step below, which needs equal depth: "ε_h_h_i" has three
    // separators and wants an index with three.
    if (visual.unitType().count(separator) != visual.unitIndex(true).count(separator))
        return nullptr;
    const Unit* above =
        slide.findUnit(parentPath(visual.unitTypeWithoutLetter()), parentPath(visual.parentIndex(true)));
    if (!above)
        return nullptr;
    const auto icon = std::ranges::find_if(above->children(), &Unit::isUnitTypeX);
    return icon == above->children().end() ? nullptr : *icon;
}

int maxItemNumber(const Unit& diagram)
{
    int highest = -1;
    for (Shape* shape : diagram.shapes()) {
        const QStringList parts = shape->tags().value(TagKey::unitIndex).split(QLatin1Char('_'));
        bool isNumber = false;
        // Only indexes of four parts or more count, by their third part: "1_1_2_1" gives 2, while
        // "1_1_3" is passed over. If no shape has such an index the result is -1, which also
        // reaches "normalItemCnt".
        if (const int number = parts.value(2).toInt(&isNumber); isNumber && parts.size() > 3)
            highest = std::max(highest, number);
    }
    return highest;
}

QVariantMap KBeautifyOperations::numDiagramItemInfoOfSlide(_Slide& slide, const QString& diagramKey)
{
    // The tree lives just for this call; the returned map holds texts and numbers, no pointers to
    // units.
    KBeautifySlide units(&slide);
    units.buildUnits();
    return numDiagramItemInfo(units, diagramKey);
}

QVariantMap KBeautifyOperations::recognizedNumDiagramItemInfo(_Slide& slide, const QString& diagramKey)
{
    KBeautifySlide units(&slide);
    units.buildRecognizedUnits();
    return numDiagramItemInfo(units, diagramKey);
}

HRESULT KBeautifyOperations::recognizedSlideDiagramInfo(_Slide& slide, const QString& diagramKey, QVariantMap& info)
{
    KBeautifySlide units(&slide);
    units.buildRecognizedUnits();
    // Same tree as above, but the map is that of buildDiagramInfo, whose result is passed on
    // unchanged.
    return buildDiagramInfo(units, diagramKey, info);
}
