#include "host/shell/kxview.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/contextmenu.h"
#include "host/shell/ikview.h"
#include "host/shell/kquarxstyle.h"
#include "host/shell/kskin.h"
#include "host/shell/kxapplication.h"
#include "host/shell/slideeditor.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QMouseEvent>
#include <QPainter>

#include <cmath>

namespace {

constexpr double Margin = 24;         // pixels around the page
constexpr double TwipsOfInch = 1440;
constexpr double SmallestZoom = 0.1;
constexpr double LargestZoom = 4;
constexpr double ZoomStep = 1.1;

QSizeF pageSize(_Presentation& presentation)
{
    return QSizeF(presentation.pageSetup().width(), presentation.pageSetup().height()) * 20;
}

} // namespace

KxView::KxView(_Presentation& presentation, int frameId, QWidget* parent)
    : QWidget(parent)
    , m_presentation(presentation)
    , m_frameId(frameId)
    , m_core(new IKView(*this))
    , m_editor(std::make_unique<SlideEditor>(*this))
{
    setFocusPolicy(Qt::StrongFocus);
    setMouseTracking(true);
    setAttribute(Qt::WA_InputMethodEnabled);
    setMinimumSize(120, 90);
    presentation.selection().shapeNotices().addNotifyFilter(this);
    presentation.selection().slideNotices().addNotifyFilter(this);
    presentation.transactionTool().advise(this);
}

KxView::~KxView()
{
    m_presentation.selection().shapeNotices().removeNotifyFilter(this);
    m_presentation.selection().slideNotices().removeNotifyFilter(this);
    m_presentation.transactionTool().unadvise(this);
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
    return pageToView().m11() * TwipsOfInch / 96;
}

QTransform KxView::pageToView() const
{
    const QSizeF page = pageSize(m_presentation);
    if (page.isEmpty())
        return {};
    const double margin = KQUARXStyle::dpiScaled(Margin);
    const double fitting = qMax(1e-3, qMin((width() - 2 * margin) / page.width(), (height() - 2 * margin) / page.height()));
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

void KxView::setZoom(double factor)
{
    m_zoom = factor <= 0 ? 0 : qBound(SmallestZoom, factor, LargestZoom);
    if (m_zoom == 0)
        m_offset = {};
    update();
    emit zoomChanged();
}

void KxView::endInPlaceEditing()
{
    m_editor->endTyping();
}

void KxView::setShown(bool)
{
    update();
}

void KxView::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const QColor ground = KDrawHelper::getColorFromTheme(QStringLiteral("KxView"), QStringLiteral("background"), QColor(0xe8, 0xea, 0xed));
    painter.fillRect(rect(), ground);
    SlideBase* shown = page();
    if (!shown || DocumentCollection::instance().areUpdatesLocked())
        return;

    const QRectF area = pageRectangle();
    painter.fillRect(area.translated(0, KQUARXStyle::dpiScaled(2)), QColor(0, 0, 0, 40));
    painter.drawImage(area.topLeft(), drawing::paintSlide(*shown, area.size().toSize()));
    paintPrompts(painter, *shown);
    m_editor->paint(painter);
}

// An empty placeholder shows its frame and what its layout asks for.
void KxView::paintPrompts(QPainter& painter, SlideBase& page)
{
    if (page.kind() != PageKind::Slide)
        return;
    for (Shape* shape : page.shapes().range()) {
        if (!shape->isPlaceholder() || shape->visible() == TriFalse || shape->hasTextFrame() != TriTrue
            || shape->textFrame().hasText() == TriTrue)
            continue;
        QTransform toPage;
        const QRectF own = shape->drawing().frame().boundingRectangle(&toPage);
        painter.save();
        painter.setTransform(toPage * pageToView(), true);
        QPen pen(QColor(0x9a, 0xa0, 0xa6), 0, Qt::DashLine);
        pen.setCosmetic(true);
        painter.setPen(pen);
        painter.drawRect(own);
        const bool typing = m_editor->isTyping() && m_presentation.selection().shapes().item(1) == shape;
        const text::TextLayout* prompt = shape->drawing().textBody()->promptLayout();
        if (prompt && !typing) {
            painter.setOpacity(0.55);
            prompt->paint(painter, page.themeAgent());
        }
        painter.restore();
    }
}

void KxView::wheelEvent(QWheelEvent* event)
{
    const double steps = event->angleDelta().y() / 120.0;
    if (event->modifiers() & Qt::ControlModifier) {
        setZoom(shownZoom() * std::pow(ZoomStep, steps));
        return;
    }
    if (m_zoom > 0) {
        m_offset += QPointF(event->angleDelta()) / 2;
        update();
        return;
    }
    if (m_frameId == IKView::MasterFrame || steps == 0)
        return;
    const _Slide* current = m_presentation.selection().currentSlide();
    if (_Slide* next = current ? m_presentation.slides().item(current->index() + (steps < 0 ? 1 : -1)) : nullptr)
        next->select();
}

void KxView::mousePressEvent(QMouseEvent* event)
{
    // A click outside of everything is how add-ons end text editing; it opens no menu.
    if (event->button() == Qt::RightButton && event->pos().isNull()) {
        endInPlaceEditing();
        return;
    }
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
    m_editor->release(*event);
}

void KxView::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (event->button() == Qt::LeftButton)
        m_editor->doubleClick(*event);
}

void KxView::keyPressEvent(QKeyEvent* event)
{
    if (m_editor->key(*event))
        event->accept();
    else
        QWidget::keyPressEvent(event);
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
    if (!event->pos().isNull())
        showContextMenu(*this, event->globalPos());
}

void KxView::resizeEvent(QResizeEvent* event)
{
    QWidget::resizeEvent(event);
    emit zoomChanged();
}

int KxView::notify(const ovoNotify&)
{
    update();
    return 1;
}

void KxView::commit(const QString&)
{
    update();
}

void KxView::undo(int)
{
    update();
}
