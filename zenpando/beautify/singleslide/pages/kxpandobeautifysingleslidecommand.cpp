/*
 * Provides two commands for the current slide: a click on one hands the work to the manager, a
 * click on the other opens a window with a web page of designs. Whether they are shown hangs on a
 * watched entry switch, read once on construction and then kept in a member by
 * onEntryControlUpdate. Whether they are enabled is worked out anew in update() from the active
 * presentation. The web views are made on first use and kept in guarded pointers, so a view
 * destroyed with its parent is made again on the next request.
 */
#include "zenpando/beautify/singleslide/pages/kxpandobeautifysingleslidecommand.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/kdcinfoc.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxsubwindow.h"
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslidemgr.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifysingleslidewebgalleryview.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KCommandFactoryItem<KxPandoBeautifySingleSlideCommand, KxMainWindow> item("KxPandoBeautifySingleSlideCommand");
const KCommandFactoryItem<KFullTextBeautifySlideCommand, KxMainWindow> windowItem("KFullTextBeautifySlideCommand");

const QString DesignEntry = QStringLiteral("cmd/tab/PandoBeautifySingleSlide");
const QString WindowEntry = QStringLiteral("cmd/tab/FullTextBeautifySlide");
const QString PageName = QStringLiteral("kxpando_beautify_single_slide_command");

} // namespace

KxPandoBeautifySingleSlideCommand::KxPandoBeautifySingleSlideCommand(KMainWindow* window, QObject* parent)
    : KPomraCommonCommand(window, parent)
    , m_entryHidden(ovrt::oventrycontrol::isEntryNeedHide(DesignEntry))
{
    setProperty("disableCustomRibbon", true);
    // The slot is given as a string: the compiler doesn't notice if it is renamed or gets other
    // parameters.
    ovrt::oventrycontrol::addWatch(DesignEntry, this, QStringLiteral("onEntryControlUpdate"));
}

void KxPandoBeautifySingleSlideCommand::onEntryControlUpdate(bool hide, const QString&, const QString&)
{
    // Showing doesn't enable. While hidden, update() returns before it looks at the document, so
    // the enabled state stays an old one until the next update().
    m_entryHidden = hide;
    setVisible(!hide);
}

void KxPandoBeautifySingleSlideCommand::update()
{
    if (m_entryHidden)
        return setVisible(false);
    setEnabled(!isActiveDocumentRestricted() && isActivePresentationEditable() &&
               getActivePresentationSlideCount() > 0);
}

bool KxPandoBeautifySingleSlideCommand::isExtensible()
{
    // Queued, so the click is over before the manager starts its work.
    if (KxPandoBeautifySingleSlideMgr* manager = KxPandoBeautifySingleSlideMgr::instance())
        QMetaObject::invokeMethod(manager, &KxPandoBeautifySingleSlideMgr::onBeautifySingleSlideInAlveo,
                                  Qt::QueuedConnection);
    return false;
}

QWidget* KxPandoBeautifySingleSlideCommand::createContentWidget(QWidget* parent)
{
    // One view serves later calls too, whatever parent they pass; it keeps the command and parent
    // of the call that made it.
    static QPointer<KxBeautifySingleSlideWebGalleryView> view;
    if (!view) {
        view = new KxBeautifySingleSlideWebGalleryView(this, parent);
        view->init(singleSlideWindowUrl(), PageName);
    }
    return view;
}

static void reportButton(const QString& event)
{
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent(event,
                                    QHash<QString, QString>{{"tabname", "design"}, {"entrancename", "zqpagebeauty"}});
}

KFullTextBeautifySlideCommand::KFullTextBeautifySlideCommand(KMainWindow* window, QObject* parent)
    : KTriggerCommand(window, parent)
    , m_hidden(ovrt::oventrycontrol::isEntryNeedHide(WindowEntry))
{
    ovrt::oventrycontrol::addWatch(WindowEntry, this, QStringLiteral("onEntryControlUpdate"));
}

void KFullTextBeautifySlideCommand::onEntryControlUpdate(bool hide, const QString&, const QString&)
{
    m_hidden = hide;
    update();
}

void KFullTextBeautifySlideCommand::update()
{
    setVisible(!m_hidden);
    // With this setting on, the command is enabled in other views and without slides, too; without
    // it, all three conditions must hold.
    const bool isAlwaysOn = ovrt::ovcmc::boolValue(QStringLiteral("PandoBeautify"), "fullTextBeautifySlide");
    setEnabled(isAlwaysOn || (getActiveWindowViewType() == KxSubWindow::NormalView && isActivePresentationEditable() &&
                              getActivePresentationSlideCount() > 0));
}

QWidget* KFullTextBeautifySlideCommand::createPocketWidget(QWidget* parent)
{
    QWidget* button = KTriggerCommand::createPocketWidget(parent);
    if (button)
        button->installEventFilter(this);
    return button;
}

bool KFullTextBeautifySlideCommand::eventFilter(QObject* watched, QEvent* event)
{
    // The event filter on the button is what reports its display, once for each time it is shown;
    // the event itself goes on to the base class.
    if (event->type() == QEvent::Show)
        reportButton("pomra_resource_menbar_display");
    return KTriggerCommand::eventFilter(watched, event);
}

void KFullTextBeautifySlideCommand::onTriggered()
{
    if (!mainWindow())
        return;
    if (!m_galleryView) {
        m_galleryView = new KxBeautifySingleSlideWebGalleryView(this, mainWindow());
        m_galleryView->init(singleSlideWindowUrl(), PageName);
    }
    reportButton("pomra_resource_menbar_click");
    // Comes before the window is shown, so a page already loaded takes the present slide. On the
    // first opening the script isn't ready, and the page gets its data from onScriptReady instead.
    emit notifyTabChange();
    showCenteredIfModal(m_galleryView);
}
