// The door through which a chat reaches the functions of this module.
#pragma once

#include "host/addons/aibeautifycopilot.h"
#include "zenpando/assistant/core/aibeautifyfunc.h"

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
    void renewService(AiBeatifyIntentionCode function);

    KxAiSlideBeautifyController& slideController(); // serves all calls about one slide

    KPomraService* m_service = nullptr;              // a child; of the newest call that isn't about one slide
    KxAiSlideBeautifyController* m_slides = nullptr; // a child, made when first needed
};
