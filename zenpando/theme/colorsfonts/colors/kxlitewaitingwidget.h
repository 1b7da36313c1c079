// Stands in a dialog until its page has loaded: the title, a way out, and a ring that turns.
#pragma once

#include <QTimer>
#include <QWidget>

class KxSpinWaitingWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KxSpinWaitingWidget(QWidget* parent);

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    QTimer m_timer;
    int m_angle = 0; // degrees
};

class KxLiteWaitingWidget : public QWidget
{
    Q_OBJECT

public:
    KxLiteWaitingWidget(QWidget* dialog, const QString& title); // which its button closes

protected:
    void paintEvent(QPaintEvent* event) override;
};
