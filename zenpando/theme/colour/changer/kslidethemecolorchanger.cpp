/*
 * Gives a slide's shapes and texts the colours of another scheme, or corrects them within the
 * present one, as a single step in a transaction. changeSlide first notes how the slide looked,
 * then changes the master if asked, then compares the slide's present colours with the wanted
 * ones. The passes go over the leaf shapes, and processElements records the theme colours of each
 * before it writes new ones worked out from those records. If the slide's theme already has the
 * wanted colours, theme references are written, otherwise fixed RGB values. The flags, the mode,
 * both schemes and the colour boxes are members that hold for one run.
 */
#include "zenpando/theme/colour/changer/kslidethemecolorchanger.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/theme/colour/color_values.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/language.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace theme_color;
using drawing::Fill;
using drawing::FillType;

namespace
{

bool isDarkMapping(const drawing::SchemeColorMapping& mapping)
{
    // Judged by where the mapping leads background 1, not by the colour's actual lightness.
    const int ofBackground = mapping.mapColor(drawing::Color::Background1);
    return ofBackground == drawing::Color::Dark1 || ofBackground == drawing::Color::Dark2;
}

} // namespace

HRESULT KSlideThemeColorChanger::getBackgroundStyleIndex(_Master* master, int* mode)
{
    const int index = backgroundStyleIndex(master);
    // On failure the caller's mode is left untouched.
    if (index < 0)
        return E_FAIL;
    *mode = index;
    return S_OK;
}

HRESULT KSlideThemeColorChanger::applyThemeColors(_Slide* slide, const QVector<QColor>& colors, int flags, int mode)
{
    return slide ? applyThemeColorsToSlide(slide, slide->shapes().range(), colors, flags, mode) : E_FAIL;
}

HRESULT KSlideThemeColorChanger::applyThemeColorsToSlide(_Slide* slide, const ShapeRange& shapes,
                                                         const QVector<QColor>& colors, int flags, int mode)
{
    // Nothing to do counts as success, even without a slide, so this comes before the checks.
    if (flags == 0)
        return S_OK;
    if (!slide || slide->isFree() || !isBackgroundMode(mode))
        return E_FAIL;
    // Set before changeSlide runs, as it and the passes read both through the members.
    m_flags = flags;
    m_mode = mode;
    const QString name =
        ovrt::kCachedTr("zenpando_translate", "change slide theme color", "ZenBeautify_ChangeSlideThemeColor");
    _Presentation& presentation = slide->presentation();
    return inStep(presentation, name, [&] {
        return presentation.transactionTool().change([&] { return changeSlide(*slide, shapes, colors); });
    });
}

void KSlideThemeColorChanger::setFormerSlide(_Slide& slide)
{
    // Has to run while the slide still has its old look. changeSlide calls it itself unless that
    // was done before, which lets a caller note the look ahead of its own changes.
    m_knowsFormerSlide = true;
    m_wasDark = isDarkMapping(slide.colorMapping());
    m_unseenFills.clear();
    m_formerFills.clear();
    KBeautifyColorShapes grounds(slide);
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        // Remembered by id, since after the change the fill and its ground may differ and it could
        // no longer be told that the shape wasn't to be seen.
        if (grounds.isFilledLikeGround(*getApiShape(leaf)))
            m_unseenFills.insert(leaf->id());
        // Resolved to RGB now, because the same theme reference can stand for another colour once
        // the theme has changed.
        if (const Fill fill = getApiShape(leaf)->fill(); fill.kind() == FillType::Solid)
            m_formerFills.insert(leaf->id(), fill.color().toRgb(theme));
    }
}

HRESULT KSlideThemeColorChanger::changeSlide(_Slide& slide, const ShapeRange& shapes, const QVector<QColor>& colors)
{
    // The flag is used up here, so what was noted serves one run and the next one looks again.
    if (!std::exchange(m_knowsFormerSlide, false))
        setFormerSlide(slide);
    // Comes after the former look was noted and before m_currentColors is read, so the slide's
    // colours below are those that the new master gives it.
    if (!colors.isEmpty() && has(ChangeMaster))
        if (const HRESULT code = applyThemeColorsToMaster(slide.master(), colors, m_mode); failed(code))
            return code;
    if (shapes.count() == 0)
        return S_OK;

    // True when no flag besides the three corrections is set; the given colours are then ignored
    // and the slide keeps its scheme.
    const bool onlyCorrects = !has(~(CorrectShapes | CorrectTexts | CorrectTitles));
    m_currentColors = themeColorsOfModel(&slide);
    m_targetColors = colors.isEmpty() || onlyCorrects ? m_currentColors : colors;
    constexpr int fullCount = drawing::ThemeColorScheme::fullCount;
    // targetNode finds an index in the present scheme and then uses the target's node unchecked.
    // Both schemes being full is what makes that hold.
    if (m_currentColors.size() != fullCount || m_targetColors.size() != fullCount ||
        !std::ranges::all_of(m_targetColors, &QColor::isValid))
        return E_FAIL;
    m_sameScheme = std::ranges::equal(m_currentColors, m_targetColors, {}, &QColor::rgb, &QColor::rgb);
    m_hasDarkMapping = isDarkMapping(slide.colorMapping());
    m_interpreter = slide.themeAgent().interpreter();
    // Made after the master's change, so that grounds are read with the new colours, and dropped
    // at the end because it holds pointers to the slide's shapes.
    m_colorShapes.emplace(slide);

    if (has(RecolourShapes | CorrectShapes) && has(RecolourTexts | CorrectTexts))
        shapePass(shapes);
    // After the shapes, so that texts meet the fills that these have by now.
    if (has(RecolourTexts | CorrectTexts | RecolourTitles | CorrectTitles))
        textPass(shapes);
    m_colorShapes.reset();
    return S_OK;
}

void KSlideThemeColorChanger::shapePass(const ShapeRange& shapes)
{
    // Titles that get an accent are passed over here and handled in textPass, which asks the same
    // question.
    for (drawing::AbstractShape* leaf : collectRangeShapes(shapes, Collect::Leaves))
        if (Shape& shape = *getApiShape(leaf); !getsTitleAccent(shape))
            processElements(ElementLook(shape, Level::Shape));
    shareFills();
}

void KSlideThemeColorChanger::textPass(const ShapeRange& shapes)
{
    for (drawing::AbstractShape* leaf : collectRangeShapes(shapes, Collect::Leaves)) {
        if (Shape& shape = *getApiShape(leaf); getsTitleAccent(shape))
            applyTitleAccent(shape);
        else
            processElements(ElementLook(shape, Level::Text));
    }
}

void KSlideThemeColorChanger::processElements(const ElementLook& look)
{
    if (look.isNull())
        return;
    // Has to come first: recordedFill and applyEffectSchemeColors read the tags that this fills
    // in. It gets the former darkness, as the colours were chosen for that ground.
    recordSchemeColors(look, m_wasDark);
    // A shape that shows the slide's background through its fill keeps it; setting a colour would
    // cover the background.
    if (look.level() == Level::Text || !look.shape().drawing().showsBackground())
        look.setFill(recordedFill(look, Element::Fill));
    look.setLineFill(recordedFill(look, Element::Line));
    applyEffectSchemeColors(look);
}

bool KSlideThemeColorChanger::recolours(const ElementLook& look) const
{
    return has(look.level() == Level::Shape ? RecolourShapes : RecolourTexts);
}

bool KSlideThemeColorChanger::getsTitleAccent(Shape& shape) const
{
    return has(RecolourTitles | CorrectTitles) && isTitleUnitType(unitTypeOf(shape));
}

QString KSlideThemeColorChanger::unitTypeOf(Shape& shape) const
{
    return readUnitTypeAndTextSubtype(&shape, m_recognitionContext ? &*m_recognitionContext : nullptr, true).type;
}

std::optional<ColorNode> KSlideThemeColorChanger::targetNode(int index, float brightness) const
{
    const std::optional<ColorNode> current = colorNodeOf(m_currentColors, index);
    if (!current)
        return {};
    // The shade is looked up in the present palette and its number carried over. A colour nearest
    // to shade 2 of accent 1 becomes shade 2 of the new accent 1, even if that shade has another
    // brightness there.
    return colorNodeOf(m_targetColors, index)->shade(current->nearestShade(brightness).shadeNumber);
}

void KSlideThemeColorChanger::applyColorNode(Color& color, const ColorNode& node) const
{
    // The first four colours go back to their text and background indices, the reverse of what
    // colorNodeOf does, so the reference follows the slide's mapping.
    const int mapped = node.themeIndex <= Light2 ? node.themeIndex + FollowedLink : node.themeIndex;
    if (m_sameScheme)
        color = withThemeIndex(color, mapped, node.brightness());
    else
        color.setRgb(node.color().rgb());
}

void KSlideThemeColorChanger::setSchemeColor(const ElementLook& look, Color& color, const ColorRecord& record) const
{
    if (const std::optional<ColorNode> node = targetNode(record.index, record.brightness); node && recolours(look))
        applyColorNode(color, *node);
}

Fill KSlideThemeColorChanger::recordedFill(const ElementLook& look, Element element)
{
    const bool isLine = element == Element::Line;
    const bool isUnseen =
        !isLine && look.level() == Level::Shape && m_unseenFills.contains(look.shape().drawing().id());
    const Fill present = isLine ? look.lineFill() : look.fill();
    // These have no colour of their own to set, so they go back as they came.
    if (!present || present.kind() == FillType::Picture || present.kind() == FillType::Inherited)
        return present;
    const std::optional<FillType> kind = recordedKind(look, element);
    Fill fill = present;
    // Gradients leave here and get neither the contrast check nor the adjustment to the ground.
    if (kind == FillType::Gradient) {
        restoreGradient(look, element, fill);
        return fill;
    }

    // On a dark background white cards stay white, and black ones black. Slides with a ground of their own may stay
    // light in a deck that turns dark.
    const bool isDark = has(ChangeMaster) ? m_hasDarkMapping : isDarkBackgroundMode(m_mode);
    const auto recorded = [&](const QString& key) {
        std::optional<ColorRecord> record = kind ? recordedColor(look.shape(), key) : std::nullopt;
        // Fills are recorded in terms of a light ground. A white card is recorded as background 1;
        // with a dark mapping it gets text 1, the light colour there, and stays white. Lines were
        // recorded without the exchange and are read without it.
        if (record && !isLine && isDark && (record->index == Text1 || record->index == Background1))
            record->index = record->index == Text1 ? Background1 : Text1;
        return record;
    };
    const std::optional<ColorRecord> fore = recorded(isLine ? look.keys().lineFore : look.keys().fillFore);
    // A mixed fill would lose its differences by getting one colour, so that happens just when
    // there is a record and recolouring is wanted.
    if (fill.kind() == FillType::Mixed && (!fore || !recolours(look)))
        return present;
    if (kind && fill.kind() != kind)
        fill.setType(*kind);
    Color color = fill.color();
    if (fore)
        setSchemeColor(look, color, *fore);
    // A fill that couldn't be seen before follows its ground and skips ensureContrast. Of the
    // other solid ones, those without a record are checked, and recorded ones if they are opaque.
    if (isUnseen && fill.kind() == FillType::Solid)
        followGround(look, color);
    else if (fill.kind() == FillType::Solid && (!kind || (fore && isNearlyZero(color.transparency()))))
        ensureContrast(look, element, color, fore.value_or(ColorRecord()));
    fill.setColor(color);
    if (const std::optional<ColorRecord> back =
            kind == FillType::Pattern ? recorded(look.keys().fillBack) : std::nullopt) {
        color = fill.backgroundColor();
        setSchemeColor(look, color, *back);
        fill.setBackgroundColor(color);
    }
    return fill;
}

// White blocks on white turn dark with their ground, which white cards don't.
void KSlideThemeColorChanger::followGround(const ElementLook& look, Color& color)
{
    const QColor ground = m_colorShapes->colorUnderShape(look.shape());
    if (!recolours(look) || !ground.isValid() || isNearlySameColor(shown(color), ground))
        return;
    // Tries the new scheme's unshaded backgrounds and texts. If several look like the ground the
    // last one stays; if none does, the colour is left alone.
    for (const int index : {Background1, Background2, Text1, Text2}) {
        Color other = color;
        applyColorNode(other, *targetNode(index, 0));
        if (isNearlySameColor(shown(other), ground))
            color = other;
    }
}

void KSlideThemeColorChanger::restoreGradient(const ElementLook& look, Element element, Fill& fill) const
{
    const bool isLine = element == Element::Line;
    const std::vector<ColorRecord> records =
        recordedStops(look.shape(), isLine ? look.keys().lineFore : look.keys().fillFore);
    // Read before setType turns the fill into a gradient. A fill that has become something else is
    // turned back even when just corrections are asked for, while one that is still a gradient is
    // touched only for recolouring.
    const bool wasGradient = fill.kind() == FillType::Gradient;
    if (records.size() < 2 || (wasGradient && !recolours(look)))
        return;
    fill.setType(FillType::Gradient);
    restoreGradientDescription(look.shape(), isLine ? look.keys().lineGradient : look.keys().fillGradient, fill);
    const QVector<drawing::GradientStop> present = sortedStops(fill);
    const bool followsTheme = std::ranges::all_of(present, [](auto& stop) { return stop.color.isScheme(); });
    // The stops already refer to the theme that is wanted, so they change with it by themselves.
    if (!isLine && m_sameScheme && wasGradient && followsTheme)
        return;

    QVector<drawing::GradientStop> stops;
    for (const ColorRecord& record : records) {
        // With as many stops as records, the one at the same place lends its colour as a start,
        // and stops.size() is the index of the record at hand.
        Color color = wasGradient && present.size() == int(records.size()) ? present[stops.size()].color : Color();
        if (!isLine && m_sameScheme) {
            color = withThemeIndex(color, record.index, record.brightness);
        } else {
            // A fill's stop takes the unshaded colour and keeps the recorded brightness beside it.
            // A line's stop takes the shade's finished RGB, so its brightness has to be 0 or it
            // would be applied twice.
            color.setRgb(targetNode(record.index, isLine ? record.brightness : 0)->color().rgb());
            color.setBrightness(isLine ? 0 : record.brightness);
        }
        color.setTransparency(record.transparency);
        stops.append({color, record.position});
    }
    fill.setStops(stops);
}

void KSlideThemeColorChanger::applyEffectSchemeColors(const ElementLook& look) const
{
    drawing::Effects effects = look.effects();
    // The pointers lead into the local effects, so the changes count only once setEffects has
    // written them back. A shadow recorded from a group has no colour here and is skipped.
    for (const auto& [key, color] :
         {std::pair(look.keys().shadow, shadowColorIn(effects)), {look.keys().glow, glowColorIn(effects)}})
        if (const std::optional<ColorRecord> record = color ? recordedColor(look.shape(), key) : std::nullopt)
            setSchemeColor(look, *color, *record);
    look.setEffects(effects);
}
