// Asks, before the assistant is used, whether this user may. Whoever hasn't agreed to it yet is asked on the way.
#pragma once

#include <QObject>
#include <QVariantMap>

#include <functional>

class KxPandoCopilotCert : public QObject
{
    Q_OBJECT

public:
    using AccessCallback = std::function<void(bool ok, int reasonCode)>;

    using QObject::QObject;

    // The callback comes once. False: it has come already, with -1, since nobody can be asked.
    bool checkAIAccess(const QVariantMap& parameters, AccessCallback callback);

public slots: // called by name
    void onCheckAIAccess(bool ok, const QVariantMap& info);

private:
    AccessCallback m_callback; // of the last question
};

// What a function of the assistant is called where its uses are counted.
QString copilotSource(const QString& product, const QString& intention, const QString& otherwise);
