// A text becomes the diagram of a template: the file is fetched, and the user's words move into it. One for the module:
// ZenPandoManager::getOnlineTxtToDgmDataService.
#pragma once

#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"

#include <QJsonObject>

struct TextDiagramRequest : TemplateRequest {
    Shape* text = nullptr;
    QJsonObject reading; // what the service has found in the text; without it the text's paragraphs count
    QRectF target;       // points; empty: where the text stands
    bool isPreview = false; // it comes only while the preview lasts
};

class KOnlineTxtToDgmDataService : public KOnlineDiagramDataService
{
    Q_OBJECT

public:
    using KOnlineDiagramDataService::KOnlineDiagramDataService;

    // `applyTemplteFinish` tells the end. E_FAIL: nothing begins.
    HRESULT downloadTemplate(const TextDiagramRequest& request);
    QVariantMap diagramInfoOfShape(Shape* shape) const; // of the diagram that its text would make; may be empty

protected:
    bool useSignedRequest() override; // for previews
    void onDownloadTemplateData() override;
    bool applyTemplate() override;

private:
    Shape* target() const;

    int m_shapeId = -1;
    QJsonObject m_reading;
    QRectF m_target;
    bool m_isPreview = false;
};
