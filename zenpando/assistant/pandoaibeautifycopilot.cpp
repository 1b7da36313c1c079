#include "zenpando/assistant/pandoaibeautifycopilot.h"

#include "zenpando/assistant/diagram/zentexttosmartartservice.h"
#include "zenpando/assistant/slide/kxaislidebeautifycontroller.h"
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

bool isAboutSlide(const QVariantMap& parameters)
{
    return functionOf(parameters) == Code::BeautifySlide || functionOf(parameters) == Code::SlideDesigns;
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
void Copilot::renewService(Code function)
{
    if (m_service)
        m_service->deleteLater(); // the chat may call from inside one of its answers
    m_service = function == Code::Diagram ? new ZENTextToSmartArtService(this) : new KPomraService(this);
}

KxAiSlideBeautifyController& Copilot::slideController()
{
    if (!m_slides)
        m_slides = new KxAiSlideBeautifyController(this);
    return *m_slides;
}

bool Copilot::ExecCopilotAction(QObject* receiver, const QString& method, const QVariantMap& parameters)
{
    const ChatCall call{receiver, method, parameters};
    const Code function = functionOf(parameters);
    if (isAboutSlide(parameters)) {
        slideController().request(call, function == Code::BeautifySlide);
        return true;
    }
    renewService(function);
    if (function == Code::DownloadFonts) {
        m_service->downloadFonts(call);
        return true;
    }
    const bool begins =
        m_service->request(typeOf(parameters), call, parameters.value(QStringLiteral("third")).toBool());
    if (!begins)
        call.tell(CallState::RequestFailed, parameters);
    return true;
}

bool Copilot::TriggerBeautifyApply(QObject* receiver, const QString& method, const QVariantMap& parameters)
{
    if (isAboutSlide(parameters)) {
        slideController().apply({receiver, method, parameters});
        return true;
    }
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
    ChatCall call{receiver, method, parameters};
    if (isAboutSlide(parameters)) {
        slideController().changeBatch(call);
        return true;
    }
    if (!m_service)
        return false;
    call.params[QStringLiteral("isTriggerBeautifyChangeBatch")] = true;
    return m_service->request(typeOf(parameters), call, parameters.value(QStringLiteral("third")).toBool());
}

bool Copilot::TriggerBeautifyRetry(const QVariantMap& parameters)
{
    return parameters.value(QStringLiteral("key")) == QLatin1String("pomra_retry") && m_service &&
           m_service->retry(typeOf(parameters));
}

void Copilot::TriggerBeautifyAbandon(const QVariantMap& parameters)
{
    if (isAboutSlide(parameters))
        slideController().abandon();
    else if (m_service)
        m_service->abandon();
}

void Copilot::TriggerBeautifyStop(const QVariantMap& parameters)
{
    if (isAboutSlide(parameters))
        return slideController().stop();
    if (!m_service)
        return;
    m_service->release();
    std::exchange(m_service, nullptr)->deleteLater();
}

void Copilot::TriggerBeautifyReport(const QVariantMap& parameters, const QString& actionKey)
{
    if (isAboutSlide(parameters))
        slideController().reportCurrentResult(actionKey);
    else if (m_service)
        m_service->reportResult(actionKey);
}

int Copilot::TriggerBeautifyRewind(const QVariantMap& parameters)
{
    if (isAboutSlide(parameters)) {
        slideController().rewind();
        return 0;
    }
    return m_service ? m_service->rewindResultPage() : 0;
}
