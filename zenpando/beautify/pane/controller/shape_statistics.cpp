/*
 * Finds a unit type for the top-level shapes of a slide and turns shapes with their types into
 * counts that a page can read. collectShapeUnitTypes asks the tags first and then the recognition
 * in force, with shapesReadAsItems settling which untagged shapes are texts. ShapeStatistics::add
 * takes one shape with its type at a time and files it under objects, texts or both, and
 * shapeTypeInfo builds the map from what has gathered so far. Nothing resets the tallies, so each
 * count needs its own ShapeStatistics.
 */
#include "zenpando/beautify/pane/controller/shape_statistics.h"

#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "host/text/textbody.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/prompt_texts.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/textbox/styles/styletags.h"

using namespace BEAUTIFYDOCUMENT;

QSet<int> shapesReadAsItems(const _Slide& slide)
{
    // Stays empty when the recognition is about another slide. Otherwise an id must pass two
    // tests: it belongs to a graphic unit, and it is among the shared shapes of the same reading.
    QSet<int> ids;
    if (!currentRecognition().speaksOf(slide))
        return ids;
    for (const SlideRecUnit& reading : currentRecognition().readings()) {
        const QSet<int> shared = reading.sharedShapes();
        for (const BeautifyUnitExtInfo& unit : reading.units)
            if (isGraphicUnitType(firstPathPart(unit.tags.value(TagKey::unitType))))
                for (const int id : unit.shapeIds)
                    if (shared.contains(id))
                        ids.insert(id);
    }
    return ids;
}

namespace
{

// Pictures that lie over each other are read as one figure, but each can be chosen.
bool isReadWithPicturesOnly(_Slide& slide, const SlideRecContext& recognition, int shapeId)
{
    // A single picture gives false here, so its type comes from the recognition like that of other
    // shapes.
    const BeautifyUnitExtInfo* unit = recognition.currentUnit().unitWithShape(shapeId);
    return unit && unit->shapeIds.size() > 1 && std::ranges::all_of(unit->shapeIds, [&](int id) {
               return isPictureShape(getDrawingShape(slide.shapes().findById(id)));
           });
}

} // namespace

QMap<int, QString> collectShapeUnitTypes(_Slide& slide)
{
    const SlideRecContext& recognition = currentRecognition();
    const QSet<int> lists = shapesReadAsItems(slide);
    QMap<int, QString> types;
    for (Shape* shape : slide.shapes().range()) {
        QString type = shape->tags().value(TagKey::unitType);
        // The order matters: a tag on the shape wins, then the reading as items, and the
        // recognition's own type is asked for only when both have given nothing.
        if (type.isEmpty() && lists.contains(shape->id()))
            type = QStringLiteral("f");
        if (type.isEmpty() && recognition.speaksOf(slide))
            type = isReadWithPicturesOnly(slide, recognition, shape->id())
                       ? QStringLiteral("d")
                       : recognition.tagValueForShape(slide.id(), shape->id(), TagKey::unitType, true);
        // Shapes without a type are left out of the map rather than stored with an empty one.
        if (!type.isEmpty())
            types.insert(shape->id(), type);
    }
    return types;
}

bool isUnitOfType(const QString& unitType, const QString& type)
{
    // For the type "f" both "f" and "h_f" match.
    return unitType == type || unitType == "h_" + type;
}

bool isRealTable(Shape* shape)
{
    int rows = 0;
    int columns = 0;
    return succeeded(getTableSize(shape, &rows, &columns)) && rows >= 2 && columns >= 2;
}

void ShapeStatistics::add(Shape& shape, const QString& unitType)
{
    drawing::AbstractShape* drawn = getDrawingShape(&shape);
    // No return follows, so a picture or table that has a text body can be counted as a text below
    // as well.
    if (isUnitTypeDOrJ(unitType) && isPictureShape(drawn))
        ++m_objects["pic"];
    if (isTableUnitType(unitType))
        ++m_objects["table"];
    const text::TextBody* body = getShapeTextBody(drawn);
    if (!body)
        return;
    const bool isExample = !shapePresetText(&shape).isEmpty() && KBeautifyShapeUnit(&shape).isPresetTextUnchanged();
    // Takes one off the length of the body, and max() keeps a length of 0 from giving -1. A length
    // of 6 gives 5, while unchanged preset text gives 0 whatever its length.
    const int letters = isExample ? 0 : std::max(0, body->length() - 1);
    const QString kind = isUnitOfType(unitType, "f")   ? QStringLiteral("text")
                         : isUnitOfType(unitType, "a") ? QStringLiteral("title")
                         : isUnitOfType(unitType, "b") ? QStringLiteral("subTitle")
                                                       : QString();
    if (kind.isEmpty())
        return;
    QVariantMap info{{"wordNum", letters}};
    if (kind == "text")
        info.insert("textLineCount", countShapeTextLines(drawn));
    // A text with a wordNum of 0 is added too, so an empty title still raises the count of titles.
    m_texts[kind].append(info);
    // One such text is enough to set the mark for its whole kind.
    if (isTextboxBeautifiable(shape))
        m_beautifiable.insert(kind);
}

QVariantMap ShapeStatistics::shapeTypeInfo() const
{
    QVariantMap info;
    for (auto kind = m_objects.begin(); kind != m_objects.end(); ++kind)
        info.insert(kind.key(), QVariantMap{{"count", kind.value()}});
    for (auto kind = m_texts.begin(); kind != m_texts.end(); ++kind)
        info.insert(kind.key(), QVariantMap{{"count", kind->size()},
                                            {"data", kind.value()},
                                            {"canBeautify", m_beautifiable.contains(kind.key())}});
    return info;
}
