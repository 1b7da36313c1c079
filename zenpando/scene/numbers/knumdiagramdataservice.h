// Number diagrams: inserts them, shows how they would look, and changes their values, number of items, icons and
// animation. One for the module: ZenPandoManager::getNumDiagramDataService.
//
// A request names one template as pages know it ("cat", "tdx", "id", "sid", "diagGroupCode", "unitType", "unitIndex"
// ...). Its parameters are "num" (see KBeautifyOperations::applyNumValues; also icons by "itemIconID" with
// "itemIconUnitID", and "iconIDs" with "numIDs"), "colorid", "iconStyle" and "thumbSize". It ends as the base says; a
// change that can't be made whole leaves nothing.
#pragma once

#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/newslide/newslideplace.h"
#include "zenpando/online/templates/kpandobeautifymultionlinedataservicebase.h"
#include "zenpando/scene/pages/kscenecolorschemetool.h"

class KNumDiagramDataService : public KPandoBeautifyMultiOnlineDataServiceBase, public KSceneColorSchemeTool
{
    Q_OBJECT

public:
    using KPandoBeautifyMultiOnlineDataServiceBase::KPandoBeautifyMultiOnlineDataServiceBase;

    struct Template {
        QVariantMap info;
        QVariantMap files; // what the page knows of them
    };
    // Slides count from 1. The asker is the page API that it is for.
    void insertNumDiagram(int slideIndex, const Template& file, const QVariantMap& params, QObject* asker);
    void getNumDiagramPreview(int slideIndex, const Template& file, const QVariantMap& params, QObject* asker);
    void setItemCount(int slideIndex, const QString& diagramKey, const Template& file, const QVariantMap& params,
                      QObject* asker);
    // The key is a number's id; for the icon of an item the full id of its unit.
    void setNumIcon(int slideIndex, const QString& diagramKey, const QString& key, const NumIconInfo& icon,
                    QObject* asker);

    // At once, each a step.
    bool setNumValue(int slideIndex, const QString& diagramKey, const QString& numberId, float value);
    bool setIconStyle(int slideIndex, const QString& diagramKey, int style);
    bool setDynamicNumAnimFlag(int slideIndex, bool on);
    bool setDynamicNumAnimSeqType(int slideIndex, int type); // see NumberStart
    HRESULT previewDynamicNumAnim();

    QString diagramID() const { return m_diagramKey; } // of the diagram that the last request was about

    QString colorSchemeListJson() override;

signals:
    void signal_getPreview(const QString& json); // the diagram's items, with its pictures in "list"
    void signal_getPreviewProgress(int step);    // 1 asked, 2 building, 3 values, 4 colours, 5 icons, 7 painting

protected:
    bool parseTemplateInfo(const QVariantMap& templateInfo) override;
    void onDownloadTemplateData() override;
    bool applyTemplate() override;

private:
    enum class Task { None, Insert, Preview, ItemCount, Icons };
    struct Request {
        Task task = Task::None;
        NewSlidePlace place;  // of what is inserted
        SlideReference slide; // that changes
        QVariantMap params;
        QVariantMap files;
        QString unitType; // of the template's diagram
        QString unitIndex;
        bool keepsIcons = false; // those that the diagram shows
        bool lacksIcons = false; // their files can't be had now
    };
    struct WantedIcon {
        QString key;
        NumIconInfo icon;
        KMatchTemplateInfo file;
    };

    void begin(const Request& request, const QVariantMap& templateInfo, QObject* asker);
    void fetchTemplate();

    void addIcon(const QString& key, const NumIconInfo& icon);
    void addIconsIn(const QVariantList& items);
    void addIconsOf(_Slide& slide); // that its diagram shows
    void requestIconInfos();
    void onIconInfo(const QByteArray& reply);
    bool goesOnWithoutIcons();
    QMap<QString, NumIconInfo> icons() const; // that have come
    QMap<QString, NumIconInfo> iconsOtherThanOn(_Slide& slide) const;

    bool insertForUser();
    bool preview();
    bool changeItemCount();
    bool replaceIcons();
    HRESULT insertSlide(_Presentation& presentation, int position);
    HRESULT applyParameters(_Slide& slide);
    HRESULT changeValue(_Slide& slide, const QString& numberId, float value);

    Request m_request;
    std::vector<std::unique_ptr<WantedIcon>> m_icons;
    QString m_diagramKey;
};
