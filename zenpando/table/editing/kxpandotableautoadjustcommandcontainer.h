// The offer to fit a table into the frame that it was dragged to: a round button beside it. The next click takes the
// fit back, the one after that brings it again. It lies on the slide view and follows the table.
#pragma once

#include <QPointer>
#include <QRectF>
#include <QWidget>

class KxPandoTableAutoAdjustLineFrame;
class KxView;
class QToolButton;
class Shape;
class kxPandoTableAutoAdjustPopupWidget;

// What was closed lives until the next turn.
inline bool isShown(const QWidget* widget)
{
    return widget && !widget->isHidden();
}

class KxPandoTableAutoAdjustCommandContainer : public QWidget
{
    Q_OBJECT

public:
    explicit KxPandoTableAutoAdjustCommandContainer(KxView& view);
    ~KxPandoTableAutoAdjustCommandContainer() override;

    enum State { Offered = 0, Applied = 1, TakenBack = 2 };
    void setButtonState(State state);
    void setMantle(bool mantle) { m_mantle = mantle; } // the offer came with frame and bubble
    void setTipsShown(bool shown) { m_tipsShown = shown; }

    // Frames are twips of the page.
    void showAt(const Shape& table, const QRectF& before, const QRectF& target);
    QRectF targetRect() const { return m_target; }
    enum FrameMode { AfterResize = 0, WhileFitting = 1, Hovered = 2 };
    void showLineFrame(const QRectF& frame, FrameMode mode);
    void showTipsBubble();
    void closeTipsBubble();
    void closeUnlessBusy(); // while its own click works, it stays

    void refresh(const Shape& table); // the view or the table has moved

public slots:
    void onTableAdjustBtnClicked();

protected:
    bool event(QEvent* event) override;
    void enterEvent(QEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void placeBeside(const Shape& table);
    void placeBubble();
    void closeLineFrame();

    KxView& m_view;
    QToolButton* m_button;
    QPointer<KxPandoTableAutoAdjustLineFrame> m_frame;
    QPointer<kxPandoTableAutoAdjustPopupWidget> m_bubble;
    QRectF m_target;
    bool m_bubbleEndsHere = false; // else it begins at the button
    State m_state = Offered;
    bool m_busy = false;
    bool m_mantle = false;
    bool m_tipsShown = false;
};
