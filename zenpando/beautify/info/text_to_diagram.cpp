// A text described as if it were a diagram already: by a service's recognition, or by its paragraphs.
#include "zenpando/beautify/info/common_data_diagram.h"
#include "zenpando/beautify/info/diagram_info.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/recognition/recognition_answer.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/paragraph_units.h"

#include "host/text/textbody.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

using OwnUnits = std::vector<std::unique_ptr<KPandoBeautifyUnit>>;

// Empty for a shape without a text body, so that callers need no check of their own.
QString wholeText(Shape& shape) // with the mark of its last paragraph
{
    const text::TextBody* body = getShapeTextBody(getDrawingShape(&shape));
    return body ? body->text(0, body->length()) : QString();
}

// Without the bullets that were typed. Nothing when a range holds no letter of the text.
std::optional<BeautifyTextRanges> rangesInText(BeautifyTextRanges ranges, int length)
{
    // The end of a range is its last letter, so it must be below the length. With a range from 0
    // to 5, a bullet of two letters moves the start to 2. A bullet of six would leave nothing and
    // fails, as does a reversed range. The difference is taken in 64 bits because two extreme ints
    // could overflow.
    for (BeautifyTextRange& range : ranges) {
        if (range.start < 0 || range.end >= length || range.end - qint64(range.start) < range.customBullet.size())
            return std::nullopt;
        range.start += range.customBullet.size();
    }
    return ranges;
}

// The unit has no shape of its own. Type, index and level come from the recognition, the template
// and unit id from the shape's own unit. The text is reached through the shape as host, limited to
// the ranges.
std::unique_ptr<KPandoBeautifyUnit> virtualUnit(const KPandoBeautifyUnit& source, const BeautifyUnitExtInfo& recognized,
                                                const BeautifyTextRanges& ranges)
{
    UnitIdentity identity;
    identity.unitType = recognized.tags.value(TagKey::unitType);
    identity.unitIndex = identity.altUnitIndex = recognized.tags.value(TagKey::unitIndex);
    identity.templateCategory = source.templateCategory();
    identity.templateIndex = source.templateIndex();
    identity.unitId = source.unitId();
    identity.layerLevel = recognized.layerLevel;
    auto unit = std::make_unique<KPandoBeautifyUnit>(nullptr, identity);
    // Tags are texts, so the flags are stored as numbers written out.
    unit->setTag(TagKey::unitHighlight, QString::number(recognized.highlight));
    unit->setTag(TagKey::unitCompatible, QString::number(recognized.compatible));
    unit->setPage(source.page());
    unit->setTextHost(source.shape());
    unit->setTextRanges(ranges);
    return unit;
}

// The first diagram that the units make; null without one. The root owns it.
const KPandoBeautifyUnit* assembleDiagram(KBeautifyUnitRoot& root, OwnUnits units)
{
    // All units have to be in the root before diagrams are looked for, since a diagram is made of
    // several of them. The returned pointer must not outlive the root.
    for (std::unique_ptr<KPandoBeautifyUnit>& unit : units)
        root.addUnit(std::move(unit));
    const std::vector<KPandoBeautifyUnit*> diagrams = root.collectGraphicUnits();
    return diagrams.empty() ? nullptr : diagrams.front();
}

// The body of a text slide that has no diagram yet, or any text on it that is no unit.
bool canBecomeDiagram(Shape& shape)
{
    KBeautifySlide slide(querySlideInterface(&shape));
    // Also turns away a shape that is not on a slide.
    if (!slide.slide() || slide.slideType() != QLatin1String("text"))
        return false;
    // The question for a diagram below needs the units, so they are built first.
    slide.buildUnits();
    if (slide.hasGraphicUnit())
        return false;
    const KPandoBeautifyUnit unit(&shape);
    // A shape that is a unit already must be one of text; for any other shape a text body is
    // enough.
    return unit.isBeautifyUnit() ? isTextUnitType(unit.unitType())
                                 : getShapeTextBody(getDrawingShape(&shape)) != nullptr;
}

} // namespace

// The text is kept together with the reading, because the ranges are positions in it and mean
// nothing once it has changed.
void KBeautifyOperations::setTextRecognition(Shape& shape, const QJsonObject& recognition)
{
    m_recognizedText = wholeText(shape);
    m_textReading = parseRecognizedSlideShapes(recognition).unit;
}

// Needs setTextRecognition before it. Returns nothing when the text has changed since then, or
// when a range does not fit.
OwnUnits KBeautifyOperations::buildVirtualUnits(Shape& shape)
{
    if (wholeText(shape) != m_recognizedText)
        return {};
    const KPandoBeautifyUnit source(&shape);
    OwnUnits units;
    for (const BeautifyUnitExtInfo& recognized : qAsConst(m_textReading.units)) {
        // A recognized unit without text makes no virtual unit, but the others still count.
        if (recognized.paragraphs.isEmpty())
            continue;
        const std::optional<BeautifyTextRanges> ranges =
            rangesInText(recognized.paragraphs.front(), m_recognizedText.size());
        // One bad range gives up the whole result, rather than describing a diagram in which a
        // part is missing.
        if (!ranges)
            return {};
        units.push_back(virtualUnit(source, recognized, *ranges));
    }
    return units;
}

// The map stays untouched when no diagram comes about.
HRESULT KBeautifyOperations::getTextToSmartArtInfo(Shape& shape, const QJsonObject& recognition, QVariantMap& info)
{
    setTextRecognition(shape, recognition);
    KBeautifyUnitRoot root;
    const KPandoBeautifyUnit* diagram = assembleDiagram(root, buildVirtualUnits(shape));
    if (!diagram)
        return E_FAIL;
    describeDiagram(*diagram, {}, info);
    return S_OK;
}

// Does without a recognition: the units come from the paragraphs of the shape itself.
HRESULT KBeautifyOperations::getTextShapeSmartArtInfo(Shape& shape, QVariantMap& info)
{
    if (!canBecomeDiagram(shape))
        return E_FAIL;
    KBeautifyUnitRoot root;
    const KPandoBeautifyUnit* diagram = assembleDiagram(root, makeParagraphUnits(KPandoBeautifyUnit(&shape)));
    if (!diagram)
        return E_FAIL;
    describeDiagram(*diagram, {{QStringLiteral("dtp"), diagram->diagramSubType()}}, info);
    return S_OK;
}

// Takes the same way as getTextToSmartArtInfo up to the diagram, then writes it as a common data
// document.
HRESULT KBeautifyOperations::buildCommonDataTree(Shape& shape, const QJsonObject& recognition, QJsonObject& tree)
{
    setTextRecognition(shape, recognition);
    KBeautifyUnitRoot root;
    const KPandoBeautifyUnit* diagram = assembleDiagram(root, buildVirtualUnits(shape));
    beautify_common_data::Root document;
    document.describeType = beautify_common_data::DescribeType::Diagram;
    // A missing diagram and one that can't be converted both leave the node null, and so end in
    // the same failure with the tree unwritten.
    document.rootNode = diagram ? buildCommonDataDiagram(*diagram) : nullptr;
    if (!document.rootNode)
        return E_FAIL;
    document.toJson(tree);
    return S_OK;
}
