// The result becomes the user's document, or another file; or the window closes without a trace.
#include "zenpando/fulltext/window/pageapi/kxbeautifyfulltextjsapi.h"

#include "host/base/events.h"
#include "host/document/application.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/dialogs.h"
#include "host/web/kxcommonwebwidget.h"
#include "zenpando/fulltext/window/frame/kxbeautifyfullquitdlg.h"
#include "zenpando/fulltext/window/kxbeautifyfulltextdialog.h"
#include "zenpando/fulltext/window/reports.h"

#include <QFileInfo>
#include <QScreen>
#include <QTimer>

#include <cmath>

using Frame = KxBeautifyFullCommonDialog;

namespace
{

// The user is told, too.
bool isOpenElsewhere(const QString& path, const _Presentation* own, QWidget& parent)
{
    const _Presentation* shown = DocumentCollection::instance().findPresentationByFile(path);
    // The document that is being beautified may be chosen as the target; only another open one is
    // refused.
    if (!shown || shown == own)
        return false;
    constexpr const char* text = "\"%1\" is open. Close it first, or choose another name.";
    kxApp->messageBox(ovrt::kCachedTr("pando_pandouil", text, text).arg(QFileInfo(path).fileName()), BoxNote, &parent);
    return true;
}

} // namespace

bool KxBeautifyFullTextJsApi::isSaved() const
{
    // A start that still waits for its theme counts as running, although the controller has
    // nothing to do yet.
    const bool isRunning = m_startsWithTheme || m_controller->isRunning();
    return m_isSaved || (!isRunning && !m_controller->hasResult());
}

bool KxBeautifyFullTextJsApi::isStarted() const
{
    // The flag stays set after a stop, so the result is asked for as well.
    return m_isStarted && m_controller->hasResult();
}

void KxBeautifyFullTextJsApi::setSaveState(bool enable)
{
    // Callers may pass true at any time; without a result both buttons stay off.
    enable = enable && m_controller->hasResult();
    const bool isReadOnly = m_controller->isReadOnly();
    // A read-only document can't take the result, so Save stays off and its hint points to Save
    // As, which depends only on the result.
    m_dialog.setButtonState(Frame::Save, enable && !isReadOnly,
                            isReadOnly ? Frame::tr("Current document is readonly, please click 'SaveAs'") : QString());
    m_dialog.setButtonState(Frame::SaveAs, enable, {});
}

void KxBeautifyFullTextJsApi::notifySaving(bool enable, const QString& progress, bool saveAs)
{
    setSaveState(enable);
    notify("saving", {{"type", saveAs ? "saveas" : "save"}, {"progress", progress}});
}

// The run goes on while the user looks for a place, and also when he finds none. The page dims before the work begins.
void KxBeautifyFullTextJsApi::save(bool saveAs, bool closes)
{
    // A read-only document is never written: even a plain save then asks for a path.
    const bool toOtherFile = saveAs || m_controller->isReadOnly();
    // Off until endSave() turns it on again, which each way out does as long as this object lives.
    m_dialog.setButtonState(Frame::Abort, false, {});
    setSaveState(false);
    QString path;
    int format = 0;
    const QPointer self(this);
    // The file dialog and the message box can let other events run, in which this object may be
    // destroyed. So the pointer is checked before the members are used again, and once more below.
    const bool isCancelled = toOtherFile && (!askForPath(path, format) || !self ||
                                             isOpenElsewhere(path, m_controller->sourcePresentation(), m_dialog));
    if (!self)
        return;
    if (isCancelled)
        return endSave(ResourceApply::Ignored, toOtherFile);

    // A start that waits for its theme must go as well, or it could begin during the save.
    m_startsWithTheme = false;
    m_controller->stop(); // also a change of theme, font or slide: half of it must not be kept
    notifySaving(false, "started", toOtherFile);
    constexpr int timeToPaint = 50; // ms
    // The shared work object lives in the lambda, so it lasts through the wait and the save. If
    // this object is destroyed first, the timer doesn't fire.
    QTimer::singleShot(timeToPaint, this, [=, this, work = std::make_shared<OpenWork>("save the beautified document")] {
        runSave(path, format, closes);
    });
}

// Without a path into the user's document.
void KxBeautifyFullTextJsApi::runSave(const QString& path, int format, bool closes)
{
    const bool saveAs = !path.isEmpty();
    bool ok = false;
    {
        // The block ends the long operation before the page is told and the window closes.
        const LongOperation operation(kxApp->coreApplication(), kxApp->deferredEvents());
        ok = saveAs ? m_controller->saveDocument(path, format) : m_controller->applyToDocument();
    }
    // A failed save doesn't undo an earlier one: the flag stays true until something is changed
    // again.
    m_isSaved |= ok;
    endSave(ok ? ResourceApply::Applied : ResourceApply::ApplyFailed, saveAs);
    // The window closes last, as endSave() still needs it and its page. After a failure it stays
    // open for another try.
    if (ok && closes)
        m_dialog.close();
}

void KxBeautifyFullTextJsApi::endSave(ResourceApply end, bool saveAs)
{
    // This report knows only success or not; the next one also tells a cancelled save from a
    // failed one.
    reportSaveClick(m_dialog, end == ResourceApply::Applied, saveAs);
    reportResourceApply(QStringLiteral("fulltext_beautify"), end);
    m_dialog.setButtonState(Frame::Abort, true, {});
    const char* progress = end == ResourceApply::Applied   ? "finished"
                           : end == ResourceApply::Ignored ? "cancel"
                                                           : "failed";
    // The buttons come back after every end, so the user can try again.
    notifySaving(true, progress, saveAs);
}

bool KxBeautifyFullTextJsApi::askForPath(QString& path, int& format) const
{
    const _Presentation* presentation = m_controller->sourcePresentation();
    // A document that has been closed gives no path, and the save ends as cancelled.
    if (!presentation)
        return false;
    const QFileInfo file(presentation->fullName());
    const QString label = KxBeautifyFullTextDialog::tr("Beautify Document");
    QString proposal = file.completeBaseName();
    // For Report.pptx the proposal is "Report (Beautify Document 1)", or 2 if that file exists in
    // the same folder. If all 99 are taken, the plain name is proposed.
    for (int number = 1; number < 100; ++number) {
        const QString name = QStringLiteral("%1 (%2 %3)").arg(file.completeBaseName(), label).arg(number);
        if (QFileInfo::exists(file.dir().filePath(name + ".pptx")))
            continue;
        proposal = name;
        break;
    }

    // The formats that can be written.
    format = _Presentation::SaveDialogDefault;
    KROStringsMapImpl parameters;
    parameters.add("Title", ovrt::kCachedTr("pando_pandouil", "Save As", "Save As"));
    parameters.add("FileName", proposal);
    parameters.add("Filter", ovrt::kCachedTr("pando_pandouil", "Presentation", "Presentation") + "|*.pptx");
    parameters.add("FilterIndex", "1");
    parameters.add("InitialDir", presentation->path());
    KROStringsMapImpl result;
    // Only a confirmed dialog, which returns 1, has its result read; a missing file name counts as
    // cancelled, too.
    return dialogs::run(dialogs::SaveFile, parameters, &result, &m_dialog) == 1 &&
           succeeded(result.value("FileNames", &path));
}

void KxBeautifyFullTextJsApi::onCloseShow()
{
    notify("close", {{"type", "display"}});
    reportQuitQuestion(m_dialog, *m_controller);
}

void KxBeautifyFullTextJsApi::onCloseClicked(int answer)
{
    // The page learns only whether the result is kept: quitting without it and dismissing the
    // question are both "cancel". The reports below keep the two apart.
    const bool keeps = answer == KxBeautifyFullQuitDlg::ApplyAndQuit;
    notify("close", {{"type", keeps ? "sure" : "cancel"}});
    if (keeps) {
        reportQuitAnswer(m_dialog, *m_controller, "use", 46036);
        // Ended here only when the user keeps the result; otherwise the timer runs until
        // stopAll().
        m_guard.stop(KxBeautifyFullTextGuard::Kept);
    } else if (answer == KxBeautifyFullQuitDlg::Quit) {
        reportQuitAnswer(m_dialog, *m_controller, "quit", 46037);
    } else {
        reportQuitAnswer(m_dialog, *m_controller, "close", 43669);
    }
}

void KxBeautifyFullTextJsApi::openFeedbackPage(const QString& address)
{
    constexpr double share = 0.7; // of the screen
    const QSize screen = m_dialog.screen()->size();
    // A screen of 1366 by 768 gives 957 by 538, rounded up. One of 1920 would give a width of
    // 1344, which is cut to 1200.
    ovolite::KxCommonWebDialog* page =
        createNewUrlCefWidget(&m_dialog, qMin(1200, int(std::ceil(share * screen.width()))),
                              qMin(800, int(std::ceil(share * screen.height()))), true, true);
    // Without a window nothing is reported, as the report stands for a page that was shown.
    if (!page)
        return;
    page->init(address, {}, "zenbeautify_web_view_js_api_base");
    page->showWindow();
    reportQuitAnswer(m_dialog, *m_controller, "feedback", 46038);
}
