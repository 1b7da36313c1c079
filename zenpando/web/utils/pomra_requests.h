// Requests about the user's own resources, sent as whoever is signed in.
#pragma once

#include <QJsonObject>

#include <functional>

enum class PomraMethod { Post, Delete };

// Called once, in a later turn of the event loop. Accepted is an answer whose "code" is 0.
using PomraRequestDone = std::function<void(bool isAccepted)>;

// The path lies below the template service. An empty body is not sent.
void sendPomraRequest(const QString& path, const QJsonObject& body, PomraMethod method, const PomraRequestDone& done);
