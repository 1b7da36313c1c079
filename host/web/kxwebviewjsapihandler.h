// What answers a page. A page calls Qt slots by name: "name(KxWebViewJSContext&)" of the most derived class that
// has it; slots of any other form can't be reached. "handler.name" goes to the handler of that name.
#pragma once

#include "host/web/kxwebviewjscontext.h"

#include <QHash>
#include <QObject>
#include <QPointer>

class KxWebViewContainer;

class KxWebViewJSApiHandler : public QObject
{
    Q_OBJECT

public:
    explicit KxWebViewJSApiHandler(QObject* parent = nullptr);
    ~KxWebViewJSApiHandler() override;

    virtual void initHandlers() {}
    void setHandler(const QString& name, KxWebViewJSApiHandler* handler); // becomes a child of this object
    KxWebViewJSApiHandler* findHandler(const QString& name) const;
    bool isHandlersValid() const { return !m_handlers.isEmpty(); }
    QObject* jsObject() const { return m_jsObject ? m_jsObject.data() : parent(); }
    void setJsObject(QObject* object) { m_jsObject = object; }

    // Runs the slot. An unknown name is answered with {"callstatus": "error", "errormsg": "empty interface"}.
    void dispatch(const QString& name, KxWebViewJSContext context);

    static QJsonObject emptyInterface();

protected:
    // May pages call this name, as they wrote it? What is refused is answered like an unknown name.
    virtual bool isOpenToPages(const QString&) const { return true; }

private:
    QHash<QString, QPointer<KxWebViewJSApiHandler>> m_handlers;
    QPointer<QObject> m_jsObject;
};

// Adds the ways to answer later and to send events.
class KxWebViewAsynJSObject : public KxWebViewJSApiHandler
{
    Q_OBJECT

public:
    explicit KxWebViewAsynJSObject(KxWebViewContainer* container, QObject* parent = nullptr);

    virtual void callbackToJS(const QString& function, const QString& text, bool now = true);
    void callbackToJSRaw(const QString& function, const QString& text, bool now = true); // past the virtual
    void publishResult(KxWebViewJSContext context, const QVariant& result);              // late answer on a copy
    KxWebViewContainer* webViewContainer() const;
    QString eventHandler() const { return m_eventHandler; }
    void setEventHandler(const QString& function) { m_eventHandler = function; }

private:
    QPointer<KxWebViewContainer> m_container;
    QString m_eventHandler;
};
