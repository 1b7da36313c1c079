/*
 * Writes and removes the tags by which a single shape counts as a flash picture or a dynamic
 * number. Shapes that are units of something else are left alone, which S_FALSE tells the caller.
 * Clearing goes by the model tag and so touches only shapes with one of these two models.
 */
#include "zenpando/effects/animation/service/marking_tags.h"

#include "zenpando/effects/animation/engine/dynamic_number_tags.h"

#include "host/document/shape.h"

#include <QStringList>

#include <utility>
#include <vector>

namespace
{

using TagList = std::vector<std::pair<QString, QString>>;

// These strings are both written and compared, so with other values shapes that were marked
// earlier would no longer be recognised.
const QString flashPicture = QStringLiteral("flashPicture");
const QString dynamicNumber = QStringLiteral("dynamicNum");
const QString pictureInItem = QStringLiteral("\u03B6_h_d");
const QString textInItem = QStringLiteral("\u03B6_h_f");

// Titles and parts of diagrams go on being that: without their own tags a diagram would lose an item.
bool isOtherUnit(Shape& shape)
{
    const QString model = shape.tags().value(TagKey::diagramModelType);
    // A shape with one of the two models may be marked again. With another model or none, a unit
    // type that isn't empty protects it.
    return model != flashPicture && model != dynamicNumber && !shape.tags().value(TagKey::unitType).isEmpty();
}

HRESULT addTags(Shape& shape, const TagList& tags)
{
    // Stops at the first failure; tags written before it stay until the caller's step is undone.
    for (const auto& [name, value] : tags)
        if (const HRESULT code = shape.tags().add(name, value); failed(code))
            return code;
    return S_OK;
}

HRESULT removeTags(Shape& shape, const QStringList& names)
{
    for (const QString& name : names)
        if (const HRESULT code = shape.tags().remove(name); failed(code))
            return code;
    return S_OK;
}

} // namespace

HRESULT markFlashPicture(Shape& shape)
{
    if (isOtherUnit(shape))
        return S_FALSE;
    return addTags(shape, {{TagKey::diagramModelType, flashPicture},
                           {TagKey::beautifyFlag, TagKey::beautifyFlagValue},
                           {TagKey::unitType, pictureInItem},
                           {TagKey::flashPictureRate, QStringLiteral("2")}});
}

HRESULT markDynamicNumber(Shape& shape, const QString& index, bool countsUp)
{
    if (isOtherUnit(shape))
        return S_FALSE;
    TagList tags{{TagKey::diagramModelType, dynamicNumber},
                 {TagKey::beautifyFlag, TagKey::beautifyFlagValue},
                 {TagKey::unitType, textInItem},
                 {TagKey::dynamicNumberDiagramType, QStringLiteral("5")},
                 {TagKey::unitIndex, index},
                 {TagKey::dynamicNumberSpeed, QStringLiteral("3")}};
    if (countsUp)
        tags.emplace_back(TagKey::dynamicNumberType, QStringLiteral("1"));
    const HRESULT code = addTags(shape, tags);
    // Start and end of an earlier count must not outlast it. They go only after the new tags are
    // in place.
    return failed(code) ? code : removeTags(shape, {TagKey::dynamicNumberStart, TagKey::dynamicNumberEnd});
}

HRESULT clearAnimationMarks(Shape& shape)
{
    // Read before removal, because the model decides which further tags go and is itself the first
    // to be removed.
    const QString model = shape.tags().value(TagKey::diagramModelType);
    QStringList names{TagKey::diagramModelType, TagKey::beautifyFlag, TagKey::unitType};
    if (model == flashPicture)
        names << TagKey::flashPictureRate;
    else if (model == dynamicNumber)
        names << TagKey::unitIndex << TagKey::dynamicNumberStart << TagKey::dynamicNumberEnd
              << TagKey::dynamicNumberType << TagKey::dynamicNumberDiagramType << TagKey::dynamicNumberBindDuration
              << TagKey::dynamicNumberSpeed;
    else
        return S_FALSE;
    return removeTags(shape, names);
}
