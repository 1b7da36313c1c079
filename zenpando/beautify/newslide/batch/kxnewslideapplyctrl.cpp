/*
 * Turns a page's request into a batch for the service and shows that batch in a progress window.
 * startApply stops what is running, reads the arguments, opens the window and only then starts the
 * service. From then on the service's signals move the window, while the window's own signals stop
 * the service or start another try. Slides that arrived but could not be inserted are passed to
 * the window as succeeded pages; they are counted here and named in a toast when the window
 * closes.
 */
#include "zenpando/beautify/newslide/batch/kxnewslideapplyctrl.h"

#include "host/runtime/kdcinfoc.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/klitetoastwidget.h"
#include "zenpando/beautify/progress/kxbeautifyprogresswidget.h"
#include "zenpando/web/utils/host_access.h"

#include <QUuid>

namespace
{

constexpr double progressSpeed = 50;
// Divided by the number of pages as integers: 4 pages start at 18 percent, and more than 75 pages
// at 0.
constexpr int firstPercent = 75; // of the first page, before anything has come

QString textOr(const QVariantMap& map, const char* key, const QString& otherwise)
{
    const QString text = map.value(QLatin1String(key)).toString();
    return text.isEmpty() ? otherwise : text;
}

// Keeps the order of the entries, because the service takes a slide's place from its index. An
// entry without an "id" stays in the list with -1, which the service passes over.
QVector<KxNewSlideApplyService::SlideInfo> parseSlideInfos(const QVariantList& entries)
{
    QVector<KxNewSlideApplyService::SlideInfo> slides;
    for (const QVariant& entry : entries) {
        const QVariantMap map = entry.toMap();
        const auto flag = [&](const char* key) { return map.value(QLatin1String(key)).toBool(); };
        KxNewSlideApplyService::SlideInfo slide;
        slide.id = map.value(QStringLiteral("id"), -1).toInt();
        slide.rid = map.value(QStringLiteral("rid"), -1).toInt();
        slide.isUserLayout = flag("isUserLayout");
        slide.isUserFont = flag("isUserFont");
        slide.isUserColor = flag("isUserColor");
        slides.append(slide);
    }
    return slides;
}

} // namespace

KxNewSlideApplyCtrl::KxNewSlideApplyCtrl(QObject* parent)
    : QObject(parent)
    , m_eventValues{{QStringLiteral("module_name"), QStringLiteral("downloadpop")},
                    {QStringLiteral("element_type"), QStringLiteral("module")},
                    {QStringLiteral("comp"), QStringLiteral("pando")}}
{
    using Service = KxNewSlideApplyService;
    connect(&m_service, &Service::sigSingleApplySuccess, this, &KxNewSlideApplyCtrl::singleApplySuccess);
    connect(&m_service, &Service::sigSingleApplyFail, this, &KxNewSlideApplyCtrl::singleApplyFail);
    connect(&m_service, &Service::sigApplyFinish, this, &KxNewSlideApplyCtrl::applyFinish);
}

KxNewSlideApplyCtrl::~KxNewSlideApplyCtrl()
{
    if (!m_progress)
        return;
    // Without this, close() would call closeProgressWidget on an object that is being destroyed.
    m_progress->disconnect(this);
    m_progress->close(); // nobody would end it any more
}

void KxNewSlideApplyCtrl::startApply(const QVariantMap& arguments)
{
    m_service.stopApplyService();
    m_notInserted = 0;
    const QVector<KxNewSlideApplyService::SlideInfo> slides =
        parseSlideInfos(arguments.value(QStringLiteral("download_mbs")).toList());
    // This entrance switches the events off here and in the service. It must be known before
    // showProgressWidget, which already posts one.
    m_reports = arguments.value(QStringLiteral("entrance")).toString() != QLatin1String("beautify_slide");
    m_service.setReports(m_reports);
    const QVariantMap infos = arguments.value(QStringLiteral("info_collect")).toMap();
    for (auto info = infos.begin(); info != infos.end(); ++info)
        m_eventValues.insert(info.key(), info.value().toString());
    // The window comes before the batch, since the slots for the service's signals have nothing to
    // move without it.
    showProgressWidget(slides.size());
    m_service.beginApply(slides, {textOr(arguments, "download_key", QUuid::createUuid().toString(QUuid::Id128)),
                                  textOr(arguments, "channel", QStringLiteral("nedwest_0_batchbtn")),
                                  textOr(arguments, "entrance", QStringLiteral("other")), infos});
}

// A window of a former batch would count on from there.
void KxNewSlideApplyCtrl::showProgressWidget(int pageCount)
{
    if (m_progress) {
        // Disconnected first, or closing the old window would run closeProgressWidget and could
        // post a click that the user never made.
        m_progress->disconnect(this);
        m_progress->close();
    }
    m_progress = new KxBeautifyProgressWidget(tr("new single slide"), pageCount, currentMainWindow());
    // The dialog also finishes when nobody has clicked, so closeProgressWidget has to tell from
    // the counts whether the batch was complete.
    connect(m_progress, &QDialog::finished, this, &KxNewSlideApplyCtrl::closeProgressWidget);
    connect(m_progress, &KxBeautifyProgressWidget::sigRetryClicked, this, &KxNewSlideApplyCtrl::onRetry);
    postEvent(QStringLiteral("pomra_newslide_display"), {QStringLiteral("close"), QStringLiteral("retry")});
    m_progress->show();
    startProgressAnimation();
}

void KxNewSlideApplyCtrl::startProgressAnimation()
{
    m_progress->setSlowFollowSpeed(progressSpeed);
    // An empty batch has no first page, and the division would fail on zero.
    if (m_progress->totalPages() > 0)
        m_progress->setPercent(firstPercent / m_progress->totalPages());
}

void KxNewSlideApplyCtrl::singleApplySuccess()
{
    if (m_progress)
        m_progress->onPageSucceeded();
}

// Another try would not help a slide that has come and can't be inserted.
void KxNewSlideApplyCtrl::singleApplyFail(KxNewSlideApplyService::ErrorInfo kind)
{
    if (kind == KxNewSlideApplyService::InsertFail) {
        ++m_notInserted;
        singleApplySuccess();
    } else if (m_progress) {
        m_progress->onPageFailed();
    }
}

void KxNewSlideApplyCtrl::applyFinish()
{
    if (!m_progress)
        return;
    // Pages that were never reported count as failed: with 4 pages and currentPage at 2, 2 are
    // added. The failed count is set first, so it is already right when the page reaches the
    // total.
    const int missing = m_progress->totalPages() - m_progress->currentPage();
    m_progress->setFailedCount(m_progress->failedCount() + std::max(missing, 0));
    m_progress->setPage(m_progress->totalPages());
}

void KxNewSlideApplyCtrl::closeProgressWidget()
{
    // Only a window that closes early or with failures is posted as a click; a complete batch
    // closes without an event.
    if (m_progress->currentPage() < m_progress->totalPages() || m_progress->failedCount() > 0)
        postEvent(QStringLiteral("pomra_newslide_click"), {QStringLiteral("close")});
    // Drops the request and the downloads still under way. Slides already inserted stay in the
    // presentation.
    m_service.stopApplyService();
    KMainWindow* window = currentMainWindow();
    if (m_notInserted == 0 || !window)
        return;
    auto* toast = new KLiteToastWidget(window);
    toast->setMessageType(KLiteToastWidget::Warning);
    toast->setText(tr("insert fail %1 page").arg(m_notInserted));
    toast->show(window);
}

// The same window and the same service go on. The service has kept its slides, so those already
// inserted are not asked for again.
void KxNewSlideApplyCtrl::onRetry()
{
    postEvent(QStringLiteral("pomra_newslide_click"), {QStringLiteral("retry")});
    startProgressAnimation();
    m_notInserted = 0;
    m_service.retryApply();
}

void KxNewSlideApplyCtrl::postEvent(const QString& name, const QStringList& buttons) const
{
    KDcInfoC* collector = KDcInfoC::instance();
    if (!m_reports || !collector)
        return;
    // Works on a copy, so the buttons of one event don't turn up in the next. A button is both key
    // and value, as in "close": "close".
    QHash<QString, QString> values = m_eventValues;
    for (const QString& button : buttons)
        values.insert(button, button);
    collector->postGeneralEvent(name, values);
}
