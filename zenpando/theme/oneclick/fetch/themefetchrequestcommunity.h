// Asks for the files of a theme's contents page, with a token.
#pragma once

#include "zenpando/online/requests/template_bodies.h"
#include "zenpando/theme/oneclick/fetch/requestbase.h"

namespace slide_theme
{

struct TemplateTokenParam {
    // The values index the list of page names, so a new page type belongs before AllPages, which
    // must stay past the end of that list.
    enum PageType : quint8 { Title, SectionTitle, Text, Contents, EndPage, AllPages };
    // A position in the list of resource names.
    static constexpr int WholeTheme = 9;

    int templateId = 0;
    int resourceKeyId = 65;
    PageType pageType = AllPages;
    int resourceType = WholeTheme;
};

class ThemeFetchRequestCommunity : public RequestBase
{
    Q_OBJECT

public:
    using RequestBase::RequestBase;

    void requestThemeUrl(const TemplateTokenParam& param);

    const ThemeContentsResponseData& contents() const { return m_contents; }
    qint64 errorCode() const override { return m_errorCode; }
    QString errorMessage() const override { return m_errorMessage; }

protected:
    bool parseReply(const QByteArray& body) override;

private:
    bool readContents(const QJsonArray& files);

    TemplateTokenParam m_param;
    // Empty until the first request; parseReply needs it to match the answer.
    std::optional<TokenRequest> m_sent;
    // Filled from a reply that has passed the checks; its params are keyed by item count.
    ThemeContentsResponseData m_contents;
    qint64 m_errorCode = ThemeErrorInfo::noCode;
    QString m_errorMessage;
};

} // namespace slide_theme
