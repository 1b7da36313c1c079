// Counts what is on a slide, for services that match a layout to it.
#pragma once

#include "zenpando/document/shapes/leaf_shapes.h"

#include <QMap>
#include <QString>

class FetchShapesInfoOp : public BEAUTIFYDOCUMENT::EnumLeafShapeOp
{
public:
    int pictureCount() const { return m_pictures; } // small ones left out, unless a template has cut them to its form
    int videoCount() const { return m_videos; }
    const QMap<QString, int>& cropGroupCounts() const { return m_cropGroups; } // such cut pictures by their diagram
    bool hasGraphicUnit() const { return m_hasGraphicUnit; }
    bool hasTableHead() const { return m_hasTableHead; }

    bool visitShape(Shape& shape) override;

private:
    void countPicture(Shape& shape);

    int m_pictures = 0;
    int m_videos = 0;
    QMap<QString, int> m_cropGroups;
    bool m_hasGraphicUnit = false;
    bool m_hasTableHead = false;
};
