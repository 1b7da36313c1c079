/*
 * Puts the user's pictures into the place that a design keeps for a collage. arrangeCollage
 * gathers the pictures, copies what the features say of this entry's collage into a
 * CollageTemplate and leaves the layout to applyPlacingFromTemplate. The constant at the end hands
 * arrangeCollage over for the collage feature during static initialisation.
 */
#include "zenpando/beautify/apply/layout/placed_objects.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/picture/collage/template_collage.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// In the order that the entry names them.
std::vector<Shape*> picturesOf(const PlacedObjects& objects, const FeatureResult::CollageInfo& collage)
{
    std::vector<Shape*> pictures;
    const auto add = [&](Shape* shape) {
        if (shape && !shape->isFree() && shape->drawing().isPicture() &&
            std::find(pictures.begin(), pictures.end(), shape) == pictures.end())
            pictures.push_back(shape);
    };
    // Paired pictures come first because the frame indexes count in this order. The second loop
    // adds the rest, and add drops null, freed, repeated and non-picture shapes.
    for (const auto& [user, place] : collage.pairs)
        add(objects.byUserUnit.value(user));
    for (Shape* shape : objects.shapes)
        add(shape);
    return pictures;
}

HRESULT arrangeCollage(const PlacedObjects& objects, const FeatureResult& features, ShapeRange::Look)
{
    const FeatureResult::CollageInfo& collage = features.collages[objects.entry];
    std::vector<Shape*> pictures = picturesOf(objects, collage);
    // One picture makes no collage: slide stays null and nothing is changed.
    _Slide* slide = pictures.size() > 1 ? querySlideInterface(pictures.front()) : nullptr;
    if (!slide)
        return S_FALSE;
    CollageTemplate design{collage.mode == FeatureResult::CollageInfo::Full,
                           collage.schemeCode,
                           objects.place,
                           collage.canvas,
                           collage.frames,
                           collage.frameIndexes,
                           true};
    // Indexes that don't match the number of pictures give way to 0, 1, 2 and so on, since
    // applyPlacingFromTemplate turns down an order of another length.
    if (size_t(design.order.size()) != pictures.size()) {
        design.order.resize(int(pictures.size()));
        std::iota(design.order.begin(), design.order.end(), 0);
    }
    return applyPlacingFromTemplate(*slide, design, pictures);
}

const PlacedObjectsArranger arranger(ArrangingFeature::Collage, arrangeCollage);

} // namespace
