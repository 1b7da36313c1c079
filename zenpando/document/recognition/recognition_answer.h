// The JSON in which recognition services say what the shapes of a slide are.
#pragma once

#include "zenpando/document/recognition/slidereccontext.h"

class QJsonArray;
class QJsonObject;

struct SlideRecUnitInfo {
    QString slideType;
    SlideRecUnit unit;
};

// One reading of the slide. Shapes that are told in a broken way are left out; what is missing has its default.
// The slide's texts tell how the outlines are built, and which bullets they have where the service didn't say it.
SlideRecUnitInfo parseRecognizedSlideShapes(const QJsonObject& reading, _Slide& slide);
// The quick way: only what the reading itself says, without outlines, groups and kinds of text.
SlideRecUnitInfo parseRecognizedSlideShapes(const QJsonObject& reading);

// [start, end, level] or [start, end, level, {...}]. Missing numbers are -1.
BeautifyTextRange parseTextRange(const QJsonArray& range);
