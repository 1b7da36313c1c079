// The application's own commands. Each is a row of one table: what it does, and when it can.
#pragma once

#include "host/shell/kcommand.h"

#include <functional>

class KxMainWindow;
class _Presentation;

class KxHostCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    struct Action {
        const char* name; // its class is called "KxHostCommand.(name)"
        std::function<void(KxMainWindow&)> run;
        std::function<bool(KxMainWindow&)> isEnabled; // none: always
        std::function<bool(KxMainWindow&)> isChecked; // none: never
    };

    KxHostCommand(KxMainWindow& window, QObject* parent, const Action& action);
    void update() override;

protected:
    void onTriggered() override;

private:
    const Action& m_action;
};

void installShortcuts(KxMainWindow& window);
// The window's command of that name, also one of ours that has no button. Null when there is none.
KCommand* commandNamed(KxMainWindow& window, const QString& name);

// Asks for a name when there is none yet. False when the user gave up or saving failed, which he has then been told.
bool saveDocument(_Presentation& presentation, KxMainWindow* window);
bool saveDocumentAs(_Presentation& presentation, KxMainWindow* window);
// A file that is open already only comes to the front: two copies would overwrite each other.
bool openDocument(const QString& path, KxMainWindow& window);
