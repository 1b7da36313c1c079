#include "zenpando/fulltext/engine/upload/kxfulltextuploadfile.h"

#include "host/document/presentation.h"
#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/fulltext/engine/upload/kxfulltextuploadfileassistant.h"
#include "zenpando/online/requests/kxrunnertimercontrol.h"
#include "zenpando/web/utils/local_folders.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QElapsedTimer>
#include <QFile>
#include <QFileInfo>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The preparation takes the first part of the progress, the transfer the rest.
constexpr double PreparationShare = 0.2;

QString freshPath()
{
    qint64 time = QDateTime::currentMSecsSinceEpoch();
    const QString pattern = getOnlineTemplateCacheDir() + QStringLiteral("%1.pptx");
    while (QFileInfo::exists(pattern.arg(time)))
        ++time;
    return pattern.arg(time);
}

} // namespace

kxFullTextUploadFile::kxFullTextUploadFile(QObject* parent)
    : QObject(parent)
{
}

kxFullTextUploadFile::~kxFullTextUploadFile()
{
    releaseAssistant();
    for (const QString& path : std::as_const(m_temporaryFiles))
        QFile::remove(path);
}

HRESULT kxFullTextUploadFile::uploadPresentation(_Presentation& presentation)
{
    if (!m_mapping || m_isStopped)
        return E_FAIL;
    const QPointer<kxFullTextUploadFile> self(this);
    const std::shared_ptr<KSlideMappingData> mapping = m_mapping;
    const KxRunnerTimerPauseGuard pause;
    QElapsedTimer time;
    time.start();

    mapping->clear();
    const int count = presentation.slides().count();
    SmallCopyOptions options;
    options.goOn = [self, count](int slidesDone) {
        emit self->uploadFileProgress(count, qlonglong(slidesDone * PreparationShare));
        QCoreApplication::processEvents();
        return self && !self->m_isStopped;
    };
    const std::unique_ptr<_Presentation> copy = mapping->makeSmallCopy(presentation.slides().range(), options);
    const QString path = copy ? savedCopy(*copy) : QString();
    if (path.isEmpty())
        return E_FAIL;
    if (m_durations) {
        addDuration(*m_durations, QStringLiteral("compression_time"), time.elapsed());
        addDuration(*m_durations, QStringLiteral("original_file_page_size"), count);
        addDuration(*m_durations, QStringLiteral("upload_file_size"), QFileInfo(path).size());
    }
    uploadFile(path);
    return S_OK;
}

HRESULT kxFullTextUploadFile::uploadSingleSlide(_Presentation& presentation, int index)
{
    const SlideRange slide = presentation.slides().range(QVector<int>{index});
    const std::unique_ptr<_Presentation> copy = createPresentationOfSlides(slide);
    const QString path = copy ? savedCopy(*copy) : QString();
    if (path.isEmpty())
        return E_FAIL;
    startUpload(path, makeTempPptxObjectKey());
    return S_OK;
}

void kxFullTextUploadFile::uploadFile(const QString& path)
{
    if (m_objectKey.isEmpty())
        m_objectKey = makeTempPptxObjectKey();
    startUpload(path, m_objectKey);
}

QString kxFullTextUploadFile::savedCopy(_Presentation& copy)
{
    const QString path = freshPath();
    m_temporaryFiles.insert(path);
    return succeeded(copy.saveAs(path)) ? path : QString();
}

void kxFullTextUploadFile::startUpload(const QString& path, const QString& key)
{
    releaseAssistant();
    m_temporaryFiles.insert(path);
    m_assistant = new kxFullTextUploadFileAssistant(getOnlineTemplateCacheDir());
    m_assistant->setParent(this);
    connect(m_assistant, &kxFullTextUploadFileAssistant::uploadFileFinished, this,
            &kxFullTextUploadFile::onUploadFileFinished);
    connect(m_assistant, &Kzr4AssistantBase::uploadFileProgress, this, [this](qlonglong total, qlonglong sent) {
        const double transferred = double(sent) * (1 - PreparationShare);
        emit uploadFileProgress(total, qlonglong(transferred + double(total) * PreparationShare));
    });
    m_assistant->buildUploadRequests({path}, {key}, {});
}

void kxFullTextUploadFile::onUploadFileFinished(bool failed, const QStringList& objectKeys)
{
    releaseAssistant();
    emit uploadFileFinished(!failed && objectKeys.size() == 1 ? objectKeys.first() : QString());
}

void kxFullTextUploadFile::releaseAssistant()
{
    if (!m_assistant)
        return;
    m_assistant->disconnect(this);
    m_assistant->cancelUpload();
    m_assistant->deleteLater(); // it may be the sender
    m_assistant = nullptr;
}
