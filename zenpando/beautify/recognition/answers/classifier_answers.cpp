/*
 * Turns the classifiers' JSON into a page or a diagram that a Root owns. For a page, beginPage()
 * sets the scale and registers an attachment, the context collects the slide's shapes, and a node
 * builder matches the answer to them. Shapes of known diagrams must be excluded before collecting,
 * since that is when the exclusions are read. A text diagram takes its words either from the
 * answer itself or from the lines of one shape.
 */
#include "zenpando/beautify/recognition/answers/classifier_answers.h"

#include "zenpando/beautify/recognition/answers/page_nodes.h"
#include "zenpando/beautify/recognition/asking/shape_descriptions.h"

#include "host/document/shaperange.h"
#include "host/runtime/language.h"

#include <QRegularExpression>
#include <QUuid>

using namespace beautify_common_data;

namespace beautify_ai_recognize
{

namespace
{

// Null for an answer that tells of no page.
std::unique_ptr<Page> beginPage(ClassifierAnswerContext& context, const QJsonValue& answer, Root& root,
                                const QSize& imageSize)
{
    // Both checks come before the attachment is added, so a refused answer leaves no entry behind
    // in the root. The scale set here is needed by all later matching.
    if (!answer["page_type"].isDouble() || !context.setImageSize(imageSize))
        return nullptr;
    auto page = std::make_unique<Page>();
    page->type = pageTypeOfAnswer(answer);
    page->width = int(context.slideSize().width());
    page->height = int(context.slideSize().height());
    // The same id goes into the page, its nodes and the attachment item; it ties them together.
    page->attachmentId = QUuid::createUuid().toString(QUuid::Id128);
    AttachmentItem& file = root.attachment.items.emplace_back();
    file.format = AttachmentFormat::Presentation;
    file.attachmentId = page->attachmentId;
    return page;
}

bool mayHaveDiagrams(const Page& page)
{
    return page.type == PageType::Contents || page.type == PageType::Text;
}

std::set<int> addUnitDiagramNodes(Page& page, const ShapeGuids& guids, _Slide& slide)
{
    // Tags go first: diagrams are recognized only if the tags yield no shape. The ids returned are
    // those that parsePageShapes() keeps out of the page's other content.
    const std::set<int> tagged = appendTaggedDiagrams(page, guids, page.attachmentId, slide);
    return tagged.empty() ? appendRecognizedDiagrams(page, guids, page.attachmentId, slide) : tagged;
}

QJsonValue withMatchedShapeIds(ClassifierAnswerContext& context, const QJsonValue& element)
{
    QJsonArray ids;
    // Matches are lines, not shapes, so two matched lines of one shape put its id in twice.
    for (const KVirtualTextShape* line : context.matchVirtualShapes(element))
        ids.append(line->shapeId);
    if (ids.isEmpty())
        return element;
    QJsonObject annotated = element.toObject();
    annotated["shape_ids"] = ids;
    return annotated;
}

QJsonValue annotatedElement(ClassifierAnswerContext& context, const QJsonValue& element)
{
    const int classId = element["class_id"].toInt();
    // A diagram is passed through as it is. For an outline the ids go to its items and not to the
    // outline itself.
    if (classId == diagramClass)
        return element;
    if (classId != outlineClass)
        return withMatchedShapeIds(context, element);
    QJsonArray items;
    for (const QJsonValue item : element["outline"].toArray())
        items.append(withMatchedShapeIds(context, item));
    QJsonObject annotated = element.toObject();
    annotated["outline"] = items;
    return annotated;
}

} // namespace

QJsonArray answersOf(const QJsonDocument& reply)
{
    // A failure and a success without data look the same to callers: an empty array.
    return reply["msg"] == QLatin1String("success") ? reply["data"].toArray() : QJsonArray();
}

void setRootDescribeType(Root& root, DescribeType type)
{
    // The same type again, or one out of range, changes nothing and keeps the node.
    if (type == root.describeType || type < DescribeType::Page || type > DescribeType::Diagram)
        return;
    root.describeType = type;
    root.rootNode.reset();
}

bool parsePageShapes(ClassifierAnswerContext& context, _Slide& slide, const QJsonValue& answer, Root& root,
                     const QSize& imageSize, const ShapeGuids& guids)
{
    setRootDescribeType(root, DescribeType::Page);
    std::unique_ptr<Page> page = beginPage(context, answer, root, imageSize);
    if (!page)
        return false;
    // Must come before collectSlideShapes(); afterwards the diagrams' texts would already be in
    // the lists and could appear a second time as page content.
    if (mayHaveDiagrams(*page))
        context.excludedShapeIds.merge(addUnitDiagramNodes(*page, guids, slide));
    context.collectSlideShapes(slide);
    arrangePageNodes(*page, PageNodeBuilder(context, guids, page->attachmentId).buildPageShapeNodes(answer), slide,
                     guids);
    // Set only at the end. On failure the root has no new page, though its old node may be gone
    // through the change of type above.
    root.rootNode = std::move(page);
    return true;
}

bool parsePageAnswer(ClassifierAnswerContext& context, _Slide& slide, const QJsonDocument& reply, Root& root,
                     const QSize& imageSize, const ShapeGuids& guids)
{
    const QJsonArray answers = answersOf(reply);
    // One slide was asked about, so any other number of answers is refused.
    return answers.size() == 1 && parsePageShapes(context, slide, answers.first(), root, imageSize, guids);
}

bool parsePageShapesForTags(ClassifierAnswerContext& context, _Slide& slide, const QJsonValue& answer, Root& root,
                            const QSize& imageSize, ShapeGuids guids, bool skipUnitNodes)
{
    std::unique_ptr<Page> page = beginPage(context, answer, root, imageSize);
    if (!page)
        return false;
    // These shapes are left out even when skipUnitNodes is set: their diagrams are then missing
    // from the page, and their texts don't turn up as plain ones.
    if (mayHaveDiagrams(*page))
        context.excludedShapeIds.merge(collectGraphicUnitShapeIds(slide));
    context.collectSlideShapes(slide);
    // Has to follow the collecting, which supplies the ids, and precede the builders, which take
    // the guids. Shape 7 is called "7". The map is a copy, so the caller's stays as it was.
    if (guids.isEmpty())
        for (const int id : context.collectedShapeIds())
            guids.insert(id, QString::number(id));
    if (!skipUnitNodes)
        addUnitDiagramNodes(*page, guids, slide);
    for (NodePtr& node : PageNodeBuilder(context, guids, page->attachmentId).buildPageShapeNodes(answer))
        page->addChild(std::move(node));
    root.rootNode = std::move(page);
    return true;
}

void annotateShapeIds(ClassifierAnswerContext& context, _Slide& slide, QJsonObject& answer, const QSize& imageSize)
{
    // The answer is left untouched when there is no usable scale.
    if (!context.setImageSize(imageSize))
        return;
    context.excludedShapeIds.merge(collectGraphicUnitShapeIds(slide));
    context.collectSlideShapes(slide);
    QJsonArray elements;
    for (const QJsonValue element : answer.value("page_shapes").toArray())
        elements.append(annotatedElement(context, element));
    answer["page_shapes"] = elements;
}

PageType pageTypeOfAnswer(const QJsonValue& answer)
{
    const int type = answer["page_type"].toInt();
    // Numbers out of range become End. A missing type reads as 0 and can't be told from a real 0
    // here, which is why beginPage() checks for a number first.
    return type >= 0 && type < int(PageType::End) ? PageType(type) : PageType::End;
}

QString extractYear(const QString& line)
{
    static const QRegularExpression fourDigits(QStringLiteral("\\b(\\d{4})\\b"));
    static const QRegularExpression twoAtTheEnd(QStringLiteral("[/\\\\](\\d\\d)$"));
    // Looks for digits directly before the word for year. If that word is "年", "2024年报告" has it at
    // 4, start goes back to 0, and mid(0, 5) gives "2024年". Without the word, the index is -1 and
    // the loop and the test both pass it by.
    const int word = line.indexOf(ovrt::kCachedTr("zenpando_translate", "year"));
    int start = word;
    while (start > 0 && line[start - 1].isDigit())
        --start;
    if (start < word)
        return line.mid(start, word - start + 1);
    // Then four digits standing alone: "March 2023" gives "2023".
    if (const QRegularExpressionMatch year = fourDigits.match(line); year.hasMatch())
        return year.captured(1);
    // Last, two digits after a slash at the end, taken as this century: "05/24" gives "2024". A
    // line with no year comes back whole.
    const QRegularExpressionMatch year = twoAtTheEnd.match(line);
    return year.hasMatch() ? QLatin1String("20") + year.captured(1) : line;
}

bool parseTextDiagramAnswer(ClassifierAnswerContext& context, const QJsonDocument& reply, Diagram& diagram,
                            int* itemCount, const TextDiagramSource& source)
{
    const QJsonArray pages = answersOf(reply);
    // The answer must be one page holding a single element, the root of the tree.
    if (!context.setImageSize(textImageSize) || pages.size() != 1 || pages.first().toArray().size() != 1)
        return false;
    if (!source.usePositionText) {
        if (!source.shapes || source.shapes->count() != 1)
            return false;
        // Without this the context would have no lines to match the items against. Words taken
        // from the answer need no shape at all.
        context.collectOnly(*source.shapes->item(1));
    }
    const bool hasItems = buildClassIdTree(pages.first()[0], diagram, [&](const QJsonValue& item) {
        auto span = std::make_unique<Span>();
        span->text = source.usePositionText ? item["position_text"].toString().trimmed()
                                            : textOfLines(context.matchVirtualShapes(item));
        span->shapeGuid = source.shapeGuid;
        span->attachmentId = source.attachmentId;
        // Null stands for an item without words, so no empty span is made.
        return span->text.isEmpty() ? nullptr : std::move(span);
    });
    if (!hasItems)
        return false;
    *itemCount = int(diagram.children().size());
    // A single point has no order, so only two or more make a sequence. The count is written on
    // success alone.
    diagram.type = *itemCount == 1 ? DiagramType::Discrete : DiagramType::Sequence;
    return true;
}

bool buildTextDiagramData(ClassifierAnswerContext& context, const QJsonDocument& reply, QJsonObject* out,
                          int* itemCount, const TextDiagramSource& source)
{
    auto diagram = std::make_unique<Diagram>();
    if (!parseTextDiagramAnswer(context, reply, *diagram, itemCount, source))
        return false;
    Root root;
    // Has to come before the node is put in, because a change of type drops the node the root
    // holds.
    setRootDescribeType(root, DescribeType::Diagram);
    root.rootNode = std::move(diagram);
    root.toJson(*out);
    return true;
}

} // namespace beautify_ai_recognize
