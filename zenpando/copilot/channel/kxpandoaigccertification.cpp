/*
 * Asks an add-on up to three questions in turn and ends with certifyFinished: has the user agreed
 * to the protocol, is the user certified, and, if either answer is no, what does the protocol
 * widget bring. A new question stores its own m_tag, by which the first two slots tell the answer
 * to it from an older one. Methods are called by name and matched by argument types at run time,
 * so a changed signature shows up as a failed call, which counts as not certified.
 */
#include "zenpando/copilot/channel/kxpandoaigccertification.h"

#include "host/addons/kpluginmanager.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/web/utils/host_access.h"

#include <QTimer>
#include <QWidget>

namespace pando_aigc
{

namespace
{

QObject* entry()
{
    KPluginManager* plugins = KPluginManager::getInstance();
    return plugins ? plugins->getPluginInstanceObject("ovcopilotentrylite") : nullptr;
}

QString copilotTriggerSource()
{
    const KCommand* command = findCommand(currentMainWindow(), "TpCopilot");
    const QString source = command ? command->property("__trigger_source__").toString() : QString();
    // No command gives an empty source; a command without the property gives "toolbar_search".
    return command && source.isEmpty() ? "toolbar_search" : source;
}

} // namespace

void KxPandoAIGCCertification::startCertification()
{
    m_tag.clear();
    const bool isAsked =
        entry() && QMetaObject::invokeMethod(entry(), "queryIsAcceptedProtocol", Q_RETURN_ARG(QString, m_tag),
                                             Q_ARG(QString, QString()), Q_ARG(QObject*, this),
                                             Q_ARG(QString, "onQueryIsAcceptedProtocol"));
    // A direct emit would reach the caller before startCertification returns. With this as its
    // context, the timer does nothing once the object has gone.
    if (!isAsked)
        QTimer::singleShot(0, this, [this] { emit certifyFinished(false); });
}

void KxPandoAIGCCertification::onQueryIsAcceptedProtocol(const QString& tag, bool isKnown, bool isAccepted)
{
    if (!isKnown || tag != m_tag)
        emit certifyFinished(false);
    else if (!isAccepted)
        requestProtocolWidget();
    else if (!entry() ||
             !QMetaObject::invokeMethod(entry(), "queryUserCertification", Q_RETURN_ARG(QString, m_tag),
                                        Q_ARG(QObject*, this), Q_ARG(QString, "onGetUserCertificationInfo")))
        emit certifyFinished(false);
}

void KxPandoAIGCCertification::onGetUserCertificationInfo(const QString& tag, bool isKnown, bool isCertified)
{
    // In the else branch, a known answer with the right tag can only mean certified, so the test
    // there needn't look at isCertified again.
    if (isKnown && tag == m_tag && !isCertified)
        requestProtocolWidget();
    else
        emit certifyFinished(isKnown && tag == m_tag);
}

void KxPandoAIGCCertification::requestProtocolWidget()
{
    const bool isAsked =
        entry() && QMetaObject::invokeMethod(entry(), "showProtocolWidget", Q_RETURN_ARG(QString, m_tag),
                                             Q_ARG(QWidget*, nullptr), Q_ARG(QString, copilotTriggerSource()),
                                             Q_ARG(QObject*, this), Q_ARG(QString, "onProtocolCertificationFinished"));
    if (!isAsked)
        emit certifyFinished(false);
}

void KxPandoAIGCCertification::onProtocolCertificationFinished(bool isAccepted)
{
    emit certifyFinished(isAccepted);
}

} // namespace pando_aigc
