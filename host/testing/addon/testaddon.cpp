// The smallest add-on: one command that opens a page, and the slots that the page calls.
#include "host/shell/kcommand.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/web/kxcommonwebwidget.h"

namespace
{

class GreetingApi : public ovolite::KxCommonJsApi
{
    Q_OBJECT

public:
    using KxCommonJsApi::KxCommonJsApi;

public slots:
    // One call from the page has two effects: the result goes into the context of this call, and a
    // separate message goes out under "news". For the name Ann they are "Hello, Ann" and "Ann was
    // greeted".
    void greet(KxWebViewJSContext& context)
    {
        const QString name = context.getValue(QStringLiteral("name")).toString();
        setResult(context, QVariant(QStringLiteral("Hello, %1").arg(name)));
        callbackToJS(QStringLiteral("news"), QStringLiteral("%1 was greeted").arg(name));
    }
};

class GreetingCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

protected:
    void onTriggered() override
    {
        // The dialog gets a function instead of a finished object, because the api needs the
        // container as its argument.
        const auto makeApi = [](KxWebViewContainer* container, QWidget*) { return new GreetingApi(container); };
        auto* dialog = new ovolite::KxCommonWebDialog(makeApi, mainWindow(), 320, 200, false, true);
        // No pointer to the dialog is kept here, so closing has to delete it.
        dialog->setAttribute(Qt::WA_DeleteOnClose);
        dialog->init(QStringLiteral("qrc:/web/greeting.html"), {}, QStringLiteral("Greeting"));
        dialog->showWindow();
    }
};

// A static object, so its constructor runs as the library is loaded.
const KCommandFactoryItem<GreetingCommand, KxMainWindow> item("GreetingCommand");

} // namespace

// C linkage keeps the name unmangled, so it can be looked up in the loaded library.
extern "C" Q_DECL_EXPORT void unloadModule()
{
    runUnloadFunctions();
}

#include "testaddon.moc"
