/*
 * Turns a call name from a page into a slot call on a handler object. A dotted name is passed down
 * to a registered child handler, a plain one is looked up among the slots of the object's class,
 * and a name that leads nowhere is answered with the "empty interface" error.
 * KxWebViewAsynJSObject adds the way back, sending text to the page through its container.
 */
#include "host/web/kxwebviewjsapihandler.h"

#include "host/web/kxwebviewcontainer.h"

#include <QJsonObject>
#include <QMetaMethod>

namespace
{

// Slots of derived classes have the higher numbers, so the last match is the most derived one.
int slotOf(const QMetaObject& type, const QString& name)
{
    const QByteArray signature = name.toUtf8() + "(KxWebViewJSContext&)";
    // Stops above QObject's own methods, so a page can't reach slots such as deleteLater.
    for (int index = type.methodCount() - 1; index >= QObject::staticMetaObject.methodCount(); --index) {
        const QMetaMethod method = type.method(index);
        if (method.methodType() == QMetaMethod::Slot && method.methodSignature() == signature)
            return index;
    }
    return -1;
}

} // namespace

KxWebViewJSApiHandler::KxWebViewJSApiHandler(QObject* parent)
    : QObject(parent)
{
}

KxWebViewJSApiHandler::~KxWebViewJSApiHandler() = default;

// Takes ownership of the handler. A different former one is deleted in a later turn, as it may be
// running now; null removes the name.
void KxWebViewJSApiHandler::setHandler(const QString& name, KxWebViewJSApiHandler* handler)
{
    if (KxWebViewJSApiHandler* old = findHandler(name); old && old != handler)
        old->deleteLater();
    if (!handler) {
        m_handlers.remove(name);
        return;
    }
    handler->setParent(this);
    m_handlers.insert(name, handler);
}

KxWebViewJSApiHandler* KxWebViewJSApiHandler::findHandler(const QString& name) const
{
    return m_handlers.value(name).data();
}

QJsonObject KxWebViewJSApiHandler::emptyInterface()
{
    return {{QStringLiteral("callstatus"), QStringLiteral("error")},
            {QStringLiteral("errormsg"), QStringLiteral("empty interface")}};
}

void KxWebViewJSApiHandler::dispatch(const QString& name, KxWebViewJSContext context)
{
    if (!isOpenToPages(name)) {
        context.setResult(emptyInterface());
        return;
    }
    // Splits at the last dot: "a.b.c" looks for the handler "a.b" and passes it "c". That handler
    // applies its own isOpenToPages to the rest.
    const int dot = name.lastIndexOf(QLatin1Char('.'));
    if (dot >= 0) {
        if (KxWebViewJSApiHandler* handler = findHandler(name.left(dot)))
            handler->dispatch(name.mid(dot + 1), context);
        else
            context.setResult(emptyInterface());
        return;
    }

    const int index = slotOf(*metaObject(), name);
    if (index < 0) {
        context.setResult(emptyInterface());
        return;
    }
    // The slot may delete this object; nothing of it is touched afterwards.
    metaObject()->method(index).invoke(this, Qt::DirectConnection,
                                       QArgument<KxWebViewJSContext&>("KxWebViewJSContext&", context));
}

KxWebViewAsynJSObject::KxWebViewAsynJSObject(KxWebViewContainer* container, QObject* parent)
    : KxWebViewJSApiHandler(parent)
    , m_container(container)
{
}

KxWebViewContainer* KxWebViewAsynJSObject::webViewContainer() const
{
    return m_container;
}

void KxWebViewAsynJSObject::callbackToJS(const QString& function, const QString& text, bool now)
{
    callbackToJSRaw(function, text, now);
}

void KxWebViewAsynJSObject::callbackToJSRaw(const QString& function, const QString& text, bool now)
{
    // The container may already be gone, since it can die before this object; the text is then
    // dropped.
    if (m_container && !function.isEmpty())
        m_container->callPage(function, text, now);
}

void KxWebViewAsynJSObject::publishResult(KxWebViewJSContext context, const QVariant& result)
{
    context.setResult(QJsonValue::fromVariant(result));
}
