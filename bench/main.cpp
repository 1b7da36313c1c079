// Prints how costs compare with what is unavoidable. Both sides of each ratio are measured in turns in one run, so that
// the machine's speed drops out. The argument names a topic; without one, all are measured.
#include "bench/bench.h"
#include "host/testing/testruntime.h"

#include <QApplication>
#include <QProcess>

#include <cstdio>

int main(int argc, char** argv)
{
    const QByteArrayList asked(argv + 1, argv + argc);
    for (const bench::Rows& topic : bench::allRows()) {
        if (!asked.isEmpty() && asked.first() != topic.name)
            continue;
        if (asked.isEmpty()) {
            // Each in a process of its own: none finds the caches or the memory of another.
            std::printf("%s\n", topic.name);
            std::fflush(stdout);
            QProcess::execute(QString::fromLocal8Bit(argv[0]), {QString::fromLatin1(topic.name)});
            continue;
        }
        testApplication().setProperty("arguments", QString::fromLocal8Bit(asked.join('\n')).split('\n'));
        topic.measure();
        endTestApplication();
    }
    return 0;
}
