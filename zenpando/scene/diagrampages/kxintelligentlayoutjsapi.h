// The page API of pages that show the slide in other layouts, or with another diagram, before one is taken. Pictures
// come as "data:" addresses.
#pragma once

#include "zenpando/scene/diagrampages/kxchangediagramjsapi.h"

class KxIntelligentLayoutJsApi : public KxChangeDiagramJsApi
{
    Q_OBJECT

public:
    explicit KxIntelligentLayoutJsApi(KxWebViewContainer* container);

public slots:
    // "templateInfo", "data", "width", "height", "useSourceFormat"; with the "pageSource" of a change of the page's
    // diagram that change is shown. One at a time: a new request of the page ends its former one. The picture comes to
    // "onGetIntelligentLayoutPreviewThumb" as "result", which is empty when it can't be made.
    void getIntelligentLayoutPreviewThumb(KxWebViewJSContext& context);
    void getCurrentSlidePreviewThumb(KxWebViewJSContext& context); // "width", "height"; answers at once
    void onCancelDownloadPreview(KxWebViewJSContext& context);
    void onRetryDownloadPreview(KxWebViewJSContext& context);
    void manualApply(KxWebViewJSContext& context); // nothing
    void onGetIntelligentLayoutPreviewThumb(const QString& path);

signals:
    void cancelDownloadPreview();
    void retryDownloadPreview();

protected:
    static QSize pictureSize(const KxWebViewJSContext& context); // "width", "height", or the usual ones

private:
    void askForPreview(const KxWebViewJSContext& context);
};
