#include "zenpando/online/requests/kslideinfocoll.h"

#include "host/runtime/appinfo.h"
#include "host/runtime/configvalues.h"
#include "host/runtime/datacontent.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/settings.h"
#include "host/runtime/sixbit.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/service_urls.h"

#include <QCoreApplication>
#include <QNetworkRequest>

namespace
{
constexpr int Timeout = 20000;  // ms
constexpr int UserRegistry = 3; // its root

bool isRefusedByUser()
{
    int flag = 0;
    return _ovo_RegQueryValueI(UserRegistry, QStringLiteral("ICNotSend"), flag) == S_OK && flag != 0;
}

bool isSendingAllowed()
{
    return ovrt::infocollect::isEnabled() && !ovrt::product::isDisableGlobalInfocollect() &&
           !KDcInfoCDetail::isFirebasePlatform() && !isRefusedByUser() &&
           !ovrt::ovcmc::support(QStringLiteral("AssoFileOnlyForPDF"));
}

// Every event begins with who sends it.
void send(const QString& action, const QStringList& parameters)
{
    const QStringList client{getInfoGuid(), QCoreApplication::applicationName(), getClientVersion(),
                             KDcInfoCDetail::getMC(), KQUARXUserInfo::userId()};
    ZenPandoManager* module = ZenPandoManager::instance();
    if (KSlideInfoColl* events = module ? module->getSlideInfoColl() : nullptr)
        events->sendEvent(action, client + parameters);
}

QString pageName(int source)
{
    switch (source) {
    case 309:
        return QStringLiteral("sideMenu_SplitText");
    case 310:
        return QStringLiteral("textTab_SplitText");
    case 401:
        return QStringLiteral("changeLayout_DiagramLayout");
    default:
        return {};
    }
}

QString paymentCode(const QString& status)
{
    if (status == QLatin1String("free"))
        return QStringLiteral("0");
    return status == QLatin1String("paid") ? QStringLiteral("1") : QString();
}
} // namespace

KSlideInfoColl* ZenPandoManager::getSlideInfoColl()
{
    return service<KSlideInfoColl>([] { return new KSlideInfoColl; });
}

QString KSlideInfoColl::buildInfoCollectUrl(const QString& server, const QString& action, const QStringList& parameters)
{
    const std::unique_ptr<KDataContent> content = CreateDataContent(QStringLiteral("D1"));
    bool isGood = content && AddKeyValueSS(content.get(), "dm", "/quarx/client/app") &&
                  AddKeyValueSS(content.get(), "action", action) &&
                  AddKeyValueSS(content.get(), "pnum", QString::number(parameters.size()));
    for (int i = 0; i < parameters.size(); ++i)
        isGood = isGood && AddKeyValueSS(content.get(), QLatin1Char('p') + QString::number(i), parameters[i]);
    if (!isGood)
        return {};
    return server + QStringLiteral("?v=D1S1E2&d=") + QString::fromLatin1(encodeSixBit(Serialize_S1(content.get())));
}

void KSlideInfoColl::sendEvent(const QString& action, const QStringList& parameters)
{
    KxNetworkManager* network = KxNetworkManager::instance();
    if (!network || !isSendingAllowed())
        return;
    QNetworkRequest request(QUrl(buildInfoCollectUrl(ovrt::serverinfo::infoCollectSvr(), action, parameters)));
    request.setAttribute(QNetworkRequest::CookieLoadControlAttribute, QNetworkRequest::Manual); // no login
    request.setTransferTimeout(Timeout);
    network->get(request);
}

void buildApplyDiagramTemplateEvent(const QVariantMap& values)
{
    const auto text = [&](const char* key) { return values.value(QLatin1String(key)).toString(); };
    send(QStringLiteral("apply_diagramtemplate"),
         {QStringLiteral("newDiagram"), text("p6"), text("p7"), text("p8"), text("p9"), text("p10"),
          text("templateID") + QLatin1Char('#') + text("templateTotalPage") + QLatin1Char(':') +
              text("selectedPageNum")});
}

void buildSplitTextEvent(const QVariantMap& values)
{
    send(QStringLiteral("apply_splittexttemplate"),
         {QStringLiteral("splitText"), pageName(values.value("pageSource").toInt()),
          paymentCode(values.value("payStatus").toString()), values.value("unitType").toString(),
          values.value("dgmItemCnt").toString()});
}

void buildDownloadFailedEvent(const QVariantMap& values)
{
    send(QStringLiteral("download_failed"),
         {BEAUTIFYDOCUMENT::hostActionText(values.value("operate").toInt()), values.value("id").toString(),
          values.value("status").toString(), values.value("errCode").toString()});
}
