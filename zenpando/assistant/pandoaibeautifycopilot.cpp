/*
 * Directs a chat's calls by their function code: those about one slide go to the chat's slide
 * controller, the others to its service. chatOf() makes an entry in m_chats on first use, and
 * ExecCopilotAction() puts a new service into it. The later calls work on that service and its
 * results, so they depend on an earlier ExecCopilotAction(). Without a service they return false,
 * 0 or nothing.
 */
#include "zenpando/assistant/pandoaibeautifycopilot.h"

#include "host/runtime/kxloggerlite.h"
#include "zenpando/assistant/diagram/zentexttosmartartservice.h"
#include "zenpando/assistant/slide/kxaislidebeautifycontroller.h"
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/core/zenpandomanager.h"

using Code = AiBeatifyIntentionCode;
using Copilot = PandoAiBeautifyCopilot;

namespace
{

Code functionOf(const QVariantMap& parameters)
{
    // A missing or non-numeric code becomes 0, and the cast isn't checked, so the result may be no
    // named value; typeOf() has a default for that.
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
        // For codes that have no function type; KPomraService::createFunc() answers this with
        // null.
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

void Copilot::follow(Chat& chat, QObject* receiver)
{
    // A null receiver doesn't replace a known one, and the same receiver isn't connected twice in
    // a row.
    if (!receiver || chat.receiver == receiver)
        return;
    chat.receiver = receiver;
    // Queued, so that services are deleted from the event loop and not in the middle of the
    // receiver's destruction.
    connect(receiver, &QObject::destroyed, this, &Copilot::forgetGoneChats, Qt::QueuedConnection);
}

void Copilot::forgetGoneChats()
{
    // Goes through all chats, because the signal isn't used to tell which one is meant. The
    // QPointer is null by now. Entries that never had a receiver go as well.
    std::erase_if(m_chats, [](const auto& entry) {
        const Chat& chat = entry.second;
        if (chat.receiver)
            return false;
        delete chat.service;
        delete chat.slides;
        return true;
    });
}

// The former one goes without ending its function: what that has done to the deck stays.
void Copilot::renewService(Chat& chat, Code function)
{
    if (chat.service)
        chat.service->deleteLater(); // the chat may call from inside one of its answers
    // New for each such call, so a diagram service decides its m_source again from the parameters
    // of this call.
    chat.service = function == Code::Diagram ? new ZENTextToSmartArtService(this) : new KPomraService(this);
}

KxAiSlideBeautifyController& Copilot::slideController(Chat& chat)
{
    if (!chat.slides)
        chat.slides = new KxAiSlideBeautifyController(this);
    return *chat.slides;
}

bool Copilot::ExecCopilotAction(QObject* receiver, const QString& method, const QVariantMap& parameters)
{
    const ChatCall call{receiver, method, parameters};
    const Code function = functionOf(parameters);
    // The reference stays valid while other chats are added, since std::map doesn't move its
    // entries.
    Chat& chat = chatOf(parameters);
    follow(chat, receiver);
    if (isAboutSlide(parameters)) {
        slideController(chat).request(call, function == Code::BeautifySlide);
        return true;
    }
    renewService(chat, function);
    // Has no function type, so it goes past request(), for which typeOf() would give -1.
    if (function == Code::DownloadFonts) {
        chat.service->downloadFonts(call);
        return true;
    }
    const bool begins =
        chat.service->request(typeOf(parameters), call, parameters.value(QStringLiteral("third")).toBool());
    // The failure is told through the receiver; the return value still says that the call was
    // taken.
    if (!begins)
        call.tell(CallState::RequestFailed, parameters);
    return true;
}

bool Copilot::TriggerBeautifyApply(QObject* receiver, const QString& method, const QVariantMap& parameters)
{
    Chat& chat = chatOf(parameters);
    if (isAboutSlide(parameters)) {
        slideController(chat).apply({receiver, method, parameters});
        return true;
    }
    // Uses the service as it stands, since a new one would know nothing of the results that the
    // chat is choosing from.
    return chat.service && chat.service->apply(typeOf(parameters), {receiver, method, parameters});
}

bool Copilot::TriggerBeautifyChangeImages(QObject*, const QString&, const QVariantMap& parameters)
{
    if (KPomraService* service = chatOf(parameters).service)
        return service->changeImage();
    KxLoggerLite::writeInfo(QStringLiteral("zenpando"),
                            QStringLiteral("pomraService is null, but TriggerBeautifyChangeImages called."));
    return false;
}

bool Copilot::TriggerBeautifyChangeBatch(QObject* receiver, const QString& method, const QVariantMap& parameters)
{
    ChatCall call{receiver, method, parameters};
    Chat& chat = chatOf(parameters);
    if (isAboutSlide(parameters)) {
        slideController(chat).changeBatch(call);
        return true;
    }
    if (!chat.service)
        return false;
    // Marks the request as one for further results. It goes to the existing service, and the mark
    // is set in the call's own copy of the parameters.
    call.params[QStringLiteral("isTriggerBeautifyChangeBatch")] = true;
    return chat.service->request(typeOf(parameters), call, parameters.value(QStringLiteral("third")).toBool());
}

bool Copilot::TriggerBeautifyRetry(const QVariantMap& parameters)
{
    KPomraService* service = chatOf(parameters).service;
    // Any other key gives false without touching the service.
    return parameters.value(QStringLiteral("key")) == QLatin1String("pomra_retry") && service &&
           service->retry(typeOf(parameters));
}

// Unlike TriggerBeautifyStop(), this keeps the service, so later calls still reach it.
void Copilot::TriggerBeautifyAbandon(const QVariantMap& parameters)
{
    Chat& chat = chatOf(parameters);
    if (isAboutSlide(parameters))
        slideController(chat).abandon();
    else if (chat.service)
        chat.service->abandon();
}

void Copilot::TriggerBeautifyStop(const QVariantMap& parameters)
{
    Chat& chat = chatOf(parameters);
    if (isAboutSlide(parameters))
        return slideController(chat).stop();
    if (!chat.service)
        return;
    chat.service->release();
    // The pointer is null at once, so later calls find no service, while the object itself lives
    // until the event loop runs again, in case it is still on the call stack.
    std::exchange(chat.service, nullptr)->deleteLater();
}

void Copilot::TriggerBeautifyReport(const QVariantMap& parameters, const QString& actionKey)
{
    Chat& chat = chatOf(parameters);
    if (isAboutSlide(parameters))
        slideController(chat).reportCurrentResult(actionKey);
    else if (chat.service)
        chat.service->reportResult(actionKey);
}

int Copilot::TriggerBeautifyRewind(const QVariantMap& parameters)
{
    Chat& chat = chatOf(parameters);
    if (isAboutSlide(parameters)) {
        slideController(chat).rewind();
        // The slide controller's rewind gives no page number here, so the answer is 0 in any case.
        return 0;
    }
    return chat.service ? chat.service->rewindResultPage() : 0;
}
