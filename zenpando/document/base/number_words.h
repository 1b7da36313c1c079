// Numbers in templates and in the lists of pages.
#pragma once

#include <QString>
#include <QVariant>

// English words for 1 to 20, as templates write them. Empty for other numbers.
QString englishNumberWord(int n);            // "one"
QString englishNumberWordCapitalized(int n); // "One"
QString englishNumberWordUpper(int n);       // "ONE"

// An entry of a list belongs to the number with this "numid".
bool matchesNumId(const QVariant& entry, const QString& id);
