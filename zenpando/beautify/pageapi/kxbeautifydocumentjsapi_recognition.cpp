#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "host/runtime/codecs.h"
#include "host/runtime/jsonhelper.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/slides/slidereference.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/online/matching/kxrecognizerunner.h"
#include "zenpando/web/utils/signing.h"

#include <QJsonArray>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString NotRecognised = QStringLiteral("0");
const QString Recognised = QStringLiteral("2000");

QString storeFailure(const QString& code, const QString& message)
{
    KBeautifyOperations::instance().setRecognitionJson(
        QJsonDocument(QJsonObject{{"code", code}, {"data", QJsonArray()}, {"msg", message}}));
    return code;
}

// Gives the code for the page. Afterwards the answer's recognition is in force, or none.
QString takeRecognition(RunnerResult result, const QJsonDocument& answer, const SlideReference& slide)
{
    KBeautifyOperations& operations = KBeautifyOperations::instance();
    operations.resetRecognitionStore(false);
    if (result == RunnerResult::Timeout)
        return storeFailure("1001", "timeout");
    if (result == RunnerResult::NetworkError)
        return storeFailure("1002", "neterror");
    if (result != RunnerResult::Success)
        return NotRecognised;
    if (const QString code = answer["code"].toString(); code != Recognised)
        return code;
    if (!slide.isUnchanged() || failed(operations.storeStructureRecognition(slide.slide(), answer["data"].toArray())))
        return NotRecognised;
    operations.setRecognitionJson(answer);
    return Recognised;
}

} // namespace

void KxBeautifyDocumentJsApi::getStructureRecognise(KxWebViewJSContext& context)
{
    const QString callback = context.getValue("callback").toString();
    _Presentation* presentation = getActivePresentation();
    _Slide* slide = getSlideByIndex(presentation, getRelatedSlideIndex());
    KBeautifyOperations::instance().resetRecognitionStore(false);
    const bool hasUnknownShapes = hasPlainShapes(slide);
    m_hasAskedRecognition = hasUnknownShapes || context.getValue("recognise").toBool();
    if (!m_hasAskedRecognition)
        return callbackToJS(callback, formatResult(NotRecognised));

    const QSharedPointer<QNetworkAccessManager> network = networkManager(); // lives only while it is held
    auto* runner = new KxRecognizeRunner(this);
    connect(runner, &KxRunnerBase::done, this,
            [this, runner, network, callback, asked = SlideReference(slide)](RunnerResult result,
                                                                             const QJsonDocument& answer) {
                runner->release();
                callbackToJS(callback, formatResult(takeRecognition(result, answer, asked)));
            });
    SlideRecognition recognition;
    recognition.description.allShapesTagged = !hasUnknownShapes;
    const RequestParameters parameters{.origin = context.getValue("origin").toInt()};
    runner->sendDescription("changelayout", network.data(),
                            buildRecognizeIdJson(presentation, slide, recognition, parameters),
                            makeTempPptxObjectKey());
}

void KxBeautifyDocumentJsApi::encryptData(KxWebViewJSContext& context)
{
    QString encrypted;
    KRsaEncrypt::rsaEncrypt(QString::fromLatin1(secretNamed("rsa.page")),
                            ConvertJsonHelper::variantMapSerialize(context.arguments()).toUtf8(), encrypted);
    setResult(context, QVariantMap{{"encrypt_data", encrypted}});
}

void KxBeautifyDocumentJsApi::c64Encode(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        context.setResult(QString::fromLatin1(encodeUtf8Radix64(context.getValue("data").toString())));
}
