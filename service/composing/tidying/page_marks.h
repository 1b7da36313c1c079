// The lines, panels and logos that a page draws behind its slides: words keep their air to them, and are in line.
#pragma once

#include "service/package/slidefile.h"
#include "service/painting/painters.h"

#include <QRectF>

double strokeOf(const pugi::xml_node& line); // points

class PageMarks
{
public:
    PageMarks() = default;
    explicit PageMarks(const SlideFile& slide);

    // Letters that have grown `by` so much from `size` are as far from lines as they were, and have as much air to
    // panels, in shares of themselves.
    bool leaveAir(const QRectF& former, const QRectF& now, double size, double by) const;
    bool beginAt(double left) const;                         // one of them does
    QVector<QRectF> lines() const;                           // across the page
    QVector<QRectF> uprights() const;                        // lines, too
    bool cut(const PaintedLines& words) const;               // an upright one, such as between the columns of a layout
    bool frame(const QRectF& picture) const;                 // one of them does, such as a drawn border
    const QVector<QRectF>& texts() const { return m_texts; } // the frames of its own words
    const QVector<QRectF>& all() const { return m_all; }     // whatever it draws
    // What is left of the place between the ends of a line above or below the words, if they stand between them.
    QRectF withinLines(const QRectF& words, QRectF place, double size) const;

private:
    QVector<QRectF> m_panels; // and lines
    QVector<QRectF> m_pictures;
    QVector<QRectF> m_texts;
    QVector<QRectF> m_all;
};
