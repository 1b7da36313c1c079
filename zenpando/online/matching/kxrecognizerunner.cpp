#include "zenpando/online/matching/kxrecognizerunner.h"

#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/web/utils/service_urls.h"

#include <QDateTime>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

QString now()
{
    return QString::number(QDateTime::currentMSecsSinceEpoch());
}

} // namespace

void KxRecognizeRunner::request(const QString& entrance, QNetworkAccessManager* manager, _Presentation* presentation,
                                _Slide* slide, const QString& requestId, QJsonObject parameters)
{
    if (!slide)
        return answerAtOnce(RunnerResult::NothingToSend);
    m_buildStart = now();
    if (!parameters.contains("set_cache"))
        parameters["set_cache"] = "true";
    SlideRecognition recognition;
    recognition.recognizeId = requestId;
    recognition.requireAiPicture = slideHasTextlessPicture(*slide);
    recognition.description.allShapesTagged = !BEAUTIFYDOCUMENT::hasPlainShapes(slide);
    const QByteArray body = buildRecognizeIdJson(presentation, slide, recognition, {.extra = parameters});
    m_buildEnd = now();
    sendDescription(entrance, manager, body, requestId);
}

void KxRecognizeRunner::sendDescription(const QString& entrance, QNetworkAccessManager* manager,
                                        const QByteArray& description, const QString& requestId)
{
    constexpr int timeoutMs = 8000;
    init(entrance, manager,
         getDomainUrlWithPath("pomraapiquarx", "/proxy/orvik/api/recognition/api/recognition/upinfo"), timeoutMs,
         description, requestId);
}

void KxRecognizeRunner::buildTimes(QString* start, QString* end) const
{
    *start = m_buildStart;
    *end = m_buildEnd;
}
