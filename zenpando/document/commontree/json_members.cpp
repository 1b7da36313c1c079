/*
 * Reads and writes single members of JSON objects for the nodes, with Qt's own defaults standing
 * in for what is missing or of the wrong type. The write functions leave out the empty texts and
 * zeros that reading gives back for a missing member.
 */
#include "zenpando/document/commontree/json_members.h"

#include <QJsonArray>

namespace beautify_common_data
{

QString readJsonText(const QJsonObject& object, const char* key)
{
    return object.value(QLatin1String(key)).toString();
}

int readJsonInt(const QJsonObject& object, const char* key)
{
    // A number with a fraction, such as 2.5, or one beyond the int range also gives 0.
    return object.value(QLatin1String(key)).toInt();
}

bool readJsonBool(const QJsonObject& object, const char* key)
{
    return object.value(QLatin1String(key)).toBool();
}

// Adds behind what the list already holds.
void appendJsonTexts(const QJsonObject& object, const char* key, QStringList& out)
{
    const QJsonArray values = object.value(QLatin1String(key)).toArray();
    for (const QJsonValue value : values)
        if (value.isString())
            out.append(value.toString());
}

void writeText(QJsonObject& out, const char* key, const QString& value)
{
    if (!value.isEmpty())
        out.insert(QLatin1String(key), value);
}

void writeTexts(QJsonObject& out, const char* key, const QStringList& values)
{
    if (!values.isEmpty())
        out.insert(QLatin1String(key), QJsonArray::fromStringList(values));
}

void writeNumber(QJsonObject& out, const char* key, int value)
{
    if (value != 0)
        out.insert(QLatin1String(key), value);
}

} // namespace beautify_common_data
