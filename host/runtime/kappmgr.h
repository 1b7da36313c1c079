// Small applications that pages can start inside the host. They are known from manifests, one JSON file each in
// "apps" below the frameworks folder; an installation without any knows none.
#pragma once

#include <QJsonObject>
#include <QObject>
#include <QPointer>
#include <QString>
#include <QVariantMap>

#include <functional>
#include <map>
#include <memory>

// What a run is given. Its parameter map changes on the way.
class KAppContext : public QObject
{
    Q_OBJECT
public:
    QString appId;
    QString source;
    QString commandLine;
    int entrance = 0;
    QPointer<QObject> container; // of the page that asked
    QVariantMap parameters;

    static QString switchMapToString(const QVariantMap& parameters); // compact JSON
};

// One known application. Its manifest's members are its properties.
class KAppObj
{
public:
    explicit KAppObj(const QJsonObject& manifest)
        : m_manifest(manifest)
    {
    }

    QString id() const { return text("id"); }
    bool isAvailable() const; // unless its manifest says "available": false
    QVariant value(const char* key, const QVariant& defaultValue = {}) const;
    QString text(const char* key, const QString& defaultValue = {}) const;

private:
    QJsonObject m_manifest;
};

class KAppRunner
{
public:
    using Start = std::function<bool(const KAppObj&, const std::shared_ptr<KAppContext>&)>;

    // False for an unknown or unavailable application, and where nobody can start one. Text and number: no effect.
    bool run(const QString& appId, const std::shared_ptr<KAppContext>& context, const QString& = {}, int = 0);
    // Set by the part of the host that loads add-ons.
    void setStart(Start start) { m_start = std::move(start); }

private:
    Start m_start;
};

class KAppMgr
{
public:
    static KAppMgr* instance(); // null without a Runtime

    explicit KAppMgr(const QString& manifests);

    const KAppObj* getApp(const QString& appId) const; // null when unknown
    KAppRunner* getAppRunner() { return &m_runner; }

private:
    std::map<QString, KAppObj> m_applications;
    KAppRunner m_runner;
};
