/*
 * Shows one add-on feature at a time in a single task pane. open() checks that the feature exists
 * and passes its parameters to the window's task pane container. When the container reports this
 * pane in front, the parameters are read back from a property and showFeature() raises the
 * matching content. Content is made on first showing and kept per command, so a later opening only
 * switches the stack.
 */
#include "host/shell/kxfeaturepanecommand.h"

#include "host/shell/commandrows.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxtaskpanecontainer.h"

#include <QStackedWidget>

static const KCommandFactoryItem<KxFeaturePaneCommand, KxMainWindow> item("KxFeaturePaneCommand");

KxFeaturePaneCommand::KxFeaturePaneCommand(KMainWindow* window, QObject* parent)
    : KxTaskPanePluginCommand(window, parent)
{
}

KCommand* KxFeaturePaneCommand::feature(const QString& target) const
{
    for (const CommandRow& row : commandRows(QStringLiteral("feature")))
        if (row.name == target && mainWindow())
            return commandOf(*mainWindow(), row);
    return nullptr;
}

bool KxFeaturePaneCommand::open(const QVariantMap& parameters)
{
    KxTaskPaneContainer* panes = mainWindow() ? mainWindow()->taskpaneContainer() : nullptr;
    if (!panes || !feature(parameters.value(QStringLiteral("targetid")).toString()))
        return false;
    // A locked container turns away only openings marked autoPop; a call without the flag goes on.
    if (parameters.value(QStringLiteral("autoPop")).toBool() && panes->isLock())
        return false;
    QVariantMap opening = parameters;
    // insert() replaces an invokeMethod the caller may have passed, so the slot name is the same
    // for each opening.
    opening.insert(QStringLiteral("invokeMethod"), QStringLiteral("onOpenTpbyAction"));
    return panes->activateItem(this, opening);
}

// The container tells after each activation that this pane is in front, and then calls the feature.
QWidget* KxFeaturePaneCommand::createExtendedWidget(QWidget* parent)
{
    m_stack = new QStackedWidget(parent);
    // With the stack as context object the connection ends when the stack is deleted.
    connect(mainWindow()->taskpaneContainer(), &KxTaskPaneContainer::activeItemChanged, m_stack,
            [this](KCommand* shown) {
                // The signal also comes for other panes' commands.
                if (shown != this)
                    return;
                const QVariantMap opening = property("KxTaskPaneContainer_activateItem_params").toMap();
                showFeature(opening.value(QStringLiteral("targetid")).toString());
            });
    return m_stack;
}

void KxFeaturePaneCommand::showFeature(const QString& target)
{
    KCommand* command = feature(target);
    if (!command)
        return;
    // The entry is empty for a command seen for the first time, and null again once its widget was
    // deleted; both lead to new content. If none can be made, m_feature and the stack stay with
    // the feature shown before.
    QPointer<QWidget>& content = m_contents[command];
    if (!content) {
        content = command->createExtendedWidget(m_stack);
        if (!content)
            return;
        m_stack->addWidget(content);
    }
    m_feature = command;
    setText(command->text());
    m_stack->setCurrentWidget(content);
}

KCommand* KxFeaturePaneCommand::clone(KMainWindow* window, QObject* parent)
{
    return KCommand::clone(window, parent);
}

QWidget* KxFeaturePaneCommand::widget() const
{
    return m_contents.value(m_feature);
}
