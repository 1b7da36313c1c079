/*
 * Shows one page, lets people edit it, and keeps zoom, scrolling and caret in step. pageToView is
 * the centre of it: painting, zooming at a point and the room for scrolling work from the scale
 * and offset it combines. Mouse input and typing go to the editor, and somethingChanged repaints
 * and wakes what depends on the view. News of selection, finished steps and undo comes in through
 * notify, commit and undo, for which the view is registered from constructor to destructor, so the
 * presentation has to outlive it.
 */
#include "host/shell/kxview.h"

#include "host/base/events.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/shell/contextmenu.h"
#include "host/shell/effectpreview.h"
#include "host/shell/ikview.h"
#include "host/shell/kxapplication.h"
#include "host/shell/quickhelp.h"
#include "host/shell/slideeditor.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"
#include "host/shell/widgets/pagepicture.h"

#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>

#include <cmath>

namespace
{

constexpr double Margin = 24; // pixels around the page
constexpr double ShadowWidth = 4;
constexpr double TwipsOfInch = 1440;
constexpr double SmallestZoom = 0.1;
constexpr double LargestZoom = 4;
constexpr double ZoomStep = 1.1;

QSizeF pageSize(_Presentation& presentation)
{
    // Page setup counts in points, and a point is 20 twips: a width of 720 becomes 14400, which is
    // 10 inches.
    return QSizeF(presentation.pageSetup().width(), presentation.pageSetup().height()) * 20;
}

} // namespace

KxView::KxView(_Presentation& presentation, int frameId, QWidget* parent)
    : QWidget(parent)
    , m_presentation(presentation)
    , m_frameId(frameId)
    , m_core(new IKView(*this))
    , m_editor(std::make_unique<SlideEditor>(*this))
    , m_preview(new EffectPreview(*this))
    , m_horizontal(new QScrollBar(Qt::Horizontal, this))
    , m_vertical(new QScrollBar(Qt::Vertical, this))
{
    setFocusPolicy(Qt::StrongFocus);
    setMouseTracking(true);
    setAttribute(Qt::WA_InputMethodEnabled);
    setMinimumSize(120, 90);
    for (QScrollBar* bar : {m_horizontal, m_vertical}) {
        bar->hide();
        bar->setCursor(Qt::ArrowCursor);
        connect(bar, &QScrollBar::valueChanged, this, [this] {
            // The bars hold the offset with its sign turned: a value of 50 moves the page 50
            // pixels to the left or up.
            m_offset = QPointF(-m_horizontal->value(), -m_vertical->value());
            somethingChanged();
            emit zoomChanged();
        });
    }
    m_core->setRightEdgeInset(m_vertical->sizeHint().width());
    // The flash time covers the on and off phases of a caret together, so half of it, 500 of 1000
    // ms, is one phase.
    m_blink.setInterval(QApplication::cursorFlashTime() / 2);
    connect(&m_blink, &QTimer::timeout, this, [this] {
        // Without focus the caret stays on instead of blinking. The timer stops itself once typing
        // has ended.
        m_caretShown = !m_caretShown || !hasFocus();
        if (m_editor->isTyping())
            update(m_editor->caret().toAlignedRect().adjusted(-2, -2, 2, 2));
        else
            m_blink.stop();
    });
    presentation.selection().shapeNotices().addNotifyFilter(this);
    presentation.selection().slideNotices().addNotifyFilter(this);
    presentation.transactionTool().advise(this);
    presentation.addView(this);
}

KxView::~KxView()
{
    m_presentation.selection().shapeNotices().removeNotifyFilter(this);
    m_presentation.selection().slideNotices().removeNotifyFilter(this);
    m_presentation.transactionTool().unadvise(this);
    m_presentation.removeView(this);
}

SlideBase* KxView::page() const
{
    if (m_presentation.isClosed())
        return nullptr;
    return m_frameId == IKView::MasterFrame ? m_presentation.selection().masterPage()
                                            : static_cast<SlideBase*>(m_presentation.selection().currentSlide());
}

double KxView::shownZoom() const
{
    // The matrix has pixels per twip: 0.1 * 1440 / 96 = 1.5, or 150 %.
    return pageToView().m11() * TwipsOfInch / 96;
}

QTransform KxView::pageToView() const
{
    const QSizeF page = pageSize(m_presentation);
    if (page.isEmpty())
        return {};
    const double margin = KQUARXStyle::dpiScaled(Margin);
    // The tighter direction decides: with a margin of 24, a view of 1008 x 700 and a page of 14400
    // x 8100, 960 / 14400 = 0.067 wins over 652 / 8100 = 0.080. The lower bound keeps the scale
    // positive in a view smaller than its margins, so that setZoom can invert the transform.
    const double fitting =
        qMax(1e-3, qMin((width() - 2 * margin) / page.width(), (height() - 2 * margin) / page.height()));
    const double scale = m_zoom > 0 ? m_zoom * 96 / TwipsOfInch : fitting;
    const QPointF corner((width() - page.width() * scale) / 2, (height() - page.height() * scale) / 2);
    // Whole pixels, so that the page doesn't blur.
    const QPointF at = m_zoom > 0 ? corner + m_offset : corner;
    return QTransform(scale, 0, 0, scale, std::round(at.x()), std::round(at.y()));
}

QRectF KxView::pageRectangle() const
{
    return pageToView().mapRect(QRectF({}, pageSize(m_presentation)));
}

void KxView::setZoom(double factor, const QPointF& fixed)
{
    // (0, 0) counts as no point given, and the middle is used.
    const QPointF at = fixed.isNull() ? QRectF(rect()).center() : fixed;
    // The page point has to be read while the old zoom still applies.
    const QPointF underPointer = pageToView().inverted().map(at);
    m_zoom = factor <= 0 ? 0 : qBound(SmallestZoom, factor, LargestZoom);
    m_offset = {};
    // The page is centred here, as m_offset is zero, so the difference is the shift that brings
    // the point back: if it belongs at 300 and lands at 260, the page moves by 40.
    // updateScrollBars may then limit this.
    if (m_zoom > 0)
        m_offset = at - pageToView().map(underPointer);
    updateScrollBars();
    somethingChanged();
    emit zoomChanged();
}

// How far the page reaches beyond the view, with its margin.
QSizeF KxView::roomForPanning() const
{
    if (m_zoom <= 0)
        return {0, 0};
    const double margins = 2 * KQUARXStyle::dpiScaled(Margin);
    const QSizeF page = pageRectangle().size() + QSizeF(margins, margins);
    return {qMax(0.0, page.width() - width()), qMax(0.0, page.height() - height())};
}

void KxView::updateScrollBars()
{
    const QSizeF room = roomForPanning();
    const auto update = [](QScrollBar& bar, double room, double& offset, int page) {
        // setRange and setValue would otherwise call the constructor's lambda, which would
        // overwrite both offsets with the bars' whole values while one bar is still out of date.
        const QSignalBlocker quiet(bar);
        // The offset counts from the middle, so a room of 648 allows -324 to 324; without room it
        // becomes 0 and the page is centred.
        offset = qBound(-room / 2, offset, room / 2);
        bar.setRange(int(-room / 2), int(room / 2));
        bar.setPageStep(page);
        bar.setSingleStep(20);
        bar.setValue(int(-offset));
        bar.setVisible(room >= 1);
    };
    update(*m_horizontal, room.width(), m_offset.rx(), width());
    update(*m_vertical, room.height(), m_offset.ry(), height());
    const int thickness = m_vertical->sizeHint().width();
    // Either bar ends short of the corner if the other one is there, so both must have been
    // updated first.
    m_vertical->setGeometry(width() - thickness, 0, thickness, height() - (m_horizontal->isHidden() ? 0 : thickness));
    m_horizontal->setGeometry(0, height() - thickness, width() - (m_vertical->isHidden() ? 0 : thickness), thickness);
}

void KxView::addQuickHelp(KMainWindow& window)
{
    for (QWidget* former : qAsConst(m_quickHelp)) {
        former->hide();
        former->deleteLater();
    }
    m_quickHelp = {new KxQuickHelpBarContainer(*this, window), new KxPandoSlideSmartWidget(*this, window)};
}

void KxView::restartCaret()
{
    m_caretShown = true;
    if (m_blink.interval() > 0) // some people want a quiet one
        m_blink.start();
    showCaret();
    updateMicroFocus(); // the list of an input method follows
    update();
}

void KxView::showCaret()
{
    const QRectF caret = m_editor->caret();
    if (roomForPanning().isNull() || caret.isNull())
        return;
    const auto show = [](QScrollBar& bar, double from, double to, int end) {
        // The near edge goes first; otherwise the far one counts: at 1030 in a view of 1000 the
        // bar moves by 30, and a caret already inside moves nothing. The bar's own signal then
        // sets the offset.
        const double beyond = from < 0 ? from : qMax(0.0, to - end);
        bar.setValue(bar.value() + qRound(beyond));
    };
    const double margin = KQUARXStyle::dpiScaled(Margin);
    show(*m_horizontal, caret.left() - margin, caret.right() + margin, width());
    show(*m_vertical, caret.top() - margin, caret.bottom() + margin, height());
}

void KxView::endInPlaceEditing()
{
    // Composed text has to reach the document while the shape is still being typed in.
    finishInput();
    m_editor->endTyping();
}

void KxView::finishInput()
{
    m_editor->finishComposing();
    emit inputFinishes();
}

void KxView::playEffects()
{
    m_preview->start();
}

void KxView::setShown(bool)
{
    update();
}

void KxView::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const QColor ground = KDrawHelper::getColorFromTheme(QStringLiteral("KxView"), QStringLiteral("background"),
                                                         QColor(0xe8, 0xea, 0xed));
    painter.fillRect(rect(), ground);
    SlideBase* shown = page();
    if (!shown || DocumentCollection::instance().areUpdatesLocked())
        return;

    const QRectF area = pageRectangle();
    KDrawHelper::drawShadowBorder(painter, area, KQUARXStyle::dpiScaled(ShadowWidth), 0);
    const QRect place(area.topLeft().toPoint(), area.size().toSize());
    if (m_preview->paint(painter, place))
        return;
    drawing::KDrawingEnvParam environment;
    environment.paintsPrompts = true;
    environment.typedShape = m_editor->typedShape();
    drawPage(painter, place, *shown, environment);
    m_editor->paint(painter);
}

void KxView::wheelEvent(QWheelEvent* event)
{
    const double steps = event->angleDelta().y() / 120.0;
    if (event->modifiers() & Qt::ControlModifier) {
        // A notch is 120 units: one up takes a zoom of 1 to 1.1, two to 1.21, and small parts
        // multiply to the same. shownZoom is the base because m_zoom is 0 while the page is
        // fitted.
        setZoom(shownZoom() * std::pow(ZoomStep, steps), event->position());
        return;
    }
    if (!roomForPanning().isNull()) {
        const QPoint by =
            event->modifiers() & Qt::ShiftModifier ? event->angleDelta().transposed() : event->angleDelta();
        m_horizontal->setValue(m_horizontal->value() - by.x() / 2);
        m_vertical->setValue(m_vertical->value() - by.y() / 2);
        return;
    }
    // Parts in one direction add up, four of 0.25 to one turn; a change of direction starts over
    // with the new part. The exchange below empties the sum, so even a jump of three steps turns
    // one slide.
    m_wheelSteps = m_wheelSteps * steps < 0 ? steps : m_wheelSteps + steps;
    if (qAbs(m_wheelSteps) < 1)
        return;
    showNeighbour(std::exchange(m_wheelSteps, 0) < 0 ? 1 : -1);
}

bool KxView::showNeighbour(int direction)
{
    const _Slide* current = m_presentation.selection().currentSlide();
    // A false result lets the page keys go on to the parent class: in the master frame, without a
    // current slide, or when there is no neighbour to select.
    if (m_frameId == IKView::MasterFrame || !current)
        return false;
    _Slide* next = m_presentation.slides().item(current->index() + direction);
    return next && succeeded(next->select());
}

void KxView::mousePressEvent(QMouseEvent* event)
{
    m_editor->press(*event);
    emit m_core->diagram()->mouseDown();
    update();
}

void KxView::mouseMoveEvent(QMouseEvent* event)
{
    m_editor->move(*event);
}

void KxView::mouseReleaseEvent(QMouseEvent* event)
{
    // Read before release, which can end the drag.
    const bool dragged = m_editor->isDragging();
    m_editor->release(*event);
    if (dragged)
        somethingChanged(); // what has waited for the end of the drag goes on
}

void KxView::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (event->button() == Qt::LeftButton)
        m_editor->doubleClick(*event);
}

void KxView::keyPressEvent(QKeyEvent* event)
{
    const bool turnsPage = event->key() == Qt::Key_PageUp || event->key() == Qt::Key_PageDown;
    const bool dragged = m_editor->isDragging();
    if (turnsPage ? showNeighbour(event->key() == Qt::Key_PageUp ? -1 : 1) : m_editor->key(*event))
        event->accept();
    else
        QWidget::keyPressEvent(event);
    if (dragged && !m_editor->isDragging())
        somethingChanged();
}

void KxView::inputMethodEvent(QInputMethodEvent* event)
{
    m_editor->inputMethod(*event);
    event->accept();
}

QVariant KxView::inputMethodQuery(Qt::InputMethodQuery query) const
{
    if (query == Qt::ImCursorRectangle)
        return m_editor->caret().toAlignedRect();
    if (query == Qt::ImEnabled)
        return m_presentation.editFlag() != 0;
    return QWidget::inputMethodQuery(query);
}

void KxView::contextMenuEvent(QContextMenuEvent* event)
{
    showContextMenu(*this, event->globalPos());
}

void KxView::resizeEvent(QResizeEvent* event)
{
    QWidget::resizeEvent(event);
    updateScrollBars();
    somethingChanged(); // what shows the zoom, and what lies beside a shape
    emit zoomChanged();
}

void KxView::somethingChanged()
{
    update();
    if (!kxApp || kxApp->isQuitting())
        return;
    kxApp->requestCommandUpdate();
    kxApp->deferredEvents()->wake();
}

int KxView::notify(const ovoNotify&)
{
    // The editor takes in the new selection first, since isTyping is asked afterwards, and the
    // text notice goes out just while typing.
    m_editor->selectionChanged();
    m_core->diagram()->selectionChanged();
    if (m_editor->isTyping())
        m_core->notices().sendNotify(NotifyTextSelection, m_core);
    somethingChanged();
    return 1;
}

void KxView::commit(const QString&)
{
    m_core->diagram()->documentChanged();
    somethingChanged();
}

void KxView::undo(int)
{
    m_core->diagram()->documentChanged();
    somethingChanged();
}
