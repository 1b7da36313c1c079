/*
 * Builds the recognition of one slide from its stored readings and works out match infos from it.
 * fromReadings fills the store that the other methods use; without a store there is nothing to
 * select. The recognition in force is borrowed for the work and put back afterwards.
 */
#include "zenpando/beautify/apply/deck/ksliderecognizedata.h"

#include "host/document/slide.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool selectReading(SlideRecContext* store, const char* kind)
{
    for (int i = 0; store && i < store->readings().size(); ++i) {
        if (store->readings()[i].recType != QLatin1String(kind))
            continue;
        store->setCurrentUnit(i);
        return true;
    }
    return false;
}

} // namespace

KSlideRecognizeData KSlideRecognizeData::fromReadings(_Slide& slide, const QJsonArray& readings)
{
    KSlideRecognizeData data;
    // The load puts the new recognition in force and hands back the former one. The export takes
    // what is in force, so it has to stand before the swap.
    RecognitionStore former = loadSlideRecData(&slide, readings);
    KBeautifyOperations::instance().exportSlideRecData(data.slideRecJson);
    data.store = swapRecognitionStore(std::move(former));
    return data;
}

bool KSlideRecognizeData::selectMultiTextDiagramRecord()
{
    return selectReading(store.get(), "multi_text_diagram");
}

bool KSlideRecognizeData::selectTagRecord()
{
    return selectReading(store.get(), "tag");
}

void KSlideRecognizeData::ensureMatchInfos(_Slide& slide, bool dropsCoveringPictures)
{
    // An empty result is not remembered as done: the next call works it out again.
    if (!matchInfos.isEmpty())
        return;
    const KRecognitionStoreScope inForce(store);
    bindStoreToSlide(&slide, store);

    MatchInfoOptions options;
    options.dropsCoveringPictures = dropsCoveringPictures;
    options.shapeTypes = &shapeTypes;
    options.recognizedSlideType = &recognisedName;
    KBeautifyOperations::instance().buildSlideMatchInfo(slide, matchInfos, options);
}

void bindStoreToSlide(_Slide* slide, const RecognitionStore& store)
{
    if (slide && store && !slide->isFree())
        store->setSlide(slide->id(), &slide->presentation());
}
