/*
 * Turns part names into lookup keys and converts between names and relationship targets, working
 * on text alone without asking whether a part exists. resolveTarget walks a target from the folder
 * of the part that holds it, relativeTarget goes the other way, and nameKey makes the results
 * comparable in a hash.
 */
#include "host/package/package_names.h"

#include <QStringList>
#include <QUrl>

namespace package
{

// Asked for every way from one part to another, and nearly all names are plain.
QString nameKey(const QString& name)
{
    QString key = name;
    QChar* letter = key.data();
    for (const QChar* end = letter + key.size(); letter != end; ++letter) {
        // An escape or a letter beyond ASCII sends the whole name the slower way; what was lowered
        // so far is dropped.
        if (letter->unicode() >= 0x80 || *letter == '%')
            return QUrl::fromPercentEncoding(name.toUtf8()).toLower();
        if (*letter >= 'A' && *letter <= 'Z')
            *letter = QChar(letter->unicode() + ('a' - 'A'));
    }
    return key;
}

QString relationshipsName(const QString& partName)
{
    const int slash = partName.lastIndexOf('/');
    return partName.left(slash + 1) + QLatin1String("_rels/") + partName.mid(slash + 1) + QLatin1String(".rels");
}

std::optional<QString> resolveTarget(const QString& fromPart, const QString& target)
{
    const QString path = target.section('#', 0, 0);
    // From "/ppt/slides/slide1.xml" the walk starts at "/ppt/slides"; "../media/a.png" cuts that
    // to "/ppt" and ends at "/ppt/media/a.png".
    QString name = path.startsWith('/') ? QString() : fromPart.left(fromPart.lastIndexOf('/'));
    for (const QStringRef& step : path.splitRef('/', Qt::SkipEmptyParts)) {
        // Only the test for dots sees the unescaped step, so "%2E%2E" climbs as ".." does.
        const QString plain = step.contains('%') ? QUrl::fromPercentEncoding(step.toUtf8()) : QString();
        const QStringRef& meant = plain.isEmpty() ? step : QStringRef(&plain);
        if (meant == QLatin1String("."))
            continue;
        if (meant != QLatin1String("..")) {
            name.append('/').append(step);
            continue;
        }
        if (name.isEmpty())
            return std::nullopt;
        name.truncate(name.lastIndexOf('/'));
    }
    return name.isEmpty() ? QStringLiteral("/") : name;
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
