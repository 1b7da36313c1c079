// Plays the presentation that shows what animations look like: as a document of its own, in a slide show. The file is
// kept and fetched anew when the service has another one.
#pragma once

#include <QObject>
#include <QPointer>

class KDownloadTask;

class DemoSlides : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    // In a later turn, or once the file has come. A new call takes the place of the former one. The asker is the page
    // that it is for; when that goes, nothing is played any more.
    void play(const QString& url, const QString& md5, QObject* asker = nullptr);
    void cancel();

signals:
    void failed(); // no file, a damaged one, or an address that isn't safe

private:
    void onDemoDownloadSuccess(); // opens and plays the file
    void fail();

    QString m_path;
    QPointer<QObject> m_asker;
    QPointer<KDownloadTask> m_task;
    QMetaObject::Connection m_askerGone;
};
