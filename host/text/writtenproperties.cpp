#include "host/text/writtenproperties.h"

#include "host/package/journal.h"
#include "host/package/jumpmarks.h"
#include "host/text/numbering.h"

#include <cmath>
#include <cstring>
#include <sstream>
#include <string>
#include <string_view>

namespace text
{

const char* const underlineNames[18] = {"none",        "sng",          "dbl",        "heavy",           "dotted",
                                        "dottedHeavy", "dash",         "dashHeavy",  "dashLong",        "dashLongHeavy",
                                        "dotDash",     "dotDashHeavy", "dotDotDash", "dotDotDashHeavy", "wavy",
                                        "wavyHeavy",   "wavyDbl",      "words"};

namespace
{

constexpr const char* strikeNames[] = {"noStrike", "sngStrike", "dblStrike"};
constexpr const char* capitalNames[] = {"none", "small", "all"};
constexpr const char* alignmentNames[] = {"", "l", "ctr", "r", "just", "dist", "justLow", "thaiDist"};

enum class Form { Number, Flag, Hundredths, Emu, Percent, Underline, Strike, Capitals, Alignment, Text };

struct Attribute {
    quint32 id;
    const char* name;
    Form form;
};

constexpr Attribute runAttributes[] = {
    {RunItalic, "i", Form::Flag},
    {RunUnderline, "u", Form::Underline},
    {RunStrike, "strike", Form::Strike},
    {RunLanguage, "lang", Form::Text},
    {RunKerning, "kern", Form::Hundredths},
    {RunSize, "sz", Form::Hundredths},
    {RunBold, "b", Form::Flag},
    {RunSpacing, "spc", Form::Hundredths},
    {RunSecondLanguage, "altLang", Form::Text},
    {RunNoProofing, "noProof", Form::Flag},
    {RunBaseline, "baseline", Form::Percent},
    {RunSpellingMark, "err", Form::Flag},
    {RunCapitals, "cap", Form::Capitals},
    {RunDirtyMark, "dirty", Form::Flag},
    {RunUprightDigits, "kumimoji", Form::Flag},
    {RunEqualHeight, "normalizeH", Form::Flag},
    {RunBookmark, "bmk", Form::Text},
};

constexpr Attribute paragraphAttributes[] = {
    {LeftIndent, "marL", Form::Emu},
    {FirstLineIndent, "indent", Form::Emu},
    {RightIndent, "marR", Form::Emu},
    {ParagraphAlignment, "algn", Form::Alignment},
    {DefaultTab, "defTabSz", Form::Emu},
    {OutlineLevel, "lvl", Form::Number},
    {RightToLeft, "rtl", Form::Flag},
    {LineBreakRules, "eaLnBrk", Form::Flag},
    {HangingPunctuation, "hangingPunct", Form::Flag},
};

struct Element {
    quint32 id;
    const char* name;
};

constexpr Element faceElements[] = {
    {RunLatinFace, "a:latin"}, {RunEastAsianFace, "a:ea"}, {RunComplexFace, "a:cs"}, {RunSymbolFace, "a:sym"}};
constexpr Element runElements[] = {{RunUnderlineLine, "a:uLn"},    {RunUnderlineLine, "a:uLnTx"},
                                   {RunUnderlineFill, "a:uFill"},  {RunUnderlineFill, "a:uFillTx"},
                                   {RunClickLink, "a:hlinkClick"}, {RunHoverLink, "a:hlinkMouseOver"},
                                   {RunExtensions, "a:extLst"}};
constexpr Element spacingElements[] = {{LineSpacing, "a:lnSpc"}, {SpaceBefore, "a:spcBef"}, {SpaceAfter, "a:spcAft"}};

template<size_t Count>
int indexIn(const char* const (&names)[Count], const char* name, int absent = 0)
{
    return indexOfName(names, static_cast<int>(Count), name, absent);
}

int fromHundredths(const char* value)
{
    return static_cast<int>(std::lround(std::atof(value) / 5));
}

PropertyValue readAttribute(Form form, const char* value)
{
    switch (form) {
    case Form::Number:
        return std::clamp(std::atoi(value), 0, 8);
    case Form::Flag:
        return isTrue(value) ? 1 : 0;
    case Form::Hundredths:
        return fromHundredths(value);
    case Form::Emu:
        return twipsFromEmu(std::atoll(value));
    case Form::Percent:
        return thousandths(value);
    case Form::Underline:
        return indexIn(underlineNames, value, 1);
    case Form::Strike:
        return indexIn(strikeNames, value);
    case Form::Capitals:
        return indexIn(capitalNames, value);
    case Form::Alignment:
        return indexIn(alignmentNames, value, 1);
    case Form::Text:
        return QString::fromUtf8(value);
    }
    return 0;
}

template<size_t Count>
std::string nameAt(const char* const (&names)[Count], int index)
{
    return names[std::clamp(index, 0, static_cast<int>(Count) - 1)];
}

std::string writeAttribute(Form form, const PropertyValue& value)
{
    if (form == Form::Text) {
        const QString* text = std::get_if<QString>(&value);
        return text ? text->toStdString() : std::string();
    }
    const int* number = std::get_if<int>(&value);
    const int plain = number ? *number : 0;
    switch (form) {
    case Form::Number:
    case Form::Percent:
        return std::to_string(plain);
    case Form::Flag:
        return plain != 0 ? "1" : "0";
    case Form::Hundredths:
        return std::to_string(plain * 5);
    case Form::Emu:
        return std::to_string(static_cast<long long>(plain) * emuPerTwip);
    case Form::Underline:
        return nameAt(underlineNames, plain);
    case Form::Strike:
        return nameAt(strikeNames, plain);
    case Form::Capitals:
        return nameAt(capitalNames, plain);
    case Form::Alignment:
        return nameAt(alignmentNames, std::max(1, plain));
    case Form::Text:
        break;
    }
    return {};
}

std::vector<pugi::xml_attribute> relationshipAttributes(pugi::xml_node node)
{
    std::vector<pugi::xml_attribute> found;
    for (pugi::xml_attribute attribute : node.attributes())
        if (std::string_view(attribute.name()).substr(0, 2) == "r:" && *attribute.value())
            found.push_back(attribute);
    for (pugi::xml_node child : node.children()) {
        const auto below = relationshipAttributes(child);
        found.insert(found.end(), below.begin(), below.end());
    }
    return found;
}

WrittenElement readElement(pugi::xml_node element, const package::Part* part)
{
    std::ostringstream xml;
    element.print(xml, "", pugi::format_raw | pugi::format_no_declaration);
    WrittenElement written{QByteArray::fromStdString(xml.str()), {}};
    if (!part)
        return written;
    for (const pugi::xml_attribute& attribute : relationshipAttributes(element))
        if (const package::Relationship* link = part->relationship(QString::fromUtf8(attribute.value()))) {
            const package::Part* slide = link->type.endsWith(QLatin1String("/slide")) ? part->targetOf(*link) : nullptr;
            written.links.push_back({attribute.value(), link->type, link->target,
                                     link->external ? nullptr : &part->package(),
                                     slide ? package::jumpMark(*slide) : std::string()});
        }
    return written;
}

// The relationship that this part needs for the link; empty when what it leads to is in another package.
QString linkFrom(package::Journal& journal, package::Part& part, const WrittenElement::Link& link)
{
    if (!link.package)
        return journal.addExternalRelationship(part, link.type, link.target);
    package::Part* target = link.package == &part.package() ? part.package().part(link.target) : nullptr;
    return target ? journal.addRelationship(part, link.type, *target) : QString();
}

void writeElement(package::Journal& journal, package::Part& part, pugi::xml_node properties, const char* name,
                  const WrittenElement& written)
{
    pugi::xml_document piece;
    if (!piece.load_buffer(written.xml.constData(), static_cast<size_t>(written.xml.size()),
                           pugi::parse_full | pugi::parse_ws_pcdata_single))
        return;
    for (pugi::xml_attribute attribute : relationshipAttributes(piece.document_element()))
        for (const WrittenElement::Link& link : written.links)
            if (link.id == attribute.value()) {
                attribute.set_value(linkFrom(journal, part, link).toUtf8().constData());
                if (!*attribute.value() && !link.jumpMark.empty())
                    package::putJumpMark(piece.document_element(), link.jumpMark);
                break;
            }
    std::ostringstream xml;
    piece.document_element().print(xml, "", pugi::format_raw | pugi::format_no_declaration);
    const pugi::xml_node place = journal.ensure(properties, name);
    journal.insertXml(properties, xml.str(), place);
    journal.remove(place);
}

void readRunElements(pugi::xml_node properties, const package::Part* part, PropertySet::Values& values)
{
    for (const Element& face : faceElements)
        if (const pugi::xml_node node = properties.child(face.name))
            values[face.id] = QString::fromUtf8(node.attribute("typeface").value());
    for (const Element& element : runElements)
        if (const pugi::xml_node node = properties.child(element.name))
            values[element.id] = readElement(node, part);
    if (const pugi::xml_node fill = drawing::Fill::elementIn(properties))
        values[RunFill] = drawing::Fill::fromElement(fill, part);
    if (const pugi::xml_node line = properties.child("a:ln"))
        values[RunOutline] = drawing::Outline::fromElement(line, part);
    if (const auto effects = drawing::EffectList::readFrom(properties))
        values[RunEffects] = *effects;
    if (const pugi::xml_node highlight = properties.child("a:highlight"))
        values[RunHighlight] = drawing::Color::readFrom(highlight);
}

// --- bullets ---

constexpr const char* bulletKindElements[] = {"a:buNone", "a:buChar", "a:buAutoNum", "a:buBlip"};

void readBullet(pugi::xml_node properties, const package::Part* part, PropertySet::Values& values)
{
    for (int kind = 0; kind < 4; ++kind)
        if (properties.child(bulletKindElements[kind]))
            values[BulletKindProperty] = kind;
    if (const pugi::xml_node bullet = properties.child("a:buChar")) {
        const QVector<uint> codes = QString::fromUtf8(bullet.attribute("char").value()).toUcs4();
        values[BulletCharacterProperty] = codes.isEmpty() ? 0x2022 : static_cast<int>(codes.first());
    }
    if (const pugi::xml_node number = properties.child("a:buAutoNum")) {
        values[BulletNumberingStyle] = numberingStyleOfName(number.attribute("type").value());
        values[BulletStartNumber] = std::clamp(number.attribute("startAt").as_int(1), 1, 32767);
    }
    if (const pugi::xml_node picture = properties.child("a:buBlip"))
        values[BulletPicture] = drawing::Blip::fromElement(picture.child("a:blip"), part);

    if (const pugi::xml_node color = properties.child("a:buClr"))
        values[BulletColor] = drawing::Color::readFrom(color), values[BulletColorFollows] = 0;
    else if (properties.child("a:buClrTx"))
        values[BulletColorFollows] = 1;
    if (const pugi::xml_node percent = properties.child("a:buSzPct"))
        values[BulletSize] = thousandths(percent.attribute("val").value()) / 1000, values[BulletSizeFollows] = 0;
    else if (const pugi::xml_node points = properties.child("a:buSzPts"))
        values[BulletSize] = -points.attribute("val").as_int() / 100, values[BulletSizeFollows] = 0;
    else if (properties.child("a:buSzTx"))
        values[BulletSizeFollows] = 1;
    if (const pugi::xml_node font = properties.child("a:buFont"))
        values[BulletFont] = QString::fromUtf8(font.attribute("typeface").value()), values[BulletFontFollows] = 0;
    else if (properties.child("a:buFontTx"))
        values[BulletFontFollows] = 1;
}

void readSpacing(pugi::xml_node properties, PropertySet::Values& values)
{
    for (const Element& element : spacingElements) {
        const pugi::xml_node node = properties.child(element.name);
        const auto which = static_cast<ParagraphProperty>(element.id);
        if (const pugi::xml_node percent = node.child("a:spcPct"))
            values[element.id] = Spacing{thousandths(percent.attribute("val").value()) / 100000.0, true}.packed(which);
        else if (const pugi::xml_node points = node.child("a:spcPts"))
            values[element.id] = Spacing{points.attribute("val").as_int() / 100.0, false}.packed(which);
    }
}

template<class T>
T valueIn(const PropertySet::Values& values, quint32 id, T absent)
{
    const auto found = values.find(id);
    const T* typed = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return typed ? *typed : absent;
}

// The elements of a bullet exclude each other, so each group is written as a whole.
void writeBulletKind(package::Journal& journal, package::Part& part, pugi::xml_node properties,
                     const PropertySet::Values& values)
{
    const int kind = std::clamp(valueIn(values, BulletKindProperty, 0), 0, 3);
    for (int other = 0; other < 4; ++other)
        if (other != kind)
            journal.removeChildren(properties, {bulletKindElements[other]});
    const pugi::xml_node node = journal.ensure(properties, bulletKindElements[kind]);
    if (kind == 1) {
        const uint code = static_cast<uint>(valueIn(values, BulletCharacterProperty, 0x2022));
        journal.setAttribute(node, "char", QString::fromUcs4(&code, 1).toStdString());
    } else if (kind == 2) {
        const char* style = numberingStyleName(valueIn(values, BulletNumberingStyle, 3));
        journal.setAttribute(node, "type", style ? style : "arabicPeriod");
        const int start = valueIn(values, BulletStartNumber, 1);
        if (start > 1)
            journal.setAttribute(node, "startAt", start);
        else
            journal.removeAttribute(node, "startAt");
    } else if (kind == 3) {
        const drawing::Blip picture = valueIn(values, BulletPicture, drawing::Blip());
        picture.writeTo(journal, part, journal.ensure(node, "a:blip"));
    }
}

void writeBulletLook(package::Journal& journal, pugi::xml_node properties, const PropertySet::Values& values,
                     quint32 follows)
{
    const bool isFollowing = valueIn(values, follows, 0) != 0;
    if (follows == BulletColorFollows) {
        journal.removeChildren(properties, {"a:buClrTx", "a:buClr"});
        if (isFollowing) {
            journal.ensure(properties, "a:buClrTx");
        } else if (values.count(BulletColor) > 0) {
            pugi::xml_document color;
            valueIn(values, BulletColor, drawing::Color()).appendTo(color);
            journal.insertCopy(journal.ensure(properties, "a:buClr"), color.first_child());
        }
    } else if (follows == BulletSizeFollows) {
        journal.removeChildren(properties, {"a:buSzTx", "a:buSzPct", "a:buSzPts"});
        const int size = valueIn(values, BulletSize, 100);
        if (isFollowing)
            journal.ensure(properties, "a:buSzTx");
        else if (size < 0)
            journal.setAttribute(journal.ensure(properties, "a:buSzPts"), "val", -size * 100);
        else
            journal.setAttribute(journal.ensure(properties, "a:buSzPct"), "val", std::clamp(size, 25, 400) * 1000);
    } else {
        journal.removeChildren(properties, {"a:buFontTx", "a:buFont"});
        if (isFollowing)
            journal.ensure(properties, "a:buFontTx");
        else
            journal.setAttribute(journal.ensure(properties, "a:buFont"), "typeface",
                                 valueIn(values, BulletFont, QStringLiteral("Arial")).toStdString());
    }
}

void writeSpacing(package::Journal& journal, pugi::xml_node properties, const char* name, ParagraphProperty which,
                  int packed)
{
    const Spacing spacing = Spacing::unpacked(packed, which);
    const pugi::xml_node node = journal.ensure(properties, name);
    journal.removeChildren(node, {spacing.inLines ? "a:spcPts" : "a:spcPct"});
    const pugi::xml_node value = journal.ensure(node, spacing.inLines ? "a:spcPct" : "a:spcPts");
    journal.setAttribute(value, "val", std::llround(spacing.value * (spacing.inLines ? 100000 : 100)));
}

// Which group of elements a bullet's value belongs to; 0 for values that are no bullet's.
quint32 bulletGroup(quint32 id)
{
    switch (id) {
    case BulletKindProperty:
    case BulletCharacterProperty:
    case BulletNumberingStyle:
    case BulletStartNumber:
    case BulletPicture:
        return BulletKindProperty;
    case BulletColor:
    case BulletColorFollows:
        return BulletColorFollows;
    case BulletSize:
    case BulletSizeFollows:
        return BulletSizeFollows;
    case BulletFont:
    case BulletFontFollows:
        return BulletFontFollows;
    default:
        return 0;
    }
}

// --- one value ---

template<size_t Count>
const Attribute* attributeOf(const Attribute (&attributes)[Count], quint32 id)
{
    for (const Attribute& attribute : attributes)
        if (attribute.id == id)
            return &attribute;
    return nullptr;
}

const Attribute* attributeOf(PropertySet::Kind kind, quint32 id)
{
    return kind == PropertySet::Kind::Run ? attributeOf(runAttributes, id) : attributeOf(paragraphAttributes, id);
}

bool isWritten(PropertySet::Kind kind, quint32 id)
{
    if (attributeOf(kind, id))
        return true;
    if (kind == PropertySet::Kind::Paragraph)
        return bulletGroup(id) != 0 || id == Tabs || id == LineSpacing || id == SpaceBefore || id == SpaceAfter;
    const auto has = [id](const auto& elements) {
        return std::any_of(std::begin(elements), std::end(elements), [id](const Element& e) { return e.id == id; });
    };
    return has(faceElements) || has(runElements) || id == RunFill || id == RunOutline || id == RunEffects ||
           id == RunHighlight;
}

// What a bullet's element has to say as a whole: stated values, else those that the set was read with.
PropertySet::Values bulletValues(const PropertySet& set, const PropertySet::Values& present, quint32 group)
{
    PropertySet::Values values;
    for (const quint32 id :
         {BulletKindProperty, BulletCharacterProperty, BulletNumberingStyle, BulletStartNumber, BulletPicture,
          BulletColor, BulletColorFollows, BulletSize, BulletSizeFollows, BulletFont, BulletFontFollows}) {
        if (bulletGroup(id) != group)
            continue;
        const auto now = present.find(id);
        const bool keepsPresent = now != present.end() && !set.isOwn(id);
        if (keepsPresent)
            values[id] = now->second;
        else if (const PropertyValue* value = set.find(id))
            values[id] = *value;
    }
    // An own colour, size or font ends following the text.
    for (const auto& [follows, detail] :
         {std::pair(BulletColorFollows, BulletColor), std::pair(BulletSizeFollows, BulletSize),
          std::pair(BulletFontFollows, BulletFont)})
        if (group == follows && set.isOwn(detail) && !set.isOwn(follows))
            values[follows] = 0;
    if (group != BulletKindProperty || set.isOwn(BulletKindProperty))
        return values;
    if (set.isOwn(BulletCharacterProperty))
        values[BulletKindProperty] = 1;
    else if (set.isOwn(BulletNumberingStyle) || set.isOwn(BulletStartNumber))
        values[BulletKindProperty] = 2;
    else if (set.isOwn(BulletPicture))
        values[BulletKindProperty] = 3;
    return values;
}

class Writer
{
public:
    Writer(package::Journal& journal, package::Part& part, pugi::xml_node properties, PropertySet::Kind kind)
        : m_journal(journal)
        , m_part(part)
        , m_properties(properties)
        , m_kind(kind)
    {
    }

    void write(quint32 id, const PropertyValue& value)
    {
        if (const Attribute* attribute = attributeOf(m_kind, id))
            m_journal.setAttribute(m_properties, attribute->name, writeAttribute(attribute->form, value));
        else if (m_kind == PropertySet::Kind::Run)
            writeRunElement(id, value);
        else
            writeParagraphElement(id, value);
    }

    void remove(quint32 id)
    {
        if (const Attribute* attribute = attributeOf(m_kind, id)) {
            m_journal.removeAttribute(m_properties, attribute->name);
            return;
        }
        if (m_kind == PropertySet::Kind::Paragraph) {
            for (const Element& spacing : spacingElements)
                if (spacing.id == id)
                    m_journal.removeChildren(m_properties, {spacing.name});
            if (id == Tabs)
                m_journal.removeChildren(m_properties, {"a:tabLst"});
            return;
        }
        for (const Element& face : faceElements)
            if (face.id == id)
                m_journal.removeChildren(m_properties, {face.name});
        for (const Element& element : runElements)
            if (element.id == id)
                m_journal.removeChildren(m_properties, {element.name});
        if (id == RunFill)
            m_journal.remove(drawing::Fill::elementIn(m_properties));
        else if (id == RunOutline)
            m_journal.removeChildren(m_properties, {"a:ln"});
        else if (id == RunEffects)
            m_journal.removeChildren(m_properties, {"a:effectLst", "a:effectDag"});
        else if (id == RunHighlight)
            m_journal.removeChildren(m_properties, {"a:highlight"});
    }

    void writeBulletGroup(quint32 group, const PropertySet::Values& values)
    {
        if (group == BulletKindProperty)
            writeBulletKind(m_journal, m_part, m_properties, values);
        else
            writeBulletLook(m_journal, m_properties, values, group);
    }

    void removeBulletGroup(quint32 group)
    {
        if (group == BulletKindProperty)
            m_journal.removeChildren(m_properties, {"a:buNone", "a:buChar", "a:buAutoNum", "a:buBlip"});
        else if (group == BulletColorFollows)
            m_journal.removeChildren(m_properties, {"a:buClrTx", "a:buClr"});
        else if (group == BulletSizeFollows)
            m_journal.removeChildren(m_properties, {"a:buSzTx", "a:buSzPct", "a:buSzPts"});
        else
            m_journal.removeChildren(m_properties, {"a:buFontTx", "a:buFont"});
    }

private:
    void writeRunElement(quint32 id, const PropertyValue& value)
    {
        for (const Element& face : faceElements)
            if (face.id == id)
                writeFace(face.name, value);
        if (const auto* fill = std::get_if<drawing::Fill>(&value); fill && id == RunFill)
            fill->writeTo(m_journal, m_part, m_properties);
        else if (const auto* outline = std::get_if<drawing::Outline>(&value); outline && id == RunOutline)
            outline->writeTo(m_journal, m_part, m_properties);
        else if (const auto* effects = std::get_if<drawing::EffectList>(&value); effects && id == RunEffects)
            effects->writeTo(m_journal, m_properties);
        else if (const auto* color = std::get_if<drawing::Color>(&value); color && id == RunHighlight)
            writeHighlight(*color);
        else if (const auto* written = std::get_if<WrittenElement>(&value))
            writeWritten(id, *written);
    }

    void writeFace(const char* name, const PropertyValue& value)
    {
        const QString* face = std::get_if<QString>(&value);
        const pugi::xml_node node = m_journal.ensure(m_properties, name);
        for (const char* detail : {"panose", "pitchFamily", "charset"}) // of the old face
            m_journal.removeAttribute(node, detail);
        m_journal.setAttribute(node, "typeface", face ? face->toStdString() : std::string());
    }

    void writeHighlight(const drawing::Color& color)
    {
        m_journal.removeChildren(m_properties, {"a:highlight"});
        if (color.transparency() == 1) // not every program knows clear ones
            return;
        pugi::xml_document tree;
        color.appendTo(tree);
        m_journal.insertCopy(m_journal.ensure(m_properties, "a:highlight"), tree.first_child());
    }

    void writeWritten(quint32 id, const WrittenElement& written)
    {
        // "as the text" and an own look are two elements for one value.
        for (const Element& element : runElements) {
            const QByteArray start = QByteArray("<") + element.name;
            const bool isThis = written.xml.startsWith(start) && !std::isalnum(written.xml.at(start.size()));
            if (element.id == id && isThis)
                writeElement(m_journal, m_part, m_properties, element.name, written);
            else if (element.id == id)
                m_journal.removeChildren(m_properties, {element.name});
        }
    }

    void writeParagraphElement(quint32 id, const PropertyValue& value)
    {
        if (const auto* written = std::get_if<WrittenElement>(&value); written && id == Tabs)
            writeElement(m_journal, m_part, m_properties, "a:tabLst", *written);
        const int* packed = std::get_if<int>(&value);
        for (const Element& spacing : spacingElements)
            if (packed && spacing.id == id)
                writeSpacing(m_journal, m_properties, spacing.name, static_cast<ParagraphProperty>(id), *packed);
    }

    package::Journal& m_journal;
    package::Part& m_part;
    pugi::xml_node m_properties;
    PropertySet::Kind m_kind;
};

bool isProofingMark(std::string_view attribute)
{
    return attribute == "err" || attribute == "dirty" || attribute == "smtClean" || attribute == "smtId";
}

bool areEqual(pugi::xml_node a, pugi::xml_node b)
{
    if (std::strcmp(a.name(), b.name()) != 0 || std::strcmp(a.value(), b.value()) != 0)
        return false;
    const auto covers = [](pugi::xml_node one, pugi::xml_node other) {
        for (const pugi::xml_attribute attribute : one.attributes())
            if (!isProofingMark(attribute.name()) &&
                std::strcmp(attribute.value(), other.attribute(attribute.name()).value()) != 0)
                return false;
        return true;
    };
    if (!covers(a, b) || !covers(b, a))
        return false;
    pugi::xml_node x = a.first_child();
    pugi::xml_node y = b.first_child();
    for (; x && y; x = x.next_sibling(), y = y.next_sibling())
        if (!areEqual(x, y))
            return false;
    return !x && !y;
}

} // namespace

int twipsFromEmu(long long emu)
{
    return static_cast<int>(std::llround(static_cast<double>(emu) / emuPerTwip));
}

bool isTrue(const char* value)
{
    return std::strcmp(value, "1") == 0 || std::strcmp(value, "true") == 0 || std::strcmp(value, "on") == 0;
}

int thousandths(const char* value)
{
    const double number = std::atof(value);
    return static_cast<int>(std::lround(std::strchr(value, '%') ? number * 1000 : number));
}

int indexOfName(const char* const* names, int count, const char* name, int absent)
{
    for (int i = 0; i < count; ++i)
        if (std::strcmp(names[i], name) == 0)
            return i;
    return absent;
}

PropertySet::Values readProperties(PropertySet::Kind kind, pugi::xml_node properties, const package::Part* part)
{
    PropertySet::Values values;
    const auto readAttributes = [&](const auto& attributes) {
        for (const Attribute& attribute : attributes)
            if (const pugi::xml_attribute written = properties.attribute(attribute.name))
                values[attribute.id] = readAttribute(attribute.form, written.value());
    };
    if (kind == PropertySet::Kind::Run) {
        readAttributes(runAttributes);
        readRunElements(properties, part, values);
        return values;
    }
    readAttributes(paragraphAttributes);
    readSpacing(properties, values);
    readBullet(properties, part, values);
    if (const pugi::xml_node tabs = properties.child("a:tabLst"))
        values[Tabs] = readElement(tabs, nullptr);
    return values;
}

PropertyDifferences differences(const PropertySet& set, const PropertySet::Values& present, bool clearMissing)
{
    PropertyDifferences found;
    for (const auto& [id, value] : set.own())
        if (const auto now = present.find(id);
            isWritten(set.kind(), id) && (now == present.end() || now->second != value))
            found.changed.push_back(id);
    if (clearMissing)
        for (const auto& [id, value] : present)
            if (set.own().count(id) == 0 && !set.isLeftAlone(id))
                found.missing.push_back(id);
    return found;
}

void writeProperties(package::Journal& journal, package::Part& part, pugi::xml_node owner, const char* element,
                     const PropertySet& set, bool clearMissing)
{
    const PropertySet::Values present = readProperties(set.kind(), owner.child(element), &part);
    const auto [changed, missing] = differences(set, present, clearMissing);
    if (changed.empty() && missing.empty())
        return;

    Writer writer(journal, part, journal.ensure(owner, element), set.kind());
    const bool isParagraph = set.kind() == PropertySet::Kind::Paragraph;
    std::set<quint32> bulletGroups;
    for (const quint32 id : changed) {
        if (const quint32 group = isParagraph ? bulletGroup(id) : 0)
            bulletGroups.insert(group);
        else
            writer.write(id, set.own().at(id));
    }
    for (const quint32 id : missing) {
        if (const quint32 group = isParagraph ? bulletGroup(id) : 0)
            bulletGroups.insert(group);
        else
            writer.remove(id);
    }
    for (const quint32 group : bulletGroups) {
        const auto belongs = [group](const auto& entry) { return bulletGroup(entry.first) == group; };
        if (std::any_of(set.own().begin(), set.own().end(), belongs))
            writer.writeBulletGroup(group, bulletValues(set, clearMissing ? PropertySet::Values() : present, group));
        else
            writer.removeBulletGroup(group);
    }
}

bool haveEqualFormat(pugi::xml_node oneRun, pugi::xml_node otherRun)
{
    const pugi::xml_node one = oneRun.child("a:rPr");
    const pugi::xml_node other = otherRun.child("a:rPr");
    const auto isPlain = [](pugi::xml_node properties) {
        for (const pugi::xml_attribute attribute : properties.attributes())
            if (!isProofingMark(attribute.name()))
                return false;
        return !properties.first_child();
    };
    if (!one || !other)
        return isPlain(one) && isPlain(other);
    return areEqual(one, other);
}

} // namespace text
