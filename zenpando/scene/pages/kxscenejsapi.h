// The page API of all scene pages. It has the model's key in its property "modelType"; the property "diagramID" of its
// command names the diagram on the slide. Pages hear of each step as "onTransaction" and "onTransactionUndo".
#pragma once

#include "zenpando/beautify/pageapi/kxsmartbeautifyjsapibase.h"

class KAniAssBase;
class KOnlineNewSlideDataService;
class KSceneColorSchemeTool;
struct NewSlideRequest;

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
    void navigateToNewSlide(KxWebViewJSContext& context); // brings the button for new slides beside the current one
    void getPreviewImgSize(KxWebViewJSContext& context);

    // Colours, for pages whose data service has schemes.
    void getColorSchemeList(KxWebViewJSContext& context);
    virtual void setColorScheme(KxWebViewJSContext& context); // "colorID"; keeps what is previewed, if anything is

    // Animations, for models that have an assistant. "id", "url", "md5", "key". Where the file must come first, the end
    // is told by "onApplyAnimate" with "id" and "is_ok".
    void applyAnimate(KxWebViewJSContext& context);
    void cleanAnimate(KxWebViewJSContext& context);
    void getAnimateType(KxWebViewJSContext& context); // the id of the one that the slide has; -1

    // The slide.
    void getDiagramData(KxWebViewJSContext& context); // with any argument: the values of a number diagram
    virtual void getSlideThumb(KxWebViewJSContext& context); // to fit in "width" and "height"; Base64 text
    void getCurrentSlideTags(KxWebViewJSContext& context);
    void getResourceSource(KxWebViewJSContext& context);
    void getDocumentSource(KxWebViewJSContext& context);

    // "templateInfos", "files", "data" as the service lists the files, "callback": it gets "1" once the slides are there,
    // or "0".
    void insertMultiOnlineSlideByUrl(KxWebViewJSContext& context) override;

protected:
    KAniAssBase* animationAssistant(); // null for other models
    virtual void onApplyAnimate(int id, bool ok, const QString& message);
    virtual KSceneColorSchemeTool* getSceneColorSchemeTool(); // null: the page offers no colours

    // Tells the page, as "afterApplyOnlineSlide" and by its own callback, "true" or "false".
    void onOnlineSlideApplied(bool ok, int option, const QString& callback) override;

    KOnlineNewSlideDataService* beginInsertion(const QVariantMap& arguments); // its end goes to the page's callback
    NewSlideRequest insertionRequest(const QVariantMap& arguments);

private:
    void followSteps();
    void endInsertion(bool ok);

    QVariantMap m_transferData;
    KAniAssBase* m_animations = nullptr;
    QPointer<QObject> m_insertion; // while the page waits for one
    QString m_insertionCallback;
};
