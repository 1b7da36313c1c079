/*
 * Gives texts that no longer stand out from their ground a colour that does. A TextReader lists
 * the runs of a page with what lies behind them; neededColor() judges each by itself, then a chain
 * of steps brings the resulting inks into line with each other, and the shapes are written to at
 * the end. The public functions differ in which shapes they let through and in whether they know
 * the contrasts from before the change. Empty places get sample words for a while, because a text
 * is needed to judge a colour.
 */
#include "zenpando/document/slides/readable_texts.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/readable/inks.h"
#include "zenpando/document/slides/readable/letter_effects.h"
#include "zenpando/document/slides/readable/needed_colors.h"
#include "zenpando/document/slides/readable/readable_shades.h"
#include "zenpando/document/slides/readable/text_grounds.h"
#include "zenpando/document/slides/readable/textreader.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/ownprompt.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/smartart.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textframe.h"

#include <algorithm>
#include <functional>
#include <limits>

using drawing::Color;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT
{

using namespace readable;

namespace
{

// Decides on the art as a whole first: white for all its texts if one has become faint and white
// shows on all their grounds. Otherwise each text is judged alone, by the lower visibleContrast.
void keepSmartArtReadable(Shape& art, const std::vector<TextReader::SmartArtText>& texts, std::vector<float> former,
                          const drawing::SchemeColorInterpreter& theme)
{
    // A former list of another length can't be matched by place. The largest float makes the texts
    // count as clear before, so the needed contrast alone decides.
    if (former.size() != texts.size())
        former.assign(texts.size(), std::numeric_limits<float>::max());
    // What many words need that were clear. White ones on strong colours are read more easily than their contrast says.
    const auto isFaint = [&](size_t place, float needed) {
        // A text is faint when it lost contrast and also lacks what it needs. With 4 before and 3
        // needed the limit is 3; with 2 before it is 1.9, so words that were faint already may
        // stay so. One without a plain colour has no contrast and isn't faint.
        const std::optional<float> now = texts[place].contrast;
        return now && *now < std::min(tolerance * former[place], needed);
    };
    const Color white(Color::Light1);
    bool areWhite = false, bearWhite = true;
    for (size_t place = 0; place < texts.size(); ++place) {
        areWhite |= isFaint(place, drawing::readableContrast);
        bearWhite &=
            texts[place].contrast && contrastOn(texts[place].ground, white.toRgb(theme)) >= drawing::visibleContrast;
    }
    // The callback isn't told which text it is asked about, so it counts. This relies on the texts
    // coming in the order in which the reader listed them.
    size_t number = 0;
    recolorSmartArtTexts(art, [&](const QRectF&, const drawing::Fill&) -> std::optional<Color> {
        const size_t place = number++;
        if (areWhite && bearWhite)
            return white;
        if (!isFaint(place, drawing::visibleContrast))
            return {};
        // The theme's dark or light colour, whichever has more contrast here; on a tie the dark
        // one, as it comes first.
        return std::ranges::max({Color(Color::Dark1), Color(Color::Light1)}, {}, [&](const Color& color) {
            return contrastOn(texts[place].ground, color.toRgb(theme));
        });
    });
}

HRESULT keepReadable(SlideBase& page, const TextContrasts& before, const std::function<bool(const Shape&)>& isMeant)
{
    if (page.isFree())
        return E_FAIL;
    // Must outlive the inks, which point into its runs. It reads the whole page, also shapes that
    // aren't meant, as neededColor() looks at other texts too.
    const TextReader reader(page, before);
    std::vector<Ink> inks;
    for (const SeenRun& seen : reader.runs()) {
        if (!isMeant(*seen.shape))
            continue;
        const std::optional<Color> color = neededColor(seen, before, reader);
        // Plain runs that need nothing become inks as well, marked as not new, so that the steps
        // below can compare the others with them. A run that needs nothing and has no plain colour
        // is left out.
        if (color || plainColor(seen.run.fill, reader.theme()))
            inks.push_back({&seen, color.value_or(seen.run.fill.color()), color.has_value()});
    }
    // The order matters: each step is handed the inks as the ones before left them. No shape is
    // touched until the last is done.
    shareColors(inks, before, reader.theme(), Grounds::Each);
    shareColors(inks, before, reader.theme(), Grounds::Together);
    shareShadesOfGradients(inks, before, reader.theme());
    shareColorsInTexts(inks, before, reader.theme());
    keepHues(inks, before, reader.theme());
    keepApart(inks, before, reader.theme());
    keepSignals(inks, before, reader.theme());
    keepEmphasis(inks, before, reader.theme());
    keepFirstSeen(inks, before, reader.theme());
    shareShadesOfTwins(inks, before, reader.theme());
    std::vector<std::pair<Shape*, TextRuns>> changed;
    for (const Ink& ink : inks) {
        if (!ink.isNew)
            continue;
        // Collects the runs of a shape for a single write. It compares with the last entry alone,
        // so it counts on the runs of a shape following one another.
        if (changed.empty() || changed.back().first != ink.seen->shape)
            changed.push_back({ink.seen->shape, {}});
        changed.back().second.emplace_back(ink.seen->run).fill = drawing::Fill::solid(ink.color);
    }
    for (const auto& [shape, runs] : changed) {
        // Made before the fills are set, and noted after, so that it can tell the two states
        // apart. Without knowledge of before nothing is noted.
        const OwnColors own(*shape);
        setTextFills(*shape, runs);
        if (const HRESULT code = before.isNull() ? S_OK : own.note(); failed(code))
            return code;
    }
    for (const auto& [art, texts] : reader.smartArts())
        if (isMeant(*art))
            keepSmartArtReadable(*art, texts, before.ofSmartArt(art->id()), reader.theme());
    return S_OK;
}

} // namespace

HRESULT keepTextsReadable(SlideBase& page, const TextContrasts& before)
{
    // Comes before the texts are read, since a highlight is part of what lies behind its letters.
    if (!page.isFree() && !before.isNull())
        keepHighlights(page, before);
    const HRESULT code = keepReadable(
        page, before, [&](const Shape& shape) { return page.kind() == PageKind::Slide || !shape.isPlaceholder(); });
    // These two look at the colours that the texts have in the end, so they run last, and not at
    // all after a failure.
    if (succeeded(code) && !before.isNull()) {
        dropBlurringShadows(page, before);
        keepSamples(page, before);
    }
    return code;
}

HRESULT keepMarkVisible(Shape& mark, const QColor& ground, const drawing::SchemeColorInterpreter& theme)
{
    const drawing::Fill fill = mark.fill();
    if (fill.kind() != FillType::Solid ||
        contrastOn({ground.rgb()}, fill.color().toRgb(theme)) >= tolerance * drawing::visibleContrast)
        return S_FALSE;
    return mark.setFill(
        drawing::Fill::solid(readableColor(fill.color(), {ground.rgb()}, theme, drawing::visibleContrast)));
}

HRESULT keepNewTextsReadable(_Slide& slide, const ShapeRange& added)
{
    const DrawingShapes shapes = collectRangeShapes(added, Collect::Leaves);
    // The empty TextContrasts means that the new texts are judged by what they need, not by how
    // they were. Members of groups count, as the range is taken apart into leaves.
    return keepReadable(slide, {}, [&](const Shape& shape) {
        return std::ranges::any_of(shapes, [&](const auto* one) { return &one->api() == &shape; });
    });
}

// True for a shape without text that is an unfilled place for a title or body, or that has a
// prompt of its own.
static bool asksForText(const drawing::AbstractShape& shape)
{
    const auto kind = PlaceholderKind(shape.api().placeholderKind());
    const bool isPlaceForText = placeholder::isTitle(kind) || placeholder::areAlike(kind, PlaceholderKind::Body);
    return !shape.hasText() &&
           ((isPlaceForText && !placeholder::hasContent(shape.api())) || !ownPrompt(shape.api()).isEmpty());
}

// Finds the empty boxes whose colour would hardly be read, fills them with a sample word, lets
// keepNewTextsReadable() recolour that, empties them again and puts back their frames.
HRESULT keepAwaitedTextsReadable(_Slide& slide)
{
    constexpr int samples = 100;
    std::vector<Shape*> hidden;
    std::vector<QRectF> frames; // which may follow their text
    std::optional<SlideGrounds> grounds;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (!asksForText(*leaf))
            continue;
        Shape& box = leaf->api();
        // The grounds are worked out when the first empty box turns up, so a slide without one
        // doesn't pay for them.
        if (!grounds)
            grounds.emplace(slide);
        const std::vector<QRgb> ground = grounds->colorsBehind(QPolygonF(box.frame()), samples);
        const QRgb color = box.textFrame().textRange().font().color().toRgb(slide.themeAgent().interpreter());
        if (!ground.empty() && contrastOn(ground, color) < drawing::readableContrast)
            hidden.push_back(&box);
    }
    // Taken before the sample is written, because a box that fits itself to its text changes its
    // size with it.
    for (const Shape* box : hidden)
        frames.push_back(box->frame());
    const auto write = [&](const QString& words) { // only these have a colour that can be judged
        for (Shape* box : hidden)
            if (const HRESULT code = box->textFrame().textRange().setText(words); failed(code))
                return code;
        return S_OK;
    };
    HRESULT code = write(QStringLiteral("Words"));
    if (succeeded(code) && !hidden.empty())
        code = keepNewTextsReadable(slide, ShapeRange(hidden));
    if (succeeded(code))
        code = write({});
    // Sets just the frames that did move, so the others get no needless change.
    for (size_t i = 0; i < hidden.size() && succeeded(code); ++i)
        if (hidden[i]->frame() != frames[i])
            hidden[i]->setFrame(frames[i]);
    return code;
}

} // namespace BEAUTIFYDOCUMENT
