/*
 * Plays the effects of the view's slide on a clock. A zero-length single-shot timer leads to
 * play(), which builds the player, and a repeating timer then asks the view to repaint until the
 * movement is over or isCurrent() fails. Whether m_player exists is the whole playing state, and
 * end() undoes what play() set up.
 */
#include "host/shell/effectpreview.h"

#include "host/animation/slideplayer.h"
#include "host/document/slide.h"
#include "host/shell/kxview.h"

#include <QCoreApplication>
#include <QEvent>
#include <QPainter>

namespace
{

constexpr int frameTime = 16; // milliseconds

bool isInput(const QEvent& event)
{
    switch (event.type()) {
    case QEvent::MouseButtonPress:
    case QEvent::KeyPress:
    case QEvent::Wheel:
    case QEvent::TouchBegin:
    case QEvent::InputMethod:
        return true;
    default:
        return false;
    }
}

} // namespace

EffectPreview::EffectPreview(KxView& view)
    : QObject(&view)
    , m_view(view)
{
    m_start.setSingleShot(true);
    connect(&m_start, &QTimer::timeout, this, &EffectPreview::play);
    connect(&m_frames, &QTimer::timeout, this, [this] {
        if (!isCurrent() || !m_player->isMoving(double(m_clock.elapsed())))
            end();
        else
            m_view.update();
    });
}

EffectPreview::~EffectPreview() = default;

void EffectPreview::start()
{
    m_start.start(0);
}

void EffectPreview::play()
{
    // A start during a run drops the old player first, together with its event filter.
    end();
    auto* slide = dynamic_cast<_Slide*>(m_view.page());
    if (!slide || !m_view.isVisible())
        return;
    m_player = std::make_unique<animation::SlidePlayer>(*slide, animation::SlidePlayer::AtOnce);
    if (m_player->end() <= 0) {
        m_player.reset();
        return;
    }
    // On the application the filter sees input for other widgets too, not just for the view.
    qApp->installEventFilter(this);
    m_clock.start();
    m_frames.start(frameTime);
    m_view.update();
}

void EffectPreview::end()
{
    if (!m_player)
        return;
    qApp->removeEventFilter(this);
    m_frames.stop();
    m_player.reset();
    m_view.update();
}

bool EffectPreview::isCurrent() const
{
    return m_player && m_view.page() == &m_player->slide() && !m_player->isStale();
}

bool EffectPreview::paint(QPainter& painter, const QRect& place)
{
    if (!isCurrent())
        return false;
    const qreal ratio = painter.device()->devicePixelRatioF();
    // Rendered in device pixels: at ratio 2 a place of 400 x 300 gives an image of 800 x 600.
    QImage image = m_player->picture((QSizeF(place.size()) * ratio).toSize(), double(m_clock.elapsed()));
    image.setDevicePixelRatio(ratio);
    painter.drawImage(place.topLeft(), image);
    return true;
}

bool EffectPreview::eventFilter(QObject*, QEvent* event)
{
    if (isInput(*event))
        end();
    // The event still reaches its receiver.
    return false;
}
