// The encrypted parameter block in which clients describe slides: lines "key=value", a wrapped key and the payload.
#pragma once

#include "service/secrets/keys.h"

#include <QMap>

struct Block {
    QMap<QString, QString> lines;
    QByteArray payload;
};

// Nothing when the text is no block, or was not made for this service's key.
std::optional<Block> openBlock(const QByteArray& text, const Keys& keys);
