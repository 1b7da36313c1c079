#include "zenpando/document/slides/colours/color_names.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/presentation.h"
#include "host/document/shapenode.h"
#include "host/document/slidebase.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/package/package.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

using drawing::Color;

namespace BEAUTIFYDOCUMENT
{

namespace
{

bool bearsWhite(QRgb color)
{
    return drawing::contrast(color, qRgb(255, 255, 255)) >= drawing::readableContrast;
}

bool isGrey(QRgb color)
{
    constexpr int leastChroma = 56;
    return chromaOf(color) < leastChroma;
}

std::string accentName(int accent)
{
    return "accent" + std::to_string(accent - Color::Accent1 + 1);
}

bool isOfText(pugi::xml_node node)
{
    static constexpr std::array<std::string_view, 3> parts{"a:p", "a:lstStyle", "p:txStyles"};
    for (; node; node = node.parent())
        if (std::ranges::find(parts, std::string_view(node.name())) != parts.end())
            return true;
    return false;
}

bool isOfGround(pugi::xml_node node)
{
    while (node && std::string_view(node.name()) != "p:bg")
        node = node.parent();
    return !node.empty();
}

// Of pictures, marked letters, effects and guides.
bool keepsColor(pugi::xml_node node)
{
    static constexpr std::array<std::string_view, 5> parts{"a:blip", "a:highlight", "p:timing", "a:extLst", "p:extLst"};
    for (; node; node = node.parent())
        if (std::ranges::find(parts, std::string_view(node.name())) != parts.end())
            return true;
    return false;
}

using Roots = std::vector<pugi::xml_node>;

// All elements of this name, in one step.
template<class Change>
HRESULT changeEach(SlideBase& page, const Roots& roots, const char* name, Change change)
{
    return page.presentation().transactionTool().change([&] {
        package::Journal& journal = page.journal();
        const package::Journal::AllBranches keep(journal);
        for (const pugi::xml_node root : roots)
            for (const pugi::xml_node node : package::findNamed(root, name))
                change(node, journal);
        return S_OK;
    });
}

template<class Change>
HRESULT changeEach(SlideBase& page, const char* name, Change change)
{
    return changeEach(page, {page.part()->root()}, name, change);
}

HRESULT rename(SlideBase& page, const std::map<std::string, std::string>& names)
{
    if (names.empty())
        return S_OK;
    return changeEach(page, "a:schemeClr", [&](pugi::xml_node color, package::Journal& journal) {
        if (const auto name = names.find(color.attribute("val").value()); name != names.end())
            journal.setAttribute(color, "val", name->second);
    });
}

// Of the colours in a gradient, the one that is the plain first accent, or will be.
QRgb leadingIn(pugi::xml_node stops, const std::map<std::string, QRgb>& former, QRgb formerAccent)
{
    std::optional<QRgb> first;
    for (const pugi::xml_node stop : stops.children("a:gs")) {
        const std::string name = stop.child("a:schemeClr").attribute("val").value();
        if (name == "accent1")
            return formerAccent;
        if (const auto color = former.find(name); color != former.end() && !first)
            first = color->second;
    }
    return first.value_or(formerAccent);
}

// Gradients from one of these colours to another, which become shades of the accent that they all take, and run on to
// other hues.
HRESULT shadeStops(SlideBase& page, const std::map<std::string, QRgb>& former, QRgb formerAccent, const QColor& accent)
{
    return changeEach(page, "a:gs", [&](pugi::xml_node stop, package::Journal& journal) {
        const pugi::xml_node node = stop.child("a:schemeClr");
        const auto color = former.find(node.attribute("val").value());
        if (color == former.end() || node.first_child())
            return;
        constexpr int degree = 60000;           // as files have it
        constexpr int step = 10, lightest = 60; // percent
        const float wanted = drawing::relativeLuminance(color->second);
        int tint = 0;
        const auto luminance = [&](int percent) {
            Color shade = Color::fromQColor(accent);
            shade.setBrightness(percent / 100.0);
            return drawing::relativeLuminance(shade.toRgb());
        };
        while (tint < lightest && luminance(tint + step) <= wanted)
            tint += step;
        if (const int hue = hueStep(leadingIn(stop.parent(), former, formerAccent), color->second); hue != 0)
            journal.setAttribute(journal.insert(node, "a:hueOff"), "val", degree * hue);
        if (tint == 0)
            return;
        journal.setAttribute(journal.insert(node, "a:lumMod"), "val", drawing::whole / 100 * (100 - tint));
        journal.setAttribute(journal.insert(node, "a:lumOff"), "val", drawing::whole / 100 * tint);
    });
}

} // namespace

HRESULT joinEqualAccents(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming)
{
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    std::map<QRgb, std::vector<int>> equal;
    for (int accent = Color::Accent1; accent <= Color::Accent6; ++accent)
        equal[Color(Color::SchemeColor(accent)).toRgb(theme)].push_back(accent);

    std::map<std::string, std::string> names;
    const std::map<QRgb, std::string> plain{{Color(Color::Background1).toRgb(theme), "bg1"},
                                            {Color(Color::Text1).toRgb(theme), "tx1"}};
    const bool hasOthers = std::ranges::any_of(equal, [&](const auto& one) { return !plain.contains(one.first); });
    for (const auto& [color, accents] : equal) {
        if (const auto name = plain.find(color); hasOthers && name != plain.end()) {
            for (const int accent : accents)
                names[accentName(accent)] = name->second;
            continue;
        }
        const auto fitting = std::ranges::find_if(accents, [&, color = color](int accent) {
            const QRgb next = accent < coming.size() ? coming[accent].rgb() : color;
            return bearsWhite(next) == bearsWhite(color) && isGrey(next) == isGrey(color);
        });
        const int kept = fitting == accents.end() ? accents.front() : *fitting;
        for (const int accent : accents)
            if (accent != kept)
                names[accentName(accent)] = accentName(kept);
    }
    return rename(page, names);
}

HRESULT nameByLightness(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming)
{
    constexpr float dark = 0.1f, light = 0.5f;
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    const auto lightness = [&](Color::SchemeColor slot) {
        return drawing::relativeLuminance(Color(slot).toRgb(theme));
    };
    std::map<std::string, std::string> names;
    if (lightness(Color::Dark1) > lightness(Color::Light1))
        names = {{"dk1", "lt1"}, {"lt1", "dk1"}};
    const bool isUsual = coming.size() > Color::Light2 && drawing::relativeLuminance(coming[Color::Dark2].rgb()) <
                                                              drawing::relativeLuminance(coming[Color::Light2].rgb());
    const auto add = [&](Color::SchemeColor slot, const char* own, const char* other) {
        names[own] = other;
        for (const auto& [alias, name] : {std::pair(Color::Background2, "bg2"), {Color::Text2, "tx2"}})
            if (seen.colorMapping().mapColor(alias) == slot)
                names[name] = other;
    };
    if (isUsual && lightness(Color::Light2) < dark)
        add(Color::Light2, "lt2", "dk2");
    if (isUsual && lightness(Color::Dark2) > light)
        add(Color::Dark2, "dk2", "lt2");
    return rename(page, names);
}

HRESULT nameByStrength(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming)
{
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    std::map<std::string, std::string> names;
    std::map<std::string, QRgb> former;
    const auto add = [&](const char* name, Color::SchemeColor slot) {
        names[name] = "accent1";
        former[name] = Color(slot).toRgb(theme);
    };
    for (const auto& [slot, name] :
         {std::pair(Color::Dark1, "dk1"), {Color::Light1, "lt1"}, {Color::Dark2, "dk2"}, {Color::Light2, "lt2"}})
        if (slot < coming.size() && shinesAsGround(QColor(Color(slot).toRgb(theme))) && !shinesAsGround(coming[slot])) {
            add(name, slot);
            if (seen.colorMapping().mapColor(Color::Text2) == slot) // titles
                add("tx2", slot);
        }
    if (const HRESULT code =
            names.empty() ? S_OK
                          : shadeStops(page, former, Color(Color::Accent1).toRgb(theme), coming.value(Color::Accent1));
        failed(code))
        return code;
    return rename(page, names);
}

namespace
{

// How one gets from a colour of the theme to a shade of it.
struct Tint {
    std::string name;
    int saturation; // modulates
    int brightness; // percent
};

using Accents = std::vector<std::pair<std::string, QRgb>>;

// As light as the colour.
int brightnessBeside(QRgb accent, QRgb color)
{
    const double own = QColor(accent).lightnessF(), wanted = QColor(color).lightnessF();
    return qRound(100 * (wanted < own ? wanted / own - 1 : (wanted - own) / (1 - own)));
}

// Of the accents that are seen beside it: a glowing gold goes with a calm one.
std::optional<Tint> shadeOf(QRgb color, const Accents& accents, const std::set<std::string>& beside)
{
    constexpr int sameHue = 12; // degrees
    for (const auto& [name, own] : accents)
        if (beside.contains(name) && !isGrey(own) && hueDistance(own, color) <= sameHue)
            return Tint{name, drawing::whole, brightnessBeside(own, color)};
    return {};
}

// A lighter one that was mixed from an accent and white.
std::optional<Tint> tintOf(QRgb color, const Accents& accents)
{
    constexpr int step = 5, most = 90; // percent
    constexpr int exact = 3;           // of 255
    for (const auto& [name, own] : accents)
        for (int white = step; white <= most && !isGrey(own); white += step) {
            const auto mixed = [white](int part) { return part + (255 - part) * white / 100; };
            if (differenceBetween(qRgb(mixed(qRed(own)), mixed(qGreen(own)), mixed(qBlue(own))), color) > exact)
                continue;
            return Tint{name, qRound(drawing::whole * QColor(color).hslSaturationF() / QColor(own).hslSaturationF()),
                        brightnessBeside(own, color)};
        }
    return {};
}

// The coloured ones of a theme. Words take those for texts first. Areas in such a colour go by its place in the theme:
// where that will hold a dark one, they are to stay strong.
class StrongNames
{
public:
    explicit StrongNames(const drawing::SchemeColorInterpreter& theme)
    {
        for (int accent = Color::Accent1; accent <= Color::Accent6; ++accent)
            m_accents.emplace_back(accentName(accent), Color(Color::SchemeColor(accent)).toRgb(theme));
        for (const auto& [slot, name] : {std::pair(Color::Text1, "tx1"), {Color::Text2, "tx2"}})
            m_texts.emplace_back(name, Color(slot).toRgb(theme));
        for (const auto& [slot, name] :
             {std::pair(Color::Dark1, "dk1"), {Color::Light1, "lt1"}, {Color::Dark2, "dk2"}, {Color::Light2, "lt2"}})
            if (const QRgb own = Color(slot).toRgb(theme); own == m_texts[0].second || own == m_texts[1].second)
                m_ofAreas.emplace_back(name, own);
        if (const QRgb own = Color(Color::Light2).toRgb(theme); drawing::relativeLuminance(own) < darkGround)
            for (Accents* names : {&m_texts, &m_ofAreas}) // a navy for bands, and for the titles beside them
                names->emplace_back("lt2", own);
        for (const auto& [slot, name] : {std::pair(Color::Dark1, "dk1"), {Color::Dark2, "dk2"}})
            if (const QRgb own = Color(slot).toRgb(theme); drawing::relativeLuminance(own) < darkGround)
                m_ofGrounds.emplace_back(name, own);
    }

    // A dark page stays one, though an accent may have the same colour: the next theme's may be a glaring one.
    std::string nameForGround(QRgb color) const
    {
        const auto name = std::ranges::find(m_ofGrounds, color, &std::pair<std::string, QRgb>::second);
        return name == m_ofGrounds.end() ? nameFor(color, false) : name->first;
    }

    std::string nameFor(QRgb color, bool isText) const // empty when none looks like it
    {
        const int alike = isText ? 16 : 8; // of 255; thin letters show less of a difference than areas
        for (const auto* names : isText ? std::array{&m_texts, &m_accents} : std::array{&m_accents, &m_ofAreas})
            for (const auto& [name, own] : *names)
                if (!isGrey(own) && differenceBetween(own, color) <= alike)
                    return name;
        return {};
    }
    std::optional<Tint> tintFor(QRgb color) const { return tintOf(color, m_accents); }
    bool isTintOfMain(QRgb color) const { return tintOf(color, {m_accents.front()}).has_value(); }
    std::optional<Tint> shadeFor(QRgb color, const std::set<std::string>& beside) const
    {
        return shadeOf(color, m_accents, beside);
    }

private:
    static constexpr float darkGround = 0.1f; // of luminance
    Accents m_accents, m_texts, m_ofAreas, m_ofGrounds;
};

bool isPartOf(const QSet<int>& shapes, pugi::xml_node node)
{
    while (node && std::string_view(node.name()) != "p:sp")
        node = node.parent();
    return shapes.contains(node.child("p:nvSpPr").child("p:cNvPr").attribute("id").as_int(-1));
}

// A dark shade of a light accent glares: it is to be no more vivid than the colour was.
void becomeCalm(Tint& shade, QRgb color, const QVector<QColor>& coming)
{
    for (int accent = Color::Accent1; accent <= std::min<int>(Color::Accent6, int(coming.size()) - 1); ++accent)
        if (accentName(accent) == shade.name && shade.brightness < 0)
            if (const int next = chromaOf(drawing::withBrightness(coming[accent].rgb(), shade.brightness / 100.0));
                next > chromaOf(color))
                shade.saturation = shade.saturation * chromaOf(color) / next;
}

// On which dark words can be read: beside a darker accent it is no darker.
void stayPale(Tint& tint, QRgb color, const QVector<QColor>& coming)
{
    for (int accent = Color::Accent1; accent <= std::min<int>(Color::Accent6, int(coming.size()) - 1); ++accent)
        if (accentName(accent) == tint.name)
            tint.brightness = std::max(tint.brightness, brightnessBeside(coming[accent].rgb(), color));
}

// The style of a shape names accents also where it has colours of its own.
bool isOfCoveredStyle(pugi::xml_node node)
{
    static constexpr std::array<std::string_view, 5> fills{"a:solidFill", "a:noFill", "a:gradFill", "a:blipFill",
                                                           "a:pattFill"};
    const pugi::xml_node reference = node.parent(), style = reference.parent();
    if (std::string_view(style.name()) != "p:style")
        return false;
    const pugi::xml_node own = style.parent().child("p:spPr").find_child(
        [](pugi::xml_node part) { return std::ranges::find(fills, std::string_view(part.name())) != fills.end(); });
    return !own.empty() || std::string_view(reference.name()) != "a:fillRef";
}

// Drawn in tones of the theme, with which the whole picture changes.
bool isOfTonedPicture(pugi::xml_node node)
{
    return std::string_view(node.parent().name()) == "a:duotone" && !isOfText(node);
}

// Smart art is kept beside its page: as it is drawn, and the data from which other programs lay it out anew.
Roots withSmartArts(SlideBase& page)
{
    Roots roots{page.part()->root()};
    for (const pugi::xml_node frame : package::findNamed(page.part()->root(), "p:graphicFrame"))
        for (const package::Part* part : {shapenode::diagramDrawing(frame), shapenode::diagramData(frame)})
            if (part && part->isXml())
                roots.push_back(part->root());
    return roots;
}

// The accents by which a page calls the colours of what is drawn on it, or will do so.
std::set<std::string> namesOfAreas(const Roots& roots, const StrongNames& names)
{
    std::set<std::string> found;
    const auto isOfArea = [](pugi::xml_node node) {
        return !isOfText(node) && !keepsColor(node) && !isOfCoveredStyle(node);
    };
    for (const pugi::xml_node root : roots) {
        for (const pugi::xml_node node : package::findNamed(root, "a:schemeClr"))
            if (isOfArea(node) || isOfTonedPicture(node))
                found.insert(node.attribute("val").value());
        for (const pugi::xml_node node : package::findNamed(root, "a:srgbClr"))
            if (const QRgb color = Color::fromElement(node).base().toRgb(); !isGrey(color) && isOfArea(node)) {
                const std::optional<Tint> tint = names.tintFor(color);
                found.insert(tint ? tint->name : names.nameFor(color, false));
            }
    }
    return found;
}

// The edge of letters goes with their shadow, or with what they are filled with.
std::set<std::string> namesOfLettersWithEdge(pugi::xml_node edge, const StrongNames& names)
{
    std::set<std::string> found;
    const pugi::xml_node line = edge.parent().parent(), letters = line.parent();
    if (std::string_view(line.name()) == "a:ln" && std::string_view(letters.name()) == "a:rPr")
        for (const pugi::xml_node node : package::findNamed(letters, "a:srgbClr"))
            found.insert(names.nameFor(Color::fromElement(node).base().toRgb(), false));
    return found;
}

} // namespace

HRESULT nameLikeTheme(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming, const QSet<QRgb>& known,
                      QSet<QRgb>& others)
{
    const StrongNames names(seen.themeAgent().interpreter());
    const Roots roots = withSmartArts(page);
    const std::set<std::string> ofAreas = namesOfAreas(roots, names);
    const QSet<int> logos = partsOfDrawnLogos(page);
    return changeEach(page, roots, "a:srgbClr", [&](pugi::xml_node node, package::Journal& journal) {
        const QRgb color = Color::fromElement(node).base().toRgb();
        const bool isPale = isGrey(color) && !isOfText(node) && !isOfGround(node) && names.isTintOfMain(color);
        if ((isGrey(color) && !isPale) || keepsColor(node) || known.contains(color) || isPartOf(logos, node))
            return;
        const std::string name = isOfGround(node) ? names.nameForGround(color) : names.nameFor(color, isOfText(node));
        const std::set<std::string> beside = isOfText(node) ? namesOfLettersWithEdge(node, names) : ofAreas;
        const bool mayBeShade = name.empty() && (!isOfText(node) || !beside.empty()) && !node.first_child();
        std::optional<Tint> tint = mayBeShade ? names.tintFor(color) : std::nullopt;
        if (isPale && tint)
            stayPale(*tint, color, coming);
        if (mayBeShade && !tint) {
            tint = names.shadeFor(color, beside);
            if (tint)
                becomeCalm(*tint, color, coming);
        }
        if (name.empty() && !tint) {
            others.insert(color);
            return;
        }
        journal.rename(node, "a:schemeClr");
        journal.setAttribute(node, "val", tint ? tint->name : name);
        if (!tint)
            return;
        constexpr int percent = drawing::whole / 100;
        if (tint->saturation != drawing::whole)
            journal.setAttribute(journal.insert(node, "a:satMod"), "val", tint->saturation);
        if (tint->brightness != 0)
            journal.setAttribute(journal.insert(node, "a:lumMod"), "val", percent * (100 - std::abs(tint->brightness)));
        if (tint->brightness > 0)
            journal.setAttribute(journal.insert(node, "a:lumOff"), "val", percent * tint->brightness);
    });
}

HRESULT giveNames(SlideBase& page, const std::map<QRgb, GivenName>& names)
{
    if (names.empty())
        return S_OK;
    const QSet<int> logos = partsOfDrawnLogos(page);
    return changeEach(page, "a:srgbClr", [&](pugi::xml_node node, package::Journal& journal) {
        const auto name = names.find(Color::fromElement(node).base().toRgb());
        if (name == names.end() || keepsColor(node) || isPartOf(logos, node))
            return;
        const GivenName& given = name->second;
        const bool isText = isOfText(node);
        if (isText && given.paler > 0)
            return;
        journal.rename(node, "a:schemeClr");
        journal.setAttribute(node, "val", isText ? given.ofText : given.ofFill);
        constexpr int percent = drawing::whole / 100;
        if (const int less = std::max(given.darker, given.paler); less > 0 && !isText)
            journal.setAttribute(journal.insert(node, "a:lumMod"), "val", percent * (100 - less));
        if (given.paler > 0)
            journal.setAttribute(journal.insert(node, "a:lumOff"), "val", percent * given.paler);
    });
}

std::map<QRgb, int> colorsByHand(SlideBase& page)
{
    std::map<QRgb, int> colors;
    for (const pugi::xml_node node : package::findNamed(page.part()->root(), "a:srgbClr"))
        if (!keepsColor(node))
            ++colors[Color::fromElement(node).base().toRgb()];
    return colors;
}

int accentsNamed(SlideBase& page)
{
    return int(std::ranges::count_if(package::findNamed(page.part()->root(), "a:schemeClr"), [](pugi::xml_node node) {
        return std::string_view(node.attribute("val").value()).starts_with("accent");
    }));
}

bool isLikeTheme(QRgb color, bool isText, const drawing::SchemeColorInterpreter& theme)
{
    const StrongNames names(theme);
    return !isGrey(color) && (!names.nameFor(color, isText).empty() || (!isText && names.tintFor(color)));
}

// In percent: the shade of the coming colour that is about as light as the former one.
static int brightnessLike(QRgb former, const QColor& coming)
{
    constexpr int step = 5, most = 90;
    const auto distance = [&](int percent) {
        Color shade = Color::fromQColor(coming);
        shade.setBrightness(percent / 100.0);
        return std::abs(drawing::relativeLuminance(shade.toRgb()) - drawing::relativeLuminance(former));
    };
    int best = 0;
    for (int percent = -most; percent <= most; percent += step)
        if (distance(percent) < distance(best))
            best = percent;
    return best;
}

HRESULT joinGroundGradient(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming)
{
    constexpr int grey = 16; // of 255, between the channels
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    const auto hasHueAt = [&](pugi::xml_node node) { return chromaOf(Color::fromElement(node).toRgb(theme)) >= grey; };
    return changeEach(page, "p:bg", [&](pugi::xml_node ground, package::Journal& journal) {
        const std::vector<pugi::xml_node> named = package::findNamed(ground, "a:schemeClr");
        const Color leading = named.empty() ? Color() : Color::fromElement(named.front()).base();
        const int slot = seen.colorMapping().mapColor(leading.getScheme());
        if (named.empty() || slot < 0 || slot >= coming.size())
            return;
        std::vector<pugi::xml_node> joining;
        for (const pugi::xml_node stop : package::findNamed(ground, "a:gs"))
            if (const pugi::xml_node node = stop.child("a:srgbClr"); node && hasHueAt(node))
                joining.push_back(node);
        if (joining.empty())
            return;
        for (const pugi::xml_node node : named) // a black may be a blue in the next theme
            if (Color::fromElement(node) == leading && !hasHueAt(node))
                joining.push_back(node);
        for (const pugi::xml_node node : joining) {
            Color shade = leading;
            shade.setBrightness(brightnessLike(Color::fromElement(node).toRgb(theme), coming[slot]) / 100.0);
            const pugi::xml_node stop = node.parent();
            journal.remove(node);
            pugi::xml_document holder;
            shade.appendTo(holder);
            journal.insertCopy(stop, holder.first_child());
        }
    });
}

HRESULT keepGreysQuiet(SlideBase& page, const QVector<QColor>& former)
{
    constexpr int grey = 24, quiet = 48, loud = 64; // between the channels
    const drawing::SchemeColorInterpreter theme = page.themeAgent().interpreter();
    const drawing::SchemeColorMapping mapping = page.colorMapping();
    return changeEach(page, "a:schemeClr", [&](pugi::xml_node node, package::Journal& journal) {
        const Color color = Color::fromElement(node);
        const int slot = mapping.mapColor(color.getScheme());
        if (slot < 0 || slot > Color::Light2 || slot >= former.size() || color.brightness() <= 0 ||
            node.child("a:satMod") || chromaOf(former[slot].rgb()) >= grey)
            return;
        if (const int chroma = chromaOf(color.toRgb(theme)); chroma > loud)
            journal.setAttribute(journal.insert(node, "a:satMod"), "val", drawing::whole / chroma * quiet);
    });
}

HRESULT keepLettersDark(SlideBase& page, const QVector<QColor>& former)
{
    constexpr int most = 95; // percent
    if (former.size() <= Color::Dark1)
        return S_OK;
    const drawing::SchemeColorInterpreter theme = page.themeAgent().interpreter();
    const drawing::SchemeColorMapping mapping = page.colorMapping();
    return changeEach(page, "a:schemeClr", [&](pugi::xml_node node, package::Journal& journal) {
        const Color color = Color::fromElement(node);
        pugi::xml_node share = node.child("a:lumMod"), offset = node.child("a:lumOff");
        if (mapping.mapColor(color.getScheme()) != Color::Dark1 || color.transforms().size() != 2 ||
            color.brightness() <= 0 || !isOfText(node))
            return;
        const auto luminance = [](Color shade, int percent) {
            shade.setBrightness(percent / 100.0);
            return drawing::relativeLuminance(shade.toRgb());
        };
        const int present = qRound(100 * color.brightness());
        const float wanted = luminance(Color::fromQColor(former[Color::Dark1]), present);
        const Color own = Color::fromRgb(color.base().toRgb(theme));
        int percent = 0;
        while (percent < most && luminance(own, percent + 1) <= wanted)
            ++percent;
        // The nearest one: a little darker each time, colours tried in turn would add up.
        if (percent < most && luminance(own, percent + 1) - wanted < wanted - luminance(own, percent))
            ++percent;
        if (percent == present)
            return;
        journal.setAttribute(share, "val", drawing::whole / 100 * (100 - percent));
        journal.setAttribute(offset, "val", drawing::whole / 100 * percent);
    });
}

HRESULT renameInGround(SlideBase& page, Color::SchemeColor former, const std::string& name)
{
    return changeEach(page, "p:bg", [&](pugi::xml_node ground, package::Journal& journal) {
        for (pugi::xml_node color : package::findNamed(ground, "a:schemeClr"))
            if (const int scheme = Color::fromElement(color).getScheme();
                scheme == former || scheme == Color::Placeholder)
                journal.setAttribute(color, "val", name);
    });
}

bool isStrongColor(const QColor& color, double darkest)
{
    constexpr double saturated = 0.5, lightest = 0.8;
    return color.hslSaturationF() > saturated && color.lightnessF() > darkest && color.lightnessF() < lightest;
}

bool shinesAsGround(const QColor& color)
{
    constexpr double darkest = 0.3;
    constexpr float leastLuminance = 0.15f;
    return isStrongColor(color) ||
           (isStrongColor(color, darkest) && drawing::relativeLuminance(color.rgb()) > leastLuminance);
}

} // namespace BEAUTIFYDOCUMENT
