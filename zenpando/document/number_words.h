// English words for 1 to 20, as templates write them. Empty for other numbers.
#pragma once

#include <QString>

QString englishNumberWord(int n);            // "one"
QString englishNumberWordCapitalized(int n); // "One"
QString englishNumberWordUpper(int n);       // "ONE"
