/*
 * Puts pictures on a page, either into an empty placeholder or as new shapes laid out in its free
 * part. A single file goes through insertPicture, which prefers the placeholder; several files
 * become shapes first and are then arranged together in rows. The free area comes from roomFor,
 * which cuts what the present shapes cover out of the usual margins.
 */
#include "host/shell/pictureinsertion.h"

#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/pictureatom.h"

#include <algorithm>
#include <cmath>

namespace
{

// Shares of the page: below a title, within the usual margins.
constexpr QRectF room(0.06, 0.22, 0.88, 0.68);
// A share of the page's width, used across and down alike, so that gaps look equal in both
// directions.
constexpr double gap = 0.02;

// The slide's empty place for content, if there is one.
Shape* emptyPlace(SlideBase& page)
{
    if (page.kind() != PageKind::Slide)
        return nullptr;
    const ShapeRange shapes = page.shapes().range();
    const auto found = std::ranges::find_if(shapes, [](Shape* shape) { return shape->acceptsPicture() == TriTrue; });
    return found == shapes.end() ? nullptr : *found;
}

// All of the picture can be seen, unless the place was made for pictures alone.
HRESULT fill(Shape& place, const drawing::PictureAtomPtr& picture)
{
    const bool isForAnything = PlaceholderKind(place.placeholderKind()) == PlaceholderKind::Object;
    // Before it gets its size: a place for text may shrink to its lines.
    if (const HRESULT code = place.insertPicture(picture); failed(code) || !isForAnything)
        return code;
    const QRectF whole = place.frame();
    const QSizeF own = picture->naturalSize();
    // Fits the place but never exceeds the natural size: in a place of 300 by 300, a picture of
    // 400 by 200 gets 300 by 150, while one of 100 by 50 is bounded back to 100 by 50.
    QRectF frame({}, own.scaled(whole.size(), Qt::KeepAspectRatio).boundedTo(own));
    frame.moveCenter(whole.center());
    const HRESULT code = place.setFrame(frame);
    return failed(code) ? code : place.picture().cropToFill();
}

// Of a text without a ground, its lines; nothing of places that are still empty.
QRectF seenOf(const Shape& shape)
{
    const bool isGround = shape.fill().kind() != drawing::FillType::None || shape.line().isVisible();
    if (shape.visible() != TriTrue || isGround || shape.hasTextFrame() != TriTrue)
        return shape.visible() == TriTrue ? shape.frame() : QRectF();
    if (shape.textFrame().hasText() != TriTrue)
        return {};
    const TextRange text = shape.textFrame().textRange();
    return {text.boundLeft(), text.boundTop(), text.boundWidth(), text.boundHeight()};
}

// Where something of this form can be largest without covering anything; all the room if it were tiny everywhere.
QRectF roomFor(SlideBase& page, const QSizeF& form)
{
    const QSizeF size = page.size();
    const double space = gap * size.width();
    const QRectF whole(room.left() * size.width(), room.top() * size.height(), room.width() * size.width(),
                       room.height() * size.height());
    const auto widthIn = [&](const QRectF& one) { return form.scaled(one.size(), Qt::KeepAspectRatio).width(); };
    // Each shape cuts the free rectangles that it touches into strips at its left, right, top and
    // bottom. The strips overlap on purpose, so that each is as large as it can be.
    std::vector<QRectF> free{whole};
    for (const Shape* shape : page.shapes().range()) {
        const QRectF seen = seenOf(*shape);
        // A shape that covers the whole room, like a full-page ground, would leave nothing free
        // and is ignored.
        if (seen.isEmpty() || seen.contains(whole))
            continue;
        const QRectF taken = seen.adjusted(-space, -space, space, space);
        std::vector<QRectF> rest;
        for (const QRectF& one : free) {
            if (!one.intersects(taken)) {
                rest.push_back(one);
                continue;
            }
            // Where the shape reaches past a side, that strip has no positive size and isValid
            // drops it. The others stay only if the form gets more than a third of the width it
            // would have in the whole room.
            for (const QRectF& part : {QRectF(one.topLeft(), QPointF(taken.left(), one.bottom())),
                                       QRectF(QPointF(taken.right(), one.top()), one.bottomRight()),
                                       QRectF(one.topLeft(), QPointF(one.right(), taken.top())),
                                       QRectF(QPointF(one.left(), taken.bottom()), one.bottomRight())})
                if (part.isValid() && widthIn(part) > widthIn(whole) / 3 &&
                    std::ranges::none_of(rest, [&](const QRectF& other) { return other.contains(part); }))
                    rest.push_back(part);
        }
        free = std::move(rest);
    }
    const auto largest = std::ranges::max_element(free, {}, widthIn);
    return largest == free.end() ? whole : *largest;
}

// Needs at least one picture. They must still have their natural sizes, since the present size is
// the upper limit here.
void layInRows(const std::vector<Shape*>& pictures, const QRectF& area)
{
    const int count = int(pictures.size());
    const double space = gap * pictures[0]->page().size().width();
    // Aims at cells that are about square: 5 pictures in 800 by 400 give the root of 10, rounded
    // up to 4 columns, and so 2 rows.
    const int columns = std::min(count, int(std::ceil(std::sqrt(count * area.width() / area.height()))));
    const int rows = (count + columns - 1) / columns;
    // There is one gap less than there are columns, so a gap is added before the division: 800
    // with gaps of 20 and 4 columns gives 820 / 4 - 20 = 185.
    const QSizeF cell((area.width() + space) / columns - space, (area.height() + space) / rows - space);
    for (int i = 0; i < count; ++i) {
        Shape& picture = *pictures[size_t(i)];
        const QSizeF own(picture.width(), picture.height());
        const QSizeF size = own.scaled(cell, Qt::KeepAspectRatio).boundedTo(own);
        const int row = i / columns;
        // A short last row is centred: the fifth picture in 4 columns is indented by three missing
        // cells, 3 * 205 / 2 = 307.5.
        const int inRow = row + 1 < rows ? columns : count - row * columns;
        const double indent = (columns - inRow) * (cell.width() + space) / 2;
        QRectF frame(QPointF(), size);
        frame.moveCenter({area.left() + indent + i % columns * (cell.width() + space) + cell.width() / 2,
                          area.top() + row * (cell.height() + space) + cell.height() / 2});
        picture.setWidth(float(frame.width()));
        picture.setHeight(float(frame.height()));
        picture.setLeft(float(frame.left()));
        picture.setTop(float(frame.top()));
    }
}

} // namespace

Shape* insertPicture(SlideBase& page, const drawing::PictureAtomPtr& atom)
{
    if (!atom || atom->image().isNull())
        return nullptr;
    // Once there is an empty place, a failure to fill it gives null; no loose picture is tried
    // instead.
    if (Shape* place = emptyPlace(page))
        return succeeded(fill(*place, atom)) ? place : nullptr;
    const ShapeRange shapes = page.shapes().range();
    const bool isTitled = page.kind() == PageKind::Slide && std::ranges::any_of(shapes, &Shape::isTitle);
    // Measured before the picture is added, which would otherwise count as an obstacle to itself.
    const QRectF area = isTitled ? roomFor(page, atom->naturalSize()) : QRectF();
    Shape* picture = page.shapes().addPicture(atom->data(), -1, -1);
    if (picture && isTitled)
        layInRows({picture}, area);
    return picture;
}

std::vector<Shape*> insertPictures(SlideBase& page, const QStringList& paths, QStringList* refused)
{
    std::vector<Shape*> pictures;
    // Several pictures have no form in common, so the page's own proportions choose the area.
    const QRectF area = roomFor(page, page.size());
    for (const QString& path : paths) {
        Shape* picture = paths.size() == 1 ? insertPicture(page, drawing::PictureAtom::fromFile(path))
                                           : page.shapes().addPicture(path, -1, -1);
        if (picture)
            pictures.push_back(picture);
        else if (refused)
            refused->append(path);
    }
    // If just one of several files could be added, it stays where addPicture put it. The test also
    // keeps an empty list away from layInRows.
    if (pictures.size() > 1)
        layInRows(pictures, area);
    return pictures;
}
