// The user's own colour and font schemes on this machine: a file for each, named as the scheme.
#pragma once

#include <QStringList>

enum class SchemeKind { Colors, Fonts };

QString customSchemeFolder(SchemeKind kind);                    // with a slash at its end
QString customSchemePath(SchemeKind kind, const QString& name); // empty for a name that no file can have
QString schemeNameOfFile(const QString& path);
// "stem 1", "stem 2" ... Besides those of the files, names can be taken by schemes that the service keeps.
QString firstFreeSchemeName(SchemeKind kind, const QString& stem, const QStringList& taken = {});
