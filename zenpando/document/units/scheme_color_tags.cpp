/*
 * Records which theme colours a shape and its text use, as tags, and later paints them from these
 * roles. Recording keeps what is already there, so the first look seen stays the reference. One
 * way of painting resolves the roles in a given scheme; the other turns roles or current colours
 * into places in a list of colours. Edits to several shapes run inside one change of the
 * presentation and stop at the first failure, while plain recording of a slide reports nothing.
 * Two functions compute a fill or outline in its role without touching the shape.
 */
#include "zenpando/document/units/scheme_color_tags.h"

#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/document/units/scheme_color_keys.h"

#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/scheme.h"
#include "host/text/textframe.h"

#include <algorithm>
#include <optional>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;
using drawing::Outline;

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Written for each line with a role, former gradients included. applyLine passes over other
// values.
constexpr int singleColorLine = 2;

// A gradient that stays one is known by its last theme colour, and has no type on record. One that is about to become
// plain takes its first.
enum class Gradients { Stay, BecomePlain };

// Only colours of the theme have a role.
QString roleOf(const Color& color)
{
    // A fixed colour counts as index 0 and so gives an empty role.
    const int index = color.isScheme() ? drawing::themeIndexOfSlot(color.getScheme()) : 0;
    return index > 0 ? QString::number(index) : QString();
}

// Shapes and their texts are coloured in the same way: a look is a Shape or a Font.
class RoleRecorder
{
public:
    RoleRecorder(KBeautifyUnitBase& unit, const SchemeColorKeys& keys, Gradients gradients)
        : m_unit(unit)
        , m_keys(keys)
        , m_gradients(gradients)
    {
    }

    template<class Look>
    HRESULT record(const Look& look)
    {
        // All three parts run even when a tag of an earlier one couldn't be written; the failure
        // is kept in m_code and returned at the end.
        recordFill(look.fill());
        recordLine(look.line());
        recordEffects(look.effects());
        return m_code;
    }

private:
    void recordFill(const Fill& fill)
    {
        // The type is written last, and only with a role. A fill without theme colours therefore
        // stays unmarked and is recorded later if it gets one.
        if (isWritten(m_keys.fillType))
            return;
        FillFormatType type = automationTypeOf(fill);
        bool hasRole = false;
        if (type == FillFormatType::Gradient) {
            hasRole = writeGradient(m_keys.fillFore, fill);
            // A gradient that becomes plain is put on record as solid, which is what applyFill
            // will make of it. One that stays has no role to report here, so this type isn't
            // written.
            type = FillFormatType::Solid;
        } else if (type == FillFormatType::Solid || type == FillFormatType::Pattern) {
            hasRole = writeRole(m_keys.fillFore, fill.color());
        }
        if (type == FillFormatType::Pattern)
            hasRole = writeRole(m_keys.fillBack, fill.backgroundColor());
        if (hasRole)
            write(m_keys.fillType, QString::number(int(type)));
    }

    void recordLine(const Outline& line)
    {
        // A line without a fill has no colour to record.
        if (isWritten(m_keys.lineType) || !line.fill())
            return;
        const Fill& fill = *line.fill();
        bool hasRole = false;
        if (fill.kind() == FillType::Gradient)
            hasRole = writeGradient(m_keys.lineFore, fill);
        else if (fill.kind() == FillType::Solid)
            hasRole = writeRole(m_keys.lineFore, fill.color());
        if (hasRole)
            write(m_keys.lineType, QString::number(singleColorLine));
    }

    void recordEffects(const drawing::Effects& effects)
    {
        // Each effect is guarded by its own tag, so a glow added later is still recorded beside an
        // older shadow.
        if (effects.outerShadow && !isWritten(m_keys.shadow))
            writeRole(m_keys.shadow, effects.outerShadow->color);
        if (effects.glow && !isWritten(m_keys.glow))
            writeRole(m_keys.glow, effects.glow->color);
    }

    bool isWritten(const QString& key) const { return !m_unit.tagValue(key).isEmpty(); }

    void write(const QString& key, const QString& value)
    {
        // A later success must not wipe out an earlier failure.
        if (const HRESULT code = m_unit.setTag(key, value); failed(code))
            m_code = code;
    }

    // False for colours without a role.
    bool writeRole(const QString& key, const Color& color)
    {
        const QString role = roleOf(color);
        if (!role.isEmpty())
            write(key, role);
        return !role.isEmpty();
    }

    // Answers whether the gradient counts as a plain colour from now on.
    bool writeGradient(const QString& key, const Fill& fill)
    {
        const QVector<drawing::GradientStop> stops = fill.stops();
        const auto writeStop = [&](const drawing::GradientStop& stop) { return writeRole(key, stop.color); };
        // any_of ends at the first stop that has a role, so just one is written. For a fixed
        // colour, accent 1 and accent 2 in this order, becoming plain writes 5, while the search
        // from the back writes 6.
        if (m_gradients == Gradients::BecomePlain)
            return std::any_of(stops.begin(), stops.end(), writeStop);
        std::any_of(stops.rbegin(), stops.rend(), writeStop);
        return false;
    }

    KBeautifyUnitBase& m_unit;
    const SchemeColorKeys& m_keys;
    Gradients m_gradients;
    HRESULT m_code = S_OK;
};

// Text is recorded in the tags of the same unit, under its own keys. Shapes without a text frame
// are done after the first part.
HRESULT record(KBeautifyShapeUnit& unit, Gradients gradients)
{
    const Shape& shape = *unit.shape();
    const HRESULT code = RoleRecorder(unit, shapeColorKeys, gradients).record(shape);
    if (failed(code) || shape.hasTextFrame() != TriTrue)
        return code;
    return RoleRecorder(unit, textColorKeys, gradients).record(shape.textFrame().textRange().font());
}

// The new colour takes over the changes made to the old one, such as lightness or transparency, so
// that a pale accent stays pale in its new role.
Color withTransformsOf(const Color& replaced, Color color)
{
    for (const drawing::ColorTransform& transform : replaced.transforms())
        color.addTransform(transform.kind, transform.value);
    return color;
}

// Both answer false when there is no such role, and leave the colour as it is.
bool setRole(Color& color, const QString& role)
{
    const int slot = drawing::slotOfThemeIndex(role.toInt());
    if (slot < 0)
        return false;
    color = withTransformsOf(color, Color(Color::SchemeColor(slot)));
    return true;
}

bool setRole(Fill& fill, const QString& role)
{
    constexpr FillType withoutRole[] = {FillType::Picture, FillType::Inherited, FillType::Mixed};
    // A gradient has no single colour whose transforms could be kept, so its new colour starts
    // from a plain one.
    Color color = fill.kind() == FillType::Gradient ? Color() : fill.color();
    if (std::count(std::begin(withoutRole), std::end(withoutRole), fill.kind()) > 0 || !setRole(color, role))
        return false;
    // A pattern keeps its kind and gets a new foreground. Other fills, gradients among them, are
    // replaced by a solid one.
    if (fill.kind() == FillType::Pattern)
        fill.setColor(color);
    else
        fill = Fill::solid(color);
    return true;
}

// Writes a recorded look in the colours of one scheme.
class SchemeColors
{
public:
    SchemeColors(const KBeautifyUnitBase& unit, const SchemeColorKeys& keys, const drawing::SchemeColorInterpreter& scheme)
        : m_unit(unit)
        , m_keys(keys)
        , m_scheme(scheme)
    {
    }

    template<class Look>
    HRESULT applyTo(Look&& look) const
    {
        HRESULT code = applyFill(look);
        if (succeeded(code))
            code = applyLine(look);
        return failed(code) ? code : applyEffects(look);
    }

private:
    template<class Look>
    HRESULT applyFill(Look& look) const
    {
        // Works on a copy; the look itself changes with setFill at the end, so a missing role
        // leaves it untouched.
        Fill fill = look.fill();
        if (tag(m_keys.fillType).isEmpty() || !setRole(fill, tag(m_keys.fillFore)))
            return S_OK;
        // The role is looked up in the given scheme here, and not left for the shape's own theme
        // to decide.
        fill.setColor(fill.color().resolved(&m_scheme));
        fill.setBackgroundColor(resolved(fill.backgroundColor(), m_keys.fillBack));
        return look.setFill(fill);
    }

    template<class Look>
    HRESULT applyLine(Look& look) const
    {
        Outline line = look.line();
        Fill fill = line.fill().value_or(Fill());
        // A missing tag reads as 0 and so fails this test as well.
        if (tag(m_keys.lineType).toInt() != singleColorLine || !setRole(fill, tag(m_keys.lineFore)))
            return S_OK;
        fill.setColor(fill.color().resolved(&m_scheme));
        line.setFill(fill);
        return look.setLine(line);
    }

    template<class Look>
    HRESULT applyEffects(Look& look) const
    {
        const drawing::Effects before = look.effects();
        drawing::Effects effects = before;
        if (effects.outerShadow)
            effects.outerShadow->color = resolved(effects.outerShadow->color, m_keys.shadow);
        if (effects.glow)
            effects.glow->color = resolved(effects.glow->color, m_keys.glow);
        // Effects that didn't change aren't written back, which spares the look a needless edit.
        return effects == before ? S_OK : look.setEffects(effects);
    }

    QString tag(const QString& key) const { return m_unit.tagValue(key); }
    Color resolved(Color color, const QString& key) const
    {
        // The colour is a copy, and setRole leaves it alone without a role; it then comes back as
        // it was.
        return setRole(color, tag(key)) ? color.resolved(&m_scheme) : color;
    }

    const KBeautifyUnitBase& m_unit;
    const SchemeColorKeys& m_keys;
    const drawing::SchemeColorInterpreter& m_scheme;
};

HRESULT applySchemeColors(Shape& shape, const drawing::SchemeColorInterpreter& scheme)
{
    KBeautifyShapeUnit unit(&shape);
    // Recording comes first, so that a shape not seen before has roles to paint from. A gradient
    // recorded as staying has a colour but no type: it is recorded again here, with its first
    // theme colour, and so can become plain.
    HRESULT code = record(unit, Gradients::BecomePlain);
    if (succeeded(code))
        code = SchemeColors(unit, shapeColorKeys, scheme).applyTo(shape);
    if (failed(code) || shape.hasTextFrame() != TriTrue)
        return code;
    return SchemeColors(unit, textColorKeys, scheme).applyTo(shape.textFrame().textRange().font());
}

// Theme index 5, the first accent, is place 1, and 6 is place 2. A missing tag and all indexes
// below 5 give 0, which means no change.
int placeInAccents(const KBeautifyUnitBase& unit, const QString& key)
{
    constexpr int beforeFirstAccent = 4;
    return std::max(unit.tagValue(key).toInt() - beforeFirstAccent, 0);
}

// Here the first accent counts as 0 and keeps its colour: index 6 is place 1, index 7 place 2. The
// places are one lower than those of placeInAccents, so the two need different lists of colours.
int placeAfterFirstAccent(const Color& color)
{
    constexpr int firstAccent = 5;
    return std::max(roleOf(color).toInt() - firstAccent, 0);
}

// The colour at this place, as light and as transparent as the one that it replaces.
std::optional<Color> colorAt(int place, const QStringList& colors, const Color& replaced)
{
    // Places count from 1. Place 0 and those past the end of the list read an empty name, which is
    // no valid colour, so the caller leaves the old one.
    const QColor color(colors.value(place - 1));
    return color.isValid() ? std::optional(withTransformsOf(replaced, Color::fromQColor(color))) : std::nullopt;
}

template<class IdsOf>
HRESULT colorShapes(_Slide* slide, Collect what, const QStringList& colors, const IdsOf& idsOf)
{
    if (!slide)
        return E_FAIL;
    // Each shape opens a change of its own inside this one. The ids of a shape are worked out
    // right before it is coloured, and the first failure ends the loop.
    return slide->presentation().transactionTool().change([&] {
        for (drawing::AbstractShape* shape : collectSlideShapes(slide->shapes(), what))
            if (const HRESULT code = applySchemeColorIds(*shape, colors, idsOf(*shape)); failed(code))
                return code;
        return S_OK;
    });
}

} // namespace

void recordSlideSchemeColors(_Slide* slide)
{
    if (!slide)
        return;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide->shapes(), Collect::GroupsAndLeaves)) {
        KBeautifyShapeUnit unit(getApiShape(shape));
        // Gradients stay as they are on the slide, so just their last theme colour is noted. A tag
        // that can't be written is passed over.
        if (unit.isBeautifyUnit() && unit.isGroupedElementUnit())
            record(unit, Gradients::Stay);
    }
}

void processSlideRangeShapes(const SlideRange& slides)
{
    for (_Slide* slide : slides)
        recordSlideSchemeColors(slide);
}

Fill fillInRole(drawing::AbstractShape& shape, const Fill& fill)
{
    Fill seen = fill;
    // The answer can be ignored: without a usable role the copy is still the fill that was passed
    // in.
    setRole(seen, KBeautifyShapeUnit(&shape.api()).tagValue(shapeColorKeys.fillFore));
    return seen;
}

Outline outlineInRole(drawing::AbstractShape& shape, const Outline& outline)
{
    Fill fill = outline.fill().value_or(Fill());
    if (!setRole(fill, KBeautifyShapeUnit(&shape.api()).tagValue(shapeColorKeys.lineFore)))
        return outline;
    Outline seen = outline;
    seen.setFill(fill);
    return seen;
}

bool hasRecordedTextColor(drawing::AbstractShape& shape)
{
    const Shape& api = shape.api();
    const Fill fill = api.textFrame().textRange().font().fill();
    const QString role = roleOf(fill.color());
    // True while the text still has the solid colour that was recorded. Once someone gives it
    // another colour, or a fixed one, the two no longer agree.
    return fill.kind() == FillType::Solid && !role.isEmpty() &&
           KBeautifyShapeUnit(&shape.api()).tagValue(textColorKeys.fillFore) == role;
}

HRESULT applySchemeColors(const DrawingShapes& shapes, const drawing::SchemeColorInterpreter& scheme)
{
    // The presentation is taken from the first shape, so an empty list has to be refused before.
    if (shapes.empty())
        return E_FAIL;
    return shapes.front()->api().presentation().transactionTool().change([&] {
        for (const drawing::AbstractShape* shape : shapes)
            if (const HRESULT code = applySchemeColors(shape->api(), scheme); failed(code))
                return code;
        return S_OK;
    });
}

SchemeColorIds readSchemeColorIds(drawing::AbstractShape& shape)
{
    const KBeautifyShapeUnit unit(&shape.api());
    return {placeInAccents(unit, shapeColorKeys.fillFore), placeInAccents(unit, textColorKeys.fillFore),
            placeInAccents(unit, shapeColorKeys.lineFore)};
}

// Colours fill, line and text in this order, each in the place that its id names. A failure skips
// the parts after it.
HRESULT applySchemeColorIds(drawing::AbstractShape& shape, const QStringList& colors, const SchemeColorIds& ids)
{
    Shape& api = shape.api();
    FillFormat fill = api.fillFormat();
    LineFormat line = api.lineFormat();
    return api.presentation().transactionTool().change([&] {
        HRESULT code = S_OK;
        // The present colour goes in as the one to be replaced, so that its transforms carry over.
        const std::optional<Color> fillColor = colorAt(ids.fill, colors, fill.foreColor());
        // A picture keeps its fill, though its line and text can still be coloured.
        if (fillColor && fill.value().kind() != FillType::Picture)
            code = fill.setForeColor(*fillColor);
        const std::optional<Color> lineColor = colorAt(ids.line, colors, line.foreColor());
        if (lineColor && succeeded(code))
            code = line.setForeColor(*lineColor);
        // Without a place for the text its font isn't touched, and the result of fill and line is
        // the answer.
        if (ids.text == 0 || failed(code) || api.hasTextFrame() != TriTrue)
            return code;
        Font font = api.textFrame().textRange().font();
        const std::optional<Color> textColor = colorAt(ids.text, colors, font.color());
        return textColor ? font.setColor(*textColor) : code;
    });
}

HRESULT applySchemeColorTagsExcept(_Slide* slide, const QVector<int>& excludedIds, const QStringList& colors)
{
    return colorShapes(slide, Collect::GroupsAndLeaves, colors, [&](drawing::AbstractShape& shape) {
        // Excluded shapes take the same path, with default ids in place of those from their tags.
        return excludedIds.contains(shape.id()) ? SchemeColorIds() : readSchemeColorIds(shape);
    });
}

HRESULT recolorSlideByAccent(_Slide* slide, const QStringList& colors)
{
    // Goes by the colours that the shapes have now and not by their tags. A fill in accent 2 thus
    // gets the first colour of the list, and one in accent 1 or a fixed colour stays.
    return colorShapes(slide, Collect::Leaves, colors, [](drawing::AbstractShape& shape) {
        const Shape& api = shape.api();
        const bool hasText = api.hasTextFrame() == TriTrue;
        return SchemeColorIds{placeAfterFirstAccent(api.fillFormat().foreColor()),
                              hasText ? placeAfterFirstAccent(api.textFrame().textRange().font().color()) : 0,
                              placeAfterFirstAccent(api.lineFormat().foreColor())};
    });
}

} // namespace BEAUTIFYDOCUMENT
