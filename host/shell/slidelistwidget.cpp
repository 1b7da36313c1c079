/*
 * Shows the presentation's pages as one scrolled column of pictures and turns mouse and keys into
 * selections and edits. A position here is an index from 0 into pages(), while slides count from
 * 1. No layout is stored: thumbnail() works it out from the viewport and the scroll bar, and
 * painting, hit tests and dragging share it. A selection of slides goes to the presentation, whose
 * notice reaches notify(), and that sets the scroll range and brings the current slide into sight.
 * Moves, deletions and duplicates run as named steps through editByUser(). With Masters, pages can
 * be chosen but not moved, copied or deleted here.
 */
#include "host/shell/slidelistwidget.h"

#include "host/base/openwork.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/runtime/language.h"
#include "host/shell/contextmenu.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/slideclipboard.h"
#include "host/shell/slideeditor.h"
#include "host/shell/useredit.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"
#include "host/shell/widgets/pagepicture.h"

#include <QElapsedTimer>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QTimer>

namespace
{

constexpr double NumberWidth = 28;
constexpr double Space = 12;
// Keeps the width of a picture above zero even when the viewport is narrower than the numbers and
// the margin.
constexpr double SmallestWidth = 80;
// What one paintEvent() may spend before it puts pictures off. It is checked before each picture,
// so a single slow one can still overrun it.
constexpr int LongestPainting = 30; // ms

QString stepName(const char* text)
{
    return ovrt::kCachedTr("pando_pandouil", text, text);
}

} // namespace

SlideListWidget::SlideListWidget(_Presentation& presentation, Pages pages, QWidget* parent)
    : QAbstractScrollArea(parent)
    , m_presentation(presentation)
    , m_pages(pages)
{
    setFrameShape(QFrame::NoFrame);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setMinimumWidth(int(KQUARXStyle::dpiScaled(130)));
    setFocusPolicy(Qt::StrongFocus);
    // These three let notify(), commit(), undo() and presentationChanged() arrive. The destructor
    // takes each of them back, so the presentation object has to outlive the widget.
    presentation.selection().slideNotices().addNotifyFilter(this);
    presentation.transactionTool().advise(this);
    presentation.addView(this);
}

SlideListWidget::~SlideListWidget()
{
    m_presentation.selection().slideNotices().removeNotifyFilter(this);
    m_presentation.transactionTool().unadvise(this);
    m_presentation.removeView(this);
}

// Built anew at each call, so a position is good only until pages are added, removed or moved.
// Each master is followed by its own layouts: masters with 2 and 1 layouts give five entries, the
// second master at position 3. A closed presentation gives an empty list.
std::vector<SlideBase*> SlideListWidget::pages() const
{
    std::vector<SlideBase*> pages;
    if (m_presentation.isClosed())
        return pages;
    if (m_pages == Slides) {
        for (_Slide* slide : m_presentation.slides().range())
            pages.push_back(slide);
        return pages;
    }
    for (int design = 1; design <= m_presentation.designs().count(); ++design) {
        _Master& master = m_presentation.designs().item(design)->master();
        pages.push_back(&master);
        for (int layout = 1; layout <= master.layoutCount(); ++layout)
            pages.push_back(master.layout(layout));
    }
    return pages;
}

// The width is what numbers and margin leave, and the height follows the shape of the page. At a
// scale of 1, a viewport of 200 leaves 200 - 40 = 160, and a page of 960 x 540 makes that 160 x
// 90. The qMax() below the fraction prevents a division by zero.
QSize SlideListWidget::thumbnailSize() const
{
    const double width = qMax(SmallestWidth, viewport()->width() - KQUARXStyle::dpiScaled(NumberWidth + Space));
    const PageSetup& setup = m_presentation.pageSetup();
    return {int(width), int(width * setup.height() / qMax(1.0f, setup.width()))};
}

SlideBase* SlideListWidget::currentPage() const
{
    const Selection& selection = m_presentation.selection();
    return m_pages == Slides ? static_cast<SlideBase*>(selection.currentSlide()) : selection.masterPage();
}

// Pictures of equal height with one space above each, moved up by the scroll value. With a height
// of 90 and a space of 12, position 2 begins at 12 + 2 * 102 = 216 when nothing is scrolled. The
// position isn't checked against the number of pages.
QRect SlideListWidget::thumbnail(int position) const
{
    const QSize size = thumbnailSize();
    const int space = int(KQUARXStyle::dpiScaled(Space));
    return {QPoint(int(KQUARXStyle::dpiScaled(NumberWidth)),
                   space + position * (size.height() + space) - verticalScrollBar()->value()),
            size};
}

// The rectangles are widened by 100 pixels on both sides, so a click on a slide's number counts as
// one on its picture. The space above and below belongs to none.
int SlideListWidget::positionAt(const QPoint& point) const
{
    const int count = int(pages().size());
    for (int position = 0; position < count; ++position)
        if (thumbnail(position).adjusted(-100, 0, 100, 0).contains(point))
            return position;
    return -1;
}

// A gap is named by the position it lies before, from 0 to the number of pages. The middle of a
// picture divides them: with three slides, a point in the upper half of the second gives 1, one in
// its lower half 2, and anything below the middle of the third 3.
int SlideListWidget::gapAt(const QPoint& point) const
{
    const int count = int(pages().size());
    for (int position = 0; position < count; ++position)
        if (point.y() < thumbnail(position).center().y())
            return position;
    return count;
}

void SlideListWidget::paintEvent(QPaintEvent*)
{
    QPainter painter(viewport());
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillRect(viewport()->rect(),
                     KDrawHelper::getColorFromTheme(QStringLiteral("SlideList"), QStringLiteral("background"),
                                                    QColor(0xf5, 0xf6, 0xf7)));
    const QColor brand = KDrawHelper::getColorFromTheme(
        QStringLiteral("CommonThemePalette"), QStringLiteral("kd-color-line-brand"), QColor(0xd8, 0x4a, 0x1b));
    const QColor ink =
        KDrawHelper::getColorFromTheme(QStringLiteral("SlideList"), QStringLiteral("text"), QColor(0x5f, 0x63, 0x68));

    const std::vector<SlideBase*> all = pages();
    const SlideRange chosen = m_presentation.selection().slides();
    const SlideBase* current = currentPage();
    QElapsedTimer painting;
    painting.start();
    bool isUnfinished = false;
    for (int position = 0; position < int(all.size()); ++position) {
        const QRect place = thumbnail(position);
        if (!place.intersects(viewport()->rect()))
            continue;
        SlideBase* page = all[position];
        // With Masters the range of slides matches no page, so the current page alone is marked.
        const bool isChosen = page == current || std::find(chosen.begin(), chosen.end(), page) != chosen.end();
        // Slides full of photos take a while. Nobody waits for them: the next key goes first.
        if (painting.elapsed() < LongestPainting || isDrawnAtOnce(painter, place, *page)) {
            // Within the time limit any picture is drawn; after it, just those that
            // isDrawnAtOnce() reports as quick. The others stay white for this round.
            drawPage(painter, place, *page);
        } else {
            painter.fillRect(place, Qt::white);
            isUnfinished = true;
        }
        painter.setPen(isChosen ? QPen(brand, KQUARXStyle::dpiScaled(2.5)) : QPen(QColor(0, 0, 0, 50), 1));
        painter.setBrush(Qt::NoBrush);
        painter.drawRoundedRect(QRectF(place).adjusted(-1.5, -1.5, 1.5, 1.5), 3, 3);
        painter.setPen(isChosen ? brand : ink);
        if (m_pages == Slides)
            painter.drawText(QRect(0, place.top(), place.left() - 8, place.height()), Qt::AlignRight | Qt::AlignTop,
                             QString::number(position + 1));
        // The cast holds because pages() returns nothing but slides in this mode.
        const auto* slide = m_pages == Slides ? static_cast<const _Slide*>(page) : nullptr;
        // Hidden slides are covered with half-transparent white. This comes after the picture,
        // which would otherwise paint over it.
        if (slide && slide->transition().hidden == TriTrue)
            painter.fillRect(place, QColor(255, 255, 255, 150));
    }
    if (m_gap >= 0) {
        // The gap after the last page has no picture below it, so its line is measured from the
        // bottom of the one before.
        const int y = m_gap < int(all.size()) ? thumbnail(m_gap).top() : thumbnail(m_gap - 1).bottom() + int(Space);
        painter.fillRect(QRectF(KQUARXStyle::dpiScaled(NumberWidth), y - Space / 2 - 1, thumbnailSize().width(), 2.5),
                         brand);
    }
    // Paints again on a later turn of the event loop, with a fresh time limit, until no white
    // place is left. The timer's function holds the OpenWork object, which therefore lives until
    // the function has run or has been dropped together with the viewport.
    if (isUnfinished)
        QTimer::singleShot(
            0, viewport(),
            [this, work = std::make_shared<OpenWork>(QStringLiteral("pictures of slides"))] { viewport()->update(); });
}

// Positions outside the list are ignored, so callers may pass -1 for a click beside the pictures
// or step past either end with the arrow keys. With Masters the modifiers have no effect, as one
// page is chosen at a time.
void SlideListWidget::select(int position, Qt::KeyboardModifiers modifiers)
{
    const std::vector<SlideBase*> all = pages();
    if (position < 0 || position >= int(all.size()))
        return;
    Selection& selection = m_presentation.selection();
    if (m_pages == Masters) {
        selection.setMasterPage(all[position]);
        viewport()->update();
        return;
    }
    auto* slide = static_cast<_Slide*>(all[position]);
    std::vector<_Slide*> chosen{slide};
    if (modifiers & Qt::ShiftModifier) {
        chosen.clear();
        // Slides may have been deleted since the anchor was set, and it must not point past the
        // end.
        m_anchor = qMin(m_anchor, int(all.size()) - 1);
        const int step = position >= m_anchor ? 1 : -1;
        // Runs from the anchor to the position, both included, in either direction. Anchor 4 and
        // position 2 give 4, 3, 2, and the loop stops on reaching 1.
        for (int i = m_anchor; i != position + step; i += step)
            chosen.push_back(static_cast<_Slide*>(all[size_t(i)]));
    } else if (modifiers & Qt::ControlModifier) {
        // Ctrl adds a slide or takes it out again, but the last one chosen can't be taken out, so
        // the selection doesn't become empty this way.
        chosen = selection.slides().slides();
        const auto known = std::find(chosen.begin(), chosen.end(), slide);
        if (known == chosen.end())
            chosen.push_back(slide);
        else if (chosen.size() > 1)
            chosen.erase(known);
    }
    // Shift leaves the anchor alone, so a second Shift+click spans from the same slide as the
    // first.
    if (!(modifiers & Qt::ShiftModifier))
        m_anchor = position;
    selection.setSlides(SlideRange(std::move(chosen)));
}

void SlideListWidget::mousePressEvent(QMouseEvent* event)
{
    setFocus();
    m_pressed = event->pos();
    const int position = positionAt(event->pos());
    m_mayDrag = position >= 0 && event->button() == Qt::LeftButton;
    const SlideRange chosen = m_presentation.selection().slides();
    const std::vector<SlideBase*> all = pages();
    // Pressing one of several chosen slides may begin a drag of them all.
    const bool isChosen = position >= 0 && chosen.count() > 1 &&
                          std::find(chosen.begin(), chosen.end(), all[size_t(position)]) != chosen.end();
    // A plain press on one of several chosen slides changes nothing yet. If no drag follows,
    // mouseReleaseEvent() narrows the selection to that slide. A right press keeps them all for
    // the context menu.
    if (!isChosen || event->modifiers() != Qt::NoModifier)
        select(position, event->modifiers());
}

void SlideListWidget::mouseMoveEvent(QMouseEvent* event)
{
    // The pointer has to travel a little before a drag begins, or a shaky click would move slides.
    // Once m_gap is set the distance no longer matters, so slides can be brought back to where
    // they started.
    if (m_pages != Slides || !m_mayDrag ||
        (m_gap < 0 && (event->pos() - m_pressed).manhattanLength() < KQUARXStyle::dpiScaled(8)))
        return;
    // Places further up or down come into sight as the pointer leaves the list.
    const int above = qMin(0, event->pos().y());
    const int below = qMax(0, event->pos().y() - viewport()->height());
    // At most one of the two differs from zero. The further outside the pointer is, the further
    // each move scrolls: 15 pixels below the viewport adds 15. The gap is looked up afterwards
    // because scrolling shifts the pictures under the pointer.
    verticalScrollBar()->setValue(verticalScrollBar()->value() + above + below);
    m_gap = gapAt(event->pos());
    viewport()->update();
}

// Both marks of the drag are cleared before anything else, so repaints during the move show no
// line. A release without a drag selects the slide under the pointer, unless a modifier was held,
// since the press has then done its work and Ctrl would be undone.
void SlideListWidget::mouseReleaseEvent(QMouseEvent* event)
{
    const int gap = std::exchange(m_gap, -1);
    const bool wasPressed = std::exchange(m_mayDrag, false);
    viewport()->update();
    if (gap >= 0)
        moveSlides(gap);
    else if (wasPressed && event->modifiers() == Qt::NoModifier)
        select(positionAt(event->pos()), {});
}

// Puts the chosen slides into the gap side by side, in the order they have in the presentation
// rather than the one they were chosen in. Take slides 2 and 4 of five and gap 4: both have an
// index up to 4, so target becomes 4 - 2 = 2, and they end up as numbers 3 and 4.
void SlideListWidget::moveSlides(int gap)
{
    std::vector<_Slide*> moved = m_presentation.selection().slides().slides();
    std::sort(moved.begin(), moved.end(), [](const _Slide* a, const _Slide* b) { return a->index() < b->index(); });
    // The gap counts places before anything moves; slides from above leave it one further up.
    int target = gap;
    for (const _Slide* slide : moved)
        target -= slide->index() <= gap;
    // Slides that already stand in their final places need no step to undo. Dropping slide 2 into
    // gap 1 or gap 2 gives target 1 both times, and its index is 2 already. An empty selection
    // ends here too.
    bool isThere = true;
    for (size_t i = 0; i < moved.size(); ++i)
        isThere = isThere && moved[i]->index() == target + 1 + int(i);
    if (isThere)
        return;
    editByUser(m_presentation, stepName("Move Slide"), [&]() -> HRESULT {
        // All go to the end first, so the remaining slides close up and the numbers counted from
        // target hold. In the example above the order becomes 1 3 5 2 4, then 1 3 2 5 4, then 1 3
        // 2 4 5. Placing them directly would shift slides that are still to be moved.
        for (_Slide* slide : moved)
            if (const HRESULT code = slide->moveTo(m_presentation.slides().count()); failed(code))
                return code;
        for (_Slide* slide : moved)
            if (const HRESULT code = slide->moveTo(++target); failed(code))
                return code;
        return S_OK;
    });
}

void SlideListWidget::keyPressEvent(QKeyEvent* event)
{
    const std::vector<SlideBase*> all = pages();
    const SlideBase* current = currentPage();
    // When the current page isn't in the list this equals its size. Up then leads to the last
    // page, and Down is ignored by select().
    const int position = int(std::find(all.begin(), all.end(), current) - all.begin());
    if (event->matches(QKeySequence::Copy) || event->matches(QKeySequence::Cut)) {
        // Cutting deletes only after the copy has succeeded, so a failed copy loses no slides.
        if (copySlides() && event->matches(QKeySequence::Cut))
            removeSlides();
        return;
    }
    if (event->matches(QKeySequence::Paste)) {
        // Whoever chooses a slide here and pastes may bring shapes for it, too.
        if (const KMainWindow* window = kxApp->findRelativeMainWindowX(this); window && window->getActiveView())
            window->getActiveView()->editor().paste();
        return;
    }
    if (event->matches(QKeySequence::SelectAll)) {
        // The first call sets the anchor to 0, and the second extends from there to the end.
        select(0, {});
        select(int(all.size()) - 1, Qt::ShiftModifier);
        return;
    }
    switch (event->key()) {
    case Qt::Key_Escape:
        // Drops a drag in progress. With both marks cleared, the release that follows neither
        // moves nor selects anything.
        m_gap = -1;
        m_mayDrag = false;
        viewport()->update();
        return;
    case Qt::Key_Up:
    case Qt::Key_PageUp:
        // Only Shift is passed on, so Ctrl with an arrow key moves the selection instead of
        // toggling a slide.
        return select(position - 1, event->modifiers() & Qt::ShiftModifier);
    case Qt::Key_Down:
    case Qt::Key_PageDown:
        return select(position + 1, event->modifiers() & Qt::ShiftModifier);
    case Qt::Key_Home:
        return select(0, event->modifiers() & Qt::ShiftModifier);
    case Qt::Key_End:
        return select(int(all.size()) - 1, event->modifiers() & Qt::ShiftModifier);
    case Qt::Key_Delete:
    case Qt::Key_Backspace:
        removeSlides();
        return;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        addSlide();
        return;
    default:
        QAbstractScrollArea::keyPressEvent(event);
    }
}

bool SlideListWidget::addSlide()
{
    const OvoCommandId command = kxApp->findOvoCmd(0, QStringLiteral("NewSlide"));
    return m_pages == Slides && kxApp->actionTarget()->execute(command.id, command.parameter, {}, nullptr) == S_OK;
}

bool SlideListWidget::removeSlides()
{
    if (m_pages != Slides)
        return false;
    return editByUser(m_presentation, stepName("Delete Slide"),
                      [this] { return m_presentation.selection().slides().remove(); });
}

bool SlideListWidget::duplicateSlides()
{
    // The copies are one step, and the last of them is selected. A failed copy ends the loop with
    // an error, and an empty selection gives S_FALSE, so both make editByUser() return false.
    return m_pages == Slides && editByUser(m_presentation, stepName("Duplicate Slide"), [this]() -> HRESULT {
               _Slide* last = nullptr;
               for (_Slide* slide : m_presentation.selection().slides())
                   if (last = slide->duplicate(); !last)
                       return E_FAIL;
               return last ? last->select() : S_FALSE;
           });
}

bool SlideListWidget::copySlides()
{
    return m_pages == Slides && clipboard::copy(m_presentation.selection().slides()) == S_OK;
}

void SlideListWidget::contextMenuEvent(QContextMenuEvent* event)
{
    if (m_pages == Slides)
        showContextMenu(*this, event->globalPos());
}

void SlideListWidget::resizeEvent(QResizeEvent* event)
{
    QAbstractScrollArea::resizeEvent(event);
    refresh();
}

// To be called whenever the number of pages or the size of the viewport changes, since both decide
// the height of the column. Ten slides with a step of 102 and a space of 12 need 1032 pixels; a
// viewport of 600 then scrolls up to 432. One single step is half a slide.
void SlideListWidget::refresh()
{
    const int step = thumbnailSize().height() + int(KQUARXStyle::dpiScaled(Space));
    const int height = int(pages().size()) * step + int(KQUARXStyle::dpiScaled(Space));
    verticalScrollBar()->setRange(0, qMax(0, height - viewport()->height()));
    verticalScrollBar()->setPageStep(viewport()->height());
    verticalScrollBar()->setSingleStep(step / 2);
    viewport()->update();
}

// Scrolls no further than needed to bring the whole picture and a space beside it into view, and
// not at all when it is visible already.
void SlideListWidget::showCurrent()
{
    const _Slide* current = m_presentation.selection().currentSlide();
    if (m_pages != Slides || !current)
        return;
    const QRect place = thumbnail(current->index() - 1);
    const int space = int(KQUARXStyle::dpiScaled(Space));
    if (place.top() < 0)
        verticalScrollBar()->setValue(verticalScrollBar()->value() + place.top() - space);
    else if (place.bottom() > viewport()->height())
        verticalScrollBar()->setValue(verticalScrollBar()->value() + place.bottom() - viewport()->height() + space);
}

int SlideListWidget::notify(const ovoNotify&)
{
    const SlideRange chosen = m_presentation.selection().slides();
    // The anchor follows a slide chosen elsewhere, so Shift in this list extends from it. With
    // several chosen it stays where select() left it.
    if (chosen.count() == 1) // wherever it was chosen
        m_anchor = chosen.item(1)->index() - 1;
    // The range must be set first: the scroll bar would cut off a value for a slide that was just
    // added at the end.
    refresh();
    showCurrent();
    return 1;
}

void SlideListWidget::commit(const QString&)
{
    // The step may have added or removed pages. The list isn't scrolled to the current slide from
    // here.
    refresh();
}

void SlideListWidget::undo(int)
{
    refresh();
}
