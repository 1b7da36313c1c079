// A chat has the selected text made into a diagram. The variants say what the text holds; the service offers diagrams
// for it, of which the first one comes onto the slide at once. A hierarchy needs no service.
#pragma once

#include "zenpando/assistant/core/aibeautifyfunc.h"
#include "zenpando/assistant/diagram/diagramstructures.h"
#include "zenpando/diagram/apply/aitexttosmartartdata.h"
#include "zenpando/online/requests/kxrunnerbase.h"

#include <QJsonArray>

class HierarchyCards;
class KTextToSmartArtDataService;
class KxGetApplyFileUrlRunner;
class Shape;
struct RecognizeData;

class AITextToSmartArtFunc : public AiBeautifyFunc
{
    Q_OBJECT

public:
    AITextToSmartArtFunc(const ChatCall& call, QObject* parent);
    ~AITextToSmartArtFunc() override;

    int type() const override { return SmartArt; }
    QString requestUrl() const override;
    void setHeaders(QNetworkRequest& request) const override;
    void start() override;             // also again: what it has brought before goes first
    void requestPostBody() override {} // start() does it
    QString parse(const QJsonObject& reply) override;
    void showResults(int defaultId) override;
    void terminate() override; // takes the result back
    void discard() override { terminate(); }
    void actionAfterDispatchingBubbleId() override;
    void callbackUiRequestFailed(const QString& error, const QString& detail) override;

protected:
    using Error = ai_text_to_smartart::AITextToSmartArtError;

    virtual void execTextToSmartArt() = 0; // ends in execDiagram or errorUiHandling

    void execDiagram(const RecognizeData& content);
    void errorUiHandling(Error code, const QString& info = {});
    ShapeRange sources() const;
    _Slide* slide() const;

private:
    bool applyResult() override;
    bool apply(int imageId) override;
    void startGetApplyFileUrlRunner(const QString& voucher);
    void stopApplyFileUrlRunner();
    void onGetApplyFileUrlRequestDone(const QJsonObject& reply);
    void onApplyFinish(bool ok);
    void execHierarchy();

    std::shared_ptr<ai_text_to_smartart::AITextToSmartArtData> m_data;
    std::unique_ptr<KTextToSmartArtDataService> m_dataService;
    std::unique_ptr<HierarchyCards> m_hierarchy; // while the diagram is one
    QPointer<KxGetApplyFileUrlRunner> m_urlRunner;
    QJsonArray m_results;
    DiagramStructureType m_requestedStructure = DiagramStructureType::None;
    DiagramStructureType m_resolvedStructure = DiagramStructureType::None;
};
