// The page API of pages that offer designs for the current slide: uploads the slide, shows a design large, and puts the
// chosen one in the slide's place. service/pages/common/offers.js is the page's side of it.
#pragma once

#include "host/net/kdownloadparams.h"
#include "host/shell/actiontarget.h"
#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"
#include "zenpando/beautify/pageapi/kxsmartbeautifypreviewadapter.h"
#include "zenpando/beautify/pageapi/upload/kxsmartbeautifyadapter.h"

class KxSmartBeautifyJsApiBase : public KxBeautifyDocumentJsApi,
                                 public KxSmartBeautifyAdapter,
                                 public IActionTarget,
                                 public KxSmartBeautifyPreviewAdapter
{
    Q_OBJECT

public:
    // Previews show only while the page widget is visible.
    explicit KxSmartBeautifyJsApiBase(KxWebViewContainer* container, QWidget* pageWidget = nullptr);
    ~KxSmartBeautifyJsApiBase() override;

    void finishUpload() { isUploadReady(true); } // a page that waits for its keys hears the end now
    void cancelDownload();                       // without a word
    void removeDownloadedFiles();

public slots:
    // "url", "cat", "useSourceFormat", "callback", "clickDrawer". The page hears one end: "applyTemplateFinished" or
    // "downloadTemplateFailed". A request that is still downloading is given up.
    void insertOnlineSlideByUrl(KxWebViewJSContext& context) override;
    // "callback" gets "result" 1 with "slideObjKey" and, unless "uploadJson" is false, "structObjKey"; or "result" 0.
    virtual void startTypesetting(KxWebViewJSContext& context);
    void beginPreview(KxWebViewJSContext& context); // "callback" gets "result" 1 or 0
    void endPreview(KxWebViewJSContext& context);
    void getPreviewImgSize(KxWebViewJSContext& context);

signals:
    void onApplyFinish(bool ok); // at each end that the page hears, a failed download too

protected:
    struct OnlineSlide {
        SlideReference slide; // as it was at the request
        QString filePath;
        QString category;
        bool useSourceFormat = false;
        bool previewAnimation = false;
        QString callback;
    };

    // What insertOnlineSlideByUrl does with the page's arguments.
    void requestOnlineSlide(const QVariantMap& arguments, bool previewAnimation = false);
    virtual int targetSlideIndex(); // in currentPresentation(), from 1; -1 without one
    virtual bool applyOnlineSlide(const OnlineSlide& design);
    // Around each apply. With an option above 0 it joins the previous step.
    virtual bool canApplyOnlineSlide(int& option);
    virtual void onOnlineSlideApplied(bool ok, int option, const QString& callback);
    virtual QString applyTransactionName(); // empty: "Smart beautify"
    // Who has uploaded the slide, and so knows what the upload left out and how the slide was: this object.
    // Null refuses the apply.
    virtual KxSmartBeautifyAdapter* uploadOwner() { return this; }

    void onUploadRequestFinished(bool failed, const QString& callback, const QString& structureKey,
                                 const QString& slideObjKey) override;
    void stopPreviewDownload(bool notify) override;
    void notifyPreviewResult(bool ok) override;

    QString clickDrawer() const { return m_clickDrawer; }

private:
    void followDocuments();
    void download(const QString& url);
    void onDownloadSuccess();
    void onDownloadError();
    bool replaceSlide(const OnlineSlide& design, int option);
    void tellApplied(bool ok);
    HRESULT execute(int id, int parameter, const QVariant& option, IActionTarget* source) override;

    QPointer<KDownloadTask> m_designDownload;
    OnlineSlide m_design;
    QSet<QString> m_downloadedFiles;
    bool m_isApplied = false;
    QString m_clickDrawer;
    QString m_previewCallback;
};
