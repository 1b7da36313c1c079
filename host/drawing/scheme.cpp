/*
 * Holds a theme's colours and fonts as values and moves them to and from XML. read builds a value
 * from a node, write fills an empty element of a plain tree, and writeTo changes an existing tree
 * through the journal, leaving equal parts alone. For drawing, SchemeColorInterpreter leads a slot
 * through SchemeColorMapping and looks up the result in ThemeColorScheme. Slots 0 to 11 are the
 * scheme's own colours and 12 to 15 the names for background and text; the name tables are indexed
 * by slot, so their order must agree.
 */
#include "host/drawing/scheme.h"

#include "host/drawing/elements.h"
#include "host/package/journal.h"

namespace drawing
{

namespace
{

constexpr const char* colorNames[] = {"a:dk1",     "a:lt1",     "a:dk2",     "a:lt2",     "a:accent1", "a:accent2",
                                      "a:accent3", "a:accent4", "a:accent5", "a:accent6", "a:hlink",   "a:folHlink"};

// The same twelve without prefix, as they stand in the values of the mapping's attributes.
constexpr const char* slotNames[] = {"dk1",     "lt1",     "dk2",     "lt2",     "accent1", "accent2",
                                     "accent3", "accent4", "accent5", "accent6", "hlink",   "folHlink"};

// The mapping's attributes by slot.
constexpr const char* mappingNames[] = {nullptr,   nullptr,   nullptr,   nullptr,   "accent1", "accent2",
                                        "accent3", "accent4", "accent5", "accent6", "hlink",   "folHlink",
                                        "bg1",     "tx1",     "bg2",     "tx2"};

// Numbers of online fonts are an addition of ours; other readers pass over it.
constexpr const char fontIdExtension[] = "{6B1D2B7E-0C0A-4E5B-9A64-3C8A51D2F0B7}";

QString text(pugi::xml_attribute attribute)
{
    return QString::fromUtf8(attribute.value());
}

// Appends without looking for an attribute of that name, so the node must be a fresh one.
void setText(pugi::xml_node node, const char* name, const QString& value)
{
    node.append_attribute(name) = value.toUtf8().constData();
}

} // namespace

SchemeColorMapping SchemeColorMapping::dark()
{
    // Starts out as the light mapping; accents and links keep leading to themselves.
    SchemeColorMapping mapping;
    mapping.setMapping(Color::Background1, Color::Dark1);
    mapping.setMapping(Color::Text1, Color::Light1);
    mapping.setMapping(Color::Background2, Color::Dark2);
    mapping.setMapping(Color::Text2, Color::Light2);
    return mapping;
}

int SchemeColorMapping::mapColor(int slot) const
{
    return slot >= 0 && slot < static_cast<int>(m_to.size()) ? m_to[slot] : slot;
}

void SchemeColorMapping::setMapping(int slot, int to)
{
    // Other pairs are ignored. So the first four slots keep leading to themselves, and each target
    // remains a valid index into slotNames, which writeTo relies on.
    if (slot >= Color::Accent1 && slot <= Color::Text2 && to >= Color::Dark1 && to <= Color::FollowedLink)
        m_to[slot] = to;
}

SchemeColorMapping SchemeColorMapping::read(pugi::xml_node node)
{
    SchemeColorMapping mapping;
    // Where the lookup ends in −1, setMapping refuses it and the slot keeps its default from the
    // light mapping.
    for (int slot = Color::Accent1; slot <= Color::Text2; ++slot)
        mapping.setMapping(slot, placeOf(slotNames, node.attribute(mappingNames[slot]).value(), -1));
    return mapping;
}

void SchemeColorMapping::writeTo(package::Journal& journal, pugi::xml_node node) const
{
    // Slots in the order their attributes are written: background and text first, then accents and
    // links. Slots 0 to 3 must stay out, as their entries in mappingNames are null.
    static constexpr int order[] = {12, 13, 14, 15, 4, 5, 6, 7, 8, 9, 10, 11};
    for (const int slot : order)
        journal.setAttribute(node, mappingNames[slot], slotNames[m_to[slot]]);
}

const ThemeColorScheme& ThemeColorScheme::standard()
{
    // Built on the first call and kept until the program ends, so the reference may be held.
    static const ThemeColorScheme scheme = [] {
        ThemeColorScheme result;
        result.setName(QStringLiteral("Zavuri"));
        // The colours follow in slot order: black for dk1, white for lt1, and so on to folHlink.
        int slot = 0;
        for (const QRgb rgb : {0x000000, 0xFFFFFF, 0x22364D, 0xE9EDF2, 0x2E6BD6, 0xEF7B2D, 0x2F9E78, 0xF2B233, 0x8357C9,
                               0xD6476B, 0x1C63C4, 0x76489E})
            result.setColor(slot++, Color::fromRgb(rgb));
        return result;
    }();
    return scheme;
}

Color ThemeColorScheme::getColor(int slot, const SchemeColorMapping& mapping) const
{
    // Only slots from 12 up are mapped here: 12 leads to 1 in the light mapping. Accents are
    // looked up directly, and a caller who wants them mapped does that first, as schemeColor does.
    const int own = slot >= Color::Background1 ? mapping.mapColor(slot) : slot;
    return own >= 0 && own < m_colors.size() ? m_colors[own] : Color();
}

void ThemeColorScheme::setColor(int slot, const Color& color)
{
    if (slot < 0 || slot >= fullCount)
        return;
    // Grows only as far as needed and fills skipped slots with default colours, so the count is
    // the highest slot set plus one.
    if (slot >= m_colors.size())
        m_colors.resize(slot + 1);
    m_colors[slot] = color;
}

ThemeColorScheme ThemeColorScheme::read(pugi::xml_node clrScheme)
{
    ThemeColorScheme scheme;
    scheme.setName(text(clrScheme.attribute("name")));
    // A missing colour is passed over: in the middle it leaves a default colour, at the end a
    // count below 12.
    for (int slot = 0; slot < fullCount; ++slot)
        if (const pugi::xml_node place = clrScheme.child(colorNames[slot]))
            scheme.setColor(slot, Color::readFrom(place));
    return scheme;
}

void ThemeColorScheme::write(pugi::xml_node clrScheme) const
{
    setText(clrScheme, "name", name());
    for (int slot = 0; slot < m_colors.size(); ++slot)
        m_colors[slot].appendTo(clrScheme.append_child(colorNames[slot]));
}

void ThemeColorScheme::writeTo(package::Journal& journal, pugi::xml_node parent) const
{
    const pugi::xml_node old = parent.child("a:clrScheme");
    // The colour by colour way below reads all twelve slots, so an incomplete scheme has to
    // replace the element as a whole.
    if (!old || m_colors.size() < fullCount) {
        pugi::xml_document built;
        write(built.append_child("a:clrScheme"));
        replaceElement(journal, parent, built.first_child());
        return;
    }
    journal.setAttribute(old, "name", name().toUtf8().constData());
    for (int slot = 0; slot < fullCount; ++slot) {
        const pugi::xml_node place = journal.ensure(old, colorNames[slot]);
        const pugi::xml_node element = Color::elementIn(place);
        // Compares the colours as read, not their text, so an equal colour keeps the element it
        // was written with.
        if (element && Color::fromElement(element) == m_colors[slot])
            continue;
        // The old colour goes first, so that the place doesn't end up with two.
        if (element)
            journal.remove(element);
        pugi::xml_document built;
        m_colors[slot].appendTo(built);
        journal.insertCopy(place, built.first_child());
    }
}

FontCollection FontCollection::read(pugi::xml_node node)
{
    // Absent nodes and attributes read as empty strings in pugixml, so a missing font leaves an
    // empty name. If a script occurs twice, the last one wins.
    FontCollection fonts;
    fonts.m_latin = text(node.child("a:latin").attribute("typeface"));
    fonts.m_eastAsian = text(node.child("a:ea").attribute("typeface"));
    fonts.m_complex = text(node.child("a:cs").attribute("typeface"));
    for (const pugi::xml_node font : node.children("a:font"))
        fonts.m_scripts.insert(text(font.attribute("script")), text(font.attribute("typeface")));
    // Without the extension this is a null node, and the loop below has nothing to run over.
    const pugi::xml_node ids = node.child("a:extLst").find_child_by_attribute("a:ext", "uri", fontIdExtension);
    for (const pugi::xml_node font : ids.children("fontId"))
        fonts.m_ids.insert(text(font.attribute("typeface")), text(font.attribute("id")));
    return fonts;
}

void FontCollection::write(pugi::xml_node node) const
{
    // The order is the one the DrawingML schema asks for: latin, ea, cs, the fonts by script, and
    // the extension list last.
    setText(node.append_child("a:latin"), "typeface", m_latin);
    setText(node.append_child("a:ea"), "typeface", m_eastAsian);
    setText(node.append_child("a:cs"), "typeface", m_complex);
    for (auto font = m_scripts.begin(); font != m_scripts.end(); ++font) {
        pugi::xml_node element = node.append_child("a:font");
        setText(element, "script", font.key());
        setText(element, "typeface", font.value());
    }
    if (m_ids.isEmpty())
        return;
    pugi::xml_node extension = node.append_child("a:extLst").append_child("a:ext");
    extension.append_attribute("uri") = fontIdExtension;
    for (auto font = m_ids.begin(); font != m_ids.end(); ++font) {
        pugi::xml_node element = extension.append_child("fontId");
        setText(element, "typeface", font.key());
        setText(element, "id", font.value());
    }
}

QMap<QString, QString> ThemeFontScheme::fontIdMap() const
{
    // A font that both collections know gets the number from the minor one, as insert replaces the
    // earlier entry.
    QMap<QString, QString> ids = m_major.fontIdMap();
    for (auto font = m_minor.fontIdMap().begin(); font != m_minor.fontIdMap().end(); ++font)
        ids.insert(font.key(), font.value());
    return ids;
}

// "+mj-lt" gives the major latin font and "+mn-ea" the minor East Asian one. Another name with a
// plus falls back to the minor collection, another ending to latin. The answer is empty when the
// collection has no such font.
QString ThemeFontScheme::resolve(const QString& typeface) const
{
    if (!typeface.startsWith(QLatin1Char('+')))
        return typeface;
    const FontCollection& fonts = typeface.startsWith(QLatin1String("+mj")) ? m_major : m_minor;
    if (typeface.endsWith(QLatin1String("-ea")))
        return fonts.eastAsianFont();
    return typeface.endsWith(QLatin1String("-cs")) ? fonts.complexFont() : fonts.latinFont();
}

ThemeFontScheme ThemeFontScheme::read(pugi::xml_node fontScheme)
{
    ThemeFontScheme scheme;
    scheme.setName(text(fontScheme.attribute("name")));
    scheme.m_major = FontCollection::read(fontScheme.child("a:majorFont"));
    scheme.m_minor = FontCollection::read(fontScheme.child("a:minorFont"));
    return scheme;
}

void ThemeFontScheme::write(pugi::xml_node fontScheme) const
{
    setText(fontScheme, "name", name());
    m_major.write(fontScheme.append_child("a:majorFont"));
    m_minor.write(fontScheme.append_child("a:minorFont"));
}

void ThemeFontScheme::writeTo(package::Journal& journal, pugi::xml_node parent) const
{
    const pugi::xml_node old = parent.child("a:fontScheme");
    // Unlike colours, fonts are replaced together as soon as the name or one entry differs.
    if (old && read(old) == *this)
        return;
    pugi::xml_document built;
    write(built.append_child("a:fontScheme"));
    replaceElement(journal, parent, built.first_child());
}

SchemeColorInterpreter::SchemeColorInterpreter(ThemeColorScheme scheme, const SchemeColorMapping& mapping)
    : m_scheme(std::move(scheme))
    , m_mapping(mapping)
{
}

Color SchemeColorInterpreter::schemeColor(int slot) const
{
    // The placeholder is no colour of the scheme, so it is answered before mapping. Other slots
    // arrive at getColor already mapped: 12 in the dark mapping becomes 0, which getColor doesn't
    // map again.
    if (slot == Color::Placeholder)
        return m_placeholder;
    // Accents may be mapped too; the scheme's own dark and light colours never are.
    return m_scheme.getColor(slot >= Color::Accent1 ? m_mapping.mapColor(slot) : slot).resolved(nullptr);
}

SchemeColorInterpreter SchemeColorInterpreter::withPlaceholder(const Color& color) const
{
    SchemeColorInterpreter result = *this;
    // Resolved with the present interpreter, before the new colour takes its place. A colour that
    // itself names the placeholder thus gets the earlier one.
    result.m_placeholder = color.resolved(this);
    return result;
}

} // namespace drawing
