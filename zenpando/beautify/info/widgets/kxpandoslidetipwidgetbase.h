// The base of small tips and toasts above the slide view. Their eventFilter() sees the events of their parent and of
// that view.
#pragma once

#include <QPointer>
#include <QWidget>

class IKView;
class KxView;

class KxPandoSlideTipWidgetBase : public QWidget
{
    Q_OBJECT

public:
    explicit KxPandoSlideTipWidgetBase(QWidget* parent);

    KxView* slideView() const; // of the parent's main window; null without one, and when it has gone

    // In pixels of the view; the slide's place counts from 0. False leaves the rectangle as it was.
    static bool slideRectInView(const IKView* view, int position, QRect* rectangle);

private:
    QPointer<KxView> m_slideView;
};
