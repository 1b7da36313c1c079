// Beautifies a working copy of a presentation, step by step, and tells of it: the slides are copied, recognised and
// moved onto standard layouts; they take a theme; then each gets a design of its own. Afterwards theme, colours, fonts
// and single slides can be changed. The user's presentation stays as it is until the result is applied or saved.
//
// Slides count from 1 here. Every start ends in a status: what could not begin is Failed, too, in a later turn.
#pragma once

#include "host/base/openwork.h"
#include "host/base/result.h"
#include "zenpando/fulltext/window/steps/answer.h"
#include "zenpando/fulltext/window/steps/workingdeck.h"
#include "zenpando/theme/oneclick/theme_records.h"

#include <QImage>
#include <QJsonArray>
#include <QJsonObject>
#include <QMap>
#include <QObject>
#include <QPointer>
#include <QVariantMap>

#include <memory>
#include <vector>

class _Presentation;

namespace slide_theme
{
class ChangeThemeTimeInfoCollector;
}

namespace fulltext_beautify
{

class CopyPresDoc;
namespace proc
{
class BeautifySingleSlideProc;
class ChangeFontProc;
class ChangeThemeProc;
class KxFullDocBeautifySingleService;
} // namespace proc

class KxController : public QObject
{
    Q_OBJECT

public:
    enum Status {
        Idle,
        RecognizeFinished,
        StandardLayoutFinished,
        Thematizing,
        ThemeFinished,
        Beautifying,
        Finished,
        Failed,
        Stopped
    };
    enum ErrorCode { NoError, SlideFailed };

    explicit KxController(QObject* parent = nullptr);
    ~KxController() override;

    void setPresentation(_Presentation* presentation);
    void setThemeEvent(std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> event);

    // --- the run ---
    void preStandardLayout();
    void startFulltextbeautify(const QVariantList& themes, const slide_theme::ThemeTemplateFetchData& theme);
    void startBeautifySlides();
    void stop();
    bool isRunning() const { return m_work != nullptr; }

    // --- one change at a time, after the run. Each answers once ---
    void applyTheme(const QVariantMap& params, const Answer& answer);
    void applyThemeFont(const QVariantMap& params, const Answer& answer);
    bool applyThemeColor(const QVariantMap& params);
    // Either the theme without the slide's own design, or the user's slide as it was.
    void applySingleSlideTheme(int slideIndex, bool followTheme, const Answer& answer);
    void beautifySlide(const QVariantMap& params, const Answer& answer); // "url", "index"

    // --- what the page asks ---
    int slideCount() const;
    _Presentation* sourcePresentation() const;
    _Presentation* workingPresentation() const;
    qint64 themeTemplateId() const;
    QVariantMap fontParams() const { return m_fontParams; }
    QVariantMap colorParams() const { return m_colorParams; }
    QString slideType(int slideIndex) const { return m_deck ? m_deck->slideType(slideIndex - 1) : QString(); }
    QJsonObject recommendData(int slideIndex) const;
    QString joinUsedIds(const QString& key) const;
    void fillIntegrityCheck(QVariantMap& result) const;
    QImage workingSlideThumbnail(int slideIndex, const QSize& size) const;
    QImage sourceSlideThumbnail(int slideIndex, const QSize& size) const;
    void recognizeSlide(int slideIndex, const std::function<void(const QJsonObject&)>& callback);
    bool hasAppliedThemeTemplate() const;

    // --- the result ---
    bool hasResult() const { return m_deck && m_deck->hasResult(); }
    bool isReadOnly() const;
    bool applyToDocument() { return m_deck && m_deck->applyToDocument(); } // as one step in the user's list
    bool saveDocument(const QString& path, int format) { return m_deck && m_deck->save(path, format); }

signals:
    void statusChanged(fulltext_beautify::KxController::Status status, const QVariantMap& data);
    void progressChanged(int slideIndex, fulltext_beautify::KxController::Status status,
                         fulltext_beautify::KxController::ErrorCode error);
    void beautifyfinished();

private:
    void setStatus(Status status, const QVariantMap& data = {});
    void fail(const QVariantMap& data = {}); // in a later turn
    bool canChange() const;
    void prepareCopy();
    void onCopyFinished(bool ok);
    proc::ChangeThemeProc& makeChangeTheme(std::vector<int> slideIndexes);
    void ensureChangeTheme();
    void startTheme();
    void onRecognizeFinished();
    void onStandardLayoutFinished();
    QVariantMap themeDatas() const;
    void onChangeThemeSuccess();
    void onChangeThemeFailure();
    void stopAndCacheChangeTheme();
    void stopAndCacheBeautifySingleSlide();
    void onSingleSlideThemeFinished(int slideIndex);

    std::unique_ptr<WorkingDeck> m_deck;
    std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> m_themeEvent;
    QPointer<CopyPresDoc> m_copyPass;
    QPointer<proc::ChangeThemeProc> m_changeTheme;
    QPointer<proc::ChangeFontProc> m_changeFont;
    QPointer<proc::BeautifySingleSlideProc> m_beautifyPass;
    QPointer<proc::KxFullDocBeautifySingleService> m_slideService;

    Status m_status = Idle;
    std::unique_ptr<OpenWork> m_work; // while a run is under way
    bool m_isPrepared = false;        // all slides are in the working copy
    bool m_isThemeApplied = false;
    bool m_startsTheme = false; // as soon as the working copy is there
    int m_savedCacheCapacity = -1;
    QVariantMap m_themeParams;
    QVariantMap m_fontParams;
    QVariantMap m_colorParams;
    QVariantMap m_cachedThemeDatas; // of the last theme whose change is over
    QMap<int, QJsonObject> m_chosenRecommendations;
    QJsonArray m_recognizeResults;
    QString m_sessionUuid;
};

} // namespace fulltext_beautify
Q_DECLARE_METATYPE(fulltext_beautify::KxController::Status)
Q_DECLARE_METATYPE(fulltext_beautify::KxController::ErrorCode)
