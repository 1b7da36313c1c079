// Brings the pictures that a content tree describes to the object storage, and writes into the tree where they are.
#pragma once

#include "host/base/threadpool.h"
#include "host/drawing/pictureatom.h"

#include <QImage>
#include <QObject>
#include <QString>
#include <QTimer>
#include <QVector>

#include <memory>

class ZenLayoutZr4Assistant;
class _Slide;

namespace beautify_common_data
{
class Picture;
class Root;
class TreeNodeBase;
} // namespace beautify_common_data

class CompleteCommonDataAttachments : public QObject
{
    Q_OBJECT
public:
    struct UploadPictureInfo {
        int storedSize = 0;   // bytes of the picture in the document
        int uploadedSize = 0; // bytes that were sent
        QString format;
    };

    // Finds the pictures: nodes whose "shape_guid" is the id of a shape on the slide. In other picture nodes it is
    // cleared. The tree must stay as it is until the end.
    CompleteCommonDataAttachments(beautify_common_data::Root& root, _Slide& slide, QObject* parent = nullptr);
    ~CompleteCommonDataAttachments() override; // ends what is under way without a word

    // True when there is something to wait for: then `finish` comes once, in a later turn.
    bool start(int longestWaitMs = 60000);

    int count() const { return int(m_pictures.size()); }
    QVector<UploadPictureInfo> infos() const;

signals:
    // Pictures that could not be brought there have no attachment. In time: false when the rest was given up.
    void finish(bool inTime);

private:
    struct Entry {
        beautify_common_data::Picture* node;
        drawing::PictureAtomPtr atom;
        UploadPictureInfo info;
        QString fileName; // while it is being uploaded
        bool isDone = false;
    };

    void collectPictureShapes(beautify_common_data::TreeNodeBase& node, _Slide& slide);
    void onCompressFinished(int index, const QByteArray& data);
    void upload(Entry& entry, const QByteArray& data);
    void onUploadFileSucceeded(const QString& fileName, const QString& objectKey, const QString& url);
    void giveUpUploads();
    void attach(Entry& entry, const QString& objectKey, const QString& url);
    void finishWhenDone();

    beautify_common_data::Root& m_root;
    std::vector<Entry> m_pictures; // in the order of the tree
    std::unique_ptr<ZenLayoutZr4Assistant> m_uploader;
    QTimer m_limit;
};

// Makes a picture of the document small enough to be sent, beside the UI thread.
class PictureZr4Upload : public KRunnable
{
    Q_OBJECT
public:
    PictureZr4Upload(int index, const drawing::PictureAtomPtr& atom, const QString& format);
    void run() override;

signals:
    void compressFinished(int index, const QByteArray& data); // no data: the picture can't be read

private:
    int m_index;
    drawing::PictureAtomPtr m_atom;
    QString m_format;
};

// Makes a PNG file of a picture, beside the UI thread.
class ExportImageTask : public KRunnable
{
    Q_OBJECT
public:
    explicit ExportImageTask(const QImage& picture);
    void run() override;

signals:
    void exportFinished(const QByteArray& png);

private:
    QImage m_picture;
};
