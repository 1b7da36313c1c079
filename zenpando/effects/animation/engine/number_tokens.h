// Numbers as people write them in texts: "1,250.5" is one, "1,2,3" are three.
#pragma once

#include <QStringList>

// A token is a run of digits with "," and "." between them. Each answers the numbers in it as they are written.
QStringList splitGroupedInteger(const QString& token);    // has no "."
QStringList splitDecimalToken(const QString& token);      // has no ","
QStringList splitDecimalCommaToken(const QString& token); // has both

QStringList scanNumberTokens(const QString& text);
double numberValue(const QString& number); // without its separators; 0 when it is none
