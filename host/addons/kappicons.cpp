/*
 * Keeps addresses until their icons are wanted, then downloads them and tells by
 * loadIconFinished() that getIcon() is worth asking again.
 */
#include "host/addons/kappicons.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/runtime/runtime.h"

KAppIcons* KAppIcons::instance()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<KAppIcons>() : nullptr;
}

void KAppIcons::addIconUrl(const QString& id, const QString& url)
{
    if (!m_icons.contains(id))
        m_waitingUrls.insert(id, url);
}

QIcon KAppIcons::getIcon(const QString& id)
{
    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    if (!manager || !m_waitingUrls.contains(id))
        return m_icons.value(id);
    KDownloadParams params;
    // Taking the address out keeps further calls from starting a second download; they get the
    // null icon meanwhile.
    params.setUrl(m_waitingUrls.take(id));
    auto* task = new KDownloadTask(this);
    task->attach(manager->createTask(params), manager);
    connect(task, &KDownloadTask::onError, task, &QObject::deleteLater);
    connect(task, &KDownloadTask::onSuccess, this, [=, this] {
        task->deleteLater();
        // Data that is no picture stores nothing, yet the signal still comes, so listeners must
        // expect a null icon.
        if (const QImage picture = QImage::fromData(task->data()); !picture.isNull())
            m_icons.insert(id, QPixmap::fromImage(picture));
        emit loadIconFinished(id);
    });
    task->run();
    return {};
}
