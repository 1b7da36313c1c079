#include "zenpando/theme/oneclick/fetch/contentsfetchctrl.h"

#include "zenpando/theme/oneclick/fetch/themefetchrequestcommunity.h"
#include "zenpando/theme/template/download/directorypagefetchurl.h"

namespace slide_theme
{

namespace
{

class ContentsFetchProfessinal : public QObject, public IContentsFetch
{
public:
    bool getContensAsync(const QString& templateId, Callback onSuccess, ThemeErrorCallback onError) override
    {
        auto* fetcher = new DirectoryPageFetchUrl(this);
        connect(fetcher, &DirectoryPageFetchUrl::finish, this, [fetcher, onSuccess, onError] {
            fetcher->deleteLater();
            const QString failure = "ContentsFetchProfessinal::getContensAsync Failed";
            const bool ok = fetcher->resultCode() == BEAUTIFYDOCUMENT::RunnerResult::Success;
            if (ok && onSuccess)
                onSuccess(ThemeContentsResponseData(fetcher->contents()));
            else if (!ok && onError)
                onError({ThemeErrorInfo::noCode, failure, failure});
        });
        fetcher->fetch(templateId);
        return true;
    }
};

class ContentsFetchCommunity : public QObject, public IContentsFetch
{
public:
    bool getContensAsync(const QString& templateId, Callback onSuccess, ThemeErrorCallback onError) override
    {
        if (!onSuccess)
            return false;
        auto* request = new ThemeFetchRequestCommunity(this);
        connect(request, &RequestBase::requestFinished, this, [request, onSuccess, onError] {
            request->deleteLater();
            if (request->isSuccess())
                onSuccess(ThemeContentsResponseData(request->contents()));
            else if (onError)
                onError(request->errorInfo("ContentsFetchCommunity::getContensAsync"));
        });
        request->requestThemeUrl({.templateId = templateId.toInt(), .pageType = TemplateTokenParam::Contents});
        return true;
    }
};

} // namespace

std::unique_ptr<IContentsFetch> createContentsFetch(bool professional)
{
    if (professional)
        return std::make_unique<ContentsFetchProfessinal>();
    return std::make_unique<ContentsFetchCommunity>();
}

bool ContentsFetchCtrl::getContentsAsync(const QString& templateId, QObject* requester, Callback onSuccess,
                                         ThemeErrorCallback onError)
{
    const QPointer<QObject> asker(requester);
    m_fetch = createContentsFetch(m_professional);
    return m_fetch->getContensAsync(
        templateId,
        [asker, onSuccess](const ThemeContentsResponseData& contents) {
            if (asker && onSuccess)
                onSuccess(asker, contents);
        },
        [asker, onError](const ThemeErrorInfo& error) {
            if (asker && onError)
                onError(error);
        });
}

} // namespace slide_theme
