// A diagram on a slide becomes another one: of another style, or with another number of items. The user's words,
// numbers and icons move over. One for the module: ZenPandoManager::getOnlineDiagramDataService; services for further
// kinds of diagrams derive from it.
//
// Numbers of slides count from 1, in the active presentation. A diagram is named by its key: category, template, group
// code, type and index, joined by '*'.
#pragma once

#include "host/base/result.h"
#include "zenpando/beautify/newslide/layout/kmatchdiagraminfo.h"
#include "zenpando/beautify/newslide/layout/templaterequest.h"
#include "zenpando/document/slides/slidereference.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/online/templates/kpandobeautifyonlinedataservicebase.h"
#include "zenpando/scene/pages/kscenecolorschemetool.h"

// Where in the application a template was chosen.
enum BeautifyTemplatePageSource : int {
    DiagramCountOfPage = 301,
    DiagramStyleOfPage = 302,
    DiagramCountOfBar = 303,
    DiagramStyleOfBar = 304,
    DiagramCountOfPane = 305,
    DiagramStyleOfPane = 306
};

struct DiagramRequest : TemplateRequest {
    int pageSource = 0;
    QString diagramKey;
    int useSourceFormat = BEAUTIFYDOCUMENT::SourceFormatNotGiven;
};

class KOnlineDiagramDataService : public KPandoBeautifyOnlineDataServiceBase, public KSceneColorSchemeTool
{
    Q_OBJECT

public:
    using KPandoBeautifyOnlineDataServiceBase::KPandoBeautifyOnlineDataServiceBase;

    enum class DiagramChangeKind { None, Style, ItemCount };
    static DiagramChangeKind changeKindOf(int pageSource);

    // The result comes by signals. E_FAIL: nothing begins, and there is nothing to wait for.
    virtual HRESULT changeDiagram(const DiagramRequest& request);
    void popupChangeDiagramPane(int pageSource); // from the pane's own entries alone

    QVariantMap getSlideDiagramInfo(int slide, const QString& diagramKey) const;
    QVariantMap recognizedDiagramInfo(int slide, const QString& diagramKey) const; // also of diagrams that were found
    QString findUnitIdOnSlide(int slide, const QString& diagramKey) const;
    bool isUseSourceFormat(int slide, const QString& diagramKey) const;

    bool pageHandlesDownloadFailure() const override { return false; }
    bool usesDownloadWindow() const { return m_showsDownloadWindow; }
    QString slideBackgroundColorText() override;

signals:
    // After a change; what the diagram is called now.
    void updateDiagramID(const QString& key);
    void signal_PopupChangeDiagramPane(BeautifyTemplatePageSource source);

protected:
    std::unique_ptr<KMatchTemplateInfo> createTemplateInfo() override;
    HRESULT fetchDiagram(const TemplateRequest& request); // the template's file, once beginRequest() has run
    KMatchDiagramInfo& diagramInfo() { return static_cast<KMatchDiagramInfo&>(templateInfo()); }
    int operationCode() override;
    bool parseTemplateInfo(const QVariantMap& info) override;
    bool applyTemplate() override; // keeps the bar beside the diagram where it is
    // The document's part of it. A failure leaves the slide as it was.
    virtual HRESULT applyDiagramTemplate();
    void onApplyTemplateFinish(bool ok) override;

    DiagramChangeKind m_changeKind = DiagramChangeKind::None;
    SlideReference m_slide;
    QString m_diagramKey; // of the diagram that is changed; afterwards of the new one
    int m_useSourceFormat = BEAUTIFYDOCUMENT::SourceFormatNotGiven;
    QVariantMap m_infoCollect;
};
