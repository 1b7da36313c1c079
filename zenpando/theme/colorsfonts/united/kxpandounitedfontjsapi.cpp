/*
 * Lets a page fetch a group of fonts and give them to the slides of the active presentation. Each
 * accepted apply() makes a new assistant, whose download signals become page events; a finished
 * download leads by itself into applyWithProgress(), which hides the page behind a progress
 * dialog. m_groupId names the current request, and events of other groups do not reach the page.
 * After the end the page closes, or a retry runs on the same assistant.
 */
#include "zenpando/theme/colorsfonts/united/kxpandounitedfontjsapi.h"

#include "host/runtime/jsonhelper.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/theme/colorsfonts/fonts/kxunitedfontprogressdialog.h"
#include "zenpando/theme/colorsfonts/schemecontroller.h"
#include "zenpando/theme/colorsfonts/united/kxunitedfontassistant.h"

using BEAUTIFYDOCUMENT::getActivePresentationSlideCount;

KxPandoUnitedFontJsApi::KxPandoUnitedFontJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifyDocumentJsApi(container, pageWidget)
{
}

KxPandoUnitedFontJsApi::~KxPandoUnitedFontJsApi()
{
    // The dialog was made with the main window, not with this object, so it would stay open
    // otherwise.
    if (m_progress)
        m_progress->finish();
}

void KxPandoUnitedFontJsApi::apply(KxWebViewJSContext& context)
{
    using Assistant = KxUnitedFontAssistant;
    const QVariantMap font = context.getValue("font").toMap();
    const QVariantList fonts = font.value("fonts").toList();
    const int groupId = font.value("font_group_id").toInt();
    const auto refuse = [&](const char* reason) {
        setResult(context, QVariantMap{{"id", groupId}, {"is_ok", false}, {"msg", reason}});
    };
    if (fonts.isEmpty())
        return refuse("parameter of fonts is empty.");
    if (getActivePresentationSlideCount() == 0)
        return refuse("document does not contains any slides.");
    if (m_progress)
        return refuse("the fonts are being changed.");

    // The check above keeps an assistant whose apply still has its dialog from being deleted here.
    // Events that the old one has left in the queue are dropped later if their group id differs.
    delete m_assistant;
    m_groupId = groupId;
    m_assistant = new Assistant(this, getActivePresentation());
    connect(m_assistant, &Assistant::downloadProgress, this, [this](int id, int percent) {
        tellPage("onDownloadProgress", {{"percent", percent}}, id);
    });
    connect(m_assistant, &Assistant::downloadError, this, [this](int id) {
        tellPage("onDownloadError", {{"msg", "download error"}}, id);
    });
    // Later: with nothing to fetch the success comes before the call has its answer.
    connect(m_assistant, &Assistant::downloadSuccess, this, &KxPandoUnitedFontJsApi::onDownloadSuccess,
            Qt::QueuedConnection);
    connect(m_assistant, &Assistant::applyFinished, this, &KxPandoUnitedFontJsApi::onApplyFinished);
    QString answer;
    m_assistant->downloadGroupFonts(groupId, fonts, &answer);
    context.setResult(JsonHelper::convertByteArrayToQJson(answer.toUtf8()));
}

void KxPandoUnitedFontJsApi::tellPage(const QString& event, QVariantMap data, int groupId)
{
    if (groupId != m_groupId)
        return;
    data["id"] = groupId;
    callbackToJS(event, formatResult(data));
}

void KxPandoUnitedFontJsApi::onDownloadSuccess(int groupId)
{
    if (groupId != m_groupId)
        return;
    tellPage("onDownloadSuccess", {}, groupId);
    applyWithProgress();
}

void KxPandoUnitedFontJsApi::applyWithProgress()
{
    using Dialog = KxUnitedFontProgressDialog;
    if (isPandoPlaying() || m_progress)
        return;
    if (QWidget* page = hostWindow())
        page->hide();
    m_progress = new Dialog(getActivePresentationSlideCount(), currentMainWindow(), getActivePresentation());
    connect(m_progress, &KxPomraProgressDialog::cancel, m_assistant, &KxUnitedFontAssistant::cancelApply);
    connect(m_assistant, &KxUnitedFontAssistant::applyProgress, m_progress, &Dialog::updateProgress);
    m_progress->show();
    // The end is told in a later turn even if the apply fails at once, so onApplyFinished() finds
    // the dialog set up.
    m_assistant->startApply(m_groupId);
}

void KxPandoUnitedFontJsApi::onApplyFinished(int groupId, const QString& error)
{
    if (m_progress)
        m_progress->finish();
    // A QPointer clears itself only when the dialog is deleted; applyWithProgress() refuses while
    // it is set, so a retry needs it null now.
    m_progress = nullptr;
    tellPage("onApplyFinished", {{"is_ok", error.isEmpty()}, {"msg", error}}, groupId);
    if (error.isEmpty() || error == "cancel")
        return closePage();
    const auto offerRetry = [this] {
        // This object can be deleted while the question is open.
        const QPointer<KxPandoUnitedFontJsApi> self = this;
        const bool wantsRetry = asksForRetry(currentMainWindow());
        if (self && wantsRetry)
            applyWithProgress();
        else if (self)
            closePage();
    };
    // In a later turn, so that the question does not hold up the assistant inside its own signal.
    QMetaObject::invokeMethod(this, offerRetry, Qt::QueuedConnection);
}

void KxPandoUnitedFontJsApi::closePage()
{
    emit closeWindow();
}
