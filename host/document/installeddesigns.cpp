/*
 * Lists the *.potx files in the program's own design folder as full paths in name order; a missing
 * folder gives an empty list.
 */
#include "host/document/installeddesigns.h"

#include "host/runtime/folders.h"

#include <QDir>

QStringList installedDesigns()
{
    const QDir folder(ovrt::dirs::zavuriInstallRoot() + QStringLiteral("/templates/presentationdesigns"));
    QStringList paths;
    for (const QString& name : folder.entryList({QStringLiteral("*.potx")}, QDir::Files, QDir::Name))
        paths.append(folder.filePath(name));
    return paths;
}
