/*
 * Reads a text's colours run by run as they show, finds the colour of most letters and writes
 * changed fills back. The other readers build on textRunsOf: mainTextColor adds up its runs by
 * colour, and followTextColor picks runs with an accent of their own, gives them a new fill and
 * hands them to setTextFills. The runs are copies, so the shape keeps its colours until
 * setTextFills applies them to the text body.
 */
#include "zenpando/document/shapes/text_colors.h"

#include "zenpando/document/base/color_contrast.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/link_color.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <algorithm>

using drawing::Color;
using drawing::Fill;

namespace BEAUTIFYDOCUMENT
{

TextRuns textRunsOf(const Shape& shape)
{
    const text::TextBody* body = shape.drawing().textBody();
    if (!body || !body->hasText())
        return {};
    constexpr double twipsPerPoint = 20;
    TextRuns runs;
    const QString text = body->text();
    for (int number = 0; number < body->runCount(); ++number) {
        const text::TextSpan span = body->run(number);
        const text::PropertySet set = body->runProperties(span.start);
        const text::CharacterStyle style = text::characterStyle(set, nullptr);
        // A fill stated for a link wins over the theme's link colour. Without one, isOwn below is
        // false as well, so followTextColor leaves the link alone.
        const bool showsLinkColor = style.isLink && !style.fill;
        // 240 twips are 12 points; at a font scale of 0.5 they show as 6, and isLargeText judges
        // that shown size.
        const double size = style.size / twipsPerPoint * body->shownFontScale();
        const Color ofTheme(showsLinkColor ? Color::Link : Color::Text1);
        runs.push_back({span.start, span.length, style.fill.value_or(Fill::solid(ofTheme)),
                        set.isOwn(text::RunFill) && !showsLinkColor,
                        !text.midRef(span.start, span.length).trimmed().isEmpty(), style.highlight, showsLinkColor,
                        drawing::isLargeText(size, style.bold), size});
    }
    return runs;
}

std::optional<Color> mainTextColor(const Shape& shape)
{
    if (!shape.drawing().textBody())
        return {};
    std::vector<std::pair<Color, int>> letters;
    for (const TextRun& run : textRunsOf(shape)) {
        if (!run.isVisible || run.fill.kind() != drawing::FillType::Solid)
            continue;
        const auto same = std::ranges::find(letters, run.fill.color(), &std::pair<Color, int>::first);
        if (same == letters.end())
            letters.emplace_back(run.fill.color(), run.length);
        else
            same->second += run.length;
    }
    // On a tie the colour met first wins, as max_element returns the first of equals. Without a
    // visible solid run the list is empty and the font of the whole text range decides.
    const auto most = std::ranges::max_element(letters, {}, &std::pair<Color, int>::second);
    return most == letters.end() ? shape.textFrame().textRange().font().color() : most->first;
}

// Neighbours that get the same colour are written together.
void setTextFills(Shape& shape, const TextRuns& changed)
{
    text::TextBody* body = shape.drawing().textBody();
    for (auto run = changed.begin(); body && run != changed.end();) {
        const TextRun& first = *run;
        int length = 0;
        // Runs at 0 and 5 with lengths 5 and 3 and equal fills become one write of 8 characters
        // from 0. A gap or another fill ends the stretch. A run in the theme's link colour is
        // written alone, because its link element is read at its own start.
        do
            length += run->length;
        while (++run != changed.end() && run->start == first.start + length && run->fill == first.fill &&
               !first.showsLinkColor && !run->showsLinkColor);
        text::PropertySet set;
        set.setFill(first.fill);
        if (first.showsLinkColor)
            set.put(
                text::RunClickLink,
                text::withOwnColor(body->runProperties(first.start).value<text::WrittenElement>(text::RunClickLink)));
        body->apply(set, first.start, length);
    }
}

// In a theme that has colours.
static bool isGreyAmongAccents(const Color& color, const drawing::SchemeColorInterpreter& theme)
{
    constexpr int mostChroma = 16; // of 255
    constexpr double darkest = 0.25, lightest = 0.75;
    const QRgb shown = color.base().toRgb(theme);
    const double lightness = QColor(shown).lightnessF();
    return chromaOf(shown) <= mostChroma && lightness >= darkest && lightness <= lightest &&
           isColored(Color(Color::Accent1).toRgb(theme));
}

void followTextColor(Shape& shape, const drawing::SchemeColorInterpreter& theme)
{
    const QRgb plain = Color(Color::Text1).toRgb(theme);
    TextRuns changed;
    for (TextRun& run : textRunsOf(shape)) {
        Color color = run.fill.kind() == drawing::FillType::Solid ? run.fill.color() : Color();
        if (!run.isOwn || color.getScheme() < Color::Accent1 || color.getScheme() > Color::Accent6)
            continue;
        // The base colour is compared, so a lighter or darker variant of such an accent is found
        // too. This test comes before the grey one: a grey accent equal to Text1 keeps following
        // the theme.
        if (color.base().toRgb(theme) == plain) {
            const double brightness = color.brightness();
            color.setScheme(Color::Text1);
            color.setBrightness(brightness);
        } else if (isGreyAmongAccents(color, theme)) {
            // Unlike the tests, this takes the colour with its brightness, so the fixed RGB value
            // is the grey that was on show.
            color = Color::fromRgb(color.toRgb(theme));
        } else {
            continue;
        }
        run.fill = Fill::solid(color);
        changed.push_back(run);
    }
    setTextFills(shape, changed);
}

} // namespace BEAUTIFYDOCUMENT
