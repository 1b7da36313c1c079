/*
 * Hues are counted from the fills that the agents hand over, ordered by use, and given theme
 * indexes by assign. Slides, charts and tables each have a builder, which decides what is counted,
 * what is fixed beforehand and which indexes are offered first. Entries that stand in the map
 * before assign runs are kept by it, so fixed hues must go in earlier. Faint tints can be joined
 * only afterwards, since they look for a strong hue that already has its index.
 */
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/drawing/contrast.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

using BEAUTIFYDOCUMENT::chromaOf;
using BEAUTIFYDOCUMENT::hueDistance;
using BEAUTIFYDOCUMENT::isColored;
using BEAUTIFYDOCUMENT::tintLike;

namespace theme_color
{

namespace
{

constexpr int otherHue = 30; // degrees
constexpr float quietOnDark = -0.6f;
// Used in two places that must agree: brightnessBeside gives 0 below this difference, so two
// colours closer than that would end up the same, and areShadesOfOne has to part a dull one from a
// glowing one there.
constexpr float lighterAtAGlance = 0.12f;

// Counts the hues of one group of fills. A key of 0 stands for a colour without a hue: it is not
// counted, but grey accents and faint tints are remembered apart. The scheme is held by reference
// and must outlive the counter.
class ExtractFillCount
{
public:
    explicit ExtractFillCount(const SchemeColorInterpreterEx& scheme)
        : m_scheme(scheme)
    {
    }

    void addFill(const std::optional<drawing::Fill>& fill)
    {
        for (const ColorData& color : fill ? colorsOfFill(m_scheme, *fill) : ColorDataList()) {
            const QRgb hue = hueKey(m_scheme, color);
            // The first meeting finds a count of 0 and appends the hue, later ones only raise the
            // count: a blue met three times stands once in m_hues, with a count of 3.
            if (hue != 0 && m_counts[hue]++ == 0)
                m_hues.append(hue);
            if (hue == 0 && isAccent(color.themeIndex))
                m_greyAccents.insert(color.themeIndex);
            if (hue == 0 && color.themeIndex == NoThemeColor && isFaintTint(color.rgba))
                m_faintTints.insert(color.rgba & RGB_MASK);
        }
    }

    void addFillAndLine(const IShapeFillAgent& agent)
    {
        addFill(agent.getForeFill());
        addFill(agent.getLineFill());
    }

    // The most used first; else as they were met.
    QVector<QRgb> orderedHues() const
    {
        QVector<QRgb> hues = m_hues;
        // The sort has to be stable so that ties keep the order of meeting: blue 2, green 5, red 2
        // becomes green, blue, red.
        std::ranges::stable_sort(hues, std::greater(), [this](QRgb hue) { return m_counts.value(hue); });
        return hues;
    }

    // These go with the strong colour of their hue that they stand beside.
    void joinFaintTints(HueToIndex& result, float brightness = 0) const
    {
        constexpr int nearHue = 20; // degrees
        // The keys of a hash come in no fixed order, so they are sorted to make the same head win
        // in each run. The list is taken before the first insertion, so no tint can become the
        // head of another.
        QVector<QRgb> strong = result.keys().toVector();
        std::ranges::sort(strong);
        for (const QRgb tint : m_faintTints) {
            const auto head = std::ranges::find_if(
                strong, [&](QRgb hue) { return isColored(hue) && hueDistance(hue, tint) <= nearHue; });
            if (head != strong.end())
                result.insert(tint, {result[*head].index, brightness});
        }
    }

    // What has a grey accent keeps it, since it has no hue. So no hue may get that one.
    QVector<int> freeIndexes(const QVector<int>& themeIndexes) const
    {
        const QVector<int>& all = themeIndexes.isEmpty() ? accentOrder() : themeIndexes;
        QVector<int> free;
        std::ranges::copy_if(all, std::back_inserter(free),
                             [this](int index) { return !m_greyAccents.contains(index); });
        // If grey accents take up the whole list, it is given back complete, because assign takes
        // a remainder by its size and must not get an empty one.
        return free.isEmpty() ? all : free;
    }

private:
    const SchemeColorInterpreterEx& m_scheme;
    QHash<QRgb, int> m_counts;
    QVector<QRgb> m_hues;
    QSet<int> m_greyAccents;
    QSet<QRgb> m_faintTints;
};

int accentOf(const SchemeColorInterpreterEx& scheme, QRgb hue)
{
    // Alpha is masked out on both sides. Where two accents are equal, the earlier one in the order
    // wins.
    const auto accent = std::ranges::find_if(
        accentOrder(), [&](int index) { return (scheme.rgbOfIndex(index) & RGB_MASK) == (hue & RGB_MASK); });
    return accent == accentOrder().end() ? int(NoThemeColor) : *accent;
}

bool isOfTheme(const SchemeColorInterpreterEx& scheme, QRgb hue)
{
    return accentOf(scheme, hue) != NoThemeColor;
}

// Each of the first indexes is given once, then the others go round. Families only where a scheme is given.
void assign(const QVector<QRgb>& hues, const QVector<int>& first, const QVector<int>& others, HueToIndex& result,
            const SchemeColorInterpreterEx* scheme = nullptr)
{
    // Each family starts with the hue that was given the index; the turn counts only the indexes
    // handed out, not the hues that were skipped or joined.
    QVector<QVector<QRgb>> families;
    int turn = 0;
    for (const QRgb hue : hues) {
        const bool isPicked = scheme && !isOfTheme(*scheme, hue);
        if (result.contains(hue))
            continue;
        // A picked dark grey goes to Dark2 and uses up no turn, so the coloured hues after it lose
        // no accent.
        if (isPicked && isDarkGrey(hue)) {
            result.insert(hue, {Dark2, brightnessBeside(scheme->rgbOfIndex(Dark2), hue)});
            continue;
        }
        // A hue is compared with the first of each family only, so a family cannot creep from
        // shade to shade into another hue.
        const auto family =
            isPicked ? std::ranges::find_if(families, [&](auto& one) { return areShadesOfOne(one.front(), hue); })
                     : families.end();
        if (family != families.end()) {
            result.insert(hue, result[family->front()]);
            family->append(hue);
            continue;
        }
        // With two first indexes, turns 0 and 1 take those, turn 2 takes others[0] and turn 3
        // others[1], until the others begin again. Hence others must not be empty once first is
        // used up.
        result.insert(hue, {turn < first.size() ? first[turn] : others[(turn - first.size()) % others.size()]});
        ++turn;
        if (isPicked)
            families.append({hue});
    }
    // This has to wait until all hues are placed, because the darkest of a family may be the one
    // used least and so come last. A family of one gets a brightness of 0.
    for (const QVector<QRgb>& family : families) {
        const QRgb darkest = *std::ranges::min_element(family, {}, [](QRgb hue) { return QColor(hue).lightness(); });
        for (const QRgb hue : family)
            result[hue].brightness = brightnessBeside(darkest, hue);
    }
}

// Somebody has drawn rings and arrows in it, to be noticed in any look. Whole panels are dressed in it.
QVector<QRgb> warningReds(const SchemeColorInterpreterEx& scheme, const std::vector<Shape*>& shapes)
{
    using namespace BEAUTIFYDOCUMENT;
    QVector<QRgb> reds, ofPanels;
    const auto add = [&](const std::optional<drawing::Fill>& fill, QVector<QRgb>& hues) {
        // Only solid colours picked by hand can be warnings; a theme colour is meant to change
        // with the theme.
        if (!fill || fill->kind() != drawing::FillType::Solid || fill->color().isScheme())
            return;
        const QRgb hue = hueKey(scheme, makeColorData(scheme, fill->color(), true));
        if (signalOf(hue) == Signal::Red && !isOfTheme(scheme, hue))
            hues.append(hue);
    };
    for (Shape* shape : shapes) {
        const ShapeFillAgent agent(*shape);
        add(agent.getForeFill(), isLargeArea(*shape) ? ofPanels : reds);
        add(agent.getLineFill(), reds);
    }
    // A red that fills even one large area is no warning anywhere, so its rings and arrows are
    // recoloured along with the panel.
    reds.erase(std::remove_if(reds.begin(), reds.end(), [&](QRgb red) { return ofPanels.contains(red); }), reds.end());
    return reds;
}

// A taupe panel goes with any accent, and words and drawings were chosen for it.
QVector<QRgb> neutralGrounds(const SchemeColorInterpreterEx& scheme, const std::vector<Shape*>& shapes)
{
    QVector<QRgb> grounds;
    for (const Shape* shape : shapes)
        if (const drawing::Fill fill = shape->fill();
            fill.kind() == drawing::FillType::Solid && !fill.color().isScheme() &&
            BEAUTIFYDOCUMENT::isMiddleGrey(fill.color().toRgb()) && BEAUTIFYDOCUMENT::isLargeArea(*shape))
            grounds.append(hueKey(scheme, makeColorData(scheme, fill.color(), true)));
    return grounds;
}

QRgb darkestLike(QRgb hue, const QVector<QRgb>& hues)
{
    // Each candidate is compared with the given hue, not with the darkest found so far, so the
    // search cannot drift into a neighbouring family. Without a darker relative the hue itself
    // comes back.
    QRgb darkest = hue;
    for (const QRgb other : hues)
        if (areOfOneFamily(hue, other) && QColor(other).lightness() < QColor(darkest).lightness())
            darkest = other;
    return darkest;
}

} // namespace

bool areOfOneFamily(QRgb one, QRgb other)
{
    constexpr int sameHue = 12;     // degrees
    constexpr int leastChroma = 16; // pale ones have no more
    return BEAUTIFYDOCUMENT::areOfOneHue(one, other, sameHue, leastChroma);
}

bool areShadesOfOne(QRgb one, QRgb other)
{
    constexpr float clearly = 0.1f; // to the eye
    constexpr double duller = 0.3;
    const QColor first(one), second(other);
    // Lightness 0.45 and 0.5 with saturation 0.3 and 0.9 are kept apart, if the eye can tell them
    // apart at all. With lightness 0.3 and 0.5 they stay shades, since brightness alone can then
    // tell them apart.
    const bool areDullAndGlowing = std::abs(first.lightnessF() - second.lightnessF()) < lighterAtAGlance &&
                                   std::abs(first.hslSaturationF() - second.hslSaturationF()) >= duller &&
                                   drawing::difference(one, other) >= clearly;
    return areOfOneFamily(one, other) && !areDullAndGlowing;
}

bool isDarkGrey(QRgb hue)
{
    return !isColored(hue) && QColor(hue).lightnessF() < 0.5;
}

bool isFaintTint(QRgb color)
{
    constexpr int faintest = 10;
    // A chroma of 10 to 23 passes here but not in isTint, so each tint there is also one here,
    // though not the other way round.
    return isAsLightAsTint(color) && chromaOf(color) >= faintest;
}

bool isAsLightAsTint(QRgb color)
{
    return tintLike(QColor(color)) != 0;
}

bool isTint(QRgb color)
{
    constexpr int leastChroma = 24;
    return chromaOf(color) >= leastChroma && isAsLightAsTint(color);
}

bool areInShadeOf(QRgb ground, const TextRun& words)
{
    // Pale grounds are left out, so coloured words on a light tint of their own hue do not count.
    return words.isOwn && words.fill.kind() == drawing::FillType::Solid && !words.fill.color().isScheme() &&
           !isAsLightAsTint(ground) && areOfOneFamily(words.fill.color().toRgb(), ground);
}

float brightnessBeside(QRgb darkest, QRgb color)
{
    constexpr float palest = 0.8f;
    const float own = float(QColor(color).lightnessF()), other = float(QColor(darkest).lightnessF());
    // Says what share of the way to white the colour lies above the darkest: 0.7 beside 0.4 gives
    // 0.3 / 0.6 = 0.5, while 0.5 beside 0.4 is too close and gives 0. The divisor cannot be 0,
    // since past the threshold the darkest is at most 0.88.
    return own - other < lighterAtAGlance ? 0 : std::min(palest, (own - other) / (1 - other));
}

HueShade asDark(const SchemeColorInterpreterEx& scheme, QRgb color, int index)
{
    const double accent = QColor(scheme.rgbOfIndex(index)).lightnessF();
    // A lightness of 0.2 against an accent of 0.5 gives 0.2 / 0.5 - 1 = -0.6. A colour lighter
    // than the accent gives 0, so the result never brightens.
    return {index, float(std::min(0.0, QColor(color).lightnessF() / accent - 1))};
}

const QVector<int>& accentOrder()
{
    // Callers take begin and end from separate calls, so each call must return the same list.
    static const QVector<int> order{Accent1, Accent2, Accent3, Accent4, Accent5, Accent6};
    return order;
}

QVector<int> readColorOrder(const QString& templateColorScheme)
{
    // Text that is no JSON object ends up as an empty one, whose colorScheme reads as 0, and so
    // gives no order.
    const QJsonObject config = QJsonDocument::fromJson(templateColorScheme.toUtf8())[u"colorConfig"].toObject();
    QVector<int> order;
    if (config[u"colorScheme"].toInt() != 1)
        return order;
    for (const QJsonValue index : config[u"themeColorIndexs"].toArray())
        if (isThemeIndex(index.toInt()))
            order.append(index.toInt());
    return order;
}

HueColorMap buildSlideHueMap(const SchemeColorInterpreterEx& scheme, const std::vector<Shape*>& shapes,
                             const QVector<int>& themeIndexes)
{
    // Hues of texts are counted apart because they get no index of their own here; they only go
    // into seenHues.
    ExtractFillCount counted(scheme);
    ExtractFillCount ofTexts(scheme);
    for (Shape* shape : shapes) {
        const ShapeFillAgent agent(*shape);
        counted.addFillAndLine(agent);
        for (const TextRun& run : agent.textRuns())
            ofTexts.addFill(run.fill);
    }
    HueColorMap map{.themeIndexes = themeIndexes};
    const QVector<int> all = counted.freeIndexes(themeIndexes);
    QVector<QRgb> hues = counted.orderedHues();
    QVector<int> first = all;
    // An accent in use is fixed to itself and leaves the first round, but stays in the full list:
    // if Accent1 is on the slide, new hues get it only after the others have run out. A requested
    // order skips this, and accents are then mapped like other hues.
    if (themeIndexes.isEmpty()) // what has an accent has the same one on all slides
        for (const QRgb hue : hues)
            if (const int accent = accentOf(scheme, hue); accent != NoThemeColor) {
                map.hueToIndex.insert(hue, {accent});
                first.removeAll(accent);
            }
    // Taken out before assign, so that these grounds use up no index.
    for (const QRgb ground : neutralGrounds(scheme, shapes))
        hues.removeAll(ground);
    for (const QRgb red : warningReds(scheme, shapes)) {
        hues.removeAll(red);
        // No new hue should look like the warning: with a red at 0 degrees, an accent at 20 leaves
        // the first round and one at 45 stays. A grey accent has no hue to confuse and stays too.
        first.erase(std::remove_if(first.begin(), first.end(),
                                   [&](int index) {
                                       const QRgb accent = scheme.rgbOfIndex(index);
                                       return isColored(accent) && hueDistance(accent, red) < otherHue;
                                   }),
                    first.end());
    }
    assign(hues, first, all, map.hueToIndex, &scheme);
    if (!scheme.isDarkBackground())
        counted.joinFaintTints(map.hueToIndex);
    // The counters are asked again because the local list has lost its grounds and reds, which
    // were seen all the same. With nothing mapped, the set stays empty.
    if (!map.hueToIndex.isEmpty())
        for (const QRgb hue : counted.orderedHues() + ofTexts.orderedHues())
            map.seenHues.insert(hue);
    return map;
}

HueColorMap buildChartHueMap(const SchemeColorInterpreterEx& scheme, std::vector<chart::Element> elements,
                             const QVector<int>& themeIndexes)
{
    ExtractFillCount series(scheme);
    ExtractFillCount others(scheme);
    for (chart::Element& element : elements) {
        (element.type() == chart::ElementType::Series ? series : others).addFillAndLine(ChartShapeAgent(element));
        if (element.hasMarker())
            series.addFillAndLine(ChartShapeAgent(element, chart::Aspect::Marker));
    }
    HueColorMap map{.themeIndexes = themeIndexes};
    // Without a scheme no families are formed, so two blues of two series stay two theme colours.
    // Nothing is offered first, so the indexes go round from the start: with four of them, the
    // fifth hue gets the first again. A hue that others share with the series keeps its first
    // entry.
    assign(series.orderedHues() + others.orderedHues(), {}, series.freeIndexes(themeIndexes), map.hueToIndex);
    series.joinFaintTints(map.hueToIndex, scheme.isDarkBackground() ? quietOnDark : 0);
    return map;
}

HueColorMap buildCellHueMap(const SchemeColorInterpreterEx& scheme, std::vector<CellFillAgent>& cells,
                            const QVector<int>& themeIndexes)
{
    HueToIndex ofStyle;
    const auto add = [&](ExtractFillCount& counted, const std::optional<drawing::Fill>& fill, bool isOwn) {
        // Fills from the style are not counted, only noted with the theme index they already have;
        // the first index met for a hue stays.
        if (isOwn || !fill)
            return counted.addFill(fill);
        for (const ColorData& color : colorsOfFill(scheme, *fill))
            if (const QRgb hue = hueKey(scheme, color); hue != 0 && !ofStyle.contains(hue))
                ofStyle.insert(hue, {color.themeIndex});
    };
    ExtractFillCount fills(scheme);
    ExtractFillCount borders(scheme);
    for (CellFillAgent& cell : cells) {
        add(fills, cell.getForeFill(), cell.hasOwnFill());
        using enum CellBorder;
        for (const CellBorder border : {Left, Top, DiagonalDown, DiagonalUp, Right, Bottom}) {
            if ((border == Left && cell.column() > 1) || (border == Top && cell.row() > 1))
                continue; // counted with the neighbour
            // Must come before the two reads below, since both look at the addressed border. After
            // the loop each cell is left with its bottom border addressed.
            cell.addressBorder(border);
            add(borders, cell.getLineFill(), cell.hasOwnBorder());
        }
    }

    HueColorMap map{.themeIndexes = themeIndexes};
    QVector<QRgb> ofFills = fills.orderedHues();
    const auto pale = std::ranges::stable_partition(ofFills, [](QRgb hue) { return !isAsLightAsTint(hue); });
    const QVector<QRgb> hues = ofFills + borders.orderedHues();
    // With nothing picked by hand the map stays without entries, the style's hues included.
    if (hues.isEmpty())
        return map;
    const QVector<int> all = fills.freeIndexes(themeIndexes);
    // What the style uses is kept out of the first round, and comes back only when all the rest
    // are taken.
    QVector<int> untaken = all;
    for (const HueShade& shade : std::as_const(ofStyle))
        untaken.removeAll(shade.index);
    // Put in before assign, which skips hues that are already there.
    map.hueToIndex = ofStyle;
    assign(hues, untaken, all, map.hueToIndex, &scheme);
    // Lines around the cells may be darker, and say nothing about a head.
    const QVector<QRgb> strong(ofFills.begin(), pale.begin());
    for (const QRgb hue : strong)
        if (const auto shade = map.hueToIndex.find(hue); shade == map.hueToIndex.end() || ofStyle.contains(hue))
            continue;
        else if (!isDarkGrey(hue))
            shade->brightness = brightnessBeside(darkestLike(hue, strong), hue);
        else if (scheme.isDarkBackground()) // which has the dark colour nearly: a head is to lead its table still
            *shade = {Accent1, quietOnDark};
    // The first pale hue is tested for equality as well, so that it counts as like itself whatever
    // its chroma.
    const auto isBand = [&](QRgb hue) {
        return !isOfTheme(scheme, hue) && (hue == pale.front() || areOfOneFamily(hue, pale.front()));
    };
    if (pale.begin() != ofFills.begin() && std::ranges::all_of(pale, isBand)) // they go with the head
        for (const QRgb hue : pale)
            map.hueToIndex[hue].index = map.hueToIndex[ofFills.front()].index;
    return map;
}

} // namespace theme_color
