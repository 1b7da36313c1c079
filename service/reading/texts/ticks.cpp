/*
 * Tells bullets that carry a meaning from mere decoration, by the character and its font. tickOf
 * gives back the node of the bullet itself, or a null node.
 */
#include "service/reading/texts/ticks.h"

#include <QString>

#include <algorithm>

bool isTick(const QString& sign)
{
    static const QString ticks = "□☐☑☒✓✔✗✘❏❑❒◻";
    return sign.size() == 1 && ticks.contains(sign);
}

// For and against: a dash is a minus only where there is a plus.
static bool weighs(const pugi::xml_node& paragraph, const QString& sign)
{
    static const QString dashes = "-–−—";
    const auto isPlus = [](const pugi::xml_node& one) {
        return QString(one.child("a:pPr").child("a:buChar").attribute("char").value()) == "+";
    };
    // The paragraph is among its own siblings, which does no harm: its sign is a dash here, not a
    // plus.
    const pugi::xml_object_range siblings = paragraph.parent().children("a:p");
    return sign == "+" ||
           (sign.size() == 1 && dashes.contains(sign) && std::any_of(siblings.begin(), siblings.end(), isPlus));
}

pugi::xml_node tickOf(const pugi::xml_node& paragraph)
{
    // In Wingdings these letters are drawn as boxes, checks and crosses; in other fonts they are
    // letters.
    static const QString inSymbols = "oqxüûþý¨";
    // Missing nodes read as empty text, so a paragraph without a bullet ends as null.
    const pugi::xml_node own = paragraph.child("a:pPr"), mark = own.child("a:buChar");
    const QString sign = mark.attribute("char").value();
    const bool isSymbol = QString(own.child("a:buFont").attribute("typeface").value()).startsWith("Wingdings");
    const bool speaks =
        isSymbol ? sign.size() == 1 && inSymbols.contains(sign) : isTick(sign) || weighs(paragraph, sign);
    return speaks ? mark : pugi::xml_node();
}
