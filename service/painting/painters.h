// Slides are painted by the application, so that an offer looks as the applied slide will. A few of its processes stay
// for that; one that dies or hangs is replaced.
#pragma once

#include <QHash>
#include <QImage>
#include <QObject>
#include <QQueue>
#include <QRectF>
#include <QVariant>

#include <functional>

struct PaintedLine {
    QRectF box;   // of its letters, in points
    QString text; // with what ends it: blanks, or a mark where the next begins by itself
    int paragraph = 0;
};
using PaintedLines = QHash<int, QVector<PaintedLine>>;                 // of texts, by shape id
QVector<QRectF> placesOfParagraphs(const QVector<PaintedLine>& lines); // empty for blank ones

struct PaintedSlide {
    QImage picture;
    QHash<int, QRectF> bounds; // by shape id, in points: what texts and tables take when they are laid out
    QVariantMap families;      // by the faces that were asked for: the installed one that shows it
    PaintedLines lines;
};

class Painters : public QObject
{
public:
    using Done = std::function<void(const QVector<PaintedSlide>&)>; // none when the deck can't be painted

    ~Painters() override;

    // `done` is called once, in a later turn of the event loop. `slides`: from 0; none for all.
    void paint(const QByteArray& deck, int width, Done done, const QStringList& faces = {},
               const QVector<int>& slides = {});
    // Work is to be expected: starts the painters now.
    void prepare();

private:
    class Painter;
    struct Job {
        QByteArray deck;
        int width = 0;
        Done done;
        QStringList faces;
        QVector<int> slides;
        bool hasFailedOnce = false;
    };

    Painter* freePainter();
    void handOut();

    QQueue<Job> m_waiting;
    QList<Painter*> m_painters;
};
