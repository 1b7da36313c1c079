/*
 * Answers the page's requests about one slide: master information, an upload key, a downloaded
 * replacement and the deck's colours. A request is first resolved to a slide in the user's
 * presentation or in the working copy, then served from a per-slide cache or by an asynchronous
 * request object. Results return through answerPage as compact JSON, except for a download, which
 * changes both working copies and reports through notifyPreviewFinished. A slide that is replaced
 * must go through forgetSlides, or later questions get answers about its former content.
 */
#include "zenpando/fulltext/engine/fullbeautifyrequests.h"

#include "host/document/presentation.h"
#include "zenpando/document/base/documentopenhelper.h"
#include "zenpando/fulltext/engine/colors/kxgetslidescolors.h"
#include "zenpando/fulltext/engine/download/kxfulltextdownloadfile.h"
#include "zenpando/fulltext/engine/download/kxfulltextmasterinforequest.h"
#include "zenpando/fulltext/engine/ifullbeautifypage.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/upload/kxfulltextuploadfile.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

// A missing, non-numeric or negative "slideIndex" gives -1, so callers have one value to test: "2"
// gives 2, while "abc" and -3 both give -1.
int slideIndexOf(const QVariantMap& parameters)
{
    bool isNumber = false;
    const int index = parameters.value(QStringLiteral("slideIndex")).toInt(&isNumber);
    return isNumber && index >= 0 ? index : -1;
}

FullBeautifyRequests::FullBeautifyRequests(KxFullBeautifyController& controller)
    : m_controller(controller)
{
}

FullBeautifyRequests::~FullBeautifyRequests() = default;

// A null answer sends {"is_ok":false} alone; any other value sends is_ok true with the value under
// the key. An empty array is not null and so counts as success.
void FullBeautifyRequests::answerPage(const QString& callback, const QString& key, const QJsonValue& answer)
{
    // The page is looked up when the answer is ready, since it may have gone while the request
    // ran; the answer is then dropped.
    IFullBeautifyPage* page = m_controller.page();
    if (!page)
        return;
    QJsonObject message{{"is_ok", !answer.isNull()}};
    if (!answer.isNull())
        message.insert(key, answer);
    page->callPage(callback, QString::fromUtf8(QJsonDocument(message).toJson(QJsonDocument::Compact)));
}

// "isBeaFinished" asks about the copy that was changed, not about the user's slide.
bool FullBeautifyRequests::readSlideQuestion(const QVariantMap& parameters, SlideQuestion* question)
{
    question->slide = slideIndexOf(parameters);
    question->callback = parameters.value(QStringLiteral("callback")).toString();
    const _Slide* slide = nullptr;
    // Without a working copy or an open presentation no slide is looked up, and the question fails
    // below.
    if (m_controller.workingCopy() && m_controller.presentation())
        slide = parameters.value(QStringLiteral("isBeaFinished")).toBool()
                    ? m_controller.workingCopy()->existingDirtySlide(question->slide)
                    : m_controller.workingCopy()->sourceSlide(question->slide);
    if (!slide)
        return false;
    question->presentation = &slide->presentation();
    // The position comes from the slide found, not from the index asked for, because a slide may
    // stand elsewhere in the working copy. An index() of 3 gives position 2.
    question->position = slide->index() - 1;
    return true;
}

HRESULT FullBeautifyRequests::requestMasterInfo(const QVariantMap& parameters)
{
    SlideQuestion question;
    if (!readSlideQuestion(parameters, &question))
        return E_FAIL;
    // A known answer goes to the callback before this method returns, so the page must be ready
    // for it by then.
    if (const auto known = m_masterInfos.constFind(question.slide); known != m_masterInfos.constEnd()) {
        answerPage(question.callback, "masterInfo", *known);
        return S_OK;
    }
    m_masterInfoRequest = std::make_unique<kxFullTextMasterInfoRequest>();
    // Connected before the request starts, so that an early finish is not missed. The question is
    // copied into the lambda because the local one ends with this call.
    connect(m_masterInfoRequest.get(), &kxFullTextMasterInfoRequest::masterInfoRequestFinished, this,
            [this, question](bool ok, const QJsonObject& info) {
                // An empty object counts as a failure and is not stored, so the next question
                // sends a new request.
                const bool isGood = ok && !info.isEmpty();
                if (isGood)
                    m_masterInfos.insert(question.slide, info);
                answerPage(question.callback, "masterInfo", isGood ? QJsonValue(info) : QJsonValue());
            });
    return m_masterInfoRequest->request(*question.presentation, question.position);
}

HRESULT FullBeautifyRequests::uploadSlide(const QVariantMap& parameters)
{
    SlideQuestion question;
    if (!readSlideQuestion(parameters, &question))
        return E_FAIL;
    // The counts are reset even when the key is already known. One check in readSlideQuestion
    // covers both copies, as the controller makes and drops them together.
    m_controller.workingCopy()->resetInsertCount();
    m_controller.priorWorkingCopy()->resetInsertCount();
    if (const auto known = m_uploadKeys.constFind(question.slide); known != m_uploadKeys.constEnd()) {
        answerPage(question.callback, "slideObjKey", *known);
        return S_OK;
    }
    m_upload = std::make_unique<kxFullTextUploadFile>();
    connect(m_upload.get(), &kxFullTextUploadFile::uploadFileFinished, this, [this, question](const QString& key) {
        // Only a real key is remembered; after an empty one the next call uploads again.
        if (!key.isEmpty())
            m_uploadKeys.insert(question.slide, key);
        answerPage(question.callback, "slideObjKey", key.isEmpty() ? QJsonValue() : QJsonValue(key));
    });
    return m_upload->uploadSingleSlide(*question.presentation, question.position);
}

HRESULT FullBeautifyRequests::downloadFile(const QVariantMap& parameters)
{
    const QString voucher = parameters.value(QStringLiteral("dlInfo")).toString();
    const int slide = slideIndexOf(parameters);
    if (voucher.isEmpty() || slide < 0)
        return E_FAIL;
    // The download object is reused, and its signal is connected only on creation. Connecting on
    // each call would run the handler several times for one file.
    if (!m_download) {
        m_download = std::make_unique<kxFullTextDownloadFile>();
        connect(m_download.get(), &kxFullTextDownloadFile::downloadFileFinished, this,
                &FullBeautifyRequests::onDownloadFileFinished);
    }
    m_download->setIndex(slide);
    return m_download->requestByDlInfo(voucher);
}

void FullBeautifyRequests::onDownloadFileFinished(int slide, const QString& path)
{
    bool ok = false;
    if (!path.isEmpty() && m_controller.workingCopy()) {
        // The opened file must outlive both insertions, which read its presentation.
        DocumentOpenHelper file(path);
        ok = succeeded(m_controller.priorWorkingCopy()->insertSlideToDirty(slide, file.presentation(), 0));
        if (ok && failed(m_controller.workingCopy()->insertSlideToDirty(slide, file.presentation(), 0))) {
            m_controller.priorWorkingCopy()->undoInsertedSlides(slide); // both have it, or none
            ok = false;
        }
    }
    // The cached master information and upload key describe the slide that has just been replaced.
    if (ok)
        forgetSlides({slide});
    if (IFullBeautifyPage* page = m_controller.page())
        page->notifyPreviewFinished(ok);
}

void FullBeautifyRequests::deleteFileDownload()
{
    m_download.reset();
}

HRESULT FullBeautifyRequests::getColors(const QVariantMap& parameters)
{
    const QString callback = parameters.value(QStringLiteral("callback")).toString();
    if (callback.isEmpty() || !m_controller.presentation())
        return E_FAIL;
    m_colorRequest = std::make_unique<KxGetSlidesColors>();
    const auto answer = [this, callback] {
        answerPage(callback, "intelligent_colors", m_colorRequest->results().first().toArray());
    };
    connect(m_colorRequest.get(), &KxGetSlidesColors::getColorsFinished, this, answer);
    // If the request cannot start, the page still gets its callback, with an empty array and is_ok
    // true, and the method returns S_OK.
    if (failed(m_colorRequest->getSlideMainColorByThread(m_controller.presentation(), 1)))
        answerPage(callback, "intelligent_colors", QJsonArray());
    return S_OK;
}

void FullBeautifyRequests::forgetSlides(const std::vector<int>& slides)
{
    // An empty list clears both caches, and the loop below then has nothing to do.
    if (slides.empty()) {
        m_masterInfos.clear();
        m_uploadKeys.clear();
    }
    for (const int slide : slides) {
        m_masterInfos.remove(slide);
        m_uploadKeys.remove(slide);
    }
}
