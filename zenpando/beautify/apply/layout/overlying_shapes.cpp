/*
 * Carries the tie between a shape and the one it lies on through a layout apply, in tags that hold
 * the background's id, both frames and the front's stacking position. Tagging comes first, while
 * the old frames still stand. The tags can then be copied from a unit to its new place, and
 * restoring finds the pairs by tag, fits each front to its background's new frame, mends the
 * stacking and strips the tags. A step that fails returns its code at once.
 */
#include "zenpando/beautify/apply/layout/overlying_shapes.h"

#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString backgroundId = QStringLiteral("OVO_VQ_TAG_Backgroup_Id");
const QString backgroundFrame = QStringLiteral("OVO_VQ_TAG_Backgroup_Size");
const QString frontFrame = QStringLiteral("OVO_VQ_TAG_Front_Size");
const QString frontPosition = QStringLiteral("OVO_VQ_TAG_Zoder_Position");
const QString allTags[] = {backgroundId, backgroundFrame, frontFrame, frontPosition};

QString rectToJson(const QRectF& rect)
{
    const QJsonObject json{
        {"left", rect.left()}, {"top", rect.top()}, {"width", rect.width()}, {"height", rect.height()}};
    return QString::fromUtf8(QJsonDocument(json).toJson(QJsonDocument::Compact));
}

// Text that is no JSON object gives a rectangle of zeros, which follow() takes as nothing
// remembered.
QRectF rectFromJson(const QString& text)
{
    const QJsonObject json = QJsonDocument::fromJson(text.toUtf8()).object();
    return {json["left"].toDouble(), json["top"].toDouble(), json["width"].toDouble(), json["height"].toDouble()};
}

// Both shapes get the same id as a tag, and by that they are matched later, whatever id the shapes
// have by then.
HRESULT tagPair(Shape& front, Shape& background)
{
    const QString id = QString::number(background.id());
    const std::tuple<Shape&, QString, QString> tags[] = {
        {front, backgroundId, id},
        {front, frontFrame, rectToJson(front.frame())},
        {front, frontPosition, QString::number(front.zOrderPosition())},
        {background, backgroundId, id},
        {background, backgroundFrame, rectToJson(background.frame())}};
    for (const auto& [shape, name, value] : tags)
        if (const HRESULT code = shape.tags().add(name, value); failed(code))
            return code;
    return S_OK;
}

HRESULT follow(Shape& front, Shape& background)
{
    const QRectF own = rectFromJson(front.tags().value(frontFrame));
    const QRectF before = rectFromJson(background.tags().value(backgroundFrame));
    // A background carries its own id too, so it comes up as its own front and is passed over.
    // Empty frames give no scale to map by.
    if (&front == &background || own.isEmpty() || before.isEmpty() || background.frame().isEmpty())
        return S_OK;
    // If the background went from 100 by 100 at 0, 0 to 200 by 200 at 50, 50, a front of 20 by 20
    // at 10, 10 becomes 40 by 40 at 70, 70.
    const HRESULT code = front.setFrame(mapRectBetweenFrames(own, background.frame(), before));
    // A front that is above its background already keeps its position, however many shapes lie
    // between them.
    if (failed(code) || front.zOrderPosition() > background.zOrderPosition())
        return code;
    return front.setZOrderPosition(background.zOrderPosition());
}

} // namespace

HRESULT tagOverlyingPairs(_Slide& slide)
{
    const QVector<SlideRecUnit>& readings = currentRecognition().readings();
    // Only the first reading of this type counts. Having none is no failure.
    const auto groups = std::find_if(readings.begin(), readings.end(),
                                     [](const SlideRecUnit& one) { return one.recType == QLatin1String("group"); });
    if (groups == readings.end())
        return S_OK;
    for (const BeautifyUnitExtInfo& unit : groups->units) {
        // The key is the id of the front, the value that of its background. A pair is passed over
        // when either isn't found.
        for (auto pair = unit.groupMap.begin(); pair != unit.groupMap.end(); ++pair) {
            Shape* front = slide.shapes().findById(pair.key());
            Shape* background = slide.shapes().findById(pair.value());
            if (const HRESULT code = front && background ? tagPair(*front, *background) : S_OK; failed(code))
                return code;
        }
    }
    return S_OK;
}

HRESULT copyOverlyingTags(KPandoBeautifyUnit& place, const KPandoBeautifyUnit& unit)
{
    // Tags that are empty on the unit aren't written, so they don't blank what the place has.
    for (const QString& name : allTags)
        if (const QString value = unit.tagValue(name); !value.isEmpty())
            if (const HRESULT code = place.setTag(name, value); failed(code))
                return code;
    return S_OK;
}

HRESULT restoreOverlyingPairs(_Slide& slide)
{
    std::vector<Shape*> shapes = slide.shapes().range().shapes();
    QHash<QString, Shape*> backgrounds;
    // Only backgrounds have this frame tag. Of two with the same id the later one in the range
    // wins.
    for (Shape* shape : shapes)
        if (shape->tags().contains(backgroundFrame))
            backgrounds.insert(shape->tags().value(backgroundId), shape);

    // Each comes to lie just above its background, so the highest goes first.
    std::stable_sort(shapes.begin(), shapes.end(), [](Shape* a, Shape* b) {
        // Of fronts that were at 7 and 5 over one background, 7 goes first and 5 then slips in
        // beneath it.
        return a->tags().value(frontPosition).toInt() > b->tags().value(frontPosition).toInt();
    });
    for (Shape* shape : shapes)
        if (Shape* background = backgrounds.value(shape->tags().value(backgroundId)))
            if (const HRESULT code = follow(*shape, *background); failed(code))
                return code;

    // Only now, as every front reads the old frame from its background's tags.
    for (Shape* shape : shapes)
        for (const QString& name : allTags)
            if (const HRESULT code = shape->tags().remove(name); failed(code))
                return code;
    return S_OK;
}
