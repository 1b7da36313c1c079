/*
 * Provides the colour scheme command and the web dialog that is its content. The command creates
 * the dialog and starts the online page; the dialog wires the page's script interface to itself,
 * so that the page can ask for a reload or to be shown again. m_pageType tracks which page is in
 * use and steers what happens after a failed load. The time between showing and hiding is measured
 * and sent as telemetry.
 */
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifycommand.h"

#include "host/runtime/language.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/skinned.h"
#include "host/shell/widgets/waitingwidgets.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifycontroller.h"
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifyjsapi.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/telemetry.h"

namespace
{

const KCommandFactoryItem<KxThemeColorsBeautifyCommand, KxMainWindow> item("KxThemeColorsBeautifyCommand");

const QString AppId = QStringLiteral("zenpando_online_gallery_colorsbeautify_command");

QString themeColorsPageUrl()
{
    return withLanguages(getDomainUrlWithPath("pomraclientweb", "/pomra-design-color-pop/v2/#/dropdown"));
}

} // namespace

KxThemeColorsBeautifyCommand::KxThemeColorsBeautifyCommand(KMainWindow* window, QObject* parent)
    : SchemeGalleryCommand(window, parent, QStringLiteral("cmd/tab/ThemeColorsBeautify"))
{
    setText(tr("ColorScheme"));
    setIcon(KDrawHelper::loadIcon(QStringLiteral("themeColor")));
}

QString KxThemeColorsBeautifyCommand::customTip() const
{
    return tr("SmartColorScheme");
}

QWidget* KxThemeColorsBeautifyCommand::createContentWidget(QWidget* parent)
{
    auto* dialog = new KxThemeColorsBeautifyWebDialog(this, parent);
    dialog->setFixedSize(dialog->sizeHint());
    dialog->init(themeColorsPageUrl(), AppId);
    return dialog;
}

KxThemeColorsBeautifyWebDialog::KxThemeColorsBeautifyWebDialog(KCommand* command, QWidget* parent)
    : SchemeGalleryPage(command, parent, QStringLiteral("zenpando_themecolors"), QStringLiteral("match"),
                        QStringLiteral("pmaico"))
{
}

QSize KxThemeColorsBeautifyWebDialog::sizeHint() const
{
    return {scaled(444), scaled(728)};
}

QWidget* KxThemeColorsBeautifyWebDialog::createWaitingWidget()
{
    return KPluginLoadWidget::createPluginLoadWidget(this, objectName());
}

KxThemeColorsBeautifyJsApi* KxThemeColorsBeautifyWebDialog::colorsApi() const
{
    // The cast passes null through, so this is null as long as there is no interface, and callers
    // have to check.
    return qobject_cast<KxThemeColorsBeautifyJsApi*>(jsApi());
}

ovolite::KxCommonJsApi* KxThemeColorsBeautifyWebDialog::createJsApi()
{
    using Api = KxThemeColorsBeautifyJsApi;
    using Dialog = KxThemeColorsBeautifyWebDialog;
    auto* api = new Api(webViewContainer(), this);
    api->setProperty("entrance", "restab_aicolor");
    connect(api, &KPomraCommonJsApi::webPageInitialed, this, &Dialog::notifyPage);
    connect(api, &Api::reloadWebDialog, this, &Dialog::reloadOnlinePage);
    connect(api, &Api::sendShowWindow, this, &SchemeGalleryPage::showAgain);
    // The one link in the other direction: the dialog tells the interface that it was hidden.
    connect(this, &Dialog::beautifyWebDialogHide, api, &Api::onBeautifyWebDialogHide);
    return api;
}

void KxThemeColorsBeautifyWebDialog::reloadOnlinePage()
{
    // Set before loading, since loadErrorPage reads it to tell which page has failed.
    m_pageType = QStringLiteral("online");
    reload(themeColorsPageUrl(), AppId);
}

void KxThemeColorsBeautifyWebDialog::loadErrorPage()
{
    // A failed online page is replaced by the local one. If that fails too, m_pageType is
    // "offline" by then and the error page follows, so the two can't take turns for ever.
    if (m_pageType != QLatin1String("online")) {
        m_pageType = QStringLiteral("error");
        return SchemeGalleryPage::loadErrorPage();
    }
    m_pageType = QStringLiteral("offline");
    reload(KWebResourceLocator::pageUrlWithLanguage(PageLocalColors), AppId);
}

void KxThemeColorsBeautifyWebDialog::showEvent(QShowEvent* event)
{
    m_shown.start();
    EventArgs fields{{"btn_name", "ribbon"}};
    postTelemetryEvent("zq_colortab_button_click", fields);
    SchemeGalleryPage::showEvent(event);
}

void KxThemeColorsBeautifyWebDialog::hideEvent(QHideEvent* event)
{
    if (colorsApi())
        colorsApi()->endPreviews();
    // A hide without a showing before it sends nothing, and invalidate makes sure that one showing
    // is reported once. The duration is in milliseconds.
    if (m_shown.isValid()) {
        EventArgs fields{{"state", "0"}, {"duration", QString::number(m_shown.elapsed())}, {"page_type", m_pageType}};
        postTelemetryEvent("zq_colortab_popup_success", fields);
        m_shown.invalidate();
        emit beautifyWebDialogHide();
    }
    SchemeGalleryPage::hideEvent(event);
}
