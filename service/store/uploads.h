// The object storage: what clients upload, kept for one day.
#pragma once

#include "service/http/routes.h"
#include "service/painting/painters.h"
#include "service/secrets/keys.h"

#include <QCache>
#include <QDeadlineTimer>
#include <QSize>
#include <QString>

#include <optional>

class Uploads
{
public:
    Uploads(const QString& folder, const Keys& keys, Painters& painters);

    std::optional<QByteArray> object(const QString& key) const;
    bool store(const QString& key, const QByteArray& data);
    // Stores under a key of its own that changes with the content.
    std::optional<QString> keep(const QByteArray& data, const QString& name);
    // The picture of a stored slide, for a while; the key that it is fetched by. `slide`: from 1, in a whole deck.
    QString keepPicture(const QString& key, const QImage& picture, const QSize& size, int slide = 0);
    static QString address(const HttpRequest& request, const QString& key);

    void addRoutes(Routes& routes);

private:
    QString pathOf(const QString& key) const;
    void removeExpired() const;
    QByteArray permission(const QString& key, const QByteArray& date) const;

    HttpReply get(const HttpRequest& request);
    HttpReply slidePicture(const QString& key, const QSize& size, int slide);
    HttpReply token(const HttpRequest& request) const;
    HttpReply put(const HttpRequest& request);
    HttpReply uploadDirectly(const HttpRequest& request);

    QString m_folder;
    Keys m_keys;
    Painters& m_painters;
    QCache<QString, QByteArray> m_pictures{64 * 1024 * 1024}; // bytes
    mutable QDeadlineTimer m_nextSweep;
};
