// Logos that no file holds: a layout or master draws them of shapes, words and pictures that stand close together.
#pragma once

#include <QByteArray>
#include <QImage>
#include <QRectF>
#include <QSet>

#include <vector>

class Shape;
class SlideBase;
class _Slide;

namespace drawing
{
class AbstractShape;
}

namespace BEAUTIFYDOCUMENT
{

struct DrawnLogo {
    QByteArray name;                            // the same on each layout that has it, in any colours and letters
    std::vector<drawing::AbstractShape*> parts; // from the back
    QRectF frame;
};

std::vector<DrawnLogo> drawnLogosOn(SlideBase& layoutOrMaster);

// Of its parts, in steps of a twentieth: the same in any size.
QByteArray placesInWhole(const std::vector<QRectF>& parts);

// With so much air around it, as a share of the page.
bool isInCorner(const QRectF& frame, const QSizeF& page, double free);

// By their ids, with the plates of logos in files. A firm has its colours, however alike those of the theme are. On a
// slide, what others don't have is content.
QSet<int> partsOfDrawnLogos(SlideBase& page);

// The one in a corner, on any page. Several are ornaments.
std::vector<Shape*> drawnSignAmong(const std::vector<Shape*>& shapes);
bool isDrawnSign(Shape& group);

// A label that is drawn on a narrow strip along a side of its page, as on the back of a book. It says nothing without.
bool isOnSpine(Shape& label);

struct PaintedLogo {
    QImage picture; // can be seen through between its parts
    QRectF frame;   // of what is painted
};

PaintedLogo paintLogo(const DrawnLogo& logo, _Slide& slide);

} // namespace BEAUTIFYDOCUMENT
