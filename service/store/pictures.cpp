#include "service/store/pictures.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QFile>
#include <QPainter>
#include <QProcess>
#include <QQueue>
#include <QTemporaryDir>

#include <memory>

namespace
{

constexpr int sideLimit = 4096; // pixels
constexpr int mostPainters = 3; // programs at a time
constexpr int quality = 90;

struct Job {
    QByteArray deck;
    std::function<void(const QImage&)> done;
};

QQueue<Job> waiting;
int running = 0;

void paintNext()
{
    if (waiting.isEmpty() || running == mostPainters)
        return;
    const Job job = waiting.dequeue();
    const auto folder = std::make_shared<QTemporaryDir>();
    QFile deck(folder->filePath("deck.pptx"));
    if (!deck.open(QIODevice::WriteOnly) || deck.write(job.deck) != job.deck.size())
        return job.done({});
    deck.close();

    ++running;
    auto* painter = new QProcess(qApp);
    const auto finish = [=] {
        painter->disconnect();
        painter->deleteLater();
        --running;
        job.done(QImage(folder->filePath("slide-1.png")));
        paintNext();
    };
    QObject::connect(painter, qOverload<int, QProcess::ExitStatus>(&QProcess::finished), painter, finish);
    QObject::connect(painter, &QProcess::errorOccurred, painter, [=](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart)
            finish();
    });
    painter->setStandardOutputFile(QProcess::nullDevice());
    painter->start(QCoreApplication::applicationDirPath() + "/pando", {deck.fileName(), "--pictures", folder->path()});
}

} // namespace

QByteArray toJpeg(const QImage& picture, const QSize& size)
{
    if (picture.isNull() || size.isEmpty() || size.width() > sideLimit || size.height() > sideLimit)
        return {};
    QImage out(size, QImage::Format_RGB32);
    out.fill(Qt::white);
    const QImage scaled = picture.convertToFormat(QImage::Format_ARGB32_Premultiplied)
                              .scaled(size, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    QPainter painter(&out);
    painter.drawImage((size.width() - scaled.width()) / 2, (size.height() - scaled.height()) / 2, scaled);
    painter.end();

    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    out.save(&buffer, "JPG", quality);
    return buffer.data();
}

QByteArray toJpeg(const QImage& picture, int width)
{
    return picture.isNull() ? QByteArray() : toJpeg(picture, {width, picture.height() * width / picture.width()});
}

void paintSlide(const QByteArray& deck, std::function<void(const QImage&)> done)
{
    waiting.enqueue({deck, std::move(done)});
    paintNext();
}
