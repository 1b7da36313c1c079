// New slides from templates: single ones, sets, files by their addresses, those used lately, and slides on the deck's
// own layouts. They stand behind the slide that they were asked for, all of a request in one step. How a request goes on
// is told as the base says. One for the module: ZenPandoManager::getOnlineNewSlideDataService.
#pragma once

#include "zenpando/beautify/newslide/newslideplace.h"
#include "zenpando/beautify/newslide/requestsinturn.h"
#include "zenpando/online/templates/kpandobeautifymultionlinedataservicebase.h"

#include "host/base/result.h"

#include <QSize>
#include <QVector>


struct NewSlideRequest {
    int position = 0; // behind so many slides of the active presentation
    int screenType = 2;
    bool usesSourceFormat = false; // the templates' own look; else the slides take that of the deck
    bool usesSourceSlideSize = false;
    bool showsDownloadWindow = true;
    QVariantMap infoCollect; // for reports
    QString channel;
    QString subChannel;
    QVariantMap previewData;  // what a used-up limit shows
    QObject* asker = nullptr; // the page API that it is for
};

class KOnlineNewSlideDataService : public KPandoBeautifyMultiOnlineDataServiceBase
{
    Q_OBJECT

public:
    explicit KOnlineNewSlideDataService(QObject* parent = nullptr);

    // Templates are described as pages know them: "cat", "tdx", "tid", "mid", and of a slide "id" or "sid", "sdx",
    // "stp", "file_type". "files" are what the page knows of their files; without them the service is asked.
    void insertOnlineSlide(const NewSlideRequest& request, const QVariantMap& templateInfo, const QVariantMap& files);
    void insertRecentSlide(NewSlideRequest request, const QVariantMap& templateInfo, const QVariantMap& files);
    void insertMultiOnlineSlide(const NewSlideRequest& request, const QVariantMap& templateInfo,
                                const QVector<int>& selectedSlides, const QVariantMap& files); // places in its "sids"
    // The first slide of each kind; a kind that is named twice takes the first two.
    void insertMultiOnlineSlideByType(const NewSlideRequest& request, int templateId, const QStringList& slideTypes,
                                      const QString& deleteCacheKey = {}, const QString& transferData = {});

    void insertOnlineSlideByUrl(const NewSlideRequest& request, const QString& url, const QString& category,
                                const QString& md5);
    // Each template has the file at its place in "data"; "files" are further ones, known only by "url" and "filesize".
    // The effect moves the first new slide: "modelType", "tid", "id", "url", "md5", "key".
    void insertMultiOnlineSlideByUrl(const NewSlideRequest& request, const QVariantList& templateInfos,
                                     const QVariantList& files, const QVariantList& data,
                                     const QVariantMap& animEffect = {});
    // The same where the page knows the files as the service lists them.
    void insertSceneSlidesByUrl(const NewSlideRequest& request, const QVariantList& templateInfos,
                                const QVariantList& files, const QVariantMap& data, const QVariantMap& animEffect = {});

    // A preset of this machine ("bPresetLayout", "templatePath"), or a slide on one of the deck's layouts ("layoutId").
    void insertLocalSlide(const NewSlideRequest& request, const QVariantMap& templateInfo);

    QVariantList getRecentThumbnails(int screenType); // "sid" of each, the newest first
    // Of the preset layouts; pages count from 1. Without a size: that for the screen type.
    QVariantList getLocalThumbnails(int screenType, const QSize& size, int page, int pageSize);

    const QVariantMap& infoCollect() const { return m_infoCollect; } // with what the last insertion added

    int operationCode() override { return 1; }
    // Of the layout that slides of this kind have.
    QString slideBackgroundColorText(const QString& slideType) override;
    bool collectSlideCanvasInfo(QJsonArray& infos) override;

protected:
    bool parseTemplateInfo(const QVariantMap& templateInfo) override;
    bool parseFileInfo(const QVariantList& files) override;
    void loadTemplateInfoFromServer(const QString& id) override;
    QString bulkAddress() override;
    QVariantMap bulkBody(const QStringList& ids) override;
    void parseBulkDownloadInfo(const QJsonValue& data) override;
    void onHttpAccessSuccess(const KPomraCommonHttpAccess& access) override;
    void onHttpAccessError(const KPomraCommonHttpAccess& access) override;

    QString moduleName() const override { return QStringLiteral("konlinenewslide"); }
    void resetCancelState() override;
    bool applyTemplate() override;

    QString recentGroupName(int screenType) override;
    void addRecentTemplate(const KMatchTemplateInfo& info) override;

private:
    void start(const NewSlideRequest& request, const std::function<void()>& ask);
    void setTransferData(const QVariantMap& templateInfo);
    void addSlideRecord(const QVariantMap& templateInfo, const QVariantMap& slide, const QString& id);
    void addFileRecords(const QVariantList& files);
    void addAnimationRecord(const QVariantMap& effect);
    void fetchOrDownload(const QVariantMap& files);
    void insertByUrl(const QVariantList& templateInfos, const QVariantList& files, const QVariantMap& animEffect,
                     const std::function<bool()>& findFiles);

    void fetchTemplateDetail(int templateId);
    void parseTemplateDetail(const QByteArray& reply);

    HRESULT insertTemplateSlides();
    HRESULT insertRecords(_Presentation& presentation, int position, const Records& records);
    HRESULT insertLayoutSlide(const QVariantMap& templateInfo);
    void describeInserted(_Presentation& presentation, int first);
    void applyNewSlideAnimation(_Slide& slide) const;
    void recommendFurther() const;
    bool recommendPictureProcess(const QString& modelType) const;

    void reportNewSlideApply(HRESULT result);
    void reportLayoutSlide(const QString& layoutId, HRESULT result);
    void loadRecentOf(int screenType);

    NewSlidePlace m_place;
    QVariantMap m_infoCollect;
    QVariantMap m_animEffect;
    QVector<int> m_selectedSlides;
    QStringList m_wantedTypes;                            // of the template whose slides are asked for
    const KMatchTemplateInfo* m_animationFile = nullptr; // one of the records; no slide
    int m_recentScreenType = 0;                           // of the list in memory; 0 before the first
    bool m_isMulti = false;
    bool m_usesSourceFormat = false;
    bool m_usesSourceSlideSize = false;
    bool m_isFullTemplate = false; // the slides were chosen by their kinds

    RequestsInTurn m_turns;
};
