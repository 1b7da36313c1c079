/*
 * Gives a slide the master, layout and theme of another design, and gives a design new colours.
 * `takeMaster` copies the layout with its master into the file, relates the slide to it, and
 * numbers and scales a master that is new there. `standOn` wraps this for a single slide: it first
 * frees the shapes from their old layout and afterwards removes masters without use. The map of
 * adopted parts, handed from call to call, keeps a master from being added and scaled twice.
 */
#include "service/composing/setting/looks.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/package/theme.h"

namespace
{

constexpr unsigned firstMasterId = 2147483648;
constexpr int accents = 6;
constexpr double largestMark = 150; // points

pugi::xml_node schemeOf(const SlideFile& design)
{
    return design.root(design.target(design.master(), "theme")).child("a:themeElements").child("a:clrScheme");
}

void setSchemeColor(const pugi::xml_node& scheme, const QString& name, const QColor& color)
{
    pugi::xml_node entry = scheme.child(("a:" + name).toLatin1().constData());
    entry.remove_children();
    appendMarkup(entry, colorMarkup(color.name()));
}

// Masters and their layouts share one row of numbers.
void addMaster(SlideFile& file, const QString& master)
{
    const QString presentation = file.target("", "officeDocument");
    pugi::xml_node masters = file.root(presentation).child("p:sldMasterIdLst");
    // One below the first number, so that a file without masters starts exactly there. If the
    // highest number in use is 2147483659, the new master gets 2147483660 and its layouts go on
    // from 2147483661.
    unsigned last = firstMasterId - 1;
    for (const pugi::xml_node entry : masters.children()) {
        last = std::max(last, entry.attribute("id").as_uint());
        const pugi::xml_node known = file.root(file.targetOf(presentation, entry.attribute("r:id").value()));
        for (const pugi::xml_node layout : known.child("p:sldLayoutIdLst").children())
            last = std::max(last, layout.attribute("id").as_uint());
    }
    const pugi::xml_node entry = masters.append_child("p:sldMasterId");
    set(entry, "id", ++last);
    set(entry, "r:id", file.relate(presentation, "slideMaster", master));
    // The layouts bring numbers from their own file, which could clash with those in use here.
    for (const pugi::xml_node layout : file.root(master).child("p:sldLayoutIdLst").children())
        set(layout, "id", ++last);
}

} // namespace

// Pairs colours and entries by position; entries beyond the last colour keep what they have, and
// surplus colours are ignored.
void takeScheme(const pugi::xml_node& scheme, const QVector<QColor>& colors)
{
    const QStringList& entries = Theme::schemeNames();
    for (int i = 0; i < std::min(colors.size(), entries.size()); ++i)
        setSchemeColor(scheme, entries[i], colors[i]);
}

// Takes names with or without "#" or "0x" and cuts them to six digits, so "#1F4E79FF" counts as
// "#1F4E79"; what is no colour is skipped. A list at most two short of a full scheme replaces it
// entry by entry. A shorter one is spread over accents, links and tinted grounds, and an empty one
// changes nothing.
void recolour(SlideFile& design, const QStringList& names)
{
    QVector<QColor> colors;
    for (const QString& name : names)
        if (const QColor color('#' + QString(name).remove('#').remove("0x").left(6)); color.isValid())
            colors += color;
    const pugi::xml_node scheme = schemeOf(design);
    if (colors.size() >= Theme::schemeNames().size() - 2)
        return takeScheme(scheme, colors);
    if (colors.isEmpty())
        return;
    const Theme theme(design);
    const QColor ground = theme.color("bg2");
    // Colours repeat when there are fewer than six, with more contrast each time round. With two,
    // accents 1 and 2 ask for `readableContrast`, 3 and 4 for 1.2 more, 5 and 6 for 2.4 more.
    for (int i = 0; i < accents; ++i)
        setSchemeColor(scheme, QString("accent%1").arg(i + 1),
                       shadeFor(colors[i % colors.size()], ground, readableContrast + 1.2 * (i / colors.size())));
    setSchemeColor(scheme, "hlink", shadeFor(colors.first(), ground));
    // The colours of grounds and panels keep their brightness, and take the hue.
    for (const QString& name : theme.isDark() ? QStringList{"dk1", "dk2", "lt2"} : QStringList{"dk2", "lt2"}) {
        const QColor own = theme.color(name);
        // The lower saturation wins, so a nearly grey ground stays nearly grey under a vivid
        // colour.
        const double saturation = std::min(own.hslSaturationF(), colors.first().hslSaturationF());
        setSchemeColor(scheme, name, QColor::fromHslF(colors.first().hslHueF(), saturation, own.lightnessF()).toRgb());
    }
}

void takeMaster(SlideFile& slide, const SlideFile& design, QMap<QString, QString>& adopted)
{
    // Asked before `adopt`, which is given the map to work with.
    const bool isNew = !adopted.contains(design.master());
    const QString layout = slide.adopt(design, design.layout(), adopted);
    // The old layout must go before the new one is related, as a slide has just one. An override
    // of the theme would keep the former colours.
    for (const Relation& relation : slide.relations(slide.slide()))
        if (relation.type == "slideLayout" || relation.type == "themeOverride")
            slide.unrelate(slide.slide(), relation.id);
    slide.relate(slide.slide(), "slideLayout", layout);
    if (isNew) {
        addMaster(slide, slide.master());
        if (const QTransform transform = transformBetween({{}, design.size()}, {{}, slide.size()});
            !transform.isIdentity()) {
            fitPage(slide.root(slide.master()), transform);
            for (const Relation& relation : slide.relations(slide.master()))
                if (relation.type == "slideLayout")
                    fitPage(slide.root(relation.target), transform);
        }
    }

    // The slide's own settings would otherwise hide the new master's shapes, cover its ground or
    // map its colours differently.
    pugi::xml_node root = slide.root(slide.slide());
    root.remove_attribute("showMasterSp");
    root.child("p:cSld").remove_child("p:bg");
    root.child("p:clrMapOvr").remove_children();
    root.child("p:clrMapOvr").append_child("a:masterClrMapping");
}

void standOn(SlideFile& slide, const SlideFile& other)
{
    // Must happen while the old layout is still related, since that is where inherited values come
    // from. Titles and footers are left out and follow the new layout.
    for (const pugi::xml_node shape : shapesIn(slide.shapeTree()))
        if (const QString kind = placeholderKind(shape); kind != "title" && kind != "footer")
            Inheritance(slide, shape).standAlone();
    QMap<QString, QString> adopted;
    takeMaster(slide, other, adopted);
    slide.removeUnusedMasters();
}

void fitShape(const pugi::xml_node& shape, const QTransform& transform)
{
    if (transform.isIdentity())
        return;
    // Letters and lines have one measure only, so they take the smaller factor. From 1280 by 720
    // to 960 by 540 it is 0.75, and a size of 2400 becomes 1800.
    const double scale = std::min(transform.m11(), transform.m22());
    if (frameOf(shape)) {
        const QRectF box = boxOf(shape);
        const pugi::xml_node properties = shape.child("p:spPr");
        const bool isRound = qstrcmp(properties.child("a:prstGeom").attribute("prst").value(), "ellipse") == 0;
        // Where the two factors differ, circles of any size and small square shapes would be
        // stretched; these keep their form.
        const bool keepsForm = isSquare(box) && (isRound || box.width() < largestMark);
        setBox(shape, keepsForm ? mappedInForm(transform, box) : transform.mapRect(box));
    }
    // Nodes without a measure of their own inherit one and are skipped. The floor of 100 keeps
    // values from shrinking to nothing.
    for (const char* name : {"a:rPr", "a:defRPr", "a:endParaRPr", "a:ln"})
        for (const pugi::xml_node node : descendants(shape, name))
            if (const char* measure = is(node, "a:ln") ? "w" : "sz"; node.attribute(measure))
                set(node, measure, std::max(100L, std::lround(node.attribute(measure).as_double() * scale)));
}

void fitPage(const pugi::xml_node& page, const QTransform& transform)
{
    for (const pugi::xml_node shape : shapesIn(page.child("p:cSld").child("p:spTree")))
        fitShape(shape, transform);
    // The master's text styles have no frame, so only their letter sizes and lines are scaled.
    fitShape(page.child("p:txStyles"), transform);
}
