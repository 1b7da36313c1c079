// What slides and texts are: their units, their topic. A slide's description is kept under the key that is answered,
// so that matching and composing go by the same reading.
#pragma once

#include "service/painting/painters.h"
#include "service/store/uploads.h"

class Recognition
{
public:
    Recognition(const Keys& keys, Uploads& uploads, Painters& painters);

    void addRoutes(Routes& routes);

private:
    HttpReply recogniseOne(const HttpRequest& request);
    HttpReply recogniseAll(const HttpRequest& request, QJsonArray (*read)(const QJsonObject&)) const;
    HttpReply splitText(const HttpRequest& request) const;
    HttpReply keepRecognition(const HttpRequest& request);
    std::optional<QString> wordsOf(const QJsonObject& body) const;
    HttpReply textVector(const HttpRequest& request) const;
    HttpReply sceneMatch(const HttpRequest& request) const;

    const Keys m_keys;
    Uploads& m_uploads;
    Painters& m_painters;
};

// Empty when the key names no description.
QJsonObject keptDescription(const Uploads& uploads, const QString& key);
