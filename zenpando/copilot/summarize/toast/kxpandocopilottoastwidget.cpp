/*
 * Runs the strip as one row of widgets whose visibility is its state. Loading, error and success
 * each set the text, show or hide the parts, start or stop the auto-close timer, and end in
 * showToast, which places the window only if it isn't on screen yet. The key and close handlers
 * read the hidden flags back to choose between stopping and closing, so the flags must be set
 * before close() runs.
 */
#include "zenpando/copilot/summarize/toast/kxpandocopilottoastwidget.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/copilot/summarize/toast/loadingring.h"
#include "zenpando/web/utils/host_access.h"

#include <QCloseEvent>
#include <QHBoxLayout>
#include <QKeyEvent>

using Toast = KxPandoCopilotToastWidget;

namespace
{

constexpr int AutoCloseMs = 3000;
// Margin around the strip for its shadow; showToast subtracts it again, so that Top counts from
// the visible edge.
constexpr int Shadow = 16;
constexpr QSize Size(560, 52);
constexpr int Radius = 12;
constexpr int Top = 12; // below the upper edge of the view
constexpr int ButtonSide = 24;
constexpr int IconSide = 16;
constexpr int OutcomeSide = 20;
const QString icons = QStringLiteral(":/icons_svg/16x16/");

} // namespace

// addButton already runs in this list, which works because it reads no member that may not be set
// yet.
Toast::KxPandoCopilotToastWidget(QWidget* parent, const QString& spyName)
    : KxPandoCopilotToastBase(parent, spyName)
    , m_ring(new KxPandoCopilotToastLoadingRing(this))
    , m_icon(new KLiteLabel(this))
    , m_text(new KLiteLabel(this))
    , m_privacy(addButton(QT_TR_NOOP("Privacy"), icons + "ai_toast_privacy.svg"))
    , m_stop(addButton(QT_TR_NOOP("Stop"), icons + "ai_toast_stop.svg"))
    , m_retry(new KLiteButton(tr("Retry"), this))
    , m_close(new KLiteCloseButton(this))
{
    setAttribute(Qt::WA_TranslucentBackground);
    setBorderRadius(scaled(Radius));
    const int shadow = scaled(Shadow);
    setShadowContentsMargins({shadow, shadow, shadow, shadow});
    setFrameSize(scaled(Size.width()), scaled(Size.height()));
    addChildToDragArea(m_text);

    QFont font = m_text->font();
    font.setPixelSize(scaled(14));
    font.setBold(true);
    m_text->setFont(font);
    // Plain text, so that a "<" or "&" in a message isn't read as markup.
    m_text->setTextFormat(Qt::PlainText);
    // Fixed here because showOutcome renders its picture at m_icon->size().
    m_icon->setFixedSize(scaled(OutcomeSide), scaled(OutcomeSide));
    m_retry->setProperty("qtspyName", "Retry");
    m_retry->setSizeType(KLiteButton::Small);
    m_retry->applyThemeClass(QStringLiteral("KLiteButton_Status_Highlight"));
    m_close->setProperty("qtspyName", "Close");

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(scaled(16), 0, scaled(14), 0);
    row->setSpacing(scaled(8));
    // Hidden parts take no room in the layout, so the row closes up in each state without being
    // rebuilt.
    for (QWidget* part : std::initializer_list<QWidget*>{m_ring, m_icon, m_text, m_privacy})
        row->addWidget(part);
    row->addStretch();
    for (QWidget* part : std::initializer_list<QWidget*>{m_stop, m_retry, m_close})
        row->addWidget(part);

    m_autoClose.setSingleShot(true);
    m_autoClose.setInterval(AutoCloseMs);
    connect(&m_autoClose, &QTimer::timeout, this, &QWidget::close);
    connect(m_privacy, &QAbstractButton::clicked, this, &Toast::onPrivacyClicked);
    connect(m_stop, &QAbstractButton::clicked, this, &Toast::stop);
    connect(m_retry, &QAbstractButton::clicked, this, [this] {
        // Else the countdown of the error could close the strip before the owner calls
        // showLoading.
        m_autoClose.stop();
        emit sigRetry();
    });
    connect(m_close, &QAbstractButton::clicked, this, &QWidget::close);
}

// The name serves untranslated as the spy name and translated as the tooltip; QT_TR_NOOP at the
// callers marks it for translation, since tr() gets a variable here.
KLiteButton* Toast::addButton(const char* name, const QString& icon)
{
    KLiteButton* button = makeSpyButton(this, QString::fromLatin1(name));
    button->setToolTip(tr(name));
    button->setIcon(QIcon(icon));
    button->setIconSize({scaled(IconSide), scaled(IconSide)});
    button->setFixedSize(scaled(ButtonSide), scaled(ButtonSide));
    return button;
}

// Stop is still shown while close() runs, so closeEvent stays silent and the owner hears only
// sigCancel.
void Toast::stop()
{
    close();
    emit sigCancel();
}

void Toast::showLoading(const QString& text)
{
    m_autoClose.stop();
    m_text->setText(text);
    m_ring->show();
    m_icon->hide();
    m_retry->hide();
    m_close->hide();
    m_stop->show();
    m_privacy->show();
    showToast();
}

// Leaves Retry, Privacy and the showing to the callers. Starting the timer again counts from zero.
void Toast::showOutcome(const QString& text, const QString& icon)
{
    m_autoClose.start();
    m_text->setText(text);
    m_ring->hide();
    m_icon->setPixmap(QIcon(icons + icon).pixmap(m_icon->size()));
    m_icon->show();
    m_close->show();
    m_stop->hide();
}

void Toast::showError(const QString& text, bool canRetry)
{
    showOutcome(text, "ai_toast_warning.svg");
    m_retry->setVisible(canRetry);
    m_privacy->hide();
    showToast();
}

void Toast::showSuccess(const QString& text)
{
    showOutcome(text, "ai_toast_complete.svg");
    m_retry->hide();
    m_privacy->show();
    showToast();
}

void Toast::showToast()
{
    // A strip already on screen keeps its place when loading turns into an outcome.
    if (isVisible())
        return;
    const KMainWindow* window = mainWindowOf(this);
    // Centred in the view: 600 in 1000 gives x = 200. At scale 1, y is 12 - 16 = -4, so behind a
    // shadow of 16 the visible edge lies 12 below the top.
    if (const KxView* view = window ? window->getActiveView() : nullptr)
        move(view->mapToGlobal(QPoint((view->width() - width()) / 2, scaled(Top) - scaled(Shadow))));
    show();
    activateWindow();
}

void Toast::keyPressEvent(QKeyEvent* event)
{
    if (!event->matches(QKeySequence::Cancel))
        KxPandoCopilotToastBase::keyPressEvent(event);
    else if (m_stop->isHidden())
        close();
    else
        stop();
}

void Toast::closeEvent(QCloseEvent* event)
{
    KxPandoCopilotToastBase::closeEvent(event);
    // True after showSuccess, whether the timer, the button or Escape closed the strip.
    if (m_retry->isHidden() && m_stop->isHidden())
        emit sigFinished();
}

void Toast::hideEvent(QHideEvent* event)
{
    KxPandoCopilotToastBase::hideEvent(event);
    setMainWindowUiEnabled(true);
}
