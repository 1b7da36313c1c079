// The recognition of one slide among many, and what features work out from it once. Its store is in force only while
// they work on that slide: see KRecognitionStoreScope.
#pragma once

#include "zenpando/document/recognition/recognition_store.h"

#include <QJsonObject>
#include <QRectF>
#include <QVariantList>

#include <map>

class QJsonArray;

struct KSlideRecognizeData {
    // The recognition in force stays as it is. Without readings there is no store.
    static KSlideRecognizeData fromReadings(_Slide& slide, const QJsonArray& readings);

    // The first reading of the kind becomes the current one. False without one: nothing changes.
    bool selectMultiTextDiagramRecord();
    bool selectTagRecord();

    // Fills the three members below it, the first time only. The slide may be a working copy of the recognised one.
    void ensureMatchInfos(_Slide& slide, bool dropsCoveringPictures);
    QVariantList matchInfos;
    QMap<int, QString> shapeTypes;
    QString recognisedName;

    BEAUTIFYDOCUMENT::RecognitionStore store;
    QJsonObject slideRecJson;                // as match requests carry it
    QVariantList requestedFeatures;          // "smartlayout", "collage", "beautitable"
    QRectF contentRect;                      // points; the same for all slides of a run that tidies them
    QMap<QString, QJsonObject> matchResults; // what the service found for it, by what was asked for
};

using SlideRecognitions = std::map<int, KSlideRecognizeData>; // by the slides' positions, from 0

// The store speaks of this slide from now on: a copy of the recognised one, whose shapes have the same ids.
void bindStoreToSlide(_Slide* slide, const BEAUTIFYDOCUMENT::RecognitionStore& store);
