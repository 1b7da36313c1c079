/*
 * Calls the function entered for the feature of each group of placed objects, in the state's
 * order. An arranger enters its own address when constructed, so it must outlive every apply.
 * Features without an arranger are passed over; a failure ends the loop.
 */
#include "zenpando/beautify/apply/layout/placed_objects.h"

#include "zenpando/core/keyeditems.h"

namespace
{

QString keyOf(ArrangingFeature feature)
{
    return QString::number(int(feature));
}

} // namespace

PlacedObjectsArranger::PlacedObjectsArranger(ArrangingFeature feature, Arrange arrange)
    : arrange(arrange)
{
    KeyedItems<PlacedObjectsArranger>::enter(keyOf(feature).toLatin1(), this);
}

HRESULT arrangePlacedObjects(const ApplyState& state)
{
    for (const PlacedObjects& objects : state.placedObjects)
        if (const auto* arranger = KeyedItems<PlacedObjectsArranger>::find(keyOf(objects.feature)))
            if (const HRESULT code = arranger->arrange(objects, *state.features, state.look); failed(code))
                return code;
    return S_OK;
}
