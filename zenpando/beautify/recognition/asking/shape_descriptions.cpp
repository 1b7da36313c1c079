#include "zenpando/beautify/recognition/asking/shape_descriptions.h"

#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/description/shapejsonexporter.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/animation_copies.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/document/units/unit_tags.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

namespace beautify_ai_recognize
{

namespace
{

using Scale = ShapeJsonExporter::Scale;
using Renaming = std::initializer_list<std::pair<const char*, const char*>>;

std::optional<Scale> scaleOf(const SlideBase& page, const QSize& imageSize)
{
    const QSizeF size = page.size();
    if (size.isEmpty())
        return {};
    return Scale{float(imageSize.width() / size.width()), float(imageSize.height() / size.height())};
}

void copyRenamed(const QJsonObject& from, QJsonObject& to, Renaming names)
{
    for (const auto& [own, sent] : names)
        if (const auto value = from.find(QLatin1String(own)); value != from.end())
            to.insert(QLatin1String(sent), *value);
}

enum class Form { Slides, OneText };

QJsonObject convertRunJson(const QJsonObject& run, Form form)
{
    QJsonObject sent;
    copyRenamed(run, sent,
                {{"bold", "bold"},
                 {"fillForeRGB", "fill_fore_rgb"},
                 {"fontSize", "font_size"},
                 {"italic", "italic"},
                 {"length", "length"},
                 {"name", "name"},
                 {"start", "start"},
                 {"underLine", "under_line"}});
    if (form == Form::Slides)
        copyRenamed(run, sent, {{"highlightRGB", "highlight_rgb"}, {"lineForeRGB", "line_fore_rgb"}});
    return sent;
}

QJsonObject convertParagraphJson(const QJsonObject& paragraph, Form form)
{
    QJsonObject sent;
    copyRenamed(paragraph, sent,
                {{"left", "left"},
                 {"top", "top"},
                 {"width", "width"},
                 {"height", "height"},
                 {"charCount", "char_count"},
                 {"data", "data"},
                 {"indentDistance", "indent_distance"},
                 {"firstLineIndent", "first_line_indent"},
                 {"bulletType", "bullet_type"},
                 {"bulletStyle", "bullet_style"}});
    if (form == Form::OneText)
        copyRenamed(paragraph, sent, {{"outLine", "outline"}});
    QJsonArray runs;
    for (const QJsonValue run : paragraph["font"].toArray())
        runs.append(convertRunJson(run.toObject(), form));
    sent["font"] = runs;
    return sent;
}

QJsonArray exportParagraphs(Shape& shape, Scale scale, Form form)
{
    QJsonArray exported, sent;
    ShapeJsonExporter(&shape, {.maskText = false, .rawText = true}).exportShapeText(&exported, -1, scale);
    for (const QJsonValue paragraph : qAsConst(exported))
        if (form == Form::Slides || !paragraph["data"].toString().trimmed().isEmpty())
            sent.append(convertParagraphJson(paragraph.toObject(), form));
    return sent;
}

QJsonObject describeFrame(const Shape& shape, const QRectF& box, ShapeType type, int pageIndex, Scale scale)
{
    return {{"slide_index", pageIndex},
            {"left", scale.x * box.left()},
            {"top", scale.y * box.top()},
            {"width", scale.x * box.width()},
            {"height", scale.y * box.height()},
            {"shape_type", int(type)},
            {"from_slide", shape.isPlaceholder() ? "layout" : "slide"}};
}

// A placeholder for any object is told as what it holds.
ShapeType refinedType(const Shape& shape)
{
    if (PlaceholderType(shape.placeholderType()) != PlaceholderType::Object)
        return shape.type();
    const drawing::AbstractShape& drawn = shape.drawing();
    if (drawn.hasChart())
        return ShapeType::Chart;
    if (drawn.hasTable())
        return ShapeType::Table;
    return drawn.isPicture() ? ShapeType::Picture : shape.type();
}

QJsonObject describeShape(Shape& shape, int pageIndex, Scale scale)
{
    const ShapeType type = refinedType(shape);
    QJsonObject json = describeFrame(shape, turnedFrame(shape), type, pageIndex, scale);
    if (shape.type() == ShapeType::Placeholder)
        json["placeholder_type"] = shape.placeholderType();
    json["is_formula"] = isEquationObject(shape);
    json["is_logo"] = isLogoShape(shape);
    json["z-index"] = std::max(0, shape.zOrderPosition());

    QString words;
    getShapeText(&shape, &words, true);
    if (words.trimmed().isEmpty() && type != ShapeType::Placeholder)
        return json;
    if (const QJsonArray paragraphs = exportParagraphs(shape, scale, Form::Slides); !paragraphs.isEmpty())
        json["text"] = paragraphs;
    return json;
}

// What a picture of one slide can't show.
void describeSurroundings(Shape& shape, const _Slide& slide, LikeShapes& likeShapes, QJsonObject& json)
{
    const LikeCount likes = likeShapes.countFor(shape);
    json["elsewhere"] = QJsonObject{{"slides", likes.slides}, {"same_text", likes.sameText}};
    json["slide_layout"] = slide.layoutCode();
}

int indexOf(const SlideBase& page)
{
    if (const auto* slide = dynamic_cast<const _Slide*>(&page))
        return slide->index();
    const auto* layout = dynamic_cast<const CustomLayout*>(&page);
    return layout ? layout->index() : 0;
}

void collectVisibleLeaves(const ShapeRange& shapes, std::vector<Shape*>& leaves)
{
    for (Shape* shape : shapes) {
        if (shape->visible() != TriTrue || isAnimationCopy(*shape))
            continue;
        if (shape->type() == ShapeType::Group)
            collectVisibleLeaves(shape->groupItems(), leaves);
        else
            leaves.push_back(shape);
    }
}

} // namespace

HRESULT buildSlidesShapeJson(const QSize& imageSize, const std::vector<SlideBase*>& pages, QJsonArray* out)
{
    QJsonArray described;
    LikeShapes likeShapes;
    for (SlideBase* page : pages) {
        const std::optional<Scale> scale = page ? scaleOf(*page, imageSize) : std::nullopt;
        if (!scale)
            return E_FAIL;
        const int index = indexOf(*page);
        const auto* slide = dynamic_cast<const _Slide*>(page);
        QJsonArray shapes;
        for (Shape* shape : visibleLeafShapes(*page)) {
            if (isShapeExcludedFromRecognition(shape))
                continue;
            QJsonObject json = describeShape(*shape, index, *scale);
            if (slide)
                describeSurroundings(*shape, *slide, likeShapes, json);
            shapes.append(json);
        }
        described.append(shapes);
    }
    *out = described;
    return S_OK;
}

HRESULT buildTextShapeJson(Shape* shape, const QPointF& offset, QJsonArray* out)
{
    if (!shape || shape->isFree() || !out)
        return E_INVALIDARG;
    const std::optional<Scale> scale = scaleOf(shape->page(), textImageSize);
    QString words;
    if (!scale || shape->visible() != TriTrue || shape->type() == ShapeType::Group || shape->frame().isEmpty() ||
        failed(getShapeText(shape, &words)) || words.trimmed().isEmpty())
        return E_FAIL;

    QJsonArray paragraphs;
    for (const QJsonValue exported : exportParagraphs(*shape, *scale, Form::OneText)) {
        QJsonObject paragraph = exported.toObject();
        for (const char* across : {"left", "indent_distance"})
            paragraph[QLatin1String(across)] = exported[QLatin1String(across)].toDouble() - offset.x() * scale->x;
        paragraph["top"] = exported["top"].toDouble() - offset.y() * scale->y;
        paragraphs.append(paragraph);
    }
    if (paragraphs.isEmpty())
        return E_FAIL;
    QJsonObject json = describeFrame(*shape, shape->frame().translated(-offset), shape->type(), 1, *scale);
    json["text"] = paragraphs;
    *out = {};
    out->append(QJsonArray{json});
    return S_OK;
}

bool isShapeExcludedFromRecognition(Shape* shape)
{
    if (!shape)
        return true;
    if (shape->type() == ShapeType::Table)
        return hasTableEmphasis(shape);
    const IKPomraCore* core = getPomraCore();
    return core && core->isResourceShape(*shape) && KBeautifyShapeUnit(shape).unitType() != QLatin1String("d");
}

bool isEquationObject(const Shape& shape)
{
    return shape.drawing().isEquation() || shape.programId() == QLatin1String("Equation.TVEE3");
}

bool isLogoShape(Shape& shape)
{
    const QString letter = KBeautifyShapeUnit(&shape).unitTypeLetter();
    return letter == u'j' || letter == u'k';
}

std::vector<Shape*> visibleLeafShapes(SlideBase& page)
{
    std::vector<Shape*> leaves;
    collectVisibleLeaves(page.shapes().range(), leaves);
    return leaves;
}

QRectF turnedFrame(const Shape& shape)
{
    const QRectF frame = shape.frame();
    return rotatedRectBounds(frame, shape.rotation(), frame.center());
}

} // namespace beautify_ai_recognize
