/*
 * Holds the state of a slide's conversion: the tree, the compressor and the helper objects of the
 * two jobs. Callers begin with recognizer() or upload() and wait for the signals; the tree can be
 * read earlier but may still be the default one, without a file address.
 */
#pragma once

#include "zenpando/beautify/singleslide/ktimespan.h"
#include "zenpando/convert/slide/iconvertctrl.h"
#include "zenpando/convert/slide/iconverter.h"
#include "zenpando/convert/slide/slidecompressor.h"
#include "zenpando/document/slides/slidereference.h"

#include "host/base/openwork.h"

#include <optional>

namespace slide_convert
{

class UploadAsPptx;

class SequentialConvertCtrl : public IConvertCtrl
{
    Q_OBJECT

public:
    explicit SequentialConvertCtrl(ModelType type);
    ~SequentialConvertCtrl() override;

    ErrorCode recognizer(const ConvertParams& params) override;
    void upload(const ConvertParams& params, bool keepsStandardLayouts) override;
    // Still owned by the controller, so the pointer mustn't be used once that is gone.
    IDecompress* decompressor() override { return &m_compressor; }
    RootPtr dataRoot() const override { return m_root; }

    // For reports. Times are milliseconds since the epoch, 0 before the step.
    KTimeSpan compressTimeSpan() const { return m_compressTime; } // of the first copy
    qint64 recognizeStartTime() const { return m_recognizeStartTime; }
    qint64 uploadStartTime() const { return m_uploadStartTime; }
    int uploadFileSize() const { return m_uploadFileSize; }

protected:
    bool event(QEvent* event) override;

private:
    // They may be sending the signal that ends them.
    struct DeleteLater {
        void operator()(QObject* object) const
        {
            // The object lives on until the event loop deletes it, and what it sends until then
            // must not reach the controller.
            object->disconnect();
            object->deleteLater();
        }
    };
    template<typename Object>
    using Later = std::unique_ptr<Object, DeleteLater>;

    struct Request { // it stands for the slide itself, wherever that moves meanwhile
        SlideReference slide;
        bool keepsStandardLayouts = false;
    };

    void onIdentifyFinished(bool isUsable);
    void onIdle();
    void uploadSlide(const Request& request);
    void onUploadFinished(bool isUploaded, const QString& url);
    // The index is only for the log, where -1 stands for a caller that doesn't give one.
    void onException(const ConvertException& exception, int slideIndex = -1) const;
    void finishRecognition(ErrorCode code);
    void finishUpload();

    const ModelType m_modelType;
    SlideCompressor m_compressor;
    SlideReference m_recognized;
    Later<IConverter> m_converter;
    Later<UploadAsPptx> m_uploader;
    std::optional<Request> m_pending; // until the application is idle
    // Filled while its job runs and emptied just before the job's signal.
    std::optional<OpenWork> m_recognizing;
    std::optional<OpenWork> m_uploading;
    RootPtr m_root;
    // The flags of both jobs: a failed recognition stays in it through later uploads, until
    // recognizer() starts again.
    ErrorCode m_errorCode;
    // Emptied when uploadSlide() starts and filled only by an upload that succeeds.
    QString m_fileUrl;
    KTimeSpan m_compressTime;
    qint64 m_recognizeStartTime = 0;
    qint64 m_uploadStartTime = 0;
    int m_uploadFileSize = 0;
};

std::unique_ptr<SequentialConvertCtrl> createSequentialConvertCtrl(ModelType type = getSlideConvertModelType());

} // namespace slide_convert
