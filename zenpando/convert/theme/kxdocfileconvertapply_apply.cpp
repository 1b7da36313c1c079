// From the service's theme to the user's decision.
#include "zenpando/convert/theme/kxdocfileconvertapply.h"

#include "host/addons/kpomraaccount.h"
#include "host/document/presentation.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/language.h"
#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"
#include "zenpando/convert/theme/restore_theme_data.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/slides/slide_kinds.h"

#include <QDateTime>
#include <QJsonObject>
#include <QPointer>

#include <numeric>

using slide_theme::OneClickTheme;
using slide_theme::TemplataData;

namespace doc_to_theme
{

// Runs after the source has reached the service, and again from onRetryClicked, so the URL and
// style flag of an earlier attempt are cleared first. Without that, a retry could apply the old
// URL or report SecondStyle for its first style.
void KxDocFileConvertApply::convertFile()
{
    m_stepTimer.emplace(&m_times->durations(), "rec_response_time");
    m_templateUrl.clear();
    m_hasStyle = false;
    m_step = Converting;
    if (!m_source.isCloudFile())
        tell(FrontDisplayState::Uploaded);
    if (m_step != Converting) // a listener has stopped it
        return;
    // The task is made and connected once and then reused by retries. Connecting again would
    // deliver its signals twice.
    if (!m_task) {
        m_task = std::make_unique<KConvertThemeTemplate>();
        KConvertThemeTemplate* task = m_task.get();
        connect(task, &KConvertThemeTemplate::sigExtractFinish, this, [this] {
            // A drive file was not reported as uploaded above, so both states are told here. The
            // page sees 1 and then 2 for either kind of source.
            if (m_source.isCloudFile())
                tell(FrontDisplayState::Uploaded);
            tell(FrontDisplayState::Extracted);
        });
        connect(task, &KConvertThemeTemplate::sigGenarateColorFinish, this, &KxDocFileConvertApply::onStyleGenerated);
        connect(task, &KConvertThemeTemplate::sigGenarateFontFinish, this, &KxDocFileConvertApply::onStyleGenerated);
        // Only stored here. applyTemplate reads it once sigSucceed arrives.
        connect(task, &KConvertThemeTemplate::sigExportingFileFinish, this,
                [this](const QString& url) { m_templateUrl = url; });
        connect(task, &KConvertThemeTemplate::sigExportFinished, this, &KxDocFileConvertApply::onExportFinished);
        connect(task, &KConvertThemeTemplate::sigFaild, this, &KxDocFileConvertApply::onConvertFailed);
        // Queued, so the task has returned from its emit before applyTemplate runs, which may go
        // as far as halt and stop that same task.
        connect(task, &KConvertThemeTemplate::sigSucceed, this, &KxDocFileConvertApply::applyTemplate,
                Qt::QueuedConnection);
    }
    if (!m_task->start(m_source))
        fail(FrontDisplayState::Failed, "convert file error");
}

void KxDocFileConvertApply::onStyleGenerated()
{
    // Colours and fonts share this slot and may come in either order. The exchange returns the old
    // flag: false at the first signal, which tells 3, and true at the second, which tells 4.
    tell(std::exchange(m_hasStyle, true) ? FrontDisplayState::SecondStyle : FrontDisplayState::FirstStyle);
}

void KxDocFileConvertApply::onExportFinished(const QJsonObject& data, const QString& requestId)
{
    const QJsonObject facts = data["dw_info"].toObject();
    // One key is forced to an integer, so a value that is not a whole number becomes "0". Of the
    // others, booleans, strings and numbers are kept as text, while nulls, arrays and objects are
    // dropped.
    for (auto fact = facts.begin(); fact != facts.end(); ++fact)
        if (fact.key() == "theme_color_generate")
            m_collected[fact.key()] = QString::number(fact->toInt());
        else if (fact->isBool() || fact->isString() || fact->isDouble())
            m_collected[fact.key()] = fact->toVariant().toString();
    m_collected["template_task_id"] = requestId;
}

void KxDocFileConvertApply::onConvertFailed(int code, const QString& message)
{
    static const QMap<int, FrontDisplayState> states{{40413, FrontDisplayState::TooLarge},
                                                     {40414, FrontDisplayState::Unreadable},
                                                     {40415, FrontDisplayState::NoSlides}};
    // A code that is not in the map ends as Failed. 40414, for instance, gives Unreadable, which
    // the page gets as -2.
    fail(states.value(code, FrontDisplayState::Failed),
         QStringLiteral("convert failed errorCode =  %1Error String :%2").arg(code).arg(message));
}

void KxDocFileConvertApply::applyTemplate()
{
    // The queued call can arrive after the user has stopped.
    if (isOver())
        return;
    m_stepTimer.reset();
    if (!m_cachedTemplate && m_templateUrl.isEmpty()) // a retry asks the service again
        return fail(FrontDisplayState::Failed, "start apply error");
    m_step = Applying;
    _Presentation* presentation = target();
    if (!presentation)
        return halt(); // nobody is left to see a failure
    tell(FrontDisplayState::Applying);
    // The tell above may have led to halt, which sets Stopped. Going on would open a transaction
    // that nobody closes.
    if (m_step != Applying)
        return;
    // What is made of the open presentation itself is only kept for others.
    if (m_localPath.isEmpty() || presentation->fullName() != m_localPath)
        applyToPresentation(*presentation);
    else if (m_cachedTemplate)
        onApplyFinished();
    else
        downloadOnly();
}

void KxDocFileConvertApply::applyToPresentation(_Presentation& presentation)
{
    // The transaction outlives a failed attempt: a retry gets a new engine but goes on in the same
    // transaction, so one commit or one reset covers all attempts.
    if (!m_transaction) {
        presentation.transactionTool().readyForUser();
        m_transaction = std::make_unique<slide_theme::ThemeTrans>(&presentation);
        m_transaction->begin(ovrt::kCachedTr("zenpando_translate", "StyleClone", "ZenPando_StyleClone"));
    }
    m_engine = std::make_unique<OneClickTheme>();
    OneClickTheme* engine = m_engine.get();
    // Only Applying moves on to Styling, so a late signal can't revive a stopped flow. The
    // difference shows in the report of onStopClicked: "4" before the download is done, "5" after
    // it.
    connect(engine, &OneClickTheme::downloadSuccess, this, [this] {
        if (m_step == Applying)
            m_step = Styling;
    });
    const auto onFailure = [this] { fail(FrontDisplayState::Failed, "apply failed "); };
    // These are queued because the slots can end in stopEngine, which should not happen inside the
    // engine's own emit. A call already queued is not withdrawn by a disconnect, hence the checks
    // at the top of onApplyFinished.
    connect(engine, &OneClickTheme::success, this, &KxDocFileConvertApply::onApplyFinished, Qt::QueuedConnection);
    connect(engine, &OneClickTheme::failure, this, onFailure, Qt::QueuedConnection);
    connect(engine, &OneClickTheme::downloadFailure, this, onFailure, Qt::QueuedConnection);
    connect(engine, &OneClickTheme::applyThemeCollectInfo, this,
            [this](int texts, int textsRemoved, int textsOverlapping, int others, int othersRemoved,
                   int othersOverlapping) {
                m_collected["apply_text_page"] = QString::number(texts);
                m_collected["apply_overlapping_text_page"] = QString::number(textsOverlapping);
                m_collected["apply_text_delete_shape"] = QString::number(textsRemoved);
                m_collected["apply_special_page"] = QString::number(others);
                m_collected["apply_overlapping_special_page"] = QString::number(othersOverlapping);
                m_collected["apply_special_delete_shape"] = QString::number(othersRemoved);
            });

    // A cached theme is handed over as it is. Only a fresh one gets restore data, which carries
    // the cache object and the key for it.
    const TemplataData* given = m_cachedTemplate ? &*m_cachedTemplate : nullptr;
    if (!given)
        engine->setRestoreData(restoreData());
    const QVariantMap info{{"lists", themeFiles()}, {"templateInfo", QVariantMap{{"first_entry", m_entrance}}}};
    // Slide indexes from zero: three slides give 0, 1, 2.
    std::vector<int> slides(presentation.slides().count());
    std::iota(slides.begin(), slides.end(), 0);
    // With no slides, or only blank content, there is nothing to restyle slide by slide, so the
    // theme is replaced as a whole.
    if (slides.empty() || BEAUTIFYDOCUMENT::isBlankPresentation(&presentation))
        engine->replaceTheme(&presentation, info, {}, given);
    else
        engine->applyTheme({}, &presentation, slides, info, {}, QDateTime::currentMSecsSinceEpoch(), m_times, given);
}

QVariantList KxDocFileConvertApply::themeFiles() const
{
    return {QVariantMap{{"storage_url", m_templateUrl}, {"isCustom", true}, {"checkLocal", false}}};
}

// The cache key is the fingerprint of the source, so the theme belongs to the file's fingerprint
// and not to its path. Both the engine and downloadOnly take their data from here.
ThemeRestoreData KxDocFileConvertApply::restoreData() const
{
    const auto cache = std::make_shared<slide_theme::cache::LocalTemplateCacheHepler>();
    cache->setKey(m_fingerprint);
    return {m_mapping, cache};
}

// Fetches the theme and hands it to restoreDocumentThemeData without an engine or a transaction,
// so the open presentation is not restyled and finishApply has nothing to commit from here.
void KxDocFileConvertApply::downloadOnly()
{
    m_download = slide_theme::createCloudTemplate(false);
    connect(m_download.get(), &slide_theme::ICloudTemplate::downloadSuccess, this,
            [this](int, const TemplataData& theme) {
                if (isOver())
                    return;
                restoreDocumentThemeData(theme, restoreData(), m_times.get());
                onApplyFinished();
            });
    connect(m_download.get(), &slide_theme::ICloudTemplate::downloadFailure, this,
            [this] { fail(FrontDisplayState::Failed, "download template error"); });
    // A request that can't even be started gives no signal to wait for, so it is failed here.
    if (!m_download->takeReply({{"lists", themeFiles()}}))
        fail(FrontDisplayState::Failed, "download template error");
}

// Reached from the engine, from downloadOnly, or directly when the theme of the open file is
// already cached. After a failure it does nothing until a retry has cleared m_failure.
void KxDocFileConvertApply::onApplyFinished()
{
    if (isOver() || m_failure)
        return;
    // The total ends before the user is asked, so the time taken to decide is not counted.
    m_totalTimer.reset();
    m_work.reset();
    tell(FrontDisplayState::Finished);
    if (m_step == Stopped) // a listener wanted it so
        return;
    m_step = Finished;
    // An answer that came earlier, even from within the tell above, found m_step not yet Finished
    // and was only stored. It is carried out here.
    if (m_decision)
        finishApply();
}

// The decision is stored in any case. After a failure the page is told that failure again; while
// the work still runs, onApplyFinished picks the decision up.
void KxDocFileConvertApply::onFrontFinish(bool isAccepted)
{
    m_decision = isAccepted;
    if (m_failure)
        tell(*m_failure);
    else if (m_step == Finished)
        finishApply();
}

// Needs m_decision to be set. The engine goes first, then the transaction is committed if the user
// accepted and the presentation is still open; otherwise it is dropped uncommitted.
void KxDocFileConvertApply::finishApply()
{
    const bool isAccepted = *m_decision;
    m_collected["user_accept"] = isAccepted ? "true" : "false";
    stopEngine();
    if (m_transaction && isAccepted && target())
        m_transaction->commit();
    m_transaction.reset();
    if (!m_cachedTemplate)
        postCloneRulesEvent();
    m_step = Stopped; // it can't be decided twice
    emit sigFinished(true);
}

void KxDocFileConvertApply::onRetryClicked()
{
    if (!m_failure || isOver())
        return;
    KPomraAccount* account = getPomraAccount();
    // After signing in, the whole method runs again and checks anew. If the user did not sign in,
    // the failure is told once more so that the page can offer the retry again. The flow may be
    // gone by then, hence the QPointer.
    if (account && !account->isSignedIn()) {
        account->signIn({}, [self = QPointer(this)] {
            const KPomraAccount* now = getPomraAccount();
            if (self && now && now->isSignedIn())
                self->onRetryClicked();
            else if (self && self->m_failure)
                self->tell(*self->m_failure);
        });
        return;
    }
    // Has to be cleared before the step runs, since onApplyFinished ignores a success while a
    // failure is set.
    m_failure.reset();
    startCollectInfo();
    switch (m_step) {
    case AskingTime:
        return requestServerTime();
    case Fingerprint:
        return getFileFingerprint();
    case CloudChecksum:
        return getCloudFileChecksum();
    case Compressing:
        return compressAndUploadFile();
    case Uploading:
        return uploadCompressedFile();
    case Converting:
        return convertFile();
    // Applying and Styling land here. The old engine is dropped, the open transaction stays, and
    // applyTemplate sets the step back to Applying.
    default:
        stopEngine();
        return applyTemplate();
    }
}

void KxDocFileConvertApply::onStopClicked()
{
    // Finished is let through on purpose of the check: a stop while the user is deciding drops the
    // transaction like a refusal, but ends with sigFinished(false).
    if (m_step == Stopped)
        return;
    static const QMap<int, QString> reported{
        {Compressing, "1"}, {Uploading, "2"}, {Converting, "3"}, {Applying, "4"}, {Styling, "5"}};
    m_collected["user_terminate"] = "true";
    // Read before halt overwrites m_step. A step outside the map, such as Fingerprint, is reported
    // as an empty string.
    m_collected["user_terminate_steps"] = reported.value(m_step);
    m_collected["user_terminate_time"] = QString::number(QDateTime::currentMSecsSinceEpoch() - m_startTime);
    postCloneRulesEvent();
    halt();
}

void KxDocFileConvertApply::halt()
{
    // Set first, so that whatever the calls below set off finds the flow over and returns.
    m_step = Stopped;
    m_work.reset();
    if (m_uploader)
        m_uploader->cancelUpload();
    if (m_task)
        m_task->stop();
    if (m_download)
        m_download->stop();
    stopEngine();
    m_transaction.reset();
    emit sigFinished(false);
}

// Before any step of the document is closed: the engine's own stands inside it.
void KxDocFileConvertApply::stopEngine()
{
    if (!m_engine)
        return;
    // Disconnected before the stop, so that nothing it emits comes back here. Deletion is deferred
    // because this may run below a call of the engine, and the released pointer makes a second
    // call harmless.
    m_engine->disconnect(this);
    m_engine->stop();
    m_engine.release()->deleteLater();
}

void KxDocFileConvertApply::postCloneRulesEvent()
{
    m_collected["total_apply_theme_local_time"] = QString::number(QDateTime::currentMSecsSinceEpoch() - m_startTime);
    EventArgs values = m_collected;
    postTelemetryEvent("pomra_changetheme_clonerules", values);
}

} // namespace doc_to_theme
