// A template that is fetched into the module's cache folder.
#pragma once

#include "zenpando/theme/template/download/icloudtemplate.h"

class TemplateDownloadRunners;

namespace slide_theme
{

class CloudTemplate : public ICloudTemplate
{
public:
    CloudTemplate();
    ~CloudTemplate() override;

private:
    void start() override;
    void abandon() override;
    TemplataData open() const override;
    void discard() override;

    std::unique_ptr<TemplateDownloadRunners> m_runners;
    QString m_localPath; // once it has come
};

} // namespace slide_theme
