/*
 * Keeps one shared pointer to the recognition in force, which starts as null. Reads go through it,
 * and changes go through one swap that hands back the pointer before, so that a caller or a scope
 * can restore it.
 */
#include "zenpando/document/recognition/recognition_store.h"

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/slide.h"

#include <QJsonArray>

#include <utility>

namespace BEAUTIFYDOCUMENT
{

namespace
{

RecognitionStore& storeInForce()
{
    static RecognitionStore store;
    return store;
}

} // namespace

// Don't keep the reference across a swap, which may release the last owner of the context.
const SlideRecContext& currentRecognition()
{
    static const SlideRecContext nothing;
    return storeInForce() ? *storeInForce() : nothing;
}

RecognitionStore recognitionStore()
{
    return storeInForce();
}

RecognitionStore swapRecognitionStore(RecognitionStore store)
{
    return std::exchange(storeInForce(), std::move(store));
}

RecognitionStore loadSlideRecData(_Slide* slide, const QJsonArray& readings)
{
    RecognitionStore store;
    if (slide && !readings.isEmpty()) {
        store = std::make_shared<SlideRecContext>();
        // Loaded before the swap, so the former recognition stays in force meanwhile.
        store->loadShapes(*slide, readings);
    }
    return swapRecognitionStore(std::move(store));
}

drawing::AbstractShape* findRecognizedShape(int id)
{
    _Slide* slide = currentRecognition().slide();
    return slide ? getDrawingShape(slide->shapes().findById(id)) : nullptr;
}

KRecognitionStoreScope::KRecognitionStoreScope(RecognitionStore store)
    : m_previous(swapRecognitionStore(std::move(store)))
{
}

KRecognitionStoreScope::~KRecognitionStoreScope()
{
    swapRecognitionStore(std::move(m_previous));
}

} // namespace BEAUTIFYDOCUMENT
