/*
 * Shows a bubble with an animated picture below a ribbon button and closes it after five seconds.
 * Each showing is counted in the settings, and isWelcome lets callers stop after the third.
 */
#include "zenpando/effects/flashpicture/ui/kxpandoflashpicturetips.h"

#include "zenpando/core/moduleresources.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/telemetry.h"

#include "host/runtime/settings.h"
#include "host/shell/widgets/skinned.h"

#include <QLabel>
#include <QMovie>
#include <QTimer>

namespace
{

constexpr int ShownFor = 5000; // ms
constexpr int MostTimes = 3;
const QString shownKey = QStringLiteral("flash_pic_shown");

// Without an argument it just reads. With 2 stored, timesShown(1) writes and returns 3, after
// which isWelcome finds 3 < 3 false.
int timesShown(int more = 0)
{
    ovrt::KPluginsSettings settings;
    settings.beginGroup(QString::fromLatin1(getModuleAppTag()));
    const int times = settings.value(shownKey, 0).toInt() + more;
    if (more > 0)
        settings.setValue(shownKey, times);
    return times;
}

} // namespace

bool KxPandoFlashPictureTips::isWelcome()
{
    return timesShown() < MostTimes;
}

KxPandoFlashPictureTips::KxPandoFlashPictureTips(QWidget* button, QWidget* window)
    : RibbonBubble(button, window, {208, 186})
{
    auto* caption = new QLabel(tr("flash picture one key beautify"), this);
    caption->setAlignment(Qt::AlignHCenter);
    caption->setWordWrap(true);
    caption->setGeometry(scaled(24), scaled(30), scaled(160), scaled(36));
    auto* picture = new QLabel(this);
    picture->setScaledContents(true);
    picture->setGeometry(scaled(24), scaled(70), scaled(160), scaled(90));
    auto* movie = new QMovie(getModuleResourceDir() + QStringLiteral("/pictures/flashpicturetips.gif"), {}, this);
    picture->setMovie(movie);
    movie->start();
    // Connected by name, so a renamed closeAndIC would fail at run time and not in the build.
    connect(addCloseButton({175, 14}), SIGNAL(clicked()), SLOT(closeAndIC()));
}

void KxPandoFlashPictureTips::showBelowButton()
{
    // Counted before it appears, so a bubble that is closed early counts in full.
    timesShown(1);
    reposition();
    show();
    // The bubble is the timer's context: if it is destroyed earlier, nothing is called.
    QTimer::singleShot(ShownFor, this, &QWidget::close);
    EventArgs args = makeEventArgs({});
    postTelemetryEvent(QStringLiteral("zq_flashdiagram_ribbon_tipshow"), args);
}

// Reports the click on the close button; the timer closes the bubble without coming through here.
void KxPandoFlashPictureTips::closeAndIC()
{
    EventArgs args = makeEventArgs({{QStringLiteral("btn_name"), QStringLiteral("close")}});
    postTelemetryEvent(QStringLiteral("zq_flashdiagram_ribbon_btn"), args);
    close();
}
