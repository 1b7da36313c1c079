// Recognises slides by their pictures. These are painted and uploaded a few at a time, so that the window stays alive;
// the classifier is asked as soon as a batch of them is there.
#pragma once

#include "zenpando/beautify/recognition/tagging/markingtagbase.h"

#include <QVector>

namespace beautify_ai_recognize
{

class KRecognizeRunner;

class CvRecognizeMarkingTag : public MarkingTagBase
{
    Q_OBJECT

public:
    CvRecognizeMarkingTag(QObject* parent, DurationMap* durations, int appSource, SplitTexts split);

    bool start(_Presentation* presentation, const std::vector<int>& slides) override;
    QJsonValue slideResult(_Presentation* presentation, int number) const override;
    int resultCode() const override { return m_lastResult; }

private:
    struct Upload {
        SlideReference slide;
        QString objectKey;
    };
    using Batch = std::vector<SlideReference>;

    KRecognizeRunner* createRunner();
    void goOn();
    void uploadNextSlide();
    void onUploadFinish(const QVector<QString>& keys, const SlideReference& slide);
    void recognizeNextBatch();
    void onRecognizeFinish(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& reply, const Batch& batch,
                           const QString& url);
    bool markSlide(_Slide& slide, QJsonObject answer);

    const int m_appSource;
    const SplitTexts m_split;
    size_t m_uploadCursor = 0;
    int m_openUploads = 0;
    int m_openBatches = 0;
    std::vector<Upload> m_uploaded;   // and not yet asked about
    QMap<int, QJsonObject> m_answers; // by the slides' ids
    int m_lastResult = NoResult;
};

} // namespace beautify_ai_recognize
