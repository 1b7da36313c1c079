// Completes what is known of a named theme with its file and fonts.
#pragma once

#include "zenpando/theme/oneclick/fetch/irecommend.h"

namespace slide_theme
{

class IThemeFetch
{
public:
    using Callback = std::function<void(const ThemeTemplateFetchData&)>;

    virtual ~IThemeFetch() = default;
    // One of the two is called in a later turn, unless this object is gone.
    virtual int getThemeAsync(const RecommendFetchSimplifyData& data, const CollectInfo& info,
                              const Callback& onFetched, const ThemeErrorCallback& onError) = 0;
    virtual bool isProfessional() const = 0;
};

std::unique_ptr<IThemeFetch> createThemeFetch();

} // namespace slide_theme
