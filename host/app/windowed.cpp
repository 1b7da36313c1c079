/*
 * Runs the windowed application from start to shutdown and returns the code of its event loop. A
 * script is loaded before the decks are opened, so a mistake in it ends the run with 2 before
 * anything is shown. Work for after the start is queued with zero timers, because it needs the
 * loop that exec turns.
 */
#include "host/app/windowed.h"

#include "host/app/script/scriptplayer.h"
#include "host/runtime/runtime.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

#include <QTimer>

#include <cstdio>

int runWindowed(int& argc, char** argv, const WindowedRun& run)
{
    Runtime runtime;
    KxApplication application(argc, argv);

    ScriptPlayer player;
    if (!run.script.isEmpty()) {
        if (const QString problem = player.load(run.script); !problem.isEmpty()) {
            std::fprintf(stderr, "pando: %s\n", qPrintable(problem));
            return 2;
        }
    }
    const bool opened = application.start(run.decks);
    // Without a script, decks that don't open are no reason to stop; the application goes on.
    if (!opened && !run.script.isEmpty()) {
        std::fprintf(stderr, "pando: %s can't be opened\n", qPrintable(run.decks.join(QStringLiteral(", "))));
        return 1;
    }
    if (run.beautifiesDocument)
        QTimer::singleShot(0, &application, [&application] {
            if (auto* window = qobject_cast<KxMainWindow*>(application.currentMainWindow()))
                commandNamed(*window, QStringLiteral("BeautifyDocument"))->trigger();
        });
    if (!run.script.isEmpty()) {
        QObject::connect(&player, &ScriptPlayer::ended, &application, &QCoreApplication::exit, Qt::QueuedConnection);
        QTimer::singleShot(0, &player, &ScriptPlayer::play);
    }
    const int code = application.exec();
    application.shutDown();
    return code;
}
