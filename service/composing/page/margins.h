// Where things end on a deck's pages.
#pragma once

#include "service/package/slidefile.h"

#include <QImage>
#include <QVector>

class Margins
{
public:
    Margins(const SlideFile& slide, const QImage& bare, const QSizeF& page);

    // Of what begins at `left`: with the same margin at both sides. Beside a bar the deck's own rules, footers and
    // frames tell how much nearer to the page's edge they come. What begins far from it, beside art, ends where the
    // deck's frames do that begin there, too.
    double endFrom(double left) const;

private:
    double m_width;
    double m_bar;                                // at the page's left
    QVector<std::pair<double, double>> m_frames; // from where to where
};
