#include "zenpando/fulltext/dialog/kxfulltextbeautifywebdialog.h"

#include "host/document/presentation.h"
#include "host/runtime/kxloggerlite.h"
#include "host/shell/kxapplication.h"
#include "zenpando/fulltext/dialog/kxfulltextuploadfilewidget.h"
#include "zenpando/fulltext/engine/sdk/kxfullbeautifysdkcontroller.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/telemetry.h"

#include <QPainter>
#include <QTimer>

#include <algorithm>

namespace
{

const QString LogTag = QStringLiteral("zenpando full upload");

} // namespace

KxFulltextBeautifyWebDialog::KxFulltextBeautifyWebDialog(QWidget* parent, FullTextTab tab,
                                                         const QVariantMap& parameters)
    : QWidget(parent, Qt::Dialog | Qt::MSWindowsFixedSizeDialogHint | Qt::FramelessWindowHint)
    , m_view(new KxFulltextBeautifyWebView(
          this, KWebResourceLocator::pageUrl(PageFullTextBeautify) + fullTextTabName(tab), parameters))
    , m_controller(new kxFullBeautifySdkController(this))
{
    setAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_TranslucentBackground);
    setWindowModality(Qt::WindowModal);
    if (parent) {
        setFixedSize(parent->size());
        move(parent->mapToGlobal(QPoint()));
    }
    connect(m_view, &QObject::destroyed, this, [this] {
        m_controller->stopUpload();
        close();
    });
    connect(m_view, &KxFulltextBeautifyWebView::pageShown, this, [this] { m_wasPageShown = true; });
    connect(m_view, &KxFulltextBeautifyWebView::uploadFileRetry, this, &KxFulltextBeautifyWebDialog::upload);
    connect(m_controller, &kxFullBeautifySdkController::uploadFileFinished, this,
            &KxFulltextBeautifyWebDialog::onUploadDocFinished);
    connect(m_controller, &kxFullBeautifySdkController::uploadFileProgress, this,
            &KxFulltextBeautifyWebDialog::onUploadFileProgress);
    connect(kxApp->coreApplication(), &IKApplication::documentRemoved, this,
            &KxFulltextBeautifyWebDialog::onDocumentRemoved, Qt::QueuedConnection);
    m_openTime.start();
}

KxFulltextBeautifyWebDialog::~KxFulltextBeautifyWebDialog()
{
    if (m_view)
        m_view->disconnect(this);
    EventArgs values =
        makeEventArgs({{"state", m_wasPageShown ? "1" : "0"}, {"duration", QString::number(m_openTime.elapsed())}});
    postTelemetryEvent("zq_fulltextbeauty_page_show_success", values);
}

void KxFulltextBeautifyWebDialog::start()
{
    show();
    m_view->move(geometry().center() - m_view->rect().center());
    m_view->showWindow();
    m_controller->initialize();
    m_controller->startFeedback();
    QTimer::singleShot(0, this, &KxFulltextBeautifyWebDialog::upload);
}

void KxFulltextBeautifyWebDialog::upload()
{
    _Presentation* presentation = m_controller->presentation();
    if (presentation && presentation->slides().count() == 0)
        return m_view->loadPage(m_controller);
    const QPointer<KxFulltextBeautifyWebDialog> self(this);
    if (failed(m_controller->uploadDocument()) && self)
        m_controller->emitUploadFailed();
}

void KxFulltextBeautifyWebDialog::onUploadDocFinished(const QString& key)
{
    if (!m_view)
        return;
    if (key.isEmpty()) {
        m_view->uploadPage()->showError();
        KxLoggerLite::writeError(LogTag, QStringLiteral("uploadFile:"));
        return;
    }
    m_view->loadPage(m_controller);
    KxLoggerLite::writeInfo(LogTag, QStringLiteral("uploadFile:Success"));
}

void KxFulltextBeautifyWebDialog::onUploadFileProgress(qlonglong total, qlonglong done)
{
    constexpr int most = 99;
    if (m_view)
        m_view->uploadPage()->setProgress(total != 0 ? int(std::min<qlonglong>(done * 100 / total, most)) : most);
}

void KxFulltextBeautifyWebDialog::onDocumentRemoved()
{
    if (m_controller->presentation())
        return;
    m_controller->stopDownload();
    close();
}

void KxFulltextBeautifyWebDialog::paintEvent(QPaintEvent*)
{
    QPainter(this).fillRect(rect(), QColor(0, 0, 0, 114));
}
