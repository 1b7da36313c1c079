/*
 * Turns the colour and font markup of a presentation into plain colours and face names, and
 * compares colours. The constructor reads the theme of the slide's master into two tables;
 * colorIn() looks scheme names up in the first, and the other lookups find the element to hand to
 * it. An invalid QColor means that nothing was said. The free functions at the end need no theme:
 * shadeFor() moves a colour's lightness until contrast() is high enough.
 */
#include "service/package/theme.h"

#include "service/package/markup.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace
{

// From a stored channel, 0 to 1, to the light it gives: a straight line near black, a power curve
// above. 0.5 becomes about 0.214.
double linear(double part)
{
    return part <= 0.03928 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
}

// Asked for whole pictures, pixel by pixel, and powers take long.
double luminance(const QColor& color)
{
    static const std::array<double, 256> known = [] {
        std::array<double, 256> all;
        for (int step = 0; step < 256; ++step)
            all[step] = linear(step / 255.0);
        return all;
    }();
    const auto light = [](double part) {
        // Only a channel that is exactly a 255th is taken from the table; one between two steps is
        // computed, so the table doesn't alter results.
        const int step = std::clamp(int(part * 255 + 0.5), 0, 255);
        return step / 255.0 == part ? known[step] : linear(part);
    };
    return 0.2126 * light(color.redF()) + 0.7152 * light(color.greenF()) + 0.0722 * light(color.blueF());
}

QColor withLightness(const QColor& color, double lightness)
{
    // Changes may ask for a lightness above 1, and fromHslF() gives an invalid colour for values
    // out of range.
    return QColor::fromHslF(color.hslHueF(), color.hslSaturationF(), std::clamp(lightness, 0.0, 1.0), color.alphaF())
        .toRgb();
}

QColor changed(QColor color, const pugi::xml_node& element)
{
    // Each change applies to the result of the one before, so their order counts. Values are
    // 100000ths: lightness 0.4 with lumMod 75000 becomes 0.3, and lumOff 25000 after it makes
    // 0.55.
    for (const pugi::xml_node change : element.children()) {
        const double value = change.attribute("val").as_double() / 100000;
        if (is(change, "a:alpha"))
            color.setAlphaF(std::clamp(value, 0.0, 1.0));
        else if (is(change, "a:lumMod") || is(change, "a:shade"))
            color = withLightness(color, color.lightnessF() * value);
        else if (is(change, "a:lumOff"))
            color = withLightness(color, color.lightnessF() + value);
        else if (is(change, "a:tint"))
            color = withLightness(color, 1 - (1 - color.lightnessF()) * value);
    }
    return color;
}

pugi::xml_node colorMapOf(const SlideFile& file)
{
    // The slide's own mapping goes before its layout's; the master's holds when neither overrides
    // it.
    for (const QString& page : {file.slide(), file.layout()})
        if (const pugi::xml_node own = file.root(page).child("p:clrMapOvr").child("a:overrideClrMapping"))
            return own;
    return file.root(file.master()).child("p:clrMap");
}

} // namespace

Theme::Theme(const SlideFile& file)
{
    const pugi::xml_node elements = file.root(file.target(file.master(), "theme")).child("a:themeElements");
    for (const pugi::xml_node entry : elements.child("a:clrScheme").children())
        m_colors.insert(QString(entry.name()).mid(2), colorIn(entry));
    // Roles are looked up in a copy, as they may bear the names of scheme colours: were accent1
    // and accent2 exchanged, the second would otherwise find what was just written for the first.
    const QHash<QString, QColor> scheme = m_colors;
    for (const pugi::xml_attribute role : colorMapOf(file).attributes())
        m_colors.insert(role.name(), scheme.value(role.value()));

    for (const auto& [role, list] : {std::pair("+mj-", "a:majorFont"), {"+mn-", "a:minorFont"}})
        for (const auto& [script, name] : {std::pair("lt", "a:latin"), {"ea", "a:ea"}})
            m_faces.insert(QString(role) + script,
                           elements.child("a:fontScheme").child(list).child(name).attribute("typeface").value());
}

QColor Theme::colorIn(const pugi::xml_node& holder) const
{
    for (const pugi::xml_node element : holder.children()) {
        const QString value = element.attribute("val").value();
        QColor color;
        if (is(element, "a:srgbClr"))
            color = QColor('#' + value);
        else if (is(element, "a:schemeClr"))
            color = m_colors.value(value);
        else if (is(element, "a:sysClr"))
            color =
                QColor('#' + QString(element.attribute("lastClr").as_string(value == "window" ? "FFFFFF" : "000000")));
        else if (is(element, "a:prstClr"))
            color = QColor(value);
        // An element that gives no colour, such as an unknown scheme name, is passed over for the
        // next.
        if (color.isValid())
            return changed(color, element);
    }
    return {};
}

QColor Theme::color(const QString& ink) const
{
    pugi::xml_document holder;
    appendMarkup(holder, colorMarkup(ink));
    return colorIn(holder);
}

QColor Theme::fillIn(const pugi::xml_node& properties) const
{
    // Clear is a valid colour, so fillOf() doesn't go on to the style.
    if (properties.child("a:noFill"))
        return Qt::transparent;
    if (std::vector<pugi::xml_node> stops = descendants(properties.child("a:gradFill"), "a:gs"); !stops.empty()) {
        std::stable_sort(stops.begin(), stops.end(), [](auto& one, auto& other) { // files list them in any order
            return one.attribute("pos").as_int() < other.attribute("pos").as_int();
        });
        // The middle by count, not by position: the second of three stops, the later of two.
        return colorIn(stops[stops.size() / 2]);
    }
    if (const pugi::xml_node pattern = properties.child("a:pattFill"))
        return colorIn(pattern.child("a:bgClr"));
    return colorIn(properties.child("a:solidFill"));
}

QColor Theme::fillOf(const pugi::xml_node& shape) const
{
    pugi::xml_node properties = shape.child("p:spPr");
    // A shape filled by its group takes that group's properties, and so on upwards while the group
    // itself refers to its own.
    for (pugi::xml_node group = shape.parent(); group && properties.child("a:grpFill"); group = group.parent())
        properties = group.child("p:grpSpPr");
    const QColor own = fillIn(properties);
    const pugi::xml_node reference = shape.child("p:style").child("a:fillRef");
    return own.isValid() || reference.attribute("idx").as_int() == 0 ? own : colorIn(reference);
}

QString Theme::face(const QString& name) const
{
    return m_faces.value(name, name);
}

const QStringList& Theme::schemeNames()
{
    static const QStringList names{"dk1",     "lt1",     "dk2",     "lt2",     "accent1", "accent2",
                                   "accent3", "accent4", "accent5", "accent6", "hlink",   "folHlink"};
    return names;
}

QStringList Theme::scheme() const
{
    QStringList colors;
    for (const QString& name : schemeNames())
        colors += m_colors.value(name).name();
    return colors;
}

double contrast(const QColor& one, const QColor& other)
{
    // The 0.05 keeps black from dividing by zero: white on black is 1.05 / 0.05 = 21. Alpha
    // doesn't count here.
    const double a = luminance(one) + 0.05, b = luminance(other) + 0.05;
    return std::max(a, b) / std::min(a, b);
}

double chroma(const QColor& color)
{
    return color.hsvSaturationF() * color.valueF();
}

double hueDistance(double one, double other)
{
    // The shorter way round the circle: 350 and 10 are 340 apart, which makes 20.
    const double apart = std::fmod(std::abs(one - other), 360);
    return std::min(apart, 360 - apart);
}

int hueDistance(const QColor& one, const QColor& other)
{
    return int(hueDistance(double(one.hsvHue()), double(other.hsvHue())));
}

QColor over(const QColor& top, const QColor& ground)
{
    if (!top.isValid())
        return ground;
    // A quarter of 1 over 0.2 gives 0.4. The result is opaque.
    const auto mixed = [share = top.alphaF()](double above, double below) { return below + (above - below) * share; };
    return QColor::fromRgbF(mixed(top.redF(), ground.redF()), mixed(top.greenF(), ground.greenF()),
                            mixed(top.blueF(), ground.blueF()));
}

QColor shadeFor(const QColor& color, const QColor& ground, double wanted)
{
    constexpr int steps = 50;
    const double direction = contrast(Qt::black, ground) > contrast(Qt::white, ground) ? -1 : 1;
    QColor shade = color;
    // Each step starts from the original colour, so rounding doesn't add up. Fifty steps of 0.02
    // reach black or white from anywhere; if even that falls short of `wanted`, it is what the
    // caller gets.
    for (int step = 1; step <= steps && contrast(shade, ground) < wanted; ++step)
        shade = withLightness(color, color.lightnessF() + direction * step / steps);
    return shade;
}
