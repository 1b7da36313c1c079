#include "host/shell/commandbutton.h"

#include "host/shell/kpopupwidget.h"
#include "host/shell/kquarxstyle.h"
#include "host/shell/kskin.h"

#include <QPainter>
#include <QPainterPath>

KToolButton::KToolButton(QWidget* parent)
    : QToolButton(parent)
{
    setAutoRaise(true);
    setFocusPolicy(Qt::NoFocus);
    const int side = int(KQUARXStyle::dpiScaled(20));
    setIconSize({side, side});
    connect(this, &QToolButton::clicked, this, &KToolButton::click);
}

void KToolButton::setDefaultCommand(KCommand* command)
{
    if (m_command)
        disconnect(m_command, nullptr, this, nullptr);
    m_command = command;
    if (command)
        connect(command, &KCommand::changed, this, &KToolButton::follow);
    follow();
}

void KToolButton::follow()
{
    if (!m_command)
        return;
    setText(m_command->text());
    setIcon(m_command->icon());
    setToolTip(m_command->customTip().isEmpty() ? m_command->tip() : m_command->customTip());
    setEnabled(m_command->isEnabled());
    setVisible(m_command->isVisible());
    setCheckable(m_command->isChecked());
    setChecked(m_command->isChecked());
}

// A gallery opens below its button; whether it may is asked once for each click.
void KToolButton::click()
{
    follow(); // the toolkit has toggled a checkable button; what counts is the command's state
    if (!m_command)
        return;
    auto* gallery = qobject_cast<KxGalleryCommand*>(m_command);
    if (!gallery) {
        m_command->trigger();
        return;
    }
    if (gallery->isExtensible())
        KPopupWidget::showCommand(*gallery, *this);
    else if (gallery->isTriggerable())
        gallery->trigger();
}

void KToolButton::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const auto colour = [](const char* entry) { return KDrawHelper::getColorFromTheme(QStringLiteral("common"), QLatin1String(entry)); };
    if (isEnabled() && (underMouse() || isDown() || isChecked()))
        painter.fillPath(KDrawHelper::getBoundPathF(QRectF(rect()).adjusted(1, 1, -1, -1), KQUARXStyle::dpiScaled(4)),
                         colour(isDown() || isChecked() ? "pressed" : "hover"));

    const QIcon::Mode mode = isEnabled() ? QIcon::Normal : QIcon::Disabled;
    const bool below = toolButtonStyle() == Qt::ToolButtonTextUnderIcon;
    const bool withText = toolButtonStyle() != Qt::ToolButtonIconOnly && !text().isEmpty();
    QRect place(QPoint(), iconSize());
    if (!withText)
        place.moveCenter(rect().center());
    else if (below)
        place.moveCenter({rect().center().x(), int(KQUARXStyle::dpiScaled(6)) + place.height() / 2});
    else
        place.moveCenter({int(KQUARXStyle::dpiScaled(6)) + place.width() / 2, rect().center().y()});
    icon().paint(&painter, place, Qt::AlignCenter, mode);
    if (!withText)
        return;
    painter.setPen(isEnabled() ? colour("text") : colour("muted"));
    const QRect room = below ? QRect(0, place.bottom(), width(), height() - place.bottom())
                             : QRect(place.right() + int(KQUARXStyle::dpiScaled(5)), 0, width() - place.right(), height());
    painter.drawText(room, (below ? Qt::AlignCenter : Qt::AlignVCenter | Qt::AlignLeft) | Qt::TextSingleLine, text());
}
