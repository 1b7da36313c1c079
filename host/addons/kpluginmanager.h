// The add-ons of the installation: a manifest in each folder below "addons" names a library, its version and its
// digest. A library is loaded by absolute path, and only when its digest is that of the manifest.
// A missing add-on is the normal case: every question has its neutral answer.
#pragma once

#include <QHash>
#include <QLibrary>
#include <QObject>
#include <QPointer>
#include <QVariantMap>

#include <memory>

class KPlugin : public QObject
{
    Q_OBJECT

public:
    enum State { Known = 0, Failed = 1, Loaded = 3 };

    KPlugin(const QString& folder, const QVariantMap& manifest, QObject* parent);

    QString name() const;
    QString version() const;
    QString localPath() const { return m_folder; }
    QString libraryPath() const;
    QVariantMap getLocalAttr() const { return m_manifest; }
    State state() const { return m_state; }

    // Ends in loadSuccess or loadFailed, both before this returns. Loading it again does nothing.
    State load(unsigned = 1, unsigned = 0);
    QFunctionPointer resolve(const char* symbol) const; // null when it isn't loaded or has no such function
    QString failure() const { return m_failure; }

signals:
    void loadSuccess();
    void loadFailed();

private:
    State fail(const QString& reason);

    QString m_folder;
    QVariantMap m_manifest;
    std::unique_ptr<QLibrary> m_library;
    State m_state = Known;
    QString m_failure;
};

class KPluginManager : public QObject
{
    Q_OBJECT

public:
    static KPluginManager* getInstance(); // null when no runtime runs

    KPluginManager();

    KPlugin* getPlugin(const QString& name) const;
    QString getPluginPath(const QString& name, bool = true) const; // folder; empty for an unknown one
    QString getPluginResourcePath(const QString& name, bool = true) const;
    bool loaded() const { return true; } // the list is complete from the start
    bool isLoadFinished() const { return true; }

    QObject* getPluginInstanceObject(const QString& name) const;
    void registerInstanceObject(const QString& name, QObject* object); // null withdraws it

private:
    QHash<QString, KPlugin*> m_plugins;
    QHash<QString, QPointer<QObject>> m_instances;
};

namespace ovpluginconfig
{

QString getPluginPath(const QString& name, const QString& = {});
bool isPluginConfiged(const QString& name, const QString& = {});

} // namespace ovpluginconfig

// Resource folders that pages may name by an add-on's name.
class KLocalUrlConfigMgr
{
public:
    void registerFolder(const QString& name, const QString& folder);
    QString folder(const QString& name) const;

private:
    QHash<QString, QString> m_folders;
};

namespace ovolite
{

KLocalUrlConfigMgr* GetLocalUrlConfigMgr();

} // namespace ovolite
