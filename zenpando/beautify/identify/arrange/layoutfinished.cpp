/*
 * Encodes pictures on the thread pool and passes the text to a function of the page.
 * layoutFinished queues a job and counts it in m_encoding; onBase64Finished counts it off again.
 * The signal finished goes out once layoutsEnded has been called and the count is back at zero,
 * whichever comes last.
 */
#include "zenpando/beautify/identify/arrange/layoutfinished.h"

#include "zenpando/document/base/temporary_files.h"

#include "host/web/kxcommonjsapi.h"

ImageBase64LayoutFinished::ImageBase64LayoutFinished(ovolite::KxCommonJsApi* page, const QString& function)
    : m_page(page)
    , m_function(function)
{
}

bool ImageBase64LayoutFinished::servesSameAs(const LayoutFinished& other) const
{
    const auto* encoder = qobject_cast<const ImageBase64LayoutFinished*>(&other);
    return encoder && encoder->m_page == m_page;
}

void ImageBase64LayoutFinished::layoutFinished(const QString& scheme, const QImage& picture)
{
    auto job = std::make_unique<KxSmartDiagramRecognizeLayoutImageBase64>(scheme, picture);
    // run emits on a pool thread; the queued connection brings the answer to this object's thread,
    // so the counter needs no lock.
    connect(job.get(), &KxSmartDiagramRecognizeLayoutImageBase64::finished, this,
            &ImageBase64LayoutFinished::onBase64Finished, Qt::QueuedConnection);
    // A job that the pool refuses is not counted, as no answer will come for it.
    if (ovolite::KThreadPool::globalInstance()->queue(job.release()) && m_encoding++ == 0)
        m_work.emplace(QStringLiteral("the encoding of pictures"));
}

void ImageBase64LayoutFinished::layoutsEnded()
{
    m_ended = true;
    finishWhenAllAreBack();
}

void ImageBase64LayoutFinished::onBase64Finished(const QString& scheme, const QString& base64)
{
    // A failed encoding is not passed on, but it is still counted off below, or the end would
    // never come.
    if (m_page && !m_function.isEmpty() && !base64.isEmpty())
        m_page->callbackToJS(m_function, m_page->formatResult(QVariantMap{{"scheme", scheme}, {"base64", base64}}));
    --m_encoding;
    finishWhenAllAreBack();
}

void ImageBase64LayoutFinished::finishWhenAllAreBack()
{
    if (m_encoding > 0)
        return;
    m_work.reset();
    if (std::exchange(m_ended, false))
        emit finished();
}

KxSmartDiagramRecognizeLayoutImageBase64::KxSmartDiagramRecognizeLayoutImageBase64(const QString& scheme,
                                                                                   const QImage& picture)
    : m_scheme(scheme)
    , m_picture(picture)
{
}

void KxSmartDiagramRecognizeLayoutImageBase64::run()
{
    emit finished(m_scheme, QString::fromLatin1(BEAUTIFYDOCUMENT::saveImageToBuffer(m_picture, "jpg").toBase64()));
}
