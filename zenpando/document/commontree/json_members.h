// Single members of JSON objects, as the nodes of the tree read and write them.
#pragma once

#include <QJsonObject>
#include <QString>
#include <QStringList>

#include <array>

namespace beautify_common_data
{

// What is missing or of another type reads as empty, 0 or false.
QString readJsonText(const QJsonObject& object, const char* key);
int readJsonInt(const QJsonObject& object, const char* key);
bool readJsonBool(const QJsonObject& object, const char* key);
void appendJsonTexts(const QJsonObject& object, const char* key, QStringList& out); // skips what is no text

// Empty values and 0 are left out.
void writeText(QJsonObject& out, const char* key, const QString& value);
void writeTexts(QJsonObject& out, const char* key, const QStringList& values);
void writeNumber(QJsonObject& out, const char* key, int value);

// Enumerations travel by name. Each table lists the names in the order of the values.
template<size_t count>
using Names = std::array<const char*, count>;

template<class Enum, size_t count>
QString nameOf(const Names<count>& names, Enum value)
{
    return QString::fromLatin1(names.at(static_cast<size_t>(value)));
}

// A missing or empty name leaves the value as it is; false for a name that is not in the table.
template<class Enum, size_t count>
bool readName(const QJsonObject& object, const char* key, const Names<count>& names, Enum& out)
{
    const QString name = readJsonText(object, key);
    if (name.isEmpty())
        return true;
    for (size_t i = 0; i < count; ++i) {
        if (name.compare(QLatin1String(names[i]), Qt::CaseInsensitive) != 0)
            continue;
        out = static_cast<Enum>(i);
        return true;
    }
    return false;
}

} // namespace beautify_common_data
