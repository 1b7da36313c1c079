// Asks how the text of one shape is built: which points it makes, and what stands below them.
#pragma once

#include "zenpando/beautify/recognition/asking/krecognizerunner.h"

class Shape;

namespace beautify_ai_recognize
{

class KTextRecognizeRunner : public KRecognizeRunner
{
    Q_OBJECT

public:
    explicit KTextRecognizeRunner(QObject* parent = nullptr, int timeoutMs = 10000);

    // For a shape that shows no text `done` comes inside the call.
    void start(const QString& name, QNetworkAccessManager* manager, _Presentation* presentation, Shape* shape,
               const QString& requestId);
};

// The text alone on its page, which begins at the offset in points; on a ground that it can be read on.
QImage renderTextFrameImage(Shape& shape, const QPointF& offset);

// Code and size only: the reply holds the user's words.
void logVisionClassifier(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& reply);

} // namespace beautify_ai_recognize
