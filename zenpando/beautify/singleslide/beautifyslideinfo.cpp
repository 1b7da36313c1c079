/*
 * Takes a snapshot of the current slide and its presentation as JSON, and tells whether two
 * snapshots differ in what matters. Loading sorts the shapes by id, because the comparison walks
 * two lists side by side like a merge. It does so twice, once for objects such as charts and
 * pictures and once for words, and goes down into groups by two functions that call each other.
 * Positions are not compared.
 */
#include "zenpando/beautify/singleslide/beautifyslideinfo.h"

#include "host/document/presentation.h"
#include "host/shell/widgets/kskin.h"
#include "zenpando/beautify/singleslide/template_ids.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/description/slide_description.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/document/designs/theme_info.h"
#include "zenpando/document/slides/view_access.h"

#include <algorithm>
#include <array>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int ChartShape = 103;

// Chooses what one pass of compareShapes looks at; the other kind of difference is left to the
// other pass.
enum class Compare { Objects, Texts };

QJsonArray toArray(const QList<int>& ids)
{
    QJsonArray array;
    for (const int id : ids)
        array.append(id);
    return array;
}

int idOf(const QJsonObject& shape)
{
    return shape["shapeID"].toInt();
}

QJsonArray sortedSlideShapes(const QJsonObject& description)
{
    const QJsonArray shapes = description["slide"]["shapes"].toArray();
    std::vector<QJsonValue> sorted(shapes.begin(), shapes.end());
    // A shape without an id counts as 0. The stable sort keeps shapes with equal ids in the order
    // of the description.
    std::ranges::stable_sort(sorted, {}, [](const QJsonValue& shape) { return shape["shapeID"].toInt(); });
    QJsonArray result;
    for (const QJsonValue& shape : sorted)
        result.append(shape);
    return result;
}

bool hasText(const QJsonObject& shape)
{
    const QJsonArray runs = shape["text"].toArray();
    return std::any_of(runs.begin(), runs.end(), [](const QJsonValue& run) { return run["charCount"].toInt() > 0; });
}

bool sameText(const QJsonObject& a, const QJsonObject& b)
{
    const QJsonArray left = a["text"].toArray(), right = b["text"].toArray();
    // With both ends given, a different number of runs is a difference too. The same words cut
    // into other runs, "ab" against "a" and "b", are therefore not the same text.
    return std::equal(
        left.begin(), left.end(), right.begin(), right.end(), [](const QJsonValue& x, const QJsonValue& y) {
            return x["charCount"].toInt() == y["charCount"].toInt() && x["data"].toString() == y["data"].toString();
        });
}

bool sameObject(const QJsonObject& a, const QJsonObject& b)
{
    // Lengths come from computed doubles, so tiny relative differences are let through.
    const auto sameLength = [&](const char* side) {
        const double x = a[side].toDouble(), y = b[side].toDouble();
        return x == y || qFuzzyCompare(x, y);
    };
    // A range that is missing on both sides compares as equal, so shapes without one are judged by
    // their size alone.
    return sameLength("width") && sameLength("height") && a["cellRange"] == b["cellRange"] &&
           a["chartRange"] == b["chartRange"];
}

// Charts, diagrams, tables, pictures, media.
std::array<int, 5> countShapeKinds(const QJsonArray& shapes)
{
    std::array<int, 5> counts{};
    for (const QJsonValue& value : shapes) {
        const QJsonObject shape = value.toObject();
        if (shape["hasChart"].toBool())
            ++counts[0];
        else if (shape["hasSmartArt"].toBool())
            ++counts[1];
        else if (shape["hasTable"].toBool())
            ++counts[2];
        else if (shape["shapeType"].toInt() == ChartShape)
            ++counts[0];

        // Stands apart from the chain above, so a shape with a chart and a picture counts in both
        // places.
        if (shape.contains("picture"))
            ++counts[3];
        else if (shape.contains("mediaType"))
            ++counts[4];
    }
    return counts;
}

// Decides whether a shape that exists on one side only is a change. A group is one in both passes,
// while a lone text box counts only in the pass for words, and only if it has characters.
bool matters(const QJsonObject& shape, Compare mode)
{
    return shape.contains("group") ||
           (mode == Compare::Objects ? BeautifySlideInfo::isObjectShape(shape) : hasText(shape));
}

bool sameShape(const QJsonObject& a, const QJsonObject& b, Compare mode);

// Shapes are paired by their ids, which ascend in both lists.
bool compareShapes(const QJsonArray& a, const QJsonArray& b, Compare mode)
{
    int i = 0, j = 0;
    while (i < a.size() || j < b.size()) {
        // Reading past the end gives an empty object with the id 0, so ids are trusted only
        // together with the checks of i and j.
        const QJsonObject left = a.at(i).toObject(), right = b.at(j).toObject();
        if (i < a.size() && j < b.size() && idOf(left) == idOf(right)) {
            if (!sameShape(left, right, mode))
                return false;
            ++i;
            ++j;
            continue;
        }
        // The smaller id has no partner, as later ids in the other list are greater. With ids 2, 5
        // and 2, 3, 5 the 3 stands alone; if it has no content, only j moves on and the 5s are
        // paired.
        const bool isLeftAlone = j == b.size() || (i < a.size() && idOf(left) < idOf(right));
        if (matters(isLeftAlone ? left : right, mode))
            return false;
        ++(isLeftAlone ? i : j);
    }
    return true;
}

bool sameShape(const QJsonObject& a, const QJsonObject& b, Compare mode)
{
    if (a.contains("group"))
        return b.contains("group") && compareShapes(a["group"].toArray(), b["group"].toArray(), mode);
    // Only the left shape is asked for its kind; a change of kind among the slide's own shapes
    // shows in the counts that sameShapes compares first.
    if (mode == Compare::Objects)
        return !BeautifySlideInfo::isObjectShape(a) || sameObject(a, b);
    // Words inside charts, tables and other objects are not compared.
    return BeautifySlideInfo::isObjectShape(a) || sameText(a, b);
}

} // namespace

void BeautifySlideInfo::load()
{
    _Presentation* presentation = getActivePresentation();
    _Slide* slide = getActiveViewSlide();
    // Returns before any member is touched, so an earlier snapshot and its flag survive.
    if (!presentation || !slide)
        return;
    m_isUpToDate = true;
    m_key = getActiveViewKey();
    m_info = buildPresentationInfo();
    SlideDescriptionOptions options;
    options.maskText = false; // or no new word would be seen that is as long as the old one
    QJsonObject description;
    buildSlideDescriptionJson(presentation, slide, options, &description);
    m_shapes = sortedSlideShapes(description);
}

bool BeautifySlideInfo::equals(const BeautifySlideInfo& other) const
{
    // The cheap comparisons stand first, and the shapes are walked only when key and info agree.
    return m_key == other.m_key && m_info == other.m_info && sameShapes(m_shapes, other.m_shapes) &&
           compareShapes(m_shapes, other.m_shapes, Compare::Texts);
}

bool BeautifySlideInfo::hasObjectShape() const
{
    return std::any_of(m_shapes.begin(), m_shapes.end(),
                       [](const QJsonValue& shape) { return isObjectShape(shape.toObject()); });
}

bool BeautifySlideInfo::isObjectShape(const QJsonObject& shape)
{
    return shape["hasChart"].toBool() || shape["hasSmartArt"].toBool() || shape["hasTable"].toBool() ||
           shape.contains("picture") || shape.contains("mediaType") || shape["shapeType"].toInt() == ChartShape;
}

bool BeautifySlideInfo::sameShapes(const QJsonArray& a, const QJsonArray& b)
{
    // The counts find what sizes can't: a chart replaced by a table with the same id, width and
    // height passes sameObject, but changes two counts.
    return countShapeKinds(a) == countShapeKinds(b) && compareShapes(a, b, Compare::Objects);
}

// BeautifySlideInfo::equals compares this whole object, so a new field here also makes slides
// count as changed when its value differs. That already holds for theme and skin.
QJsonObject buildPresentationInfo()
{
    const ThemeInfo theme = getPresentationThemeInfo();
    const int background = currentViewBackgroundStyleNumber();
    const UsedTemplates used = collectTemplateIds(getActivePresentation(), nullptr);
    // A background number of 0 is reported as mode 1; other numbers pass unchanged.
    QJsonObject info{
        {"themeInfo", QJsonObject{{"colorSchemes", QJsonArray::fromStringList(theme.colors)},
                                  {"fontInfos", QJsonObject::fromVariantMap(theme.fonts)},
                                  {"isCustomFont", theme.isCustomFont},
                                  {"themeFontName", theme.fontSchemeName}}},
        {"backGroundStyle", QJsonObject{{"mode", background == 0 ? 1 : background}}},
        {"id", QJsonObject{{"slideIds", toArray(used.slideIds)}, {"masterIds", toArray(used.masterIds)}}},
        {"skinInfo", QJsonObject{{"skinName", KDrawHelper::getCurrentSkinNameFromTheme()},
                                 {"isDarkSkin", KDrawHelper::isDarkSkin()}}},
    };
    // The size is left out when it is not valid. Fractions are cut off, so 960.5 becomes 960.
    if (const QSizeF size = getOwnerSlideSize(getActiveViewSlide()); size.isValid())
        info.insert("slideSize", QJsonObject{{"width", int(size.width())}, {"height", int(size.height())}});
    return info;
}
