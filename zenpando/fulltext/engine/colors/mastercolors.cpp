/*
 * Works out which colours the slides of each master show, so that they can stand as the accents of
 * a new theme. computeMasterColors() puts slides with equal masters together, and colorsOfMaster()
 * judges each group. ShownColors takes in all slides of the group through add() before inOrder()
 * is asked. Depending on how far the result agrees with the theme, either the shown colours or the
 * theme's accents form the list, and striking words fill what is free. Apart from this, the two
 * mark methods record which masters and layouts have been done.
 */
#include "zenpando/fulltext/engine/colors/mastercolors.h"

#include "host/document/designlikeness.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include <QSet>

#include <algorithm>
#include <cmath>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Greys and pale grounds are nothing that an accent could take the place of.
bool isAccentLike(QRgb color)
{
    constexpr int leastChroma = 56; // of 255
    return chromaOf(color) >= leastChroma;
}

// A mint or a rose for the bands of all pages leads them as a strong colour would. What it stands for is that one.
std::optional<QRgb> strongBehind(const QColor& pale)
{
    constexpr double usual = 0.45; // of accents
    // A colour that is strong already, or that is no tint, has none behind it.
    if (isAccentLike(pale.rgb()) || !theme_color::isTint(pale.rgb()))
        return {};
    // Hue and saturation stay and only the lightness falls: #CCFFCC, with a lightness of 0.9,
    // would become a green of about (0, 230, 0).
    return QColor::fromHslF(pale.hslHueF(), pale.hslSaturationF(), usual).rgb();
}

// By hand, for words that are to be striking; those of most letters first. A red among others warns in any look.
QList<QRgb> pickedForWords(const std::vector<_Slide*>& slides)
{
    QMap<QRgb, int> letters;
    int all = 0;
    for (_Slide* slide : slides)
        for (const drawing::AbstractShape* leaf : collectSlideShapes(slide->shapes(), Collect::Leaves))
            for (const TextRun& run : textRunsOf(leaf->api())) {
                // Every run counts here, those in theme colours too, because a red is measured
                // against the whole text. With 100 letters in all, a warning red on 49 is left out
                // and one on 50 is kept.
                all += run.length;
                if (run.isOwn && run.isVisible && run.fill.kind() == drawing::FillType::Solid &&
                    !run.fill.color().isScheme())
                    letters[run.fill.color().toRgb() | 0xFF000000] += run.length;
            }
    const auto warns = [&](QRgb color) { return signalOfWords(color) == Signal::Red && 2 * letters[color] < all; };
    QList<QRgb> colors;
    for (const QRgb color : letters.keys())
        if (isAccentLike(color) && !warns(color))
            colors.append(color);
    // The keys come out of the map sorted, so colours with equally many letters keep a fixed order
    // from run to run.
    std::stable_sort(colors.begin(), colors.end(), [&](QRgb a, QRgb b) { return letters[a] > letters[b]; });
    return colors;
}

// Those that come back on many slides, on large areas and in titles, come first. Pale ones are seen less.
class ShownColors
{
public:
    void add(_Slide& slide)
    {
        m_areas.clear();
        // The walk goes from the slide up through its parent pages. What stands on those is
        // counted again for each slide that has them, which gives it its weight.
        for (SlideBase* page = &slide; page; page = page->parentPage())
            for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves)) {
                Shape& shape = leaf->api();
                if (Table* table = shape.table())
                    for (const theme_color::CellFillAgent& cell : theme_color::CellFillAgent::cellsOf(*table))
                        addFill(cell.getForeFill(), cell.rectangle().width() * cell.rectangle().height());
                else
                    addDrawn(colorOf(shape), double(shape.width()) * shape.height());
                if (page != &slide && !shape.isPlaceholder())
                    addPale(shape.fill(), double(shape.width()) * shape.height());
                // The area of a line is its length around the shape times its width: 400 by 100
                // with a line of 2 gives 2 * 500 * 2 = 2000.
                if (page != &slide && hasPickedLine(shape)) // below all titles, or around their sheet
                    addDrawn(shapeLineColor(&shape), 2.0 * (shape.width() + shape.height()) * shape.line().width());
                if (page == &slide && shape.isTitle())
                    addWords(shape);
                // On the slide itself a filled shape must be large to belong to the dress; on the
                // pages above it any size will do.
                if (const QColor color = colorOf(shape); color.isValid() && (page != &slide || isLargeArea(shape)))
                    m_ofDress.insert(color.rgb());
            }
        // The root favours colours that come back. A weighted area of 10000 on each of four slides
        // adds up to 4 * 100 = 400, while 40000 on a single slide gives 200.
        for (auto one = m_areas.begin(); one != m_areas.end(); ++one)
            m_shown[one.key()] += std::sqrt(one.value());
    }

    // A dark title above a vivid band of its hue shares the band's accent.
    QList<QRgb> inOrder() const
    {
        constexpr int nearHue = 20;
        QList<QRgb> colors = m_shown.keys();
        // Two kinds of colour give way to a drawn one. One that was derived from a pale ground
        // does so when another drawn hue lies within 20 degrees, as 200 beside 215. One that was
        // seen in words alone does so when it goes with a drawn colour. A drawn colour without a
        // pale ground stays.
        const auto isOfBand = [&](QRgb color) {
            return m_ofPale.contains(color)
                       ? std::ranges::any_of(
                             m_drawn,
                             [&](QRgb other) { return other != color && hueDistance(color, other) <= nearHue; })
                       : !m_drawn.contains(color) && std::ranges::any_of(m_drawn, [&](QRgb other) {
                             return MasterColors::goWith(color, other);
                         });
        };
        const auto warns = [&](QRgb color) { return signalOf(color) == Signal::Red && !m_ofDress.contains(color); };
        colors.erase(
            std::remove_if(colors.begin(), colors.end(), [&](QRgb color) { return warns(color) || isOfBand(color); }),
            colors.end());
        std::stable_sort(colors.begin(), colors.end(), [&](QRgb a, QRgb b) { return m_shown[a] > m_shown[b]; });
        return colors;
    }

private:
    static bool hasPickedLine(const Shape& shape)
    {
        const std::optional<drawing::Fill> line = shape.line().fill();
        return shape.line().isVisible() && line && !line->color().isScheme();
    }

    // A pattern counts by its background if that isn't a theme colour; other fills are left to
    // shapeFillColor().
    static QColor colorOf(Shape& shape)
    {
        const drawing::Fill fill = shape.fill();
        const bool isPicked = fill.kind() == drawing::FillType::Pattern && !fill.backgroundColor().isScheme();
        return isPicked ? fill.backgroundColor().toQColor() : shapeFillColor(&shape);
    }

    void add(const QColor& color, double area)
    {
        // Light colours weigh less: an area of 1000 at a luminance of 0.7 counts as 300. Greys and
        // invalid colours don't enter at all.
        if (color.isValid() && isAccentLike(color.rgb()))
            m_areas[color.rgb()] += area * (1 - drawing::relativeLuminance(color.rgb()));
    }

    void addDrawn(const QColor& color, double area)
    {
        add(color, area);
        // add() may have turned the colour away, and then it must not count as drawn either.
        if (m_areas.contains(color.rgb()))
            m_drawn.insert(color.rgb());
    }

    void addFill(const std::optional<drawing::Fill>& fill, double area)
    {
        if (fill && fill->kind() == drawing::FillType::Solid && !fill->color().isScheme())
            add(fill->color().toQColor(), area);
    }

    void addPale(const drawing::Fill& fill, double area)
    {
        const bool isPicked = fill.kind() == drawing::FillType::Solid && !fill.color().isScheme();
        const std::optional<QRgb> strong = isPicked ? strongBehind(fill.color().toQColor()) : std::nullopt;
        if (!strong)
            return;
        // The strong colour is noted as derived and not as drawn, so by itself it can't push out
        // the colour of a title.
        m_ofPale.insert(*strong);
        add(QColor(*strong), area);
    }

    void addWords(const Shape& title)
    {
        constexpr double ink = 0.15; // of the square of a letter's size
        const TextRuns runs = textRunsOf(title);
        const int letters = runs.empty() ? 0 : runs.back().start + runs.back().length;
        for (const TextRun& run : runs)
            if (run.isOwn && run.isVisible) {
                // Twenty letters of size 40 count as 0.15 * 20 * 1600 = 4800.
                addFill(run.fill, ink * run.length * run.size * run.size);
                // In a title of ten letters a run needs six to make its colour part of the dress;
                // five are not enough.
                if (2 * run.length > letters) // a single word is stressed
                    m_ofDress.insert(run.fill.color().toRgb() | 0xFF000000);
            }
    }

    QMap<QRgb, double> m_areas; // on the present slide
    QMap<QRgb, double> m_shown;
    QSet<QRgb> m_drawn; // not only in words
    QSet<QRgb> m_ofPale;
    QSet<QRgb> m_ofDress; // of panels, headlines and what all slides have: in any other red thing somebody warns
};

bool isDull(QRgb color) // as an accent a slate would shout
{
    return !isColored(color) && QColor(color).lightnessF() < 0.5;
}

// Shades of one hue share an accent, by the darkest that goes with all of them: else the most vivid would be left out.
QList<QRgb> joinFamilies(const QList<QRgb>& colors)
{
    std::vector<QList<QRgb>> families; // their heads first
    for (const QRgb color : colors) {
        // Only the head is compared, so the head must at all times go with every member. The
        // colours arrive with the most shown first, and the families keep that order.
        const auto family = std::ranges::find_if(
            families, [&](const QList<QRgb>& one) { return MasterColors::areShades(one.front(), color); });
        // A darker colour becomes the head only if it goes with all members. If not, it is placed
        // behind, and the present head stands for it.
        if (family == families.end())
            families.push_back({color});
        else if (QColor(color).lightness() < QColor(family->front()).lightness() &&
                 std::ranges::all_of(*family, [&](QRgb one) { return MasterColors::areShades(one, color); }))
            family->prepend(color);
        else
            family->append(color);
    }
    QList<QRgb> heads;
    for (const QList<QRgb>& family : families)
        heads.append(family.front());
    return heads;
}

// The colours that most of its slides show; the theme's accents when those are what they show. Striking words take what
// is left.
QList<QColor> colorsOfMaster(_Master& master, const std::vector<_Slide*>& slides)
{
    constexpr int colorCount = 6;
    constexpr int firstAccent = 4;
    ShownColors shown;
    for (_Slide* slide : slides)
        shown.add(*slide);
    QList<QRgb> used = shown.inOrder().mid(0, colorCount);

    const QVector<QColor> theme = themeColorsOfModel(&master);
    const auto isAccent = [&](QRgb color) {
        // Only as many accents are looked at as there are colours in use: with two colours,
        // accents 1 and 2. A match with accent 5 would not count then.
        const auto accents = theme.mid(firstAccent, int(used.size()));
        return std::ranges::any_of(accents, [color](const QColor& accent) { return accent.rgb() == color; });
    };
    QList<QColor> colors;
    const auto addWords = [&] {
        for (const QRgb color : pickedForWords(slides)) {
            // A word colour that is there already, or that goes with one in the list, needs no
            // place of its own.
            if (std::ranges::any_of(colors, [&](const QColor& one) {
                    return one.rgb() == color || MasterColors::goWith(color, one.rgb());
                }))
                continue;
            // Free is a place whose colour is not in use. It is taken only once the list is full;
            // when neither is left, the remaining word colours are dropped.
            const auto free =
                std::ranges::find_if(colors, [&](const QColor& one) { return !used.contains(one.rgb()); });
            if (colors.size() < colorCount)
                colors.append(QColor(color));
            else if (free != colors.end())
                *free = QColor(color);
            else
                break;
            // Marks the place as taken, or the next word colour would overwrite it.
            used.append(color);
        }
        return colors;
    };
    // The theme is given up when two or more of the used colours are not among its accents. Of
    // three colours with two matches, 2 + 1 < 3 fails and the theme stays; with one match the
    // shown colours take over. That list has one colour for each family and may be shorter than
    // six. With no used colour the theme stays too.
    if (std::ranges::count_if(used, isAccent) + 1 < used.size()) {
        for (const QRgb color : joinFamilies(used))
            colors.append(QColor(color));
        return addWords();
    }
    for (const QColor& accent : theme.mid(firstAccent, colorCount))
        colors.append(accent);
    // A single colour that was picked by hand stands for an accent that no slide shows.
    const auto picked = std::ranges::find_if(used, [&](QRgb color) { return !colors.contains(QColor(color)); });
    // The first accent that no slide shows gives way. If accent 1 and a foreign colour are in use,
    // the foreign one takes the place of accent 2.
    const auto free = std::ranges::find_if(colors, [&](const QColor& accent) { return !used.contains(accent.rgb()); });
    if (picked != used.end() && free != colors.end())
        *free = QColor(*picked);
    return addWords();
}

} // namespace

bool MasterColors::areShades(QRgb one, QRgb other)
{
    constexpr double farMoreVivid = 1.5;
    const auto [darker, lighter] =
        std::minmax(one, other, [](QRgb a, QRgb b) { return QColor(a).lightness() < QColor(b).lightness(); });
    // The lighter one may be more vivid, but by less than half: beside a darker colour of chroma
    // 90, a lighter one passes with 120 and fails with 140.
    return theme_color::areOfOneFamily(one, other) && !isDull(one) && !isDull(other) &&
           chromaOf(lighter) < farMoreVivid * chromaOf(darker);
}

bool MasterColors::goWith(QRgb words, QRgb band)
{
    constexpr int lastWarmHue = 70, leastChroma = 56;
    // The second way is wider and asks chroma and hue of the words alone, so the order of the
    // arguments matters. A blue title of chroma 60 goes with a band of 200 of its family, although
    // they are no shades; at a hue of 30 it would not.
    return areShades(words, band) || (theme_color::areOfOneFamily(words, band) && chromaOf(words) >= leastChroma &&
                                      QColor(words).hslHue() > lastWarmHue);
}

QList<QColor> MasterColors::masterColors(int sourceMaster) const
{
    // An empty list for a master that was not among the slides examined.
    return m_masterColors.value(sourceMaster);
}

bool MasterColors::markMasterRebound(int master)
{
    // Asking also marks, so call this only when the work will follow. The same holds for layouts.
    if (m_reboundMasters.contains(master))
        return false;
    m_reboundMasters.append(master);
    return true;
}

bool MasterColors::markLayoutTreated(int master, int layout)
{
    // Layouts are kept under their master, so the same number under two masters means two entries.
    QVector<int>& layouts = m_treatedLayouts[master];
    if (layouts.contains(layout))
        return false;
    layouts.append(layout);
    return true;
}

void MasterColors::computeMasterColors(_Presentation& presentation)
{
    constexpr int mostSlides = 24;
    // Once there are results they stay, even if the presentation has changed since or is another
    // one.
    if (!m_masterColors.isEmpty())
        return;
    std::vector<std::vector<_Slide*>> families; // of equal masters, which the working copy makes one
    // A master that is first used after slide 24 gets no entry.
    for (int number = 1; number <= mostSlides; ++number)
        if (_Slide* slide = presentation.slides().item(number); slide && slide->master()) {
            const auto isOwn = [&](const std::vector<_Slide*>& slides) {
                const _Master *one = slides.front()->master(), *other = slide->master();
                return one == other || areEqualMasters(*one, *other);
            };
            // The first slide speaks for its group, since all in it have equal masters.
            auto family = std::ranges::find_if(families, isOwn);
            if (family == families.end())
                family = families.insert(family, std::vector<_Slide*>());
            family->push_back(slide);
        }
    for (const std::vector<_Slide*>& slides : families) {
        const QList<QColor> colors = colorsOfMaster(*slides.front()->master(), slides);
        // Equal masters may have different ids, and the list must be found under each of them.
        for (const _Slide* slide : slides)
            m_masterColors.insert(slide->master()->id(), colors);
    }
}
