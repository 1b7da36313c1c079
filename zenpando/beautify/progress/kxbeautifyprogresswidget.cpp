/*
 * Shows a batch's progress in a modal dialog of two stacked pages. Each report of a done or failed
 * page raises the current page and the bar's target. The bar emits its displayed value while
 * painting, which feeds the percent label, so the number follows the display and not the target.
 * When that display ends, the dialog closes if no page failed; else it turns to the failure page,
 * where retry starts a new round with the failed pages as the total.
 */
#include "zenpando/beautify/progress/kxbeautifyprogresswidget.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/beautify/progress/theme_resources.h"

#include <QStackedLayout>
#include <QVBoxLayout>

namespace
{

// These are indices into m_pages, so the constructor must add the pages in this order.
enum Page { ProgressPage, FailurePage };

constexpr int FrameWidth = 438;
constexpr int FrameHeight = 150;
constexpr int Radius = 12;
constexpr int Margin = 24;
constexpr int Spacing = 12;
constexpr int Gap = 8;
constexpr int TitleHeight = 24;
constexpr int RowHeight = 22;
constexpr int BarHeight = 12;

void setFontOf(QWidget& widget, int pixels, int weight = QFont::Normal)
{
    QFont font = widget.font();
    font.setPixelSize(scaled(pixels));
    font.setWeight(weight);
    widget.setFont(font);
}

KLiteLabel* addLabel(QBoxLayout& row, const QString& text = {})
{
    auto* label = new KLiteLabel(text, row.parentWidget());
    label->setTextFormat(Qt::PlainText);
    label->setFixedHeight(scaled(RowHeight));
    setFontOf(*label, 14);
    row.addWidget(label);
    return label;
}

QHBoxLayout* addRow(QVBoxLayout& page)
{
    auto* row = new QHBoxLayout;
    // Added before it is filled: addLabel takes the label's parent from the row, which has none
    // until it belongs to the page's layout.
    page.addLayout(row);
    row->setSpacing(scaled(Gap));
    return row;
}

} // namespace

void KxBeautifyProgressBar::paintEvent(QPaintEvent* event)
{
    emit sigPaint(displayPercentageValue());
    KLiteProgressBar::paintEvent(event);
}

KxBeautifyProgressWidget::KxBeautifyProgressWidget(const QString& title, int totalPages, QWidget* parent)
    : KLiteDialog(parent)
    , m_totalPages(totalPages)
    , m_pages(new QStackedLayout(this))
{
    // Closing deletes the dialog, so it must be made with new and not be used after close().
    setAttribute(Qt::WA_DeleteOnClose);
    setFrameSize(scaled(FrameWidth), scaled(FrameHeight));
    setBorderRadius(scaled(Radius));
    setModal(true);
    setDefaultCloseBtnVisible(false);
    registerExtendedThemeResources();
    applyThemeClass(QStringLiteral("KLiteContentDlg"));
    addProgressPage(title);
    addFailurePage(title);
    setCurrentPage(0);
}

QVBoxLayout* KxBeautifyProgressWidget::addPage(const QString& title)
{
    auto* page = new KLiteWidget(this);
    m_pages->addWidget(page);
    auto* column = new QVBoxLayout(page);
    column->setMargin(scaled(Margin));
    column->setSpacing(0);

    QHBoxLayout* row = addRow(*column);
    KLiteLabel* label = addLabel(*row, title);
    label->setAutoElide(true);
    label->setFixedHeight(scaled(TitleHeight));
    label->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    setFontOf(*label, 16, QFont::DemiBold);
    auto* closeButton = new KLiteCloseButton(page);
    closeButton->setProperty("qtspyName", "dialog_closeBtn");
    connect(closeButton, &QAbstractButton::clicked, this, &KxBeautifyProgressWidget::onCloseClicked);
    row->addWidget(closeButton);
    // Pushes what the caller adds to the bottom; the failure page adds a second stretch and so
    // centres its row.
    column->addStretch();
    return column;
}

void KxBeautifyProgressWidget::addProgressPage(const QString& title)
{
    QVBoxLayout* column = addPage(title);
    QHBoxLayout* row = addRow(*column);
    addLabel(*row, tr("download"));
    m_pageLabel = addLabel(*row);
    m_pageLabel->applyThemeClass(QStringLiteral("KxBeautifyProgressWidget_ProgressLabel"));
    row->addStretch();
    KLiteLabel* percent = addLabel(*row, QStringLiteral("0%"));

    m_bar = new KxBeautifyProgressBar(column->parentWidget());
    m_bar->applyThemeClass(QStringLiteral("KxBeautifyProgressWidget_WarnProgress"));
    m_bar->setFixedHeight(scaled(BarHeight));
    m_bar->setProgressingAnimation(KLiteProgressBar::Slow);
    column->addSpacing(scaled(Gap));
    column->addWidget(m_bar);
    column->addSpacing(scaled(Spacing));
    connect(m_bar, &KLiteProgressBar::displayEnded, this, &KxBeautifyProgressWidget::onProgressDisplayEnded);
    // The cast cuts off the fraction: 0.996 shows as 99%.
    connect(m_bar, &KxBeautifyProgressBar::sigPaint, percent,
            [percent](double shown) { percent->setText(QString::number(int(shown * 100)) + '%'); });
}

void KxBeautifyProgressWidget::addFailurePage(const QString& title)
{
    QVBoxLayout* column = addPage(title);
    QHBoxLayout* row = addRow(*column);
    row->addStretch();
    m_failureLabel = addLabel(*row);
    auto* retry = new KLiteButton(tr("retry"), column->parentWidget());
    retry->setObjectName("Retry");
    retry->applyThemeClass(QStringLiteral("KLiteButton_Status_Highlight"));
    retry->setSizeType(KLiteButton::Small);
    setFontOf(*retry, 14);
    connect(retry, &QAbstractButton::clicked, this, &KxBeautifyProgressWidget::onRetryClicked);
    row->addWidget(retry);
    row->addStretch();
    column->addStretch();
}

void KxBeautifyProgressWidget::onPageSucceeded()
{
    setPage(m_currentPage + 1);
}

void KxBeautifyProgressWidget::onPageFailed()
{
    // Counted first, as onProgressDisplayEnded decides by this count once the last page has
    // brought the bar to its end.
    setFailedCount(m_failedCount + 1);
    setPage(m_currentPage + 1);
}

void KxBeautifyProgressWidget::setPage(int page)
{
    setCurrentPage(page);
    // Whole-number division: page 2 of 3 gives 66, page 3 gives 100. A total of 0 leaves the bar
    // alone.
    if (m_totalPages != 0)
        setProgressPercent(page * 100 / m_totalPages);
}

void KxBeautifyProgressWidget::setPercent(int percent)
{
    setProgressPercent(percent);
    // The 0.01 lifts a value just below a page: 33% of 3 pages is 0.99 and counts as page 1. 66%
    // gives 1.99 and stays at 1; 67% reaches 2.
    setCurrentPage(int(percent * m_totalPages / 100.0 + 0.01));
}

void KxBeautifyProgressWidget::setCurrentPage(int page)
{
    m_currentPage = page;
    m_pageLabel->setText(tr("page %1/sum %2 page").arg(page).arg(m_totalPages));
}

void KxBeautifyProgressWidget::setProgressPercent(int percent)
{
    const double target = percent / 100.0;
    // stopWaiting is called for a step back, such as the reset to 0 on retry, and at 100; a step
    // forward below that goes straight to setValue.
    if (m_bar->value() > target || percent >= 100)
        m_bar->stopWaiting(true);
    m_bar->setValue(target);
}

void KxBeautifyProgressWidget::setFailedCount(int count)
{
    m_failedCount = count;
    m_failureLabel->setText(tr("download fail %1 page").arg(count));
}

void KxBeautifyProgressWidget::setSlowFollowSpeed(double speed)
{
    m_bar->setSlowFollowSpeed(speed);
}

void KxBeautifyProgressWidget::onCloseClicked()
{
    close();
}

void KxBeautifyProgressWidget::onProgressDisplayEnded()
{
    if (m_failedCount < 1)
        close();
    else
        m_pages->setCurrentIndex(FailurePage);
}

void KxBeautifyProgressWidget::onRetryClicked()
{
    setProgressPercent(0);
    // After 3 failures in 10 pages the new round has a total of 3 and a failed count of 0. This
    // must come before setCurrentPage, which puts the total in its text.
    m_totalPages = std::exchange(m_failedCount, 0);
    setCurrentPage(0);
    m_pages->setCurrentIndex(ProgressPage);
    // Emitted last, so that an owner who reports a page from the slot finds the new round ready.
    emit sigRetryClicked();
}
