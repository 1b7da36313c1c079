#include "zenpando/beautify/apply/layout/unit_pairs.h"

#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/units/kbeautifyunitroot.h"

#include <algorithm>

namespace
{

constexpr QChar separator{u'*'};

bool isWholeKey(const QString& key)
{
    return key.count(separator) == 2;
}

} // namespace

QString makeUnitPairKey(int slideId, const QString& type, const QString& index)
{
    return QStringList{QString::number(slideId), type, index}.join(separator);
}

bool namesSameUnit(const QString& one, const QString& other)
{
    if (one.compare(other, Qt::CaseInsensitive) == 0)
        return true;
    return BEAUTIFYDOCUMENT::onlineLayoutChangeFlag() && isWholeKey(one) && isWholeKey(other) &&
           one.section(separator, 1) == other.section(separator, 1);
}

int findPair(const UnitPairs& pairs, const QString& key)
{
    const auto found =
        std::find_if(pairs.begin(), pairs.end(), [&](const auto& pair) { return namesSameUnit(pair.first, key); });
    return found == pairs.end() ? -1 : int(found - pairs.begin());
}

QString findPairedKey(const UnitPairs& pairs, const QString& key)
{
    return pairs.value(findPair(pairs, key)).second;
}

UnitPairs rekeyedPairs(UnitPairs pairs, int slideId)
{
    for (auto& pair : pairs)
        if (const int length = pair.first.indexOf(separator); length > 0)
            pair.first.replace(0, length, QString::number(slideId));
    return pairs;
}

KPandoBeautifyUnit* findUnitOfKey(const KBeautifyUnitRoot& units, const QString& key)
{
    return isWholeKey(key) ? units.findUnit(key.section(separator, 1, 1), key.section(separator, 2, 2)) : nullptr;
}

Units topLevelUnits(const KBeautifyUnitRoot& units)
{
    return units.findChildUnits({}, {}, {});
}
