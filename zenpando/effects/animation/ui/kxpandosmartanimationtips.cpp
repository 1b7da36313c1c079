/*
 * Brings up a bubble with a caption and three looping cards below a ribbon button, as long as a
 * stored setting does not yet exist. The base class watches the button, and the button's Show
 * event leads through eventFilter() to showBelowButton(), which looks at the setting, places the
 * bubble, shows it and starts a timer. Only the close button here writes the setting. A bubble
 * that the timer closes leaves it alone, so a bubble made later may appear again.
 */
#include "zenpando/effects/animation/ui/kxpandosmartanimationtips.h"

#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/telemetry.h"

#include "host/runtime/settings.h"
#include "host/shell/widgets/skinned.h"

#include <QEvent>
#include <QLabel>
#include <QPainter>
#include <QTimer>
#include <QVariantAnimation>

#include <algorithm>

namespace
{

constexpr int ShownFor = 5000; // ms
const QString knownKey = QStringLiteral("smart_ani_shown");

void report(const QString& name, const QString& button = {})
{
    EventArgs args =
        makeEventArgs({{QStringLiteral("from"), QStringLiteral("ribbon")}, {QStringLiteral("btn_name"), button}});
    postTelemetryEvent(name, args);
}

// Three cards that come in one after the other, again and again.
class MovingCards : public QWidget
{
public:
    explicit MovingCards(QWidget* parent)
        : QWidget(parent)
    {
        // The clock runs from 0 to 4 though there are three cards: each takes one unit of 800 ms
        // to come in, and in the last unit they stand still together before the loop starts again.
        m_clock.setStartValue(0.0);
        m_clock.setEndValue(4.0);
        m_clock.setDuration(3200);
        m_clock.setLoopCount(-1);
        connect(&m_clock, &QVariantAnimation::valueChanged, this, [this] { update(); });
        m_clock.start();
    }

protected:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        const double now = m_clock.currentValue().toDouble();
        const double step = width() / 3.0;
        const QColor colors[] = {QColor(0xd4, 0x50, 0x1f), QColor(0x2f, 0x7d, 0xd1), QColor(0x2f, 0x9e, 0x6b)};
        for (int i = 0; i < 3; ++i) {
            // At now = 1.5 the cards get 1, 0.5 and 0: the first is in, the second halfway, the
            // third not yet visible.
            const double shown = std::clamp(now - i, 0.0, 1.0);
            painter.setOpacity(shown);
            painter.setBrush(colors[i]);
            // A card rises while it fades in. Its top goes from 0.4 to 0.2 of the height, and with
            // a card height of 0.6 it begins exactly at the lower edge and is never cut off.
            const QRectF card(step * i + step * 0.1, height() * (0.2 + 0.2 * (1 - shown)), step * 0.8, height() * 0.6);
            painter.drawRoundedRect(card, 4, 4);
        }
    }

private:
    QVariantAnimation m_clock;
};

} // namespace

bool isSmartAnimationKnown()
{
    ovrt::KPluginsSettings settings;
    settings.beginGroup(QString::fromLatin1(getModuleAppTag()));
    // Only the presence of the key counts; the value is not read.
    return settings.contains(knownKey);
}

void setSmartAnimationKnown()
{
    ovrt::KPluginsSettings settings;
    settings.beginGroup(QString::fromLatin1(getModuleAppTag()));
    settings.setValue(knownKey, QStringLiteral("1"));
}

KxPandoSmartAnimationTips::KxPandoSmartAnimationTips(QWidget* button, QWidget* window)
    : RibbonBubble(button, window, {208, 186})
{
    auto* caption = new QLabel(tr("smart animation more and more"), this);
    caption->setAlignment(Qt::AlignHCenter);
    caption->setWordWrap(true);
    caption->setGeometry(scaled(24), scaled(34), scaled(160), scaled(34));
    auto* cards = new MovingCards(this);
    cards->setGeometry(scaled(24), scaled(72), scaled(160), scaled(86));
    // addCloseButton() returns a plain QWidget, which has no clicked() for a typed connect. The
    // names are therefore resolved at run time, and the compiler won't notice when closeAndIC() is
    // renamed.
    connect(addCloseButton({175, 16}), SIGNAL(clicked()), SLOT(closeAndIC()));
}

void KxPandoSmartAnimationTips::closeAndIC()
{
    setSmartAnimationKnown();
    report(QStringLiteral("zq_smartanimation_bubble_btn"), QStringLiteral("close"));
    close();
}

void KxPandoSmartAnimationTips::showBelowButton()
{
    // The gallery may have been opened since the bubble was made. Closing also deletes a bubble
    // that is still hidden, because of WA_DeleteOnClose.
    if (isSmartAnimationKnown()) {
        close();
        return;
    }
    reposition();
    show();
    // The bubble is the timer's context, so nothing is called if it has been deleted within these
    // five seconds.
    QTimer::singleShot(ShownFor, this, &QWidget::close);
    report(QStringLiteral("zq_smartanimation_bubble_show"));
}

bool KxPandoSmartAnimationTips::eventFilter(QObject* watched, QEvent* event)
{
    // The window is watched too, hence the comparison with the button. The event still goes on to
    // the base class, which handles moving and closing.
    if (event->type() == QEvent::Show && watched == button() && !isVisible())
        showBelowButton();
    return RibbonBubble::eventFilter(watched, event);
}
