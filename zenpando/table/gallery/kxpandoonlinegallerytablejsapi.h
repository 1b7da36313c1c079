// What the page of designed tables asks.
#pragma once

#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

class KTemplatePreviewWidget;

class kxPandoOnlineGalleryTableJsApi : public KxBeautifyDocumentJsApi
{
    Q_OBJECT

public:
    explicit kxPandoOnlineGalleryTableJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);
    ~kxPandoOnlineGalleryTableJsApi() override;

    void closePreview();

public slots:
    void canPreview(KxWebViewJSContext& context);  // "result": "true" or "false"
    void showPreview(KxWebViewJSContext& context); // "id", "url": a large picture beside the popup
    void hidePreview(KxWebViewJSContext& context);
    // "mb_url", "md5", "key". The table goes to the slide of now; how it ends is told by events.
    void downloadTableUnit(KxWebViewJSContext& context);

private:
    bool isInCurrentWindow() const;

    QPointer<KTemplatePreviewWidget> m_previewWindow;
};
