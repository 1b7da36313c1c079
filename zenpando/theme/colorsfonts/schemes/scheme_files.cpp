/*
 * Turns scheme names into paths of XML files in the user's folder for their kind and back, and
 * finds a numbered name that is free.
 */
#include "zenpando/theme/colorsfonts/schemes/scheme_files.h"

#include "host/drawing/themefiles.h"
#include "host/runtime/localpaths.h"

#include <QFileInfo>

QString customSchemeFolder(SchemeKind kind)
{
    return drawing::SimpleThemeParse::customThemePath(kind == SchemeKind::Colors);
}

QString customSchemePath(SchemeKind kind, const QString& name)
{
    const QString file = name + ".xml";
    return !name.isEmpty() && LocalPaths::plainName(file) ? customSchemeFolder(kind) + file : QString();
}

QString schemeNameOfFile(const QString& path)
{
    // Only the last suffix goes, so "a.b.xml" gives "a.b" and a name with dots survives.
    return QFileInfo(path).completeBaseName();
}

QString firstFreeSchemeName(SchemeKind kind, const QString& stem, const QStringList& taken)
{
    for (int number = 1;; ++number)
        if (const QString name = stem + ' ' + QString::number(number);
            !taken.contains(name) && !QFileInfo::exists(customSchemePath(kind, name)))
            return name;
}
