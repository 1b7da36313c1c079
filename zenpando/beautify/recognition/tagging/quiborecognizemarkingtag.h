// Recognises slides by their descriptions, all batches at once. Slides that are tagged through and through are left.
#pragma once

#include "zenpando/beautify/recognition/tagging/markingtagbase.h"

namespace beautify_ai_recognize
{

class QuiboRecognizeMarkingTag : public MarkingTagBase
{
    Q_OBJECT

public:
    QuiboRecognizeMarkingTag(QObject* parent, DurationMap* durations);

    bool start(_Presentation* presentation, const std::vector<int>& slides) override;
    QJsonValue slideResult(_Presentation*, int) const override { return {}; }
    int resultCode() const override { return NoResult; }

private:
    using Batch = QMap<int, SlideReference>; // by the slides' ids

    void requestBatches();
    void _onRecRequestDone(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& reply, const Batch& batch);
    QString markBatch(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& reply,
                      Batch batch); // what went wrong

    size_t m_processedSlides = 0;
};

} // namespace beautify_ai_recognize
