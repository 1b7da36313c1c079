/*
 * Sorts siblings into maps by type and index, leaving out what is no content. Since a map holds
 * one unit for a key, a taken index is shifted until it is free, so no unit is lost. The units
 * stay with their owner.
 */
#include "zenpando/beautify/info/unit_groups.h"

#include "zenpando/document/units/kpandobeautifyunit.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool isContent(const KPandoBeautifyUnit& unit)
{
    return !unit.isUnitTypeI() && !unit.isNumVisual() && !(unit.isPictureFillShape() && unit.pictureSize().isEmpty());
}

QString freeIndex(const UnitGroup& group, const KPandoBeautifyUnit& unit)
{
    QString index = unit.unitIndex();
    // "1_2" becomes "1_3" beside a unit of the same template, but "2_2" beside one of another. A
    // container below a parent shifts the part before the last: "1_2_1" becomes "1_3_1". The part
    // is chosen anew for every unit met on the way.
    while (const KPandoBeautifyUnit* there = group.value(index)) {
        UnitIndexPart part = LastPart;
        if (there->templateCategory() != unit.templateCategory() || there->templateIndex() != unit.templateIndex())
            part = FirstPart;
        else if (there->isTypeHOrGraphic() && !parentPath(index).isEmpty())
            part = SecondToLastPart;
        index = shiftUnitIndex(index, part, 1);
    }
    return index;
}

} // namespace

UnitGroups groupUnitsByType(const std::vector<KPandoBeautifyUnit*>& units)
{
    UnitGroups groups;
    for (KPandoBeautifyUnit* unit : units) {
        if (!isContent(*unit))
            continue;
        UnitGroup& group = groups[unit->unitType()];
        group.insert(freeIndex(group, *unit), unit);
    }
    return groups;
}
