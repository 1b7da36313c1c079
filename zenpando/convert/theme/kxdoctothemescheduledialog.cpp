/*
 * Opens the window for taking over another presentation's theme and ties its life to the work
 * inside it. The entry point makes sure of the sign-in, picks the guide or progress page, and
 * leaves the file selection to the page's api object. While a flow runs, closing only asks it to
 * stop, and the window goes when the flow reports its end.
 */
#include "zenpando/convert/theme/kxdoctothemescheduledialog.h"

#include "host/addons/kpomraaccount.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "zenpando/convert/theme/kxdoctothemeschedulejsapi.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/service_urls.h"

#include <QTimer>

namespace doc_to_theme
{

namespace
{

constexpr QSize guideSize(529, 409);
constexpr QSize processSize(520, 176);

} // namespace

void KxDocToThemeScheduleDialog::showStyleClone(QObject* anchor, const QString& entrance, bool selectsNow)
{
    KPomraAccount* account = getPomraAccount();
    if (account && !account->isSignedIn()) {
        // Signing in may outlast the anchor, so it is held weakly. On success the call starts over
        // from the top.
        account->signIn({}, [anchor = QPointer(anchor), entrance, selectsNow] {
            const KPomraAccount* now = getPomraAccount();
            if (anchor && now && now->isSignedIn())
                showStyleClone(anchor, entrance, selectsNow);
        });
        return;
    }
    KMainWindow* window = mainWindowOf(qobject_cast<QWidget*>(anchor));
    const bool hasGuide = isShowChangeThemeGuide();
    const QString page = hasGuide ? "#/guide/home" : "#/process";
    const QString url = getDomainUrlWithPath("pomraclientweb", "/pomra-change-theme/styleclone/" + page);
    if (!window || url.isEmpty())
        return;
    auto* dialog = new KxDocToThemeScheduleDialog(window, entrance, hasGuide ? guideSize : processSize);
    dialog->init(url, {}, "doc_to_theme_scheduledialog", false);
    if (hasGuide)
        dialog->showWindow();
    // Without the guide the window is still hidden here, and runFileSelection shows it once a file
    // is chosen. The timer belongs to the dialog, so the call is dropped if the dialog goes first.
    if (!hasGuide || selectsNow)
        QTimer::singleShot(0, dialog, [dialog, hasGuide] { dialog->api()->runFileSelection(hasGuide); });
}

KxDocToThemeScheduleDialog::KxDocToThemeScheduleDialog(QWidget* window, const QString& entrance, const QSize& size)
    : KxCommonWebDialog(
          [this](KxWebViewContainer* container, QWidget*) { return new KxDocToThemeScheduleJsapi(container, *this); },
          window, size.width(), size.height(), true, false)
    , m_entrance(entrance)
{
    setAttribute(Qt::WA_DeleteOnClose);
    setErrorPage(makeErrorUrlBuilder(1, true));
    move(window->frameGeometry().center() - rect().center());
    connect(kxApp->coreApplication(), &IKApplication::documentRemoved, this, [this] {
        // Looked at one event loop turn later, when the removal has been dealt with. The window
        // stays if another presentation is active.
        QTimer::singleShot(0, this, [this] {
            if (isVisible() && !getActivePresentation())
                reject();
        });
    });
}

KxDocToThemeScheduleJsapi* KxDocToThemeScheduleDialog::api() const
{
    return qobject_cast<KxDocToThemeScheduleJsapi*>(webWidget()->jsApi());
}

void KxDocToThemeScheduleDialog::showProcess()
{
    // Taken before the resize, which keeps the top left corner. Otherwise the smaller progress
    // window would no longer sit where the guide was centred.
    const QPoint middle = geometry().center();
    resize(KQUARXStyle::dpiScaledSize(processSize).toSize());
    move(middle - rect().center());
}

void KxDocToThemeScheduleDialog::reject()
{
    if (api() && api()->hasStarted())
        emit api()->sigCancel(); // its end closes the window
    else
        KxCommonWebDialog::reject();
}

} // namespace doc_to_theme
