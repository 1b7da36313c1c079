#include "zenpando/web/webgallery.h"

#include "host/shell/widgets/kquarxstyle.h"
#include "zenpando/web/popuparound.h"

#include <QVBoxLayout>

KxQuarxWebGalleryView::KxQuarxWebGalleryView(KxGalleryCommand* command, QWidget* parent)
    : QWidget(parent)
    , m_command(command)
{
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
}

void KxQuarxWebGalleryView::setWebWidget(KPomraCommonWebWidget* widget)
{
    m_webWidget = widget;
    layout()->addWidget(widget);
    adjustToDefaultSize();
}

void KxQuarxWebGalleryView::callPageFunction(const QString& function, const QString& text)
{
    if (m_webWidget)
        m_webWidget->invokeJs(function, text);
}

void KxQuarxWebGalleryView::adjustToDefaultSize()
{
    const QSize size = defaultViewSize();
    if (!size.isValid())
        return;
    const QSize scaled = KQUARXStyle::dpiScaledSize(size).toSize();
    setFixedSize(scaled);
    if (m_webWidget)
        m_webWidget->setFixedSize(scaled);
    if (parentWidget())
        parentWidget()->adjustSize();
    if (KPopupWidget* popup = popupAround(this))
        emit popup->updateContentWidgetSize();
}

void KxBeautifyDocumentWebGalleryCommand::copyProperties(const KCommand& other)
{
    if (const auto* gallery = qobject_cast<const KxBeautifyDocumentWebGalleryCommand*>(&other))
        m_pageAddress = gallery->m_pageAddress;
    KxGalleryCommand::copyProperties(other);
}

KxBeautifyDocumentWebGalleryRestartCommand::~KxBeautifyDocumentWebGalleryRestartCommand()
{
    if (m_view)
        m_view->deleteLater(); // popups don't own it, not even the one that may show it now
}

QWidget* KxBeautifyDocumentWebGalleryRestartCommand::createExtendedWidget(QWidget* parent)
{
    if (!m_view)
        m_view = createGalleryView(parent);
    else
        m_view->setParent(parent);
    return m_view;
}

void KxBeautifyDocumentWebGalleryRestartCommand::clearWidget()
{
    if (!m_view)
        return;
    // A popup that shows it only lets it go when it closes, and nobody else knows it any more.
    if (const KPopupWidget* popup = popupAround(m_view))
        connect(popup, &KPopupWidget::aboutToDestory, m_view, &QObject::deleteLater);
    else if (!m_view->parent())
        m_view->deleteLater();
    m_view = nullptr;
}

void KxBeautifyDocumentWebGalleryRestartCommand::detachPopupWidget()
{
    if (!m_view)
        return;
    m_view->hide();
    m_view->setParent(nullptr);
}
