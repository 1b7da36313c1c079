// Asks where the file of a theme lies, and which fonts it needs.
#pragma once

#include "zenpando/theme/oneclick/fetch/requestbase.h"

namespace slide_theme
{

class ThemeFetchRequest : public RequestBase
{
    Q_OBJECT

public:
    using RequestBase::RequestBase;

    void requestThemeUrl(int templateId);

    const ThemeTemplateFetchData& file() const { return m_file; } // only what the answer tells is filled
    qint64 errorCode() const override { return m_errorCode; }
    QString errorMessage() const override { return m_errorMessage; }

protected:
    bool parseReply(const QByteArray& body) override;

private:
    static constexpr int Success = 1000000;

    bool readFile(const QJsonObject& entry);
    void readExtra(const QJsonObject& extra);

    ThemeTemplateFetchData m_file;
    int m_errorCode = Success;
    QString m_errorMessage;
};

} // namespace slide_theme
