// The page API of pages that offer other styles, or other numbers of items, for one diagram: `changeDiagramStyle` does
// both, by its "pageSource". The command's property "diagramID" names the diagram and follows it from change to change;
// "relatedSlideIndex" names its slide.
#pragma once

#include "zenpando/scene/pages/kxscenejsapi.h"

class KxChangeDiagramJsApi : public KxSceneJsApi
{
    Q_OBJECT

public:
    explicit KxChangeDiagramJsApi(KxWebViewContainer* container);

public slots:
    void changeDiagramCount(KxWebViewJSContext& context); // nothing
    void changeDiagramColor(KxWebViewJSContext& context); // nothing
    void finishCommand(KxWebViewJSContext& context);

protected:
    void doFinish() override; // nothing: the page goes on after an apply, and ends its command itself
    KSceneColorSchemeTool* getSceneColorSchemeTool() override;

private slots:
    void onUpdateDiagramID(const QString& key);
};
