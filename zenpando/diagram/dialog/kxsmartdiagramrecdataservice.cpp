#include "zenpando/diagram/dialog/kxsmartdiagramrecdataservice.h"

#include "host/base/openwork.h"
#include "host/document/pictureformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/info/common_data_diagram.h"
#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/beautify/recognition/asking/zentextrecognizer.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/diagram/apply/user_content.h"
#include "zenpando/diagram/run/selected_texts.h"
#include "zenpando/diagram/run/text_items.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/online/matching/split_text.h"
#include "zenpando/online/uploads/completecommondataattachments.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include <QJsonArray>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace beautify_common_data;
using Service = KxSmartDiagramRecDataService;

namespace
{

constexpr int fewestItems = 2;

bool usesVisionModel()
{
    constexpr int parameters = 51648;
    constexpr int group = 60;
    const IKPomraCoreLite* core = getPomraCoreLite();
    return core && core->parameters(group, parameters)["is_use_vision_model"].toInt() != 0;
}

bool holdsAny(const KPandoBeautifyUnit& unit, const ShapeRange& shapes)
{
    const std::vector<Shape*> own = unit.shapes();
    return std::any_of(own.begin(), own.end(), [&](const Shape* shape) {
        return std::find(shapes.begin(), shapes.end(), shape) != shapes.end();
    });
}

// The lines of a text are points of their own: one node for each.
QJsonValue withLinesApart(const QJsonValue& tree)
{
    if (tree.isArray()) {
        QJsonArray nodes;
        for (const QJsonValue entry : tree.toArray()) {
            QJsonObject node = withLinesApart(entry).toObject();
            const QStringList lines = node["text"].toString().split(QChar::CarriageReturn, Qt::SkipEmptyParts);
            if (!entry.isObject() || node["node_type"].toString() != "nt_text" || lines.size() < 2) {
                nodes.append(entry.isObject() ? QJsonValue(node) : entry);
                continue;
            }
            for (const QString& line : lines) {
                node["text"] = line;
                nodes.append(node);
            }
        }
        return nodes;
    }
    QJsonObject members = tree.toObject();
    for (auto member = members.begin(); member != members.end(); ++member)
        if (member->isArray() || member->isObject())
            *member = withLinesApart(*member);
    return members;
}

int itemsOf(const QJsonObject& document)
{
    Root root;
    const auto* diagram = root.fromJson(document) ? dynamic_cast<const Diagram*>(root.rootNode.get()) : nullptr;
    return diagram ? int(diagram->children().size()) : 0;
}

} // namespace

ShapeRange shapesOfDiagramWith(_Slide& slide, const ShapeRange& shapes)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    for (KPandoBeautifyUnit* unit : units.collectGraphicUnits())
        if (holdsAny(*unit, shapes))
            return makeShapeRange(collectUnitTree({unit}), false);
    return {};
}

Service::KxSmartDiagramRecDataService(QObject* parent)
    : QObject(parent)
{
}

Service::~KxSmartDiagramRecDataService() = default;

void Service::finishLater(const RecognizeData& data)
{
    const auto work = std::make_shared<OpenWork>(QStringLiteral("reading what a diagram is to hold"));
    QMetaObject::invokeMethod(
        this, [this, data, work] { emit diagramStructFinished(!data.diagram.isEmpty(), data); }, Qt::QueuedConnection);
}

// --- texts ---

void Service::requestRecognition(_Slide& slide, const ShapeRange& texts)
{
    m_slide = SlideReference(&slide);
    Shape* text = singleTextShape(texts);
    if (!text)
        return finishLater(diagramOfTexts(slide, texts));
    m_textId = text->id();
    const RecognizeData own = outlineOfText(*text);
    if (own.itemCount >= fewestItems)
        return finishLater(own);
    if (usesVisionModel())
        recognizeByModel(*text);
    else
        requestSplitText(*text);
}

void Service::requestSplitText(Shape& text)
{
    const auto answer = [this](const QString& status, const QJsonObject& reading) {
        _Slide* slide = m_slide.isUnchanged() ? m_slide.slide() : nullptr;
        Shape* asked = slide ? slide->shapes().findById(m_textId) : nullptr;
        RecognizeData data;
        if (!asked || status != "ok" || failed(buildCommonDataTree(asked, reading, &data.diagram)))
            return recognizeLocally();
        data.itemCount = itemsOf(data.diagram);
        emit diagramStructFinished(true, data);
    };
    QNetworkAccessManager* network = KxNetworkManager::instance()->networkAccessManager();
    if (!network || !requestSplitTextDiagram(*network, text, this, answer))
        recognizeLocally();
}

void Service::recognizeByModel(Shape& text)
{
    using beautify_ai_recognize::ZenTextRecognizer;
    auto* recognizer = new ZenTextRecognizer(this);
    connect(recognizer, &ZenTextRecognizer::recognizeFinished, this,
            [this, recognizer](RunnerResult result, const QJsonDocument& reply) {
                recognizer->deleteLater();
                _Slide* slide = m_slide.slide();
                RecognizeData data;
                beautify_ai_recognize::ClassifierAnswerContext context(slide ? &slide->presentation() : nullptr);
                if (!slide || result != RunnerResult::Success ||
                    !beautify_ai_recognize::buildTextDiagramData(context, reply, &data.diagram, &data.itemCount))
                    return recognizeLocally();
                emit diagramStructFinished(true, data);
            });
    recognizer->recognize(&text.page().presentation(), &text, makeTempPptxObjectKey());
}

void Service::recognizeLocally()
{
    _Slide* slide = m_slide.slide();
    Shape* text = slide ? slide->shapes().findById(m_textId) : nullptr;
    finishLater(text ? outlineOfText(*text) : RecognizeData());
}

// --- diagrams and pictures ---

void Service::fetchDiagramStructure(_Slide& slide, const ShapeRange& diagram)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    for (KPandoBeautifyUnit* unit : units.collectGraphicUnits()) {
        if (!holdsAny(*unit, diagram))
            continue;
        std::unique_ptr<Diagram> node = buildCommonDataDiagram(*unit);
        const int items = node ? int(node->children().size()) : 0;
        if (items == 0)
            break;
        keepFigures(*node, countersIn(diagram));
        m_root = std::make_unique<Root>();
        m_root->rootNode = std::move(node);
        return sendPictures(slide, items);
    }
    finishLater({});
}

void Service::fetchPictureStructure(_Slide& slide, const ShapeRange& pictures)
{
    auto diagram = std::make_unique<Diagram>();
    QRectF all;
    for (const Shape* shape : pictures) {
        if (shape->picture().isNull())
            continue;
        auto picture = std::make_unique<Picture>();
        picture->shapeGuid = QString::number(shape->id());
        picture->width = int(shape->width());
        picture->height = int(shape->height());
        all |= shape->frame();
        auto item = std::make_unique<DiagramItem>();
        item->addChild(std::move(picture));
        diagram->addChild(std::move(item));
    }
    const int items = int(diagram->children().size());
    if (items == 0)
        return finishLater({});
    diagram->type = DiagramType::Picture;
    diagram->width = int(all.width());
    diagram->height = int(all.height());
    m_root = std::make_unique<Root>();
    m_root->rootNode = std::move(diagram);
    sendPictures(slide, items);
}

void Service::sendPictures(_Slide& slide, int items)
{
    m_root->describeType = DescribeType::Diagram;
    const auto finish = [this, items] {
        RecognizeData data;
        data.itemCount = items;
        m_root->toJson(data.diagram);
        data.diagram = withLinesApart(data.diagram).toObject();
        finishLater(data);
    };
    m_uploader = std::make_unique<CompleteCommonDataAttachments>(*m_root, slide);
    connect(m_uploader.get(), &CompleteCommonDataAttachments::finish, this, finish);
    if (!m_uploader->start())
        finish();
}
