/*
 * Builds the content of a diagram in three ways and hands it to execDiagram(), or reports an error
 * where there is none. A single text is sent to be split into points, with its own paragraphs as
 * the fallback; several texts are read from the slide directly; a chat's outline is parsed into
 * groups, which become a tree of items and then JSON.
 */
#include "zenpando/assistant/diagram/smartart_variants.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/diagram/run/selected_texts.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/online/matching/split_text.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

using namespace beautify_common_data;

// The service splits it into its points. Without an answer, or with one that misses words, its paragraphs count.
void AISmallModelSingleTextToSmartArtFunc::execTextToSmartArt()
{
    // Only the id is kept for the answer, as the shape or its slide may be deleted while the
    // request runs. The shape is looked up again then, and -1 stands for no source.
    const int id = sources().count() > 0 ? sources().item(1)->id() : -1;
    const auto answer = [this, id](const QString&, const QJsonObject& reading) {
        Shape* text = slide() ? slide()->shapes().findById(id) : nullptr;
        if (!text)
            return errorUiHandling(Error::NotRecognized, QStringLiteral("spOvoShape is null"));
        RecognizeData content;
        KBeautifyOperations::instance().buildCommonDataTree(*text, reading, content.diagram);
        execDiagram(holdsAllWords(content.diagram, *text) ? content : outlineOfText(*text));
    };
    Shape* text = singleTextShape(sources());
    QNetworkAccessManager* network = KxNetworkManager::instance()->networkAccessManager();
    if (!text)
        errorUiHandling(Error::NothingSelected);
    else if (!network || !requestSplitTextDiagram(*network, *text, this, answer))
        execDiagram(outlineOfText(*text));
}

void AISmallModelMultipleTextToSmartArtFunc::execTextToSmartArt()
{
    if (_Slide* page = slide())
        execDiagram(diagramOfTexts(*page, sources()));
    else
        errorUiHandling(Error::NotRecognized);
}

namespace
{

struct Group {
    QString title;
    QStringList items;
};

// "#" begins a heading, "##" a point below it. A line may name the structure.
QVector<Group> groupsOf(const QString& outline, DiagramStructureType& structure)
{
    // Starts with one empty group, so that a point before any heading has a place and last() and
    // first() are always valid.
    QVector<Group> groups{{}};
    for (const QString& line : outline.split(QLatin1Char('\n'), Qt::SkipEmptyParts)) {
        // Has to be tested before "#", which such a line begins with as well.
        if (line.startsWith(QLatin1String("##"))) {
            groups.last().items.append(line.mid(2));
        } else if (line.startsWith(QLatin1Char('#'))) {
            // The first heading fills the group that is already there. "#A", "##b", "#C" thus give
            // two groups: A with b, and C without points.
            if (!groups.last().title.isEmpty())
                groups.append(Group());
            groups.last().title = line.mid(1);
        } else if (const DiagramStructureType named = structureFromMessage(line); named != DiagramStructureType::None) {
            structure = named;
        }
    }
    return groups;
}

template<class Node>
void addText(ContainerNode& parent, const QString& text)
{
    if (text.isEmpty())
        return;
    auto node = std::make_unique<Node>();
    node->text = text;
    parent.addChild(std::move(node));
}

} // namespace

void AILLMTextToSmartArtFunc::execTextToSmartArt()
{
    // Holds unless a line of the outline names another structure.
    DiagramStructureType structure = DiagramStructureType::Parallel;
    const QString outline = param("message").toMap().value(QStringLiteral("content")).toString();
    const QVector<Group> groups = groupsOf(outline, structure);
    auto diagram = std::make_unique<Diagram>();
    diagram->type = DiagramType(structureIndexFromType(structure));
    const bool hasCentre = structure == DiagramStructureType::Distribution;
    // With a centre, the only heading becomes the title of the whole diagram and its points the
    // parts, so a second heading would have no place.
    if (hasCentre && groups.size() != 1)
        return errorUiHandling(Error::NotRecognized);
    if (hasCentre)
        addText<Title>(*diagram, groups.first().title);
    RecognizeData content;
    for (const Group& group : groups) {
        auto item = std::make_unique<DiagramItem>();
        if (!hasCentre)
            addText<Title>(*item, group.title);
        for (const QString& text : group.items)
            addText<Text>(*item, text);
        // Adds 1 for an item with a title or a text, and must come before the item is moved away.
        // Empty groups are neither counted nor added, so an outline without usable lines ends in
        // the error below.
        content.itemCount += !item->children().empty();
        if (!item->children().empty())
            diagram->addChild(std::move(item));
    }
    if (content.itemCount == 0)
        return errorUiHandling(Error::NotRecognized);
    Root root;
    root.describeType = DescribeType::Diagram;
    root.rootNode = std::move(diagram);
    root.toJson(content.diagram);
    execDiagram(content);
}
