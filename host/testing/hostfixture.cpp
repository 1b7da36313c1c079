/*
 * Starts the whole application for a test, with a home folder of its own, and takes it down again.
 * The constructor lays the keys and makes the runtime before the start, then fills the document up
 * to a fixed number of slides. The destructor shuts the application down before it drops the
 * runtime. In between, tests reach the window, view and presentation through accessors and let
 * events run with turn() and idle().
 */
#include "host/testing/hostfixture.h"

#include "host/base/openwork.h"
#include "host/document/application.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kxloggerlite.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/dialogs.h"
#include "host/shell/widgets/kskin.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QJsonDocument>
#include <QJsonObject>

#include <stdexcept>

namespace
{
constexpr int SlidesOfDocument = 3;
} // namespace

// The returned folder can be given to HostFixture as its installation. The manifest lies above the
// folder of the version, so its library path starts with that version.
QString installationWithTestAddOn(const QTemporaryDir& folder)
{
    testApplication(); // knows the folder of the program
    const QByteArray library =
        readFile(QCoreApplication::applicationDirPath() + QStringLiteral("/testing/testaddon.so"));
    const QString addOn = folder.filePath(QStringLiteral("frameworks/addons/zenpando/"));
    writeFile(addOn + QStringLiteral("1.0.0.0/testaddon.so"), library);
    // The digest is taken from the very bytes written above, so the two agree after each build.
    const QJsonObject manifest{
        {"name", "zenpando"},
        {"version", "1.0.0.0"},
        {"library", "1.0.0.0/testaddon.so"},
        {"digest", QString::fromLatin1(QCryptographicHash::hash(library, QCryptographicHash::Sha256).toHex())}};
    writeFile(addOn + QStringLiteral("manifest.json"), QJsonDocument(manifest).toJson());
    return folder.path();
}

HostFixture::HostFixture(const QString& installation)
{
    testApplication();
    const QString home = m_folder.filePath(QStringLiteral("user"));
    layKeys(home);
    m_runtime = std::make_unique<Runtime>(
        Runtime::Options{home, installation.isEmpty() ? QCoreApplication::applicationDirPath() : installation});
    kxApp->skin()->setDark(false); // the application is older than this home: it has read the choice of the real one
    // The sink holds a pointer to this fixture, so the destructor has to replace it.
    KDcInfoC::instance()->setSink([this](const QString& name, const QMap<QString, QString>&) { events.append(name); });
    if (!kxApp->start({}))
        throw std::runtime_error("the application does not start");
    // Adds only what is missing: a document that starts with one slide gets two more.
    while (presentation().slides().count() < SlidesOfDocument)
        presentation().slides().add(0, LayoutObject);
    presentation().slides().item(1)->select();
    turn(2);
}

HostFixture::~HostFixture()
{
    KxLoggerLite::setSink({}); // that of a test which ended early would write to what is gone
    clearDialogAnswers();
    kxApp->shutDown();
    // Removed after the shutdown, so events reported on the way down still find their list.
    KDcInfoC::instance()->setSink({});
    clearDialogAnswers(); // what was asked at the end is no matter of the next test
    m_runtime.reset();
}

KxMainWindow& HostFixture::window() const
{
    // Needs an open main window. It is looked up at each call, so the accessors follow a change of
    // window, while a kept reference does not.
    return *static_cast<KxMainWindow*>(kxApp->currentMainWindow());
}

KxView& HostFixture::view() const
{
    return *window().getActiveView();
}

_Presentation& HostFixture::presentation() const
{
    return *window().activePresentation();
}

void HostFixture::turn(int count)
{
    while (count-- > 0) {
        QCoreApplication::processEvents();
        // Processing events alone can leave objects waiting that were given to deleteLater(), so
        // their deletion is sent by hand.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

void HostFixture::idle()
{
    // Open work comes first; the events after it take care of what its end has posted.
    waitUntil([] { return OpenWork::all().isEmpty(); });
    runEvents(10);
}
