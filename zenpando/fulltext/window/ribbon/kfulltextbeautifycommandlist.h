// The button "Change Skin" and the entries of its menu.
#pragma once

#include "host/shell/kxmultimodecommand.h"

class KFullTextBeautifyCommandList : public KxMultiModeCommand
{
    Q_OBJECT

public:
    KFullTextBeautifyCommandList(KMainWindow* window, QObject* parent);

    void update() override;

public slots:
    void onEntryControlUpdate(bool hide, const QString& key, const QString& detail);

protected:
    void onTriggered() override;

private:
    bool m_isHidden;
};

// An entry. Its user data is the number of the tab that it opens; with any other it does nothing.
class KFullTextBeautifyCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override;

protected:
    void onTriggered() override;
};
