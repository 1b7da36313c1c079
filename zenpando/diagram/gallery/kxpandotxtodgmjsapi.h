// The page API of the gallery that shows diagrams for the selected text. The one under the pointer stands on the slide
// as a preview; a click keeps it.
#pragma once

#include "zenpando/beautify/pageapi/kxbeautifydocumentrestartcommandjsapi.h"
#include "zenpando/document/slides/slidereference.h"

#include <QJsonObject>
#include <QRectF>

class KOnlineTxtToDgmDataService;
class Shape;

class KxPandoTxToDgmJsApi : public KxBeautifyDocumentRestartCommandJsApi
{
    Q_OBJECT

public:
    explicit KxPandoTxToDgmJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);

    void initHandlers() override; // with the dialog's "smartdiagram"
    ovolite::KxCommonWebDialog* createNewUrlWidget(QWidget* parent, int width, int height, bool modal,
                                                   bool closeButton) override;

public slots:
    void canChangeTextToDiagram(KxWebViewJSContext& context);
    void getSplitTextDiagramInfo(KxWebViewJSContext& context); // "callback"; asks the service
    void getDiagramInfo(KxWebViewJSContext& context);          // no answer for a text without points
    // Places for the diagram in points, the best one first: "idx", "left", "top", "width", "height"; and "slideSize".
    void getZoneInfos(KxWebViewJSContext& context) override;

    // "templateInfo", "templateScreenType", "zoneIdx", "infoCollect", "pageSource", "data".
    void beginOpPreview(KxWebViewJSContext& context) override; // "callback" hears {"result"}
    void endOpPreview(KxWebViewJSContext& context) override;
    void changeDiagramStyle(KxWebViewJSContext& context); // keeps what is previewed, else applies this one

protected:
    void doFinish() override;

private:
    KOnlineTxtToDgmDataService* dataService();
    Shape* sentText() const; // the one that the page's answers are about
    bool downloadAndApplyTemplate(const QVariantMap& arguments, bool isPreview);
    void onApplied(bool ok);

    SlideReference m_slide;
    int m_textId = -1;
    QJsonObject m_reading;
    QVector<QRectF> m_zones;
    bool m_isApplying = false;
};

Shape* getCoreSelectedShape(); // the first selected one, of a group its chosen member; null without one
