// Says over the slide that long work is under way, with a button that stops it; after a failure with "Retry" and
// "Cancel". Modal, since the document is being changed. The buttons only tell: whoever made it shows and closes it.
#pragma once

#include "host/shell/widgets/klitewidget.h"

#include <QTimer>

class KLiteButton;
class KLiteLabel;
class KxView;

class KLoadingToast : public KLiteDialog
{
    Q_OBJECT

public:
    KLoadingToast(const QString& text, const QString& failure, KxView* view);

    void showLoading();
    void showFailure();

signals:
    void sigStopClicked();
    void sigCancelClicked();
    void sigRetryClicked();

protected:
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    KLiteButton* addButton(const char* text, void (KLoadingToast::*clicked)());
    void showState(bool failed);

    QPointer<KxView> m_view;
    QString m_text;
    QString m_failure;
    KLiteLabel* m_label;
    KLiteButton* m_stop;
    KLiteButton* m_retry;
    KLiteButton* m_cancel;
    QTimer m_turn;
    int m_angle = 0;
    bool m_failed = false;
};
