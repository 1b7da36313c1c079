#include "host/runtime/jsonhelper.h"

#include <QJsonArray>
#include <QJsonDocument>

QString JsonHelper::variantMapSerialize(const QVariantMap& map)
{
    return jsonSerialize(QJsonObject::fromVariantMap(map));
}

QString JsonHelper::jsonSerialize(const QJsonObject& object)
{
    return QString::fromUtf8(QJsonDocument(object).toJson(QJsonDocument::Compact));
}

QJsonObject JsonHelper::convertByteArrayToQJson(const QByteArray& text)
{
    return QJsonDocument::fromJson(text).object();
}

QJsonObject JsonHelper::convertStringToQJson(const QString& text)
{
    return convertByteArrayToQJson(text.toUtf8());
}

QString JsonHelper::convertVariantToString(const QVariant& value)
{
    return value.type() == QVariant::String ? value.toString()
                                            : convertJsonValueToString(QJsonValue::fromVariant(value));
}

QString JsonHelper::convertJsonValueToString(const QJsonValue& value)
{
    if (value.isObject())
        return jsonSerialize(value.toObject());
    if (value.isArray())
        return QString::fromUtf8(QJsonDocument(value.toArray()).toJson(QJsonDocument::Compact));
    return value.toVariant().toString();
}
