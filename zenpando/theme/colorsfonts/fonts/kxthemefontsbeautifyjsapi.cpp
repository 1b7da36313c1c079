/*
 * Answers the calls a web page makes about font pairs, and hands the controller's signals back to
 * that page as script callbacks. apply and preview store the page's callback name, prepare the
 * controller and start it; what happens later arrives through the connections made in the
 * constructor. While the controller is busy, both are turned away. The live pages stand in one
 * list for the whole process, so that a change of the switch they share can be told to the others.
 */
#include "zenpando/theme/colorsfonts/fonts/kxthemefontsbeautifyjsapi.h"

#include "host/runtime/jsonhelper.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/colorsfonts/fonts/kxthemefontsbeautifycontroller.h"
#include "zenpando/web/kpomracommonindependwidget.h"

namespace
{

// Not owned. The constructor appends and the destructor removes, so setFontSwitchData never calls
// a deleted page.
QList<KxThemeFontsBeautifyJsApi*> pages;
bool replacesAllText = true;

void tellOk(KxWebViewJSContext& context, bool isOk)
{
    context.setResult(QJsonObject{{"is_ok", isOk}});
}

} // namespace

KxThemeFontsBeautifyJsApi::KxThemeFontsBeautifyJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxSmartBeautifyJsApiBase(container, pageWidget)
    , m_controller(new KxThemeFontsBeautifyController(this))
{
    using Controller = KxThemeFontsBeautifyController;
    pages.append(this);
    connect(m_controller, &SchemeController::previewFinished, this, &KxThemeFontsBeautifyJsApi::tellPreview);
    connect(m_controller, &Controller::previewStopped, this, &KxThemeFontsBeautifyJsApi::endPreviews);
    // Names the base's endPreview outright: the picture goes, without the detour through
    // endPreviews, which would call the controller again.
    connect(m_controller, &Controller::previewLeaves, this, [this] { KxSmartBeautifyPreviewAdapter::endPreview(); });
    connect(m_controller, &Controller::fontsProgress, this, [this](int group, int percent) {
        tellFonts("onDownloadProgress", {{"percent", percent}}, group);
    });
    connect(m_controller, &Controller::fontsFailed, this, [this](int group) {
        tellFonts("onDownloadError", {{"msg", "download error"}}, group);
    });
    // Success also closes the drop-down; after a failed download it stays open.
    // closeDropdownWindow ignores its context, so an empty one will do.
    connect(m_controller, &Controller::fontsReady, this, [this](int group) {
        tellFonts("onDownloadSuccess", {}, group);
        KxWebViewJSContext nobody;
        closeDropdownWindow(nobody);
    });
}

KxThemeFontsBeautifyJsApi::~KxThemeFontsBeautifyJsApi()
{
    pages.removeOne(this);
}

bool KxThemeFontsBeautifyJsApi::isReplaceAllText()
{
    return replacesAllText;
}

void KxThemeFontsBeautifyJsApi::tellFonts(const QString& event, QVariantMap data, int groupId)
{
    data["id"] = groupId;
    callbackToJS(event, formatResult(data));
}

void KxThemeFontsBeautifyJsApi::endPreviews()
{
    // The controller ends its preview first and is then asked whether it is busy; if so, the
    // base's preview is left alone.
    m_controller->endPreview();
    if (!m_controller->isBusy())
        KxSmartBeautifyPreviewAdapter::endPreview();
}

void KxThemeFontsBeautifyJsApi::apply(KxWebViewJSContext& context)
{
    const QVariantMap parameters = context.arguments();
    if (parameters.isEmpty())
        return;
    // Tested before m_callback is written, so a call that is turned away leaves the callback of
    // the running work in place.
    if (m_controller->isBusy())
        return tellOk(context, false);
    m_callback = parameters.value("callback").toString();
    endPreviews();
    m_controller->init();
    m_controller->setReplaceAllText(replacesAllText);
    tellOk(context, !failed(m_controller->apply(parameters)));
}

void KxThemeFontsBeautifyJsApi::preview(KxWebViewJSContext& context)
{
    const QVariantMap parameters = context.arguments();
    if (m_controller->isBusy() || parameters.isEmpty())
        return;
    m_callback = parameters.value("callback").toString();
    const QWidget* page = GetHostWidget();
    // For a page in a pane, or one without a host widget, the cast yields null and nothing
    // changes.
    if (auto* popup = qobject_cast<KPomraCommonIndependWidget*>(page ? page->parentWidget() : nullptr))
        popup->setAutoClose(false);
    m_controller->resetIfIdle();
    m_controller->init();
    m_controller->setReplaceAllText(replacesAllText);
    // Has to come before preview: SchemeController::startPreview fails while the picture size is
    // empty.
    m_controller->setPictureSize(previewImageSize());
    if (failed(m_controller->preview(parameters))) {
        endPreviews();
        tellOk(context, false);
    }
}

// The page may be hidden by now: the toast goes on without it.
void KxThemeFontsBeautifyJsApi::tellPreview(const QImage& slide)
{
    // A null image stands for a preview that failed or was interrupted. The page then hears
    // isFinished false, and no new picture is shown.
    if (!m_callback.isEmpty())
        callbackToJS(m_callback, JsonHelper::variantMapSerialize({{"isFinished", !slide.isNull()}}));
    if (!slide.isNull())
        previewImage(slide);
}

void KxThemeFontsBeautifyJsApi::stopPreview(KxWebViewJSContext& context)
{
    // Read before anything is ended, so the answer describes the state in which the page made its
    // call.
    const bool isPossible = !m_controller->isBusy();
    endPreviews();
    tellOk(context, isPossible);
}

void KxThemeFontsBeautifyJsApi::getFontSwitchData(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"replaceAllText", replacesAllText}});
}

void KxThemeFontsBeautifyJsApi::setFontSwitchData(KxWebViewJSContext& context)
{
    const bool replaces = context.getValue("replaceAllText").toBool();
    // The order matters: with empty arguments the exchange isn't reached and the switch keeps its
    // value. Going from true to false, exchange returns true, which differs, so the others are
    // told; setting false once more returns here.
    if (context.arguments().isEmpty() || std::exchange(replacesAllText, replaces) == replaces)
        return;
    const QString data = formatResult(QVariantMap{{"replaceAllText", replaces}});
    for (KxThemeFontsBeautifyJsApi* page : std::as_const(pages))
        if (page != this)
            page->callbackToJS("notifySwitchData", data);
}

void KxThemeFontsBeautifyJsApi::getEntrance(KxWebViewJSContext& context)
{
    // QObject gives an invalid QVariant where no such property has been set.
    setResult(context, property("entrance"));
}

void KxThemeFontsBeautifyJsApi::showSideWidget(KxWebViewJSContext& context)
{
    KMainWindow* window = kxApp->findRelativeMainWindowX(this);
    if (context.arguments().isEmpty() || !window)
        return;
    // Set before the pane is asked for, so is_ok says that a window was found, not that the pane
    // came up.
    setResult(context, QVariantMap{{"is_ok", true}});
    showChangeThemeSideWidget(window, context.arguments());
}

// A pane stays.
void KxThemeFontsBeautifyJsApi::closeDropdownWindow(KxWebViewJSContext&)
{
    const QWidget* page = GetHostWidget();
    if (page && qobject_cast<KPomraCommonIndependWidget*>(page->parentWidget()))
        emit closeWindow();
}

void KxThemeFontsBeautifyJsApi::showCustomFontDlg(KxWebViewJSContext& context)
{
    // Closing the window or running the dialog may delete this object, so the guard is asked
    // before the signal is emitted.
    const QPointer<KxThemeFontsBeautifyJsApi> self = this;
    closeDropdownWindow(context);
    KxSmartBeautifyJsApiBase::showCustomFontDlg(context);
    if (self)
        emit sendShowWindow();
}

void KxThemeFontsBeautifyJsApi::modifyOrdeleteCustomScheme(KxWebViewJSContext& context)
{
    // Guarded as in showCustomFontDlg, for the same reason.
    const QPointer<KxThemeFontsBeautifyJsApi> self = this;
    closeDropdownWindow(context);
    KxSmartBeautifyJsApiBase::modifyOrdeleteCustomScheme(context);
    if (self)
        emit sendShowWindow();
}
