/*
 * Turns the wishes to insert, change or preview a timeline into one stored request and follows it
 * to its end. begin keeps the request, reads the template records and starts the fetch;
 * onDownloadTemplateData then names the files to load, and applyTemplate picks the work by the
 * task. The request, its records and its animation file are members, so a new request replaces the
 * former one. The getters stand apart from this and read the current slide, except for the
 * remembered colours.
 */
#include "zenpando/scene/timeline/ktimelinedataservice.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/map_values.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/template_summaries.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/slides/timeline_slides.h"
#include "zenpando/document/slides/view_access.h"

#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/runtime/jsonhelper.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

} // namespace

// Needs both a style and events: style "1" without events counts as none, and so do events with
// style "0".
bool TimelineChoice::hasEmphasis() const
{
    return !emphasisStyle.isEmpty() && emphasisStyle != QLatin1String("0") && !emphasis.isEmpty();
}

KTimelineDataService* ZenPandoManager::getTimelineDataService()
{
    return service<KTimelineDataService>([] { return new KTimelineDataService; });
}

KTimelineDataService::KTimelineDataService(QObject* parent)
    : KPandoBeautifyMultiOnlineDataServiceBase(parent)
{
    connect(this, &KTimelineDataService::applyTemplteFinish, this, &KTimelineDataService::end);
    connect(this, &KTimelineDataService::downloadTemplateFailed, this, [this] { end(false); });
    connect(this, &KTimelineDataService::requestCancelled, this, [this] { end(false); });
    // This signal also comes with "ok", which is no failure and must not end the request.
    connect(this, &KTimelineDataService::downloadFailedWithMessage, this, [this](const QString& result) {
        if (result != QLatin1String("ok"))
            end(false);
    });
}

void KTimelineDataService::insertTimeLine(int slideIndex, const TimelineChoice& choice, QObject* asker)
{
    begin({Task::Insert, choice, NewSlidePlace(slideIndex), {}, {}, {}}, asker);
}

void KTimelineDataService::changeTimeLine(int slideIndex, const TimelineChoice& choice, TimelineChange change,
                                          QObject* asker)
{
    sendRightPressToMainWindow(); // the text that is being edited may have to go
    // The slide is held by reference and not by number, because slides can be added, moved or
    // deleted while the files load.
    begin({Task::Change, choice, {}, SlideReference(getActivePresentationSlide(slideIndex)), change, {}}, asker);
}

void KTimelineDataService::requestTimeLinePreview(int slideIndex, const TimelineChoice& choice, const QSize& size,
                                                  QObject* asker)
{
    begin({Task::Preview, choice, NewSlidePlace(slideIndex), {}, {}, size}, asker);
    emit timeLineGetPreviewProgress(1);
}

void KTimelineDataService::begin(const Request& request, QObject* asker)
{
    // The stored request and the flag change only after this call, so whatever is told during it
    // still meets the state of the former request.
    beginRequest(false, asker);
    m_request = request;
    m_isEnded = false;
    m_animationFile.clear();
    if (const QVariantMap& animation = request.choice.animation; !textIn(animation, "storageUrl").isEmpty())
        setFile(m_animationFile, textIn(animation, "storageUrl"), {}, textIn(animation, "md5"), {});
    QStringList ids;
    if (parseTemplateInfo(request.choice.templateInfo))
        for (const auto& record : m_templateInfoList)
            ids.append(record->sid);
    // The last two records are looks of events and no slides, so three records make one slide, and
    // two make none and fail here. The failure is queued, so the caller is back from this call
    // before it hears of it.
    if (slideCount() < 1 || !downloadOrBulkFetch(request.choice.files, ids))
        queueFailure();
}

// Whatever it was, it ends once.
void KTimelineDataService::end(bool ok)
{
    // The exchange sets the flag and hands back its old value, so a second signal for the same
    // request emits nothing. Inserts and previews also end here, but without a signal of their
    // own.
    if (!std::exchange(m_isEnded, true) && m_request.task == Task::Change)
        emit timeLineChanged(ok);
}

bool KTimelineDataService::parseTemplateInfo(const QVariantMap& info)
{
    templateInfo().clear();
    clearTemplateInfos();
    for (const QVariant& entry : info.value(QStringLiteral("slides")).toList()) {
        const QVariantMap slide = entry.toMap();
        // Records keep the order of "slides". slideCount and emphasize count from the end of the
        // list, so another order would take a slide for a look.
        KMatchTemplateInfo& record = addTemplateInfo();
        record.category = textIn(info, "cat");
        record.tdx = textIn(info, "tdx");
        record.tid = textIn(info, "id");
        record.sid = textIn(slide, "sid");
        record.stp = textIn(slide, "stp");
        record.sdx = slide.value(QStringLiteral("sdx")).toInt();
        record.fileType = slide.value(QStringLiteral("file_type")).toInt();
    }
    // Information without any "slides" still passes here; begin then refuses it by its slide
    // count.
    return !info.isEmpty();
}

void KTimelineDataService::onDownloadTemplateData()
{
    Records files = templateInfos();
    // The animation joins only this local list. In m_templateInfoList it would be counted as one
    // of the two looks.
    if (!m_animationFile.url.isEmpty())
        files.push_back(&m_animationFile);
    downloadBeautifyTemplate(files);
}

bool KTimelineDataService::applyTemplate()
{
    switch (m_request.task) {
    case Task::Insert:
        return insertForUser();
    case Task::Change:
        return changeForUser();
    case Task::Preview:
        return preview();
    case Task::None:
        break;
    }
    return false;
}

QString KTimelineDataService::getCurrentTimeLineInfo()
{
    QVariantMap info;
    _Slide* slide = getCurrentSlide();
    if (!slide || failed(currentSlideTimelineInfo(&info)))
        return {};
    // keys() returns a copy, so entries can be removed during the loop. Those of closed
    // presentations go.
    for (const auto& key : m_slideColors.keys())
        if (!DocumentCollection::instance().findPresentationById(key.first))
            m_slideColors.remove(key);
    // An empty list isn't stored, so colours remembered earlier for this slide stay.
    if (const QStringList colors = themeAccentColors(slide); !colors.isEmpty())
        m_slideColors.insert({slide->presentation().id(), slide->id()}, colors);
    return JsonHelper::variantMapSerialize(info);
}

QString KTimelineDataService::getTimeLineItemCount() const
{
    return currentSlideItemCount();
}

QString KTimelineDataService::getMinMaxCount() const
{
    QString range;
    return succeeded(currentSlideTimelineItemRange(&range)) ? range : QString();
}

QString KTimelineDataService::getTimeLineType() const
{
    return currentSlideTagText(TagKey::timelineType);
}

QStringList KTimelineDataService::getSlideColorScheme(_Slide* slide) const
{
    // A slide that getCurrentTimeLineInfo hasn't met gives an empty list.
    return slide ? m_slideColors.value({slide->presentation().id(), slide->id()}) : QStringList();
}
