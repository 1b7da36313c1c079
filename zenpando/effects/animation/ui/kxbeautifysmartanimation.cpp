/*
 * Makes the pane's web widget with the list of animations and fits its height to the page. The
 * page speaks through the script interface made in createJsApi, whose signals ask for a height or
 * for closing. The height is either a number from the page or that of the parent; m_fillsParent
 * tells which, and only in the second case does the event filter act on the parent's resizing.
 */
#include "zenpando/effects/animation/ui/kxbeautifysmartanimation.h"

#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/effects/animation/ui/kxsmartanimationjsapi.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/shell/widgets/skinned.h"
#include "host/shell/widgets/waitingwidgets.h"

#include <QEvent>

namespace
{
constexpr double FirstHeight = 145; // until the page knows what it shows
} // namespace

KxBeautifySmartAnimation* ZenPandoManager::getBeautifySmartAnimation()
{
    return service<KxBeautifySmartAnimation>([] { return new KxBeautifySmartAnimation; });
}

IBeautifySmartAnimation* ZenPandoInterface::smartAnimation()
{
    ZenPandoManager* module = ZenPandoManager::instance();
    // Callers get null while there is no module.
    return module ? module->getBeautifySmartAnimation() : nullptr;
}

QWidget* KxBeautifySmartAnimation::createWidget(QWidget* parent)
{
    auto* widget = new KxSmartAnimationWidget(parent);
    const QString url = getDomainUrlWithPath(
        QStringLiteral("pomraclientweb"), QStringLiteral("/pomra-beautifypando/v1/smartanim/#/smartanim/hybridlist"));
    // An empty address goes on as it is; languages are added only to a real one.
    widget->init(url.isEmpty() ? url : withLanguages(url), QStringLiteral("kxbeautify_smart_animation"));
    return widget;
}

KxSmartAnimationWidget::KxSmartAnimationWidget(QWidget* parent)
    : KBeautifyCommmonWebWidget(parent)
{
    setFixedHeight(scaled(FirstHeight));
    // Lets eventFilter see the parent's resizing. It is installed on the parent given here only; a
    // later parent would need its own.
    if (parent)
        parent->installEventFilter(this);
}

ovolite::KxCommonJsApi* KxSmartAnimationWidget::createJsApi()
{
    auto* api = new KxSmartAnimationJsApi(webViewContainer());
    connect(api, &KxSmartAnimationJsApi::setWidgetHeight, this, &KxSmartAnimationWidget::setWidgetHeight);
    // closeWindow is overloaded on both sides, here through the using declaration in the class, so
    // the version without arguments must be picked.
    connect(api, qOverload<>(&KxSmartAnimationJsApi::closeWindow), this,
            qOverload<>(&KxSmartAnimationWidget::closeWindow));
    return api;
}

QWidget* KxSmartAnimationWidget::createWaitingWidget()
{
    return KPluginLoadWidget::createPluginLoadWidget(this);
}

void KxSmartAnimationWidget::showEvent(QShowEvent* event)
{
    KBeautifyCommmonWebWidget::showEvent(event);
    if (!webViewContainer())
        return;
    // Each showing starts again at the first height and stops following the parent until the page
    // asks anew.
    m_fillsParent = false;
    setFixedHeight(scaled(FirstHeight));
}

bool KxSmartAnimationWidget::eventFilter(QObject* watched, QEvent* event)
{
    // Compared with the current parent, since other watched objects can be resized too. The event
    // isn't swallowed: the base class decides.
    if (m_fillsParent && watched == parentWidget() && event->type() == QEvent::Resize)
        setHeight(parentWidget()->height());
    return KBeautifyCommmonWebWidget::eventFilter(watched, event);
}

void KxSmartAnimationWidget::setWidgetHeight(int height)
{
    // -1 under a parent 600 pixels tall gives 600 and follows it from then on; 200 gives
    // scaled(200) and ends the following. Without a parent, -1 becomes 0. The parent's height is
    // already in pixels, so it isn't scaled.
    m_fillsParent = height < 0 && parentWidget();
    setHeight(m_fillsParent ? parentWidget()->height() : scaled(qMax(height, 0)));
}

void KxSmartAnimationWidget::setHeight(int pixels)
{
    setMinimumHeight(pixels);
    setFixedHeight(pixels);
}

void KxSmartAnimationWidget::closeWindow()
{
    // With either ancestor missing, nothing happens. The pane is hidden, not destroyed, so
    // showEvent runs when it returns.
    QWidget* around = parentWidget() ? parentWidget()->parentWidget() : nullptr;
    if (around)
        around->hide();
}
