// A small bubble below a button of the ribbon. It deletes itself when closed. Derived classes say when it shows; their
// eventFilter() sees the events of the button and of its window.
#pragma once

#include <QPointer>
#include <QWidget>

class RibbonBubble : public QWidget
{
    Q_OBJECT

public:
    RibbonBubble(QWidget* button, QWidget* window, const QSize& size);

protected:
    QWidget* button() const { return m_button; }
    void reposition();
    bool tookFocus() const;                    // the window lost it to this bubble, not to another one
    QWidget* addCloseButton(const QPoint& at); // emits "clicked()"
    // It stays at the button and closes when the user turns away.
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    QPainterPath outline() const; // with its arrow
    QPointer<QWidget> m_button;
};
