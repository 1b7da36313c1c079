// The designs, diagrams and pictures that the service hands out, as the build has made them.
#pragma once

#include "service/http/routes.h"
#include "service/secrets/keys.h"
#include "service/store/design.h"

#include <QHash>
#include <QJsonArray>
#include <QString>
#include <QVector>

class Designs
{
public:
    // False when the folder holds no list of designs.
    bool load(const QString& folder);

    const QVector<Design>& all() const { return m_designs; }
    const Design* byId(int id) const;
    const Design* byFile(const QString& name) const; // also by the name of a tailored copy
    QByteArray contentOf(const Design& design) const;

    // The full address of one of the files, on the host that the request was sent to.
    static QString address(const HttpRequest& request, const QString& file);
    static QJsonObject fileRecord(const HttpRequest& request, const Design& design);

    void addRoutes(Routes& routes, const Keys& keys);

private:
    HttpReply file(const QString& name) const;

    QString m_folder;
    QVector<Design> m_designs;
    QHash<QString, const Design*> m_byFile;
};
