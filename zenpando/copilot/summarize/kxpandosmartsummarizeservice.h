// One summary after the other: whether the user may have it, what the slide says, what the figures show, the new slide.
#pragma once

#include "host/base/openwork.h"
#include "zenpando/copilot/channel/kxpandocopilotagent.h"

#include <QElapsedTimer>

#include <functional>
#include <optional>

class KxPandoCopilotCert;
class KxPandoSlideBeautifier;
struct TextSection;

class KxPandoSmartSummarizeService : public QObject
{
    Q_OBJECT

public:
    enum Result {
        AccessRefused = 0,
        Unusable = 1, // there is nothing to say, or the service refuses the content
        QueueBusy = 2,
        ServerBusy = 3,
        AnalysisFailed = 4,
        // from 5 on those of the slide: KxPandoSlideBeautifier::Result
    };
    enum Progress { Analysing = 0, GeneratingSlide = 1 };
    using Callback = std::function<void(int)>;

    explicit KxPandoSmartSummarizeService(QObject* parent);
    ~KxPandoSmartSummarizeService() override;

    // The result comes once, in a later turn; not after `abort`. Rows are what the table or chart says. The selection
    // counts now; a retry goes on with what was found out about its slide.
    void start(const QList<QStringList>& rows, const SummarizeFields& reportInfo, Callback result, Callback progress);
    bool isRunning() const { return m_work.has_value(); }

public slots:
    void abort(); // nothing is sent or inserted any more
    void onPrivacyClicked();

private:
    void checkAccess();
    void onAccess(bool ok, int reason);
    void onTitleKnown(const QJsonObject& tree);
    void requestInsight(const QString& title);
    void onInsight(int error, const QString& content);
    void beautifyWithInsight(const QList<TextSection>& sections);
    void onSlideMade(int code, const QString& taskId);

    // Reports how far the run has come, and ends it.
    void fail(int result, const QString& scene, const QString& detail = {});
    void finish(int result);
    void postFinish(SummarizeFields fields);
    void reportResultUse(const QString& scene, const QString& answer);
    void reportFuncClick(const QString& button);

    QList<QStringList> m_rows;
    QString m_insight; // the last answer
    QElapsedTimer m_runTimer;
    QElapsedTimer m_slideTimer;
    Callback m_result;
    Callback m_progress;
    std::optional<OpenWork> m_work; // while a run is under way
    KxPandoCopilotCert* m_cert;
    KxPandoCopilotAgent* m_agent;
    KxPandoSlideBeautifier* m_beautifier;
};
