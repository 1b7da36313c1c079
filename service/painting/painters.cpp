/*
 * Keeps a few child processes that paint decks, and a queue of jobs for them. paint() queues a job
 * and handOut() passes waiting jobs to free painters; take() writes the request to the process,
 * and read() collects the answer and calls `done`. A process that ends, fails or takes too long
 * goes through leave(), which queues its job again or gives it up. Both read() and leave() call
 * handOut(), as that is when waiting jobs can move on.
 */
#include "service/painting/painters.h"

#include <QCoreApplication>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QProcess>
#include <QTimer>

#include <optional>
#include <utility>

namespace
{

constexpr int mostPainters = 2;
constexpr int longestJob = 60 * 1000; // ms
constexpr int longestRest = 10 * 60 * 1000;
constexpr int mostFaces = 40; // painters read no longer lines

QRectF boxOf(const QJsonValue& one)
{
    return {one["left"].toDouble(), one["top"].toDouble(), one["width"].toDouble(), one["height"].toDouble()};
}

void readBounds(const QJsonValue& slide, PaintedSlide& painted)
{
    for (const QJsonValue one : slide["bounds"].toArray()) {
        painted.bounds.insert(one["id"].toInt(), boxOf(one));
        QVector<PaintedLine>& lines = painted.lines[one["id"].toInt()];
        for (const QJsonValue line : one["lines"].toArray())
            lines.append({boxOf(line), line["text"].toString(), line["paragraph"].toInt()});
    }
}

} // namespace

// Indexed by paragraph number, so gaps are filled: lines of paragraphs 0, 0 and 2 give three
// places, the second empty. A paragraph's box unites those of its lines that aren't blank.
QVector<QRectF> placesOfParagraphs(const QVector<PaintedLine>& lines)
{
    QVector<QRectF> places;
    for (const PaintedLine& line : lines) {
        places.resize(std::max(places.size(), line.paragraph + 1));
        if (!line.text.trimmed().isEmpty())
            places[line.paragraph] |= line.box;
    }
    return places;
}

// One process with at most one job. The single timer limits the job while there is one, and
// otherwise the rest, after which an idle process goes.
class Painters::Painter : public QObject
{
public:
    explicit Painter(Painters& owner)
        : QObject(&owner)
        , m_owner(owner)
    {
        m_patience.setSingleShot(true);
        m_patience.start(longestRest);
        connect(&m_patience, &QTimer::timeout, this, &Painter::leave);
        connect(&m_process, &QProcess::readyReadStandardOutput, this, &Painter::read);
        connect(&m_process, qOverload<int, QProcess::ExitStatus>(&QProcess::finished), this, &Painter::leave);
        // Queued, because a failed start may be reported from within start(), when this painter
        // isn't yet in the owner's list and leave() would do nothing.
        connect(&m_process, &QProcess::errorOccurred, this, &Painter::leave, Qt::QueuedConnection);
        m_process.setStandardErrorFile(QProcess::nullDevice());
        m_process.start(QCoreApplication::applicationDirPath() + "/pando", {"--painter"});
    }

    ~Painter() override
    {
        // Killing ends the process, and waiting reports that; without disconnecting first, leave()
        // would run on a painter that is being destroyed.
        m_process.disconnect(this);
        m_process.kill();
        m_process.waitForFinished();
    }

    bool isFree() const { return !m_job; }

    void take(const Job& job)
    {
        m_job = job;
        m_patience.start(longestJob);
        QJsonArray slides;
        for (const int slide : job.slides)
            slides.append(slide);
        // One line of compact JSON, which holds no line break, then the bare bytes of the deck, as
        // many as "size" says.
        const QJsonObject request{{"size", job.deck.size()},
                                  {"width", job.width},
                                  {"faces", QJsonArray::fromStringList(job.faces.mid(0, mostFaces))},
                                  {"slides", slides}};
        m_process.write(QJsonDocument(request).toJson(QJsonDocument::Compact) + '\n' + job.deck);
    }

private:
    void read()
    {
        // Runs whenever bytes come in, so it may stop and go on later: first until the head line
        // is whole, then until all pictures are there. The head is kept in between, as reading
        // takes it out of the stream.
        if (!m_job || (!m_head && !m_process.canReadLine()))
            return;
        if (!m_head)
            m_head = QJsonDocument::fromJson(m_process.readLine()).object();
        const QJsonArray slides = m_head->value("slides").toArray();
        const QSize size(m_head->value("width").toInt(), m_head->value("height").toInt());
        // Four bytes a pixel, as in the RGB32 pictures below, whose rows need no padding. At 160
        // by 90 that is 57600 for each slide.
        if (m_process.bytesAvailable() < qint64(4) * size.width() * size.height() * slides.size())
            return;

        QVector<PaintedSlide> painted;
        for (const QJsonValue slide : slides) {
            QImage picture(size, QImage::Format_RGB32);
            m_process.read(reinterpret_cast<char*>(picture.bits()), picture.sizeInBytes());
            painted.append({picture, {}, m_head->value("families").toObject().toVariantMap(), {}});
            readBounds(slide, painted.last());
        }
        const Done done = std::exchange(m_job, {})->done;
        m_head.reset();
        // Has to come before handOut(), which may give this painter its next job: take() then sets
        // the shorter limit, which this would overwrite.
        m_patience.start(longestRest);
        m_owner.handOut();
        done(painted);
    }

    // The job gets a second chance: the painter may have died before it came.
    void leave()
    {
        // One death can be reported more than once, as an error and as an end; only the first
        // report finds the painter in the list.
        if (!m_owner.m_painters.removeOne(this))
            return;
        // Not deleted at once, as this is called from signals of its own process and timer.
        deleteLater();
        std::optional<Job> job = std::exchange(m_job, {});
        // The first failure puts the job back at the head of the queue, marked; the second answers
        // it with no slides.
        if (job && !std::exchange(job->hasFailedOnce, true))
            m_owner.m_waiting.prepend(*job);
        else if (job)
            job->done({});
        m_owner.handOut();
    }

    Painters& m_owner;
    QProcess m_process;
    QTimer m_patience;
    std::optional<Job> m_job;
    std::optional<QJsonObject> m_head; // of the answer that is coming in
};

Painters::~Painters()
{
    qDeleteAll(m_painters);
}

void Painters::paint(const QByteArray& deck, int width, Done done, const QStringList& faces, const QVector<int>& slides)
{
    m_waiting.enqueue({deck, width, std::move(done), faces, slides});
    handOut();
}

void Painters::prepare()
{
    while (m_painters.size() < mostPainters)
        m_painters.append(new Painter(*this));
}

// Asks about the first waiting job, so the queue must not be empty. Null when all painters are
// busy and no more may be started.
Painters::Painter* Painters::freePainter()
{
    // A second chance is not wasted on another painter that has died unnoticed.
    if (!m_waiting.head().hasFailedOnce || m_painters.size() == mostPainters)
        for (Painter* painter : qAsConst(m_painters))
            if (painter->isFree())
                return painter;
    if (m_painters.size() == mostPainters)
        return nullptr;
    m_painters.append(new Painter(*this));
    return m_painters.last();
}

void Painters::handOut()
{
    while (!m_waiting.isEmpty()) {
        Painter* painter = freePainter();
        if (!painter)
            return;
        painter->take(m_waiting.dequeue());
    }
}
