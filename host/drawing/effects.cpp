/*
 * Turns the shadow, glow, reflection, soft edge and 3-D elements of a shape's properties into
 * plain values and back. Reading limits lengths and fills in the format's defaults for what is
 * absent. Writing first reads the tree again with the same readers and does nothing where the
 * value is equal; otherwise it builds the element in a document of its own and lets replaceElement
 * copy it in through the journal. The builders leave out values equal to a default, so each reader
 * and its builder must agree on that default, or a value changes on its way through the file.
 */
#include "host/drawing/effects.h"

#include "host/drawing/elements.h"
#include "host/package/journal.h"

namespace drawing
{

namespace
{

// A name's place is cast to RectangleAlignment and back, so the order must stay that of the
// enumeration.
constexpr const char* alignmentNames[] = {"tl", "t", "tr", "l", "ctr", "r", "bl", "b", "br"};
constexpr int emuPerPoint = 12700;
// The place in this row is the kind of a soft edge. Place 0 stands for no soft edge at all.
constexpr double softEdgePoints[] = {0, 1, 2.5, 5, 10, 25, 50};

// Longer ones than any page are a mistake, or worse.
int readLength(pugi::xml_attribute attribute)
{
    constexpr int longest = 100'000'000;
    // An absent attribute gives 0, and a negative length is raised to 0, so callers get a value
    // from 0 to 100000000.
    return std::clamp(attribute.as_int(), 0, longest);
}

RectangleAlignment readAlignment(pugi::xml_node node)
{
    // A missing or unknown name counts as Bottom, the same value that buildPlacement leaves out.
    return static_cast<RectangleAlignment>(
        placeOf(alignmentNames, node.attribute("algn").value(), static_cast<int>(RectangleAlignment::Bottom)));
}

ShadowEffect readShadow(pugi::xml_node node)
{
    // The lengths are limited, but the direction is taken as the file has it.
    return {Color::readFrom(node),
            readLength(node.attribute("blurRad")),
            readLength(node.attribute("dist")),
            {node.attribute("dir").as_int()}};
}

void buildShadow(pugi::xml_node node, const ShadowEffect& shadow)
{
    // The 0 at the end is the value that an absent attribute has when read, so a zero is not
    // written and still comes back as zero.
    setNumber(node, "blurRad", shadow.blur, 0);
    setNumber(node, "dist", shadow.distance, 0);
    setNumber(node, "dir", shadow.direction.value, 0);
}

// Scale, skew and the like, which outer shadows and reflections share.
template<class Effect>
void readPlacement(pugi::xml_node node, Effect& effect)
{
    // The absent values here are those that buildPlacement takes as standard; change both
    // together. An absent scale is 1, the full size, not 0.
    effect.scaleX = fraction(node.attribute("sx"), 1);
    effect.scaleY = fraction(node.attribute("sy"), 1);
    effect.skewX = node.attribute("kx").as_int();
    effect.skewY = node.attribute("ky").as_int();
    effect.alignment = readAlignment(node);
    effect.rotatesWithShape = node.attribute("rotWithShape").as_bool(true);
}

template<class Effect>
void buildPlacement(pugi::xml_node node, const Effect& effect)
{
    // Scales are compared as the file's whole numbers, so a scale that differs from 1 by less than
    // the file can tell is left out as well.
    setFraction(node, "sx", effect.scaleX, 1);
    setFraction(node, "sy", effect.scaleY, 1);
    setNumber(node, "kx", effect.skewX, 0);
    setNumber(node, "ky", effect.skewY, 0);
    // An alignment left out is read back as Bottom, and a missing rotWithShape as true, so only
    // the other values need an attribute.
    if (effect.alignment != RectangleAlignment::Bottom)
        node.append_attribute("algn") = alignmentNames[static_cast<int>(effect.alignment)];
    if (!effect.rotatesWithShape)
        node.append_attribute("rotWithShape") = "0";
}

OuterShadowEffect readOuterShadow(pugi::xml_node node)
{
    // Only the part that all shadows share is filled in here. The placement fields hold their
    // defaults until readPlacement sets them.
    OuterShadowEffect shadow{readShadow(node)};
    readPlacement(node, shadow);
    return shadow;
}

PresetShadowEffect readPresetShadow(pugi::xml_node node)
{
    // The number starts after the four letters: "shdw14" gives 14. A missing name or one without a
    // number gives 0, which the clamp raises to 1, and "shdw99" becomes 20. So the preset stays
    // within 1 to 20.
    const QByteArray name = node.attribute("prst").value(); // "shdw14"
    return {readShadow(node), std::clamp(name.mid(4).toInt(), 1, 20)};
}

ReflectionEffect readReflection(pugi::xml_node node)
{
    // Without any attributes the reflection runs from opaque at position 0 to transparent at
    // position 1. These defaults must match those in the build function for reflections.
    ReflectionEffect effect;
    effect.blur = readLength(node.attribute("blurRad"));
    effect.startAlpha = fraction(node.attribute("stA"), 1);
    effect.startPosition = fraction(node.attribute("stPos"), 0);
    effect.endAlpha = fraction(node.attribute("endA"), 0);
    effect.endPosition = fraction(node.attribute("endPos"), 1);
    effect.distance = readLength(node.attribute("dist"));
    effect.direction.value = node.attribute("dir").as_int();
    // The default is not 0 but the 5400000 that the field starts with, which is 90 degrees. It
    // comes from the field itself, so reader and builder share one source.
    effect.fadeDirection.value = node.attribute("fadeDir").as_int(effect.fadeDirection.value);
    readPlacement(node, effect);
    return effect;
}

void build(pugi::xml_node node, const GlowEffect& glow)
{
    setNumber(node, "rad", glow.radius, 0);
    glow.color.appendTo(node);
}

void build(pugi::xml_node node, const OuterShadowEffect& shadow)
{
    buildShadow(node, shadow);
    buildPlacement(node, shadow);
    shadow.color.appendTo(node);
}

void build(pugi::xml_node node, const InnerShadowEffect& shadow)
{
    buildShadow(node, shadow);
    shadow.color.appendTo(node);
}

void build(pugi::xml_node node, const PresetShadowEffect& shadow)
{
    // The inverse of readPresetShadow: 14 becomes "shdw14".
    node.append_attribute("prst") = ("shdw" + std::to_string(shadow.preset)).c_str();
    setNumber(node, "dist", shadow.distance, 0);
    setNumber(node, "dir", shadow.direction.value, 0);
    shadow.color.appendTo(node);
}

void build(pugi::xml_node node, const ReflectionEffect& effect)
{
    setNumber(node, "blurRad", effect.blur, 0);
    setFraction(node, "stA", effect.startAlpha, 1);
    setFraction(node, "stPos", effect.startPosition, 0);
    setFraction(node, "endA", effect.endAlpha, 0);
    setFraction(node, "endPos", effect.endPosition, 1);
    setNumber(node, "dist", effect.distance, 0);
    setNumber(node, "dir", effect.direction.value, 0);
    setNumber(node, "fadeDir", effect.fadeDirection.value, ReflectionEffect().fadeDirection.value);
    buildPlacement(node, effect);
}

void build(pugi::xml_node node, const SoftEdgeEffect& edge)
{
    // Written even when it is 0, unlike the lengths of the other effects.
    node.append_attribute("rad") = edge.radius;
}

template<class Effect>
void writeEffect(package::Journal& journal, pugi::xml_node list, const char* name, const std::optional<Effect>& old,
                 const std::optional<Effect>& effect)
{
    // Equal values leave the journal alone; this also covers an effect that is neither in the tree
    // nor wanted.
    if (old == effect)
        return;
    // The effect is in the tree but no longer wanted, as two empty values were equal above.
    if (!effect) {
        journal.removeChildren(list, {name});
        return;
    }
    // The overload of build is chosen by the type of the effect. The document owns the new
    // element, so it must live until replaceElement has copied it.
    pugi::xml_document built;
    build(built.append_child(name), *effect);
    replaceElement(journal, list, built.first_child());
}

std::optional<Bevel> readBevel(pugi::xml_node node)
{
    if (!node)
        return std::nullopt;
    // A default bevel supplies the width and height for absent attributes. A bevel element without
    // attributes is thus a real bevel, 76200 by 76200, while no element means no bevel.
    const Bevel standard;
    return Bevel{node.attribute("w").as_int(standard.width), node.attribute("h").as_int(standard.height),
                 QString::fromUtf8(node.attribute("prst").as_string("circle"))};
}

void buildBevel(pugi::xml_node node, const Bevel& bevel)
{
    // All three are written, defaults too, so the element says in full what the bevel is.
    node.append_attribute("w") = bevel.width;
    node.append_attribute("h") = bevel.height;
    node.append_attribute("prst") = bevel.preset.toUtf8().constData();
}

std::optional<Color> readColor(pugi::xml_node node)
{
    // Keeps "no color given" apart from a color, so that writeTo creates the color's element only
    // when there is one.
    return node ? std::optional(Color::readFrom(node)) : std::nullopt;
}

} // namespace

int SoftEdgeEffect::kind() const
{
    // Looks for the listed radius nearest to this one. 38100 EMU are 3 points, which lie 0.5 from
    // 2.5 and 2 from 5, so the kind is 2. Halfway between two radii the smaller one stays, as only
    // a shorter distance replaces it.
    int nearest = 0;
    for (int kind = 0; kind < static_cast<int>(std::size(softEdgePoints)); ++kind) {
        const auto distance = [&](int other) {
            return std::abs(softEdgePoints[other] - static_cast<double>(radius) / emuPerPoint);
        };
        if (distance(kind) < distance(nearest))
            nearest = kind;
    }
    // A small radius may lie nearest to 0 but is still a soft edge: 3175 EMU are 0.25 points and
    // give kind 1, not 0.
    return radius > 0 ? std::max(nearest, 1) : 0;
}

SoftEdgeEffect SoftEdgeEffect::ofKind(int kind)
{
    // Kinds outside the row take its nearest end: -1 gives radius 0, and 9 gives 50 points. Kind 2
    // gives 2.5 * 12700 = 31750 EMU, for which kind() returns 2 again.
    const int last = static_cast<int>(std::size(softEdgePoints)) - 1;
    return {static_cast<int>(softEdgePoints[std::clamp(kind, 0, last)] * emuPerPoint)};
}

EffectList EffectList::withPlaceholder(const Color& color) const
{
    // Works on a copy. Reflection and soft edge have no color of their own and pass through
    // unchanged.
    EffectList result = *this;
    if (result.glow)
        result.glow->color = result.glow->color.withPlaceholder(color);
    if (result.innerShadow)
        result.innerShadow->color = result.innerShadow->color.withPlaceholder(color);
    if (result.outerShadow)
        result.outerShadow->color = result.outerShadow->color.withPlaceholder(color);
    if (result.presetShadow)
        result.presetShadow->color = result.presetShadow->color.withPlaceholder(color);
    return result;
}

std::optional<EffectList> EffectList::readFrom(pugi::xml_node properties)
{
    const pugi::xml_node list = properties.child("a:effectLst");
    return list ? std::optional(fromElement(list)) : std::nullopt;
}

EffectList EffectList::fromElement(pugi::xml_node effectLst)
{
    EffectList effects;
    if (const pugi::xml_node node = effectLst.child("a:glow"))
        effects.glow = GlowEffect{Color::readFrom(node), readLength(node.attribute("rad"))};
    if (const pugi::xml_node node = effectLst.child("a:innerShdw"))
        effects.innerShadow = InnerShadowEffect{readShadow(node)};
    if (const pugi::xml_node node = effectLst.child("a:outerShdw"))
        effects.outerShadow = readOuterShadow(node);
    if (const pugi::xml_node node = effectLst.child("a:prstShdw"))
        effects.presetShadow = readPresetShadow(node);
    if (const pugi::xml_node node = effectLst.child("a:reflection"))
        effects.reflection = readReflection(node);
    if (const pugi::xml_node node = effectLst.child("a:softEdge"))
        effects.softEdge = SoftEdgeEffect{readLength(node.attribute("rad"))};
    return effects;
}

void EffectList::writeTo(package::Journal& journal, pugi::xml_node properties) const
{
    const pugi::xml_node list = journal.ensure(properties, "a:effectLst");
    // Taken before the first change, with the same limits and defaults as any reading. A glow
    // whose file says "-5" reads as 0, so writing back that same 0 changes nothing.
    const EffectList old = fromElement(list);
    writeEffect(journal, list, "a:glow", old.glow, glow);
    writeEffect(journal, list, "a:innerShdw", old.innerShadow, innerShadow);
    writeEffect(journal, list, "a:outerShdw", old.outerShadow, outerShadow);
    writeEffect(journal, list, "a:prstShdw", old.presetShadow, presetShadow);
    writeEffect(journal, list, "a:reflection", old.reflection, reflection);
    writeEffect(journal, list, "a:softEdge", old.softEdge, softEdge);
}

std::optional<Shape3D> Shape3D::readFrom(pugi::xml_node properties)
{
    const pugi::xml_node node = properties.child("a:sp3d");
    if (!node)
        return std::nullopt;
    Shape3D shape;
    shape.depth = readLength(node.attribute("extrusionH"));
    shape.contourWidth = readLength(node.attribute("contourW"));
    // Unlike the two lengths before it, z may be negative and is not limited.
    shape.z = node.attribute("z").as_int();
    shape.material = QString::fromUtf8(node.attribute("prstMaterial").value());
    shape.top = readBevel(node.child("a:bevelT"));
    shape.bottom = readBevel(node.child("a:bevelB"));
    shape.depthColor = readColor(node.child("a:extrusionClr"));
    shape.contourColor = readColor(node.child("a:contourClr"));
    return shape;
}

void Shape3D::writeTo(package::Journal& journal, pugi::xml_node properties) const
{
    // A missing element equals no Shape3D, not even a default one. Writing a default value where
    // there is none therefore creates an empty a:sp3d.
    if (readFrom(properties) == *this)
        return;
    pugi::xml_document built;
    pugi::xml_node node = built.append_child("a:sp3d");
    setNumber(node, "z", z, 0);
    setNumber(node, "extrusionH", depth, 0);
    setNumber(node, "contourW", contourWidth, 0);
    if (!material.isEmpty())
        node.append_attribute("prstMaterial") = material.toUtf8().constData();
    // The format fixes the order of the children: top bevel, bottom bevel, depth color, contour
    // color. replaceElement copies them in the order built here.
    if (top)
        buildBevel(node.append_child("a:bevelT"), *top);
    if (bottom)
        buildBevel(node.append_child("a:bevelB"), *bottom);
    if (depthColor)
        depthColor->appendTo(node.append_child("a:extrusionClr"));
    if (contourColor)
        contourColor->appendTo(node.append_child("a:contourClr"));
    replaceElement(journal, properties, node);
}

std::optional<Scene3D> Scene3D::readFrom(pugi::xml_node properties)
{
    const pugi::xml_node node = properties.child("a:scene3d");
    // The whole element is kept as text, its own tag included, so that writeTo can parse it again.
    return node ? std::optional(Scene3D{textOf(node)}) : std::nullopt;
}

void Scene3D::writeTo(package::Journal& journal, pugi::xml_node properties) const
{
    // A missing element counts as a scene with empty text, so writing an empty scene where there
    // is none does nothing.
    if (readFrom(properties).value_or(Scene3D()) == *this)
        return;
    pugi::xml_document built;
    // Empty text does not load as a document, so an empty scene takes the element out of the tree.
    if (built.load_buffer(xml.constData(), static_cast<size_t>(xml.size())))
        replaceElement(journal, properties, built.first_child());
    else
        journal.removeChildren(properties, {"a:scene3d"});
}

} // namespace drawing
