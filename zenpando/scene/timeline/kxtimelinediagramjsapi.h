// What the page of timelines asks: new ones, and changes of the one on the current slide. Arguments that describe a choice
// are "templateInfo", "data" (its files, when the page knows them), "colorID", "emphasisIndex" ("2,5"), "emphasisStyle" and
// "animationInfo"; see TimelineChoice.
#pragma once

#include "zenpando/scene/pages/kxscenejsapi.h"

class KTimelineDataService;

class KxTimeLineDiagramJsApi : public KxSceneJsApi
{
    Q_OBJECT

public:
    explicit KxTimeLineDiagramJsApi(KxWebViewContainer* container);
    ~KxTimeLineDiagramJsApi() override;

public slots:
    void insertTimeLine(KxWebViewJSContext& context);
    // "action": 1 template, 2 colour, 3 emphasis. "callback" gets "result", "ok" or "failed".
    void changeTimeLine(KxWebViewJSContext& context);
    void getTimeLineItemCount(KxWebViewJSContext& context);
    void getTimeLineColorSchemeList(KxWebViewJSContext& context);
    // "width", "height". Tells "timeLineProgress", then "onGetTimeLinePreviewThumb".
    void getTimeLinePreview(KxWebViewJSContext& context);
    void getMinMaxCount(KxWebViewJSContext& context);
    void getCurrentTimeLineInfo(KxWebViewJSContext& context);
    void getTimeLineType(KxWebViewJSContext& context);
    void getCurrentSlideColorScheme(KxWebViewJSContext& context);
    void beginOpPreview(KxWebViewJSContext& context) override; // shows a change on the slide until "endOpPreview"

protected:
    KSceneColorSchemeTool* getSceneColorSchemeTool() override;
    void onOnlineSlideApplied(bool ok, int option, const QString& callback) override;
    virtual void afterApply(bool changed); // for derived pages

private:
    KTimelineDataService* getTimelineDataService();
    void tell(const QString& function, const QString& data); // nothing while the page is hidden
    void onTimeLineChanged(bool ok);
    void onNeedSelectDiagram();

    QString m_callback; // of the change that runs
};
