// The module's one object: it starts and ends the module and makes its services when they are first asked for.
// A getter's body stands in the folder of the class that it makes, so this file includes no feature. Callers never
// delete a service and fetch it at each use.
#pragma once

#include <QObject>
#include <QVariantMap>

#include <functional>
#include <memory>
#include <typeindex>
#include <vector>

class IAiBeautifyTool;
class KDecorateDemoAnimation;
class KBarContainerManager;
class KDesignTemplateDataService;
class KFontAssistant;
class KIntelligentLayoutDataService;
class KOnlineChangeLayoutDataService;
class KOnlineDiagramDataService;
class KOnlineNewSlideDataService;
class KOnlineTxtToDgmDataService;
class KNumDiagramDataService;
class KPandoSmartDiagramDataService;
class KRemoveTempFileMgr;
class KSceneBalloonsConfigs;
class KSceneBeautifyPomraAssistant;
class KSceneEvent;
class KSceneNotifyFilter;
class KSlideInfoColl;
class KTimelineDataService;
class KFlashPictureOnlineDataService;
class KStripeEnumerationDataService;
class KTableBeautify;
class KTableFitContext;
class KSmartAnimationDataService;
class KWebResourceLocator;
class KxBeautifySmartAnimation;
class KxChangeThemePaneDataService;
class KxSceneBeautifyNotifyFilter;
class KxBeautifyMediaCover;
class KxPandoTextboxBeautifyDataService;
class KxPandoTextboxBeautifyNotify;
class KxSmartBeautifyService;
class KxUserFeedBackController;
class KxOpPreviewAdapter;
class KxWebViewJsApiBase;
class ModuleResources;
class ZenPandoBeautifyTool;
class kxInsertTableCommandDataService;

struct OpPreviewOptions {
    bool showTip = false; // over the slide, for as long as the preview lasts
    QString tipText;
    bool endOnUserInput = true;
};

class ZenPandoManager : public QObject
{
    Q_OBJECT

public:
    static ZenPandoManager* instance(); // never null until the module is unloaded

    bool isQuitting() const { return m_quitting; }

    KDecorateDemoAnimation* getDecorateDemoAnimation();
    KBarContainerManager* getBarContainerManager();
    KFontAssistant* getFontAssistant();
    KDesignTemplateDataService* getDesignTemplateDataService();
    KIntelligentLayoutDataService* getIntelligentLayoutDataService();
    KOnlineChangeLayoutDataService* getOnlineChangeLayoutDataService();
    KOnlineDiagramDataService* getOnlineDiagramDataService();
    KOnlineNewSlideDataService* getOnlineNewSlideDataService();
    KOnlineTxtToDgmDataService* getOnlineTxtToDgmDataService();
    KPandoSmartDiagramDataService* getPandoSmartDiagramDataService();
    KRemoveTempFileMgr* getRemoveTempFileMgr();
    KWebResourceLocator* getWebResourceLocator();
    KSlideInfoColl* getSlideInfoColl();
    KSceneBalloonsConfigs* getSceneBalloonsConfigs();
    KSceneBeautifyPomraAssistant* getSceneBeautifyPomraAssistant(bool create = true); // else null when there is none
    KSmartAnimationDataService* getSmartAnimationDataService();
    KxBeautifySmartAnimation* getBeautifySmartAnimation();
    KxSceneBeautifyNotifyFilter* getSceneBeautifyNotifyFilter(); // null until the core application is initialised
    KxSmartBeautifyService* getSmartBeautifyService();
    KxChangeThemePaneDataService* getChangeThemePaneDataService();
    KxUserFeedBackController* getUserFeedBackController();
    KTimelineDataService* getTimelineDataService();
    KNumDiagramDataService* getNumDiagramDataService();
    KFlashPictureOnlineDataService* getFlashPictureOnlineDataService();
    KxBeautifyMediaCover* getBeautifyMediaCover();
    KStripeEnumerationDataService* getStripeEnumerationDataService();
    KTableBeautify* getTableBeautify();
    KTableFitContext* getTableFitContext();
    kxInsertTableCommandDataService* getInsertTableCommandDataService();
    KxPandoTextboxBeautifyDataService* getTextboxBeautifyDataService(); // null while quitting
    KxPandoTextboxBeautifyNotify* getTextboxBeautifyNotify();

    // Both are null until sceneEventReady().
    KSceneNotifyFilter* sceneNotifyFilter();
    KSceneEvent* getSceneEvent();

    // The preview of an operation on the document itself. There is one at a time: a new one takes the former back.
    KxOpPreviewAdapter* beginOpPreview(KxWebViewJsApiBase* page, const QString& callback, const QString& stepName,
                                       const OpPreviewOptions& options = {}); // null without a page
    void endOpPreview(bool reply, bool keep);
    KxOpPreviewAdapter* opPreviewAdapter(); // or null
    bool isOpPreviewing();
    void replyToOpPreview(bool ok); // for those who know no adapter

    // For the getters' bodies. Null when the module is being unloaded and the object was never made.
    template<class T>
    T* service(const std::function<T*()>& make)
    {
        if (T* existing = existingService<T>())
            return existing;
        if (m_unloading)
            return nullptr;
        T* made = make();
        m_services.push_back({typeid(T), made, [made] { delete made; }});
        return made;
    }

    template<class T>
    T* existingService() const
    {
        for (const Service& one : m_services)
            if (one.type == typeid(T))
                return static_cast<T*>(one.object);
        return nullptr;
    }

public slots:
    // The tab by its number or its name. The application calls it by name.
    void openFullTextBeautify(const QVariantMap& parameters, int tab);
    void openFullTextBeautify(const QVariantMap& parameters, const QString& tab);
    // The page API for the application's own page on which several new slides are chosen. Null without a browser.
    QObject* createNewSlideJsapi(QWidget* container, QWidget* pageWidget);

signals:
    void sceneEventReady();
    void quitBegins(); // services stop their requests and workers

private slots:
    void onCoreInitialized();
    void doInitLater();
    void onAppAboutToQuit();

private:
    friend struct ModuleEntry;
    ZenPandoManager();
    ~ZenPandoManager() override;
    void addSkinPackage();
    void installSceneNotifyFilter();
    void fetchTextUnitTemplate();
    void startScenes();
    void startDecorationUpkeep();
    void startDiagramRecognition();
    void registerFetchedFonts();

    struct Service {
        std::type_index type;
        void* object;
        std::function<void()> destroy;
    };

    std::vector<Service> m_services;
    std::unique_ptr<ZenPandoBeautifyTool> m_tool;
    IAiBeautifyTool* m_formerTool = nullptr;
    std::unique_ptr<ModuleResources> m_resources;
    bool m_initialized = false;
    bool m_quitting = false;
    bool m_unloading = false;
};
