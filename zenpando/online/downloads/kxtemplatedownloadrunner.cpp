/*
 * Runs one download at a time and turns its end into a success or a failure with the caller's id.
 * A usable cached file skips the network and answers through a zero timer; otherwise a task is
 * started under a time limit. Both ends pass through cancel(), which stops the two timers and lets
 * go of the task.
 */
#include "zenpando/online/downloads/kxtemplatedownloadrunner.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "zenpando/online/downloads/template_cache.h"

KxTemplateDownloadRunner::KxTemplateDownloadRunner(QObject* parent)
    : QObject(parent)
{
    m_timeout.setSingleShot(true);
    m_found.setSingleShot(true);
    connect(&m_timeout, &QTimer::timeout, this, &KxTemplateDownloadRunner::fail);
    connect(&m_found, &QTimer::timeout, this, &KxTemplateDownloadRunner::succeed);
}

void KxTemplateDownloadRunner::download(int id, const QString& url, const QString& md5, int timeoutMs, bool useCache)
{
    cancel();
    m_id = id;
    m_url = url;
    m_md5 = md5;
    m_path = onlineTemplateLocalPath(url);
    m_timeout.setInterval(timeoutMs);
    if (useCache && isTemplateCached(m_path, md5))
        m_found.start(0);
    else
        startDownload();
}

void KxTemplateDownloadRunner::startDownload()
{
    cancel();
    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    m_task = new KDownloadTask(this);
    m_task->attach(manager->createTask(templateDownload(m_url, m_path, QStringLiteral("template download"), m_md5)),
                   manager);
    connect(m_task, &KDownloadTask::onProgress, this, [this](TASKID, qint64 total, qint64 received) {
        // A timer that isn't active stays off here, so a limit of 0 isn't turned into an immediate
        // timeout.
        if (m_timeout.isActive())
            m_timeout.start();
        emit progress(received, total);
    });
    connect(m_task, &KDownloadTask::onSuccess, this, &KxTemplateDownloadRunner::succeed);
    connect(m_task, &KDownloadTask::onError, this, &KxTemplateDownloadRunner::fail);
    m_task->run();
    if (m_timeout.interval() > 0)
        m_timeout.start();
}

void KxTemplateDownloadRunner::cancel()
{
    m_timeout.stop();
    m_found.stop();
    if (!m_task)
        return;
    m_task->cancel();
    m_task->deleteLater(); // it may be the sender
    m_task.clear();
}

void KxTemplateDownloadRunner::succeed()
{
    // Before the signal: a listener may start the next download at once, which a later cancel
    // would stop.
    cancel();
    emit success(m_id, m_path);
}

void KxTemplateDownloadRunner::fail()
{
    cancel();
    emit failure(m_id);
}
