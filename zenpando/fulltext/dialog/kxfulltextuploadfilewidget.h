// In front of the dialog's page while the document is on its way to the service: how far it is, with a tip that changes
// now and then; or that it has failed, and a button to try again.
#pragma once

#include <QTimer>
#include <QWidget>

class QLabel;
class QProgressBar;
class QStackedLayout;

class KxFullTextUploadFileWidget : public QWidget
{
    Q_OBJECT
public:
    explicit KxFullTextUploadFileWidget(QWidget* parent = nullptr);

    void setProgress(int percent); // past 60 the bar creeps, whatever it is told, until the page comes at 100
    int progress() const;
    void showError();
    bool isShowingError() const;

public slots:
    void showProgressDialog(); // from 0

signals:
    void retry();

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QWidget* makeWaitingView();
    QWidget* makeErrorView();
    void onTimeout();
    void showTip();

    QStackedLayout* m_views;
    QProgressBar* m_bar = nullptr;
    QLabel* m_tipLabel = nullptr;
    QString m_tip;
    QTimer m_tipTimer;
};
