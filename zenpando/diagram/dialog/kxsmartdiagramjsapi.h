// What the dialog's page does with diagrams, as its handler "smartdiagram". It works on what was selected when the
// dialog opened; each choice takes the place of the one before.
#pragma once

#include "host/web/kxwebviewjsapihandler.h"
#include "zenpando/diagram/apply/aitexttosmartartdata.h"
#include "zenpando/diagram/run/texttodiagramrequests.h"

class KxSmartDiagramRecDataService;
class _Slide;
class ZENTextToSmartArtDataService;

class KxSmartDiagramJsApi : public KxWebViewAsynJSObject
{
    Q_OBJECT

public:
    KxSmartDiagramJsApi(KxWebViewContainer* container, QObject* parent);
    ~KxSmartDiagramJsApi() override;

    void setCommand(QObject* command) { m_command = command; } // may bring the content: see makeChangeCommand

public slots:
    // "callback" hears {"status", "data": {"source", "area", "slideSize", "diagram_item_cnt", "encrypted_diagram",
    // "encrypted_aes_key"}}. The source is "text", "picture", "diagram", or "insert" where nothing with content is
    // selected: then "empty_diagrams" has the last three members for each count of items.
    void getStructure(KxWebViewJSContext& context);
    // "item" of a match, "source", "isTheme", and for "insert" "item_count". "applyTemplateFinished" tells the end.
    void applyDiagram(KxWebViewJSContext& context);
    void takeBack(KxWebViewJSContext& context); // what was set on the slide since the dialog opened

private:
    void readSelection(const QString& callback);
    void offerNewOnes(const QString& callback);
    KxSmartDiagramRecDataService& makeReader(const QString& callback, const QString& source);
    QJsonArray sealEmptyDiagrams(_Slide& slide);
    void answer(const QString& callback, const QString& source, const RecognizeData& data);
    void makeService(const QString& source);

    QPointer<QObject> m_command;
    QVariantMap m_selection;
    std::shared_ptr<ai_text_to_smartart::AITextToSmartArtData> m_data;
    std::unique_ptr<ZENTextToSmartArtDataService> m_service;
    std::unique_ptr<TextToDiagramRequests> m_requests;
    QString m_source;
    EncryptedData m_content;
    QMap<int, EncryptedData> m_emptyContents; // by their items
    DiagramPlace m_place;
    int m_choice = 0; // number of the latest one
};
