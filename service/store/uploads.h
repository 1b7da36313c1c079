// The object storage: what clients upload, kept for one day.
#pragma once

#include "service/http/routes.h"
#include "service/secrets/keys.h"

#include <QSize>
#include <QString>

#include <optional>

class Uploads
{
public:
    Uploads(const QString& folder, const Keys& keys);

    std::optional<QByteArray> object(const QString& key) const;
    bool store(const QString& key, const QByteArray& data);
    // Stores under a key of its own that changes with the content.
    std::optional<QString> keep(const QByteArray& data, const QString& name);
    static QString address(const HttpRequest& request, const QString& key);

    void addRoutes(Routes& routes);

private:
    QString pathOf(const QString& key) const;
    void removeExpired() const;
    QByteArray permission(const QString& key, const QByteArray& date) const;

    HttpReply get(const HttpRequest& request);
    HttpReply slidePicture(const QString& key, const QSize& size);
    HttpReply token(const HttpRequest& request) const;
    HttpReply put(const HttpRequest& request);
    HttpReply uploadDirectly(const HttpRequest& request);

    QString m_folder;
    Keys m_keys;
};
