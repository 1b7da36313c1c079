/*
 * Gives titles that looked alike before a change one colour and one weight again.
 * keepTitlesAlike() pairs the headline of each former slide with the present one, groups the pairs
 * by their former colour, drops texts that only share it by chance, and lets the majority of each
 * group decide. Colours go first, since weights are then compared among headings that are seen in
 * the same colour. HRESULTs carry the outcome: S_FALSE means that nothing had to change, and most
 * failures end the work at once.
 */
#include "zenpando/beautify/apply/memory/colours/equal_titles.h"

#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/beautify/apply/memory/colours/title_hues.h"
#include "zenpando/beautify/apply/memory/covers/title_bar.h"
#include "zenpando/beautify/apply/memory/covers/titles_in_boxes.h"
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <map>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// An unknown ground counts as 0, lower than any real contrast, which starts at 1.
double contrastIn(QRgb color, const Heading& heading)
{
    const std::optional<QColor> ground = SlideGrounds(*heading.slide).behind(shapeWordBounds(*heading.shape));
    return ground ? drawing::contrast(color, ground->rgb()) : 0;
}

} // namespace

bool canTakeColorOf(const Heading& usual, const Heading& heading, std::optional<double>& contrastThere)
{
    const auto colorOn = [&](_Slide& slide) { return usual.color.toRgb(slide.themeAgent().interpreter()); };
    const QRgb color = colorOn(*usual.slide);
    if (colorOn(*heading.slide) != color)
        return false;
    const double contrast = contrastIn(color, heading); // for which the slide is painted
    if (contrast < drawing::readableContrast && !contrastThere)
        contrastThere = contrastIn(color, usual);
    // Read only where the contrast is too low, and then the lines above have filled it.
    return contrast >= drawing::readableContrast || contrast >= *contrastThere;
}

// Either close as a whole, or of one hue and lightness: FFFF00 and FFFF66 are 102 apart in blue,
// but both have the hue 60 and a contrast of about 1.01, so they are alike.
bool areTitlesAlikeIn(QRgb one, QRgb other)
{
    constexpr int alike = 12; // of 255, and in degrees
    constexpr double asLight = 1.15;
    return differenceBetween(one, other) <= alike ||
           (isColored(one) && isColored(other) && hueDistance(one, other) <= alike &&
            drawing::contrast(one, other) <= asLight);
}

// The colour comes back as it was set, perhaps as a name of the theme; callers resolve it with the
// slide's own. Text without runs has none.
std::optional<drawing::Color> colorOfAllWords(const Shape& text)
{
    const TextRuns runs = textRunsOf(text);
    const bool isOne = !runs.empty() && runs.front().fill.kind() == drawing::FillType::Solid &&
                       std::ranges::all_of(runs, [&](const TextRun& run) { return run.fill == runs.front().fill; });
    return isOne ? std::optional(runs.front().fill.color()) : std::nullopt;
}

// A line that never breaks gets longer in bold letters, or a little smaller.
static bool keepMargins(Shape& text, const QRectF& former)
{
    constexpr double margin = 0.05; // of the page's width
    constexpr double step = 0.97, smallest = 0.85;
    const double width = text.page().size().width();
    // A line that stood outside the margin before may stay there, but go no further.
    const auto runsOut = [&] {
        const QRectF words = shapeWordBounds(text);
        return words.left() < std::min(former.left(), margin * width) ||
               words.right() > std::max(former.right(), (1 - margin) * width);
    };
    // The size is checked before each further step: after five it is 0.859 and may shrink once
    // more, to 0.833; if the words still run out then, this fails. Text that wraps skips the loop.
    for (double size = 1; text.textFrame().wordWrap() == TriFalse && runsOut(); size *= step)
        if (size < smallest || failed(identify::layout::scaleShapeFonts(text, step)))
            return false;
    return true;
}

HRESULT setWeight(Shape& text, bool isBold)
{
    auto& slide = dynamic_cast<_Slide&>(text.page());
    const auto lines = [&] { return linesWithWords(*text.drawing().textBody()).size(); };
    return slide.presentation().transactionTool().change([&] {
        // Lines, place and kept lines are all taken before the font changes, as they are what the
        // result is measured against. The text needs a body, and its page has to be a slide, or
        // the cast above throws.
        const size_t before = lines();
        const QRectF place = shapeWordBounds(text);
        const KeptLines kept(slide);
        if (const HRESULT code = text.textFrame().textRange().font().setBold(isBold); failed(code))
            return code;
        kept.keep(slide);
        return lines() > before || !keepMargins(text, place) ? E_FAIL : S_OK;
    });
}

HRESULT makeHeadingsAlike(const std::vector<Heading>& headings, const std::vector<Heading>& names)
{
    constexpr size_t fewest = 3;
    const auto countOf = [&](const Heading& one) { return std::ranges::count(headings, one.color, &Heading::color); };
    if (headings.size() < fewest)
        return S_FALSE;
    // Counted by the colour as it is set, not as it is seen; of equal counts the first wins. The
    // names don't vote, they only follow.
    const Heading& usual = *std::ranges::max_element(headings, {}, countOf);
    if (countOf(usual) < 2)
        return S_FALSE;
    HRESULT done = S_FALSE;
    std::optional<double> contrastThere; // once it was asked for
    for (const auto* texts : {&headings, &names})
        for (const Heading& heading : *texts) {
            if (heading.color == usual.color || !canTakeColorOf(usual, heading, contrastThere))
                continue;
            // Made before the colour is set and asked to note it after, so this order matters.
            const OwnColors own(*heading.shape);
            heading.shape->textFrame().textRange().font().setColor(usual.color);
            if (done = own.note(); failed(done))
                return done;
        }
    return done;
}

namespace
{

// The pointers belong to the slides, which have to outlive it.
struct KeptHeading {
    const Shape* former;
    QRgb formerColor;
    double height; // of its place, of the page
    bool isNamed;  // its colour, by words on the slide
    Heading now;
};
using KeptHeadings = std::vector<KeptHeading>;

// Each step runs only if the one before found something, so a colour at the end proves that both
// headlines are there and have one colour each. The words must be the same but for spaces around
// them; otherwise the headline is another text now.
std::optional<KeptHeading> headingOf(const SlideInLook& one)
{
    const auto wordsOf = [](const drawing::AbstractShape& shape) { return shape.textBody()->text().trimmed(); };
    const drawing::AbstractShape* former = one.isText ? headlineShapeOf(*one.former) : nullptr;
    const drawing::AbstractShape* now = former ? headlineShapeOf(*one.now) : nullptr;
    const std::optional<drawing::Color> before = now ? colorOfAllWords(former->api()) : std::nullopt;
    const std::optional<drawing::Color> color = before ? colorOfAllWords(now->api()) : std::nullopt;
    if (!color || wordsOf(*former) != wordsOf(*now))
        return {};
    const drawing::SchemeColorInterpreter theme = one.former->themeAgent().interpreter();
    // Made opaque, so that the groups differ by colour alone.
    const QRgb seen = before->toRgb(theme) | 0xFF000000;
    const double height = shapeWordBounds(former->api()).center().y() / one.former->size().height();
    const bool isNamed = NamedColors(colored::thingsOf(*one.former, theme)).has(seen);
    return KeptHeading{&former->api(), seen, height, isNamed, {one.now, &now->api(), *color}};
}

// A number on a section page or a thought in large letters may have their colour, too.
KeptHeadings withoutOtherWords(const KeptHeadings& headings)
{
    constexpr double nearly = 0.11; // of the page
    // Where most have a colour anyway, words such as "blue cap" mean something else on the slide.
    const bool isOfDeck = 2 * std::ranges::count_if(headings, &KeptHeading::isNamed) < std::ssize(headings);
    KeptHeadings kept;
    std::ranges::copy_if(headings, std::back_inserter(kept), [&](const KeptHeading& one) {
        // With one named among four, 2 < 4 holds and all may stay; with two, 4 < 4 fails and both
        // named ones go.
        if (one.isNamed && !isOfDeck)
            return false;
        // Each counts itself: four of five boxes at one height pass with 8 > 5, the fifth, far
        // below, fails with 2 > 5. Real titles need neither letters nor this height.
        const auto isLevel = [&](const auto& other) { return std::abs(other.height - one.height) < nearly; };
        const QString words = one.former->textFrame().textRange().text();
        return one.former->isTitle() || (std::ranges::any_of(words, [](QChar letter) { return letter.isLetter(); }) &&
                                         2 * std::ranges::count_if(headings, isLevel) > std::ssize(headings));
    });
    return kept;
}

// Read from the shape again, as the colour kept in the heading is older than makeHeadingsAlike().
QRgb seenColorOf(const Heading& heading)
{
    return heading.shape->textFrame().textRange().font().color().toRgb(heading.slide->themeAgent().interpreter());
}

// Text that is bold in part is neither TriTrue nor TriFalse: it counts towards the whole, but is
// never changed.
int weightOf(const Shape& text)
{
    return text.textFrame().textRange().font().bold();
}

// A design has its own weight for titles, which those in plain boxes don't take.
HRESULT makeWeightsAlike(const KeptHeadings& headings)
{
    HRESULT done = S_FALSE;
    // Only a real majority decides: three bold of five give 6 > 5, two of four leave all as they
    // are. A heading that can't take the weight keeps its own, and the others go on.
    for (const auto& [usual, other] : {std::pair(TriTrue, TriFalse), std::pair(TriFalse, TriTrue)}) {
        const auto has = [](int weight) { return [=](const auto& one) { return weightOf(*one.now.shape) == weight; }; };
        if (2 * std::ranges::count_if(headings, has(usual)) <= std::ssize(headings))
            continue;
        for (const KeptHeading& one : headings)
            if (has(other)(one) && succeeded(setWeight(*one.now.shape, usual == TriTrue)))
                done = S_OK;
    }
    return done;
}

} // namespace

HRESULT keepTitlesAlike(const std::vector<SlideInLook>& slides)
{
    std::vector<_Slide*> before, now;
    for (const SlideInLook& slide : slides) {
        before.push_back(slide.former);
        now.push_back(slide.now);
    }
    // This and the headline colour come before the headings are read, so that their present
    // colours are the ones that count below.
    if (const HRESULT code = strengthenTitlesWithoutBar(slides); failed(code))
        return code;
    HRESULT done = HeadlineColor(before).follow(now);
    if (failed(done))
        return done;
    // The first colour found stays the key: 276288 takes in 1F5A87, with hues of about 204 and 206
    // and a contrast of 1.11.
    std::map<QRgb, KeptHeadings> byColor; // the former one
    for (const SlideInLook& slide : slides)
        if (const std::optional<KeptHeading> one = headingOf(slide))
            byColor[knownColorLike(byColor, one->formerColor)].push_back(*one);
    for (const auto& [color, headings] : byColor) {
        const KeptHeadings kept = withoutOtherWords(headings);
        std::vector<Heading> alike;
        std::ranges::transform(kept, std::back_inserter(alike), &KeptHeading::now);
        const HRESULT code = makeHeadingsAlike(alike);
        if (failed(code))
            return code;
        if (code == S_OK)
            done = S_OK;
        std::map<std::pair<int, QRgb>, KeptHeadings> byWeight; // covers may stay in another colour, and have their own
        for (const KeptHeading& one : kept)
            byWeight[{weightOf(*one.former), seenColorOf(one.now)}].push_back(one);
        for (const auto& [look, equal] : byWeight)
            if (makeWeightsAlike(equal) == S_OK)
                done = S_OK;
    }
    const HRESULT dressed = dressTitlesInBoxes(slides);
    // A failure or a change of the boxes goes before; else the result of the steps above still
    // tells whether anything changed.
    return failed(dressed) || dressed == S_OK ? dressed : done;
}
