/*
 * Connects the web page in the window with the flow that makes and applies the theme. Page calls
 * arrive as methods, go on to the flow as signals, and the flow's states return to the page as
 * numbers. A flow starts only when a file is chosen, the page has loaded and a start is wanted, in
 * whatever order these come. Errors before that replace the window with a toast that can begin
 * again.
 */
#include "zenpando/convert/theme/kxdoctothemeschedulejsapi.h"

#include "host/runtime/appinfo.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/beautify/progress/kxbeautifytoastwidget.h"
#include "zenpando/convert/theme/kthemefileopener.h"
#include "zenpando/convert/theme/kxdoctothemescheduledialog.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/web/utils/host_access.h"

#include <QFileInfo>
#include <QPointer>

namespace doc_to_theme
{

namespace
{

// 50 * 1024 * 1024 bytes. A file of exactly this size is still accepted.
constexpr qint64 largestFile = 52428800;
constexpr int toastWidth = 266;

} // namespace

KxDocToThemeScheduleJsapi::KxDocToThemeScheduleJsapi(KxWebViewContainer* container, KxDocToThemeScheduleDialog& dialog)
    : KxWebViewJsApiBase(container, &dialog)
    , m_dialog(dialog)
{
}

// With fromPage the page is told of the choice and starts the flow itself through startStyleClone.
// Otherwise the window is shown now and the start is requested here.
void KxDocToThemeScheduleJsapi::runFileSelection(bool fromPage)
{
    const QPointer self(this); // the window may go while the user looks for a file
    const QString path = selectPresentation();
    if (!self)
        return;
    m_path = path;
    m_size = QFileInfo(m_path).size();
    if (m_path.isEmpty()) {
        // A window that was never shown has no close to delete it, so a cancelled selection
        // removes it here. A visible one stays for another try.
        if (!m_dialog.isVisible())
            m_dialog.deleteLater();
        return;
    }
    if (m_size > largestFile)
        return showErrorToast(tr("file too large"));
    if (fromPage)
        return callbackToJS("selectFileFinish", {}, true);
    m_dialog.showWindow();
    m_isStartWanted = true;
    tryStart();
}

// Called whenever one of the conditions may have changed; the last one to be met starts the flow.
// If the file is chosen before the page has loaded, the first call returns and the one from
// webLoadFinish starts. An existing flow blocks a second one.
void KxDocToThemeScheduleJsapi::tryStart()
{
    if (!m_isStartWanted || !m_isPageLoaded || m_flow || m_path.isEmpty())
        return;
    m_isStartWanted = false;
    _Presentation* presentation = getActivePresentation();
    if (!presentation || !BEAUTIFYDOCUMENT::canChangeActivePresentation())
        return showErrorToast(tr("open file error"));

    // The dialog owns the flow. All connections are made before startLocalFile, so that no state
    // told during the start is lost.
    m_flow = new KxDocFileConvertApply(*presentation, m_dialog.entrance(), &m_dialog);
    connect(this, &KxDocToThemeScheduleJsapi::sigCancel, m_flow, &KxDocFileConvertApply::onStopClicked);
    connect(this, &KxDocToThemeScheduleJsapi::sigRetry, m_flow, &KxDocFileConvertApply::onRetryClicked);
    connect(this, &KxDocToThemeScheduleJsapi::sigDisplayFinish, m_flow, &KxDocFileConvertApply::onFrontFinish);
    connect(m_flow, &KxDocFileConvertApply::sigUpdateCurrentState, this, [this](FrontDisplayState state) {
        KxLoggerLite::writeInfo("zenpando theme schedule", QStringLiteral("updateCurrentState: %1").arg(int(state)));
        callbackToJS("updateCurrentState", QString::number(int(state)), true);
    });
    // Queued, because closing deletes the dialog and with it the flow that is still emitting.
    // Stopped and decided flows close the window alike.
    connect(
        m_flow, &KxDocFileConvertApply::sigFinished, &m_dialog, [this] { m_dialog.done(QDialog::Accepted); },
        Qt::QueuedConnection);
    m_flow->startLocalFile(m_path, m_size);
}

// In place of the window. Its button asks for another file.
void KxDocToThemeScheduleJsapi::showErrorToast(const QString& message)
{
    // A child of the main window, not of the dialog, since it has to outlive the dialog closed
    // below. For the same reason the entrance is copied into the retry handler.
    auto* toast = new KxBeautifyToastWidget(m_dialog.parentWidget());
    toast->setAttribute(Qt::WA_DeleteOnClose);
    toast->applyStatusStyle(message, true, toastWidth);
    connect(toast, &KxBeautifyToastWidget::sigCloseClicked, toast, &QWidget::close);
    connect(toast, &KxBeautifyToastWidget::sigRetryClicked, toast, [toast, entrance = m_dialog.entrance()] {
        QWidget* window = toast->parentWidget();
        toast->close();
        KxDocToThemeScheduleDialog::showStyleClone(window, entrance, true);
    });
    toast->show();
    // Not reject, which may only send sigCancel and leave the window open.
    m_dialog.done(QDialog::Rejected);
}

void KxDocToThemeScheduleJsapi::selectFile(KxWebViewJSContext&)
{
    runFileSelection(true);
}

void KxDocToThemeScheduleJsapi::startButtonClick(KxWebViewJSContext&)
{
    m_dialog.showProcess();
    callbackToJS("resizeFinish", {}, true);
}

void KxDocToThemeScheduleJsapi::startStyleClone(KxWebViewJSContext&)
{
    m_isStartWanted = true;
    tryStart();
}

void KxDocToThemeScheduleJsapi::webLoadFinish(KxWebViewJSContext& context)
{
    KPomraCommonJsApi::webLoadFinish(context);
    m_isPageLoaded = true;
    tryStart();
}

void KxDocToThemeScheduleJsapi::getUserInfo(KxWebViewJSContext& context)
{
    QVariantMap info = appInfo(); // a call is answered once
    info.insert("func_version", ovrt::info::version());
    const KPomraAccount* account = getPomraAccount();
    info.insert("user_id", account ? account->userId() : QString());
    info.insert("entry", m_dialog.entrance());
    const _Presentation* open = getActivePresentation();
    // The same comparison as in applyTemplate, where a match means the theme is only fetched for
    // the cache.
    info.insert("is_own_style", open && !m_path.isEmpty() && open->fullName() == m_path); // nothing will change
    setResult(context, info);
}

void KxDocToThemeScheduleJsapi::cancel(KxWebViewJSContext&)
{
    m_dialog.reject();
}

void KxDocToThemeScheduleJsapi::retry(KxWebViewJSContext&)
{
    emit sigRetry();
}

void KxDocToThemeScheduleJsapi::notifyFinish(KxWebViewJSContext&)
{
    emit sigDisplayFinish(true);
}

// The counterpart of notifyFinish: the flow drops its transaction instead of committing it. Either
// call may come before the work is done, as the flow keeps the answer until then.
void KxDocToThemeScheduleJsapi::cancelApply(KxWebViewJSContext&)
{
    emit sigDisplayFinish(false);
}

} // namespace doc_to_theme
