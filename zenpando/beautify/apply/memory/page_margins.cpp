/*
 * Carries the contents of a slide from the title margins of one look to those of the next. The
 * object is built while the slide still has its former look, and keeps the title's sides, a role
 * for each shape by id and the places of wordless drawings. Once the next look is laid on, widen()
 * reads the sides again, measures the shapes into a list of items and works out from their gaps
 * and columns how far each one goes. Each attempt runs in a transaction and is measured afresh; if
 * the result fails the checks, the next, more modest one is tried.
 */
#include "zenpando/beautify/apply/memory/page_margins.h"

#include "zenpando/beautify/apply/memory/grounds/backdrops.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/titleindeck.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/heaps.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/visible_cards.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <limits>

using namespace BEAUTIFYDOCUMENT;

// Must run before the look changes, since widen() compares what is stored here with the layout it
// finds later. On a panel m_former stays empty, and widen() then does nothing.
PageMargins::PageMargins(_Slide& slide)
    : m_former(standsOnPanel(slide) ? std::nullopt : sidesOf(slide)) // words are missed on a panel, not beside it
{
    // A title may share the width with another place of the layout. With title words from 60 to
    // 400 and a place whose frame goes from 430 to 900 with a right margin of 7, the room ends at
    // 893. Each hit moves the limit, so a further place has to begin beyond the new one.
    if (m_former && slide.layout())
        for (const Shape* place : slide.layout()->shapes().range()) // beside a narrow title
            if (place->isPlaceholder() && place->left() >= m_former->to &&
                !placeholder::isHeaderOrFooter(PlaceholderKind(place->placeholderKind())))
                m_former->to = place->frame().right() - place->textFrame().marginRight();
    LikeShapes likes;
    // Filled on first use, so the drawn logos are searched for at most once, and not at all while
    // no shape stands in a corner.
    std::optional<QSet<int>> ofLogos; // few slides have something else in a corner
    const auto isPartOfLogo = [&](const drawing::AbstractShape* leaf) {
        if (!ofLogos)
            ofLogos = partsOfDrawnLogos(slide);
        return ofLogos->contains(leaf->id());
    };
    for (Shape* shape : slide.shapes().range()) {
        const auto isLogoInCorner = [&] {
            return isInCorner(shape->frame(), slide.size(), 0) &&
                   std::ranges::any_of(collectRangeShapes(ShapeRange({shape}), Collect::Leaves), isPartOfLogo);
        };
        // The cheap tests come first: leaves are collected only for a shape in a corner, and like
        // shapes are counted only for one that passes as a logo. What is found here is never moved
        // by widen().
        const bool isFixed = placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())) ||
                             isLogoInCorner() || (isLogo(*shape) && likes.countFor(*shape).slides > 0);
        if (shape->isTitle())
            m_title = shape->id();
        // Kept by id and not by pointer, because the shapes are looked up again after the look has
        // changed. A shape that is missing here later counts as brought by the new look.
        m_roles.insert(shape->id(), isFixed ? Fixed : shape->isPlaceholder() ? InPlace : Free);
        // Remembers where drawings stood, so that roomOfMark() can still tell the place of one
        // that has since gone from the slide.
        if (isShown(*shape) && !shape->isPlaceholder() && !shape->drawing().hasText())
            m_wordless.insert(shape->id(), seenRect(*shape));
    }
}

// Climbs from the slide's own parent to the parents of that one and takes the first title place it
// meets; none is found if no page on the way has one. The sides are those of the words, so the
// inner margins of the text frame are taken off.
std::optional<PageMargins::Span> PageMargins::sidesOf(_Slide& slide)
{
    for (SlideBase* page = slide.parentPage(); page; page = page->parentPage())
        if (const Shape* title = titlePlaceholderOf(page->shapes())) {
            // On a slide 960 wide whose layout is 1280 wide the scale is 0.75, and words that
            // begin at 110 there begin at 82.5 here.
            const double scale = slide.size().width() / page->size().width(); // a look may come on larger pages
            return Span{scale * (title->frame().left() + title->textFrame().marginLeft()),
                        scale * (title->frame().right() - title->textFrame().marginRight())};
        }
    return {};
}

// Some looks are laid on a slide that has no placeholders meanwhile.
const Shape* PageMargins::titleOn(_Slide& slide) const
{
    // A real placeholder goes before the remembered id, which still finds the shape that was the
    // title when the object was built.
    const Shape* title = titlePlaceholderOf(slide.shapes());
    return title ? title : slide.shapes().findById(m_title);
}

// Finds the strip that a small drawing before the title has left empty. With words that begin at
// 100 and are 30 high, a mark from 60 to 85 and 25 tall has a gap of 15, less than 30, and a size
// below 60, so the room goes from 60 to 100.
std::optional<PageMargins::Span> PageMargins::roomOfMark(_Slide& slide) const
{
    constexpr double largest = 2, widestGap = 1; // in heights of the title's words
    const Shape* title = titleOn(slide);
    if (!title || title->rotation() != 0)
        return {};
    const QRectF words = shapeWordBounds(*title);
    const auto isLevel = [&](const QRectF& one) {
        return one.top() < words.center().y() && one.bottom() > words.center().y();
    };
    const auto staysBefore = [&](Shape* shape) { // such as a number that the mark stood behind
        const QRectF seen = seenRect(*shape);
        return shape != title && isShown(*shape) && isLevel(seen) && seen.center().x() < words.left();
    };
    // Any shown shape level with the title whose middle is left of the words still needs that
    // strip, so there is no room to give away.
    if (std::ranges::any_of(slide.shapes().range(), staysBefore))
        return {};
    // Begins with no length, and only a fitting mark makes it longer; that is how the last line
    // tells that none was found.
    Span room{words.left(), words.left()};
    for (auto one = m_wordless.begin(); one != m_wordless.end(); ++one) {
        const double gap = words.left() - one->right();
        const bool isBefore = gap >= 0 && gap < widestGap * words.height() && isLevel(*one);
        const bool isSmall = std::max(one->width(), one->height()) < largest * words.height();
        // A mark that is still on the slide keeps its place; only an id that can no longer be
        // found frees it.
        if (isBefore && isSmall && !slide.shapes().findById(one.key()))
            room.from = std::min(room.from, one->left());
    }
    return room.length() > 0 ? std::optional(room) : std::nullopt;
}

// Measures the slide as it is now. It is called once before the moves and again after each
// attempt, and takes the shapes in the slide's order both times, so that the two lists can be
// compared.
std::vector<PageMargins::Item> PageMargins::itemsOn(_Slide& slide) const
{
    std::vector<Item> items;
    const Shape* title = titleOn(slide);
    for (Shape* shape : slide.shapes().range()) {
        const auto known = m_roles.find(shape->id());
        // A shape that was not there at first counts only if it has the tag of a kept logo, and is
        // then Fixed.
        if (!isShown(*shape) || (known == m_roles.end() && !shape->tags().contains(theme_color::keptLogoTag)))
            continue; // art of the new look
        const QRectF seen = isPlainTextShape(shape) ? shapeWordBounds(*shape) : seenRect(*shape);
        // Whatever comes within 1 of a side of the page is taken to run off it on purpose, and
        // becomes Fixed below even if it had another role.
        const bool runsOffPage = seen.left() < 1 || seen.right() > slide.size().width() - 1;
        const bool isText = isPlainTextShape(shape);
        // A text without any words may have null bounds and would only disturb the gaps and
        // columns. The test for an unknown shape stands first in the role's condition, so the end
        // iterator is never read.
        if (!seen.isNull())
            items.push_back({shape, seen, known == m_roles.end() || runsOffPage ? Fixed : *known, isText,
                             isText ? leftOf(*shape) : seen.left(), shape->frame().right(), shape == title});
    }
    beginWithDrawings(items);
    // A second pass, since whether an item can stretch depends on the bounds of all the others.
    // The list must not grow from here on, as later code finds items by their address in it.
    for (Item& item : items)
        item.isElastic = isElastic(item, items);
    return items;
}

// The parts of a drawing begin where all of it does.
void PageMargins::beginWithDrawings(std::vector<Item>& items)
{
    constexpr double near = 4; // points
    // Pointers into the list, so that the common start is written to the items themselves. The
    // loop ends because each heap is taken out of these parts.
    std::vector<Item*> parts;
    for (Item& item : items)
        if (!item.isText && item.role != Fixed)
            parts.push_back(&item);
    while (!parts.empty()) {
        // Parts up to 4 points apart belong together. Two that begin at 100 and 130 both get the
        // start 100, while their seen bounds stay their own.
        const std::vector<Item*> drawing = takeHeap(parts, parts.begin(), [](const Item* one, const Item* other) {
            return other->seen.intersects(one->seen.adjusted(-near, -near, near, near));
        });
        const double start = (*std::ranges::min_element(drawing, {}, &Item::start))->start;
        for (Item* part : drawing)
            part->start = start;
    }
}

// Texts in their places or in line with the title, and what fills the width, unless something is drawn on them.
bool PageMargins::isElastic(const Item& item, const std::vector<Item>& items) const
{
    constexpr double nearlyAll = 0.85, some = 0.3, inLine = 2; // of the width; points
    constexpr double nearPlace = 0.03;                         // of the width: a title that was typed into a box
    Shape& shape = *item.shape;
    const bool isText = isPlainTextShape(&shape);
    // Centred words may be short in a wide box, so their own width is what counts: 200 points of
    // words in a box of 800 don't fill a room of 850, though the box would.
    const bool hasCentredWords =
        isText && !item.isTitle && shape.textFrame().textRange().paragraphFormat().alignment() == AlignCenter;
    const double width = hasCentredWords ? item.seen.width() : shape.width();
    const bool fillsWidth = width > nearlyAll * m_former->length();
    // It goes along below columns.
    const bool isBar = item.role == Free && shape.drawing().hasText() && visible::isBox(shape) &&
                       shape.fill().kind() != drawing::FillType::Picture; // which would be stretched
    const bool isLeftTitle = item.isTitle && shape.textFrame().textRange().paragraphFormat().alignment() == AlignLeft;
    // In a room of 800 a title aligned to the left may begin up to 24 away from the margin, any
    // other text less than 2, and that one must also be wider than 240.
    const bool isInLine =
        isText && !hasCentredWords && (item.isTitle || shape.width() > some * m_former->length()) &&
        std::abs(item.start - m_former->from) < (isLeftTitle ? nearPlace * m_former->length() : inLine);
    const bool isLabel =
        hasCentredWords && shape.width() < some * m_former->length(); // below a sign, as one of several
    // Three questions in turn: may it be changed at all, is it of a kind that can get wider, and
    // has it a reason to. What fails and isn't Fixed is rigid, and is only shifted as it is.
    if (item.role == Fixed || shape.rotation() != 0 ||
        !(isText || isBar || shape.table() || shape.hasChart() == TriTrue) ||
        !((isText && item.role == InPlace && !isLabel) || isInLine || fillsWidth))
        return false;
    // Stretching would pull a text away from what is drawn on it, so a single overlap makes it
    // rigid, even one with a Fixed item. A title is excepted.
    return item.isTitle || std::ranges::none_of(items, [&](const Item& other) {
               return other.shape != &shape && other.seen.intersects(item.seen);
           });
}

// Where nothing stands that keeps its form.
PageMargins::Span PageMargins::widestGap(const std::vector<Item>& items) const
{
    // The empty span at the right margin closes the last gap. In a room from 100 to 900 with
    // things at 300 to 500 and 450 to 600, the gaps are 200 and 300 long, and the result is 600 to
    // 900. With nothing rigid it is the whole room.
    std::vector<Span> taken{{m_former->to, m_former->to}};
    for (const Item& item : items)
        if (isRigid(item))
            taken.push_back({item.seen.left(), item.seen.right()});
    std::ranges::sort(taken, {}, &Span::from);
    Span widest{m_former->from, m_former->from};
    double end = m_former->from;
    for (const Span& one : taken) {
        if (one.from - end > widest.length())
            widest = {end, one.from};
        // The furthest end so far, not that of the last thing, since a wide one may reach beyond
        // those that begin after it.
        end = std::max(end, one.to);
    }
    return widest;
}

// A text in its place, and what stands at the other margin. Wide words leave little between them.
bool PageMargins::partsTextFromMargin(const Span& gap, const std::vector<Item>& items) const
{
    // A gap that begins at the left margin has nothing before it that could be parted from the
    // other side.
    if (gap.length() < closeTogether || gap.from <= m_former->from)
        return false;
    bool isAtMargin = false;
    for (const Item& item : items) {
        if (!isRigid(item))
            continue;
        const bool isBefore = item.seen.right() <= gap.from;
        // One rigid thing before the gap that isn't a filled place is enough to say no.
        if (isBefore && !(item.role == InPlace && item.shape->drawing().hasText()))
            return false;
        isAtMargin |= !isBefore && item.seen.right() > m_former->to - nearlyInLine;
    }
    return isAtMargin;
}

// A picture above or below the words, which have the other margin.
bool PageMargins::isAloneAtRight(const Item& item, const std::vector<Item>& items) const
{
    constexpr double some = 0.3; // of the width
    const auto holds = [&](const Item& other) {
        const bool isLevel = other.seen.top() < item.seen.bottom() && other.seen.bottom() > item.seen.top();
        const bool isInPlace = other.role == InPlace && other.shape->drawing().hasText();
        // Compared by address, so the item has to be an element of the list and not a copy. A
        // filled place may stand above or below, but not level with it.
        return &other != &item && other.role != Fixed && (isLevel || !isInPlace);
    };
    return !item.isText && item.role == Free && item.seen.right() > m_former->to - nearlyInLine &&
           item.seen.left() > m_former->from + some * m_former->length() && std::ranges::none_of(items, holds);
}

// That begins where the title does, and goes on beside something.
bool PageMargins::hasTextBeside(const std::vector<Item>& items) const
{
    constexpr double some = 0.3; // of the width
    const auto isLevel = [](const Item& one, const Item& other) {
        return isRigid(other) && one.seen.top() < other.seen.bottom() && one.seen.bottom() > other.seen.top();
    };
    // Bounds of all rigid things that aren't texts. A free text wholly inside them is taken for a
    // label in the drawing and not for text beside it.
    QRectF drawing;
    for (const Item& item : items)
        if (isRigid(item) && !item.isText)
            drawing |= item.seen;
    // Grown only up and down, by 24 points: a caption stands above or below its thing, whereas one
    // standing beside it is just what is looked for.
    const auto isCaptionOf = [](const Item& text, const Item& thing) {
        return text.isText && !thing.isText && thing.role != Fixed &&
               thing.seen.intersects(text.seen.adjusted(0, -closeTogether, 0, closeTogether));
    };
    return std::ranges::any_of(items, [&](const Item& text) {
        const bool isAtMargin = text.isText && text.start < m_former->from + clearlyAside &&
                                text.shape->width() > some * m_former->length();
        if (text.isTitle || text.role == Fixed || (text.role == Free && drawing.contains(text.seen)))
            return false;
        // A rigid text in its place counts at once, without any neighbour; the others need
        // something rigid level with them and must not be captions.
        if (text.role == InPlace && isRigid(text) && text.shape->drawing().hasText())
            return true;
        return (text.isElastic || isAtMargin) &&
               std::ranges::any_of(items, [&](const Item& other) { return &other != &text && isLevel(text, other); }) &&
               std::ranges::none_of(items, [&](const Item& other) { return isCaptionOf(text, other); });
    });
}

// What keeps its form, parted where a gap goes all the way down.
std::vector<PageMargins::Span> PageMargins::columnsOf(const std::vector<Item>& items)
{
    // Spans of 100 to 200, 215 to 300 and 340 to 400 give two columns, 100 to 300 and 340 to 400,
    // because the first gap is 15 and the second 40 against a limit of 24. The result is sorted
    // from left to right.
    std::vector<Span> things, columns;
    for (const Item& item : items)
        if (isRigid(item))
            things.push_back({item.seen.left(), item.seen.right()});
    std::ranges::sort(things, {}, &Span::from);
    for (const Span& one : things)
        if (columns.empty() || one.from - columns.back().to >= closeTogether)
            columns.push_back(one);
        else
            columns.back().to = std::max(columns.back().to, one.to);
    return columns;
}

// With one gap between all.
bool PageMargins::isEvenRow(const std::vector<Span>& columns)
{
    constexpr double nearly = 0.75;
    constexpr size_t fewest = 3;
    double least = std::numeric_limits<double>::max(), most = 0;
    for (size_t next = 1; next < columns.size(); ++next) {
        const double gap = columns[next].from - columns[next - 1].to;
        least = std::min(least, gap);
        most = std::max(most, gap);
    }
    // Gaps of 40 and 50 are even, as 40 is more than 37.5, while 30 and 50 are not. The count of
    // columns also turns down an empty list, for which the least gap was never set.
    return columns.size() >= fewest && least > nearly * most;
}

// Of three columns the items get 0, 0.5 and 1. There must be at least two columns, or it would
// divide by zero; both callers ask only for rows of three or more.
double PageMargins::shareBefore(const Item& item, const std::vector<Span>& columns)
{
    const auto isBefore = [&](const Span& column) { return column.to < item.seen.left(); };
    return double(std::ranges::count_if(columns, isBefore)) / double(columns.size() - 1);
}

// Words at the right that begin in line, and end where they happen to.
bool PageMargins::endsRagged(const std::vector<Item>& items)
{
    // Looks at the rigid item that reaches furthest right, since its edge is the one that would be
    // taken for the edge of the figure.
    const Item* last = nullptr;
    for (const Item& item : items)
        if (isRigid(item) && (!last || item.seen.right() > last->seen.right()))
            last = &item;
    return last && last->isText && last->shape->textFrame().textRange().paragraphFormat().alignment() == AlignLeft;
}

// A figure that filled the former room, or its middle, takes the middle of the new one, and a row of such as are alike
// fills that, too. What has the middle of the page keeps it, unless it begins where its title does, and all else stays
// at its side, as does what begins there and ends in ragged lines.
std::vector<double> PageMargins::waysInto(const Span& room, const std::vector<Item>& items) const
{
    constexpr double little = 0.15; // of the room
    constexpr double alike = 0.5;   // of the widest column
    constexpr size_t row = 3;       // two would only be torn apart
    constexpr double near = 0.03;   // of the page's width
    // One way for each item at the same index, negative to the left. Elastic and Fixed ones keep
    // 0.
    std::vector<double> ways(items.size());
    const std::vector<Span> columns = columnsOf(items);
    // Also guards front() and back() below, and the first item that is asked for the page.
    if (columns.empty())
        return ways;
    const Span figure{columns.front().from, columns.back().to};
    // What sticks out of the former room counts as having no distance to that side, not a negative
    // one.
    const double before = std::max(0.0, figure.from - m_former->from), behind = std::max(0.0, m_former->to - figure.to);
    const auto [narrowest, widest] = std::ranges::minmax(columns, {}, &Span::length);
    const bool isRow = before + behind < little * m_former->length() && columns.size() >= row &&
                       narrowest.length() > alike * widest.length();
    const bool isLed = before < clearlyAside && std::ranges::any_of(items, &Item::isTitle);
    const bool isAtLeft = isLed && endsRagged(items);
    const bool isInMiddle = !isRow && !isAtLeft && std::abs(before - behind) < little * m_former->length();
    // Each way keeps the distance that the figure had to that side. For a former room of 200 to
    // 900, a new one of 60 to 900 and a figure of 200 to 880, toLeft is -140, toRight 0 and
    // toMiddle -60.
    const double toLeft = room.from + before - figure.from, toRight = room.to - behind - figure.to;
    const double toMiddle = (room.from + room.to - figure.from - figure.to) / 2;
    const double page = items.front().shape->page().size().width();
    const bool isOnMiddle = !isRow && !isLed && std::abs(figure.from + figure.to - page) / 2 < near * page;
    // The first case that holds decides, so the middle goes before the sides. The limit of 0 keeps
    // the figure from ever going to the right.
    const double way = std::min(0.0, isInMiddle                             ? toMiddle
                                     : isOnMiddle                           ? 0
                                     : isRow || isAtLeft || before < behind ? toLeft
                                                                            : toRight);
    // What the last column needs beyond the first to keep its distance at the right. With a way of
    // -140 and 0 for toRight, three columns go by -140, -70 and 0.
    const double more = isRow ? std::max(0.0, toRight - way) : 0;
    for (size_t i = 0; i < items.size(); ++i)
        if (isRigid(items[i]))
            ways[i] = isRow ? way + more * shareBefore(items[i], columns) : way;
    return ways;
}

// Things that can't go out each by themselves go as one figure: with a title that leads them to its place, and else to
// the middle, if they fill the former room. They are off it only because of what stood beside them.
HRESULT PageMargins::moveTogether(_Slide& slide, const std::vector<Item>& items, double margin) const
{
    constexpr double nearlyAll = 0.85; // of the room
    constexpr double seen = 0.02;      // of the page's width
    QRectF all;
    const Item* title = nullptr;
    for (const Item& item : items) {
        if (item.role != Fixed)
            all |= item.seen;
        if (item.isTitle && item.role == InPlace)
            title = &item;
    }
    // The title leads only if nothing begins more than 12 points left of its words or stands more
    // than 12 above it; otherwise the title would be drawn along by something else.
    const bool isLed = title && !isCentredTitle(*title) && all.left() > title->start - nearlyInLine &&
                       all.top() > title->seen.top() - nearlyInLine;
    // Limited by the margin: a figure from 200 to 900 on a page of 960 is 70 off the middle and
    // has 140 up to a margin of 60, so it goes by 70.
    const double toMiddle = std::min(all.center().x() - slide.size().width() / 2, all.left() - margin);
    const double way = isLed ? title->start - margin : toMiddle;
    // S_FALSE is a success code, so a caller that wants to know whether anything has moved must
    // compare with S_OK.
    if ((title && !isLed) || (!title && all.width() < nearlyAll * m_former->length()) ||
        way < seen * slide.size().width())
        return S_FALSE;
    // One shift for everything keeps the distances within the figure, but it may now cover
    // something Fixed. That is why the slide is measured again, and a failure code makes the whole
    // step fail.
    return slide.presentation().transactionTool().change([&] {
        for (const Item& item : items)
            if (item.role != Fixed)
                if (const HRESULT code = item.shape->setFrame(item.shape->frame().translated(-way, 0)); failed(code))
                    return code;
        const std::vector<Item> now = itemsOn(slide);
        return now.size() == items.size() && !coverOthers(now, items) ? S_OK : E_FAIL;
    });
}

// Meant for one call after the look has changed, since it may alter m_former. Until goOut() or
// moveTogether() is reached the slide is only read, so the early returns leave it as it is.
void PageMargins::widen(_Slide& slide)
{
    constexpr double least = 0.05, leastBelowTitle = 0.02, clearGap = 0.08, beyond = 0.05,
                     offMiddle = 0.03; // of the page's width
    constexpr double tallest = 2;      // heights of the title
    std::optional<Span> look = sidesOf(slide);
    if (!m_former || m_former->length() <= 0 || !look ||
        page_shares::hasPageOfItsOwn(slide)) // a photo, on which words stand where they can be read
        return;
    const Shape* title = titleOn(slide);
    // The title already begins at the new margin, and what is below it has stayed behind. Even a
    // small step shows then, so 2% of the page is enough instead of 5%: 19.2 rather than 48 on a
    // page of 960.
    const bool hasTitleGone = title && std::abs(title->left() + title->textFrame().marginLeft() - look->from) < 1 &&
                              title->textFrame().textRange().paragraphFormat().alignment() == AlignLeft;
    // The layouts differ too little to matter, so only a mark that has gone from before the title
    // can still give room.
    if (m_former->from - look->from < (hasTitleGone ? leastBelowTitle : least) * slide.size().width()) {
        const std::optional<Span> mark = roomOfMark(slide);
        if (!mark || mark->to <= look->from || mark->to >= m_former->to)
            return;
        // From here on the title's words are the former margin and the place of the mark is the
        // new one, though never left of the look's own. Both checks above keep the step to the
        // left and the former room longer than zero.
        m_former->from = mark->to;
        look->from = std::max(look->from, mark->from);
    }
    // As far as it has room there.
    const auto toLeft = [&](double x) { return std::clamp(x - look->from, 0.0, m_former->from - look->from); };
    // How far an edge at x may go out, at most by what the room has gained. With margins of 200
    // before and 60 now, toLeft gives 140 for 200 and 40 for 100. std::clamp needs an upper limit
    // that isn't below the lower one, hence the maximum for a look that ends earlier at the right.
    const auto toRight = [&](double x) {
        return std::clamp(look->to - x, 0.0, std::max(0.0, look->to - m_former->to));
    };
    const std::vector<Item> items = itemsOn(slide);
    if (isTakenByLogo(items))
        return;
    const bool isCentred = std::ranges::any_of(items, isCentredTitle);
    const auto fromMiddle = [&](const Span& span) { return std::abs(span.from + span.to - slide.size().width()) / 2; };
    if (isCentred && fromMiddle({look->from, std::max(look->to, m_former->to)}) > fromMiddle(*m_former))
        return; // a centred title stays in the middle of the page
    const auto isAtMargin = [&](const Item& item) {
        return item.seen.left() > m_former->from - beyond * slide.size().width();
    };
    const auto isNoMargin = [&](const Item& item) { // but a title that stands elsewhere, or beside its text
        constexpr double column = 0.2;              // of the page's width
        // A place or a broad text that ends left of the former margin shows that the slide never
        // kept to it, so there is nothing to take back.
        const bool isText = item.role == InPlace || (item.isText && item.seen.width() > column * slide.size().width());
        return item.isTitle ? !isAtMargin(item) : isText && item.seen.right() < m_former->from;
    };
    if (std::ranges::any_of(items, isNoMargin))
        return;
    const auto isCaption = [&](const Item& title) { // with its picture it has the middle of the page
        return title.isTitle && std::abs(title.start - m_former->from) < nearlyInLine &&
               std::ranges::any_of(items, [&](const Item& other) {
                   return isRigid(other) && !other.isText && other.seen.bottom() < title.seen.center().y() &&
                          other.seen.left() < title.seen.right() && other.seen.right() > title.seen.left();
               });
    };
    if (fromMiddle(*m_former) < offMiddle * slide.size().width() && std::ranges::any_of(items, isCaption))
        return;
    // Without anything elastic no text would take up the difference between the shifts, so the
    // whole can only go as one.
    if (std::ranges::none_of(items, &Item::isElastic))
        return void(moveTogether(slide, items, look->from));
    // The smallest step that any rigid thing can make decides for all of them. If one has 140 to
    // the margin and another 40, both go by 40 and keep their distance. The page's width stands
    // for no limit yet.
    double left = slide.size().width(), right = left; // what keeps its form goes all by the same way
    for (const Item& item : items)
        if (isRigid(item)) {
            left = std::min(left, toLeft(item.seen.left()));
            right = std::min(right, toRight(item.seen.right()));
        }
    const Span widest = widestGap(items);
    const double middle = slide.size().width() / 2;
    const bool isOnMiddle = isCentred && fromMiddle(*m_former) < offMiddle * slide.size().width();
    // Something across the middle below a centred title belongs there with it, and must not be
    // sent to one side of a gap.
    const bool isBelowTitle = isOnMiddle && std::ranges::any_of(items, [&](const Item& item) {
                                  return isRigid(item) && item.seen.left() < middle && item.seen.right() > middle;
                              });
    const bool hasGap =
        !isBelowTitle && (widest.length() > clearGap * slide.size().width() || partsTextFromMargin(widest, items));
    // Without a real gap the whole former room takes its part, so the stretch is spread evenly
    // over it. Either way the length is above zero, which stretched() divides by.
    const Span gap = hasGap ? widest : *m_former;
    const std::vector<Span> columns = columnsOf(items);
    const bool isRow = hasGap && isEvenRow(columns) && gap.from >= columns.front().to && gap.to <= columns.back().from;
    const Span room{look->from, std::max(look->to, m_former->to)};
    const std::vector<double> ways = waysInto(room, items);
    // Both sums are twice a middle, hence the 2. For 200 to 900 before and 60 to 900 now, on a
    // page of 960, the difference is 140 against 57.6, so the former margin was broad.
    const bool hadBroadMargin =
        m_former->from + m_former->to - room.from - room.to > 2 * offMiddle * slide.size().width();
    const bool isFigure = hadBroadMargin && !isCentred && !hasTextBeside(items);
    const auto wayOf = [&](const Item& item, Goes way) { // things as wide as the room go with their title
        // The index comes from the address, so a copy of an item must not be passed here.
        if (way == Goes::AsFigure)
            return ways[size_t(&item - items.data())];
        // The first column goes fully left and the last fully right. With 140 and 20, three
        // columns go by -140, -60 and 20.
        if (isRow)
            return (left + right) * shareBefore(item, columns) - left;
        if (!isCentred && isAloneAtRight(item, items))
            return right;
        const bool isAtLeft = item.seen.center().x() < (gap.from + gap.to) / 2;
        // Under a centred title, with no gap, both steps are weighed against each other to keep
        // the middle; else things go left, or to the side of the gap on which they stand.
        return !hasGap && isCentred ? (right - left) / 2 : !hasGap || isAtLeft ? -left : right;
    };
    // Points before the gap go left, those behind it go right, and those inside get a share of
    // both. With a gap of 200 to 900, 140 to gain at the left and 20 at the right, 200 becomes 60,
    // 550 becomes 490 and 900 becomes 920.
    const auto stretched = [&](double x) {
        const double share = std::clamp((x - gap.from) / gap.length(), 0.0, 1.0);
        return x - (1 - share) * toLeft(x) + share * toRight(x);
    };
    const auto head = std::ranges::find_if(items, &Item::isTitle);
    const auto goesOnBehindTitle = [&](const Item& item) {
        return head != items.end() && item.isText && item.seen.left() >= head->seen.right() &&
               item.seen.top() < head->seen.center().y() && item.seen.bottom() > head->seen.center().y();
    };
    if (std::ranges::any_of(items, [&](const Item& item) { // a list, which its title stands beside and not above
            return goesOnBehindTitle(item) && item.seen.height() > tallest * head->seen.height();
        }))
        return;
    // Below the middle of the thing any text belongs to it, but above it only one that is no title
    // and ends within 24 points.
    const auto isHeadOrCaption = [](const Item& text, const Item& thing) {
        const double gap = thing.seen.top() - text.seen.bottom();
        return text.seen.top() > thing.seen.center().y() || (!text.isTitle && gap >= 0 && gap < closeTogether);
    };
    const auto isCentredAt = [](const Item& text, const Item& thing) {
        constexpr double same = 3; // points
        return text.shape->textFrame().textRange().paragraphFormat().alignment() == AlignCenter &&
               std::abs(text.seen.center().x() - thing.seen.center().x()) < same;
    };
    const auto thingToFollow = [&](const Item& text, Goes way) { // that it would begin or have its middle apart from
        constexpr double nearly = 8;                             // points
        const bool isInLineWithTitle = !isCentred && std::abs(text.start - m_former->from) <= nearly;
        return std::ranges::find_if(items, [&](const Item& other) {
            const double left = other.isText ? other.start : other.seen.left();
            if (!isRigid(other) || (other.isText && text.isTitle) || !isHeadOrCaption(text, other))
                return false;
            // A text follows only if stretching would shift its start by over 8 points more or
            // less than the thing goes. If it would go by -50 and the thing by -140, they would
            // come apart, so it goes along.
            const bool beginsThere =
                !isInLineWithTitle &&
                std::min(std::abs(text.start - left), std::abs(text.shape->left() - left)) < nearly &&
                std::abs(stretched(text.start) - text.start - wayOf(other, way)) > nearly;
            return beginsThere || isCentredAt(text, other);
        });
    };
    const auto startOfColumn = [&](const Item& item) { // a heading may begin where the words of its list do
        double start = item.start;
        // Each text is measured against the item's own start and not the one found so far, so a
        // chain of indents can't pull it further and further left.
        for (const Item& other : items)
            if (!item.isTitle && other.isElastic && other.isText && !other.isTitle &&
                item.start - other.start < clearlyAside && other.shape->frame().right() > item.start)
                start = std::min(start, other.start);
        return start;
    };
    // A bar goes with the rigid things if they share one way, to within 1 point, and have their
    // middle where the bar has its own. Without such things common stays empty, and the bar is
    // stretched.
    const auto wayWithFigure = [&](const Item& bar, Goes way) -> std::optional<double> { // that has its middle
        QRectF figure;
        std::optional<double> common;
        for (const Item& item : items)
            if (isRigid(item) && !item.isTitle) {
                const double own = wayOf(item, way);
                if (std::abs(common.value_or(own) - own) > 1)
                    return {};
                common = own;
                figure |= item.seen;
            }
        const bool isCentred = std::abs(figure.center().x() - bar.seen.center().x()) < nearlyInLine;
        return bar.isElastic && !bar.isText && isCentred ? common : std::nullopt;
    };
    // Moves the items by frames that were measured before, so each attempt takes it that a failed
    // one has left the slide as it was.
    const auto goOut = [&](Goes way) {
        const bool isTitleAlone = way == Goes::TitleAlone;
        for (const Item& item : items) {
            const bool follows = goesOnBehindTitle(item);
            if (item.role == Fixed || (isTitleAlone && !item.isTitle && !follows))
                continue;
            QRectF frame = item.shape->frame();
            const auto thing = item.isText && item.isElastic ? thingToFollow(item, way) : items.end();
            // The order of the cases matters: what goes on behind the title stays with it, then a
            // text with its thing, then a bar with its figure. Only what is bound to nothing is
            // stretched.
            if (follows) {
                frame.translate(-toLeft(head->start), 0);
            } else if (thing != items.end()) {
                frame.translate(wayOf(*thing, way), 0);
            } else if (const std::optional<double> common = wayWithFigure(item, way)) {
                frame.translate(*common, 0);
            } else if (item.isElastic) {
                const double behind = item.isText ? item.shape->textFrame().marginRight() : 0;
                const double width = frame.width();
                const double column = item.isText ? startOfColumn(item) : frame.left();
                // The shift is worked out for the start of the column and applied to the frame, so
                // a heading and its list go by the same amount even if their words don't begin at
                // the same point.
                frame.setLeft(frame.left() + stretched(column) - column);
                // Never narrower than before, or the words would wrap into more lines: a frame 410
                // wide that now begins at 50 ends at 460 or beyond.
                frame.setRight(std::max(stretched(frame.right() - behind) + behind, frame.left() + width));
            } else {
                frame.translate(wayOf(item, way), 0);
            }
            if (const HRESULT code = item.shape->setFrame(frame); failed(code))
                return code;
        }
        // New widths break the lines anew, so only a fresh measure shows what the words cover now.
        // The count is compared first, and the checks after it get lists of one length.
        const std::vector<Item> now = itemsOn(slide);
        return now.size() == items.size() && !coverOthers(now, items) && !leavesRoom(now, items, room) &&
                       !tearsTitleOff(now, items, way) && !leavesMiddle(now, items) && !partsMiddles(now, items) &&
                       (isTitleAlone || !tearsLines(now, items, way))
                   ? S_OK
                   : E_FAIL;
    };
    const auto goes = [&](Goes way) {
        return succeeded(slide.presentation().transactionTool().change([&] { return goOut(way); }));
    };
    // From the best result to the plainest, and the first success ends the search. Items that stay
    // where they are give S_FALSE here, which lets the last attempt follow.
    if ((isFigure && goes(Goes::AsFigure)) || goes(Goes::InLine) || moveTogether(slide, items, look->from) == S_OK)
        return;
    // The result isn't needed: if this fails too, things stay where the new look found them.
    goes(Goes::TitleAlone); // in line with those of other slides
}
