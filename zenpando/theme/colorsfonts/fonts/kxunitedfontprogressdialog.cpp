/*
 * Shows a progress window with a rounded bar, and lets one flag decide whether the user may still
 * end the work. Escape, the two buttons and closing the window lead to reject, which clears the
 * flag and emits cancel at most once; finish and forbidCancel clear it without that signal. The
 * derived dialog turns half pages into whole ones for the bar and its text.
 */
#include "zenpando/theme/colorsfonts/fonts/kxunitedfontprogressdialog.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"

#include <QBoxLayout>
#include <QCloseEvent>
#include <QPainter>
#include <QProgressBar>

namespace
{

class RoundedBar : public QProgressBar
{
public:
    using QProgressBar::QProgressBar;

protected:
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        const int radius = height() / 2;
        painter.setBrush(KDrawHelper::getColorFromTheme("KLiteProgressBar", "background"));
        painter.drawRoundedRect(rect(), radius, radius);
        // Whole numbers: a width of 400, a range of 0 to 8 and a value of 3 give 400 * 3 / 8 =
        // 150. An empty range would divide by zero. After a reset QProgressBar's value lies below
        // its minimum, so the result can be negative.
        const int filled = maximum() == minimum() ? 0 : width() * (value() - minimum()) / (maximum() - minimum());
        if (filled <= 0)
            return;
        painter.setBrush(KDrawHelper::getColorFromTheme("KLiteProgressBar", "bar"));
        // With a height of 12 the radius is 6, and a fill of 5 pixels is widened to 18, so that
        // both round ends fit.
        painter.drawRoundedRect(0, 0, qMax(filled, 3 * radius), height(), radius, radius);
    }
};

} // namespace

KxPomraProgressDialog::KxPomraProgressDialog(QWidget* parent)
    : KLiteDialog(parent)
    , m_title(new KLiteLabel(QStringLiteral("title"), this))
    , m_message(new KLiteLabel(QStringLiteral("message"), this))
    , m_bar(new RoundedBar(this))
    , m_close(new KLiteCloseButton(this))
    , m_cancel(new KLiteButton(tr("cancel"), this))
{
    // The dialog must be made with new, since closing deletes it.
    setAttribute(Qt::WA_DeleteOnClose);
    setFrameSize(scaled(420), scaled(180));
    QFont large = m_title->font();
    large.setPixelSize(scaled(20));
    m_title->setFont(large);
    m_bar->setTextVisible(false);
    m_bar->setFixedHeight(scaled(12));
    m_close->setFixedSize(scaled(16), scaled(16));
    m_cancel->setFixedSize(scaled(80), scaled(30));
    for (QAbstractButton* button : {static_cast<QAbstractButton*>(m_close), static_cast<QAbstractButton*>(m_cancel)})
        connect(button, &QAbstractButton::clicked, this, &KxPomraProgressDialog::reject);

    auto* top = new QHBoxLayout;
    top->addWidget(m_title);
    top->addStretch();
    top->addWidget(m_close);
    auto* bottom = new QHBoxLayout;
    bottom->addStretch();
    bottom->addWidget(m_cancel);
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(getShadowContentsMargins() + QMargins(scaled(24), scaled(18), scaled(24), scaled(24)));
    all->setSpacing(scaled(8));
    all->addLayout(top);
    all->addSpacing(scaled(14));
    all->addWidget(m_bar);
    all->addWidget(m_message);
    all->addLayout(bottom);
    all->addStretch();
}

void KxPomraProgressDialog::reject()
{
    // Taken before the signal, so a second press, or a listener that rejects again, finds it false
    // and emits nothing. A listener may also delete the dialog, hence the guard below.
    if (!std::exchange(m_canCancel, false))
        return;
    const QPointer<KxPomraProgressDialog> self = this;
    emit cancel();
    if (self)
        done(Rejected);
}

void KxPomraProgressDialog::finish()
{
    m_canCancel = false;
    done(Accepted);
}

void KxPomraProgressDialog::closeEvent(QCloseEvent* event)
{
    // QDialog::done hides the dialog before closing it, so an invisible one is really on its way
    // out. A visible one is kept, and reject decides.
    if (!isVisible()) {
        KLiteDialog::closeEvent(event);
        return;
    }
    event->ignore();
    reject();
}

void KxPomraProgressDialog::forbidCancel()
{
    // Hiding the buttons isn't enough, as Escape still reaches reject; the flag stops it there.
    m_canCancel = false;
    m_close->hide();
    m_cancel->hide();
}

int KxPomraProgressDialog::maximum() const
{
    return m_bar->maximum();
}

void KxPomraProgressDialog::setValue(int value)
{
    m_bar->setValue(value);
}

void KxPomraProgressDialog::setRange(int minimum, int maximum)
{
    m_bar->setRange(minimum, maximum);
}

void KxPomraProgressDialog::setTitleText(const QString& text)
{
    m_title->setText(text);
}

void KxPomraProgressDialog::setMessageText(const QString& text)
{
    m_message->setText(text);
}

KxUnitedFontProgressDialog::KxUnitedFontProgressDialog(int pageCount, QWidget* parent,
                                                       const _Presentation* presentation)
    : KxPomraProgressDialog(parent)
    , m_locker(presentation)
{
    setTitleText(tr("Replacing fonts in document"));
    // Comes before updateProgress, which reads maximum() for its text.
    setRange(0, pageCount);
    updateProgress(0);
    setModal(true);
    m_locker.lockAutoSave();
}

void KxUnitedFontProgressDialog::updateProgress(int halfPages)
{
    // With 8 pages, 5 half pages make 5 / 2 = 2 pages and 25 percent. A document without pages
    // shows 0 percent.
    const int pages = halfPages / 2;
    const int percent = maximum() == 0 ? 0 : int(double(pages) / maximum() * 100);
    setMessageText(tr("%1% ( %2 Page / %3 Pages )").arg(percent).arg(pages).arg(maximum()));
    setValue(pages);
}

void KxUnitedFontProgressDialog::applying()
{
    forbidCancel();
}
