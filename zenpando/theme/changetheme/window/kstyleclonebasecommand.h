// The two ways to a theme from a presentation of the user's own: "From file" in the menu of "More Theme", and the
// button "Style Clone", whose text, tip and icon the server can set. Both need the user signed in.
#pragma once

#include "host/shell/kcommand.h"

class KStyleCloneBaseCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    KStyleCloneBaseCommand(KMainWindow* window, QObject* parent);

    virtual QString entrance() const { return QStringLiteral("designribbon_file"); }

protected:
    void onTriggered() override;

private:
    void postClick() const;
};

class KPandoConvertTemplateFromFileCommand : public KStyleCloneBaseCommand
{
    Q_OBJECT

public:
    KPandoConvertTemplateFromFileCommand(KMainWindow* window, QObject* parent);

    QString entrance() const override { return QStringLiteral("designfile"); }
    void update() override;

private:
    void configButtonByFpc();
    void applyServerIcon();
};
