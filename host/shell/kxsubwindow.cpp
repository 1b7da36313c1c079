/*
 * Shows one presentation either as slides with notes or as masters, under a line for read-only
 * documents. The widgets of both views are built at once, and setViewType() only switches which
 * are visible. Notices of the selection reach notify(), which picks the view by whether a master
 * page is set; setViewType() in turn sets or clears that page. The presentation must outlive the
 * window, since the destructor still uses its selection.
 */
#include "host/shell/kxsubwindow.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/runtime/language.h"
#include "host/shell/kxview.h"
#include "host/shell/noteswidget.h"
#include "host/shell/slidelistwidget.h"
#include "host/shell/widgets/skinned.h"

#include <QHBoxLayout>
#include <QLabel>

KxSubWindow::KxSubWindow(_Presentation& presentation, QWidget* parent)
    : QWidget(parent)
    , m_presentation(presentation)
    , m_readOnlyLine(new QLabel(ovrt::kCachedTr("pando_pandouil", "Read-only: save a copy to change it",
                                                "Read-only: save a copy to change it")))
    , m_list(new SlideListWidget(presentation, SlideListWidget::Slides))
    , m_notesSplitter(new QSplitter(Qt::Vertical))
    , m_slideView(nullptr)
    , m_masterView(new KxView(presentation, 4))
    , m_notes(new NotesWidget(presentation))
    , m_masterList(new SlideListWidget(presentation, SlideListWidget::Masters))
{
    auto* slidePane = new QWidget;
    auto* paneLayout = new QHBoxLayout(slidePane);
    paneLayout->setContentsMargins(0, 0, 0, 0);
    m_slideView = new KxView(presentation, 1, slidePane);
    paneLayout->addWidget(m_slideView);
    connect(m_slideView, &KxView::inputFinishes, m_notes, &NotesWidget::writeNotes);
    m_notesSplitter->addWidget(slidePane);
    m_notesSplitter->addWidget(m_notes);
    // Extra height goes to the slide, while the notes keep theirs.
    m_notesSplitter->setStretchFactor(0, 1);
    // Dragging the handle can't squeeze the slide or the notes down to nothing.
    m_notesSplitter->setChildrenCollapsible(false);
    m_notesSplitter->setHandleWidth(1); // its grip is wider than what is seen
    // QSplitter spreads these over the height there really is, so 1000 is a weight against the
    // notes, not a size in pixels.
    m_notesSplitter->setSizes({1000, int(KQUARXStyle::dpiScaled(72))});

    auto* columns = new QSplitter(Qt::Horizontal);
    columns->addWidget(m_list);
    columns->addWidget(m_masterList);
    columns->addWidget(m_notesSplitter);
    columns->addWidget(m_masterView);
    columns->setHandleWidth(1);
    // Index 2 is the slide with its notes and 3 the master view. Both take the spare width, so the
    // lists keep theirs; the indexes follow the order of the addWidget() calls above.
    columns->setStretchFactor(2, 1);
    columns->setStretchFactor(3, 1);
    const int listWidth = int(KQUARXStyle::dpiScaled(210));
    // Both lists start equally wide, as only one of them is seen at a time.
    columns->setSizes({listWidth, listWidth, 1000, 1000});
    m_masterList->hide();
    m_masterView->hide();

    m_readOnlyLine->setMargin(scaled(6));
    m_readOnlyLine->setAlignment(Qt::AlignCenter);
    m_readOnlyLine->setBackgroundRole(QPalette::AlternateBase);
    m_readOnlyLine->setAutoFillBackground(true);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    layout->addWidget(m_readOnlyLine);
    layout->addWidget(columns, 1);
    updateReadOnlyLine(); // inside the window by now: it would be one of its own
    // Comes last, because a notice may switch the view and needs all the widgets in place.
    presentation.selection().slideNotices().addNotifyFilter(this);
}

KxSubWindow::~KxSubWindow()
{
    // Otherwise the selection would go on notifying a window that is gone.
    m_presentation.selection().slideNotices().removeNotifyFilter(this);
}

int KxSubWindow::notify(const ovoNotify&)
{
    // After closing, the selection is left alone and the view stays as it is.
    if (!m_presentation.isClosed())
        setViewType(m_presentation.selection().masterPage() ? MasterView : NormalView);
    return 1;
}

std::vector<KxFrame> KxSubWindow::frames() const
{
    // The ids are the same in both views; only the last value changes, and it marks either the
    // slide view or the master view.
    const bool masters = m_viewType == MasterView;
    return {{0, m_list, 0}, {1, m_slideView, !masters}, {4, m_masterView, masters}};
}

QWidget* KxSubWindow::frameWidget(int id) const
{
    for (const KxFrame& frame : frames())
        if (frame.id == id)
            return frame.widget;
    return nullptr;
}

KxView* KxSubWindow::activeView() const
{
    return m_viewType == MasterView ? m_masterView : m_slideView;
}

void KxSubWindow::setViewType(int type)
{
    if (type == m_viewType || (type != NormalView && type != MasterView))
        return;
    // Must come before m_viewType changes, since activeView() goes by it and would otherwise end
    // the editing in the wrong view.
    activeView()->endInPlaceEditing();
    // Set before the selection is touched: a notice sent from there finds the type already equal
    // and returns at the top, without a second switch.
    m_viewType = type;
    const bool masters = type == MasterView;
    Selection& selection = m_presentation.selection();
    // Leaving the masters clears the master page. Entering keeps one already chosen, else takes
    // the first design's; without designs it stays null.
    if (!masters)
        selection.setMasterPage(nullptr);
    else if (!selection.masterPage() && m_presentation.designs().count() > 0)
        selection.setMasterPage(&m_presentation.designs().item(1)->master());
    m_list->setVisible(!masters);
    m_notesSplitter->setVisible(!masters);
    m_masterList->setVisible(masters);
    m_masterView->setVisible(masters);
    // Sent once the widgets are switched, so a listener already finds the new activeView().
    emit viewTypeChanged(type);
}

bool KxSubWindow::areNotesVisible() const
{
    // Asks whether the notes themselves were hidden. In the master view their splitter is hidden,
    // yet this still answers true, so the user's choice outlasts the switch.
    return !m_notes->isHidden();
}

void KxSubWindow::setNotesVisible(bool visible)
{
    m_notes->setVisible(visible);
}

void KxSubWindow::updateReadOnlyLine()
{
    m_readOnlyLine->setVisible(m_presentation.isReadOnly());
}
