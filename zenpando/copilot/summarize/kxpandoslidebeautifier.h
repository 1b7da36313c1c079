// The document's side of a summary: what the slide says, and the new slide behind it.
#pragma once

#include "zenpando/convert/slide/iconvertctrl.h"
#include "zenpando/document/slides/slidereference.h"

#include <functional>

class _Presentation;

class KxPandoSlideBeautifier : public QObject
{
    Q_OBJECT

public:
    enum Result { RequestFailed = 5, DownloadFailed = 6, RecognizeFailed = 7, ApplyFailed = 8, Applied = 9 };
    using ResultCallback = std::function<void(int code, const QString& taskId)>;
    using RecognizeCallback = std::function<void(const QJsonObject& tree)>; // empty after a failure

    explicit KxPandoSlideBeautifier(QObject* parent);
    ~KxPandoSlideBeautifier() override; // nothing is sent or inserted any more, and nobody is called

    void takeSelection(); // the slide and the only selected shape: they count, wherever the user goes meanwhile
    void recognize();     // what has been found out stays
    void whenRecognized(RecognizeCallback callback); // at once, unless it is under way
    void requestBeautify(const QString& intentionCode, const QJsonObject& tree, ResultCallback callback);
    void cancel(); // as if this object had gone

    // Inserts the file's slide behind the user's, as one step.
    bool apply(const QString& path);

private:
    bool makeCopy();
    void onRecognizeFinished(slide_convert::ErrorCode code);
    void onReply(const QByteArray& body);
    void onDownloaded(const QString& path);
    void finish(int code);                                                         // tells the one who asked, once
    QString makeBody(const QJsonObject& tree, const QString& intentionCode) const; // empty: it can't be encrypted

    SlideReference m_slide;
    int m_shapeId = -1;
    std::unique_ptr<_Presentation> m_copy; // the slide with what counts
    std::unique_ptr<slide_convert::IConvertCtrl> m_conversion;
    bool m_isRecognized = false;
    bool m_isRecognizing = false;
    int m_finishCount = 0; // of two
    slide_convert::ErrorCode m_errors;
    RecognizeCallback m_recognizeCallback;
    ResultCallback m_resultCallback;
    QString m_taskId;
    int m_request = 0; // 0: none
};
