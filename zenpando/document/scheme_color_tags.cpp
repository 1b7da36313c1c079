/*
 * Records on the units of a slide which theme colours their fill, line, shadow and glow use, once
 * for the shape and once for its text. recordSlideSchemeColors picks the shapes, record reads
 * their formats, and write stores a colour's theme index as a tag. Colours that are not from the
 * theme leave no tag. Tags that are already there mostly keep earlier records from being
 * overwritten, which is why the record functions look for them first.
 */
#include "zenpando/document/scheme_color_tags.h"

#include "zenpando/document/drawing_shapes.h"
#include "zenpando/document/kbeautifyunitbase.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/effects.h"
#include "host/drawing/outline.h"
#include "host/text/textframe.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// The tag names for one set of colours. Shape and text each have their own set, so the same
// functions serve both and their tags on one unit don't collide. The constants below are filled in
// by position, so the order of the fields matters.
struct Keys {
    QString fillType;
    QString fillFore;
    QString fillBack;
    QString lineType;
    QString lineFore;
    QString shadow;
    QString glow;
};

const Keys shapeKeys = {
    QStringLiteral("OVO_VQ_UNIT_FILL_TYPE"),
    QStringLiteral("OVO_VQ_UNIT_FILL_FORE_SCHEMECOLOR_INDEX"),
    QStringLiteral("OVO_VQ_UNIT_FILL_BACK_SCHEMECOLOR_INDEX"),
    QStringLiteral("OVO_VQ_UNIT_LINE_FILL_TYPE"),
    QStringLiteral("OVO_VQ_UNIT_LINE_FORE_SCHEMECOLOR_INDEX"),
    QStringLiteral("OVO_VQ_UNIT_SHADOW_SCHEMECOLOR_INDEX"),
    QStringLiteral("OVO_VQ_UNIT_GLOW_SCHEMECOLOR_INDEX"),
};

const Keys textKeys = {
    QStringLiteral("OVO_VQ_UNIT_TEXT_FILL_TYPE"),
    QStringLiteral("OVO_VQ_UNIT_TEXT_FILL_FORE_SCHEMECOLOR_INDEX"),
    QStringLiteral("OVO_VQ_UNIT_TEXT_FILL_BACK_SCHEMECOLOR_INDEX"),
    QStringLiteral("OVO_VQ_UNIT_TEXT_LINE_FILL_TYPE"),
    QStringLiteral("OVO_VQ_UNIT_TEXT_FORE_SCHEMECOLOR_INDEX"), // "LINE" is missing in all files
    QStringLiteral("OVO_VQ_UNIT_TEXT_SHADOW_SCHEMECOLOR_INDEX"),
    QStringLiteral("OVO_VQ_UNIT_TEXT_GLOW_SCHEMECOLOR_INDEX"),
};

bool isWritten(const KBeautifyUnitBase& unit, const QString& key)
{
    return !unit.tagValue(key).isEmpty();
}

// Only colours of the theme have a role. Answers whether it was written.
bool write(KBeautifyUnitBase& unit, const QString& key, const drawing::Color& color)
{
    // Index 0 stands for no role, both for a fixed colour and for a slot without a theme index. It
    // is not written, so callers can tell from the result whether to add a type tag.
    const int index = color.isScheme() ? drawing::themeIndexOfSlot(color.getScheme()) : 0;
    return index > 0 && succeeded(unit.setTag(key, QString::number(index)));
}

// The last stop that has one.
void writeGradient(KBeautifyUnitBase& unit, const QString& key, const drawing::Fill& fill)
{
    const QVector<drawing::GradientStop> stops = fill.stops();
    // any_of is used for its early end: it walks from the last stop and halts at the first
    // successful write. With stops of theme, theme and fixed colour, the middle one is recorded.
    std::any_of(stops.rbegin(), stops.rend(),
                [&](const drawing::GradientStop& stop) { return write(unit, key, stop.color); });
}

void recordFill(KBeautifyUnitBase& unit, const Keys& keys, const drawing::Fill& fill)
{
    // The type tag stands for the whole fill: once it is there, the colours are left alone too.
    if (isWritten(unit, keys.fillType))
        return;
    const FillFormatType type = automationTypeOf(fill);
    if (type == FillFormatType::Gradient)
        writeGradient(unit, keys.fillFore, fill);
    // A gradient is done at this point and gets no type tag. Pictures and other fills without a
    // single colour leave nothing.
    if (type != FillFormatType::Solid && type != FillFormatType::Pattern)
        return;
    bool hasRole = write(unit, keys.fillFore, fill.color());
    if (type == FillFormatType::Pattern)
        hasRole = write(unit, keys.fillBack, fill.backgroundColor());
    // Comes after the colours, because a solid fill in a fixed colour must not get a type without
    // a role.
    if (hasRole)
        unit.setTag(keys.fillType, QString::number(int(type)));
}

void recordLine(KBeautifyUnitBase& unit, const Keys& keys, const drawing::Outline& line)
{
    constexpr int singleColor = 2;
    // A line without a fill has no colour to read, and the code below dereferences the fill.
    if (isWritten(unit, keys.lineType) || !line.fill())
        return;
    // As with fills, a gradient leaves a colour but no type.
    if (line.fill()->kind() == drawing::FillType::Gradient)
        writeGradient(unit, keys.lineFore, *line.fill());
    else if (line.fill()->kind() == drawing::FillType::Solid && write(unit, keys.lineFore, line.fill()->color()))
        unit.setTag(keys.lineType, QString::number(singleColor));
}

// Shadow and glow have a tag each and are checked one by one, so a recorded shadow doesn't keep
// the glow from being added.
void recordEffects(KBeautifyUnitBase& unit, const Keys& keys, const drawing::Effects& effects)
{
    if (effects.outerShadow && !isWritten(unit, keys.shadow))
        write(unit, keys.shadow, effects.outerShadow->color);
    if (effects.glow && !isWritten(unit, keys.glow))
        write(unit, keys.glow, effects.glow->color);
}

void record(KBeautifyShapeUnit& unit)
{
    const Shape& shape = *unit.shape();
    recordFill(unit, shapeKeys, shape.fill());
    recordLine(unit, shapeKeys, shape.line());
    recordEffects(unit, shapeKeys, shape.effects());
    // The shape's own colours are recorded by now; without a text frame there is no font to ask.
    if (shape.hasTextFrame() != TriTrue)
        return;
    const Font font = shape.textFrame().textRange().font();
    recordFill(unit, textKeys, font.fill());
    recordLine(unit, textKeys, font.line());
    recordEffects(unit, textKeys, font.effects());
}

} // namespace

void recordSlideSchemeColors(_Slide* slide)
{
    if (!slide)
        return;
    // Groups are visited as well as the shapes inside them, since a group can have tags of its
    // own.
    for (drawing::AbstractShape* shape : collectSlideShapes(slide->shapes(), Collect::GroupsAndLeaves)) {
        KBeautifyShapeUnit unit(getApiShape(shape));
        // Both tests must hold; other shapes on the slide get no tags.
        if (unit.isBeautifyUnit() && unit.isGroupedElementUnit())
            record(unit);
    }
}

} // namespace BEAUTIFYDOCUMENT
