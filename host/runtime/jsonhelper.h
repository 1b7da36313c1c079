#pragma once

#include <QByteArray>
#include <QJsonObject>
#include <QJsonValue>
#include <QString>
#include <QVariantMap>

// JSON texts are compact, their keys ascending: signatures are made over exactly this text.
class JsonHelper
{
public:
    static QString variantMapSerialize(const QVariantMap& map);
    static QString jsonSerialize(const QJsonObject& object);
    // An empty object for a text that is no JSON object.
    static QJsonObject convertByteArrayToQJson(const QByteArray& text);
    static QJsonObject convertStringToQJson(const QString& text);
    // A text as it is, maps and lists as JSON, anything else in plain decimal or "true" and "false".
    static QString convertVariantToString(const QVariant& value);
    static QString convertJsonValueToString(const QJsonValue& value);
};

using ConvertJsonHelper = JsonHelper;
