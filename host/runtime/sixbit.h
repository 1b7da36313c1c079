// Bytes as printable text that is safe in addresses, six bits a character, the lowest first. Not Base64.
#pragma once

#include <QByteArray>

QByteArray encodeSixBit(const QByteArray& data);
QByteArray decodeSixBit(const QByteArray& text); // empty for a text that holds other characters
