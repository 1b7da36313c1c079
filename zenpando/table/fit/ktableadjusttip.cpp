/*
 * A small frameless window that shows a table is being fitted and takes the wish to stop. A caller
 * makes it with over(), which places it but doesn't show it, and then calls showLater(). A click
 * on the button only sets the shared cancel flag; the fit reads that flag between its steps and
 * ends itself. The fit finds the window through current(), and the destructor clears the flag.
 */
#include "zenpando/table/fit/ktableadjusttip.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/table/fit/ktablefitcontext.h"

#include "host/document/shape.h"
#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/skinned.h"

#include <QHBoxLayout>
#include <QIcon>
#include <QLabel>
#include <QPointer>
#include <QPushButton>
#include <QTimer>
#include <QWindow>

namespace
{

QPointer<KTableAdjustTip>& currentTip()
{
    // The QPointer turns null by itself when the window is deleted, so nobody has to sign off.
    static QPointer<KTableAdjustTip> tip;
    return tip;
}

} // namespace

KTableAdjustTip::KTableAdjustTip()
    : QWidget(nullptr, Qt::Dialog | Qt::MSWindowsFixedSizeDialogHint | Qt::FramelessWindowHint)
{
    currentTip() = this;
    setWindowModality(Qt::ApplicationModal);
    // Without this a subclass of QWidget doesn't paint the background that its style sheet sets.
    setAttribute(Qt::WA_StyledBackground);
    const QString shade = KDrawHelper::isDarkSkin() ? QStringLiteral("rgb(76,77,78)") : QStringLiteral("rgb(60,60,60)");
    setStyleSheet(QStringLiteral("KTableAdjustTip{background:%1;border-radius:2px;}"
                                 "QLabel{color:white;font-size:%2px;}"
                                 "QPushButton{color:rgba(255,255,255,205);font-size:%2px;border:none;padding:2px 6px;}"
                                 "QPushButton:hover,QPushButton:focus{color:white;text-decoration:underline;}")
                      .arg(shade)
                      .arg(scaled(12)));
    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins(scaled(14), scaled(8), scaled(16), scaled(8));
    layout->setSpacing(scaled(4));
    auto* busy = new QLabel(this);
    busy->setPixmap(QIcon(QStringLiteral(":/icons/tableLoading.svg")).pixmap(scaled(16)));
    layout->addWidget(busy);
    layout->addWidget(new QLabel(tr("It is adjusting table for you"), this));
    layout->addSpacing(scaled(12));
    auto* cancel = new QPushButton(tr("Cancle"), this);
    cancel->setCursor(Qt::PointingHandCursor);
    layout->addWidget(cancel);
    connect(cancel, &QPushButton::clicked, this, &KTableAdjustTip::onClickCancle);
}

KTableAdjustTip::~KTableAdjustTip()
{
    // A click that came too late for this fit would otherwise stop the next one.
    setTableFitCancelRequested(false);
}

std::unique_ptr<KTableAdjustTip> KTableAdjustTip::over(Shape& table, const QRectF& frame)
{
    IKView* view = BEAUTIFYDOCUMENT::getActiveView();
    if (!view || view->page() != &table.page())
        return nullptr;
    constexpr double twips = 20;
    const QRectF place = frame.isEmpty() ? table.frame() : frame;
    // The view maps from twips, so a centre at 360 points goes in as 7200.
    const QPointF middle = view->view().pageToView().map(place.center() * twips);
    // It stands above the window, but belongs to the caller: the window may be closed meanwhile.
    auto tip = std::make_unique<KTableAdjustTip>();
    // Asking for the id creates the native window; until then windowHandle() is null.
    tip->winId();
    tip->windowHandle()->setTransientParent(view->view().window()->windowHandle());
    // It was never shown, so its layout hasn't sized it yet and only the hint tells how large it
    // will be.
    const QSize size = tip->sizeHint();
    tip->move(view->view().mapToGlobal(middle.toPoint()) - QPoint(size.width() / 2, size.height() / 2));
    return tip;
}

KTableAdjustTip* KTableAdjustTip::current()
{
    return currentTip();
}

void KTableAdjustTip::showLater()
{
    constexpr int wait = 300; // milliseconds
    // With `this` as context the timer is dropped if the window is deleted first, so a fit of less
    // than 300 milliseconds shows nothing.
    QTimer::singleShot(wait, this, &KTableAdjustTip::showTableTip);
}

void KTableAdjustTip::onClickCancle()
{
    setTableFitCancelRequested(true);
}

void KTableAdjustTip::showTableTip()
{
    show();
}
