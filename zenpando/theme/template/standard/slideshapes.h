// The shapes of a slide in the order in which they are asked to be its title, subtitle or body: those without text,
// then the larger ones, then those in front.
#pragma once

#include <QRectF>
#include <QString>

#include <vector>

class Shape;
class _Slide;

namespace theme_template
{

class SlideShapes
{
public:
    struct Entry {
        Shape* shape;
        bool hasText;
        QRectF rect; // around the text, when there is one
        int zOrder;
    };

    explicit SlideShapes(_Slide& slide);

    const std::vector<Entry>& entries() const { return m_entries; }
    // Without a subtype any will do. Null when there is none.
    Shape* findUnitShape(const QString& unitType, const QString& unitSubtype = {}) const;
    // Of several the one that leads their row, though a longer one may follow it.
    Shape* findTitle() const;
    void renumberUnit(Shape& chosen, const QString& unitType) const; // it becomes the first of its type

private:
    std::vector<Entry> m_entries;
};

} // namespace theme_template
