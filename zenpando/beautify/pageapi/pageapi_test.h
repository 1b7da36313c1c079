// A page API as its page meets it: slots are called by name, and what it tells the page is kept.
#pragma once

#include "host/shell/kmainwindow.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/pageapi/kxsmartbeautifyjsapibase.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/online/standin_test.h"

inline constexpr int PatientMs = 30000;

class HeardPageApi : public KxSmartBeautifyJsApiBase
{
public:
    explicit HeardPageApi(KxWebViewContainer* container)
        : KxSmartBeautifyJsApiBase(container, container)
    {
    }

    void callbackToJS(const QString& function, const QString& text, bool) override { m_told[function].append(text); }

    // Undefined when the slot gives no answer.
    QJsonValue ask(const QByteArray& slot, const QVariantMap& arguments = {})
    {
        KxWebViewJSContext context(arguments, [](const QJsonValue&) {});
        EXPECT_TRUE(QMetaObject::invokeMethod(this, slot, Q_ARG(KxWebViewJSContext&, context))) << slot.data();
        return context.isAnswered() ? context.result() : QJsonValue(QJsonValue::Undefined);
    }

    // What the slot tells its callback.
    QJsonObject askLater(const QByteArray& slot, QVariantMap arguments = {})
    {
        arguments.insert("callback", "later");
        ask(slot, arguments);
        return QJsonDocument::fromJson(await("later").join("").toUtf8()).object();
    }

    // The texts that a function of the page has got since the last time.
    QStringList take(const QString& function) { return m_told.take(function); }
    QStringList await(const QString& function)
    {
        waitUntil([&] { return m_told.contains(function); }, PatientMs);
        return take(function);
    }
    bool hasHeard(const QString& function) const { return m_told.contains(function); }

private:
    QHash<QString, QStringList> m_told;
};

class WithPageApi : public HostFixture
{
protected:
    WithPageApi()
    {
        container.resize(50, 50);
        container.show();
    }

    // In the window, from a file of its own.
    Deck open(const QByteArray& file)
    {
        const QString path = files.filePath(QStringLiteral("deck%1.pptx").arg(++m_opened));
        writeFile(path, file);
        _Presentation* opened = BEAUTIFYDOCUMENT::openPresentationFile(path);
        turn(2);
        return Deck(std::shared_ptr<_Presentation>(opened, [](_Presentation*) {}));
    }

    void closeActiveDocument()
    {
        presentation().setSaved(true);
        window().closeDocument(*window().currentSubWindow());
        turn(2);
    }

    QTemporaryDir files;
    KxWebViewContainer container;
    std::unique_ptr<HeardPageApi> page = std::make_unique<HeardPageApi>(&container);

private:
    int m_opened = 0;
};
