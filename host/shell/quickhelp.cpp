/*
 * Shows a small bar of commands beside the selected shapes, and a separate button in the corner of
 * the slide view. For the bar, updateBar decides everything at once: whether it shows, which
 * buttons it has and where it stands. Deferred events, mouse presses and the manager's holds all
 * lead there. The manager is shared by the bars of all views; each bar enters itself when built
 * and leaves when destroyed. The corner button can stand below a thumbnail for a while and returns
 * on a click or wheel turn elsewhere.
 */
#include "host/shell/quickhelp.h"

#include "host/base/events.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/shell/commandrows.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/slidelistwidget.h"
#include "host/shell/widgets/skinned.h"

#include <QHBoxLayout>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>

namespace
{

constexpr double Distance = 12; // between a shape and its bar: room for the handles
constexpr double Shadow = 4;
constexpr double Radius = 6;
constexpr double Inset = 14; // of the button from the corner of the view

// The shadow lies inside the widget's own rectangle, so a widget must be larger than its ground by
// the shadow on each side. The shadow button's size hint and the bar's margins provide for that.
void paintRaised(QWidget& widget)
{
    QPainter painter(&widget);
    painter.setRenderHint(QPainter::Antialiasing);
    const double shadow = KQUARXStyle::dpiScaled(Shadow);
    const QRectF frame = QRectF(widget.rect()).adjusted(shadow, shadow, -shadow, -shadow);
    KDrawHelper::drawShadowBorder(painter, frame, shadow, KQUARXStyle::dpiScaled(Radius));
    KDrawHelper::drawBackGroundPlus(painter, frame, QStringLiteral("KQuickHelpButton"), KQUARXStyle::dpiScaled(Radius),
                                    1);
}

const QString placeOfShapes = QStringLiteral("quickhelp/shape");
// These two are keys of button groups and also the last part of command places, as in
// "quickhelp/table".
const QString table = QStringLiteral("table");
const QString chart = QStringLiteral("chart");

// Of the only selected shape, as far as there are commands for it alone.
QString selectedKind(_Presentation& presentation)
{
    const ShapeRange shapes = presentation.selection().shapes();
    if (shapes.count() != 1)
        return {};
    // Items of a range are counted from 1.
    const Shape* shape = shapes.item(1);
    return shape->hasTable() ? table : shape->hasChart() ? chart : QString();
}

} // namespace

void KQuickHelpButton::act()
{
    // A receiver of aboutPopup may destroy the button, so the command runs only if it still
    // exists.
    const QPointer<KQuickHelpButton> self(this);
    emit aboutPopup();
    if (self)
        KToolButton::act();
}

QSize KQuickHelpShadowButton::sizeHint() const
{
    const int shadow = 2 * scaled(Shadow);
    return KQuickHelpButton::sizeHint() + QSize(shadow, shadow);
}

void KQuickHelpShadowButton::paintEvent(QPaintEvent* event)
{
    paintRaised(*this);
    KQuickHelpButton::paintEvent(event);
}

KQuickHelpBarWidget::KQuickHelpBarWidget(QWidget* parent)
    : QWidget(parent)
{
    auto* buttons = new QHBoxLayout(this);
    const int margin = scaled(Shadow) + 2;
    buttons->setContentsMargins(margin, margin, margin, margin);
    buttons->setSpacing(0);
}

// Buttons without a kind go straight into the bar. Those with one go into a group that is made at
// its first command and stays hidden until setKind picks it.
void KQuickHelpBarWidget::add(KCommand* command, const QString& kind)
{
    QWidget* group = kind.isEmpty() ? this : m_groups.value(kind);
    if (!group) {
        group = new QWidget(this);
        m_groups[kind] = group;
        auto* buttons = new QHBoxLayout(group);
        buttons->setContentsMargins(0, 0, 0, 0);
        buttons->setSpacing(0);
        layout()->addWidget(group);
        group->hide();
    }
    auto* button = new KQuickHelpButton(group);
    button->setDefaultCommand(command);
    group->layout()->addWidget(button);
}

// An empty kind matches no group, since add makes none for it, so only the common buttons remain.
void KQuickHelpBarWidget::setKind(const QString& kind)
{
    for (auto group = m_groups.begin(); group != m_groups.end(); ++group)
        (*group)->setVisible(group.key() == kind);
}

// Asks for visibility relative to the bar, so the answer is right while the bar itself is hidden.
// Buttons in a hidden group don't count.
bool KQuickHelpBarWidget::isEmpty() const
{
    const QList<KQuickHelpButton*> buttons = findChildren<KQuickHelpButton*>();
    return std::none_of(buttons.begin(), buttons.end(),
                        [this](const KQuickHelpButton* button) { return button->isVisibleTo(this); });
}

void KQuickHelpBarWidget::closeAllPopupWidget()
{
    const QList<KPopupWidget*> popups = findChildren<KPopupWidget*>();
    for (KPopupWidget* popup : popups)
        popup->close();
}

void KQuickHelpBarWidget::paintEvent(QPaintEvent*)
{
    paintRaised(*this);
}

KxQuickHelpBarContainer::KxQuickHelpBarContainer(KxView& view, KMainWindow& window, const QString& place)
    : KxSubPanelContainer(&view)
    , m_view(view)
    , m_bar(new KQuickHelpBarWidget(this))
    , m_type(place == placeOfShapes ? ForShapes : ForOthers)
{
    hide();
    auto* content = new QHBoxLayout(this);
    content->setContentsMargins(0, 0, 0, 0);
    content->addWidget(m_bar);
    // Added before the common commands, so the groups for tables and charts stand first in the
    // bar.
    if (place == placeOfShapes)
        for (const QString& kind : {table, chart})
            addRows(window, "quickhelp/" + kind, kind);
    addRows(window, place);
    KxQuickHelpBarManager::instance().m_containers.append(this);
    kxApp->deferredEvents()->add(this);
    // On the application the filter sees the events of every widget; eventFilter picks out those
    // of the view.
    qApp->installEventFilter(this);
}

KxQuickHelpBarContainer::~KxQuickHelpBarContainer()
{
    // The manager holds plain pointers. A count left behind could otherwise hold back a later bar
    // that gets the same address.
    KxQuickHelpBarManager& manager = KxQuickHelpBarManager::instance();
    manager.m_containers.removeAll(this);
    manager.m_holds.remove(this);
}

void KxQuickHelpBarContainer::addRows(KMainWindow& window, const QString& place, const QString& kind)
{
    for (const CommandRow& row : commandRows(place))
        if (KCommand* command = commandOf(window, row))
            m_bar->add(command, kind);
}

QRectF KxQuickHelpBarContainer::followedRectangle() const
{
    // A null rectangle adds nothing to a union, so the page's origin doesn't creep in, and without
    // shapes the result stays null.
    QRectF around;
    for (const Shape* shape : m_view.presentation().selection().shapes())
        around |= shape->frame();
    // From points to twips, 20 to the point: a corner at 36, 72 becomes 720, 1440.
    return {around.topLeft() * 20, around.size() * 20};
}

QRect KxQuickHelpBarContainer::rectangleInView() const
{
    if (m_view.presentation().isClosed() || !m_view.page() || m_view.coreView()->targetState() != IKView::Free)
        return {};
    QRectF pixels = followedRectangle();
    if (pixels.isNull())
        return {};
    m_view.coreView()->mapRect(pixels, IKView::PageToView);
    return pixels.toRect();
}

void KxQuickHelpBarContainer::updateBar()
{
    const bool isHeldBack = KxQuickHelpBarManager::instance().isHeldBack(this);
    // Null stands for every reason to hide: a pressed mouse button, a hold, or nothing to follow.
    const QRect shapes = m_userIsBusy || isHeldBack ? QRect() : rectangleInView();
    m_bar->setShapeRect(shapes);
    // Must come before isEmpty is asked, because the kind decides which buttons count.
    if (!shapes.isNull())
        m_bar->setKind(selectedKind(m_view.presentation()));
    if (shapes.isNull() || m_bar->isEmpty()) {
        if (!isHeldBack) // what a popup of this bar shows on the slide may hold it back
            m_bar->closeAllPopupWidget();
        hide();
        return;
    }
    m_bar->updateGeometry(); // it has other buttons for other shapes
    adjustSize();
    const int distance = scaled(Distance);
    // Above the shapes, with the right edges in line. Without room there it goes below, but not
    // past the lower edge of the view: for a top of 30, a bottom of 200, a height of 40 and a
    // distance of 12, the first try is -22, so it moves to 212.
    QPoint at(shapes.right() - width(), shapes.top() - distance - height());
    if (at.y() < 0)
        at.setY(qMin(shapes.bottom() + distance, m_view.height() - height()));
    // For a bar wider than the view the upper bound is 0 instead of negative, so it begins at the
    // left edge.
    at.setX(qBound(0, at.x(), qMax(0, m_view.width() - width())));
    move(at);
    show();
    raise();
}

bool KxQuickHelpBarContainer::event(QEvent* event)
{
    // Its commands may come and go while it is shown.
    const bool hasOtherButtons = event->type() == QEvent::LayoutRequest && isVisible() && size() != sizeHint();
    // updateBar ends with the size equal to the hint, so a layout request that follows from it
    // doesn't start it again.
    if (event->type() != DeferredEventType && !hasOtherButtons)
        return KxSubPanelContainer::event(event);
    updateBar();
    return true;
}

bool KxQuickHelpBarContainer::eventFilter(QObject* watched, QEvent* event)
{
    const bool begins = event->type() == QEvent::MouseButtonPress;
    if (watched == &m_view && (begins || event->type() == QEvent::MouseButtonRelease)) {
        // While this is set updateBar sees no shapes, so a press hides the bar and, unless it is
        // held back, closes its popups.
        m_userIsBusy = begins;
        if (begins)
            updateBar();
        else
            kxApp->deferredEvents()->wake(); // when the click has done its work
    }
    return KxSubPanelContainer::eventFilter(watched, event);
}

KxPandoSlideSmartWidget::KxPandoSlideSmartWidget(KxView& view, KMainWindow& window)
    : KxSubPanelContainer(&view)
    , m_view(&view)
{
    auto* content = new QHBoxLayout(this);
    content->setContentsMargins(0, 0, 0, 0);
    for (const CommandRow& row : commandRows(QStringLiteral("quickhelp/slide"))) {
        KCommand* command = commandOf(window, row);
        if (!command)
            continue;
        auto* button = new KQuickHelpShadowButton(this);
        button->setDefaultCommand(command);
        content->addWidget(button);
    }
    view.installEventFilter(this);
    place();
}

// Measures against the parent, so it is meant for the time when that is the view.
void KxPandoSlideSmartWidget::place()
{
    adjustSize();
    const int inset = scaled(Inset);
    move(parentWidget()->width() - width() - inset, parentWidget()->height() - height() - inset);
}

bool KxPandoSlideSmartWidget::standUnderThumbnail(int position)
{
    // Climbs to the window that holds both the view and the slide list. If the view is gone or no
    // such window is above it, the result is null and the test below returns before the view is
    // used.
    QWidget* step = m_view;
    while (step && !qobject_cast<KxSubWindow*>(step))
        step = step->parentWidget();
    auto* window = static_cast<KxSubWindow*>(step);
    QRectF picture;
    if (!window || !m_view->coreView()->thumbnailRectangle(position, picture))
        return false;
    QWidget* list = window->slideList()->viewport();
    if (!list->isVisible() || !list->rect().intersects(picture.toRect()))
        return false;
    const QRect place(list->mapTo(window, picture.toRect().topLeft()), picture.toRect().size());
    // As a child of the view it would be cut off at the view's edges. A change of parent also
    // hides a widget, hence the show() below.
    setParent(window);
    adjustSize();
    const int lowest = list->mapTo(window, list->rect().bottomLeft()).y() - height();
    // Overlaps the picture by the shadow, so that the visible ground begins at its lower edge.
    // When the thumbnail runs out of the list below, the widget stays at the list's bottom.
    move(place.center().x() - width() / 2, qMin(place.bottom() - scaled(Shadow), lowest));
    show();
    raise();
    qApp->installEventFilter(this);
    return true;
}

void KxPandoSlideSmartWidget::goBack()
{
    qApp->removeEventFilter(this);
    // The parent has to change first, because place() measures it.
    setParent(m_view);
    place();
    show();
}

bool KxPandoSlideSmartWidget::eventFilter(QObject* watched, QEvent* event)
{
    const QEvent::Type type = event->type(); // asked first: a dying view sends events too
    // Under a thumbnail, resizes of the view are ignored; goBack finds the corner anew.
    if (type == QEvent::Resize && watched == m_view && parentWidget() == m_view) {
        place();
    } else if ((type == QEvent::MouseButtonPress || type == QEvent::Wheel) && m_view && parentWidget() != m_view) {
        // The application's filter also sees objects that are no widgets; these and clicks on the
        // widget itself or its children don't send it back.
        const auto* clicked = qobject_cast<QWidget*>(watched);
        if (clicked && clicked != this && !isAncestorOf(clicked))
            goBack();
    }
    return KxSubPanelContainer::eventFilter(watched, event);
}

KxQuickHelpBarManager& KxQuickHelpBarManager::instance()
{
    // The application owns the manager, so the pointer turns null when that deletes it.
    static QPointer<KxQuickHelpBarManager> manager;
    if (!manager)
        manager = new KxQuickHelpBarManager(qApp);
    return *manager;
}

void KxQuickHelpBarManager::hideAll()
{
    ++m_holdsOfAll;
    updateAll();
}

void KxQuickHelpBarManager::restoreAll()
{
    // A surplus call has no effect, so it can't use up a later hideAll.
    m_holdsOfAll = qMax(0, m_holdsOfAll - 1);
    updateAll();
}

void KxQuickHelpBarManager::hide(KxQuickHelpBarContainer* container)
{
    // An unknown pointer is only compared with the list, not followed.
    if (!m_containers.contains(container))
        return;
    ++m_holds[container];
    container->updateBar();
}

void KxQuickHelpBarManager::restore(KxQuickHelpBarContainer* container, bool)
{
    // The count for one bar can't fall below zero, and the flag is ignored.
    if (!m_containers.contains(container) || m_holds.value(container) == 0)
        return;
    --m_holds[container];
    container->updateBar();
}

bool KxQuickHelpBarManager::isHeldBack(const KxQuickHelpBarContainer* container) const
{
    return m_holdsOfAll > 0 || m_holds.value(container) > 0;
}

void KxQuickHelpBarManager::updateAll()
{
    // A copy, so that a bar made during an update can't disturb the loop.
    const QList<KxQuickHelpBarContainer*> containers = m_containers;
    for (KxQuickHelpBarContainer* container : containers)
        container->updateBar();
}
