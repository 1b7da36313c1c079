/*
 * Shows the pane's page, puts an error pane with a retry button in its place when loading fails,
 * and reports drags that begin in the page. The owner hears browserCreated, answers with
 * setJsApi(), and later gets webSucceed with the outcome. For a drag the page first tells its area
 * and then the press; from there a filter on the whole application emits moveSplitter until the
 * left button is up.
 */
#include "zenpando/beautify/pane/kxsplitterwebwidget.h"

#include "host/shell/widgets/skinned.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/web/kpomracommonjsapi.h"

#include <QApplication>
#include <QGridLayout>
#include <QLabel>
#include <QMouseEvent>
#include <QPushButton>

KxSmartBeautifyErrorPane::KxSmartBeautifyErrorPane(QWidget* parent)
    : QWidget(parent)
{
    auto* picture = new QLabel(this);
    picture->setFixedSize(scaled(266), scaled(148));
    picture->setPixmap(QIcon(":/icons_svg/36x36/smartbeautifyerror.svg").pixmap(picture->size()));

    auto* text = new QLabel(tr("Can't access the network, please check the network connection."), this);
    text->setWordWrap(true); // for narrow windows
    text->setAlignment(Qt::AlignCenter);
    text->setStyleSheet("color:#999999;");

    auto* retry = new QPushButton(tr("retry"), this);
    retry->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    retry->setStyleSheet(
        QStringLiteral(
            "QPushButton{background-color:#F07926;color:#FFFFFF;border-radius:%1px;padding:%2px %3px %2px "
            "%3px;}QPushButton:hover{background-color:#F28639;}QPushButton:pressed{background-color:#DC6D23;}")
            .arg(KQUARXStyle::dpiScaled(3))
            .arg(scaled(7))
            .arg(scaled(44)));
    connect(retry, &QPushButton::clicked, this, &KxSmartBeautifyErrorPane::retryButtonClicked);

    auto* row = new QHBoxLayout(this);
    row->setSpacing(0);
    row->setContentsMargins({});
    row->addStretch();
    row->addWidget(picture);
    auto* words = new QGridLayout;
    row->addLayout(words);
    row->addStretch();
    words->setSpacing(scaled(12));
    words->setAlignment(Qt::AlignCenter);
    // The text spans three columns and the button, with its fixed size, sits in the middle one,
    // which centres it below.
    words->addWidget(text, 0, 0, 1, 3);
    words->addWidget(retry, 1, 1);
}

KxSplitterWebWidget::KxSplitterWebWidget(QWidget* parent)
    : KPomraCommonWebWidget(parent, QStringLiteral("btm_single_slide"))
{
}

void KxSplitterWebWidget::setJsApi(KPomraCommonJsApi* api)
{
    // Both steps run for a null API too; only the connections need one.
    useJsApi(api);
    initWebView();
    if (!api)
        return;
    // Must follow useJsApi(), so that a connection made in there is cut as well. Otherwise one
    // reload request could load the page twice.
    disconnect(api, qOverload<>(&KPomraCommonJsApi::reload), this, nullptr);
    connect(api, qOverload<>(&KPomraCommonJsApi::dragWidget), this, &KxSplitterWebWidget::onDragWidget);
    connect(api, qOverload<const QRect&>(&KPomraCommonJsApi::setDragArea), this, &KxSplitterWebWidget::onSetDragArea);
}

void KxSplitterWebWidget::onBrowserCreated()
{
    KPomraCommonWebWidget::onBrowserCreated();
    emit browserCreated();
}

void KxSplitterWebWidget::onLoadedFinished(bool ok)
{
    KPomraCommonWebWidget::onLoadedFinished(ok);
    // Nothing is emitted in this case; webSucceed(false) comes from loadErrorPage().
    if (isErrorPageShown())
        showErrorPane(); // the base has brought its own error page to the front
    else
        emit webSucceed(ok);
}

void KxSplitterWebWidget::loadErrorPage()
{
    KPomraCommonWebWidget::loadErrorPage();
    // In front before the signal goes out, as the owner answers a failure by showing this widget.
    showErrorPane();
    emit webSucceed(false);
}

void KxSplitterWebWidget::showErrorPane()
{
    // The cast isn't checked: the base class must have set a QStackedLayout.
    auto* stack = static_cast<QStackedLayout*>(layout());
    // Made at the first failure and brought to the front again at later ones.
    if (!m_errorPane) {
        m_errorPane = new KxSmartBeautifyErrorPane(this);
        connect(m_errorPane, &KxSmartBeautifyErrorPane::retryButtonClicked, this,
                &KxSplitterWebWidget::retryButtonClicked);
        stack->addWidget(m_errorPane);
    }
    stack->setCurrentWidget(m_errorPane);
}

void KxSplitterWebWidget::onSetDragArea(const QRect& area)
{
    const bool isUnscaled = KLiteStyle::dpi() < 1.5 && webViewContainer()->scaling() == 0;
    // Unscaled, the area grows by a pixel on each side: 100 by 4 at (10, 10) becomes 102 by 6 at
    // (9, 9).
    m_splitterRect = isUnscaled ? area.adjusted(-1, -1, 1, 1) : KLiteStyle::dpiScaledRect(area).toRect();
}

// The page tells of the press a little later, when the pointer may have left a thin area already.
void KxSplitterWebWidget::onDragWidget()
{
    // An empty area means that there is nothing to drag. Qt doesn't install the same filter twice,
    // so a repeated press doesn't double the signals.
    if (!m_splitterRect.isEmpty())
        qApp->installEventFilter(this);
}

bool KxSplitterWebWidget::eventFilter(QObject* watched, QEvent* event)
{
    // The filter sits on the application because the pointer leaves the page during a drag. A
    // release no longer lists its own button, so letting go of the left one ends the drag, and so
    // does a move without it. The events still reach their receivers.
    if (event->type() == QEvent::MouseMove || event->type() == QEvent::MouseButtonRelease) {
        if (static_cast<QMouseEvent*>(event)->buttons() & Qt::LeftButton)
            emit moveSplitter();
        else
            qApp->removeEventFilter(this);
    }
    return KPomraCommonWebWidget::eventFilter(watched, event);
}
