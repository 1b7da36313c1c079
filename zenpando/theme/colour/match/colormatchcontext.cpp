/*
 * Reads the JSON record kept in a tag of the shape and gives the new theme colour to those parts
 * whose record names an accent. apply() takes the shape's own look and then that of its text, and
 * for either treats fill, line, effects and 3-D in turn: a copy is read, changed and set back.
 * Colours named by a record pass through applySchemeColorRecord, which decides whether they change
 * and gives them the recorded brightness. Where a level has no fill or line record, an older tag
 * named by look.keys() decides instead. The fill step alone may rewrite the record, when a
 * recorded gradient has become a plain fill.
 */
#include "zenpando/theme/colour/match/colormatchcontext.h"

#include "zenpando/theme/colour/color_values.h"

#include "host/document/threedformat.h"

#include <QJsonDocument>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace theme_color
{

namespace
{

const QString matchValueKey = QStringLiteral("OVO_VQ_DIAGRAM_COLOR_MATCH_VALUE");

enum ColorType : int { ThemeColor = 1, PlainColor = 2 };
enum FillRecordType : int { SolidFill = 1, PatternedFill = 2, GradientFill = 3 };
enum LineRecordType : int { SolidLine = 1, GradientLine = 2 };

QString keyOf(Level level)
{
    return level == Level::Text ? QStringLiteral("text") : QStringLiteral("shape");
}

// A missing or unreadable entry counts as 0. The test for finite values is needed because
// std::clamp lets NaN through; 1.7 becomes 1 and -0.2 becomes 0.
double fractionIn(const QVariantMap& record, const char* key)
{
    const double value = record[key].toDouble();
    return std::isfinite(value) ? std::clamp(value, 0.0, 1.0) : 0;
}

QVariantMap colorRecordFromColor(const Color& color)
{
    // Index 0 stands for no theme colour and falls through to the plain record.
    if (const int index = themeIndexOf(color))
        return {{"colorType", ThemeColor}, {"foreColorIndex", index}, {"brightness", color.brightness()}};
    // name() gives #rrggbb without alpha, so the caller stores the transparency under a key of its
    // own.
    return {{"colorType", PlainColor}, {"rgb", QColor(color.toRgb()).name()}, {"brightness", color.brightness()}};
}

// What stands for a fill's colour: of a gradient its first stop's.
void changeForeColor(Fill& fill, const std::function<void(Color&)>& change)
{
    // Fills of other kinds, such as pictures or none at all, pass through unchanged, which lets
    // callers hand over whatever they find.
    if (fill.kind() == FillType::Solid || fill.kind() == FillType::Pattern) {
        Color color = fill.color();
        change(color);
        fill.setColor(color);
    } else if (fill.kind() == FillType::Gradient && !fill.stops().isEmpty()) {
        QVector<drawing::GradientStop> stops = fill.stops();
        change(stops.first().color);
        fill.setStops(stops);
    }
}

} // namespace

ColorMatchContext::ColorMatchContext(Shape& shape, int themeColorIndex)
    : m_shape(shape)
    , m_matchValue(valueOf(shape))
    , m_themeColorIndex(themeColorIndex)
{
}

QVariantMap ColorMatchContext::valueOf(Shape& shape)
{
    // Broken JSON gives a null document, and a value that is no object converts to an empty map,
    // so neither needs handling of its own.
    return QJsonDocument::fromJson(shape.tags().value(matchValueKey).toUtf8()).toVariant().toMap();
}

void ColorMatchContext::apply()
{
    for (const Level level : {Level::Shape, Level::Text}) {
        const ElementLook look(m_shape, level);
        // A level without a look is passed over as a whole, its 3-D colours included.
        if (look.isNull())
            continue;
        applyFillColorMatch(look);
        applyLineColorMatch(look);
        applyEffectsColorMatch(look);
        applyThreeDColorMatch(level);
    }
}

QVariantMap ColorMatchContext::recordOf(Level level, const char* element) const
{
    // A missing level or element turns into an empty map at either step, so callers need just one
    // isEmpty().
    return m_matchValue[keyOf(level)].toMap().value(element).toMap();
}

void ColorMatchContext::applyFillColorMatch(const ElementLook& look)
{
    const QVariantMap record = recordOf(look.level(), "fill");
    const int type = record["type"].toInt();
    Fill fill = look.fill();
    // The order counts. The older tag decides only if there is no record at all; a record of an
    // unknown type leaves the fill as it is. A gradient record on a solid fill has to be caught
    // before the general gradient case, which does nothing to a fill that isn't a gradient.
    if (record.isEmpty())
        applyLegacyTag(fill, look.keys().fillFore);
    else if (type == SolidFill)
        applySolidColorMatch(fill, record["solid"].toMap());
    else if (type == PatternedFill)
        applyPatternColorMatch(fill, record["patterned"].toMap());
    else if (type == GradientFill && fill.kind() == FillType::Solid)
        convertGradientRecordToSolid(look.level(), fill, record);
    else if (type == GradientFill)
        applyGradientStopsColorMatch(fill, record["gradient"].toList());
    look.setFill(fill);
}

void ColorMatchContext::applyLineColorMatch(const ElementLook& look) const
{
    // Unlike a fill, a line that has become solid keeps its colour under a gradient record, as
    // nothing converts that record here.
    const QVariantMap record = recordOf(look.level(), "line");
    Fill fill = look.lineFill();
    if (record.isEmpty())
        applyLegacyTag(fill, look.keys().lineFore);
    else if (record["type"].toInt() == SolidLine)
        applySolidColorMatch(fill, record["solidLine"].toMap());
    else if (record["type"].toInt() == GradientLine)
        applyGradientStopsColorMatch(fill, record["gradient"].toList());
    look.setLineFill(fill);
}

void ColorMatchContext::applyEffectsColorMatch(const ElementLook& look) const
{
    drawing::Effects effects = look.effects();
    // The colours are reached through pointers into the local effects, null where the shape has no
    // such effect, so nothing shows before setEffects. The recorded transparency is taken only
    // along with the new colour.
    for (const auto& [element, color] : {std::pair("shadow", shadowColorIn(effects)), {"glow", glowColorIn(effects)}})
        if (const QVariantMap record = recordOf(look.level(), element); color && applySchemeColorRecord(*color, record))
            color->setTransparency(fractionIn(record, "transparency"));
    look.setEffects(effects);
}

void ColorMatchContext::applyThreeDColorMatch(Level level) const
{
    const QVariantMap record = recordOf(level, "threeD");
    ThreeDFormat format(m_shape, level == Level::Text ? ThreeDFormat::OfTextFrame : ThreeDFormat::OfShape);
    // Without a record the format isn't read, and the shape's 3-D settings are not written back
    // either. Transparency in these records is not used.
    std::optional<drawing::Shape3D> value = record.isEmpty() ? std::nullopt : format.value();
    if (!value)
        return;
    if (value->depthColor)
        applySchemeColorRecord(*value->depthColor, record["depth"].toMap());
    if (value->contourColor)
        applySchemeColorRecord(*value->contourColor, record["curvedSurface"].toMap());
    format.setValue(*value);
}

bool ColorMatchContext::applySchemeColorRecord(Color& color, const QVariantMap& record) const
{
    // Plain colours and theme colours other than accents are refused. With target 8, a record of
    // index 5 and brightness 0.6 gives theme colour 8 at 0.6. Effects and gradient stops use the
    // answer to decide whether they take the record's other values too.
    if (record["colorType"].toInt() != ThemeColor || !isAccent(record["foreColorIndex"].toInt()))
        return false;
    color = withThemeIndex(color, m_themeColorIndex, record["brightness"].toDouble());
    return true;
}

void ColorMatchContext::applySolidColorMatch(Fill& fill, const QVariantMap& record) const
{
    changeForeColor(fill, [&](Color& color) {
        // Set whatever the colour type is, so a record of a plain colour restores its transparency
        // too. It comes first, as withThemeIndex starts from this colour.
        color.setTransparency(fractionIn(record, "transparency"));
        applySchemeColorRecord(color, record);
    });
}

void ColorMatchContext::applyPatternColorMatch(Fill& fill, const QVariantMap& record) const
{
    // Pattern records hold both colours side by side under prefixed keys, such as foreColorIndex
    // and backColorIndex. This recasts one of them into the form that applySchemeColorRecord
    // reads.
    const auto half = [&](const QString& prefix) {
        return QVariantMap{{"colorType", record[prefix + "ColorType"]},
                           {"foreColorIndex", record[prefix + "ColorIndex"]},
                           {"brightness", record[prefix + "ColorBrightness"]}};
    };
    changeForeColor(fill, [&](Color& color) { applySchemeColorRecord(color, half("fore")); });
    if (Color back = fill.backgroundColor();
        fill.kind() == FillType::Pattern && applySchemeColorRecord(back, half("back")))
        fill.setBackgroundColor(back);
}

void ColorMatchContext::applyGradientStopsColorMatch(Fill& fill, const QVariantList& records) const
{
    if (fill.kind() != FillType::Gradient)
        return;
    QVector<drawing::GradientStop> stops = fill.stops();
    // Stops and records are paired by place as far as both reach: of three stops with two records,
    // the third stays as it is.
    for (int i = 0; i < std::min(stops.size(), records.size()); ++i) {
        if (const QVariantMap record = records[i].toMap(); applySchemeColorRecord(stops[i].color, record)) {
            stops[i].position = fractionIn(record, "pos");
            stops[i].color.setTransparency(fractionIn(record, "transparency"));
        }
    }
    fill.setStops(stops);
}

// The older tags tell only the theme colour, so tints and transparencies stay as they are.
void ColorMatchContext::applyLegacyTag(Fill& fill, const QString& key) const
{
    if (!isAccent(m_shape.tags().value(key).toInt()))
        return;
    // Outside gradients the tag alone decides, and the present colour isn't asked whether it is an
    // accent. In a gradient one tag stands for all stops, so each stop is tested by itself and
    // those in other colours stay.
    if (fill.kind() != FillType::Gradient)
        return changeForeColor(
            fill, [this](Color& color) { color = withThemeIndex(color, m_themeColorIndex, color.brightness()); });
    QVector<drawing::GradientStop> stops = fill.stops();
    for (drawing::GradientStop& stop : stops)
        if (isAccent(themeIndexOf(stop.color)))
            stop.color = withThemeIndex(stop.color, m_themeColorIndex, stop.color.brightness());
    fill.setStops(stops);
}

// The user has made a gradient plain. The record follows, with the colour that it had before this change.
void ColorMatchContext::convertGradientRecordToSolid(Level level, Fill& fill, QVariantMap record)
{
    // take() removes the stops from this copy, so the rewritten record no longer has them. Without
    // a first stop the method leaves before it has changed the fill or the tag.
    const QVariantMap firstStop = record.take("gradient").toList().value(0).toMap();
    if (firstStop.isEmpty())
        return;
    Color color = fill.color();
    bool isNumber = false;
    const double transparency = firstStop["transparency"].toDouble(&isNumber);
    if (isNumber && transparency >= 0 && transparency <= 1)
        color.setTransparency(transparency);

    QVariantMap solid = colorRecordFromColor(color);
    solid["transparency"] = transparency;
    record["solid"] = solid;
    record["type"] = SolidFill;
    // Nested maps are held by value, so the level's map is taken out, changed and put back. The
    // whole value is written, which keeps the records of the other elements and of the other
    // level.
    QVariantMap elements = m_matchValue[keyOf(level)].toMap();
    elements["fill"] = record;
    m_matchValue[keyOf(level)] = elements;
    m_shape.tags().add(matchValueKey,
                       QString::fromUtf8(QJsonDocument::fromVariant(m_matchValue).toJson(QJsonDocument::Compact)));

    // The first stop's record decides here, not the new solid one, so the fill can take the theme
    // colour even if its present colour is no accent.
    applySchemeColorRecord(color, firstStop);
    fill.setColor(color);
}

} // namespace theme_color
