// A diagram that a recogniser found among plain shapes, and the tags that make its shapes units like those of
// templates.
#pragma once

#include "zenpando/document/units/kbeautifyunitbase.h"

#include <vector>

class _Slide;

struct RecognizedUnit {
    QString unitType;
    QString unitIndex;
    int shapeId = -1;
    QString subType;
};

struct RecognizedDiagram {
    std::vector<std::vector<RecognizedUnit>> groups;
    std::vector<RecognizedUnit> others; // belong to the diagram, but to no group
};

constexpr int recognizedTemplateIndex = 19882022; // stands for "no template"

enum class RecognizedBy { Service, LocalRules };

// What the identification of its slide has made of a shape; null when nothing. Not to be kept past the current call.
RecognizedUnit* recognitionRecord(Shape& shape);
UnitIdentity recognizedIdentity(const RecognizedUnit& unit);

// Takes all old tags off the shapes. Units whose shape is gone are left out; the first failure ends it. Stands inside
// the caller's step.
HRESULT tagRecognizedDiagram(_Slide& slide, const RecognizedDiagram& diagram, RecognizedBy by);
