// What the pane's page calls. It lives inside the pane; the work is done by the pane's controller. Of each kind of
// later answer one is waited for at a time: a second request takes the first one's answer.
#pragma once

#include "zenpando/beautify/pageapi/kxsmartbeautifyjsapibase.h"
#include "zenpando/online/requests/kxrunnerbase.h"

class KxRunnerController;
class KxSmartBeautifyCustomPane;
class KxSmartBeautifyPane;
class Shape;

class KxSmartBeautifyPaneJsApi : public KxSmartBeautifyJsApiBase
{
    Q_OBJECT

public:
    KxSmartBeautifyPaneJsApi(KxSmartBeautifyPane& pane, KxWebViewContainer* container);
    ~KxSmartBeautifyPaneJsApi() override;

    void onPaneHidden(bool reload); // reload: the page's offers no longer hold
    void markMasterInfoStale() { m_isMasterInfoStale = true; }

    _Presentation* currentPresentation() override;
    _Slide* currentSlide() override;
    QString buildReplaceInfo(int slideId) override;
    QString pathId() override;
    QString runnerName() override;

public slots:
    // The pane.
    void startTypesetting(KxWebViewJSContext& context) override; // always -1; the keys come to "callback"
    void showNewSlidePane(KxWebViewJSContext& context);
    void getBeautifyId(KxWebViewJSContext& context);
    void hideSmartMentPane(KxWebViewJSContext& context);
    void showFullTextChangeSkin(KxWebViewJSContext& context); // "transferData", "webPage" from 0
    void openCustomBeautifyPane(KxWebViewJSContext& context); // "transferData"
    void closeCustomBeautifyPane(KxWebViewJSContext& context);
    void firstViewLoadFinished(KxWebViewJSContext& context);
    void sendInfoCollect(KxWebViewJSContext& context) override; // "eventName", "props"
    void httpGo(KxWebViewJSContext& context) override;

    // Matching. All but getCurSlideMasterLayoutInfo answer to "callback".
    // "pageIndex" as a text, "feature", "extParams"; "isRunRecRequest" with "recParams" recognises anew.
    void requestMatchResult(KxWebViewJSContext& context);
    void getMasterLayoutInfo(KxWebViewJSContext& context);
    void getCurSlideMasterLayoutInfo(KxWebViewJSContext& context);
    void getCurrentSlideType(KxWebViewJSContext& context);
    void getLogoThemeColorList(KxWebViewJSContext& context);
    void getDenyCrop(KxWebViewJSContext& context);
    void setDenyCrop(KxWebViewJSContext& context);

    // What the slide and the selection hold.
    void getSupportFeatures(KxWebViewJSContext& context);
    void hasPicture(KxWebViewJSContext& context);
    void hasUserText(KxWebViewJSContext& context);
    void getSlideInfo(KxWebViewJSContext& context);
    void getSelectionShapeType(KxWebViewJSContext& context);
    void getZoneInfos(KxWebViewJSContext& context) override;
    void getHasDiagramResult(KxWebViewJSContext& context);
    void getDiagramInfo(KxWebViewJSContext& context);       // "userDiagramId"
    void setDiagramId(KxWebViewJSContext& context);         // "unitType" and "unitIndex", or "sdUid"; only answers it
    void getTextToDiagramInfo(KxWebViewJSContext& context); // "callback", "params" with "isSelect"
    void getCurrentRecInfo(KxWebViewJSContext& context);    // the same, and "type": which styles fit the text

    // The shapes that a feature works on.
    void selectPicShape(KxWebViewJSContext& context); // "isCollage"
    void selectTableShape(KxWebViewJSContext& context);
    void selectTextboxShape(KxWebViewJSContext& context); // "type"
    void selectCreativeCropShape(KxWebViewJSContext& context);
    void selectDiagramShape(KxWebViewJSContext& context); // "userDiagramId"
    void getFeatureShapeId(KxWebViewJSContext& context);
    void getPlacingPicShapeId(KxWebViewJSContext& context);

    // The collage that the pictures are, or could be.
    void getCurrentCollageInfo(KxWebViewJSContext& context);
    void getCollageSchema(KxWebViewJSContext& context); // "collageCount", "crop", "width", "height", all texts
    void adjustCollage(KxWebViewJSContext& context);    // its end comes to "applyChangeEffect"

    // Applying. Each attempt ends in "afterApplyOnlineSlide" too, unless its download fails.
    void insertOnlineSlideByUrl(KxWebViewJSContext& context) override;
    void cancelApply(KxWebViewJSContext& context);
    void undoApply(KxWebViewJSContext& context); // "step", negative to redo; without it all own applies
    void getApplyParams(KxWebViewJSContext& context);
    void getReplacePics(KxWebViewJSContext& context);
    void afterApplyCreativeCrop(KxWebViewJSContext& context); // "tdx"
    void setSmartBeautifyInfo(KxWebViewJSContext& context);   // "feature_name", "smartlayouttype"

protected:
    int targetSlideIndex() override;
    bool canApplyOnlineSlide(int& option) override;
    void onOnlineSlideApplied(bool ok, int option, const QString& callback) override;
    KxSmartBeautifyAdapter* uploadOwner() override;
    QWidget* previewHostWidget() override;

private:
    void _releaseCustomPane();
    void _updatePane();

    void _onRequestMatchFinish(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& reply);
    void _onRequestMasterInfoFinished(BEAUTIFYDOCUMENT::RunnerResult result);
    void _onRequestRecFinished(BEAUTIFYDOCUMENT::RunnerResult result);
    void rebuildMasterInfo();

    bool requestQuickText(const QString& callback, const QString& type, bool selects);
    void _onFetchTextboxRecogniseFinished(const QString& callback, const QByteArray& reply);
    bool _requestSplitTextDiagram(const QString& callback, bool selects);
    void _onFetchStructureRecogniseFinished(const QString& callback, const QString& status, const QJsonObject& reading,
                                            Shape* text);

    QString _shapeUnitType(Shape* shape) const;
    Shape* _findLargestUnitShape(const QString& type);
    Shape* targetOfType(const QString& type); // the selected one when it is of the type, else the largest
    std::vector<Shape*> _collectSlidePictureShapes();
    std::vector<Shape*> _collectPictureShapes();
    std::vector<Shape*> picturesAsRead();
    void _clearViewSelection();
    void selectFeatureShape(Shape* shape);

    KxSmartBeautifyPane& m_pane;
    KxRunnerController& m_controller;
    QPointer<KxSmartBeautifyCustomPane> m_customPane;

    QString m_matchCallback;
    QString m_masterInfoCallback;
    QString m_slideTypeCallback;
    QMetaObject::Connection m_textRecognition; // while its answer is waited for
    bool m_isMasterInfoStale = false;

    int m_featureShapeId = -1;
    int m_creativeCropShapeId = -1;
    QVariantList m_pictureShapeIds;
    bool m_isMouseDown = false; // the next change of the selection is the user's own
};
