/*
 * Reads settings from the HostConfig in force and turns the JSON found there into strings, flags
 * or variants, with one fixed section for each namespace. The instance is fetched anew on each
 * call and nothing is cached here, so a changed configuration shows at the next read. Writing and
 * rereading concern the user's layer and go through the path functions at the end.
 */
#include "host/runtime/configvalues.h"

#include "host/runtime/addresses.h"
#include "host/runtime/hostconfig.h"

#include <QMetaObject>

namespace ovrt
{
using Section = HostConfig::Section;

namespace ovcmc
{
QString value(const QString& group, const QString& key)
{
    // By way of QVariant, because QJsonValue::toString() is empty for anything but a string: a
    // configured 5 becomes "5" and true becomes "true".
    return HostConfig::instance().value(Section::Values, group, key).toVariant().toString();
}

bool boolValue(const QString& group, const QString& key, bool* ok)
{
    const QJsonValue value = HostConfig::instance().value(Section::Values, group, key);
    // Only a JSON true or false counts: the number 1 or the text "true" leaves `ok` false and
    // gives false.
    if (ok)
        *ok = value.isBool();
    return value.toBool();
}

bool support(const QString& key)
{
    return boolValue(QStringLiteral("support"), key);
}
} // namespace ovcmc

namespace onlineparams
{
bool getParam_extra(const QString& group, const QString& key, QVariant& out)
{
    const QJsonValue value = HostConfig::instance().value(Section::Online, group, key);
    // Only an absent key is a miss; a JSON null counts as found and is handed out.
    if (value.isUndefined())
        return false;
    out = value.toVariant();
    return true;
}
} // namespace onlineparams

namespace oventrycontrol
{
bool isEntryNeedHide(const QString& key)
{
    return HostConfig::instance().value(Section::Entries, key).toBool();
}

void addWatch(const QString& key, QObject* receiver, const QString& method)
{
    if (!receiver)
        return;
    // The receiver is the connection's context, so Qt drops the connection with it and the
    // captured pointer is not used afterwards. The watch hangs on the instance returned now; one
    // added before the Runtime exists does not hear the Runtime's configuration.
    QObject::connect(
        &HostConfig::instance(), &HostConfig::entryChanged, receiver, [key, receiver, method](const QString& changed) {
            if (changed == key)
                QMetaObject::invokeMethod(receiver, method.toLatin1().constData(), Q_ARG(bool, isEntryNeedHide(key)),
                                          Q_ARG(QString, key), Q_ARG(QString, QString()));
        });
}
} // namespace oventrycontrol

namespace zev
{
namespace
{
// Addresses for trying out pages: only developers' builds follow them, and no further than to trusted pages.
bool isDebugAddress(const QString& path)
{
    return path.endsWith(QLatin1String("/debug_url")) || path.endsWith(QLatin1String("/debugurl")) ||
           path.endsWith(QLatin1String("/localhost_fulltext"));
}

bool mayFollow(const QString& address)
{
#ifdef NDEBUG
    Q_UNUSED(address)
    return false;
#else
    return isModulePage(QUrl(address));
#endif
}
} // namespace

QVariant value(const QString& path, const QVariant& defaultValue)
{
    const QJsonValue value = HostConfig::instance().value(Section::Paths, path);
    // A debug address that may not be followed is treated as absent, so the caller gets its
    // default.
    if (value.isUndefined() || (isDebugAddress(path) && !mayFollow(value.toString())))
        return defaultValue;
    return value.toVariant();
}

QVariant flushRead(const QString& path, const QVariant& defaultValue)
{
    // Rereading can emit entryChanged, so watchers may run before the value is read.
    HostConfig::instance().reloadUser();
    return value(path, defaultValue);
}

bool flushWrite(const QString& path, const QVariant& value)
{
    return HostConfig::instance().setForUser(Section::Paths, QString(), path, QJsonValue::fromVariant(value));
}
} // namespace zev
} // namespace ovrt
