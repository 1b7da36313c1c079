/*
 * Puts placed pictures behind the windows of a cached design. The static arranger hands
 * cropCreatively to the CreativeCrop feature, and from there each chosen picture goes to
 * CreativeCropAlgorithm::run with its slide and the design's path.
 */
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/beautify/apply/layout/placed_objects.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/picture/creativecrop/creativecropalgorithm.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

HRESULT cropCreatively(const PlacedObjects& objects, const FeatureResult& features, ShapeRange::Look)
{
    const FeatureResult::CreativeCropInfo& crop = *features.creativeCrop;
    _Slide* slide = objects.shapes.empty() ? nullptr : querySlideInterface(objects.shapes.front());
    if (!slide || !isInTemplateCache(crop.path))
        return S_FALSE;
    // A picId is looked up by tag on the whole slide, not among the placed objects. If no shape
    // carries it, nothing is cropped, as the loop below has shapes only without an id.
    if (Shape* named =
            crop.picId.isEmpty() ? nullptr : findShapeByTagValue(slide, TagKey::creativeCropPictureId, crop.picId))
        CreativeCropAlgorithm::run(*slide, *named, named->frame(), crop.path);
    // Several share the place.
    for (Shape* shape : crop.picId.isEmpty() ? objects.shapes : std::vector<Shape*>())
        CreativeCropAlgorithm::run(*slide, *shape, objects.shapes.size() == 1 ? objects.place : shape->frame(),
                                   crop.path);
    return S_OK;
}

const PlacedObjectsArranger arranger(ArrangingFeature::CreativeCrop, cropCreatively);

} // namespace
