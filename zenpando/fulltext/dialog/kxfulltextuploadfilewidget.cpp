/*
 * Two views lie stacked in one widget: a progress bar with a tip below it, and an error text with
 * a retry button. The constructor builds both, and from then on the index in the stack is the only
 * record of which state holds. The tip label carries the bar's value as well, so the timer and
 * setProgress() both end in showTip(). A click on the button sets the bar back and turns to the
 * waiting view before retry() goes out.
 */
#include "zenpando/fulltext/dialog/kxfulltextuploadfilewidget.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"

#include <QIcon>
#include <QLabel>
#include <QPainter>
#include <QProgressBar>
#include <QRandomGenerator>
#include <QStackedLayout>
#include <QVBoxLayout>

#include <algorithm>

namespace
{

// A figure above this and up to 99 moves the bar by one step, however large it is.
constexpr int creepsFrom = 60;
constexpr int mostBeforeThePage = 99;
constexpr int iconSide = 48;

QString randomTip()
{
    // Here the texts are only marked for translation; tr() looks one up at each call.
    static const char* const tips[] = {
        QT_TRANSLATE_NOOP("KxFullTextUploadFileWidget",
                          "please edit the content of the document initially and then come to beautify it"),
        QT_TRANSLATE_NOOP("KxFullTextUploadFileWidget", "smart font support custom fonts"),
        QT_TRANSLATE_NOOP("KxFullTextUploadFileWidget", "preview beautify, click on a single page to see more "
                                                        "beautification options for that page"),
        QT_TRANSLATE_NOOP("KxFullTextUploadFileWidget",
                          "click in the upper right corner of a resource to bookmark in smart skin"),
        QT_TRANSLATE_NOOP("KxFullTextUploadFileWidget", "classification can help you filter scenarios in smart skin"),
        QT_TRANSLATE_NOOP("KxFullTextUploadFileWidget",
                          "preview skin, you can insert a template page in the template details"),
        QT_TRANSLATE_NOOP("KxFullTextUploadFileWidget",
                          "if you are not satisfied with some pages, you can click the page to view more plans"),
        QT_TRANSLATE_NOOP("KxFullTextUploadFileWidget",
                          "click the entrance in the lower left corner of the interface to give us feedback")};
    // With eight tips the number is 0 to 7. Nothing remembers the last one, so a tip may come
    // twice in a row.
    return KxFullTextUploadFileWidget::tr(tips[QRandomGenerator::global()->bounded(int(std::size(tips)))]);
}

QLabel* makeIcon(const QString& name, QWidget* parent)
{
    auto* icon = new QLabel(parent);
    icon->setPixmap(QIcon(":/icons_svg/36x36/" + name + ".svg").pixmap(scaled(iconSide), scaled(iconSide)));
    return icon;
}

QLabel* makeText(QWidget* parent)
{
    auto* label = new QLabel(parent);
    QFont font = label->font();
    font.setPixelSize(scaled(14));
    label->setFont(font);
    label->setAlignment(Qt::AlignCenter);
    label->setWordWrap(true);
    // The columns place the label by alignment, so it gets no more than the width it asks for.
    // Without a minimum a long tip would wrap into a narrow block.
    label->setMinimumWidth(scaled(560));
    QPalette palette = label->palette();
    palette.setColor(QPalette::WindowText, KDrawHelper::isDarkSkin() ? QColor("#DDDDDD") : QColor(Qt::black));
    label->setPalette(palette);
    return label;
}

QVBoxLayout* centredColumn(QWidget* view, int spacing)
{
    auto* column = new QVBoxLayout(view);
    column->setSpacing(scaled(spacing));
    // This stretch shares the free height with the one that the caller adds last. Without that
    // second one the content would sink to the bottom.
    column->addStretch();
    return column;
}

} // namespace

KxFullTextUploadFileWidget::KxFullTextUploadFileWidget(QWidget* parent)
    : QWidget(parent)
    , m_views(new QStackedLayout(this))
{
    // The order gives the indexes that showError(), isShowingError() and showProgressDialog() use:
    // 0 waits, 1 is the error. makeWaitingView() also sets the bar and the label, which
    // onTimeout() needs below.
    m_views->addWidget(makeWaitingView());
    m_views->addWidget(makeErrorView());
    connect(&m_tipTimer, &QTimer::timeout, this, &KxFullTextUploadFileWidget::onTimeout);
    m_tipTimer.start(std::chrono::seconds(5));
    // Otherwise the label would stay empty until the timer first fires.
    onTimeout();
}

QWidget* KxFullTextUploadFileWidget::makeWaitingView()
{
    auto* view = new QWidget(this);
    QVBoxLayout* column = centredColumn(view, 22);
    column->addWidget(makeIcon(QStringLiteral("fulltextuploadfilewaiting"), view), 0, Qt::AlignHCenter);
    m_bar = new QProgressBar(view);
    m_bar->setTextVisible(false);
    m_bar->setFixedSize(scaled(180), scaled(4));
    m_bar->setStyleSheet(
        QStringLiteral("QProgressBar{background-color:%1;border:none;border-radius:2px;}"
                       "QProgressBar::chunk{border-radius:2px;background-color:%2;}")
            .arg(KDrawHelper::isDarkSkin() ? "#4B4B4B" : "#E5E6E8", KDrawHelper::isDarkSkin() ? "#EA8B6E" : "#F46D43"));
    // A new QProgressBar has the value -1, which the tip would show.
    m_bar->setValue(0);
    column->addWidget(m_bar, 0, Qt::AlignHCenter);
    column->addWidget(m_tipLabel = makeText(view), 0, Qt::AlignHCenter);
    column->addStretch();
    return view;
}

QWidget* KxFullTextUploadFileWidget::makeErrorView()
{
    auto* view = new QWidget(this);
    QVBoxLayout* column = centredColumn(view, 16);
    column->addWidget(makeIcon(QStringLiteral("fulltextuploadfileerror"), view), 0, Qt::AlignHCenter);
    QLabel* text = makeText(view);
    text->setText(tr("network error"));
    column->addWidget(text, 0, Qt::AlignHCenter);
    auto* button = new KLiteButton(tr("retry"), view);
    button->applyThemeClass(QStringLiteral("KLiteButton_Status_Highlight"));
    button->setCursor(Qt::PointingHandCursor);
    button->setMinimumSize(scaled(96), scaled(40));
    connect(button, &QAbstractButton::clicked, this, &KxFullTextUploadFileWidget::showProgressDialog);
    // Queued, so listeners run after the click has been dealt with. If they fail at once and call
    // showError(), that comes after the reset above and stays.
    connect(button, &QAbstractButton::clicked, this, &KxFullTextUploadFileWidget::retry, Qt::QueuedConnection);
    column->addWidget(button, 0, Qt::AlignHCenter);
    column->addStretch();
    return view;
}

void KxFullTextUploadFileWidget::onTimeout()
{
    m_tip = randomTip();
    showTip();
}

void KxFullTextUploadFileWidget::showTip()
{
    // arg() works on the ending alone, so a percent sign within a tip is left as it is. At 42 the
    // ending is " (42%)".
    m_tipLabel->setText(m_tip + QStringLiteral(" (%1%)").arg(m_bar->value()));
}

int KxFullTextUploadFileWidget::progress() const
{
    return m_bar->value();
}

void KxFullTextUploadFileWidget::setProgress(int percent)
{
    // With the bar at 30 a report of 85 gives max(30, 60) + 1 = 61, a second one 62, and so on up
    // to 99, where it stays. Reports up to 60 and the final 100 are taken as they are, so a low
    // one also moves the bar back.
    if (percent > creepsFrom && percent <= mostBeforeThePage)
        percent = std::min(std::max(m_bar->value(), creepsFrom) + 1, mostBeforeThePage);
    m_bar->setValue(percent);
    showTip();
}

void KxFullTextUploadFileWidget::showError()
{
    m_views->setCurrentIndex(1);
}

bool KxFullTextUploadFileWidget::isShowingError() const
{
    return m_views->currentIndex() == 1;
}

void KxFullTextUploadFileWidget::showProgressDialog()
{
    // First the bar, so that the waiting view doesn't come up with the figure of the failed
    // attempt.
    setProgress(0);
    m_views->setCurrentIndex(0);
}

void KxFullTextUploadFileWidget::paintEvent(QPaintEvent*)
{
    QPainter(this).fillRect(rect(), KDrawHelper::isDarkSkin() ? QColor("#1E1E1E") : QColor("#F5F7F9"));
}
