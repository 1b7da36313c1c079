// Gives each text slide of a working copy a design of its own, at most eight at a time. Slides that nothing is to be done
// for count as done. It ends with success() or failure(), in a later turn than the start.
#pragma once

#include "host/base/result.h"
#include "zenpando/fulltext/window/steps/kxfulldocbeautifysingleservice.h"

#include <QJsonArray>
#include <QMap>

namespace fulltext_beautify::proc
{

class BeautifySingleSlideProc : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;
    ~BeautifySingleSlideProc() override;

    void init(const QJsonArray& recognizeResults, qint64 themeTemplateId);
    void halt(); // stops what runs; nothing more is told
    HRESULT start(KxDirtyDocument& document); // E_FAIL without slides; failure() follows then, too

    QJsonObject chosenRecommendation(int slideIndex) const { return m_chosenRecommendations.value(slideIndex); }
    static constexpr int NetworkError = 99;
    int errorCode() const { return m_errorCode; }

signals:
    void success(QList<int> failPages); // from 1, in the order in which they ended
    void failure();                     // of all
    void finished();                    // before the last slideFinished
    void slideFinished(int slideIndex, int failed);

private:
    using Service = KxFullDocBeautifySingleService;

    void enter(int slideIndex);
    void startSlide(const SlideTask& task);
    void startNextPending();
    void chooseNext();
    void onRecommendStatus(Service& service, RecommendStatu status);
    void onApplyFinish(Service& service, StatusCode status);
    void endSlide(Service& service, bool failed);
    void endBeautify(int slideIndex, bool failed);
    void complete();

    KxDirtyDocument* m_document = nullptr;
    QJsonArray m_recognizeResults;
    qint64 m_themeTemplateId = 0;
    ChosenTemplates m_chosenTemplateIds;
    QMap<int, QJsonObject> m_chosenRecommendations;
    QMap<int, Service*> m_runningServices;
    QList<SlideTask> m_pending;
    QMap<int, std::function<void()>> m_choices; // to be made in the order of the slides; null until the answer is there
    QList<int> m_failPages;
    int m_total = 0;
    int m_finishedCount = 0;
    int m_successCount = 0;
    int m_beautifiedCount = 0;
    int m_recommendFailCount = 0;
    int m_errorCode = 0;
    bool m_isHalted = false;
};

} // namespace fulltext_beautify::proc
