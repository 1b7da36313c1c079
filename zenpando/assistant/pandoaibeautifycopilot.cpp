#include "zenpando/assistant/pandoaibeautifycopilot.h"

#include "zenpando/assistant/core/kpomraservice.h"
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/diagram/apply/aitexttosmartartdata.h"

using Code = AiBeatifyIntentionCode;
using Copilot = PandoAiBeautifyCopilot;

namespace
{

Code functionOf(const QVariantMap& parameters)
{
    return Code(parameters.value(QStringLiteral("function_code")).toInt());
}

int typeOf(const QVariantMap& parameters)
{
    switch (functionOf(parameters)) {
    case Code::Diagram:
        return AiBeautifyFunc::SmartArt;
    case Code::Colors:
        return AiBeautifyFunc::Colors;
    case Code::Look:
        return AiBeautifyFunc::Skin;
    case Code::Fonts:
        return AiBeautifyFunc::Fonts;
    default:
        return -1;
    }
}

} // namespace

IPandoAiBeautifyCopilot* ZenPandoBeautifyTool::copilot()
{
    return ZenPandoManager::instance()->service<Copilot>([] { return new Copilot; });
}

Copilot::PandoAiBeautifyCopilot() = default;

Copilot::~PandoAiBeautifyCopilot() = default;

// The former one goes without ending its function: what that has done to the deck stays.
void Copilot::renewService(Code)
{
    if (m_service)
        m_service->deleteLater(); // the chat may call from inside one of its answers
    m_service = new KPomraService(this);
}

bool Copilot::ExecCopilotAction(QObject* receiver, const QString& method, const QVariantMap& parameters)
{
    const ChatCall call{receiver, method, parameters};
    const Code function = functionOf(parameters);
    renewService(function);
    if (function == Code::DownloadFonts) {
        m_service->downloadFonts(call);
        return true;
    }
    const bool begins =
        m_service->request(typeOf(parameters), call, parameters.value(QStringLiteral("third")).toBool());
    if (!begins && receiver)
        QMetaObject::invokeMethod(receiver, method.toLatin1().constData(), Qt::DirectConnection,
                                  Q_ARG(CallState, CallState::RequestFailed), Q_ARG(QVariantMap, parameters));
    return true;
}

bool Copilot::TriggerBeautifyApply(QObject* receiver, const QString& method, const QVariantMap& parameters)
{
    return m_service && m_service->apply(typeOf(parameters), {receiver, method, parameters});
}

bool Copilot::TriggerBeautifyChangeImages(QObject*, const QString&, const QVariantMap&)
{
    if (m_service)
        return m_service->changeImage();
    ai_text_to_smartart::logTextToSmartArtInfo(
        QStringLiteral("PandoAiBeautifyCopilot"),
        QStringLiteral("pomraService is null, but TriggerBeautifyChangeImages called."));
    return false;
}

bool Copilot::TriggerBeautifyChangeBatch(QObject* receiver, const QString& method, const QVariantMap& parameters)
{
    if (!m_service)
        return false;
    ChatCall call{receiver, method, parameters};
    call.params[QStringLiteral("isTriggerBeautifyChangeBatch")] = true;
    return m_service->request(typeOf(parameters), call, parameters.value(QStringLiteral("third")).toBool());
}

bool Copilot::TriggerBeautifyRetry(const QVariantMap& parameters)
{
    return parameters.value(QStringLiteral("key")) == QLatin1String("pomra_retry") && m_service &&
           m_service->retry(typeOf(parameters));
}

void Copilot::TriggerBeautifyAbandon(const QVariantMap&)
{
    if (m_service)
        m_service->abandon();
}

void Copilot::TriggerBeautifyStop(const QVariantMap&)
{
    if (!m_service)
        return;
    m_service->release();
    std::exchange(m_service, nullptr)->deleteLater();
}

void Copilot::TriggerBeautifyReport(const QVariantMap&, const QString& actionKey)
{
    if (m_service)
        m_service->reportResult(actionKey);
}

int Copilot::TriggerBeautifyRewind(const QVariantMap&)
{
    return m_service ? m_service->rewindResultPage() : 0;
}
