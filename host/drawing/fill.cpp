/*
 * Reads the fill of a shape's properties into a Fill and writes it back through the journal.
 * elementIn finds the fill element, and fromElement reads it by its type. writeTo compares the
 * Fill with the one in the tree and then takes one of two ways: a picture is edited in place, and
 * the other types are built in a separate document and copied in. FillType::Mixed has two uses: on
 * reading it marks an element that is no known fill, and on writing it means that the tree stays
 * as it is.
 */
#include "host/drawing/fill.h"

#include "host/drawing/elements.h"
#include "host/drawing/patterns.h"
#include "host/package/journal.h"
#include "host/package/namespaces.h"

namespace drawing
{

namespace
{

// Place 0 has no name, as a linear gradient is written as a:lin and not as a path. placeOf skips
// the null, so no name in a file leads there.
constexpr const char* shadeNames[] = {nullptr, "circle", "rect", "shape"};
// Places in these rows are cast to TileFlip and RectangleAlignment and back, so their order must
// stay that of the enumerations.
constexpr const char* flipNames[] = {"none", "x", "y", "xy"};
constexpr const char* alignmentNames[] = {"tl", "t", "tr", "l", "ctr", "r", "bl", "b", "br"};

FillType typeOfElement(const char* name)
{
    static const std::pair<std::string_view, FillType> types[] = {
        {"a:noFill", FillType::None},       {"a:solidFill", FillType::Solid},  {"a:gradFill", FillType::Gradient},
        {"a:blipFill", FillType::Picture},  {"p:blipFill", FillType::Picture}, {"a:pattFill", FillType::Pattern},
        {"a:grpFill", FillType::Inherited},
    };
    for (const auto& [known, type] : types)
        if (known == name)
            return type;
    // Also the answer for elements that aren't fills at all; elementIn relies on this to pass over
    // them.
    return FillType::Mixed;
}

void writeRectangle(package::Journal& journal, pugi::xml_node node, const RelativeRectangle& rectangle)
{
    const std::pair<const char*, double> sides[] = {
        {"l", rectangle.left}, {"t", rectangle.top}, {"r", rectangle.right}, {"b", rectangle.bottom}};
    for (const auto& [name, value] : sides) {
        // An absent side reads as 0, so a side that rounds to 0 loses its attribute. Removing it
        // matters because the node may hold an older value.
        if (fixedFraction(value) != 0)
            journal.setAttribute(node, name, static_cast<long long>(fixedFraction(value)));
        else
            journal.removeAttribute(node, name);
    }
}

} // namespace

QRectF RelativeRectangle::appliedTo(const QRectF& whole) const
{
    // Each side moves inwards by its share of the size, and a negative share moves it outwards.
    // With a width of 200, left 0.1 moves the left side by 20 to the right, and right -0.05 moves
    // the right side out by 10. The name whole is the rectangle here, not the constant for 100
    // percent.
    return whole.adjusted(left * whole.width(), top * whole.height(), -right * whole.width(), -bottom * whole.height());
}

RelativeRectangle RelativeRectangle::read(pugi::xml_node node)
{
    return {fraction(node.attribute("l"), 0), fraction(node.attribute("t"), 0), fraction(node.attribute("r"), 0),
            fraction(node.attribute("b"), 0)};
}

void RelativeRectangle::write(pugi::xml_node node) const
{
    setFraction(node, "l", left, 0);
    setFraction(node, "t", top, 0);
    setFraction(node, "r", right, 0);
    setFraction(node, "b", bottom, 0);
}

PositiveFixedAngle PositiveFixedAngle::fromDegrees(double degrees)
{
    constexpr int turn = 21600000;
    // The remainder keeps the sign of the angle, so negative ones need a full turn added. -90
    // degrees give -5400000 and then 16200000; 450 degrees give 27000000 and then 5400000. The
    // result is at least 0 and less than a full turn.
    const long long value = std::llround(degrees * 60000) % turn;
    return {static_cast<int>(value < 0 ? value + turn : value)};
}

Fill Fill::solid(const Color& color)
{
    Fill fill(FillType::Solid);
    fill.m_color = color;
    return fill;
}

Fill Fill::gradient(const QVector<GradientStop>& stops, PositiveFixedAngle angle)
{
    Fill fill(FillType::Gradient);
    fill.m_stops = stops;
    fill.m_angle = angle;
    return fill;
}

Fill Fill::picture(const PictureAtomPtr& atom)
{
    Fill fill(FillType::Picture);
    fill.m_blip = Blip(atom);
    return fill;
}

void Fill::setType(FillType type)
{
    if (type == m_type)
        return;
    // Leaving a gradient keeps its first color as the plain one. This must come before m_type
    // changes, as it asks for the old type.
    if (m_type == FillType::Gradient && !m_stops.isEmpty())
        m_color = m_stops.first().color;
    // A gradient needs two colors to run between, so it starts from the fill's own color and
    // background. Stops left from an earlier gradient are used again if there are at least two.
    if (type == FillType::Gradient && m_stops.size() < 2)
        m_stops = {{m_color, 0}, {m_background, 1}};
    // Only a fill without a pattern gets the first one; a pattern chosen before stays.
    if (type == FillType::Pattern && m_pattern == 0)
        m_pattern = 1;
    m_type = type;
}

double Fill::transparency() const
{
    // The first stop speaks for the whole gradient, even if others differ. Without stops the
    // answer is 0.
    if (m_type == FillType::Gradient)
        return m_stops.isEmpty() ? 0 : m_stops.first().color.transparency();
    if (m_type != FillType::Picture)
        return m_color.transparency();
    // A picture keeps its transparency as an alpha effect that holds the opacity: 0.7 there means
    // 0.3 here. Without such an effect the picture is opaque.
    for (const BlipEffect& effect : m_blip.effects())
        if (effect.kind == BlipEffect::Kind::Alpha)
            return 1 - effect.first;
    return 0;
}

void Fill::setTransparency(double transparency)
{
    if (m_type == FillType::Picture) {
        // A changed copy of the list is handed back with setEffects. All old alpha effects go
        // first, so that at most one remains and transparency() finds the new value. For 0 none is
        // added, which reads back as 0.
        QVector<BlipEffect> effects = m_blip.effects();
        effects.erase(std::remove_if(effects.begin(), effects.end(),
                                     [](const BlipEffect& effect) { return effect.kind == BlipEffect::Kind::Alpha; }),
                      effects.end());
        if (transparency > 0)
            effects.prepend({BlipEffect::Kind::Alpha, 1 - transparency});
        m_blip.setEffects(effects);
        return;
    }
    m_color.setTransparency(transparency);
    if (m_type == FillType::Pattern)
        m_background.setTransparency(transparency);
    // Gives all stops the same transparency, and does so for each type but pictures, so stops kept
    // from an earlier gradient follow too.
    for (GradientStop& stop : m_stops)
        stop.color.setTransparency(transparency);
}

Fill Fill::withPlaceholder(const Color& color) const
{
    Fill fill = *this;
    // All colors are replaced whatever the type, so a later setType doesn't bring back a
    // placeholder from a color that was out of use.
    fill.m_color = m_color.withPlaceholder(color);
    fill.m_background = m_background.withPlaceholder(color);
    for (GradientStop& stop : fill.m_stops)
        stop.color = stop.color.withPlaceholder(color);
    // Effects on the picture can hold colors too. They are changed in a copy, which setEffects
    // puts back.
    QVector<BlipEffect> effects = m_blip.effects();
    for (BlipEffect& effect : effects) {
        effect.from = effect.from.withPlaceholder(color);
        effect.to = effect.to.withPlaceholder(color);
    }
    fill.m_blip.setEffects(effects);
    return fill;
}

pugi::xml_node Fill::elementIn(pugi::xml_node properties)
{
    const auto isFill = [](pugi::xml_node node) { return typeOfElement(node.name()) != FillType::Mixed; };
    // A fill directly under the properties wins over one inside alternative content. Of several,
    // the first in the tree counts.
    if (const pugi::xml_node fill = properties.find_child(isFill))
        return fill;
    // The returned element may thus lie deeper than the properties' own children, which writeTo
    // has to reckon with.
    for (const pugi::xml_node alternatives : properties.children("mc:AlternateContent"))
        if (const pugi::xml_node fill = package::readBranch(alternatives).find_child(isFill))
            return fill;
    return {};
}

FillType Fill::typeIn(pugi::xml_node properties, FillType absent)
{
    const pugi::xml_node element = elementIn(properties);
    // Tells the type by the element's name alone, without reading its content.
    return element ? typeOfElement(element.name()) : absent;
}

void Fill::readGradient(pugi::xml_node element)
{
    // Appends, so it expects a fill that has no stops yet, as fromElement provides.
    for (const pugi::xml_node stop : element.child("a:gsLst").children("a:gs"))
        m_stops.append({Color::readFrom(stop), fraction(stop.attribute("pos"), 0)});
    m_flip = static_cast<TileFlip>(placeOf(flipNames, element.attribute("flip").value(), 0));
    m_tile = RelativeRectangle::read(element.child("a:tileRect"));
    const pugi::xml_node linear = element.child("a:lin");
    // Without a:lin the node is empty and the angle reads as 0, unscaled.
    m_angle.value = linear.attribute("ang").as_int();
    m_angleScaled = linear.attribute("scaled").as_bool();
    if (const pugi::xml_node path = element.child("a:path")) {
        // A path with a missing or unknown name becomes place 1, "circle". Without a path element
        // the shade stays as the fill was created.
        m_shade = static_cast<ShadeType>(placeOf(shadeNames, path.attribute("path").value(), 1));
        m_focus = RelativeRectangle::read(path.child("a:fillToRect"));
    }
}

void Fill::readPicture(pugi::xml_node element, const package::Part* part)
{
    m_blip = Blip::fromElement(element.child("a:blip"), part);
    m_source = RelativeRectangle::read(element.child("a:srcRect"));
    // Missing elements give empty nodes, and those read as a rectangle with four zeros: nothing
    // cut off, nothing moved.
    m_stretch = RelativeRectangle::read(element.child("a:stretch").child("a:fillRect"));
    const pugi::xml_node tile = element.child("a:tile");
    // Only a tile element turns stretching off. Without one the tile values stay as the fill was
    // created.
    if (!tile)
        return;
    m_stretched = false;
    m_offsetX = number(tile.attribute("tx"));
    m_offsetY = number(tile.attribute("ty"));
    // An absent ratio is 1, the picture's full size. A missing flip means none, and a missing
    // alignment the top left.
    m_ratioX = fraction(tile.attribute("sx"), 1);
    m_ratioY = fraction(tile.attribute("sy"), 1);
    m_flip = static_cast<TileFlip>(placeOf(flipNames, tile.attribute("flip").value(), 0));
    m_alignment = static_cast<RectangleAlignment>(placeOf(alignmentNames, tile.attribute("algn").value(), 0));
}

Fill Fill::fromElement(pugi::xml_node element, const package::Part* part)
{
    // No element reads as FillType::None, and an unknown one as Mixed. For these and for Inherited
    // the type is all there is to read, apart from rotWithShape.
    Fill fill(element ? typeOfElement(element.name()) : FillType::None);
    fill.m_rotates = element.attribute("rotWithShape").as_bool(true);
    if (fill.m_type == FillType::Solid) {
        fill.m_color = Color::readFrom(element);
    } else if (fill.m_type == FillType::Pattern) {
        fill.m_pattern = patternOfName(element.attribute("prst").value());
        fill.m_color = Color::readFrom(element.child("a:fgClr"));
        // The background is set only if the file gives one; otherwise the fill keeps the one it
        // was created with.
        if (const pugi::xml_node back = Color::elementIn(element.child("a:bgClr")))
            fill.m_background = Color::fromElement(back);
    } else if (fill.m_type == FillType::Gradient) {
        fill.readGradient(element);
    } else if (fill.m_type == FillType::Picture) {
        fill.readPicture(element, part);
    }
    return fill;
}

void Fill::buildGradient(pugi::xml_node element) const
{
    if (m_flip != TileFlip::None)
        element.append_attribute("flip") = flipNames[static_cast<int>(m_flip)];
    // Written in either case, while the flip appears only when there is one.
    element.append_attribute("rotWithShape") = m_rotates ? "1" : "0";
    pugi::xml_node list = element.append_child("a:gsLst");
    for (const GradientStop& stop : m_stops) {
        pugi::xml_node node = list.append_child("a:gs");
        // Positions outside 0 to 1 are brought to the nearer end: 1.2 is written as 100000.
        node.append_attribute("pos") = fixedFraction(std::clamp(stop.position, 0.0, 1.0));
        stop.color.appendTo(node);
    }
    // The format wants the stops first, then either a:lin or a:path, then a:tileRect. The check
    // also keeps the nameless place 0 of shadeNames away from the path attribute.
    if (m_shade == ShadeType::Linear) {
        pugi::xml_node linear = element.append_child("a:lin");
        linear.append_attribute("ang") = m_angle.value;
        linear.append_attribute("scaled") = m_angleScaled ? "1" : "0";
    } else {
        pugi::xml_node path = element.append_child("a:path");
        path.append_attribute("path") = shadeNames[static_cast<int>(m_shade)];
        m_focus.write(path.append_child("a:fillToRect"));
    }
    if (!m_tile.isNull())
        m_tile.write(element.append_child("a:tileRect"));
}

void Fill::build(pugi::xml_node parent) const
{
    switch (m_type) {
    case FillType::None:
        parent.append_child("a:noFill");
        return;
    case FillType::Inherited:
        parent.append_child("a:grpFill");
        return;
    case FillType::Solid:
        m_color.appendTo(parent.append_child("a:solidFill"));
        return;
    case FillType::Pattern: {
        pugi::xml_node pattern = parent.append_child("a:pattFill");
        pattern.append_attribute("prst") = nameOfPattern(m_pattern);
        m_color.appendTo(pattern.append_child("a:fgClr"));
        m_background.appendTo(pattern.append_child("a:bgClr"));
        return;
    }
    case FillType::Gradient:
        buildGradient(parent.append_child("a:gradFill"));
        return;
    // Nothing is appended for these two. writeTo deals with both before it calls build, since a
    // picture needs the part and the journal.
    case FillType::Picture:
    case FillType::Mixed:
        return;
    }
}

// Changed in place: extensions of the picture stay.
void Fill::writePicture(package::Journal& journal, package::Part& part, pugi::xml_node element) const
{
    m_blip.writeTo(journal, part, journal.ensure(element, "a:blip"));
    // The element is created only for a real cut, but an existing one is updated even for zeros,
    // or the old cut would stay.
    if (!m_source.isNull() || element.child("a:srcRect"))
        writeRectangle(journal, journal.ensure(element, "a:srcRect"), m_source);
    // An absent attribute means true, so true is written only over an attribute that is already
    // there.
    if (!m_rotates || element.attribute("rotWithShape"))
        journal.setAttribute(element, "rotWithShape", m_rotates ? "1" : "0");
    // Stretching and tiling exclude each other, so either way the other's element goes.
    if (m_stretched) {
        journal.removeChildren(element, {"a:tile"});
        const pugi::xml_node stretch = journal.ensure(element, "a:stretch");
        writeRectangle(journal, journal.ensure(stretch, "a:fillRect"), m_stretch);
        return;
    }
    journal.removeChildren(element, {"a:stretch"});
    const pugi::xml_node tile = journal.ensure(element, "a:tile");
    // The offsets are held as fractions but written as whole numbers. All attributes of the tile
    // are set, defaults too, so that no old value remains.
    journal.setAttribute(tile, "tx", std::llround(m_offsetX));
    journal.setAttribute(tile, "ty", std::llround(m_offsetY));
    journal.setAttribute(tile, "sx", static_cast<long long>(fixedFraction(m_ratioX)));
    journal.setAttribute(tile, "sy", static_cast<long long>(fixedFraction(m_ratioY)));
    journal.setAttribute(tile, "flip", flipNames[static_cast<int>(m_flip)]);
    journal.setAttribute(tile, "algn", alignmentNames[static_cast<int>(m_alignment)]);
}

void Fill::writeTo(package::Journal& journal, package::Part& part, pugi::xml_node properties) const
{
    const pugi::xml_node old = elementIn(properties);
    // An equal fill leaves the journal alone. The check for an old element matters: without it a
    // missing fill would read as None, and an explicit a:noFill would not be written.
    if (m_type == FillType::Mixed || (old && fromElement(old, &part) == *this))
        return;
    // A p:blipFill counts as a picture here as well and keeps its name.
    if (m_type == FillType::Picture && old && typeOfElement(old.name()) == FillType::Picture)
        return writePicture(journal, part, old);
    // replaceElement removes only children of the same name directly under the properties. A fill
    // of another type, or one inside alternative content, has to go here.
    if (old)
        journal.remove(old);
    if (m_type == FillType::Picture)
        return writePicture(journal, part, journal.insertOrdered(properties, "a:blipFill"));
    pugi::xml_document built;
    // Pictures and Mixed have returned by now, so build appends exactly one element, and
    // first_child is that element.
    build(built);
    replaceElement(journal, properties, built.first_child());
}

} // namespace drawing
