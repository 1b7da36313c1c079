/*
 * Gives one shape, cell or chart element new colours for its fill, its line or its text. A
 * selector made for the present fill chooses the colour, and the record it answers is laid on that
 * fill and handed back through the agent. Fills and lines go through change(), texts through
 * changeRuns(), which weighs run after run against what lies below it. Flags such as recolour and
 * keepBrightness have to be set before the selector is asked to choose. The ground comes as a
 * callback, so that it is worked out only when something depends on it.
 */
#include "zenpando/theme/colour/engine/updatethemecolor.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include <algorithm>

using drawing::Fill;

namespace theme_color
{

namespace
{

constexpr int mostRunsWithHighlights = 30;
constexpr int mostHuesWithHighlights = 9; // on the slide

struct TextColorStats {
    int totalPropCount = 0;
    bool hasGradient = false;
    int solidHueCount = 0;
};

TextColorStats textColorStats(const SchemeColorInterpreterEx& scheme, const TextRuns& runs)
{
    TextColorStats stats;
    QSet<QRgb> hues;
    for (const TextRun& run : runs) {
        // Counting ends at the 31st run. A total of 31 therefore means too many, and the hues are
        // then not counted at all to the end.
        if (++stats.totalPropCount > mostRunsWithHighlights)
            break;
        // Set anew by each run, but the loop ends at the first gradient, so one such run is enough
        // to leave it true.
        stats.hasGradient = run.fill.kind() == drawing::FillType::Gradient;
        if (stats.hasGradient)
            break;
        if (run.isVisible && !run.showsLinkColor && run.fill.kind() == drawing::FillType::Solid)
            hues.insert(hueKeyOfText(scheme, makeColorData(scheme, run.fill.color(), true)));
    }
    // Key 0 belongs to words without a hue, which textToIndex() takes as plain too. Plain text
    // with words in one hue gives 1, and plain text alone gives 0, which rules out highlights.
    hues.remove(0);
    stats.solidHueCount = hues.size();
    return stats;
}

// Such words have the hue key of their accent, and would all become one colour the next time.
bool isHighlightedAlready(const TextRun& run)
{
    return run.fill.color().isScheme() && run.fill.color().transform(drawing::ColorTransform::HueOffset) != 0;
}

// For captions, and for what no longer counts. It is as quiet on a dark page as on a light one.
bool isPickedGrey(const TextRun& run)
{
    constexpr int leastChroma = 16;
    constexpr double darkest = 0.4, lightest = 0.85;
    // Only a grey set on the run itself as a fixed colour counts. An inherited one or one from the
    // theme is judged like any other text.
    if (!run.isOwn || run.fill.kind() != drawing::FillType::Solid || run.fill.color().isScheme())
        return false;
    const QColor color(run.fill.color().toRgb());
    // A grey of 128 has a lightness of about 0.502 and lies within the range. Black at 0 and white
    // at 1 lie outside, so plain body text is not held back by this.
    return BEAUTIFYDOCUMENT::chromaOf(color.rgb()) < leastChroma && color.lightnessF() >= darkest &&
           color.lightnessF() <= lightest;
}

// Words that somebody has picked out by a colour among plain ones. They keep it, in a shade that can be read.
void leaveEmphasis(const SchemeColorInterpreterEx& scheme, TextRuns& runs)
{
    // Letters are summed by hue and not by run, so that a hue spread over several short runs is
    // weighed as a whole.
    QHash<QRgb, int> letters;
    int all = 0;
    const auto keyOf = [&](const TextRun& run) {
        // Gradients and other fills share key 0 with the plain words, and key 0 is never taken out
        // below.
        return run.fill.kind() == drawing::FillType::Solid
                   ? hueKey(scheme, makeColorData(scheme, run.fill.color(), true))
                   : 0;
    };
    for (const TextRun& run : runs) {
        letters[keyOf(run)] += run.length;
        all += run.length;
    }
    // Needs the finished sums, hence the second pass. What is erased takes no part in the later
    // change. Of 100 letters, 10 in one fixed hue go out, as 20 < 100, but 50 stay in, as 100 <
    // 100 is false.
    std::erase_if(runs, [&](const TextRun& run) {
        const QRgb key = keyOf(run);
        return key != 0 && 2 * letters[key] < all && !run.fill.color().isScheme();
    });
}

// A red word among others warns in any look.
void leaveWarnings(TextRuns& runs)
{
    const auto isRed = [](const TextRun& run) {
        return run.isOwn && run.fill.kind() == drawing::FillType::Solid && !run.fill.color().isScheme() &&
               BEAUTIFYDOCUMENT::signalOfWords(run.fill.color().toRgb()) == BEAUTIFYDOCUMENT::Signal::Red;
    };
    int all = 0, red = 0;
    for (const TextRun& run : runs) {
        all += run.length;
        red += isRed(run) ? run.length : 0;
    }
    // Red has to be the smaller part. With 12 red letters of 40, 24 < 40 holds and they are left
    // alone; a wholly red text gives 80 < 40 and is recoloured with the rest.
    if (2 * red < all)
        std::erase_if(runs, isRed);
}

ColorFillRecord contrastColor(IShapeColorSelector& selector, const ColorClusters& ground)
{
    return selector.selectContrastColor(ground);
}

} // namespace

bool UpdateThemeColor::change(FillPart part, const Choice& choose)
{
    const std::optional<Fill> fill = part == FillPart::Line ? m_agent.getLineFill() : m_agent.getForeFill();
    // Without a fill or a selector the empty record ends the call at the test below, before *fill
    // is read.
    const auto selector = fill ? createColorSelector(*fill, m_context.schemeColors, part) : nullptr;
    const ColorFillRecord record = selector ? choose(*selector) : ColorFillRecord();
    if (!record.changed)
        return false;
    if (part == FillPart::Line)
        m_agent.setOutline(record.appliedTo(*fill, part));
    else
        m_agent.setForeFill(record.appliedTo(*fill, part));
    return true;
}

bool UpdateThemeColor::toBackgroundColor()
{
    return change(FillPart::Background, [](IShapeColorSelector& selector) {
        selector.recolour = false;
        return selector.selectContrastColor({});
    });
}

bool UpdateThemeColor::toContrastColor(FillPart part, const Ground& ground)
{
    return change(part, [&](IShapeColorSelector& selector) {
        selector.recolour = false;
        // The ground is worked out only for a colour that needs a change. If it can't be told, the
        // list is empty and the fill stays.
        const ColorClusters clusters = selector.needsChange() ? ground() : ColorClusters();
        return clusters.empty() ? ColorFillRecord() : selector.selectContrastColor(clusters);
    });
}

bool UpdateThemeColor::byHueMap(FillPart part)
{
    return change(part,
                  [&](IShapeColorSelector& selector) { return selector.applyHueMap(m_context.hueMap.hueToIndex); });
}

bool UpdateThemeColor::toIndex(int index)
{
    return change(FillPart::Shape, [&](IShapeColorSelector& selector) {
        // The empty ground passed next means that the index alone decides, not what lies below the
        // shape.
        selector.keepBrightness = true;
        return selector.selectIndex({}, index);
    });
}

int UpdateThemeColor::toIndexByContrast(FillPart part, int preferred, int fallback, const Ground& ground)
{
    const std::optional<Fill> fill = isTextPart(part) ? m_agent.getTextFill() : m_agent.getForeFill();
    const auto selector = fill ? createColorSelector(*fill, m_context.schemeColors, part) : nullptr;
    const ColorClusters clusters = selector ? ground() : ColorClusters();
    // Covers three cases at once: no fill, no selector for its kind, and a ground that can't be
    // told. Past this line the selector is not null.
    if (clusters.empty())
        return NoThemeColor;
    const int index = selector->chooseByContrast(clusters, preferred, fallback, minimumContrast(part));
    // The clusters at hand are passed on as the ground, so that it is not worked out a second
    // time. The index is answered even if the shape had that colour before.
    if (isTextPart(part))
        textToIndex(part, index, [&] { return clusters; });
    else
        toIndex(index);
    return index;
}

void UpdateThemeColor::changeRuns(const TextRuns& runs, const ColorClusters& ground, const RunRules& rules,
                                  const RunChoice& choose)
{
    if (ground.empty())
        return;
    TextRuns changed;
    for (const TextRun& run : runs) {
        const auto selector = createColorSelector(run.fill, m_context.schemeColors, rules.part);
        // A run that neither has its own colour nor is visible gives nothing to judge or to
        // change.
        if (!selector || (!run.isOwn && !run.isVisible))
            continue;
        // A highlighted run is read against its highlight and not against the shape, so the ground
        // is replaced for this run only.
        const ColorClusters below =
            run.highlight ? ColorClusters{ColorCluster::of(run.highlight->toRgb(m_context.schemeColors))} : ground;
        const bool isReadable = selector->contrastOn(below) >= rules.contrast;
        // A readable run stays if it inherits its colour, whatever the rules say. One with its own
        // colour stays only under keepsReadable, or as an earlier highlight or a picked grey.
        if (isReadable && (!run.isOwn || rules.keepsReadable || isHighlightedAlready(run) || isPickedGrey(run)))
            continue;
        // An unreadable run may always leave its present colour, even where the caller asked for
        // no recolouring.
        selector->recolour = rules.recolour || !isReadable;
        const ColorFillRecord record = choose(*selector, below);
        const bool isPlain = run.fill.kind() == drawing::FillType::Solid && !run.fill.color().isScheme();
        // Fixed colours and unreadable runs are written back even if the selector reports no
        // change; other runs only with a new colour.
        if (record.changed || isPlain || !isReadable)
            changed.emplace_back(run).fill = record.appliedTo(run.fill, rules.part);
    }
    m_agent.setTextFills(changed);
}

void UpdateThemeColor::changeText(const Ground& ground, const RunRules& rules, const RunChoice& choose)
{
    if (const TextRuns runs = m_agent.textRuns(); !runs.empty())
        changeRuns(runs, ground(), rules, choose);
}

void UpdateThemeColor::updateTextColor(const Ground& ground, bool recolour)
{
    TextRuns runs = m_agent.textRuns();
    leaveWarnings(runs);
    if (runs.empty())
        return;
    // Warnings are taken out before this point, so red words neither count as a hue in the
    // statistics nor get changed.
    const ColorClusters clusters = ground();
    const TextColorStats stats = textColorStats(m_context.schemeColors, runs);
    const int slideHues = m_context.hueMap.seenHues.size();
    writeColorLog(
        "ChangeThemeColorAlgorithm::UpdateThemeColor::updateTextColor", "high light checking",
        QString::asprintf(
            "totalPropCount: %d, bHasGradient: %d, solidHueCount: %d, backColorCount: %d, slideColorCount: %d",
            stats.totalPropCount, stats.hasGradient, stats.solidHueCount, int(clusters.size()), slideHues));
    // Highlights need a single ground, at least one hue in the text, no gradient, and few runs and
    // hues. A slide with 10 hues already falls back to the contrast colour, as 10 > 9.
    if (stats.hasGradient || stats.solidHueCount == 0 || stats.totalPropCount > mostRunsWithHighlights ||
        clusters.size() != 1 || slideHues > mostHuesWithHighlights) {
        leaveEmphasis(m_context.schemeColors, runs);
        return changeRuns(runs, clusters, {.recolour = recolour}, contrastColor);
    }

    // One selector object serves all runs of the text, so it must outlive the loop in
    // changeRuns(). This branch uses the default rules, where recolour is true, and does not look
    // at the parameter.
    TextSolidHighlightSelector highlights(m_context.schemeColors, stats.solidHueCount, m_context.hueMap.colorModMap);
    changeRuns(runs, clusters, {}, [&](IShapeColorSelector& selector, const ColorClusters& below) {
        return highlights.selectContrastColor(selector, below);
    });
}

void UpdateThemeColor::toTextColor(const Ground& ground, bool recolour)
{
    changeText(ground, {.recolour = recolour}, contrastColor);
}

void UpdateThemeColor::keepTextReadable(const Ground& ground, float contrast)
{
    changeText(ground, {.keepsReadable = true, .contrast = contrast}, contrastColor);
}

void UpdateThemeColor::textToIndex(FillPart part, int index, const Ground& ground)
{
    const auto isPlain = [&](const ColorData& color) { return hueKeyOfText(m_context.schemeColors, color) == 0; };
    // Matters only for an accent: if some words have a hue of their own, these alone take the
    // accent.
    const bool hasColoredWords = isAccent(index) && std::ranges::any_of(m_agent.textRuns(), [&](const TextRun& run) {
                                     return run.isOwn && run.fill.kind() == drawing::FillType::Solid &&
                                            !isPlain(makeColorData(m_context.schemeColors, run.fill.color(), true));
                                 });
    changeText(ground, {.part = part}, [&](IShapeColorSelector& selector, const ColorClusters& below) {
        // The plain words beside coloured ones get the contrast colour, which keeps the two apart.
        // In a text without coloured words all runs take the index.
        if (hasColoredWords && isPlain(selector.colors().front())) // the unit after a large figure
            return selector.selectContrastColor(below);
        selector.keepBrightness = true;
        return selector.selectIndex(below, index);
    });
}

void UpdateThemeColor::checkTextContrast(const Ground& ground)
{
    TextRuns runs = m_agent.textRuns();
    // Gradients are dropped first, so a text of nothing else ends here without asking for the
    // ground.
    std::erase_if(runs, [](const TextRun& run) { return run.fill.kind() != drawing::FillType::Solid; });
    if (runs.empty())
        return;
    changeRuns(runs, ground(), {.keepsReadable = true, .contrast = minimumContrast(FillPart::Text)},
               [](IShapeColorSelector& selector, const ColorClusters& below) {
                   selector.startAtZero = false;
                   return selector.selectIndex(below, NoThemeColor);
               });
}

} // namespace theme_color
