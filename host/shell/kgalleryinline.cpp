/*
 * Shows one row of a command's gallery tiles and turns mouse and wheel into the model's
 * indexHovered and indexClicked signals. The mouse handlers find a tile with indexAt() and pass it
 * to hover() or click(), while showRow() keeps the row within its limits and sets the two row
 * buttons to match. follow() takes over the command's enabled and visible state and its tip.
 * Painting and hit testing both rest on tileRect(), which uses the size of the first tile for all.
 */
#include "host/shell/kgalleryinline.h"

#include "host/shell/commandbutton.h"
#include "host/shell/kpopupcefwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kgallerymodel.h"
#include "host/shell/widgets/skinned.h"

#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>
#include <QToolTip>

namespace
{

constexpr double Space = 5; // around and between tiles
constexpr double ButtonWidth = 18;

} // namespace

KGalleryInline::KGalleryInline(KxGalleryCommand& command, QWidget* parent)
    : QWidget(parent)
    , m_command(&command)
    , m_model(command.model())
    , m_up(addButton("gallery-up"))
    , m_down(addButton("gallery-down"))
    , m_extend(addButton("gallery-extend"))
{
    setMouseTracking(true);
    if (m_model) {
        m_model->prepareItems();
        connect(m_model, &KGalleryAbstractModel::changed, this, qOverload<>(&QWidget::update));
    }
    connect(&command, &KCommand::changed, this, &KGalleryInline::follow);
    connect(m_up, &QToolButton::clicked, this, [this] { showRow(m_row - 1); });
    connect(m_down, &QToolButton::clicked, this, [this] { showRow(m_row + 1); });
    // The press on the button can itself close an open popup before the click arrives. Without
    // this flag the click would open the popup again at once.
    connect(m_extend, &QToolButton::pressed, this, [this] { m_pressClosedPopup = KPopupCefWidget::hasJustClosed(); });
    connect(m_extend, &QToolButton::clicked, this, [this] {
        if (!m_pressClosedPopup)
            extendButtonClicked();
    });
    follow();
}

KToolButton* KGalleryInline::addButton(const char* name)
{
    auto* button = new KToolButton(this);
    button->setProperty("qtspyName", name);
    button->setIconSize({scaled(14), scaled(14)});
    const auto takeIcon = [button, name] { button->setIcon(KDrawHelper::loadIcon(QLatin1String(name))); };
    connect(kxApp->skin(), &KSkin::skinChanged, button, takeIcon);
    takeIcon();
    return button;
}

void KGalleryInline::follow()
{
    setEnabled(m_command->isEnabled());
    m_extend->setToolTip(m_command->tip());
    // isHidden() tells what was set on this widget, whereas isVisible() is also false while a
    // parent is hidden. Equal values here mean that command and widget disagree.
    if (m_command->isVisible() == isHidden())
        setVisible(m_command->isVisible());
}

int KGalleryInline::tileCount() const
{
    return m_model ? m_model->count() : 0;
}

QSize KGalleryInline::tileSize() const
{
    return tileCount() > 0 ? m_model->element(0)->itemSize() : QSize(0, 0);
}

QRect KGalleryInline::tileRect(int index) const
{
    const QSize size = tileSize();
    // With a space of 5, tiles 40 wide and 4 columns, index 6 stands in column 2, at 5 + 2 * 45 =
    // 95. The row plays no part, so callers pass indexes of the shown row.
    const int left = scaled(Space) + index % m_columns * (size.width() + scaled(Space));
    return {QPoint(left, (height() - size.height()) / 2), size};
}

int KGalleryInline::indexAt(const QPoint& point) const
{
    for (int index = m_row * m_columns; index < qMin(tileCount(), (m_row + 1) * m_columns); ++index)
        if (tileRect(index).contains(point))
            return index;
    return -1;
}

void KGalleryInline::setColumns(int columns)
{
    // Keeps the first shown tile in view: row 2 of 3 columns starts at tile 6, which 4 columns
    // have in row 1.
    const int first = m_row * m_columns;
    m_columns = qMax(1, columns);
    showRow(first / m_columns);
}

void KGalleryInline::showRow(int row)
{
    // Ten tiles in 4 columns end in row 9 / 4 = 2. An empty model gives row 0 with both buttons
    // off.
    const int last = qMax(0, tileCount() - 1) / m_columns;
    m_row = qBound(0, row, last);
    m_up->setEnabled(m_row > 0);
    m_down->setEnabled(m_row < last);
    update();
}

void KGalleryInline::setButtonsEnabled(bool enabled)
{
    m_extend->setEnabled(enabled);
    // Sets both row buttons anew from the row; without it they would stay off after an earlier
    // call with false.
    showRow(m_row);
    m_up->setEnabled(enabled && m_up->isEnabled());
    m_down->setEnabled(enabled && m_down->isEnabled());
}

QSize KGalleryInline::sizeHint() const
{
    const QSize tile = tileSize() + QSize(scaled(Space), 2 * scaled(Space));
    return {m_columns * tile.width() + scaled(Space) + scaled(ButtonWidth), tile.height()};
}

bool KGalleryInline::hover(int index)
{
    const KGalleryModelAbstractItem* item = m_model ? m_model->element(index) : nullptr;
    if (item)
        showRow(index / m_columns);
    const int hovered = item ? index : -1;
    // Stored before the signal, so that a receiver already reads the new hoveredIndex(). The
    // signal comes only on a change, with -1 for no tile.
    if (std::exchange(m_hovered, hovered) != hovered && m_model)
        emit m_model->indexHovered(hovered);
    update();
    // A disabled tile is highlighted all the same, but click() stops there.
    return item && item->isEnabled() && isEnabled();
}

bool KGalleryInline::click(int index)
{
    if (!hover(index))
        return false;
    emit m_model->indexClicked(index);
    return true;
}

void KGalleryInline::extendButtonClicked()
{
    if (m_command)
        KPopupWidget::showCommand(*m_command, *this);
}

bool KGalleryInline::event(QEvent* event)
{
    // Hiding may bring no leave event, and the model would go on taking a tile as hovered.
    if (event->type() == QEvent::Hide)
        hover(-1);
    if (event->type() != QEvent::ToolTip || m_hovered < 0 || !m_model)
        return QWidget::event(event);
    QToolTip::showText(static_cast<QHelpEvent*>(event)->globalPos(), m_model->element(m_hovered)->tip(), this);
    return true;
}

void KGalleryInline::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.strokePath(KDrawHelper::getBoundPathF(QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5), scaled(4)),
                       commonColor("line"));
    painter.fillRect(m_up->x(), 0, 1, height(), commonColor("line"));
    // Set after the frame is drawn, so that only the tiles fade.
    painter.setOpacity(isEnabled() ? 1 : 0.4);
    for (int index = m_row * m_columns; index < qMin(tileCount(), (m_row + 1) * m_columns); ++index) {
        painter.save();
        m_model->element(index)->drawItem(painter, tileRect(index), index == m_hovered);
        painter.restore();
    }
}

void KGalleryInline::resizeEvent(QResizeEvent*)
{
    int top = 0;
    for (KToolButton* button : {m_up, m_down, m_extend}) {
        button->setGeometry(width() - scaled(ButtonWidth), top, scaled(ButtonWidth), height() / 3);
        top += height() / 3;
    }
}

void KGalleryInline::mouseMoveEvent(QMouseEvent* event)
{
    hover(indexAt(event->pos()));
}

void KGalleryInline::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() == Qt::LeftButton)
        click(indexAt(event->pos()));
}

void KGalleryInline::wheelEvent(QWheelEvent* event)
{
    if (const int turn = event->angleDelta().y(); turn != 0)
        showRow(m_row + (turn < 0 ? 1 : -1));
    // The row moves under a resting mouse, which sends no move event, so the tile is looked up
    // again.
    hover(indexAt(event->position().toPoint()));
}

void KGalleryInline::leaveEvent(QEvent*)
{
    hover(-1);
}
