// What a recognition service said of one slide. It can read a slide in several ways; each reading says which shapes
// are which units. Features pick the reading that they work with.
#pragma once

#include "zenpando/document/recognition/beautifyunitextinfo.h"

#include <QSet>
#include <QStringList>

#include <memory>

class QJsonArray;
class _Presentation;
class _Slide;

struct SlideRecUnit {
    int index = -1; // its place in the answer
    int priority = -1;
    int layoutType = -1;
    QVector<BeautifyUnitExtInfo> units;
    QString recType; // "normal", "old", "group", "multi_text_diagram", "tag", "figures", "whole"
    int textUneven = 0;

    // Shapes of which several units have a part each.
    QSet<int> sharedShapes() const;
    const BeautifyUnitExtInfo* unitWithShape(int shapeId) const; // the first one; null without one
};

class SlideRecContext
{
public:
    // Adds the readings of an answer to those that are there. From now on the object speaks of this slide.
    void loadShapes(_Slide& slide, const QJsonArray& readings);

    // Says which slide the readings speak of, as when they are to hold for a copy of it. Without presentation the
    // slide is known by its id alone.
    void setSlide(int slideId, _Presentation* presentation);
    void reset(bool keepsNormalUnit); // forgets everything, or all readings but the normal one

    _Presentation* presentation() const;      // null when it is closed
    int slideId() const { return m_slideId; } // -1 without one
    _Slide* slide() const;                    // null when it is gone
    bool speaksOf(const _Slide& slide) const; // slides of other documents can have the same id
    const QVector<SlideRecUnit>& readings() const { return m_readings; }
    void setReadings(const QVector<SlideRecUnit>& readings); // slide and slide type stay

    void setCurrentUnit(int index); // the first one for an index that there isn't
    const SlideRecUnit& currentUnit() const;
    int currentIndex() const { return m_currentIndex; }

    // Of a unit of the slide with this id; empty when the recognition is of another slide.
    bool hasShapeInCurrentUnit(int slideId, int shapeId) const;
    QString tagValueForShape(int slideId, int shapeId, const QString& key, bool fromNormalUnit) const;
    QStringList tagValuesForShape(int slideId, int shapeId, const QString& key) const; // of all readings with the shape
    QString slideType(int slideId) const;

private:
    bool isOf(int slideId) const { return slideId != -1 && slideId == m_slideId; }

    _Presentation* m_presentation = nullptr;
    std::weak_ptr<const void> m_presentationLife;
    int m_slideId = -1;
    int m_currentIndex = 0;
    int m_normalIndex = -1;
    QString m_slideType;
    QVector<SlideRecUnit> m_readings;
};
