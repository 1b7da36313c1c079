/*
 * Finds an add-on's functions by name, keeps the channel that one of them makes and sends calls
 * through it. getChatSession and sendCompletionMsg go by callMethod, which wraps their data for
 * copilotIpcCall; that one alone starts calls on the channel. Without the add-on the channel stays
 * null and calls answer an empty id. closeSession needs both the flag that getChatSession sets and
 * a session id, and the destructor runs it while the channel still exists.
 */
#include "zenpando/copilot/channel/copilotsessionproxy.h"

#include "host/addons/kpluginmanager.h"
#include "zenpando/copilot/channel/copilot_log.h"
#include "zenpando/copilot/channel/copilot_rawrequest.h"

namespace
{

// The address is cast to Function unchecked, so that type must match what the add-on exports;
// callers must test for null.
template<typename Function>
Function exported(const char* name)
{
    KPluginManager* plugins = KPluginManager::getInstance();
    KPlugin* plugin = plugins ? plugins->getPlugin("ovcopilotsdk") : nullptr;
    if (plugin && plugin->load() == KPlugin::Loaded)
        return reinterpret_cast<Function>(plugin->resolve(name));
    copilotLogInfo("DUvozuvuZevedoModule::init", "load fail");
    return nullptr;
}

} // namespace

void DUvozuvuZevedoSessionProxy::DestroyChannel::operator()(ICopilotSessionChannel* channel) const
{
    // The add-on made the channel, so its own function has to take it back, not delete. unique_ptr
    // skips this for a null channel.
    if (const auto destroy = exported<DestroyCopilotChannelFunction>("DestroyCopilotChannel"))
        destroy(channel);
}

DUvozuvuZevedoSessionProxy::DUvozuvuZevedoSessionProxy(QObject* parent)
    : QObject(parent)
{
    if (const auto create = exported<CreateCopilotChannelFunction>("CreateCopilotSessionChannel"))
        m_channel.reset(create());
}

DUvozuvuZevedoSessionProxy::~DUvozuvuZevedoSessionProxy()
{
    closeSession();
}

QString DUvozuvuZevedoSessionProxy::getChatSession(const QJsonObject& sessionInfo, QObject* receiver,
                                                   const QString& slot)
{
    m_isOpen = true;
    return callMethod("get_chat_session", sessionInfo, receiver, slot, RErazodoIpcOptions().toJson());
}

QString DUvozuvuZevedoSessionProxy::sendCompletionMsg(const QJsonObject& request, QObject* receiver,
                                                      const QString& slot, const RErazodoIpcOptions& options)
{
    return callMethod("send_completion_msg", request, receiver, slot, options.toJson());
}

void DUvozuvuZevedoSessionProxy::closeSession()
{
    // Clearing the flag first makes a second call do nothing, so closing by hand and then
    // destroying the object sends one request.
    const bool wasOpen = std::exchange(m_isOpen, false);
    if (!wasOpen || chatSessionId().isEmpty())
        return;
    // m_channel can't be null here, because a non-empty id comes from it.
    if (!m_channel->isAIServerV5()) {
        callMethod("close_session", {}, nullptr, {}, RErazodoIpcOptions().toJson());
        return;
    }
    const QString path = QStringLiteral("/zavuri/v5/ai/sessions/%1/close").arg(chatSessionId());
    copilotIpcCall(makeRawRequestArg(nullptr, {}, path, "POST", true), nullptr, {});
}

QString DUvozuvuZevedoSessionProxy::chatSessionId() const
{
    return m_channel ? m_channel->chatSessionId() : QString();
}

QString DUvozuvuZevedoSessionProxy::callMethod(const QString& method, const QJsonObject& data, QObject* receiver,
                                               const QString& slot, const QJsonObject& options)
{
    return copilotIpcCall({method, {{"data", data}, {"source", ""}, {"ext", options}}}, receiver, slot);
}

QString DUvozuvuZevedoSessionProxy::copilotIpcCall(const ovcopilot::RErazodoIpcArg& argument, QObject* receiver,
                                                   const QString& slot)
{
    return m_channel ? m_channel->asyncCall("copilotIpcCall", argument, receiver, slot) : QString();
}
