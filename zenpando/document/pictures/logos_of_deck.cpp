#include "zenpando/document/base/found_on_slides.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QHash>

#include <algorithm>
#include <functional>

namespace BEAUTIFYDOCUMENT
{

// The disc or plate that a see-through logo needs. Several pictures on some are icons, which go with their theme.
static QSet<int> boardsOfLogo(SlideBase& page)
{
    constexpr double largest = 4; // times as large as the logo
    QSet<int> boards;
    const drawing::AbstractShape* logo = nullptr;
    const DrawingShapes leaves = collectSlideShapes(page.shapes(), Collect::Leaves);
    for (auto picture = leaves.begin(); picture != leaves.end(); ++picture) {
        const QRectF frame = (*picture)->api().frame();
        const drawing::PictureAtomPtr atom = (*picture)->isPicture() ? getPictureBlipAtom(*picture) : nullptr;
        for (auto board = leaves.begin(); atom && board != picture; ++board) {
            const QRectF place = (*board)->api().frame();
            if ((*board)->isPicture() || (*board)->hasText() || !place.contains(frame) ||
                place.width() * place.height() > largest * frame.width() * frame.height() ||
                !isSeeThrough(smallCopyOf(*atom)))
                continue;
            if (logo && logo != *picture)
                return {};
            logo = *picture;
            boards.insert((*board)->id());
        }
    }
    return boards;
}

static bool isOfTheme(const drawing::AbstractShape* part)
{
    const drawing::Fill fill = part->api().fill();
    return fill.kind() == drawing::FillType::Solid && fill.color().isScheme();
}

// The same in any size: its words, and the forms and places of what is drawn.
static QByteArray figureOf(const DrawnLogo& logo)
{
    QString words;
    std::vector<QRectF> drawn;
    for (const drawing::AbstractShape* part : logo.parts) {
        words += part->hasText() ? wordsApartFromFields(*part->textBody()) : QString();
        if (part->api().fill())
            drawn.push_back(part->api().frame());
    }
    return words.toUtf8() + ' ' + placesInWhole(drawn);
}

static QSet<QByteArray> figuresOn(_Slide& slide)
{
    QSet<QByteArray> figures;
    for (const DrawnLogo& logo : drawnLogosOn(slide))
        figures.insert(figureOf(logo));
    return figures;
}

// A cover may show it larger, and anywhere.
static std::vector<DrawnLogo> groupsWithNames(_Slide& slide)
{
    constexpr size_t most = 12; // parts
    std::vector<DrawnLogo> groups;
    for (Shape* group : slide.shapes().range()) {
        const DrawingShapes parts =
            group->drawing().isGroup() ? collectRangeShapes(ShapeRange({group}), Collect::Leaves) : DrawingShapes();
        if (parts.size() > 1 && parts.size() <= most && std::ranges::none_of(parts, isOfTheme) &&
            std::ranges::any_of(parts, &drawing::AbstractShape::hasText))
            groups.push_back({{}, {parts.begin(), parts.end()}, group->frame()});
    }
    return groups;
}

// In a corner, in colours that were picked, and on some of the slides around, too. Words before a plate of their own
// may be a heading, unless both were grouped.
static std::vector<DrawnLogo> logosOfDeckOn(_Slide& slide)
{
    constexpr int fewest = 3; // slides
    constexpr double slimmest = 3;
    const auto isHeading = [](const drawing::AbstractShape* part) {
        return part->hasText() && !part->api().fill() && !part->api().parentGroup();
    };
    std::vector<DrawnLogo> logos = drawnLogosOn(slide);
    std::erase_if(logos, [&](const DrawnLogo& logo) {
        return !isInCorner(logo.frame, slide.size(), 0) || logo.frame.width() > slimmest * logo.frame.height() ||
               std::ranges::any_of(logo.parts, isOfTheme) || std::ranges::any_of(logo.parts, isHeading);
    });
    for (const DrawnLogo& group : groupsWithNames(slide))
        if (std::ranges::none_of(logos, [&](const DrawnLogo& one) { return one.parts == group.parts; }))
            logos.push_back(group);
    if (logos.empty())
        return logos;
    constexpr int mostKnown = 100;
    static FoundOnSlides<QSet<QByteArray>> known(mostKnown);
    QHash<QByteArray, int> counts;
    const auto comesBack = [&](const DrawnLogo& logo) { return counts.value(figureOf(logo)) >= fewest; };
    for (_Slide* one : slidesAround(slide)) {
        if (std::ranges::all_of(logos, comesBack))
            break;
        const auto figures = known.on(*one, figuresOn);
        for (const QByteArray& figure : *figures)
            ++counts[figure];
    }
    std::erase_if(logos, std::not_fn(comesBack));
    return logos;
}

QSet<int> partsOfDrawnLogos(SlideBase& page)
{
    const bool isSlide = page.kind() == PageKind::Slide;
    QSet<int> ids = isSlide ? QSet<int>() : boardsOfLogo(page);
    for (const DrawnLogo& logo : isSlide ? logosOfDeckOn(static_cast<_Slide&>(page)) : drawnLogosOn(page))
        for (const drawing::AbstractShape* part : logo.parts)
            ids.insert(part->id());
    return ids;
}

} // namespace BEAUTIFYDOCUMENT
