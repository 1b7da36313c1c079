// Shows how far long work has come, and lets the user end it.
#pragma once

#include "host/shell/widgets/klitewidget.h"
#include "zenpando/theme/oneclick/toast/themelocker.h"

class KLiteButton;
class KLiteCloseButton;
class KLiteLabel;
class QProgressBar;

class KxPomraProgressDialog : public KLiteDialog
{
    Q_OBJECT

public:
    explicit KxPomraProgressDialog(QWidget* parent);

    void reject() override; // Esc and both buttons: cancels, where that is still possible
    void finish();          // closes it without a word

public slots:
    void setValue(int value);
    void setRange(int minimum, int maximum);
    void setTitleText(const QString& text);
    void setMessageText(const QString& text);

signals:
    void cancel(); // the dialog deletes itself afterwards

protected:
    void closeEvent(QCloseEvent* event) override;
    void forbidCancel();
    int maximum() const;

private:
    KLiteLabel* m_title;
    KLiteLabel* m_message;
    QProgressBar* m_bar;
    KLiteCloseButton* m_close;
    KLiteButton* m_cancel;
    bool m_canCancel = true;
};

// While the fonts of a presentation are replaced. It isn't saved by itself meanwhile.
class KxUnitedFontProgressDialog : public KxPomraProgressDialog
{
    Q_OBJECT

public:
    KxUnitedFontProgressDialog(int pageCount, QWidget* parent, const _Presentation* presentation);

public slots:
    void updateProgress(int halfPages); // each page is recognised, then changed
    void applying();                    // the user can't cancel any more

private:
    slide_theme::ThemeLocker m_locker;
};
