// What the page of number diagrams asks: new ones, and changes of the one on the slide. Arguments are those of
// KNumDiagramDataService: "templateInfo", "data" (its files, when the page knows them), "num", "colorid", "iconStyle".
#pragma once

#include "zenpando/scene/diagrampages/kxintelligentlayoutjsapi.h"

class KNumDiagramDataService;

class KNumDiagramJsApi : public KxIntelligentLayoutJsApi
{
    Q_OBJECT

public:
    explicit KNumDiagramJsApi(KxWebViewContainer* container);

public slots:
    void insertNumDiagram(KxWebViewJSContext& context);
    void getNumDiagramPreview(KxWebViewJSContext& context); // "width", "height"; "onPreviewProgress", "onGetPreviewThumb"
    // These two keep what is shown on the slide, if anything is.
    void setItemCount(KxWebViewJSContext& context);
    void setNumValue(KxWebViewJSContext& context); // "numid", "numValue"
    void setNumIcon(KxWebViewJSContext& context);  // "numid", "iconid", "iconType", "iconSize" ("16*16"), "bItemIcon"
    void setIconStyle(KxWebViewJSContext& context);

    void setDynamicNumAnimFlag(KxWebViewJSContext& context);    // "bDynamicNumAnimation"
    void setDynamicNumAnimSeqType(KxWebViewJSContext& context); // "animationSeqType"
    void getDynamicNumAnimInfo(KxWebViewJSContext& context);
    void previewDynamicNumAnim(KxWebViewJSContext& context);

    // Shows a change on the slide until "endOpPreview". "actionType": 0 a value, 1 the number of items, 2 colours
    // ("colorID"). Of the second, "callback" hears whether it can be had.
    void beginOpPreview(KxWebViewJSContext& context) override;
    void insertOnlineSlideByUrl(KxWebViewJSContext& context) override;

protected:
    QString getDiagramID() const override;
    KSceneColorSchemeTool* getSceneColorSchemeTool() override;

private:
    KNumDiagramDataService* getNumDiagramDataService();
    bool keepShownChange();
    void onRequestEnd(bool ok);

    QString m_itemCountCallback; // waits for the one that is being fetched for the slide
};

// The page of all other diagrams.
class KNumDiagramIntelligentJsApi : public KNumDiagramJsApi
{
    Q_OBJECT

public:
    using KNumDiagramJsApi::KNumDiagramJsApi;

public slots:
    void setColorScheme(KxWebViewJSContext& context) override;

protected:
    void onOnlineSlideApplied(bool ok, int option, const QString& callback) override;
    QString applyTransactionName() override;
};
