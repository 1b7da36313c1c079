#include "service/reading/ticks.h"

pugi::xml_node tickOf(const SlideLine& line)
{
    static const QString ticks = "□☐☑☒✓✔✗✘❏❑❒◻", inSymbols = "oqxüûþý¨";
    const pugi::xml_node own = line.paragraph.child("a:pPr"), mark = own.child("a:buChar");
    const QString sign = mark.attribute("char").value();
    const bool isSymbol = QString(own.child("a:buFont").attribute("typeface").value()).startsWith("Wingdings");
    return sign.size() == 1 && (isSymbol ? inSymbols : ticks).contains(sign) ? mark : pugi::xml_node();
}
