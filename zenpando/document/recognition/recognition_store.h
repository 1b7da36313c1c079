// The recognition that is in force: features read and change slides by it. There is one for the whole module. Features
// that have a recognition of their own bring it into force for the time of their work.
#pragma once

#include "zenpando/document/recognition/slidereccontext.h"

namespace drawing
{
class AbstractShape;
}

namespace BEAUTIFYDOCUMENT
{

using RecognitionStore = std::shared_ptr<SlideRecContext>;

const SlideRecContext& currentRecognition();                   // one that knows nothing when none is in force
RecognitionStore recognitionStore();                           // null when none is in force
RecognitionStore swapRecognitionStore(RecognitionStore store); // answers the one before; either can be null

// Brings the readings of a service's answer into force and answers the recognition before. Without slide or readings
// none is in force afterwards.
RecognitionStore loadSlideRecData(_Slide* slide, const QJsonArray& readings);

// On the slide that was recognised, at any group depth; null without one.
drawing::AbstractShape* findRecognizedShape(int id);

// Scopes nest. The one before comes back at the end.
class KRecognitionStoreScope
{
public:
    explicit KRecognitionStoreScope(RecognitionStore store);
    ~KRecognitionStoreScope();
    KRecognitionStoreScope(const KRecognitionStoreScope&) = delete;
    KRecognitionStoreScope& operator=(const KRecognitionStoreScope&) = delete;

private:
    RecognitionStore m_previous;
};

} // namespace BEAUTIFYDOCUMENT
