// The user's pictures and tables that a feature of the service's answer arranges, once they stand on the template's
// slide. The feature brings the function, with a static item beside it:
//
//     const PlacedObjectsArranger arranger(ArrangingFeature::Collage, arrangeCollage);
#pragma once

#include "zenpando/beautify/apply/applystate.h"

class PlacedObjectsArranger
{
public:
    // What fails leaves its picture or table as it is. A failure that is returned ends the apply.
    using Arrange = HRESULT (*)(const PlacedObjects& objects, const FeatureResult& features, ShapeRange::Look look);

    PlacedObjectsArranger(ArrangingFeature feature, Arrange arrange);

    const Arrange arrange;
};

HRESULT arrangePlacedObjects(const ApplyState& state);
