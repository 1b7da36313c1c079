// Has the main object of a picture cut out: the picture goes to the object storage, and the service works on it there.
// For a day and a half the same picture is answered without asking anybody.
#pragma once

#include "zenpando/online/pictures/kimagecreativecutout.h"
#include "zenpando/online/requests/kxrunnerbase.h"

#include "host/base/result.h"

#include <QImage>
#include <QVector>

class KCoverZr4Assistant;

struct ImgCutoutInfo {
    int width = 0; // of the cut-out picture
    int height = 0;
    int shapeId = -1;
    int time = -1; // of the answer, in seconds since the epoch
    QString effectDirectory;
    QString pictureKey; // changes with the picture's content
};
Q_DECLARE_METATYPE(ImgCutoutInfo)

class KxImageCutoutRunner : public QObject, public KxRunnerTimerControl
{
    Q_OBJECT
public:
    explicit KxImageCutoutRunner(QObject* parent = nullptr);
    ~KxImageCutoutRunner() override; // ends a request under way without a word

    // For one picture and its shape; E_FAIL for any other number, and no signal. A new request replaces the former.
    HRESULT request(const QVector<QImage>& images, const QVector<int>& shapeIds);

    bool stopTimer() override { return m_client.stopTimer(); }
    void startTimer() override { m_client.startTimer(); }

signals:
    // Once, in a later turn. Without success the information is empty.
    void imageCutoutFinished(BEAUTIFYDOCUMENT::RunnerResult result, const ImgCutoutInfo& info);

private:
    void upload(const QByteArray& png);
    void readAnswer(const aicutoutapi::ImageHttpResult& answer);
    void finishLater(BEAUTIFYDOCUMENT::RunnerResult result, const ImgCutoutInfo& info);

    std::unique_ptr<KCoverZr4Assistant> m_uploader;
    aicutoutapi::KImageCreativeCutout m_client;
    ImgCutoutInfo m_info;
    int m_request = 0; // its number
};
