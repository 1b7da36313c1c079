/*
 * Asks an add-on by name whether the assistant may be used, and looks up there the names under
 * which its uses are counted.
 */
#include "zenpando/copilot/channel/kxpandocopilotcert.h"

#include "host/addons/kpluginmanager.h"

#include <utility>

namespace
{

QObject* entry()
{
    KPluginManager* plugins = KPluginManager::getInstance();
    return plugins ? plugins->getPluginInstanceObject("ovcopilotentrylite") : nullptr;
}

} // namespace

bool KxPandoCopilotCert::checkAIAccess(const QVariantMap& parameters, AccessCallback callback)
{
    m_callback = std::move(callback);
    bool isAsked = false;
    if (entry() &&
        QMetaObject::invokeMethod(entry(), "checkAIAccess", Q_RETURN_ARG(bool, isAsked), Q_ARG(QVariantMap, parameters),
                                  Q_ARG(QObject*, this), Q_ARG(QString, "onCheckAIAccess")) &&
        isAsked)
        return true;
    // Also reached when the method was found but returned false. The callback runs before this
    // function returns.
    onCheckAIAccess(false, {{"reason_code", -1}});
    return false;
}

void KxPandoCopilotCert::onCheckAIAccess(bool ok, const QVariantMap& info)
{
    // Emptied before the call, so a second answer does nothing and the callback may ask again. A
    // missing reason_code reads as 0.
    if (const AccessCallback callback = std::exchange(m_callback, {}))
        callback(ok, info.value("reason_code").toInt());
}

QString copilotSource(const QString& product, const QString& intention, const QString& otherwise)
{
    QVariantMap sources;
    if (entry())
        QMetaObject::invokeMethod(entry(), "getAiCopilotMap", Qt::DirectConnection, Q_ARG(QVariantMap&, sources));
    // Missing levels give an empty map or string: with {a: {b: x}}, a and b give x, while a and c
    // give the fallback.
    const QString source = sources.value(product).toMap().value(intention).toString();
    return source.isEmpty() ? otherwise : source;
}
