#include "host/text/textstyle.h"

#include "host/drawing/scheme.h"
#include "host/text/writtenproperties.h"

#include <pugixml.hpp>

namespace text
{

namespace
{

template<class T>
std::optional<T> optionalValue(const PropertySet& set, quint32 id)
{
    const PropertyValue* found = set.find(id);
    const T* typed = found ? std::get_if<T>(found) : nullptr;
    return typed ? std::optional<T>(*typed) : std::nullopt;
}

// The theme lists faces by writing system; a language without a region takes the first of its country.
const char* writingSystemOf(const QString& language)
{
    const QString plain = language.toLower();
    if (plain.startsWith(QLatin1String("ja")))
        return "Jpan";
    if (plain.startsWith(QLatin1String("ko")))
        return "Hang";
    const bool isTraditional = plain == QLatin1String("zh-tw") || plain == QLatin1String("zh-hk") ||
                               plain == QLatin1String("zh-mo") || plain.startsWith(QLatin1String("zh-hant"));
    return isTraditional ? "Hant" : "Hans";
}

QVector<TabStop> tabStops(const WrittenElement& written)
{
    QVector<TabStop> stops;
    pugi::xml_document tree;
    if (!tree.load_buffer(written.xml.constData(), static_cast<size_t>(written.xml.size())))
        return stops;
    for (const pugi::xml_node tab : tree.document_element().children("a:tab"))
        stops.append({double(twipsFromEmu(tab.attribute("pos").as_llong())), tab.attribute("algn").as_string("l")[0]});
    return stops;
}

Bullet bulletOf(const PropertySet& set, const drawing::ThemeFontScheme* fonts)
{
    Bullet bullet;
    bullet.kind = std::clamp(set.bulletKind(), 0, 3);
    if (bullet.kind == 0)
        return bullet;
    if (const int character = set.get(BulletCharacterProperty); character > 0)
        bullet.character = static_cast<uint>(character);
    bullet.style = std::max(0, set.get(BulletNumberingStyle));
    bullet.start = std::max(1, set.get(BulletStartNumber));
    bullet.picture = set.value<drawing::Blip>(BulletPicture);
    if (set.get(BulletFontFollows) != 1)
        bullet.font = resolvedFace(set.text(BulletFont), fonts, {});
    if (set.get(BulletColorFollows) != 1)
        bullet.color = optionalValue<drawing::Color>(set, BulletColor);
    if (set.get(BulletSizeFollows) != 1 && set.has(BulletSize))
        bullet.size = set.get(BulletSize);
    return bullet;
}

} // namespace

const QString& CharacterStyle::faceName(Script script) const
{
    return script == Script::EastAsian ? eastAsian : script == Script::Complex ? complex : latin;
}

QString resolvedFace(const QString& name, const drawing::ThemeFontScheme* fonts, const QString& language)
{
    if (!name.startsWith(QLatin1Char('+')))
        return name;
    if (!fonts)
        return {};
    const QString face = fonts->resolve(name);
    if (!face.isEmpty() && !face.startsWith(QLatin1Char('+')))
        return face;
    if (!name.endsWith(QLatin1String("-ea")))
        return {};
    const drawing::FontCollection& faces =
        name.startsWith(QLatin1String("+mj")) ? fonts->majorFont() : fonts->minorFont();
    return faces.scriptFonts().value(QLatin1String(writingSystemOf(language)));
}

CharacterStyle characterStyle(const PropertySet& set, const drawing::ThemeFontScheme* fonts)
{
    CharacterStyle style;
    style.size = std::clamp(set.size(), 20, 80000);
    style.bold = set.get(RunBold) == 1;
    style.italic = set.get(RunItalic) == 1;
    style.underline = std::max(0, set.get(RunUnderline));
    style.strike = std::max(0, set.get(RunStrike));
    style.capitals = std::max(0, set.get(RunCapitals));
    if (set.has(RunSpacing))
        style.spacing = set.get(RunSpacing);
    style.kerning = style.size >= set.get(RunKerning); // absent and 0: all sizes
    if (set.has(RunBaseline))
        style.baseline = std::clamp(set.get(RunBaseline) / 100000.0, -1.0, 1.0);

    const QString language = set.text(RunLanguage);
    style.isEastAsianText = isEastAsianLanguage(language);
    const auto face = [&](quint32 id, const char* theme) {
        const QString name = set.text(id);
        return resolvedFace(name.isEmpty() ? QString(QLatin1String(theme)) : name, fonts, language);
    };
    style.latin = face(RunLatinFace, "+mn-lt");
    style.eastAsian = face(RunEastAsianFace, "+mn-ea");
    style.complex = resolvedFace(set.text(RunComplexFace), fonts, language);

    style.fill = optionalValue<drawing::Fill>(set, RunFill);
    style.outline = optionalValue<drawing::Outline>(set, RunOutline);
    style.effects = optionalValue<drawing::EffectList>(set, RunEffects);
    style.highlight = optionalValue<drawing::Color>(set, RunHighlight);
    if (set.has(RunClickLink)) {
        style.isLink = true;
        style.underline = std::max(1, style.underline);
        const bool hasOwnColor = set.value<WrittenElement>(RunClickLink).xml.contains("hlinkClr");
        if (!hasOwnColor)
            style.fill.reset();
    }
    return style;
}

ParagraphStyle paragraphStyle(const PropertySet& set, const drawing::ThemeFontScheme* fonts)
{
    ParagraphStyle style;
    const auto read = [&set](quint32 id, double& value) {
        if (set.has(id))
            value = set.get(id);
    };
    style.level = std::clamp(set.level(), 0, 8);
    style.alignment = std::max(1, set.get(ParagraphAlignment));
    read(LeftIndent, style.left);
    read(FirstLineIndent, style.first);
    read(RightIndent, style.right);
    read(DefaultTab, style.defaultTab);
    style.rightToLeft = set.get(RightToLeft) == 1;
    style.hangsPunctuation = set.get(HangingPunctuation) != 0;
    const auto readSpacing = [&set](ParagraphProperty which, Spacing& spacing) {
        if (set.has(which))
            spacing = set.spacing(which);
    };
    readSpacing(LineSpacing, style.lines);
    readSpacing(SpaceBefore, style.before);
    readSpacing(SpaceAfter, style.after);
    if (set.has(Tabs))
        style.tabs = tabStops(set.value<WrittenElement>(Tabs));
    style.bullet = bulletOf(set, fonts);
    return style;
}

} // namespace text
