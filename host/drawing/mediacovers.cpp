/*
 * Lets an add-on paint covers over video posters and turns the cover tags of a page into bytes
 * that can be compared. paintMediaCover asks for the add-on at each call and leaves the poster as
 * it is when there is none. Otherwise it clips and uprights the painter, fills in the view and
 * hands over to the add-on. It doesn't test the shape itself, so hasMediaCover is for the caller
 * to ask first. mediaCoverLooks applies that same test to each shape of a page, down through its
 * groups.
 */
#include "host/drawing/mediacovers.h"

#include "host/addons/aibeautifytool.h"
#include "host/addons/mediacover.h"
#include "host/base/guard.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slidebase.h"
#include "host/document/tagnotes.h"
#include "host/drawing/shapepainter.h"
#include "host/package/package.h"

#include <QLineF>

#include <algorithm>

namespace drawing
{

namespace
{

constexpr int video = 0; // as a media type
constexpr double twipsPerPixel = 15;

// Nothing of a cover is ever mirrored.
void standUpright(QPainter& painter, const AbstractShape& shape, const QPointF& middle)
{
    // Flipping twice about the same middle cancels out, so the shape's own flips are simply
    // applied once more.
    painter.translate(middle);
    painter.scale(shape.isFlippedHorizontally() ? -1 : 1, shape.isFlippedVertically() ? -1 : 1);
    // A negative determinant means that one mirroring is left. Two flips together would give a
    // positive one and go unnoticed here, which is why the shape's own are undone first.
    if (painter.transform().determinant() < 0) // by a group around it
        painter.scale(-1, 1);
    painter.translate(-middle);
}

void collectLooks(AbstractShape& shape, QByteArray& looks)
{
    if (GroupShape* group = shape.asGroup()) {
        for (int i = 0; i < group->childCount(); ++i)
            collectLooks(*group->childAt(i), looks);
        return;
    }
    if (!hasMediaCover(shape))
        return;
    const Tags& tags = shape.api().tags();
    looks += QByteArray::number(shape.id());
    // Tags with the place suffix are left out: a change in them alone gives the same text.
    for (int i = 0; i < tags.count(); ++i)
        if (const QString name = tags.name(i);
            name.startsWith(mediaCoverTagPrefix) && !name.endsWith(mediaCoverPlaceTagSuffix))
            looks += '\n' + name.mid(mediaCoverTagPrefix.size()).toUtf8() + '=' + tags.value(i).toUtf8();
}

} // namespace

bool hasMediaCover(const AbstractShape& shape)
{
    return shape.isPicture() && shape.mediaType() == video && shape.api().tags().contains(mediaCoverFlagTag);
}

void paintMediaCover(QPainter& painter, AbstractShape& shape, const QSizeF& size, const KDrawingEnvParam& environment)
{
    IPandoAiBeautifyTool* tool = presentationTool();
    IBeautifyMediaCover* cover = tool ? tool->mediaCover() : nullptr;
    if (!cover || !cover->isAvailable())
        return;
    const QRectF place(QPointF(), size);
    const PainterStateGuard guard(painter);
    const std::optional<Geometry2D> form = shape.geometry();
    // A rectangle needs no clip. Other forms narrow the clip that the painter already has instead
    // of replacing it.
    if (form && form->geometryType() != Geometry2D::rectangleType)
        painter.setClipPath(form->outlines(size).whole(), Qt::IntersectClip);
    standUpright(painter, shape, place.center());

    CoverView view;
    view.isEdited = environment.paintsPrompts;
    view.pixel = twipsPerPixel;
    // The inverse transform takes a line one device pixel long back to twips: 15 at normal size,
    // 7.5 at double zoom. Other output keeps the fixed 15, whatever its scale.
    if (view.isEdited)
        view.pixel = painter.combinedTransform().inverted().map(QLineF(0, 0, 0, 1)).length();
    const TagNotes notes;
    callGuarded("paintCover", [&] { return cover->paintCover(&shape.api(), &painter, place, view); });
}

QByteArray mediaCoverLooks(const SlideBase& page)
{
    const std::vector<package::Relationship>& links = page.part()->relationships();
    // Without a link to a video no shape can matter, so the walk through the shapes is spared.
    if (std::ranges::none_of(links, [](const package::Relationship& link) { return link.type.endsWith("/video"); }))
        return {};
    QByteArray looks;
    for (Shape* shape : const_cast<SlideBase&>(page).shapes().range())
        collectLooks(shape->drawing(), looks);
    return looks;
}

} // namespace drawing
