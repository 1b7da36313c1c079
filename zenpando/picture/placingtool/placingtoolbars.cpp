/*
 * Draws the two bars and wires their buttons. fadeIn() starts a timer in the base bar that raises
 * an alpha value, and each tick asks for a repaint, in which the derived bars mix that alpha into
 * their ground. The buttons paint only their icons; the ground under them, with the accent's
 * colours for hover and press, is drawn by the bar, which therefore watches the buttons' events
 * through a filter. Clicks leave the bars as signals, so nothing here depends on the tool.
 */
#include "zenpando/picture/placingtool/placingtoolbars.h"

#include "host/shell/widgets/skinned.h"

#include <QEvent>
#include <QHBoxLayout>
#include <QPainter>

#include <algorithm>

namespace
{

constexpr int opaque = 255;

// One arg() call puts in all three values, so a percent sign in one of them is not taken for a
// place marker. The format 'g' writes 12 and 13.5 without trailing zeros.
QString fontStyle(const QString& widget, const QString& more = {})
{
    return QStringLiteral("%1 { font-family: \"Microsoft YaHei\"; font-size: %2px; %3 }")
        .arg(widget, QString::number(KQUARXStyle::dpiScaled(12), 'g', 6), more);
}

QColor veiled(QColor color, int alpha)
{
    color.setAlpha(alpha);
    return color;
}

// Measures with the label's present font, so the style sheet must have taken effect before; that
// is why the callers polish the label first. The text is passed separately because the link's
// label holds markup, which takes no width.
void fixWidth(QLabel* label, const QString& text)
{
    label->setFixedWidth(label->fontMetrics().boundingRect(text).width() + scaled(4));
}

} // namespace

// --- buttons ---

KxPlacingPicturesScreenShotButton::KxPlacingPicturesScreenShotButton(QWidget* parent, const QString& toolTip,
                                                                     const QString& icon)
    : QPushButton(parent)
    , m_normal(":/placingtool/icons/" + icon + ".svg")
    , m_hover(":/placingtool/icons/" + icon + "_hover.svg")
    , m_pressed(":/placingtool/icons/" + icon + "_pressed.svg")
{
    setFixedSize(sizeHint());
    setCursor(Qt::PointingHandCursor);
    setFocusPolicy(Qt::NoFocus);
    setToolTip(toolTip);
    setAccessibleName(toolTip);
}

QSize KxPlacingPicturesScreenShotButton::sizeHint() const
{
    return {scaled(52), scaled(36)};
}

void KxPlacingPicturesScreenShotButton::paintEvent(QPaintEvent*)
{
    const QIcon& icon = underMouse() ? m_hover : isDown() ? m_pressed : m_normal;
    QRect place(0, 0, scaled(16), scaled(16));
    place.moveCenter(rect().center());
    QPainter painter(this);
    icon.paint(&painter, place);
}

// --- fading ---

KxPlacingPicturesFadingBar::KxPlacingPicturesFadingBar(QWidget* parent)
    : QWidget(parent)
{
    setFocusPolicy(Qt::NoFocus);
    setCursor(Qt::ArrowCursor);
    connect(&m_timer, &QTimer::timeout, this, &KxPlacingPicturesFadingBar::onTimeOut);
}

void KxPlacingPicturesFadingBar::fadeIn()
{
    constexpr int tick = 20; // ms
    m_alpha = 0;
    m_timer.start(tick);
    show();
    raise();
}

void KxPlacingPicturesFadingBar::onTimeOut()
{
    constexpr int step = 25;
    // From 0, ten ticks reach 250 and the eleventh is cut to 255, so the fade takes about 220 ms.
    // Without the cut the value would jump past 255 and the timer would not stop.
    m_alpha = std::min(opaque, m_alpha + step);
    if (m_alpha == opaque)
        m_timer.stop();
    update();
}

// --- the bar that ends the adjustment ---

KxPlacingPicturesScreenShotToolbar::KxPlacingPicturesScreenShotToolbar(QWidget* parent)
    : KxPlacingPicturesFadingBar(parent)
    , m_replay(new KxPlacingPicturesScreenShotButton(this, tr("replay"), "collage_howto"))
    , m_cancel(new KxPlacingPicturesScreenShotButton(this, tr("cancel"), "collage_cancel"))
    , m_ok(new KxPlacingPicturesScreenShotButton(this, tr("ensure adjust"), "collage_apply"))
{
    setObjectName("KxPlacingPicturesScreenShotToolbar");
    setStyleSheet(fontStyle("QToolTip"));
    setFixedHeight(scaled(36));
    auto* buttons = new QHBoxLayout(this);
    // No margins, and no spacing but the one pixel after the first button: paintEvent() works out
    // the grounds from the button widths and relies on this.
    buttons->setContentsMargins(0, 0, 0, 0);
    buttons->setSpacing(0);
    buttons->addWidget(m_replay);
    buttons->addSpacing(1);
    const std::pair<KxPlacingPicturesScreenShotButton*, const char*> others[] = {{m_cancel, "adjustCancel"},
                                                                                 {m_ok, "adjustOk"}};
    m_replay->setProperty("qtspyName", "adjustReplay");
    for (const auto& [button, name] : others) {
        buttons->addWidget(button);
        button->setProperty("qtspyName", name);
    }
    for (QPushButton* button : {m_replay, m_cancel, m_ok})
        button->installEventFilter(this);
    connect(m_replay, &QPushButton::clicked, this, &KxPlacingPicturesScreenShotToolbar::replayClicked);
    connect(m_cancel, &QPushButton::clicked, this, &KxPlacingPicturesScreenShotToolbar::cancelClicked);
    connect(m_ok, &QPushButton::clicked, this, &KxPlacingPicturesScreenShotToolbar::okClicked);
}

// The ground of the buttons is drawn here.
bool KxPlacingPicturesScreenShotToolbar::eventFilter(QObject* watched, QEvent* event)
{
    static const QVector<QEvent::Type> looks{QEvent::Enter, QEvent::Leave, QEvent::MouseButtonPress,
                                             QEvent::MouseButtonRelease};
    // update() only schedules the painting, so by then the button has handled the event and
    // isDown() gives the new state. The event is not consumed, or the button would get no clicks.
    if (looks.contains(event->type()))
        update();
    return KxPlacingPicturesFadingBar::eventFilter(watched, event);
}

void KxPlacingPicturesScreenShotToolbar::paintEvent(QPaintEvent*)
{
    constexpr int radius = 3;
    const int height = this->height() - 2;
    // Unscaled, the buttons are 52 wide: the first ground reaches from 0 to 53 with the gap,
    // cancel starts at 53 and OK at 105.
    const int first = m_replay->width() + 1;
    const int ok = first + m_cancel->width();
    const QColor accent = m_ok->isDown()       ? QColor(220, 129, 70)
                          : m_ok->underMouse() ? QColor(251, 164, 108)
                                               : QColor(238, 149, 91);
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(veiled(Qt::white, alpha()));
    painter.drawRoundedRect(0, 0, first, height, radius, radius);
    // Squares off the two right corners, so that only the outer ends of the bar are round; the
    // same is done below to the left corners of OK.
    painter.drawRect(first - radius, 0, radius, height);
    painter.drawRect(first, 0, m_cancel->width(), height);
    painter.setBrush(veiled(accent, alpha()));
    painter.drawRoundedRect(ok, 0, m_ok->width(), height, radius, radius);
    painter.drawRect(ok, 0, radius, height);
    painter.setPen(QColor(230, 230, 230));
    painter.drawLine(scaled(53), scaled(10), scaled(53), scaled(26));
}

// --- the bubble ---

KxPlacingPicturesTeachingToolbar::KxPlacingPicturesTeachingToolbar(QWidget* parent)
    : KxPlacingPicturesFadingBar(parent)
    , m_text(new QLabel(this))
    , m_link(new QLabel("<u>" + tr("I know the") + "</u>", this))
{
    setObjectName("KxPlacingPicturesTeachingToolbar");
    setFixedHeight(scaled(38));
    // The upper 6 matches the arrow's height in paintEvent() and keeps the parts inside the
    // bubble. Neither is scaled, so change them together.
    setContentsMargins(3, 6, 12, 0);
    auto* icon = new QLabel(this);
    icon->setFixedSize(scaled(16), scaled(16));
    icon->setPixmap(QIcon(":/placingtool/icons/jigsawTeachingTips.svg").pixmap(icon->size()));
    m_text->setStyleSheet(fontStyle("QLabel", "color: #333333;"));
    m_link->setStyleSheet(fontStyle("QLabel", "color: #B85F1F;"));
    m_link->setCursor(Qt::PointingHandCursor);
    m_link->installEventFilter(this);
    m_link->ensurePolished();
    fixWidth(m_link, tr("I know the"));

    auto* parts = new QHBoxLayout(this);
    parts->setContentsMargins(2, 2, 2, 2);
    parts->addSpacing(10);
    parts->addWidget(icon);
    parts->addWidget(m_text);
    parts->addSpacing(40);
    parts->addWidget(m_link);
    setText(tr("drag pictures to adjust the order"));
}

void KxPlacingPicturesTeachingToolbar::setText(const QString& text)
{
    m_text->setText(text);
    m_text->ensurePolished();
    fixWidth(m_text, text);
}

bool KxPlacingPicturesTeachingToolbar::eventFilter(QObject* watched, QEvent* event)
{
    // A QLabel has no clicked signal, so the press on the link is caught here; returning true
    // keeps it from the label.
    if (watched != m_link || event->type() != QEvent::MouseButtonPress)
        return KxPlacingPicturesFadingBar::eventFilter(watched, event);
    emit okClicked();
    return true;
}

void KxPlacingPicturesTeachingToolbar::paintEvent(QPaintEvent*)
{
    constexpr int arrow = 6;
    constexpr int radius = 5;
    const QRect bubble = rect().adjusted(0, arrow, -1, -1);
    // A bar 201 wide has a bubble 200 wide, so the middle is 100 and the arrow runs from (94, 6)
    // over its tip (100, 0) to (106, 6).
    const int middle = bubble.left() + bubble.width() / 2;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(veiled(Qt::white, alpha()));
    painter.drawRoundedRect(bubble, radius, radius);
    painter.drawPolygon(QPolygon({{middle - arrow, bubble.top()}, {middle, 0}, {middle + arrow, bubble.top()}}));
}
