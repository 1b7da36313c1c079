// Numbers before paragraphs, in all styles of the format.
#pragma once

#include <QString>

namespace text
{

// As the object model numbers them: 3 = "1.", 2 = "1)", 0 = "a." ...
int numberingStyleCount();
const char* numberingStyleName(int style);  // "arabicPeriod", as files write it; null outside
int numberingStyleOfName(const char* name); // 3 for unknown names

QString numberText(int style, int number); // 3, 4 → "4."

} // namespace text
