/*
 * Two commands offer one gallery page of diagrams for the selected text, and both ask
 * canChangeSelection() whether they can work. The first appears and disappears with a fitting
 * text; the second stays visible and is only switched on or off. createGalleryView() passes
 * m_isInRibbon on to the view, so the flag must be set before a view is made. The view gives its
 * page the API and reloads the page each time it is shown again.
 */
#include "zenpando/diagram/gallery/kxpandotxtodgmwebgallerycommand.h"

#include "host/shell/commandbutton.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/diagram/gallery/kxpandotxtodgmjsapi.h"
#include "zenpando/diagram/gallery/smart_diagram_pages.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/scene/diagrampages/kxvirtualdiagramwebgalleryview.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/telemetry.h"

#include <QElapsedTimer>
#include <QUuid>

namespace
{

const KCommandFactoryItem<KxPandoTxToDgmWebGalleryCommand, KxMainWindow> item("KxPandoTxToDgmWebGalleryCommand");
const KCommandFactoryItem<KxPandoTxToDgmLockCommand, KxMainWindow> lockItem("KxPandoTxToDgmLockCommand");

enum PageSource { BesideText = 309, InRibbon = 310 };

class KxPandoTxToDgmWebGalleryView : public KxVirtualDiagramWebGalleryView
{
public:
    KxPandoTxToDgmWebGalleryView(KxGalleryCommand* command, QWidget* parent, bool isInRibbon)
        : KxVirtualDiagramWebGalleryView(command, parent, isInRibbon ? InRibbon : BesideText)
        , m_isInRibbon(isInRibbon)
    {
    }

protected:
    KxWebViewJsApiBase* createJsApi(KxWebViewContainer* container) override
    {
        auto* api = new KxPandoTxToDgmJsApi(container);
        api->setProperty("isLockWidget", m_isInRibbon);
        return api;
    }

    QSize viewSizeForScreenType(BEAUTIFYDOCUMENT::ScreenType) const override { return {380, 400}; }

    // It is about another text each time.
    void aboutToShow() override
    {
        // std::exchange returns the former value: false at the first showing, so the page that
        // init() was given isn't loaded twice, and true from the second on.
        if (std::exchange(m_wasShown, true) && webWidget())
            webWidget()->onReload();
        // Starting again sets the timer back to zero, so hideEvent() reports this showing alone.
        m_shown.start();
    }

    void hideEvent(QHideEvent* event) override
    {
        KxVirtualDiagramWebGalleryView::hideEvent(event);
        EventArgs fields{{"entry_id", QUuid::createUuid().toString(QUuid::Id128)},
                         {"KLM", "pomra_tosmartart.dialog_page.0.0[page]"},
                         {"component", "pando"},
                         {"duration", QString::number(m_shown.elapsed() / 1000)}};
        postTelemetryEvent("pomra_tosmartart_stay", fields);
    }

private:
    bool m_isInRibbon;
    bool m_wasShown = false;
    QElapsedTimer m_shown;
};

bool canChangeSelection()
{
    Shape* text = getCoreSelectedShape();
    return isTextToDiagramButtonSwitchOn() && text && BEAUTIFYDOCUMENT::canChangeActivePresentation() &&
           BEAUTIFYDOCUMENT::canChangeTextToDiagram(text);
}

} // namespace

KxPandoTxToDgmWebGalleryCommand::KxPandoTxToDgmWebGalleryCommand(KMainWindow* window, QObject* parent)
    : KxBeautifyDocumentWebGalleryRestartCommand(window, parent)
{
    setProperty("entrance", "quick_tosmartart");
    // Hidden until update() has found a fitting text.
    setVisible(false);
}

void KxPandoTxToDgmWebGalleryCommand::update()
{
    if (ZenPandoManager::instance()->opPreviewAdapter()) // what it previews has taken the text's place
        return;
    const bool fits = canChangeSelection();
    setVisible(fits);
    setEnabled(fits);
}

QString KxPandoTxToDgmWebGalleryCommand::galleryPageUrl() const
{
    return smartDiagramPageRoutes().pageUrl(QStringLiteral("smartdiagram"));
}

KxQuarxWebGalleryView* KxPandoTxToDgmWebGalleryCommand::createGalleryView(QWidget* parent)
{
    auto* view = new KxPandoTxToDgmWebGalleryView(this, parent, m_isInRibbon);
    view->init(galleryPageUrl());
    // restart() only emits reloadWebView; this connection is what carries it to the page.
    connect(this, &KxPandoTxToDgmWebGalleryCommand::reloadWebView, view->webWidget(), &KPomraCommonWebWidget::onReload);
    return view;
}

KxPandoTxToDgmLockCommand::KxPandoTxToDgmLockCommand(KMainWindow* window, QObject* parent)
    : KxPandoTxToDgmWebGalleryCommand(window, parent)
{
    // The base constructor has already run, so the entrance and the visibility set here replace
    // those that it chose.
    m_isInRibbon = true;
    setProperty("entrance", "texttoshape");
    setVisible(true);
}

void KxPandoTxToDgmLockCommand::update()
{
    // While a preview stands, the last state holds; a check would then judge the preview and not
    // the text.
    if (!ZenPandoManager::instance()->opPreviewAdapter())
        setEnabled(canChangeSelection());
}

QWidget* KxPandoTxToDgmLockCommand::createPocketWidget(QWidget* parent)
{
    auto* button = new KCefPopupMenuButton(parent);
    button->setDefaultCommand(this);
    button->setTriggerAble(isTriggerable());
    return button;
}
