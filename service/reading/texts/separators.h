// What parts a heading from its detail within one line.
#pragma once

#include <QRegularExpression>

// The first colon or dash that does; one within a range, such as "1836 – 1921", holds it together. No match without.
QRegularExpressionMatch separatorIn(const QString& text);
