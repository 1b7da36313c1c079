/*
 * Keeps one lasting dialog for the full list of schemes and one for either way of making new ones,
 * and connects their pages with native code. A show function makes its dialog on first use, loads
 * the page by its route and hands the arguments to showWith, directly or through openFrom.
 * makeColorsApi lets a subclass choose the script interface of its page, while the base fills in
 * the entrance. The generating pages close themselves through that interface, which calls back
 * into its host dialog.
 */
#include "zenpando/theme/colorsfonts/colors/colordialogs.h"

#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/skinned.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/colorsfonts/colors/kxcolorselector.h"
#include "zenpando/theme/colorsfonts/colors/kxgetpicturecolorjsapi.h"
#include "zenpando/theme/colorsfonts/colors/kxlitewaitingwidget.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/service_urls.h"

namespace
{

// These become null by themselves when a dialog is destroyed, for instance along with the main
// window that is its parent, and the next call then makes a new one.
QPointer<KxThemeColorWidget> moreDialog;
QPointer<KxGetColorWidget> selectDialog;
QPointer<KxGetColorWidget> pictureDialog;

void load(KxThemeColorWidget& dialog, const QString& route, const QString& appId)
{
    const QString path = "/pomra-change-theme/v4/index.html" + route;
    dialog.init(withLanguages(getDomainUrlWithPath("pomraclientweb", path)), appId);
}

} // namespace

void showMoreThemeColorWidget(const QVariantMap& arguments)
{
    if (!moreDialog && currentMainWindow()) {
        moreDialog = new KxThemeColorWidget(currentMainWindow(), "pop_more_themecolor", "restab_aicolor_more");
        moreDialog->setMinimumSize(webDialogSizeForScreen(false));
        moreDialog->resize(moreDialog->minimumSize());
        load(*moreDialog, "#/dialog/home/DESIGN_COLOR?resType=DESIGN_COLOR", "textToPomraSmartArtMore");
    }
    if (moreDialog)
        moreDialog->showWith(arguments);
}

void showSelectColorWidget(const QVariantMap& arguments, QWidget* opener)
{
    if (!selectDialog && currentMainWindow()) {
        selectDialog =
            new KxSelectColorWidget(currentMainWindow(), "pop_select_getcolor", "restab_aicolor_selectcolor",
                                    ovrt::kCachedTr("KxSelectColorWidget", "Select Colors to Generate Color Palette"));
        load(*selectDialog, "#/generate/pick", "getColorSchemeBySelectColor");
    }
    if (selectDialog)
        selectDialog->openFrom(opener, arguments);
}

void showPictureColorWidget(const QVariantMap& arguments, QWidget* opener)
{
    if (!pictureDialog && currentMainWindow()) {
        pictureDialog = new KxGetPictureColorWidget(
            currentMainWindow(), "pop_picture_getcolor", "restab_aicolor_getpicturecolor",
            ovrt::kCachedTr("KxGetPictureColorWidget", "Generate Color Palette from Image"));
        load(*pictureDialog, "#/generate/img", "getColorSchemeByPicture");
    }
    if (pictureDialog)
        pictureDialog->openFrom(opener, arguments);
}

KxThemeColorWidget::KxThemeColorWidget(QWidget* parent, const QString& name, const QString& entrance)
    : KxQuarxNewUrlCachedWidget(parent, name)
    , m_entrance(entrance)
{
}

ovolite::KxCommonJsApi* KxThemeColorWidget::createJsApi()
{
    KxThemeColorsBeautifyJsApi* api = makeColorsApi();
    // showWith may have replaced m_entrance before the interface exists, so one that is made late
    // still starts with the latest value.
    api->setProperty("entrance", m_entrance);
    return api;
}

KxThemeColorsBeautifyJsApi* KxThemeColorWidget::makeColorsApi()
{
    return new KxThemeColorsBeautifyJsApi(webViewContainer(), this);
}

void KxThemeColorWidget::showWith(const QVariantMap& arguments)
{
    setTransferData(webViewContainer(), arguments);
    if (arguments.contains("entrance")) {
        m_entrance = arguments["entrance"];
        if (jsApi())
            jsApi()->setProperty("entrance", m_entrance);
    }
    // The dialog follows the user to another main window. setParent without the flags would embed
    // it as a plain child, and setParent hides the widget, so this has to come before showing.
    if (KMainWindow* window = currentMainWindow(); window && window != parentWidget())
        setParent(window, windowFlags());
    showCenteredIfModal(this);
    callbackToJS("notifyDisplay", {});
}

void KxThemeColorWidget::hideEvent(QHideEvent* event)
{
    // Ends previews however the dialog is hidden: by its page, or by openFrom on the way to
    // another dialog.
    if (auto* api = qobject_cast<KxThemeColorsBeautifyJsApi*>(jsApi()))
        api->endPreviews();
    callbackToJS("notifyHidden", {});
    KxQuarxNewUrlCachedWidget::hideEvent(event);
}

KxGetColorWidget::KxGetColorWidget(QWidget* parent, const QString& name, const QString& entrance, const QString& title)
    : KxThemeColorWidget(parent, name, entrance)
    , m_title(title)
{
    setFixedSize(scaled(728), scaled(524));
}

QWidget* KxGetColorWidget::createWaitingWidget()
{
    return new KxLiteWaitingWidget(this, m_title);
}

void KxGetColorWidget::openFrom(QWidget* opener, const QVariantMap& arguments)
{
    // moreDialog is the one opener that is hidden and shown again. With another opener, or none,
    // the target is cleared, so that one left from an earlier opening can't come back.
    const bool comesFromMore = opener && opener == moreDialog;
    m_backTarget = comesFromMore ? opener : nullptr;
    if (comesFromMore)
        opener->hide();
    showWith(arguments);
}

void KxGetColorWidget::closeAndBackToLastWidget()
{
    hide();
    if (QWidget* target = m_backTarget) {
        // Cleared before showing, so a second call just hides. The target is null too if the
        // list's dialog has been destroyed meanwhile.
        m_backTarget = nullptr;
        target->show();
    }
}

void KxGetColorWidget::closeWidget()
{
    // Forgets the target, so closing this way leaves the list hidden.
    m_backTarget = nullptr;
    hide();
}

KxThemeColorsBeautifyJsApi* KxSelectColorWidget::makeColorsApi()
{
    return new KxSelectColorJsApi(webViewContainer(), this);
}

KxThemeColorsBeautifyJsApi* KxGetPictureColorWidget::makeColorsApi()
{
    return new KxGetPictureColorJsApi(webViewContainer(), this);
}

void KxGenerateColorAbstractJsApi::closeAndBackToLastWidget(KxWebViewJSContext&)
{
    if (auto* dialog = qobject_cast<KxGetColorWidget*>(GetHostWidget()))
        dialog->closeAndBackToLastWidget();
}

void KxGenerateColorAbstractJsApi::closeWidget(KxWebViewJSContext&)
{
    if (auto* dialog = qobject_cast<KxGetColorWidget*>(GetHostWidget()))
        dialog->closeWidget();
}

void KxSelectColorJsApi::getSelectColor(KxWebViewJSContext& context)
{
    if (!GetHostWidget())
        return setResult(context, QVariantMap());
    // The palette answers later, so the lambda holds a copy of the context. Captured copies are
    // const in it, hence the second, changeable one for setResult.
    KxColorSelector::open(GetHostWidget(), context.arguments(), [context](const QVariantMap& chosen) {
        KxWebViewJSContext call = context;
        setResult(call, chosen);
    });
}
