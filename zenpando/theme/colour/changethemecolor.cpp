#include "zenpando/theme/colour/changethemecolor.h"

#include "zenpando/theme/colour/engine/unit_colors.h"
#include "zenpando/theme/colour/engine/updatethemecolor.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

namespace theme_color
{

namespace
{

void changeBackground(ChangeThemeColorContext& context, _Slide& slide)
{
    Shape* background = slide.background().item(1);
    if (!background || slide.followMasterBackground() == TriTrue)
        return;
    ShapeFillAgent agent(*background);
    UpdateThemeColor(context, agent).toBackgroundColor();
}

HueColorMap hueMapOf(const ChangeThemeColorContext& context, _Slide& slide, const ColorUnitCollection& collection)
{
    ShapeList counted;
    for (const ColorUnit& unit : collection.units)
        if (Shape* const* shape = std::get_if<Shape*>(&unit);
            shape && isPlainShape(**shape) && !context.coversSlide(**shape))
            counted.push_back(*shape);
    const QString order = slide.tags().value(QStringLiteral("OVO_VQ_TEMPLATE_COLORSCHEME"));
    return buildSlideHueMap(context.schemeColors, counted, readColorOrder(order));
}

// A diagram is recoloured as a whole: other texts may lie between its shapes, and its own take their colours from its
// first section or from its records, unseen. So all are looked at once more, in their true order.
void keepTextsReadable(ChangeThemeColorContext& context, const ColorUnitCollection& collection)
{
    constexpr float diagramContrast = 2.5; // lets white stay on the usual accents, but not on yellow or a tint
    QSet<Shape*> members;
    for (const ColorUnit& unit : collection.units)
        if (const DiagramUnit* diagram = std::get_if<DiagramUnit>(&unit))
            for (Shape* shape : diagram->allShapes())
                members.insert(shape);
    if (members.isEmpty())
        return;
    context.picture.removeCovers();
    for (Shape* shape : collection.leaves) {
        ShapeFillAgent agent(*shape);
        UpdateThemeColor(context, agent)
            .keepTextReadable(context.groundOfText(*shape),
                              members.contains(shape) ? diagramContrast : readableContrast);
        keepPartsOfTextReadable(context, *shape);
        context.picture.addCover(*shape);
    }
}

class ParagraphAgent : public ShapeFillAgent
{
public:
    ParagraphAgent(Shape& shape, TextRuns runs, text::TextSpan paragraph)
        : ShapeFillAgent(shape)
        , m_runs(std::move(runs))
    {
        std::erase_if(m_runs, [&](const TextRun& run) {
            return run.start < paragraph.start || run.start >= paragraph.start + paragraph.length;
        });
    }

    TextRuns textRuns() const override { return m_runs; }

private:
    TextRuns m_runs;
};

// A text is judged on what lies behind most of it. One of its paragraphs may have a bar of its own.
void keepParagraphsReadable(ChangeThemeColorContext& context, const ColorUnitCollection& collection)
{
    constexpr float faintest = 2;
    constexpr int mostParagraphs = 60;
    context.picture.removeCovers();
    std::vector<QRectF> painted;
    for (Shape* shape : collection.leaves) {
        const bool isBare = shape->fillFormat().visible() != TriTrue && !shape->drawing().isPicture();
        const text::TextBody* body = isBare && shape->rotation() == 0 ? shape->drawing().textBody() : nullptr;
        const int count = body ? body->paragraphCount() : 0;
        const auto liesBehind = [frame = readShapeBounds(*shape)](const QRectF& other) {
            return other.intersects(frame) && !other.contains(frame);
        };
        if (count > 1 && count <= mostParagraphs && std::ranges::any_of(painted, liesBehind)) {
            const TextRuns runs = ShapeFillAgent(*shape).textRuns();
            std::vector<QRectF> places;
            for (int number = 1; number <= count; ++number) {
                const TextRange words = shape->textFrame().textRange().paragraph(number);
                places.emplace_back(words.boundLeft(), words.boundTop(), words.boundWidth(), words.boundHeight());
            }
            for (int number = 0; number < count; ++number) {
                ParagraphAgent agent(*shape, runs, body->paragraph(number));
                UpdateThemeColor(context, agent)
                    .keepTextReadable([&] { return context.picture.sampleArea(places[size_t(number)]); }, faintest);
            }
        }
        if (!isBare)
            painted.push_back(readShapeBounds(*shape));
        context.picture.addCover(*shape);
    }
}

void changeUnits(ChangeThemeColorContext& context, _Slide& slide)
{
    const ColorUnitCollection collection = ColorUnitCollection::buildFromSlide(slide);
    if (context.params.applyType == UpdateThemeColorParams::FromTag)
        context.hueMap = hueMapOf(context, slide, collection);
    for (const ColorUnit& unit : collection.units) {
        if (const DiagramUnit* diagram = std::get_if<DiagramUnit>(&unit))
            changeDiagramUnitColor(context, *diagram);
        else
            changeShapeUnitColor(context, *std::get<Shape*>(unit));
    }
    if (context.params.applyType == UpdateThemeColorParams::TextOnly)
        return;
    keepTextsReadable(context, collection);
    keepParagraphsReadable(context, collection);
}

} // namespace

HRESULT ChangeThemeColor::updateThemeColor(_Slide* slide, bool checkBackground, const UpdateThemeColorParams* params)
{
    if (!slide || !params)
        return E_INVALIDARG;
    if (slide->isFree())
        return E_FAIL;
    writeColorLog("ChangeThemeColor::updateThemeColor", "start slide processing",
                  QStringLiteral("index: %1, applyType: %2").arg(slide->index()).arg(params->applyType));
    const bool isKnownType =
        params->applyType >= UpdateThemeColorParams::SameIndex && params->applyType <= UpdateThemeColorParams::TextOnly;
    const bool hasShapes = slide->shapes().count() > 0;
    const HRESULT code = slide->presentation().transactionTool().change([&] {
        ChangeThemeColorContext context(*slide, checkBackground, *params);
        changeBackground(context, *slide);
        if (hasShapes && isKnownType)
            changeUnits(context, *slide);
        return S_OK;
    });
    return hasShapes ? code : E_FAIL;
}

} // namespace theme_color
