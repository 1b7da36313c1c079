/*
 * Serves the calls from the page of designs for one slide and leaves pictures and applying to the
 * service. Slide data reaches the page as a script variable, first when its script is ready and
 * again when the command tells that the window is opened anew. Answers go back through callbacks
 * whose names the page sends along. Opening and step times, and the use of a design, are reported
 * on the way.
 */
#include "zenpando/beautify/singleslide/pages/kxpandobeautifysingleslidejsapi.h"

#include "host/runtime/kdcinfoc.h"
#include "host/shell/kcommand.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/singleslide/beautifyslideinfo.h"

#include <QJsonDocument>

using Api = KxPandoBeautifySingleSlideJsApi;
using Service = KxPandoBeautifySingleSlideService;

Api::KxPandoBeautifySingleSlideJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifySingleSlideJsApiBase(container, pageWidget)
{
    m_pageSpan.setBegin();
    // The name is emptied before the answer goes out, so one request isn't answered twice under
    // its name.
    connect(&service(), &Service::requestPreviewUrlFinish, this,
            [this](const QVariantMap& answer) { callbackResult(std::exchange(m_previewCallback, {}), answer); });
    connect(&service(), &Service::applyFinish, this, &Api::postClickEvent);
    connect(this, &KxWebViewJsApiBase::cancelDownloadTemplate, this, &Api::cancelAll);
}

void Api::init()
{
    // The command of the button tells when its user has gone to another slide.
    if (command() && command()->metaObject()->indexOfSignal("notifyTabChange()") >= 0)
        connect(command(), SIGNAL(notifyTabChange()), this, SLOT(takeCurrentSlide()));
    service().prepareCurrentSlide();
    KxBeautifySingleSlideJsApiBase::init();
}

void Api::takeCurrentSlide()
{
    // Nothing is lost by returning here: onScriptReady sends the data and prepares the slide
    // itself.
    if (!isScriptReady())
        return;
    initJaveScriptServiceData();
    service().prepareCurrentSlide();
}

void Api::initJaveScriptServiceData()
{
    // JSON is pasted in as the right side of an assignment, so the page gets an object and needn't
    // parse it.
    const QByteArray info = QJsonDocument(buildPresentationInfo()).toJson(QJsonDocument::Compact);
    webViewContainer()->executeJavaScript("window.PresInfos=" + QString::fromUtf8(info));
}

void Api::onScriptReady(KxWebViewJSContext&)
{
    m_pageSpan.setEnd();
    setScriptReady();
    initJaveScriptServiceData();
    forgetDataKey();
    notifyTabChange();
    QMetaObject::invokeMethod(&service(), &Service::prepareCurrentSlide, Qt::QueuedConnection);
}

void Api::preview(KxWebViewJSContext& context)
{
    const QVariantMap args = parseContextArgs(context);
    if (args.isEmpty())
        return;
    // Stored before the request, in case the answer comes at once. A newer request takes the place
    // of the older name.
    m_previewCallback = args["callback"].toString();
    service().requestPreview(args);
}

void Api::download(KxWebViewJSContext& context)
{
    const QVariantMap args = parseContextArgs(context);
    if (args.isEmpty())
        return;
    m_postInfo = args["postInfo"].toMap();
    // A missing "cancelDownload" counts as true. Cancelling comes before expectAnswer, so it meets
    // the earlier request and not this one.
    if (args.value("cancelDownload", true).toBool())
        cancelAll();
    expectAnswer(args["callback"].toString());
    service().requestApply(args);
}

// Pictures that were asked for don't come then either.
void Api::cancelAll()
{
    cancelApplyOfPage();
    callbackResult(std::exchange(m_previewCallback, {}), {});
}

void Api::uploadTimeInfo(KxWebViewJSContext& context)
{
    const QString entrance = command() ? command()->property("entrance").toString() : QString();
    // An empty entrance and "pando_menu_design" are both reported as "pando_menu_designbeautify";
    // another value is passed on as it is. The fields are set even if the page sends no times.
    const bool isButton = entrance.isEmpty() || entrance == QLatin1String("pando_menu_design");
    service().timeRecord().addFields(
        {{"page_name", pageType()}, {"first_entry", isButton ? "pando_menu_designbeautify" : entrance}});
    if (const QVariantMap times = parseContextArgs(context); !times.isEmpty())
        service().reportTimes(m_pageSpan, times, "KxPandoBeautifySingleSlideJsApi::uploadTimeInfo");
}

void Api::hideWindow(KxWebViewJSContext&)
{
    if (QWidget* window = hostWindow())
        window->hide();
}

void Api::postClickEvent(StatusCode status) const
{
    QHash<QString, QString> fields;
    const auto add = [&fields](const QVariantMap& values) {
        for (auto value = values.begin(); value != values.end(); ++value)
            fields.insert(value.key(), value->toString());
    };
    // Later inserts replace earlier ones: a key in "params" wins over the same key beside it, and
    // "act" from the status wins over both.
    add(m_postInfo);
    add(m_postInfo["params"].toMap());
    fields.insert("act", status == StatusCode::Success ? "use" : "download");
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent("pomra_beautifyslide_click", fields);
}
