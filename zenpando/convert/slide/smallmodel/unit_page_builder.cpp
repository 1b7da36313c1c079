#include "zenpando/convert/slide/smallmodel/unit_page_builder.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/text_outlines.h"
#include "zenpando/beautify/recognition/answers/unit_diagrams.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/leaf_shapes.h"

#include <algorithm>

using namespace beautify_common_data;
using namespace BEAUTIFYDOCUMENT;

namespace slide_convert
{

namespace
{

QString subTypeOf(const KPandoBeautifyUnit& unit)
{
    const QString recognized = unit.extInfo().tags.value(TagKey::unitSubType);
    return recognized.isEmpty() ? unit.unitSubType() : recognized;
}

std::unique_ptr<Span> textNode(const QString& subType)
{
    if (subType == "b")
        return std::make_unique<Author>();
    if (subType == "c")
        return std::make_unique<Date>();
    if (subType == "d")
        return std::make_unique<Contact>();
    if (subType == "e")
        return std::make_unique<Year>();
    if (subType == "g")
        return std::make_unique<Company>();
    return std::make_unique<Text>();
}

int wholePoints(float points)
{
    constexpr float roundingError = 0.001F;
    return int(points + roundingError);
}

} // namespace

UnitPageBuilder::UnitPageBuilder(_Slide& slide, Page& page, const ShapeGuids& guids)
    : m_slide(slide)
    , m_page(page)
    , m_guids(guids)
    , m_units(&slide)
{
    m_units.refreshUnits();
}

void UnitPageBuilder::appendDiagrams()
{
    const beautify_ai_recognize::AppendedDiagrams diagrams =
        beautify_ai_recognize::appendDiagrams(m_page, m_guids, m_page.attachmentId, m_units);
    m_consumedUnits.insert(diagrams.units.begin(), diagrams.units.end());
    m_consumedShapes.insert(diagrams.shapeIds.begin(), diagrams.shapeIds.end());
}

void UnitPageBuilder::appendOutlines()
{
    std::vector<KPandoBeautifyUnit*> texts = m_units.findChildUnits({}, {}, {});
    std::erase_if(texts, [this](const KPandoBeautifyUnit* unit) {
        return !unit->shape() || unit->unitType() != "f" || isUnitConsumed(*unit);
    });
    std::stable_sort(texts.begin(), texts.end(), [](const KPandoBeautifyUnit* a, const KPandoBeautifyUnit* b) {
        return std::pair(a->shape()->top(), a->shape()->left()) < std::pair(b->shape()->top(), b->shape()->left());
    });
    for (const KPandoBeautifyUnit* text : texts) {
        bool isExample = false;
        std::unique_ptr<OutLine> outline = buildUnitTextOutline(*text, &isExample);
        if (!outline && !isExample)
            continue;
        m_consumedUnits.insert(text);
        m_page.addChild(std::move(outline));
    }
}

void UnitPageBuilder::appendFormulaAndWebShapes()
{
    for (Shape* top : m_slide.shapes().range())
        visitShapeTree(*top, [this](Shape& shape) {
            const bool isWebShape = shape.drawing().isWebShape();
            if (!isWebShape && !shape.drawing().isEquation())
                return true;
            std::unique_ptr<Picture> node;
            if (isWebShape)
                node = std::make_unique<WebShape>();
            else
                node = std::make_unique<Formula>();
            addPicture(std::move(node), &shape);
            m_consumedShapes.insert(shape.id());
            return true;
        });
}

void UnitPageBuilder::appendUnits()
{
    for (const KPandoBeautifyUnit* unit : m_units.findChildUnits({}, {}, {}))
        buildUnitNode(*unit);
}

void UnitPageBuilder::buildUnitNode(const KPandoBeautifyUnit& unit, bool isInDiagram)
{
    if (unit.isTypeHOrGraphic()) {
        for (const KPandoBeautifyUnit* child : unit.children())
            buildUnitNode(*child, isInDiagram || m_consumedUnits.count(&unit));
        return;
    }
    // What the node of a diagram leaves out always has a shape of its own.
    if ((isInDiagram && !unit.shape()) || isUnitConsumed(unit))
        return;

    const QString& letter = unit.unitTypeLetter();
    if (isTitleUnitType(letter))
        addText(std::make_unique<Title>(), unit);
    else if (isSubTitleUnitType(letter))
        addText(std::make_unique<SubTitle>(), unit);
    else if (isTextUnitType(letter) || letter == "t")
        addText(textNode(subTypeOf(unit)), unit);
    else if (letter == "j" || letter == "k")
        addLogo(unit.shape());
    else if (letter == "d")
        addPicture(std::make_unique<Picture>(), unit.shape());
    else if (unit.isUnitTypeX())
        addPicture(std::make_unique<Icon>(), unit.shape());
    else if (unit.isUnitTypeAlpha())
        addPicture(std::make_unique<Chart>(), unit.shape());
    else if (unit.isUnitTypeBeta() && unit.tagValue(TagKey::tableEmphasisType).isEmpty())
        addPicture(std::make_unique<beautify_common_data::Table>(), unit.shape());
}

void UnitPageBuilder::addText(std::unique_ptr<Span> node, const KPandoBeautifyUnit& unit)
{
    node->text = unit.unitText();
    if (node->text.endsWith(QChar::CarriageReturn))
        node->text.chop(1);
    m_page.addChild(std::move(node));
}

Picture* UnitPageBuilder::addPicture(std::unique_ptr<Picture> node, const Shape* shape)
{
    if (!shape || !m_guids.contains(shape->id()))
        return nullptr;
    node->attachmentId = m_page.attachmentId;
    node->shapeGuid = m_guids[shape->id()];
    node->width = wholePoints(shape->width());
    node->height = wholePoints(shape->height());
    Picture* added = node.get();
    m_page.addChild(std::move(node));
    return added;
}

void UnitPageBuilder::addLogo(const Shape* shape)
{
    if (auto* logo = static_cast<Logo*>(addPicture(std::make_unique<Logo>(), shape)))
        logo->placement = {logo->width, logo->height, wholePoints(shape->top()), wholePoints(shape->left())};
}

bool UnitPageBuilder::isUnitConsumed(const KPandoBeautifyUnit& unit) const
{
    const auto isConsumed = [this](int shapeId) { return m_consumedShapes.count(shapeId) > 0; };
    if (m_consumedUnits.count(&unit) || (unit.shape() && isConsumed(unit.shape()->id())))
        return true;
    const QVector<int>& ids = unit.extInfo().shapeIds; // of which others may have the rest
    return unit.extInfoState() != ExtInfoState::PartOfShape && std::any_of(ids.begin(), ids.end(), isConsumed);
}

} // namespace slide_convert
