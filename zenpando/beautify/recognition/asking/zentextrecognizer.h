// Has one text after the other read by the outline classifier. Only the latest question is answered.
#pragma once

#include "zenpando/beautify/recognition/asking/ktextrecognizerunner.h"

namespace beautify_ai_recognize
{

class ZenTextRecognizer : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    // False without a shape; nothing follows then.
    bool recognize(_Presentation* presentation, Shape* shape, const QString& requestId);

signals:
    void recognizeFinished(BEAUTIFYDOCUMENT::RunnerResult result, QJsonDocument reply);

private:
    QPointer<KTextRecognizeRunner> m_runner;
};

} // namespace beautify_ai_recognize
