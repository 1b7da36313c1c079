/*
 * Picking works on a still: the screen is grabbed first, the grab is shown over that whole screen
 * in a modal dialog, and the pixel under the press is read from it. The screen is the one with the
 * parent's window, so the result is an invalid colour without a parent or before its window has a
 * native handle.
 */
#include "host/shell/widgets/screencolor.h"

#include <QDialog>
#include <QMouseEvent>
#include <QPainter>
#include <QScreen>
#include <QWindow>

namespace
{

// Shows the screen as it was, and waits for a click on it.
class ScreenPicture : public QDialog
{
public:
    ScreenPicture(const QPixmap& picture, QWidget* parent)
        : QDialog(parent, Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint)
        , m_picture(picture)
    {
        setCursor(Qt::CrossCursor);
    }

    QColor color() const { return m_color; }

protected:
    void paintEvent(QPaintEvent*) override { QPainter(this).drawPixmap(rect(), m_picture); }
    void mousePressEvent(QMouseEvent* event) override
    {
        // The event counts in logical pixels, the image in device pixels: at a ratio of 2, a press
        // at (100, 50) reads pixel (200, 100).
        m_color = m_picture.toImage().pixelColor((event->localPos() * m_picture.devicePixelRatio()).toPoint());
        accept();
    }

private:
    QPixmap m_picture;
    QColor m_color;
};

} // namespace

QColor pickScreenColor(QWidget* parent)
{
    const QWindow* window = parent ? parent->window()->windowHandle() : nullptr;
    QScreen* screen = window ? window->screen() : nullptr;
    const QPixmap picture = screen ? screen->grabWindow(0) : QPixmap();
    if (picture.isNull())
        return {};
    ScreenPicture dialog(picture, parent);
    dialog.setGeometry(screen->geometry());
    dialog.exec();
    return dialog.color();
}
