// Of the add-on library "kpomrabase": requests of the template service, and texts made fit for storing and sending.
#pragma once

#include <QString>
#include <QVariantMap>

class KPomraNetWork;

class IKPomraBase
{
public:
    virtual ~IKPomraBase() = default;

    virtual QString queryArgument(const QString& text) const;          // a piece of an address' query
    virtual QString protect(const QString& text) const;                // for storing
    virtual QString restore(const QString& text) const;                // empty for a foreign text
    virtual bool seal(const QString& json, QVariantMap& sealed) const; // {"data": ...}
};

// What the library's exports answer.
IKPomraBase* pomraBase();
KPomraNetWork* pomraNetWork();
