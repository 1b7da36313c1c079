/*
 * Brings the shapes of a style onto the user's slide and finds the room that they may take. Copies
 * are made and marked first; then the main shape gets the place of the old text box, with the
 * accessories laid around its frame. Turning and grouping come last, since the steps before work
 * with frames that aren't turned. The mark, a guid in the tags, later ties accessories to their
 * box. The search for obstacles serves the questions about room and leaves out the box's own
 * shapes, old and new.
 */
#include "zenpando/textbox/styles/style_shapes.h"

#include "host/document/presentation.h"
#include "host/document/shaperange.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/textbox/styles/style_text.h"

#include <QTransform>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// On the slide, as if the shape weren't turned, and without empty lines around the words.
QRectF placeOfWords(const Shape& shape)
{
    // The layout counts in twips from the frame's corner, so the result is converted before it is
    // moved. The start skips leading blanks, the trimmed length leaves out trailing ones. Without
    // a text body the whole frame counts.
    const text::TextBody* body = shape.drawing().textBody();
    if (!body)
        return shape.frame();
    const QRectF words = body->layout().rectangle(firstLetter(*body), body->text().trimmed().size());
    return rectTwipsToPoints(words).translated(shape.frame().topLeft());
}

// A side without length has no proportion that could be kept.
double inProportion(double side, double from, double to)
{
    // So 20 points beside a side that goes from 100 to 150 become 30.
    return from > 0 ? side * to / from : side;
}

// A rule that follows width or height sets one side and derives the other; the width's wins when
// both are there. Only without them are the sides adjusted one by one, and then nothing counts as
// lost.
HRESULT placeAccessory(Shape& shape, const QRectF& text)
{
    const QRectF old = shape.frame();
    QSizeF size = old.size();
    QSizeF lost(0, 0);
    if (const auto width = placementRule(shape, StyleTag::followWidth)) {
        size.setWidth(width->of(text.width()));
        size.setHeight(inProportion(old.height(), old.width(), size.width()));
        lost = old.size() - size;
    } else if (const auto height = placementRule(shape, StyleTag::followHeight)) {
        size.setHeight(height->of(text.height()));
        size.setWidth(inProportion(old.width(), old.height(), size.height()));
        lost = old.size() - size;
    } else {
        if (const auto own = placementRule(shape, StyleTag::adjustWidth))
            size.setWidth(own->of(text.width()));
        if (const auto own = placementRule(shape, StyleTag::adjustHeight))
            size.setHeight(own->of(text.height()));
    }
    QPointF corner = old.topLeft();
    // An ornament that shrinks from 40 to 30 wide lost 10. With its left rule at 20 percent it
    // starts 10 further right, so its right edge stands where it would at full size. From 50
    // percent on, the lost height is added to the top instead, which keeps the lower edge. Growth
    // makes the loss negative and works the other way.
    const auto left = placementRule(shape, StyleTag::adjustLeft);
    const double share = left ? left->percent : 0;
    constexpr double middle = 50;
    if (left) // what stands in the left half keeps its right edge
        corner.setX(text.left() + left->of(text.width()) + (share <= middle ? lost.width() : 0));
    if (const auto top = placementRule(shape, StyleTag::adjustTop))
        corner.setY(text.top() + top->of(text.height()) + (share >= middle ? lost.height() : 0));
    // A side that a rule made negative ends at 0.
    return shape.setFrame({corner, size.expandedTo({0, 0})});
}

bool isAccessory(Shape& shape)
{
    // A role in the tags decides. Without one, a shape with its own text is no accessory and stays
    // where it was copied.
    if (const int role = shapeTypeOf(shape); role >= 0)
        return role == int(ShapeRole::Ornament);
    return !hasOwnText(shape);
}

// The point that stays where it is when a text grows.
double anchored(const QRectF& rect, int anchor)
{
    return anchor == AnchorMiddle ? rect.center().y() : anchor == AnchorBottom ? rect.bottom() : rect.top();
}

double aligned(const QRectF& rect, int alignment)
{
    return alignment == AlignRight ? rect.right() : alignment == AlignCenter ? rect.center().x() : rect.left();
}

// Back onto the slide, as far as it has room.
QPointF wayOntoSlide(const QRectF& bounds, const QSizeF& slide)
{
    // On a slide 960 wide, a stretch from 900 to 1000 goes back by 40. One that is longer than the
    // slide starts at 0 and sticks out at the far end.
    const auto way = [](double from, double to, double length) {
        return from < 0 || to - from > length ? -from : std::min(0.0, length - to);
    };
    return {way(bounds.left(), bounds.right(), slide.width()), way(bounds.top(), bounds.bottom(), slide.height())};
}

double distance(const QRectF& a, const QRectF& b)
{
    // A squared measure, good for comparing only. Of two boxes that are both touched, with middles
    // 100 and 200 points away, the first gets 10 and the second 40.
    const double gap = gapBetween(a, b);
    const QPointF middles = a.center() - b.center();
    constexpr double little = 1e-3; // decides between boxes that it touches both
    return gap * gap + little * QPointF::dotProduct(middles, middles);
}

} // namespace

Shape* findTemplateMainShape(SlideBase& slide)
{
    for (Shape* shape : slide.shapes().range())
        if (shapeTypeOf(*shape) != int(ShapeRole::Ornament) && shape->drawing().hasText())
            return shape;
    return nullptr;
}

QRectF StyleShapes::bounds() const
{
    QRectF all = main->frame();
    for (const Shape* shape : accessories)
        all |= shape->frame();
    return all;
}

HRESULT StyleShapes::moveBy(const QPointF& way) const
{
    if (way.isNull())
        return S_OK;
    ShapeList all = accessories;
    all.push_back(main);
    // A failure leaves the shapes before it moved; the caller's step has to take that back.
    for (Shape* shape : all)
        if (const HRESULT code = shape->setFrame(shape->frame().translated(way)); failed(code))
            return code;
    return S_OK;
}

HRESULT copyStyleShapes(SlideBase& styleSlide, _Slide& slide, const QString& guid, StyleShapes* out)
{
    const Shape* main = findTemplateMainShape(styleSlide);
    if (!main)
        return E_FAIL;
    const ShapeRange sources = styleSlide.shapes().range();
    ShapeRange copies;
    if (const HRESULT code = sources.copyTo(slide, ShapeRange::TargetLook, &copies); failed(code))
        return code;
    // Copies are matched with their sources by number, which begins at 1, so both ranges must have
    // the same order. The main shape was found among the sources, and its copy is known by that
    // number.
    for (int number = 1; number <= copies.count(); ++number) {
        Shape* copy = copies.item(number);
        copy->tags().add(StyleTag::guid, guid);
        if (sources.item(number) == main)
            out->main = copy;
        else
            out->accessories.push_back(copy);
    }
    return out->main ? S_OK : E_FAIL;
}

void layoutAccessoryShapes(const StyleShapes& style)
{
    // The rules start from the main shape's frame as it is now, so this has to run again after
    // each change of its size.
    const QRectF text = style.main->frame();
    for (Shape* shape : style.accessories)
        if (isAccessory(*shape))
            placeAccessory(*shape, text);
}

// Must be taken before the style changes the box or its accessories. The pivot is computed from
// the member frame, which therefore has to be declared before it.
TextboxPlace::TextboxPlace(Shape& box)
    : frame(box.frame())
    , pivot(frame.center())
    , text(placeOfWords(box))
    , bounds(styledShapeBounds(box))
    , rotation(box.rotation())
    , anchor(box.textFrame().anchor())
    , alignment(box.textFrame().textRange().paragraph(1).paragraphFormat().alignment())
{
}

HRESULT alignTemplateToTextbox(const StyleShapes& style, const TextboxPlace& box, TextboxKind kind)
{
    Shape& main = *style.main;
    const bool isVertical = main.drawing().textBody()->layout().isVertical();
    // A text that doesn't wrap takes its own width again, from the side that it is aligned to.
    QRectF frame = main.frame();
    // The style's main shape starts at the box's corner and keeps one side of its own; the other
    // comes from the box or, for a vertical title, from the words.
    frame.moveTo(box.frame.topLeft());
    if (isVertical && isTitle(kind))
        frame.setHeight(placeOfWords(main).height() + main.textFrame().marginTop() + main.textFrame().marginBottom() +
                        1);
    else if (isVertical)
        frame.setHeight(box.frame.height());
    else
        frame.setWidth(box.frame.width());
    if (const HRESULT code = main.setFrame(frame); failed(code))
        return code;
    layoutAccessoryShapes(style);

    if (!isTitle(kind) && !isVertical) {
        // Ornaments beside the text belong to the width that the box had. If it took 400 and the
        // style with its ornaments now takes 460, the main shape gets 60 less. This is done once,
        // so ornaments whose overhang changes with the text may leave a small difference.
        const double more = box.bounds.width() - style.bounds().width();
        if (const HRESULT code = main.setWidth(float(std::max(1.0, main.width() + more))); failed(code))
            return code;
        layoutAccessoryShapes(style);
    }
    // Measured after the last layout; the way computed below applies to main shape and accessories
    // alike.
    const QRectF bounds = style.bounds();
    QPointF way;
    if (isVertical) {
        way = {box.frame.center().x() - main.frame().center().x(), box.frame.top() - main.frame().top()};
    } else if (isTitle(kind)) {
        // A left-aligned TextTitle keeps the edge of its frame, and ornaments may stand out to the
        // left of it. Other titles compare the outer bounds, on the side that the first paragraph
        // is aligned to.
        const bool keepsEdge = kind == TextboxKind::TextTitle && box.alignment == AlignLeft;
        way.setX(keepsEdge ? box.frame.left() - main.left()
                           : aligned(box.bounds, box.alignment) - aligned(bounds, box.alignment));
        // Words are compared, not frames: a title at the bottom of a high frame keeps its last
        // line where it was, even when the new frame has another height.
        way.setY(anchored(box.text, box.anchor) - anchored(placeOfWords(main), box.anchor));
    } else {
        way.setX(box.bounds.left() - bounds.left());
        way.setY(anchored(box.bounds, box.anchor) - anchored(bounds, box.anchor));
    }
    way += wayOntoSlide(bounds.translated(way), getOwnerSlideSize(&main));
    return style.moveBy(way);
}

namespace
{

// Shares let the margin grow with the slide: 17 points at a width of 960, 34 at 1920.
constexpr double marginX = 17.0 / 960; // of the slide
constexpr double marginY = 17.0 / 540;

// An unused place shows its prompt to nobody but the author.
bool isUnusedPlace(const Shape& shape)
{
    // An empty placeholder with a fill is seen in the show, so it still counts as an obstacle.
    return shape.isPlaceholder() && shape.hasTextFrame() == TriTrue && shape.textFrame().hasText() != TriTrue &&
           !shape.fill();
}

// What else stands on the slide, with a little air.
std::vector<QRectF> neighboursOf(Shape& box, const ShapeList& newShapes)
{
    constexpr double gap = 3;
    // Accessories of the style that the box has now are no obstacles, as they belong to the box
    // itself.
    const ShapeList own = accessoriesOf(box);
    const auto isOneOf = [](const ShapeList& list, const Shape* shape) {
        return std::find(list.begin(), list.end(), shape) != list.end();
    };
    std::vector<QRectF> neighbours;
    for (Shape* shape : box.page().shapes().range()) {
        QRectF taken;
        if (shape == &box || isOneOf(own, shape) || isOneOf(newShapes, shape) || isUnusedPlace(*shape) ||
            failed(shapeTextRect(shape, TextRectMode::TextOrTurned, &taken)) || taken.isEmpty())
            continue;
        neighbours.push_back(taken.adjusted(-gap, -gap, gap, gap));
    }
    for (const QRectF& art : artBeside(box.page(), placeOfWords(box)))
        neighbours.push_back(art.adjusted(-gap, -gap, gap, gap));
    return neighbours;
}

} // namespace

HRESULT targetRect(Shape& box, const QRectF& group, const ShapeList& newShapes, QRectF* out)
{
    const QSizeF slide = getOwnerSlideSize(&box);
    if (!slide.isValid() || group.isEmpty())
        return E_FAIL;
    const std::vector<QRectF> obstacles = neighboursOf(box, newShapes);
    // What touches the words begins beyond their middle, on the side where it covers less of them. Others lie over
    // them, and may stay there.
    const auto standsBeside = [&group](const QRectF& one) {
        // Take a group from 100 to 300 across and 100 to 200 down. A shape at left 280 and top 190
        // covers 20 across and 10 down, so it counts as below. At left 295 it covers only 5
        // across, stands beside, and sets the right edge to 295, less than the group's own.
        return one.bottom() >= group.top() && one.top() <= group.bottom() && one.left() >= group.center().x() &&
               (one.top() <= group.center().y() || group.right() - one.left() <= group.bottom() - one.top());
    };
    double right = std::max(slide.width() * (1 - marginX), group.right());
    for (const QRectF& one : obstacles)
        if (standsBeside(one))
            right = std::min(right, one.left());
    // Needs the final right edge: a shape that set it, or stands beyond it, no longer limits the
    // room below. The lower edge never rises above the group's.
    double bottom = slide.height() * (1 - marginY);
    for (const QRectF& one : obstacles)
        if (one.left() < right && one.right() >= group.left() && one.top() >= group.center().y())
            bottom = std::min(bottom, one.top());
    *out = QRectF(group.topLeft(), QPointF(right, std::max(bottom, group.bottom())));
    return S_OK;
}

VerticalRoom roomAround(Shape& box, const QRectF& words, const ShapeList& newShapes)
{
    const double height = getOwnerSlideSize(&box).height();
    VerticalRoom room{height * marginY, height * (1 - marginY)};
    const double middle = words.center().y(); // neighbours may stand so close that they touch
    for (const QRectF& one : neighboursOf(box, newShapes)) {
        // What stands wholly to the left or right of the words doesn't limit the room above and
        // below them.
        if (one.left() > words.right() || one.right() < words.left())
            continue;
        if (one.bottom() <= middle)
            room.top = std::max(room.top, one.bottom());
        else if (one.top() >= middle)
            room.bottom = std::min(room.bottom, one.top());
    }
    // The room holds at least the words. If they begin at 100 and a neighbour above reaches down
    // to 110, the top is 100.
    return {std::min(room.top, words.top()), std::max(room.bottom, words.bottom())};
}

bool isTaken(Shape& box, const QRectF& place, const ShapeList& newShapes)
{
    const std::vector<QRectF> neighbours = neighboursOf(box, newShapes);
    // The neighbours come with 3 points of air, so a place 2 points beside one is taken.
    return std::any_of(neighbours.begin(), neighbours.end(), [&](const QRectF& one) { return one.intersects(place); });
}

HRESULT groupAccessoryShapes(StyleShapes& style, Shape& box, const TextboxPlace& place, bool asGroup)
{
    if (asGroup && style.accessories.size() > 1) {
        // Read before grouping. The group needs mark and role of its own, or accessoriesOf
        // wouldn't find it again by the guid.
        const QString guid = styleGuidOf(*style.accessories.front());
        if (Shape* group = ShapeRange(style.accessories).group()) {
            group->tags().add(StyleTag::guid, guid);
            group->tags().add(StyleTag::shapeType, QString::number(int(ShapeRole::Ornament)));
            style.accessories = {group};
        }
    }
    if (place.rotation != 0) {
        // Each shape's middle goes around the pivot while its frame keeps its size. At 90 degrees
        // a middle 100 points to the right of the pivot comes to stand 100 below it. The
        // accessories add the box's rotation to their own; the box is only moved.
        const QPointF middle = place.pivot;
        const QTransform turn =
            QTransform().translate(middle.x(), middle.y()).rotate(place.rotation).translate(-middle.x(), -middle.y());
        const auto turned = [&turn](const Shape& shape) {
            QRectF frame = shape.frame();
            frame.moveCenter(turn.map(frame.center()));
            return frame;
        };
        if (const HRESULT code = box.setFrame(turned(box)); failed(code))
            return code;
        for (Shape* shape : style.accessories) {
            HRESULT code = shape->setFrame(turned(*shape));
            if (succeeded(code))
                code = shape->setRotation(float(shape->rotation() + place.rotation));
            if (failed(code))
                return code;
        }
    }
    // The box's position is asked anew for each accessory, because the move before may have
    // shifted it.
    for (Shape* shape : style.accessories)
        if (const HRESULT code = shape->setZOrderPosition(box.zOrderPosition()); failed(code))
            return code;
    return S_OK;
}

ShapeList accessoriesOf(Shape& box)
{
    // Without this, a box with no mark would match all the unmarked shapes of the page.
    const QString guid = styleGuidOf(box);
    if (guid.isEmpty())
        return {};
    ShapeList boxes;
    ShapeList accessories;
    for (Shape* shape : box.page().shapes().range())
        if (styleGuidOf(*shape) == guid)
            (shapeTypeOf(*shape) == int(ShapeRole::Text) ? boxes : accessories).push_back(shape);
    const auto belongsElsewhere = [&](const Shape* accessory) {
        const QRectF place = accessory->frame();
        // Boxes with the same guid compete for each accessory. Only a strictly nearer one takes it
        // away, so at equal distance it stays in this list.
        const double own = distance(place, box.frame());
        return std::any_of(boxes.begin(), boxes.end(),
                           [&](const Shape* other) { return other != &box && distance(place, other->frame()) < own; });
    };
    // The box stands among the accessories when it doesn't carry the Text role.
    accessories.erase(std::remove(accessories.begin(), accessories.end(), &box), accessories.end());
    accessories.erase(std::remove_if(accessories.begin(), accessories.end(), belongsElsewhere), accessories.end());
    return accessories;
}

QRectF styledShapeBounds(Shape& box)
{
    QRectF bounds = box.frame();
    for (const Shape* shape : accessoriesOf(box))
        bounds |= shape->frame();
    return bounds;
}

HRESULT removeStyleAccessories(Shape& box)
{
    // The list is complete before the first shape goes, so removing doesn't disturb the search for
    // the nearest box.
    for (Shape* shape : accessoriesOf(box))
        if (const HRESULT code = shape->remove(); failed(code))
            return code;
    return S_OK;
}
