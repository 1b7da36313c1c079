#include "host/package/package_names.h"

#include <QStringList>
#include <QUrl>

namespace package
{

QString nameKey(const QString& name)
{
    return name.contains('%') ? QUrl::fromPercentEncoding(name.toUtf8()).toLower() : name.toLower();
}

QString relationshipsName(const QString& partName)
{
    const int slash = partName.lastIndexOf('/');
    return partName.left(slash + 1) + QLatin1String("_rels/") + partName.mid(slash + 1) + QLatin1String(".rels");
}

std::optional<QString> resolveTarget(const QString& fromPart, const QString& target)
{
    const QString path = target.section('#', 0, 0);
    QStringList folders;
    if (!path.startsWith('/'))
        folders = fromPart.left(fromPart.lastIndexOf('/')).split('/', Qt::SkipEmptyParts);
    for (const QString& step : path.split('/', Qt::SkipEmptyParts)) {
        const QString plain = step.contains('%') ? QUrl::fromPercentEncoding(step.toUtf8()) : step;
        if (plain == QLatin1String("."))
            continue;
        if (plain != QLatin1String("..")) {
            folders.append(step);
            continue;
        }
        if (folders.isEmpty())
            return std::nullopt;
        folders.removeLast();
    }
    return '/' + folders.join('/');
}

QString relativeTarget(const QString& fromPart, const QString& toPart)
{
    const QStringList from = fromPart.split('/', Qt::SkipEmptyParts);
    const QStringList to = toPart.split('/', Qt::SkipEmptyParts);
    int common = 0;
    while (common < from.size() - 1 && common < to.size() - 1 && from[common] == to[common])
        ++common;
    QStringList steps;
    for (int up = common; up < from.size() - 1; ++up)
        steps.append(QStringLiteral(".."));
    return (steps + to.mid(common)).join('/');
}

} // namespace package
