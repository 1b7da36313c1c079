/*
 * Shows the levels of an outline as a column of buttons and passes a click on to the
 * OutlinePicker. The picker supplies the bullets, which decide how many buttons there are, up to
 * five, and the level at the caret, which decides the one that looks selected. Each button paints
 * its bullet and its label apart, and its size hint allows for the gap between them. After a click
 * the popup is sent an event and the document's view gets the focus back.
 */
#include "zenpando/textbox/outline/kxpandoselectoutlinepopupwidget.h"

#include "host/base/events.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/textbox/outline/outlinepicker.h"
#include "zenpando/textbox/styles/style_reports.h"

#include <QPainter>
#include <QVBoxLayout>

namespace
{

constexpr int levelCount = 5;
constexpr double indent = 15; // of each level below the one above

// The level is an index into the table and has to be 0 to 4; the constructor of the popup sees to
// that by cutting the list of bullets to levelCount.
QString labelOf(int level)
{
    static const char* const names[levelCount][2] = {{"Level 1 Outline", "KxPandoSelectOutline_1"},
                                                     {"Level 2 Outline", "KxPandoSelectOutline_2"},
                                                     {"Level 3 Outline", "KxPandoSelectOutline_3"},
                                                     {"Level 4 Outline", "KxPandoSelectOutline_4"},
                                                     {"Level 5 Outline", "KxPandoSelectOutline_5"}};
    return ovrt::kCachedTr("zenpando_translate", names[level][0], names[level][1]);
}

class LevelButton : public KLiteButton
{
public:
    LevelButton(int level, const QString& bullet, bool isCurrent, QWidget* parent)
        : KLiteButton(bullet + labelOf(level), parent)
        , m_bullet(bullet)
    {
        applyThemeClass(isCurrent ? QStringLiteral("KxPandoSelectOutlineLevelButton_Selected")
                                  : QStringLiteral("KxPandoSelectOutlineLevelButton"));
        setSizeType(Large);
        // Before scaling, level 0 starts at 11, level 2 at 11 + 30 = 41 and level 4 at 71.
        setContentsMargins(scaled(11 + indent * level), scaled(6), 0, scaled(6));
        setProperty("qtspyName", QStringLiteral("Level %1 Outline").arg(level + 1));
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    }

    QSize sizeHint() const override
    {
        const QMargins margins = contentsMargins();
        // The left margin already holds the indent. The gap is added because text() joins bullet
        // and label without one, and the 11 because the right margin is 0.
        return {fontMetrics().horizontalAdvance(text()) + margins.left() + gap() + scaled(11),
                KLiteButton::sizeHint().height()};
    }

protected:
    void drawText(QPainter& painter) override
    {
        painter.setPen(themeColor(KDrawHelper::Prop_Text));
        const QRect room = prepareTextArea();
        painter.drawText(room, Qt::AlignLeft | Qt::AlignVCenter, m_bullet);
        // The label starts behind the bullet and the gap; mid() cuts off the bullet, which would
        // otherwise be painted twice.
        painter.drawText(room.adjusted(fontMetrics().horizontalAdvance(m_bullet) + gap(), 0, 0, 0),
                         Qt::AlignLeft | Qt::AlignVCenter, text().mid(m_bullet.size()));
    }

private:
    // Without a bullet the label moves up to the left edge.
    int gap() const { return m_bullet.isEmpty() ? 0 : scaled(4); }

    QColor themeColor(const QString& entry) const
    {
        return KDrawHelper::getColorFromTheme(QStringLiteral("KxPandoSelectOutlineLevelButton"), entry,
                                              palette().color(QPalette::WindowText));
    }

    const QString m_bullet;
};

} // namespace

KxPandoSelectOutlinePopupWidget::KxPandoSelectOutlinePopupWidget(QWidget* parent)
    : QWidget(parent)
{
    const double width = 140, height = 168;
    setMouseTracking(true);
    auto* levels = new QVBoxLayout(this);
    levels->setSpacing(scaled(2));
    levels->setContentsMargins(0, 0, 0, 0);
    OutlinePicker* picker = OutlinePicker::instance();
    const QStringList bullets = picker ? picker->bulletsForPicker().mid(0, levelCount) : QStringList();
    // -1 equals no level, so no button looks selected when there is no picker.
    const int current = picker ? picker->caretParagraphLevel() : -1;
    // The scaled 140 is the least width; a long bullet or translation makes the list wider, since
    // the size is fixed below.
    int widest = scaled(width);
    for (int level = 0; level < bullets.size(); ++level) {
        auto* button = new LevelButton(level, bullets[level], level == current, this);
        // The level is captured by value, as the loop's variable is gone when the click comes.
        connect(button, &QAbstractButton::clicked, this, [this, level] { onSelectLineLevelButtonClicked(level); });
        levels->addWidget(button);
        widest = qMax(widest, button->sizeHint().width());
    }
    setFixedSize(widest, scaled(height));
}

void KxPandoSelectOutlinePopupWidget::onSelectLineLevelButtonClicked(int level)
{
    if (OutlinePicker* picker = OutlinePicker::instance())
        picker->selectOutlineLevel(level);
    reportOutlineHierarchy(HierarchyReport::LevelChosen, level + 1);
    KMainWindow* window = kxApp->currentMainWindow();
    KCommonEvent close;
    // Once the popup hides, this widget is due for deletion, so what follows works with the local
    // window alone.
    sendPropagatedEvent(parentWidget(), &close, false);
    if (KxView* view = window ? window->getActiveView() : nullptr) {
        // Comes after the event for the popup, so that the view has the last word on activation
        // and focus.
        view->activateWindow();
        view->setFocus();
    }
}
