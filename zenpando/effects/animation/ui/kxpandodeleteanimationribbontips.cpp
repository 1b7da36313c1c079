/*
 * Builds a bubble that is offered once, and ties its visibility to a ribbon button and a window.
 * The constructor records the showing in the settings, where wasShown finds it; callers ask that
 * before they construct one. The event filter only hides the bubble and brings it back, while the
 * close button and the link close it.
 */
#include "zenpando/effects/animation/ui/kxpandodeleteanimationribbontips.h"

#include "zenpando/web/utils/browser.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/telemetry.h"

#include "host/runtime/addresses.h"
#include "host/runtime/settings.h"
#include "host/shell/widgets/skinned.h"

#include <QEvent>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>

namespace
{

// Written by the constructor and looked up by wasShown in the same group; if key or group differed
// between them, the bubble would come each time.
const QString shownKey = QStringLiteral("delete animation");

void reportButton(const QString& name)
{
    EventArgs args{{QStringLiteral("btn_name"), name}};
    postTelemetryEvent(QStringLiteral("zq_smartanimation_delete_tipbtn"), args);
}

} // namespace

KxPandoDeleteAnimationRibbonTips::KxPandoDeleteAnimationRibbonTips(QWidget* button, QWidget* window)
    : RibbonBubble(button, window, {265, 68})
{
    auto* caption = new QLabel(tr("There are actually three ways to delete animation,"), this);
    caption->setWordWrap(true);
    auto* look = new QPushButton(tr("click to see"), this);
    look->setFlat(true);
    look->setCursor(Qt::PointingHandCursor);
    look->setStyleSheet(QStringLiteral("QPushButton{border:0px;color:#4281FF;}"));
    connect(look, &QPushButton::clicked, this, &KxPandoDeleteAnimationRibbonTips::onBtnLookClick);
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(scaled(14), scaled(14), scaled(36), scaled(6));
    // The caption takes all spare width and wraps; the link keeps its own size.
    row->addWidget(caption, 1);
    row->addWidget(look);
    // Connected by name and resolved at run time, so the compiler won't notice when the slot is
    // renamed.
    connect(addCloseButton({238, 26}), SIGNAL(clicked()), SLOT(onBtnCloseClick()));

    ovrt::KPluginsSettings settings;
    settings.beginGroup(QString::fromLatin1(getModuleAppTag()));
    // Only the key's presence counts, as wasShown asks with contains: a value of "0" would also
    // keep the bubble away.
    settings.setValue(shownKey, QStringLiteral("1"));
    postEventWithPluginVersion(QStringLiteral("zq_smartanimation_delete_tipshow"));
}

bool KxPandoDeleteAnimationRibbonTips::wasShown()
{
    ovrt::KPluginsSettings settings;
    settings.beginGroup(QString::fromLatin1(getModuleAppTag()));
    return settings.contains(shownKey);
}

void KxPandoDeleteAnimationRibbonTips::showBelowButton()
{
    // Placed anew before each showing, because the button may have moved while the bubble was
    // hidden.
    reposition();
    show();
}

void KxPandoDeleteAnimationRibbonTips::onBtnCloseClick()
{
    reportButton(QStringLiteral("close"));
    close();
}

void KxPandoDeleteAnimationRibbonTips::onBtnLookClick()
{
    const QString page = getDomainUrlWithPath(QStringLiteral("dquarx"), QStringLiteral("/v/8uo3B?_8fd&s=cp"));
    // An address that checkUrl refuses is neither opened nor reported as followed, but the bubble
    // closes all the same.
    if (ovrt::ovsafe::KProcess::checkUrl(page)) {
        openUrlInBrowser(page);
        reportButton(QStringLiteral("link"));
    }
    close();
}

void KxPandoDeleteAnimationRibbonTips::mousePressEvent(QMouseEvent*)
{
    // A press beside the link counts as one on it: the caption doesn't take mouse presses, so they
    // arrive here.
    onBtnLookClick();
}

bool KxPandoDeleteAnimationRibbonTips::eventFilter(QObject* watched, QEvent* event)
{
    switch (event->type()) {
    case QEvent::Hide: // what is hidden isn't closed: it comes back with its button
        hide();
        break;
    case QEvent::WindowDeactivate:
        // Stays visible if the bubble itself took the focus from the window; hidden at that
        // moment, it could not be clicked.
        if (!tookFocus())
            hide();
        break;
    case QEvent::Show:
    case QEvent::WindowActivate:
        // When the window returns, the button may still be out of sight, and then the bubble stays
        // hidden. The button's own Show event needs no such test.
        if (watched == button() || (watched == parentWidget() && button() && button()->isVisible()))
            showBelowButton();
        break;
    default:
        break;
    }
    // Nothing is swallowed here; the base class sees the event after the bubble was hidden or
    // shown.
    return RibbonBubble::eventFilter(watched, event);
}
