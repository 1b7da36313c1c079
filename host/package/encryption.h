// Presentations with a password: the format's own encryption, a compound file around the packed archive.
#pragma once

#include <QByteArray>
#include <QString>

namespace package
{

struct OpenFailure;

bool isCompoundFile(const QByteArray& bytes);

// The archive inside. Null on failure: a wrong password, a file of another kind, damage.
QByteArray decrypt(const QByteArray& file, const QString& password, OpenFailure& why);

// Null on failure.
QByteArray encrypt(const QByteArray& archive, const QString& password);

} // namespace package
