// The forms in which the services answer.
#pragma once

#include "service/http/http.h"

#include <QJsonDocument>
#include <QJsonValue>

inline HttpReply jsonReply(const QJsonObject& body, int status = 200)
{
    HttpReply reply;
    reply.status = status;
    reply.body = QJsonDocument(body).toJson(QJsonDocument::Compact);
    return reply;
}

// Template and matching services: the result is a text.
inline HttpReply resultReply(const QJsonValue& data)
{
    return jsonReply({{"result", "ok"}, {"msg", ""}, {"data", data}});
}

inline HttpReply resultFailure(const QString& message)
{
    return jsonReply({{"result", "fail"}, {"msg", message}});
}

// Services of the user's own resources: the code is a number.
inline HttpReply codeReply(const QJsonValue& data)
{
    return jsonReply({{"code", 0}, {"result", "ok"}, {"msg", ""}, {"data", data}});
}

inline HttpReply codeFailure(const QString& message)
{
    return jsonReply({{"code", 1}, {"result", "fail"}, {"msg", message}});
}

// Recognition services: the code is a text.
inline QJsonObject recognitionAnswer(const QJsonValue& data)
{
    return {{"code", "2000"}, {"msg", "success"}, {"data", data}};
}

inline HttpReply recognitionFailure(const QString& message)
{
    return jsonReply({{"code", "4000"}, {"msg", message}});
}
