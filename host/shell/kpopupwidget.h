// Popups. When one closes it lets its content go, hidden and without a parent, and never deletes it: the next popup
// shows the same content again.
#pragma once

#include <QMargins>
#include <QPointer>
#include <QWidget>

class KxGalleryCommand;

class KPopupWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KPopupWidget(QWidget* owner);
    ~KPopupWidget() override;

    // Below a button, with what the command makes; null when it makes nothing.
    static KPopupWidget* showCommand(KxGalleryCommand& command, QWidget& button);

    void setContentWidget(QWidget* content);
    QWidget* contentWidget() const { return m_content; }
    void setClosesOnFocusLoss(bool closes) { m_closesOnFocusLoss = closes; }
    void exec(const QPoint& at); // shows it there, moved into the screen; returns at once

    QMargins shadowMargins() const;
    QMargins totalMargins() const;
    static QRect getAvailScreenRect(const QPoint& at);
    QSize getPreferSize() const;
    static QPoint getWidgetGlobalBottomLeftPos(const QWidget& widget);

signals:
    void aboutToDestory(); // spelled so
    void updateContentWidgetSize();
    void aboutToHide();

protected:
    bool event(QEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    void releaseContent();
    void adjust();
    bool isBelowDialog() const; // a modal one

    QPointer<QWidget> m_owner;
    QPointer<QWidget> m_content;
    bool m_closed = false;
    bool m_closesOnFocusLoss = true;
};

class KPopupWidgetEx : public KPopupWidget
{
    Q_OBJECT

public:
    using KPopupWidget::KPopupWidget;
};

class KMenuWidget : public KPopupWidget
{
    Q_OBJECT

public:
    using KPopupWidget::KPopupWidget;
};
