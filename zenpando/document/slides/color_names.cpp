#include "zenpando/document/slides/color_names.h"

#include "host/document/presentation.h"
#include "host/document/slidebase.h"
#include "host/drawing/contrast.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/package/package.h"

#include <algorithm>
#include <map>
#include <string>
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
    const auto [least, most] = std::minmax({qRed(color), qGreen(color), qBlue(color)});
    return most - least < leastChroma;
}

HRESULT rename(SlideBase& page, const std::map<std::string, std::string>& names)
{
    if (names.empty())
        return S_OK;
    return page.presentation().transactionTool().change([&] {
        package::Journal& journal = page.journal();
        const package::Journal::AllBranches keep(journal);
        for (const pugi::xml_node color : package::findNamed(page.part()->root(), "a:schemeClr"))
            if (const auto name = names.find(color.attribute("val").value()); name != names.end())
                journal.setAttribute(color, "val", name->second);
        return S_OK;
    });
}

} // namespace

HRESULT joinEqualAccents(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming)
{
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    std::map<QRgb, std::vector<int>> equal;
    for (int accent = Color::Accent1; accent <= Color::Accent6; ++accent)
        equal[Color(Color::SchemeColor(accent)).toRgb(theme)].push_back(accent);

    const auto nameOf = [](int accent) { return "accent" + std::to_string(accent - Color::Accent1 + 1); };
    std::map<std::string, std::string> names;
    for (const auto& [color, accents] : equal) {
        const auto fitting = std::ranges::find_if(accents, [&, color = color](int accent) {
            const QRgb next = accent < coming.size() ? coming[accent].rgb() : color;
            return bearsWhite(next) == bearsWhite(color) && isGrey(next) == isGrey(color);
        });
        const int kept = fitting == accents.end() ? accents.front() : *fitting;
        for (const int accent : accents)
            if (accent != kept)
                names[nameOf(accent)] = nameOf(kept);
    }
    return rename(page, names);
}

HRESULT nameByLightness(SlideBase& page, SlideBase& seen)
{
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    const auto lightness = [&](Color::SchemeColor slot) {
        return drawing::relativeLuminance(Color(slot).toRgb(theme));
    };
    if (lightness(Color::Dark1) <= lightness(Color::Light1))
        return S_OK;
    return rename(page, {{"dk1", "lt1"}, {"lt1", "dk1"}});
}

HRESULT nameByStrength(SlideBase& page, SlideBase& seen, const QVector<QColor>& coming)
{
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    std::map<std::string, std::string> names;
    for (const auto& [slot, name] :
         {std::pair(Color::Dark1, "dk1"), {Color::Light1, "lt1"}, {Color::Dark2, "dk2"}, {Color::Light2, "lt2"}})
        if (slot < coming.size() && isStrongColor(QColor(Color(slot).toRgb(theme))) && !isStrongColor(coming[slot]))
            names[name] = "accent1";
    return rename(page, names);
}

HRESULT nameGround(SlideBase& page, const std::string& name)
{
    return page.presentation().transactionTool().change([&] {
        package::Journal& journal = page.journal();
        const package::Journal::AllBranches keep(journal);
        for (const pugi::xml_node ground : package::findNamed(page.part()->root(), "p:bg"))
            for (pugi::xml_node color : package::findNamed(ground, "a:schemeClr"))
                journal.setAttribute(color, "val", name);
        return S_OK;
    });
}

bool isStrongColor(const QColor& color)
{
    constexpr double saturated = 0.5, darkest = 0.4, lightest = 0.8;
    return color.hslSaturationF() > saturated && color.lightnessF() > darkest && color.lightnessF() < lightest;
}

} // namespace BEAUTIFYDOCUMENT
