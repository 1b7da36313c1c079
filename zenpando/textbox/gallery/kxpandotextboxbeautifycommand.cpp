/*
 * Offers styles for the selected text box in a popup with a web page. update() shows the command
 * while the selection suits it. trigger() first asks the service to recognise the shape, then
 * fills a popup and places it by the words as they appear on the screen. The data service is
 * shared by both steps and holds the recorded box, so the check in update() also prepares the
 * service.
 */
#include "zenpando/textbox/gallery/kxpandotextboxbeautifycommand.h"

#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/textbox/gallery/kxpandotextboxbeautifyshowallwidget.h"
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"
#include "zenpando/textbox/styles/style_reports.h"
#include "zenpando/web/utils/service_urls.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The scene model and pageUrl() both use this path, so they stay on the same page.
constexpr char pagePath[] = "/pomra-beautifypando/v1/onekeylayout/#/onekeylayout/tpllist?active=";

const KCommandFactoryItem<KxPandoTextboxBeautifyCommand, KxMainWindow> item("KxPandoTextboxBeautifyCommand");
const SceneModel model("smart_textbox", {.page = pagePath});

// The result may be null, and callers check it before use.
KxPandoTextboxBeautifyDataService* styles()
{
    return ZenPandoManager::instance()->getTextboxBeautifyDataService();
}

// A large frame may hold few words.
QRect wordsInView(Shape& box)
{
    QRectF words;
    // If the text can't be measured, the frame of the box stands in for it, so the popup still has
    // a place to go.
    if (failed(shapeTextRect(&box, TextRectMode::TextOrTurned, &words)))
        words = box.frame();
    // The measured rectangle is in points, and the view maps page coordinates in twips, 20 to a
    // point. The result is relative to the view and not yet to the screen.
    words = rectPointsToTwips(words);
    getActiveView()->mapRect(words, IKView::PageToView);
    return words.toRect();
}

// Beside the box where the screen has room; the sides with the shorter way for the eye first.
QPoint placeBeside(const QRect& box, const QSize& popup, const QRect& screen)
{
    constexpr int gap = 28; // ornaments of a style stand out a little
    // The inner qMax keeps the upper limit from falling below the lower one when the popup is
    // larger than the screen; it then starts at the screen's edge.
    const int top = qBound(screen.top(), box.top(), qMax(screen.top(), screen.bottom() - popup.height()));
    const int left = qBound(screen.left(), box.left(), qMax(screen.left(), screen.right() - popup.width()));
    // Tried in the order right, left, below, above. With a box ending at 500, a popup 300 wide and
    // a screen ending at 1920, 500 + 28 + 300 = 828 fits, so the popup starts at 528.
    if (box.right() + gap + popup.width() <= screen.right())
        return {box.right() + gap, top};
    if (box.left() - gap - popup.width() >= screen.left())
        return {box.left() - gap - popup.width(), top};
    if (box.bottom() + gap + popup.height() <= screen.bottom())
        return {left, box.bottom() + gap};
    if (box.top() - gap - popup.height() >= screen.top())
        return {left, box.top() - gap - popup.height()};
    return {screen.right() - popup.width(), screen.bottom() - popup.height()}; // a box as large as the screen
}

} // namespace

KxPandoTextboxBeautifyCommand::KxPandoTextboxBeautifyCommand(KMainWindow* window, QObject* parent)
    : KPomraCommonCommand<KxGalleryCommand>(window, parent)
{
    // Stays hidden until update() has found a suitable selection.
    setVisible(false);
}

bool KxPandoTextboxBeautifyCommand::isApplicable() const
{
    KxPandoTextboxBeautifyDataService* service = styles();
    if (isSlideShowRunning() || !canChangeActivePresentation())
        return false;
    // Without a service, or while it is busy, the command counts as applicable, so it doesn't
    // flicker during work. Otherwise the service has to record the selected box, which means this
    // check also changes the service's state.
    return !service || service->isBusy() || succeeded(service->recordSelectedTextbox());
}

void KxPandoTextboxBeautifyCommand::update()
{
    // Another window's selection says nothing about this command, so it keeps its state until its
    // own window is current.
    if (!kxApp || kxApp->currentMainWindow() != mainWindow())
        return;
    const bool fits = isApplicable();
    // Reports only the change from unsuitable to suitable, as update() may run many times for one
    // selection.
    if (fits && !m_wasEnabled)
        reportQuickStyleButton(ButtonReport::Shown);
    m_wasEnabled = fits;
    setVisible(fits);
    setEnabled(fits);
}

void KxPandoTextboxBeautifyCommand::trigger()
{
    // Counts the click even if no popup opens afterwards.
    reportQuickStyleButton(ButtonReport::Clicked);
    KxPandoTextboxBeautifyDataService* service = styles();
    KxView* view = mainWindow() ? mainWindow()->getActiveView() : nullptr;
    Shape* box = singleSelectedShape();
    if (!service || !view || !box)
        return;
    // A shape that isn't recognised can't be styled, so a gallery still open from before is closed
    // and the service leaves its template.
    if (failed(service->requestShapeRecognition())) {
        if (m_gallery)
            m_gallery->closePopup();
        service->leaveTemplate();
        return;
    }
    // The content is made before the popup is asked for its size, on which its place depends.
    // Without content the popup is discarded.
    auto* popup = new KPopupWidget(mainWindow());
    QWidget* content = createExtendedWidget(popup);
    if (!content) {
        popup->deleteLater();
        return;
    }
    const QRect words = wordsInView(*box);
    // Only the corner needs mapping to the screen; the size stays the same. The centre of the
    // words then decides which screen's free area counts.
    const QRect onScreen(view->mapToGlobal(words.topLeft()), words.size());
    popup->exec(placeBeside(onScreen, popup->getPreferSize(), KPopupWidget::getAvailScreenRect(onScreen.center())));
    KPomraCommonCommand<KxGalleryCommand>::trigger();
}

void KxPandoTextboxBeautifyCommand::syncCommandInfo(QWidget* button)
{
    button->setObjectName(QStringLiteral("TextboxBeautifyCommand"));
}

QString KxPandoTextboxBeautifyCommand::pageUrl()
{
    return getDomainUrlWithPath(QStringLiteral("pomraclientweb"), QLatin1String(pagePath));
}

QWidget* KxPandoTextboxBeautifyCommand::createContentWidget(QWidget* parent)
{
    constexpr int pageSource = 309;
    // Kept in a guarded pointer, which turns null when the widget is destroyed, so trigger() can
    // test it later without owning it.
    m_gallery = new KxPandoTextboxBeautifyShowAllWidget(this, parent, pageSource);
    m_gallery->init(pageUrl());
    return m_gallery;
}
