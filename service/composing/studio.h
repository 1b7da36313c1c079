// From an uploaded slide and a design to the finished slide and its picture. What the painter finds overflowing is set
// once more, then refused.
#pragma once

#include "service/painting/painters.h"
#include "service/store/designs.h"

#include <QCache>

struct Order {
    QByteArray slide;
    QJsonObject description; // that the slide was read by; empty: it is read from its file
    const Design* design = nullptr;
    int pictureWidth = 960;
    bool denyCrop = false;
    QHash<int, QString> pictureKinds; // by shape id, as far as the client knows them
    QStringList colors;               // in place of the look's
    QHash<int, QByteArray> cutouts;   // by shape id: a PNG in place of its picture
};

struct Work {
    enum Outcome { Done, Refused, Failed } outcome = Failed;
    QString problem;
    QByteArray file;
    QImage picture;
};

class Studio
{
public:
    Studio(const Designs& designs, Painters& painters);

    // `done` is called once, in a later turn of the event loop.
    void compose(const Order& order, std::function<void(const Work&)> done);

private:
    class Job;
    struct Subject {
        QString kind;
        QRectF box; // shares of the picture
        bool isSeeThrough = true;
    };

    const Designs& m_designs;
    Painters& m_painters;
    // The offers for one slide come in a row. By the digest of what was painted or looked at.
    QCache<QByteArray, PaintedSlide> m_bareSlides{16};
    QCache<QByteArray, Subject> m_subjects{256};
};
