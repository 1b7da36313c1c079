/*
 * Finds what the user has drawn on a slide and tags it, so that other code can ask isInDrawing
 * before it treats a shape as content or ornament. markDrawings gathers candidates in several
 * independent ways, from clusters of small shapes to logos, figures around pictures and warning
 * signs, and passes them to mark. Where an original slide is given, several of these look at it
 * and find the slide's own shapes by id. unmarkDrawings takes the tag off again.
 */
#include "zenpando/theme/template/slide/drawings.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/beautify/apply/memory/covers/framed_photos.h"
#include "zenpando/beautify/apply/memory/covers/picture_fades.h"
#include "zenpando/beautify/apply/memory/covers/pictures_on_edges.h"
#include "zenpando/beautify/apply/memory/covers/sketches.h"
#include "zenpando/beautify/apply/memory/grounds/gauges.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/pictures/figure_parts.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/theme/template/shapes/shape_transfer.h"
#include "zenpando/theme/template/slide/leftovers.h"

#include <QSet>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

bool isOfTemplate(Shape& shape)
{
    const int origin = shape.tags().value(TagKey::templateIndex).toInt();
    // 0 is also what a missing tag gives, so untagged shapes count as the user's.
    return origin != 0 && origin != recognizedTemplateIndex;
}

bool canBePart(Shape& shape)
{
    constexpr double largestPart = 0.25; // of the slide; more is its ground
    constexpr double largestGroup = 0.65;
    // One link, text or template shape anywhere in a group keeps the whole group out of the
    // clusters. Groups may be larger than single shapes, as a drawing is often one group.
    return !shape.isPlaceholder() && !seenRect(shape).isEmpty() && !holdsUsersObject(shape) &&
           !shapeCoversSlide(&shape.drawing(), shape.drawing().isGroup() ? largestGroup : largestPart) &&
           visitShapeTree(shape,
                          [](Shape& one) { return !one.hasLink() && !one.drawing().hasText() && !isOfTemplate(one); });
}

// A pattern of like shapes is an ornament, and so is what runs off the slide, or what other slides show as well. But
// pictures stay in any case, and what is drawn around them would be torn off.
bool isDrawing(const std::vector<Shape*>& shapes, const QRectF& page, _Slide* original, LikeShapes& around)
{
    constexpr int fewestParts = 12;
    constexpr int fewestForms = 8;
    constexpr double leastShare = 0.08; // of the slide
    int parts = 0;
    int outside = 0;
    bool hasPicture = false;
    QRectF bounds;
    QSet<std::pair<int, int>> forms;
    for (const drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange(shapes), Collect::Leaves)) {
        if (leaf->isPicture()) {
            hasPicture = true;
            // Pictures don't count as parts and don't widen the bounds, so a picture needs twelve
            // drawn shapes with it as well.
            continue;
        }
        const QRectF frame = leaf->api().frame();
        ++parts;
        // One corner off the page is enough. The test below lets a tenth through: of 20 parts 2
        // may run off, but not 3.
        outside += !page.contains(frame.topLeft()) || !page.contains(frame.bottomRight());
        bounds |= frame;
        // Sizes are rounded to whole points, so that copies with tiny differences are one form.
        forms.insert({qRound(frame.width()), qRound(frame.height())});
    }
    // This also makes sure that shapes isn't empty, which max_element below depends on.
    if (parts < fewestParts || outside * 10 > parts)
        return false;
    const auto area = [](const Shape* shape) { return shape->width() * shape->height(); };
    Shape* largest = *std::ranges::max_element(shapes, {}, area);
    // The original's counterpart is preferred, because the shapes in around were gathered from the
    // slides like the original.
    if (Shape* there = findShapeById(original, largest->id()))
        largest = there;
    // A picture spares the cluster the last three tests. Without one it needs eight forms, more
    // than 8 % of the page, which is 41472 of 960 by 540, and a largest shape that no other slide
    // repeats.
    return hasPicture || (forms.size() >= fewestForms &&
                          bounds.width() * bounds.height() > leastShare * page.width() * page.height() &&
                          around.countFor(*largest).slides == 0);
}

void mark(Shape& shape)
{
    visitShapeTree(shape, [](Shape& one) {
        // Without these tags the members no longer pass for units of a recognized diagram. They go
        // from the whole tree, while the new tag is set only on the shape handed in.
        for (const QString& name : {TagKey::beautifyFlag, TagKey::unitType, TagKey::unitSubType, TagKey::unitIndex})
            one.tags().remove(name);
        return true;
    });
    shape.tags().add(TagKey::usersDrawing, QStringLiteral("1"));
}

// A skyline stands on the page.
bool isCutOutAtFoot(Shape& shape)
{
    const drawing::PictureAtomPtr picture = isShown(shape) ? page_shares::pictureOf(shape.drawing()) : nullptr;
    return picture && (edgesUnder(shape.frame(), shape.page().size()) & Qt::BottomEdge) &&
           isSeeThrough(smallCopyOf(*picture));
}

// Pictures stay in any case.
void markFigures(_Slide& slide)
{
    for (Shape* picture : slide.shapes().range()) {
        if (!picture->drawing().isPicture() || isOfTemplate(*picture) || isMereOrnament(*picture))
            continue;
        std::vector<Shape*> figure = drawnPartsOf(*picture);
        std::erase_if(figure, [](Shape* part) { return isOfTemplate(*part); });
        // A picture without drawn parts of the user isn't marked here; it joins only as the centre
        // of a figure.
        if (!figure.empty())
            figure.push_back(picture);
        std::ranges::for_each(figure, [](Shape* part) { mark(*part); });
    }
}

bool isMarkOfSign(const drawing::AbstractShape& shape)
{
    return shape.hasText() && colored::isMarkOfSign(shape.textBody()->text());
}

bool hasOtherWords(Shape& shape)
{
    // The visit stops at the first text that isn't the mark of a sign, and that text makes the
    // answer true.
    return !visitShapeTree(shape, [](Shape& one) { return !one.drawing().hasText() || isMarkOfSign(one.drawing()); });
}

// A triangle with "!" or "?", which may be a text of its own.
void markSigns(_Slide& slide)
{
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    const auto bears = [](drawing::AbstractShape* board, const drawing::AbstractShape* text) {
        constexpr double largest = 0.25; // of the slide
        // The board may be the text itself if it has a fill, or else a filled shape without words
        // that holds the middle of the text.
        return board->api().fill() && (board == text || !board->hasText()) && !board->api().isPlaceholder() &&
               !shapeCoversSlide(board, largest) && board->api().frame().contains(text->api().frame().center());
    };
    for (drawing::AbstractShape* text : leaves) {
        if (!isMarkOfSign(*text) || text->api().isPlaceholder())
            continue;
        std::vector<Shape*> parts;
        // Parts are top-level shapes, so a sign inside a group brings the whole group. The same
        // shape may be listed twice, which does no harm, as marking it again gives the same tags.
        for (drawing::AbstractShape* board : leaves)
            if (bears(board, text))
                parts.push_back(&getTopLevelShape(board)->api());
        if (!parts.empty())
            parts.push_back(&getTopLevelShape(text)->api());
        // If one part has other words, none is marked: a group of triangle, "!" and a label is
        // content.
        if (std::ranges::none_of(parts, [](Shape* part) { return hasOtherWords(*part); }))
            std::ranges::for_each(parts, [](Shape* part) { mark(*part); });
    }
}

} // namespace

void markDrawings(_Slide& slide, _Slide* original)
{
    constexpr size_t mostShapes = 2000; // with more it would take too long to see what lies together
    std::vector<Shape*> open = slide.shapes().range().shapes();
    std::erase_if(open, [](Shape* shape) { return !canBePart(*shape); });
    LikeShapes around(slidesWithArtLike(original ? *original : slide));
    SeenRects rects;
    // The loop counts on takeCluster to take the shapes out of open. With more than 2000
    // candidates only this search is skipped; the steps below still run.
    while (!open.empty() && open.size() <= mostShapes) {
        const std::vector<Shape*> shapes = takeCluster(open, open.begin(), rects);
        if (!isDrawing(shapes, QRectF({}, slide.size()), original, around))
            continue;
        for (Shape* shape : shapes)
            mark(*shape);
    }
    // These searches return shapes of the original if there is one, so the marks go to the shapes
    // with the same ids on this slide, and those that have gone are passed over.
    std::vector<std::vector<Shape*>> drawn = sketchesOn(original ? *original : slide);
    drawn.push_back(framesAndCaptionsOn(original ? *original : slide));
    drawn.push_back(fadesOfPictures(original ? *original : slide));
    for (const std::vector<Shape*>& parts : drawn)
        for (const Shape* part : parts)
            if (Shape* own = findShapeById(&slide, part->id()))
                mark(*own);
    for (Shape* shape : shapesOnGauges(slide))
        mark(*shape);
    const auto comesBack = [&](Shape& shape) { // as the art of a former look does
        Shape* there = findShapeById(original, shape.id());
        return around.countFor(there ? *there : shape).slides > 0;
    };
    for (Shape* shape : slide.shapes().range()) // the design may have a place for a photo, but not for these
        if ((isLogo(*shape) || (isCutOutAtFoot(*shape) && !comesBack(*shape))) && !isMereOrnament(*shape) &&
            !isOfTemplate(*shape))
            mark(*shape);
    markFigures(slide);
    markSigns(slide);
}

void unmarkDrawings(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range())
        shape->tags().remove(TagKey::usersDrawing);
}

bool isInDrawing(Shape& shape)
{
    // The tag of a group is on the group itself, so a member has to ask its top-level shape.
    return getTopLevelShape(&shape.drawing())->api().tags().contains(TagKey::usersDrawing);
}

} // namespace theme_template
