#include "zenpando/theme/template/download/cloudtemplate.h"

#include "zenpando/online/downloads/templatedownloadrunners.h"

#include <QFile>

namespace slide_theme
{

CloudTemplate::CloudTemplate() = default;
CloudTemplate::~CloudTemplate() = default;

void CloudTemplate::start()
{
    m_localPath.clear();
    m_runners = std::make_unique<TemplateDownloadRunners>();
    connect(m_runners.get(), &TemplateDownloadRunners::success, this, [this](int, const QString& path) {
        m_localPath = path;
        tellEnd(true);
    });
    connect(m_runners.get(), &TemplateDownloadRunners::failure, this, [this] { tellEnd(false); });
    connect(m_runners.get(), &TemplateDownloadRunners::progress, this,
            [this](int, qlonglong received, qlonglong total) { tellProgress(total, received); });
    m_runners->download(itemCount(), m_source.url, m_source.md5, this, m_source.checkLocal);
}

void CloudTemplate::abandon()
{
    m_runners.reset();
}

TemplataData CloudTemplate::open() const
{
    TemplataData data;
    data.setFilePath(m_localPath, m_source.fileKey);
    return data;
}

void CloudTemplate::discard()
{
    if (!m_localPath.isEmpty())
        QFile::remove(std::exchange(m_localPath, {}));
}

} // namespace slide_theme
