// Holds the content of a popup past the popup's life, so that the same page shows again in the next one.
#pragma once

#include <QPointer>
#include <QTimer>
#include <QWidget>

class KPopupWidget;

class KPomraCommonIndependWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KPomraCommonIndependWidget(QWidget* parent = nullptr);

    void setContentWidget(QWidget* content);
    QWidget* contentWidget() const { return m_content; }
    bool isAttached() const { return m_attached; }
    void attachToPopup(KPopupWidget* popup);
    // Off: the popup and its page outlive the loss of focus to a dialog, and this never deletes itself.
    void setAutoClose(bool autoClose);

public slots:
    void onPopupQuit();
    void onUpdateWidgetSize();

private:
    void expire();

    QPointer<QWidget> m_content;
    QPointer<KPopupWidget> m_popup;
    QTimer m_expiry;
    bool m_attached = false;
    bool m_autoClose = true;
};
