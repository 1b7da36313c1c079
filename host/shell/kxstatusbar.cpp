/*
 * Shows the current slide's number, progress and zoom, and carries the buttons of the "status"
 * commands. The constructor lays out the fixed parts and registers the bar for deferred events;
 * build() then adds the buttons. Each deferred event ends in refresh(), which reads slide and zoom
 * afresh from the window. In the other direction, the slider sets the zoom of the active view.
 */
#include "host/shell/kxstatusbar.h"

#include "host/base/events.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/runtime/language.h"
#include "host/shell/commandbutton.h"
#include "host/shell/commandrows.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/kquarxstyle.h"

#include <QHBoxLayout>
#include <QSlider>

KStatusBarProgressLabel::KStatusBarProgressLabel(QWidget* parent)
    : QWidget(parent)
    , m_text(new QLabel(this))
    , m_bar(new QProgressBar(this))
{
    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(m_text);
    layout->addWidget(m_bar);
    m_bar->setFixedWidth(int(KQUARXStyle::dpiScaled(120)));
    m_bar->setTextVisible(false);
    hide();
}

void KStatusBarProgressLabel::setProgress(int percent)
{
    m_bar->setValue(percent);
    // Any value below 100 shows the label again, so the next piece of work needs no call of its
    // own to bring it back.
    setVisible(percent < 100);
}

KxStatusBar::KxStatusBar(KMainWindow& window)
    : QStatusBar(&window)
    , m_window(window)
    , m_slide(new QLabel)
    , m_progress(new KStatusBarProgressLabel)
    , m_buttons(new QWidget)
    , m_zoom(new QSlider(Qt::Horizontal))
    , m_percent(new QLabel)
{
    // Add-ons look for a widget of this name and hide it.
    auto* entrance = new QWidget(this);
    entrance->setObjectName(QStringLiteral("AiEntrance"));
    entrance->hide();

    m_buttons->setLayout(new QHBoxLayout);
    m_buttons->layout()->setContentsMargins(0, 0, 0, 0);
    m_buttons->layout()->setSpacing(0);
    setSizeGripEnabled(false);
    setContentsMargins(int(KQUARXStyle::dpiScaled(10)), 0, int(KQUARXStyle::dpiScaled(10)), 0);
    // In percent, which is a zoom factor of 0.1 to 4.
    m_zoom->setRange(10, 400);
    m_zoom->setFixedWidth(int(KQUARXStyle::dpiScaled(120)));
    // A click on the slider leaves the keyboard focus where it was, such as in the document.
    m_zoom->setFocusPolicy(Qt::NoFocus);
    // Room for the widest text of the slider's range, so the neighbours don't shift when 95 %
    // becomes 100 %.
    m_percent->setMinimumWidth(m_percent->fontMetrics().horizontalAdvance(QStringLiteral("400 %")));
    addWidget(m_slide);
    addWidget(m_progress);
    addPermanentWidget(m_buttons);
    addPermanentWidget(m_zoom);
    addPermanentWidget(m_percent);
    // Whether it is dragged, clicked beside its knob, or moved by keys.
    connect(m_zoom, &QSlider::actionTriggered, this, [this] {
        // actionTriggered comes before value() changes, so the position is read: 150 sets 1.5. The
        // setValue() in refresh() doesn't emit this signal, so showing a zoom never sets one.
        if (KxView* view = m_window.getActiveView())
            view->setZoom(m_zoom->sliderPosition() / 100.0);
    });
    // The application object must exist by now. From here on the bar can get the event that
    // event() turns into a refresh.
    kxApp->deferredEvents()->add(this);
}

// To be called once, as a second call would add the buttons again. They stand in the order of the
// rows.
void KxStatusBar::build()
{
    for (const CommandRow& row : commandRows(QStringLiteral("status"))) {
        KCommand* command = commandOf(m_window, row);
        if (!command)
            continue;
        // A list command gets a button with a menu, which is also made triggerable; for others
        // menu stays null and a plain button is made.
        auto* menu = qobject_cast<KxListCommand*>(command) ? new KMenuButton(m_buttons) : nullptr;
        if (menu)
            menu->setTriggerAble(true);
        KToolButton* button = menu ? menu : new KToolButton(m_buttons);
        button->setObjectName(row.name);
        button->setButtonStyle(row.size == QLatin1String("icon") ? Qt::ToolButtonIconOnly
                                                                 : Qt::ToolButtonTextBesideIcon);
        button->setIconSize(KQUARXStyle::dpiScaledSize(QSizeF(16, 16)).toSize());
        button->setDefaultCommand(command);
        button->setPlace(row.place);
        m_buttons->layout()->addWidget(button);
    }
    refresh();
}

void KxStatusBar::refresh()
{
    _Presentation* presentation = m_window.activePresentation();
    const _Slide* slide = presentation ? presentation->selection().currentSlide() : nullptr;
    // Index 3 of 10 slides reads "Slide 3 of 10". The numbered places let a translation swap the
    // two. Without a current slide the text is empty.
    m_slide->setText(slide ? ovrt::kCachedTr("pando_pandouil", "Slide %1 of %2", "Slide %1 of %2")
                                 .arg(slide->index())
                                 .arg(presentation->slides().count())
                           : QString());
    const KxView* view = m_window.getActiveView();
    // Rounded, so 0.667 shows as 67; without an active view it is 100.
    const int percent = view ? qRound(view->shownZoom() * 100) : 100;
    // The slider clamps to its range but the label doesn't: at 500 the knob stands at 400 and the
    // text says 500 %.
    m_zoom->setValue(percent);
    m_percent->setText(QStringLiteral("%1 %").arg(percent));
}

bool KxStatusBar::event(QEvent* event)
{
    if (event->type() != DeferredEventType)
        return QStatusBar::event(event);
    refresh();
    return true;
}
