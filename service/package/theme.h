// The colours and fonts in force on a slide, and how well one colour can be read on another.
#pragma once

#include "service/package/slidefile.h"

#include <QColor>
#include <QHash>
#include <QStringList>

class Theme
{
public:
    Theme() = default;
    explicit Theme(const SlideFile& file);

    // Of the colour element in a fill, a gradient stop or a style's reference; invalid when there is none.
    QColor colorIn(const pugi::xml_node& holder) const;
    QColor color(const QString& ink) const; // as `colorMarkup` takes it
    // Of a shape's or a cell's properties; of a gradient the middle. Invalid when nothing is said, clear for no fill.
    QColor fillIn(const pugi::xml_node& properties) const;
    QColor fillOf(const pugi::xml_node& shape) const; // also by its style
    QString face(const QString& name) const;          // "+mn-lt" is looked up, other names stay

    static const QStringList& schemeNames(); // "dk1" ... "folHlink"
    QStringList scheme() const;              // "#rrggbb", in that order
    bool isDark() const { return color("bg1").lightness() < color("tx1").lightness(); }

private:
    QHash<QString, QColor> m_colors;
    QHash<QString, QString> m_faces;
};

constexpr double readableContrast = 4.5;
constexpr double visibleContrast = 3; // enough for large letters

// In points, on a page of usual size.
constexpr double contrastFor(double letters, bool areBold)
{
    return letters >= (areBold ? 18 : 24) ? visibleContrast : readableContrast;
}

double contrast(const QColor& one, const QColor& other); // from 1 to 21
double chroma(const QColor& color);                      // how colourful it is: 0 to 1
double hueDistance(double one, double other);            // of degrees: 0 to 180
int hueDistance(const QColor& one, const QColor& other);
QColor over(const QColor& top, const QColor& ground); // what is seen through a colour that isn't opaque
// The colour, made only as much darker or lighter as it takes.
QColor shadeFor(const QColor& color, const QColor& ground, double wanted = readableContrast);
