/*
 * Derives the interface scale from the logical DPI of the current main window's screen, or of the
 * primary one without a window: 96 gives 1.0 and 144 gives 1.5.
 */
#include "host/shell/kquarxstyle.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

#include <QGuiApplication>
#include <QScreen>

namespace
{

// Zero or less lets the screen decide.
double fixedDpi = 0;

} // namespace

double KQUARXStyle::dpi()
{
    if (fixedDpi > 0)
        return fixedDpi;
    const KMainWindow* window = kxApp ? kxApp->currentMainWindow() : nullptr;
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
