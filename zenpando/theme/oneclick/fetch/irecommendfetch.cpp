#include "zenpando/theme/oneclick/fetch/irecommendfetch.h"

#include "zenpando/theme/oneclick/fetch/recommendrequest.h"
#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"

namespace slide_theme
{

namespace
{

class RecommendFetch : public QObject, public IRecommendFetch
{
public:
    int fetch(const QSet<int>& tdxSet, Callback onSuccess, ThemeErrorCallback onError) override
    {
        m_tdxSet = tdxSet;
        m_onSuccess = std::move(onSuccess);
        m_onError = std::move(onError);
        return getThemeTemplateAsync();
    }

private:
    int getThemeTemplateAsync()
    {
        m_recommender = createRecommend();
        writeThemeLog("slide_theme::RecommendFetch::getThemeTemplateAsync", "start recommend theme style");
        m_recommender->recommend([this](const ThemeStyle& style) { startRecommendRequest(style); }, m_onError);
        return 0;
    }

    void startRecommendRequest(const ThemeStyle& style)
    {
        auto* request = new RecommendRequest(this);
        connect(request, &RequestBase::requestFinished, this, [this, request] { onRecommend(*request); });
        request->request(m_tdxSet, style);
    }

    // The callbacks are copied: they may delete this object.
    void onRecommend(RecommendRequest& request)
    {
        request.deleteLater();
        const RecommendRequest::Entry entry = request.recommendEntry();
        if (request.isSuccess() && m_onSuccess)
            Callback{m_onSuccess}(entry, entry);
        else if (!request.isSuccess() && m_onError)
            ThemeErrorCallback{m_onError}(request.errorInfo("RecommendFetch::onRecommend"));
    }

    std::unique_ptr<IRecommend> m_recommender;
    Callback m_onSuccess;
    ThemeErrorCallback m_onError;
    QSet<int> m_tdxSet;
};

} // namespace

std::unique_ptr<IRecommendFetch> createRecommendFetch()
{
    return std::make_unique<RecommendFetch>();
}

} // namespace slide_theme
