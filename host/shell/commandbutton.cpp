/*
 * Keeps tool buttons in step with a command and paints them without the toolkit's own drawing. A
 * change in the command runs `follow`, which copies its text, icon, tip and states; a click runs
 * `follow` too and then the virtual `act`, where a menu button may open its list instead of
 * triggering. The arrow strip at the right end is reckoned in size, painting and mouse press,
 * which must agree on its width.
 */
#include "host/shell/commandbutton.h"

#include "host/shell/contextmenu.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/widgets/skinned.h"

#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>

#include <algorithm>

namespace
{

constexpr double Space = 6; // around icon and text
constexpr double IconToText = 5;
constexpr double IconTop = 6; // above an icon that has its text below it
constexpr double NarrowestLarge = 48;
constexpr double ArrowWidth = 12;

} // namespace

KToolButton::KToolButton(QWidget* parent)
    : QToolButton(parent)
{
    setAutoRaise(true);
    setFocusPolicy(Qt::NoFocus);
    setIconSize({scaled(18), scaled(18)});
    // `act` is looked up at the click, so subclasses need no connection of their own. The place is
    // written before it, for the command to read while it is carried out.
    connect(this, &QToolButton::clicked, this, [this] {
        follow(); // the toolkit has toggled a checkable button; what counts is the command's state
        if (m_command)
            m_command->setProperty("clickedPlace", m_place);
        act();
    });
}

// The former command is disconnected first, or the button would go on following it too. After a
// null command the last text and icon stay, as `follow` returns at once.
void KToolButton::setDefaultCommand(KCommand* command)
{
    if (m_command)
        disconnect(m_command, nullptr, this, nullptr);
    m_command = command;
    if (command)
        connect(command, &KCommand::changed, this, &KToolButton::follow);
    follow();
    // Comes after `follow`, so the command meets a button that already shows its state.
    if (command && command->metaObject()->indexOfMethod("syncCommandInfo(QWidget*)") >= 0)
        QMetaObject::invokeMethod(command, "syncCommandInfo", Qt::DirectConnection, Q_ARG(QWidget*, this));
}

void KToolButton::follow()
{
    if (!m_command)
        return;
    setText(m_command->text());
    setIcon(m_command->icon());
    setToolTip(m_command->customTip().isEmpty() ? m_command->tip() : m_command->customTip());
    setEnabled(m_command->isEnabled());
    // `isHidden` tells of the button's own flag. Its `isVisible` would also be false while just
    // the parent is hidden.
    if (m_command->isVisible() == isHidden())
        setVisible(m_command->isVisible());
    // Checkable comes first, as the toolkit ignores `setChecked(true)` on a button that isn't.
    setCheckable(m_command->isChecked());
    setChecked(m_command->isChecked());
}

// A gallery opens below its button; whether it may is asked once for each click.
void KToolButton::act()
{
    if (!m_command)
        return;
    auto* gallery = qobject_cast<KxGalleryCommand*>(m_command);
    if (!gallery) {
        m_command->trigger();
        return;
    }
    // Opening wins over triggering; a gallery that allows neither ignores the click.
    if (gallery->isExtensible())
        KPopupWidget::showCommand(*gallery, *this);
    else if (gallery->isTriggerable())
        gallery->trigger();
}

// At a scale of 1 with an 18 pixel icon, a text 60 wide gives a width of 72 below the icon and 95
// beside it. A text 20 wide below the icon gets 48, not 32.
QSize KToolButton::sizeHint() const
{
    const QSize icon = iconSize();
    const int text = fontMetrics().horizontalAdvance(this->text());
    const int space = scaled(Space);
    switch (toolButtonStyle()) {
    case Qt::ToolButtonTextUnderIcon:
        return {qMax(scaled(NarrowestLarge), text + 2 * space),
                scaled(IconTop) + icon.height() + fontMetrics().height() + space};
    case Qt::ToolButtonTextBesideIcon:
        return {icon.width() + scaled(IconToText) + text + 2 * space, icon.height() + space};
    default:
        return icon + QSize(2 * scaled(5), 2 * scaled(5));
    }
}

void KToolButton::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    // A checked button looks pressed even without the mouse; a disabled one gets no background.
    if (isEnabled() && (underMouse() || isDown() || isChecked()))
        painter.fillPath(KDrawHelper::getBoundPathF(QRectF(rect()).adjusted(1, 1, -1, -1), KQUARXStyle::dpiScaled(4)),
                         commonColor(isDown() || isChecked() ? "pressed" : "hover"));

    const bool below = toolButtonStyle() == Qt::ToolButtonTextUnderIcon;
    const bool withText = toolButtonStyle() != Qt::ToolButtonIconOnly && !text().isEmpty();
    QRect place(QPoint(), iconSize());
    if (!withText)
        place.moveCenter(rect().center());
    else if (below)
        place.moveCenter({rect().center().x(), scaled(IconTop) + place.height() / 2});
    else
        place.moveCenter({scaled(Space) + place.width() / 2, rect().center().y()});
    icon().paint(&painter, place, Qt::AlignCenter, isEnabled() ? QIcon::Normal : QIcon::Disabled);
    if (!withText)
        return;
    painter.setPen(commonColor(isEnabled() ? "text" : "disabled"));
    const QRect room = below ? QRect(0, place.bottom(), width(), height() - place.bottom())
                             : QRect(place.right() + scaled(IconToText), 0, width() - place.right(), height());
    painter.drawText(room, (below ? Qt::AlignCenter : Qt::AlignVCenter | Qt::AlignLeft) | Qt::TextSingleLine, text());
}

QSize KMenuButton::sizeHint() const
{
    return KToolButton::sizeHint() + QSize(scaled(ArrowWidth), 0);
}

void KMenuButton::paintEvent(QPaintEvent* event)
{
    KToolButton::paintEvent(event);
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(commonColor(isEnabled() ? "muted" : "disabled"), KQUARXStyle::dpiScaled(1.2)));
    const QPointF tip(width() - scaled(ArrowWidth) / 2.0 - 1, height() / 2.0 + scaled(1.5));
    const double arm = KQUARXStyle::dpiScaled(3);
    painter.drawPolyline(QPolygonF({tip + QPointF(-arm, -arm), tip, tip + QPointF(arm, -arm)}));
}

void KMenuButton::mousePressEvent(QMouseEvent* event)
{
    // Noted at the press, because `act` gets no position. With a width of 100 and a strip of 12,
    // the arrow begins at x = 88.
    m_onArrow = event->pos().x() >= width() - scaled(ArrowWidth);
    KToolButton::mousePressEvent(event);
}

void KMenuButton::act()
{
    auto* list = qobject_cast<KListCommand*>(getDefaultCommand());
    // Without `m_triggers` the whole button opens the menu.
    if (!list || (m_triggers && !m_onArrow)) {
        KToolButton::act();
        return;
    }
    QList<KCommand*> commands;
    for (int i = 0; i < list->count(); ++i)
        commands.append(list->subCommand(i));
    ::showMenu(*this, commands, mapToGlobal(QPoint(0, height())));
}

void KCefPopupMenuButton::setDefaultCommand(KCommand* command)
{
    // This function isn't virtual: called through a pointer to a base class, it would leave the
    // signal unconnected.
    if (command && command->metaObject()->indexOfSignal("menuButtonPopUp()") >= 0)
        connect(command, SIGNAL(menuButtonPopUp()), SLOT(popUp()));
    KToolButton::setDefaultCommand(command);
}

// Of several buttons of a command only the one that can be seen answers.
void KCefPopupMenuButton::popUp()
{
    // Counts on an open gallery being a direct child of its button; hidden ones are passed over.
    const auto popups = findChildren<KPopupWidget*>(QString(), Qt::FindDirectChildrenOnly);
    const bool isOpen =
        std::any_of(popups.begin(), popups.end(), [](const QWidget* popup) { return popup->isVisible(); });
    if (!isOpen && isVisible())
        act();
}
