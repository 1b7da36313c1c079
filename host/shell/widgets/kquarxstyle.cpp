/*
 * Gives the factor by which 96-dpi sizes grow, asked anew at each call, so that it follows the
 * current window to another screen.
 */
#include "host/shell/widgets/kquarxstyle.h"

#include "host/shell/widgets/currentwindow.h"

#include <QGuiApplication>
#include <QScreen>
#include <QWidget>

namespace
{

double fixedDpi = 0;

} // namespace

double KQUARXStyle::dpi()
{
    // A positive test value wins over the screen; 144 dots an inch would give 1.5.
    if (fixedDpi > 0)
        return fixedDpi;
    const QWidget* window = currentWindow();
    const QScreen* screen = window ? window->screen() : QGuiApplication::primaryScreen();
    return screen ? screen->logicalDotsPerInch() / 96.0 : 1.0;
}

QRectF KQUARXStyle::dpiScaledRect(const QRectF& rect)
{
    return {rect.topLeft() * dpi(), rect.size() * dpi()};
}

int KQUARXStyle::pixelMetric(int)
{
    return 0;
}

void KQUARXStyle::setDpiForTests(double dpi)
{
    fixedDpi = dpi;
}
