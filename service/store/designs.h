// The designs, diagrams and pictures that the service hands out, as the build has made them.
#pragma once

#include "service/http/routes.h"
#include "service/secrets/keys.h"

#include <QJsonArray>
#include <QString>
#include <QVector>

struct Design {
    int id = 0;
    QString kind;   // "title", "contents", "sectionTitle", "text", "endPage", "diagram", ...
    int items = 0;  // text items or diagram parts; 0 where the kind has none
    QString screen; // "16:9" or "4:3"
    QString look;
    QString variant; // tells designs of one kind apart: of diagrams their style
    QString category; // with the number, names the template that the slide belongs to
    int number = 0;
    int index = 0;        // of the slide within the template
    bool objects = false; // has a place for the user's pictures, tables or charts
    QString file;         // its name changes with the content
    QString thumbnail;
    QByteArray md5;
    qint64 size = 0;
    QJsonArray shapes; // those that take the user's content: {"type", "index", "box"}

    QString slideId() const { return QString("%1%2_%3").arg(category).arg(number).arg(index); }
    QString unitId(const QJsonObject& shape) const
    {
        return QString("%1%2_1*%3*%4")
            .arg(category)
            .arg(number)
            .arg(shape["type"].toString(), shape["index"].toString());
    }
};

class Designs
{
public:
    // False when the folder holds no list of designs.
    bool load(const QString& folder);

    const QVector<Design>& all() const { return m_designs; }
    const Design* byId(int id) const;
    QByteArray contentOf(const Design& design) const;

    // The full address of one of the files, on the host that the request was sent to.
    static QString address(const HttpRequest& request, const QString& file);
    static QJsonObject fileRecord(const HttpRequest& request, const Design& design);

    void addRoutes(Routes& routes, const Keys& keys);

private:
    HttpReply file(const QString& name) const;

    QString m_folder;
    QVector<Design> m_designs;
};
