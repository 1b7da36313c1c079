// What the module's pages ask of the open document, and have set into it; the base of most page APIs. A slot that needs
// arguments does nothing without any. How a download and its apply go on reaches the page as events; the slots do not
// wait for it. Names of slots are the pages' own, however they are spelled.
#pragma once

#include "zenpando/web/kxwebviewjsapibase.h"

class KDesignTemplateDataService;
class KOnlineChangeLayoutDataService;
class KOnlineDiagramDataService;
class KOnlineNewSlideDataService;
class KPandoSmartDiagramDataService;
class _Master;
struct DesignRequest;
struct NewSlideRequest;

class KxBeautifyDocumentJsApi : public KxWebViewJsApiBase
{
    Q_OBJECT

public:
    explicit KxBeautifyDocumentJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);
    ~KxBeautifyDocumentJsApi() override;

    bool blockCallbackToJS() const override; // while an operation is previewed
    // Further pages belong to this page's command.
    ovolite::KxCommonWebDialog* createNewUrlWidget(QWidget* parent, int width, int height, bool modal,
                                                   bool closeButton) override;
    ovolite::KxCommonWebDialog* createNewUrlCefWidget(QWidget* parent, int width, int height, bool modal,
                                                      bool closeButton) override;
    ovolite::KxCommonWebDialog* createPomraNewUrlCefWidget(QWidget* parent, int width, int height, bool modal,
                                                           bool closeButton) override;

    void forbidResetVirtualDiagram(bool forbid);
    bool getIsBeautifyTimeLine() const;

public slots:
    // The page, its command and the application.
    void getBeautifyJsApiVersion(KxWebViewJSContext& context);
    void getChartDocsVisible(KxWebViewJSContext& context);
    void getDpiScaledRatio(KxWebViewJSContext& context);
    void getDeviceId(KxWebViewJSContext& context);
    void getPluginVersion(KxWebViewJSContext& context);
    void getBeautifyDirPath(KxWebViewJSContext& context);
    void getCurSkinName(KxWebViewJSContext& context);
    void getCommandSupport(KxWebViewJSContext& context);
    void getCommandEntrance(KxWebViewJSContext& context);
    void finishCommand(KxWebViewJSContext& context);
    void restartCommand(KxWebViewJSContext& context);
    void switchDrawer(KxWebViewJSContext& context); // "action"
    // "key", "value": all pages share them, for as long as the active presentation is open.
    void setCommonProperty(KxWebViewJSContext& context);
    void getCommonProperty(KxWebViewJSContext& context);
    virtual void beginOpPreview(KxWebViewJSContext& context);
    virtual void endOpPreview(KxWebViewJSContext& context); // takes it back
    virtual void showHoverPreview(KxWebViewJSContext& context);
    virtual void deleteDiagram(const QString& key);

    // The document, and the slide that the page works on.
    void getSlideCount(KxWebViewJSContext& context);
    void getSlideIndex(KxWebViewJSContext& context);
    void enableNewSlide(KxWebViewJSContext& context);
    void getHasActiveSlide(KxWebViewJSContext& context);
    void getSlideThumbnail(KxWebViewJSContext& context); // "slideIndex", "width", "height", "format"; Base64 text
    void setThumbnailSize(KxWebViewJSContext& context);  // for those calls that name no size; answers {"is_ok"}
    void getCurDocumentInfo(KxWebViewJSContext& context);
    void getPlayStatus(KxWebViewJSContext& context);
    void getViewType(KxWebViewJSContext& context);
    void getRelativeSlideType(KxWebViewJSContext& context);
    void getRelativeSlideBeautifyInfo(KxWebViewJSContext& context);
    void getRelativeSlideBeautifyInfoWithTextToDiagram(KxWebViewJSContext& context);
    void hasOnlineDiagramInfo(KxWebViewJSContext& context);
    void getSlideRequestId(KxWebViewJSContext& context); // the same for all requests for the slide

    // Another layout for the slide: of a template ("templateInfo", "useSourceFormat"), or one of the deck's own, for
    // all selected slides ("layoutId" in "templateInfo"). "addSlide": a new slide behind it gets the layout.
    void canMatchLayout(KxWebViewJSContext& context);
    void isFetchAllSameSlideTypeLayout(KxWebViewJSContext& context);
    void changeOnlineLayout(KxWebViewJSContext& context);
    void changeSimilarLayout(KxWebViewJSContext& context);
    void changeLocalLayout(KxWebViewJSContext& context);
    void getMasterLayoutThumbnailCount(KxWebViewJSContext& context);
    void getMasterLayoutThumbnails(KxWebViewJSContext& context); // "page", "pageNum", "width", "height"

    // Another diagram in place of the page's; "pageSource" says whether its style or its number of items changes.
    void changeDiagramStyle(KxWebViewJSContext& context);
    void popupChangeDiagramPane(KxWebViewJSContext& context); // "pageSource"

    // Which templates slides come from, and the page's diagram.
    virtual void getTemplateInfo(KxWebViewJSContext& context);
    void getSelectedSlideTemplateCatIdx(KxWebViewJSContext& context);
    void getAllUsedTemplateCatIdx(KxWebViewJSContext& context);
    virtual void getModelType(KxWebViewJSContext& context);
    virtual void getDiagramId(KxWebViewJSContext& context);
    virtual void getZoneInfos(KxWebViewJSContext& context);
    void isUseSourceFormatApplyDiagram(KxWebViewJSContext& context);

    // Asks the service what the slide's shapes are, and brings that into force. "origin"; "recognise": also when
    // there is nothing to recognise. "callback" gets "2000", the service's refusal, "1001" (too late), "1002" (no
    // network) or "0".
    void getStructureRecognise(KxWebViewJSContext& context);
    void encryptData(KxWebViewJSContext& context); // all arguments
    void c64Encode(KxWebViewJSContext& context);   // "data"

    // Colour and font schemes. The user's own are files on this machine, records of the service, or both; pages join
    // the two lists, and load them again at "modifyFinish" ("success", "fail", "finished") and "refreshCustomFonts".
    void getPresThemeInfo(KxWebViewJSContext& context);
    void getCurrentThemeColor(KxWebViewJSContext& context);
    void hasDarkGrounds(KxWebViewJSContext& context);       // the deck, for a scheme to keep it as light as it is
    void getMainColor(KxWebViewJSContext& context);         // "#rrggbb" that the deck shows most; may be empty
    void suggestColorSwitches(KxWebViewJSContext& context); // smart changes for a deck in fixed colours
    void getSystemColorScheme(KxWebViewJSContext& context); // "colorSchemeType": "custom" or "local"
    void canShowCustomColorDlg(KxWebViewJSContext& context);
    void showCustomColorDlg(KxWebViewJSContext& context);
    void saveCurrentColorScheme(KxWebViewJSContext& context);
    void getSystemfontScheme(KxWebViewJSContext& context);
    void showCustomFontDlg(KxWebViewJSContext& context);
    void isFontExist(KxWebViewJSContext& context);          // "fontName"
    void showCustomFontDialog(KxWebViewJSContext& context); // "url"; answers "errorStr"
    void getCustomFontCardImg(KxWebViewJSContext& context); // "title", "font"; answers "data"
    // "cmdType": "modifyCommand" or "deleteCommand"; "themeName", "themeId"; "colors" and "background", or
    // "isFontScheme" and "fonts".
    void modifyOrdeleteCustomScheme(KxWebViewJSContext& context);

    // New slides behind the page's slide. "templateInfo" is a slide or a set of the catalogue; "useSourceFormat": it
    // keeps its look. "data" has the files when the page knows them.
    void insertOnlineSlide(KxWebViewJSContext& context);
    void insertRecentSlide(KxWebViewJSContext& context);
    virtual void insertOnlineSlideByUrl(KxWebViewJSContext& context);      // "url", "cat", "md5"
    void insertNewSlidePage(KxWebViewJSContext& context);                  // "mb_url", "md5"
    void insertMultiOnlineSlide(KxWebViewJSContext& context);              // "selectSlideIndex": places in its "sids"
    void insertMultiOnlineSlideByType(KxWebViewJSContext& context);        // "templateId", "selectSlideType"
    virtual void insertMultiOnlineSlideByUrl(KxWebViewJSContext& context); // "templateInfos"; "callback" hears the end
    void insertLocalSlide(KxWebViewJSContext& context);                    // of a layout of the deck: "layoutId"
    void insertBlankSlide(KxWebViewJSContext& context);
    void getRecentThumbnails(KxWebViewJSContext& context); // "sid" of each, the newest first
    void getLocalThumbnails(KxWebViewJSContext& context);

    // Another design for the whole deck.
    void getActivedDocumnentBeautifyInfo(KxWebViewJSContext& context);
    void getLocalDesignTemplateThumbnails(KxWebViewJSContext& context); // "page", "pageNum"
    void beautifyDocumentWithLocalTemplate(KxWebViewJSContext& context);
    void beautifyDocumentWithMatchTemplate(KxWebViewJSContext& context);
    void beautifyDocumentWithSpecialTemplate(KxWebViewJSContext& context);
    void beautifyDocumentWithSpecialTemplateAndInsertSlides(KxWebViewJSContext& context);

    // A large picture of a template over the page's gallery: "xPos", "yPos", "width", "height", "preThumbnailInfo".
    void showBoothPreviewThumbnail(KxWebViewJSContext& context);
    void hideBoothPreviewThumbnail(KxWebViewJSContext& context);

    // What lies outside the document.
    void getRecommendedFiles(KxWebViewJSContext& context);     // "maxCount"
    void openFullTextBeautifyDlg(KxWebViewJSContext& context); // "source", "pomraOrigin", "page": the tab's name
    void openUrlByVantixBrowser(KxWebViewJSContext& context);  // "url"
    void openPicSelect(KxWebViewJSContext& context);

    // From data services; these take the place of the base's slots.
    void onBeginApplyTemplate();
    void onDownloadTemplateFailed();
    void onDownloadFailedWithMessage(const QString& result, const QString& message, int downState, int waitTime);
    void onInsertMultiSlideFinish();
    void onApplyTemplteFinish(bool ok);

signals:
    void showPreviewWidget(const QPoint& place, const QSize& size, const QVariantMap& arguments);
    void hidePreviewWidget();
    void showMoreNavigate();
    void extendDefaultWidth();
    void showLogoPop();
    void switchDrawer(const QString& action);

protected:
    // "templateInfo" says which diagram, "infoCollect" goes into reports, "data" has its files when the page knows
    // them.
    HRESULT insertOnlineDiagramCommon(KxWebViewJSContext& context) override;
    HRESULT changeSmartDiagramNum(KxWebViewJSContext& context) override; // as changeDiagramStyle
    HRESULT getRecentSmartDiagram(KxWebViewJSContext& context) override;
    HRESULT getOnlineDiagramInfo(KxWebViewJSContext& context) override;
    HRESULT getPreferTemplateScreenTypeCommon(KxWebViewJSContext& context) override;

    // The page's work is done. The popup of a gallery that starts anew each time closes.
    virtual void doFinish();

    virtual QString getModelType() const;
    virtual QString getDiagramID() const;
    void setDiagramID(const QString& key);
    QString _getCommandEntrance() const;
    int getRelatedSlideIndex() const; // from 1: the one that the command names, else the current one; -1 without one
    int getRelatedSlideCount() const; // -1 without a presentation
    bool hasAskedRecognition() const { return m_hasAskedRecognition; } // the last getStructureRecognise
    NewSlideRequest newSlideRequest(const QVariantMap& arguments, bool showsDownloadWindow);
    KOnlineNewSlideDataService* getNewSlideOnlineDataService();
    static QVector<int> toNumbers(const QVariant& list);
    static void _adjustSequence(QVariantList& schemes); // the application's own comes first

    void closeSurroundingPopup();

    // This page hears their news from now on.
    KPandoSmartDiagramDataService* getPandoSmartDiagramDataService();
    KOnlineChangeLayoutDataService* getChangeLayoutOnlineDataService();
    virtual KOnlineDiagramDataService* getChangeDiagramOnlineDataService();

private:
    void changeOnlineLayout(const QVariantMap& arguments, bool asNewSlide);
    static _Master* getRelateMaster(); // of the page that the view shows; null without one

    // This object may go while a dialog shows or the service answers.
    bool _modifyOrdeleteCustomColorScheme(const QVariantMap& arguments); // has the user confirmed?
    bool _modifyOrdeleteCustomFontScheme(const QVariantMap& arguments);  // could he be asked?
    QWidget* prepareForDialog(); // gives its parent; the page's popup outlives it
    std::function<void(const QString& text)> eventSender(const QString& event);

    DesignRequest designRequest(const QVariantMap& arguments, bool showsDownloadWindow);
    KDesignTemplateDataService* getDesignTemplateOnlineDataService();

    QSize m_thumbnailSize;
    QString m_insertCallback; // of the slides that are being inserted
    bool m_hasAskedRecognition = false;
    quint32 m_colorDialogTime = 0; // seconds since the epoch
};
