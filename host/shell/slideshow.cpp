#include "host/shell/slideshow.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/shell/kxapplication.h"
#include "host/shell/pagepicture.h"

#include <QKeyEvent>
#include <QPainter>

namespace
{

QList<SlideShow*>& shows()
{
    static QList<SlideShow*> all;
    return all;
}

} // namespace

SlideShow::SlideShow(_Presentation& presentation)
    : m_presentation(presentation)
    , m_number(presentation.selection().currentSlide()->index())
{
    setAttribute(Qt::WA_DeleteOnClose);
    setCursor(Qt::BlankCursor);
}

SlideShow* SlideShow::start(_Presentation& presentation)
{
    if (!presentation.selection().currentSlide() || presentation.slideShowState() == 1 ||
        !presentation.transactionTool().readyForUser())
        return nullptr;
    auto* show = new SlideShow(presentation);
    shows().append(show);
    presentation.setSlideShowState(1);
    kxApp->requestCommandUpdate();
    show->showFullScreen();
    show->activateWindow();
    return show;
}

SlideShow* SlideShow::running(const _Presentation& presentation)
{
    for (SlideShow* show : qAsConst(shows()))
        if (&show->m_presentation == &presentation)
            return show;
    return nullptr;
}

void SlideShow::end()
{
    close();
}

void SlideShow::closeEvent(QCloseEvent* event)
{
    if (!shows().removeOne(this)) {
        QWidget::closeEvent(event);
        return;
    }
    m_presentation.setSlideShowState(0);
    hide();
    if (!m_presentation.isClosed()) {
        if (_Slide* last = m_presentation.slides().item(m_number))
            last->select();
        m_presentation.notices().sendNotify(NotifySlideShowEnded);
    }
    kxApp->requestCommandUpdate();
    QWidget::closeEvent(event);
}

void SlideShow::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    _Slide* slide = m_presentation.isClosed() ? nullptr : m_presentation.slides().item(m_number);
    if (!slide)
        return;
    const QSizeF page(m_presentation.pageSetup().width(), m_presentation.pageSetup().height());
    const QSize size = page.scaled(this->size(), Qt::KeepAspectRatio).toSize();
    drawPage(painter, QRect(QPoint((width() - size.width()) / 2, (height() - size.height()) / 2), size), *slide);
}

void SlideShow::go(int from, int direction)
{
    int number = from + direction;
    const int count = m_presentation.slides().count();
    while (number >= 1 && number <= count && m_presentation.slides().item(number)->transition().hidden == -1)
        number += direction;
    if (number > count) {
        end();
        return;
    }
    if (number >= 1)
        m_number = number;
    update();
}

void SlideShow::keyPressEvent(QKeyEvent* event)
{
    switch (event->key()) {
    case Qt::Key_Escape:
        return end();
    case Qt::Key_Left:
    case Qt::Key_Up:
    case Qt::Key_PageUp:
    case Qt::Key_Backspace:
        return go(m_number, -1);
    case Qt::Key_Home:
        return go(0, 1);
    case Qt::Key_End:
        return go(m_presentation.slides().count() + 1, -1);
    case Qt::Key_Right:
    case Qt::Key_Down:
    case Qt::Key_PageDown:
    case Qt::Key_Space:
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return go(m_number, 1);
    default:
        break; // who only reaches for another window or the volume stays on the slide
    }
}

void SlideShow::mousePressEvent(QMouseEvent* event)
{
    go(m_number, event->button() == Qt::RightButton ? -1 : 1);
}

void SlideShow::wheelEvent(QWheelEvent* event)
{
    if (event->angleDelta().y() != 0)
        go(m_number, event->angleDelta().y() < 0 ? 1 : -1);
}
