/*
 * Shows an add-on's animation widget in a task pane and keeps the command's state in step with it.
 * trigger() opens or closes the pane, and createExtendedWidget() builds it around the widget that
 * the add-on supplies. When the pane is hidden, its event handler queues hiddenByContent(), and
 * close() then decides whether the command has to be deactivated.
 */
#include "host/shell/animationpane.h"

#include "host/addons/aibeautifytool.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxtaskpanecontainer.h"

#include <QEvent>
#include <QVBoxLayout>

static const KCommandFactoryItem<KxAnimationPaneCommand, KxMainWindow> item("KxAnimationPaneCommand");

namespace
{

IBeautifySmartAnimation* offeredAnimations()
{
    IPandoAiBeautifyTool* tool = presentationTool();
    return tool ? tool->smartAnimation() : nullptr;
}

} // namespace

AnimationPane::AnimationPane(QWidget* parent)
    : QWidget(parent)
{
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
}

// Another pane that comes to the front hides it, too. That is over in the next turn.
bool AnimationPane::event(QEvent* event)
{
    // Queued, so that close() sees the state after the switch: by then a pane that merely gave way
    // to another is no longer the activated one.
    if (event->type() == QEvent::HideToParent)
        QMetaObject::invokeMethod(this, &AnimationPane::hiddenByContent, Qt::QueuedConnection);
    return QWidget::event(event);
}

void KxAnimationPaneCommand::update()
{
    const KMainWindow* window = mainWindow();
    const KxTaskPaneContainer* panes = window ? window->taskpaneContainer() : nullptr;
    setEnabled(window && window->activePresentation() && offeredAnimations());
    setChecked(panes && panes->isActivated(this));
}

void KxAnimationPaneCommand::trigger()
{
    KxTaskPaneContainer* panes = mainWindow() ? mainWindow()->taskpaneContainer() : nullptr;
    // Closing is tried first and does not ask for the add-on's animations, so an open pane can be
    // closed even when they are no longer offered.
    if (panes && panes->isActivated(this))
        panes->deactivate(this);
    else if (offeredAnimations())
        KxTaskPaneCommand::trigger();
    update();
}

QWidget* KxAnimationPaneCommand::createExtendedWidget(QWidget* parent)
{
    IBeautifySmartAnimation* animations = offeredAnimations();
    if (!animations)
        return nullptr;
    auto* pane = new AnimationPane(parent);
    auto* place = new QWidget(pane);
    pane->layout()->addWidget(place);
    QWidget* content = animations->createWidget(place);
    auto* layout = new QVBoxLayout(place);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(content, 0, Qt::AlignTop);
    layout->setSizeConstraint(QLayout::SetNoConstraint); // the content takes its height from the place
    // With the command as context, the connection ends when either the command or the pane goes,
    // so neither pointer is used after its object.
    connect(pane, &AnimationPane::hiddenByContent, this, [this, pane] { close(*pane); });
    return pane;
}

void KxAnimationPaneCommand::close(AnimationPane& pane)
{
    KxTaskPaneContainer* panes = mainWindow() ? mainWindow()->taskpaneContainer() : nullptr;
    // Nothing is to be done when another pane has taken over or when this one has been shown again
    // since the signal was queued.
    if (!panes || !panes->isActivated(this) || !pane.isHidden())
        return;
    panes->deactivate(this);
    pane.show(); // the next time that the panes are shown
    update();
}
