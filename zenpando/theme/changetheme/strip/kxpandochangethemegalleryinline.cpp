/*
 * Drops a web page of themes down from the strip and carries the page's signals back to the
 * command. The first opening builds the view, wires its hover signals to the command and loads the
 * page; later openings use the same view in a new popup. When a popup hides, the view is told so,
 * stops the preview and goes back to the strip as a hidden child. The strip also reports its first
 * showing, which lets the list of themes wait until someone can see it.
 */
#include "zenpando/theme/changetheme/strip/kxpandochangethemegalleryinline.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/kxloggerlite.h"
#include "host/shell/kpopupcefwidget.h"
#include "host/shell/widgets/skinned.h"
#include "host/shell/widgets/waitingwidgets.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/kxthemejsapi.h"
#include "zenpando/theme/changetheme/strip/kxpandochangethemeinlinecommand.h"
#include "zenpando/web/utils/service_urls.h"

namespace
{

// Both places marked %1 are filled by the one arg call, so a resource type of THEME_MB ends the
// address in home/THEME_MB?resType=THEME_MB.
QString getGalleryViewUrl(const ThemePlacement& placement)
{
    const QString debugUrl = ovrt::zev::value("vivezadavez/plugins/zenpando/change_theme/debug_url").toString();
    if (!debugUrl.isEmpty()) {
        KxLoggerLite::writeInfo(QStringLiteral("getGalleryViewUrl"), QStringLiteral("debug url is not empty"));
        return debugUrl;
    }
    const QString path = QStringLiteral("/pomra-change-theme/v4/index.html#/dropdown/home/%1?resType=%1");
    return getDomainUrlWithPath(QStringLiteral("pomraclientweb"), path.arg(placement.resourceType));
}

// The height goes in three steps with the main window, and a limit belongs to the step above it:
// at exactly scaled(1080) the page gets 772, not 546. Two units are added each way, so the lowest
// step gives scaled 606 by 548.
QSize dropDownSize(const QWidget& mainWindow)
{
    const int height = mainWindow.height() < scaled(1080) ? 546 : mainWindow.height() < scaled(1440) ? 772 : 885;
    return {scaled(604 + 2), scaled(height + 2)};
}

} // namespace

KxPandoChangeThemeWebGalleryView::KxPandoChangeThemeWebGalleryView(const ThemePlacement& placement, QWidget* parent)
    : KBeautifyCommmonWebWidget(parent, QLatin1String(getModuleAppTag()))
    , m_placement(placement)
{
}

ovolite::KxCommonJsApi* KxPandoChangeThemeWebGalleryView::createJsApi()
{
    // The page gets each call of the api except selectChange, which is dropped here.
    const auto toPage = [this](const QString& function, const QString& data) {
        if (function != QLatin1String("selectChange"))
            invokeJs(function, data);
    };
    auto* api = new KxThemeJsApi(webViewContainer(), toPage, this);
    api->setProperty("entrance", m_placement.dropDownEntrance);
    api->setProperty("oneClickFpccombValue", m_placement.decorate("pullpanel"));
    connect(api, &KxThemeJsApi::toShowHoverPreview, this, &KxPandoChangeThemeWebGalleryView::toShowHoverPreview);
    connect(api, &KxThemeJsApi::toStopHoverPreview, this, &KxPandoChangeThemeWebGalleryView::toStopHoverPreview);
    connect(api, &KxThemeJsApi::closePopWidget, this, &KxPandoChangeThemeWebGalleryView::onCloseWindow);
    return api;
}

QWidget* KxPandoChangeThemeWebGalleryView::createWaitingWidget()
{
    return KPluginLoadWidget::createPluginLoadWidget(this, QStringLiteral("kxpandochangethemewebgalleryview"));
}

// Between two popups the parent is the strip, so the cast gives null and a late request to close
// does nothing.
void KxPandoChangeThemeWebGalleryView::onCloseWindow()
{
    if (auto* popup = qobject_cast<KPopupWidget*>(parentWidget()))
        popup->close();
}

KxPandoChangeThemeGalleryInline::KxPandoChangeThemeGalleryInline(KxPandoChangeThemeInlineCommand& command,
                                                                 QWidget* parent)
    : KGalleryInline(command, parent)
    , m_command(&command)
{
}

void KxPandoChangeThemeGalleryInline::showEvent(QShowEvent* event)
{
    // The exchange reads the flag and clears it in one step, so hiding and showing the strip again
    // does not ask for the list again.
    if (std::exchange(m_firstShow, false))
        emit sigFirstShow();
    KGalleryInline::showEvent(event);
}

void KxPandoChangeThemeGalleryInline::extendButtonClicked()
{
    using View = KxPandoChangeThemeWebGalleryView;
    emit postExtendButtonClickedMsg();
    // The button is a toggle: with a popup open, a click only closes it. The click is reported
    // before this, so both directions count.
    if (KPopupCefWidget::hasPopupWidget() || !m_command)
        return KPopupCefWidget::closeActivePopupWidget();

    hover(-1);
    auto* popup = new KPopupCefWidget(this);
    const ThemePlacement placement = themePlacement(*m_command);
    if (!m_view) {
        m_view = new View(placement, popup);
        connect(m_view, &View::toShowHoverPreview, m_command,
                [this](const QVariantMap& args) { m_command->onShowHoverPreview(args, *m_view); });
        connect(m_view, &View::toStopHoverPreview, m_command, &KxPandoChangeThemeInlineCommand::hidePreview);
        m_view->init(getGalleryViewUrl(placement), QStringLiteral("kxpando_new_slide_web_gallery_command"));
    }
    // The view must leave the popup here, or it would be destroyed with its parent and the page
    // would have to load again. The view is the context of the connection, so nothing runs once it
    // is gone.
    connect(popup, &KPopupWidget::aboutToHide, m_view, [this] {
        m_view->invokeJs("changeThemeHiddenCef", {});
        emit m_view->toStopHoverPreview();
        m_view->hide();
        m_view->setParent(this);
    });
    // A view used again still holds the placement it was built with, so the page is told the
    // present entrance at each opening.
    m_view->invokeJs("updateEntrance", entranceText(placement.dropDownEntrance));
    m_view->setFixedSize(dropDownSize(*window()));
    popup->setContentWidget(m_view);
    popup->exec(KPopupWidget::getWidgetGlobalBottomLeftPos(*this) + QPoint(0, scaled(4)));
}
