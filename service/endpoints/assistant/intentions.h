// Which of the client's functions a message asks for. Words are looked up in lists, in English and Chinese.
#pragma once

#include <QJsonObject>
#include <QString>

struct Intention {
    int function = 0;       // 0: none
    QJsonObject parameters; // "color", "style" and "changefont" hold the names that clients know in that language
};

Intention intentionOf(const QString& message, bool inChinese);
QString whatCanBeAsked(bool inChinese);
