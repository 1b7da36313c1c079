// The document's side of the dialog whose page has whole presentations beautified by the service. It uploads a small
// copy, and when the user applies a result it fetches it, replaces the slides that he has ticked and adds the pages
// that he has chosen, all as one step.
//
// It belongs to its dialog; an apply that is under way ends with it and leaves nothing.
#pragma once

#include "host/base/result.h"

#include <QObject>
#include <QPointer>
#include <QVariantMap>

#include <memory>
#include <vector>

class FullBeautifyMark;
class KSlideMappingData;
class KUndoTransactionGuard;
class KxOnlineTemplateDownloadService;
class KxUserFeedBackController;
class OpenWork;
class _Presentation;
class kxFullTextDownloadFile;
class kxFullTextUploadFile;

class kxFullBeautifySdkController : public QObject
{
    Q_OBJECT
public:
    explicit kxFullBeautifySdkController(QWidget* dialog);
    ~kxFullBeautifySdkController() override;

    void initialize();                   // with the active presentation and a new id
    void startFeedback();                // asks whether a survey may follow
    _Presentation* presentation() const; // null without one, and once it is closed

    // With success `uploadFileFinished` comes later. Events go on meanwhile: the dialog may be gone afterwards.
    HRESULT uploadDocument();
    void emitUploadFailed() { emit uploadFileFinished({}); }
    void stopUpload();
    QVariantMap uploadResult() const { return m_uploadResult; } // "is_ok", "slideObjKey"; empty before the first

    // "dlInfo": address of the result, "applySlideIndexs": its slides that replace the user's, from 0;
    // "instertSlideIds": pages to add. With success one of the ends comes later; a second request while one runs is
    // refused.
    HRESULT downloadDocument(const QVariantMap& arguments);
    void stopDownload(); // without a word. What is being written into the document can't be stopped

    void getDocInfo(QVariantMap& info) const;
    void sendInfoCollect(const QVariantMap& arguments) const; // "eventName", "props"

    // What the page wants opened once the dialog is closed. The first counts before the second.
    void setPendingMoreThemeColor(const QVariantMap& request) { m_pendingColors = request; }
    void setPendingSideWidget(const QVariantMap& request) { m_pendingPane = request; }
    void closeDialog(const QVariantMap& arguments); // "useFunc", "hasDirtySlide": for the survey

signals:
    void uploadFileFinished(const QString& key); // empty after a failure
    void uploadFileProgress(qlonglong total, qlonglong done);

    void downloadPercentChanged(int percent); // of the whole apply
    void beginApplyTemplate();
    void downloadTemplateFailed();
    void applyTemplateFinished(bool ok);

private:
    void onUploadDocFinished(const QString& key);
    void onDownloadDocFinished(const QString& path);
    void onDownloadProgress(qlonglong received, qlonglong total);
    void onDownloadTemplateFailed();
    void downloadTemplates();
    void insertTemplate();
    HRESULT replaceSlides();
    void onEndApplyTemplate(bool ok);
    void updateProgress(double weight, int percent);
    void showSurveyIfDue(const QVariantMap& arguments);

    std::unique_ptr<FullBeautifyMark> m_mark;
    QPointer<QWidget> m_dialog;
    _Presentation* m_presentation = nullptr;
    std::weak_ptr<const void> m_presentationLife;
    QPointer<KxUserFeedBackController> m_survey;
    QString m_beautifyId;

    std::unique_ptr<kxFullTextUploadFile> m_upload;
    std::shared_ptr<KSlideMappingData> m_mapping; // what the upload left out
    std::vector<int> m_uploadedSlides;            // their ids
    QVariantMap m_uploadResult;

    std::unique_ptr<kxFullTextDownloadFile> m_download;
    std::unique_ptr<KxOnlineTemplateDownloadService> m_templates;
    QString m_downloadInfo;
    QString m_downloadedPath;
    std::vector<int> m_slidesToReplace; // from 0, in order
    QStringList m_onlineSlideIds;
    int m_progressBase = 0;
    std::unique_ptr<KUndoTransactionGuard> m_step;
    std::unique_ptr<OpenWork> m_work; // while an apply is under way

    QVariantMap m_pendingColors;
    QVariantMap m_pendingPane;
};
