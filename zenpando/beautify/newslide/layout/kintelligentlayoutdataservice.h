// Pictures of a slide in other layouts, or with another diagram in place of one, one at a time. The document stays as
// it is. One for the module: ZenPandoManager::getIntelligentLayoutDataService.
#pragma once

#include "zenpando/beautify/newslide/layout/konlinechangelayoutdataservice.h"
#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"
#include "zenpando/core/services/ibeautifyoperations.h"

class KIntelligentLayoutDataService : public KOnlineChangeLayoutDataService
{
    Q_OBJECT

public:
    explicit KIntelligentLayoutDataService(QObject* parent = nullptr);

    // Pages take turns: `ask` runs once no request of another page is under way. Of each page the last one counts.
    void inTurn(QObject* asker, const std::function<void()>& ask);
    void cancelFor(QObject* asker);

    // In place of a former one, of which nothing more is heard. E_FAIL: nothing begins.
    HRESULT requestPreview(const LayoutRequest& request, const QSize& size);
    HRESULT requestPreview(const DiagramRequest& request, const QSize& size);
    QString currentSlidePreview(const QSize& size) const; // the path of a picture; empty when it can't be had

signals:
    void getPreview(const QString& path); // empty when the picture can't be made

protected:
    void loadTemplateInfoFromServer(const QString& id) override;
    bool applyTemplate() override;

private:
    struct Turn {
        QPointer<QObject> asker;
        std::function<void()> ask;
    };

    HRESULT begin(const TemplateRequest& request, const QSize& size);
    void forgetTurn(const QObject* asker);
    void endTurn();
    QString previewDiagram();
    QString previewLayout();

    SlideReference m_diagramSlide;
    DiagramChoice m_diagram; // without a key: a layout is asked for
    int m_pageSource = 0;
    QSize m_previewSize;
    QList<Turn> m_turns; // that wait
    bool m_isBusy = false;
};
