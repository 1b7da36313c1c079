/*
 * Supplies table styles that are asked for by id, without needing their definition from the
 * document. A table of constants pairs ids with a family, which fixes the layout, and a theme
 * colour. On request the entry is turned into the text of an a:tblStyle, put together from small
 * helpers that return pieces of XML, then parsed and kept for later calls. Two further lookups go
 * through the same table to name the colour of a style and to find its sibling in another colour.
 * Colours are scheme names throughout, so the look follows the theme.
 */
#include "host/drawing/builtintablestyles.h"

#include <QHash>

#include <algorithm>
#include <memory>
#include <unordered_map>

namespace objtable
{

namespace
{

// A layout without its colours. A new family needs a case in contentOf, or its styles come out
// empty.
enum class Family {
    NoGrid,
    Grid,
    Themed1,
    Themed2,
    Light1,
    Light2,
    Light3,
    Medium1,
    Medium2,
    Medium3,
    Medium4,
    Dark1,
    Dark2,
};

struct BuiltIn {
    const char* id;
    Family family;
    const char* color;            // what the style is painted in; "dk1" for the ones without an accent
    const char* second = nullptr; // of the header, where it has one of its own
};

// Ids are in capitals because lookups compare them with toUpper() of the argument. Styles without
// an accent are entered as tx1 up to Light3 and as dk1 from Medium1 on; builtInTableStyleIn
// compares these names literally. Just the Dark2 rows set the second colour.
constexpr BuiltIn builtIns[] = {
    {"{2D5ABB26-0587-4C30-8999-92F81FD0307C}", Family::NoGrid, "tx1"},
    {"{5940675A-B579-460E-94D1-54222C63F5DA}", Family::Grid, "tx1"},
    {"{3C2FFA5D-87B4-456A-9821-1D502468CF0F}", Family::Themed1, "accent1"},
    {"{284E427A-3D55-4303-BF80-6455036E1DE7}", Family::Themed1, "accent2"},
    {"{69C7853C-536D-4A76-A0AE-DD22124D55A5}", Family::Themed1, "accent3"},
    {"{775DCB02-9BB8-47FD-8907-85C794F793BA}", Family::Themed1, "accent4"},
    {"{35758FB7-9AC5-4552-8A53-C91805E547FA}", Family::Themed1, "accent5"},
    {"{08FB837D-C827-4EFA-A057-4D05807E0F7C}", Family::Themed1, "accent6"},
    {"{D113A9D2-9D6B-4929-AA2D-F23B5EE8CBE7}", Family::Themed2, "accent1"},
    {"{18603FDC-E32A-4AB5-989C-0864C3EAD2B8}", Family::Themed2, "accent2"},
    {"{306799F8-075E-4A3A-A7F6-7FBC6576F1A4}", Family::Themed2, "accent3"},
    {"{E269D01E-BC32-4049-B463-5C60D7B0CCD2}", Family::Themed2, "accent4"},
    {"{327F97BB-C833-4FB7-BDE5-3F7075034690}", Family::Themed2, "accent5"},
    {"{638B1855-1B75-4FBE-930C-398BA8C253C6}", Family::Themed2, "accent6"},
    {"{3B4B98B0-60AC-42C2-AFA5-B58CD77FA1E5}", Family::Light1, "accent1"},
    {"{0E3FDE45-AF77-4B5C-9715-49D594BDF05E}", Family::Light1, "accent2"},
    {"{C083E6E3-FA7D-4D7B-A595-EF9225AFEA82}", Family::Light1, "accent3"},
    {"{D27102A9-8310-4765-A935-A1911B00CA55}", Family::Light1, "accent4"},
    {"{5FD0F851-EC5A-4D38-B0AD-8093EC10F338}", Family::Light1, "accent5"},
    {"{68D230F3-CF80-4859-8CE7-A43EE81993B5}", Family::Light1, "accent6"},
    {"{7E9639D4-E3E2-4D34-9284-5A2195B3D0D7}", Family::Light2, "tx1"},
    {"{69012ECD-51FC-41F1-AA8D-1B2483CD663E}", Family::Light2, "accent1"},
    {"{72833802-FEF1-4C79-8D5D-14CF1EAF98D9}", Family::Light2, "accent2"},
    {"{F2DE63D5-997A-4646-A377-4702673A728D}", Family::Light2, "accent3"},
    {"{17292A2E-F333-43FB-9621-5CBBE7FDCDCB}", Family::Light2, "accent4"},
    {"{5A111915-BE36-4E01-A7E5-04B1672EAD32}", Family::Light2, "accent5"},
    {"{912C8C85-51F0-491E-9774-3900AFEF0FD7}", Family::Light2, "accent6"},
    {"{616DA210-FB5B-4158-B5E0-FEB733F419BA}", Family::Light3, "tx1"},
    {"{BC89EF96-8CEA-46FF-86C4-4CE0E7609802}", Family::Light3, "accent1"},
    {"{5DA37D80-6434-44D0-A028-1B22A696006F}", Family::Light3, "accent2"},
    {"{8799B23B-EC83-4686-B30A-512413B5E67A}", Family::Light3, "accent3"},
    {"{ED083AE6-46FA-4A59-8FB0-9F97EB10719F}", Family::Light3, "accent4"},
    {"{BDBED569-4797-4DF1-A0F4-6AAB3CD982D8}", Family::Light3, "accent5"},
    {"{E8B1032C-EA38-4F05-BA0D-38AFFFC7BED3}", Family::Light3, "accent6"},
    {"{793D81CF-94F2-401A-BA57-92F5A7B2D0C5}", Family::Medium1, "dk1"},
    {"{B301B821-A1FF-4177-AEE7-76D212191A09}", Family::Medium1, "accent1"},
    {"{9DCAF9ED-07DC-4A11-8D7F-57B35C25682E}", Family::Medium1, "accent2"},
    {"{1FECB4D8-DB02-4DC6-A0A2-4F2EBAE1DC90}", Family::Medium1, "accent3"},
    {"{1E171933-4619-4E11-9A3F-F7608DF75F80}", Family::Medium1, "accent4"},
    {"{FABFCF23-3B69-468F-B69F-88F6DE6A72F2}", Family::Medium1, "accent5"},
    {"{10A1B5D5-9B99-4C35-A422-299274C87663}", Family::Medium1, "accent6"},
    {"{073A0DAA-6AF3-43AB-8588-CEC1D06C72B9}", Family::Medium2, "dk1"},
    {"{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}", Family::Medium2, "accent1"},
    {"{21E4AEA4-8DFA-4A89-87EB-49C32662AFE0}", Family::Medium2, "accent2"},
    {"{F5AB1C69-6EDB-4FF4-983F-18BD219EF322}", Family::Medium2, "accent3"},
    {"{00A15C55-8517-42AA-B614-E9B94910E393}", Family::Medium2, "accent4"},
    {"{7DF18680-E054-41AD-8BC1-D1AEF772440D}", Family::Medium2, "accent5"},
    {"{93296810-A885-4BE3-A3E7-6D5BEEA58F35}", Family::Medium2, "accent6"},
    {"{8EC20E35-A176-4012-BC5E-935CFFF8708E}", Family::Medium3, "dk1"},
    {"{6E25E649-3F16-4E02-A733-19D2CDBF48F0}", Family::Medium3, "accent1"},
    {"{85BE263C-DBD7-4A20-BB59-AAB30ACAA65A}", Family::Medium3, "accent2"},
    {"{EB344D84-9AFB-497E-A393-DC336BA19D2E}", Family::Medium3, "accent3"},
    {"{EB9631B5-78F2-41C9-869B-9F39066F8104}", Family::Medium3, "accent4"},
    {"{74C1A8A3-306A-4EB7-A6B1-4F7E0EB9C5D6}", Family::Medium3, "accent5"},
    {"{2A488322-F2BA-4B5B-9748-0D474271808F}", Family::Medium3, "accent6"},
    {"{D7AC3CCA-C797-4891-BE02-D94E43425B78}", Family::Medium4, "dk1"},
    {"{69CF1AB2-1976-4502-BF36-3FF5EA218861}", Family::Medium4, "accent1"},
    {"{8A107856-5554-42FB-B03E-39F5DBC370BA}", Family::Medium4, "accent2"},
    {"{0505E3EF-67EA-436B-97B2-0124C06EBD24}", Family::Medium4, "accent3"},
    {"{C4B1156A-380E-4F78-BDF5-A606A8083BF9}", Family::Medium4, "accent4"},
    {"{22838BEF-8BB2-4498-84A7-C5851F593DF1}", Family::Medium4, "accent5"},
    {"{16D9F66E-5EB9-4882-86FB-DCBF35E3C3E4}", Family::Medium4, "accent6"},
    {"{E8034E78-7F5D-4C2E-B375-FC64B27BC917}", Family::Dark1, "dk1"},
    {"{125E5076-3810-47DD-B79F-674D7AD40C01}", Family::Dark1, "accent1"},
    {"{37CE84F3-28C3-443E-9E96-99CF82512B78}", Family::Dark1, "accent2"},
    {"{D03447BB-5D67-496B-8E87-E561075AD55C}", Family::Dark1, "accent3"},
    {"{E929F9F4-4A8F-4326-A1B4-22849713DDAB}", Family::Dark1, "accent4"},
    {"{8FD4443E-F989-4FC4-A0C8-D5A2AF1F390B}", Family::Dark1, "accent5"},
    {"{AF606853-7671-496A-8E4F-DF71F8EC918B}", Family::Dark1, "accent6"},
    {"{5202B0CA-FC54-4496-8BCA-5EF66A818D29}", Family::Dark2, "dk1", "dk1"},
    {"{0660B408-B3CF-4A94-85FC-2B1E0A45F4A2}", Family::Dark2, "accent1", "accent2"},
    {"{91EBBBCC-DAD2-459C-BE2E-F6DE35CF9A28}", Family::Dark2, "accent3", "accent4"},
    {"{46F890A9-2807-4EBB-B81D-B2AA78EC7F39}", Family::Dark2, "accent5", "accent6"},
};

// --- pieces of a style ---

QByteArray color(const QByteArray& name, const char* change = nullptr, int percent = 0)
{
    // Without a change the percent is ignored. Otherwise it is written in thousandths of a
    // percent, so color("accent1", "alpha", 40) gives an a:alpha of 40000.
    if (!change)
        return "<a:schemeClr val=\"" + name + "\"/>";
    return "<a:schemeClr val=\"" + name + "\"><a:" + change + " val=\"" + QByteArray::number(percent * 1000) +
           "\"/></a:schemeClr>";
}

QByteArray tint(const QByteArray& name, int percent)
{
    return color(name, "tint", percent);
}

QByteArray fill(const QByteArray& color)
{
    return "<a:fill><a:solidFill>" + color + "</a:solidFill></a:fill>";
}

// Not the same as an empty fill argument: this states that the cell is see-through, while an empty
// one leaves the fill unsaid, open to other parts of the style.
const QByteArray noFill = "<a:fill><a:noFill/></a:fill>";

// Widths are in EMU, 12700 to a point, so these are 1, 2, 3 and 4 points.
constexpr int thin = 12700;
constexpr int medium = 25400;
constexpr int thick = 38100;
constexpr int twice = 50800; // a double line

// The width also picks the kind of line: 50800 gives "dbl", other widths "sng". A single line of 4
// points cannot be made this way.
QByteArray line(int width, const QByteArray& color)
{
    return "<a:ln w=\"" + QByteArray::number(width) + "\" cmpd=\"" + (width == twice ? "dbl" : "sng") +
           "\"><a:solidFill>" + color + "</a:solidFill></a:ln>";
}

// idx chooses a line from the theme, which then sets width and dash; the colour given here is used
// with it.
QByteArray themeLine(int index, const QByteArray& color)
{
    return "<a:lnRef idx=\"" + QByteArray::number(index) + "\">" + color + "</a:lnRef>";
}

QByteArray borders(std::initializer_list<const char*> edges, const QByteArray& line)
{
    QByteArray xml;
    for (const char* edge : edges)
        xml += QByteArray("<a:") + edge + ">" + line + "</a:" + edge + ">";
    return xml;
}

QByteArray allBorders(const QByteArray& line)
{
    return borders({"left", "right", "top", "bottom", "insideH", "insideV"}, line);
}

QByteArray frame(const QByteArray& line)
{
    return borders({"left", "right", "top", "bottom"}, line);
}

QByteArray text(const QByteArray& colorName, bool bold = false)
{
    return QByteArray("<a:tcTxStyle") + (bold ? " b=\"on\"" : "") + "><a:fontRef idx=\"minor\"/>" + color(colorName) +
           "</a:tcTxStyle>";
}

// Names no colour, so the text keeps the one that another part gives it, such as wholeTbl.
const QByteArray boldText = "<a:tcTxStyle b=\"on\"/>";

// The text style comes before the cell style, and borders before the fill, as the schema orders
// them. Empty arguments leave nothing behind but an empty a:tcBdr.
QByteArray part(const char* name, const QByteArray& text, const QByteArray& borders, const QByteArray& fill)
{
    return QByteArray("<a:") + name + ">" + text + "<a:tcStyle><a:tcBdr>" + borders + "</a:tcBdr>" + fill +
           "</a:tcStyle></a:" + name + ">";
}

// Just the odd bands are painted; the ones between show the wholeTbl fill.
QByteArray bands(const QByteArray& fill)
{
    return part("band1H", {}, {}, fill) + part("band1V", {}, {}, fill);
}

QByteArray outerColumns(const QByteArray& text, const QByteArray& fill = {})
{
    return part("lastCol", text, {}, fill) + part("firstCol", text, {}, fill);
}

// Parts are joined in the order of the schema: background, wholeTbl, bands, columns, lastRow, its
// corner cells, firstRow. A new part has to go in at its place in that order.
QByteArray contentOf(const BuiltIn& style)
{
    const QByteArray own = style.color;
    const QByteArray ownLine = line(thin, color(own));
    switch (style.family) {
    case Family::NoGrid:
        return part("wholeTbl", text("tx1"), {}, noFill);
    case Family::Grid:
        return part("wholeTbl", text("tx1"), allBorders(ownLine), noFill);
    case Family::Themed1:
        return part("wholeTbl", text("dk1"), allBorders(themeLine(1, color(own))), noFill) +
               bands(fill(color(own, "alpha", 40))) + outerColumns(boldText) +
               part("lastRow", boldText, borders({"top"}, themeLine(2, color(own))), noFill) +
               part("firstRow", text("lt1", true), borders({"bottom"}, themeLine(2, color("lt1"))), fill(color(own)));
    case Family::Themed2:
        // The colour lies on the table background, and the cells have no fill so that it shows
        // through; an opaque wholeTbl fill would hide it. The stripes lighten it with lt1 at 20
        // percent alpha.
        return "<a:tblBg><a:fillRef idx=\"3\">" + color(own) + "</a:fillRef></a:tblBg>" +
               part("wholeTbl", text("lt1"), frame(themeLine(1, tint(own, 50))), noFill) +
               bands(fill(color("lt1", "alpha", 20))) +
               part("lastCol", boldText, borders({"left"}, themeLine(2, color("lt1"))), {}) +
               part("firstCol", boldText, borders({"right"}, themeLine(2, color("lt1"))), {}) +
               part("lastRow", boldText, borders({"top"}, themeLine(2, color("lt1"))), noFill) +
               part("firstRow", boldText, borders({"bottom"}, themeLine(3, color("lt1"))), noFill);
    case Family::Light1:
        return part("wholeTbl", text("tx1"), borders({"top", "bottom"}, ownLine), noFill) +
               bands(fill(color(own, "alpha", 20))) + outerColumns(boldText) +
               part("lastRow", boldText, borders({"top"}, ownLine), noFill) +
               part("firstRow", boldText, borders({"bottom"}, ownLine), noFill);
    case Family::Light2:
        // The top and bottom lines of band1H also bound the rows between, so there is no band2H;
        // the columns have lines in both bands.
        return part("wholeTbl", text("tx1"), frame(themeLine(1, color(own))), {}) +
               part("band1H", {}, borders({"top", "bottom"}, themeLine(1, color(own))), {}) +
               part("band1V", {}, borders({"left", "right"}, themeLine(1, color(own))), {}) +
               part("band2V", {}, borders({"left", "right"}, themeLine(1, color(own))), {}) + outerColumns(boldText) +
               part("lastRow", boldText, borders({"top"}, line(twice, color(own))), {}) +
               part("firstRow", text("bg1", true), {}, "<a:fillRef idx=\"1\">" + color(own) + "</a:fillRef>");
    case Family::Light3:
        return part("wholeTbl", text("tx1"), allBorders(ownLine), noFill) + bands(fill(color(own, "alpha", 20))) +
               outerColumns(boldText) + part("lastRow", boldText, borders({"top"}, line(twice, color(own))), noFill) +
               part("firstRow", text(own, true), borders({"bottom"}, line(medium, color(own))), noFill);
    case Family::Medium1:
        return part("wholeTbl", text("dk1"), borders({"left", "right", "top", "bottom", "insideH"}, ownLine),
                    fill(color("lt1"))) +
               bands(fill(tint(own, 20))) + outerColumns(boldText) +
               part("lastRow", boldText, borders({"top"}, line(twice, color(own))), fill(color("lt1"))) +
               part("firstRow", text("lt1", true), {}, fill(color(own)));
    case Family::Medium2:
        // Body at 20 and stripes at 40 percent tint, with lt1 lines between the cells. The full
        // colour is kept for header, total row and outer columns, so these need lt1 text.
        return part("wholeTbl", text("dk1"), allBorders(line(thin, color("lt1"))), fill(tint(own, 20))) +
               bands(fill(tint(own, 40))) + outerColumns(text("lt1", true), fill(color(own))) +
               part("lastRow", text("lt1", true), borders({"top"}, line(thick, color("lt1"))), fill(color(own))) +
               part("firstRow", text("lt1", true), borders({"bottom"}, line(thick, color("lt1"))), fill(color(own)));
    case Family::Medium3:
        // Lines and stripes are dk1 whatever the accent. Outer columns set lt1 text and lastRow
        // sets an lt1 fill, so at the two corners where they meet the text would be light on
        // light; seCell and swCell put it back to dk1.
        return part("wholeTbl", text("dk1"), borders({"top", "bottom"}, line(medium, color("dk1"))),
                    fill(color("lt1"))) +
               bands(fill(tint("dk1", 20))) + outerColumns(text("lt1", true), fill(color(own))) +
               part("lastRow", boldText, borders({"top"}, line(twice, color("dk1"))), fill(color("lt1"))) +
               part("seCell", text("dk1", true), {}, {}) + part("swCell", text("dk1", true), {}, {}) +
               part("firstRow", text("lt1", true), borders({"bottom"}, line(medium, color("dk1"))), fill(color(own)));
    case Family::Medium4:
        // The header has the same 20 percent tint as the body and stands out by bold text in the
        // own colour alone.
        return part("wholeTbl", text("dk1"), allBorders(ownLine), fill(tint(own, 20))) + bands(fill(tint(own, 40))) +
               outerColumns(boldText) +
               part("lastRow", boldText, borders({"top"}, line(medium, color(own))), fill(tint(own, 20))) +
               part("firstRow", text(own, true), {}, fill(tint(own, 20)));
    case Family::Dark1: {
        // A dark colour can hardly be shaded further, so the dk1 style is built from tints and the
        // accent ones from shades. For dk1 the steps are 20 for the body, 40 for stripes, 60 for
        // columns and total. An accent has the full colour, then shade 60 for stripes and columns
        // and 40 for the total, where less is darker.
        const bool neutral = own == "dk1";
        const QByteArray band = neutral ? tint(own, 40) : color(own, "shade", 60);
        const QByteArray column = neutral ? tint(own, 60) : color(own, "shade", 60);
        const QByteArray total = neutral ? tint(own, 60) : color(own, "shade", 40);
        const QByteArray white = line(medium, color("lt1"));
        return part("wholeTbl", text(neutral ? "dk1" : "lt1"), {}, fill(neutral ? tint(own, 20) : color(own))) +
               bands(fill(band)) + part("lastCol", text("lt1", true), borders({"left"}, white), fill(column)) +
               part("firstCol", text("lt1", true), borders({"right"}, white), fill(column)) +
               part("lastRow", text("lt1", true), borders({"top"}, white), fill(total)) +
               part("firstRow", text("lt1", true), borders({"bottom"}, white), fill(color("dk1")));
    }
    case Family::Dark2:
        // The header takes the second colour, which a Dark2 entry therefore has to set: the
        // accent1 style has an accent2 header. A null there would give a scheme colour with an
        // empty name.
        return part("wholeTbl", text("dk1"), {}, fill(tint(own, 20))) + bands(fill(tint(own, 40))) +
               outerColumns(boldText) +
               part("lastRow", boldText, borders({"top"}, line(twice, color("dk1"))), fill(tint(own, 20))) +
               part("firstRow", text("lt1", true), {}, fill(color(style.second)));
    }
    return {};
}

// Null for an unknown id and for styles with a header colour of their own, which have no single
// colour to name or swap; this also rules out the Dark2 entry with dk1 twice. The pointer leads
// into the constant table, so it stays valid.
const BuiltIn* inOneColor(const QByteArray& id)
{
    const auto style = std::ranges::find_if(builtIns, [&](const BuiltIn& one) { return id.toUpper() == one.id; });
    return style != std::end(builtIns) && !style->second ? style : nullptr;
}

} // namespace

QByteArray builtInTableColor(const QByteArray& id)
{
    const BuiltIn* style = inOneColor(id);
    return style ? QByteArray(style->color) : QByteArray();
}

// Keeps the family and changes the colour: the Medium2 id of accent1 with "accent3" gives the
// Medium2 id of accent3. Empty if the family has no such entry, as with "dk1" for Light1 or "tx1"
// for Medium2.
QByteArray builtInTableStyleIn(const QByteArray& color, const QByteArray& id)
{
    const BuiltIn* style = inOneColor(id);
    // style is tested first in the predicate, so for an unknown id nothing matches and the null is
    // not dereferenced.
    const auto other = std::ranges::find_if(
        builtIns, [&](const BuiltIn& one) { return style && one.family == style->family && color == one.color; });
    return other != std::end(builtIns) ? QByteArray(other->id) : QByteArray();
}

pugi::xml_node builtInTableStyle(const QByteArray& id)
{
    // A node is a handle into its document, so the documents are kept here and never taken out.
    // Callers with the same id share one tree, and a change through the node would show up for all
    // of them. shared_ptr is needed because QHash copies its values and an xml_document cannot be
    // copied.
    static QHash<QByteArray, std::shared_ptr<pugi::xml_document>> made;
    const QByteArray wanted = id.toUpper();
    if (const auto known = made.constFind(wanted); known != made.constEnd())
        return (*known)->document_element();
    for (const BuiltIn& style : builtIns) {
        if (wanted != style.id)
            continue;
        const auto tree = std::make_shared<pugi::xml_document>();
        // load_string copies the text, so the temporary may go. The a: prefix is declared nowhere,
        // which pugixml accepts because it does not resolve namespaces.
        tree->load_string(QByteArray("<a:tblStyle>" + contentOf(style) + "</a:tblStyle>").constData());
        made.insert(wanted, tree);
        return tree->document_element();
    }
    return {};
}

} // namespace objtable
