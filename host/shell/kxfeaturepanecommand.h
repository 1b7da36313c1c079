// The pane of features that add-ons bring. Each is a row of the place "feature" in "commands.json": its command makes
// the content, which is kept, and is told of each opening by its slot onOpenTpbyAction(QVariantMap), if it has one.
#pragma once

#include "host/shell/kcommand.h"

#include <QVariantMap>

class QStackedWidget;

class KxFeaturePaneCommand : public KxTaskPanePluginCommand
{
    Q_OBJECT

public:
    explicit KxFeaturePaneCommand(KMainWindow* window, QObject* parent = nullptr);

    KCommand* feature(const QString& target) const; // null for an unknown one
    // Shows the feature that "targetid" names. False without one, and for "autoPop" while another pane is locked.
    bool open(const QVariantMap& parameters);

    KCommand* targetCommand() const override { return m_feature; } // the feature in front
    QWidget* createExtendedWidget(QWidget* parent) override;
    KCommand* clone(KMainWindow* window, QObject* parent) override;
    Q_INVOKABLE QWidget* widget() const; // of the feature in front

private:
    void showFeature(const QString& target);

    QPointer<QStackedWidget> m_stack;
    QPointer<KCommand> m_feature;
    QHash<KCommand*, QPointer<QWidget>> m_contents;
};
