/*
 * Turns texts into six-bit form and back, and connects the network object with the add-ons.
 * protect() encodes the UTF-8 bytes of a text and restore() takes the same steps in reverse;
 * queryArgument() and seal() build on protect(), so an override of it changes them too.
 */
#include "host/addons/kpomrabase.h"

#include "host/addons/kpluginmanager.h"
#include "host/net/kpomranetwork.h"
#include "host/runtime/runtime.h"
#include "host/runtime/sixbit.h"

QString IKPomraBase::queryArgument(const QString& text) const
{
    return QStringLiteral("hdid=") + protect(text);
}

QString IKPomraBase::protect(const QString& text) const
{
    return QString::fromLatin1(encodeSixBit(text.toUtf8()));
}

QString IKPomraBase::restore(const QString& text) const
{
    return QString::fromUtf8(decodeSixBit(text.toLatin1()));
}

bool IKPomraBase::seal(const QString& json, QVariantMap& sealed) const
{
    sealed.insert(QStringLiteral("data"), protect(json));
    return true;
}

IKPomraBase* pomraBase()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<IKPomraBase>() : nullptr;
}

KPomraNetWork* pomraNetWork()
{
    KPomraNetWork* network = KPomraNetWork::instance();
    if (!network)
        return nullptr;
    // Pages may ask for an add-on by name; only those of the installation are ever made ready.
    network->setPluginLoader([](const QString& name, KPomraNetWork::Done done, KPomraNetWork::Progress progress) {
        KPluginManager* manager = KPluginManager::getInstance();
        KPlugin* plugin = manager ? manager->getPlugin(name) : nullptr;
        const bool ready = plugin && plugin->load() == KPlugin::Loaded;
        if (ready && progress)
            progress(1.0);
        done(ready);
    });
    return network;
}
