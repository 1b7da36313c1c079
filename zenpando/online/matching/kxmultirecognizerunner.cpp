#include "zenpando/online/matching/kxmultirecognizerunner.h"

#include "host/runtime/configvalues.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/web/utils/service_urls.h"

#include <QElapsedTimer>
#include <QJsonArray>

using namespace BEAUTIFYDOCUMENT;

namespace
{

QJsonArray describeSlides(_Presentation* presentation, const std::vector<int>& indexes, const QString& recognizeId)
{
    QJsonArray slides;
    for (const int index : indexes) {
        _Slide* slide = getSlideByIndex(presentation, index + 1);
        if (!slideHasContent(slide))
            continue;
        SlideRecognition recognition;
        recognition.recognizeId = recognizeId;
        recognition.requireAiPicture = slideHasTextlessPicture(*slide);
        recognition.description.maskText = false;
        recognition.description.filterDecorations = true;
        recognition.description.allShapesTagged = !hasPlainShapes(slide);
        QJsonObject description;
        if (succeeded(fillRecognizeIdJson(presentation, slide, recognition, &description)))
            slides.append(description);
    }
    return slides;
}

QString addressOf(KxMultiRecognizeRunner::Reading reading)
{
    const QString path = QStringLiteral("api/recognition/api/recognition/") +
                         (reading == KxMultiRecognizeRunner::Reading::Features ? QStringLiteral("v3")
                                                                               : QStringLiteral("multi-text-upinfo"));
    // One edition of the application has a service of its own.
    if (ovrt::ovcmc::value("PANDOBeautify", "version") == QLatin1String("vy"))
        return getDomainUrlWithPath("ppt_beautify", path);
    return getDomainUrlWithPath("pomraapiquarx", QStringLiteral("/proxy/orvik/") + path);
}

} // namespace

void KxMultiRecognizeRunner::request(const QString& entrance, QNetworkAccessManager* manager,
                                     _Presentation* presentation, const std::vector<int>& slideIndexes,
                                     const QString& recognizeId, Reading reading)
{
    constexpr int timeoutMs = 10000;
    m_slideIndexes = slideIndexes;
    m_recognizeId = recognizeId;
    QElapsedTimer timer;
    timer.start();
    const QJsonArray slides = describeSlides(presentation, slideIndexes, recognizeId);
    m_buildTime = timer.elapsed();
    if (slides.isEmpty())
        return answerAtOnce(RunnerResult::NothingToSend);
    const QByteArray payload = QJsonDocument(QJsonObject{{"slides", slides}}).toJson(QJsonDocument::Compact);
    init(entrance, manager, addressOf(reading), timeoutMs, buildEncryptedRequestParams(payload), recognizeId);
}
