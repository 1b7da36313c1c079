// The kind of a slide and the tags of its shapes, read once: they are asked for again and again while the slide
// changes.
#pragma once

#include <QMap>
#include <QString>

#include <vector>

class Shape;
class _Slide;

struct ShapeTagSnapshot {
    int id = -1;
    QMap<QString, QString> tags;
    bool inGroup = false;

    QString tag(const QString& name) const { return tags.value(name); } // empty when there is none
};

class SlideTagSnapshot
{
public:
    explicit SlideTagSnapshot(_Slide& slide);

    ShapeTagSnapshot* findShapeSnapshot(int id); // the last one with this id; null without one

    QString slideType;
    std::vector<ShapeTagSnapshot> shapes; // from the back; members in place of their groups
};
