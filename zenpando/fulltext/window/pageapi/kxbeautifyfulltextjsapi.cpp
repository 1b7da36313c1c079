/*
 * Serves the calls of the page: it reads the parameters, refuses bad ones, hands the work to the
 * controller and answers at once or through the named callback. What the controller signals goes
 * back as events, which wait until the script is ready. In a run, analyze() prepares theme and
 * layout, start() begins with or without a new theme, a finished theme leads on to the slides, and
 * finish() says whether there is a result. The flags for blank, started, waiting and saved link
 * these calls with the timing, saving and closing code.
 */
#include "zenpando/fulltext/window/pageapi/kxbeautifyfulltextjsapi.h"

#include "host/document/presentation.h"
#include "host/runtime/jsonhelper.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/singleslide/template_ids.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/fulltext/window/kxbeautifyfulltextdialog.h"
#include "zenpando/fulltext/window/steps/steps_log.h"
#include "zenpando/online/requests/ai_payload.h"
#include "zenpando/theme/template/changethemetimeinfocollector.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/signing.h"

#include <QJsonDocument>
#include <QTimer>

using namespace BEAUTIFYDOCUMENT;
using fulltext_beautify::Answer;
using fulltext_beautify::logStep;

KxBeautifyFullTextJsApi::KxBeautifyFullTextJsApi(KxWebViewContainer* container, KxBeautifyFullTextDialog& dialog)
    : KxBeautifyFullCommonJsApi(QStringLiteral("/zenpando/full_text/"), container, &dialog)
    , m_dialog(dialog)
    , m_themeEvent(std::make_shared<slide_theme::ChangeThemeTimeInfoCollector>("pomra_beautifyfile_upload"))
    , m_guard(m_themeEvent)
    , m_controller(new Controller(this))
{
    // Each flag has a value from the beginning, also when its step never happens. isThemeChanged()
    // reads one of them back.
    for (const char* flag : {"is_start", "is_stop", "is_change_theme", "is_beautify", "is_complete"})
        m_themeEvent->setValue(flag, 0);
    m_themeEvent->setValue("page_count", getActivePresentationSlideCount());

    connect(this, &KxBeautifyFullTextJsApi::webPageInitialed, this, &KxBeautifyFullTextJsApi::onScriptReady);
    // Dropped while the script isn't ready, unlike the events that notify() queues, which would
    // flash late.
    connect(&dialog, &KxBeautifyFullTextDialog::flashWindow, this, [this] {
        if (m_isScriptReady)
            notify("flashwindow");
    });
    // Save closes the window when it succeeds; Save As leaves it open.
    connect(&dialog, &KxBeautifyFullTextDialog::saveClicked, this, [this] { save(false, true); });
    connect(&dialog, &KxBeautifyFullTextDialog::saveAsClicked, this, [this] { save(true, false); });
    connect(&dialog, &KxBeautifyFullTextDialog::closeShow, this, &KxBeautifyFullTextJsApi::onCloseShow);
    connect(&dialog, &KxBeautifyFullTextDialog::closeClicked, this, &KxBeautifyFullTextJsApi::onCloseClicked);

    connect(m_controller, &Controller::statusChanged, this, &KxBeautifyFullTextJsApi::onStatusChanged);
    connect(m_controller, &Controller::progressChanged, this, &KxBeautifyFullTextJsApi::onProgressChanged);
    connect(m_controller, &Controller::beautifyfinished, this,
            [this] { m_guard.stop(KxBeautifyFullTextGuard::BeautyFinished); });
    m_controller->setPresentation(getActivePresentation());
    m_controller->setThemeEvent(m_themeEvent);
    // Runs when control is back in the event loop, after this constructor has ended. The
    // controller must have its presentation by then, as the first picture comes from it.
    QTimer::singleShot(0, this, &KxBeautifyFullTextJsApi::showFirstSlide);
}

KxBeautifyFullTextJsApi::~KxBeautifyFullTextJsApi()
{
    // The controller is deleted here and not left to the parent, because that would happen after
    // the guard and the other members are gone. Disconnecting first keeps signals from its
    // destruction away from this object.
    m_controller->disconnect(this);
    delete m_controller;
    // Letting the timers simply die with the guard would skip the pause that stop() subtracts.
    m_guard.stopAll();
}

// --- events ---

void KxBeautifyFullTextJsApi::notify(const QString& status, const QVariantMap& data)
{
    // Status and data are copied, since the event may be sent long after this call.
    const auto send = [this, status, data] {
        QVariantMap event{{"status", status}};
        // Entries of the data replace equal keys, so data with its own "status" would override the
        // one given.
        event.insert(data);
        callbackToJS("statusChanged", JsonHelper::variantMapSerialize(event));
        logStep(QStringLiteral("notify: [%1]").arg(status));
    };
    if (m_isScriptReady)
        send();
    else
        m_pendingNotifications.push_back(send);
}

void KxBeautifyFullTextJsApi::onScriptReady()
{
    m_isScriptReady = true;
    // The list is emptied before the first event goes out, so a second ready signal sends nothing
    // twice. The flag is already set, so new events go out directly and don't change the list
    // during the loop.
    for (const auto& send : std::exchange(m_pendingNotifications, {}))
        send();
}

void KxBeautifyFullTextJsApi::onStatusChanged(Controller::Status status, const QVariantMap& data)
{
    switch (status) {
    case Controller::RecognizeFinished:
        return notify("recognizeFinished", data);
    case Controller::StandardLayoutFinished:
        return notify("standardLayoutFinished", data);
    case Controller::Thematizing:
        return notify("thematizing", data);
    case Controller::ThemeFinished:
        // The page gets "finished" for the theme, and the same word again for the status Finished.
        // The save buttons are refreshed before the slides begin, so the themed copy can already
        // be kept.
        notify("finished", data);
        m_guard.stop(KxBeautifyFullTextGuard::ThemeFinished);
        setSaveState(true);
        return m_controller->startBeautifySlides();
    case Controller::Beautifying:
        return notify("beautifying", data);
    case Controller::Finished:
        return notify("finished", data);
    case Controller::Failed:
        // A failure doesn't forbid saving: setSaveState() enables the buttons if there is a result
        // from before.
        setSaveState(true);
        return notify("failed", data);
    case Controller::Idle:
    case Controller::Stopped:
        return;
    }
}

// --- the run ---

void KxBeautifyFullTextJsApi::analyze(KxWebViewJSContext&)
{
    logStep("analyze");
    // Asked for in advance, so that start() may find the theme already there.
    requestRecommendedTheme();
    m_controller->preStandardLayout();
}

void KxBeautifyFullTextJsApi::start(KxWebViewJSContext& context)
{
    enum Mode { WithNewTheme, KeepingTheme };
    // A value that isn't a number becomes 0, which means a new theme.
    const int mode = context.getValue("applyThemeBeautify").toInt();
    logStep(QStringLiteral("start:====> (applyThemeBeautify: %1)").arg(mode));
    m_isStarted = true;
    // Whatever was saved before, this run makes changes that aren't. The buttons still stay off
    // until the controller has a result.
    m_isSaved = false;
    setSaveState(true);
    // Uses what isBlankDoc() found, so the page has to ask that first; otherwise the document
    // counts as not blank.
    m_guard.beginRun(m_isBlank);
    m_themeEvent->setValue("is_start", 1);
    if (mode == KeepingTheme)
        return m_controller->startBeautifySlides();
    if (mode != WithNewTheme)
        return;
    // If the theme is there, the run begins now. If not, m_startsWithTheme marks the start as
    // waiting: isSaved() already counts that as a run, and stop() and save() withdraw it.
    if (m_recommendedTheme) {
        m_guard.stop(KxBeautifyFullTextGuard::ThemeRecommended);
        m_controller->startFulltextbeautify(m_recommendedTheme->tags, m_recommendedTheme->theme);
    } else {
        m_startsWithTheme = true;
        requestRecommendedTheme();
    }
}

void KxBeautifyFullTextJsApi::stop(KxWebViewJSContext&)
{
    logStep("stop");
    m_guard.stopAll();
    // Cleared before the controller stops, so no start is left waiting for a theme. Without the
    // recommendation, the next start with a new theme has to request one again.
    m_startsWithTheme = false;
    m_recommendedTheme.reset();
    m_controller->stop();
    m_themeEvent->setValue("is_stop", 1);
}

void KxBeautifyFullTextJsApi::finish(KxWebViewJSContext& context)
{
    logStep("finish");
    setSaveState(true);
    // The page gets the words "true" and "false" as strings, not booleans; isBlankDoc() does the
    // same.
    setResult(context, QVariant(m_controller->hasResult() ? QStringLiteral("true") : QStringLiteral("false")));
}

// --- what there is ---

void KxBeautifyFullTextJsApi::refuse(KxWebViewJSContext& context, const QString& reason)
{
    setResult(context, QVariantMap{{"callstatus", "error"}, {"errormsg", reason}});
}

void KxBeautifyFullTextJsApi::isBlankDoc(KxWebViewJSContext& context)
{
    // Kept for later: start() passes it to the guard, and renderingSlideThumbnail() offers no
    // start for a blank document.
    m_isBlank = !m_controller->hasAppliedThemeTemplate();
    setResult(context, QVariant(m_isBlank ? QStringLiteral("true") : QStringLiteral("false")));
}

void KxBeautifyFullTextJsApi::getEntrance(KxWebViewJSContext& context)
{
    setResult(context, QVariant(m_dialog.entrance()));
}

void KxBeautifyFullTextJsApi::getThemeColor(KxWebViewJSContext& context)
{
    // The working copy comes first because it has the colors of a new theme. The user's document
    // stands in while the copy has no first slide.
    _Slide* slide = getSlideByIndex(m_controller->workingPresentation(), 1);
    if (!slide)
        slide = getSlideByIndex(m_controller->sourcePresentation(), 1);
    if (!slide)
        return refuse(context, "no slide");
    QStringList names;
    for (const QColor& color : themeColorsOfModel(slide))
        names.append(colorToHexRgb(color));
    QVariantMap colors{{"color_scheme", names}};
    // Called after the colors are in the map, so that it gets them along with it.
    m_controller->fillIntegrityCheck(colors);
    setResult(context, colors);
}

void KxBeautifyFullTextJsApi::getData(KxWebViewJSContext& context)
{
    const int slideIndex = context.getValue("index").toInt();
    // With 12 slides, 1 to 12 pass, while 0 and 13 are refused. A missing or unreadable index
    // becomes 0 and is refused too.
    if (slideIndex < 1 || slideIndex > m_controller->slideCount())
        return refuse(context, "parameter of data is invalid");
    setResult(context, QVariant(m_controller->slideType(slideIndex)));
}

void KxBeautifyFullTextJsApi::getEncryptToken(KxWebViewJSContext& context)
{
    const QString data = context.getValue("data").toString();
    if (data.isEmpty())
        return refuse(context, "parameter of data is invalid");
    // Base64 is plain ASCII, so the conversion from Latin-1 loses nothing.
    setResult(context, QVariant(QString::fromLatin1(aes256EcbEncryptBase64WithBuiltInKey(data.toUtf8()))));
}

void KxBeautifyFullTextJsApi::getRecommendData(KxWebViewJSContext& context)
{
    // The flag falls with the first call, whatever that call finds; from the second on, the data
    // describe the working copy.
    _Presentation* document =
        std::exchange(m_isFirstQuery, false) ? m_controller->sourcePresentation() : m_controller->workingPresentation();
    QVariantMap data;
    buildEncryptedPageData(data, m_pageData, document, 1);
    data.insert("theme_mb_id", m_controller->themeTemplateId());
    // Without a first slide the entry is left out, and the rest is still answered.
    if (const _Slide* slide = getSlideByIndex(document, 1))
        data.insert("preview_id", getAppliedThemeTemplateId(slide));
    setResult(context, data);
}

void KxBeautifyFullTextJsApi::getRecognizeData(KxWebViewJSContext& context)
{
    const int slideIndex = context.getValue("index").toInt();
    const QString callback = context.getValue("callback").toString();
    if (slideIndex < 1)
        return refuse(context, "parameter of index is invalid");
    // The answer comes through the callback. Index and callback name are copied, so nothing of the
    // context is needed by then.
    m_controller->recognizeSlide(slideIndex, [this, slideIndex, callback](const QJsonObject& slide) {
        answerPage(callback, recognizeAnswer(slideIndex, slide));
    });
}

// What the services want to know of a slide before they recommend and make designs for it.
QVariantMap KxBeautifyFullTextJsApi::recognizeAnswer(int slideIndex, const QJsonObject& slide)
{
    QString encrypted;
    QString token;
    // An empty slide means there is nothing to send. This and a failed encryption give the page
    // the same bare error, without a reason.
    if (slide.isEmpty() || !encryptAiRequestPayload(slide, encrypted, token))
        return {{"callstatus", "error"}};
    _Presentation* working = m_controller->workingPresentation();
    const UsedTemplates used = collectTemplateIds(working, getSlideByIndex(working, slideIndex));
    const auto listOf = [](const QList<int>& ids) {
        QVariantList list;
        for (const int id : ids)
            list.append(id);
        return list;
    };
    const QJsonObject design = m_controller->recommendData(slideIndex);
    const QVariantMap colors = m_controller->colorParams();
    // The style lies at the top of the color parameters, the scheme one level deeper under
    // "colors". A missing part gives an empty value, not an error.
    const QVariantMap scheme{{"background_index", colors["style"]},
                             {"color_scheme", colors["colors"].toMap()["color_scheme"]}};
    // Missing numbers of the design become 0. The md5 is that of the readable JSON, not of the
    // encrypted text, and the token loses its line breaks.
    const QVariantMap result{{"template_sid", design["id"].toInt()},
                             {"template_rid", design["rid"].toInt()},
                             {"template_resource_key", design["resource_key"].toInt()},
                             {"theme_mb_id", m_controller->themeTemplateId()},
                             {"theme_font_info", QVariantMap{{"fonts", m_controller->fontParams()["fonts"]}}},
                             {"theme_color_info", scheme},
                             {"slide_type", m_controller->slideType(slideIndex)},
                             {"user_slide_info", QVariantMap{{"used_slide_tdxs", listOf(used.slideIds)},
                                                             {"used_theme_tdxs", listOf(used.masterIds)},
                                                             {"current_slide_tdx", used.slideId.toInt()}}},
                             {"md5", QString::fromLatin1(md5Hex(QJsonDocument(slide).toJson()))},
                             {"token", token.remove('\n')},
                             {"encrypt_data", encrypted}};
    return {{"callstatus", "ok"}, {"result", result}};
}

// --- one change at a time ---

void KxBeautifyFullTextJsApi::answerPage(const QString& callback, const QVariantMap& answer)
{
    callbackToJS(callback, JsonHelper::variantMapSerialize(answer));
}

Answer KxBeautifyFullTextJsApi::answerOf(KxWebViewJSContext& context, const QString& what, bool enablesSave)
{
    const QString callback = context.getValue("callback").toString();
    // The work may end after this object is gone, so the pointer is checked before anything is
    // touched. The callback name is read beforehand for the same delay.
    return Answer([self = QPointer(this), callback, what, enablesSave](bool ok) {
        if (!self)
            return;
        logStep(QStringLiteral("%1 finished: %2").arg(what).arg(int(ok)));
        // Failed changes count as unsaved, too.
        self->m_isSaved = false;
        // Only changes to a single slide ask for this. After a theme or font the buttons wait for
        // a later step, such as a status event or finish().
        if (enablesSave)
            self->setSaveState(true);
        // "callstatus" is "ok" even when the work failed; the page has to look at "result".
        self->answerPage(callback, {{"callstatus", "ok"}, {"result", ok ? "success" : "fail"}});
    });
}

void KxBeautifyFullTextJsApi::applyTheme(KxWebViewJSContext& context)
{
    setSaveState(false);
    QVariantMap theme = context.getValue("templateInfo").toMap();
    if (theme.isEmpty())
        return refuse(context, "parameter of templateInfo is invalid");
    // Fonts and color arrive as arguments of their own and go into the template's map, replacing
    // equal entries, so the controller gets one map.
    for (const char* part : {"fonts", "color"})
        theme.insert(part, context.getValue(part));
    // Set before the work begins, because onProgressChanged() and onThumbnailDelivered() decide by
    // it which pictures to make and which timer to end.
    m_themeEvent->setValue("is_change_theme", 1);
    m_controller->applyTheme(theme, answerOf(context, "applyTheme", false));
}

void KxBeautifyFullTextJsApi::applyThemeFont(KxWebViewJSContext& context)
{
    setSaveState(false);
    if (context.getValue("fonts").toList().isEmpty())
        return refuse(context, "parameter of fonts is invalid");
    // The list was only checked; the controller gets all the arguments.
    m_controller->applyThemeFont(context.arguments(), answerOf(context, "applyThemeFont", false));
}

void KxBeautifyFullTextJsApi::applyThemeColor(KxWebViewJSContext& context)
{
    setSaveState(false);
    const QVariantMap colors = context.getValue("colors").toMap();
    if (colors.isEmpty())
        return refuse(context, "parameter of colors is invalid");
    // Done before this call returns, so the answer needs no callback. An earlier save stays valid
    // if the colors couldn't be applied.
    const bool ok = m_controller->applyThemeColor(colors);
    if (ok)
        m_isSaved = false;
    setResult(context, QVariant(ok ? QStringLiteral("success") : QStringLiteral("fail")));
}

void KxBeautifyFullTextJsApi::applySingleSlideTheme(KxWebViewJSContext& context)
{
    setSaveState(false);
    const int slideIndex = context.getValue("index").toInt();
    if (slideIndex < 1)
        return refuse(context, "parameter of index is invalid");
    // Without "followTheme" the slide follows the theme. The last argument brings the save buttons
    // back when the change ends, also after a failure.
    m_controller->applySingleSlideTheme(slideIndex, context.getValue("followTheme", true).toBool(),
                                        answerOf(context, "applySingleSlideTheme", true));
}

void KxBeautifyFullTextJsApi::beautifySlide(KxWebViewJSContext& context)
{
    setSaveState(false);
    if (context.getValue("index").toInt() < 1)
        return refuse(context, "parameter of index is invalid");
    if (context.getValue("url").toString().isEmpty())
        return refuse(context, "parameter of url is invalid");
    // The controller gets all the arguments, of which only index and url were checked here.
    m_controller->beautifySlide(context.arguments(), answerOf(context, "beautifySlide", true));
}
