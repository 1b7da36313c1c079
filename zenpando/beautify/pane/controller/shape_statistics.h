// What shapes are to a slide, and how many of each kind there are, as pages want to know it.
#pragma once

#include <QMap>
#include <QSet>
#include <QVariantMap>

class Shape;
class _Slide;

// Ids of the shapes whose paragraphs the recognition in force reads as the items of a diagram.
QSet<int> shapesReadAsItems(const _Slide& slide);
// Of top-level shapes, by their ids: as the tags say, else as the recognition in force does. A shape that holds
// several items is a text.
QMap<int, QString> collectShapeUnitTypes(_Slide& slide);

bool isUnitOfType(const QString& unitType, const QString& type); // itself, or its form inside a pair
bool isRealTable(Shape* shape);                                  // of two rows and two columns at least

class ShapeStatistics
{
public:
    void add(Shape& shape, const QString& unitType);
    // "pic" and "table" with a "count"; "text", "title" and "subTitle" also with "data", and "canBeautify" when one of
    // them can take a text style. Only kinds that were met.
    QVariantMap shapeTypeInfo() const;

private:
    QMap<QString, int> m_objects;
    QMap<QString, QVariantList> m_texts;
    QSet<QString> m_beautifiable;
};
