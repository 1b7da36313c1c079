/*
 * Two tags decide together: the subtype must be "f" and the decoration targets not empty.
 */
#include "zenpando/document/units/animation_copies.h"

#include "zenpando/document/base/tag_keys.h"

#include "host/document/shape.h"

bool isAnimationCopy(Shape& shape)
{
    return shape.tags().value(TagKey::unitSubType) == QLatin1String("f") &&
           !shape.tags().value(TagKey::decorationTargets).isEmpty();
}
