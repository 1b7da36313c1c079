/*
 * Opens web pages in the user's browser, above all the feedback page with details of the
 * installation in its query. openFeedbackPage picks one of two address builders by a configuration
 * switch, both builders add their items through withQuery, and the result goes through
 * openUrlInBrowser. That last step drops whatever checkUrl refuses, so a feedback address can end
 * in nothing being opened.
 */
#include "zenpando/web/utils/browser.h"

#include "host/runtime/addresses.h"
#include "host/runtime/appinfo.h"
#include "host/runtime/configvalues.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/language.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/kpomrautils.h"

#include <QDesktopServices>
#include <QUrl>
#include <QUrlQuery>

namespace
{
using Items = QList<QPair<QString, QString>>;

// At the very end: some pages read it behind the "#".
QString withQuery(const QString& page, const Items& items)
{
    QUrlQuery query;
    query.setQueryItems(items);
    // The query is appended as text, since QUrl::setQuery would put it before the "#": a page
    // ending in "#/form" becomes "#/form?version=...". Values are encoded, so "a & b" stays one
    // item.
    return page + QLatin1Char('?') + query.toString(QUrl::FullyEncoded);
}

// The page that the installation names.
QString configuredFeedbackUrl(const QString& source)
{
    Items items{{"version", ovrt::info::version()},
                {"distsrc", KDcInfoCDetail::getMC()},
                {"lang", ovrt::i18n::language()},
                {"show_device", "pc"},
                {"from", "aigc_ppt"},
                {"device_id", KDcInfoCDetail::getUuid()},
                {"custom_param", "guid:" + KDcInfoCDetail::getGuid()},
                {"is_web", "1"},
                {"license_state", QString()}};
    // The source is compared exactly, and one that matches neither text sends no category.
    if (source == QLatin1String("beautify single"))
        items.append(qMakePair(QStringLiteral("opt_category"), QStringLiteral("10")));
    if (source == QLatin1String("changeTheme"))
        items.append(qMakePair(QStringLiteral("opt_category"), QStringLiteral("9")));
    if (const QString user = KQUARXUserInfo::userId(); !user.isEmpty())
        items.append({"user_id", user});
    // With no page configured the address is just "?version=...", which openUrlInBrowser doesn't
    // open.
    return withQuery(ovrt::ovcmc::value(QStringLiteral("FeedBack"), QStringLiteral("FeedBackWebUrl")), items);
}

QString commonFeedbackUrl(const QString& source)
{
    const KPomraAccount* account = getPomraAccount();
    return withQuery(KPomraUtils::getDomainUrl(QStringLiteral("qaquarx")) + QStringLiteral("/feedback/front"),
                     {{"app_type", "client"},
                      {"product_name", source},
                      {"app_dist", KDcInfoCDetail::getMC()},
                      {"app_version", KDcInfoCDetail::getVersion()},
                      {"app_name", ovrt::appName()},
                      {"quarxid", account ? account->userId() : QString()}});
}
} // namespace

void openUrlInBrowser(const QString& url)
{
    // QDesktopServices passes other schemes, such as file, to whatever program the system has for
    // them, so the check has to come first.
    if (ovrt::ovsafe::KProcess::checkUrl(url))
        QDesktopServices::openUrl(QUrl(url, QUrl::TolerantMode));
}

void openFeedbackPage(const QString& source)
{
    const bool isConfigured = ovrt::ovcmc::support(QStringLiteral("PomraCommonOpenFeddback"));
    openUrlInBrowser(isConfigured ? configuredFeedbackUrl(source) : commonFeedbackUrl(source));
}
