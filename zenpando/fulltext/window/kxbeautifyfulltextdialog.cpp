/*
 * Leads from an entry to the running window: room on the disk, an account, if need be a sign-in,
 * and an open presentation. The dialog then supplies the frame with its page address, its
 * reporters and the page API, through which it learns whether work has started or been saved.
 */
#include "zenpando/fulltext/window/kxbeautifyfulltextdialog.h"

#include "host/addons/kpomraaccount.h"
#include "host/runtime/configvalues.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kskin.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/fulltext/window/pageapi/kxbeautifyfulltextjsapi.h"
#include "zenpando/fulltext/window/reports.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/service_urls.h"

namespace
{

void runWindow(const QString& source)
{
    // Checked here because both ways lead through it, directly or after the sign-in.
    if (!getActivePresentation())
        return;
    auto* window = new KxBeautifyFullTextDialog(kxApp->currentMainWindow());
    window->setEntrance(source);
    // The window deletes itself in here, so the pointer is of no use afterwards.
    window->exec();
}

QString pageAddress()
{
    const QString own =
        ovrt::zev::value("vivezadavez/plugins/zenpando/localhost_fulltext", QString()).toString(); // for its developers
    // A configured address replaces the public one completely.
    return own.isEmpty() ? getDomainUrlWithPath("pomraclientweb", "/pomra-change-theme/ai-full-beautify/") : own;
}

} // namespace

void openAiFullTextBeautifyWindow(const QString& source)
{
    if (!checkDiskSpace())
        return;
    KPomraAccount* account = getPomraAccount();
    if (!account)
        return;
    if (account->isSignedIn())
        return runWindow(source);
    // Whoever has turned to another document meanwhile doesn't want that one beautified.
    const auto runForSame = [source, asked = BEAUTIFYDOCUMENT::getActivePresentationId()] {
        const KPomraAccount* now = getPomraAccount();
        if (now && now->isSignedIn() && BEAUTIFYDOCUMENT::getActivePresentationId() == asked)
            runWindow(source);
    };
    // Queued so that the window's long event loop starts after the account's callback has
    // returned, not inside it.
    account->signIn({}, [runForSame] { QMetaObject::invokeMethod(kxApp, runForSame, Qt::QueuedConnection); });
}

KxBeautifyFullTextDialog::KxBeautifyFullTextDialog(QWidget* parent)
    : KxBeautifyFullCommonDialog(parent)
{
    initLayout(KDrawHelper::loadIcon("FullTextBeautify"), tr("Beautify Document"), pageAddress(), "fulltext");
    // Queued, so it looks only after the signal's other receivers are through. It closes without a
    // question, since the document is gone; before the page API exists it does nothing.
    const auto closeWithDocument = [this] {
        if (m_jsApi && !m_jsApi->hasDocument())
            close();
    };
    connect(kxApp->coreApplication(), &IKApplication::documentRemoved, this, closeWithDocument, Qt::QueuedConnection);
}

void KxBeautifyFullTextDialog::setEntrance(const QString& source)
{
    static const QHash<QString, QString> names{
        {"list", "bottombar"},
        {"morede", "design_more"},
        {"ribbon", "design_beautifyfileup"},
        {"ribbon_item", "design_beautifyfiledown"},
        {"right_click", "slidepicright_beautifyfileup"},
        {"right_click_Slide Background Popup Menu", "slideright_beautifyfileup"},
        {"right_click_Slide Miniature Popup Menu", "slidepicright_beautifyfileup"},
        {"right_click_RightMU", "slideright_beautifyfileup"},
        {"right_click_Master Miniature Popup Menu", "slidepicright_beautifyfileup"},
        {"right_click_Layout Miniature Popup Menu", "slidepicright_beautifyfileup"},
        {"right_click_Slide Object in Slide Sorter Popup Menu", "slideright_beautifyfileup"}};
    // "ribbon_item" becomes "design_beautifyfiledown"; a source that isn't listed is kept as it
    // is.
    m_entrance = names.value(source, source);
}

KxBeautifyFullCommonJsApi* KxBeautifyFullTextDialog::createJsApi(KxWebViewContainer* container)
{
    // Kept because the frame asks through it later. It is made only when the web widget requests
    // it, after the constructor, hence the checks for null in the functions below.
    m_jsApi = new KxBeautifyFullTextJsApi(container, *this);
    return m_jsApi;
}

void KxBeautifyFullTextDialog::openFeedbackPage(const QString& address)
{
    if (m_jsApi)
        m_jsApi->openFeedbackPage(address);
}

QObject* KxBeautifyFullTextDialog::createPageReporter(QWidget*)
{
    return new PageReporter(*this);
}

QObject* KxBeautifyFullTextDialog::createButtonReporter(Button id, QWidget* button)
{
    return new ButtonReporter(*this, id, *button);
}

bool KxBeautifyFullTextDialog::isSaved() const
{
    // Decides whether leaving brings the question. Without a page API the result counts as
    // unsaved, so it does.
    return m_jsApi && m_jsApi->isSaved();
}

bool KxBeautifyFullTextDialog::isStarted() const
{
    // Decides whether Save and Save As are enabled again when the user chooses to stay.
    return m_jsApi && m_jsApi->isStarted();
}
