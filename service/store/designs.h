// The designs, diagrams and pictures that the service hands out, as the build has made them.
#pragma once

#include "service/http/routes.h"
#include "service/package/theme.h"
#include "service/painting/painters.h"
#include "service/secrets/keys.h"
#include "service/store/design.h"
#include "service/store/samplewords.h"
#include "service/store/tailoring.h"

#include <QCache>
#include <QHash>
#include <QImage>
#include <QJsonArray>
#include <QString>
#include <QVector>

#include <atomic>
#include <future>

class Designs
{
public:
    // False when the folder holds no list of designs. The list is long, and is taken apart at the first question.
    bool load(const QString& folder);
    const QString& folder() const { return m_folder; }

    const QVector<Design>& all() const { return m_list.get().designs; }
    void stopReading() { m_isStopped = true; } // of the list, wherever that goes on: the program ends
    const Design* byId(int id) const;
    const Design* byFile(const QString& name) const; // also by the name of a tailored copy
    const Design* bySlideId(const QString& id, const QString& screen) const;
    QByteArray contentOf(const Design& design) const;
    Theme themeOf(const Design& design) const; // that of its look

    // The full address of one of the files, on the host that the request was sent to. Pictures speak its language.
    static QString address(const HttpRequest& request, const QString& file);
    static QJsonObject fileRecord(const HttpRequest& request, const Design& design);
    // By this number a client gets the copy that is made for its slide. A plain copy has that of the design.
    int copyId(const Design& design, const Tailoring& tailoring);

    void addRoutes(Routes& routes, const Keys& keys, Painters& painters);

private:
    struct List {
        QVector<Design> designs;
        QHash<QString, int> byFile;
    };

    List readList(const QByteArray& json) const;
    HttpReply file(const QString& name, Painters& painters);
    HttpReply picture(const QString& name, const QSize& size, bool asPng, Painters& painters);

    std::optional<QJsonObject> recordOf(const HttpRequest& request, int id) const;

    QString m_folder;
    std::shared_future<List> m_list;
    std::atomic<bool> m_isStopped = false;
    std::optional<SampleWords> m_words;
    QCache<QString, QImage> m_painted{100}; // thumbnails that the build has not made
    mutable QHash<QString, Theme> m_themes;
    QHash<int, QString> m_copies; // names of files by their numbers
};
