/*
 * Carries a page's wishes about text box styles to the data service and the outcome back to the
 * page. Hover and click share select(), which reads the page's arguments and passes on which of
 * the two it was. The service is looked up anew for each use and may be null: requests then do
 * nothing, and answers hold defaults. Both of its result signals lead to hoverSuccess(), which
 * asks the service for the recorded style instead of trusting the signal to carry one.
 */
#include "zenpando/textbox/gallery/kxpandotextboxbeautifyjsapi.h"

#include "host/shell/kxapplication.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/core/jsapifactory.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"

#include <QJsonDocument>
#include <QJsonObject>

namespace
{

using Service = KxPandoTextboxBeautifyDataService;

const KJsApiFactoryItem<KxPandoTextboxBeautifyJsApi> item("smart_textbox");

Service* styles()
{
    return ZenPandoManager::instance()->getTextboxBeautifyDataService();
}

void setWindowState(bool on)
{
    if (IKPomraCore* core = getPomraCore())
        core->setWindowState(kxApp->currentMainWindow(), on);
}

void select(QObject* page, KxWebViewJSContext& context, Service::Choice choice)
{
    const QString id = context.getValue("templateID").toString();
    const QVariant size = context.getValue("fontSize");
    Service* service = styles();
    if (id.isEmpty() || !service)
        return;
    // Set only after the checks above, so a request without an id or service leaves the window as
    // it was; templateLeave() switches it off again.
    if (choice == Service::Choice::Hover)
        setWindowState(true);
    // A size that isn't valid goes on as -1, while a valid value that is no number becomes 0
    // through toInt().
    service->selectTemplate(page, id, size.isValid() ? size.toInt() : -1, choice);
}

} // namespace

// Queued: the page may choose again at once, and the service is done with the last choice by then.
KxPandoTextboxBeautifyJsApi::KxPandoTextboxBeautifyJsApi(KxWebViewContainer* container)
    : KxSceneJsApi(container)
{
    if (const Service* service = styles())
        for (const auto signal : {&Service::applySuccess, &Service::applyFail})
            connect(service, signal, this, &KxPandoTextboxBeautifyJsApi::hoverSuccess, Qt::QueuedConnection);
}

KxPandoTextboxBeautifyJsApi::~KxPandoTextboxBeautifyJsApi()
{
    // The page can go away without a templateLeave(), so a style that is only being tried is given
    // up here as well.
    if (Service* service = styles())
        service->leaveTemplate();
}

void KxPandoTextboxBeautifyJsApi::templateHover(KxWebViewJSContext& context)
{
    select(this, context, Service::Choice::Hover);
}

void KxPandoTextboxBeautifyJsApi::templateClick(KxWebViewJSContext& context)
{
    select(this, context, Service::Choice::Click);
}

void KxPandoTextboxBeautifyJsApi::templateLeave(KxWebViewJSContext&)
{
    setWindowState(false);
    if (Service* service = styles())
        service->leaveTemplate();
}

void KxPandoTextboxBeautifyJsApi::getCurrentTemplateInfo(KxWebViewJSContext& context)
{
    TextboxStyleInfo info;
    // A failed call may have filled some of the fields, so the page then gets a fresh, default
    // info instead.
    if (Service* service = styles())
        if (failed(service->currentTemplateInfo(&info, true)))
            info = {};
    context.setResult(QJsonObject{{"templateID", info.templateId},
                                  {"textboxType", info.textboxType},
                                  {"fontSize", info.fontSize},
                                  {"fontSizeTmpl", info.templateFontSize},
                                  {"autoPop", false}});
}

void KxPandoTextboxBeautifyJsApi::hoverSuccess()
{
    QString id;
    // The service fills both values, but the page is told only the id; without a service the id
    // stays empty.
    int size = -1;
    if (const Service* service = styles())
        service->recordedTemplateIdAndFontSize(&id, &size);
    const QJsonObject news{{QStringLiteral("templateID"), id}};
    callbackToJS(QStringLiteral("onHoverSuccess"),
                 QString::fromUtf8(QJsonDocument(news).toJson(QJsonDocument::Compact)));
}
