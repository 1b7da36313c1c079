#include "zenpando/theme/oneclick/fetch/irecommend.h"

#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"

#include <random>

namespace slide_theme
{

qint64 RecommendBase::recommend(StyleCallback onStyle, ThemeErrorCallback onError)
{
    m_onStyle = std::move(onStyle);
    m_onError = std::move(onError);
    return recommendStyle();
}

RecommendLocal::RecommendLocal()
{
    const auto tell = [this] {
        if (m_onStyle)
            m_onStyle(m_style);
    };
    connect(this, &RecommendLocal::styleFinished, this, tell, Qt::QueuedConnection);
}

qint64 RecommendLocal::randomThemeStyles()
{
    constexpr int LastStyle = 4;
    writeThemeLog("slide_theme::RecommendLocal::randomThemeStyles", "random theme style");
    std::mt19937 engine(std::random_device{}());
    m_style.styleIndex = quint8(std::uniform_int_distribution(0, LastStyle)(engine));
    emit styleFinished();
    return 0;
}

std::unique_ptr<IRecommend> createRecommend()
{
    return std::make_unique<RecommendLocal>();
}

} // namespace slide_theme
