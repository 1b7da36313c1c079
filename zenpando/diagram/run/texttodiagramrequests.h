// What is asked of the services on the way from a text to a diagram. Each answer is a future; none comes after this
// object has gone. A failure has one of the outcomes as its code.
#pragma once

#include "host/base/future.h"
#include "zenpando/diagram/run/texttodiagram_values.h"

#include <QObject>
#include <QVariantMap>

class TextToDiagramRequests : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;
    ~TextToDiagramRequests() override;

    // Has the assistant find the structure of texts, as tellTexts has them.
    Future<EncryptedData> requestLlmRecognize(QJsonObject texts, const ReportInfo& report);
    Future<QVector<TemplateInfo>> requestMatch(const EncryptedData& content, const DiagramPlace& place);
    // Where the file of the chosen one lies, with the content in it.
    Future<TemplateInfo> requestDownloadToken(const TemplateInfo& chosen, const DiagramPlace& place);
    Future<QByteArray> download(const QString& url);

private:
    Future<QJsonObject> post(const QString& path, const QJsonObject& body, const QVariantMap& headers, int ms,
                             Outcome failure);

    QVector<int> m_handles;
};

QJsonObject placeMembers(const DiagramPlace& place); // "area" and "slideSize" of requests
QString makeRequestId();
