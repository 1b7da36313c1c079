#include "zenpando/document/description/slide_description.h"

#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/description/look_json.h"
#include "zenpando/document/description/shapejsonexporter.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/units/animation_copies.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include <QJsonArray>

#include <algorithm>

using BEAUTIFYDOCUMENT::LikeShapes;

namespace
{

QJsonObject slideTags(const Tags& tags, bool onlyType)
{
    QJsonObject json;
    for (int i = 0; i < tags.count() && !onlyType; ++i)
        if (!tags.name(i).isEmpty())
            json[tags.name(i)] = tags.value(i);
    if (const QString type = tags.value(TagKey::slideType); !type.isEmpty())
        json[TagKey::slideType] = type;
    return json;
}

} // namespace

QJsonObject backgroundFillJson(const Shape& background)
{
    const drawing::Fill fill = background.fill();
    const FillFormatType type = automationTypeOf(fill);
    QJsonObject json{{"fillType", int(type)}};
    if (type == FillFormatType::Solid)
        json["fillParams"] = QJsonObject{{"foreColor", colorText(background, fill.color(), fill.transparency())}};
    if (type == FillFormatType::Picture) {
        QJsonObject parameters = sourceRectangleJson(fill);
        parameters["trans"] = fill.transparency();
        parameters["tile"] = false; // a tiled one is a texture
        json["fillParams"] = parameters;
    }
    return json;
}

HRESULT buildSlideDescriptionJson(_Presentation* presentation, _Slide* slide, const SlideDescriptionOptions& options,
                                  QJsonObject* out, bool* hasDiagram)
{
    if (!presentation || !slide || slide->isFree() || !out)
        return E_FAIL;
    const int count = presentation->slides().count();

    ShapeJsonExporter::Options each;
    each.isOnLastSlide = slide->index() == count;
    each.maskText = options.maskText;
    each.includeEmptyText = true;
    each.filterDecorations = options.filterDecorations;
    each.keepEmptyParagraphs = options.keepEmptyParagraphs;
    LikeShapes likeShapes;
    QJsonArray shapes;
    bool diagram = false;
    for (Shape* shape : slide->shapes().range()) {
        if (isAnimationCopy(*shape))
            continue;
        ShapeJsonExporter exporter(shape, each);
        QJsonObject json;
        if (failed(exporter.exportSlideShapesJson(&json)))
            continue;
        const LikeCount likes = likeShapes.countFor(*shape);
        json["elsewhere"] = QJsonObject{{"slides", likes.slides}, {"sameText", likes.sameText}};
        shapes.append(json);
        diagram |= exporter.hasDiagram();
    }

    const Shape* shownBackground = slide->background().item(1);
    QJsonObject background = shownBackground ? backgroundFillJson(*shownBackground) : QJsonObject();
    background["displayMasterShapes"] = slide->displayMasterShapes() == TriTrue;
    out->insert("slideCount", count);
    out->insert("slide", QJsonObject{{"name", slide->name()},
                                     {"slideID", slide->id()},
                                     {"slideIndex", slide->index()},
                                     {"tag", slideTags(slide->tags(), options.filterDecorations)},
                                     {"background", background},
                                     {"width", slide->size().width()},
                                     {"height", slide->size().height()},
                                     {"slideLayout", slide->layoutCode()},
                                     {"shapes", shapes}});
    if (!options.allShapesTagged)
        return S_OK;
    out->insert("allShapeHasTag", *options.allShapesTagged);
    out->insert("hasDiagram", diagram);
    if (hasDiagram && diagram)
        *hasDiagram = true;
    return S_OK;
}

bool shapeHasTextlessPicture(Shape& shape)
{
    if (shape.drawing().isGroup()) {
        const ShapeRange members = shape.groupItems();
        return std::any_of(members.begin(), members.end(),
                           [](Shape* member) { return shapeHasTextlessPicture(*member); });
    }
    const KPandoBeautifyUnit unit(&shape);
    return unit.unitText().isEmpty() && unit.fillBlip();
}

bool slideHasTextlessPicture(_Slide& slide)
{
    const ShapeRange shapes = slide.shapes().range();
    return std::any_of(shapes.begin(), shapes.end(), [](Shape* shape) { return shapeHasTextlessPicture(*shape); });
}
