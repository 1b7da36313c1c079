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
    QRectF frame({}, own.scaled(whole.size(), Qt::KeepAspectRatio).boundedTo(own));
    frame.moveCenter(whole.center());
    const HRESULT code = place.setFrame(frame);
    return failed(code) ? code : place.picture().cropToFill();
}

void layInRows(const std::vector<Shape*>& pictures, const QSizeF& page)
{
    const int count = int(pictures.size());
    const int columns = std::min(count, int(std::ceil(std::sqrt(count * page.width() / page.height()))));
    const int rows = (count + columns - 1) / columns;
    const double space = gap * page.width();
    const QSizeF cell((room.width() * page.width() + space) / columns - space,
                      (room.height() * page.height() + space) / rows - space);
    for (int i = 0; i < count; ++i) {
        Shape& picture = *pictures[size_t(i)];
        const QSizeF own(picture.width(), picture.height());
        const QSizeF size = own.scaled(cell, Qt::KeepAspectRatio).boundedTo(own);
        const int row = i / columns;
        const int inRow = row + 1 < rows ? columns : count - row * columns;
        const double indent = (columns - inRow) * (cell.width() + space) / 2;
        QRectF frame(QPointF(), size);
        frame.moveCenter({room.left() * page.width() + indent + i % columns * (cell.width() + space) + cell.width() / 2,
                          room.top() * page.height() + row * (cell.height() + space) + cell.height() / 2});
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
    if (Shape* place = emptyPlace(page))
        return succeeded(fill(*place, atom)) ? place : nullptr;
    Shape* picture = page.shapes().addPicture(atom->data(), -1, -1);
    const ShapeRange shapes = page.shapes().range();
    if (picture && page.kind() == PageKind::Slide && std::ranges::any_of(shapes, &Shape::isTitle))
        layInRows({picture}, page.size());
    return picture;
}

std::vector<Shape*> insertPictures(SlideBase& page, const QStringList& paths, QStringList* refused)
{
    std::vector<Shape*> pictures;
    for (const QString& path : paths) {
        Shape* picture = paths.size() == 1 ? insertPicture(page, drawing::PictureAtom::fromFile(path))
                                           : page.shapes().addPicture(path, -1, -1);
        if (picture)
            pictures.push_back(picture);
        else if (refused)
            refused->append(path);
    }
    if (pictures.size() > 1)
        layInRows(pictures, page.size());
    return pictures;
}
