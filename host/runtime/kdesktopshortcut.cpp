#include "host/runtime/kdesktopshortcut.h"

#include "host/runtime/folders.h"
#include "host/runtime/localpaths.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>
#include <QStandardPaths>

namespace
{
const QString ending = QStringLiteral(".desktop");

QString desktopFile(const QString& name)
{
    if (!LocalPaths::plainName(name + ending))
        return {};
    return QStandardPaths::writableLocation(QStandardPaths::DesktopLocation) + QLatin1Char('/') + name + ending;
}

// A value of a desktop entry: one line, backslash as escape.
QString entryText(const QString& text)
{
    QString escaped;
    for (const QChar c : text) {
        if (c == QLatin1Char('\\'))
            escaped += QLatin1String("\\\\");
        else if (c == QLatin1Char('\n'))
            escaped += QLatin1String("\\n");
        else if (c == QLatin1Char('\r'))
            escaped += QLatin1String("\\r");
        else if (c == QLatin1Char('\t'))
            escaped += QLatin1String("\\t");
        else if (c.category() != QChar::Other_Control)
            escaped += c;
    }
    return escaped;
}

QString plainText(const QString& escaped)
{
    QString text;
    for (int i = 0; i < escaped.size(); ++i) {
        if (escaped[i] != QLatin1Char('\\') || i + 1 == escaped.size()) {
            text += escaped[i];
            continue;
        }
        const QChar c = escaped[++i];
        text += c == QLatin1Char('n')   ? QChar(QLatin1Char('\n'))
                : c == QLatin1Char('r') ? QChar(QLatin1Char('\r'))
                : c == QLatin1Char('t') ? QChar(QLatin1Char('\t'))
                : c == QLatin1Char('s') ? QChar(QLatin1Char(' '))
                                        : c;
    }
    return text;
}

// One argument of the command line, so that neither quotes nor field codes in it mean anything.
QString quotedArgument(const QString& argument)
{
    QString quoted(QLatin1Char('"'));
    for (const QChar c : argument) {
        if (QStringLiteral("\"`$\\").contains(c))
            quoted += QLatin1Char('\\');
        quoted += c;
        if (c == QLatin1Char('%'))
            quoted += c;
    }
    return quoted + QLatin1Char('"');
}

// The arguments of a line that `quotedArgument` made.
QStringList splitCommand(const QString& line)
{
    QStringList arguments;
    for (int i = 0; i < line.size(); ++i) {
        if (line[i] != QLatin1Char('"'))
            continue;
        QString argument;
        for (++i; i < line.size() && line[i] != QLatin1Char('"'); ++i) {
            if ((line[i] == QLatin1Char('\\') || line[i] == QLatin1Char('%')) && i + 1 < line.size())
                ++i;
            argument += line[i];
        }
        arguments += argument;
    }
    return arguments;
}
} // namespace

bool KDesktopShortcut::createDesktopShortCut(const QString& program, const QString& argument,
                                             const QString& workingFolder, const QString& icon,
                                             const QString& description, const QString& file, int, QString& error)
{
    if (QFileInfo(program).absoluteFilePath() != ovrt::dirs::compactLaunchExePath()) {
        error = QStringLiteral("a shortcut starts this application only");
        return false;
    }
    const QFileInfo place(file);
    const QString path = desktopFile(place.completeBaseName());
    if (path.isEmpty() || QFileInfo(path).absolutePath() != place.absolutePath()) {
        error = QStringLiteral("%1 is no name for a shortcut").arg(place.fileName());
        return false;
    }

    const QString name = place.completeBaseName();
    const QString command = quotedArgument(program) + QLatin1Char(' ') + quotedArgument(argument);
    QString text = QStringLiteral("[Desktop Entry]\nType=Application\nTerminal=false\n");
    for (const auto& [key, value] : {std::pair{"Name", name},
                                     {"Comment", description},
                                     {"Exec", command},
                                     {"Path", workingFolder},
                                     {"Icon", icon}})
        text += QLatin1String(key) + QLatin1Char('=') + entryText(value) + QLatin1Char('\n');

    QDir().mkpath(place.absolutePath());
    QSaveFile output(path);
    const bool isWritten = output.open(QIODevice::WriteOnly) && output.write(text.toUtf8()) >= 0 &&
                           output.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner) &&
                           output.flush() && output.commit();
    error = isWritten ? QString() : output.errorString();
    return isWritten;
}

bool KDesktopShortcut::resolveDesktopShortcut(const QString& name, Target& target, QString& error)
{
    QFile file(desktopFile(name));
    if (file.fileName().isEmpty() || !file.open(QIODevice::ReadOnly)) {
        error = QStringLiteral("%1 does not exist").arg(name);
        return false;
    }
    Target found;
    for (const QString& line : QString::fromUtf8(file.readAll()).split(QLatin1Char('\n'))) {
        const QString value = plainText(line.section(QLatin1Char('='), 1));
        if (line.startsWith(QLatin1String("Icon=")))
            found.icon = value;
        if (!line.startsWith(QLatin1String("Exec=")))
            continue;
        const QStringList command = splitCommand(value);
        found.program = command.value(0);
        found.argument = command.value(1);
    }
    if (found.program != ovrt::dirs::compactLaunchExePath()) {
        error = QStringLiteral("%1 does not start this application").arg(name);
        return false;
    }
    target = found;
    error.clear();
    return true;
}

bool KDesktopShortcut::deleteDesktopShortcut(const QString& name)
{
    Target target;
    QString error;
    return resolveDesktopShortcut(name, target, error) && QFile::remove(desktopFile(name));
}
