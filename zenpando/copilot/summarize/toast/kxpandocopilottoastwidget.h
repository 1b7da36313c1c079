// The strip above the slide.
#pragma once

#include "zenpando/copilot/summarize/toast/kxpandocopilottoastbase.h"

#include <QTimer>

class KLiteButton;
class KLiteLabel;
class KxPandoCopilotToastLoadingRing;

// No variable holds the state: the parts are made once, and which of them are hidden tells loading
// from an outcome.
class KxPandoCopilotToastWidget : public KxPandoCopilotToastBase
{
    Q_OBJECT

public:
    KxPandoCopilotToastWidget(QWidget* parent, const QString& spyName);

    void showError(const QString& text, bool canRetry) override;
    void showLoading(const QString& text) override;
    void showSuccess(const QString& text) override;
    void showToast() override;

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    KLiteButton* addButton(const char* name, const QString& icon);
    // The part that error and success share.
    void showOutcome(const QString& text, const QString& icon);
    void stop();

    // Runs after an outcome; loading and Retry stop it.
    QTimer m_autoClose;
    KxPandoCopilotToastLoadingRing* m_ring;
    KLiteLabel* m_icon;
    KLiteLabel* m_text;
    KLiteButton* m_privacy;
    // Shown only while loading; its hidden flag decides what Escape does.
    KLiteButton* m_stop;
    KLiteButton* m_retry;
    KLiteButton* m_close;
};
