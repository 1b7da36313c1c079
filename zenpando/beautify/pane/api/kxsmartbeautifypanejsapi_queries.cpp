// What the slide and the selection hold.
#include "zenpando/beautify/pane/api/kxsmartbeautifypanejsapi.h"

#include "host/document/shape.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/beautify/pane/controller/shape_statistics.h"
#include "zenpando/beautify/pane/controller/slide_features.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/slide_zones.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/online/matching/split_text.h"
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"
#include "zenpando/web/utils/service_urls.h"

#include <QNetworkAccessManager>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// Tells the page what the slide and the selection hold, and starts the two recognitions of text.
// Simple questions are answered from flags and values that the controller keeps, others by going
// through the shapes or units. The recognitions choose their text with targetOfType, note its id
// in m_featureShapeId and answer later through the callback; if one can't be started, the page is
// told "fail" at once. getTextToDiagramInfo leads to the split of a text into a diagram,
// getCurrentRecInfo to the textbox styles.
void KxSmartBeautifyPaneJsApi::getSupportFeatures(KxWebViewJSContext& context)
{
    QVariantList features;
    for (const SlideFeature feature : {FeatureSmartLayout, FeatureCreativeCrop, FeatureCarousel, FeatureCollage,
                                       FeatureTextToDiagram, FeatureTable, FeatureVideo, FeatureCreativeCutout}) {
        // The masked flag is sent as the number it is: a flag with the value 4 arrives as 4 or 0,
        // not as true or false. Creative crop alone is sent as a boolean, since it also depends on
        // whether cropping is denied.
        const int bit = int(m_controller.featureFlags() & feature);
        features.append(QVariantMap{
            {"feature", featureName(feature)},
            {"isSupport", feature == FeatureCreativeCrop ? QVariant(bit && !m_controller.deniesCrop()) : bit}});
    }
    KxLoggerLite::writeInfo("zenpando smart", QStringLiteral("getSupportFeatures:%1").arg(m_controller.featureFlags()));
    setResult(context, QVariant(features));
}

void KxSmartBeautifyPaneJsApi::hasPicture(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"hasPic", bool(m_controller.featureFlags() & SlideHasPictures)}});
}

void KxSmartBeautifyPaneJsApi::hasUserText(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"hasUserText", m_controller.hasUserText()}});
}

void KxSmartBeautifyPaneJsApi::getSlideInfo(KxWebViewJSContext& context)
{
    setResult(context, m_controller.slideInfo());
}

void KxSmartBeautifyPaneJsApi::getSelectionShapeType(KxWebViewJSContext& context)
{
    const ShapeRange selected = getViewSelectionShapeRange(m_controller.coreView());
    ShapeStatistics statistics;
    for (Shape* shape : selected)
        statistics.add(*shape, _shapeUnitType(shape));
    const QVariantMap kinds = statistics.shapeTypeInfo();
    // "isOk" tells whether a kind was recognised, while "data" depends on the selection alone.
    // Selected shapes of no known kind thus give false together with their count.
    QVariantMap answer{{"isOk", !kinds.isEmpty()}};
    if (selected.count() > 0)
        answer.insert("data", QVariantMap{{"selectShapeCount", selected.count()}, {"shapeTypeInfo", kinds}});
    setResult(context, answer);
}

void KxSmartBeautifyPaneJsApi::getZoneInfos(KxWebViewJSContext& context)
{
    Shape* text = targetOfType("f");
    QVector<QRect> zones;
    if (!text || (failed(getSlideZoneInfos(text, &zones)) && !zones.isEmpty()))
        return setResult(context, QVariantMap{{"status", "error"}});
    QVariantList infos;
    // "idx" counts from 1, as the size is read before the entry is added: the first zone gets 1,
    // the second 2.
    for (const QRect& zone : std::as_const(zones))
        infos.append(QVariantMap{{"idx", infos.size() + 1},
                                 {"width", zone.width()},
                                 {"height", zone.height()},
                                 {"left", zone.left()},
                                 {"top", zone.top()},
                                 {"isExt", 1}});
    setResult(context, QVariantMap{{"zoneInfos", infos}, {"status", "ok"}});
}

void KxSmartBeautifyPaneJsApi::getHasDiagramResult(KxWebViewJSContext& context)
{
    _Slide* slide = currentSlide();
    bool hasDiagram = false;
    // The tag can hold several unit types joined by '_', and one graphic type among them is
    // enough. Without a slide the range is empty and the answer is "false", sent as a text.
    for (Shape* shape : slide ? slide->shapes().range() : ShapeRange())
        hasDiagram |= std::ranges::any_of(shape->tags().value(TagKey::unitType).split('_'), isGraphicUnitType);
    setResult(context, QVariantMap{{"result", hasDiagram ? "true" : "false"}});
}

void KxSmartBeautifyPaneJsApi::getDiagramInfo(KxWebViewJSContext& context)
{
    _Slide* slide = currentSlide();
    if (!slide)
        return;
    QVariantMap info;
    KBeautifyOperations::instance().getSlideDiagramInfo(*slide, context.getValue("userDiagramId").toString(), info);
    setResult(context, info);
}

void KxSmartBeautifyPaneJsApi::setDiagramId(KxWebViewJSContext& context)
{
    QString type = context.getValue("unitType").toString();
    QString index = context.getValue("unitIndex").toString();
    // The fallback is used when the type or the index is missing, and it replaces both. The last
    // two parts count: "a*b*c*t*7" gives index "7", and once that is taken off, type "t". That is
    // also the order in which the key below ends, so a "userDiagramId" can come back as "sdUid".
    if (QStringList parts = context.getValue("sdUid").toString().split('*');
        (type.isEmpty() || index.isEmpty()) && parts.size() >= 2) {
        index = parts.takeLast();
        type = parts.last();
    }
    KBeautifySlide units(currentSlide());
    // The units have to be built before findUnit can look among them. If none fits, no result is
    // set.
    units.buildUnits();
    if (const KPandoBeautifyUnit* unit = units.findUnit(type, index)) {
        const QStringList key{unit->templateCategory(), unit->templateIndex(), unit->diagramGroupCode(),
                              unit->unitType(), unit->unitIndex()};
        setResult(context, QVariantMap{{"isOk", true}, {"userDiagramId", key.join('*')}});
    }
}

void KxSmartBeautifyPaneJsApi::getTextToDiagramInfo(KxWebViewJSContext& context)
{
    const QString callback = context.getValue("callback").toString();
    const QVariantMap parameters = context.getValue("params").toMap();
    // Without "params" nothing is started and the callback isn't called. Otherwise it hears "fail"
    // from here if the request couldn't start, and the result later if it could.
    if (!parameters.isEmpty() && !_requestSplitTextDiagram(callback, parameters["isSelect"].toBool()))
        callbackStatusToJS(callback, {}, "fail");
}

void KxSmartBeautifyPaneJsApi::getCurrentRecInfo(KxWebViewJSContext& context)
{
    const QString callback = context.getValue("callback").toString();
    const QVariantMap parameters = context.getValue("params").toMap();
    // A request that names no "type" is about a text of type "a".
    if (!requestQuickText(callback, parameters.value("type", "a").toString(), parameters["isSelect"].toBool()))
        callbackStatusToJS(callback, {}, "fail");
}

bool KxSmartBeautifyPaneJsApi::requestQuickText(const QString& callback, const QString& type, bool selects)
{
    KxPandoTextboxBeautifyDataService* styles = ZenPandoManager::instance()->getTextboxBeautifyDataService();
    Shape* text = targetOfType(type);
    if (!styles || !text)
        return false;
    // The text is chosen before this, so selecting it can't change which one is recognised.
    if (selects)
        selectFeatureShape(text);
    m_featureShapeId = text->id();
    // The order counts: the recognition takes no shape of its own and works on the textbox
    // recorded just before. If recording fails, it isn't requested.
    if (failed(styles->recordTextbox(text)) || failed(styles->requestShapeRecognition()))
        return false;
    // Drops the connection of an earlier request, whose callback then gets no answer. Without this
    // one reply would be sent to both callbacks.
    disconnect(m_textRecognition);
    m_textRecognition = connect(styles, &KxPandoTextboxBeautifyDataService::recognitionFinished, this,
                                [this, callback](const QByteArray& reply) {
                                    // The connection serves a single reply. The styles service is
                                    // shared, so a connection left in place would pass later
                                    // recognitions to this callback too.
                                    disconnect(m_textRecognition);
                                    _onFetchTextboxRecogniseFinished(callback, reply);
                                });
    return true;
}

void KxSmartBeautifyPaneJsApi::_onFetchTextboxRecogniseFinished(const QString& callback, const QByteArray& reply)
{
    const QJsonDocument answer = QJsonDocument::fromJson(reply);
    // The code has to arrive as a text: a JSON number 2000 reads as an empty string and counts as
    // a failure, as does a reply that isn't valid JSON.
    if (answer["code"].toString() != "2000") {
        callbackToJS(callback, formatResult(QVariantMap{{"callstatus", "fail"}}));
        return;
    }
    QVariantMap reading = answer["data"].toObject().toVariantMap();
    // The inner "data" is taken out, so the page gets the rest of the reading without it.
    reading.remove("data");
    TextboxStyleInfo info;
    // If the service is gone by now, the reading is still sent, with the default values of the
    // style info.
    if (KxPandoTextboxBeautifyDataService* styles = ZenPandoManager::instance()->getTextboxBeautifyDataService())
        styles->currentTemplateInfo(&info, true);
    const QVariantMap result{
        {"recognizeData", reading},  {"templateID", info.templateId},         {"textboxType", info.textboxType},
        {"fontSize", info.fontSize}, {"fontSizeTmpl", info.templateFontSize}, {"autoPop", false}};
    callbackToJS(callback, formatResult(QVariantMap{{"callstatus", "ok"}, {"result", result}}));
}

bool KxSmartBeautifyPaneJsApi::_requestSplitTextDiagram(const QString& callback, bool selects)
{
    Shape* text = targetOfType("f");
    if (!text)
        return false;
    if (selects)
        selectFeatureShape(text);
    m_featureShapeId = text->id();
    // The answer is about the text that was sent, whatever is selected by then.
    const auto answer = [this, callback, slide = SlideReference(currentSlide()),
                         id = text->id()](const QString& status, const QJsonObject& reading) {
        _onFetchStructureRecogniseFinished(callback, status, reading,
                                           slide.isUnchanged() ? slide.slide()->shapes().findById(id) : nullptr);
    };
    // The return value says whether the request was started. The reading itself comes to the
    // lambda, with this object given as its context.
    return requestSplitTextDiagram(*networkManager(), *text, this, answer, {-1, pathId().toUtf8()});
}

void KxSmartBeautifyPaneJsApi::_onFetchStructureRecogniseFinished(const QString& callback, const QString& status,
                                                                  const QJsonObject& reading, Shape* text)
{
    QVariantMap diagram;
    // The diagram info is worked out only for a status of "ok"; both steps have to succeed for the
    // page to get a result.
    const bool ok = status == "ok" && succeeded(getTextToSmartArtInfo(text, reading, &diagram));
    const QVariantMap result =
        ok ? QVariantMap{{"recognizeInfo", reading.toVariantMap()}, {"diagramInfo", diagram}} : QVariantMap();
    // A foreign status is passed on as it is, so "timeout" stays "timeout". An "ok" whose diagram
    // info couldn't be made is turned into "fail", so that "ok" never comes with an empty result.
    callbackToJS(callback,
                 formatResult(QVariantMap{{"callstatus", ok || status != "ok" ? status : "fail"}, {"result", result}}));
}
