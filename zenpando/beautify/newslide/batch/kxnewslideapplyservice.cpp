/*
 * Asks a web service for the files of a batch, downloads each as soon as its address arrives and
 * inserts it into the presentation. beginApply stores the batch and its place, applyPage posts one
 * request, readEvents and onUrl turn the answers into downloads, and onDownloadResourceSuccess
 * inserts. The request and the downloads run side by side; each calls finishIfDone at its end,
 * which closes the round when neither is left. m_slides outlives a round: its ids, addresses and
 * file paths tell retryApply what remains to be done.
 */
#include "zenpando/beautify/newslide/batch/kxnewslideapplyservice.h"

#include "zenpando/beautify/newslide/decklook.h"
#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/map_values.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/designs/theme_info.h"
#include "zenpando/online/downloads/templatedownloadrunners.h"
#include "zenpando/theme/oneclick/cloudfont.h"
#include "zenpando/web/pomra/khttpaccesssseventsaccess.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/base/openwork.h"
#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/net/kcommonhttpaccess.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kxloggerlite.h"

#include <QCoreApplication>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Limits the pause between two pieces of data, not the whole request, because readEvents starts
// the timer again.
constexpr int longestSilence = 30000; // ms
constexpr int usualBackground = 1;
constexpr int colorChange = 16; // its kind, for the service
// These numbers leave the program as "status" in reportApply.
enum Status : int { Inserted = 0, NotFetched = 1, NotInserted = 6 };

void writeLog(const QString& text)
{
    KxLoggerLite::writeInfo(QStringLiteral("zenpando_beautify_newslide"), text);
}

QJsonObject fontNames(const drawing::FontCollection& fonts)
{
    return {{QStringLiteral("latin"), fonts.latinFont()}, {QStringLiteral("east_asian"), fonts.eastAsianFont()}};
}

// The font names come from the master of the current slide. Without a slide or a master
// "font_infos" is an empty object, while the other two values still come from the theme.
QJsonObject themeFontInfo()
{
    const ThemeInfo theme = getPresentationThemeInfo();
    const _Slide* slide = getCurrentSlide();
    const _Master* master = slide ? slide->master() : nullptr;
    QJsonObject fonts;
    if (master)
        fonts = {{QStringLiteral("major"), fontNames(master->fontScheme().majorFont())},
                 {QStringLiteral("minor"), fontNames(master->fontScheme().minorFont())}};
    return {{QStringLiteral("font_infos"), fonts},
            {QStringLiteral("is_custom_font"), theme.isCustomFont},
            {QStringLiteral("theme_font_name"), theme.fontSchemeName}};
}

QJsonObject themeColorInfo()
{
    // A style number of 0 or below is replaced by 1.
    const int background = currentViewBackgroundStyleNumber();
    return {{QStringLiteral("color_scheme"), QJsonArray::fromStringList(getPresentationThemeInfo().colors)},
            {QStringLiteral("background_index"), background > 0 ? background : usualBackground},
            {QStringLiteral("change_color_type"), colorChange}};
}

} // namespace

KxNewSlideApplyService::KxNewSlideApplyService(QObject* parent)
    : QObject(parent)
{
}

KxNewSlideApplyService::~KxNewSlideApplyService()
{
    stopApplyService();
}

void KxNewSlideApplyService::beginApply(const QVector<SlideInfo>& slides, const ApplyParams& params)
{
    stopApplyService();
    // Fonts are remembered for one batch. retryApply keeps them, so another try does not load the
    // same font again.
    m_fonts.reset();
    m_fontSums.clear();
    m_slides = slides;
    m_params = params;
    // With 0 the first insertion opens an undo step of its own.
    m_step = 0;
    const _Presentation* presentation = getActivePresentation();
    // Taken now, before anything is fetched, because the files arrive while the user may go on
    // working.
    m_place = NewSlidePlace(presentation ? presentation->contentFlag() : 0);
    applyPage();
}

// Keeps the slides, the place and the last undo step, so late slides still find their position and
// can join the earlier step.
void KxNewSlideApplyService::retryApply()
{
    stopApplyService();
    applyPage();
}

void KxNewSlideApplyService::stopApplyService()
{
    endRequest();
    if (m_downloads) {
        // The runner lives on until the event loop deletes it, and a late result must not reach
        // this object. It can't be deleted at once, since finishIfDone may get here from one of
        // its own signals.
        m_downloads->disconnect(this);
        m_downloads->deleteLater();
        m_downloads.clear();
    }
    m_pendingDownloads = 0;
    // finishIfDone does nothing without m_work, which is why a stopped batch sends no
    // sigApplyFinish.
    m_work.reset();
}

void KxNewSlideApplyService::applyPage()
{
    writeLog(QStringLiteral("apply page: %1 slides").arg(m_slides.size()));
    m_work = std::make_unique<OpenWork>(QStringLiteral("new slides"));
    m_asked.clear();
    QJsonArray wishes;
    for (int i = 0; i < m_slides.size(); ++i) {
        const SlideInfo& slide = m_slides[i];
        if (slide.id == -1)
            continue;
        // The address is known already. Without a file the download was broken off and starts
        // again; with one the insertion has failed, and nothing is repeated.
        if (!slide.url.isEmpty()) {
            if (slide.filePath.isEmpty())
                downloadResource(i);
            continue;
        }
        QJsonObject wish{{QStringLiteral("id"), slide.id}};
        if (slide.rid != -1)
            wish.insert(QStringLiteral("rid"), slide.rid);
        // isUserLayout rules out both infos. A slide with only isUserColor sends theme_color_info
        // and no theme_font_info.
        if (!slide.isUserLayout && slide.isUserFont)
            wish.insert(QStringLiteral("theme_font_info"), themeFontInfo());
        if (!slide.isUserLayout && slide.isUserColor)
            wish.insert(QStringLiteral("theme_color_info"), themeColorInfo());
        wishes.append(wish);
        m_asked.append(i);
    }
    // Goes out even with no wishes left; the end of the request then leads to finishIfDone.
    requestUrl(wishes);
}

void KxNewSlideApplyService::requestUrl(const QJsonArray& wishes)
{
    const QJsonObject body{{QStringLiteral("download_key"), m_params.downloadKey},
                           {QStringLiteral("channel"), m_params.channel},
                           {QStringLiteral("sub_channel"), QStringLiteral("pc_pomra_lumeo_newslide")},
                           {QStringLiteral("client_type"), QStringLiteral("newslide")},
                           {QStringLiteral("component"), m_params.entrance},
                           {QStringLiteral("rmsp"), KPomraUtils::makeRmspValue(QString::fromLatin1(getModuleAppTag()))},
                           {QStringLiteral("guid"), KDcInfoCDetail::getGuid()},
                           {QStringLiteral("uuid"), KDcInfoCDetail::getUuid()},
                           {QStringLiteral("hdid"), KDcInfoCDetail::getHdid()},
                           {QStringLiteral("dist"), KDcInfoCDetail::getMC()},
                           {QStringLiteral("download_mbs"), wishes}};
    QNetworkRequest request(QUrl(getDomainUrlWithPath(QStringLiteral("pomraapiquarx"),
                                                      QStringLiteral("/beautify/mb/sse/newslide/batch_download"))));
    setZqClientHeaders(request, QStringLiteral("newslide"));
    request.setRawHeader("Content-Type", "application/json; charset=utf8");
    request.setRawHeader("Accept", "text/event-stream");
    applyPomraLoginCookies(request, &m_network);
    const QByteArray text = QJsonDocument(body).toJson(QJsonDocument::Compact);
    writeLog(QStringLiteral("asking for %1 files, %2 bytes").arg(wishes.size()).arg(text.size()));
    m_reply = m_network.post(request, text);
    // Data is announced from the event loop at the earliest, so readEvents will find m_access,
    // which is set just below.
    connect(m_reply, &QNetworkReply::readyRead, this, &KxNewSlideApplyService::readEvents);
    m_access = std::make_unique<KCommonHttpAccess>(m_reply, QString(), longestSilence);
    connect(m_access.get(), &KCommonHttpAccess::done, this, &KxNewSlideApplyService::onRequestFinished);
    m_access->go();
}

void KxNewSlideApplyService::endRequest()
{
    // readEvents uses m_access unchecked, so the reply must be silenced before m_access is taken
    // away.
    if (m_reply)
        m_reply->disconnect(this);
    // finishIfDone reads an empty m_reply as "no request is running".
    m_reply.clear();
    m_access.reset(); // which aborts it
}

void KxNewSlideApplyService::readEvents()
{
    // Anything that arrives starts the time limit afresh, also events of a type that is passed
    // over below.
    m_access->startTimer();
    const QPointer<QNetworkReply> reply = m_reply;
    for (const QString& event : takeServerEvents(*reply)) {
        const QVariantMap map = QJsonDocument::fromJson(event.toUtf8()).object().toVariantMap();
        if (textIn(map, "type") == QLatin1String("newslide_batch_download_result"))
            onUrl(map.value(QStringLiteral("data")).toMap());
        if (reply != m_reply) // a listener has stopped all
            return;
    }
}

// The service counts the slides of this request, which may be only some of the batch.
void KxNewSlideApplyService::onUrl(const QVariantMap& result)
{
    // If slides 0 and 2 of four are finished, m_asked is {1, 3}, and an answer with index 1 means
    // slide 3. A missing or unknown index gives -1 and counts as a failure, as does an empty
    // address.
    const int index = m_asked.value(result.value(QStringLiteral("index"), -1).toInt(), -1);
    if (index == -1 || textIn(result, "url").isEmpty())
        return singleApplyFail(ResourceFail, NotFetched);
    SlideInfo& slide = m_slides[index];
    // A second download would insert the same slide once more.
    if (!slide.url.isEmpty())
        return; // told twice
    slide.url = textIn(result, "url");
    slide.md5 = textIn(result, "md5");
    // A slide that takes the user's fonts needs none of its own. For the others the key depends on
    // whether a "rid" was sent.
    if (!slide.isUserFont)
        slide.fonts =
            result.value(slide.rid != -1 ? QStringLiteral("theme_font") : QStringLiteral("meta_font")).toList();
    downloadFont(slide);
    downloadResource(index);
}

void KxNewSlideApplyService::onRequestFinished()
{
    // Has to be read before endRequest drops m_access. Downloads that have begun go on after a
    // broken request, and finishIfDone waits for them.
    if (m_access->isTimeout() || m_access->isNetworkError())
        m_status = NotFetched;
    endRequest();
    finishIfDone();
}

// Slides don't wait for them.
void KxNewSlideApplyService::downloadFont(const SlideInfo& slide)
{
    QVariantList fonts;
    for (int i = 0; i < slide.fonts.size(); ++i) {
        const QVariantMap entry = slide.fonts[i].toMap();
        const QString md5 = textIn(entry, "md5");
        // The same font is loaded once for the batch, however many slides name it. Without an md5
        // two entries can't be compared, so such an entry is always taken.
        if (entry.isEmpty() || (!md5.isEmpty() && m_fontSums.contains(md5)))
            continue;
        m_fontSums.insert(md5);
        const QString name = textIn(entry, "resource_name");
        fonts.append(QVariantMap{{QStringLiteral("id"), entry.value(QStringLiteral("mb_id"), i)},
                                 {QStringLiteral("name"), name.isEmpty() ? md5 : name},
                                 {QStringLiteral("md5"), md5},
                                 {QStringLiteral("file_url"), textIn(entry, "storage_url")},
                                 {QStringLiteral("font_type"), 1}});
    }
    if (fonts.isEmpty())
        return;
    // stopApplyService leaves this object alone, so fonts go on loading after the slides are done
    // or the user has stopped.
    if (!m_fonts)
        m_fonts = std::make_unique<slide_theme::CloudFont>();
    m_fonts->download(fonts);
}

void KxNewSlideApplyService::downloadResource(int index)
{
    if (!m_downloads) {
        m_downloads = new TemplateDownloadRunners(this);
        connect(m_downloads, &TemplateDownloadRunners::success, this,
                &KxNewSlideApplyService::onDownloadResourceSuccess);
        connect(m_downloads, &TemplateDownloadRunners::failure, this,
                &KxNewSlideApplyService::onDownloadResourceFailure);
    }
    // Counted before the start, so that finishIfDone can't take the round for finished when a
    // result comes quickly.
    ++m_pendingDownloads;
    m_downloads->download(index, m_slides[index].url, m_slides[index].md5, this, true);
}

void KxNewSlideApplyService::onDownloadResourceSuccess(int index, const QString& path)
{
    reportDownload(index, true);
    --m_pendingDownloads;
    m_slides[index].filePath = path;
    if (insertSlide(index)) {
        // Marks the slide as done for another try. Its entry stays, because positionFor uses the
        // inserted slide as an anchor for those behind it.
        m_slides[index].id = -1;
        m_status = Inserted;
        emit sigSingleApplySuccess(index);
    } else {
        // The slide keeps its address and file, and applyPage therefore leaves it out of another
        // try.
        singleApplyFail(InsertFail, NotInserted);
    }
    finishIfDone();
}

void KxNewSlideApplyService::onDownloadResourceFailure(int index)
{
    // The report contains the address, so it comes before the address is cleared. Without one,
    // applyPage asks the service anew.
    reportDownload(index, false);
    --m_pendingDownloads;
    m_slides[index].url.clear(); // another one may be right
    singleApplyFail(ResourceFail, NotFetched);
    finishIfDone();
}

// Behind the nearest of those before it in the batch that is there, else where the batch began.
int KxNewSlideApplyService::positionFor(int index) const
{
    // Say the batch starts behind slide 3 and its third slide comes first: it becomes number 4.
    // The first one then also goes behind 3 and pushes it to 5; the second goes behind the first,
    // at 5, and the third ends at 6.
    for (int i = index - 1; i >= 0; --i)
        if (const _Slide* before = m_slides[i].inserted.slide())
            return before->index();
    return m_place.position();
}

bool KxNewSlideApplyService::insertSlide(int index)
{
    SlideInfo& slide = m_slides[index];
    _Presentation* presentation = m_place.presentation();
    const int position = positionFor(index);
    // Checked at each insertion, since the user may have closed the presentation during the
    // download.
    if (!presentation || position < 0) {
        writeLog(QStringLiteral("the presentation or the place has gone"));
        return false;
    }
    // Only all three flags together put the slide into the look of the deck; with any of them
    // missing it is rebuilt from its file.
    const bool takesAll = slide.isUserColor && slide.isUserLayout && slide.isUserFont;
    NewSlidesChoice choice;
    choice.path = slide.filePath;
    choice.category = QStringLiteral("custom");
    choice.rebuilds = !takesAll;
    choice.matchesDestination = takesAll;

    // Later ones join the step of the first, unless the user has done something else since.
    TransactionTool& tool = presentation->transactionTool();
    // If the last insertion left step 12 and 12 is still on top, the slide joins it. If the top is
    // another step by now, joining would mix the slide with the user's own work.
    const bool joins = m_step != 0 && m_step == tool.topStep();
    KUndoTransactionGuard step(tool, stepName(Step::NewSlide),
                               joins ? KUndoTransactionGuard::JoinPrevious : KUndoTransactionGuard::OwnStep);
    SlideRange inserted;
    const HRESULT code = takesAll ? insertSlideInDeckLook(*presentation, position, choice, &inserted)
                                  : insertNewSlideFromFile(presentation, position, choice, &inserted);
    // Both the insertion and the change of the sample texts must succeed before the step may be
    // marked as successful.
    if (failed(code) || failed(turnSamplesIntoPrompts(inserted)))
        return false;
    step.setSuccess();
    if (failed(step.finish()))
        return false;
    // Read after finish, when the step of this insertion is complete; the next slide compares with
    // it.
    m_step = tool.topStep();
    slide.inserted = SlideReference(inserted.item(1));
    return true;
}

void KxNewSlideApplyService::singleApplyFail(ErrorInfo kind, int status)
{
    // Holds the latest outcome, not the worst: a success after a failure sets it back to 0.
    m_status = status;
    emit sigSingleApplyFail(kind);
}

void KxNewSlideApplyService::finishIfDone()
{
    // A missing m_work means that the round was stopped or has already ended, so sigApplyFinish
    // comes at most once in a round.
    if (m_reply || m_pendingDownloads > 0 || !m_work)
        return;
    // Clears up before the signal, so that a listener can start the next round from its slot.
    // m_status survives this and is reported below.
    stopApplyService();
    if (m_reports)
        reportApply();
    emit sigApplyFinish();
}

void KxNewSlideApplyService::reportDownload(int index, bool ok) const
{
    KDcInfoC* collector = KDcInfoC::instance();
    if (!m_reports || !collector)
        return;
    // A value that is missing or is not a number is sent as "0".
    const auto number = [&](const char* key) {
        return QString::number(m_params.infoCollect.value(QLatin1String(key)).toInt());
    };
    collector->postGeneralEvent(
        QStringLiteral("pomra_common_res_download"),
        QHash<QString, QString>{
            {QStringLiteral("mod_name"), QCoreApplication::applicationName()},
            {QStringLiteral("app_id"), QStringLiteral("zenpando")},
            {QStringLiteral("app_ver"), getPluginVersion()},
            {QStringLiteral("uri"), m_slides[index].url},
            {QStringLiteral("try_count"), QStringLiteral("1")},
            {QStringLiteral("down_error_code"), QStringLiteral("0")},
            {QStringLiteral("down_error_msg"), QString()},
            {QStringLiteral("down_result"), ok ? QStringLiteral("ok") : QStringLiteral("error")},
            {QStringLiteral("download_status"), ok ? QStringLiteral("res_success") : QStringLiteral("res_fail")},
            {QStringLiteral("download_key"), textIn(m_params.infoCollect, "download_key")},
            {QStringLiteral("res_type"), QStringLiteral("new slide")},
            {QStringLiteral("res_id"), number("resource_id")},
            {QStringLiteral("res_size"), number("file_size")},
            {QStringLiteral("version"), QStringLiteral("3.0")}});
}

// finishIfDone has checked m_reports. If the last slide to arrive could not be inserted, "status"
// is "6".
void KxNewSlideApplyService::reportApply() const
{
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent(
            QStringLiteral("pomra_common_res_apply"),
            QHash<QString, QString>{{QStringLiteral("res_type"), QStringLiteral("newslide_mb")},
                                    {QStringLiteral("res_id"), textIn(m_params.infoCollect, "resource_id")},
                                    {QStringLiteral("res_path"), QString()},
                                    {QStringLiteral("app_id"), QStringLiteral("quarx_pc_zenpando")},
                                    {QStringLiteral("status"), QString::number(m_status)}});
}
