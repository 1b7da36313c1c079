// A picture as a fill uses it: shared bytes and the changes of colour that are applied on top.
#pragma once

#include "host/drawing/color.h"
#include "host/drawing/pictureatom.h"

#include <QVector>

namespace package
{
class Journal;
class Part;
} // namespace package

namespace drawing
{

struct BlipEffect {
    enum class Kind { Grayscale, BlackWhite, Luminance, Duotone, ColorChange, Alpha, Tint };
    Kind kind = Kind::Grayscale;
    // BlackWhite: threshold. Luminance: brightness, contrast, −1 to 1. Alpha: factor. Tint: hue in degrees, amount.
    double first = 0;
    double second = 0;
    // Duotone: dark, light. ColorChange: from, to.
    Color from;
    Color to;
    bool usesAlpha = true; // ColorChange sets the alpha too

    bool operator==(const BlipEffect&) const = default;
};

// A drawing in a shape: its source and the raster picture that was made from it last. Both are saved.
class Svg
{
public:
    Svg() = default;
    Svg(const PictureAtomPtr& source, const PictureAtomPtr& raster)
        : m_source(source)
        , m_raster(raster)
    {
    }

    bool isNull() const { return !m_source; }
    const PictureAtomPtr& getSvgBilpAtom() const { return m_source; }
    const PictureAtomPtr& getLatestBilpAtom() const { return m_raster; }
    bool operator==(const Svg&) const = default;

private:
    PictureAtomPtr m_source;
    PictureAtomPtr m_raster;
};

class Blip
{
public:
    Blip() = default;
    explicit Blip(const PictureAtomPtr& atom)
        : m_atom(atom)
    {
    }

    bool isNull() const { return !m_atom; }
    const PictureAtomPtr& blipAtom() const { return m_atom; }
    void setBlipAtom(const PictureAtomPtr& atom) { m_atom = atom; }
    // Null unless the picture was made from a drawing.
    Svg svg() const { return {m_svg, m_atom}; }
    void setSvg(const Svg& svg) { m_svg = svg.getSvgBilpAtom(), m_atom = svg.getLatestBilpAtom(); }

    const QVector<BlipEffect>& effects() const { return m_effects; }
    void setEffects(const QVector<BlipEffect>& effects) { m_effects = effects; }

    bool operator==(const Blip&) const = default; // atoms are compared by identity

    static Blip fromElement(pugi::xml_node blip, const package::Part* part); // "a:blip"
    void writeTo(package::Journal& journal, package::Part& part, pugi::xml_node blip) const;

private:
    PictureAtomPtr m_atom;
    PictureAtomPtr m_svg;
    QVector<BlipEffect> m_effects;
};

// The picture that a relationship of the part leads to; null when there is none.
PictureAtomPtr pictureOf(const package::Part& part, const QString& relationshipId);
// The id of a relationship from the part to these bytes. A media part that already holds them is used again.
QString embedPicture(package::Journal& journal, package::Part& part, const PictureAtom& atom);

} // namespace drawing
