/*
 * Carries out what a colour page calls from script: it passes previews and applies to a
 * controller, reads and sets the two switches, and opens dialogs or asks for another window state
 * through signals. An apply first ends the preview, then calls init() on the controller and starts
 * it. Apply and preview share one callback name, so that of the later call counts. While the
 * controller is busy, new applies and previews are turned away.
 */
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifyjsapi.h"

#include "host/runtime/jsonhelper.h"
#include "host/runtime/settings.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/kxchangethemepanedataservice.h"
#include "zenpando/theme/colorsfonts/colors/colordialogs.h"
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifycontroller.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/service_urls.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString GuideKey = QStringLiteral("themecolors_notguide");

// Callers test the result for null and do without the switches then.
KxChangeThemePaneDataService* switches()
{
    return ZenPandoManager::instance()->getChangeThemePaneDataService();
}

void tellOk(KxWebViewJSContext& context, bool isOk = true)
{
    context.setResult(QJsonObject{{"is_ok", isOk}});
}

} // namespace

KxThemeColorsBeautifyJsApi::KxThemeColorsBeautifyJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxSmartBeautifyJsApiBase(container, pageWidget)
    , m_controller(new KxThemeColorsBeautifyController(this))
{
    connect(m_controller, &SchemeController::previewFinished, this, &KxThemeColorsBeautifyJsApi::tellPreview);
}

void KxThemeColorsBeautifyJsApi::endPreviews()
{
    // A running apply uses the same controller, so its state must not be reset under it.
    if (m_controller->isBusy())
        return;
    m_controller->resetIfIdle();
    KxSmartBeautifyPreviewAdapter::endPreview();
}

void KxThemeColorsBeautifyJsApi::apply(KxWebViewJSContext& context)
{
    const QVariantMap parameters = context.arguments();
    // Tested first, so a refused call leaves the callback name of the running work in place.
    if (m_controller->isBusy())
        return tellOk(context, false);
    endPreviews();
    // Empty arguments end the preview and do nothing else, which counts as success.
    if (parameters.isEmpty())
        return tellOk(context);
    if (KMainWindow* window = currentMainWindow(); window && window->getActiveView())
        window->getActiveView()->setFocus();
    m_callback = parameters.value("callback").toString();
    m_controller->init();
    const HRESULT code = m_controller->apply(parameters);
    if (failed(code))
        m_controller->postInsertEvent("fail", "apply parameter error.");
    else if (parameters.value("isRefreshThumb").toBool())
        refreshActivePresentation();
    // For slides changed one by one this says that the apply has started; for masters, that it is
    // done or that the user has stopped it.
    tellOk(context, !failed(code));
}

void KxThemeColorsBeautifyJsApi::preview(KxWebViewJSContext& context)
{
    QVariantMap parameters = context.arguments();
    if (m_controller->isBusy() || parameters.isEmpty())
        return;
    m_callback = parameters.value("callback").toString();
    // The stored switches overwrite what the page sent for these two options. The page's own
    // values count only when there is no service.
    if (const KxChangeThemePaneDataService* service = switches()) {
        parameters["smartChangeColor"] = service->smartChangeColor();
        parameters["changeTitleColor"] = service->changeTitleColor();
    }
    // What an earlier preview left is dropped first, and the picture size is set before the
    // preview that needs it starts.
    m_controller->resetIfIdle();
    m_controller->init();
    m_controller->setPictureSize(previewImageSize());
    // Only a failed start is answered here; a preview that has started reports through
    // tellPreview().
    if (failed(m_controller->preview(parameters)))
        tellOk(context, false);
}

void KxThemeColorsBeautifyJsApi::tellPreview(const QImage& slide)
{
    // A null picture means that the preview came to nothing: the callback hears isFinished as
    // false, and no picture is shown.
    if (!m_callback.isEmpty())
        callbackToJS(m_callback, JsonHelper::variantMapSerialize({{"isFinished", !slide.isNull()}}));
    if (!slide.isNull())
        previewImage(slide);
}

void KxThemeColorsBeautifyJsApi::stopPreview(KxWebViewJSContext& context)
{
    // During an apply the call returns without an answer, and the preview isn't touched.
    if (m_controller->isBusy())
        return;
    endPreviews();
    tellOk(context);
}

void KxThemeColorsBeautifyJsApi::changeBeautifyMode(KxWebViewJSContext& context)
{
    // Unlike stopPreview(), this doesn't end the preview in the base class, and it answers even
    // while the controller is busy.
    m_controller->resetIfIdle();
    tellOk(context);
}

void KxThemeColorsBeautifyJsApi::getThemeColorSwitchData(KxWebViewJSContext& context)
{
    const KxChangeThemePaneDataService* service = switches();
    // Without the service all three values are false, so is_ok tells a switch that is off from one
    // that couldn't be read.
    setResult(context, QVariantMap{{"is_ok", service != nullptr},
                                   {"smartChangeColor", service && service->smartChangeColor()},
                                   {"changeTitleColor", service && service->changeTitleColor()}});
}

void KxThemeColorsBeautifyJsApi::setThemeColorSwitchData(KxWebViewJSContext& context)
{
    const QVariantMap values = context.arguments();
    KxChangeThemePaneDataService* service = switches();
    if (values.isEmpty())
        return;
    // A key that is absent leaves its switch alone: {"smartChangeColor": true} doesn't change the
    // one for titles.
    if (service && values.contains("smartChangeColor"))
        service->setSmartChangeColor(values["smartChangeColor"].toBool());
    if (service && values.contains("changeTitleColor"))
        service->setChangeTitleColor(values["changeTitleColor"].toBool());
    setResult(context, QVariantMap{{"is_ok", service != nullptr}});
}

void KxThemeColorsBeautifyJsApi::getDocumentData(KxWebViewJSContext& context)
{
    QVariantMap data;
    // Without a slide on the screen the page gets an empty map, not an id of 0.
    if (const _Slide* slide = getActiveViewSlide()) {
        const qint64 id = getAppliedThemeTemplateId(slide);
        data = {{"related_resources", QVariantMap{{"65", QVariantList{id}}}}, {"preview_id", id}};
    }
    setResult(context, data);
}

void KxThemeColorsBeautifyJsApi::getEntrance(KxWebViewJSContext& context)
{
    // A dynamic property of this object; Qt gives an invalid value when it hasn't been set.
    setResult(context, property("entrance"));
}

// Asked once: the tip stays where it is until the application starts again.
void KxThemeColorsBeautifyJsApi::isShowGuideWidget(KxWebViewJSContext& context)
{
    static const bool isShown = [] {
        ovrt::KPluginsSettings settings;
        settings.beginGroup(getModuleAppTag());
        // The key's presence counts, not its value: notShowGuideWidget() stores false, contains()
        // is then true, and after the next start showGuide is false.
        return !settings.contains(GuideKey);
    }();
    context.setResult(QJsonObject{{"is_ok", true}, {"showGuide", isShown}});
}

void KxThemeColorsBeautifyJsApi::notShowGuideWidget(KxWebViewJSContext& context)
{
    ovrt::KPluginsSettings settings;
    settings.beginGroup(getModuleAppTag());
    settings.setValue(GuideKey, false);
    settings.endGroup();
    tellOk(context);
}

void KxThemeColorsBeautifyJsApi::showMoreThemeColor(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        showMoreThemeColorWidget(context.arguments());
}

void KxThemeColorsBeautifyJsApi::showSelectColorDialog(KxWebViewJSContext& context)
{
    showSelectColorWidget(context.arguments(), GetHostWidget());
}

void KxThemeColorsBeautifyJsApi::showPictureColorDialog(KxWebViewJSContext& context)
{
    showPictureColorWidget(context.arguments(), GetHostWidget());
}

void KxThemeColorsBeautifyJsApi::showSideWidget(KxWebViewJSContext& context)
{
    const QVariantMap handOver = context.arguments();
    // Looked up while the page is still open, because closeWindow comes before the side pane that
    // needs the window.
    KMainWindow* window = kxApp->findRelativeMainWindowX(this);
    if (handOver.isEmpty() || !window)
        return;
    // Answered before the signal, as the page that asked is about to close.
    setResult(context, QVariantMap{{"is_ok", true}});
    emit closeWindow();
    showChangeThemeSideWidget(window, handOver);
}

void KxThemeColorsBeautifyJsApi::showThemeColorsWindow(KxWebViewJSContext& context)
{
    emit sendShowWindow();
    tellOk(context);
}

void KxThemeColorsBeautifyJsApi::reloadOnlineWebDialog(KxWebViewJSContext& context)
{
    // The answer goes first, since the reload may replace the page that waits for it.
    tellOk(context);
    emit reloadWebDialog();
}

void KxThemeColorsBeautifyJsApi::showMaximized(KxWebViewJSContext&)
{
    emit setModalWidgetState(WidgetFillsScreen);
}

void KxThemeColorsBeautifyJsApi::showMinimized(KxWebViewJSContext&)
{
    emit setModalWidgetState(WidgetAtMinimum);
}

void KxThemeColorsBeautifyJsApi::onBeautifyWebDialogHide()
{
    // Tells the page's script that its dialog is hidden, so this call runs from the application to
    // the page.
    callbackToJS("notifyHidden", {});
}
