// Says over the document what the assistant is doing, and lets the user stop it. It does no work itself: its owner
// shows the states and listens. It deletes itself when closed. Meanwhile the rest of the window can't be used.
#pragma once

#include "host/shell/widgets/klitewidget.h"

class KLiteButton;

class KxPandoCopilotToastBase : public KLiteDialog
{
    Q_OBJECT

public:
    KxPandoCopilotToastBase(QWidget* parent, const QString& spyName);
    ~KxPandoCopilotToastBase() override;

    virtual void showError(const QString& text, bool canRetry) = 0;
    virtual void showLoading(const QString& text) = 0;
    virtual void showSuccess(const QString& text) = 0;
    virtual void showToast() = 0; // in its place

signals:
    void sigRetry();
    void sigCancel();   // the user has stopped the work, or an error is done with
    void sigFinished(); // the success has been seen
    void sigPrivacy();  // the page about privacy was opened

public slots:
    void onPrivacyClicked();

protected:
    void showEvent(QShowEvent* event) override;
    void setMainWindowUiEnabled(bool enabled);

private:
    bool m_holdsWindow = false;
};

// One strip above the slide, or a card over the whole window.
KxPandoCopilotToastBase* createCopilotToast(bool cardStyle, QWidget* parent, const QString& spyName);

// The name by which scripts and assistive tools know a widget: below that of its parent.
void setChildSpyName(QWidget* widget, const QString& name);
KLiteButton* makeSpyButton(QWidget* parent, const QString& name);
