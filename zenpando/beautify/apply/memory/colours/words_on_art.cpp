/*
 * Remembers words and small signs in the strong colour of a large picture behind them, and gives
 * them that colour back after a change if the page still looks the same. The constructor paints
 * the page without the slide's own shapes, finds its one strong hue and stores what matches it by
 * shape id. keep paints the page again and compares it with the stored one before it writes
 * anything. It therefore has to run when the backgrounds are final.
 */
#include "zenpando/beautify/apply/memory/colours/words_on_art.h"

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/art_pictures.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int sameHue = 20; // degrees

bool showsLargePicture(_Slide& slide)
{
    // A picture on the slide itself doesn't count, only its ground or one along the edge of
    // another page that it shows.
    bool isFound = seen_pages::groundOf(slide).hasBlip();
    seen_pages::forEachPage(slide, [&](SlideBase& page) {
        isFound = isFound || (&page != &slide && std::ranges::any_of(page.shapes().range(), [](const Shape* shape) {
                      return shape->drawing().isPicture() && theme_color::isAlongEdge(*shape);
                  }));
    });
    return isFound;
}

bool hasColoredWords(const DrawingShapes& leaves, const drawing::SchemeColorInterpreter& theme)
{
    return std::ranges::any_of(leaves, [&](const drawing::AbstractShape* leaf) {
        return std::ranges::any_of(textRunsOf(leaf->api()), [&](const TextRun& run) {
            const auto paint = run.isVisible ? colored::paintOf(run.fill, theme) : std::nullopt;
            return paint && isColored(paint->color);
        });
    });
}

std::vector<QRgb> paintedPage(_Slide& slide)
{
    constexpr int enough = 1500; // pixels
    // isSamePage compares these pixels by their index, so both paintings need the same area and
    // the same number.
    return SlideGrounds(slide, SlideGrounds::PageAlone).colorsBehind(QRectF({}, slide.size()), enough);
}

// Of its bands or the like, if these are all in one.
std::optional<QRgb> strongColorOf(const std::vector<QRgb>& page)
{
    constexpr int strong = 80; // of 255, between the channels
    constexpr double least = 0.1, nearlyAll = 0.9;
    std::vector<QRgb> colors;
    std::ranges::copy_if(page, std::back_inserter(colors), [](QRgb color) { return chromaOf(color) >= strong; });
    // Of 1500 pixels at least 150 have to be strong. The test for none also keeps the median below
    // from reading an empty vector.
    if (colors.empty() || double(colors.size()) < least * double(page.size()))
        return {};
    // The median is a pixel that exists. A mean of the reds at 355 and 5 degrees would give 180, a
    // cyan.
    const auto middle = colors.begin() + long(colors.size() / 2);
    std::ranges::nth_element(colors, middle, {}, [](QRgb color) { return QColor(color).hsvHue(); });
    const QRgb found = *middle;
    const auto alike = std::ranges::count_if(colors, [&](QRgb one) { return hueDistance(one, found) <= sameHue; });
    return double(alike) >= nearlyAll * double(colors.size()) ? std::optional(found) : std::nullopt;
}

bool isSamePage(const std::vector<QRgb>& one, const std::vector<QRgb>& other)
{
    constexpr double nearlyAll = 0.95;
    size_t equal = 0;
    // Pixels that only one side has count as different, as the larger size is the measure. Of
    // 1500, at least 1425 must be equal.
    for (size_t i = 0; i < std::min(one.size(), other.size()); ++i)
        equal += differenceBetween(one[i], other[i]) <= colored::same;
    return double(equal) >= nearlyAll * double(std::max(one.size(), other.size()));
}

// A row of small arrows; larger things are what the slide is about.
bool isSmallSign(const drawing::AbstractShape& leaf, const QSizeF& page)
{
    constexpr double small = 0.01; // of the page
    const QSizeF size = leaf.api().frame().size();
    // On a page of 960 by 540 this allows an area of 5184, such as 72 by 72.
    return !leaf.hasText() && !leaf.isPicture() && size.width() * size.height() <= small * page.width() * page.height();
}

} // namespace

WordsOnArt::WordsOnArt(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    // Without both there is nothing to keep: the page isn't painted, m_words stays empty and keep
    // returns S_FALSE.
    if (!hasColoredWords(leaves, theme) || !showsLargePicture(slide))
        return;
    m_page = paintedPage(slide);
    const std::optional<QRgb> art = strongColorOf(m_page);
    if (!art)
        return;
    const auto isOfArt = [&](const std::optional<colored::Paint>& paint) {
        return paint && isColored(paint->color) && hueDistance(paint->color, *art) <= sameHue;
    };
    for (const drawing::AbstractShape* leaf : leaves) {
        const Shape& shape = leaf->api();
        if (const auto paint = colored::paintOf(shape.fill(), theme);
            isOfArt(paint) && isSmallSign(*leaf, slide.size()))
            m_signs.emplace(shape.id(), colored::fixed(*paint));
        // Only words that stand directly on the page belong to the picture. A fill of their own or
        // a card below them gives them another ground.
        if (!leaf->hasText() || shape.fill().kind() != drawing::FillType::None ||
            colored::cardBelow(shape, leaves, theme))
            continue;
        TextRuns words = textRunsOf(shape);
        std::erase_if(
            words, [&](const TextRun& run) { return !run.isVisible || !isOfArt(colored::paintOf(run.fill, theme)); });
        // Theme colours are fixed as RGB, or a new scheme would change the remembered colour, too.
        for (TextRun& run : words)
            run.fill = drawing::Fill::solid(drawing::Color::fromRgb(run.fill.color().toRgb(theme)));
        if (!words.empty())
            m_words.emplace(shape.id(), Words{leaf->textBody()->text(), std::move(words)});
    }
}

HRESULT WordsOnArt::keep(_Slide& slide) const
{
    // The signs depend on the words: where no words were found, they aren't brought back either.
    if (m_words.empty() || !isSamePage(m_page, paintedPage(slide)))
        return S_FALSE;
    for (const auto& [id, words] : m_words) {
        Shape* shape = slide.shapes().findById(id);
        // The runs were taken from the former text and wouldn't fit another one, so a shape that
        // is gone or has new words is passed over.
        if (!shape || !shape->drawing().hasText() || shape->drawing().textBody()->text() != words.text)
            continue;
        const OwnColors own(*shape);
        setTextFills(*shape, words.runs);
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    // A sign that no longer has a solid fill is left as it is.
    for (const auto& [id, fill] : m_signs)
        if (Shape* shape = slide.shapes().findById(id); shape && shape->fill().kind() == drawing::FillType::Solid) {
            const OwnColors own(*shape);
            shape->setFill(fill);
            if (const HRESULT code = own.note(); failed(code))
                return code;
        }
    return S_OK;
}
