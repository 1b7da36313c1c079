#include "zenpando/theme/colour/engine/unit_colors.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/theme/colour/engine/updatethemecolor.h"
#include "zenpando/theme/template/layoutkinds.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

bool isHeading(Shape& shape, LayoutKind layoutKind)
{
    const QString type = shape.tags().value(TagKey::unitType);
    if (layoutKind == LayoutKind::Title || layoutKind == LayoutKind::SectionHeader)
        return isTitleOrSubTitleUnitType(type);
    if (layoutKind == LayoutKind::Contents && type.endsWith(u'i'))
        return shape.tags().value(TagKey::unitSubType) == u'd'; // an item's number
    return (layoutKind == LayoutKind::Contents || layoutKind == LayoutKind::End) && isTitleUnitType(type);
}

bool hasOneMainColor(const ColorClusters& ground)
{
    constexpr double mainShare = 0.7;
    ColorCluster all;
    for (const ColorCluster& part : ground)
        all.add(part);
    return std::ranges::any_of(ground, [&](const ColorCluster& part) { return part.count >= mainShare * all.count; });
}

// On a ground of several colours a single paragraph may lie on one that the others don't, such as a band that marks it.
void keepParagraphsReadable(ChangeThemeColorContext& context, Shape& shape)
{
    constexpr int mostParagraphs = 40;
    const TextRange text = shape.textFrame().textRange();
    if (shape.rotation() != 0 || text.paragraphCount() > mostParagraphs)
        return;
    for (int number = 1; number <= text.paragraphCount(); ++number) {
        const TextRange paragraph = text.paragraph(number);
        const ColorClusters ground = context.picture.sampleArea(
            {paragraph.boundLeft(), paragraph.boundTop(), paragraph.boundWidth(), paragraph.boundHeight()});
        TextRangeFillAgent agent(shape, paragraph.start() - 1, paragraph.length());
        if (hasOneMainColor(ground))
            UpdateThemeColor(context, agent).keepTextReadable([&] { return ground; });
    }
}

// A bullet has the colour of its paragraph's first letter, but doesn't lie on that letter's highlight.
void keepBulletsReadable(ChangeThemeColorContext& context, Shape& shape)
{
    const SchemeColorInterpreterEx& scheme = context.schemeColors;
    text::TextBody* body = shape.drawing().textBody();
    for (const TextRun& run : ShapeFillAgent(shape).textRuns()) {
        if (!run.highlight || run.fill.kind() != drawing::FillType::Solid ||
            body->paragraph(body->paragraphAt(run.start)).start != run.start)
            continue;
        const text::PropertySet present = body->paragraphProperties(run.start);
        if (present.bulletKind() <= 0 || (present.has(text::BulletColor) && present.get(text::BulletColorFollows) != 1))
            continue;
        const ColorClusters ground = context.groundOfText(shape)();
        const auto contrastOf = [&](const drawing::Color& color) {
            return weightedContrast(color.toRgb(scheme), ground);
        };
        if (ground.empty() || contrastOf(run.fill.color()) >= drawing::visibleContrast)
            continue;
        text::PropertySet set(text::PropertySet::Kind::Paragraph);
        set.put(text::BulletColor,
                std::ranges::max({drawing::Color(drawing::Color::Text1), drawing::Color(drawing::Color::Background1)},
                                 {}, contrastOf));
        body->apply(set, run.start, run.length);
    }
}

void changePlainShapeColor(ChangeThemeColorContext& context, Shape& shape)
{
    writeColorLog("ChangeThemeColorImpl::ChangeShapeColorImpl::operator ()", "start shape processing");
    ShapeFillAgent agent(shape);
    UpdateThemeColor update(context, agent);
    if (context.params.applyType == UpdateThemeColorParams::TextOnly) {
        if (isHeading(shape, LayoutKind(context.layoutKind)))
            update.checkTextContrast(context.groundOfText(shape));
        return;
    }

    const bool followsHues = context.params.applyType == UpdateThemeColorParams::FromTag;
    const bool hasNewFill = context.coversSlide(shape) ? update.toBackgroundColor()
                            : followsHues              ? update.byHueMap(FillPart::Shape)
                                          : update.toContrastColor(FillPart::Shape, context.groundBehind(shape));
    if (followsHues)
        update.byHueMap(FillPart::Line);
    else
        update.toContrastColor(FillPart::Line, context.lastGround(shape));
    update.updateTextColor(context.groundOfText(shape), hasNewFill && !FillSummary(shape.fill()).isInvisible());
    keepPartsOfTextReadable(context, shape);
}

} // namespace

void keepPartsOfTextReadable(ChangeThemeColorContext& context, Shape& shape)
{
    if (shape.hasTextFrame() != TriTrue || shape.textFrame().hasText() != TriTrue)
        return;
    if (context.lastSample.size() > 1 && !shape.fill())
        keepParagraphsReadable(context, shape);
    keepBulletsReadable(context, shape);
}

bool isPlainShape(const Shape& shape)
{
    return shape.hasTable() != TriTrue && shape.hasChart() != TriTrue && shape.hasSmartArt() != TriTrue;
}

void changeShapeUnitColor(ChangeThemeColorContext& context, Shape& shape)
{
    const bool isPictureOrObject = shape.drawing().isPicture() || shape.drawing().isEmbeddedObject();
    if (shape.hasChart() == TriTrue)
        changeChartColor(context, shape);
    else if (shape.hasTable() == TriTrue)
        changeTableColor(context, shape);
    else if (isPlainShape(shape) && !(context.checkBackground && isPictureOrObject))
        changePlainShapeColor(context, shape);
    const bool isWhole = context.params.applyType != UpdateThemeColorParams::TextOnly;
    if (isWhole && shape.drawing().isPicture())
        keepDrawingVisible(context, shape);
    context.picture.addCover(shape);
    if (isWhole && shape.hasSmartArt() == TriTrue)
        keepSmartArtReadable(context, shape);
}

} // namespace theme_color
