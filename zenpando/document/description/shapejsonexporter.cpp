#include "zenpando/document/description/shapejsonexporter.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/charts/chartmodel.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/description/look_json.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/embedded_objects.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int soundMedia = 2;

bool isObject(ShapeType type)
{
    return type == ShapeType::EmbeddedObject || type == ShapeType::LinkedObject || type == ShapeType::Control;
}

// A placeholder that waits for its content, or a shape whose example text the user hasn't replaced yet.
bool isEmptyPlaceholder(Shape& shape)
{
    if (shape.type() == ShapeType::Placeholder) {
        if (!shape.programId().isEmpty() || !shape.picture().isNull())
            return false;
        if (shape.hasTextFrame() == TriTrue && shape.textFrame().textRange().text().isEmpty())
            return true;
    }
    QString text;
    if (shape.type() != ShapeType::Group)
        getShapeText(&shape, &text);
    return text.isEmpty() && !KBeautifyShapeUnit(&shape).presetText().isEmpty();
}

// Empty when the values don't fit the names: then the chart can't be told from its description.
QJsonObject chartJson(Shape& shape)
{
    const package::Part* part = chart::partOf(shape);
    if (!part)
        return {};
    const chart::Model model = chart::Model::read(*part);
    std::vector<const chart::Series*> all;
    for (const chart::Group& group : model.groups)
        for (const chart::Series& series : group.series)
            all.push_back(&series);
    if (all.empty())
        return {};
    const auto most = std::max_element(all.begin(), all.end(), [](const chart::Series* a, const chart::Series* b) {
        return a->categories.size() < b->categories.size();
    });
    const QStringList categories = (*most)->categories;

    const QString only = KBeautifyShapeUnit(&shape).tagValue(TagKey::chartMajorSeries);
    QStringList names;
    for (size_t i = 0; i < all.size(); ++i) {
        if (!only.isEmpty() && only.toInt() != int(i))
            continue;
        if (all[i]->values.empty() || int(all[i]->values.size()) != categories.size())
            return {};
        names += all[i]->name;
    }
    if (names.isEmpty())
        return {};
    const QString title = model.title ? model.title->lines.join(QLatin1Char(' ')).simplified() : QString();
    return {{"chartTitle", title},
            {"content", QJsonObject{{"seriesName", QJsonArray::fromStringList(names)},
                                    {"seriesCount", names.size()},
                                    {"cateName", QJsonArray::fromStringList(categories)},
                                    {"cateCount", categories.size()}}}};
}

} // namespace

ShapeJsonExporter::ShapeJsonExporter(Shape* shape, const Options& options)
    : m_shape(shape)
    , m_options(options)
{
}

HRESULT ShapeJsonExporter::exportSlideShapesJson(QJsonObject* out, int minParagraphs)
{
    if (!m_shape || m_shape->isFree() || (m_options.filterDecorations && isTextlessShape(m_shape)))
        return E_FAIL;
    QJsonObject json = common(*m_shape);
    json["isEmptyPlaceholder"] = isEmptyPlaceholder(*m_shape);
    if (m_shape->hasTable() == TriTrue)
        if (const QJsonArray cells = cellRanges(*m_shape); !cells.isEmpty())
            json["cellRange"] = cells;
    if (m_shape->hasChart() == TriTrue)
        if (const QJsonObject chart = chartJson(*m_shape); !chart.isEmpty())
            json["chartRange"] = chart;

    if (m_shape->drawing().isGroup()) {
        if (const QJsonArray members = groupMembers(); !members.isEmpty())
            json["group"] = members;
    } else if (m_shape->type() == ShapeType::Media) {
        const int media = m_shape->drawing().mediaType();
        if (m_options.filterDecorations && media == soundMedia)
            return E_FAIL;
        if (m_shape->drawing().hasMedia())
            json["mediaType"] = media;
    } else {
        if (!exportContent(*m_shape, json, minParagraphs))
            return E_FAIL;
        if (json.contains("text"))
            json["paraCount"] = json["text"].toArray().size();
    }
    *out = json;
    return S_OK;
}

// What shapes and members of groups have in common.
QJsonObject ShapeJsonExporter::common(Shape& shape)
{
    QJsonObject json{{"shapeID", shape.id()},
                     {"left", double(shape.left())},
                     {"top", double(shape.top())},
                     {"width", double(shape.width())},
                     {"height", double(shape.height())},
                     {"rotation", double(shape.rotation())},
                     {"zOrder", shape.zOrderPosition()},
                     {"shapeType", int(shape.type())},
                     {"hasChart", shape.hasChart() == TriTrue},
                     {"hasTable", shape.hasTable() == TriTrue},
                     {"hasSmartArt", shape.hasSmartArt() == TriTrue},
                     {"tag", tagsOf(shape)},
                     {"background", exportFillAndLine(shape)}};
    if (shape.hasTextFrame() == TriTrue)
        json["textAttribute"] = textAttribute(shape.textFrame());
    return json;
}

QJsonObject ShapeJsonExporter::tagsOf(Shape& shape)
{
    static const QStringList unitTags = {TagKey::unitId,      TagKey::unitType,        TagKey::unitIndex,
                                         TagKey::unitSubType, TagKey::unitTextSubType, TagKey::unitPresetText};
    const Tags& tags = shape.tags();
    QJsonObject json;
    for (int i = 0; i < tags.count(); ++i) {
        const QString name = tags.name(i), value = tags.value(i);
        if (m_options.filterDecorations ? unitTags.contains(name) && !value.isEmpty() : !name.isEmpty())
            json[name] = value;
    }
    if (const auto type = m_options.unitTypes.find(shape.id()); type != m_options.unitTypes.end())
        json[TagKey::unitType] = *type;

    const QStringList path = json.value(TagKey::unitType).toString().split(QLatin1Char('_'));
    m_hasDiagram |= std::any_of(path.begin(), path.end(), isGraphicUnitType);
    return json;
}

// All at one level, also those of inner groups.
QJsonArray ShapeJsonExporter::groupMembers()
{
    QJsonArray members;
    for (drawing::AbstractShape* drawn : collectGroupChildren(*m_shape->drawing().asGroup(), Collect::Leaves)) {
        Shape& member = drawn->api();
        if (member.type() == ShapeType::Line || (m_options.filterDecorations && isTextlessShape(&member)))
            continue;
        QJsonObject json = common(member);
        if (exportContent(member, json, -1))
            members.append(json);
    }
    return members;
}

// Picture, embedded object or text. False when the shape is to be left out.
bool ShapeJsonExporter::exportContent(Shape& shape, QJsonObject& json, int minParagraphs) const
{
    const ShapeType type = shape.type();
    const bool isPlaceholder = type == ShapeType::Placeholder;
    if (type == ShapeType::Picture || type == ShapeType::VectorPicture) {
        json["picture"] = exportPictureCrop(shape);
        return true;
    }
    if (isPlaceholder)
        json["placeholderType"] = shape.placeholderType();
    if (isPlaceholder || isObject(type)) {
        if (exportObject(shape, json))
            return true;
        if (!isPlaceholder)
            return false;
        if (!shape.picture().isNull()) {
            json["picture"] = exportPictureCrop(shape);
            return true;
        }
    }
    QJsonArray text;
    if (succeeded(exportText(shape, &text, minParagraphs, {}, Measure::OnPage)) && !text.isEmpty())
        json["text"] = text;
    return true;
}

bool ShapeJsonExporter::exportObject(const Shape& shape, QJsonObject& json) const
{
    const QString program = shape.programId();
    if (program.isEmpty() || (m_options.filterDecorations && !isKnownObjectProgram(program)))
        return false;
    json["oleFormat"] = QJsonObject{{"progID", program}, {"classType", objectClass(shape)}};
    return true;
}

QJsonArray ShapeJsonExporter::cellRanges(Shape& shape) const
{
    const Table* table = shape.table();
    QJsonArray ranges;
    for (int row = 1; table && row <= table->rowCount(); ++row)
        for (int column = 1; column <= table->columnCount(); ++column) {
            const CellBlock area = table->mergeArea(row, column);
            const Shape* cell = table->cell(row, column);
            const bool isFirst = area.firstRow == row - 1 && area.firstColumn == column - 1;
            if (!isFirst || !cell || (cell->textFrame().hasText() != TriTrue && !m_options.includeEmptyText))
                continue;
            ranges.append(QJsonObject{{"rowBegin", area.firstRow},
                                      {"rowEnd", area.endRow - 1},
                                      {"colBegin", area.firstColumn},
                                      {"colEnd", area.endColumn - 1},
                                      {"text", cellParagraphs(shape, cell->textFrame().textRange().text())}});
        }
    return ranges;
}
