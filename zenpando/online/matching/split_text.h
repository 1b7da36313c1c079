// Asks the service which points a text makes.
#pragma once

#include <QByteArray>
#include <QJsonObject>
#include <QString>

#include <functional>

class QNetworkAccessManager;
class QObject;
class Shape;

struct SplitTextRequest {
    int minParagraphs = 2; // see buildMatchRequestParams
    QByteArray requestId = {};
};

// Status: "ok", "timeout" or "fail"; only the first comes with a reading. Not after the asker has gone.
using SplitTextDone = std::function<void(const QString& status, const QJsonObject& reading)>;

// False: there is nothing to ask, and no answer will come.
bool requestSplitTextDiagram(QNetworkAccessManager& network, Shape& text, QObject* asker, const SplitTextDone& done,
                             const SplitTextRequest& options = {});
