/*
 * Reads the state and the tags of a slide to tell whether it is shown and whether it is already
 * laid out in full.
 */
#include "zenpando/document/slides/slide_tests.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/document/base/tag_keys.h"

#include <QSet>

// A slide that is gone isn't asked for its transition.
bool isSlideVisible(const _Slide& slide)
{
    return !slide.isFree() && slide.transition().hidden == 0;
}

// Type and index must both have underscores or both have none: "l_h_f" goes with "1_2_1", not with
// "1". A tagged slide without shapes passes.
bool isCompletelyBeautifiedSlide(_Slide& slide)
{
    if (slide.tags().value(TagKey::slideType).isEmpty())
        return false;
    QSet<QString> seen;
    for (Shape* shape : slide.shapes().range()) {
        const Tags& tags = shape->tags();
        const QString type = tags.value(TagKey::unitType);
        const QString index = tags.value(TagKey::unitIndex);
        const QString key = type + QLatin1Char('%') + index;
        if (type.isEmpty() || index.isEmpty() || tags.value(TagKey::beautifyFlag) != TagKey::beautifyFlagValue ||
            type.contains(QLatin1Char('_')) != index.contains(QLatin1Char('_')) || seen.contains(key))
            return false;
        seen.insert(key);
    }
    return true;
}
