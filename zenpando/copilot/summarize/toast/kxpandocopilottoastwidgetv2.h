// The card: it stands at the lower edge of the slide view, and the rest of the window lies behind a veil. How it ended
// is told by a notice of the host's.
#pragma once

#include "zenpando/copilot/summarize/toast/kxpandocopilottoastbase.h"

class KLiteLabel;
class QStackedLayout;

class KxPandoCopilotToastLoadingPage : public QWidget
{
    Q_OBJECT

public:
    explicit KxPandoCopilotToastLoadingPage(QWidget* parent);

    void setText(const QString& text);
    QSize sizeHint() const override;

signals:
    void sigStopClicked();
    void sigPrivacyClicked();

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    KLiteLabel* m_text;
};

class KxPandoCopilotToastContainer : public QWidget
{
    Q_OBJECT

public:
    explicit KxPandoCopilotToastContainer(QWidget* parent);

    void showLoading(const QString& text);
    QSize sizeHint() const override;

signals:
    void sigStopClicked();
    void sigPrivacyClicked();

private:
    QStackedLayout* m_pages;
    KxPandoCopilotToastLoadingPage* m_loading;
};

class KxPandoCopilotToastWidgetV2 : public KxPandoCopilotToastBase
{
    Q_OBJECT

public:
    KxPandoCopilotToastWidgetV2(QWidget* parent, const QString& spyName);

    void showError(const QString& text, bool canRetry) override;
    void showLoading(const QString& text) override;
    void showSuccess(const QString& text) override;
    void showToast() override;

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void placeContainer();
    void showNotice(const QString& text, int kind, const QString& name, bool canRetry,
                    void (KxPandoCopilotToastWidgetV2::*ended)());

    KxPandoCopilotToastContainer* m_container;
};
