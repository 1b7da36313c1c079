#include "host/shell/pictureinsertion.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"

#include <cmath>

namespace
{

// Shares of the page: below a title, within the usual margins.
constexpr QRectF room(0.06, 0.22, 0.88, 0.68);
constexpr double gap = 0.02;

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

std::vector<Shape*> insertPictures(SlideBase& page, const QStringList& paths, QStringList* refused)
{
    std::vector<Shape*> pictures;
    for (const QString& path : paths) {
        if (Shape* picture = page.shapes().addPicture(path, -1, -1))
            pictures.push_back(picture);
        else if (refused)
            refused->append(path);
    }
    const PageSetup& setup = page.presentation().pageSetup();
    if (pictures.size() > 1)
        layInRows(pictures, {setup.width(), setup.height()});
    return pictures;
}
