/*
 * Carries backgrounds, ornaments and the format scheme from a presentation into a theme, and mends
 * whatever in the copies still refers to the source. A copy is put into the theme's tree first and
 * then changed in place: its colours are resolved with the source's theme and written anew, its
 * pictures are brought along and related to the new part, and other relation ids go. m_theme is
 * built once in the constructor and serves all comparisons of colours, while m_brought is handed
 * to each adoption of a picture.
 */
#include "service/cloning/ornaments.h"

#include "service/package/markup.h"

#include <algorithm>

namespace
{

const QString originalMark = "REFSHAPE"; // by which the client finds its full pictures again

pugi::xml_node themeElements(const SlideFile& file, const QString& theme)
{
    return file.root(theme).child("a:themeElements");
}

} // namespace

// Both files are held by reference and must outlive the copier.
OrnamentCopier::OrnamentCopier(const SlideFile& source, SlideFile& theme)
    : m_source(source)
    , m_file(theme)
    , m_theme(theme)
{
}

QString OrnamentCopier::inkOf(const QColor& color) const
{
    // The first match wins: if tx2 and accent1 have the same colour, the answer is tx2. A
    // translucent colour matches none and comes back as "#rrggbb", without its alpha.
    for (const char* name :
         {"tx1", "bg1", "tx2", "bg2", "accent1", "accent2", "accent3", "accent4", "accent5", "accent6"})
        if (color.alpha() == 255 && m_theme.color(name).rgb() == color.rgb())
            return name;
    return color.name();
}

// Makes the copy look the same under another scheme: each colour is resolved with `from` and then
// named by inkOf.
void OrnamentCopier::recolour(const pugi::xml_node& copy, const Theme& from) const
{
    // Scheme colours must go first. The second pass turns fixed colours into names of this theme,
    // which the first pass would wrongly look up in `from`.
    for (const char* name : {"a:schemeClr", "a:srgbClr"})
        for (pugi::xml_node color : descendants(copy, name)) {
            const QString value = color.attribute("val").value();
            // phClr stands for the colour given by whoever refers to the style, so it can't be
            // resolved here. A scheme colour that is the same in both themes stays, together with
            // its modifiers.
            if (value == "phClr" || (is(color, "a:schemeClr") && from.color(value) == m_theme.color(value)))
                continue;
            // Gives colorIn a parent that holds this one colour and no siblings.
            pugi::xml_document alone;
            alone.append_copy(color);
            const QColor resolved = from.colorIn(alone);
            if (!resolved.isValid())
                continue;
            // inkOf matches opaque colours only, so the alpha is taken off here and written back
            // below as a:alpha, in 100000ths.
            QColor opaque = resolved;
            opaque.setAlpha(255);
            pugi::xml_document made;
            pugi::xml_node taken = appendMarkup(made, colorMarkup(inkOf(opaque)));
            if (resolved.alpha() < 255)
                set(taken.append_child("a:alpha"), "val", int(resolved.alphaF() * 100000));
            // The new colour goes in before the old one is removed, so it keeps the place among
            // its siblings.
            color.parent().insert_copy_before(taken, color);
            color.parent().remove_child(color);
        }
}

void OrnamentCopier::bringPictures(const pugi::xml_node& copy, const QString& from, const QString& page)
{
    // A relation id holds only within its own part. Left as it is, it could lead to something else
    // on the new page, so each one is either renewed or removed.
    for (const pugi::xpath_node found : copy.select_nodes(".//@*[starts-with(name(), 'r:')]")) {
        pugi::xml_attribute attribute = found.attribute();
        const QString target = m_source.targetOf(from, attribute.value());
        const bool isPicture = qstrcmp(attribute.name(), "r:embed") == 0 && target.contains("/media/");
        if (isPicture)
            attribute = m_file.relate(page, "image", m_file.adopt(m_source, target, m_brought)).toUtf8().constData();
        else
            found.parent().remove_attribute(attribute);
    }
}

void OrnamentCopier::keepOriginalsMark(const pugi::xml_node& copy, const Ornament& ornament, const QString& page)
{
    pugi::xml_node owner = applicationPart(copy);
    // Read from the ornament itself, since copy() has already taken p:custDataLst out of the copy.
    const pugi::xml_node data = applicationPart(ornament.shape).child("p:custDataLst");
    const QString tags = m_source.targetOf(ornament.part, data.child("p:tags").attribute("r:id").value());
    const pugi::xml_node list = m_source.root(tags);
    if (std::ranges::none_of(list.children(),
                             [](const pugi::xml_node& tag) { return tag.attribute("name").value() == originalMark; }))
        return;
    QMap<QString, QString> ofThisShape; // each has a part of its own
    const QString brought = m_file.adopt(m_source, tags, ofThisShape);
    pugi::xml_node kept = m_file.root(brought);
    // The next sibling is fetched before the tag may be removed, as a removed node can't lead on.
    for (pugi::xml_node tag = kept.first_child(), next; tag; tag = next) {
        next = tag.next_sibling();
        if (tag.attribute("name").value() != originalMark)
            kept.remove_child(tag);
    }
    // The schema wants p:custDataLst before p:extLst.
    pugi::xml_node own = owner.child("p:extLst") ? owner.insert_child_before("p:custDataLst", owner.child("p:extLst"))
                                                 : owner.append_child("p:custDataLst");
    set(own.append_child("p:tags"), "r:id", m_file.relate(page, "tags", brought));
}

// A picture in a place of its layout has the place's outline.
void OrnamentCopier::leavePlace(const pugi::xml_node& copy)
{
    pugi::xml_node properties = copy.child("p:spPr");
    // remove_child both takes the copy out of its place and tells whether it had one. Copies that
    // had none, or that have a geometry of their own, need no outline.
    if (!applicationPart(copy).remove_child("p:ph") || properties.child("a:prstGeom") || properties.child("a:custGeom"))
        return;
    pugi::xml_node outline = properties.insert_child_after("a:prstGeom", properties.child("a:xfrm"));
    set(outline, "prst", "rect");
    outline.append_child("a:avLst");
}

void OrnamentCopier::copyGround(const PageLook& look, const QString& page)
{
    const pugi::xml_node ground = m_source.root(look.groundPart).child("p:cSld").child("p:bg");
    // A source without a background leaves the page's own untouched.
    if (!ground)
        return;
    pugi::xml_node body = m_file.root(page).child("p:cSld");
    body.remove_child("p:bg");
    // p:bg has to be the first child of p:cSld.
    const pugi::xml_node copy = body.prepend_copy(ground);
    recolour(copy, look.theme);
    bringPictures(copy, look.groundPart, page);
}

void OrnamentCopier::copy(const PageLook& look, const QVector<Ornament>& ornaments, const QString& page)
{
    pugi::xml_node tree = m_file.root(page).child("p:cSld").child("p:spTree");
    int id = lastIdIn(tree);
    // Each copy goes right after the one before it, starting behind p:grpSpPr. So they keep their
    // order and come before the page's own shapes, which are painted over them.
    pugi::xml_node last = tree.child("p:grpSpPr");
    for (const Ornament& ornament : ornaments) {
        pugi::xml_node copy = tree.insert_copy_after(ornament.shape, last);
        last = copy;
        // These elements refer to relations of the source. bringPictures would only strip the ids
        // and leave the elements behind, so they go whole.
        for (const char* name : {"a:hlinkClick", "a:hlinkHover", "a:hlinkMouseOver", "p:custDataLst"})
            for (pugi::xml_node reference : descendants(copy, name))
                reference.parent().remove_child(reference);
        // Reaches the members of groups too, because an id may occur only once on a page.
        for (const pugi::xml_node identity : descendants(copy, "p:cNvPr")) {
            set(identity, "id", ++id);
            set(identity, "name", QString("Ornament %1").arg(id));
            pugi::xml_node(identity).remove_attribute("descr");
            pugi::xml_node(identity).remove_attribute("title");
        }
        leavePlace(copy);
        recolour(copy, look.theme);
        bringPictures(copy, ornament.part, page);
        // Must come after bringPictures, which removes each r: attribute that isn't an embedded
        // picture and would take the new tag's id with it.
        keepOriginalsMark(copy, ornament, page);
    }
}

void OrnamentCopier::copyFormats(const QString& sourceTheme)
{
    const QString theme = m_file.target(m_file.master(), "theme");
    const pugi::xml_node formats = themeElements(m_source, sourceTheme).child("a:fmtScheme");
    pugi::xml_node elements = themeElements(m_file, theme);
    if (!formats)
        return;
    const pugi::xml_node copy = elements.insert_copy_before(formats, elements.child("a:fmtScheme"));
    // The copy was put before the old scheme, so the next sibling of that name is the old one.
    elements.remove_child(copy.next_sibling("a:fmtScheme"));
    bringPictures(copy, sourceTheme, theme);
}
