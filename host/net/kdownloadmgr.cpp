#include "host/net/kdownloadmgr.h"

#include "host/net/networkmanager.h"
#include "host/net/transfer.h"
#include "host/runtime/runtime.h"

#include <atomic>

KDownloadMgr* KDownloadMgr::defaultInstance()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<KDownloadMgr>() : nullptr;
}

KDownloadMgr::KDownloadMgr(QObject* parent)
    : QObject(parent)
    , m_network(new NetworkManager(this))
{
    qRegisterMetaType<TASKID>("TASKID");
    qRegisterMetaType<DownloadStatus>("DownloadStatus");
    qRegisterMetaType<KDownloadErrorInfo>("KDownloadErrorInfo");
}

KDownloadMgr::~KDownloadMgr() = default;

TASKID KDownloadMgr::createTask(const KDownloadParams& params)
{
    static std::atomic<TASKID> last = 0;
    const TASKID id = ++last;
    m_tasks.emplace(id, params);
    return id;
}

void KDownloadMgr::setOption(int option, const QNetworkProxy& proxy)
{
    if (option == Proxy)
        m_network->setProxy(proxy);
}

std::unique_ptr<Transfer> KDownloadMgr::takeTask(TASKID id)
{
    const auto found = m_tasks.find(id);
    if (found == m_tasks.end())
        return nullptr;
    auto transfer = std::make_unique<Transfer>(found->second, m_network);
    m_tasks.erase(found);
    return transfer;
}
