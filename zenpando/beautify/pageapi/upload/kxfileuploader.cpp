/*
 * Gets the file of the adapter's current slide, hands it to an upload assistant and reports the
 * outcome to the adapter. A run goes from start() to onUploadFileFinished(), either through the
 * assistant's signal or directly when there is no file. Each change of state drops the assistant,
 * so at most one upload is under way.
 */
#include "zenpando/beautify/pageapi/upload/kxfileuploader.h"

#include "zenpando/online/requests/kxrunnertimercontrol.h"
#include "zenpando/online/uploads/zenlayoutzr4assistant.h"

#include <QDateTime>

namespace
{

constexpr int NoFile = -1;

} // namespace

KxFileUploader::KxFileUploader(KxSmartBeautifyAdapter& owner)
    : m_owner(owner)
{
}

void KxFileUploader::start()
{
    setState({KxSmartBeautifyAdapter::UploadRunning, {}});
    _Slide* slide = m_owner.currentSlide();
    m_slideKey = m_owner.currentSlideKey();
    // The kept file is used again only for the same slide in the same state. After a success it is
    // empty, so the next start builds a new one.
    if (m_file.isEmpty() || m_slide.slide() != slide || !m_slide.isUnchanged()) {
        const KxRunnerTimerPauseGuard pause;
        m_slide = SlideReference(slide);
        m_file = slide ? m_owner.buildUploadFile(*slide) : QByteArray();
    }
    if (m_file.isEmpty())
        return onUploadFileFinished(true, {}, NoFile);

    m_owner.stampTime("userslide_upload_start");
    m_assistant = new ZenLayoutZr4Assistant("smartmenu");
    m_assistant->setParent(this);
    connect(m_assistant, &ZenLayoutZr4Assistant::uploadFileFinished, this, &KxFileUploader::onUploadFileFinished);
    m_assistant->startUpload(QStringLiteral("%1.pptx").arg(QDateTime::currentMSecsSinceEpoch()), m_file,
                             m_owner.pathId());
}

void KxFileUploader::onUploadFileFinished(bool failed, const QStringList& objectKeys, int code)
{
    // Exactly one object key counts as success; none or several give an empty key, which the owner
    // takes for a failure.
    const QString key = !failed && objectKeys.size() == 1 ? objectKeys.first() : QString();
    setState({KxSmartBeautifyAdapter::UploadFinished, key});
    if (!key.isEmpty())
        m_file.clear();
    m_owner.stampTime("userslide_upload_end");
    // Comes last, after the state is set: the owner reads that state inside this call and may
    // release this uploader there.
    m_owner.onSlideUploaded(m_slideKey, key, code);
}

void KxFileUploader::setState(const State& state)
{
    releaseAssistant();
    m_state = state;
}

void KxFileUploader::releaseAssistant()
{
    if (!m_assistant)
        return;
    // Disconnected before cancelling, so that a signal sent by the cancelling can't come back as
    // the end of an upload.
    m_assistant->disconnect(this);
    m_assistant->cancelUpload();
    m_assistant->deleteLater(); // it may be the sender
    m_assistant = nullptr;
}

void KxFileUploader::release()
{
    releaseAssistant();
    // Deletion waits for the event loop because the owner may release this object from within
    // onUploadFileFinished().
    deleteLater();
}
