/*
 * Lays a widget over the page of a slide, shows the rendered page in it and lets the user swap a
 * collage's pictures or drag the borders between them. Positions exist twice: in points on the
 * shapes and in widget pixels in m_frames, whose indexes match m_pictures and the nodes of m_root.
 * The mouse handlers set m_current and m_hover; a release or a resting pointer leads to
 * swapPictures() or moveSplitter(), which change the shapes and render the page again. The first
 * change opens one undo step for the whole session, and end() closes it.
 */
#include "zenpando/picture/placingtool/kxplacingpicturesscreenshottool.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/runtime/language.h"
#include "host/runtime/settings.h"
#include "host/shell/kxview.h"
#include "zenpando/beautify/info/thumbnails.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/picture/collage/kplacingpicturescontext.h"
#include "zenpando/picture/collage/kplacingpicturesinfo.h"
#include "zenpando/picture/placingtool/kxplacingpicturesteaching.h"
#include "zenpando/picture/placingtool/placingtoolbars.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>

#include <algorithm>
#include <cmath>

namespace
{

constexpr int leastFrame = 50; // pixels that a drag leaves of a picture
constexpr int thumbnailSide = 100;
constexpr int restMs = 13; // a border follows a pointer that rests so long
constexpr int toolbarMs = 200;
constexpr int belowFrames = 23; // pixels

const QColor accent(238, 149, 91);

// Those whose edge is the border; others of the part lie behind them.
QVector<int> framesAtBorder(const QVector<QRect>& frames, const KPlacingSplitNode& part, bool isUpright, bool isAfter)
{
    // One lies behind another if they share rows (columns for a level border) and the other's
    // centre is nearer to the border. After an upright border, a frame centred at x 349 is behind
    // one centred at 249 on the same rows; two that are stacked don't hide each other.
    const auto isBehind = [&](int one, int other) {
        const QRect a = frames[one], b = frames[other];
        const bool isLevel =
            isUpright ? a.top() < b.bottom() && b.top() < a.bottom() : a.left() < b.right() && b.left() < a.right();
        const int ofOne = isUpright ? a.center().x() : a.center().y();
        const int ofOther = isUpright ? b.center().x() : b.center().y();
        return isLevel && (isAfter ? ofOther < ofOne : ofOther > ofOne);
    };
    QVector<int> found;
    for (const int frame : part.frames)
        if (std::none_of(part.frames.begin(), part.frames.end(),
                         [&](int other) { return other != frame && isBehind(frame, other); }))
            found += frame;
    return found;
}

// One of the four sides moves.
template<class Rect, class Length>
void moveSide(Rect& rect, bool isUpright, bool isAfter, Length by)
{
    // Qt's setters leave the opposite side where it is, so the rectangle grows or shrinks and does
    // not travel.
    if (isUpright)
        isAfter ? rect.setLeft(rect.left() + by) : rect.setRight(rect.right() + by);
    else
        isAfter ? rect.setTop(rect.top() + by) : rect.setBottom(rect.bottom() + by);
}

void rememberTeaching()
{
    // The groups nest with the application's version outermost, so the mark counts for that
    // version alone.
    KSettings settings;
    for (const QString& group : {QCoreApplication::applicationVersion(), QStringLiteral("plugins"),
                                 QStringLiteral("zenpando"), QStringLiteral("placingpictures")})
        settings.beginGroup(group);
    settings.setValue("has_teaching", 1);
}

} // namespace

KxPlacingPicturesScreenShotTool* KxPlacingPicturesScreenShotTool::open(KxView& view, const QString& collageKey,
                                                                       Listener listener)
{
    // A finished tool stays a child of the view until its deleteLater() takes effect, so only an
    // unfinished one bars a new one.
    for (const auto* other : view.findChildren<KxPlacingPicturesScreenShotTool*>())
        if (!other->m_isFinished)
            return nullptr;
    view.endInPlaceEditing();
    _Presentation& presentation = view.presentation();
    auto* slide = dynamic_cast<_Slide*>(view.page());
    const std::vector<Shape*> pictures = slide ? collectCollagePictures(*slide, collageKey) : std::vector<Shape*>();
    // A refusal shows only in the null result: the listener is not called for a tool that never
    // opened.
    if (pictures.size() < 2 || presentation.editFlag() == 0 || !presentation.transactionTool().readyForUser())
        return nullptr;
    return new KxPlacingPicturesScreenShotTool(view, *slide, pictures, std::move(listener));
}

KxPlacingPicturesScreenShotTool::KxPlacingPicturesScreenShotTool(KxView& view, _Slide& slide,
                                                                 const std::vector<Shape*>& pictures, Listener listener)
    : QWidget(&view)
    , m_view(&view)
    , m_presentation(view.presentation())
    , m_slide(slide)
    , m_listener(std::move(listener))
    , m_pictures(pictures)
{
    KPlacingPicturesInfo record;
    readPlacingInfo(*m_pictures.front(), &record);
    m_areWhole = record.fullPicture;
    setObjectName("KxPlacingPicturesScreenShotTool");
    setAttribute(Qt::WA_OpaquePaintEvent);
    setMouseTracking(true);
    m_splitterTimer.setSingleShot(true);
    m_toolbarTimer.setSingleShot(true);
    connect(&m_splitterTimer, &QTimer::timeout, this, &KxPlacingPicturesScreenShotTool::onSplitterTimeOut);
    connect(&m_toolbarTimer, &QTimer::timeout, this, &KxPlacingPicturesScreenShotTool::onShowToolbar);
    connect(&view, &KxView::zoomChanged, this, &KxPlacingPicturesScreenShotTool::followView);
    if (const KSceneEvent* steps = ZenPandoManager::instance()->getSceneEvent())
        connect(steps, &KSceneEvent::transactionUndo, this, &KxPlacingPicturesScreenShotTool::followView);
    // The view has the focus, so the keys meant for this tool arrive there and eventFilter() picks
    // them up.
    view.installEventFilter(this);
    m_presentation.notices().addNotifyFilter(this);
    // Has to come before show(), as it creates m_root, which painting dereferences.
    followView();
    show();
    raise();
    view.setFocus();
    scheduleToolbar();
}

KxPlacingPicturesScreenShotTool::~KxPlacingPicturesScreenShotTool()
{
    // If the view goes while the tool is in use, this gives up the open step and removes the
    // notify filter. After a regular end it does nothing.
    end(false); // with its view
}

// --- the slide below ---

int KxPlacingPicturesScreenShotTool::notify(const ovoNotify& notice)
{
    if (notice.id == NotifyClosing || (notice.id == NotifySlideSelection && m_view && m_view->page() != &m_slide))
        end(false);
    return 1;
}

void KxPlacingPicturesScreenShotTool::followView()
{
    if (!m_view || m_isFinished)
        return;
    // The geometry comes first, since readFrames() scales by width() and the screenshot is
    // rendered for size().
    setGeometry(m_view->pageRectangle().toAlignedRect());
    readFrames();
    refreshScreenshot();
    if (m_toolbar && m_toolbar->isVisible())
        onShowToolbar();
}

void KxPlacingPicturesScreenShotTool::readFrames()
{
    // A page 960 pixels wide for a slide of 720 points gives 4/3, so a picture 180 points wide
    // gets a frame of 240 pixels.
    const double scale = width() / m_slide.size().width(); // pixels of a point
    m_frames.clear();
    for (Shape* picture : m_pictures) {
        const QRectF place = placedRect(*picture);
        m_frames += QRectF(place.topLeft() * scale, place.size() * scale).toRect();
    }
    // m_current and m_hover may point to nodes of the old tree, which divide() replaces below.
    // They are emptied first and the timer is stopped, so that no late move uses them.
    m_splitterTimer.stop();
    m_current = m_hover = {};
    setState(Idle); // a drag ends where its frames are no longer
    m_root = KPlacingSplitNode::divide(m_frames);
}

void KxPlacingPicturesScreenShotTool::refreshScreenshot()
{
    // Rendered in device pixels, to stay sharp on a scaled display. If that fails, the last image
    // stays.
    const QImage image = renderSlideThumbnail(&m_slide, size() * devicePixelRatioF());
    if (!image.isNull())
        m_screenshot = image;
    update();
}

QRect KxPlacingPicturesScreenShotTool::framesBoundingRect() const
{
    return m_root->boundingRect(m_frames);
}

QVariantList KxPlacingPicturesScreenShotTool::borders() const
{
    QVariantList rects;
    for (const KPlacingSplitNode* border : m_root->borders())
        rects.append(border->handle);
    return rects;
}

// --- changes ---

bool KxPlacingPicturesScreenShotTool::ensureUndoTransaction()
{
    // The first real change opens the step and later ones reuse it, so the session is one step,
    // and looking without changing opens none.
    if (m_step)
        return true;
    TransactionTool& tool = m_presentation.transactionTool();
    m_step.emplace(tool, ovrt::kCachedTr("kpomrapicture_translate", "adjust position", "KPomra_AdjustPosition"));
    tool.setEnder([self = QPointer(this)] {
        if (self)
            self->end(false);
    });
    return tool.depth() > 0;
}

// Pictures that are shown whole may be smaller than the frame that they were given.
QRectF KxPlacingPicturesScreenShotTool::placeOf(int frame) const
{
    // A cropped picture fills its frame, so the shape itself tells the place. For whole pictures
    // it comes from m_frames, turned back from pixels into points.
    if (!m_areWhole)
        return placedRect(*m_pictures[frame]);
    const double scale = width() / m_slide.size().width();
    const QRectF pixels(m_frames[frame]);
    return {pixels.topLeft() / scale, pixels.size() / scale};
}

// From now on this is the size and crop that the user wants.
HRESULT KxPlacingPicturesScreenShotTool::applyFrameRect(Shape& picture, const QRectF& frame, Start start)
{
    const auto forget = [&picture] {
        HRESULT code = S_OK;
        for (const PlacingRecord record : {PlacingRecord::Collage, PlacingRecord::SmartMenu}) {
            if (succeeded(code))
                code = KPlacingViewportTags(picture, record).clear();
            if (succeeded(code))
                code = KPlacingRelativeRectTags(picture, record).clear();
        }
        return code;
    };
    // WhatIsSeen clears the tags before the placing, so that it finds no stored crop; UsersCrop
    // leaves them for it. Either way they go after a successful placing.
    HRESULT code = start == Start::WhatIsSeen ? forget() : S_OK;
    if (succeeded(code))
        code = m_areWhole ? placePictureInFrameWhole(picture, frame) : placePictureInFrameCropped(true, picture, frame);
    return failed(code) ? code : forget();
}

// No picture may shrink below what can be grasped.
int KxPlacingPicturesScreenShotTool::clampSplitterDelta(const QPoint& point) const
{
    const KPlacingSplitNode& border = *m_current.border;
    const bool isUpright = border.isUpright();
    const QRect& handle = border.handle;
    // The handle is to be centred on the pointer: for a handle at x 96 that is 6 wide and a
    // pointer at 150, wanted is 150 - 3 - 96 = 51.
    const int wanted =
        isUpright ? point.x() - handle.width() / 2 - handle.x() : point.y() - handle.height() / 2 - handle.y();
    const bool shrinksSecond = wanted > 0;
    int most = std::abs(wanted);
    // Only the half that the border moves into shrinks, so its frames at the border set the limit.
    // With 51 wanted and a frame 90 wide, 40 remain. A frame already below 50 gives 0, and the
    // border stays.
    for (const int frame :
         framesAtBorder(m_frames, shrinksSecond ? *border.second : *border.first, isUpright, shrinksSecond)) {
        const int length = isUpright ? m_frames[frame].width() : m_frames[frame].height();
        most = std::min(most, std::max(0, length - leastFrame));
    }
    return shrinksSecond ? most : -most;
}

void KxPlacingPicturesScreenShotTool::moveSplitter(const QPoint& point)
{
    // Zero returns before ensureUndoTransaction(), so a border that can't move opens no undo step.
    const int distance = m_current.border ? clampSplitterDelta(point) : 0;
    if (distance == 0 || !ensureUndoTransaction())
        return;
    KPlacingSplitNode& border = *m_current.border;
    const double scale = width() / m_slide.size().width();
    for (const bool isAfter : {false, true})
        for (const int frame :
             framesAtBorder(m_frames, isAfter ? *border.second : *border.first, border.isUpright(), isAfter)) {
            // The place is in points and m_frames in pixels, hence the division. The frame moves
            // only on success, so a picture that could not be placed keeps its old one here, too.
            QRectF place = placeOf(frame);
            moveSide(place, border.isUpright(), isAfter, distance / scale);
            if (succeeded(applyFrameRect(*m_pictures[frame], place, Start::WhatIsSeen)))
                moveSide(m_frames[frame], border.isUpright(), isAfter, distance);
        }
    // The cuts stay and only the handles follow. A new tree would leave m_current.border dangling
    // in the middle of a drag.
    m_root->updateHandle(m_frames);
    refreshScreenshot();
}

void KxPlacingPicturesScreenShotTool::swapPictures(int one, int other)
{
    Shape& first = *m_pictures[one];
    Shape& second = *m_pictures[other];
    // Both places are read before anything moves, since afterwards a cropped picture would report
    // its new place.
    const QRectF placeOfFirst = placeOf(one);
    const QRectF placeOfSecond = placeOf(other);
    if (placeOfFirst.isEmpty() || placeOfSecond.isEmpty() || !ensureUndoTransaction())
        return;
    // The stacking order is exchanged first, so that each picture also takes the other's depth. A
    // failure skips the changes after it.
    const HRESULT code = m_presentation.transactionTool().change([&] {
        HRESULT done = exchangeZOrder(first, second);
        if (succeeded(done))
            done = applyFrameRect(first, placeOfSecond, Start::UsersCrop);
        return failed(done) ? done : applyFrameRect(second, placeOfFirst, Start::UsersCrop);
    });
    // An index stands for a place in the collage, so only the pictures change seats; m_frames and
    // the tree stay right.
    if (succeeded(code))
        std::swap(m_pictures[one], m_pictures[other]);
    refreshScreenshot();
}

// --- the mouse ---

KxPlacingPicturesScreenShotTool::Target KxPlacingPicturesScreenShotTool::hitTest(const QPoint& point) const
{
    // Borders come first, as a handle can lie over the edges of the frames beside it.
    if (KPlacingSplitNode* border = m_root->borderAt(point))
        return {-1, border};
    for (int i = 0; i < m_frames.size(); ++i)
        if (m_frames[i].contains(point))
            return {i, nullptr};
    return {};
}

void KxPlacingPicturesScreenShotTool::takeMouse(QMouseEvent& event)
{
    if (event.type() == QEvent::MouseButtonPress)
        mousePressEvent(&event);
    else if (event.type() == QEvent::MouseMove)
        mouseMoveEvent(&event);
    else
        mouseReleaseEvent(&event);
}

void KxPlacingPicturesScreenShotTool::setState(State state)
{
    m_state = state;
    // In a border drag the pointer may leave the handle, so the held border decides and not the
    // hovered one. m_current and m_hover must be up to date before the call.
    const KPlacingSplitNode* border = state == DraggingBorder ? m_current.border : m_hover.border;
    setCursor(state == DraggingPicture ? Qt::ClosedHandCursor
              : border                 ? (border->isUpright() ? Qt::SplitHCursor : Qt::SplitVCursor)
              : m_hover.frame >= 0     ? Qt::PointingHandCursor
                                       : Qt::ArrowCursor);
}

void KxPlacingPicturesScreenShotTool::mousePressEvent(QMouseEvent* event)
{
    if (m_state == DraggingPicture || event->button() == Qt::RightButton)
        return;
    m_pointer = event->pos();
    m_current = hitTest(m_pointer);
    m_isPressedWithoutMove = m_current.frame >= 0;
    if (m_current.frame >= 0) {
        // Frames are in widget pixels, the screenshot in device pixels. At a ratio of 2, a frame
        // of 200 by 120 is copied as 400 by 240 and then scaled to 100 by 60.
        const QRect frame = m_frames[m_current.frame];
        const double ratio = devicePixelRatioF();
        const QImage picture =
            m_screenshot.copy(QRectF(frame.topLeft() * ratio, QSizeF(frame.size()) * ratio).toRect());
        m_dragImage =
            picture.scaled(QSize(thumbnailSide, thumbnailSide), Qt::KeepAspectRatio, Qt::SmoothTransformation);
    }
    setState(m_current.border ? DraggingBorder : m_current.frame >= 0 ? DraggingPicture : Idle);
    update();
}

void KxPlacingPicturesScreenShotTool::mouseMoveEvent(QMouseEvent* event)
{
    m_isPressedWithoutMove = false;
    m_pointer = event->pos();
    if (m_state == DraggingBorder) {
        // Each move starts the wait afresh, so cropping and rendering run when the pointer rests
        // and not for every event.
        m_splitterTimer.start(restMs);
        return;
    }
    const Target target = hitTest(m_pointer);
    const bool isSwapDemo = isTeaching() && m_teaching->step() == KxPlacingPicturesTeaching::SwapDemo;
    if (!(isSwapDemo && target.border))
        m_hover = target;
    setState(m_state);
    update();
}

void KxPlacingPicturesScreenShotTool::onSplitterTimeOut()
{
    m_splitterTimer.stop();
    if (m_state == DraggingBorder)
        moveSplitter(m_pointer);
}

void KxPlacingPicturesScreenShotTool::mouseReleaseEvent(QMouseEvent* event)
{
    // The final move below uses the point of release, so it counts even if the pointer never
    // rested; a pending timeout must not move the border again.
    m_splitterTimer.stop();
    const bool isClick = std::exchange(m_isPressedWithoutMove, false);
    const Target target = hitTest(event->pos());
    // Over a handle the target is a border and its frame is -1, so letting go there swaps nothing.
    // Neither does a click or a return to the picture's own frame.
    if (!isClick && m_state == DraggingPicture && target.frame >= 0 && target.frame != m_current.frame)
        swapPictures(m_current.frame, target.frame);
    else if (!isClick && m_state == DraggingBorder)
        moveSplitter(event->pos());
    m_current = m_hover = {};
    setState(Idle);
    update();
}

void KxPlacingPicturesScreenShotTool::leaveEvent(QEvent*)
{
    if (m_state == Idle && !isTeaching())
        m_hover = {};
    update();
}

// The view keeps the keys.
bool KxPlacingPicturesScreenShotTool::eventFilter(QObject* watched, QEvent* event)
{
    if (watched != m_view || m_isFinished)
        return QWidget::eventFilter(watched, event);
    // The filter runs before the view has handled its own resize, so the page rectangle is read
    // only once control is back in the event loop.
    if (event->type() == QEvent::Resize)
        QTimer::singleShot(0, this, &KxPlacingPicturesScreenShotTool::followView);
    if (event->type() != QEvent::KeyPress)
        return false;
    const int key = static_cast<QKeyEvent*>(event)->key();
    if (key == Qt::Key_Return || key == Qt::Key_Enter)
        onOkClicked();
    else if (key == Qt::Key_Escape)
        onCancelClicked();
    // Every key press is taken, not just Enter and Escape, or the view would act on keys while the
    // tool covers it.
    return true;
}

void KxPlacingPicturesScreenShotTool::paintEvent(QPaintEvent*)
{
    constexpr int veil = 90;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawImage(rect(), m_screenshot);

    QPainterPath rest;
    rest.addRect(rect());
    QPainterPath collage;
    collage.addRect(framesBoundingRect());
    painter.fillPath(rest - collage, QColor(0, 0, 0, veil));

    const bool isDraggingPicture = m_state == DraggingPicture && !m_isPressedWithoutMove;
    for (const int frame : {m_hover.frame, isDraggingPicture ? m_current.frame : -1})
        if (frame >= 0) {
            painter.setPen(QPen(accent, frame == m_hover.frame ? 3 : 1));
            // The inset is half of the 3-pixel pen, which keeps the line inside the frame. No
            // brush is set yet, so the picture is not filled over.
            painter.drawRect(QRectF(m_frames[frame]).adjusted(1.5, 1.5, -1.5, -1.5));
        }
    if (const KPlacingSplitNode* border = m_state == DraggingBorder ? m_current.border : m_hover.border) {
        QRectF grip(QPointF(), border->isUpright() ? QSizeF(6, 32) : QSizeF(32, 6));
        grip.moveCenter(QRectF(border->handle).center());
        painter.setPen(QPen(Qt::white, 1.5));
        painter.setBrush(accent);
        painter.drawRoundedRect(grip, 3, 3);
    }
    if (isDraggingPicture) {
        // Painted last, since the opacity would also apply to whatever followed.
        painter.setOpacity(0.85);
        painter.drawImage(m_pointer - QPoint(m_dragImage.width() / 2, m_dragImage.height() / 2), m_dragImage);
    }
}

// --- bars and the demonstration ---

bool KxPlacingPicturesScreenShotTool::isTeaching() const
{
    return m_teaching && m_teaching->step() != KxPlacingPicturesTeaching::None;
}

void KxPlacingPicturesScreenShotTool::scheduleToolbar()
{
    if (!isTeaching())
        m_toolbarTimer.start(toolbarMs);
}

// Below the pictures, or else as low as there is room.
int KxPlacingPicturesScreenShotTool::barTop(const QWidget& bar) const
{
    // In a widget 540 high with frames that end at 510, a bar of 40 would start at 533 and stick
    // out, so it goes to 540 - 40 - 2 = 498, over the pictures.
    const int top = framesBoundingRect().bottom() + belowFrames;
    return top + bar.height() > height() ? height() - bar.height() - 2 : top;
}

void KxPlacingPicturesScreenShotTool::onShowToolbar()
{
    m_toolbarTimer.stop();
    if (!m_toolbar) {
        m_toolbar = new KxPlacingPicturesScreenShotToolbar(this);
        connect(m_toolbar, &KxPlacingPicturesScreenShotToolbar::cancelClicked, this,
                &KxPlacingPicturesScreenShotTool::onCancelClicked);
        connect(m_toolbar, &KxPlacingPicturesScreenShotToolbar::okClicked, this,
                &KxPlacingPicturesScreenShotTool::onOkClicked);
        connect(m_toolbar, &KxPlacingPicturesScreenShotToolbar::replayClicked, this,
                &KxPlacingPicturesScreenShotTool::onReplayClicked);
    }
    const QRect frames = framesBoundingRect();
    m_toolbar->adjustSize();
    // Lines the bar up with the collage's right edge. Frames at 20 that are 100 wide and a bar of
    // 160 give -40, which becomes 0 below.
    const int left = frames.left() + frames.width() - m_toolbar->sizeHint().width();
    m_toolbar->move(std::max(0, left), barTop(*m_toolbar));
    if (!m_toolbar->isVisible())
        m_toolbar->fadeIn();
}

void KxPlacingPicturesScreenShotTool::showTeachingToolbar(const QString& text)
{
    // A visible bar keeps its text, so it has to be hidden before the next text can be shown.
    if (m_teachingToolbar && m_teachingToolbar->isVisible())
        return;
    if (!m_teachingToolbar) {
        m_teachingToolbar = new KxPlacingPicturesTeachingToolbar(this);
        connect(m_teachingToolbar, &KxPlacingPicturesTeachingToolbar::okClicked, this,
                &KxPlacingPicturesScreenShotTool::onTeachingOkClicked);
    }
    m_teachingToolbar->setText(text);
    m_teachingToolbar->adjustSize();
    const QRect frames = framesBoundingRect();
    m_teachingToolbar->move(frames.left() + (frames.width() - m_teachingToolbar->sizeHint().width()) / 2,
                            barTop(*m_teachingToolbar));
    m_teachingToolbar->fadeIn();
}

void KxPlacingPicturesScreenShotTool::onReplayClicked()
{
    if (!m_teaching)
        m_teaching = new KxPlacingPicturesTeaching(*this);
    if (m_teaching->startSwapDemo() && m_toolbar)
        m_toolbar->hide();
}

void KxPlacingPicturesScreenShotTool::onTeachingOkClicked()
{
    if (!m_teaching)
        return;
    m_current = m_hover = {};
    setState(Idle);
    const bool wasFirst = m_teaching->step() == KxPlacingPicturesTeaching::SwapDemo;
    m_teaching->pause();
    if (m_teachingToolbar)
        m_teachingToolbar->hide();
    // After the swap demonstration comes the one for borders, and the tool waits for the next
    // click. If that can't start, or was the one just confirmed, the teaching ends here.
    if (wasFirst && m_teaching->startBorderDemo())
        return;
    // Both may be the sender.
    m_teaching->deleteLater();
    // Cleared at once and not left to the deletion, as scheduleToolbar() below does nothing while
    // isTeaching() holds.
    m_teaching.clear();
    if (m_teachingToolbar)
        m_teachingToolbar->deleteLater();
    m_teachingToolbar.clear();
    rememberTeaching();
    scheduleToolbar();
    update();
}

// --- the end ---

void KxPlacingPicturesScreenShotTool::onCancelClicked()
{
    end(false);
}

void KxPlacingPicturesScreenShotTool::onOkClicked()
{
    end(true);
}

void KxPlacingPicturesScreenShotTool::end(bool keep)
{
    // Keys, buttons, notices, the ender and the destructor all lead here, and finishing the step
    // may come back through the ender. Only the first call counts.
    if (std::exchange(m_isFinished, true))
        return;
    m_splitterTimer.stop();
    m_toolbarTimer.stop();
    if (m_teaching)
        m_teaching->pause();
    // The listener hears true only if keeping was asked for and the step, if there is one,
    // finished well. Confirming without any change also reports true.
    bool isKept = keep;
    if (m_step) {
        m_step->setSuccess(keep);
        isKept = succeeded(m_step->finish()) && keep;
        m_step.reset();
    }
    m_presentation.notices().removeNotifyFilter(this);
    // Taken out of the member before the call, so that it runs once and is released afterwards.
    if (m_listener)
        std::exchange(m_listener, {})(isKept);
    hide();
    emit quit();
    // A click on a bar or a key event may still be running through this object, so the deletion
    // waits for the event loop.
    deleteLater();
}
