/*
 * Turns one group of the configuration's Items section into a newly built block of typed entries,
 * so that callers share no block with each other.
 */
#include "host/runtime/kfpccomb.h"

#include "host/runtime/hostconfig.h"

namespace
{
// Null and undefined values end as Text along with strings, and arrays count as Object.
KFpccombEntry::Type typeOf(const QJsonValue& value)
{
    switch (value.type()) {
    case QJsonValue::Double:
        return KFpccombEntry::Number;
    case QJsonValue::Bool:
        return KFpccombEntry::YesNo;
    case QJsonValue::Object:
    case QJsonValue::Array:
        return KFpccombEntry::Object;
    default:
        return KFpccombEntry::Text;
    }
}
} // namespace

KFpccomb* KFpccomb::getInstance()
{
    static KFpccomb parameters;
    return &parameters;
}

std::shared_ptr<const KFpccombBlock> KFpccomb::getData(int product, int item) const
{
    if (product != Product)
        return nullptr;
    // An item whose group exists but is empty is answered like an unknown one, with null.
    const QJsonObject keys = HostConfig::instance().group(HostConfig::Section::Items, QString::number(item));
    if (keys.isEmpty())
        return nullptr;

    const auto block = std::make_shared<KFpccombBlock>();
    for (auto it = keys.begin(); it != keys.end(); ++it)
        block->entries.insert(it.key(), {it.key(), typeOf(it.value()), it.value().toVariant()});
    return block;
}
