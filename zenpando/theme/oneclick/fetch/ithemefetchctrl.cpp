/*
 * Gathers what a theme change needs in two steps: a recommendation, then side by side the theme
 * record and the fonts of its font scheme. A theme named by the caller enters at the second step.
 * m_awaitedAnswers counts the answers still out, and endWhenComplete hands the record to the
 * caller when it reaches zero. begin() must come first, since it drops the requests of the former
 * run and stores the new callbacks. A failure goes through fail(), and stop() silences the object
 * by clearing the requester.
 */
#include "zenpando/theme/oneclick/fetch/ithemefetchctrl.h"

#include "host/document/tags.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/oneclick/fetch/irecommendfetch.h"
#include "zenpando/theme/oneclick/fetch/ithemefetch.h"
#include "zenpando/theme/oneclick/fetch/kfontschemeresourceservice.h"

#include <QPointer>

namespace slide_theme
{

namespace
{

// The shares of the four progress reports, 0.04 + 0.04 + 0.16 + 0.16, add up to 0.40.
constexpr double StartShare = 0.04;
constexpr double AnswerShare = 0.16;

class ThemeFetchCtrl : public IThemeFetchCtrl
{
public:
    explicit ThemeFetchCtrl(_Presentation* presentation);

    int getThemeAsync(QObject* requester, Callback onSuccess, ThemeErrorCallback onError) override;
    int getSpecifiedThemeAsync(const RecommendFetchSimplifyData& data, const CollectInfo& info, QObject* requester,
                               Callback onSuccess, ThemeErrorCallback onError) override;
    void stop() override;

private:
    void begin(QObject* requester, Callback onSuccess, ThemeErrorCallback onError);
    void dropRequests();
    void onRecommendFetched(const RecommendFetchSimplifyData& data, const CollectInfo& info);
    void startThemeFetch(const RecommendFetchSimplifyData& data, const CollectInfo& info);
    void onThemeFetched(const ThemeTemplateFetchData& record);
    void onFontSchemeFetchFinsh(const ThemeFontInfos& fonts);
    void endWhenComplete();
    void fail(const ThemeErrorInfo& error);

    std::unique_ptr<KFontSchemeResourceService> m_fontScheme;
    std::unique_ptr<IRecommendFetch> m_recommendFetch;
    std::unique_ptr<IThemeFetch> m_themeFetch;
    QPointer<QObject> m_requester;
    Callback m_onSuccess;
    ThemeErrorCallback m_onError;
    // Starts with the theme of the first slide and grows by each theme fetched, so that a later
    // recommendation can pass over them.
    QSet<int> m_excluded;
    ThemeTemplateFetchData m_record;
    ThemeFontInfos m_savedFonts;
    QVariantMap m_savedColor;
    int m_awaitedAnswers = 0;
    bool m_stopped = false;
    bool m_isBlankDocument = false;
};

ThemeFetchCtrl::ThemeFetchCtrl(_Presentation* presentation)
{
    if (!presentation)
        return;
    // Slides count from 1 here. An empty tag is skipped, since toInt() would make theme 0 of it.
    if (_Slide* first = BEAUTIFYDOCUMENT::getSlideByIndex(presentation, 1))
        if (const QString theme = first->tags().value(TagKey::slideThemeId); !theme.isEmpty())
            m_excluded.insert(theme.toInt());
    m_isBlankDocument = BEAUTIFYDOCUMENT::isBlankPresentation(presentation);
}

void ThemeFetchCtrl::begin(QObject* requester, Callback onSuccess, ThemeErrorCallback onError)
{
    // Deleting the old request objects first keeps a late answer from reaching the new callbacks
    // or lowering the new count.
    dropRequests();
    m_record = {};
    m_requester = requester;
    m_onSuccess = std::move(onSuccess);
    m_onError = std::move(onError);
}

void ThemeFetchCtrl::dropRequests()
{
    m_recommendFetch.reset();
    m_fontScheme.reset();
    m_themeFetch.reset();
}

int ThemeFetchCtrl::getThemeAsync(QObject* requester, Callback onSuccess, ThemeErrorCallback onError)
{
    if (!requester)
        return Refused;
    if (m_stopped)
        return NotStarted;
    begin(requester, std::move(onSuccess), std::move(onError));
    m_recommendFetch = createRecommendFetch();
    if (m_recommendFetch->fetch(m_excluded, std::bind_front(&ThemeFetchCtrl::onRecommendFetched, this),
                                std::bind_front(&ThemeFetchCtrl::fail, this)) == 0)
        return 0;
    // A request that could not start is told at once through onError, besides the NotStarted
    // returned.
    const QString message = "recommendFecth getThemeTemplateAsync Failed";
    fail({ThemeErrorInfo::noCode, message, "ThemeFetchCtrl::_getThemeAsync " + message});
    return NotStarted;
}

int ThemeFetchCtrl::getSpecifiedThemeAsync(const RecommendFetchSimplifyData& data, const CollectInfo& info,
                                           QObject* requester, Callback onSuccess, ThemeErrorCallback onError)
{
    if (!requester || data.templateId < 0)
        return Refused;
    if (m_stopped)
        return NotStarted;
    begin(requester, std::move(onSuccess), std::move(onError));
    onRecommendFetched(data, info);
    return 0;
}

void ThemeFetchCtrl::stop()
{
    m_stopped = true;
    m_requester.clear();
    dropRequests();
}

void ThemeFetchCtrl::onRecommendFetched(const RecommendFetchSimplifyData& data, const CollectInfo& info)
{
    if (!data.color.isEmpty())
        m_savedColor = data.color;
    // A listener of this signal may call stop(), which is why m_stopped is asked again below and
    // in startThemeFetch.
    emit progressed(StageRecommended, StartShare);
    m_awaitedAnswers = 1;
    if (!data.fontScheme.isEmpty() && !m_stopped) {
        // Counted before either request goes out, so that the first answer cannot bring the count
        // to zero while the other is still to come.
        ++m_awaitedAnswers;
        m_fontScheme = std::make_unique<KFontSchemeResourceService>();
        connect(m_fontScheme.get(), &KFontSchemeResourceService::result, this, &ThemeFetchCtrl::onFontSchemeFetchFinsh);
        m_fontScheme->request(data.fontScheme);
    }
    startThemeFetch(data, info);
}

void ThemeFetchCtrl::startThemeFetch(const RecommendFetchSimplifyData& data, const CollectInfo& info)
{
    if (m_stopped)
        return;
    emit progressed(StageTemplateFetching, StartShare);
    m_themeFetch = createThemeFetch();
    if (m_themeFetch->getThemeAsync(data, info, std::bind_front(&ThemeFetchCtrl::onThemeFetched, this),
                                    std::bind_front(&ThemeFetchCtrl::fail, this)) == 0)
        return;
    const QString message = "ThemeFetchCtrl::execThemeAsync Failed";
    fail({ThemeErrorInfo::noCode, message, message});
}

void ThemeFetchCtrl::onThemeFetched(const ThemeTemplateFetchData& record)
{
    m_record = record;
    // A record without colours takes those that came with the recommendation.
    if (m_record.color.isEmpty())
        m_record.color = m_savedColor;
    m_record.isBlankDocument = m_isBlankDocument;
    m_excluded.insert(m_record.templateId);
    emit progressed(StageTemplateReceived, AnswerShare);
    endWhenComplete();
}

void ThemeFetchCtrl::onFontSchemeFetchFinsh(const ThemeFontInfos& fonts)
{
    m_savedFonts = fonts;
    endWhenComplete();
}

void ThemeFetchCtrl::endWhenComplete()
{
    // With a font scheme the first answer takes the count from 2 to 1 and waits; the second
    // reaches 0. After a failed theme request the count cannot reach 0, so fonts that come later
    // cause no success.
    if (--m_awaitedAnswers != 0 || !m_requester || !m_onSuccess)
        return;
    // Without a font scheme and fetched fonts, the fonts that came in the record itself are kept.
    if (!m_record.fontScheme.isEmpty() || !m_savedFonts.isEmpty())
        m_record.fonts = m_savedFonts;
    // Calls a copy, because the callback may begin another fetch, and begin() overwrites
    // m_onSuccess.
    Callback{m_onSuccess}(m_requester, m_record);
    emit progressed(StageFetchFinished, AnswerShare);
}

void ThemeFetchCtrl::fail(const ThemeErrorInfo& error)
{
    if (m_requester && m_onError)
        ThemeErrorCallback{m_onError}(error);
}

} // namespace

std::unique_ptr<IThemeFetchCtrl> createThemeFetchCtrl(_Presentation* presentation)
{
    return std::make_unique<ThemeFetchCtrl>(presentation);
}

} // namespace slide_theme
