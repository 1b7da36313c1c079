// Of the add-on library "kpomracorelite": the account, delivered parameters, archives.
#pragma once

#include "host/addons/kpomraaccount.h"

#include <QJsonObject>
#include <QStringList>

class IKPomraCoreLite
{
public:
    virtual ~IKPomraCoreLite() = default;

    virtual KPomraAccount* account() const { return pomraAccount(); }
    virtual bool isReady() const { return true; }
    virtual QJsonObject parameters(int group, int id) const; // group 60; empty for an unknown id
    // Unpacks below the folder. An archive with an entry that would leave it, or a link, is refused whole.
    virtual bool unzip(const QString& file, const QString& folder, QStringList* files = nullptr) const;
};

IKPomraCoreLite* pomraCoreLite();
