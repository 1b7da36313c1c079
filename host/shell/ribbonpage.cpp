/*
 * Lays out a ribbon page whose groups shrink step by step until they fit its width. A group
 * arranges its strip and buttons for the levels it is given and takes the resulting size; the page
 * adds up those sizes, raises levels where needed and sets the groups side by side. When a button
 * or strip appears or goes, the group reports it and the page starts again from the widest form.
 */
#include "host/shell/ribbonpage.h"

#include "host/shell/commandbutton.h"
#include "host/shell/kgalleryinline.h"
#include "host/shell/widgets/skinned.h"

#include <QEvent>
#include <QPainter>

namespace
{

constexpr double RowHeight = 28;
constexpr double Space = 8; // around groups
// Indexed by strip level: 0 gives 8 columns of tiles, 3 gives 2.
constexpr int StripColumns[RibbonGroup::SmallestStripLevel + 1] = {8, 6, 4, 2};

} // namespace

void RibbonGroup::add(KToolButton* button, Size size)
{
    button->setParent(this);
    button->setVisible(button->getDefaultCommand() && button->getDefaultCommand()->isVisible());
    button->installEventFilter(this);
    m_buttons.push_back({button, size});
}

void RibbonGroup::setStrip(KGalleryInline* strip)
{
    m_strip = strip;
    strip->setVisible(strip->command()->isVisible());
    strip->installEventFilter(this);
}

RibbonGroup::Size RibbonGroup::sizeOf(const Entry& entry) const
{
    if (entry.size == Large)
        return m_level < SmallestLevel ? Large : Icon;
    // Small buttons lose their text from level 1 on, or from level 2 on in a group with a strip.
    return m_level > (m_strip ? 1 : 0) ? Icon : entry.size; // tiles go first
}

// Large buttons stand alone; small ones fill columns of two.
void RibbonGroup::setLevel(int level, int stripLevel)
{
    m_level = level;
    m_stripLevel = stripLevel;
    // Keeps eventFilter quiet meanwhile: buttonsChanged would make the page arrange, which calls
    // setLevel again.
    m_arranging = true;
    const int row = scaled(RowHeight);
    int left = 0;
    int columnWidth = 0;
    int inColumn = 0;
    m_empty = true;
    const auto endColumn = [&] {
        left += columnWidth;
        columnWidth = inColumn = 0;
    };
    // isHidden asks for the strip's own state, so it counts even while the page isn't shown.
    if (m_strip && !m_strip->isHidden()) {
        m_empty = false;
        m_strip->setColumns(StripColumns[m_stripLevel]);
        m_strip->setGeometry(0, 0, m_strip->sizeHint().width(), 2 * row);
        left = m_strip->width() + scaled(Space);
    }
    for (const Entry& entry : m_buttons) {
        if (entry.button->isHidden())
            continue;
        m_empty = false;
        const Size size = sizeOf(entry);
        entry.button->setButtonStyle(size == Large ? Qt::ToolButtonTextUnderIcon
                                     : size == Row ? Qt::ToolButtonTextBesideIcon
                                                   : Qt::ToolButtonIconOnly);
        const int icon = scaled(size == Large ? 24 : 18);
        entry.button->setIconSize({icon, icon});
        const int width = entry.button->sizeHint().width();
        if (size == Large) {
            endColumn();
            entry.button->setGeometry(left, 0, width, 2 * row);
            left += width;
            continue;
        }
        if (inColumn == 2)
            endColumn();
        entry.button->setGeometry(left, inColumn++ * row, width, row);
        // The wider button sets the column's width: 60 above 80 moves the next column by 80.
        columnWidth = qMax(columnWidth, width);
    }
    // The last column may be half full, and its width must be in "left" before the resize.
    endColumn();
    resize(left, 2 * row);
    m_arranging = false;
}

bool RibbonGroup::eventFilter(QObject* watched, QEvent* event)
{
    // These events tell of a child's own change, not of the whole page being shown or hidden.
    if (!m_arranging && (event->type() == QEvent::ShowToParent || event->type() == QEvent::HideToParent))
        emit buttonsChanged();
    return QWidget::eventFilter(watched, event);
}

void RibbonPage::add(RibbonGroup* group)
{
    group->setParent(this);
    // Gives the group a size, so that the page's size hint is right before the first arrange.
    group->setLevel(0, 0);
    group->show();
    m_groups.push_back(group);
    connect(group, &RibbonGroup::buttonsChanged, this, &RibbonPage::arrange);
}

QSize RibbonPage::sizeHint() const
{
    return {neededWidth(), scaled(2 * RowHeight) + scaled(Space)};
}

int RibbonPage::neededWidth() const
{
    int width = 0;
    for (const RibbonGroup* group : m_groups)
        width += group->isEmpty() ? 0 : group->width() + 2 * scaled(Space);
    return width;
}

// From the right. A strip gives up tiles before any button loses its text.
void RibbonPage::arrange()
{
    // Starting from the widest form lets groups grow back when the page gets wider.
    for (RibbonGroup* group : m_groups)
        group->setLevel(0, 0);
    for (int level = 1; level <= RibbonGroup::SmallestStripLevel; ++level)
        for (RibbonGroup* group : m_groups)
            if (group->hasStrip() && neededWidth() > width())
                group->setLevel(0, level);
    // Every group reaches a level before one goes to the next. Strips are already at their
    // smallest when this shrinks anything, and the width is measured again after each group.
    for (int level = 1; level <= RibbonGroup::SmallestLevel; ++level)
        for (auto group = m_groups.rbegin(); group != m_groups.rend() && neededWidth() > width(); ++group)
            (*group)->setLevel(level, RibbonGroup::SmallestStripLevel);
    int left = scaled(Space);
    for (RibbonGroup* group : m_groups) {
        group->setVisible(!group->isEmpty());
        group->move(left, scaled(Space / 2));
        left += group->isEmpty() ? 0 : group->width() + 2 * scaled(Space);
    }
    update();
}

void RibbonPage::resizeEvent(QResizeEvent*)
{
    arrange();
}

void RibbonPage::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const QColor line = commonColor("line");
    const RibbonGroup* last = nullptr;
    for (const RibbonGroup* group : m_groups) {
        if (group->isEmpty())
            continue;
        // In the middle of the two spaces between neighbours; empty groups are skipped, so no line
        // is doubled.
        if (last)
            painter.fillRect(group->x() - scaled(Space), scaled(Space), 1, height() - 2 * scaled(Space), line);
        last = group;
    }
}
