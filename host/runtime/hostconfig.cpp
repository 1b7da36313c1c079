/*
 * Answers configuration lookups from a stack of JSON layers, in which the layer with the higher
 * index wins key by key. A change takes the same path each time: remember the entries, alter a
 * layer under m_lock, release it, then emit entryChanged for entries whose flag differs. The same
 * lock guards the late-arriving address, its waiter and the cached secrets. It is held neither
 * while signals are sent nor while the waiter runs, since both may call back into this object.
 */
#include "host/runtime/hostconfig.h"

#include "host/runtime/folders.h"
#include "host/runtime/runtime.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>
#include <QSaveFile>
#include <QThread>
#include <QUrl>

namespace
{
// A domain with this text as its address gets the one passed to setStandInAddress instead.
const QString standInMark = QStringLiteral("stand-in");

QString nameOf(HostConfig::Section section)
{
    switch (section) {
    case HostConfig::Section::Domains:
        return QStringLiteral("domains");
    case HostConfig::Section::Values:
        return QStringLiteral("values");
    case HostConfig::Section::Online:
        return QStringLiteral("online");
    case HostConfig::Section::Items:
        return QStringLiteral("items");
    case HostConfig::Section::Switches:
        return QStringLiteral("switches");
    case HostConfig::Section::Entries:
        return QStringLiteral("entries");
    case HostConfig::Section::Paths:
        return QStringLiteral("paths");
    }
    return {};
}

// The other sections map keys straight to values, and for them the `group` argument is ignored.
bool hasGroups(HostConfig::Section section)
{
    return section != HostConfig::Section::Domains && section != HostConfig::Section::Entries &&
           section != HostConfig::Section::Paths;
}

// The features spell these groups in several ways.
Qt::CaseSensitivity groupCase(HostConfig::Section section)
{
    const bool isLoose = section == HostConfig::Section::Values || section == HostConfig::Section::Online;
    return isLoose ? Qt::CaseInsensitive : Qt::CaseSensitive;
}

QJsonObject readLayer(const QString& path)
{
    QFile file(path);
    if (path.isEmpty() || !file.open(QIODevice::ReadOnly))
        return {};
    QJsonParseError error;
    const QJsonDocument document = QJsonDocument::fromJson(file.readAll(), &error);
    // A broken file costs only its own layer: object() is empty here, and the other layers still
    // answer. A file that cannot be opened is passed over without a warning.
    if (error.error != QJsonParseError::NoError || !document.isObject())
        qWarning("configuration %s is ignored: %s", qUtf8Printable(path), qUtf8Printable(error.errorString()));
    return document.object();
}

QJsonObject groupOf(const QJsonObject& layer, HostConfig::Section section, const QString& group)
{
    const QJsonObject all = layer.value(nameOf(section)).toObject();
    if (!hasGroups(section))
        return all;
    // Where case is ignored, several groups can match, such as "InfoCollect" and "infocollect".
    // Their keys are joined, and for a key in both the later group in key order wins, here
    // "infocollect".
    QJsonObject joined;
    for (auto it = all.begin(); it != all.end(); ++it) {
        if (it.key().compare(group, groupCase(section)) != 0)
            continue;
        const QJsonObject keys = it.value().toObject();
        for (auto key = keys.begin(); key != keys.end(); ++key)
            joined.insert(key.key(), key.value());
    }
    return joined;
}

void put(QJsonObject& layer, HostConfig::Section section, const QString& group, const QString& key,
         const QJsonValue& value)
{
    // toObject() returns a copy, so each level is taken out, changed and inserted again; without
    // the insertions the change would be lost.
    QJsonObject all = layer.value(nameOf(section)).toObject();
    if (hasGroups(section)) {
        QString name = group;
        // Keeps the spelling the layer already has instead of adding a group that differs only in
        // case. Of several matches the last is taken, the one that prevails in groupOf, so the
        // written value is also the one read back.
        for (const QString& present : all.keys()) {
            if (present.compare(group, groupCase(section)) == 0)
                name = present;
        }
        QJsonObject keys = all.value(name).toObject();
        keys.insert(key, value);
        all.insert(name, keys);
    } else {
        all.insert(key, value);
    }
    layer.insert(nameOf(section), all);
}
} // namespace

HostConfig& HostConfig::instance()
{
    // Asked on each call, because the answer changes when the Runtime comes or goes. The fallback
    // has no user file, so setForUser on it changes only memory and returns false.
    if (Runtime* runtime = Runtime::instance())
        return runtime->config();
    static HostConfig builtIn;
    return builtIn;
}

HostConfig::HostConfig()
    : HostConfig(QString(), QString())
{
}

HostConfig::HostConfig(const QString& installationFile, const QString& userFile)
    : m_userFile(userFile)
{
    // The leading colon marks a Qt resource, which is part of the program and needs no installed
    // file.
    m_layers[BuiltIn] = readLayer(QStringLiteral(":/host/config.json"));
    m_layers[Installation] = readLayer(installationFile);
    m_layers[User] = readLayer(userFile);
}

QJsonValue HostConfig::value(Section section, const QString& group, const QString& key) const
{
    const QMutexLocker lock(&m_lock);
    // From the top layer down, the first one that has the key decides. A JSON null counts as
    // having it and hides the layers below.
    for (int layer = LayerCount - 1; layer >= 0; --layer) {
        const QJsonValue value = groupOf(m_layers[layer], section, group).value(key);
        if (!value.isUndefined())
            return value;
    }
    return QJsonValue::Undefined;
}

QJsonObject HostConfig::group(Section section, const QString& group) const
{
    const QMutexLocker lock(&m_lock);
    QJsonObject joined;
    // Runs the other way than value(): later layers overwrite earlier ones, so both agree on the
    // winner.
    for (const QJsonObject& layer : m_layers) {
        const QJsonObject keys = groupOf(layer, section, group);
        for (auto it = keys.begin(); it != keys.end(); ++it)
            joined.insert(it.key(), it.value());
    }
    return joined;
}

void HostConfig::set(Section section, const QString& group, const QString& key, const QJsonValue& value)
{
    // entries() takes m_lock itself, so it is called outside the locked block.
    const QJsonObject before = entries();
    {
        const QMutexLocker lock(&m_lock);
        put(m_layers[Test], section, group, key, value);
    }
    // Directly connected slots run inside this call and may read the configuration, so the lock
    // must be free by now.
    announceEntries(before);
}

void HostConfig::reset()
{
    const QJsonObject before = entries();
    {
        const QMutexLocker lock(&m_lock);
        m_layers[Test] = {};
    }
    announceEntries(before);
}

bool HostConfig::setForUser(Section section, const QString& group, const QString& key, const QJsonValue& value)
{
    const QJsonObject before = entries();
    bool isWritten = false;
    {
        const QMutexLocker lock(&m_lock);
        // The layer changes even when saving fails: the new value then holds in memory until
        // reloadUser puts the file's content in its place.
        put(m_layers[User], section, group, key, value);
        // QSaveFile writes to a temporary file and replaces the real one on commit, so a failure
        // halfway leaves the old file whole.
        QSaveFile file(m_userFile);
        isWritten = !m_userFile.isEmpty() && file.open(QIODevice::WriteOnly) &&
                    file.write(QJsonDocument(m_layers[User]).toJson()) >= 0 && file.flush() && file.commit();
    }
    announceEntries(before);
    return isWritten;
}

void HostConfig::reloadUser()
{
    const QJsonObject before = entries();
    {
        const QMutexLocker lock(&m_lock);
        // Replaces the whole layer; if the file is gone or broken, the layer becomes empty.
        if (!m_userFile.isEmpty())
            m_layers[User] = readLayer(m_userFile);
    }
    announceEntries(before);
}

QJsonObject HostConfig::entries() const
{
    return group(Section::Entries, QString());
}

void HostConfig::announceEntries(const QJsonObject& before)
{
    const QJsonObject now = entries();
    QStringList keys = now.keys();
    // Entries that vanished count too: one that was true now reads as false.
    for (const QString& key : before.keys()) {
        if (!now.contains(key))
            keys.append(key);
    }
    for (const QString& key : keys) {
        // Compared as flags, so a step from absent to false is no change and emits nothing.
        if (before.value(key).toBool() != now.value(key).toBool())
            emit entryChanged(key);
    }
}

QString HostConfig::domain(const QString& key)
{
    if (key.isEmpty())
        return {};
    // The key's own address goes before the one under "*". An empty address is still a configured
    // one and does not fall back.
    QJsonValue address = value(Section::Domains, key);
    // Local resources of the add-on have no server.
    if (address.isUndefined() && key != QLatin1String("personallocal"))
        address = value(Section::Domains, QStringLiteral("*"));
    if (address.toString() != standInMark)
        return address.toString();
    // The lock lasts only for this `if`, because waitForStandIn takes it again.
    if (QMutexLocker lock(&m_lock); !m_standIn.isEmpty())
        return m_standIn;
    waitForStandIn();
    const QMutexLocker lock(&m_lock);
    return m_standIn;
}

void HostConfig::waitForStandIn() const
{
    QMutexLocker lock(&m_lock);
    // Only the thread this object belongs to runs the waiter. Others return at once and may find
    // the address still empty.
    if (!m_waitForStandIn || QThread::currentThread() != thread())
        return;
    // Emptied before it is called, so each waiter runs at most once, and a lookup made from within
    // it returns instead of waiting again.
    const std::function<void()> wait = std::exchange(m_waitForStandIn, {});
    // setStandInAddress needs the same lock, so no address could arrive during the wait if it were
    // still held.
    lock.unlock();
    wait();
}

void HostConfig::setStandInWaiter(std::function<void()> wait)
{
    const QMutexLocker lock(&m_lock);
    m_waitForStandIn = std::move(wait);
}

void HostConfig::setStandInAddress(const QString& address)
{
    const QMutexLocker lock(&m_lock);
    m_standIn = address;
}

bool HostConfig::wantsStandIn() const
{
    // Looks at the merged section, so a mark that a higher layer has replaced does not count.
    const QJsonObject domains = group(Section::Domains, QString());
    return std::any_of(domains.begin(), domains.end(),
                       [](const QJsonValue& address) { return address.toString() == standInMark; });
}

QList<QUrl> HostConfig::domainAddresses()
{
    QList<QUrl> addresses;
    // group() returns a copy and has released the lock, which matters because domain() locks and
    // may wait.
    for (const QString& key : group(Section::Domains, QString()).keys()) {
        const QUrl address(domain(key));
        // Keys that share an address give one item, and addresses without a host are left out.
        if (!address.host().isEmpty() && !addresses.contains(address))
            addresses.append(address);
    }
    return addresses;
}

QString HostConfig::secret(const QString& name) const
{
    const QString path = ovrt::dirs::zavuriData() + QStringLiteral("/secrets.json");
    if (!QFileInfo::exists(path))
        waitForStandIn(); // the local service makes the file on its first start
    const QMutexLocker lock(&m_lock);
    const QFileInfo info(path);
    // Time and size together tell whether the parsed file is still current; the size catches a
    // quick rewrite that leaves the time unchanged but alters the length.
    const QPair<qint64, qint64> stamp(info.lastModified().toMSecsSinceEpoch(), info.size());
    // A removed file empties the cache, so its secrets are no longer given out. An empty cache is
    // read again even under the same stamp, so a file that failed to parse gets another try at
    // each call.
    if (!info.exists())
        m_secrets = {};
    else if (m_secrets.isEmpty() || stamp != m_secretsStamp)
        m_secrets = readLayer(info.filePath());
    m_secretsStamp = stamp;

    const QJsonValue secret = m_secrets.value(name);
    // A secret is either a text or an object, of which only the member "public" is handed out. An
    // unknown name gives an empty string.
    return secret.isObject() ? secret.toObject().value(QStringLiteral("public")).toString() : secret.toString();
}
