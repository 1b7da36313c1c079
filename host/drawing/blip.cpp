/*
 * Turns the a:blip element of a picture fill into a Blip and back. Reading resolves the ids of the
 * picture and its SVG source to atoms and gathers the colour effects in document order. Writing
 * first reads the element again, compares it with the Blip, and sends just the differing pieces
 * through the journal. Both directions share one table of element names for the effects.
 */
#include "host/drawing/blip.h"

#include "host/drawing/elements.h"
#include "host/package/journal.h"
#include "host/package/media.h"

namespace drawing
{

namespace
{

// Must stay in the order of BlipEffect::Kind, as places are cast to it and back: "a:duotone" is at
// 3, and so is Kind::Duotone.
constexpr const char* effectNames[] = {"a:grayscl",   "a:biLevel",     "a:lum", "a:duotone",
                                       "a:clrChange", "a:alphaModFix", "a:tint"};

const BlipEffect asItIs{BlipEffect::Kind::Luminance}; // neither lighter nor darker, as grounds are often saved

constexpr const char svgExtension[] = "{96DAC541-7B7A-43D3-8B79-37D633B846F1}";

constexpr const char imageRelationship[] = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/image";

// Missing attributes take the default of the effect, such as 1 for the amt of Alpha but 0 for the
// amt of Tint.
BlipEffect readEffect(pugi::xml_node node, BlipEffect::Kind kind)
{
    BlipEffect effect{kind};
    switch (kind) {
    case BlipEffect::Kind::Grayscale:
        break;
    case BlipEffect::Kind::BlackWhite:
        effect.first = fraction(node.attribute("thresh"), 0.5);
        break;
    case BlipEffect::Kind::Luminance:
        effect.first = fraction(node.attribute("bright"), 0);
        effect.second = fraction(node.attribute("contrast"), 0);
        break;
    case BlipEffect::Kind::Duotone:
        // Both colours are direct children, told apart by place alone: the first is the dark one.
        effect.from = Color::fromElement(node.first_child());
        effect.to = Color::fromElement(node.last_child());
        break;
    case BlipEffect::Kind::ColorChange:
        effect.from = Color::readFrom(node.child("a:clrFrom"));
        effect.to = Color::readFrom(node.child("a:clrTo"));
        effect.usesAlpha = node.attribute("useA").as_bool(true);
        break;
    case BlipEffect::Kind::Alpha:
        effect.first = fraction(node.attribute("amt"), 1);
        break;
    case BlipEffect::Kind::Tint:
        // The file holds the hue in 60000ths of a degree, so 5400000 becomes 90. buildEffect
        // multiplies back and rounds.
        effect.first = number(node.attribute("hue")) / 60000;
        effect.second = fraction(node.attribute("amt"), 0);
        break;
    }
    return effect;
}

void buildEffect(pugi::xml_node parent, const BlipEffect& effect)
{
    pugi::xml_node node = parent.append_child(effectNames[static_cast<int>(effect.kind)]);
    switch (effect.kind) {
    case BlipEffect::Kind::Grayscale:
        break;
    case BlipEffect::Kind::BlackWhite:
        node.append_attribute("thresh") = fixedFraction(effect.first);
        break;
    case BlipEffect::Kind::Luminance:
        setFraction(node, "bright", effect.first, 0);
        setFraction(node, "contrast", effect.second, 0);
        break;
    case BlipEffect::Kind::Duotone:
        effect.from.appendTo(node);
        effect.to.appendTo(node);
        break;
    case BlipEffect::Kind::ColorChange:
        // Written just when off, as readEffect takes a missing useA as true.
        if (!effect.usesAlpha)
            node.append_attribute("useA") = "0";
        effect.from.appendTo(node.append_child("a:clrFrom"));
        effect.to.appendTo(node.append_child("a:clrTo"));
        break;
    case BlipEffect::Kind::Alpha:
        setFraction(node, "amt", effect.first, 1);
        break;
    case BlipEffect::Kind::Tint:
        setNumber(node, "hue", std::lround(effect.first * 60000), 0);
        setFraction(node, "amt", effect.second, 0);
        break;
    }
}

pugi::xml_node svgNode(pugi::xml_node blip)
{
    return blip.child("a:extLst").find_child_by_attribute("a:ext", "uri", svgExtension).child("asvg:svgBlip");
}

void writeEffects(package::Journal& journal, pugi::xml_node blip, const QVector<BlipEffect>& effects)
{
    // Old effects go first, repeats included, and the list is written anew, since a change in
    // place could not reorder them.
    for (const char* name : effectNames)
        while (const pugi::xml_node old = blip.child(name))
            journal.remove(old);
    // buildEffect appends without the journal, so it works on a scratch document whose nodes are
    // then copied in through the journal.
    pugi::xml_document built;
    for (const BlipEffect& effect : effects)
        buildEffect(built, effect);
    // Their order matters to the picture; they stand before the extensions.
    for (const pugi::xml_node node : built.children())
        journal.insertCopy(blip, node, blip.child("a:extLst"));
}

void writeSvg(package::Journal& journal, package::Part& part, pugi::xml_node blip, const PictureAtomPtr& source)
{
    const pugi::xml_node old = svgNode(blip);
    if (!source) {
        // The whole a:ext goes, not just the svgBlip in it, so that no entry with this uri stays
        // behind empty.
        if (old)
            journal.remove(old.parent());
        return;
    }
    const std::string id = embedPicture(journal, part, *source).toStdString();
    if (old) {
        journal.setAttribute(old, "r:embed", id);
        return;
    }
    const pugi::xml_node extension = journal.insertOrdered(journal.ensure(blip, "a:extLst"), "a:ext");
    journal.setAttribute(extension, "uri", svgExtension);
    journal.setAttribute(journal.insert(extension, "asvg:svgBlip"), "r:embed", id);
}

} // namespace

Blip Blip::fromElement(pugi::xml_node blip, const package::Part* part)
{
    Blip result;
    // Without a part the pictures stay null, but the effects are still read.
    if (part) {
        result.m_atom = pictureOf(*part, QString::fromUtf8(blip.attribute("r:embed").value()));
        result.m_svg = pictureOf(*part, QString::fromUtf8(svgNode(blip).attribute("r:embed").value()));
    }
    for (const pugi::xml_node child : blip.children()) {
        // Children such as a:extLst have no place in the table and are passed over.
        const int kind = placeOf(effectNames, child.name(), -1);
        if (kind < 0)
            continue;
        const BlipEffect effect = readEffect(child, static_cast<BlipEffect::Kind>(kind));
        // A lum without change is dropped, so a blip with it equals one without, and writeTo does
        // not count it as a difference.
        if (effect != asItIs)
            result.m_effects.append(effect);
    }
    return result;
}

void Blip::writeTo(package::Journal& journal, package::Part& part, pugi::xml_node blip) const
{
    const Blip old = fromElement(blip, &part);
    if (m_atom != old.m_atom) {
        if (m_atom)
            journal.setAttribute(blip, "r:embed", embedPicture(journal, part, *m_atom).toStdString());
        else
            journal.removeAttribute(blip, "r:embed");
        // A link left beside the new r:embed could still name the old picture.
        journal.removeAttribute(blip, "r:link");
    }
    if (m_effects != old.m_effects)
        writeEffects(journal, blip, m_effects);
    if (m_svg != old.m_svg)
        writeSvg(journal, part, blip, m_svg);
}

PictureAtomPtr pictureOf(const package::Part& part, const QString& relationshipId)
{
    const package::Part* media = relationshipId.isEmpty() ? nullptr : part.target(relationshipId);
    return media ? PictureAtom::fromData(media->bytes()) : nullptr;
}

QString embedPicture(package::Journal& journal, package::Part& part, const PictureAtom& atom)
{
    return package::embedMedia(journal, part, QString::fromLatin1(imageRelationship),
                               QStringLiteral("/ppt/media/image%1.") + QString::fromLatin1(atom.suffix()),
                               QString::fromLatin1(atom.contentType()), atom.data());
}

} // namespace drawing
