/*
 * Draws a tip over the view, beside the thumbnail of one slide, and turns clicks into okClicked.
 * The slide is kept by its id, and its index is looked up anew whenever it is needed, so the tip
 * survives a reordering. While the tip is visible, paints and mouse moves of the view make it find
 * its place again or hide. The button and the picture answer with different actions; the small
 * close button only hides.
 */
#include "zenpando/scene/tips/kxscenetips.h"

#include "host/document/presentation.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/scene/tips/slide_smart_widget.h"

#include <QMouseEvent>
#include <QPainter>
#include <QPushButton>

namespace
{

constexpr QSizeF tipSize(338, 166);
// Leads to the upper left corner of the tip. With a height of 166 the tip ends 13 below the corner
// of the thumbnail, as -153 + 166 = 13.
constexpr QPointF fromThumbnail(23, -153); // of its lower right corner
constexpr QRectF okPlace(210, 118, 112, 32);
constexpr QRectF closePlace(310, 8, 16, 16);
constexpr QRectF textPlace(18, 14, 280, 44);
constexpr double textPixels = 16;

QRect scaled(const QRectF& place)
{
    return KQUARXStyle::dpiScaledRect(place).toRect();
}

} // namespace

KxSceneTips::KxSceneTips(KxView& view)
    : QWidget(&view)
    , m_view(view)
    , m_ok(new QPushButton(tr("Use immediately"), this))
    , m_close(new QPushButton(this))
{
    setObjectName("KxSceneTips");
    setCursor(Qt::PointingHandCursor);
    resize(KQUARXStyle::dpiScaledSize(tipSize).toSize());
    m_ok->setGeometry(scaled(okPlace));
    m_ok->setStyleSheet(QStringLiteral("border: 1px solid rgb(247, 147, 22); border-radius: 2px; color: white;"
                                       "background: rgb(247, 147, 22); font-size: %1px")
                            .arg(KQUARXStyle::uiFontDpiScaled(textPixels)));
    m_close->setGeometry(scaled(closePlace));
    m_close->setCursor(Qt::PointingHandCursor);
    m_close->setStyleSheet("QPushButton { border-image: url(:/scenebeautify/icons/minimize.png) }"
                           "QPushButton:hover { border-image: url(:/scenebeautify/icons/minimize_hover.png) }");
    connect(m_ok, &QPushButton::clicked, this, [this] { answer("try"); });
    connect(m_close, &QPushButton::clicked, this, &QWidget::hide);
    // Hidden explicitly, or Qt would show it together with the view when that is shown later.
    hide();
    view.installEventFilter(this);
}

int KxSceneTips::slideIndex() const
{
    // A closed presentation isn't searched. Slides count from 1, which leaves 0 free for "gone".
    const _Slide* slide = m_view.presentation().isClosed() ? nullptr : m_view.presentation().findSlideById(m_slideId);
    return slide ? slide->index() : 0;
}

void KxSceneTips::showTip(int slideId, const QString& modelType)
{
    const SceneModel* model = SceneModel::find(modelType);
    // Set before slideIndex() is called below, which reads it.
    m_slideId = slideId;
    if (!model || !*model->tip || slideIndex() == 0)
        return hide();
    m_modelType = modelType;
    m_picture.load(QStringLiteral(":/scenebeautify/icons/%1.png").arg(model->tipPicture));
    m_text = tr(model->tip);
    show();
    raise();
    // Comes after show(), because it may hide the tip again where there is no place for it.
    reposition();
}

// Beside the picture of the slide. Where that has left the list, or the user the slide, the tip has no place any more.
void KxSceneTips::reposition()
{
    const int index = slideIndex();
    const QWidget* list = BEAUTIFYDOCUMENT::findFrameWidgetById(0, &m_view.presentation());
    QRect thumbnail;
    const auto* shown = dynamic_cast<const _Slide*>(m_view.page());
    // Slides count from 1, the thumbnails from 0. The view may also show a page that is no slide;
    // then the cast gives null.
    if (index == 0 || !shown || shown->id() != m_slideId || !list || !slideThumbnailRect(m_view, index - 1, &thumbnail))
        return hide();
    // The rectangle is in pixels of the list, the tip lies in the view; global coordinates lead
    // from one to the other.
    const QPoint corner = m_view.mapFromGlobal(list->mapToGlobal(thumbnail.bottomRight()));
    QPoint place = corner + KQUARXStyle::dpiScaledPoint(fromThumbnail).toPoint();
    if (corner.y() < 0 || place.y() + height() > m_view.height())
        return hide();
    // Near the top the tip is pushed down into the view: unscaled, a corner at 100 gives 100 - 153
    // = -53, which becomes 0.
    place.setY(qMax(0, place.y()));
    if (place != pos())
        move(place);
}

bool KxSceneTips::eventFilter(QObject* watched, QEvent* event)
{
    // A hidden tip is left alone, so one that was scrolled away stays hidden until the next
    // showTip().
    if (isVisible() && (event->type() == QEvent::Paint || event->type() == QEvent::MouseMove))
        reposition();
    return QWidget::eventFilter(watched, event);
}

void KxSceneTips::mousePressEvent(QMouseEvent* event)
{
    m_pressed = event->pos();
}

void KxSceneTips::mouseReleaseEvent(QMouseEvent* event)
{
    // Only a release at the very point of the press is a click; a drag gives no answer.
    if (event->pos() == m_pressed)
        answer("know");
}

void KxSceneTips::answer(const QString& action)
{
    const int index = slideIndex();
    // Hidden before the signal, so that receivers find the tip gone already.
    hide();
    if (index > 0)
        emit okClicked(index, m_modelType, action);
}

void KxSceneTips::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.drawPixmap(rect(), m_picture);
    QFont letters = font();
    letters.setPixelSize(int(KQUARXStyle::uiFontDpiScaled(textPixels)));
    letters.setBold(true);
    painter.setFont(letters);
    painter.setPen(QColor(0x2b, 0x2f, 0x36));
    painter.drawText(scaled(textPlace), Qt::AlignLeft | Qt::AlignTop | Qt::TextWordWrap, m_text);
}
