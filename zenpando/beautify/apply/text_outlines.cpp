/*
 * Texts become trees in two stages: a flat list of items with levels, read from paragraphs or
 * recognised ranges, and then the nodes built from it. Blank items are dropped while the list is
 * made, so empty nodes in a diagram stand only for skipped levels. A diagram counts from its
 * highest level in use, whereas the outline of a unit takes the levels as they are.
 */
#include "zenpando/beautify/apply/text_outlines.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace beautify_common_data;

namespace
{

struct Item {
    int level; // from 1
    QString text;
};

void addItem(std::vector<Item>& items, int level, QString text)
{
    if (text.endsWith(QChar::CarriageReturn))
        text.chop(1);
    if (!text.trimmed().isEmpty())
        items.push_back({level, text});
}

std::vector<Item> paragraphItems(const text::TextBody& body)
{
    std::vector<Item> items;
    for (int number = 0; number < body.paragraphCount(); ++number) {
        const text::TextSpan span = body.paragraph(number);
        addItem(items, paragraphLevel(body.paragraphProperties(span.start)) + 1, body.text(span.start, span.length));
    }
    return items;
}

// The end of a range is included: 2 to 5 gives 5 - 2 + 1 = 4 letters. An end behind the text is
// cut, and a start behind it yields an empty text that addItem drops.
std::vector<Item> recognizedItems(const text::TextBody& body, const BeautifyUnitExtInfo& info)
{
    const QString text = body.text(0, body.length());
    std::vector<Item> items;
    for (const BeautifyTextRanges& ranges : info.paragraphs)
        for (const BeautifyTextRange& range : ranges)
            if (range.start >= 0 && range.end >= range.start)
                addItem(items, range.outline,
                        text.mid(range.start, std::min(range.end, text.size()) - range.start + 1));
    return items;
}

} // namespace

std::unique_ptr<Diagram> buildTextDiagramOutline(Shape& shape, bool allowSingleParagraph)
{
    const text::TextBody* body = shape.drawing().textBody();
    if (!body || KBeautifyShapeUnit(&shape).isPresetTextUnchanged())
        return nullptr;
    const std::vector<Item> items = paragraphItems(*body);
    if (items.size() < (allowSingleParagraph ? 1U : 2U))
        return nullptr;

    const int top =
        std::min_element(items.begin(), items.end(), [](auto& a, auto& b) { return a.level < b.level; })->level;
    auto diagram = std::make_unique<Diagram>();
    std::vector<ContainerNode*> parents{diagram.get()}; // of the next item of each level
    // Levels 2, 4, 2 become 0, 2, 0. The second item first adds an empty span below the first one,
    // then its own below that; the third cuts parents back to the diagram and so becomes a sibling
    // of the first.
    for (const Item& item : items) {
        const auto level = size_t(item.level - top);
        parents.resize(std::min(parents.size(), level + 1));
        while (parents.size() <= level + 1) {
            auto span = std::make_unique<Span>();
            if (parents.size() == level + 1)
                span->text = item.text;
            ContainerNode* parent = parents.back();
            // The plain pointer has to be stored before the span is moved into its parent.
            parents.push_back(span.get());
            parent->addChild(std::move(span));
        }
    }
    // Only the top level counts: one heading with five items below it is Discrete.
    diagram->type = diagram->children().size() == 1 ? DiagramType::Discrete : DiagramType::Sequence;
    return diagram;
}

std::unique_ptr<OutLine> buildUnitTextOutline(const KPandoBeautifyUnit& unit, bool* presetTextOnly)
{
    const text::TextBody* body = unit.shape() ? unit.shape()->drawing().textBody() : nullptr;
    const bool isExample = body && unit.isPresetTextUnchanged();
    // Set before the early return, so that a caller can tell an example from a shape without text
    // when both give null.
    if (presetTextOnly)
        *presetTextOnly = isExample;
    if (!body || isExample)
        return nullptr;

    // Once there is recognition info, its ranges alone decide; if they yield no item, the answer
    // is null and the paragraphs aren't tried.
    const std::vector<Item> items =
        unit.extInfoState() == ExtInfoState::None ? paragraphItems(*body) : recognizedItems(*body, unit.extInfo());
    auto root = std::make_unique<OutLine>();
    for (const Item& item : items) {
        auto entry = std::make_unique<OutLine>();
        entry->text = item.text;
        root->addAtLevel(std::move(entry), item.level);
    }
    return items.empty() ? nullptr : std::move(root);
}
