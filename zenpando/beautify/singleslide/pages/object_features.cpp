/*
 * Finds an object on the slide that suits a feature, selects it and opens the feature's pane with
 * parameters from a table. The search tries the selection first and then the whole slide, from
 * front to back, and goes into groups. The feature's number links the parts: it is the row in the
 * table and, but for tables, also the value of what is searched for. Finding nothing doesn't stop
 * the pane from opening.
 */
#include "zenpando/beautify/singleslide/pages/object_features.h"

#include "host/document/shape.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/web/pomra/plugins_and_apps.h"
#include "zenpando/web/utils/host_access.h"

#include <QVariantMap>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// What a search looks for: a feature's objects, of which tables come in two turns.
enum class Wanted { Picture, SmartDiagram, PlainTable, Chart, WordArt, TextBox, EmphasizedTable };

struct Entrance {
    const char* target;
    const char* plugin;
    const char* name;        // as pages know the feature
    const char* entrySuffix; // of "second_entry", which begins with who asks
    const char* function;
};
// Indexed by ObjectFeature, so the order is fixed: Chart is 3 and must stay the fourth row. The
// number of rows is also the limit in isObjectFeature.
constexpr Entrance entrances[] = {
    {"TpPomraPictureProcess", "ovpomrapandopicture", "Picture", "", "picture"},
    {"TpReleatedDiagramV2", "zenpando", "SmartDiagram", "_smartart", ""},
    {"processTableStyle", "ovonlinepandotablestyle", "Table", "_tablestyle", ""},
    {"TpPomraChartProcess", "ovonlinechart", "Chart", "_chart", ""},
    {"TpPomraTextProcessWordArt", "ovonlinefonts", "WordArt", "_wordart", ""},
    {"TpPomraTextProcessTextBox", "ovonlinefonts", "TextBox", "_textbox", ""},
};

// The cast needs both enums to agree in 0 to 5. Table is 2 and is served by two searches;
// EmphasizedTable, 6, stands behind the features' numbers and has none of its own.
std::vector<Wanted> wantedFor(ObjectFeature feature)
{
    if (feature == ObjectFeature::Table)
        return {Wanted::EmphasizedTable, Wanted::PlainTable};
    return {Wanted(int(feature))};
}

// The id is written whatever the result is, so look at the result first.
bool isSmartDiagram(Shape& shape, QString* id = nullptr)
{
    QString type;
    QString key;
    const bool isModel = KSceneBeautifyAssistant::extractModel(&shape, &type, &key);
    if (id)
        *id = key;
    return isModel && SceneModel::isListType(type);
}

bool isWordArt(Shape& shape)
{
    return shape.type() == ShapeType::AutoShape && shape.drawing().isWordArt() && !shape.drawing().hasStyle();
}

bool hasWords(Shape& shape)
{
    bool hasText = false;
    // Text that can't be read counts as none.
    return succeeded(shapeHasNonBlankText(&shape, &hasText)) && hasText;
}

// Diagrams are kept out of pictures, word art and text boxes, so a part of one isn't offered as a
// plain object. The two table cases exclude each other, which lets the caller decide which comes
// first.
bool isWanted(Wanted wanted, Shape& shape)
{
    const ShapeType type = shape.type();
    const IKPomraCore* core = getPomraCore();
    switch (wanted) {
    case Wanted::Picture:
        return type == ShapeType::Picture && !isSmartDiagram(shape);
    case Wanted::SmartDiagram:
        return isSmartDiagram(shape);
    case Wanted::PlainTable:
        return shape.hasTable() == TriTrue && !hasTableEmphasis(&shape);
    case Wanted::EmphasizedTable:
        return hasTableEmphasis(&shape);
    case Wanted::Chart:
        return core && core->isChart(shape);
    case Wanted::WordArt:
        return isWordArt(shape) && !isSmartDiagram(shape);
    case Wanted::TextBox:
        return (type == ShapeType::TextBox || type == ShapeType::AutoShape || type == ShapeType::Placeholder) &&
               hasWords(shape) && !isSmartDiagram(shape);
    }
    return false;
}

// Pictures that were put together are worked on as one.
bool isPictureGroup(Shape& group)
{
    QString type;
    QString id;
    KSceneBeautifyAssistant::extractModel(&group, &type, &id);
    const IKPomraCore* core = getPomraCore();
    // Without the core, only the two model types make a group count as a picture.
    return type == "creativeCrop" || type == "partialZoom" ||
           (core && (core->isResourceShape(group) || core->isPictureSet(group)));
}

// The shape itself, or the foremost member of a group that fits.
Shape* findIn(Wanted wanted, Shape& shape)
{
    // A group is not judged as a whole, except for pictures. With a picture as member 1 and a
    // chart as member 2, a search for a picture refuses member 2 and returns member 1.
    if (shape.type() != ShapeType::Group)
        return isWanted(wanted, shape) ? &shape : nullptr;
    if (wanted == Wanted::Picture && isPictureGroup(shape))
        return &shape;
    const ShapeRange members = shape.groupItems();
    for (int number = members.count(); number >= 1; --number)
        if (Shape* found = findIn(wanted, *members.item(number)))
            return found;
    return nullptr;
}

Shape* findInSelection(Wanted wanted, const ShapeRange& selection)
{
    std::vector<Shape*> shapes = selection.shapes();
    // A selection needn't come in stacking order: positions 2, 7, 4 are tried as 7, 4, 2.
    std::ranges::sort(shapes, std::greater(), [](const Shape* shape) { return shape->zOrderPosition(); });
    for (Shape* shape : shapes)
        if (Shape* found = findIn(wanted, *shape))
            return found;
    return nullptr;
}

Shape* findOnSlide(Wanted wanted)
{
    _Slide* slide = getActiveViewSlide();
    // Without a slide the count is 0 and the loop doesn't run. Hidden shapes are passed over here,
    // but a selected one is taken by findInSelection without this test.
    for (int number = slide ? slide->shapes().count() : 0; number >= 1; --number) {
        Shape* shape = slide->shapes().item(number);
        if (Shape* found = shape->visible() == TriTrue ? findIn(wanted, *shape) : nullptr)
            return found;
    }
    return nullptr;
}

Shape* findShape(KMainWindow* window, ObjectFeature feature)
{
    ShapeRange selection;
    getViewSelectedShapes(window, &selection);
    // Both table searches go through the selection before the slide is looked at: a selected plain
    // table wins over an emphasized one elsewhere on the slide.
    for (const Wanted wanted : wantedFor(feature))
        if (Shape* found = findInSelection(wanted, selection))
            return found;
    for (const Wanted wanted : wantedFor(feature))
        if (Shape* found = findOnSlide(wanted))
            return found;
    return nullptr;
}

QString selectShape(Shape* shape, ObjectFeature feature)
{
    // Cleared even if there is no shape, so an unrelated selection doesn't stay for the pane. A
    // diagram is selected by its id rather than as a shape; for other features the returned id is
    // empty.
    clearActiveSelection();
    QString diagramId;
    if (shape && feature != ObjectFeature::SmartDiagram)
        shape->select();
    else if (shape && isSmartDiagram(*shape, &diagramId) && !diagramId.isEmpty())
        selectInView(diagramId);
    return diagramId;
}

QString pictureProcess(int state)
{
    static const QHash<int, const char*> names{{2, "mask"}, {3, "border"}, {4, "mask"},  {5, "jigsaw"},
                                               {6, "crop"}, {7, "mag"},    {8, "style"}, {9, "filter"}};
    // State 3 gives "proce_pic_border"; a state that isn't in the table gives an empty entry.
    return names.contains(state) ? QStringLiteral("proce_pic_") + names.value(state) : QString();
}

} // namespace

bool isObjectFeature(int number)
{
    return number >= 0 && number < int(std::size(entrances));
}

// Each pane belongs to an add-on of its own, but that of the diagrams: it is the application's.
QStringList supportedObjectFeatures()
{
    QStringList names;
    IKPomraCore* core = getPomraCore();
    if (core && core->featurePane() && core->featurePane()->isAvailable())
        names.append(entrances[int(ObjectFeature::SmartDiagram)].name);
    // The diagrams' row is skipped since it was dealt with above. Word art and text boxes share a
    // plugin, so they are listed together or not at all.
    for (const Entrance& entrance : entrances)
        if (entrance.plugin != QLatin1String("zenpando") && KPomraUtils::isPluginAvailable(entrance.plugin))
            names.append(entrance.name);
    return names;
}

bool isFeatureShapeOnSlide(ObjectFeature feature)
{
    return std::ranges::any_of(wantedFor(feature), [](Wanted wanted) { return findOnSlide(wanted); });
}

bool openObjectFeature(KMainWindow* window, ObjectFeature feature, const QString& from)
{
    IKPomraCore* core = getPomraCore();
    IFeaturePane* pane = core ? core->featurePane() : nullptr;
    // Checked before the selection is touched: a refusal leaves the user's selection as it was.
    if (!window || window->freeState() || !pane)
        return false;
    const QString diagramId = selectShape(findShape(window, feature), feature);
    pane->prepare(window);

    const Entrance& entrance = entrances[int(feature)];
    // For "test" as the asking page a chart gives "test_chart". A picture's entry comes from its
    // state instead, which is asked for after the object has been selected.
    const QString entry =
        feature == ObjectFeature::Picture ? pictureProcess(core->pictureState(window)) : from + entrance.entrySuffix;
    QVariantMap parameters{{"func", "pomra_infeature"},
                           {"first_entry", "object"},
                           {"autoPop", false},
                           {"from", from},
                           {"pluginName", entrance.plugin},
                           {"targetid", entrance.target},
                           {"second_entry", entry},
                           {"second_func", entrance.function}};
    if (!diagramId.isEmpty())
        parameters.insert("diagramId", diagramId);
    return pane->open(window, parameters);
}
