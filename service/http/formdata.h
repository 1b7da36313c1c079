// The parts of a request that comes as "multipart/form-data".
#pragma once

#include "service/http/http.h"

#include <QVector>

#include <optional>

struct FormPart {
    QString name;
    QByteArray content;
};

std::optional<QVector<FormPart>> formPartsOf(const HttpRequest& request); // nothing when it is no whole form
