// How far a diagram may spread, as a picture of its slide without it shows: from the diagram's place outwards, for as
// long as its texts could be read there. All in pixels.
#pragma once

#include <QColor>
#include <QHash>
#include <QImage>
#include <QRegion>

#include <vector>

class QTransform;

namespace identify::layout
{

class FreeAreaScanner
{
public:
    FreeAreaScanner(const QImage& picture, const QRect& start, std::vector<QColor> textColors);

    QRegion scan(); // empty when the start lies outside of the picture

private:
    using Pieces = std::vector<QRect>;

    void readPalette();
    bool isBackground(QRgb color);
    bool isFreeCell(const QRect& cell);
    void grow(Pieces& area, const QTransform& turn);
    void raise(const QRect& edge, const QTransform& turnBack, Pieces& runs);

    QImage m_picture;
    QRect m_start;
    std::vector<QColor> m_textColors;
    std::vector<QColor> m_palette; // what lies behind the diagram
    QHash<QRgb, bool> m_judged;
};

} // namespace identify::layout
