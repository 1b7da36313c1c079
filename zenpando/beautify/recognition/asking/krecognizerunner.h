// One request to a classifier: pictures of pages and their encrypted description. The pictures go inside the request,
// or to the object storage beforehand. Slides count from 1.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include "host/base/openwork.h"

#include <QImage>
#include <QJsonArray>
#include <QVector>

#include <optional>
#include <vector>

class SlideBase;
class ZenRecognizeZr4Assistant;
class _Presentation;

namespace beautify_ai_recognize
{

constexpr QSize recognizeImageSize(480, 288);

enum class UploadType { ObjectStorage = 0, Multipart = 1 };
UploadType readUploadType(); // as the configuration wants it

enum class Classifier { Merge = 0, Outline = 1, ThemeShapes = 2, ThemeLayouts = 3, PageShapes = 4 };

class KRecognizeRunner : public KxRunnerBase
{
    Q_OBJECT

public:
    // The app source is 0, 1 or 2.
    KRecognizeRunner(QObject* parent, int appSource, UploadType uploadType, int timeoutMs, const QSize& imageSize);
    ~KRecognizeRunner() override;

    // Paints, delivers and asks. For ThemeLayouts the first master and its layouts stand in place of the slides.
    void recognizeSlides(const QString& name, QNetworkAccessManager* manager, _Presentation* presentation,
                         const std::vector<int>& slides, const QString& requestId, Classifier kind = Classifier::Merge);

    // The same in two steps, each with a runner of its own. After false nothing follows. A failed upload ends in
    // `done`.
    bool uploadSlideImages(const QString& name, _Presentation* presentation, const std::vector<int>& slides);
    bool recognizeUploaded(const QString& name, QNetworkAccessManager* manager, _Presentation* presentation,
                           const QVector<QString>& objectKeys, const std::vector<int>& slides);

    QString url() const;

signals:
    void uploadFinish(QVector<QString> objectKeys); // in the order of the slides

protected:
    struct Question {
        QString name;
        QPointer<QNetworkAccessManager> manager;
        QString requestId;
        Classifier kind = Classifier::Merge;
        QJsonArray pages;
        int slideCount = 0;
    };
    bool deliver(const std::vector<QImage>& images); // and then asks; false when that can't be begun
    void prepareRequest(QNetworkRequest& request) override;

    Question m_question;

private:
    bool describe(_Presentation& presentation, const std::vector<SlideBase*>& pages);
    bool exportSlideImages(const std::vector<SlideBase*>& pages);
    void onExportImageFinished(int position, const QByteArray& png);
    void onUploadFileFinished(bool hasFailed, const QStringList& keys);
    QJsonObject buildSlideBody() const;
    QJsonObject sealedFields(const QJsonObject& payload) const;
    void postJson(const QStringList& objectKeys);
    void postMultipart();
    void post(const QByteArray& contentType, const QByteArray& body);

    const int m_appSource;
    UploadType m_uploadType;
    const int m_timeoutMs;
    const QSize m_imageSize;
    bool m_sendsAfterUpload = true;
    QVector<QByteArray> m_images;
    int m_exportedImages = 0;
    QByteArray m_contentType;
    std::unique_ptr<ZenRecognizeZr4Assistant> m_uploader;
    std::optional<OpenWork> m_encoding;
};

} // namespace beautify_ai_recognize
