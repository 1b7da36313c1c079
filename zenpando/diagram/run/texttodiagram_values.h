// What the steps of turning a text into a diagram hand to each other, and how they end.
#pragma once

#include <QJsonObject>
#include <QMap>
#include <QRectF>
#include <QString>
#include <QVector>

using ReportInfo = QMap<QString, QString>;

struct RecognizeData {
    int code = 0; // of the failure, if it turns out to be one
    int itemCount = 0;
    QJsonObject diagram; // the tree of its content
};

// The same tree as only the service can read it.
struct EncryptedData {
    int itemCount = 0;
    QString encryptedDiagram; // empty: the diagram keeps its examples
    QString encryptedAesKey;
};

struct TemplateInfo {
    int id = 0;
    int rid = 0;
    int resourceKeyId = 0;
    QString name;
    QString downloadUrl;
    QString downloadKey;
    EncryptedData content;
};

// The room that a diagram will have. Points.
struct DiagramPlace {
    QRectF area;
    QSizeF slideSize;
};

enum Outcome : quint32 {
    ClosedByUser = 109,
    ServiceBusy = 200,
    AccessRefused = 201,
    NetworkFailed = 202,
    TextMissing = 203,
    TextTooLong = 204,
    TextRejected = 205,
    TextNotParsed = 206,
    RecognizeFailed = 207,
    AssistantFailed = 208,
    RefineFailed = 209,
    NothingMatches = 210,
    FetchFailed = 211,
    ApplyFailed = 212,
    SeveralTexts = 213
};

// What the user is shown on the way. The outcomes above are statuses, too.
enum RunStatus : int {
    Recognizing = 100,
    Refining = 101,
    Matching = 102,
    Converting = 103,
    Previewing = 106,
    Confirmed = 107,
    Hidden = 108,
    Closed = 109
};

// What the assistant's requests and reports call this feature.
inline const QString textToDiagramProduct = QStringLiteral("quarx-pando-pc");
inline const QString textToDiagramIntention = QStringLiteral("quarx_pando_tosmartart");

QString outcomeName(quint32 code);    // as reports call it
QString aiAccessStateName(int state); // of an answer about who may use the assistant

// Parameters that the server delivers.
bool textToDiagramLLMEnabled();
bool changesOnDialog();
int textToDiagramMaxWordCount();
int maxMatchCount();
QString textToDiagramModel();

void postReportEvent(const QString& name, const ReportInfo& base, const ReportInfo& own = {});
void logTextToDiagram(const QString& text); // never the user's words
