// Commands by class name. Who adds a command class puts one static item beside it.
#pragma once

#include "host/addons/runatload.h"

#include <QObject>
#include <QString>
#include <QStringList>

class KCommand;

class KCommandFactoryItemBase
{
public:
    virtual ~KCommandFactoryItemBase() = default;
    virtual KCommand* create(QObject* hostObject, QObject* parent) const = 0;
};

class KCommandFactory
{
public:
    // A second item under a taken name replaces the first.
    static void registerCommand(const QString& className, const KCommandFactoryItemBase* item);
    static void unregisterCommand(const QString& className);
    static bool isRegistered(const QString& className);
    static QStringList registeredNames();
    // Null for an unknown name and for a host object that the class can't work with.
    static KCommand* createCommand(const QString& className, QObject* hostObject, QObject* parent);
};

// For any host object but a "Window" it makes nothing.
template<class Command, class Window>
class KCommandFactoryItem : public KCommandFactoryItemBase
{
public:
    explicit KCommandFactoryItem(const char* className)
    {
        const QString name = QString::fromLatin1(className);
        runAtLoad([this, name] { KCommandFactory::registerCommand(name, this); },
                  [name] { KCommandFactory::unregisterCommand(name); });
    }

    KCommand* create(QObject* hostObject, QObject* parent) const override
    {
        auto* window = qobject_cast<Window*>(hostObject);
        return window ? new Command(window, parent) : nullptr;
    }
};
