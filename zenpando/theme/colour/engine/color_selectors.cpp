/*
 * Chooses new colours for a fill. createColorSelector picks a selector by kind of fill and part,
 * its select methods or applyHueMap return a ColorFillRecord, and appliedTo carries that record
 * over to a fill. Selectors work on copies of the colours, so nothing changes until the caller
 * sets the resulting fill. Solid fills of shapes and texts look for a brightness that stands out
 * from the ground, while backgrounds ignore the ground. TextSolidHighlightSelector wraps the
 * selector of a text and remembers one highlight per ground and hue in a map that it is handed.
 */
#include "zenpando/theme/colour/engine/color_selectors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/engine/color_variants.h"

#include <algorithm>

using drawing::Fill;

namespace theme_color
{

namespace
{

QRgb withAlphaOf(QRgb rgb, QRgb other)
{
    return (rgb & RGB_MASK) | (other & ~RGB_MASK);
}

bool isAccentOrLink(int index)
{
    return index >= Accent1 && index <= FollowedLink;
}

// Lighter than accents are, and dull beside them.
bool isSoft(const QColor& color)
{
    constexpr int light = 150;
    constexpr double dull = 0.35;
    return color.lightness() >= light && color.hslSaturationF() < dull;
}

// A pale or soft colour that was picked by hand states no brightness. It is a tint all the same, and stays one of its
// accent.
void keepPaleness(ColorData& color)
{
    constexpr float ofSoftOnes = 0.4f;
    constexpr int bright = 90; // between the channels: a pink that is to be noticed would be lost in a paler tint
    const QColor shown(color.rgba);
    // Greys have a hue of -1 and are left alone, as are theme colours and colours with a
    // brightness of their own.
    if (color.themeIndex != NoThemeColor || !isNearlyZero(color.brightness) || shown.hslHue() < 0)
        return;
    color.brightness = float(BEAUTIFYDOCUMENT::tintLike(shown));
    const bool isBright = BEAUTIFYDOCUMENT::chromaOf(shown.rgb()) >= bright;
    // The condition has two cases. Where no tint was found, a soft colour gets 0.4: #a8b4c0 has
    // lightness 180 and saturation 0.16, so it is soft. Where one was found, a bright colour has
    // it replaced by 0.4.
    if (isNearlyZero(color.brightness) ? isSoft(shown) : isBright)
        color.brightness = ofSoftOnes;
}

// Of shapes and lines.
class ShapeSolidSelector : public IShapeColorSelector
{
public:
    using IShapeColorSelector::IShapeColorSelector;

    ColorFillRecord selectContrastColor(const ColorClusters& ground) const override
    {
        // The qualified name bypasses virtual dispatch, so an override of selectIndex in a derived
        // class is not called here.
        ColorFillRecord record = ShapeSolidSelector::selectIndex(ground, Accent1);
        // Lets appliedTo build the colour anew. With keepBrightness the old colour keeps its
        // transforms and only changes its index.
        record.replaceColors = record.changed && !keepBrightness;
        return record;
    }

    ColorFillRecord selectIndex(const ColorClusters& ground, int index) const override
    {
        if (!needsChange())
            return {m_colors};
        ColorData color = withIndex(index);
        // Does nothing under keepBrightness, so the brightness from withIndex stays.
        searchBrightness(color, ground);
        return recordOf(color);
    }

protected:
    const ColorData& head() const { return m_colors.front(); }

    ColorData withIndex(int index) const
    {
        ColorData color = head();
        // Has to come before setIndex, because keepPaleness only acts on a colour that has no
        // theme index yet.
        if (m_part == FillPart::Shape && isAccent(index))
            keepPaleness(color);
        // NoThemeColor stands for keeping the index that the colour already has.
        setIndex(color, index == NoThemeColor ? color.themeIndex : index);
        return color;
    }

    ColorFillRecord recordOf(const ColorData& color) const
    {
        // Compares index and brightness only; a different rgba alone does not count as a change.
        return {{color}, color.themeIndex != head().themeIndex || !isNearlyZero(color.brightness - head().brightness)};
    }
};

class BackgroundSolidSelector : public ShapeSolidSelector
{
public:
    using ShapeSolidSelector::ShapeSolidSelector;

    ColorFillRecord selectContrastColor(const ColorClusters&) const override
    {
        // The colour becomes plain Background1 with a brightness of 0, whatever it was before.
        return recordOf(needsChange() ? ColorData{m_scheme.rgbOfIndex(Background1), 0, Background1} : head());
    }
};

class TextSolidSelector : public ShapeSolidSelector
{
public:
    using ShapeSolidSelector::ShapeSolidSelector;

    // Stricter than the base class: text in Text1 or another text or background colour is chosen
    // again too, so that it can follow its ground. Only accents and links stay, unless recolour is
    // set.
    bool needsChange() const override { return recolour || !isAccentOrLink(head().themeIndex); }

    ColorFillRecord selectContrastColor(const ColorClusters& ground) const override
    {
        if (!needsChange())
            return {m_colors};
        // A grey stays a grey as long as it can be read; a colour becomes plain text.
        if (!isAccentOrLink(head().themeIndex)) {
            // The first try keeps the brightness of the text and only chooses between the light
            // and the dark text colour. If that can't be seen well enough, the line at the end
            // drops the brightness.
            const ColorData grey = lightOrDark(head().brightness, ground);
            if (weightedContrast(toDrawingColor(grey).toRgb(m_scheme), ground) >= drawing::visibleContrast)
                return recordOf(grey);
        }
        return recordOf(lightOrDark(0, ground));
    }

    ColorFillRecord selectIndex(const ColorClusters& ground, int index) const override
    {
        // There is no needsChange check here, unlike for shapes: an index that is asked for is
        // applied to accents as well.
        ColorData color = withIndex(index);
        if (keepBrightness)
            return recordOf(color);
        const BrightnessVariants variants(color, m_scheme.isDarkBackground(), startAtZero);
        const std::optional<float> level = variants.firstPassingLevel(ground, threshold());
        // Plain text is a way out only when no level passes and the caller asked for no particular
        // index. A result of 0 from defaultIndex means that text and ground are not alike, and the
        // closest level is used below.
        if (const int plain = level || index != NoThemeColor ? NoThemeColor : defaultIndex(meanColor(ground)))
            return recordOf(withIndex(plain));
        color.brightness = level ? *level : variants.closestLevel(ground, threshold());
        return recordOf(color);
    }

private:
    ColorData lightOrDark(float brightness, const ColorClusters& ground) const
    {
        const ModeColorInterpreter mode(m_scheme.isDarkBackground());
        // Text that is light already has to reach only visibleContrast to stay light; other text
        // has to exceed the full threshold.
        const float wanted = mode.isLightText(head()) ? drawing::visibleContrast : threshold();
        ColorData color = head();
        color.brightness = brightness;
        // chooseByContrast reads the brightness from the colours of its own selector, so the trial
        // colour is wrapped in a temporary one instead of using this one, which still holds the
        // old brightness.
        setIndex(color, TextSolidSelector(m_scheme, m_part, {color})
                            .chooseByContrast(ground, mode.lightTextIndex(), mode.darkTextIndex(), wanted));
        return color;
    }

    // For a text that is as dark, or as light, as its ground.
    int defaultIndex(QRgb ground) const
    {
        const ModeColorInterpreter mode(m_scheme.isDarkBackground());
        if (mode.isTextLikeColor(head().rgba) && mode.isTextLikeColor(ground))
            return Background1;
        return mode.isBackgroundLikeColor(head().rgba) && mode.isBackgroundLikeColor(ground) ? Text1 : NoThemeColor;
    }
};

// Of shapes, lines and texts.
class ShapeGradientSelector : public IShapeColorSelector
{
public:
    using IShapeColorSelector::IShapeColorSelector;

    ColorFillRecord selectContrastColor(const ColorClusters& ground) const override
    {
        ColorFillRecord record{m_colors, needsChange()};
        if (!record.changed)
            return record;
        // Only text gradients look for a brightness; in shapes and lines the stops keep theirs.
        const bool searches = isTextPart(m_part) && !keepBrightness;
        QHash<QRgb, ColorData> firstOfHue;
        for (ColorData& stop : record.colors) {
            // The key must be taken before setIndex, which overwrites the rgba. A stop without a
            // hue, such as a grey, keeps its colour.
            const QRgb hue = hueKey(m_scheme, stop);
            if (hue == 0)
                continue;
            if (!firstOfHue.contains(hue)) {
                // The number of hues seen so far picks the accent: the first hue gets the first of
                // accentOrder, the second the next, starting over when they run out. Later stops
                // of the same hue take over the accent of the first one.
                setIndex(stop, accentOrder()[firstOfHue.size() % accentOrder().size()]);
                if (searches)
                    searchBrightness(stop, ground);
                firstOfHue.insert(hue, stop);
            }
            setIndex(stop, firstOfHue[hue].themeIndex);
            if (searches)
                stop.brightness = firstOfHue[hue].brightness;
        }
        return record;
    }

    ColorFillRecord selectIndex(const ColorClusters& ground, int index) const override
    {
        if (index == NoThemeColor)
            return selectContrastColor(ground);
        ColorFillRecord record{m_colors, needsChange()};
        if (!record.changed)
            return record;
        if (m_part == FillPart::Shape && isAccent(index))
            std::ranges::for_each(record.colors, keepPaleness);
        // Given a list, minmax returns values. With two plain arguments it would return references
        // into the stops that are changed below.
        const auto [lower, higher] = std::minmax({record.colors.front().brightness, record.colors.back().brightness});
        for (ColorData& stop : record.colors) {
            setIndex(stop, index);
            // The end stops keep their brightness and those between are spread by position: with 0
            // in front and 0.4 at the back, a stop at 0.25 gets 0.1.
            if (&stop != &record.colors.front() && &stop != &record.colors.back())
                stop.brightness = lower + stop.position * (higher - lower);
        }
        return record;
    }
};

class BackgroundGradientSelector : public ShapeGradientSelector
{
public:
    using ShapeGradientSelector::ShapeGradientSelector;

    ColorFillRecord selectContrastColor(const ColorClusters&) const override
    {
        ColorFillRecord record{m_colors, needsChange()};
        // The first stop becomes Background1 and the rest Background2, each with its old
        // brightness, so the gradient stays visible.
        if (record.changed)
            for (ColorData& stop : record.colors)
                setIndex(stop, &stop == &record.colors.front() ? Background1 : Background2);
        return record;
    }
};

} // namespace

Fill ColorFillRecord::appliedTo(Fill fill, FillPart part) const
{
    const auto applied = [&](const drawing::Color& own, const ColorData& color) {
        // A gradient stop that got no theme index goes through withThemeIndex, which returns it
        // unchanged. A solid colour counts as new in any case.
        const bool hasNewColor = isThemeIndex(color.themeIndex) || fill.kind() == drawing::FillType::Solid;
        if (!hasNewColor || !(replaceColors || isTextPart(part)))
            return withThemeIndex(own, color.themeIndex, color.brightness);
        // Of the old colour only the transparency survives here; its other transforms are dropped.
        drawing::Color replaced = toDrawingColor(color);
        replaced.setTransparency(own.transparency());
        return replaced;
    };
    if (fill.kind() == drawing::FillType::Solid) {
        fill.setColor(applied(fill.color(), colors.front()));
        return fill;
    }
    // The colours of the record are matched to stops by place, so both have to be in order of
    // position. The shorter of the two lists ends the loop.
    QVector<drawing::GradientStop> stops = sortedStops(fill);
    for (int i = 0; i < std::min(stops.size(), int(colors.size())); ++i)
        stops[i].color = applied(stops[i].color, colors[size_t(i)]);
    fill.setStops(stops);
    return fill;
}

IShapeColorSelector::IShapeColorSelector(const SchemeColorInterpreterEx& scheme, FillPart part, ColorDataList colors)
    : m_scheme(scheme)
    , m_part(part)
    , m_colors(std::move(colors))
{
}

ColorFillRecord IShapeColorSelector::applyHueMap(const HueToIndex& hueToIndex) const
{
    ColorFillRecord record{m_colors};
    for (ColorData& color : record.colors) {
        const QRgb hue = hueKey(m_scheme, color);
        // A colour without a hue is looked up by its plain rgb, without alpha. If the map has no
        // theme index for it, it stays as it is.
        const HueShade shade = hueToIndex.value(hue != 0 ? hue : color.rgba & RGB_MASK);
        if (!isThemeIndex(shade.index))
            continue;
        record.changed = record.changed || shade.index != color.themeIndex;
        // The order decides which brightness wins. A darkening shade of -0.25 is taken at once and
        // keepPaleness then leaves it alone. A lightening one of 0.4 counts as 0 here and is used
        // below only if the colour has no paleness of its own.
        if (isNearlyZero(color.brightness))
            color.brightness = std::min(0.0f, shade.brightness);
        keepPaleness(color);
        if (isNearlyZero(color.brightness))
            color.brightness = shade.brightness;
        // Last, because keepPaleness looks at the old index and the old rgba.
        setIndex(color, shade.index);
    }
    return record;
}

bool IShapeColorSelector::needsChange() const
{
    // A single stop picked by hand is enough to have the whole gradient changed.
    return recolour || std::ranges::count(m_colors, NoThemeColor, &ColorData::themeIndex) > 0;
}

float IShapeColorSelector::contrastOn(const ColorClusters& ground) const
{
    float sum = 0;
    for (const ColorData& color : m_colors)
        sum += weightedContrast(color.rgba, ground);
    // The mean over all stops. There must be at least one colour, which createColorSelector
    // ensures by refusing gradients without stops.
    return sum / float(m_colors.size());
}

float IShapeColorSelector::indexContrast(int index, const ColorClusters& ground) const
{
    float sum = 0;
    // Tries the index without applying it; each colour keeps its own brightness in the trial.
    for (const ColorData& color : m_colors)
        sum += weightedContrast(drawing::withBrightness(m_scheme.rgbOfIndex(index), color.brightness), ground);
    return sum / float(m_colors.size());
}

int IShapeColorSelector::chooseByContrast(const ColorClusters& ground, int preferred, int fallback,
                                          float threshold) const
{
    const float contrast = indexContrast(preferred, ground);
    // Above the threshold the preferred index wins even if the fallback has more contrast. With a
    // threshold of 3, contrasts of 3.5 and 9 give the preferred one, 2 and 5 the fallback. A tie
    // goes to the preferred one.
    return contrast > threshold || contrast >= indexContrast(fallback, ground) ? preferred : fallback;
}

void IShapeColorSelector::setIndex(ColorData& color, int index) const
{
    color.themeIndex = index;
    // The rgba becomes the base colour of the index with the old alpha; brightness is kept apart
    // and not mixed in.
    color.rgba = withAlphaOf(m_scheme.rgbOfIndex(index), color.rgba);
}

void IShapeColorSelector::searchBrightness(ColorData& color, const ColorClusters& ground) const
{
    if (keepBrightness)
        return;
    const BrightnessVariants variants(color, m_scheme.isDarkBackground(), startAtZero);
    const std::optional<float> level = variants.firstPassingLevel(ground, threshold());
    // When no level passes, the closest one is taken, so a colour always results.
    color.brightness = level ? *level : variants.closestLevel(ground, threshold());
}

std::unique_ptr<IShapeColorSelector> createColorSelector(const Fill& fill, const SchemeColorInterpreterEx& scheme,
                                                         FillPart part)
{
    if (fill.kind() == drawing::FillType::Solid) {
        ColorDataList head{makeColorData(scheme, fill.color(), isTextPart(part))};
        if (isTextPart(part))
            return std::make_unique<TextSolidSelector>(scheme, part, std::move(head));
        if (part == FillPart::Background)
            return std::make_unique<BackgroundSolidSelector>(scheme, part, std::move(head));
        return std::make_unique<ShapeSolidSelector>(scheme, part, std::move(head));
    }
    // Callers have to expect null: other kinds of fill and gradients without stops have no
    // selector.
    if (fill.kind() != drawing::FillType::Gradient || fill.stops().isEmpty())
        return nullptr;
    ColorDataList stops = makeStopColorData(scheme, fill, false);
    if (part == FillPart::Background)
        return std::make_unique<BackgroundGradientSelector>(scheme, part, std::move(stops));
    // Gradients of texts come here as well; the part passed along tells them apart.
    return std::make_unique<ShapeGradientSelector>(scheme, part, std::move(stops));
}

// Scheme and map are kept by reference and must outlive this object. Highlights already in the map
// are used again.
TextSolidHighlightSelector::TextSolidHighlightSelector(const SchemeColorInterpreterEx& scheme, int hueCount,
                                                       ColorModMap& colorModMap)
    : m_scheme(scheme)
    , m_hueCount(hueCount)
    , m_colorModMap(colorModMap)
{
}

ColorFillRecord TextSolidHighlightSelector::selectContrastColor(const IShapeColorSelector& run,
                                                                const ColorClusters& ground)
{
    constexpr auto function = "TextSolidHighlightSelector::selectContrastColor";
    const ColorData& color = run.colors().front();
    // The first cluster stands for the whole ground, so the ground must not be empty.
    const QPair key(ground.front().color, hueKeyOfText(m_scheme, color));
    if (key.second == 0) {
        writeColorLog(function, "color hue 0");
        return run.selectContrastColor(ground);
    }
    const bool isKnown = m_colorModMap.contains(key);
    // The same hue on the same ground gets the same highlight again, and only a new pair moves the
    // highlight index on.
    if (!isKnown)
        m_colorModMap.insert(key, highlightFor(color, key.first));
    writeColorLog(function, isKnown ? "colorModMap contains" : "cal fill result",
                  QStringLiteral("inFill: {%1}, backColor: %2, outFill: {%3}")
                      .arg(describeColorHead(color), QColor(key.first).name(), describeColorHead(m_colorModMap[key])));
    return {{m_colorModMap[key]}, true};
}

ColorData TextSolidHighlightSelector::highlightFor(ColorData color, QRgb ground)
{
    constexpr int opposite = 180;
    constexpr int degreesApart = 20;
    const int accentBelow = ThemeColorHelper::ThemeColorMatch(QColor(ground), m_scheme);
    if (accentBelow != NoThemeColor)
        color.themeIndex = accentBelow;
    else if (color.themeIndex == NoThemeColor || m_hueCount > 1)
        color.themeIndex = Accent1;
    // Turns the hue to the opposite side and fans several highlights out around it: with three
    // hues the shifts are 160, 180 and 200 degrees, then 160 again. With one hue on a matching
    // ground it is 180.
    if (accentBelow != NoThemeColor || m_hueCount > 1)
        color.hueShift = opposite + (m_highlightIndex % m_hueCount - m_hueCount / 2) * degreesApart;
    ++m_highlightIndex;

    ColorData best = color;
    float bestContrast = 0;
    // The plain colour is tried first, then a much lighter and a darker one. The first with enough
    // contrast is returned, otherwise the one with the most.
    for (const float level : {0.f, 0.8f, -0.5f}) {
        color.brightness = level;
        const float contrast = drawing::contrast(ground, toDrawingColor(color).toRgb(m_scheme));
        if (contrast >= minimumContrast(FillPart::Text))
            return color;
        if (contrast > bestContrast) {
            best = color;
            bestContrast = contrast;
        }
    }
    return best;
}

} // namespace theme_color
