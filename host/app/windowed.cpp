#include "host/app/windowed.h"

#include "host/app/script/scriptplayer.h"
#include "host/runtime/runtime.h"
#include "host/shell/kxapplication.h"

#include <QTimer>

#include <cstdio>

int runWindowed(int& argc, char** argv, const QStringList& decks, const QString& script)
{
    Runtime runtime;
    KxApplication application(argc, argv);

    ScriptPlayer player;
    if (!script.isEmpty()) {
        if (const QString problem = player.load(script); !problem.isEmpty()) {
            std::fprintf(stderr, "pando: %s\n", qPrintable(problem));
            return 2;
        }
    }
    const bool opened = application.start(decks);
    if (!opened && !script.isEmpty()) {
        std::fprintf(stderr, "pando: %s can't be opened\n", qPrintable(decks.join(QStringLiteral(", "))));
        return 1;
    }
    if (!script.isEmpty()) {
        QObject::connect(&player, &ScriptPlayer::ended, &application, &QCoreApplication::exit, Qt::QueuedConnection);
        QTimer::singleShot(0, &player, &ScriptPlayer::play);
    }
    const int code = application.exec();
    application.shutDown();
    return code;
}
