/*
 * Gives a master a new colour scheme and background mode, and mends what would suffer on it, its
 * layouts and its slides. The order is fixed: colours are renamed and contrasts recorded under the
 * former scheme, then scheme and ground are exchanged, and then the records serve to correct the
 * result. This runs as one change of the transaction tool, which a failing step ends. Tags on the
 * master carry knowledge from one change to the next: the mode in which a strong ground stayed,
 * and colours that were found unlike the theme's. Shapes with brightness data of their own are
 * updated last.
 */
#include "zenpando/theme/colour/master_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/slides/colours/color_names.h"
#include "zenpando/theme/colour/accent_texts.h"
#include "zenpando/theme/colour/art_pictures.h"
#include "zenpando/theme/colour/color_values.h"
#include "zenpando/theme/colour/ground_shades.h"
#include "zenpando/theme/colour/hue_steps.h"
#include "zenpando/theme/colour/master_art.h"
#include "zenpando/theme/colour/pale_grounds.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>
#include <limits>
#include <optional>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;
using drawing::SchemeColorMapping;
using theme_color::groundOf;

namespace
{

// Read by updateBrightShapes(): the first marks a shape with 1, the second holds the ground last
// applied, and the third a JSON array with an object for each gradient stop, such as [{"lt1": 20,
// "dk1": -40}].
const QString updateBrightKey = QStringLiteral("OVO_VQ_SHAPE_UPDATE_BRIGHT");
const QString backgroundTypeKey = QStringLiteral("OVO_VQ_SHAPE_BGTYPE");
const QString brightDataKey = QStringLiteral("OVO_VQ_SHAPE_BRIGHT_DATA");

// On masters: the mode in which their strong ground stayed. Each of their slides may ask for the same colours again.
const QString keptGroundTag = QStringLiteral("keptGround");

Color firstColorOf(const Fill& fill)
{
    return fill.kind() == FillType::Gradient && !fill.stops().isEmpty() ? fill.stops().first().color : fill.color();
}

// It turns dark and light together with the text on it.
bool followsMapping(const Fill& ground)
{
    return ground.kind() != FillType::Picture && firstColorOf(ground).getScheme() >= Color::Background1;
}

// What stands on a ground of the page's own, such as a picture, was chosen for that.
HRESULT keepMappingOnOwnGround(SlideBase& page, const SchemeColorMapping& coming)
{
    // Has to be read before the master gets its new mapping, since a page without one of its own
    // would then report the coming one. Setting the present mapping on the page pins it there.
    const SchemeColorMapping present = page.colorMapping();
    if (page.followMasterBackground() == TriTrue || page.hasOwnColorMapping() || followsMapping(groundOf(page)) ||
        present == coming)
        return S_OK;
    return page.setColorMapping(present);
}

HRESULT prepareLayout(CustomLayout& layout, const SchemeColorMapping& coming)
{
    // A layout on the master's ground gives up its own mapping and so turns with the master. On a
    // picture it keeps what it has, as the picture does not turn.
    if (layout.followMasterBackground() == TriTrue)
        return groundOf(layout).kind() == FillType::Picture ? S_OK : layout.dropColorMapping();
    return keepMappingOnOwnGround(layout, coming);
}

// In a colour that light sheets or white letters were chosen for. A gradient counts by its average.
bool hasStrongGround(_Master& master)
{
    const Fill ground = groundOf(master);
    const drawing::SchemeColorInterpreter theme = master.themeAgent().interpreter();
    if (ground.kind() == FillType::Solid)
        return BEAUTIFYDOCUMENT::isStrongColor(QColor(ground.color().toRgb(theme)));
    if (ground.kind() != FillType::Gradient || ground.stops().isEmpty())
        return false;
    // Each stop weighs the same, wherever it stands in the gradient: (200, 0, 0) and (100, 50, 0)
    // give (150, 25, 0). The empty gradient has been turned away above, so count is not zero.
    int red = 0, green = 0, blue = 0;
    const int count = int(ground.stops().size());
    for (const drawing::GradientStop& stop : ground.stops()) {
        const QRgb color = stop.color.toRgb(theme);
        red += qRed(color);
        green += qGreen(color);
        blue += qBlue(color);
    }
    return BEAUTIFYDOCUMENT::isStrongColor(QColor(red / count, green / count, blue / count));
}

bool isAccentGround(_Master& master)
{
    return theme_color::isAccent(theme_color::themeIndexOf(firstColorOf(groundOf(master))));
}

// Without a mark it may be the deck's own, whose colours were chosen once more.
bool staysInMode(_Master& master, int mode)
{
    // A mark has to name the very mode: a ground kept in one light mode does not stay in the
    // other. Without a mark it is enough that mode and mapping are both dark or both not.
    if (const Tags& tags = master.tags(); tags.contains(keptGroundTag))
        return tags.value(keptGroundTag) == QString::number(mode);
    return isDarkBackgroundMode(mode) == (master.colorMapping() == SchemeColorMapping::dark());
}

// In shades of another colour, on which letters in the coming one for texts stand.
float leastContrastOn(const Fill& gradient, const QColor& base, const QColor& letters)
{
    // The transforms of each stop are played again on the new base, so a gradient from pale to
    // strong keeps its steps in the other hue. The stop with the weakest contrast decides, as
    // letters may run across the whole of it.
    float least = std::numeric_limits<float>::max();
    for (const drawing::GradientStop& stop : gradient.stops()) {
        Color shade = Color::fromQColor(base);
        for (const drawing::ColorTransform& part : stop.color.transforms())
            shade.addTransform(part.kind, part.value);
        least = std::min(least, drawing::contrast(shade.toRgb(), letters.rgb()));
    }
    return least;
}

// The first one in whose shades letters are seen from end to end, or else the one in which they are seen best: some run
// from pale to strong.
int accentForGradient(_Master& master, const Fill& gradient, const QVector<QColor>& coming)
{
    const int letters = master.colorMapping().mapColor(Color::Text1);
    int best = Color::Accent1;
    float most = 0;
    for (int accent = best; accent <= std::min<int>(Color::Accent6, int(coming.size()) - 1); ++accent) {
        // The cap makes accents that are clear enough count the same, and the strict comparison
        // below then keeps the earliest. If the limit were 3, contrasts of 2, 4 and 6 would count
        // as 2, 3 and 3, and the second accent would win. Without a coloured accent the result
        // stays Accent1.
        const float contrast =
            std::min(leastContrastOn(gradient, coming[accent], coming[letters]), drawing::visibleContrast);
        if (BEAUTIFYDOCUMENT::isColored(coming[accent].rgb()) && contrast > most) {
            best = accent;
            most = contrast;
        }
    }
    return best;
}

// In the colour for grounds, which may be a plain one in the coming scheme.
HRESULT keepGradientStrong(_Master& master, const QVector<QColor>& coming)
{
    const Fill ground = groundOf(master);
    // Accent grounds are left alone here, as are gradients that begin in a fixed colour: there is
    // no theme name to exchange in those.
    if (ground.kind() != FillType::Gradient || isAccentGround(master) || !firstColorOf(ground).isScheme())
        return S_OK;
    // The name in the fill goes through the mapping first, since Background2 may stand for a light
    // or a dark slot. If the coming colour in that slot is strong, the gradient can stay as it is.
    const int slot = master.colorMapping().mapColor(firstColorOf(ground).getScheme());
    if (slot < coming.size() && BEAUTIFYDOCUMENT::isStrongColor(coming[slot]))
        return S_OK;
    // From the index to the number in the name: Accent1 gives 1, and Accent3, two further on,
    // gives "accent3".
    const int number = accentForGradient(master, ground, coming) - Color::Accent1 + 1;
    return BEAUTIFYDOCUMENT::renameInGround(master, Color::SchemeColor(firstColorOf(ground).getScheme()),
                                            "accent" + std::to_string(number));
}

float leastContrastOfText(const Fill& ground, const drawing::SchemeColorInterpreter& theme)
{
    float least = std::numeric_limits<float>::max();
    for (const Color& color : BEAUTIFYDOCUMENT::colorsOf(ground))
        least = std::min(least, drawing::contrast(color.toRgb(theme), Color(Color::Text1).toRgb(theme)));
    return least;
}

// A gradient or pattern in shades of the theme's grounds, which it keeps unless another one is chosen. What made greys
// no more colourful would make a brown glare.
std::optional<Fill> shadedGround(const Fill& former, const std::optional<Color>& chosen,
                                 const drawing::SchemeColorInterpreter& theme)
{
    constexpr int grey = 24;
    const std::vector<Color> colors = BEAUTIFYDOCUMENT::colorsOf(former);
    const auto isGrey = [&](const Color& color) { return BEAUTIFYDOCUMENT::chromaOf(color.toRgb(theme)) < grey; };
    const auto isForGrounds = [&](const Color& color) {
        return color.isScheme() ? color.getScheme() == Color::Background1 || color.getScheme() == Color::Background2
                                : isGrey(color);
    };
    // One colour that is neither a name for grounds nor a fixed grey is enough to give up, and the
    // caller then falls back to the standard style. So does a solid ground, which has no shades to
    // keep.
    if (former.kind() == FillType::Solid || colors.empty() || !std::ranges::all_of(colors, isForGrounds))
        return {};
    const auto next = [&](const Color& color) {
        if (!color.isScheme())
            return color;
        // The chosen colour gives its base alone, and the transforms come from the former stop.
        // Without a chosen one the stop keeps its own name and takes its new value from the
        // scheme.
        Color result = chosen.value_or(color).base();
        // Just one kind of transform is dropped: on a grey, a saturation factor above the whole.
        // Lightness steps and the like stay, or the gradient would go flat.
        for (const drawing::ColorTransform& part : color.transforms())
            if (!isGrey(color) || part.kind != drawing::ColorTransform::SaturationModulate ||
                part.value <= drawing::whole)
                result.addTransform(part.kind, part.value);
        return result;
    };
    return BEAUTIFYDOCUMENT::withColors(former, next);
}

SchemeColorMapping mappingFor(int mode)
{
    return isDarkBackgroundMode(mode) ? SchemeColorMapping::dark() : SchemeColorMapping::light();
}

// Older masters have their two colours for grounds the other way round.
SchemeColorMapping inOtherOrder(SchemeColorMapping mapping)
{
    // Kept aside, because the next line overwrites it.
    const int first = mapping.mapColor(Color::Background1);
    mapping.setMapping(Color::Background1, mapping.mapColor(Color::Background2));
    mapping.setMapping(Color::Background2, first);
    return mapping;
}

// Of the master's ground, with the mapping that it has: its bars may begin in the same colour.
std::optional<Fill> readableShades(_Master& master, int mode, const drawing::SchemeColorInterpreter& formerTheme)
{
    constexpr float clearlyReadable = 7;
    const bool isUsual = mode == BackgroundLight1 || mode == BackgroundDark2; // nobody has asked for another one
    const SchemeColorMapping mapping = master.colorMapping();
    // Shades are kept only if the master already has the mapping of the mode, or, in the two usual
    // modes, that mapping with its grounds exchanged. Otherwise text and ground would have to
    // turn, for which the standard style is taken.
    if (mapping != mappingFor(mode) && !(isUsual && mapping == inOtherOrder(mappingFor(mode))))
        return {};
    const Fill former = groundOf(master);
    const Color chosen = BEAUTIFYDOCUMENT::standardBackgroundStyles()[mode].fillReference().color;
    const std::optional<Fill> shaded =
        shadedGround(former, isUsual ? std::nullopt : std::optional(chosen), formerTheme);
    // The new shades are measured in the master's present theme, the former ones in the theme
    // handed in, so this has to run after the scheme was set. They need a contrast of 7, or what
    // the ground had if that was less: 12 before asks for 7 now, 5 before asks for 5.
    return shaded && leastContrastOfText(*shaded, master.themeAgent().interpreter()) >=
                         std::min(clearlyReadable, leastContrastOfText(former, formerTheme))
               ? shaded
               : std::nullopt;
}

HRESULT applyBackgroundMode(_Master& master, int mode, bool keepsGround,
                            const drawing::SchemeColorInterpreter& formerTheme)
{
    keepsGround = keepsGround || groundOf(master).kind() == FillType::Picture;
    const std::optional<Fill> shaded = keepsGround ? std::nullopt : readableShades(master, mode, formerTheme);
    // A ground that stays, whole or in its shades, keeps the mapping that its text was chosen
    // with. Only the standard style brings the mapping of the mode.
    const SchemeColorMapping mapping = keepsGround || shaded ? master.colorMapping() : mappingFor(mode);
    // Slides and layouts come before the master: once it has the new mapping, those that inherit
    // it could no longer tell which one they were shown with.
    for (_Slide* slide : master.presentation().slides().all())
        if (const HRESULT code = slide->master() == &master ? keepMappingOnOwnGround(*slide, mapping) : S_OK;
            failed(code))
            return code;
    // Goes over a copy of the list, so that changes to the layouts cannot disturb the loop.
    for (CustomLayout* layout : std::vector(master.layouts()))
        if (const HRESULT code = prepareLayout(*layout, mapping); failed(code))
            return code;
    if (keepsGround)
        return S_OK;
    if (const HRESULT code = master.setColorMapping(mapping); failed(code))
        return code;
    Shape* background = master.background().item(1);
    if (!background)
        return E_FAIL;
    return shaded ? background->setFill(*shaded)
                  : background->drawing().setStyle(BEAUTIFYDOCUMENT::standardBackgroundStyles()[mode]);
}

// The mode is there already. Corrections of the art would be taken for the user's own colours if they were made anew.
bool keepsWhatItHas(_Master& master, int mode, bool keepsGround, const drawing::SchemeColorInterpreter& theme)
{
    const Fill ground = groundOf(master);
    const SchemeColorMapping mapping = master.colorMapping();
    // A trial run: the mode is applied in earnest, and if ground or mapping come out different,
    // E_FAIL makes the change fail and the caller goes the long way. It succeeds only where
    // applying the mode leaves both as they were. A real failure also gives false.
    const HRESULT code = master.presentation().transactionTool().change([&] {
        const HRESULT applied = applyBackgroundMode(master, mode, keepsGround, theme);
        return failed(applied) || (groundOf(master) == ground && master.colorMapping() == mapping) ? applied : E_FAIL;
    });
    return !failed(code);
}

std::vector<SlideBase*> pagesOf(_Master& master)
{
    std::vector<SlideBase*> pages{&master};
    for (CustomLayout* layout : master.layouts())
        pages.push_back(layout);
    for (_Slide* slide : master.presentation().slides().all())
        if (slide->master() == &master)
            pages.push_back(slide);
    return pages;
}

void applyBrightData(Shape& shape, const QString& backgroundType)
{
    Fill fill = shape.fill();
    if (fill.kind() != FillType::Gradient)
        return;
    // Text that is no JSON array gives an empty one, and the stops then stay as they are.
    const QJsonArray percents = QJsonDocument::fromJson(shape.tags().value(brightDataKey).toUtf8()).array();
    QVector<drawing::GradientStop> stops = fill.stops();
    // Goes as far as the shorter of the two lists. A stop without a value for this ground keeps
    // its brightness; 40 becomes 0.4, and 250 is cut to 100 and becomes 1.
    for (int i = 0; i < std::min(stops.size(), percents.size()); ++i)
        if (const QJsonValue percent = percents[i][backgroundType]; !percent.isUndefined())
            stops[i].color.setBrightness(std::clamp(percent.toInt(), -100, 100) / 100.0);
    fill.setStops(stops);
    shape.setFill(fill);
}

// Layouts may have been given the very colour of the master's ground by hand: all of one ground go on sharing it.
HRESULT shareGroundOf(_Master& master, SlideBase& page)
{
    const Fill ground = groundOf(master);
    if (&page == &master || page.followMasterBackground() == TriTrue || ground.kind() != FillType::Solid ||
        !ground.color().isScheme())
        return S_OK;
    const Fill own = groundOf(page);
    // Both colours are resolved in the page's theme, so the fixed one is given the name only if
    // that looks the same at this moment. This has to happen before the scheme changes, when the
    // two would part.
    const drawing::SchemeColorInterpreter theme = page.themeAgent().interpreter();
    return own.kind() == FillType::Solid && !own.color().isScheme() &&
                   own.color().toRgb(theme) == ground.color().toRgb(theme)
               ? page.background().item(1)->setFill(ground)
               : S_OK;
}

} // namespace

HRESULT joinColorsOfTheme(_Master& master, const QVector<QColor>& coming)
{
    static const QString tag = QStringLiteral("colorsUnlikeTheme");
    QSet<QRgb> others;
    for (const QString& color : master.tags().value(tag).split(u' ', Qt::SkipEmptyParts))
        others.insert(color.toUInt(nullptr, 16));
    // A copy from before the loop: pages are compared with what earlier changes left, while new
    // finds go to the other set. Otherwise the result could depend on the order of the pages.
    const QSet<QRgb> known = others;
    for (SlideBase* page : pagesOf(master)) {
        if (page != &master && page->hasOwnColorScheme())
            continue; // which stays
        if (const HRESULT code = BEAUTIFYDOCUMENT::nameLikeTheme(*page, *page, coming, known, others); failed(code))
            return code;
        if (const HRESULT code = BEAUTIFYDOCUMENT::joinGroundGradient(*page, *page, coming); failed(code))
            return code;
        if (const HRESULT code = shareGroundOf(master, *page); failed(code))
            return code;
    }
    // Takes the set as one that only grows, so that an equal size means nothing new and the tag
    // need not be written.
    if (others.size() == known.size())
        return S_OK;
    QStringList colors;
    for (const QRgb color : others)
        colors << QString::number(color, 16);
    // A QSet has no fixed order; sorted, the same colours give the same tag.
    colors.sort();
    return master.tags().add(tag, colors.join(u' '));
}

HRESULT applyColorSchemeToMaster(_Master* master, const QVector<QColor>& colors, int mode,
                                 theme_color::PagesInUse inUse)
{
    if (!master || master->isFree() || !isBackgroundMode(mode) || !std::ranges::all_of(colors, &QColor::isValid))
        return E_FAIL;
    drawing::ThemeColorScheme scheme = master->colorScheme();
    // A shorter list replaces the first slots and leaves the rest: eight colours set slots 0 to 7.
    for (int slot = 0; slot < std::min(colors.size(), drawing::ThemeColorScheme::fullCount); ++slot)
        scheme.setColor(slot, Color::fromQColor(colors[slot]));
    return master->presentation().transactionTool().change([&] {
        const bool isNew = scheme != master->colorScheme();
        // Empty when the scheme is the same, which turns the loops over pages below into nothing:
        // there are no names to exchange then.
        const std::vector<SlideBase*> pages = isNew ? pagesOf(*master) : std::vector<SlideBase*>();
        std::optional<theme_color::HueSteps> steps;
        // Taken before the first renaming, while the pages still have their former colours.
        if (isNew)
            steps.emplace(*master);
        if (const HRESULT code = isNew ? joinColorsOfTheme(*master, colors) : S_OK; failed(code))
            return code;
        // One that stayed may have a dull accent now.
        const bool isStrong = isNew && (hasStrongGround(*master) || master->tags().contains(keptGroundTag));
        for (SlideBase* page : pages) {
            const bool keepsColors = page != master && page->hasOwnColorScheme();
            if (const HRESULT code = keepsColors ? S_OK : BEAUTIFYDOCUMENT::nameByStrength(*page, *page, colors);
                failed(code))
                return code;
            if (const HRESULT code = BEAUTIFYDOCUMENT::joinEqualAccents(*page, *page, colors); failed(code))
                return code;
        }
        if (const HRESULT code = isStrong ? keepGradientStrong(*master, colors) : S_OK; failed(code))
            return code;
        // An accent ground stays if it was strong when a new scheme came, or, with the same
        // scheme, if the mode is the one it stayed in. The mark is then renewed for this mode;
        // otherwise it goes, so that a later call does not rely on it.
        const bool keepsGround = isAccentGround(*master) && (isStrong || (!isNew && staysInMode(*master, mode)));
        if (const HRESULT code = keepsGround ? master->tags().add(keptGroundTag, QString::number(mode))
                                             : master->tags().remove(keptGroundTag);
            failed(code))
            return code;
        // Taken before the scheme is exchanged: shades and contrasts are later compared with what
        // was seen in this theme.
        const drawing::SchemeColorInterpreter formerTheme = master->themeAgent().interpreter();
        if (!isNew && keepsWhatItHas(*master, mode, keepsGround, formerTheme))
            return S_OK; // each slide that shares the master may ask
        const theme_color::AccentTexts texts(*master);
        const theme_color::MasterArt art(*master); // with names for the coming scheme it would be seen turned round
        std::optional<theme_color::PaleGrounds> grounds;
        if (!isDarkBackgroundMode(mode))
            grounds.emplace(pages);
        for (SlideBase* page : pages)
            if (page == master || !page->hasOwnColorScheme()) // which stays
                if (const HRESULT code = BEAUTIFYDOCUMENT::nameByLightness(*page, *page, colors); failed(code))
                    return code;
        // The last reading of the former state: the slots' colours and the shades of the ground
        // are needed further down, and the next step replaces them.
        const QVector<QColor> former = BEAUTIFYDOCUMENT::themeColorsOfModel(master);
        const theme_color::GroundShades shades(*master);
        if (const HRESULT code = master->setColorScheme(scheme); failed(code))
            return code;
        if (const HRESULT code = applyBackgroundMode(*master, mode, keepsGround, formerTheme); failed(code))
            return code;
        if (const HRESULT code = shades.followGround(); failed(code))
            return code;
        if (const HRESULT code = steps ? steps->keep() : S_OK; failed(code))
            return code;
        if (const HRESULT code = grounds ? grounds->keep() : S_OK; failed(code))
            return code;
        for (SlideBase* page : pages)
            if (page == master || !page->hasOwnColorScheme())
                for (const auto keep : {BEAUTIFYDOCUMENT::keepLettersDark, BEAUTIFYDOCUMENT::keepGreysQuiet})
                    if (const HRESULT code = keep(*page, former); failed(code))
                        return code;
        // Pictures get their colours before the art is checked, as keepVisible() judges and joins
        // them as they are then. Words come last, when the grounds under them no longer change.
        if (const HRESULT code = theme_color::colorArtPictures(*master, former, inUse); failed(code))
            return code;
        if (const HRESULT code = art.keepVisible(); failed(code))
            return code;
        return texts.keepReadable();
    });
}

HRESULT applyThemeColorsToMaster(_Master* master, const QVector<QColor>& colors, int mode)
{
    if (!master || colors.size() != drawing::ThemeColorScheme::fullCount)
        return E_FAIL;
    // The outer change holds the scheme and the brightness updates together, so a failure of the
    // first leaves the second undone.
    return master->presentation().transactionTool().change([&] {
        if (const HRESULT code = applyColorSchemeToMaster(master, colors, mode); failed(code))
            return code;
        // The master's own shapes are updated only if it has no layouts; otherwise those of the
        // layouts are.
        if (master->layouts().empty())
            updateBrightShapes(*master, mode);
        for (CustomLayout* layout : std::vector(master->layouts()))
            updateBrightShapes(*layout, mode);
        return S_OK;
    });
}

void updateBrightShapes(SlideBase& page, int mode)
{
    // The mode is an index into the names below, so one out of range has to be turned away first.
    if (!isBackgroundMode(mode))
        return;
    constexpr const char* names[] = {"lt1", "lt2", "dk1", "dk2"};
    const QString backgroundType = QLatin1String(names[mode]);
    for (Shape* shape : page.shapes().range()) {
        if (shape->tags().value(updateBrightKey) != u'1')
            continue;
        // The first marked shape that already has this ground ends the whole page, not just its
        // own turn. A marked shape added later is therefore passed over if it stands behind one
        // that is up to date.
        if (shape->tags().value(backgroundTypeKey) == backgroundType)
            return; // all of a page are updated together
        applyBrightData(*shape, backgroundType);
        shape->tags().add(backgroundTypeKey, backgroundType);
    }
}
