// The smaller things that the page asks for besides a pass.
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"

#include "host/document/presentation.h"
#include "host/drawing/slidepainter.h"
#include "zenpando/document/base/documentopenhelper.h"
#include "zenpando/fulltext/engine/colors/kxgetslidescolors.h"
#include "zenpando/fulltext/engine/download/kxfulltextdownloadfile.h"
#include "zenpando/fulltext/engine/download/kxfulltextmasterinforequest.h"
#include "zenpando/fulltext/engine/ifullbeautifypage.h"
#include "zenpando/fulltext/engine/kxfulltextslideinstance.h"
#include "zenpando/fulltext/engine/upload/kxfulltextuploadfile.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/web/utils/telemetry.h"

namespace
{

const QString slideIndexKey = QStringLiteral("slideIndex");

int slideIndexOf(const QVariantMap& parameters) // -1 without one
{
    bool isNumber = false;
    const int index = parameters.value(slideIndexKey).toInt(&isNumber);
    return isNumber && index >= 0 ? index : -1;
}

} // namespace

void KxFullBeautifyController::answerPage(const QString& callback, const QString& key, const QJsonValue& answer)
{
    IFullBeautifyPage* page = this->page();
    if (!page)
        return;
    QJsonObject message{{"is_ok", !answer.isNull()}};
    if (!answer.isNull())
        message.insert(key, answer);
    page->callPage(callback, QString::fromUtf8(QJsonDocument(message).toJson(QJsonDocument::Compact)));
}

// "isBeaFinished" asks about the copy that was changed, not about the user's slide.
bool KxFullBeautifyController::readSlideQuestion(const QVariantMap& parameters, SlideQuestion* question)
{
    question->slide = slideIndexOf(parameters);
    question->callback = parameters.value(QStringLiteral("callback")).toString();
    const _Slide* slide = nullptr;
    if (m_workingCopy && presentation())
        slide = parameters.value(QStringLiteral("isBeaFinished")).toBool()
                    ? m_workingCopy->existingDirtySlide(question->slide)
                    : m_workingCopy->sourceSlide(question->slide);
    if (!slide)
        return false;
    question->presentation = &slide->presentation();
    question->position = slide->index() - 1;
    return true;
}

HRESULT KxFullBeautifyController::requestMasterInfo(const QVariantMap& parameters)
{
    SlideQuestion question;
    if (!readSlideQuestion(parameters, &question))
        return E_FAIL;
    if (const auto known = m_masterInfos.constFind(question.slide); known != m_masterInfos.constEnd()) {
        answerPage(question.callback, "masterInfo", *known);
        return S_OK;
    }
    m_masterInfoRequest = std::make_unique<kxFullTextMasterInfoRequest>();
    connect(m_masterInfoRequest.get(), &kxFullTextMasterInfoRequest::masterInfoRequestFinished, this,
            [this, question](bool ok, const QJsonObject& info) {
                const bool isGood = ok && !info.isEmpty();
                if (isGood)
                    m_masterInfos.insert(question.slide, info);
                answerPage(question.callback, "masterInfo", isGood ? QJsonValue(info) : QJsonValue());
            });
    return m_masterInfoRequest->request(*question.presentation, question.position);
}

HRESULT KxFullBeautifyController::uploadSlide(const QVariantMap& parameters)
{
    SlideQuestion question;
    if (!readSlideQuestion(parameters, &question))
        return E_FAIL;
    m_workingCopy->resetInsertCount();
    m_priorWorkingCopy->resetInsertCount();
    if (const auto known = m_uploadKeys.constFind(question.slide); known != m_uploadKeys.constEnd()) {
        answerPage(question.callback, "slideObjKey", *known);
        return S_OK;
    }
    m_upload = std::make_unique<kxFullTextUploadFile>();
    connect(m_upload.get(), &kxFullTextUploadFile::uploadFileFinished, this, [this, question](const QString& key) {
        if (!key.isEmpty())
            m_uploadKeys.insert(question.slide, key);
        answerPage(question.callback, "slideObjKey", key.isEmpty() ? QJsonValue() : QJsonValue(key));
    });
    return m_upload->uploadSingleSlide(*question.presentation, question.position);
}

HRESULT KxFullBeautifyController::downloadFile(const QVariantMap& parameters)
{
    const QString voucher = parameters.value(QStringLiteral("dlInfo")).toString();
    const int slide = slideIndexOf(parameters);
    if (voucher.isEmpty() || slide < 0)
        return E_FAIL;
    if (!m_download) {
        m_download = std::make_unique<kxFullTextDownloadFile>();
        connect(m_download.get(), &kxFullTextDownloadFile::downloadFileFinished, this,
                &KxFullBeautifyController::onDownloadFileFinished);
    }
    m_download->setIndex(slide);
    return m_download->requestByDlInfo(voucher);
}

void KxFullBeautifyController::onDownloadFileFinished(int slide, const QString& path)
{
    bool ok = false;
    if (!path.isEmpty() && m_workingCopy) {
        DocumentOpenHelper file(path);
        ok = succeeded(m_priorWorkingCopy->insertSlideToDirty(slide, file.presentation(), 0));
        if (ok && failed(m_workingCopy->insertSlideToDirty(slide, file.presentation(), 0))) {
            m_priorWorkingCopy->undoInsertedSlides(slide); // both have it, or none
            ok = false;
        }
    }
    if (ok)
        dropSlideCaches({slide});
    if (IFullBeautifyPage* page = this->page())
        page->notifyPreviewFinished(ok);
}

void KxFullBeautifyController::deleteFileDownload()
{
    m_download.reset();
}

HRESULT KxFullBeautifyController::getColors(const QVariantMap& parameters)
{
    const QString callback = parameters.value(QStringLiteral("callback")).toString();
    if (callback.isEmpty() || !presentation())
        return E_FAIL;
    m_colorRequest = std::make_unique<KxGetSlidesColors>();
    const auto answer = [this, callback] {
        answerPage(callback, "intelligent_colors", m_colorRequest->results().first().toArray());
    };
    connect(m_colorRequest.get(), &KxGetSlidesColors::getColorsFinished, this, answer);
    if (failed(m_colorRequest->getSlideMainColorByThread(m_presentation, 1)))
        answerPage(callback, "intelligent_colors", QJsonArray());
    return S_OK;
}

HRESULT KxFullBeautifyController::restoreSlide(const QVariantMap& parameters)
{
    if (!parameters.contains(slideIndexKey)) {
        for (KxDirtyDocument* copy : {m_priorWorkingCopy.get(), m_workingCopy.get()})
            if (copy)
                copy->clearDirtySlides();
        stop();
        for (const auto& [slide, instance] : m_instances)
            instance->deletePlan();
        m_plan = {};
        dropSlideCaches({});
        return S_OK;
    }
    const int slide = slideIndexOf(parameters);
    if (slide < 0)
        return S_OK;
    for (KxDirtyDocument* copy : {m_priorWorkingCopy.get(), m_workingCopy.get()})
        if (copy)
            copy->removeDirtySlide(slide);
    if (KxFullTextSlideInstance* instance = slideInstance(slide)) {
        instance->deletePlan();
        instance->resetTemplatePageIndex();
    }
    dropSlideCaches({slide});
    return S_OK;
}

HRESULT KxFullBeautifyController::restoreDownloadSlide(const QVariantMap& parameters)
{
    const int slide = slideIndexOf(parameters);
    if (slide < 0)
        return E_FAIL;
    for (KxDirtyDocument* copy : {m_workingCopy.get(), m_priorWorkingCopy.get()})
        if (copy)
            copy->undoInsertedSlides(slide);
    dropSlideCaches({slide});
    return S_OK;
}

HRESULT KxFullBeautifyController::stopIfNotApplying()
{
    return m_isApplying ? E_FAIL : stop();
}

bool KxFullBeautifyController::exportWorkingSlideImage(int slide, const QString& path)
{
    _Slide* copy = m_workingCopy ? m_workingCopy->existingDirtySlide(slide) : nullptr;
    return copy && !m_pageSize.isEmpty() && succeeded(drawing::exportSlide(*copy, path, "png", m_pageSize));
}

void KxFullBeautifyController::dropSlideCaches(const std::vector<int>& slides)
{
    if (slides.empty()) {
        m_masterInfos.clear();
        m_uploadKeys.clear();
    }
    for (const int slide : slides) {
        m_masterInfos.remove(slide);
        m_uploadKeys.remove(slide);
    }
}

void KxFullBeautifyController::postPageEvent(const QVariantMap& parameters)
{
    EventArgs args;
    const QVariantMap properties = parameters.value(QStringLiteral("props")).toMap();
    for (auto one = properties.begin(); one != properties.end(); ++one)
        args.insert(one.key(), one.value().toString());
    if (!m_documentKey.isEmpty())
        args.insert(QStringLiteral("path_id"), m_documentKey);
    postTelemetryEvent(parameters.value(QStringLiteral("eventName")).toString(), args);
}
