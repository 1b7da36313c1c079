/*
 * Brings the user's objects into a place of the template. applyObjectUnit chooses between two
 * ways: a single suitable picture goes into the template's own shape through
 * fillPicturePlaceholder, while the rest is copied by copyObjectsToPlace, which divides the place
 * into cells, fits each copy into its cell and finally removes the template's shape. Both ways
 * note in ApplyState what they take; objects that belong to a feature are also collected there in
 * placedObjects. Frames of shapes are in points, the rectangles of shape ranges in twips, so
 * conversions stand wherever the two meet.
 */
#include "zenpando/beautify/apply/layout/unit_objects.h"

#include "host/animation/timeline.h"
#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/geometry2d.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/beautify/apply/constraints/constraint_tags.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/beautify/apply/layout/unit_pairs.h"
#include "zenpando/beautify/apply/layout/users_drawings.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/pictures/filters/blurred_ground.h"
#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/placing_tags.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/document/units/unit_tags.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString unitPlaceholderType = QStringLiteral("OVO_VQ_UNIT_PLACEHOLDER_TYPE");

// The entry is the index in the feature's own list. Both together identify one set of placed
// objects.
struct FeatureEntry {
    ArrangingFeature feature;
    int entry;
};

template<class List, class Condition>
std::optional<FeatureEntry> findEntry(ArrangingFeature feature, const List& list, Condition condition)
{
    const auto found = std::find_if(list.begin(), list.end(), condition);
    return found == list.end() ? std::nullopt : std::optional(FeatureEntry{feature, int(found - list.begin())});
}

std::optional<FeatureEntry> featureOf(const FeatureResult& features, const QString& userKey, const QString& placeKey)
{
    // The order of the questions is the order of precedence: a place that both a carousel and a
    // table name belongs to the carousel. Charts are found by the user's unit, the others by the
    // template's place.
    const auto namesPlace = [&](const auto& pair) { return pair.second == placeKey; };
    if (auto found = findEntry(ArrangingFeature::Carousel, features.carousels,
                               [&](const auto& one) { return one.ssUids.contains(placeKey); }))
        return found;
    if (auto found = findEntry(ArrangingFeature::Collage, features.collages, [&](const auto& one) {
            return std::any_of(one.pairs.begin(), one.pairs.end(), namesPlace);
        }))
        return found;
    // There is at most one creative crop, so its entry is 0.
    if (features.creativeCrop && features.creativeCrop->ssUids.contains(placeKey))
        return FeatureEntry{ArrangingFeature::CreativeCrop, 0};
    if (auto found = findEntry(ArrangingFeature::Chart, features.charts,
                               [&](const auto& one) { return namesSameUnit(one.csUid, userKey); }))
        return found;
    if (!features.tableBeautify)
        return std::nullopt;
    return findEntry(ArrangingFeature::Table, features.tableBeautify->adjustments,
                     [&](const auto& one) { return one.ssUid == placeKey; });
}

HRESULT notePlacedObject(ApplyState& state, const FeatureEntry& entry, const QRectF& place, const QString& userKey,
                         Shape& placed)
{
    // Charts and tables have no name here, so their shapes get no replacingFeature tag.
    static const QMap<ArrangingFeature, QString> names{
        {ArrangingFeature::Carousel, QStringLiteral("carousel")},
        {ArrangingFeature::Collage, QStringLiteral("collage")},
        {ArrangingFeature::CreativeCrop, QStringLiteral("creativeCrop")}};
    // Objects of one entry arrive one by one, from several places perhaps, and gather in one
    // record. The rectangle in it is that of the place that came first.
    auto objects = std::find_if(state.placedObjects.begin(), state.placedObjects.end(), [&](const PlacedObjects& one) {
        return one.feature == entry.feature && one.entry == entry.entry;
    });
    if (objects == state.placedObjects.end())
        objects = state.placedObjects.insert(objects, {entry.feature, entry.entry, place, {}, {}});
    objects->shapes.push_back(&placed);
    objects->byUserUnit.insert(userKey, &placed);
    // What has a picture for its ground is shown whole.
    if (entry.feature == ArrangingFeature::Collage && placed.fillFormat().type() == FillFormatType::Picture &&
        placed.drawing().isPicture())
        if (const HRESULT code = placed.tags().add(PlacingTag::denyCrop, QStringLiteral("true")); failed(code))
            return code;

    const bool tellsFeature = names.contains(entry.feature) && placed.tags().contains(TagKey::originalShape);
    return tellsFeature ? placed.tags().add(TagKey::replacingFeature, names.value(entry.feature)) : S_OK;
}

HRESULT preparePlace(const FeatureResult& features, const KPandoBeautifyUnit& source, KPandoBeautifyUnit& place)
{
    HRESULT code = S_OK;
    // The place's placeholder type stays only if the user's unit has one as well.
    if (source.tagValue(unitPlaceholderType).isEmpty())
        code = place.removeTag(unitPlaceholderType);
    // A place that is not listed yields 0 here, so its clip flag stays as the template set it.
    if (succeeded(code) && features.picNoClip.value(place.fullUnitId(true)) == 1)
        code = place.setTag(TagKey::unitPictureClipFlag, QStringLiteral("0"));
    return code;
}

// A logo or seal beside the words of a cover says no more when it is blown up to the size of a photo. Items have places
// of their own for icons.
bool isMark(const KPandoBeautifyUnit& source, const QRectF& place)
{
    constexpr double largestShare = 0.015; // of the slide
    constexpr double mostGrowth = 4, mostGrowthOfCutOut = 1.2;
    const Shape* shape = source.shape();
    if (!shape || !shape->drawing().isPicture() || source.unitType().contains(QLatin1Char('_')))
        return false;
    const QSizeF size = shape->frame().size();
    const QSizeF page = shape->page().size();
    // Both sides have to grow by more than the factor. A wide but low place does not make a mark
    // of a small picture.
    const auto growsMoreThan = [&](double most) {
        return place.width() > most * size.width() && place.height() > most * size.height();
    };
    // On a page of 960 by 540 points, 1.5 percent are 7776 square points. A logo of 80 by 60 has
    // 4800, so it is a mark in a place wider than 320 and higher than 240. Cut-out pictures count
    // at any size from 1.2 times on; that test comes last because it has to paint the picture.
    return (size.width() * size.height() < largestShare * page.width() * page.height() && growsMoreThan(mostGrowth)) ||
           (shape->rotation() == 0 && growsMoreThan(mostGrowthOfCutOut) && isCutOut(shape->drawing()));
}

// --- pictures that go into the template's own shape ---

// Logos are never cut, and what is more than a picture would lose the rest.
bool canFill(const KPandoBeautifyUnit& source, Shape& place)
{
    Shape* shape = source.shape();
    if (!shape || source.unitTypeLetter() != QLatin1String("d") || shape->picture().isNull())
        return false;
    const drawing::AbstractShape& drawn = shape->drawing();
    if (drawn.hasMedia() || isMediaShape(&shape->drawing()) || drawn.isEmbeddedObject() || drawn.hasText() ||
        shape->frame().isEmpty())
        return false;
    // The place must have an area and either show a picture already or accept one.
    return !place.frame().isEmpty() && (!place.picture().isNull() || place.acceptsPicture());
}

// The picture stands as the user turned it; the frame goes on covering what it covered.
HRESULT turnLike(const Shape& source, Shape& place)
{
    const float angle = carriedRotation(source.rotation(), place.rotation());
    // Counts the quarter turns that the place loses, from 0 to 3; adding 4 turns -1 into 3. A
    // place turned by 90 degrees whose picture is to stand at 0 loses one.
    const int quarters = (int(std::lround((place.rotation() - angle) / 90)) + 4) % 4;
    const QRectF frame = place.frame();
    // After an odd number of quarters, width and height change places around the same centre. A
    // frame of 200 by 100 turned by 90 degrees covered 100 by 200, and without the turn it needs
    // just that size.
    QRectF turned(QPointF(), quarters % 2 == 1 ? frame.size().transposed() : frame.size());
    turned.moveCenter(frame.center());

    HRESULT code = place.setRotation(angle);
    const std::optional<drawing::Geometry2D> outline = place.drawing().geometry();
    // Custom outlines have to be turned along, or they would lie across the new frame. This uses
    // the size of the old frame, in twips, so it stands before setFrame. Presets are left as they
    // are.
    if (succeeded(code) && quarters != 0 && outline && outline->isCustom())
        code = place.drawing().setGeometry(outline->turned(quarters, frame.size() * pointsToTwips(1)));
    if (succeeded(code) && quarters % 2 == 1)
        code = place.setFrame(turned);
    // A flip toggles, so it is called only where the two differ.
    if (succeeded(code) && source.horizontalFlip() != place.horizontalFlip())
        code = place.flip(Shape::Horizontal);
    if (succeeded(code) && source.verticalFlip() != place.verticalFlip())
        code = place.flip(Shape::Vertical);
    return failed(code) ? code : place.setRotation(angle); // a flip mirrors the angle, too
}

// All there is to see on its slide: it may be a picture of one, with words near its edges.
bool isWholeSlide(Shape& picture)
{
    constexpr double nearlyAll = 0.9;
    return shapeCoversSlide(&picture.drawing(), nearlyAll) &&
           std::ranges::none_of(picture.page().shapes().range(), [&](Shape* other) {
               // Headers, footers and shapes without content don't count. The TakenContent is a
               // fresh one, without anything noted during this apply.
               return other != &picture && !isHeaderOrFooter(*other) && TakenContent().holdsContent(*other);
           });
}

// A photo bears being cut to its frame, up to a point. Drawings and screenshots hardly do.
bool wouldLoseTooMuch(Shape& source, const CropState& shown, const CropState& room)
{
    // Pictures with this tag are cut to the frame whatever they lose.
    if (source.tags().contains(greyPictureTag))
        return false;
    const bool isPhoto = blipFormatName(source.picture().atom()) == QLatin1String("jpeg") && !isWholeSlide(source);
    // The share that is lost when one form fills the other. A picture of 16:9 in a square loses 1
    // - 9/16 = 0.44 and is shown whole even if it is a photo. One of 4:3 loses 0.25, which a photo
    // bears and a drawing does not.
    const float ratio = shown.frameWidth / shown.frameHeight / (room.frameWidth / room.frameHeight);
    return 1 - std::min(ratio, 1 / ratio) > (isPhoto ? 0.35F : 0.05F);
}

// Of what the source shows, the place cuts away something else than an even ground.
bool cutsContent(const Shape& source, const Shape& place)
{
    constexpr int side = 240, even = 24; // pixels; of 255
    const drawing::PictureAtomPtr picture = source.picture().atom();
    if (!picture) // the file has lost it, or it lies elsewhere
        return false;
    const QImage image = picture->image().toImage({side, side}).convertToFormat(QImage::Format_ARGB32_Premultiplied);
    const QRect whole = image.rect();
    // Both crops are applied to the same small image, so they can be compared pixel by pixel.
    // Clipping to the whole keeps the loops inside the image where a crop reaches beyond it.
    const QRect shown = source.picture().sourceRectangle().appliedTo(whole).toAlignedRect() & whole;
    const QRect left = place.picture().sourceRectangle().appliedTo(whole).toRect() & shown;
    // Equal rectangles mean that nothing is cut, and the pixels need no look. An empty one answers
    // true, so that the picture is shown whole.
    if (shown.isEmpty() || left == shown)
        return shown.isEmpty(); // a drawing that can't be read
    // The top left pixel of what is shown stands for the ground. A pixel differs if one channel,
    // alpha included, is more than 24 away: 250 against 230 is still even.
    const QRgb ground = image.pixel(shown.topLeft());
    const auto differs = [&](QRgb pixel) {
        return std::max({std::abs(qRed(pixel) - qRed(ground)), std::abs(qGreen(pixel) - qGreen(ground)),
                         std::abs(qBlue(pixel) - qBlue(ground)), std::abs(qAlpha(pixel) - qAlpha(ground))}) > even;
    };
    for (int y = shown.top(); y <= shown.bottom(); ++y)
        for (int x = shown.left(); x <= shown.right(); ++x)
            if (!left.contains(x, y) && differs(image.pixel(x, y)))
                return true;
    return false;
}

// The place shows something again that the user has cut away, such as what was around a face.
bool showsWhatWasCut(const Shape& source, const Shape& place)
{
    constexpr int side = 1000, hair = 10;
    // Crops are compared on a square of 1000, so a hair is one percent of each side, whatever the
    // picture's size. If the user shows the width from 200 on, a place that begins at 195 is fine,
    // and one that begins at 185 shows too much.
    const QRect whole(0, 0, side, side);
    const QRectF shown = source.picture().sourceRectangle().appliedTo(whole);
    return !shown.adjusted(-hair, -hair, hair, hair).contains(place.picture().sourceRectangle().appliedTo(whole));
}

// A whole side of the page is for photos that fill it. Others stand free there, no larger than the user had them.
CropState roomForWhole(const Shape& source, const Shape& place, CropState room)
{
    constexpr double margin = 0.05, besideWords = 0.017; // of the page's width
    const QSizeF page = place.page().size();
    const QRectF side = QRectF(room.frameLeft, room.frameTop, room.frameWidth, room.frameHeight) & QRectF({}, page);
    // Rooms that reach neither the full width nor the full height of the page, to within a point,
    // stay as they are.
    if (side.width() < page.width() - 1 && side.height() < page.height() - 1)
        return room;
    const double edge = margin * page.width(), gap = besideWords * page.width();
    // On a page of 960 by 540, the edge is 48 and the gap about 16. For the left half, the clear
    // part runs from 48 to about 464 across and from 48 to 492 down.
    const QRectF clear = side.adjusted(gap, gap, -gap, -gap) & QRectF({}, page).adjusted(edge, edge, -edge, -edge);
    // The two slides may differ in size: from a page 1280 wide to one of 960, a picture counts
    // with 0.75 of its size. The smaller value is taken for width and height separately.
    const QSizeF own = source.frame().size() * (page.width() / source.page().size().width());
    QRectF free({}, clear.size().boundedTo(own));
    free.moveCenter(clear.center());
    room.frameLeft = float(free.left());
    room.frameTop = float(free.top());
    room.frameWidth = float(free.width());
    room.frameHeight = float(free.height());
    return room;
}

HRESULT fillPicturePlaceholder(Shape& source, Shape& place, const std::optional<ChipFill>& fill, bool isInOwnLook)
{
    CropState shown;
    CropState room;
    // Reads both crops when it is called, not here, so it must not run before they are filled
    // below.
    const auto showWhole = [&] {
        return place.picture().crop().setState(variableRegionCrop(shown, roomForWhole(source, place, room)));
    };
    // A place that accepts a picture gets one inserted first. After that, all places take over the
    // source's picture object.
    HRESULT code = place.acceptsPicture() ? place.insertPicture(source.picture().atom()) : S_OK;
    if (succeeded(code))
        code = place.drawing().setPicture(source.drawing().picture());
    // Turning may swap the place's width and height, so it comes before the room is read.
    // Otherwise the form would be compared with a frame that no longer exists.
    if (succeeded(code))
        code = turnLike(source, place);
    if (succeeded(code))
        code = readPictureCrop(&source, &shown);
    if (succeeded(code))
        code = readPictureCrop(&place, &room);
    // A fill that was asked for replaces the choice between cutting and showing whole.
    if (succeeded(code) && fill && place.drawing().isPicture())
        code = blurPictureImage(&place.drawing(), place.drawing().frame().rectangle(), fill->fit, fill->alignment);
    else if (succeeded(code))
        code = wouldLoseTooMuch(source, shown, room) ? showWhole() : adjustPictureClip(shown, &place, room);
    // Compares the crop that the place has by now, so it has to follow the step above. In the
    // user's own look, cutting is given up as soon as it hides content or brings back what the
    // user had cut away.
    if (succeeded(code) && isInOwnLook && !fill && !source.tags().contains(greyPictureTag) &&
        (cutsContent(source, place) || showsWhatWasCut(source, place)))
        code = showWhole();
    if (succeeded(code) && isInOwnLook && source.lineFormat().visible() == TriTrue)
        code = place.drawing().setOutline(source.drawing().outline());
    for (const QString& name : {TagKey::originalShape, greyPictureTag})
        if (succeeded(code) && source.tags().contains(name))
            code = place.tags().add(name, source.tags().value(name));
    return failed(code) ? code : place.takeLinkAndDescription(source);
}

// --- objects that stand in for the template's shape ---

// Below each other they begin at one line, in one scale.
void alignLeft(std::vector<QRectF>& cells, const std::vector<QSizeF>& sizes)
{
    // Starting at 1 keeps all from growing. Sizes of 400 by 100 and 200 by 100 in cells of 300 by
    // 100 give a scale of 0.75: they get 300 and 150 wide and both begin at the left edge of the
    // cell. Sizes must not be zero.
    double scale = 1, widest = 0;
    for (size_t i = 0; i < cells.size(); ++i) {
        scale = std::min({scale, cells[i].width() / sizes[i].width(), cells[i].height() / sizes[i].height()});
        widest = std::max(widest, sizes[i].width());
    }
    for (size_t i = 0; i < cells.size(); ++i)
        cells[i] = {cells[i].center().x() - widest * scale / 2, cells[i].top(), sizes[i].width() * scale,
                    cells[i].height()};
}

// In rows of one height, each as wide as its form asks for; in as many rows as show most of them.
std::vector<QRectF> divided(const QRectF& place, const std::vector<QSizeF>& sizes, double gap)
{
    std::vector<QRectF> best;
    // Below any area, so the first arrangement is accepted in any case.
    double mostShown = -1;
    const int count = int(sizes.size());
    // Two squares in a place of 400 by 200, without a gap: side by side each shows 200 by 200,
    // below each other 100 by 100, so one row wins.
    for (int columns = count; columns > 0; --columns) {
        // Rounded up: five in two columns make three rows, and the last one has the whole width to
        // itself.
        const int rows = (count + columns - 1) / columns;
        const double height = std::max(1.0, (place.height() + gap) / rows - gap);
        std::vector<QRectF> cells;
        double shown = 0;
        for (int first = 0; first < count; first += columns) {
            const int end = std::min(first + columns, count);
            const auto ratio = [&](int i) { return sizes[i].width() / sizes[i].height(); };
            double ratios = 0;
            for (int i = first; i < end; ++i)
                ratios += ratio(i);
            const double room = std::max(1.0, place.width() - gap * (end - first - 1));
            double left = place.left();
            for (int i = first; i < end; ++i) {
                // The widths share the row in proportion to the forms, so all of a row could be
                // shown at one height.
                const double width = room * ratio(i) / ratios;
                // A division of integers: first / columns is the number of the row.
                const double top = place.top() + first / columns * (height + gap);
                cells.emplace_back(left, top, width, height);
                const QSizeF seen = sizes[i].scaled(cells.back().size(), Qt::KeepAspectRatio);
                shown += seen.width() * seen.height();
                left += width + gap;
            }
        }
        // More columns are tried first, so they win when as much is shown.
        if (shown <= mostShown)
            continue;
        mostShown = shown;
        best = std::move(cells);
        if (columns == 1 && count > 1)
            alignLeft(best, sizes);
    }
    return best;
}

// By one point. S_FALSE when all letters are as small as they may be.
HRESULT shrinkLetters(const Table& table)
{
    constexpr int point = 20; // twips
    constexpr int smallest = 10 * point;
    // Turns into the result of apply as soon as one run gets smaller. fitTable goes on only while
    // that is S_OK.
    HRESULT result = S_FALSE;
    for (int cell = 0; cell < table.rowCount() * table.columnCount(); ++cell) {
        // Rows and columns count from 1: with three columns, cell 4 is in row 2 and column 2.
        text::TextBody* body = getShapeTextBody(
            getDrawingShape(table.cell(1 + cell / table.columnCount(), 1 + cell % table.columnCount())));
        for (int end = body ? body->length() : 0; end > 0;) {
            // Goes through the runs from the end. The start lies at least one letter before the
            // end, so the loop comes to an end whatever run is returned.
            const int start = std::min(end - 1, body->run(body->runAt(end - 1)).start);
            text::PropertySet smaller;
            smaller.setSize(body->runProperties(start).size() - point);
            // Runs that would fall below ten points keep their size, while larger ones in the same
            // table still shrink.
            if (smaller.size() >= smallest)
                result = body->apply(smaller, start, end - start);
            if (failed(result))
                return result;
            end = start;
        }
    }
    return result;
}

// Rows are never lower than their texts. So they begin as low as they can be, and share the room that is left.
HRESULT fitTable(Shape& shape, const QRectF& room)
{
    Table& table = *shape.table();
    // A height of one point can't be reached, so the table ends up as low as its texts allow.
    const QRectF flat(room.topLeft(), QSizeF(room.width(), 1));
    HRESULT code = shape.setFrame(flat);
    // Smaller letters need lower rows, so the flat frame is set again after each point. If no
    // letter can shrink any more, S_FALSE ends the loop and still counts as success.
    while (succeeded(code) && shape.height() > room.height() && (code = shrinkLetters(table)) == S_OK)
        code = shape.setFrame(flat);
    constexpr float mostAir = 30; // points for a row
    // A room of 200 points with a table of 120 in four rows gives 20 to each. If the table is
    // still too high, this is negative and the rows stay as they are.
    const float more =
        std::min(mostAir, (float(room.height()) - shape.height()) / float(std::max(1, table.rowCount())));
    for (int row = 1; succeeded(code) && more > 0 && row <= table.rowCount(); ++row)
        code = table.setRowHeight(row, table.rowHeight(row) + more);
    return code;
}

// With words that stand out of their frames; twips.
QRectF seenRectangle(const ShapeRange& shapes)
{
    QRectF seen = shapes.outerRectangle();
    // A frame says nothing about words beyond it, so each leaf with text adds the bounds of its
    // words, turned from points into twips.
    for (const drawing::AbstractShape* leaf : collectRangeShapes(shapes, Collect::Leaves))
        if (leaf->hasText())
            seen |= rectPointsToTwips(shapeWordBounds(leaf->api()));
    return seen;
}

// The faces of a design may be wider, and margins round up: words that stood on a line go on doing so.
HRESULT keepLines(const DrawingShapes& labels, const DrawingShapes& former)
{
    constexpr double step = 0.97, smallest = 0.85;
    const auto linesOf = [](const drawing::AbstractShape* label) { return label->textBody()->layout().lineCount(); };
    // Labels and their originals are matched by position. If the counts differ, nothing can be
    // compared and no label changes.
    for (size_t i = 0; i < labels.size() && labels.size() == former.size(); ++i) {
        if (!labels[i]->hasText() || !former[i]->hasText())
            continue;
        // The fonts shrink by three percent at a time, five times at most: 0.97 to the fifth is
        // 0.859, and the next step would fall below 0.85. scaleShapeFonts gets the single step,
        // because the earlier ones are already in the text.
        for (double scale = step; scale > smallest && linesOf(labels[i]) > linesOf(former[i]); scale *= step)
            if (const HRESULT code = identify::layout::scaleShapeFonts(labels[i]->api(), step); failed(code))
                return code;
    }
    return S_OK;
}

// By how much earlier layouts have shrunk a figure, with the width that it had then.
const QString shrunkTag = QStringLiteral("OVO_VQ_LAYOUT_SHRUNK");

double shrunkScaleOf(const ShapeRange& figure)
{
    constexpr double tolerance = 20; // twips; else somebody has given it another size
    const QStringList noted = figure.item(1)->tags().value(shrunkTag).split(' ');
    const double scale = noted.value(0).toDouble();
    // "0.5 4000" means half the first size at a width of 4000 twips. It holds while the figure is
    // within 20 twips of that width; without a note the scale reads as 0 and the answer is 1.
    const bool holds = scale > 0 && std::abs(noted.value(1).toDouble() - figure.outerRectangle().width()) < tolerance;
    return holds ? scale : 1;
}

HRESULT noteShrunkScale(const ShapeRange& figure, double scale)
{
    // Needs the figure at its final size, since its present width is written down too. A figure at
    // full size carries no note.
    Tags& tags = figure.item(1)->tags();
    return scale < 1 ? tags.add(shrunkTag, QStringLiteral("%1 %2").arg(scale).arg(figure.outerRectangle().width()))
                     : tags.remove(shrunkTag);
}

// Its labels shrink with it. It never gets larger than it was at first: they would be larger than the texts around
// them.
HRESULT fitFigure(const ShapeRange& shapes, const QRectF& room, const ShapeRange& sources)
{
    const QRectF frame = shapes.outerRectangle(), seen = seenRectangle(shapes);
    const double shrunk = shrunkScaleOf(shapes);
    // A figure that was once halved may grow to twice its present size, back to where it began,
    // but no further. Words that stand out count for width and height, so they fit in as well.
    const double scale = std::min(
        {1 / shrunk, room.width() / std::max(1.0, seen.width()), room.height() / std::max(1.0, seen.height())});
    // What is seen gets centred, not the frame. If the frame is 100 wide and words reach to 120,
    // at a scale of 0.5 the frame begins 30 left of the centre, and the words end 30 right of it.
    const QRectF target(room.center() + (frame.topLeft() - seen.center()) * scale, frame.size() * scale);
    HRESULT code = layoutShapesInRect(target, shapes, true);
    for (drawing::AbstractShape* leaf : collectRangeShapes(shapes, Collect::Leaves))
        if (succeeded(code) && scale != 1 && leaf->hasText())
            code = identify::layout::scaleShapeText(leaf->api(), scale);
    // The factors multiply: 0.5 from before and 1.5 now are noted as 0.75.
    if (succeeded(code))
        code = noteShrunkScale(shapes, shrunk * scale);
    return failed(code)
               ? code
               : keepLines(collectRangeShapes(shapes, Collect::Leaves), collectRangeShapes(sources, Collect::Leaves));
}

HRESULT placeAtTemplateUnit(const ShapeRange& copies, const QRectF& cell, float rotation, const ShapeRange& sources)
{
    Shape& first = *copies.item(1);
    const drawing::AbstractShape& drawn = first.drawing();
    // These take the form of the cell as it is. Several shapes, groups and shapes with text are
    // scaled as a figure, and what remains is laid out as one object.
    const bool takesAnyForm = drawn.hasTable() || drawn.hasChart() || drawn.hasSmartArt() || drawn.isEquation();
    if (copies.count() > 1 || (!takesAnyForm && (drawn.isGroup() || drawn.hasText())))
        return fitFigure(copies, rectPointsToTwips(cell), sources);
    if (!takesAnyForm) { // the sign of a file says no more when it is large
        // Embedded objects get no more room than their own size, in the middle of the cell.
        QRectF room({}, drawn.isEmbeddedObject() ? cell.size().boundedTo(first.frame().size()) : cell.size());
        room.moveCenter(cell.center());
        return layoutShapesInRect(rectPointsToTwips(room), copies, true);
    }
    if (first.table())
        return fitTable(first, cell);
    // Charts, diagrams and formulas take over the turn of the template's shape; figures and tables
    // don't get it.
    const HRESULT code = first.setFrame(cell);
    return failed(code) || rotation == first.rotation() ? code : first.setRotation(rotation);
}

// The slide's memory gives them back, in their order among the others.
HRESULT dropEffects(_Slide& slide, const ShapeRange& shapes)
{
    Timeline& timeline = slide.timeline();
    // -1 stands for the main sequence. Counting down keeps the indexes still to come valid when a
    // sequence disappears.
    for (int i = timeline.interactiveSequenceCount() - 1; i >= -1; --i) { // empty ones go
        AnimationSequence sequence = i < 0 ? timeline.mainSequence() : timeline.sequenceAt(i);
        for (AnimationEffect* effect : sequence.effects())
            if (std::ranges::find(shapes, effect->target()) != shapes.end())
                if (const HRESULT code = sequence.remove(*effect); failed(code))
                    return code;
    }
    return S_OK;
}

// A figure becomes one shape, so that the next layout moves it as one, too. Tables can't be grouped, and what comes by
// itself in the show goes on doing so.
HRESULT groupFigure(_Slide& slide, const ShapeRange& sources, ShapeRange& shapes)
{
    // Copies of a figure with animated parts stay separate, and their own effects are removed.
    if (std::ranges::any_of(sources, [&](Shape* one) { return slide.timeline().animates(one->id()); }))
        return dropEffects(static_cast<_Slide&>(shapes.item(1)->page()), shapes);
    // The caller's range is replaced by the group, so it counts one shape from here on. If no
    // group comes about, the parts stay as they were.
    if (Shape* group = shapes.count() > 1 ? shapes.group() : nullptr)
        shapes = ShapeRange({group});
    return S_OK;
}

HRESULT takeUnitTags(Shape& copy, const KPandoBeautifyUnit& source, Shape& place, bool isShared)
{
    KPandoBeautifyTags tags(copy.tags());
    // The place's tags come first, because the lines below correct some of them.
    HRESULT code = copyTags(place.tags(), tags);
    // The first case that holds wins: a table is "β" even in an eta unit, and an eta unit with a
    // chart stays "η". Other objects keep the type of the place.
    const QString letter = copy.hasTable()                           ? QStringLiteral("β")
                           : source.isUnitTypeEta()                  ? QStringLiteral("η")
                           : copy.hasChart()                         ? QStringLiteral("α")
                           : isDrawingShapeKindZero(&copy.drawing()) ? QStringLiteral("θ")
                                                                     : QString();
    if (succeeded(code) && !letter.isEmpty())
        code = tags.setValue(TagKey::unitType, letter);
    if (succeeded(code))
        code = tags.remove(TagKey::placingPicture);
    // A constraint knows one shape by each number.
    return failed(code) || !isShared ? code : tags.remove(TagKey::adjustLayoutId);
}

HRESULT copyObjectsToPlace(ApplyState& state, const Units& sources, KPandoBeautifyUnit& place)
{
    Shape& target = *place.shape();
    // The shape that the next copy goes above; it moves up with each source.
    Shape* below = &target;
    std::vector<ShapeRange> figures;
    std::vector<QSizeF> sizes;
    for (KPandoBeautifyUnit* source : sources) {
        const ShapeRange shapes = makeShapeRange(collectUnitTree({source}), false);
        const bool isFigure = state.keepsDrawings && source->isUnitTypeEta();
        figures.push_back(isFigure ? withDrawingsAmong(state, shapes) : shapes);
        // All sources are collected before the first copy is made, so this failure leaves the
        // template's slide as it was.
        if (figures.back().count() == 0)
            return state.fail(OldShapesNotDeleted);
        for (const Shape* shape : figures.back()) // figures may overlap
            state.taken.take(*shape);
        const QRectF seen = isFigure ? seenRectangle(figures.back()) : figures.back().outerRectangle();
        // At least one point each way, since divided and alignLeft divide by these sizes.
        sizes.push_back(rectTwipsToPoints(seen).size().expandedTo({1, 1}));
    }
    const std::vector<QRectF> cells = divided(target.frame(), sizes, target.page().size().width() / 60);
    for (size_t i = 0; i < sources.size(); ++i) {
        const ShapeRange& shapes = figures[i];
        ShapeRange copies;
        HRESULT code = shapes.copyTo(target.page(), ShapeRange::TargetLook, &copies);
        // Grouping comes before placing, so the group is fitted and tagged as one shape. The
        // ungrouped originals are passed on below to compare lines.
        if (succeeded(code))
            code = groupFigure(state.userSlide, shapes, copies);
        const QString key = sources[i]->fullUnitId();
        const auto entry = state.features ? featureOf(*state.features, key, place.fullUnitId(true)) : std::nullopt;
        // A mark is just centred in its cell, unless a feature wants the place.
        if (succeeded(code))
            code = !entry && isMark(*sources[i], cells[i])
                       ? centerShapesInRect(rectPointsToTwips(cells[i]), copies)
                       : placeAtTemplateUnit(copies, cells[i], target.rotation(), shapes);
        // The first copy goes above the template's shape, the next above the last shape of the one
        // before. So the order of the sources is also their order in the stack.
        if (succeeded(code))
            code = stackAbove(copies, *std::exchange(below, copies.shapes().back()));
        // A figure that stays in parts gets no unit tags; they would name several shapes as the
        // same unit.
        if (succeeded(code) && copies.count() == 1)
            code = takeUnitTags(*copies.item(1), *sources[i], target, sources.size() > 1);
        // The feature gets the frame of the whole place, not the cell, and the first shape of the
        // copies.
        if (succeeded(code) && entry)
            code = notePlacedObject(state, *entry, target.frame(), key, *copies.item(1));
        if (failed(code))
            return code;
    }
    // Comes last, because frame, turn, tags and stacking are read from this shape until here.
    // After a failure it stays.
    return target.remove();
}

} // namespace

bool isCutOut(drawing::AbstractShape& picture)
{
    constexpr int side = 64, opaque = 250;
    constexpr double leastClear = 0.08; // of its area
    // Other outlines leave clear corners around any picture, so they say nothing about the picture
    // itself.
    if (picture.geometry() && picture.geometry()->presetName() != "rect")
        return false;
    // Stretched to a square, so each pixel is the same share of the area whatever the form. Of
    // 4096 pixels, at least 328 have to be clear.
    const QImage seen = drawing::paintShapes({&picture}).scaled(side, side).convertToFormat(QImage::Format_ARGB32);
    int clear = 0;
    for (int y = 0; y < seen.height(); ++y)
        for (int x = 0; x < seen.width(); ++x)
            clear += qAlpha(seen.pixel(x, y)) < opaque;
    return clear > leastClear * side * side;
}

bool isObjectUnit(const KPandoBeautifyUnit& unit)
{
    // Units for which isTextLikeUnit holds count as objects here, whatever the name suggests.
    // Matcher keeps objects and texts apart by this answer, and both sides of a match have to
    // agree.
    return unit.isTextLikeUnit() || unit.isUnitTypeTheta() || isMediaShape(getDrawingShape(unit.shape()));
}

HRESULT applyObjectUnit(ApplyState& state, const Units& given, KPandoBeautifyUnit& place)
{
    Units sources = given;
    // Units without shapes would make copyObjectsToPlace fail, so they are dropped first. If none
    // is left, or the place has no shape any more, S_FALSE tells that nothing was done.
    std::erase_if(sources, [](KPandoBeautifyUnit* unit) { return collectUnitTree({unit}).empty(); });
    if (!place.shape() || place.shape()->isFree() || sources.empty())
        return S_FALSE;

    const KPandoBeautifyUnit& first = *sources.front();
    // Goes by the first source and comes before any copying, since the copies take over the
    // place's tags.
    if (const HRESULT code = state.features ? preparePlace(*state.features, first, place) : S_OK; failed(code))
        return code;
    const bool hasFeature = state.features && featureOf(*state.features, first.fullUnitId(), place.fullUnitId(true));
    // One reason is enough for copying: several sources, a feature, something that can't fill the
    // shape, or a mark that would be blown up. The first source speaks for the feature here;
    // copyObjectsToPlace asks again for each.
    if (sources.size() > 1 || hasFeature || !canFill(first, *place.shape()) || isMark(first, place.shape()->frame()))
        return copyObjectsToPlace(state, sources, place);
    state.taken.take(*first.shape());
    std::optional<ChipFill> fill; // as the caller asks for
    if (state.features && state.features->fillCategory)
        fill = readChipFillAreaRule(*state.features->fillCategory, place);
    return fillPicturePlaceholder(*first.shape(), *place.shape(), fill, state.keepsDrawings);
}
