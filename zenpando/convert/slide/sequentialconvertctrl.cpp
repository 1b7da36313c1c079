/*
 * Runs the recognition and the upload of a slide, two jobs that may end in either order and share
 * m_root, m_fileUrl and m_errorCode. recognizer() reads an answer that the caller brings along, or
 * starts a converter whose signal leads to onIdentifyFinished(). upload() only notes the request;
 * a deferred event takes it to uploadSlide() once the user isn't dragging, and a copy of the slide
 * is sent as a file. Whichever job ends last puts the file's address on the tree. Each job ends
 * with its own signal.
 */
#include "zenpando/convert/slide/sequentialconvertctrl.h"

#include "host/base/events.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/beautify/recognition/asking/krecognizerunner.h"
#include "zenpando/convert/slide/convert_log.h"
#include "zenpando/convert/slide/uploadaspptx.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/web/utils/host_access.h"

namespace slide_convert
{

namespace
{

// By a classifier's answer that the caller has; the default tree when it says nothing of the slide.
RootPtr treeOfAnswer(_Slide& slide, const QJsonValue& answer, const ShapeGuids& guids)
{
    auto root = std::make_shared<beautify_common_data::Root>();
    beautify_ai_recognize::ClassifierAnswerContext context(&slide.presentation());
    const bool isRead = beautify_ai_recognize::parsePageShapes(context, slide, answer, *root,
                                                               beautify_ai_recognize::recognizeImageSize, guids);
    return isRead ? root : createDefaultRoot(&slide.presentation());
}

bool isUserDragging()
{
    // Without a window or a view there is nothing to drag in, so both nulls count as no.
    const KMainWindow* window = currentMainWindow();
    const KxView* view = window ? window->getActiveView() : nullptr;
    return view && view->coreView()->holdsMouse();
}

} // namespace

SequentialConvertCtrl::SequentialConvertCtrl(ModelType type)
    : m_modelType(type)
    , m_root(std::make_shared<beautify_common_data::Root>())
{
}

// Defined here because the header only declares UploadAsPptx, and DeleteLater needs the whole type
// to treat it as a QObject.
SequentialConvertCtrl::~SequentialConvertCtrl() = default;

ErrorCode SequentialConvertCtrl::recognizer(const ConvertParams& params)
{
    // A listener may delete this object during the call. The pointer is then null, and the return
    // below doesn't touch a member.
    const QPointer<SequentialConvertCtrl> self(this);
    // Ends a run that is still going. Its converter is disconnected, so a late answer can't be
    // taken for this run's.
    m_converter.reset();
    m_recognizing.emplace("slide recognition");
    // Set before the steps that can throw, so that after a failure dataRoot() doesn't give the
    // tree of an earlier slide.
    m_root = createDefaultRoot(params.presentation);
    m_errorCode = {};
    try {
        _Slide& slide = slideOf(params);
        // Kept for onIdentifyFinished(), since the slide may be gone when the answer comes.
        m_recognized = SlideReference(&slide);
        // Has to come before a tree is built, as both ways hand shapeGuidMap() on.
        m_compressor.collectShapeIds(slide);
        m_recognizeStartTime = KTimeSpan::now();
        if (const QJsonObject answer = params.data.toObject(); !answer.isEmpty()) {
            m_root = treeOfAnswer(slide, answer, m_compressor.shapeGuidMap());
            setAttachmentUrl(m_root, m_fileUrl);
            finishRecognition({});
        } else {
            m_converter.reset(createConverter(m_modelType).release());
            // Connected before start(), or an answer sent from within it would be lost.
            connect(m_converter.get(), &IConverter::identifyFinished, this, &SequentialConvertCtrl::onIdentifyFinished);
            m_converter->start(params);
        }
    } catch (const ConvertException& exception) {
        onException(exception, params.slideIndex);
        finishRecognition(m_errorCode |= RecognizeFailed);
    } catch (const std::exception& exception) {
        logError("slide_convert::SequentialConvertCtrl::recognizer",
                 QStringLiteral("recognizer exception(slideIndex : %1, error message: %2)")
                     .arg(params.slideIndex)
                     .arg(exception.what()));
        finishRecognition(m_errorCode |= RecognizeFailed);
    }
    return self ? m_errorCode : ErrorCode();
}

void SequentialConvertCtrl::onIdentifyFinished(bool isUsable)
{
    // Held in a local so that finishRecognition() doesn't end it, and so that its own end needs
    // nothing of this object, which a listener may have deleted by then.
    const Later<IConverter> converter = std::move(m_converter);
    if (!isUsable || !m_recognized.slide() || BEAUTIFYDOCUMENT::isSlideShowRunning()) {
        m_errorCode |= RecognizeFailed;
        return finishRecognition(RecognizeFailed);
    }
    try {
        // If this gives null, the default root from recognizer() stays.
        if (const RootPtr root = converter->buildTree(m_compressor.shapeGuidMap()))
            m_root = root;
    } catch (const ConvertException& exception) {
        onException(exception);
    } catch (const std::exception& exception) {
        logError("slide_convert::SequentialConvertCtrl::onIdentifyFinished", exception.what());
    }
    // An upload that ended first has left its address here. Otherwise finishUpload() puts it on
    // this tree later.
    if (!m_fileUrl.isEmpty())
        setAttachmentUrl(m_root, m_fileUrl);
    finishRecognition({});
}

// The listeners may delete this object, or begin anew.
void SequentialConvertCtrl::finishRecognition(ErrorCode code)
{
    // Both are put away before the signal, so a listener that begins anew doesn't have its new run
    // cleared. The signal has to stay last.
    m_converter.reset();
    m_recognizing.reset();
    emit recognizerFinish(code);
}

void SequentialConvertCtrl::upload(const ConvertParams& params, bool keepsStandardLayouts)
{
    m_uploader.reset();
    m_errorCode &= RecognizeFailed; // an earlier upload's failure isn't this one's
    m_uploading.emplace("slide upload");
    _Slide* slide = BEAUTIFYDOCUMENT::getSlideByIndex(params.presentation, params.slideIndex);
    // Replaces a request that still waits, so two calls before the next idle moment lead to one
    // upload, the later one.
    m_pending = Request{SlideReference(slide), keepsStandardLayouts};
    kxApp->deferredEvents()->add(this);
    kxApp->deferredEvents()->wake();
}

bool SequentialConvertCtrl::event(QEvent* event)
{
    if (event->type() != DeferredEventType)
        return IConvertCtrl::event(event);
    // During a drag the request and the registration both stay, and a later deferred event tries
    // again.
    if (m_pending && !isUserDragging())
        onIdle();
    return true;
}

void SequentialConvertCtrl::onIdle()
{
    kxApp->deferredEvents()->remove(this);
    // Emptied before the work starts; event() has made sure that there is a request.
    const Request request = *std::exchange(m_pending, std::nullopt);
    try {
        // A normal return only means that the file is on its way, and onUploadFinished() will call
        // finishUpload(). After an exception no signal comes, so it is called below.
        return uploadSlide(request);
    } catch (const ConvertException& exception) {
        onException(exception);
        m_errorCode |= exception.code;
    } catch (const std::exception& exception) {
        logError("slide_convert::SequentialConvertCtrl::upload", exception.what());
        m_errorCode |= CompressFailed;
    }
    finishUpload();
}

void SequentialConvertCtrl::uploadSlide(const Request& request)
{
    m_fileUrl.clear(); // that file shows the slide as it was
    _Slide* slide = request.slide.slide();
    if (!slide)
        throw ConvertException("slide is null", CompressFailed);
    m_compressTime.setBegin();
    const std::unique_ptr<_Presentation> copy = m_compressor.compress(*slide, request.keepsStandardLayouts);
    if (!copy)
        throw ConvertException("Compress params is invalid", CompressFailed);
    // Works on the copy that saveToBytes() writes, so it has to come before that.
    m_compressor.markShapes(*slide, *copy);
    m_compressTime.setEnd();

    QByteArray file;
    if (failed(copy->saveToBytes(file)))
        throw ConvertException("save failed", UploadFailed);
    m_uploadFileSize = file.size();
    m_uploadStartTime = KTimeSpan::now();
    m_uploader.reset(new UploadAsPptx);
    connect(m_uploader.get(), &UploadAsPptx::uploadFileFinished, this, &SequentialConvertCtrl::onUploadFinished);
    m_uploader->upload(file);
}

void SequentialConvertCtrl::onUploadFinished(bool isUploaded, const QString& url)
{
    if (isUploaded) {
        m_fileUrl = url;
    } else {
        m_errorCode |= UploadFailed;
        onException(ConvertException("upload failed", m_errorCode));
    }
    finishUpload();
}

void SequentialConvertCtrl::finishUpload()
{
    m_uploader.reset();
    m_uploading.reset();
    setAttachmentUrl(m_root, m_fileUrl); // none after a failure: the file before shows the slide as it was
    emit uploadFinish(m_errorCode);
}

void SequentialConvertCtrl::onException(const ConvertException& exception, int slideIndex) const
{
    logError("slide_convert::SequentialConvertCtrl::onException",
             QStringLiteral("upload exception(slideIndex : %1, uploadFileSize：%2, error message: %3 errorCode : %4)")
                 .arg(slideIndex)
                 .arg(m_uploadFileSize)
                 .arg(exception.what())
                 .arg(int(exception.code)));
}

std::unique_ptr<SequentialConvertCtrl> createSequentialConvertCtrl(ModelType type)
{
    return std::make_unique<SequentialConvertCtrl>(type);
}

} // namespace slide_convert
