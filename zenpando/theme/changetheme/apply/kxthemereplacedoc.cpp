/*
 * Replaces the slides of an open presentation with copies of a template's slides and gives them
 * the template's theme. A run begins in start(), which first asks for the template's details, or
 * directly in replace(), which downloads the template or takes one already in hand. Both ways meet
 * in onDownloadSuccess(), where the document is changed in one step, and the run then finishes at
 * once or stays open for fonts. Success, failure, stop and cancel all go through end(), which does
 * its work once per object. The revision noted at the beginning ties these stages together: a
 * document that has changed since is left alone.
 */
#include "zenpando/theme/changetheme/apply/kxthemereplacedoc.h"

#include "host/base/openwork.h"
#include "host/document/modelregistry.h"
#include "host/document/pagescale.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/slide.h"
#include "host/document/slides.h"
#include "host/document/tags.h"
#include "host/document/transactiontool.h"
#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/theme/changetheme/apply/theme_parts.h"
#include "zenpando/theme/oneclick/collectdcinfo.h"
#include "zenpando/theme/oneclick/ithemeschedule.h"
#include "zenpando/theme/oneclick/themetrans.h"
#include "zenpando/theme/template/download/icloudtemplate.h"
#include "zenpando/theme/template/download/requesttemplateinfo.h"

#include <QDateTime>
#include <QPointer>

using namespace BEAUTIFYDOCUMENT;
using namespace slide_theme;

namespace theme
{

namespace
{

constexpr int FewestContentsItems = 4;
constexpr int FontShare = 20; // percent of the window's bar

// All but the contents pages, and of those the first with enough items.
QVector<int> pickSlides(Slides& slides)
{
    // Picked numbers count from 0, while item() counts from 1.
    QVector<int> picked;
    bool hasContents = false;
    for (int index = 0; index < slides.count(); ++index) {
        const Tags& tags = slides.item(index + 1)->tags();
        const bool isContents = tags.value(TagKey::slideType) == QLatin1String("contents");
        // With contents pages of 3, 5 and 6 items, just the one with 5 is picked. A page without a
        // count reads as 0 and is left out.
        if (isContents && (hasContents || tags.value(TagKey::slideItemCount).toInt() < FewestContentsItems))
            continue;
        hasContents = hasContents || isContents;
        picked.append(index);
    }
    return picked;
}

bool replaceSlides(_Presentation& target, _Presentation& source)
{
    // Nothing in the target has changed if this fails. The source itself is fitted to the target's
    // slide size before copying.
    const QVector<int> picked = pickSlides(source.slides());
    if (picked.isEmpty() || failed(spreadPresentation(source, getSlideSize(&target))))
        return false;
    // Taken before the copies arrive, so that the loop below removes the old slides and not the
    // new ones. Copying first also means the presentation is never without slides in between.
    const SlideRange own = target.slides().range();
    SlideRange copies;
    if (failed(source.slides().range(picked).copyTo(target, 0, &copies)))
        return false;
    for (_Slide* slide : own)
        if (failed(slide->remove()))
            return false;
    return succeeded(turnSamplesIntoPrompts(copies));
}

} // namespace

std::unique_ptr<KxThemeReplaceDoc> KxThemeReplaceDoc::create(bool downloadToFile, int mode)
{
    return std::make_unique<KxThemeReplaceDoc>(downloadToFile, mode);
}

// The empty CollectDcInfo stands in until start() or replace() makes a real one, so the destructor
// can use it at any time.
KxThemeReplaceDoc::KxThemeReplaceDoc(bool downloadToFile, int mode)
    : m_downloadToFile(downloadToFile)
    , m_mode(mode)
    , m_collectInfo(std::make_unique<CollectDcInfo>())
    , m_schedule(createThemeSchedule(mode))
{
    // Queued, so that onCancelApply() runs after the schedule has returned from its signal.
    // Cancelling closes the schedule, and a listener may even delete this object, which owns it.
    connect(m_schedule.get(), &IThemeSchedule::canceled, this, &KxThemeReplaceDoc::onCancelApply, Qt::QueuedConnection);
}

KxThemeReplaceDoc::~KxThemeReplaceDoc()
{
    if (m_schedule->close())
        m_collectInfo->collectStay(m_mode == OneClick);
}

// Holding m_work marks a run as under way. The revision is read after readyForUser(), so whatever
// that call changes isn't later taken for an edit.
void KxThemeReplaceDoc::begin(_Presentation* presentation)
{
    m_work = std::make_unique<OpenWork>(QStringLiteral("a theme for a blank presentation"));
    setPresentation(presentation);
    if (!presentation)
        return;
    presentation->transactionTool().readyForUser();
    m_revision = presentation->models().revision();
}

void KxThemeReplaceDoc::start(_Presentation* presentation, const QVariantMap& params)
{
    // One object serves one run: a second start is ignored both during the run and after its end.
    if (m_work || m_hasEnded)
        return;
    begin(presentation);
    // Kept as the default for replace(), because onTemplateInfo() passes no "applyTime".
    m_applyTime = QDateTime::currentMSecsSinceEpoch();
    m_collectInfo = std::make_unique<CollectDcInfo>(params, 0);
    m_schedule->show(false);
    auto* request = new RequestTemplateInfo(this);
    connect(request, &RequestTemplateInfo::requestFinish, this, [=, this](const QVariantMap& reply) {
        request->deleteLater();
        later([=, this] { onTemplateInfo(reply, params); });
    });
    request->request(params.value("resource_id").toInt());
}

// Taken by value because "templateInfo" is added for replace() to read. Missing levels in the
// reply give an empty font list, not an error.
void KxThemeReplaceDoc::onTemplateInfo(QVariantMap info, const QVariantMap& params)
{
    info.insert("templateInfo", params);
    const QVariantList fonts =
        info.value("lists").toList().value(0).toMap().value("extra").toMap().value("font_list").toList();
    if (!replace(presentation(), info, {{"fonts", QVariantMap{{"lists", fonts}}}}))
        return fail();
    downloadFonts(fonts);
}

bool KxThemeReplaceDoc::replace(_Presentation* presentation, const QVariantMap& info, const QVariantMap& params,
                                const TemplataData* data)
{
    if (!presentation || m_hasEnded)
        return false;
    // After start() the run is already open, so the revision from then stays in force and edits
    // made while waiting for the reply count too.
    if (!m_work)
        begin(presentation);
    m_collectInfo =
        std::make_unique<CollectDcInfo>(info.value("templateInfo").toMap(), QDateTime::currentMSecsSinceEpoch());
    // The data is copied because the call comes later, when the caller's pointer may no longer
    // hold. Fonts, colour and entrance from params aren't read on this way.
    if (data) {
        later([this, given = *data] { onDownloadSuccess(0, given); });
        return true;
    }
    m_fonts = params.value("fonts").toMap();
    m_color = params.value("color").toMap();
    m_applyTime = params.value("applyTime", m_applyTime).toLongLong();
    m_entrance = params.value("entrance").toString();
    m_schedule->init(0, 100, FontShare);
    if (beginDownload(info))
        return true;
    // The caller learns of this failure from the result alone, without a signal. Dropping the work
    // while m_hasEnded is still false leaves the object free for another try.
    m_work.reset();
    return false;
}

// The signals are connected before takeReply(), so none sent during that call is lost.
bool KxThemeReplaceDoc::beginDownload(const QVariantMap& info)
{
    m_cloudTemplate = createCloudTemplate(m_downloadToFile);
    ICloudTemplate* download = m_cloudTemplate.get();
    connect(download, &ICloudTemplate::downloadSuccess, this,
            [this](int id, const TemplataData& data) { later([=, this] { onDownloadSuccess(id, data); }); });
    connect(download, &ICloudTemplate::downloadFailure, this, &KxThemeReplaceDoc::onDownloadFailure);
    connect(download, &ICloudTemplate::progress, this, [this](qlonglong total, qlonglong received) {
        // Whole percents, rounded down: 25 of 200 gives 12. The check on total also keeps out a
        // division by zero.
        if (total > 0 && received > 0)
            m_schedule->setCurrent(received * 100 / total);
    });
    if (m_presentation->slideShowState() != 0 || !download->takeReply(info))
        return false;

    const QVariantMap file = info.value("lists").toList().value(0).toMap();
    // The cache is looked at just when "checkLocal" is set. In all other cases close() is emitted,
    // as it is for a file that isn't cached.
    if (!file.value("checkLocal").toBool() ||
        !isTemplateCached(onlineTemplateLocalPath(file.value("storage_url").toString()), file.value("md5").toString()))
        later([this] { emit close(); });
    m_schedule->show(false);
    return true;
}

void KxThemeReplaceDoc::onDownloadSuccess(int templateId, const TemplataData& data)
{
    // A false result from either notice ends the method before the document is touched.
    if (!goesOnAfter(&KxThemeReplaceDoc::downloadSuccess, templateId) ||
        !goesOnAfter(&KxThemeReplaceDoc::progressed, StageFontDownloading, 0.2))
        return;
    m_schedule->setCurrent(100);
    if (!applyInOneStep(data))
        return fail();
    m_collectInfo->collectLoad(m_mode == OneClick, QStringLiteral("success"));
    m_isApplied = true;
    if (!goesOnAfter(&KxThemeReplaceDoc::templateApplyFinish, m_presentation))
        return;
    // If fonts are awaited, the method returns with the run still open, and end() has yet to be
    // reached. The document is already changed by then.
    if (!awaitsFonts())
        return later([this] { commit(); });
    m_schedule->switchFontProcess();
    emit switchFontPercent();
}

bool KxThemeReplaceDoc::applyInOneStep(const TemplataData& data)
{
    _Presentation* target = presentation();
    _Presentation* source = data.presentation();
    // If the revision was 7 at the beginning and is 8 now, the document was changed meanwhile and
    // the theme isn't applied over it. The check comes before unselect(), so ending a text edit
    // here can't spoil it.
    if (!target || !source || target->slideShowState() != 0 || target->models().revision() != m_revision)
        return false;
    if (target->textEditState() != 0)
        target->selection().unselect();

    restoreDocumentThemeData(data, m_restoreData);
    ThemeTrans step(target);
    step.begin(stepName(Step::ChangeTheme));
    // Leaving here destroys the step without commit().
    if (!replaceSlides(*target, *source))
        return false;
    Slides& slides = target->slides();
    // The old slides are gone by now, so the last slide is one of the copies and brings the
    // template's design. The count passed on is that of the whole template, including contents
    // pages that weren't picked.
    applyThemeTemplateParts(slides.item(slides.count())->design(), m_entrance, source->slides().count(), m_applyTime,
                            m_fonts, m_color);
    slides.item(1)->select();
    step.commit();
    refreshPresentation(target);
    return true;
}

void KxThemeReplaceDoc::onDownloadFailure(int templateId)
{
    // Has to come before end(), which sets m_hasEnded and would turn this into a no-op.
    tellFailure();
    end({[=, this] { emit downloadFailure(templateId); }});
}

void KxThemeReplaceDoc::showFontPercent(int percent)
{
    m_schedule->updateExternPercent(percent);
}

// Reports success and ends the run; the document step was already committed in applyInOneStep().
void KxThemeReplaceDoc::commit()
{
    end({[this] { emit success(); }});
}

// Hands the signal back as a notice instead of emitting it, so that end() can send it once the
// schedule is closed. Nothing is returned if no template download was stopped.
KxThemeReplaceDoc::Notices KxThemeReplaceDoc::stopDownloads()
{
    stopFontDownload();
    if (!m_cloudTemplate || !m_cloudTemplate->stop())
        return {};
    return {[this, id = m_cloudTemplate->itemCount()] { emit downloadFailure(id); }};
}

void KxThemeReplaceDoc::onStopDownload()
{
    if (m_hasEnded)
        return;
    // end() guards itself against a second call, but this line doesn't, hence the check above.
    m_collectInfo->collectStay(m_mode == OneClick);
    end(stopDownloads());
}

void KxThemeReplaceDoc::onCancelApply()
{
    if (m_hasEnded)
        return;
    m_collectInfo->collectLoad(m_mode == OneClick, QStringLiteral("cancel"));
    // After a stopped download listeners get downloadFailure, then failure, then replaceFinished.
    Notices notices = stopDownloads();
    notices.push_back([this] { emit failure(); });
    end(notices);
}

void KxThemeReplaceDoc::tellFailure()
{
    if (!m_hasEnded && presentation())
        m_schedule->showFailed();
}

void KxThemeReplaceDoc::fail()
{
    tellFailure();
    end({[this] { emit failure(); }});
}

void KxThemeReplaceDoc::end(const Notices& notices)
{
    // Set before any signal goes out, so a listener that calls back into stop or cancel finds the
    // run already ended.
    if (std::exchange(m_hasEnded, true))
        return;
    // Moved into a local, so the work lasts until the notices are through, even if a listener
    // deletes this object.
    const std::unique_ptr<OpenWork> work = std::move(m_work);
    stopDownloads();
    if (m_schedule->close())
        m_collectInfo->collectStay(m_mode == OneClick);
    // Any notice may delete this object. The pointer then becomes null, and neither the remaining
    // notices nor replaceFinished are sent. The list belongs to the caller and outlives the
    // object.
    const QPointer self(this);
    for (const std::function<void()>& notice : notices)
        if (self)
            notice();
    if (self)
        emit replaceFinished();
}

} // namespace theme
