/*
 * Offers a popup with a grid for the table's size and, when the entry and the feature switch allow
 * it, a web page of designed tables below. A click in the grid reaches onIndexClicked, which
 * stores the packed size, closes the popups and starts the insertion with this command as a source
 * of data. namedValue gives out that size and a free place by name. The command keeps one grid
 * model for its lifetime, while createContentWidget builds new widgets over it.
 */
#include "zenpando/table/gallery/kxpandoonlinegallerytablecommand.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/table/gallery/kxpandoonlinegallerytablewebview.h"
#include "zenpando/table/gallery/kxpandowidetablegallerymodel.h"
#include "zenpando/table/gallery/new_table_place.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/runtime/configvalues.h"
#include "host/shell/commandbutton.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/tableinsertion.h"
#include "host/shell/widgets/kscrollgalleryview.h"

#include <QApplication>
#include <QVBoxLayout>

namespace
{

const KCommandFactoryItem<KxPandoOnlineGalleryTableCommand, KxMainWindow> item("KxPandoOnlineGalleryTableCommand");
const QString pageEntry = QStringLiteral("cmd/onlineGalleryTable");
const QString pageName = QStringLiteral("kxpando_online_gallery_table_command");

// The grid above the page. Keys go to the grid until the user clicks into the page.
class TableGallery : public QWidget
{
public:
    TableGallery(KGalleryAbstractModel& grid, QWidget* parent)
        : QWidget(parent)
        , m_grid(new KScrollGalleryView(grid, this))
    {
        auto* parts = new QVBoxLayout(this);
        parts->setContentsMargins(0, 0, 0, 0);
        parts->setSpacing(0);
        // The layout holds the widget at the size its parts need, so the gallery grows by itself
        // when add() puts the page below the grid.
        parts->setSizeConstraint(QLayout::SetFixedSize);
        m_grid->setFixedSize(m_grid->sizeHint());
        parts->addWidget(m_grid, 0, Qt::AlignHCenter);
        setFocusProxy(m_grid);
    }

    void add(kxPandoOnlineGalleryTableWebView* page)
    {
        layout()->addWidget(page);
        // Gives the keys back to the grid after the page has come up. With the grid as context
        // object, the connection ends when the grid is destroyed.
        connect(page, &kxPandoOnlineGalleryTableWebView::pageShown, m_grid, [this] { m_grid->setFocus(); });
    }

protected:
    void showEvent(QShowEvent* event) override
    {
        QWidget::showEvent(event);
        m_grid->setFocus();
    }
    void hideEvent(QHideEvent* event) override
    {
        // sendEvent delivers before it returns, so an event on the stack is enough here; a posted
        // one would have to live on the heap.
        QEvent leaving(QEvent::Leave); // the next popup begins without a size
        QApplication::sendEvent(m_grid, &leaving);
        QWidget::hideEvent(event);
    }

private:
    KScrollGalleryView* m_grid;
};

} // namespace

KxPandoOnlineGalleryTableCommand::KxPandoOnlineGalleryTableCommand(KMainWindow* window, QObject* parent)
    : KPomraCommonCommand(window, parent)
    , m_grid(new KxPandoWideTableGalleryModel(this))
{
    for (const char* property : {"isPopupHasArrow", "isCompletedHide", "isPopupNewWidget"})
        setProperty(property, true);
    connect(m_grid, &KGalleryAbstractModel::indexClicked, this, &KxPandoOnlineGalleryTableCommand::onIndexClicked);
}

void KxPandoOnlineGalleryTableCommand::update()
{
    KPomraCommonCommand::update();
    setEnabled(BEAUTIFYDOCUMENT::canChangeActivePresentation() &&
               BEAUTIFYDOCUMENT::getActivePresentationSlideCount() > 0);
}

// Null for a window of another kind. The copy makes its own grid model in the constructor, so
// hovering in one popup leaves the other alone; the properties and the last size are carried over.
KCommand* KxPandoOnlineGalleryTableCommand::clone(KMainWindow* window, QObject* parent)
{
    if (!qobject_cast<KxMainWindow*>(window))
        return nullptr;
    auto* copy = new KxPandoOnlineGalleryTableCommand(window, parent);
    copy->copyProperties(*this);
    copy->m_lastPackedCell = m_lastPackedCell;
    return copy;
}

QWidget* KxPandoOnlineGalleryTableCommand::createPocketWidget(QWidget* parent)
{
    auto* button = new KCefPopupMenuButton(parent);
    button->setDefaultCommand(this);
    button->setTriggerAble(isTriggerable());
    return button;
}

KGalleryAbstractModel* KxPandoOnlineGalleryTableCommand::model() const
{
    return m_grid;
}

HRESULT KxPandoOnlineGalleryTableCommand::namedValue(const QString& name, QVariant& value)
{
    // For "tablePlace" the value is input and output: the usual rectangle goes in, the free one
    // comes out. Without a slide this name gets E_NOTIMPL, just as an unknown one does.
    _Slide* slide = BEAUTIFYDOCUMENT::getActiveViewSlide();
    if (name == QLatin1String("tablePlace") && slide) {
        value = placeForNewTable(*slide, value.toRectF());
        return S_OK;
    }
    if (name != QLatin1String("tableSize"))
        return E_NOTIMPL;
    // Still 0 while no cell has been clicked. A real size cannot be 0, since rows and columns are
    // packed from 1.
    value = m_lastPackedCell;
    return S_OK;
}

bool KxPandoOnlineGalleryTableCommand::isCommandEnabled()
{
    return isEnabled() && kxApp->currentMainWindow() == mainWindow();
}

void KxPandoOnlineGalleryTableCommand::onIndexClicked(int index)
{
    const auto* cell = qobject_cast<KxPandoWideTableGalleryModelItem*>(m_grid->element(index));
    // The grid's header is an element of the model, too. The cast gives null for it, so a click
    // there inserts nothing.
    if (!cell || !mainWindow())
        return;
    // The cell with row() 2 and column() 4 stands for 3 rows and 5 columns and is packed as 5 <<
    // 16 | 3, which is 327683. This must be stored before the insertion starts, or namedValue
    // would give the size of the click before.
    m_lastPackedCell = quint32(cell->column() + 1) << 16 | quint32(cell->row() + 1);
    for (KPopupWidget* popup : mainWindow()->findChildren<KPopupWidget*>())
        popup->close();
    insertChosenTable(*mainWindow(), *this);
    // The qualified call runs KCommand's own trigger and passes by any override in a class derived
    // from it.
    KCommand::trigger();
}

QWidget* KxPandoOnlineGalleryTableCommand::createContentWidget(QWidget* parent)
{
    // The model is filled before the gallery is made, because the gallery's constructor fixes the
    // grid view at its size hint.
    m_grid->prepareItems();
    auto* gallery = new TableGallery(*m_grid, parent);
    if (ovrt::oventrycontrol::isEntryNeedHide(pageEntry) || !isInsertTableSwitchOn())
        return gallery;
    auto* page = new kxPandoOnlineGalleryTableWebView(gallery);
    // The page has its size and its place in the layout before init gives it the address.
    page->setFixedSize(page->contentSize());
    gallery->add(page);
    page->init(getDomainUrlWithPath("pomraclientweb", "/pomra-inserttable-build/v2/?pomraversion=v2#/"), pageName);
    return gallery;
}
