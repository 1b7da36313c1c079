/*
 * Fetches the demo presentation into the template cache, opens it and starts the slide show
 * through the host's command. Each play first ends the former one, then takes a cached file,
 * refuses the address or begins a download. Success and failure both pass through cancel, so the
 * task is let go before a document opens or a signal goes out.
 */
#include "zenpando/effects/animation/service/demoslides.h"

#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/local_folders.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/runtime/addresses.h"
#include "host/shell/kcommand.h"

#include <QDir>
#include <QTimer>
#include <QUrl>

void DemoSlides::play(const QString& url, const QString& md5, QObject* asker)
{
    cancel();
    const QString folder = getOnlineTemplateCacheDir() + QStringLiteral("online/smartanimation/");
    QDir().mkpath(folder);
    m_path = folder + QStringLiteral("smartanimation_demo.pptx");
    if (asker)
        m_askerGone = connect(asker, &QObject::destroyed, this, &DemoSlides::cancel);

    m_task = new KDownloadTask(this);
    // Without a digest the kept file can't be compared, so it is fetched again. The answer waits
    // for a later turn, when play has returned.
    if (!md5.isEmpty() && isTemplateCached(m_path, md5)) {
        QTimer::singleShot(0, m_task, [this] { onDemoDownloadSuccess(); });
        return;
    }
    if (!secureUrl(QUrl(url))) {
        QTimer::singleShot(0, m_task, [this] { fail(); });
        return;
    }
    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    m_task->attach(manager->createTask(templateDownload(url, m_path, QStringLiteral("animation demo"), md5)), manager);
    connect(m_task, &KDownloadTask::onSuccess, this, &DemoSlides::onDemoDownloadSuccess);
    connect(m_task, &KDownloadTask::onError, this, &DemoSlides::fail);
    m_task->run();
}

void DemoSlides::cancel()
{
    // Otherwise the end of a former page would cancel what a later one asked for.
    disconnect(m_askerGone);
    if (!m_task)
        return;
    m_task->cancel();
    m_task->deleteLater(); // it may be the sender
    m_task.clear();
}

void DemoSlides::onDemoDownloadSuccess()
{
    // This lets go of the task but leaves m_path, which is opened next.
    cancel();
    if (!BEAUTIFYDOCUMENT::openPresentationFile(m_path)) {
        emit failed();
        return;
    }
    if (KCommand* command = findCommand(currentMainWindow(), QStringLiteral("SlideShowFromCurrent")))
        command->trigger();
}

void DemoSlides::fail()
{
    cancel();
    emit failed();
}
