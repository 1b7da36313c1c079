/*
 * Writes the new names into the font scheme of each slide's theme, then turns the faces that
 * slides, layouts, masters, charts and diagram drawings name for themselves into references to it,
 * such as +mn-lt. Headings point at the major font and the rest at the minor one. The four names
 * work separately: an empty one leaves its entry in the theme and the faces it would govern as
 * they are.
 */
#include "service/decks/deckfonts.h"

#include "service/package/markup.h"
#include "service/reading/slidecontent.h"

#include <QRegularExpression>
#include <QSet>

namespace
{

bool isForSymbols(const QString& face)
{
    static const QRegularExpression names("wingdings|webdings|symbol|dingbat|icon|awesome|emoji|math",
                                          QRegularExpression::CaseInsensitiveOption);
    return face.contains(names);
}

// Climbs from the letters to the nearest p:sp or p:titleStyle. The search for "itle" finds title
// and ctrTitle, but subTitle too, which the test for "sub" takes out again. Letters with neither
// above them, such as those of a chart, count as text.
bool isTitle(pugi::xml_node letters)
{
    for (; letters; letters = letters.parent()) {
        if (is(letters, "p:titleStyle"))
            return true;
        if (is(letters, "p:sp"))
            return QString(placeholderOf(letters).attribute("type").value()).contains("itle", Qt::CaseInsensitive) &&
                   !QString(placeholderOf(letters).attribute("type").value()).startsWith("sub");
    }
    return false;
}

void followTheme(const pugi::xml_node& page, const char* element, const char* script, bool hasHeading, bool hasText)
{
    for (const pugi::xml_node face : descendants(page, element)) {
        const QString name = face.attribute("typeface").value();
        const bool isHeading = isTitle(face);
        if (name.startsWith('+') || name.isEmpty() || isForSymbols(name) || isMonospaced(name) ||
            !(isHeading ? hasHeading : hasText))
            continue;
        set(face, "typeface", QString(isHeading ? "+mj-%1" : "+mn-%1").arg(script));
        // These describe the face that was named before and would contradict the reference.
        for (const char* trait : {"panose", "pitchFamily", "charset"})
            pugi::xml_node(face).remove_attribute(trait);
    }
}

void setThemeFont(const pugi::xml_node& list, const char* element, const QString& name)
{
    if (!name.isEmpty())
        set(list.child(element), "typeface", name);
}

} // namespace

void changeFonts(SlideFile& deck, const DeckFonts& fonts)
{
    // A set, since slides share layouts and masters and one pass over each is enough.
    QSet<QString> pages;
    for (const QString& slide : deck.slides()) {
        const QString layout = deck.target(slide, "slideLayout");
        const QString master = deck.target(layout, "slideMaster");
        pages += {slide, layout, master};
        for (const Relation& relation : deck.relations(slide))
            if (relation.type == "chart" || relation.type == "diagramDrawing")
                pages += relation.target;
        const pugi::xml_node scheme =
            deck.root(deck.target(master, "theme")).child("a:themeElements").child("a:fontScheme");
        setThemeFont(scheme.child("a:majorFont"), "a:latin", fonts.headingLatin);
        setThemeFont(scheme.child("a:majorFont"), "a:ea", fonts.headingEastAsian);
        setThemeFont(scheme.child("a:minorFont"), "a:latin", fonts.textLatin);
        setThemeFont(scheme.child("a:minorFont"), "a:ea", fonts.textEastAsian);
    }
    for (const QString& page : qAsConst(pages)) {
        followTheme(deck.root(page), "a:latin", "lt", !fonts.headingLatin.isEmpty(), !fonts.textLatin.isEmpty());
        followTheme(deck.root(page), "a:ea", "ea", !fonts.headingEastAsian.isEmpty(), !fonts.textEastAsian.isEmpty());
    }
}
