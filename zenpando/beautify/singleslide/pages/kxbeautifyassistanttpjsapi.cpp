#include "zenpando/beautify/singleslide/pages/kxbeautifyassistanttpjsapi.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kxsubwindow.h"
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslidemgr.h"
#include "zenpando/beautify/singleslide/pages/kxslidesemptynotifyfilter.h"
#include "zenpando/beautify/singleslide/pages/object_features.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/fulltext/window/fulltext_entries.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/theme/oneclick/ioneclickthemeservice.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"

namespace
{

const QString Entrance = QStringLiteral("beautyassistant");
const QString From = QStringLiteral("beautifyassistant");

} // namespace

KxBeautifyAssistantTpJsapi::KxBeautifyAssistantTpJsapi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifyDocumentJsApi(container, pageWidget)
{
    using Filter = beautify_assistant::KxSlidesEmptyNotifyFilter;
    auto* slides = new Filter(this);
    connect(slides, &Filter::slidesStateChange, this, &KxBeautifyAssistantTpJsapi::onSlideStateChange);
    connect(slides, &Filter::sigViewTypeChange, this, &KxBeautifyAssistantTpJsapi::onViewTypeChanged);
    onSlideStateChange(slides->hasNoSlides());
    connect(this, &KxWebViewJsApiBase::webScriptReady, this, &KxBeautifyAssistantTpJsapi::onJsReady);
}

void KxBeautifyAssistantTpJsapi::onScriptReady(KxWebViewJSContext&)
{
    emit webScriptReady();
}

void KxBeautifyAssistantTpJsapi::turnToSingleBeautify(KxWebViewJSContext&)
{
    KMainWindow* window = mainWindowOf(GetHostWidget());
    KxPandoBeautifySingleSlideMgr::openSingleBeautifyTaskPane(false, window, Entrance, From);
    setForceSingleBeautify(window);
}

void KxBeautifyAssistantTpJsapi::turnToChangeTheme(KxWebViewJSContext&)
{
    openChangeThemeSideWidget(Entrance, false);
}

// The page says so when the theme can't change now.
void KxBeautifyAssistantTpJsapi::oneKeyChangeTheme(KxWebViewJSContext& context)
{
    ChangeThemeSettingsStore* store = changeThemeSettingsStore();
    if (!store || isThemeChangeRefused(getActivePresentation()))
        setResult(context, QVariantMap{{"is_ok", false}});
    else if (!store->beginOneClick(false, Entrance)->changeTheme({{"second_entry", "beautify"}}))
        openChangeThemeSideWidget(Entrance, false); // one click is switched off
}

void KxBeautifyAssistantTpJsapi::oneKeyBeautifySingleSlide(KxWebViewJSContext&)
{
    if (KxPandoBeautifySingleSlideMgr* manager = KxPandoBeautifySingleSlideMgr::instance()) {
        manager->setFirstEntry(Entrance);
        manager->setFrom(From);
        manager->onBeautifySingleSlide();
    }
    setForceSingleBeautify(mainWindowOf(GetHostWidget()));
}

void KxBeautifyAssistantTpJsapi::turnToFullTextBeautify(KxWebViewJSContext&)
{
    openFullTextBeautifyBySource(Entrance);
}

void KxBeautifyAssistantTpJsapi::turnToPomraFeaturePage(KxWebViewJSContext& context)
{
    const int feature = context.getValue(QStringLiteral("featureType"), -1).toInt();
    const bool isOpen =
        isObjectFeature(feature) && openObjectFeature(mainWindowOf(GetHostWidget()), ObjectFeature(feature), From);
    setResult(context, QVariantMap{{"is_ok", isOpen}});
}

void KxBeautifyAssistantTpJsapi::getCommandSupport(KxWebViewJSContext& context)
{
    setResult(context, QVariant(QStringList("AiFullBeautify") + supportedObjectFeatures()));
}

void KxBeautifyAssistantTpJsapi::onSlideStateChange(bool empty)
{
    if (m_ready)
        send(QStringLiteral("slideStateChange"), empty ? "0" : "1");
    else
        m_pendingStates.append(empty);
}

void KxBeautifyAssistantTpJsapi::onViewTypeChanged(int type)
{
    send(QStringLiteral("viewTypeChanged"), QString::number(type == KxSubWindow::NormalView ? 1 : type));
}

void KxBeautifyAssistantTpJsapi::onJsReady()
{
    m_ready = true;
    for (const bool empty : std::exchange(m_pendingStates, {}))
        onSlideStateChange(empty);
    onViewTypeChanged(BEAUTIFYDOCUMENT::getActiveWindowViewType());
}

void KxBeautifyAssistantTpJsapi::send(const QString& event, const QString& data)
{
    callbackToJS(event, data, true);
}
