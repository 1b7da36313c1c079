/*
 * Shows the page inside the dialog and takes the page's API from it, so each kind of window can
 * bring its own. If loading fails, a page made of plain widgets takes over, with a way to retry or
 * leave. In that state the widget also answers clicks on the blocked main window.
 */
#include "zenpando/fulltext/window/frame/kxbeautifyfullcommonwebwidget.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/klitetoastwidget.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/fulltext/window/frame/kxbeautifyfullcommondialog.h"
#include "zenpando/fulltext/window/frame/kxbeautifyfullcommonjsapi.h"

#include <QBoxLayout>
#include <QCoreApplication>
#include <QKeyEvent>

KxBeautifyFullCommonWebWidget::KxBeautifyFullCommonWebWidget(KxBeautifyFullCommonDialog& dialog)
    : KPomraCommonWebWidget(&dialog, QStringLiteral("full_beautify"))
    , m_dialog(dialog)
{
}

ovolite::KxCommonJsApi* KxBeautifyFullCommonWebWidget::createJsApi()
{
    return m_dialog.createJsApi(webViewContainer());
}

QWidget* KxBeautifyFullCommonWebWidget::createWaitingWidget()
{
    return new QWidget(this);
}

void KxBeautifyFullCommonWebWidget::closeWindow(int)
{
    m_dialog.setFocus();
    // Posted, not sent, so the caller returns before the question opens. The key ends in the
    // dialog's onCloseClicked(), which does nothing while Abort is disabled.
    QCoreApplication::postEvent(&m_dialog, new QKeyEvent(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier));
}

QWidget* KxBeautifyFullCommonWebWidget::createErrorPage()
{
    auto* page = new QWidget(this);
    auto* sign = new QLabel(page);
    sign->setPixmap(KDrawHelper::loadIcon("placeholder_nointernet_100").pixmap(scaled(100), scaled(100)));
    auto* text = new KLiteLabel(tr("Network Error"), page);
    text->applyThemeClass("KxBeautifyFullCommonDialog_ErrorText");
    auto* retry = new KLiteButton(tr("Retry"), page);
    auto* back = new KLiteButton(tr("Back"), page);
    back->applyThemeClass("KLiteButton_Status_Highlight");
    retry->setProperty("qtspyName", "retry");
    back->setProperty("qtspyName", "back");
    connect(retry, &QAbstractButton::clicked, this, &KxBeautifyFullCommonWebWidget::onReload);
    // Calls close() directly and so leaves without the question that Escape would bring.
    connect(back, &QAbstractButton::clicked, &m_dialog, &QWidget::close);

    auto* buttons = new QHBoxLayout;
    buttons->setSpacing(scaled(12));
    buttons->addStretch();
    for (KLiteButton* button : {retry, back}) {
        button->setSizeType(KLiteButton::Large);
        buttons->addWidget(button);
    }
    buttons->addStretch();
    auto* all = new QVBoxLayout(page);
    all->addStretch();
    all->addWidget(sign, 0, Qt::AlignHCenter);
    all->addSpacing(scaled(8));
    all->addWidget(text, 0, Qt::AlignHCenter);
    all->addSpacing(scaled(24));
    all->addLayout(buttons);
    all->addStretch();
    layout()->addWidget(page);
    return page;
}

void KxBeautifyFullCommonWebWidget::loadErrorPage()
{
    beginErrorPage();
    // Made at the first failure and used again when a retry fails too.
    if (!m_errorPage)
        m_errorPage = createErrorPage();
    if (auto* stack = qobject_cast<QStackedLayout*>(layout()))
        stack->setCurrentWidget(m_errorPage);
}

void KxBeautifyFullCommonWebWidget::onFlashWindow()
{
    // Without the error page this stays silent. As long as a toast exists, further clicks add
    // none; the pointer clears itself when the toast is deleted, and the next click may show one
    // again.
    if (!isErrorPageShown() || m_toast)
        return;
    m_toast = new KLiteToastWidget(this);
    m_toast->setText(tr("please click [abort], to perform other operation"));
    m_toast->setDurations(300, 1200, 300);
    m_toast->show(this, Qt::AlignTop | Qt::AlignHCenter, {0, 20});
}
