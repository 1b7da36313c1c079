// The door through which a chat reaches the functions of this module.
#pragma once

#include "host/addons/aibeautifycopilot.h"
#include "zenpando/assistant/core/aibeautifyfunc.h"

#include <map>

class KPomraService;
class KxAiSlideBeautifyController;

class PandoAiBeautifyCopilot : public QObject, public IPandoAiBeautifyCopilot
{
    Q_OBJECT

public:
    PandoAiBeautifyCopilot();
    ~PandoAiBeautifyCopilot() override;

    bool ExecCopilotAction(QObject* receiver, const QString& method, const QVariantMap& parameters) override;
    bool TriggerBeautifyApply(QObject* receiver, const QString& method, const QVariantMap& parameters) override;
    bool TriggerBeautifyChangeImages(QObject* receiver, const QString& method, const QVariantMap& parameters) override;
    bool TriggerBeautifyChangeBatch(QObject* receiver, const QString& method, const QVariantMap& parameters) override;
    bool TriggerBeautifyRetry(const QVariantMap& parameters) override;
    void TriggerBeautifyAbandon(const QVariantMap& parameters) override;
    void TriggerBeautifyStop(const QVariantMap& parameters) override;
    void TriggerBeautifyReport(const QVariantMap& parameters, const QString& actionKey) override;
    int TriggerBeautifyRewind(const QVariantMap& parameters) override;

private:
    // What works for one chat. Both are children of this object.
    struct Chat {
        QPointer<QObject> receiver;
        KPomraService* service = nullptr;              // of the newest call that isn't about one slide
        KxAiSlideBeautifyController* slides = nullptr; // for all calls about one slide; made when first needed
    };

    Chat& chatOf(const QVariantMap& parameters) { return m_chats[parameters.value("chat_sess_id").toString()]; }
    void follow(Chat& chat, QObject* receiver);
    void forgetGoneChats();
    void renewService(Chat& chat, AiBeatifyIntentionCode function);
    KxAiSlideBeautifyController& slideController(Chat& chat);

    std::map<QString, Chat> m_chats; // by "chat_sess_id"
};
