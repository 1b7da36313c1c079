/*
 * Checks that fills, lines, effects, geometry and colour schemes come back equal after being
 * written to XML, and that writing changes only what differs. Properties gives a test a small part
 * with a journal, and the journal's position serves as a count of changes: no edits means that an
 * equal value was left alone. Comparing the raw text also shows the order of the elements. One
 * test only reads, namely the format lists of a theme.
 */
#include "host/drawing/effects.h"
#include "host/drawing/geometry2d.h"
#include "host/drawing/outline.h"
#include "host/drawing/theme.h"
#include "host/package/journal.h"

#include <gtest/gtest.h>

#include <sstream>

using namespace drawing;

namespace
{

// Shape properties in a part of their own.
class Properties
{
public:
    explicit Properties(const std::string& content = {})
        : m_package(package::Package::create())
        , m_journal(*m_package)
        , m_part(m_journal.addPart(QStringLiteral("/ppt/test.xml"), QStringLiteral("application/xml"),
                                   "<p:spPr xmlns:p=\"http://schemas.openxmlformats.org/presentationml/2006/main\" "
                                   "xmlns:a=\"http://schemas.openxmlformats.org/drawingml/2006/main\">" +
                                       content + "</p:spPr>"))
        , m_start(m_journal.position())
    {
    }

    pugi::xml_node node() const { return m_part.root(); }
    package::Part& part() const { return m_part; }
    package::Journal& journal() { return m_journal; }
    // Counts from the end of the construction, so adding the part itself is not an edit.
    int edits() const { return static_cast<int>(m_journal.position() - m_start); }

    std::string text() const
    {
        // Raw output has no indentation or line breaks, so it can be compared with a literal. The
        // enclosing element is left out.
        std::ostringstream text;
        for (const pugi::xml_node child : node().children())
            child.print(text, "", pugi::format_raw);
        return text.str();
    }

private:
    // Members are set up in this order, and it matters: the journal needs the package, the part is
    // added through the journal, and the start is taken once the part is there.
    std::unique_ptr<package::Package> m_package;
    package::Journal m_journal;
    package::Part& m_part;
    package::Journal::Position m_start;
};

// The tests compare text, so each entry has to be spelled just as writing spells it, down to the
// order of the attributes.
constexpr const char* fills[] = {
    "<a:noFill/>",
    "<a:grpFill/>",
    R"(<a:solidFill><a:schemeClr val="accent2"><a:alpha val="40000"/></a:schemeClr></a:solidFill>)",
    R"(<a:pattFill prst="dkUpDiag"><a:fgClr><a:srgbClr val="102030"/></a:fgClr><a:bgClr><a:schemeClr val="bg1"/></a:bgClr></a:pattFill>)",
    R"(<a:gradFill flip="xy" rotWithShape="0"><a:gsLst><a:gs pos="0"><a:srgbClr val="FF0000"/></a:gs><a:gs pos="100000"><a:srgbClr val="0000FF"/></a:gs></a:gsLst><a:lin ang="2700000" scaled="1"/></a:gradFill>)",
    R"(<a:gradFill rotWithShape="1"><a:gsLst><a:gs pos="0"><a:srgbClr val="FF0000"/></a:gs><a:gs pos="33333"><a:srgbClr val="0000FF"/></a:gs></a:gsLst><a:path path="circle"><a:fillToRect r="100000" b="100000"/></a:path><a:tileRect l="-100000" t="-100000"/></a:gradFill>)",
};

PictureAtomPtr picture(QRgb rgb)
{
    QImage image(4, 4, QImage::Format_RGB32);
    image.fill(rgb);
    return PictureAtom::fromImage(image);
}

} // namespace

TEST(Writing, fillsComeBackAsTheyWere)
{
    for (const char* from : fills) {
        for (const char* to : fills) {
            Properties source(to);
            // The old fill stands between the geometry and the line, so the new one has to take
            // its exact place and leave both neighbours alone.
            Properties target(std::string("<a:xfrm/><a:prstGeom prst=\"rect\"/>") + from + "<a:ln/>");
            const Fill fill = Fill::fromElement(Fill::elementIn(source.node()), &source.part());
            fill.writeTo(target.journal(), target.part(), target.node());
            EXPECT_EQ(target.text(), std::string("<a:xfrm/><a:prstGeom prst=\"rect\"/>") + to + "<a:ln/>");
            // Both pointers come from the same array, so comparing them tells whether it is the
            // same entry. Writing a fill over itself must make no edit, and any other fill must
            // make at least one.
            EXPECT_EQ(target.edits() == 0, from == to);
        }
    }
}

TEST(Writing, picturesShareTheirPartAndKeepExtensions)
{
    Properties shape;
    Fill fill = Fill::picture(picture(0xFFFF0000));
    fill.setSourceRectangle({0.1, 0, 0.25, -0.5});
    fill.setTransparency(0.25);
    fill.writeTo(shape.journal(), shape.part(), shape.node());
    EXPECT_EQ(Fill::fromElement(Fill::elementIn(shape.node()), &shape.part()), fill);

    // This handle is used again after later writes, so they have to update the element in place; a
    // new one in its stead would fail the checks below.
    const pugi::xml_node blip = shape.node().child("a:blipFill").child("a:blip");
    // An extension that Fill doesn't know, put in by hand to see that writing leaves it alone.
    shape.journal().setAttribute(shape.journal().ensure(shape.journal().ensure(blip, "a:extLst"), "a:ext"), "uri",
                                 "{other}");
    const size_t parts = shape.part().package().parts().size();
    const int edits = shape.edits();
    fill.writeTo(shape.journal(), shape.part(), shape.node());
    EXPECT_EQ(shape.edits(), edits);
    // Embedding the same picture again has to return the relationship that the fill already uses,
    // without adding a part.
    const QString first = embedPicture(shape.journal(), shape.part(), *fill.blip().blipAtom());
    EXPECT_EQ(first, QString::fromUtf8(blip.attribute("r:embed").value()));
    EXPECT_EQ(shape.part().package().parts().size(), parts);

    const PictureAtomPtr drawing =
        PictureAtom::fromData("<svg xmlns='http://www.w3.org/2000/svg' width='4' height='4'/>");
    fill.mutableBlip().setSvg({drawing, picture(0xFF00FF00)});
    fill.writeTo(shape.journal(), shape.part(), shape.node());
    const Fill read = Fill::fromElement(Fill::elementIn(shape.node()), &shape.part());
    EXPECT_EQ(read, fill);
    EXPECT_EQ(read.blip().svg().getSvgBilpAtom(), drawing);
    EXPECT_TRUE(blip.child("a:extLst").find_child_by_attribute("a:ext", "uri", "{other}"));
    // Without the SVG, writing has to take its extension away as well, or reading would still find
    // the old drawing beside the new picture.
    fill.mutableBlip().setSvg({});
    fill.mutableBlip().setBlipAtom(picture(0xFF00FF00));
    fill.writeTo(shape.journal(), shape.part(), shape.node());
    EXPECT_TRUE(Fill::fromElement(Fill::elementIn(shape.node()), &shape.part()).blip().svg().isNull());
}

TEST(Writing, linesKeepWhatTheyLeaveOpen)
{
    const std::string line =
        R"(<a:ln w="38100" cap="rnd" cmpd="dbl"><a:solidFill><a:srgbClr val="112233"/></a:solidFill><a:prstDash val="lgDashDot"/><a:miter lim="800000"/><a:tailEnd type="stealth" w="lg" len="sm"/></a:ln>)";
    Properties source(line);
    Outline outline = Outline::fromElement(source.node().child("a:ln"), &source.part());
    // Writing a line back to where it was read from must change nothing.
    outline.writeTo(source.journal(), source.part(), source.node());
    EXPECT_EQ(source.edits(), 0);
    Properties target(R"(<a:ln w="1"><a:noFill/><a:round/><a:extLst/></a:ln><a:effectLst/>)");
    outline.writeTo(target.journal(), target.part(), target.node());
    // The target's width, fill and join give way, while its extension list stays last. The 7
    // characters cut off are the closing tag of the line.
    EXPECT_EQ(target.text(), line.substr(0, line.size() - 7) + "<a:extLst/></a:ln><a:effectLst/>");

    // Each round writes over the dash of the one before, so the old value has to be replaced each
    // time.
    for (int type = 1; type <= 12; ++type) {
        outline.setDashType(static_cast<DashType>(type));
        outline.writeTo(source.journal(), source.part(), source.node());
        const Outline read = Outline::fromElement(source.node().child("a:ln"), &source.part());
        EXPECT_EQ(static_cast<int>(read.dashType()), type == 2 ? 11 : type); // both are square dots
    }
    // The temporary part is gone after this statement, so the outline has to hold its values by
    // itself.
    const Outline own = Outline::fromElement(Properties(R"(<a:ln><a:noFill/></a:ln>)").node().child("a:ln"), nullptr);
    // A width that was left open comes from the outline below. The missing fill was stated, so it
    // wins over the solid one and the line stays invisible.
    EXPECT_EQ(own.over(outline).width(), 38100);
    EXPECT_FALSE(own.over(outline).isVisible());
}

TEST(Writing, effectsChangeAloneAndUnknownOnesStay)
{
    const std::string shadow =
        R"(<a:outerShdw blurRad="50800" dist="38100" dir="2700000" algn="tl" rotWithShape="0"><a:prstClr val="black"><a:alpha val="40000"/></a:prstClr></a:outerShdw>)";
    // The blur stands for the effects that EffectList doesn't handle; it has to survive both
    // writes.
    Properties shape("<a:effectLst><a:blur rad=\"5\"/>" + shadow + "</a:effectLst>");
    EffectList effects = *EffectList::readFrom(shape.node());
    effects.writeTo(shape.journal(), shape.node());
    EXPECT_EQ(shape.edits(), 0);
    effects.glow = GlowEffect{Color(Color::Accent1), 63500};
    effects.softEdge = SoftEdgeEffect::ofKind(4);
    effects.reflection = ReflectionEffect();
    effects.writeTo(shape.journal(), shape.node());
    // The new effects are placed around the existing ones in the order that the schema asks for,
    // not appended in the order of setting.
    EXPECT_EQ(shape.text(),
              "<a:effectLst><a:blur rad=\"5\"/><a:glow rad=\"63500\"><a:schemeClr val=\"accent1\"/></a:glow>" + shadow +
                  "<a:reflection/><a:softEdge rad=\"127000\"/></a:effectLst>");
    EXPECT_EQ(EffectList::readFrom(shape.node()), effects);
    EXPECT_EQ(effects.softEdge->kind(), 4);
    // Without an effect list in the XML there is no value at all, which differs from an empty
    // list.
    EXPECT_FALSE(EffectList::readFrom(Properties().node()));
}

TEST(Writing, geometryKeepsItsPlace)
{
    Properties shape("<a:xfrm/><a:solidFill/>");
    Geometry2D rounded("roundRect");
    rounded.setAdjust("adj", 30000);
    rounded.writeTo(shape.journal(), shape.node());
    // The geometry goes between the transform and the fill, though both were there before it.
    EXPECT_EQ(shape.text(),
              "<a:xfrm/><a:prstGeom prst=\"roundRect\"><a:avLst><a:gd name=\"adj\" fmla=\"val 30000\"/></a:avLst>"
              "</a:prstGeom><a:solidFill/>");
    const int edits = shape.edits();
    Geometry2D::readFrom(shape.node()).writeTo(shape.journal(), shape.node());
    EXPECT_EQ(shape.edits(), edits);

    const std::string free =
        R"(<a:custGeom><a:pathLst><a:path w="1" h="1"><a:close/></a:path></a:pathLst></a:custGeom>)";
    // A free geometry has to replace the preset one at the same place, and the next step goes the
    // other way.
    Geometry2D::readFrom(Properties(free).node()).writeTo(shape.journal(), shape.node());
    EXPECT_EQ(shape.text(), "<a:xfrm/>" + free + "<a:solidFill/>");
    Geometry2D("rect").writeTo(shape.journal(), shape.node());
    EXPECT_EQ(shape.text(), "<a:xfrm/><a:prstGeom prst=\"rect\"><a:avLst/></a:prstGeom><a:solidFill/>");
}

TEST(Writing, themesGiveFormatsInTheColourOfTheirUser)
{
    // "phClr" is the placeholder for the colour that the reference brings along. Each list here
    // uses it, so the results show whether it was replaced.
    const Properties theme(
        R"(<a:fmtScheme name="f"><a:fillStyleLst><a:noFill/><a:solidFill><a:schemeClr val="phClr"><a:lumMod val="50000"/></a:schemeClr></a:solidFill></a:fillStyleLst>
        <a:lnStyleLst><a:ln w="6350"><a:solidFill><a:schemeClr val="phClr"/></a:solidFill></a:ln></a:lnStyleLst>
        <a:effectStyleLst><a:effectStyle><a:effectLst><a:glow rad="5"><a:schemeClr val="phClr"/></a:glow></a:effectLst></a:effectStyle></a:effectStyleLst>
        <a:bgFillStyleLst><a:solidFill><a:schemeClr val="phClr"/></a:solidFill></a:bgFillStyleLst></a:fmtScheme>)");
    const ThemeBaseStyles styles = ThemeBaseStyles::read(theme.node(), &theme.part());
    const Color accent(Color::Accent4);
    Color dark = accent;
    dark.setBrightness(-0.5);
    // Index 2 is the second fill, whose luminance of 50 percent makes the accent darker by half,
    // the same as a brightness of -0.5.
    EXPECT_EQ(styles.fill({2, accent}), Fill::solid(dark));
    // Indexes from 1001 on count through the background fills, so this is the first of them.
    EXPECT_EQ(styles.fill({1001, Color(Color::Background1)}), Fill::solid(Color(Color::Background1)));
    EXPECT_EQ(styles.outline({1, accent}).fill(), Fill::solid(accent));
    EXPECT_EQ(styles.effectList({1, accent}).glow->color, accent);
    // Just outside both lists: there are two fills and one background, so 3 and 1002 are the first
    // indexes past their ends.
    for (const int index : {0, 3, 1000, 1002, -1})
        EXPECT_EQ(styles.fill({index, accent}).kind(), FillType::None) << index;
}

TEST(Writing, schemesChangeOnlyWhatDiffers)
{
    Properties theme;
    ThemeColorScheme colors = ThemeColorScheme::standard();
    colors.writeTo(theme.journal(), theme.node());
    EXPECT_EQ(ThemeColorScheme::read(theme.node().child("a:clrScheme")), colors);
    const int edits = theme.edits();
    // An equal scheme must leave the journal where it was.
    colors.writeTo(theme.journal(), theme.node());
    EXPECT_EQ(theme.edits(), edits);
    colors.setColor(Color::Accent3, Color::fromRgb(0xFF445566));
    colors.writeTo(theme.journal(), theme.node());
    EXPECT_EQ(theme.edits(), edits + 2); // the old colour and the new one
    EXPECT_EQ(ThemeColorScheme::read(theme.node().child("a:clrScheme")), colors);
}
