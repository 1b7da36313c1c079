#include "zenpando/effects/mediacover/kxpandomediacovertoast.h"

#include "host/shell/kquarxstyle.h"

#include <QEvent>
#include <QPainter>
#include <QTimer>

namespace
{

constexpr int shownFor = 1500; // ms
constexpr QSizeF leastSize(150, 60);
constexpr double corner = 5;
constexpr double space = 24; // around the text
constexpr double letters = 9;

} // namespace

KxPandoMediaCoverToast::KxPandoMediaCoverToast(const QString& text, const QPoint& middle, QWidget* view,
                                               QWidget* parent)
    : QWidget(parent, Qt::ToolTip | Qt::FramelessWindowHint)
    , m_text(text)
    , m_view(view)
{
    setAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_TranslucentBackground);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setFont(QFont(QStringLiteral("Microsoft YaHei"), int(KQUARXStyle::dpiScaled(letters))));
    const QSize size = KQUARXStyle::dpiScaledSize(leastSize).toSize();
    const int needed = fontMetrics().horizontalAdvance(text) + int(KQUARXStyle::dpiScaled(space));
    setGeometry(0, 0, qMax(size.width(), needed), size.height());
    parent->installEventFilter(this);
    if (view) {
        view->installEventFilter(this);
        move(view->mapToGlobal(middle) - QPoint(width() / 2, height() / 2));
    }
    QTimer::singleShot(shownFor, this, &QWidget::close);
}

bool KxPandoMediaCoverToast::eventFilter(QObject* watched, QEvent* event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::Wheel:
    case QEvent::WindowDeactivate:
        close();
        break;
    case QEvent::WindowActivate:
    case QEvent::Resize:
        if (watched == m_view)
            close();
        break;
    default:
        break;
    }
    return QWidget::eventFilter(watched, event);
}

void KxPandoMediaCoverToast::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::black);
    const double radius = KQUARXStyle::dpiScaled(corner);
    painter.drawRoundedRect(rect(), radius, radius);
    painter.setPen(Qt::white);
    painter.drawText(rect(), Qt::AlignCenter, m_text);
}
