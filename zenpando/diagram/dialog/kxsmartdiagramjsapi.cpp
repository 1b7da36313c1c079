#include "zenpando/diagram/dialog/kxsmartdiagramjsapi.h"

#include "host/document/pictureformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/web/kxcommonjsapi.h"
#include "zenpando/diagram/apply/diagram_apply_services.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/diagram/apply/user_content.h"
#include "zenpando/diagram/dialog/kxsmartdiagramrecdataservice.h"
#include "zenpando/diagram/run/selected_texts.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/online/requests/ai_payload.h"

#include <QJsonArray>
#include <QJsonDocument>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using Api = KxSmartDiagramJsApi;
using ovolite::KxCommonJsApi;

namespace
{

ShapeRange picturesAmong(const ShapeRange& shapes)
{
    std::vector<Shape*> pictures;
    std::copy_if(shapes.begin(), shapes.end(), std::back_inserter(pictures), [](const Shape* shape) {
        return !shape->picture().isNull() && !shape->drawing().hasMedia() && !shape->drawing().isEmbeddedObject();
    });
    return ShapeRange(pictures);
}

constexpr int fewestNewItems = 2;
constexpr int mostNewItems = 6;

QJsonObject membersOf(const EncryptedData& content)
{
    return {{"diagram_item_cnt", content.itemCount},
            {"encrypted_diagram", content.encryptedDiagram},
            {"encrypted_aes_key", content.encryptedAesKey}};
}

QVariantList idsOf(const ShapeRange& shapes)
{
    QVariantList ids;
    for (const Shape* shape : shapes)
        ids.append(shape->id());
    return ids;
}

} // namespace

Api::KxSmartDiagramJsApi(KxWebViewContainer* container, QObject* parent)
    : KxWebViewAsynJSObject(container, parent)
    , m_selection(ai_text_to_smartart::describeSelection())
    , m_requests(std::make_unique<TextToDiagramRequests>())
{
}

Api::~KxSmartDiagramJsApi() = default;

void Api::getStructure(KxWebViewJSContext& context)
{
    readSelection(context.getValue("callback").toString());
}

void Api::readSelection(const QString& callback)
{
    using namespace ai_text_to_smartart;
    ++m_choice;
    m_service.reset(); // it works on the former reading
    if (m_data && m_data->presentation())
        m_data->transCountHelper()->undoCounted();
    m_data = std::make_shared<AITextToSmartArtData>();
    if (m_selection.value("presentation").value<void*>() != static_cast<void*>(getActivePresentation()))
        return answer(callback, {}, {}); // it has closed, or another one is in front
    m_data->init(m_selection);
    const ShapeRange selected(m_data->targetShapes());
    _Slide* slide = m_data->selectionSlide();
    const ShapeRange diagram = slide ? shapesOfDiagramWith(*slide, selected) : ShapeRange();
    const bool hasWords = !shapeTexts(selected).isEmpty();
    const ShapeRange pictures = hasWords ? ShapeRange() : picturesAmong(selected);
    if (diagram.count() == 0 && pictures.count() == 0 && !hasWords)
        return offerNewOnes(callback);

    m_place.slideSize = slide->size();
    if (diagram.count() > 0) {
        QVariantMap whole = m_selection;
        whole["SelectShapeIDs"] = idsOf(diagram);
        m_data->init(whole);
        m_place.area = rectTwipsToPoints(
            diagramFrameRect(diagram, diagram.outerRectangle().center()).value_or(diagram.outerRectangle()));
        return makeReader(callback, QStringLiteral("diagram")).fetchDiagramStructure(*slide, diagram);
    }
    m_place.area = diagramRoom(*slide, hasWords ? replaceableTexts(selected) : pictures);
    if (!hasWords)
        return makeReader(callback, QStringLiteral("picture")).fetchPictureStructure(*slide, pictures);
    if (m_command && !m_command->property("encrypted_diagram").toString().isEmpty())
        return answer(callback, QStringLiteral("text"), {});
    makeReader(callback, QStringLiteral("text")).requestRecognition(*slide, selected);
}

void Api::offerNewOnes(const QString& callback)
{
    if (!m_data->hasSelection()) {
        m_data = std::make_shared<ai_text_to_smartart::KExcludeSelectedShapeSmartArtData>();
        m_data->init(m_selection);
    }
    _Slide* slide = m_data->selectionSlide();
    if (!slide)
        return answer(callback, {}, {});
    m_place = {diagramRoom(*slide, emptyTexts(ShapeRange(m_data->targetShapes()))), slide->size()};
    answer(callback, QStringLiteral("insert"), {});
}

KxSmartDiagramRecDataService& Api::makeReader(const QString& callback, const QString& source)
{
    auto* reader = new KxSmartDiagramRecDataService(this);
    connect(reader, &KxSmartDiagramRecDataService::diagramStructFinished, this,
            [this, callback, source, reader](bool ok, const RecognizeData& data) {
                reader->deleteLater();
                answer(callback, ok ? source : QString(), data);
            });
    return *reader;
}

// Without words, too, a diagram is made in the slide's colours.
QJsonArray Api::sealEmptyDiagrams(_Slide& slide)
{
    m_emptyContents.clear();
    QJsonArray sealed;
    QJsonObject look;
    addLook(look, slide);
    for (int items = fewestNewItems; items <= mostNewItems; ++items) {
        QJsonObject diagram = emptyDiagram(items).diagram;
        for (auto member = look.begin(); member != look.end(); ++member)
            diagram.insert(member.key(), *member);
        EncryptedData content{items, {}, {}};
        if (!encryptAiRequestPayload(diagram, content.encryptedDiagram, content.encryptedAesKey))
            continue;
        m_emptyContents.insert(items, content);
        sealed.append(membersOf(content));
    }
    return sealed;
}

void Api::answer(const QString& callback, const QString& source, const RecognizeData& data)
{
    m_source = source;
    m_content = {data.itemCount, {}, {}};
    _Slide* slide = m_data->selectionSlide();
    const auto given = [this](const char* name) { return m_command ? m_command->property(name) : QVariant(); };
    bool ok = !source.isEmpty() && slide;
    if (ok && source == QLatin1String("text") && !given("encrypted_diagram").toString().isEmpty()) {
        m_content = {given("diagram_item_cnt").toInt(), given("encrypted_diagram").toString(),
                     given("encrypted_aes_key").toString()};
    } else if (ok && !data.diagram.isEmpty()) {
        QJsonObject diagram = data.diagram;
        addLook(diagram, *slide);
        ok = encryptAiRequestPayload(diagram, m_content.encryptedDiagram, m_content.encryptedAesKey);
    }
    QJsonObject answered = placeMembers(m_place);
    const QJsonObject content = membersOf(m_content);
    for (auto member = content.begin(); member != content.end(); ++member)
        answered.insert(member.key(), *member);
    answered["source"] = source;
    if (ok && source == QLatin1String("insert"))
        answered["empty_diagrams"] = sealEmptyDiagrams(*slide);
    const QJsonObject news{{"status", ok ? "ok" : "fail"}, {"data", ok ? answered : QJsonObject()}};
    callbackToJS(callback, QString::fromUtf8(QJsonDocument(news).toJson(QJsonDocument::Compact)));
}

void Api::makeService(const QString& source)
{
    if (source == QLatin1String("insert"))
        m_service = std::make_unique<KInsertSmartArtDataService>(m_data);
    else if (source == QLatin1String("picture"))
        m_service = std::make_unique<KPictureToDiagramDataService>(m_data);
    else if (source == QLatin1String("diagram"))
        m_service = std::make_unique<KDiagramToDiagramSmartartDataService>(m_data);
    else
        m_service = std::make_unique<KTextToSmartArtDataService>(m_data);
    connect(m_service.get(), &ZENTextToSmartArtDataService::applyFinish, this, [this](bool ok) {
        callbackToJS(QStringLiteral("applyTemplateFinished"), KxCommonJsApi::formatResult(ok));
    });
}

void Api::applyDiagram(KxWebViewJSContext& context)
{
    const QVariantMap item = context.getValue("item").toMap();
    const bool isTheme = context.arguments().value("isTheme", true).toBool();
    if (item.isEmpty() || m_source.isEmpty())
        return KxCommonJsApi::setResult(context, QVariantMap{{"result", "fail"}});
    if (!m_service)
        makeService(m_source);
    m_service->cancelDownload(); // of an earlier choice
    m_service->setKeepSourceFormat(!isTheme);
    m_service->setResourceInfo(item.value("file_type").toInt(), item.value("id").toString());

    TemplateInfo chosen;
    chosen.id = item.value("id").toInt();
    chosen.rid = item.value("rid").toInt();
    chosen.resourceKeyId = item.value("resource_key").toInt();
    chosen.name = item.value("name").toString();
    chosen.content = m_content;
    if (m_source == QLatin1String("insert"))
        chosen.content = m_emptyContents.value(context.getValue("item_count").toInt());
    const int number = ++m_choice;
    m_requests->requestDownloadToken(chosen, m_place).finally(this, [this, number](const Settled<TemplateInfo>& found) {
        if (number != m_choice)
            return;
        if (!found.isOk() || !m_service->apply(found.value().downloadUrl))
            callbackToJS(QStringLiteral("applyTemplateFinished"), KxCommonJsApi::formatResult(false));
    });
    KxCommonJsApi::setResult(context, QVariantMap{{"result", "ok"}});
}

void Api::takeBack(KxWebViewJSContext& context)
{
    ++m_choice;
    m_service.reset();
    if (m_data && m_data->presentation())
        m_data->transCountHelper()->undoCounted();
    KxCommonJsApi::setResult(context, QVariantMap{{"result", "ok"}});
}
