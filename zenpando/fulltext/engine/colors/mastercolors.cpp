#include "zenpando/fulltext/engine/colors/mastercolors.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/text_colors.h"

#include <algorithm>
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

// By hand, for words that are to be striking; those of most letters first.
QList<QRgb> pickedForWords(const std::vector<_Slide*>& slides)
{
    QMap<QRgb, int> letters;
    for (_Slide* slide : slides)
        for (const drawing::AbstractShape* leaf : collectSlideShapes(slide->shapes(), Collect::Leaves))
            for (const TextRun& run : textRunsOf(leaf->api()))
                if (run.isOwn && run.isVisible && run.fill.kind() == drawing::FillType::Solid &&
                    !run.fill.color().isScheme())
                    letters[run.fill.color().toRgb() | 0xFF000000] += run.length;
    QList<QRgb> colors;
    for (const QRgb color : letters.keys())
        if (isAccentLike(color))
            colors.append(color);
    std::stable_sort(colors.begin(), colors.end(), [&](QRgb a, QRgb b) { return letters[a] > letters[b]; });
    return colors;
}

// The colours that its slides show most; the theme's accents when those are what they show. Striking words take what is
// left.
QList<QColor> colorsOfMaster(_Master& master, const std::vector<_Slide*>& slides)
{
    constexpr int colorCount = 6;
    constexpr int firstAccent = 4;
    QMap<QRgb, int> counts;
    for (_Slide* slide : slides)
        for (SlideBase* page = slide; page; page = page->parentPage())
            countCollectionFillColors(page->shapes(), counts);
    QList<QRgb> used;
    for (const QRgb color : counts.keys())
        if (isAccentLike(color))
            used.append(color);
    std::stable_sort(used.begin(), used.end(), [&](QRgb a, QRgb b) { return counts[a] > counts[b]; });
    used = used.mid(0, colorCount);

    const QVector<QColor> theme = themeColorsOfModel(&master);
    const auto isAccent = [&](QRgb color) {
        const auto accents = theme.mid(firstAccent, int(used.size()));
        return std::ranges::any_of(accents, [color](const QColor& accent) { return accent.rgb() == color; });
    };
    QList<QColor> colors;
    const auto addWords = [&] {
        for (const QRgb color : pickedForWords(slides)) {
            if (colors.contains(QColor(color)))
                continue;
            const auto free =
                std::ranges::find_if(colors, [&](const QColor& one) { return !used.contains(one.rgb()); });
            if (colors.size() < colorCount)
                colors.append(QColor(color));
            else if (free != colors.end())
                *free = QColor(color);
            else
                break;
            used.append(color);
        }
        return colors;
    };
    if (std::ranges::count_if(used, isAccent) + 1 < used.size()) {
        std::ranges::transform(used, std::back_inserter(colors), [](QRgb color) { return QColor(color); });
        return addWords();
    }
    for (const QColor& accent : theme.mid(firstAccent, colorCount))
        colors.append(accent);
    // A single colour that was picked by hand stands for an accent that no slide shows.
    const auto picked = std::ranges::find_if(used, [&](QRgb color) { return !colors.contains(QColor(color)); });
    const auto free = std::ranges::find_if(colors, [&](const QColor& accent) { return !used.contains(accent.rgb()); });
    if (picked != used.end() && free != colors.end())
        *free = QColor(*picked);
    return addWords();
}

} // namespace

QList<QColor> MasterColors::masterColors(int sourceMaster) const
{
    return m_masterColors.value(sourceMaster);
}

bool MasterColors::markMasterRebound(int master)
{
    if (m_reboundMasters.contains(master))
        return false;
    m_reboundMasters.append(master);
    return true;
}

bool MasterColors::markLayoutTreated(int master, int layout)
{
    QVector<int>& layouts = m_treatedLayouts[master];
    if (layouts.contains(layout))
        return false;
    layouts.append(layout);
    return true;
}

void MasterColors::computeMasterColors(_Presentation& presentation)
{
    constexpr int mostSlides = 24;
    if (!m_masterColors.isEmpty())
        return;
    QMap<_Master*, std::vector<_Slide*>> slidesOf;
    for (int number = 1; number <= mostSlides; ++number)
        if (_Slide* slide = presentation.slides().item(number); slide && slide->master())
            slidesOf[slide->master()].push_back(slide);
    for (auto one = slidesOf.begin(); one != slidesOf.end(); ++one)
        m_masterColors.insert(one.key()->id(), colorsOfMaster(*one.key(), one.value()));
}
