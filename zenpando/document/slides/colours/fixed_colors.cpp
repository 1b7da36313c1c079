/*
 * Weighs the colours of a deck by the area that they cover and splits it into what follows the
 * theme and what is fixed. PageColors measures one page, areasOf adds up the slides with their
 * grounds and the layouts and masters that show through, and the two public functions read the
 * sums. Each call of these measures the whole deck again.
 */
#include "zenpando/document/slides/colours/fixed_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/color_names.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <map>

using drawing::Color;

namespace BEAUTIFYDOCUMENT
{

namespace
{

struct Areas {
    double fixed = 0;
    double ofTheme = 0;
    // Area times chroma, so a strong colour outweighs a faint one of the same size. These sums
    // cannot be compared with the two above.
    std::map<QRgb, double> colored; // as far as they are

    void operator+=(const Areas& other)
    {
        fixed += other.fixed;
        ofTheme += other.ofTheme;
        for (const auto& [color, area] : other.colored)
            colored[color] += area;
    }
};

// The constructor measures shapes only. The ground is added by a separate call, because layouts
// and masters are measured for their shapes alone; the ground belongs to the slide and would
// otherwise be counted again with each of them.
class PageColors
{
public:
    explicit PageColors(SlideBase& page)
        : m_theme(page.themeAgent().interpreter())
    {
        // Placeholders count on slides only: those of a layout or master are not painted on the
        // slides that use it.
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves))
            if (const Shape& shape = leaf->api();
                isShown(shape) && (page.kind() == PageKind::Slide || !shape.isPlaceholder()))
                add(shape);
    }

    const Areas& areas() const { return m_areas; }

    // That of a master takes new colours whatever it states.
    void addGround(SlideBase& slide)
    {
        SlideBase& page = pageOfGround(slide);
        // The ground counts with the full area of the slide, and nothing is taken off for the
        // shapes that cover it.
        add(page.background().item(1)->fill(), slide.size().width() * slide.size().height(),
            [&](const Color& color) { return color.isScheme() || page.kind() == PageKind::Master; });
    }

private:
    void add(const Shape& shape)
    {
        // The cells come back into this method as shapes of their own. The return keeps the
        // table's frame from being counted on top of them.
        if (const Table* table = shape.table()) {
            for (int row = 1; row <= table->rowCount(); ++row)
                for (int column = 1; column <= table->columnCount(); ++column)
                    add(*table->cell(row, column));
            return;
        }
        const auto follows = [this](bool isText) {
            return [this, isText](const Color& color) {
                return color.isScheme() || isLikeTheme(color.toRgb(m_theme), isText, m_theme);
            };
        };
        add(shape.fill(), double(shape.width()) * shape.height(), follows(false));
        constexpr double ink = 0.15; // of the square of a letter's size
        // Letters count by their ink and not by the frame around them: ten letters of size 20
        // bring 0.15 * 10 * 400 = 600, as much as a filled box of 30 by 20.
        for (const TextRun& run : textRunsOf(shape))
            if (run.isVisible)
                add(run.fill, ink * run.length * run.size * run.size, follows(true));
    }

    template<class Follows>
    void add(const drawing::Fill& fill, double area, const Follows& follows)
    {
        const std::vector<Color> colors = colorsOf(fill);
        for (const Color& color : colors) {
            const QRgb seen = color.toRgb(m_theme);
            // The colours of a fill share its area equally. If one of two colours on an area of
            // 20000 is half transparent, it brings 5000 and the opaque one 10000. A fill without
            // colours never gets to this division.
            const double share = (1 - color.transparency()) * area / double(colors.size());
            // White and pale greys enter neither sum, as they hardly differ from paper. A pale
            // tone that is coloured does count.
            if (isColored(seen) || drawing::contrast(seen, qRgb(255, 255, 255)) >= drawing::visibleContrast)
                (follows(color) ? m_areas.ofTheme : m_areas.fixed) += share;
            if (isColored(seen))
                m_areas.colored[seen] += share * chromaOf(seen);
        }
    }

    const drawing::SchemeColorInterpreter m_theme;
    Areas m_areas;
};

Areas areasOf(_Presentation& deck)
{
    std::map<SlideBase*, Areas> known; // masters and layouts
    Areas all;
    for (_Slide* slide : deck.slides().all()) {
        PageColors own(*slide);
        own.addGround(*slide);
        all += own.areas();
        // Climbs from the slide to its layout and master, and ends at the first page that hides
        // the shapes of its parent.
        for (SlideBase* page = slide; page->displayMasterShapes() == TriTrue && page->parentPage();) {
            page = page->parentPage();
            const auto [place, isNew] = known.try_emplace(page);
            // A shared page is measured once but added for each slide that shows it, so a band on
            // the master of ten slides weighs ten times.
            if (isNew)
                place->second = PageColors(*page).areas();
            all += place->second;
        }
    }
    return all;
}

} // namespace

bool showsFixedColors(_Presentation& deck)
{
    const Areas all = areasOf(deck);
    // A tie counts as not fixed, and so does a deck in which nothing stands out, where both sums
    // are 0.
    return all.fixed > all.ofTheme;
}

std::optional<QRgb> mainColor(_Presentation& deck)
{
    constexpr int sameHue = 30; // degrees
    const std::map<QRgb, double> colored = areasOf(deck).colored;
    if (colored.empty())
        return {};
    // Each colour is judged by the weight of all colours near its hue, itself included, and then
    // by its own. With two blues of 60 and 50 and a red of 100, both blues reach 110 and beat the
    // red, and the blue of 60 wins. The result is thus a colour that the deck really shows, not a
    // mixture.
    return std::ranges::max_element(colored, {},
                                    [&](const auto& one) {
                                        double area = 0;
                                        for (const auto& [other, ofOther] : colored)
                                            area += hueDistance(one.first, other) < sameHue ? ofOther : 0;
                                        return std::pair(area, one.second);
                                    })
        ->first;
}

} // namespace BEAUTIFYDOCUMENT
