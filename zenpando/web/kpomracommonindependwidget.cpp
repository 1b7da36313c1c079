#include "zenpando/web/kpomracommonindependwidget.h"

#include "host/shell/kpopupwidget.h"
#include "host/web/kxwebviewcontainer.h"

#include <QVBoxLayout>

namespace {

constexpr int LongestInBackground = 5 * 60 * 1000; // ms

} // namespace

KPomraCommonIndependWidget::KPomraCommonIndependWidget(QWidget* parent)
    : QWidget(parent)
{
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    m_expiry.setSingleShot(true);
    connect(&m_expiry, &QTimer::timeout, this, &KPomraCommonIndependWidget::expire);
}

void KPomraCommonIndependWidget::setContentWidget(QWidget* content)
{
    if (m_content)
        layout()->removeWidget(m_content);
    m_content = content;
    if (content)
        layout()->addWidget(content);
}

void KPomraCommonIndependWidget::attachToPopup(KPopupWidget* popup)
{
    m_expiry.stop();
    if (m_popup && m_popup != popup)
        m_popup->disconnect(this); // its end is no longer this one's matter
    m_popup = popup;
    m_attached = true;
    popup->setClosesOnFocusLoss(m_autoClose);
    connect(popup, SIGNAL(aboutToDestory()), this, SLOT(onPopupQuit()), Qt::UniqueConnection);
    // Before the popup listens itself: it takes the size that this one then has.
    connect(popup, SIGNAL(updateContentWidgetSize()), this, SLOT(onUpdateWidgetSize()), Qt::UniqueConnection);
    popup->setContentWidget(this);
    show();
}

void KPomraCommonIndependWidget::setAutoClose(bool autoClose)
{
    m_autoClose = autoClose;
    if (m_popup)
        m_popup->setClosesOnFocusLoss(autoClose);
}

void KPomraCommonIndependWidget::onPopupQuit()
{
    m_attached = false;
    m_popup = nullptr;
    hide();
    setParent(nullptr);
    if (m_autoClose)
        m_expiry.start(LongestInBackground);
}

void KPomraCommonIndependWidget::onUpdateWidgetSize()
{
    if (m_content)
        setFixedSize(m_content->size().expandedTo(m_content->minimumSize()));
}

// A content that is no page is told by name, so that it can put away what it holds.
void KPomraCommonIndependWidget::expire()
{
    if (!m_autoClose || m_attached)
        return;
    if (m_content && !m_content->findChild<KxWebViewContainer*>() && m_content->metaObject()->indexOfMethod("onTimeout()") >= 0)
        QMetaObject::invokeMethod(m_content, "onTimeout");
    deleteLater();
}
