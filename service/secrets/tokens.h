// Requests that show their body a second time, encrypted in the header "token"; the answers name the request's id.
#pragma once

#include "service/http/http.h"

class Keys;

constexpr int UnknownResource = 4010104;
constexpr int WrongToken = 403020100;

bool hasRightToken(const HttpRequest& request, const Keys& keys);
HttpReply tokenReply(const HttpRequest& request, const QJsonObject& data);
HttpReply tokenFailure(const HttpRequest& request, int code, const QString& message);
