// The forms in which pages are answered.
#pragma once

#include <QJsonObject>
#include <QString>

inline QJsonObject errorAnswer(const QString& message)
{
    return {{QStringLiteral("callstatus"), QStringLiteral("error")}, {QStringLiteral("errormsg"), message}};
}

inline QJsonObject okAnswer(QJsonObject values)
{
    values.insert(QStringLiteral("callstatus"), QStringLiteral("ok"));
    return values;
}
