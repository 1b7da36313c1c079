// Everything that is delivered to the application or configured: one JSON document in four layers (built in,
// installation, user, test); a later layer wins by key. The features ask through doors of their own: KDomainMgr,
// ovrt::ovcmc, ovrt::onlineparams, KFpccomb, KicSettings, ovrt::oventrycontrol, ovrt::zev.
#pragma once

#include <QJsonObject>
#include <QJsonValue>
#include <QMutex>
#include <QObject>
#include <QPair>
#include <QString>
#include <QUrl>

#include <array>
#include <functional>

class HostConfig : public QObject
{
    Q_OBJECT
public:
    enum class Section { Domains, Values, Online, Items, Switches, Entries, Paths };

    // Of the running Runtime; before it starts, one with the built-in layer only.
    static HostConfig& instance();

    HostConfig();
    // "config.json" of the installation and of the user. A missing or damaged file is an empty layer.
    HostConfig(const QString& installationFile, const QString& userFile);

    // Undefined when absent. Sections with groups take group and key, the others the key alone.
    QJsonValue value(Section section, const QString& group, const QString& key) const;
    QJsonValue value(Section section, const QString& key) const { return value(section, QString(), key); }
    // All keys of a group, the layers joined. Empty when absent.
    QJsonObject group(Section section, const QString& group) const;

    // The test layer.
    void set(Section section, const QString& group, const QString& key, const QJsonValue& value);
    void set(Section section, const QString& key, const QJsonValue& value) { set(section, QString(), key, value); }
    void reset();

    // The user layer, written to its file at once; false when that fails. `reloadUser` reads the file anew.
    bool setForUser(Section section, const QString& group, const QString& key, const QJsonValue& value);
    void reloadUser();

    // The base address of a service; empty when none is configured. Addresses given as "stand-in" become that of
    // the local service once it runs.
    QString domain(const QString& key);
    void setStandInAddress(const QString& address);
    // Called once, on this object's thread, when an address is first asked for before it is known; it may wait.
    void setStandInWaiter(std::function<void()> wait);
    bool wantsStandIn() const;
    QList<QUrl> domainAddresses();

    // A key or shared secret from "secrets.json" in the user's data folder; of a pair the public key. Empty when
    // there is none. Read when first asked for, and again while the file is missing or has changed.
    QString secret(const QString& name) const;

signals:
    void entryChanged(const QString& key);

private:
    enum Layer { BuiltIn, Installation, User, Test, LayerCount };

    QJsonObject entries() const;
    void waitForStandIn() const;
    void announceEntries(const QJsonObject& before);

    mutable QMutex m_lock{QMutex::Recursive}; // workers ask too
    std::array<QJsonObject, LayerCount> m_layers;
    QString m_userFile;
    QString m_standIn;
    mutable std::function<void()> m_waitForStandIn;
    mutable QJsonObject m_secrets;
    mutable QPair<qint64, qint64> m_secretsStamp; // time and size of the file that was read
};
