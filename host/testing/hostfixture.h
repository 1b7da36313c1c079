// The whole application, started for one test: offscreen, with a home of its own, one main window, a document of
// three slides and the local service. Dialogs take queued answers and never block.
#pragma once

#include "host/testing/testruntime.h"

#include <QMap>

#include <gtest/gtest.h>

class KxMainWindow;
class KxView;
class _Presentation;

// An installation whose only add-on is the small one of the tests, under the name that the application loads.
QString installationWithTestAddOn(const QTemporaryDir& folder);

class HostFixture : public testing::Test
{
protected:
    // The installation is the folder of the program, or one that a test has put together.
    explicit HostFixture(const QString& installation = {});
    ~HostFixture() override;

    KxMainWindow& window() const;
    KxView& view() const;
    _Presentation& presentation() const;

    void turn(int count = 1); // turns of the event loop
    void idle();              // until nothing is under way, 5 s at most

    // Names of the events that were told to the telemetry, in order.
    QStringList events;

private:
    std::unique_ptr<Runtime> m_runtime;
    QTemporaryDir m_folder;
};
