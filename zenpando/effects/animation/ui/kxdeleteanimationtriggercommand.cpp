/*
 * Removes animations on a click through the data service, and some seconds later may show a bubble
 * about other ways. createPocketWidget keeps the button in a guarded pointer, because the bubble
 * is anchored to it and it may be gone when the timer fires.
 */
#include "zenpando/effects/animation/ui/kxdeleteanimationtriggercommand.h"

#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/effects/animation/service/ksmartanimationdataservice.h"
#include "zenpando/effects/animation/service/selected_shapes.h"
#include "zenpando/effects/animation/ui/animation_events.h"
#include "zenpando/effects/animation/ui/kxpandodeleteanimationribbontips.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"

#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"

#include <QTimer>

namespace
{
const KCommandFactoryItem<KxDeleteAnimationTriggerCommand, KxMainWindow> item("KxDeleteAnimationTriggerCommand");
constexpr int BubbleDelay = 3000; // ms
} // namespace

QWidget* KxDeleteAnimationTriggerCommand::createPocketWidget(QWidget* parent)
{
    m_button = KTriggerCommand::createPocketWidget(parent);
    return m_button;
}

void KxDeleteAnimationTriggerCommand::update()
{
    KTriggerCommand::update();
    // No selected shapes is fine; a selection that can't be animated disables the command.
    setEnabled(KSmartAnimationDataService::canRemoveAnimation() && (!hasSelectedShapes() || canAnimateSelection()));
}

void KxDeleteAnimationTriggerCommand::onTriggered()
{
    postDeleteClickEvent();
    // The timer is bound to this object and won't fire once it is destroyed.
    QTimer::singleShot(BubbleDelay, this, &KxDeleteAnimationTriggerCommand::onTimer);
    ZenPandoManager::instance()->getSmartAnimationDataService()->removeSmartAnimation(this);
}

void KxDeleteAnimationTriggerCommand::onTimer()
{
    // Tested when the timer fires, not at the click, as a show may have started meanwhile. After
    // two quick clicks, wasShown stops the second bubble.
    if (isPandoPlaying(this) || !m_button || KxPandoDeleteAnimationRibbonTips::wasShown() ||
        !querySwitchByKind(QStringLiteral("smartanimation_delete_bubble"), SwitchKind::SceneRecommend, true))
        return;
    // Only past the tests above, since constructing the bubble already marks it as shown.
    auto* bubble = new KxPandoDeleteAnimationRibbonTips(m_button, mainWindow());
    bubble->showBelowButton();
}
