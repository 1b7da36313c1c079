// The page API of all scene pages. It has the model's key in its property "modelType"; the property "diagramID" of its
// command names the diagram on the slide. Pages hear of each step as "onTransaction" and "onTransactionUndo".
#pragma once

#include "zenpando/beautify/pageapi/kxsmartbeautifyjsapibase.h"

class KSceneColorSchemeTool;

class KxSceneJsApi : public KxSmartBeautifyJsApiBase
{
    Q_OBJECT

public:
    explicit KxSceneJsApi(KxWebViewContainer* container);
    ~KxSceneJsApi() override;

    void setTransferData(const QVariantMap& data) { m_transferData = data; }

    virtual void onBeforeDeleteShape(int shapeId);
    virtual void endPreviewTime();
    virtual void releaseDownloads();

public slots:
    void getTransferData(KxWebViewJSContext& context);
    void showPreviewWindow(KxWebViewJSContext& context); // "url", "data", "jsApi", "width", "height"
    void hideWindow(KxWebViewJSContext& context);
    void getPreviewImgSize(KxWebViewJSContext& context);

    // Colours, for pages whose data service has schemes.
    void getColorSchemeList(KxWebViewJSContext& context);
    virtual void setColorScheme(KxWebViewJSContext& context); // "colorID"; keeps what is previewed, if anything is

    // The slide.
    void getDiagramData(KxWebViewJSContext& context); // with any argument: the values of a number diagram
    virtual void getSlideThumb(KxWebViewJSContext& context); // to fit in "width" and "height"; Base64 text
    void getCurrentSlideTags(KxWebViewJSContext& context);
    void getResourceSource(KxWebViewJSContext& context);

protected:
    virtual KSceneColorSchemeTool* getSceneColorSchemeTool(); // null: the page offers no colours

    // Tells the page, as "afterApplyOnlineSlide" and by its own callback, "true" or "false".
    void onOnlineSlideApplied(bool ok, int option, const QString& callback) override;

private:
    void followSteps();

    QVariantMap m_transferData;
};
