#include "service/reading/texts/ticks.h"

#include <QString>

bool isTick(const QString& sign)
{
    static const QString ticks = "□☐☑☒✓✔✗✘❏❑❒◻";
    return sign.size() == 1 && ticks.contains(sign);
}

pugi::xml_node tickOf(const pugi::xml_node& paragraph)
{
    static const QString inSymbols = "oqxüûþý¨";
    const pugi::xml_node own = paragraph.child("a:pPr"), mark = own.child("a:buChar");
    const QString sign = mark.attribute("char").value();
    const bool isSymbol = QString(own.child("a:buFont").attribute("typeface").value()).startsWith("Wingdings");
    return (isSymbol ? sign.size() == 1 && inSymbols.contains(sign) : isTick(sign)) ? mark : pugi::xml_node();
}
