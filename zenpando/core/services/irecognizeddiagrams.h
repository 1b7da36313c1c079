// What document/ needs of the diagrams that were found among the plain shapes of slides. Their keeper stands further
// up and hands itself in while it lives; else recognizedDiagrams() is null, and only tags count.
#pragma once

#include <QtGlobal>

struct RecognizedUnit;

class IRecognizedDiagrams
{
public:
    virtual ~IRecognizedDiagrams() = default;

    // Null for a shape of no such diagram. Not to be kept past the current call.
    virtual RecognizedUnit* findRecognizedShape(quint32 docId, int slideId, int shapeId) = 0;
};

IRecognizedDiagrams* recognizedDiagrams();
void setRecognizedDiagrams(IRecognizedDiagrams* diagrams); // null takes it back
