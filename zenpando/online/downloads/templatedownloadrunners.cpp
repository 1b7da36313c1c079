/*
 * Lets several askers share one download of the same address and checksum. The first request makes
 * a runner, later ones join its list, and each asker is told with its own id. An entry leaves the
 * map when its download succeeds, fails for good or has lost its requesters; its runner is then
 * cut off and deleted.
 */
#include "zenpando/online/downloads/templatedownloadrunners.h"

#include "zenpando/online/downloads/kxtemplatedownloadrunner.h"

#include <algorithm>

TemplateDownloadRunners::TemplateDownloadRunners(QObject* parent, int timeoutMs)
    : QObject(parent)
    , m_timeoutMs(timeoutMs)
{
}

void TemplateDownloadRunners::download(int id, const QString& url, const QString& md5, QObject* requester,
                                       bool useCache)
{
    if (requester)
        connect(requester, &QObject::destroyed, this, &TemplateDownloadRunners::dropForsaken, Qt::UniqueConnection);
    const Asker asker{id, requester, requester != nullptr};
    // Lower case, so that the same checksum written differently doesn't start a second download.
    const Key key(url, md5.toLower());
    if (const auto running = m_downloads.find(key); running != m_downloads.end()) {
        // The useCache of one who joins has no effect, as the runner is at work already.
        running->second.askers.push_back(asker);
        return;
    }

    auto* runner = new KxTemplateDownloadRunner(this);
    m_downloads.emplace(key, Download{runner, {asker}});
    connect(runner, &KxTemplateDownloadRunner::progress, this, [this, key](qlonglong received, qlonglong total) {
        // A copy, since a listener may add askers or end the download while they are being told.
        const std::vector<Asker> askers = m_downloads.at(key).askers;
        tellAll(askers, [&](const Asker& one) { emit progress(one.id, received, total); });
    });
    connect(runner, &KxTemplateDownloadRunner::success, this, [this, key](int, const QString& path) {
        tellAll(take(key), [&](const Asker& one) { emit success(one.id, path, one.requester); });
    });
    connect(runner, &KxTemplateDownloadRunner::failure, this, [this, key] { onFailure(key); });
    runner->download(id, url, md5, m_timeoutMs, useCache);
}

void TemplateDownloadRunners::onFailure(const Key& key)
{
    Download& download = m_downloads.at(key);
    // With MostRetries at 2, failures one and two would start again and the third would be told to
    // the askers.
    if (download.retries++ < MostRetries)
        return download.runner->startDownload();
    tellAll(take(key), [this](const Asker& one) { emit failure(one.id, one.requester); });
}

void TemplateDownloadRunners::dropForsaken()
{
    for (auto it = m_downloads.begin(); it != m_downloads.end();) {
        const auto& askers = it->second.askers;
        const bool isForsaken =
            std::all_of(askers.begin(), askers.end(), [](const Asker& one) { return one.isGone(); });
        // Copied and stepped past first, because take() erases the entry.
        const Key key = (it++)->first;
        if (isForsaken)
            take(key);
    }
}

// Before anybody is told: a listener may ask for the same file again.
std::vector<TemplateDownloadRunners::Asker> TemplateDownloadRunners::take(const Key& key)
{
    const auto found = m_downloads.find(key);
    const std::vector<Asker> askers = found->second.askers;
    found->second.runner->disconnect(this);
    found->second.runner->cancel();
    found->second.runner->deleteLater(); // it may be the sender
    m_downloads.erase(found);
    return askers;
}

template<class Tell>
void TemplateDownloadRunners::tellAll(const std::vector<Asker>& askers, Tell tell)
{
    // A listener may delete this object or another requester, so both are checked before each
    // asker.
    const QPointer<TemplateDownloadRunners> self(this);
    for (const Asker& asker : askers)
        if (self && !asker.isGone())
            tell(asker);
}
