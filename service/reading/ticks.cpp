/*
 * Finds bullets that are boxes, checks or crosses; a null node means there is none.
 */
#include "service/reading/ticks.h"

#include <QString>

pugi::xml_node tickOf(const pugi::xml_node& paragraph)
{
    // The second set holds for Wingdings alone, where these letters are drawn as signs.
    static const QString ticks = "□☐☑☒✓✔✗✘❏❑❒◻", inSymbols = "oqxüûþý¨";
    const pugi::xml_node own = paragraph.child("a:pPr"), mark = own.child("a:buChar");
    const QString sign = mark.attribute("char").value();
    const bool isSymbol = QString(own.child("a:buFont").attribute("typeface").value()).startsWith("Wingdings");
    return sign.size() == 1 && (isSymbol ? inSymbols : ticks).contains(sign) ? mark : pugi::xml_node();
}
