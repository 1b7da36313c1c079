/*
 * Keeps shapes and texts apart from what lies behind them once they have their new colours.
 * ensureContrast decides whether a colour may be touched at all, asks m_colorShapes for the ground
 * and hands the colour to one of three fixers: for shapes, for texts in a theme colour and for
 * texts in a plain one. The fixers judge nodes as they are seen on the slide, and showNode turns
 * the chosen one back into something that the slide can hold. Corrected fills are noted on the
 * way, and shareFills evens them out, so it has to run after they were written to their shapes.
 */
#include "zenpando/theme/colour/changer/kslidethemecolorchanger.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/theme/colour/color_values.h"

using namespace BEAUTIFYDOCUMENT;
using namespace theme_color;
using drawing::Fill;
using drawing::FillType;

namespace
{

// Numbers for ColorNode::shade. The second is tried only where the first is still too close to the
// ground.
constexpr int darkShade = 4;
constexpr int darkestShade = 5;

// Of a shape's colour. The darker the ground, the further it has to be from it.
bool isLowContrast(const QColor& color, const QColor& background)
{
    struct Band {
        float below;
        float leastLighter;
        float leastDarker;
    };
    // A band holds for grounds below its first number, so these have to rise and to end above the
    // highest luminance, as the result of find_if is used unchecked. On a ground of 100 the third
    // band counts: a colour of 130 is only 30 lighter and too close, one of 50 is 50 darker and
    // stands out. Below 66 no darker colour will do, since 256 is out of reach.
    constexpr Band bands[] = {{66, 66, 256}, {96, 46, 66}, {176, 32, 48}, {200, 32, 32}, {242, 18, 18}, {256, 10, 10}};
    const float ground = colorLuminance(background);
    const Band& band = *std::ranges::find_if(bands, [&](const Band& one) { return ground < one.below; });
    const float lighterBy = colorLuminance(color) - ground;
    // Equal luminance falls into the second case, where 0 is below each of the limits.
    return lighterBy > 0 ? lighterBy < band.leastLighter : -lighterBy < band.leastDarker;
}

std::optional<ColorNode> findContrastingShade(const ColorNode& start, const QColor& background)
{
    // Walks away from the ground, to darker shades on a light one and to lighter shades on a dark
    // one. The start itself is not tried, and the result is empty when the shades run out before
    // one stands out.
    const bool darker = !isDarkColor(background);
    std::optional<ColorNode> node = start.neighbourShade(darker);
    while (node && isLowContrast(node->color(), background))
        node = node->neighbourShade(darker);
    return node;
}

std::optional<ColorNode> readableDarkShade(const ColorNode& node, const QColor& background)
{
    for (const int number : {darkShade, darkestShade})
        if (!isTextColorTooClose(node.shade(number).color(), background))
            return node.shade(number);
    // Neither can be read; the callers put the plain text colour in its place.
    return {};
}

void setBlackOrWhite(drawing::Color& color, const QColor& background)
{
    color.setRgb(QColor(isDarkColor(background) ? Qt::white : Qt::black).rgb());
}

} // namespace

// Under the dark mapping text 1 shows light 1, and the other way round.
int KSlideThemeColorChanger::acrossMapping(int index) const
{
    // What lies between Light2 and Text1, such as the accents, looks the same under both mappings.
    // Of the others an odd index goes one up and an even one one down, so 1 and 2 change places,
    // as do 13 and 14, and a second call leads back. NoThemeColor must not get here.
    if (!m_hasDarkMapping || (index > Light2 && index < Text1))
        return index;
    return index % 2 == 1 ? index + 1 : index - 1;
}

std::optional<ColorNode> KSlideThemeColorChanger::shownNode(int index, float brightness) const
{
    return targetNode(m_sameScheme ? acrossMapping(index) : index, brightness);
}

ColorNode KSlideThemeColorChanger::textNodeOn(const QColor& background) const
{
    return *targetNode(isDarkColor(background) ? Light1 : Dark1, 0);
}

void KSlideThemeColorChanger::showNode(Color& color, const ColorNode& node) const
{
    // A slot shows the slide's own scheme, so it can stand for the node only if that is the target
    // scheme too.
    if (!m_sameScheme)
        return applyColorNode(color, node);
    // Nodes go by Dark1 to Light2, slots by text and background. Adding FollowedLink leads from
    // one to the other, from 1 to 13, and the mapping then turns it: Dark1 is written as Text1 on
    // a light slide and as Background1 on a dark one.
    const int index = node.themeIndex <= Light2 ? acrossMapping(node.themeIndex + FollowedLink) : node.themeIndex;
    color.setScheme(drawing::slotOfThemeIndex(index)); // without other changes: this is the colour that was judged
    color.setBrightness(node.brightness());
}

QColor KSlideThemeColorChanger::shown(const Color& color) const
{
    return QColor(color.toRgb(m_interpreter));
}

// Not where the design forbids it, nor where the look rests on more than one plain colour.
bool KSlideThemeColorChanger::canAdjustContrast(const ElementLook& look, Element element) const
{
    Shape& shape = look.shape();
    if (!shape.tags().value(TagKey::slideBackgroundType).isEmpty() ||
        shape.tags().value(QStringLiteral("OVO_VQ_UNIT_IGNORE_FIXCOLOR")) == u'1')
        return false;
    const Fill fill = look.fill();
    // A filled shape that has a line keeps its fill, while the line may still be corrected.
    if (fill.kind() == FillType::Pattern || (element == Element::Fill && look.lineFill()))
        return false;
    const bool isSeeThrough = fill.kind() == FillType::Solid && fill.transparency() > 0;
    if (look.level() == Level::Shape)
        return !isSeeThrough && !getElementShadow(look) && !look.effects().glow;
    const bool isDecoration = lastPathPart(shape.tags().value(TagKey::unitType)) == u'i';
    // An empty placeholder passes as well. See-through words are left alone only in units whose
    // type ends in the part "i".
    return (shape.textFrame().hasText() == TriTrue || shape.isPlaceholder()) && !(isSeeThrough && isDecoration);
}

void KSlideThemeColorChanger::ensureContrast(const ElementLook& look, Element element, Color& color,
                                             const ColorRecord& record)
{
    const bool isText = look.level() == Level::Text;
    const bool isPlain = record.index == NoThemeColor;
    const bool isArrow = !isText && element == Element::Line && !look.fill();
    // Settled before the checks below, and RecolourShapes alone is enough for it. Grey and light
    // arrows go on and are then left as they were picked, like other shapes in a plain colour.
    if (isPlain && isArrow && has(RecolourShapes | CorrectShapes) && isColored(shown(color).rgb()) &&
        isDarkColor(shown(color))) {
        // Between boxes it goes with their words.
        if (const QColor ground = m_colorShapes->colorUnderShape(look.shape()); ground.isValid())
            fixPickedTextColor(color, ground);
        return;
    }
    if (!has(isText ? CorrectTexts : CorrectShapes) || (isPlain && !isText) || !canAdjustContrast(look, element))
        return;
    const QColor background =
        isText ? m_colorShapes->colorUnderText(look.shape()) : m_colorShapes->colorUnderShape(look.shape());
    if (!background.isValid())
        return;
    if (!isText) {
        // The colour as it was is kept with the shape, so shareFills can take the correction back.
        // A fill that stays as it is puts its former colour into m_goodFills, which later frees
        // the corrected fills of that colour from their correction.
        const Color uncorrected = color;
        fixShapeColor(look.shape(), color, record, background);
        if (element == Element::Fill && color != uncorrected)
            m_corrections.push_back({&look.shape(), uncorrected});
        else if (const auto former = m_formerFills.constFind(look.shape().drawing().id());
                 element == Element::Fill && former != m_formerFills.cend())
            m_goodFills.insert(*former);
    } else if (isPlain)
        fixPickedTextColor(color, background);
    else if (element == Element::Fill)
        fixTextColor(color, background);
}

void KSlideThemeColorChanger::fixShapeColor(Shape& shape, Color& color, const ColorRecord& record,
                                            const QColor& background) const
{
    if (!isLowContrast(shown(color), background))
        return;
    std::optional<ColorNode> candidate;
    // Titles and units whose type ends in e do not look for the nearest shade. On a light ground
    // they start from the dark one; on a dark ground they have no candidate and go on to the text
    // colour.
    if (const QString type = unitTypeOf(shape); !isTitleUnitType(type) && !type.endsWith(u'e')) {
        candidate = findContrastingShade(*shownNode(record.index, record.brightness), background);
    } else if (!isDarkColor(background)) {
        const ColorNode dark = shownNode(record.index, 0)->shade(darkShade);
        candidate = isLowContrast(dark.color(), background) ? findContrastingShade(dark, background) : dark;
    }
    if (!candidate && isLargeArea(shape) && !isNearlySameColor(shown(color), background))
        return; // it is seen anyway, and would glare in black or white
    const ColorNode node = candidate.value_or(textNodeOn(background));
    // The text colour has not been compared with this ground yet and may be too close as well.
    if (isLowContrast(node.color(), background))
        setBlackOrWhite(color, background);
    else
        showNode(color, node);
}

// By hand: a striking one or a grey stays where it can be read, a dark one is that of the texts.
void KSlideThemeColorChanger::fixPickedTextColor(Color& color, const QColor& background) const
{
    constexpr int striking = 96; // between the channels
    constexpr double darkestGrey = 0.35;
    const QColor own = shown(color);
    const ColorNode plain = textNodeOn(background);
    // 0x999999 has a lightness of 0.6 and stays if it can be read; 0x333333 with 0.2 counts as
    // dark and takes the text colour.
    const bool isGrey = !isColored(own.rgb()) && own.lightnessF() >= darkestGrey;
    if ((isGrey || chromaOf(own.rgb()) >= striking) && !isTextColorTooClose(own, background))
        return;
    if (isTextColorTooClose(plain.color(), background))
        setBlackOrWhite(color, background);
    else
        showNode(color, plain);
}

void KSlideThemeColorChanger::fixTextColor(Color& color, const QColor& background) const
{
    const ColorNode plain = textNodeOn(background);
    const bool isOnLight = !isDarkColor(background);
    // On accents and strong colours a text gives up its own colour even where it can be read.
    if (classifyBackground(background) != BackgroundClass::Neutral) {
        const bool needsShade = isOnLight && isTextColorTooClose(plain.color(), background);
        const ColorNode node = needsShade ? readableDarkShade(plain, background).value_or(plain) : plain;
        if (isTextColorTooClose(node.color(), background))
            setBlackOrWhite(color, background);
        else
            showNode(color, node);
        return;
    }
    if (!isTextColorTooClose(shown(color), background))
        return;
    // The brightness is dropped, so the dark shades are those of the pure colour. A text that has
    // no theme colour borrows accent 1.
    const int index = themeIndexOf(color);
    const ColorNode own = *(index == NoThemeColor ? targetNode(Accent1, 0) : shownNode(index, 0));
    const bool isWhite = own.themeIndex == Light1; // whose dark shades are a pale grey
    showNode(color, isOnLight && !isWhite ? readableDarkShade(own, background).value_or(plain) : plain);
}

// Of like shapes none gets another shade for the sake of its own ground, as long as one can do without. Else all take
// the mildest.
void KSlideThemeColorChanger::shareFills()
{
    std::vector<Correction> corrections = std::exchange(m_corrections, {});
    // The sort reads the corrected fills from the shapes, so it has to be over before the loop
    // sets any. The smallest change comes first and decides for its group.
    std::ranges::stable_sort(corrections, {}, [&](const Correction& one) {
        return differenceBetween(shown(one.shape->fill().color()).rgb(), shown(one.uncorrected).rgb());
    });
    QHash<QRgb, Fill> shared;
    for (const auto& [shape, uncorrected] : corrections) {
        const auto former = m_formerFills.constFind(shape->drawing().id());
        if (former == m_formerFills.cend())
            continue;
        // Say two of three boxes that were once the same blue got corrected: the third stood out
        // as it was, so both go back. Had all three been corrected, all would take the fill of the
        // first.
        if (!shared.contains(*former))
            shared.insert(*former, m_goodFills.contains(*former) ? Fill::solid(uncorrected) : shape->fill());
        shape->setFill(shared[*former]);
    }
    m_goodFills.clear();
}

void KSlideThemeColorChanger::applyTitleAccent(Shape& shape)
{
    const ElementLook look(shape, Level::Text);
    const QColor background = look.isNull() ? QColor() : m_colorShapes->colorUnderText(shape);
    if (!background.isValid())
        return;
    Color color = look.fill().color();
    // Elsewhere accent 1 would be lost at once, as fixTextColor replaces any colour on such
    // grounds.
    if (classifyBackground(background) == BackgroundClass::Neutral)
        showNode(color, *targetNode(Accent1, 0));
    fixTextColor(color, background);
    look.setFill(Fill::solid(color));
}

KSlideThemeColorChanger::BackgroundClass KSlideThemeColorChanger::classifyBackground(const QColor& background) const
{
    // The accents come first, so a pale or grey one is not taken for neutral.
    for (int index = Accent1; index <= Accent6; ++index)
        if (isNearlySameColor(background, targetNode(index, 0)->color()))
            return BackgroundClass::Accent;
    // Qt counts both from 0 to 255. 0xD01010 has a lightness of 112 and a saturation of about 218
    // and is strong; very pale, very dark and greyish grounds are neutral.
    const bool isStrong =
        background.lightness() >= 61 && background.lightness() <= 219 && background.hslSaturation() >= 60;
    return isStrong ? BackgroundClass::Strong : BackgroundClass::Neutral;
}
