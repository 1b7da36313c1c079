#include "zenpando/theme/oneclick/fetch/ithemefetch.h"

#include "zenpando/theme/oneclick/fetch/themefetchrequest.h"

namespace slide_theme
{

namespace
{

class ThemeFetchProfessional : public QObject, public IThemeFetch
{
public:
    int getThemeAsync(const RecommendFetchSimplifyData& data, const CollectInfo& info, const Callback& onFetched,
                      const ThemeErrorCallback& onError) override
    {
        auto* request = new ThemeFetchRequest(this);
        connect(request, &RequestBase::requestFinished, this, [this, request, data, info, onFetched, onError] {
            request->deleteLater();
            ThemeTemplateFetchData record = request->file();
            static_cast<RecommendFetchSimplifyData&>(record) = data;
            static_cast<CollectInfo&>(record) = info;
            record.isProfessional = isProfessional();
            if (request->isSuccess() && onFetched)
                onFetched(record);
            else if (!request->isSuccess() && onError)
                onError(request->errorInfo("ThemeFetchProfessional::getThemeAsync"));
        });
        request->requestThemeUrl(data.templateId);
        return 0;
    }

    bool isProfessional() const override { return true; }
};

} // namespace

std::unique_ptr<IThemeFetch> createThemeFetch()
{
    return std::make_unique<ThemeFetchProfessional>();
}

} // namespace slide_theme
