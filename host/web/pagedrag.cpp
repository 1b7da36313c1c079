/*
 * Moves a window in two ways: a page's request hands the move to the window system, while a press
 * inside the named area starts one that the event filter carries out itself. The area comes by
 * signal and replaces the former; until then it is empty and no press grips.
 */
#include "host/web/pagedrag.h"

#include "host/web/kxcommonjsapi.h"

#include <QMouseEvent>
#include <QWidget>
#include <QWindow>

namespace ovolite
{

PageDrag::PageDrag(QWidget& widget, KxCommonJsApi& api)
    : QObject(&api)
    , m_widget(widget)
{
    widget.installEventFilter(this);
    connect(&api, qOverload<>(&KxCommonJsApi::dragWidget), this, [this] {
        if (QWindow* handle = m_widget.window()->windowHandle())
            handle->startSystemMove();
    });
    connect(&api, qOverload<const QRect&>(&KxCommonJsApi::setDragArea), this,
            [this](const QRect& area) { m_area = area; });
}

bool PageDrag::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::MouseButtonPress) {
        const auto* press = static_cast<QMouseEvent*>(event);
        // With the window at (100, 100), a press at (150, 110) keeps (50, 10), and a move to (162,
        // 117) puts the window at (112, 107).
        m_grip = m_area.contains(press->pos()) ? press->globalPos() - m_widget.window()->pos() : QPoint();
    } else if (event->type() == QEvent::MouseMove) {
        const auto* move = static_cast<QMouseEvent*>(event);
        if (!m_grip.isNull() && move->buttons().testFlag(Qt::LeftButton))
            m_widget.window()->move(move->globalPos() - m_grip);
    }
    return QObject::eventFilter(watched, event);
}

} // namespace ovolite
