// Finds a theme for one presentation and gathers all that is needed to apply it. Its progress is the first 40 % of a
// theme change. The theme that the presentation has, and those fetched before, are not recommended again.
#pragma once

#include "zenpando/theme/oneclick/fetch/irecommend.h"
#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"

class _Presentation;

namespace slide_theme
{

class IThemeFetchCtrl : public IOneClickThemeSchedule
{
public:
    using Callback = std::function<void(QObject* requester, const ThemeTemplateFetchData&)>;
    static constexpr int Refused = 1; // no requester, or no theme named

    // 0: under way. One of the two is called in a later turn while the requester lives; neither may delete this object.
    virtual int getThemeAsync(QObject* requester, Callback onSuccess, ThemeErrorCallback onError) = 0;
    virtual int getSpecifiedThemeAsync(const RecommendFetchSimplifyData& data, const CollectInfo& info,
                                       QObject* requester, Callback onSuccess, ThemeErrorCallback onError) = 0;
    virtual void stop() = 0; // for good: nothing more is sent or told
};

std::unique_ptr<IThemeFetchCtrl> createThemeFetchCtrl(_Presentation* presentation);

} // namespace slide_theme
