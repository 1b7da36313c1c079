#include "zenpando/theme/template/download/icloudtemplate.h"

#include "zenpando/theme/template/download/cloudtemplate.h"
#include "zenpando/theme/template/download/cloudtemplatememory.h"
#include "zenpando/web/utils/signing.h"

#include <QPointer>

namespace slide_theme
{

bool ICloudTemplate::takeReply(const QVariantMap& reply)
{
    stop();
    const QVariantMap entry = reply.value("lists").toList().value(0).toMap();
    const QString fileKey = entry.value("extra").toMap().value("file_key").toString();
    m_source = {{entry.value("id").toInt(), entry.value("item_count", -1).toInt(), {}},
                entry.value("storage_url").toString(),
                entry.value("md5").toString(),
                entry.value("file_size").toInt(),
                entry.value("checkLocal").toBool(),
                entry.value("isCustom").toBool(),
                fileKey.isEmpty() ? QString() : makeKeyedDigest(fileKey)};
    if (m_source.url.isEmpty())
        return false;
    m_work.emplace(QStringLiteral("theme file"));
    start();
    emit startCloudTemplateDownloadCollectDcInfo(m_source.url, m_source.fileSize);
    return true;
}

bool ICloudTemplate::stop()
{
    const bool wasRunning = isRunning();
    ++m_download;
    m_work.reset();
    abandon();
    return wasRunning;
}

int ICloudTemplate::itemCount() const
{
    return m_source.key.number();
}

void ICloudTemplate::emitResult()
{
    if (const TemplataData data = isRunning() ? TemplataData() : open(); data.presentation())
        deliver(data);
}

void ICloudTemplate::tellProgress(qlonglong total, qlonglong received)
{
    later([=, this] { emit progress(total, received); });
}

void ICloudTemplate::tellEnd(bool hasArrived)
{
    later([=, this] { end(hasArrived); });
}

void ICloudTemplate::later(std::function<void()> step)
{
    const auto ifCurrent = [this, step = std::move(step), download = m_download] {
        if (download == m_download && isRunning())
            step();
    };
    QMetaObject::invokeMethod(this, ifCurrent, Qt::QueuedConnection);
}

void ICloudTemplate::end(bool hasArrived)
{
    const TemplataData data = hasArrived ? open() : TemplataData();
    const bool isGood = (m_source.fileSize <= 0 || data.fileSize() == m_source.fileSize) && data.presentation();
    if (isGood)
        keep();
    else
        discard();
    m_work.reset();

    const QPointer alive(this);
    const int download = m_download;
    emit postCloudTemplateDownloadResult(isGood);
    if (!alive || download != m_download)
        return;
    if (isGood)
        deliver(data);
    else if (m_source.key.isContents())
        emit downloadContentFailure(itemCount());
    else
        emit downloadFailure(itemCount());
}

void ICloudTemplate::deliver(TemplataData data)
{
    data.setMode(m_source.isCustom ? 0 : 1);
    if (m_source.key.isContents())
        emit downloadContentSuccess(itemCount(), data, m_source.fileKey);
    else
        emit downloadSuccess(itemCount(), data, m_source.fileKey);
}

std::unique_ptr<ICloudTemplate> createCloudTemplate(bool downloadToFile)
{
    if (downloadToFile)
        return std::make_unique<CloudTemplate>();
    return std::make_unique<CloudTemplateMemory>();
}

} // namespace slide_theme
