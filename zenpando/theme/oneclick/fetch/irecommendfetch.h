// Has a style chosen, and a theme of that style recommended.
#pragma once

#include "zenpando/theme/oneclick/fetch/irecommend.h"

#include <QSet>

namespace slide_theme
{

class IRecommendFetch
{
public:
    using Callback = std::function<void(const RecommendFetchSimplifyData&, const CollectInfo&)>;

    virtual ~IRecommendFetch() = default;
    // None of the themes in the set is wanted. One of the two is called in a later turn, unless this object is gone.
    virtual int fetch(const QSet<int>& tdxSet, Callback onSuccess, ThemeErrorCallback onError) = 0;
};

std::unique_ptr<IRecommendFetch> createRecommendFetch();

} // namespace slide_theme
