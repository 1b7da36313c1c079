/*
 * Decides whether an end page should be laid out as the theme's cover, because the words of the
 * theme's end would lie on the slide's pictures and those of its cover would not. Places are
 * compared as shares of each page, so slide and theme may differ in size.
 */
#include "zenpando/theme/template/slide/picture_room.h"

#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QTransform>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

// As shares of the page: neither logos nor grounds.
QVector<QRectF> picturesOn(_Slide& slide)
{
    // Shares of the page's area: a picture of 360 by 190 on 960 by 540 has 0.13 and counts.
    constexpr double smallest = 0.05, largest = 0.65;
    const QTransform toShares = QTransform::fromScale(1 / slide.size().width(), 1 / slide.size().height());
    QVector<QRectF> pictures;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const QRectF place = toShares.mapRect(seenFrame(leaf->api())); leaf->isPicture() && isShown(leaf->api()) &&
                                                                           place.width() * place.height() > smallest &&
                                                                           place.width() * place.height() < largest)
            pictures.append(place);
    return pictures;
}

// Few words fill their place to its end.
bool hasWordsOn(_Slide& page, const QVector<QRectF>& places)
{
    constexpr double air = 0.08; // of its width
    const QTransform toShares = QTransform::fromScale(1 / page.size().width(), 1 / page.size().height());
    return std::ranges::any_of(collectSlideShapes(page.shapes(), Collect::Leaves), [&](drawing::AbstractShape* leaf) {
        const QRectF place = toShares.mapRect(leaf->api().frame());
        // Cut from both sides, but not from the height: a box from 210 to 750 counts from about
        // 253 to 707.
        const double aside = air * place.width();
        return leaf->hasText() && rectIntersectsAny(place.adjusted(aside, 0, -aside, 0), places);
    });
}

} // namespace

QString kindBesidePictures(_Slide& slide, _Presentation& theme, const QString& kind)
{
    static const QString cover = QStringLiteral("title"), end = QStringLiteral("endPage");
    // The theme is searched for an end only if one is asked for, and for a cover only if it has an
    // end. If either is missing, the kind stays.
    _Slide* own = kind == end ? findSlideOfType(&theme, end) : nullptr;
    _Slide* other = own ? findSlideOfType(&theme, cover) : nullptr;
    if (!other)
        return kind;
    const QVector<QRectF> pictures = picturesOn(slide);
    // The cover has to be a gain: where both pages have words on the pictures, the end stays an
    // end.
    return hasWordsOn(*own, pictures) && !hasWordsOn(*other, pictures) ? cover : kind;
}

} // namespace theme_template
