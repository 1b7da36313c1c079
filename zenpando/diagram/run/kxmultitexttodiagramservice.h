// Makes a diagram of the selected texts, step by step, and shows it on the slide as a preview:
//
//     recognize → refine → match → select → fetch → apply → the user decides
//
// What has succeeded is not done again: after a failure "Retry" goes on from there, "Change" from the next design. The
// preview is one open step, which goes with this object unless the user has confirmed it.
#pragma once

#include "host/base/openwork.h"
#include "zenpando/diagram/apply/aitexttosmartartdata.h"
#include "zenpando/diagram/run/texttodiagramrequests.h"

#include <QElapsedTimer>

#include <memory>
#include <optional>

class KUndoTransactionGuard;

namespace beautify_ai_recognize
{
class KTextRecognizeRunner;
}

class KxMultiTextToDiagramService : public QObject
{
    Q_OBJECT

public:
    explicit KxMultiTextToDiagramService(QObject* parent);
    ~KxMultiTextToDiagramService() override;

public slots:
    void start(const ReportInfo& report); // with what is selected now
    void stop();
    void retry();
    void cancel();
    void change();
    void confirm();

signals:
    void statusChanged(int status); // see RunStatus and Outcome

private:
    template<class T, class Work>
    Future<T> runStage(const char* name, std::optional<T>& result, const Work& work);

    void run();
    void runStages();
    Future<RecognizeData> recognizeSelection();
    Future<RecognizeData> recognizeSplitText(Shape& shape);
    Future<RecognizeData> checkRecognizeResult(RecognizeData data);
    Future<EncryptedData> refine(const RecognizeData& data);
    Future<EncryptedData> remindRefine();
    Future<EncryptedData> localRefine();
    Future<Nothing> verifyAiAccess();
    Future<EncryptedData> refineWithAi();
    Future<TemplateInfo> selectTemplate(const QVector<TemplateInfo>& templates);
    Future<TemplateInfo> applyDownloadedDiagram(const TemplateInfo& chosen, const QByteArray& file);
    void onRunFinished(const Settled<TemplateInfo>& result);

    ShapeRange sources() const;
    bool beginPreview();
    void endPreview();
    void openChangeDialog();
    void setStatus(int status);
    void reportRemind(const QString& content) const;
    void reportRemindClick(const QString& content, const QString& function) const;
    QString modelName() const;

    struct Results {
        std::optional<RecognizeData> recognize;
        std::optional<EncryptedData> refine;
        std::optional<QVector<TemplateInfo>> match;
        std::optional<TemplateInfo> fetch;
        std::optional<TemplateInfo> apply;
    };

    QVariantMap m_selection; // when the run began
    std::shared_ptr<ai_text_to_smartart::AITextToSmartArtData> m_data;
    TextToDiagramRequests m_requests;
    beautify_ai_recognize::KTextRecognizeRunner* m_recognizer = nullptr; // a child
    Results m_results;
    DiagramPlace m_place;
    int m_templateIndex = 0;
    bool m_hasAlternatives = true;
    QElapsedTimer m_totalTimer;
    TemplateInfo m_appliedTemplate;
    ReportInfo m_reportInfo;
    ReportInfo m_resultReport; // of the assistant's part; empty without one
    ReportInfo m_resourceReport;
    std::unique_ptr<KUndoTransactionGuard> m_undoGuard;
    std::optional<OpenWork> m_work;
};

// The one way in. The position names where the user clicked; nothing while another run is under way.
void startMultiTextToDiagram(const QString& openPosition);
