/*
 * Keeps one web page loaded in a borderless tip window and shows it at a given place with given
 * data. showPreview() only stores the request and starts a timer; onDelayShow() shows it if the
 * page is loaded and the data is still there. A filter on the whole application hides it again.
 */
#include "zenpando/beautify/newslide/gallery/kxpandotemplatepreviewwidget2.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/skinned.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/kxwebviewjsapibase.h"

#include <QApplication>
#include <QPainter>

KxPandoTemplatePreviewWidget2::KxPandoTemplatePreviewWidget2(QWidget* window)
    : ovolite::KxCommonWebWidget(window)
{
    setAttribute(Qt::WA_TranslucentBackground);
    // Activating the tip would deactivate the main window, and eventFilter() would then hide the
    // preview again.
    setAttribute(Qt::WA_ShowWithoutActivating);
    setWindowFlags(Qt::ToolTip | Qt::WindowStaysOnTopHint | Qt::FramelessWindowHint);
    const int frame = scaled(1);
    setContentsMargins(frame, frame, frame, frame);
    m_delay.setSingleShot(true);
    m_delay.setInterval(100);
    connect(&m_delay, &QTimer::timeout, this, &KxPandoTemplatePreviewWidget2::onDelayShow);
    qApp->installEventFilter(this);
    init(KWebResourceLocator::pageUrl(PageTemplatePreview),
         QStringLiteral("kxpando_online_template_inline_web_gallery_view"));
}

KxPandoTemplatePreviewWidget2::~KxPandoTemplatePreviewWidget2()
{
    qApp->removeEventFilter(this);
}

ovolite::KxCommonJsApi* KxPandoTemplatePreviewWidget2::createJsApi()
{
    return new KxWebViewJsApiBase(webViewContainer());
}

void KxPandoTemplatePreviewWidget2::showPreview(const QPoint& position, const QSize& size, const QVariantMap& data)
{
    m_position = position;
    m_size = size;
    m_data = data;
    // Starting again resets the 100 ms, so a mouse that passes quickly over several designs brings
    // up only the last.
    m_delay.start();
}

void KxPandoTemplatePreviewWidget2::hidePreview()
{
    m_delay.stop();
    // Empty data means that nothing is wanted: a page that finishes loading later then stays
    // hidden.
    m_data.clear();
    hide();
}

void KxPandoTemplatePreviewWidget2::onLoadedFinished(bool ok)
{
    m_isLoaded = ok;
    if (!ok)
        return;
    showPage();
    // Serves a request whose timer ran out while the page was still loading.
    onDelayShow();
}

void KxPandoTemplatePreviewWidget2::onDelayShow()
{
    if (!m_isLoaded || m_data.isEmpty())
        return;
    resize(m_size);
    move(m_position);
    if (jsApi())
        jsApi()->callbackToJS(QStringLiteral("showPreviewThumbnail"), ovolite::KxCommonJsApi::formatResult(m_data),
                              true);
    show();
}

bool KxPandoTemplatePreviewWidget2::eventFilter(QObject* watched, QEvent* event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::Wheel:
        hidePreview();
        break;
    case QEvent::WindowDeactivate:
        if (qobject_cast<KMainWindow*>(watched))
            hidePreview();
        break;
    default:
        break;
    }
    return ovolite::KxCommonWebWidget::eventFilter(watched, event);
}

void KxPandoTemplatePreviewWidget2::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setPen(QColor(0xc8, 0xc8, 0xc8));
    // The pen draws one pixel past the right and bottom of the rectangle: a widget of 200 x 100
    // passes 199 x 99, so that the frame stays inside.
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}
