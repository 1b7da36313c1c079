/*
 * Works out which model a slide or shape stands for, as a type and an id. A slide is judged first
 * by its kind, then by the selection, then by its shapes; groups are searched through their
 * members. Marked shapes are skipped in these searches, so marking a slide before something is
 * added to it lets the new shapes alone be found. The marks are one set of ids shared by all
 * callers, and marking a slide replaces the former ones.
 */
#include "zenpando/document/slides/kscenebeautifyassistant.h"

#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/kxpicturepowermixer.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kpandorecognizedunit.h"
#include "zenpando/document/units/model_types.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/document/units/unit_tags.h"

#include "host/document/shape.h"

#include <QSet>

#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

QSet<int>& markedShapes()
{
    static QSet<int> ids;
    return ids;
}

const QString countingNumber = QStringLiteral("dynamicNum"); // a text that counts; it has no page of its own

struct Model {
    QString type;
    QString id;
    bool isSpecial = false; // nothing that follows can matter more
};

// Declared ahead because modelAmong and modelOf call each other for groups.
std::optional<Model> modelOf(Shape& shape);

template<typename Shapes>
std::optional<Model> modelAmong(const Shapes& shapes)
{
    std::optional<Model> found;
    for (Shape* shape : shapes) {
        if (KSceneBeautifyAssistant::isShapeMarked(shape))
            continue;
        // The last model found wins, except that a counting number does not displace an earlier
        // one. A normal shape followed by a number gives the normal shape, and a number alone
        // gives the number.
        if (std::optional<Model> model = modelOf(*shape); model && (!found || model->type != countingNumber))
            found = std::move(model);
        if (found && found->isSpecial)
            break;
    }
    return found;
}

std::optional<Model> modelOf(Shape& shape)
{
    if (isGroupApiShape(&shape))
        return modelAmong(shape.groupItems());

    drawing::AbstractShape* drawn = getDrawingShape(&shape);
    const KPandoRecognizedUnit unit(&shape);
    const auto special = [](const QString& type, const QString& id) {
        return Model{type, type + QLatin1Char('_') + id, true};
    };
    // The order of the checks matters: these tags and the media cover go before the unit key, so a
    // shape that has both is reported as special. A placing tag of 7 gives the id
    // placingPicture_7.
    if (const QString placing = unit.tagValue(TagKey::placingPicture); !placing.isEmpty())
        return special(QStringLiteral("placingPicture"), placing);
    if (const QString table = unit.tagValue(TagKey::tableBeautify); !table.isEmpty() && unit.isTableShape()) {
        // Ends the search for this shape instead of going on to its unit key.
        if (isOnlineTableStyleAvailable()) // the tables belong to that add-on then
            return {};
        return special(QStringLiteral("smartTable"), table);
    }
    if (isMediaCoverShape(&shape))
        return special(QStringLiteral("mediaCover"), QString::number(shape.id()));

    const QString key = unitKey(unit);
    if (key.isEmpty())
        return {};
    const DiagramType kind = diagramTypeOfShape(drawn);
    // A timeline item without a scene model goes on to the checks below.
    if (const SceneModel* model = kind == DiagramType::TimelineItem ? SceneModel::ofTags(unit) : nullptr)
        return Model{model->type, key, true};
    if (kind == DiagramType::NumberDiagram)
        return Model{QStringLiteral("numdgm"), key, true};
    const QString type = shapeModelType(drawn);
    // A shape that has a key but no valid model type is still reported, as normal.
    return Model{type == QLatin1String("invalid model type") ? QStringLiteral("normal") : type, key,
                 kind == DiagramType::Combination && type != countingNumber};
}

bool write(const std::optional<Model>& model, QString* type, QString* id)
{
    // Both results are written or neither, so after false the caller's strings are as before.
    if (!model || model->type.isEmpty() || !type || !id)
        return false;
    *type = model->type;
    *id = model->id;
    return true;
}

} // namespace

void KSceneBeautifyAssistant::markSlideShape()
{
    markSlideShape(getCurrentSlide());
}

void KSceneBeautifyAssistant::markSlideShape(_Slide* slide)
{
    // Done before the check for null, so a missing slide still clears the old marks.
    clearShapeMark();
    if (!slide)
        return;
    // Leaves are marked, not their groups. A group whose members are all marked still yields
    // nothing, since modelAmong skips each of them.
    for (drawing::AbstractShape* shape : collectSlideShapes(slide->shapes(), Collect::Leaves))
        markedShapes().insert(getApiShape(shape)->id());
}

void KSceneBeautifyAssistant::clearShapeMark()
{
    markedShapes().clear();
}

bool KSceneBeautifyAssistant::isShapeMarked(const Shape* shape)
{
    return shape && markedShapes().contains(shape->id());
}

KSceneBeautifyAssistant::SceneSlideType KSceneBeautifyAssistant::getSceneSlideType(_Slide* slide)
{
    if (!slide)
        return OtherSlide;
    // A title slide with the subtype defaultBlank is no cover, but its type tag can still make it
    // one of the other kinds.
    if (isTitleSlide(slide) && slide->tags().value(TagKey::slideSubtype) != QLatin1String("defaultBlank"))
        return Cover;
    const QString type = slide->tags().value(TagKey::slideType);
    if (type == QLatin1String("sectionTitle"))
        return SectionTitle;
    return type == QLatin1String("endPage") ? EndPage : OtherSlide;
}

bool KSceneBeautifyAssistant::extractModel(Shape* shape, QString* type, QString* id)
{
    // A mark on the shape itself is not looked at here, while marked members of a group are
    // skipped.
    return shape && write(modelOf(*shape), type, id);
}

bool KSceneBeautifyAssistant::extractModel(_Slide* slide, QString* type, QString* id)
{
    if (!slide || !type || !id)
        return false;
    // Indexed by SceneSlideType, so the order has to match that of the enumeration.
    static const char* const slideModels[] = {"", "cover", "sectionTitle", "endPage"};
    // Covers, section titles and end pages are answered here, whatever is selected on them. The id
    // joins the slide's id and its template index, as in 256-3.
    if (const SceneSlideType kind = getSceneSlideType(slide); kind != OtherSlide) {
        *type = QLatin1String(slideModels[kind]);
        *id = QStringLiteral("%1-%2").arg(slide->id()).arg(slide->tags().value(TagKey::templateIndex));
        return true;
    }
    // What is selected comes first, but only for models that have pages of their own.
    if (const std::optional<Model> selected = modelAmong(getSelectionShapeRange()); selected && selected->isSpecial)
        return write(selected, type, id);
    return write(modelAmong(slide->shapes().range()), type, id);
}

bool KSceneBeautifyAssistant::extractModel(QString* type, QString* id)
{
    return extractModel(getCurrentSlide(), type, id);
}

bool ZenPandoInterface::extractModel(_Presentation&, _Slide& slide, QString* type, QString* id)
{
    return KSceneBeautifyAssistant::extractModel(&slide, type, id);
}

QString ZenPandoInterface::diagramOf(Shape& shape)
{
    QString type;
    QString key;
    // Just keys with an asterisk pass; for other shapes the result is an empty string.
    return KSceneBeautifyAssistant::extractModel(&shape, &type, &key) && key.contains(QLatin1Char('*')) ? key
                                                                                                        : QString();
}

bool KxPicturePowerMixer::extractModel(_Slide& slide, QString* type, QString* id)
{
    return KSceneBeautifyAssistant::extractModel(&slide, type, id);
}
