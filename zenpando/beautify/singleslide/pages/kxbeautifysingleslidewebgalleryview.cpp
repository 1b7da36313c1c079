#include "zenpando/beautify/singleslide/pages/kxbeautifysingleslidewebgalleryview.h"

#include "host/shell/kcommand.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/singleslide/pages/kxpandobeautifysingleslidejsapi.h"
#include "zenpando/beautify/singleslide/pages/single_slide_pages.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/startscripts.h"
#include "zenpando/web/utils/kpomrautils.h"

#include <QNetworkCookie>

using View = KxBeautifySingleSlideWebGalleryView;

namespace
{

constexpr QSizeF WindowSize(998, 666);
constexpr int CookieDays = 7;

} // namespace

QString singleSlideWindowUrl()
{
    return pageServerUrl("/pomra-single-beautify/v4/?beautifyslide=4.0#/home/text");
}

View::KxBeautifySingleSlideWebGalleryView(KCommand* command, QWidget* parent)
    : KxQuarxNewUrlCachedWidget(parent, QStringLiteral("pop_single_slide"))
    , m_ownCommand(command)
{
    setCommand(command);
    setFixedSize(KQUARXStyle::dpiScaledSize(WindowSize).toSize());
    if (KPomraAccount* account = getPomraAccount())
        account->addUserInfoEvent(this);
}

View::~KxBeautifySingleSlideWebGalleryView()
{
    if (KPomraAccount* account = getPomraAccount())
        account->removeUserInfoEvent(this);
}

void View::init(const QString& url, const QString& appId, bool visible, int apiFlag)
{
    KxQuarxNewUrlCachedWidget::init(url, appId, visible, apiFlag);
    const QString entrance = m_ownCommand ? m_ownCommand->property("entrance").toString() : QString();
    addClientScripts(webViewContainer(), entrance.isEmpty() ? QStringLiteral("pando_menu_design") : entrance);
}

ovolite::KxCommonJsApi* View::createJsApi()
{
    auto* api = new KxPandoBeautifySingleSlideJsApi(webViewContainer(), this);
    api->setCommand(m_ownCommand);
    return api;
}

void View::onBrowserCreated()
{
    KxQuarxNewUrlCachedWidget::onBrowserCreated();
    updateCookies();
}

void View::updateCookies()
{
    const QUrl url(KPomraUtils::getDomainUrl(QStringLiteral("home")));
    KxWebViewContainer* container = webViewContainer();
    if (!container || !container->hasBrowser() || url.isEmpty())
        return;
    for (const QString& name : std::exchange(m_cookies, {}))
        container->deleteCookie(url, name);
    const KPomraAccount* account = getPomraAccount();
    for (const QString& piece : account ? account->cookieText().split(';') : QStringList()) {
        const QStringList parts = piece.split('=');
        if (parts.size() != 2 || parts[0].isEmpty() || parts[1].isEmpty())
            continue;
        QNetworkCookie cookie(parts[0].toUtf8(), parts[1].toUtf8());
        cookie.setDomain(KPomraUtils::normalizeCookieDomain(url.toString()));
        cookie.setPath(QStringLiteral("/"));
        cookie.setExpirationDate(QDateTime::currentDateTime().addDays(CookieDays));
        cookie.setHttpOnly(true);
        cookie.setSecure(true);
        container->setCookie(url, cookie);
        m_cookies.append(parts[0]);
    }
}

void View::closeWindow(int)
{
    hide();
}

void View::showEvent(QShowEvent* event)
{
    KxQuarxNewUrlCachedWidget::showEvent(event);
    activateWindow();
    notifyPageEvent(QStringLiteral("event.webwidget.show"));
}

void View::hideEvent(QHideEvent* event)
{
    KxQuarxNewUrlCachedWidget::hideEvent(event);
    notifyPageEvent(QStringLiteral("event.webwidget.hide"));
}

void View::notifyPageEvent(const QString& name)
{
    callbackToJS(name, {{"callstatus", "ok"}});
}
