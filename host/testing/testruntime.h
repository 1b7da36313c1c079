#pragma once

#include "host/runtime/runtime.h"

#include <QTemporaryDir>

#include <functional>
#include <memory>

class QApplication;

// The application object of the test program: offscreen, made at the first call.
QApplication& testApplication();
void endTestApplication(); // for programs that run no tests

// A runtime with an empty home and an empty installation of its own, gone with the object.
class TestRuntime
{
public:
    TestRuntime();

    QString user(const QString& path = {}) const;    // a path in the user's data folder
    QString install(const QString& path = {}) const; // a path in the installation
    void restart();                                  // as if the program ended and started again

private:
    QTemporaryDir m_folder;
    std::unique_ptr<Runtime> m_runtime;
};

// Runs the event loop until the condition holds; false when it does not within the time.
bool waitUntil(const std::function<bool()>& condition, int ms = 30000);
void runEvents(int ms);

// Gives a new home the service's keys that were made with the tests; making others takes a while.
void layKeys(const QString& home);

void writeFile(const QString& path, const QByteArray& content);
QByteArray readFile(const QString& path);
