/*
 * Reads a feature's value as JSON and leaves the choice of the default to Qt's conversions.
 */
#include "zenpando/document/base/feature_parameters.h"

#include "host/runtime/kfpccomb.h"
#include "zenpando/core/siblinglibraries.h"

namespace
{

QJsonValue parameter(int feature, const QString& key)
{
    const IKPomraCoreLite* core = getPomraCoreLite();
    // Undefined converts to no type, so the caller's default comes out just as for an absent key.
    if (!core || !core->isReady())
        return QJsonValue::Undefined;
    return core->parameters(KFpccomb::Product, feature).value(key);
}

} // namespace

bool jsonBool(int feature, const QString& key, bool otherwise)
{
    return parameter(feature, key).toBool(otherwise);
}

int jsonInt(int feature, const QString& key, int otherwise)
{
    // A number with a fraction gives the default too, as toInt doesn't round.
    return parameter(feature, key).toInt(otherwise);
}

QString jsonString(int feature, const QString& key, const QString& otherwise)
{
    return parameter(feature, key).toString(otherwise);
}
