/*
 * Turns the colours of a diagram's shapes into theme colours. changeDiagramUnitColor chooses the
 * route: text only, covers only, a stored colour match, shape by shape, or DiagramColorWorker. The
 * worker reads the leading colour of each section before it changes anything, gives the sections
 * theme indexes in turn, and then recolours the shapes. Roles found in one section are kept under
 * a key and can be played again in later ones, so the order of sections matters.
 */
#include "zenpando/theme/colour/engine/unit_colors.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/layoutkinds.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/theme/colour/engine/color_variants.h"
#include "zenpando/theme/colour/engine/updatethemecolor.h"
#include "zenpando/theme/colour/match/diagramcolorconfig.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QScopedValueRollback>

#include <algorithm>

using BEAUTIFYDOCUMENT::unitTypeOf;

namespace theme_color
{

namespace
{

// A hue of 0 means no colour was found. The bounds then tell two cases apart: valid ones belong to
// a section led by a grey shape, null ones to a section where no shape could lead.
struct SectionColor {
    QRgb hue = 0;
    QRectF bounds; // of the shape that gave the colour; null when none did
    // The sections get theirs from assignIndexes. The shapes outside them go straight from
    // sectionColorOf to changeSection and so keep Accent1.
    int assignedIndex = Accent1;
    bool isFaint = false;
    bool isGrey = false; // beside others in colours
};

// What a shape became; those that play the same part in later sections do alike.
struct ElementRole {
    int fillIndex = NoThemeColor;
    int textIndex = NoThemeColor;
    // True if the index was the section's own, which then has to change with the section. A head
    // in Accent1 in the first section becomes Accent2 in a section of Accent2, while its Light1
    // text stays Light1.
    bool fillFollowsSection = false;
    bool textFollowsSection = false;
};

bool takesPart(const Shape& shape)
{
    using enum ShapeType;
    constexpr ShapeType types[] = {AutoShape, Freeform, Placeholder, TextBox, VectorPicture};
    return std::ranges::count(types, shape.type()) > 0 && isPlainShape(shape);
}

// Neither size nor colour is in the key. When two shapes of the first section share one, the role
// of the later shape replaces that of the earlier.
QString roleKeyOf(Shape& shape)
{
    const Tags& tags = shape.tags();
    return QStringList{unitTypeOf(shape), tags.value(TagKey::unitSubType),
                       BEAUTIFYDOCUMENT::lastPathPart(tags.value(TagKey::unitIndex)),
                       QString::number(int(shape.type())), QString::number(int(automationTypeOf(shape.fill())))}
        .join(u'_');
}

double areaOf(const QRectF& rectangle)
{
    return rectangle.width() * rectangle.height();
}

// Sections take theme colours in turn, those of one colour, or in shades of it, the same.
class DiagramColorWorker
{
public:
    explicit DiagramColorWorker(ChangeThemeColorContext& context)
        : m_context(context)
        , m_defaultTextIndex(context.schemeColors.isDarkBackground() ? Background1 : Text1)
    {
    }

    void recolour(const DiagramUnit& diagram)
    {
        // Has to run first: it reads the fills before they change and hueMap.themeIndexes before
        // the map is replaced.
        const std::vector<SectionColor> colors = assignIndexes(diagram.sections);
        // Kept aside for changeEdge, since the context's own map is a fresh one from the next line
        // until this method ends.
        m_slideHues = m_context.hueMap.hueToIndex;
        const QScopedValueRollback scope(m_context.hueMap, HueColorMap());
        changeSection(diagram.shapes, sectionColorOf(diagram.shapes), false);
        // Roles of the shapes outside the sections would otherwise be played by shapes of the
        // second section that happen to have the same key.
        m_roleTable.clear();
        // playRole does not ask staysGrey, so a role found in a coloured section would colour a
        // grey one. One grey section is enough to have the roles found anew in all of them.
        const bool areOfOneKind = std::ranges::none_of(colors, &SectionColor::isGrey);
        for (size_t i = 0; i < colors.size(); ++i)
            changeSection(diagram.sections[i], colors[i], i > 0 && areOfOneKind);
    }

private:
    QRgb hueOf(const Shape& shape) const { return dominantFillColor(m_context.schemeColors, shape.fill()).rgba; }

    // A grey card below a coloured badge, or a grey head beside a coloured one: in colours they would say something
    // else. White paper would glare.
    bool staysGrey(const Shape& shape, const SectionColor& section) const
    {
        // With a blue section hue, a grey card stays grey. In a diagram that is grey throughout,
        // the card takes the section's index, unless its picked colour is opaque white.
        return (section.hue != 0 || section.isGrey || colorPickedFor(shape) == 0xFFFFFFFF) && hueOf(shape) == 0;
    }

    SectionColor sectionColorOf(const ShapeList& shapes) const
    {
        Shape* largest = nullptr;
        Shape* largestGrey = nullptr;
        Shape* largestColored = nullptr;
        const auto compete = [](Shape*& best, Shape* shape) {
            if (!best || areaOf(readShapeBounds(*shape)) > areaOf(readShapeBounds(*best)))
                best = shape;
        };
        for (Shape* shape : shapes) {
            const FillSummary summary(shape->fill());
            if (takesPart(*shape) && summary.hasColors())
                compete(hueOf(*shape) == 0 ? largestGrey : largestColored, shape);
            else if (takesPart(*shape) && summary.fillKind == FillFormatType::None)
                compete(largest, shape);
        }
        // A coloured shape goes before the grey ones whatever its size: an orange badge of 40 by
        // 40 leads a section with a grey card of 200 by 100.
        if (const Shape* filled = largestColored ? largestColored : largestGrey)
            return {.hue = hueOf(*filled),
                    .bounds = readShapeBounds(*filled),
                    .isFaint = isFaintTint(colorPickedFor(*filled).value_or(0))};
        // Without a filled shape to lead, the letters of the largest unfilled one may do so, but
        // only in an accent colour. Other text gives a SectionColor with null bounds.
        const std::optional<drawing::Fill> text = largest ? ShapeFillAgent(*largest).getTextFill() : std::nullopt;
        const ColorData color = text ? dominantFillColor(m_context.schemeColors, *text) : ColorData();
        return isAccent(color.themeIndex) ? SectionColor{color.rgba, readShapeBounds(*largest)} : SectionColor();
    }

    std::vector<SectionColor> assignIndexes(const std::vector<ShapeList>& sections) const
    {
        std::vector<SectionColor> colors;
        for (const ShapeList& section : sections)
            colors.push_back(sectionColorOf(section));
        QVector<QRgb> leading, hues;
        for (const SectionColor& color : colors) {
            QRgb hue = color.hue;
            // A grey section borrows the hue of the first coloured one it goes on in. Only the
            // list of leading hues gets it; the section's own hue stays 0, so staysGrey does not
            // hold its grey shapes back.
            for (size_t other = 0; other < sections.size() && hue == 0; ++other)
                if (goesOnIn(sections[other], colors[other], color))
                    hue = colors[other].hue;
            leading.append(hue);
            // Each family of hues takes one turn, in order of first appearance. A grey section
            // with bounds can take a turn too, with hue 0; one without bounds adds none.
            if (color.bounds.isValid() &&
                std::ranges::none_of(hues, [&](QRgb one) { return one == hue || areOfOneFamily(one, hue); }))
                hues.append(hue);
        }
        const QVector<int>& asked = m_context.hueMap.themeIndexes;
        const QVector<int>& indexes = asked.isEmpty() ? accentOrder() : asked;
        const bool hasColors = std::ranges::any_of(leading, [](QRgb hue) { return hue != 0; });
        for (size_t i = 0; i < colors.size(); ++i) {
            // A section counts as grey only beside coloured ones and when it has borrowed no hue.
            // On a light background a faint tint does not count, so its shapes can get a theme
            // colour.
            colors[i].isGrey = hasColors && leading[int(i)] == 0 && colors[i].bounds.isValid() &&
                               (m_context.schemeColors.isDarkBackground() || !colors[i].isFaint);
            const auto hue = std::ranges::find_if(
                hues, [&](QRgb one) { return one == leading[int(i)] || areOfOneFamily(one, leading[int(i)]); });
            // With two blues of one family and then an orange, the sections get entries 0, 0 and
            // 1. If only two indexes were asked for, a third family starts again at 0, since 2 % 2
            // = 0.
            colors[i].assignedIndex = indexes[hue == hues.end() ? 0 : int(hue - hues.begin()) % indexes.size()];
            // Such a grey has already used up its turn above, so the next family does not move up
            // when this one goes to Dark2.
            if (asked.isEmpty() && colors[i].hue != 0 && isDarkGrey(colors[i].hue) &&
                !m_context.schemeColors.isDarkBackground())
                colors[i].assignedIndex = Dark2;
        }
        return colors;
    }

    // Steps that were read as parts of two sections: most are pale or grey, and one is in a colour.
    bool goesOnIn(const ShapeList& section, const SectionColor& color, const SectionColor& grey) const
    {
        constexpr double tolerance = 1; // points
        const auto isAsLarge = [&](const QRectF& bounds) {
            const QSizeF difference = bounds.size() - grey.bounds.size();
            return std::abs(difference.width()) <= tolerance && std::abs(difference.height()) <= tolerance;
        };
        // The leading shape and a grey one of this section must both match the grey section's
        // leading shape in size. One orange and two grey bars of 120 by 40 thus claim a section
        // led by a grey bar of 120.6 by 40.
        return color.hue != 0 && grey.bounds.isValid() && isAsLarge(color.bounds) &&
               std::ranges::any_of(section, [&](const Shape* shape) {
                   return FillSummary(shape->fill()).hasColors() && hueOf(*shape) == 0 &&
                          isAsLarge(readShapeBounds(*shape));
               });
    }

    void changeSection(const ShapeList& shapes, const SectionColor& color, bool reusesRoles)
    {
        for (Shape* shape : shapes) {
            if (takesPart(*shape)) {
                const QString key = roleKeyOf(*shape);
                if (reusesRoles && m_roleTable.contains(key))
                    playRole(*shape, color, m_roleTable.value(key));
                else
                    m_roleTable.insert(key, findRole(*shape, color, shapes));
            }
            if (takesPart(*shape) || shape->type() == ShapeType::Line)
                changeEdge(*shape, color);
            // Added after its colours are changed, and also when it was left alone. findRole and
            // playRole ask for the ground before this shape is added.
            m_context.picture.addCover(*shape);
        }
    }

    // Arrows between the sections may have the same colour, and follow the slide's hues.
    void changeEdge(Shape& shape, const SectionColor& section)
    {
        ShapeFillAgent agent(shape);
        const std::optional<drawing::Fill> line = agent.getLineFill();
        if (!line || line->kind() != drawing::FillType::Solid || line->color().isScheme())
            return;
        const QRgb hue = hueKey(m_context.schemeColors, makeColorData(m_context.schemeColors, line->color(), true));
        if (hue == 0)
            return;
        // A copy, so that a hue added for this section is not found by the next one. A hue that
        // the slide already maps keeps the slide's index, whatever the section has.
        HueToIndex hues = m_slideHues;
        if (!hues.contains(hue))
            hues.insert(hue, {section.assignedIndex});
        const QScopedValueRollback scope(m_context.hueMap.hueToIndex, hues);
        UpdateThemeColor(m_context, agent).byHueMap(FillPart::Line);
    }

    // A coloured disc that was read as an icon, as was the white one on it.
    bool bearsSign(const Shape& shape, const ShapeList& shapes) const
    {
        const QRectF disc = readShapeBounds(shape);
        return hueOf(shape) != 0 && std::ranges::any_of(shapes, [&](const Shape* other) {
                   return other != &shape && takesPart(*other) && FillSummary(other->fill()).hasColors() &&
                          hueOf(*other) == 0 && disc.contains(readShapeBounds(*other));
               });
    }

    ElementRole findRole(Shape& shape, const SectionColor& section, const ShapeList& shapes)
    {
        ShapeFillAgent agent(shape);
        UpdateThemeColor update(m_context, agent);
        ElementRole role;
        if (FillSummary(shape.fill()).hasColors()) {
            // If the contrast gives an icon no index, it goes on to the plain fill below.
            if (unitTypeOf(shape).endsWith(u'x') && !bearsSign(shape, shapes)) // an icon
                role.fillIndex = update.toIndexByContrast(FillPart::Shape, Light1, section.assignedIndex,
                                                          m_context.groundBehind(shape));
            if (role.fillIndex == NoThemeColor && !staysGrey(shape, section))
                update.toIndex(role.fillIndex = section.assignedIndex);
            role.fillFollowsSection = role.fillIndex == section.assignedIndex;
        }
        // Comes after the fill, because groundOfText is asked about the shape in its new colour.
        role.textIndex = chooseTextIndex(update, shape, section);
        role.textFollowsSection = role.textIndex == section.assignedIndex;
        return role;
    }

    // Its letters are in the colour of other texts, or in a grey.
    bool isPlain(Shape& shape) const
    {
        const std::optional<drawing::Fill> text = ShapeFillAgent(shape).getTextFill();
        return text && text->kind() == drawing::FillType::Solid &&
               hueKeyOfText(m_context.schemeColors, makeColorData(m_context.schemeColors, text->color(), true)) == 0;
    }

    int chooseTextIndex(UpdateThemeColor& update, Shape& shape, const SectionColor& section)
    {
        const Ground ground = m_context.groundOfText(shape);
        if (!unitTypeOf(shape).endsWith(u'a'))
            return update.toIndexByContrast(FillPart::DiagramText, Light1, m_defaultTextIndex, ground);
        constexpr double shareOfOutsiders = 0.2;
        const QRectF title = readShapeBounds(shape);
        // An unfilled title that lies at most a fifth on the leading shape stands outside it. Of a
        // 100 by 20 title, with an area of 2000, up to 400 may overlap. With null section bounds
        // the overlap is 0, so the title is outside too.
        if (!shape.fill() && areaOf(title & section.bounds) <= shareOfOutsiders * areaOf(title))
            return update.toIndexByContrast(FillPart::Text, isPlain(shape) ? m_defaultTextIndex : section.assignedIndex,
                                            Light1, ground);
        return update.toIndexByContrast(FillPart::DiagramTitle, Light1, m_defaultTextIndex, ground);
    }

    void playRole(Shape& shape, const SectionColor& section, const ElementRole& role)
    {
        ShapeFillAgent agent(shape);
        UpdateThemeColor update(m_context, agent);
        if (role.fillIndex != NoThemeColor)
            update.toIndex(role.fillFollowsSection ? section.assignedIndex : role.fillIndex);
        if (role.textIndex == NoThemeColor) // the first of its role had no text
            chooseTextIndex(update, shape, section);
        else
            update.textToIndex(unitTypeOf(shape).endsWith(u'a') ? FillPart::DiagramTitle : FillPart::Text,
                               role.textFollowsSection ? section.assignedIndex : role.textIndex,
                               m_context.groundOfText(shape));
    }

    ChangeThemeColorContext& m_context;
    int m_defaultTextIndex;
    HueToIndex m_slideHues;
    QHash<QString, ElementRole> m_roleTable;
};

QVector<int> indexesOnRecord(const DiagramUnit& diagram)
{
    const QString usedColorsKey = QStringLiteral("OVO_VQ_DIAGRAM_USE_COLOR_VALUE");
    QVector<int> indexes;
    if (diagram.sections.empty() || diagram.sections.front().empty())
        return indexes;
    const QString value = diagram.sections.front().front()->tags().value(usedColorsKey);
    for (const QJsonValue index : QJsonDocument::fromJson(value.toUtf8())[u"theme_color_indexes"].toArray())
        if (isThemeIndex(index.toInt()))
            indexes.append(index.toInt());
    return indexes;
}

void applyConfiguration(ChangeThemeColorContext& context, const DiagramUnit& diagram)
{
    // Indexes asked for in the context go before those on record, and accentOrder is the last
    // resort.
    const QVector<int> indexes =
        context.hueMap.themeIndexes.isEmpty() ? indexesOnRecord(diagram) : context.hueMap.themeIndexes;
    DiagramColorConfig config;
    config.setThemeColorIndexes(indexes.isEmpty() ? accentOrder() : indexes);
    // Runs once for the shapes outside the sections and once per section, so each match is given
    // only the shapes of its own group.
    const auto apply = [&](const ShapeList& shapes) {
        BEAUTIFYDOCUMENT::DrawingShapes drawn;
        for (Shape* shape : shapes) {
            drawn.push_back(&shape->drawing());
            context.picture.addCover(*shape);
        }
        applyDiagramColorMatch(config, drawn);
    };
    apply(diagram.shapes);
    std::ranges::for_each(diagram.sections, apply);
}

} // namespace

// Equal shapes of one section in two colours, which tell two things apart.
static bool tellsApartByColor(const ChangeThemeColorContext& context, const ShapeList& section)
{
    QHash<QString, QRgb> colors;
    for (Shape* shape : section) {
        if (!takesPart(*shape) || !FillSummary(shape->fill()).hasColors())
            continue;
        // Rounded, so that shapes 39.8 and 40.2 wide still count as equal, both as 40.
        const QSize size = readShapeBounds(*shape).size().toSize();
        const QString key = QStringLiteral("%1_%2_%3").arg(roleKeyOf(*shape)).arg(size.width()).arg(size.height());
        const QRgb color = dominantFillColor(context.schemeColors, shape->fill()).rgba;
        // The first shape of a key is compared with its own colour and passes. Grey is 0 here and
        // counts as a colour, so a grey and a blue shape of one key are told apart.
        if (colors.value(key, color) != color)
            return true;
        colors.insert(key, color);
    }
    return false;
}

// One of several equal shapes that was not read as a part of the diagram has to look like the others. Arcs in four
// colours that belong to no section would flow together in one.
bool followsSlideHues(const ChangeThemeColorContext& context, const DiagramUnit& diagram)
{
    QSet<QRgb> hues;
    for (const Shape* shape : diagram.shapes)
        if (isPlainShape(*shape) && FillSummary(shape->fill()).hasColors())
            hues.insert(dominantFillColor(context.schemeColors, shape->fill()).rgba);
    // Grey does not count: one blue beside greys is a single hue, not a reason to follow the
    // slide.
    hues.remove(0);
    return diagram.lacksItem || hues.size() > 1 || std::ranges::any_of(diagram.sections, [&](const ShapeList& section) {
               return tellsApartByColor(context, section);
           });
}

void changeDiagramUnitColor(ChangeThemeColorContext& context, const DiagramUnit& diagram)
{
    writeColorLog("ChangeThemeColorImpl::ChangeDiagramColorImpl::operator ()", "start diagram processing");
    const ShapeList shapes = diagram.allShapes();
    // The order of the branches decides. Text only comes first, so on layouts other than Contents
    // this run leaves the diagram alone and adds no covers either.
    if (context.params.applyType == UpdateThemeColorParams::TextOnly) {
        if (context.layoutKind == int(LayoutKind::Contents))
            for (Shape* shape : shapes)
                changeShapeUnitColor(context, *shape);
    } else if (isSpecialPageLayoutType(context.layoutKind)) {
        for (Shape* shape : shapes)
            context.picture.addCover(*shape);
    } else if (diagram.hasNewestTags && !context.params.skipDiagramColorConfig &&
               std::ranges::any_of(shapes, [](Shape* shape) { return hasColorMatchValue(*shape); })) {
        applyConfiguration(context, diagram);
    } else if (followsSlideHues(context, diagram)) {
        for (Shape* shape : shapes)
            changeShapeUnitColor(context, *shape);
    } else {
        DiagramColorWorker(context).recolour(diagram);
    }
}

} // namespace theme_color
