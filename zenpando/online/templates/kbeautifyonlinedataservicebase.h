// The road of online templates into the open document: the service names their files, these are downloaded or found in
// the cache, and the feature applies them. Features derive from this class, or from the one for several templates.
//
// One request at a time. A new one replaces the former, which says nothing more. Each of the others has one end:
// `downloadTemplateFailed` without a usable answer, `downloadFailedWithMessage` when the service refuses,
// `applyTemplteFinish` once an apply was announced, and none at all after a cancel before that.
// Signals come last in whatever emits them: a listener may begin the next request at once.
#pragma once

#include "host/net/kdownloadparams.h"
#include "host/shell/actiontarget.h"
#include "zenpando/core/services/ipagedataservice.h"
#include "zenpando/web/utils/kmatchtemplateinfo.h"

#include <QJsonObject>
#include <QJsonValue>
#include <QMap>
#include <QObject>
#include <QPointer>
#include <QTimer>
#include <QVariantMap>

#include <functional>
#include <memory>
#include <vector>

class KMultiDownloadTasks;
class KPomraCommonHttpAccess;
namespace ovolite
{
class KxCommonWebDialog;
}

// What stands around the data of the template service's answers.
struct TemplateAnswer {
    static constexpr int NoFiles = 2; // from this state on the user has to wait

    bool isRefused() const { return result != QLatin1String("ok") || downState >= NoFiles; }

    QString result;
    QString message;
    int downState = 0;
    int waitTime = 0; // s
    QJsonValue data;
};

class KBeautifyOnlineDataServiceBase : public QObject, public IActionTarget, public IPageDataService
{
    Q_OBJECT

public:
    using Records = std::vector<KMatchTemplateInfo*>; // the service owns them
    static constexpr int LongestAnswer = 10000;       // ms

    explicit KBeautifyOnlineDataServiceBase(QObject* parent = nullptr);
    ~KBeautifyOnlineDataServiceBase() override;

    KMatchTemplateInfo& templateInfo(); // the current record
    virtual Records templateInfos();    // those of the request
    virtual QString currentTemplateId() { return templateInfo().sid; }
    QString transferData() const { return m_transferData; }

    bool isFor(const QObject* asker) const { return m_asker == asker; } // the present request

    bool pageHandlesDownloadFailure() const override { return true; }
    // Called back by the host's command "Beautify".
    HRESULT execute(int id, int parameter, const QVariant& option, IActionTarget* source) override;

public slots:
    virtual void onRetryDownloadTemplate(); // only what has failed
    virtual void onCancelTemplateDownload();
    virtual void onCancelHttpAccess();

signals:
    void beginDownloadTemplate(); // unless the download window shows it
    void updateTemplateDownloadProgress(qlonglong received, qlonglong total);
    void downloadTemplateFailed();
    void downloadTemplateSuccessed();
    void beginApplyTemplate();
    void applyTemplteFinish(bool ok);
    void requestCancelled(); // before any apply
    // Also for a good answer that names a file; "result" is "ok" then.
    void downloadFailedWithMessage(const QString& result, const QString& message, int downState, int waitTime);
    // The same for "no record", where the page does not hear the other one.
    void downloadErrorWithMessage(const QString& result, const QString& message, int downState, int waitTime);

protected:
    // First of all in every request. The asker is the page API it is for: when that goes before the apply begins, the
    // request is cancelled.
    void beginRequest(bool showDownloadWindow, QObject* asker = nullptr);
    bool isCancelled() const { return m_stage == Stage::Cancelled || m_stage == Stage::ApplyCancelled; }

    // --- What a feature supplies ---
    virtual bool applyTemplate() { return false; }
    virtual std::unique_ptr<KMatchTemplateInfo> createTemplateInfo();
    virtual int operationCode() { return 0; }
    virtual QString operationName(int) { return {}; }
    virtual void sendDownloadStatusRecord(const QVariantMap&) {}
    // The dialog for the page that explains a used-up limit; null: none.
    virtual ovolite::KxCommonWebDialog* createPreviewDialog(int /*width*/, int /*height*/, bool /*modal*/,
                                                            bool /*closeButton*/)
    {
        return nullptr;
    }
    virtual bool useSignedRequest() { return false; }

    // --- What the page says of its template ---
    virtual bool parseTemplateInfo(const QVariantMap& info); // into the current record; false for an empty map
    virtual bool parseFileInfo(const QVariantList& files);   // the file that the page knows already
    // Reads the file's address from the list, or asks the service when the list is empty. False: nothing begins.
    bool downloadOrFetchFileInfo(const QVariantList& files, const QString& id);

    // --- Asking the service ---
    virtual void loadTemplateInfoFromServer(const QString& id);
    virtual TemplateAnswer getDataValueByParseJson(const QByteArray& reply);
    virtual void parseDownloadInfo(const QByteArray& reply);
    // "ids" with what all requests for files carry; signed when the feature wants it, else with the extra values. Empty
    // when there is no key to sign with: then nothing is asked.
    QVariantMap fileUrlsBody(const QStringList& ids, const QVariantMap& extra);
    QString fileUrlsAddress();
    // The answer comes to the two functions below, unless the request is cancelled or replaced.
    void httpPost(const QString& url, const QVariantMap& body, const QString& callback,
                  const QVariantMap& headers = jsonHeaders(), int timeoutMs = LongestAnswer);
    static QVariantMap jsonHeaders();
    virtual void onHttpAccessSuccess(const KPomraCommonHttpAccess& access);
    virtual void onHttpAccessError(const KPomraCommonHttpAccess& access);

    // --- Files ---
    static void setFile(KMatchTemplateInfo& info, const QString& url, const QString& size, const QString& md5,
                        const QString& key);
    static void readFileRecord(KMatchTemplateInfo& info, const QJsonObject& record);
    void queueDownload(); // onDownloadTemplateData, in the next turn
    virtual void onDownloadTemplateData();
    virtual void downloadBeautifyTemplate(const Records& records); // what is missing; then the apply begins
    KMultiDownloadTasks* createMultiDownloadTasks(const Records& files, const QString& tag);
    virtual void cancelDownload();
    virtual bool isAllTaskDone();
    virtual void onMultiTemplateFileDownloadProgress(TASKID id, qint64 total, qint64 received);
    virtual void onMultiTemplateFileDownloadSuccess(TASKID id);
    virtual void onMultiTemplateFileDownloadError(TASKID id, const KDownloadErrorInfo& error);

    // --- Ends ---
    virtual void failDownload(int errorCode); // without a usable answer
    void notifyDownloadFailed();
    void queueFailure(); // the same in the next turn
    void refuse(const TemplateAnswer& answer);
    // What the user sees of a refusal: a page of the caller's, or the download window. Runs before the signal.
    virtual void onDownloadFailedWithMessage(const QString& result, const QString& message, int downState,
                                             int waitTime);
    void removeLocalStorageCache();

    // --- Apply ---
    virtual void doApplyTemplateCommand();
    virtual void resetCancelState();
    virtual void onApplyTemplateExec();
    virtual void onApplyTemplate();
    virtual void onApplyTemplateFinish(bool ok);

    // --- Reports ---
    void reportTemplateInfo(int operation, const KMatchTemplateInfo& info);
    void reportDownloadStatus(int status, int errorCode);

    // Set before a request; each keeps its value until it is set again.
    int m_screenType = 0;
    bool m_isTrial = false;
    QString m_deleteCacheKey;  // of the page's storage; deleted when the service refuses
    QString m_transferData;    // for the page of the download window
    QVariantMap m_previewData; // what a used-up limit shows: "url", "info", "width", "height", "bModal", "closeBtn"

    std::function<void()> m_fetchAgain; // how a failed request asks anew; without it the base's way
    bool m_showsDownloadWindow = true;
    QPointer<KMultiDownloadTasks> m_multiDownloadTasks; // requests or files
    qint64 m_totalBytes = 0;
    qint64 m_downloadStartTime = 0; // ms since the epoch

private:
    using Step = void (KBeautifyOnlineDataServiceBase::*)();
    enum class Stage {
        Open,   // asking and downloading, or nothing to do
        Failed, // may be tried again
        Cancelled,
        Applying, // announced, and not ended yet
        ApplyCancelled,
        Applied // its end is not told yet
    };

    void later(Step step); // in the next turn, in place of any other
    void stop();
    void onHttpAccessDone(KPomraCommonHttpAccess* access);
    bool showLimitPage(const QVariantMap& preview, const QString& message);
    void runApplyCommand();

    std::unique_ptr<KMatchTemplateInfo> m_templateInfo;
    QTimer m_next;
    Step m_nextStep = nullptr;
    QMetaObject::Connection m_askerGone;
    QPointer<QObject> m_asker;
    QMap<TASKID, std::pair<qint64, qint64>> m_fileBytes; // total and received
    Stage m_stage = Stage::Open;
};
