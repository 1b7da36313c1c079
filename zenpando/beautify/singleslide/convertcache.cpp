/*
 * Keeps, per slide, a conversion controller and the state of two steps, recognition and upload. A
 * step notes the slide's revision as it starts, and its result counts only while the slide still
 * has that revision, so an edit makes it outdated without any notice. The finish signals of the
 * controller fill in the flags from which the stages are read. The cache holds its entries in
 * order of use and hands them out as shared pointers, so dropping a slot doesn't take an entry
 * from a worker that still holds it.
 */
#include "zenpando/beautify/singleslide/convertcache.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/charts/chartelements.h"
#include "zenpando/convert/slide/sequentialconvertctrl.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"

#include <QCoreApplication>
#include <QDateTime>

#include <algorithm>

using slide_convert::ConvertParams;
using slide_convert::ErrorCode;
using slide_convert::IConvertCtrl;

namespace
{

constexpr qint64 DayMs = 24 * 60 * 60 * 1000;

} // namespace

ConvertCacheEntry::ConvertCacheEntry(_Slide& slide, std::shared_ptr<IConvertCtrl> conversion)
    : m_slide(&slide)
    , m_presentationLife(slide.presentation().transactionTool().life())
    , m_conversion(std::move(conversion))
{
    // The flags are set before the signal goes on, so a slot that asks for the stage already sees
    // the result. With the entry as context, the connection ends when the entry does.
    connect(m_conversion.get(), &IConvertCtrl::recognizerFinish, this, [this](ErrorCode code) {
        m_recognition.isRunning = false;
        m_recognition.isGood = !code;
        emit recognizerFinish(!code);
    });
    connect(m_conversion.get(), &IConvertCtrl::uploadFinish, this, [this](ErrorCode code) { // of both steps
        m_upload.isRunning = false;
        // Only these two bits spoil the upload; an error of the recognition alone leaves it good.
        m_upload.isGood = !(code & (slide_convert::CompressFailed | slide_convert::UploadFailed));
        m_wasUploaded = m_wasUploaded || m_upload.isGood;
        if (!m_upload.isGood) // else the tree would name an earlier file
            slide_convert::setAttachmentUrl(m_conversion->dataRoot(), {});
        m_uploadTime = QDateTime::currentMSecsSinceEpoch();
        emit uploadFinish(m_upload.isGood);
    });
}

quint64 ConvertCacheEntry::slideRevision() const
{
    // The order matters: the slide is a bare pointer and may be asked only while its presentation
    // lives.
    if (m_presentationLife.expired() || m_slide->isFree())
        return 0;
    // The added 1 keeps a living slide off 0, which is also the revision of a step that never
    // began.
    return std::max(chart::revisionWithCharts(*m_slide), m_slide->lookRevision()) + 1;
}

ConvertCacheEntry::Stage ConvertCacheEntry::stageOf(const Step& step) const
{
    // Comes before the flags: a step begun at revision 8 is needed again once the slide is at 9,
    // even if it is still running.
    if (step.revision != slideRevision())
        return Stage::Needed;
    if (step.isRunning)
        return Stage::Running;
    return step.isGood ? Stage::Done : Stage::Needed;
}

ConvertCacheEntry::Stage ConvertCacheEntry::recognition() const
{
    return stageOf(m_recognition);
}

ConvertCacheEntry::Stage ConvertCacheEntry::upload() const
{
    const Stage stage = stageOf(m_upload);
    // Counted from the end of the upload; at exactly 24 hours the file is old.
    const bool isOld = QDateTime::currentMSecsSinceEpoch() - m_uploadTime >= DayMs;
    return stage == Stage::Done && isOld ? Stage::Needed : stage;
}

bool ConvertCacheEntry::isUpToDate() const
{
    // Compares revisions only, so a step that is still running, or has failed, passes too.
    const quint64 revision = slideRevision();
    return m_recognition.revision == revision && m_upload.revision == revision;
}

void ConvertCacheEntry::startRecognize(const ConvertParams& context)
{
    // Noted before the controller is called, so that a finish signal sent during the call isn't
    // overwritten. The run's id needs the new revision too: presentation 3, slide 256 and revision
    // 8 give "3_256_8".
    m_recognition = {slideRevision(), true, false};
    m_runId = QStringLiteral("%1_%2_%3")
                  .arg(m_slide->presentation().id())
                  .arg(m_slide->id())
                  .arg(m_recognition.revision);
    m_conversion->recognizer(context);
}

void ConvertCacheEntry::startUpload(const ConvertParams& context, bool keepsStandardLayouts)
{
    m_upload = {slideRevision(), true, false};
    m_conversion->upload(context, keepsStandardLayouts);
}

void ConvertCacheEntry::keepOver(const std::function<void()>& edit)
{
    const quint64 before = slideRevision();
    edit();
    // Only steps that were current before the edit move along. If it takes the slide from 8 to 11,
    // a step at 8 goes to 11, while one at 5 stays outdated.
    for (Step* step : {&m_recognition, &m_upload})
        if (step->revision == before)
            step->revision = slideRevision();
}

ConvertCache* ConvertCache::instance()
{
    return ZenPandoManager::instance()->service<ConvertCache>([] { return new ConvertCache; });
}

ConvertCache::ConvertCache(int maxCost, QObject* parent)
    : QObject(parent)
    , m_maxCost(maxCost)
{
    if (const auto* notices = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter())
        connect(notices, &KxSceneBeautifyNotifyFilter::itemRemove, this, &ConvertCache::onDocumentDestroy);
    // Connected by name, since QCoreApplication itself declares no such signal; renaming the slot
    // would break this only at run time.
    if (qApp)
        connect(qApp, SIGNAL(signalReduceMemory()), this, SLOT(onBeautifyReduceMemory()));
}

std::shared_ptr<ConvertCacheEntry> ConvertCache::find(const _Slide& slide)
{
    const auto found = std::ranges::find_if(m_slots, [&](const Slot& slot) {
        return slot.documentId == slide.presentation().id() && slot.slideId == slide.id();
    });
    if (found == m_slots.end())
        return nullptr;
    // Moves the found slot to the end and keeps the order of the others: A, B, C becomes B, C, A
    // when A is asked for. The need functions come through here too, so asking counts as use.
    std::rotate(found, found + 1, m_slots.end());
    return m_slots.back().entry;
}

std::shared_ptr<ConvertCacheEntry> ConvertCache::obtain(_Slide& slide)
{
    if (std::shared_ptr<ConvertCacheEntry> known = find(slide))
        return known;
    const auto entry = std::make_shared<ConvertCacheEntry>(
        slide, std::shared_ptr<IConvertCtrl>(slide_convert::createSequentialConvertCtrl()));
    m_slots.push_back({slide.presentation().id(), slide.id(), entry});
    // The new slot is last and so the last to be trimmed. Even with a limit of 0 the caller gets
    // its entry.
    setMaxCost(m_maxCost);
    return entry;
}

void ConvertCache::setMaxCost(int slides)
{
    m_maxCost = slides;
    if (const int surplus = int(m_slots.size()) - slides; surplus > 0)
        m_slots.erase(m_slots.begin(), m_slots.begin() + surplus);
}

bool ConvertCache::needRecognize(const _Slide* slide)
{
    const std::shared_ptr<ConvertCacheEntry> entry = slide ? find(*slide) : nullptr;
    return !entry || entry->recognition() != ConvertCacheEntry::Stage::Done;
}

bool ConvertCache::needUpload(const _Slide* slide)
{
    const std::shared_ptr<ConvertCacheEntry> entry = slide ? find(*slide) : nullptr;
    // The first test also guards the second: without an entry it is true, and the null pointer
    // isn't touched.
    return needRecognize(slide) || entry->upload() != ConvertCacheEntry::Stage::Done;
}

void ConvertCache::removeDocument(quint32 documentId)
{
    std::erase_if(m_slots, [&](const Slot& slot) { return slot.documentId == documentId; });
}

void ConvertCache::dropChangedSlides(quint32 documentId, int keptSlideId)
{
    // Entries whose recognition failed or never began go as well; one that is running on the
    // present content stays.
    std::erase_if(m_slots, [&](const Slot& slot) {
        return slot.documentId == documentId && slot.slideId != keptSlideId &&
               slot.entry->recognition() == ConvertCacheEntry::Stage::Needed;
    });
}

void ConvertCache::onDocumentDestroy(_Presentation* presentation)
{
    if (presentation)
        removeDocument(presentation->id());
}

void ConvertCache::onBeautifyReduceMemory()
{
    // The two used last remain, and 2 stays the limit afterwards, because setMaxCost() stores it.
    setMaxCost(2);
}
