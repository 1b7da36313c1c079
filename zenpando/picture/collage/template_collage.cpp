/*
 * Lays pictures out in the area of a design and records the result in their tags.
 * applyPlacingFromTemplate puts the pictures in frame order, undoes the crop of those tagged
 * denyCrop, lets layoutFor choose a layout and has applyPlacingScheme carry it out. Sizes are
 * measured after the crops are undone, and the tags are written after the placing, so that they
 * describe the final frames and cuts. A step that fails leaves the caller's vector as it was.
 */
#include "zenpando/picture/collage/template_collage.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/drawing/pictureatom.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/picture/collage/collage_placement.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The given order unless the numbers name each picture once.
void reorder(std::vector<Shape*>& pictures, const QVector<int>& order)
{
    // Sorted, a usable order reads 0, 1, 2 and so on. {2, 0, 1} passes and puts picture 2 into the
    // first frame; {0, 0, 1} fails at its second number. The caller has made sure that both lists
    // are equally long, so no position is out of range.
    QVector<int> sorted = order;
    std::sort(sorted.begin(), sorted.end());
    for (int i = 0; i < sorted.size(); ++i)
        if (sorted[i] != i)
            return;
    std::vector<Shape*> ordered;
    for (const int position : order)
        ordered.push_back(pictures[position]);
    pictures = ordered;
}

// Its frame grows by what was cut away, so that it keeps its proportions.
HRESULT forgetCrop(Shape& picture)
{
    const drawing::RelativeRectangle cut = picture.picture().sourceRectangle();
    const QSizeF seen(1 - cut.left - cut.right, 1 - cut.top - cut.bottom);
    QRectF whole = picture.frame();
    // With a quarter cut off at the left and at the right, half is seen and a frame 100 wide grows
    // to 200; its top left corner stays. An empty visible part would divide by zero, so the frame
    // then keeps its size.
    if (!seen.isEmpty())
        whole.setSize({whole.width() / seen.width(), whole.height() / seen.height()});
    HRESULT code = picture.tags().remove(PlacingTag::denyCrop);
    if (succeeded(code))
        code = picture.picture().setSourceRectangle({});
    if (succeeded(code))
        code = picture.setFrame(whole);
    if (succeeded(code))
        code = KPlacingRelativeRectTags(picture).clear();
    return failed(code) ? code : KPlacingViewportTags(picture).clear();
}

bool liesOnSide(const Shape* picture)
{
    // Rounded to quarter turns: 80 degrees count as 1 and lie on the side, 180 as 2 and don't. -90
    // leaves a remainder of -1, hence the test against 0 instead of 1.
    return std::lround(picture->rotation() / 90) % 2 != 0;
}

CollagePictures sizesOf(const std::vector<Shape*>& pictures, bool areWhole)
{
    CollagePictures sizes;
    for (Shape* picture : pictures) {
        const drawing::PictureAtomPtr atom = picture->picture().atom();
        QSizeF size = areWhole && atom ? QSizeF(atom->image().orgWidth(), atom->image().orgHeight())
                                       : placingUserViewportSize(picture, false);
        // Turned by 90 degrees, a picture of 400 by 300 takes up 300 by 400 on the slide.
        if (liesOnSide(picture))
            size.transpose();
        sizes.push_back(CollageFrame::ofSize(size.width(), size.height()));
    }
    return sizes;
}

// "3-2" is the second candidate for three pictures; letters are a pattern.
CollageLayoutSet layoutsNamed(const QString& code, const CollageFrame& area, const CollagePictures& sizes)
{
    bool isNumber = false;
    const int ordinal = code.section('-', 1).toInt(&isNumber);
    // "4-2" for three pictures goes to the patterns as well, as its first number doesn't fit.
    // "3-9" with fewer than nine candidates yields no layout, and layoutFor moves on.
    if (!isNumber || code.section('-', 0, 0).toInt() != int(sizes.size()))
        return collagePatternLayouts(area, code.toStdString(), sizes);
    CollageLayoutSet all = collageFreeLayouts(area, sizes);
    if (ordinal < 1 || ordinal > int(all.layouts.size()))
        return {};
    return {all.sizeHint, {all.layouts[ordinal - 1]}};
}

// Tries the named layout, then the design's own frames, then the best computed one. If that finds
// nothing either, the empty layout makes the caller return S_FALSE.
CollageLayout layoutFor(const CollageTemplate& design, const std::vector<Shape*>& pictures)
{
    const CollagePictures sizes = sizesOf(pictures, design.fullPicture);
    const CollageFrame room = CollageFrame::ofSize(design.area.width(), design.area.height());
    // Services aren't told which pictures lie on their side: their layouts of whole ones don't suit these.
    const bool suits = !design.fullPicture || std::none_of(pictures.begin(), pictures.end(), liesOnSide);
    if (suits && design.fullPicture && !design.schemeCode.isEmpty())
        if (const CollageLayoutSet named = layoutsNamed(design.schemeCode, room, sizes); !named.layouts.empty())
            return named.layouts.front();
    const bool areUsable =
        suits && size_t(design.frames.size()) == pictures.size() && !design.canvas.isEmpty() &&
        std::none_of(design.frames.begin(), design.frames.end(), [](const QRectF& frame) { return frame.isEmpty(); });
    if (!areUsable) {
        const CollageLayoutSet best =
            design.fullPicture ? collageFreeLayouts(room, sizes) : collageTemplateLayouts(room, sizes);
        return best.layouts.empty() ? CollageLayout() : best.layouts.front();
    }
    CollageLayout layout;
    layout.canvas = CollageFrame::ofSize(design.canvas.width(), design.canvas.height());
    for (const QRectF& frame : design.frames)
        layout.frames.push_back({frame.x(), frame.y(), frame.width(), frame.height()});
    layout.code = design.schemeCode.toStdString();
    return layout;
}

} // namespace

HRESULT applyPlacingFromTemplate(_Slide& slide, const CollageTemplate& design, std::vector<Shape*>& pictures)
{
    if (pictures.empty() || design.area.isEmpty() || size_t(design.order.size()) != pictures.size())
        return S_FALSE;
    std::vector<Shape*> ordered = pictures;
    reorder(ordered, design.order);
    for (Shape* picture : ordered) {
        placingUserViewportSize(picture, true);
        if (!picture->tags().value(PlacingTag::denyCrop).isEmpty())
            if (const HRESULT code = forgetCrop(*picture); failed(code))
                return code;
    }
    const CollageLayout layout = layoutFor(design, ordered);
    if (layout.frames.size() != ordered.size())
        return S_FALSE;

    KPlacingPicturesData data(ordered, design.area, collageSpacing, design.fullPicture);
    KPlacingPicturesScheme scheme(&data, layout, 0);
    scheme.keepUserCrop = !design.fullPicture && design.keepUserCrop;
    HRESULT code = applyPlacingScheme(scheme, slide, true);
    for (Shape* picture : data.pictures) {
        if (succeeded(code))
            code = KPlacingViewportTags(*picture, PlacingRecord::SmartMenu)
                       .setUserViewport(rectPointsToTwips(picture->frame()).size());
        if (succeeded(code))
            code = KPlacingRelativeRectTags(*picture, PlacingRecord::SmartMenu)
                       .setUserRect(picture->picture().sourceRectangle());
    }
    if (succeeded(code))
        pictures = data.pictures;
    return code;
}
