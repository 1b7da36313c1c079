// Pictures of the selected slide in other layouts, one at a time. The document stays as it is. One for the module:
// ZenPandoManager::getIntelligentLayoutDataService.
#pragma once

#include "zenpando/beautify/newslide/layout/konlinechangelayoutdataservice.h"

class KIntelligentLayoutDataService : public KOnlineChangeLayoutDataService
{
    Q_OBJECT

public:
    using KOnlineChangeLayoutDataService::KOnlineChangeLayoutDataService;

    // In place of a former one, of which nothing more is heard. E_FAIL: nothing begins.
    HRESULT requestPreview(const LayoutRequest& request, const QSize& size);
    bool isAskedBy(const QObject* page) const { return m_page == page; }
    QString currentSlidePreview(const QSize& size) const; // the path of a picture; empty when it can't be had

signals:
    void getPreview(const QString& path); // empty when the picture can't be made

protected:
    void loadTemplateInfoFromServer(const QString& id) override;
    bool applyTemplate() override;

private:
    QSize m_previewSize;
    QPointer<QObject> m_page;
};
